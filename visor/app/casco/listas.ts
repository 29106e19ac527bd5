// Lists and questions that the page would show over the picture: in the headset its menu holds them.
import { partir } from '../../comun/partir'
import { decir } from '../../idioma'
import type { EntradaMenu, Entradas } from '../../vr_paneles'
import { enVR } from '../escena_base'
import { E } from '../estado'

/** How often somebody looks whether the menu still shows what the player has to see, ms. */
export const MIRA = 300
/** Letters of a row. */
const RENGLON = 30

/** False outside the headset, or where the menu can't open. */
export function abrirListaVR(entradas: Entradas, titulo?: string): boolean {
  const { paneles } = E
  if (!paneles || !enVR() || !(paneles.menuAbierto || paneles.abrirMenu())) return false
  paneles.submenu(entradas, titulo)
  return true
}

/**
 * Tells the player something, and waits until he has chosen how to go on: whoever closes the menu sees it again.
 * False when he can't be told here, or takes the headset off before he has answered. Nobody is asked any more once
 * `sigue` says no.
 */
export async function preguntarVR(
  texto: string,
  opciones: EntradaMenu[],
  sigue: () => boolean = () => true,
): Promise<boolean> {
  const dice = partir(texto, RENGLON).map(t => ({ texto: t, cierra: false }))
  const respuesta: { de?: EntradaMenu } = {}
  const filas = opciones.map(o => ({ ...o, accion: () => void (respuesta.de = o) }))
  const guardarla = () => {
    if (E.paneles?.menuCasco?.entradas.includes(filas[0])) E.paneles.cerrarMenu()
  }
  while (!respuesta.de) {
    if (!E.paneles?.menuAbierto) {
      if (!abrirListaVR([...dice, ...filas], decir({ en: 'NOTICE', es: 'AVISO' }))) return false
      if (E.paneles?.menuCasco) E.paneles.menuCasco.sel = dice.length
    }
    await new Promise(si => setTimeout(si, MIRA))
    if (!sigue()) {
      guardarla()
      return true
    }
    if (!enVR()) {
      // Nobody waits for this answer any more when he puts it on again.
      guardarla()
      return false
    }
  }
  E.paneles?.cerrarMenu()
  respuesta.de.accion?.()
  return true
}
