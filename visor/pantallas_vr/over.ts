// A failed room: it goes dark while a sign of straight lines flies together, then the player goes on or leaves.
// The screen has a clock of its own, slower while it comes.
import { CODIGO } from '../comun/codigos_sonido'
import { dibujarVuelo, type LineaVuelo, lineaVuelo, QUIETA } from '../comun/vuelo_lineas'
import { ANCHO, velar } from './marco'
import { modular } from './modular'
import { type Color, type Contexto, type Imagen, type Musica, SE, type Sonar } from './tipos'

/** `count`: coming below it, at it waiting for the choice, above it leaving. */
const ESPERA = 256
const FIN = 542
/** Seconds of a tick while it comes, and after; what one call may take, and run. */
const TIC = { llega: 1 / 20, sigue: 1 / 30 } as const
const DT_MAX = 0.25
const TICS_MAX = 8
/** The set's song of defeat. */
const DERROTA = 3
/** When is said who saw the player, and when the room speaks. */
const AVISO = 30
const VOZ = 120

const SEGUIR = 0
const SALIR = 1
const AVISOS = { guardia: SE.GUARDIA, camara: SE.CAMARA } as const

/** The pictures of both answers, and the band that answers to a finger. */
const LUGAR = { sigue: [66, 123], sale: [191, 123], sola: [135, 123], desde: 110, hasta: 145 } as const
const MITAD = ANCHO / 2

const PULSO = 64
const APAGADA: Color = [0, 48, 48]
/** The chosen answer breathes: there and back. */
const BRILLOS: readonly Color[] = Array.from({ length: PULSO / 2 + 1 }, (_, g) => [0, 48 + 4 * g, 48 + 4 * g])

export interface OpcionesOver {
  /** Four numbers a line: from where to where. */
  lineas: readonly number[]
  /** The pictures of both answers. */
  goC: Imagen | null | undefined
  goE: Imagen | null | undefined
  /** One can only leave. */
  sinContinue: boolean
  /** Who saw the player. */
  quien: 'guardia' | 'camara' | null
  voz: (() => void) | null
  sonar: Sonar
  sonido?: Musica | null | undefined
  alSeguir: () => void
  alSalir: () => void
}

export class OverVR {
  readonly d: OpcionesOver
  activo = true
  /** Lines that have come; 0 once the sign is at rest. */
  step = 1
  count = 0
  option: number
  gradient = 0
  /** Darkness of the room, and of the screen itself when it goes, 0..255. */
  fondoV = 0
  salida = 0
  private readonly lineas: LineaVuelo[]
  private acum = 0

  constructor(d: OpcionesOver) {
    this.d = d
    this.option = d.sinContinue ? SALIR : SEGUIR
    const N = Math.floor(d.lineas.length / 4)
    this.lineas = Array.from({ length: N }, (_, i) => {
      const [x0 = 0, y0 = 0, x1 = 0, y1 = 0] = d.lineas.slice(i * 4, i * 4 + 4)
      return lineaVuelo(x0, y0, x1, y1, i === N - 1 || i === N - 3)
    })
    d.sonido?.codigo(CODIGO.cortaBucles)
    d.sonido?.codigo(CODIGO.termina05s)
    d.sonar(SE.DERROTA)
  }

  /** The player can choose. */
  get eligiendo(): boolean {
    return this.count === ESPERA
  }

  /** Every display frame, `dt` in seconds. */
  actualizar(dt: number): void {
    this.acum += Math.min(dt, DT_MAX)
    for (let n = 0; n < TICS_MAX && this.activo; n++) {
      const tic = this.count < ESPERA ? TIC.llega : TIC.sigue
      if (this.acum < tic - 1e-9) return
      this.acum -= tic
      this.tic()
    }
  }

  private tic(): void {
    const { d } = this
    if (this.count < ESPERA) this.entrar()
    else {
      this.fondoV = 255
      if (this.count === ESPERA) this.gradient = (this.gradient + 1) % PULSO
      else {
        this.salida = Math.min(this.count - ESPERA, 255)
        this.count += 4
        if (this.count > FIN) {
          this.activo = false
          if (this.option === SEGUIR) d.alSeguir()
          else d.alSalir()
          return
        }
      }
    }
    if (this.step > 0) this.step = this.step < this.lineas.length + QUIETA ? this.step + 3 : 0
  }

  private entrar(): void {
    const { d, count } = this
    if (count === AVISO && d.quien) d.sonar(AVISOS[d.quien])
    if (count === VOZ) {
      d.voz?.()
      d.sonido?.codigo(CODIGO.cancion | DERROTA)
    }
    this.fondoV = 2 * count
    this.count += 3
    // The choice waits for the sign.
    if (this.count >= ESPERA) this.count = this.step > 0 ? ESPERA - 1 : ESPERA
  }

  // ---------------------------------------------------------------- input

  /** A button by its name. */
  tecla(t: string): void {
    if (!this.activo || !this.eligiendo) return
    if (t === 'ok' || t === 'start') this.tomar()
    else if (t === 'der') this.resaltar(SALIR)
    else if (t === 'izq') this.resaltar(SEGUIR)
  }

  /** A point of the frame. */
  clic(x: number, y: number): void {
    if (!this.activo || !this.eligiendo || y < LUGAR.desde || y > LUGAR.hasta) return
    const cual = !this.d.sinContinue && x < MITAD ? SEGUIR : SALIR
    if (cual === this.option) this.tomar()
    else this.resaltar(cual)
  }

  private resaltar(cual: number): void {
    if (this.d.sinContinue || cual === this.option) return
    this.option = cual
    this.gradient = 0
    this.d.sonar(SE.CURSOR)
  }

  private tomar(): void {
    this.count = ESPERA + 1
    this.gradient = PULSO / 2
    this.d.sonar(this.option === SEGUIR ? SE.SIGUE : SE.SALE)
  }

  // ---------------------------------------------------------------- picture

  dibujar(c: Contexto, _margen: number): void {
    velar(c, this.fondoV / 255)
    // Lines run through the middle of their pixels.
    c.translate(0.5, 0.5)
    c.lineWidth = 1
    dibujarVuelo(c, this.lineas, this.step)
    c.translate(-0.5, -0.5)
    if (this.step === 0 && this.d.goC) this.opciones(c)
    velar(c, this.salida / 255)
  }

  private opciones(c: Contexto): void {
    const { goC, goE, sinContinue } = this.d
    if (sinContinue) this.opcion(c, goE, SALIR, LUGAR.sola)
    else {
      this.opcion(c, goC, SEGUIR, LUGAR.sigue)
      this.opcion(c, goE, SALIR, LUGAR.sale)
    }
  }

  private opcion(
    c: Contexto,
    img: Imagen | null | undefined,
    cual: number,
    [x, y]: readonly [number, number],
  ): void {
    const g = this.gradient <= PULSO / 2 ? this.gradient : PULSO - this.gradient
    const copia = modular(img, cual === this.option ? (BRILLOS[g] ?? APAGADA) : APAGADA)
    if (copia) c.drawImage(copia, x, y)
  }
}
