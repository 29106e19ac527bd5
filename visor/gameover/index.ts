// GAME OVER: a logo of straight lines flies in over a fade to black, then the player goes on or gives up. It has a
// clock of its own, 20 ticks a second, and works without its pictures.
import { Ausente, traerArchivo } from '../comun/archivo'
import { lista, listaDe, numeros, registro } from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import { trasCarga } from '../comun/tras_carga'
import { dibujarVuelo, type LineaVuelo, lineaVuelo, QUIETA } from '../comun/vuelo_lineas'

const TIC = 1 / 20
const W = 320
const H = 240
/** Lines that a pack's logo may have. */
const LINEAS_MAX = 500

/** `count`: fading in below it, at it waiting for a choice, above it leaving. */
const ESPERA = 256
const FIN = 542
const PULSO = 64
/** Strength of a landing line's flash. */
const LUZ = 0.9

const CONTINUE = 0
const EXIT = 1
const SE = { CURSOR: 31, SIGUE: 102, SALE: 33 } as const
/** Where the options stand, and the height that answers to a finger. */
const LUGAR = { sigue: [70, 126], sale: [199, 126], sola: [128, 126], desde: 110, hasta: 150 } as const

interface Opcion {
  cv: HTMLCanvasElement
  /** The picture as it is, and as it is tinted now. */
  datos: ImageData
  tinte: ImageData
}

export interface OpcionesFin {
  puedeSeguir?: boolean
  alSeguir?: () => void
  alSalir?: () => void
}

function leerLinea(v: unknown): LineaVuelo | null {
  const [x0 = 0, y0 = 0, x1 = 0, y1] = numeros(v, -2 * W, 2 * W)
  return y1 === undefined ? null : lineaVuelo(x0, y0, x1, y1)
}

export class GameOver {
  activo = false
  /** Progress of the logo; 0 once it is done. */
  step = 0
  count = 0
  option = CONTINUE
  gradient = 0
  /** Darkness, 0..255. */
  fondo = 0
  /** Somebody else darkens what lies behind the screen. */
  aparte: (() => boolean) | null = null
  puedeSeguir = true
  alSeguir: (() => void) | undefined
  alSalir: (() => void) | undefined
  /** Plays an effect. */
  se: ((id: number) => void) | null = null
  readonly cv: HTMLCanvasElement | null = null

  private lineas: LineaVuelo[] = []
  private readonly imagenes: (Opcion | null)[] = [null, null]
  private acum = 0
  private sucio = false

  constructor(contenedor: HTMLElement | null = typeof document === 'undefined' ? null : document.body) {
    if (!contenedor) return
    this.cv = document.createElement('canvas')
    this.cv.id = 'game-over'
    this.cv.hidden = true
    this.cv.style.cssText =
      'position:fixed;inset:0;width:100%;height:100%;z-index:9;image-rendering:pixelated;touch-action:none'
    this.cv.addEventListener('pointerdown', e => this.toque(e))
    contenedor.append(this.cv)
    // Whoever still holds a key since he died has chosen nothing.
    addEventListener('keydown', e => e.repeat || this.tecla(e), true)
    void trasCarga().then(() => this.cargar())
  }

  /** Both pictures are there. */
  get listo(): boolean {
    return this.imagenes.every(i => i !== null)
  }

  private async cargar(): Promise<void> {
    const imagen = async (i: number, nombre: string) => {
      const img = new Image()
      img.src = `assets/hud/${nombre}.png`
      await img.decode()
      const cv = document.createElement('canvas')
      cv.width = img.width
      cv.height = img.height
      const x = cv.getContext('2d', { willReadFrequently: true })
      if (!x) return
      x.drawImage(img, 0, 0)
      const leer = () => x.getImageData(0, 0, cv.width, cv.height)
      this.imagenes[i] = { cv, datos: leer(), tinte: leer() }
    }
    // Without them the keys still choose.
    void imagen(CONTINUE, 'go_continue').catch(() => {})
    void imagen(EXIT, 'go_exit').catch(() => {})
    try {
      this.ponerLogo(registro(await traerArchivo('hud/gameover.json')).lineas)
    } catch (e) {
      if (!(e instanceof Ausente)) registrarError('gameover', `hud/gameover.json: ${mensajeDe(e)}`)
    }
  }

  /** Lines [x0, y0, x1, y1] in a frame of 320 × 240. */
  ponerLogo(v: unknown): void {
    this.lineas = listaDe(lista(v).slice(0, LINEAS_MAX), leerLinea)
  }

  iniciar({ puedeSeguir = true, alSeguir, alSalir }: OpcionesFin = {}): void {
    Object.assign(this, { puedeSeguir, alSeguir, alSalir, activo: true, step: 1 })
    this.option = puedeSeguir ? CONTINUE : EXIT
    this.count = this.gradient = this.fondo = this.acum = 0
    this.sucio = true
    if (this.cv) this.cv.hidden = false
  }

  cerrar(): void {
    this.activo = false
    if (this.cv) this.cv.hidden = true
  }

  // ---------------------------------------------------------------- time

  /** Every display frame, `dt` in seconds. */
  dibujar(dt: number): void {
    if (!this.activo) return
    this.acum += dt
    while (this.activo && this.acum >= TIC) {
      this.acum -= TIC
      this.tic()
      this.sucio = true
    }
    if (this.activo) this.pintar()
  }

  private tic(): void {
    if (this.count < ESPERA) {
      this.fondo = Math.min(255, this.count * 2)
      this.count += 3
      if (this.count >= ESPERA) this.count = this.step > 0 ? ESPERA - 1 : ESPERA
    } else {
      this.fondo = 255
      if (this.count === ESPERA) this.gradient = (this.gradient + 1) % PULSO
      else {
        this.count += 4
        if (this.count > FIN) {
          this.cerrar()
          if (this.option === CONTINUE) this.alSeguir?.()
          else this.alSalir?.()
        }
      }
    }
    if (this.step > 0) this.step = this.step < this.lineas.length + QUIETA ? this.step + 2 : 0
  }

  // ---------------------------------------------------------------- picture

  /** Scale of the logical frame, and where it begins in the window. */
  escala(): { s: number; ox: number; oy: number } {
    const s = Math.min(innerWidth / W, innerHeight / H)
    return { s, ox: (innerWidth - W * s) / 2, oy: (innerHeight - H * s) / 2 }
  }

  private pintar(): void {
    const { cv } = this
    const c = cv?.getContext('2d')
    if (!cv || !c) return
    if (cv.width !== innerWidth || cv.height !== innerHeight) {
      cv.width = innerWidth
      cv.height = innerHeight
      this.sucio = true
    }
    if (!this.sucio) return
    this.sucio = false
    c.setTransform(1, 0, 0, 1, 0, 0)
    c.clearRect(0, 0, cv.width, cv.height)
    c.fillStyle = `rgb(0 0 0 / ${this.aparte?.() ? 0 : Math.min(1, this.fondo / 255)})`
    c.fillRect(0, 0, cv.width, cv.height)
    const { s, ox, oy } = this.escala()
    c.setTransform(s, 0, 0, s, ox, oy)
    c.lineWidth = Math.max(1, Math.round(0.9 * s)) / s
    dibujarVuelo(c, this.lineas, this.step, LUZ)
    if (this.step === 0 && this.listo) this.opciones(c)
  }

  private opciones(c: CanvasRenderingContext2D): void {
    const pulso = this.gradient <= PULSO / 2 ? this.gradient : PULSO - this.gradient
    const poner = (cual: number, [x, y]: readonly [number, number]) => {
      const o = this.imagenes[cual]
      if (!o) return
      tintar(o, cual === this.option ? 48 + 4 * pulso : 48)
      c.imageSmoothingEnabled = false
      c.drawImage(o.cv, x, y)
    }
    if (!this.puedeSeguir) {
      poner(EXIT, LUGAR.sola)
      return
    }
    poner(CONTINUE, LUGAR.sigue)
    poner(EXIT, LUGAR.sale)
  }

  // ---------------------------------------------------------------- input

  tecla(e: { key: string; code: string; preventDefault?(): void; stopImmediatePropagation?(): void }): void {
    if (!this.activo || this.count !== ESPERA) return
    const { code } = e
    if (code === 'ArrowRight' || code === 'KeyD') this.elegir(EXIT)
    else if (code === 'ArrowLeft' || code === 'KeyA') this.elegir(CONTINUE)
    else if (code === 'Enter' || code === 'Space') this.tomar()
    else return
    e.preventDefault?.()
    e.stopImmediatePropagation?.()
  }

  toque(e: { clientX: number; clientY: number }): void {
    if (!this.activo || this.count !== ESPERA) return
    const { s, ox, oy } = this.escala()
    const y = (e.clientY - oy) / s
    if (y <= LUGAR.desde || y >= LUGAR.hasta) return
    const cual = this.puedeSeguir && (e.clientX - ox) / s < W / 2 ? CONTINUE : EXIT
    if (cual === this.option) this.tomar()
    else this.elegir(cual)
  }

  private elegir(cual: number): void {
    if (cual === this.option || !this.puedeSeguir) return
    this.option = cual
    this.gradient = 0
    this.se?.(SE.CURSOR)
  }

  private tomar(): void {
    this.count = ESPERA + 1
    this.gradient = PULSO / 2
    this.se?.(this.option === CONTINUE ? SE.SIGUE : SE.SALE)
  }
}

/** Takes the red out and gives green and blue this strength; 128 leaves them as they are. */
function tintar({ cv, datos, tinte }: Opcion, fuerza: number): void {
  const [de, a] = [datos.data, tinte.data]
  for (let i = 0; i < de.length; i += 4) {
    a[i] = 0
    a[i + 1] = ((de[i + 1] ?? 0) * fuerza) / 128
    a[i + 2] = ((de[i + 2] ?? 0) * fuerza) / 128
  }
  cv.getContext('2d')?.putImageData(tinte, 0, 0)
}
