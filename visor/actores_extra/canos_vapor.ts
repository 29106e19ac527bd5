// Steam pipes with a leak: a hiss as a warning, then a jet that burns whoever stands in it, once a time.
//
// Options, one value or triple for each mouth: `-m` colour of the steam, `-c` place, `-v` direction of the jet,
// `-t` how seldom it begins (in one of so many ticks).
import { Quaternion, Vector3 } from 'three'
import type { Actor, Punto3 } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { ANIME_VAPOR } from './animes'
import { eulerYXZ, lista, randS, randU, vecs } from './opciones'
import type { ActorExtra } from './tipos'

const SE_SILBA = 176
const SE_CHORRO = 177
const DAÑO = 32
/** The player's middle above his feet, and half of his height; m. */
const MEDIO_ORVEK = 0.9
const ALTO_ORVEK = 0.6
/** Half the side of the hot box at the mouth and at the far end, and at the near end of a jet; m. */
const CALOR = 0.3
const CALOR_CERCA = 0.2
/** Ticks of flight to the near and to the far end of a jet. */
const CERCA = 4
const LEJOS = 14

interface Boca {
  tipo: number
  p: Punto3
  d: Punto3
  cada: number
  fase: 'calla' | 'silba' | 'sale' | 'quema'
  t: number
  /** mm a tick */
  vel: Punto3
  quemo: boolean
}

const QUIETO: Punto3 = [0, 0, 0]
const giro = new Quaternion()
const chorro = new Vector3()

export class CañosVapor implements ActorExtra {
  static readonly efectos = [SE_SILBA, SE_CHORRO]
  readonly objs = []
  private readonly bocas: Boca[]

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    const [p, d, t] = [vecs(a, 'c'), vecs(a, 'v'), lista(a, 't')]
    this.bocas = lista(a, 'm').map((m, i) => ({
      tipo: m >= 0 && m <= 3 ? Math.trunc(m) : 0,
      p: p[i] ?? QUIETO,
      d: d[i] ?? QUIETO,
      cada: Math.max(1, Math.trunc(t[i] ?? 1)),
      fase: 'calla',
      t: 0,
      vel: [0, 0, 0],
      quemo: false,
    }))
  }

  cuadro(): void {
    for (const b of this.bocas) this.paso(b)
  }

  private paso(b: Boca): void {
    if (b.fase === 'calla') {
      if (randU(1024) % b.cada !== 0) return
      b.t = randU(8) + 16
      b.fase = 'silba'
      b.quemo = false
      this.sonar(SE_SILBA, b)
    }
    if (b.fase === 'silba') {
      if (b.t > 0) {
        if (b.t % 4 === 0) {
          this.quemar(b, 0, CALOR)
          this.vapor(b, QUIETO)
        }
      } else if (randU(32) >= 5) this.abrir(b)
      else b.fase = 'calla'
    } else if (b.fase === 'sale') {
      if (b.t <= 0) {
        b.t = randU(64)
        b.fase = 'quema'
      } else this.vapor(b, b.vel)
    } else if (b.t <= 0) b.fase = 'calla'
    else {
      this.quemar(b, LEJOS, CALOR)
      this.quemar(b, CERCA, CALOR_CERCA)
      this.vapor(b, b.vel)
    }
    b.t--
  }

  /** No two jets go quite the same way. */
  private abrir(b: Boca): void {
    this.sonar(SE_CHORRO, b)
    b.t = 15
    b.fase = 'sale'
    eulerYXZ(b.d[0] + randS(64), b.d[1] + randS(64), b.d[2] + randS(64), giro)
    chorro.set(0, 10, 100).applyQuaternion(giro)
    b.vel = [chorro.x + randS(8), chorro.y + randS(8), chorro.z + randS(8)]
  }

  private sonar(id: number, { p }: Boca): void {
    this.E.sonido(id, new Vector3(...p).multiplyScalar(MM), 'bomba')
  }

  private vapor({ p, tipo }: Boca, speed: Punto3): void {
    const pos = p.map(v => v + randS(32))
    this.E.anime(ANIME_VAPOR, { pos, speed, scr: tipo, anim: randU(1024) % 30 })
  }

  /** `n`: ticks of flight from the mouth; `s`: half the side of the hot box. */
  private quemar(b: Boca, n: number, s: number): void {
    const j = this.E.jugador()
    if (!j || b.quemo) return
    const lejos = (v: number, eje: 0 | 1 | 2) => Math.abs(v - (b.p[eje] + b.vel[eje] * n) * MM)
    if (lejos(j.x, 0) >= s || lejos(j.y + MEDIO_ORVEK, 1) >= s + ALTO_ORVEK || lejos(j.z, 2) >= s) return
    b.quemo = true
    this.E.ctx.dañarOrvek?.(DAÑO)
  }
}
