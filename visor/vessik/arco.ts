// The ray as one sees it: strands of light that jump anew in every tick, for a moment.
import { type Object3D, Vector3 } from 'three'
import { Cintas } from './cintas'

const HEBRAS = 3
const TRAMOS = 9
/** Ticks. */
const DURA = 11
/** How far a strand strays from the line at most, as a part of its length. */
const DESVIO = [0.035, 0.07, 0.1] as const
/** Each strand is a wide glow with a thin core in it: half its width in m, and its colour. */
const CAPAS = [
  { medio: 0.04, luz: [0.03, 0.12, 0.5] },
  { medio: 0.007, luz: [0.4, 0.6, 0.9] },
] as const
/** Each layer stands in two planes, so that no view looks along its edge. */
const PLANOS = 2
const POR_CINTA = (TRAMOS + 1) * 2
const CINTAS = HEBRAS * CAPAS.length * PLANOS

const eje = new Vector3()
const lados = [new Vector3(), new Vector3()]
const p = new Vector3()
const ARRIBA = new Vector3(0, 1, 0)
const COSTADO = new Vector3(1, 0, 0)
const azar = () => Math.random() * 2 - 1

export class Arco {
  private readonly cintas: Cintas
  private readonly hasta = new Vector3()
  private t = 0

  constructor(mundo: Object3D) {
    this.cintas = new Cintas(mundo, CINTAS, POR_CINTA)
    const { color } = this.cintas
    for (let v = 0; v < color.count; v++)
      color.array.set(CAPAS[Math.floor(v / POR_CINTA / PLANOS) % CAPAS.length].luz, v * 3)
  }

  get activo(): boolean {
    return this.t > 0
  }

  saltar(desde: Vector3, hasta: Vector3): void {
    this.hasta.copy(hasta)
    this.t = DURA
    this.trazar(desde)
  }

  /** One tick; it follows the hand. */
  cuadro(desde: Vector3): void {
    if (this.t === 0) return
    this.t--
    if (this.t > 0) this.trazar(desde)
    else this.cintas.malla.visible = false
  }

  private trazar(desde: Vector3): void {
    const { hasta } = this
    const { pos, malla } = this.cintas
    const largo = eje.subVectors(hasta, desde).length()
    malla.visible = largo > 0.01
    if (!malla.visible) return
    eje.divideScalar(largo)
    lados[0].crossVectors(eje, Math.abs(eje.y) > 0.9 ? COSTADO : ARRIBA).normalize()
    lados[1].crossVectors(lados[0], eje)
    // It flickers out.
    const fuerza = Math.min(1, this.t / 4) * (0.75 + 0.25 * Math.random())
    const [a, b] = lados
    const porHebra = CAPAS.length * PLANOS * POR_CINTA
    for (let h = 0; h < HEBRAS; h++)
      for (let i = 0; i <= TRAMOS; i++) {
        const k = i / TRAMOS
        const d = DESVIO[h] * largo * Math.sin(k * Math.PI)
        p.copy(desde).addScaledVector(eje, largo * k)
        p.addScaledVector(a, d * azar()).addScaledVector(b, d * azar())
        for (let c = 0; c < CAPAS.length; c++)
          for (let plano = 0; plano < PLANOS; plano++) {
            const v = h * porHebra + (c * PLANOS + plano) * POR_CINTA + i * 2
            const w = CAPAS[c].medio * fuerza
            const l = lados[plano]
            pos.setXYZ(v, p.x - l.x * w, p.y - l.y * w, p.z - l.z * w)
            pos.setXYZ(v + 1, p.x + l.x * w, p.y + l.y * w, p.z + l.z * w)
          }
      }
    pos.needsUpdate = true
  }

  soltar(): void {
    this.cintas.soltar()
  }
}
