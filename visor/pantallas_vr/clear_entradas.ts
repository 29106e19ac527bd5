// What stands on the results screen: its labels, and where each of them has its place. Widths come with the pictures,
// so that each language has its own.
import { ANCHO } from './marco'
import { ROTULO, type Rotulo } from './rotulo'
import type { Caja, Rotulos } from './tipos'

/** Places in the list. */
export const E = {
  titulo: 0,
  subtitulo: 1,
  raya: 2,
  palabra: 3,
  cierre: 4,
  reintentar: 5,
  siguiente: 6,
  salir: 7,
  numero: 8,
  /** Where the cursor is before the options are there. */
  nada: 9,
} as const

export const SUPERVIVENCIA = '93d8'
/** The mode's own word begins here in its label. */
const CORTE_SUPERVIVENCIA = 76

export interface EntradaClear extends Rotulo {
  /** Name of its label; null when it has none. */
  tex: string | null
  /** First column of the label that is shown. */
  u0: number
  /** Neighbours up, left, down, right; −1 for none. */
  vec: readonly [number, number, number, number]
  /** What the screen answers when it is chosen. */
  op: number
  /** The cursor's place, which also answers to a finger. */
  barra: Readonly<Caja> | null
}

export interface VarianteClear {
  conRecords: boolean
  tiroModo: boolean
  supervivencia: boolean
  siguiente: boolean
  opSurvival: boolean
  img: Rotulos
}

const SOLA = [-1, -1, -1, -1] as const
const HUECO = 5

const rotulo = (tex: string | null, x: number, y: number, w: number, h: number): EntradaClear => ({
  tex,
  x,
  y,
  w,
  h,
  u0: 0,
  vec: SOLA,
  op: -1,
  barra: null,
  estado: ROTULO.oculto,
  cnt: 0,
  r: null,
})

/** An option's label lies in the middle of its bar. */
function opcion(
  tex: string,
  [w, h]: readonly [number, number],
  barra: Readonly<Caja>,
  op: number,
  vec: EntradaClear['vec'],
): EntradaClear {
  const [x, y, bw, bh] = barra
  return {
    ...rotulo(tex, x + Math.floor((bw - w) / 2), y + Math.floor((bh - h) / 2), w, h),
    barra,
    op,
    vec,
  }
}

const subtituloDe = (v: VarianteClear): string => {
  if (v.supervivencia && !v.siguiente) return SUPERVIVENCIA
  if (!v.conRecords) return 'a90a'
  return v.tiroModo ? '1eec' : '1866'
}

export function entradasDe(v: VarianteClear): EntradaClear[] {
  const ancho = (tex: string | null, si: number) => (tex && v.img.get(tex)?.width) || si
  const centrado = (tex: string, y: number) => {
    const w = ancho(tex, 100)
    return rotulo(tex, Math.floor((ANCHO - w) / 2), y, w, 8)
  }
  const it = [
    rotulo('9f93', 24, 6, ancho('9f93', 104), v.img.get('9f93')?.height ?? 26),
    centrado(subtituloDe(v), 41),
    rotulo('b25c', 159, 51, 2, 11),
    rotulo('98b0', 0, 64, ancho('98b0', 40), 8),
    rotulo('a6f9', 0, 64, ancho('a6f9', 40), 8),
    opcion('8d82', [76, 8], [111, 166, 96, 14], 0, [E.siguiente, -1, E.salir, -1]),
    opcion('7f9c', [90, 8], [103, 148, 114, 14], 1, [-1, -1, E.reintentar, -1]),
    opcion('6dc8', [56, 14], [132, 188, 57, 14], 2, [E.reintentar, -1, -1, -1]),
    // Not every room has a number.
    rotulo('7e37', 0, 64, ancho('7e37', 0), 8),
    rotulo(null, 0, 0, 0, 0),
  ]
  const poner = (n: number, e: Partial<EntradaClear>) => Object.assign(it[n] ?? {}, e)

  if (!v.siguiente) {
    poner(E.siguiente, { tex: null, w: 0, h: 0, barra: null })
    if (v.supervivencia) {
      const w = ancho(SUPERVIVENCIA, 132) - CORTE_SUPERVIVENCIA
      poner(E.palabra, { tex: SUPERVIVENCIA, u0: CORTE_SUPERVIVENCIA, w })
      poner(E.numero, { w: 0, h: 0 })
      poner(E.reintentar, opcion('a242', [200, 8], [50, 152, 220, 14], 0, [E.siguiente, -1, E.salir, -1]))
    }
  } else if (v.opSurvival)
    poner(E.siguiente, opcion(SUPERVIVENCIA, [132, 8], [84, 148, 154, 14], 1, [-1, -1, E.reintentar, -1]))

  // The heading reads as one line.
  const linea = [E.palabra, E.numero, E.cierre].flatMap(n => it[n] ?? []).filter(e => e.w > 0)
  let x = Math.floor((ANCHO - linea.reduce((w, e) => w + e.w + HUECO, -HUECO)) / 2)
  for (const e of linea) {
    e.x = x
    e.estado = ROTULO.visto
    x += e.w + HUECO
  }
  return it
}
