// One truck that hunts the player. It keeps behind him, changes lanes, has its gunner shoot, and rams. Each of these
// is told beforehand for as long as the difficulty allows. Who drives steers round what lies on the road, unless he is
// busy with one of them. A truck never dies: it ends up in the brine, and floats.
import { type ActorJeep, Blanco, LADO, P, type Sistema, T, trunc, type V, V3 } from '../persecucion/jeep_base'
import { CAMINO, CAMION, CARRILES, mm, ORILLA, PILETA, PLATAFORMA } from './medidas'

/** What a sack takes from it. */
export const SACO = 100

const LEJOS = mm(-75)
/** Where its bumper keeps: while it follows, and when it has rammed. */
const SIGUE = mm(-13.5)
const TOCA = mm(PLATAFORMA.cola - 0.35)
const FRENA = mm(-19)

/** Steps: of the blinker, between two shots, for which the gunner no longer follows, after a hit. */
const GUIÑO = 22
const CADENCIA = 4
const FIJO = 10
const ATURDE = 50
/** Steps of warning by difficulty, from very easy on. */
const AVISO = [54, 46, 38, 32, 27]
/** Ways in a step. */
const PASO = { viene: mm(0.55), lado: mm(0.11), carga: mm(0.5), cede: mm(0.22) } as const

export type Acto =
  | 'viene'
  | 'sigue'
  | 'guiña'
  | 'cambia'
  | 'apunta'
  | 'tira'
  | 'pita'
  | 'embiste'
  | 'cede'
  | 'aturdido'
  | 'cae'
  | 'frena'

/** What it does one after the other, over and over. Two trucks of different temper. */
export interface Genio {
  vida: number
  tiros: number
  /** Steps of rest before each act. */
  pausa: number
  plan: readonly ('guiña' | 'apunta' | 'pita')[]
}
export const GENIOS: readonly Genio[] = [
  { vida: 3 * SACO, tiros: 4, pausa: 30, plan: ['guiña', 'apunta', 'guiña', 'apunta', 'pita'] },
  { vida: 4 * SACO, tiros: 6, pausa: 20, plan: ['guiña', 'pita', 'guiña', 'apunta', 'apunta'] },
]

/** What its driver sees. */
export interface Delante {
  /** The player's feet. */
  pies: V
  /** Something lies on a lane, or flies there. */
  hay(carril: number): boolean
}

export interface OyenteCamion {
  /** A new act begins. */
  actua(a: Acto): void
  /** A shot from the muzzle towards a place. */
  tira(boca: V, a: V): void
  /** Its bumper hits the tailgate. */
  choca(): void
  golpeado(): void
  /** Its wheels are in the brine. */
  moja(): void
}

export class Camion implements ActorJeep {
  acto: Acto = 'viene'
  /** Steps in this act. */
  t = 0
  /** Middle of the bumper, on the road. */
  readonly p: V = V3(0, mm(CAMINO), LEJOS)
  /** Lane, and the one that it changes to. */
  carril = 1
  /** Where the gunner aims. */
  readonly mira = V3()
  readonly blanco: Blanco
  /** It has gone, or isn't worth a look any more. */
  fuera = false
  private paso = 0
  private readonly boca = V3()
  private readonly punto = V3()

  constructor(
    readonly sis: Sistema,
    readonly genio: Genio,
    private readonly dificultad: number,
    private readonly delante: Delante,
    private readonly oyente: OyenteCamion,
  ) {
    const medio = V3(mm(CAMION.ancho), mm(CAMION.alto / 2), mm(CAMION.largo / 2))
    this.blanco = new Blanco(sis, T.POWER, LADO.ENEMIGO, medio, this).power(P.DECREASE, 0, genio.vida, 0)
  }

  /** The gunner no longer follows: his shots go there. */
  get fija(): boolean {
    return this.acto === 'tira' || (this.acto === 'apunta' && this.t > this.aviso - FIJO)
  }
  get aviso(): number {
    return AVISO[this.dificultad + 1] ?? AVISO[2]
  }
  /** It can be hit: what hits it once has done so. */
  get expuesto(): boolean {
    return !A_SALVO.has(this.acto)
  }

  private pasar(a: Acto): void {
    this.acto = a
    this.t = 0
    this.blanco.clase = this.expuesto ? T.POWER : T.AVAIL
    this.oyente.actua(a)
  }

  alGolpe(): void {
    // At full speed it runs into the sack, not over it.
    if (this.acto === 'pita' || this.acto === 'embiste') this.blanco.vital -= SACO
    this.patinar()
  }
  /** Hit by something else. */
  herir(puntos: number): void {
    if (!this.expuesto || puntos <= 0) return
    const antes = Math.ceil(this.blanco.vital / SACO)
    this.blanco.vital -= puntos
    // Bullets wear it down; it swerves as often as for sacks.
    if (Math.ceil(this.blanco.vital / SACO) < antes) this.patinar()
  }
  private patinar(): void {
    this.oyente.golpeado()
    this.pasar(this.blanco.vital > 0 ? 'aturdido' : 'cae')
  }
  /** The road is over for it. */
  rendir(): void {
    if (this.acto !== 'cae') this.pasar('frena')
  }

  act(): void {
    this.t++
    ACTOS[this.acto](this)
    const { p, blanco } = this
    this.punto.x = p.x
    this.punto.y = p.y + blanco.size.y
    this.punto.z = p.z - blanco.size.z
    blanco.mover(this.punto)
  }

  destruir(): void {
    this.blanco.liberar()
  }

  // ---------------------------------------------------------------- acts

  /** Towards its place behind the player and the middle of its lane. True when it is there. */
  private rodar(z: number, v: number): boolean {
    const { p } = this
    const x = mm(CARRILES[this.carril])
    const lado = Math.min(PASO.lado, Math.abs(x - p.x))
    p.x += Math.sign(x - p.x) * lado
    const largo = Math.min(v, Math.abs(z - p.z))
    p.z += Math.sign(z - p.z) * largo
    return p.z === z && p.x === x
  }

  viene(): void {
    // Fast from afar, gently at the end.
    const v = Math.max(mm(0.05), Math.min(PASO.viene, trunc((SIGUE - this.p.z) / 24)))
    if (this.rodar(SIGUE, v)) this.pasar('sigue')
  }
  sigue(): void {
    if (this.delante.hay(this.carril)) {
      const libre = [1, 0, 2].find(c => c !== this.carril && !this.delante.hay(c))
      this.carril = libre ?? this.carril
    }
    this.rodar(SIGUE, PASO.cede)
    if (this.t < this.genio.pausa) return
    const { plan } = this.genio
    this.pasar(plan[this.paso++ % plan.length])
  }
  guiña(): void {
    if (this.t === 1) this.carril = this.elegirCarril()
    if (this.t >= GUIÑO) this.pasar('cambia')
  }
  /** Where the player is; when it is there already, to a side. */
  private elegirCarril(): number {
    const x = this.delante.pies.x
    const suyo = x < mm(-0.6) ? 0 : x > mm(0.6) ? 2 : 1
    if (suyo !== this.carril) return suyo
    return suyo === 1 ? this.paso & 2 : 1
  }
  cambia(): void {
    if (this.rodar(SIGUE, PASO.cede)) this.pasar('sigue')
  }
  apunta(): void {
    if (this.t <= this.aviso - FIJO) {
      this.mira.x = this.delante.pies.x
      this.mira.y = mm(1.05)
      this.mira.z = this.delante.pies.z
    }
    if (this.t >= this.aviso) this.pasar('tira')
  }
  tira(): void {
    const n = trunc((this.t - 1) / CADENCIA)
    if (n >= this.genio.tiros) {
      this.pasar('sigue')
      return
    }
    if ((this.t - 1) % CADENCIA) return
    const { punto, mira } = this
    // A short sweep across the place.
    punto.x = mira.x + trunc((n - (this.genio.tiros - 1) / 2) * mm(0.12))
    punto.y = mira.y
    punto.z = mira.z
    this.oyente.tira(this.cano(), punto)
  }
  /** Where the gunner's shots leave. */
  cano(): V {
    const { boca, p } = this
    boca.x = p.x + mm(CAMION.boca[0])
    boca.y = p.y + mm(CAMION.boca[1])
    boca.z = p.z + mm(CAMION.boca[2])
    return boca
  }
  pita(): void {
    if (this.t >= this.aviso) this.pasar('embiste')
  }
  embiste(): void {
    this.p.z = Math.min(TOCA, this.p.z + PASO.carga)
    if (this.p.z < TOCA) return
    this.oyente.choca()
    this.pasar('cede')
  }
  cede(): void {
    if (this.rodar(SIGUE, PASO.cede)) this.pasar('sigue')
  }
  aturdido(): void {
    this.rodar(FRENA, PASO.cede)
    if (this.t >= ATURDE) this.pasar('sigue')
  }
  /** Off the road, to the west unless it drives on the eastern lane, down into the brine, and gone with the world. */
  cae(): void {
    const { p, sis } = this
    const lado = p.x > mm(1) ? 1 : -1
    p.x += lado * Math.max(0, mm(0.3) - 2 * this.t)
    if (Math.abs(p.x) > mm(ORILLA)) {
      if (p.y === mm(CAMINO)) this.oyente.moja()
      p.y = Math.max(mm(PILETA - 0.5), p.y - mm(0.06))
    }
    // It slows down to the pace of the ground.
    p.z += trunc((sis.pos.z * Math.min(this.t, 40)) / 40)
    if (p.z < LEJOS) this.fuera = true
  }
  frena(): void {
    const { p, sis } = this
    p.z += trunc((sis.pos.z * Math.min(this.t, 60)) / 60)
    if (p.z < LEJOS) this.fuera = true
  }
}

/** Nothing hits it meanwhile. */
const A_SALVO: ReadonlySet<Acto> = new Set<Acto>(['aturdido', 'cae', 'frena'])

const ACTOS: Record<Acto, (c: Camion) => void> = {
  viene: c => c.viene(),
  sigue: c => c.sigue(),
  guiña: c => c.guiña(),
  cambia: c => c.cambia(),
  apunta: c => c.apunta(),
  tira: c => c.tira(),
  pita: c => c.pita(),
  embiste: c => c.embiste(),
  cede: c => c.cede(),
  aturdido: c => c.aturdido(),
  cae: c => c.cae(),
  frena: c => c.frena(),
}
