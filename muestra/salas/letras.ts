// How the loft writes: heavy enamel letters on its labels, and large ones in chalk.
import { TEXTO, TEXTO_NEGRO } from '../hud/letras'
import { en, type Mapa, nuevo, pegar } from '../hud/mapa'
import { TRAZOS } from '../hud/trazos'
import { azar } from '../texturas/pintar'
import { Lienzo, lim, type RGB, suave } from '../titulo/lienzo'

/** Rows of a letter. */
const ALTO = 7
const BLANCO = 4
/** Light from the upper to the lower edge of a letter. */
const ESMALTE = [255, 255, 248, 240, 226, 208, 190]

/** With strokes twice as wide; some letters would close up and have a drawing of their own. */
function negra(c: string, m: Mapa): Mapa {
  const propia = TEXTO_NEGRO.get(c)
  if (propia || c === ' ') return propia ?? m
  const b = nuevo(m.w + 1, ALTO)
  for (const x of [0, 1]) pegar(b, { ...m, h: ALTO }, x, 0)
  return b
}

function palabra(texto: string, grueso: boolean): Mapa {
  const letras = [...texto].map(c => {
    const m = c === ' ' ? nuevo(BLANCO - 1, ALTO) : TEXTO.get(c)
    if (!m) throw new Error(`no letter ${c}`)
    return grueso ? negra(c, m) : m
  })
  const linea = nuevo(
    letras.reduce((w, m) => w + m.w + 1, -1),
    ALTO,
  )
  let x = 0
  for (const m of letras) {
    pegar(linea, { ...m, h: ALTO }, x, 0)
    x += m.w + 1
  }
  return linea
}

export const anchoDe = (texto: string, grueso = true): number => palabra(texto, grueso).w

export interface Estilo {
  /** Thin strokes. */
  fino?: boolean
  /** 0 left, 0.5 middle, 1 right. */
  lugar?: number
  /** Strength of the letters. */
  luz?: number
  /** Edge of a box around the word. */
  caja?: boolean
}

const NEGRO: RGB = [0, 0, 0]

/** A word in a picture of this size, whose last row and column stay empty: they are never drawn. */
export function rotular(texto: string, w: number, h: number, estilo: Estilo = {}): Lienzo {
  const { fino = false, lugar = 0.5, luz = 1, caja = false } = estilo
  const m = palabra(texto, !fino)
  const libre = w - 1 - m.w
  if (libre < 0 || h <= ALTO) throw new Error(`"${texto}" needs ${m.w} pixels, not ${w}`)
  const x0 = Math.floor(libre * lugar)
  const y0 = Math.floor((h - 1 - ALTO) / 2)
  const tono = (y: number): RGB => {
    const v = (ESMALTE[y] ?? 190) * luz
    return [v, v, v]
  }
  return new Lienzo(w, h).pintar((x, y) => {
    if (x === w - 1 || y === h - 1) return null
    const [i, j] = [x - x0, y - y0]
    if (en(m, i, j)) return tono(j)
    const esquina = (x === 0 || x === w - 2) && (y === 0 || y === h - 2)
    if (caja && !esquina && (x === 0 || y === 0 || x === w - 2 || y === h - 2)) return tono(3)
    return null
  })
}

/** The same with a dark edge, for what stands before a moving picture: a pixel larger on each side. */
export const orlar = (l: Lienzo): Lienzo =>
  new Lienzo(l.w + 2, l.h + 2).pintar((x, y) => {
    if (l.hay(x - 1, y - 1)) return l.leer(x - 1, y - 1)
    return [0, 1, 2].some(dy => [0, 1, 2].some(dx => l.hay(x - dx, y - dy))) ? NEGRO : null
  })

export type Segmento = readonly [x0: number, y0: number, x1: number, y1: number]

/** Chalk letters: `letra` is their size, `paso` from one to the next. */
export interface Tiza {
  w: number
  h: number
  paso: number
  /** Half the width of the chalk. */
  pluma: number
}

const ANGOSTA = 0.45

/** How far each letter moves the next. */
const avance = (c: string, t: Tiza) => (c === 'I' ? t.paso - t.w * (1 - ANGOSTA) : t.paso)

export const anchoTiza = (texto: string, t: Tiza): number =>
  [...texto].reduce((x, c) => x + avance(c, t), 0) - (t.paso - t.w)

/** All strokes of a word from (x0, y0) on. */
export function trazar(texto: string, t: Tiza, x0: number, y0: number): Segmento[] {
  let x = x0
  return [...texto].flatMap(c => {
    const trazos = TRAZOS[c]
    if (!trazos) throw new Error(`no strokes for ${c}`)
    const w = c === 'I' ? t.w * ANGOSTA : t.w
    const desde = x
    x += avance(c, t)
    return trazos.flatMap(tr =>
      tr.slice(1).map((b, i): Segmento => {
        const [a = b] = tr.slice(i)
        return [desde + a[0] * w, y0 + a[1] * t.h, desde + b[0] * w, y0 + b[1] * t.h]
      }),
    )
  })
}

function distancia(x: number, y: number, [ax, ay, bx, by]: Segmento): number {
  const [dx, dy] = [bx - ax, by - ay]
  const k = lim(((x - ax) * dx + (y - ay) * dy) / (dx * dx + dy * dy || 1))
  return Math.hypot(x - ax - dx * k, y - ay - dy * k)
}

/** Lines as somebody drew them on a board: the chalk skips. `pluma` is half of its width. */
export const pizarra = (
  lineas: readonly Segmento[],
  pluma: number,
  w: number,
  h: number,
  orla = true,
): Lienzo =>
  new Lienzo(w, h).pintar((x, y) => {
    if (x === w - 1 || y === h - 1) return null
    const d = Math.min(...lineas.map(l => distancia(x + 0.5, y + 0.5, l)))
    const grano = azar(x, y, 71)
    const trazo = 1 - suave(pluma - 0.5, pluma + 0.5, d)
    if (trazo > 0.35) {
      const v = 255 * trazo * (grano < 0.1 ? 0.55 : 0.84 + 0.16 * grano)
      return [v, v, v]
    }
    return orla && d < pluma + 1.4 ? NEGRO : null
  })
