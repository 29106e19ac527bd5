// Ties what the script makes by itself to the page: what it named while the stage was being entered is built once
// everybody else has taken his; and here is the last one who is asked for a message.
import { manejadorMensajesExtra, TIPOS_GUION } from '../../actores_guion'
import { SIN_ARGS } from '../../vocast_zsl'
import { mundo } from '../escena_base'
import { E } from '../estado'
import type { Carga } from '../nivel/cargador'
import { recalcular } from '../nivel/colisiones'
import { CADENA, guion } from './guion_vivo'

/** Statements of this entry that nobody has carried out. */
function pendientes(): number[] {
  const fin = guion.traza.findLastIndex(t => t.que === 'escenario')
  const desde = guion.traza.findLastIndex((t, i) => t.que === 'escenario' && i < fin)
  return guion.traza.slice(desde + 1, fin).flatMap(({ que, tipo, k }) => {
    const suya = que === 'entrada-sin-crear' && typeof tipo === 'string' && TIPOS_GUION.includes(tipo)
    return suya && typeof k === 'number' ? [k] : []
  })
}

/** They are the script's own from now on: a restart removes them. */
export async function crearDeEntrada({ vigente }: Carga): Promise<void> {
  const antes = guion.creados.length
  for (const k of pendientes()) {
    const s = guion.nodos.get(k)
    if (s) guion.cmdChara(s, SIN_ARGS, 'main')
  }
  await vigente(Promise.all(guion.creados.slice(antes).map(a => a.listo)))
}

/** Once, when the page starts. */
export function conectarActoresGuion(): void {
  CADENA.extra = manejadorMensajesExtra({
    din: () => E.din,
    juego: () => E.juego,
    mundo: () => mundo,
    armas: () => E.armas,
    sensores: () => E.sensores,
    guardias: () => E.guardias,
    guion,
    recalcular,
  })
}
