// A simple electric arc: a ribbon between two points that trembles and always faces the eye.
import { Vector3 } from 'three'
import { limitar, MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { MODO, mallaQuads, materialDeConsola, type Quads, soltar } from './consola'
import type { Efecto } from './tipos'

const N = 16

/**
 * Scratch vectors shared by all arcs: each draw fills them anew, and nothing in them lasts until
 * the next.
 */
const ojo = new Vector3()
const u = new Vector3()
const w = new Vector3()
const tramo = new Vector3()
const lado = new Vector3()
const ARRIBA = new Vector3(0, 1, 0)

export class Plasma implements Efecto {
  private t: number
  private readonly p1: Vector3
  private readonly d: Vector3
  private readonly ancho: number
  /** The arc leaves its line by this at most, m. */
  private readonly desv: number
  /** How far each joint lies beside the line, along `u` and `w`. */
  private readonly x = new Float32Array(N + 1)
  private readonly y = new Float32Array(N + 1)
  private readonly puntos = Array.from({ length: N + 1 }, () => new Vector3())
  private readonly malla: Quads

  constructor(
    private readonly E: ActoresExtra,
    p1: Vector3,
    p2: Vector3,
    cuadros: number,
    ancho?: number,
  ) {
    // At least one tick. With 5, `cuadro` is true five times and false at the sixth.
    this.t = Math.max(1, Math.trunc(cuadros))
    this.p1 = p1.clone()
    this.d = p2.clone().sub(p1)
    const largo = this.d.length()
    // 40 mm wide up to a length of 5.12 m, beyond that a 128th of the length.
    this.ancho = ancho ?? Math.max(40 * MM, largo / 128)
    this.desv = largo / 4
    this.malla = E.agregar(mallaQuads(N, materialDeConsola(E.tex('plasma'), MODO.suma)))
    // Must come before the first draw, or the arc would begin as a straight line.
    this.agitar()
    this.dibujar()
  }

  cuadro(): boolean {
    if (--this.t < 0) return false
    this.agitar()
    return true
  }

  private agitar(): void {
    // The first and last joints are left out and stay at zero, which keeps the ribbon fixed to its
    // two points.
    for (let i = 1; i < N; i++) {
      // The room to stray grows towards the middle. For an arc of 2 m `desv` is 0.5: joint 8 may
      // leave the line by 0.5 m along each axis, joint 1 by about 0.1 m. Each tick adds a step of
      // at most a quarter of `desv` to the old value, so it trembles and doesn't leap.
      const lim = this.desv * Math.sin((Math.PI * i) / N)
      for (const eje of [this.x, this.y])
        eje[i] = limitar(eje[i] + ((Math.random() - 0.5) * this.desv) / 2, -lim, lim)
    }
  }

  dibujar(): void {
    const { p1, d, puntos, malla } = this
    this.E.din.cam.getWorldPosition(ojo)
    u.crossVectors(ARRIBA, d)
    // An arc that is upright to within a millimetre has no usable cross product with the vertical,
    // so any level direction serves.
    if (u.lengthSq() < 1e-6) u.set(1, 0, 0)
    else u.normalize()
    w.crossVectors(d, u).normalize()
    for (let i = 0; i <= N; i++)
      puntos[i]
        .copy(p1)
        .addScaledVector(d, i / N)
        .addScaledVector(u, this.x[i])
        .addScaledVector(w, this.y[i])
    for (let i = 0; i < N; i++) {
      const a = puntos[i]
      const b = puntos[i + 1]
      tramo.subVectors(b, a)
      // Square to both the piece and the line of sight, so the ribbon shows the eye its full
      // width.
      lado
        .subVectors(a, ojo)
        .crossVectors(tramo, lado)
        .normalize()
        .multiplyScalar(this.ancho / 2)
      const k = i * 12
      for (let e = 0; e < 3; e++) {
        const pa = a.getComponent(e)
        const pb = b.getComponent(e)
        const l = lado.getComponent(e)
        // Corner order: start and end on one side, then start and end on the other.
        malla.pos[k + e] = pa - l
        malla.pos[k + 3 + e] = pb - l
        malla.pos[k + 6 + e] = pa + l
        malla.pos[k + 9 + e] = pb + l
      }
    }
    malla.mover()
  }

  quitar(): void {
    soltar(this.malla)
  }
}
