// Where something that hops or tumbles stands: worked out in ticks, shown between two of them.
import type { Object3D, Vector3 } from 'three'
import type { Punto3 } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { eulerYXZ } from './opciones'

export class Pose {
  private readonly pAntes: Vector3
  private readonly rAntes: Punto3

  /** `p` in metres, `r` in 4096ths of a turn: whoever moves the thing writes them. */
  constructor(
    readonly p: Vector3,
    readonly r: Punto3,
  ) {
    this.pAntes = p.clone()
    this.rAntes = [...r]
  }

  /** Before the tick changes anything. */
  recordar(): void {
    this.pAntes.copy(this.p)
    for (let i = 0; i < 3; i++) this.rAntes[i] = this.r[i]
  }

  /** A tick has brought it there: `mm`, and its turn. */
  seguir(mm: Vector3, r: Readonly<Punto3>): void {
    this.recordar()
    this.p.copy(mm).multiplyScalar(MM)
    for (let i = 0; i < 3; i++) this.r[i] = r[i]
  }

  mostrar(o: Object3D, fraccion: number): void {
    const { r, rAntes } = this
    o.position.lerpVectors(this.pAntes, this.p, fraccion)
    for (let i = 0; i < 3; i++) {
      // A turn that was set anew is reached the short way.
      const d = r[i] - rAntes[i]
      giro[i] = rAntes[i] + (d - 4096 * Math.round(d / 4096)) * fraccion
    }
    eulerYXZ(giro[0], giro[1], giro[2], o.quaternion)
  }
}

const giro: Punto3 = [0, 0, 0]
