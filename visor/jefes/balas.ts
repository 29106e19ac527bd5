// The bullets that encounters fire at the player. Each knows from the start which wall ends its way, and may
// bounce off it. Lengths are millimetres.
import { type Object3D, Vector3 } from 'three'
import { MM } from '../comun/unidades'
import { type Juego, MODO } from '../juego'
import { alcanzaOrvek } from './caja_orvek'

/** What the bullets ask of the encounters' manager. */
export interface CampoBalas {
  J: Juego
  /** 0 while the fight goes on. */
  gameOverTimer(): number
  paredBala(
    origen: Vector3,
    dir: Vector3,
    largo: number,
  ): { dist: number; punto: Vector3; normal: Vector3 } | null
  /** A spark; metres. */
  chispa(p: Vector3): void
  /** Metres. */
  se(id: number, pos: Vector3, modo: string): void
}

export interface BalaJefe {
  pos: Vector3
  start: Vector3
  /** Unit direction. */
  dir: Vector3
  rebotes: number
  daño: number
  /** A step. */
  vel: number
  /** Way from `start` at which it ends. */
  hitlen: number
  endpos: Vector3
  normal: Vector3 | null
  /** What ends it: 0 its range, 1 a wall, 2 the player. */
  wallflag: 0 | 1 | 2
  /** 1 has ended. */
  hitflag: 0 | 1
  /** Steps since then. */
  estado: number
  mesh: Object3D | null
}

const VEL = 750
const ALCANCE = 10740
/** Steps for which an ended bullet stays in the list. */
const QUEDA = 3
const SE = { rebota: 176, choca: 40 } as const

const desde = new Vector3()
const punto = new Vector3()
const reflejo = new Vector3()

export class Balas {
  lista: BalaJefe[] = []

  constructor(readonly mgr: CampoBalas) {}

  nueva(
    origen: Vector3,
    dir: Vector3,
    rebotes: number,
    daño: number,
    op: { vel?: number; largo?: number } = {},
  ): BalaJefe {
    const largo = op.largo || ALCANCE
    const unidad = dir.clone().normalize()
    const pared = this.mgr.paredBala(origen, unidad, largo)
    const b: BalaJefe = {
      pos: origen.clone(),
      start: origen.clone(),
      dir: unidad,
      rebotes,
      daño,
      vel: op.vel || VEL,
      hitlen: pared?.dist ?? largo,
      endpos: pared ? pared.punto.clone() : origen.clone().addScaledVector(unidad, largo),
      normal: pared ? pared.normal.clone() : null,
      wallflag: pared ? 1 : 0,
      hitflag: 0,
      estado: 0,
      mesh: this.mgr.J.ctx.balaVisual?.(desde.copy(origen).multiplyScalar(MM), unidad) ?? null,
    }
    this.lista.push(b)
    return b
  }

  cuadro(): void {
    const { lista } = this
    // Those that bounce off now join behind these, and fly from the next step on.
    const n = lista.length
    let quedan = 0
    for (let i = 0; i < n; i++) {
      const b = lista[i]
      if (b.hitflag === 0) this.volar(b)
      else if (b.estado++ === 0) b.mesh?.removeFromParent()
      if (b.hitflag === 0 || b.estado <= QUEDA) lista[quedan++] = b
    }
    for (let i = n; i < lista.length; i++) lista[quedan++] = lista[i]
    lista.length = quedan
  }

  private volar(b: BalaJefe): void {
    if (this.daEnOrvek(b)) {
      b.pos.copy(punto).divideScalar(MM)
      b.hitlen = 0
      b.wallflag = 2
    } else b.pos.addScaledVector(b.dir, b.vel)
    if (b.mesh) {
      b.mesh.position.copy(b.pos).multiplyScalar(MM)
      b.mesh.lookAt(desde.copy(b.mesh.position).add(b.dir))
    }
    if (b.start.distanceTo(b.pos) < b.hitlen) return
    if (b.wallflag === 1) this.chocar(b)
    b.hitflag = 1
  }

  /** Hurts him, and tells where in `punto`. Who stands behind the wall that ends this step isn't reached. */
  private daEnOrvek(b: BalaJefe): boolean {
    const { J } = this.mgr
    if (this.mgr.gameOverTimer() !== 0 || J.ctx.vuelo() || J.muerto || !J.activo) return false
    const libre = b.wallflag === 1 ? Math.min(b.vel, b.hitlen - b.start.distanceTo(b.pos)) : b.vel
    return (
      alcanzaOrvek(J, desde.copy(b.pos).multiplyScalar(MM), b.dir, libre * MM, punto) &&
      J.dañoOrvek(b.daño, MODO.bala, null, punto)
    )
  }

  private chocar({ dir, normal, endpos, rebotes, daño }: BalaJefe): void {
    const p = endpos.clone().multiplyScalar(MM)
    this.mgr.chispa(p)
    if (rebotes > 0 && normal) {
      reflejo.copy(dir).reflect(normal).normalize()
      this.nueva(endpos.clone().add(reflejo), reflejo, rebotes - 1, daño)
      this.mgr.se(SE.rebota, p, 'bomba')
    } else this.mgr.se(SE.choca, p, 'bomba')
  }

  destruir(): void {
    for (const b of this.lista) b.mesh?.removeFromParent()
    this.lista.length = 0
  }
}
