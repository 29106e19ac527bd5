// The squares of the missile sights: who stands in the picture, and where.
import { type Camera, type Object3D, Vector3 } from 'three'
import { MM } from '../comun/unidades'

interface Guardia {
  o: Object3D
  inactivo?: boolean
}

/** A target larger than a guard: middle in mm, height in m. */
export interface BlancoGrande {
  c: { x: number; y: number; z: number }
  alto: number
  fijado: boolean
}

/** What the sights read of the weapons. */
export interface ArmasMira {
  fijado: object | null
  guardias(): readonly Guardia[]
  blancosGrandes?(): readonly BlancoGrande[]
}

/** In the picture: −1..1 from left to right and from below to above. */
export interface Blanco {
  x: number
  y: number
  medio: number
  fijado: boolean
}

/** A guard's middle above his feet, and half of his height; m. */
const GUARDIA = { centro: 0.9, medio: 0.54 } as const

const p = new Vector3()
const q = new Vector3()
const tres = (v: number) => Math.round(v * 1000) / 1000

export class Blancos {
  /** The first `n` count. */
  readonly lista: Blanco[] = []
  n = 0

  medir(armas: ArmasMira | null | undefined, cam: Camera | null | undefined): void {
    this.n = 0
    if (!armas || !cam) return
    for (const g of armas.guardias()) {
      if (g.inactivo || !g.o.visible) continue
      p.copy(g.o.position).y += GUARDIA.centro
      this.poner(cam, GUARDIA.medio, armas.fijado === g)
    }
    for (const b of armas.blancosGrandes?.() ?? []) {
      p.copy(b.c).multiplyScalar(MM)
      this.poner(cam, b.alto, b.fijado)
    }
  }

  /** The one about `p`, when the camera sees it. */
  private poner(cam: Camera, medio: number, fijado: boolean): void {
    q.copy(p).y += medio
    p.project(cam)
    if (!(Math.abs(p.x) <= 1 && Math.abs(p.y) <= 1 && Math.abs(p.z) <= 1)) return
    q.project(cam)
    let b = this.lista[this.n]
    if (!b) this.lista.push((b = { x: 0, y: 0, medio: 0, fijado: false }))
    b.x = tres(p.x)
    b.y = tres(p.y)
    b.medio = tres(Math.abs(q.y - p.y))
    b.fijado = fijado
    this.n++
  }

  /** Changes with what is seen of them. */
  get firma(): string {
    let f = ''
    for (let n = 0; n < this.n; n++) {
      const b = this.lista[n]
      f += `;${b.x},${b.y},${b.medio}${b.fijado ? '!' : ''}`
    }
    return f
  }
}
