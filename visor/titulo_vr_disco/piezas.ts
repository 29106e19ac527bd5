// Pieces of a 2D screen: textured rectangles with a tint, or black veils. The same list is drawn in software here
// and as quads in the headset.
import type { DataTexture } from 'three'
import { ALTO, ANCHO, blit, type Color, mezclar, OPACO, type Textura } from '../titulo'

/** A black veil over what lies below; beside the blend modes of the frame. */
export const VELO = 9

/** A picture that also remembers its copy on the graphics processor. */
export interface TexturaPieza extends Textura {
  id?: string
  gpu?: DataTexture
  /** As large as the frame, and without a hole. */
  llena?: boolean
}

export interface Pieza {
  /** None for a veil. */
  t: TexturaPieza | null
  /** On the frame; may be fractional and hang over its edges. */
  x: number
  y: number
  w: number
  h: number
  /** Part of the texture, in texels. */
  sx: number
  sy: number
  sw: number
  sh: number
  /** Colour at the top: 128 leaves the texture as it is. */
  c: Color
  /** At the bottom; the very same object as `c` when there is no gradient. */
  c2: Color
  m: number
  /** How dark a veil is, 0..1. */
  a?: number
}

/** A piece that shows its whole texture, unless `extra` says otherwise. */
export const pieza = (
  t: TexturaPieza | null,
  x: number,
  y: number,
  w = t?.w ?? 1,
  h = t?.h ?? 1,
  c: Color = NEUTRO,
  m: number = OPACO,
  extra: Partial<Pieza> = {},
): Pieza => ({ t, x, y, w, h, sx: 0, sy: 0, sw: t?.w ?? 1, sh: t?.h ?? 1, c, c2: c, m, ...extra })

const NEUTRO: Color = [128, 128, 128]
const NEGRO: Color = [0, 0, 0]

/** Darkens the whole frame. */
export const velo = (a: number): Pieza => pieza(null, 0, 0, ANCHO, ALTO, NEGRO, VELO, { a: Math.min(1, a) })

/** The gradient's colour at a height of the piece. */
const colorEn = ({ c, c2, y, h }: Pieza, en: number): Color => mezclar(c, c2, (en - y) / h)

/** The part of a piece that lies on the frame, its texture and gradient cut in proportion; null when none does. */
export function recortar(p: Pieza): Pieza | null {
  if (!(p.w > 0 && p.h > 0)) return null
  const x = Math.max(0, p.x)
  const y = Math.max(0, p.y)
  const w = Math.min(ANCHO, p.x + p.w) - x
  const h = Math.min(ALTO, p.y + p.h) - y
  if (!(w > 0 && h > 0)) return null
  if (x === p.x && y === p.y && w === p.w && h === p.h) return p
  const kx = p.sw / p.w
  const ky = p.sh / p.h
  const lisa = p.c === p.c2
  return {
    ...p,
    x,
    y,
    w,
    h,
    sx: p.sx + (x - p.x) * kx,
    sy: p.sy + (y - p.y) * ky,
    sw: w * kx,
    sh: h * ky,
    c: lisa ? p.c : colorEn(p, y),
    c2: lisa ? p.c : colorEn(p, y + h),
  }
}

function oscurecer({ d, w }: Textura, p: Pieza): void {
  const k = 1 - (p.a ?? 1)
  const x1 = Math.round(p.x + p.w)
  const y1 = Math.round(p.y + p.h)
  for (let y = Math.round(p.y); y < y1; y++)
    for (let x = Math.round(p.x); x < x1; x++) {
      const i = (y * w + x) * 4
      d[i] *= k
      d[i + 1] *= k
      d[i + 2] *= k
    }
}

const cubre = ({ t, x, y, w, h, sx, sy, c, c2, m }: Pieza, fb: Textura): boolean =>
  t?.llena === true &&
  m === OPACO &&
  c === NEUTRO &&
  c2 === NEUTRO &&
  !(x || y || sx || sy) &&
  w === fb.w &&
  h === fb.h

export function blitPieza(fb: Textura, entera: Pieza): void {
  // Most of what a title draws in a tick is its background.
  if (entera.t && cubre(entera, fb)) {
    fb.d.set(entera.t.d)
    return
  }
  const p = recortar(entera)
  if (!p) return
  if (p.m === VELO) oscurecer(fb, p)
  else if (p.t) {
    const { t, x, y, w, h, c, c2, m } = p
    const sw = Math.max(1, Math.round(p.sw))
    const sh = Math.max(1, Math.round(p.sh))
    const degradado = c === c2 ? null : ([...c, ...c2] as const)
    blit(fb, t, x, y, w, h, c[0], c[1], c[2], m, Math.floor(p.sx), Math.floor(p.sy), sw, sh, degradado)
  }
}
