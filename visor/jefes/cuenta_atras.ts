// A clock that counts down where the radar is. When its time is up, or when somebody takes it away before, it tells
// the script once how many seconds were left.
//
// Options: `-t` seconds, `-p` the procedure.
import { esNumero } from '../comun/leer'
import { DIGITO7, disposicionHud, RADAR } from '../hud'
import { Jefe } from './jefe'
import type { Jefes } from './jefes'
import { FPS } from './numeros'
import type { ActorJefe } from './tipos'

/** Steps of a clock that nobody has set. */
const SIN_TIEMPO = 10000
/**
 * Stages in which a clock without a time goes on from the one before: where the script keeps the seconds left.
 * Whoever has such a stage puts it here.
 */
export const TIEMPO_TRAIDO = new Map<string, string>()

/** Of the chase that steps everybody who takes part in it: a scene plays. */
const ESCENA = 0x40000000

type Rect = readonly [x: number, y: number, w: number, h: number]
/** Segments from top to bottom, left before right. */
const GRANDE: readonly Rect[] = [
  [1, 0, 7, 2],
  [0, 1, 2, 7],
  [7, 1, 2, 7],
  [1, 7, 7, 2],
  [0, 9, 2, 6],
  [7, 9, 2, 6],
  [1, 14, 7, 2],
]
const CHICA: readonly Rect[] = [
  [1, 0, 5, 2],
  [0, 1, 2, 5],
  [5, 1, 2, 5],
  [1, 5, 5, 2],
  [0, 7, 2, 5],
  [5, 7, 2, 5],
  [1, 11, 5, 2],
]
const PUNTOS = [
  [24, 36],
  [24, 43],
  [48, 37],
  [48, 44],
] as const

const ROJO = 'rgb(137,37,24)'
const APAGADO = 'rgb(24,8,0)'
const FONDO = 'rgba(40,4,2,.9)'

const ROTULOS = [
  { ruta: 'assets/jefes/jeep/cd_warn.png', x: 0, y: 1 },
  { ruta: 'assets/jefes/jeep/cd_keikoku.png', x: 1, y: 13 },
] as const
/** An image that can't be had is asked for again so many times. */
const REINTENTOS = 3

export class Countdown2 extends Jefe {
  /** Steps left. */
  tiempo: number
  /** −1: none, or it has run. */
  proc: number
  /** A chase steps it, where there is one. */
  readonly esJeep = true
  override pelea = false
  /** As large as the radar, a pixel for each unit of the HUD. */
  readonly cv: HTMLCanvasElement | null = null
  private readonly img: HTMLImageElement[] = []
  private lugar = ''

  constructor(actor: ActorJefe, mgr: Jefes) {
    super(actor, mgr)
    const t = this.opt('t', null)
    this.tiempo = Math.round((t || this.traido() || (t ?? SIN_TIEMPO / FPS)) * FPS)
    this.proc = this.procId('p') || -1
    if (typeof document === 'undefined') return
    this.cv = document.createElement('canvas')
    this.cv.width = RADAR.w
    this.cv.height = RADAR.h
    this.cv.style.cssText = 'position:fixed;pointer-events:none;z-index:5;image-rendering:pixelated'
    ;(document.getElementById('hud') ?? document.body).append(this.cv)
    mgr.reloj = this.cv
    this.img = ROTULOS.map(({ ruta }) => this.imagen(ruta))
  }

  private traido(): number {
    const { guion } = this.ctx
    const variable = guion && TIEMPO_TRAIDO.get(guion.st)
    const s = variable ? guion.vars.get(variable) : 0
    return esNumero(s, 0) ? s : 0
  }

  private imagen(ruta: string): HTMLImageElement {
    const img = new Image()
    let k = 0
    img.onerror = () => {
      if (++k > REINTENTOS) return
      setTimeout(() => {
        if (this.vivo) img.src = `${ruta}?r=${k}`
      }, k * 1000)
    }
    img.src = ruta
    return img
  }

  async iniciar(): Promise<void> {}

  override cuadro(): void {
    if (!this.mgr.__jeepSis) this.act()
  }

  /** One step. */
  act(): void {
    if (this.tiempo > 0 && --this.tiempo === 0) this.correr()
  }

  private correr(): void {
    const { proc } = this
    this.proc = -1
    if (proc > 0) this.mgr.correrProc(proc, [Math.trunc(this.tiempo / FPS)])
  }

  override dibujar(): void {
    const x = this.cv?.getContext('2d')
    if (!x) return
    this.colocar(x.canvas)
    x.clearRect(0, 0, RADAR.w, RADAR.h)
    if ((this.mgr.__jeepSis?.gameStatus ?? 0) & ESCENA) return
    x.fillStyle = '#000'
    x.fillRect(0, 0, RADAR.w, RADAR.h)
    x.fillStyle = FONDO
    x.fillRect(0, 0, RADAR.w, RADAR.h)

    const s = Math.trunc((this.tiempo * 100) / FPS)
    const centesimas = s % 100
    x.fillStyle = centesimas < 50 ? APAGADO : ROJO
    for (const [px, py] of PUNTOS) x.fillRect(px, py, 1, 2)
    x.fillStyle = ROJO
    dosCifras(x, GRANDE, Math.trunc(s / 6000) % 60, 3, 13, 32)
    dosCifras(x, GRANDE, Math.trunc(s / 100) % 60, 27, 37, 32)
    dosCifras(x, CHICA, centesimas, 51, 59, 35)
    x.fillRect(1, 29, 67, 1)
    x.fillRect(1, 50, 67, 1)
    if ((this.mgr.frame & 15) >= 8) return
    for (let i = 0; i < ROTULOS.length; i++)
      if (this.img[i].naturalWidth) x.drawImage(this.img[i], ROTULOS[i].x, ROTULOS[i].y)
  }

  /** Over the radar, wherever the HUD has it now. */
  private colocar({ style }: HTMLCanvasElement): void {
    const { clave, kcss, radar } = disposicionHud()
    if (clave === this.lugar) return
    this.lugar = clave
    style.left = `${radar[0] * kcss}px`
    style.top = `${radar[1] * kcss}px`
    style.width = `${RADAR.w * kcss}px`
    style.height = `${RADAR.h * kcss}px`
  }

  override destruir(): void {
    if (this.vivo) this.correr()
    super.destruir()
    this.cv?.remove()
    if (this.mgr.reloj === this.cv) this.mgr.reloj = null
  }
}

function dosCifras(
  x: CanvasRenderingContext2D,
  forma: readonly Rect[],
  n: number,
  x1: number,
  x2: number,
  y: number,
): void {
  cifra(x, forma, Math.trunc(n / 10), x1, y)
  cifra(x, forma, n % 10, x2, y)
}

function cifra(x: CanvasRenderingContext2D, forma: readonly Rect[], n: number, x0: number, y0: number): void {
  for (let i = 0; i < forma.length; i++) {
    if (!(DIGITO7[n] & (1 << i))) continue
    const [px, py, w, h] = forma[i]
    x.fillRect(x0 + px, y0 + py, w, h)
  }
}
