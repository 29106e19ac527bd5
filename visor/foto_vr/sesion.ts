// One photo session: the doll, the set round it, the way in, the clock and the way out. Positions are millimetres, times
// ticks of 1/30 s.
import type { Vector3 } from 'three'
import { dosCifras } from '../comun/cifras'
import { FPS } from '../comun/unidades'
import { type CamaraSet, camaraSet } from './camara'
import { Destello } from './destello'
import { Escenario } from './escenario'
import { INTRO, sucesosIntro, type TomaIntro, tomaIntro } from './intro'
import { Muneca } from './muneca'
import type { OpcionesFoto } from './tipos'

/** Who stands there has left by the door. */
const SALIDA = { x: 5000, z: 24_000 } as const
const PITIDOS = 10
const SE = { PITIDO: 0xb8, FIN: [0xb9, 0xba] } as const
const RELOJ = { x: 130, y: 16, color: '255,255,255' } as const

type Texto = (x: CanvasRenderingContext2D, s: string, X: number, Y: number, color: string) => void

export class SesionFoto {
  estado: 'intro' | 'juego' = 'intro'
  /** Ticks since it began, ticks of the intro, and ticks left on the clock. */
  f = 0
  fi = 0
  tiempo: number
  pitidos = PITIDOS

  readonly muneca: Muneca
  readonly escenario: Escenario
  private readonly destello = new Destello()
  private readonly camara: CamaraSet
  private soltada = false

  constructor(readonly op: OpcionesFoto) {
    this.tiempo = Math.round(op.foto.tiempo * FPS)
    this.camara = camaraSet(op.jugador)
    this.muneca = new Muneca(op)
    this.escenario = new Escenario(op, n => this.destellar(n))
  }

  // ---- the doll, for whoever asks the session

  get ctrl() {
    return this.muneca.ctrl
  }
  get correccion() {
    return this.muneca.correccion
  }
  get huesos() {
    return this.muneca.huesos
  }
  get poseN() {
    return this.muneca.poseN
  }
  mirar(modo: number, ticks: number, punto: Vector3): void {
    this.muneca.mirar(modo, ticks, punto)
  }

  // ---- its life

  /** Rejects on the first file that can't be read. */
  async cargar(): Promise<void> {
    try {
      await this.muneca.cargar()
      await this.escenario.cargar()
      this.muneca.empezar()
    } finally {
      // Let go while it loaded: what has come since goes, too.
      if (this.soltada) this.soltar()
    }
  }

  /** Frees what it has made. The group is the caller's to remove. */
  soltar(): void {
    this.soltada = true
    this.muneca.soltar()
    this.escenario.soltar()
  }

  /** One tick; `juega`: the player may move. Answers how the session has ended. */
  cuadro(juega: boolean): 'tiempo' | 'salida' | null {
    this.f++
    if (this.estado === 'intro') {
      sucesosIntro(this)
      if (++this.fi >= INTRO) this.estado = 'juego'
    }
    this.muneca.cuadro()
    this.escenario.cuadro()
    this.destello.cuadro()
    this.escenario.colorear(this.f)
    if (this.estado !== 'juego' || !juega) return null
    if (this.correReloj()) return 'tiempo'
    const { x, z } = this.op.jugador.position
    return Math.abs(x) * 1000 <= SALIDA.x && z * 1000 >= SALIDA.z ? 'salida' : null
  }

  /** True when it has run out. One that begins at 0 never does. */
  private correReloj(): boolean {
    if (this.tiempo === 0) return false
    this.tiempo--
    if (this.pitidos > 0 && this.tiempo < this.pitidos * FPS) {
      this.pitidos--
      this.op.sonar(SE.PITIDO)
    }
    if (this.tiempo > 0) return false
    for (const id of SE.FIN) this.op.sonar(id)
    return true
  }

  // ---- what one sees

  /** A white flash; a shorter one than what is left of the last goes unseen. */
  destellar(ticks: number): void {
    this.destello.empezar(ticks)
  }

  /** 0 to 1. */
  get blanco(): number {
    return this.destello.nivel
  }

  /** The answer is reused. */
  camaraIntro(): TomaIntro {
    return tomaIntro(this.fi, this.op.foto.intro, this.camJuego())
  }

  /** The view from above; the answer is reused. */
  camJuego() {
    return this.camara()
  }

  dibujar(x: CanvasRenderingContext2D, texto: Texto): void {
    if (this.estado === 'juego') texto(x, relojDe(this.tiempo), RELOJ.x, RELOJ.y, RELOJ.color)
  }
}

/** Minutes, seconds and hundredths. */
export const relojDe = (t: number): string =>
  [t / (60 * FPS), (t / FPS) % 60, ((t % FPS) * 100) / FPS].map(n => dosCifras(Math.floor(n))).join(':')
