// The sights by type: their files, which of their layers shift with the view, and the files joined into one drawing.
import type { Tinte } from '../hud'
import { cargarVistel, type Primitiva, type Vistel } from '../mira_scope'

export type TipoMira = 'harpool' | 'wendrel' | 'caja' | 'camara' | 'mascara' | 'nvg' | 'termica' | 'rifle'

/** A file for each layer. */
export const ARCHIVOS: Readonly<Record<TipoMira, readonly string[]>> = {
  harpool: ['harpool'],
  wendrel: ['wendrel'],
  caja: ['cb_box'],
  camara: ['camera', 'camera_2'],
  mascara: ['mask'],
  nvg: ['nv_ggle1', 'nv_ggle2', 'nv_ggle3'],
  termica: ['ir_ggle1', 'ir_ggle2', 'ir_ggle3'],
  rifle: ['rifle1', 'rifle3', 'rifle2'],
}
export const TIPOS = Object.keys(ARCHIVOS) as TipoMira[]

/** These leave the weapon in view. */
export const CON_ARMA: ReadonlySet<TipoMira | null> = new Set([null, 'caja', 'mascara', 'nvg', 'termica'])

/** A layer that stays behind the turning view, or runs ahead of it. */
export interface Movil {
  capa: number
  /** Units a frame, and how far. */
  paso: number
  max: number
  inversa: boolean
  soloX: boolean
}
const movil = (capa: number, paso: number, max: number, inversa = false, soloX = false): Movil => ({
  capa,
  paso,
  max,
  inversa,
  soloX,
})
const GAFAS = [movil(1, 2, 20), movil(2, 1, 12, true, true)]
/** Types that know the view's angles. */
export const MUEVEN: Readonly<Partial<Record<TipoMira, readonly Movil[]>>> = {
  camara: [],
  nvg: GAFAS,
  termica: GAFAS,
  rifle: [movil(0, 1, 8), movil(1, 1, 8)],
}

/** Squares about those who can be aimed at. */
export const COLORES: Readonly<Partial<Record<TipoMira, { libre: Tinte; fijado: Tinte }>>> = {
  harpool: { libre: [45, 150, 150], fijado: [235, 40, 40] },
  wendrel: { libre: [45, 140, 70], fijado: [150, 40, 40] },
}

/** Files of these types store a negative height in 12 bits. */
const EN_12_BITS: ReadonlySet<TipoMira> = new Set(['camara', 'mascara', 'nvg', 'termica', 'rifle'])
const enderezar = (y: number) => (y > 2048 ? y - 4096 : y)

/** One drawing of all files of a type. */
export function juntar(tipo: TipoMira, archivos: readonly Vistel[]): Vistel {
  const prims = archivos.flatMap(({ prims }, capa) =>
    prims.map((p): Primitiva => {
      const v = EN_12_BITS.has(tipo) ? p.v.map((c, n) => (n % 2 ? enderezar(c) : c)) : p.v
      return { ...p, v, capa }
    }),
  )
  return { cuadros: Math.max(...archivos.map(a => a.cuadros)), prims }
}

/** Null when one of its files is missing. */
export async function cargarMira(tipo: TipoMira, base?: string): Promise<Vistel | null> {
  const archivos = await Promise.all(ARCHIVOS[tipo].map(n => cargarVistel(n, base)))
  const hay = archivos.filter(a => a !== null)
  return hay.length === archivos.length ? juntar(tipo, hay) : null
}
