// Screens that run inside the title. Their modules are loaded when they are first opened.
import { mensajeDe, registrarError } from '../comun/registro'
import type { Anfitrion, Estado, Pantalla } from './tipos'
import type { Titulo } from './titulo'

export interface ModuloPantalla {
  Pantalla: new (anfitrion: Anfitrion) => Pantalla
}

/** By the key of the extras catalogue that they show. */
export const PANTALLAS: Partial<Record<string, () => Promise<ModuloPantalla>>> = {
  brf: async () => ({ Pantalla: (await import('./relato')).Briefing }),
  preope: async () => ({ Pantalla: (await import('./relato')).Antes }),
}

/** `vuelta`: the state to go back to. */
export function abrirExtra(t: Titulo, clave: string, vuelta: Estado): void {
  t.vuelta = vuelta
  t.ir('extra_carga')
  const modulo = PANTALLAS[clave]
  if (!modulo) volver(t)
  else void cargar(t, clave, modulo)
}

async function cargar(t: Titulo, clave: string, modulo: () => Promise<ModuloPantalla>): Promise<void> {
  // Another show may load a screen of its own by then.
  const { registro } = t
  const marca = registro.at(-1)
  const sigue = () => t.visible && t.estado === 'extra_carga' && registro.at(-1) === marca
  try {
    const { Pantalla } = await modulo()
    const sub = new Pantalla(t)
    await sub.cargar()
    if (!sigue()) return
    t.sub = sub
    t.ir('extra')
  } catch (e) {
    registrarError('extra', `${clave}: ${mensajeDe(e)}`)
    if (sigue()) volver(t)
  }
}

function volver(t: Titulo): void {
  t.sub = null
  t.ir(t.vuelta)
  if (t.vuelta === 'menu') t.completarArte()
}

/** One tick of the hosted screen. */
export function cuadroExtra(t: Titulo): void {
  t.sub?.cuadro()
  if (!t.sub || t.sub.fin) volver(t)
}
