// Captions in the screen's own resolution. The pack's are small textures, a dozen pixels high; blown up they look
// like bricks. Where the pack says which words a texture holds they are written anew, each at the place and in the
// width of its ink; logos have a larger copy; everything else is at least drawn smoothly.
import { esNumero, lista, listaDe, mapaDe, numeros, registro } from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import { limitar } from '../comun/unidades'
import { desplazamiento, hashDeRuta, reemplazo } from '../texturas_idioma'

const BASE = 'assets/telops/'
/** Pixels at which words are measured. */
const REF = 100
const FUENTE = '"Helvetica Neue",Helvetica,Arial,"Liberation Sans","Nimbus Sans",Roboto,sans-serif'
const letra = (px: number) => `400 ${px}px ${FUENTE}`

/** Words this near to their row's size take it. */
const PARECIDA = 0.2
/** How far a word is squeezed or drawn out to fill its ink. */
const ESTIRA = [0.7, 1.45] as const
/** Widths of the outlines at a texture pixel a unit: the halo, and what gives letters the weight of the textures'. */
const HALO = 2.6
const GRUESO = 0.32
const SOMBRA = 0.7

// ---------------------------------------------------------------- the pack's measures

type Palabra = readonly [texto: string, x0: number, x1: number, alto: number]
interface Renglon {
  /** Baseline. */
  b: number
  p: Palabra[]
}
interface Medida {
  filas: Renglon[]
  color: string
}

function palabra(v: unknown): Palabra | null {
  const [t, x0, x1, alto] = lista(v)
  return typeof t === 'string' && esNumero(x0) && esNumero(x1) && esNumero(alto) ? [t, x0, x1, alto] : null
}

function medida(v: unknown): Medida | null {
  const { L, c } = registro(v)
  if (!Array.isArray(L)) return null
  const [r = 255, g = 255, b = 255] = numeros(c, 0, 255)
  const filas = listaDe(L, f => {
    const { b, p } = registro(f)
    return esNumero(b) ? { b, p: listaDe(p, palabra) } : null
  })
  return filas.length ? { filas, color: `rgb(${r},${g},${b})` } : null
}

let textos: ReadonlyMap<string, Medida> = new Map()

/** Until it completes captions are drawn as pictures. */
export const telopsListos = typeof document === 'undefined' ? Promise.resolve(textos) : leer()

async function leer(): Promise<typeof textos> {
  const url = `${BASE}textos.json`
  try {
    const r = await fetch(url)
    if (r.ok) textos = mapaDe(await r.json(), medida)
  } catch (e) {
    registrarError('telops', `${url}: ${mensajeDe(e)}`)
  }
  return textos
}

/** The pack knows the words of this texture. */
export const esTexto = (png: string): boolean => textos.has(png)

// ---------------------------------------------------------------- words

interface Tinta {
  asc: number
  izq: number
  der: number
}
interface Puesta {
  t: string
  x: number
  y: number
  /** Size of the letters, and how far they are drawn out. */
  fs: number
  sx: number
  izq: number
}

const medidas = new Map<string, Tinta>()
const armados = new Map<string, Puesta[]>()

function medir(ctx: CanvasRenderingContext2D, t: string): Tinta {
  let m = medidas.get(t)
  if (!m) {
    ctx.font = letra(REF)
    const r = ctx.measureText(t)
    m = {
      asc: r.actualBoundingBoxAscent || 0.72 * REF,
      izq: r.actualBoundingBoxLeft || 0,
      der: r.actualBoundingBoxRight || r.width,
    }
    medidas.set(t, m)
  }
  return m
}

/** Words of a row have one size, unless one clearly has its own. */
export function armar({ b, p }: Renglon, tinta: (t: string) => Tinta): Puesta[] {
  const quieren = p.map(([t, , , alto]) => (REF * (b - alto)) / tinta(t).asc)
  const comun = [...quieren].sort((a, b) => a - b)[Math.floor(p.length / 2)]
  return p.map(([t, x0, x1], i) => {
    const { izq, der } = tinta(t)
    const fs = Math.abs(quieren[i] / comun - 1) < PARECIDA ? comun : quieren[i]
    const k = fs / REF
    return {
      ...{ t, x: x0, y: b, fs },
      sx: limitar((x1 - x0) / Math.max(0.5, (izq + der) * k), ...ESTIRA),
      izq: izq * k,
    }
  })
}

function escribir(
  ctx: CanvasRenderingContext2D,
  png: string,
  { filas, color }: Medida,
  { x, y, kx, ky }: Lugar,
  alfa: number,
  halo: boolean,
): void {
  let puestas = armados.get(png)
  if (!puestas) armados.set(png, (puestas = filas.flatMap(f => armar(f, t => medir(ctx, t)))))
  ctx.globalAlpha = alfa
  ctx.textAlign = 'left'
  ctx.textBaseline = 'alphabetic'
  ctx.lineJoin = 'round'
  // All halos first: none may lie on a neighbour's letters.
  for (const pasada of halo ? ['halo', 'letras'] : ['letras'])
    for (const w of puestas) {
      ctx.save()
      ctx.translate(x + w.x * kx, y + w.y * ky)
      ctx.scale(kx * w.sx, ky)
      ctx.font = letra(w.fs)
      if (pasada === 'halo') {
        ctx.strokeStyle = 'rgba(0,0,0,0.85)'
        ctx.lineWidth = HALO
      } else {
        ctx.fillStyle = ctx.strokeStyle = color
        ctx.lineWidth = GRUESO
        ctx.fillText(w.t, w.izq, 0)
      }
      ctx.strokeText(w.t, w.izq, 0)
      ctx.restore()
    }
}

// ---------------------------------------------------------------- pictures

const lista4 = new Map<string, HTMLImageElement>()
const negras = new WeakMap<HTMLImageElement, HTMLCanvasElement>()

const cargada = (img: HTMLImageElement | null | undefined): img is HTMLImageElement =>
  !!img?.complete && img.naturalWidth > 0

/** The copy four times as large, once it is there. One that failed isn't asked for again. */
function x4(png: string): HTMLImageElement | null {
  let img = lista4.get(png)
  if (!img) {
    img = new Image()
    img.src = `${BASE}x4/${png}`
    lista4.set(png, img)
  }
  return cargada(img) ? img : null
}

function silueta(img: HTMLImageElement): HTMLCanvasElement {
  let c = negras.get(img)
  if (!c) {
    c = document.createElement('canvas')
    c.width = img.naturalWidth
    c.height = img.naturalHeight
    const x = c.getContext('2d')
    if (x) {
      x.drawImage(img, 0, 0)
      x.globalCompositeOperation = 'source-in'
      x.fillRect(0, 0, c.width, c.height)
    }
    negras.set(img, c)
  }
  return c
}

// ---------------------------------------------------------------- captions

interface Lugar {
  /** Where the texture's top left corner falls, in the canvas's present coordinates. */
  x: number
  y: number
  /** Units of the canvas for a texture pixel. */
  kx: number
  ky: number
}

export interface OpcionesDibujo extends Lugar {
  alfa?: number
  /** The texture itself, and its size where it isn't the picture's own. */
  img?: HTMLImageElement | null
  w?: number
  h?: number
  /** The shadow's texture, where a caption has one of its own. */
  sombra?: string | null
  imgSombra?: HTMLImageElement | null
  w2?: number
  h2?: number
  /** Its language has been chosen already. */
  sinIdioma?: boolean
}

function dibujarReemplazo(ctx: CanvasRenderingContext2D, png: string, o: OpcionesDibujo, alfa: number) {
  const r = reemplazo(hashDeRuta(png))
  if (!r?.listo) return false
  const { x, y, kx, ky, sombra } = o
  if (sombra) {
    const s = reemplazo(hashDeRuta(sombra))
    ctx.globalAlpha = SOMBRA * alfa
    if (s?.listo) ctx.drawImage(silueta(s.img), x, y, s.w * kx, s.h * ky)
    else ctx.drawImage(silueta(r.img), x + 0.5 * kx, y + 0.5 * ky, r.w * kx, r.h * ky)
  }
  ctx.globalAlpha = alfa
  ctx.drawImage(r.img, x, y, r.w * kx, r.h * ky)
  return true
}

function dibujarImagen(ctx: CanvasRenderingContext2D, png: string, o: OpcionesDibujo, alfa: number) {
  const { x, y, kx, ky, img, sombra, imgSombra } = o
  const w = o.w ?? img?.naturalWidth ?? 0
  const h = o.h ?? img?.naturalHeight ?? 0
  const s = sombra ? (x4(sombra) ?? imgSombra) : null
  if (cargada(s)) {
    ctx.globalAlpha = SOMBRA * alfa
    ctx.drawImage(silueta(s), x, y, (o.w2 || w) * kx, (o.h2 || h) * ky)
  }
  const grande = x4(png) ?? img
  if (!cargada(grande) || !w || !h) return false
  ctx.globalAlpha = alfa
  ctx.drawImage(grande, x, y, w * kx, h * ky)
  return true
}

/** Draws a caption by the path of its texture; false when there was nothing to draw yet. */
export function dibujarTelop(ctx: CanvasRenderingContext2D, png: string, o: OpcionesDibujo): boolean {
  const alfa = limitar(o.alfa ?? 1, 0, 1)
  if (!(alfa > 0)) return false
  ctx.save()
  try {
    ctx.imageSmoothingEnabled = true
    ctx.imageSmoothingQuality = 'high'
    let aqui = o
    if (!o.sinIdioma) {
      const [dx, dy] = desplazamiento(png) ?? [0, 0]
      if (dx || dy) aqui = { ...o, x: o.x + dx * o.kx, y: o.y + dy * o.ky }
      if (dibujarReemplazo(ctx, png, aqui, alfa)) return true
    }
    const m = textos.get(png)
    if (!m) return dibujarImagen(ctx, png, aqui, alfa)
    escribir(ctx, png, m, aqui, alfa, !!o.sombra)
    return true
  } finally {
    ctx.restore()
  }
}

// ---------------------------------------------------------------- credits over the game

/** A line on a screen of 320 × 240; `src` is its texture's path. */
export interface LineaCreditos {
  x: number
  y: number
  img: HTMLImageElement | null
  src: string
  a: number
  sinIdioma?: boolean
}

const MAX_DPR = 3

/** Draws the lines over the whole page; without a canvas it makes one. No lines clear it. */
export function dibujarCreditos(
  dado: HTMLCanvasElement | null,
  lineas: readonly LineaCreditos[],
): HTMLCanvasElement {
  let lienzo = dado
  if (!lienzo) {
    lienzo = document.createElement('canvas')
    lienzo.id = 'telop'
    lienzo.style.cssText =
      'position:fixed;inset:0;width:100%;height:100%;pointer-events:none;z-index:4;mix-blend-mode:lighten;'
    document.body.append(lienzo)
  }
  const dpr = Math.min(devicePixelRatio || 1, MAX_DPR)
  const W = Math.round(innerWidth * dpr)
  const H = Math.round(innerHeight * dpr)
  if (lienzo.width !== W || lienzo.height !== H) {
    lienzo.width = W
    lienzo.height = H
  }
  const ctx = lienzo.getContext('2d')
  if (!ctx) return lienzo
  ctx.resetTransform()
  ctx.clearRect(0, 0, W, H)
  const s = Math.max(1, Math.min(innerWidth / 320, innerHeight / 240)) * dpr
  const x0 = (W - 320 * s) / 2
  const y0 = (H - 240 * s) / 2
  for (const { x, y, img, src, a, sinIdioma } of lineas)
    if (a > 0) dibujarTelop(ctx, src, { x: x0 + x * s, y: y0 + y * s, kx: s, ky: s, alfa: a, img, sinIdioma })
  return lienzo
}
