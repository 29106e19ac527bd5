// The entrance: pieces that glide from one place to another while the session begins, and are gone after that.
import { type Object3D, Vector3 } from 'three'
import { MM } from '../comun/unidades'
import type { Entrada1 } from './tipos'

interface Efectos {
  sonar(id: number): void
  destellar(ticks: number): void
}

export class Puertas {
  private t = 0
  private readonly piezas: { o: Object3D; de: Vector3; a: Vector3 }[] = []

  constructor(
    private readonly datos: Entrada1,
    private readonly ef: Efectos,
  ) {}

  /** Puts the model of piece `i` where it begins. */
  poner(i: number, o: Object3D): Object3D {
    const { de = [0, 0, 0], a = de } = this.datos.piezas[i] ?? {}
    const pieza = {
      o,
      de: new Vector3(...de).multiplyScalar(MM),
      a: new Vector3(...a).multiplyScalar(MM),
    }
    o.position.copy(pieza.de)
    this.piezas.push(pieza)
    return o
  }

  /** True once all is over. */
  cuadro(): boolean {
    for (const s of this.datos.sucesos) {
      if (s.tick !== this.t) continue
      if (s.flash) this.ef.destellar(s.flash)
      if (s.sonido) this.ef.sonar(s.sonido)
    }
    const k = Math.min(1, ++this.t / this.datos.ticks)
    // Heavy things start slowly, and come to rest.
    for (const { o, de, a } of this.piezas) o.position.lerpVectors(de, a, k * k * (3 - 2 * k))
    if (k < 1) return false
    for (const { o } of this.piezas) o.removeFromParent()
    return true
  }
}
