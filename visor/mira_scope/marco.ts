// What all sights share: the frame of 320 × 240 in the middle of the picture, how a drawing's corners find their
// places in it, and the canvases.
import type { Pliego } from './pliego'
import { calc, linea, type Papel, poligono, rgb } from './raster'
import type { Primitiva, Vistel } from './vistel'

export const W0 = 320
export const H0 = 240
/** From this row on a corner lies on the lower edge of the picture. */
export const ALTO_FRAME = 224
/** Frames a second. */
export const RITMO = 30
/** Longest frame that counts, s. */
export const MAX_DT = 0.25

/** Where a sight is painted: the picture's size in units, and where the frame begins in it. */
export interface Hoja {
  x: Pliego
  ox: number
  oy: number
  Wu: number
  Hu: number
}

/** Corners of the primitive placed last, x and y by turns. */
export const puestos: number[] = []
const hechos = new Set<number>()

/**
 * Leaves the corners of a primitive, `s` frames after the sight came up, in `puestos`. What reaches the frame's edge
 * reaches the picture's edge and stays there, however its layer shifts.
 */
export function colocar(p: Primitiva, s: number, fin: number, h: Omit<Hoja, 'x'>, dx = 0, dy = 0): void {
  puestos.length = p.v.length
  for (let n = 0; n < p.v.length; n += 2) {
    let x = p.v[n]
    let y = p.v[n + 1]
    const a = s <= fin ? p.anim[n >> 1] : null
    if (a) {
      const d = Math.min(Math.max(s, a[0]), a[1]) - a[1]
      x += calc(d, a[2])
      y += calc(d, a[3])
    }
    puestos[n] = x <= 0 ? 0 : x >= W0 ? h.Wu : x + dx + h.ox
    puestos[n + 1] = y <= 0 ? 0 : y >= ALTO_FRAME ? h.Hu : y + dy + h.oy
  }
}

export const apagada = ({ parpadeo }: Primitiva, s: number): boolean =>
  parpadeo !== null && s % parpadeo[0] < parpadeo[1]

/** The corners in `puestos` as the primitive's polygon or line. */
export function trazar(x: Pliego, p: Primitiva): void {
  x.fillStyle = rgb(p.colores[0], p.semi ? 0.5 : 1)
  if (p.tipo === 'poly') poligono(x, puestos)
  else if (p.semi) lineaClara(x, puestos)
  else linea(x, puestos)
}

/** A half transparent line: no pixel is painted twice. */
export function lineaClara(x: Papel, v: readonly number[]): void {
  hechos.clear()
  linea(x, v, hechos)
}

/** Changes exactly when the drawing looks different: while it flies in, and with everything that blinks. */
export function fase(dibujo: Vistel, s: number): string {
  let luces = ''
  for (const p of dibujo.prims) if (p.parpadeo) luces += apagada(p, s) ? '0' : '1'
  return `${Math.min(s, dibujo.cuadros + 1)}${luces}`
}

// ---------------------------------------------------------------- canvases

function nuevo(): CanvasRenderingContext2D {
  const x = document.createElement('canvas').getContext('2d')
  if (!x) throw new Error('no 2D canvas')
  return x
}

/** Empties the canvas, or gives it another size. */
function limpiar(x: CanvasRenderingContext2D, w: number, h: number): void {
  if (x.canvas.width === w && x.canvas.height === h) x.clearRect(0, 0, w, h)
  else {
    x.canvas.width = w
    x.canvas.height = h
  }
  x.imageSmoothingEnabled = false
}

/** Paints a sight on a canvas of `Wu` × `Hu` units, with the frame at (ox, oy). */
export type Pintar = (x: CanvasRenderingContext2D, ox: number, oy: number, Wu: number, Hu: number) => void

/** Canvases that aren't on the page, by key. */
export class Lienzos {
  private readonly hojas = new Map<string, CanvasRenderingContext2D>()

  pintar(clave: string, Wu: number, Hu: number, ox: number, oy: number, pintar: Pintar): HTMLCanvasElement {
    let x = this.hojas.get(clave)
    if (!x) this.hojas.set(clave, (x = nuevo()))
    limpiar(x, Wu, Hu)
    pintar(x, ox, oy, Wu, Hu)
    return x.canvas
  }
}

/** The frame in a window: units that fill it, and device pixels to a unit. */
export function encuadrar(
  W: number,
  H: number,
): { k: number; Wu: number; Hu: number; ox: number; oy: number } {
  const justo = Math.min(W / W0, H / H0)
  let k = Math.max(1, Math.floor(justo + 1e-6))
  if (k < 0.8 * justo) k = justo
  const Wu = Math.ceil(W / k - 1e-6)
  const Hu = Math.ceil(H / k - 1e-6)
  return { k, Wu, Hu, ox: Math.floor((Wu - W0) / 2), oy: Math.floor((Hu - H0) / 2) }
}

/** The canvas over the whole window. It has one pixel for each unit; the browser enlarges it. */
export class Pantalla {
  private readonly x = nuevo()
  private vista = ''
  private medida = { W: 0, H: 0, ...encuadrar(1, 1) }
  /** How often it was painted. */
  pintadas = 0

  constructor(id: string, contenedor: HTMLElement, z: number) {
    const { canvas } = this.x
    canvas.id = id
    canvas.hidden = true
    canvas.style.cssText = `position:fixed;left:0;top:0;pointer-events:none;image-rendering:pixelated;z-index:${z}`
    contenedor.append(canvas)
  }

  /** Paints only what changed: `firma` tells, and is empty while nothing shows. */
  mostrar(firma: string, pintar: Pintar): void {
    const { canvas } = this.x
    if (canvas.hidden !== !firma) canvas.hidden = !firma
    if (!firma) {
      this.vista = ''
      return
    }
    const r = Math.min(3, devicePixelRatio || 1)
    const W = Math.round(innerWidth * r)
    const H = Math.round(innerHeight * r)
    if (W !== this.medida.W || H !== this.medida.H) {
      this.medida = { W, H, ...encuadrar(W, H) }
      canvas.style.width = `${(this.medida.Wu * this.medida.k) / r}px`
      canvas.style.height = `${(this.medida.Hu * this.medida.k) / r}px`
    } else if (firma === this.vista) return
    this.vista = firma
    const { Wu, Hu, ox, oy } = this.medida
    limpiar(this.x, Wu, Hu)
    pintar(this.x, ox, oy, Wu, Hu)
    this.pintadas++
  }

  quitar(): void {
    this.x.canvas.remove()
  }
}

// ---------------------------------------------------------------- in a headset

/** A picture that hangs in the headset's view. */
export interface DefinicionPanel {
  id: string
  tipo: 'visera'
  prio: number
  /** Shown without smoothing. */
  pixel: boolean
  logico: { w: number; h: number }
  visible(): boolean
  /** Asked again when `firma` changed. */
  lienzo(): HTMLCanvasElement
  firma(): string
}

/** Whoever shows such pictures. */
export interface PanelesVR {
  panel(id: string): object | null
  agregar(p: DefinicionPanel): void
}

/** Canvas of a sight's panel: the frame with a margin. */
export const VISERA = { w: 400, h: 300, ox: 40, oy: 30, logico: { w: 640, h: 480 } } as const
