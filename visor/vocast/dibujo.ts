// The radio's picture, drawn anew in every open tick.
import { pincelDe } from '../letras'
import { nombreDeBoton } from './botones'
import { type Dial, dialNuevo, panel } from './dial'
import { ESTADO } from './tipos'
import { GRIS, H, triangulo, W, Y_CAJA } from './trazo'
import type { Vocast } from './vocast'

/** Size of a portrait. */
export const CARA = { w: 52, h: 89 } as const

export interface Imagenes {
  /** The frame's and the banner's pictures may be missing. */
  marco: HTMLImageElement | null
  call: HTMLImageElement | null
  /** The menu fonts. */
  num: HTMLImageElement
  fuente: HTMLImageElement
}

/** What a portrait shows, and what it fades from. */
export interface Retrato {
  ahora: CanvasRenderingContext2D
  antes: CanvasRenderingContext2D
}

/** All that the screen is drawn on, made once. */
export interface Lienzos {
  x: CanvasRenderingContext2D
  dial: Dial
  banda: CanvasRenderingContext2D
  retratos: readonly [izq: Retrato, der: Retrato]
}

const ALTO_BANDA = 8

/** Null outside a page. */
export function lienzosNuevos(): Lienzos | null {
  if (typeof document === 'undefined') return null
  const retrato = () => ({ ahora: pincelDe(CARA.w, CARA.h), antes: pincelDe(CARA.w, CARA.h) })
  const banda = pincelDe(W, ALTO_BANDA)
  banda.globalCompositeOperation = 'copy'
  return { x: pincelDe(W, H), dial: dialNuevo(), banda, retratos: [retrato(), retrato()] }
}

export function dibujar(v: Vocast): void {
  if (!v.pantalla) return
  const { x, dial, banda } = v.pantalla
  x.globalCompositeOperation = 'source-over'
  x.globalAlpha = 1
  x.imageSmoothingEnabled = false
  x.fillStyle = '#000'
  x.fillRect(0, 0, W, H)
  if (v.estado === ESTADO.guardar) {
    v.dibujarGuardado(x)
    fundido(v, x)
    return
  }
  if (v.estado !== ESTADO.haciaGuardar) panel(v, x, dial)
  v.caras(x)
  pasarBanda(v, x, banda)
  if (v.mensaje !== null && v.estado !== ESTADO.memoria && v.caja)
    x.drawImage(v.caja, Math.floor((W - v.tablero.maxW) / 2), Y_CAJA)
  if (v.estado === ESTADO.dial && v.tiempo % 64 < 52)
    v.textoChico(x, 160, 130, v.op.textoSalir || `PRESS ${nombreDeBoton(v, 'select')} TO EXIT`, 'base', 2)
  marcaEspera(v, x)
  ayuda(v, x)
  if (v.estado === ESTADO.memoria) v.dibujarMemoria(x)
  fundido(v, x)
}

/** A band of light that wanders down the screen. */
function pasarBanda({ tiempo }: Vocast, x: CanvasRenderingContext2D, banda: CanvasRenderingContext2D): void {
  const y = Math.floor(tiempo / 2) % 128
  banda.drawImage(x.canvas, 0, y, W, ALTO_BANDA, 0, 0, W, ALTO_BANDA)
  x.globalCompositeOperation = 'lighter'
  x.globalAlpha = 0x18 / 128
  x.drawImage(banda.canvas, 0, y)
  x.globalAlpha = 1
  x.globalCompositeOperation = 'source-over'
}

/** The text waits for the player. */
function marcaEspera({ estado, cont, tiempo }: Vocast, x: CanvasRenderingContext2D): void {
  const espera = estado === ESTADO.linea || (estado === ESTADO.nadie && cont <= 0)
  if (!espera || tiempo % 16 < 4) return
  x.fillStyle = GRIS
  triangulo(x, [284, 206, 288, 210, 292, 206])
}

/** Which button goes on, and which one skips a voice. */
function ayuda(v: Vocast, x: CanvasRenderingContext2D): void {
  const t = v.op.ayuda?.(v.estado)
  if (t) v.textoChico(x, 160, 218, t, 'base', 2)
}

/** Takes `fadeCount` from every colour. The two inversions let an addition subtract, without reading pixels back. */
function fundido({ fadeCount }: Vocast, x: CanvasRenderingContext2D): void {
  if (fadeCount <= 0) return
  x.fillStyle = '#fff'
  x.globalCompositeOperation = 'difference'
  x.fillRect(0, 0, W, H)
  const f = Math.min(255, fadeCount)
  x.fillStyle = `rgb(${f} ${f} ${f})`
  x.globalCompositeOperation = 'lighter'
  x.fillRect(0, 0, W, H)
  x.fillStyle = '#fff'
  x.globalCompositeOperation = 'difference'
  x.fillRect(0, 0, W, H)
  x.globalCompositeOperation = 'source-over'
}
