// How bullets and blasts reach the targets: the weapons and the devices of the stage do what they always do, and then
// say where.
import { Vector3 } from 'three'
import type { Blancos } from './blancos'
import type { ArmasBlancos, Blanco, SensoresBlancos, Vidrio } from './tipos'
import { vidrioEn } from './vidrios'

/** Puts an operation in another's place. Answers the function that puts back just what was there. */
function envolver<T extends object, K extends keyof T>(o: T, cual: K, nueva: T[K]): () => void {
  const propia = Object.hasOwn(o, cual)
  const antes = o[cual]
  o[cual] = nueva
  return () => {
    // Somebody may have wrapped it again: then ours stays below his, and does nothing any more.
    if (o[cual] !== nueva) return
    if (propia) o[cual] = antes
    else Reflect.deleteProperty(o, cual)
  }
}

/** How deep in a wall a target still counts; m. */
const HOLGURA = 0.3
const DAÑO = 64
/** A pane hears a bullet that ended so near. */
const ROCE = 0.01

export class Enganches {
  private armas: ArmasBlancos | null = null
  private sensores: SensoresBlancos | null = null
  private soltarArmas: (() => void)[] = []
  private soltarSensores: (() => void)[] = []
  /** A blast of the weapons goes through the devices, too. */
  private enExplosion = false
  /** The pane that the last ray met, and how far off. */
  private tocado: Vidrio | null = null
  private lejos = 0

  constructor(private readonly b: Blancos) {}

  /** With every tick: each stage has weapons and devices of its own. */
  poner(armas: ArmasBlancos | null, sensores: SensoresBlancos | null): void {
    if (sensores !== this.sensores) {
      for (const fn of this.soltarSensores.splice(0)) fn()
      this.sensores = sensores
      if (sensores) this.conSensores(sensores)
    }
    if (armas === this.armas) return
    for (const fn of this.soltarArmas.splice(0)) fn()
    this.armas = armas
    if (armas) this.conArmas(armas)
  }

  private conSensores(s: SensoresBlancos): void {
    const explosion = s.explosion.bind(s)
    this.soltarSensores.push(
      envolver(s, 'explosion', (p, op) => {
        explosion(p, op)
        if (this.sensores === s && !this.enExplosion) this.b.explosion(p)
      }),
    )
  }

  private conArmas(a: ArmasBlancos): void {
    const pared = a.pared.bind(a)
    const bala = a.bala.bind(a)
    const explosion = a.explosion.bind(a)
    this.soltarArmas.push(
      envolver(a, 'pared', (o, d, lejos, malla) => {
        const muro = pared(o, d, lejos, malla)
        if (this.armas !== a || (malla && malla !== a.juego?.vista)) return muro
        const { vidrio, golpe } = vidrioEn(this.b.vidrios, o, d, muro?.distance ?? lejos)
        if (!vidrio) return muro
        this.tocado = vidrio
        this.lejos = golpe.distance
        return golpe
      }),
      envolver(a, 'bala', (o, d, tipo, daño = DAÑO, ...rango) => {
        this.tocado = null
        const r = bala(o, d, tipo, daño, ...rango)
        if (this.armas !== a || r.guardia) return r
        const hasta = r.impacto.distanceTo(o)
        // A shut door may have stopped it before the pane.
        if (this.tocado && hasta > this.lejos - ROCE) {
          this.b.golpearVidrio(this.tocado, 1)
          return r
        }
        const b = this.primero(o, d, hasta + HOLGURA)
        if (!b) return r
        r.impacto.copy(o).addScaledVector(d, avance)
        this.b.golpe(b, daño)
        return r
      }),
      envolver(a, 'explosion', (p, daño, arma) => {
        // Who explodes may be moved or cleared meanwhile.
        const donde = p.clone()
        const antes = this.enExplosion
        this.enExplosion = true
        try {
          return explosion(p, daño, arma)
        } finally {
          this.enExplosion = antes
          if (this.armas === a) {
            this.b.romperVidrios(donde)
            this.b.explosion(donde)
          }
        }
      }),
    )
  }

  /** The first living target on the way; how far off it is stands in `avance`. */
  private primero(o: Vector3, d: Vector3, lejos: number): Blanco | null {
    let mejor: Blanco | null = null
    avance = lejos
    for (const b of this.b.todos) {
      if (!b.vivo) continue
      const t = al.subVectors(b.centro, o).dot(d)
      if (t <= 0 || t > avance || al.addScaledVector(d, -t).lengthSq() > b.radio * b.radio) continue
      avance = t
      mejor = b
    }
    return mejor
  }

  soltar(): void {
    this.poner(null, null)
    this.tocado = null
  }
}

const al = new Vector3()
let avance = 0
