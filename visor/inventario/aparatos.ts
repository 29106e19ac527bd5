// Tools that show more than the eye sees: goggles, mine detector, camera.
import { IT } from '../comun/equipo'
import { mensajeDe, registrarError } from '../comun/registro'
import type { Foto, Imagen } from '../fotos'
import type { Inventario } from './inventario'
import { SE } from './tablas'
import type { Mina } from './tipos'

/** What the goggles do to the picture. */
export const FILTRO_ANTIPARRAS = {
  nvg: 'grayscale(1) brightness(1.8) sepia(1) hue-rotate(52deg) saturate(2.6) contrast(1.05)',
  termica: 'grayscale(1) sepia(1) saturate(7) hue-rotate(-42deg) brightness(0.62) contrast(1.15)',
} as const

export function filtro(inv: Inventario): keyof typeof FILTRO_ANTIPARRAS | null {
  return inv.item === IT.NVG ? 'nvg' : inv.item === IT.THERMG ? 'termica' : null
}

/** On the element that shows the stage. Cheap to call in every frame. */
export function aplicarFiltro(el: HTMLElement, f: keyof typeof FILTRO_ANTIPARRAS | null): void {
  const css = f ? FILTRO_ANTIPARRAS[f] : ''
  if (puestos.get(el) === css) return
  // Browsers write a filter back in a form of their own, so what was set is remembered here.
  puestos.set(el, css)
  el.style.filter = css
}
const puestos = new WeakMap<HTMLElement, string>()

export interface ConoMina {
  p: Mina['pos']
  /** Heading, radians. */
  r: number
  /** Length in metres. */
  dis: number
  /** Whole opening, radians. */
  ang: number
  color: 'amarillo'
}
const NORMAL = 1
const LARGO = 2
const conos = new WeakMap<Mina, ConoMina>()
const lista: ConoMina[] = []

/** The detector shows where mines look, up to the normal difficulty. The answer is one list, written anew. */
export function minasRadar(inv: Inventario, minas: readonly Mina[]): readonly ConoMina[] {
  lista.length = 0
  if (inv.item !== IT.MINED || inv.nivelJuego > NORMAL) return lista
  for (const m of minas) {
    if (m.disparada) continue
    let c = conos.get(m)
    if (!c) conos.set(m, (c = { p: m.pos, r: 0, dis: LARGO, ang: Math.PI / 2, color: 'amarillo' }))
    c.r = m.rot
    lista.push(c)
  }
  return lista
}

export type Captura = () => Imagen | null | Promise<Imagen | null>

/** `fantasma`: code of the hidden thing that the picture shows. */
export async function foto(inv: Inventario, captura: Captura, fantasma: number): Promise<Foto | null> {
  inv.o.se?.(SE.FOTO)
  const { fotos: almacen } = inv.o
  try {
    const imagen = await captura()
    if (!imagen || !almacen) return null
    return almacen.agregar(inv.fotos, { img: almacen.recortar(imagen), fantasma })
  } catch (e) {
    registrarError('foto', mensajeDe(e))
    return null
  }
}
