// Walls in a grid of cells: pushing somebody out of them and the nearest one on a line, at a cost that
// doesn't grow with the stage.
import {
  BufferAttribute,
  BufferGeometry,
  DoubleSide,
  type Intersection,
  Mesh,
  MeshBasicMaterial,
  type Raycaster,
  Vector3,
} from 'three'
import { PARED } from '../comun/tipos_nivel'
import type { Segmento } from './tipos'

/** Side of a cell, m; larger only in stages so wide that the grid would have too many. */
const CELDA = 2
const MAX_CELDAS = 1 << 17
/** A cell also knows the walls this near to it: bodies up to this radius need to ask one cell only. */
const MARGEN = 0.5
/** Bits of a wall that stands there for guards alone, and of one that nobody meets. */
const CERCO = PARED.jugador | PARED.vista
const ABIERTA = CERCO | PARED.guardias
/** Height above the feet at which a wall stops a body, m. */
const CADERA = 0.75
const NADA = new Int32Array(0)

export class Muros {
  /** What `rayo` met: index of the wall, −1 none. */
  tocado = -1

  private readonly n: number
  /** Seven numbers a wall: x, y, z of both ends, height. */
  private readonly d: Float64Array
  private readonly flags: Uint16Array
  private celda = CELDA
  private x0 = 0
  private z0 = 0
  private ancho = 0
  private fondo = 0
  /** Walls of each cell, in their order. */
  private celdas: Int32Array[] = []
  private readonly todos: Int32Array
  /** The ray that looked at a wall last: a wall stands in several cells. */
  private readonly visto: Uint32Array
  private rayoN = 0

  constructor(readonly segs: readonly Segmento[] = []) {
    this.n = segs.length
    this.d = new Float64Array(this.n * 7)
    this.flags = new Uint16Array(this.n)
    this.visto = new Uint32Array(this.n)
    this.todos = Int32Array.from(segs, (_, i) => i)
    segs.forEach(({ a, b, h, flags }, i) => {
      this.d.set([a.x, a.y, a.z, b.x, b.y, b.z, h], i * 7)
      this.flags[i] = flags
    })
    if (this.n) this.cuadricular()
  }

  /** Moves `p`, at somebody's feet, out of every wall that doesn't carry `bit`. */
  empujar(p: Vector3, r: number, bit: number): void {
    const { d, flags } = this
    let lista = r > MARGEN ? this.todos : this.en(p.x, p.z)
    for (let k = 0; k < lista.length; k++) {
      const i = lista[k]
      if (flags[i] & bit) continue
      const o = i * 7
      const y = p.y + CADERA
      if (y < Math.min(d[o + 1], d[o + 4]) || y > Math.max(d[o + 1], d[o + 4]) + d[o + 6]) continue
      const ax = d[o]
      const az = d[o + 2]
      const ex = d[o + 3] - ax
      const ez = d[o + 5] - az
      if (p.x < Math.min(ax, ax + ex) - r || p.x > Math.max(ax, ax + ex) + r) continue
      if (p.z < Math.min(az, az + ez) - r || p.z > Math.max(az, az + ez) + r) continue
      const l2 = ex * ex + ez * ez
      const s = l2 > 0 ? Math.min(1, Math.max(0, ((p.x - ax) * ex + (p.z - az) * ez) / l2)) : 0
      const dx = p.x - ax - ex * s
      const dz = p.z - az - ez * s
      const dist = Math.hypot(dx, dz)
      if (dist >= r || dist < 0.00001) continue
      p.x += (dx / dist) * (r - dist)
      p.z += (dz / dist) * (r - dist)
      if (r > MARGEN) continue
      // Pushed into another cell: go on there, after the wall just done.
      const otra = this.en(p.x, p.z)
      if (otra === lista) continue
      lista = otra
      k = -1
      while (k + 1 < lista.length && lista[k + 1] <= i) k++
    }
  }

  /** Lets guards pass again where only they were kept out: all such walls that stand within `r` of a point, by each axis. */
  abrir({ x, z }: Vector3, r: number): void {
    const { d, flags } = this
    const dentro = (o: number) => Math.abs(d[o] - x) <= r && Math.abs(d[o + 2] - z) <= r
    for (let i = 0; i < this.n; i++)
      if ((flags[i] & ABIERTA) === CERCO && dentro(i * 7) && dentro(i * 7 + 3)) flags[i] |= ABIERTA
  }

  /** Way from (ox, oy, oz) along the unit direction to the nearest wall without `bit`; Infinity if none. */
  rayo(
    ox: number,
    oy: number,
    oz: number,
    dx: number,
    dy: number,
    dz: number,
    largo: number,
    bit: number,
  ): number {
    this.tocado = -1
    if (!this.n || (dx === 0 && dz === 0)) return Infinity
    this.rayoN = (this.rayoN + 1) >>> 0
    const { celda: c, x0, z0, ancho, fondo } = this

    // The stretch of the ray above the grid.
    let t0 = 0
    let t1 = largo
    if (dx !== 0) {
      const a = (x0 - ox) / dx
      const b = (x0 + ancho * c - ox) / dx
      t0 = Math.max(t0, Math.min(a, b))
      t1 = Math.min(t1, Math.max(a, b))
    } else if (ox < x0 || ox > x0 + ancho * c) return Infinity
    if (dz !== 0) {
      const a = (z0 - oz) / dz
      const b = (z0 + fondo * c - oz) / dz
      t0 = Math.max(t0, Math.min(a, b))
      t1 = Math.min(t1, Math.max(a, b))
    } else if (oz < z0 || oz > z0 + fondo * c) return Infinity
    if (t0 > t1) return Infinity

    let i = Math.min(ancho - 1, Math.max(0, Math.floor((ox + dx * t0 - x0) / c)))
    let j = Math.min(fondo - 1, Math.max(0, Math.floor((oz + dz * t0 - z0) / c)))
    const pi = dx > 0 ? 1 : -1
    const pj = dz > 0 ? 1 : -1
    let mejor = Infinity
    while (i >= 0 && j >= 0 && i < ancho && j < fondo) {
      const lista = this.celdas[j * ancho + i]
      for (let k = 0; k < lista.length; k++) {
        const w = lista[k]
        if (this.visto[w] === this.rayoN) continue
        this.visto[w] = this.rayoN
        if (this.flags[w] & bit) continue
        const t = this.cruce(w, ox, oy, oz, dx, dy, dz)
        if (t < mejor && t <= largo) {
          mejor = t
          this.tocado = w
        }
      }
      const ti = dx === 0 ? Infinity : (x0 + (i + (pi > 0 ? 1 : 0)) * c - ox) / dx
      const tj = dz === 0 ? Infinity : (z0 + (j + (pj > 0 ? 1 : 0)) * c - oz) / dz
      const sale = Math.min(ti, tj)
      if (sale >= t1 || mejor <= sale) break
      if (ti <= tj) i += pi
      else j += pj
    }
    return mejor
  }

  /** Where the line meets a wall: its foot may slope, its top follows. */
  private cruce(w: number, ox: number, oy: number, oz: number, dx: number, dy: number, dz: number): number {
    const { d } = this
    const o = w * 7
    const ex = d[o + 3] - d[o]
    const ez = d[o + 5] - d[o + 2]
    const den = dx * ez - dz * ex
    if (Math.abs(den) < 1e-12) return Infinity
    const ax = d[o] - ox
    const az = d[o + 2] - oz
    const t = (ax * ez - az * ex) / den
    if (t < 0) return Infinity
    const s = (ax * dz - az * dx) / den
    if (s < 0 || s > 1) return Infinity
    const alto = oy + dy * t - d[o + 1] - (d[o + 4] - d[o + 1]) * s
    return alto >= 0 && alto <= d[o + 6] ? t : Infinity
  }

  private en(x: number, z: number): Int32Array {
    const i = Math.floor((x - this.x0) / this.celda)
    const j = Math.floor((z - this.z0) / this.celda)
    return i >= 0 && j >= 0 && i < this.ancho && j < this.fondo ? this.celdas[j * this.ancho + i] : NADA
  }

  private cuadricular(): void {
    const { d, n } = this
    let x0 = Infinity
    let z0 = Infinity
    let x1 = -Infinity
    let z1 = -Infinity
    for (let o = 0; o < n * 7; o += 7) {
      x0 = Math.min(x0, d[o], d[o + 3])
      x1 = Math.max(x1, d[o], d[o + 3])
      z0 = Math.min(z0, d[o + 2], d[o + 5])
      z1 = Math.max(z1, d[o + 2], d[o + 5])
    }
    this.x0 = x0 -= MARGEN
    this.z0 = z0 -= MARGEN
    const w = x1 + MARGEN - x0
    const h = z1 + MARGEN - z0
    const c = (this.celda = Math.max(CELDA, Math.sqrt((w * h) / MAX_CELDAS), w / MAX_CELDAS, h / MAX_CELDAS))
    this.ancho = Math.floor(w / c) + 1
    this.fondo = Math.floor(h / c) + 1
    const listas: number[][] = Array.from({ length: this.ancho * this.fondo }, () => [])
    for (let w = 0; w < n; w++) {
      const o = w * 7
      const i0 = Math.floor((Math.min(d[o], d[o + 3]) - MARGEN - x0) / c)
      const i1 = Math.floor((Math.max(d[o], d[o + 3]) + MARGEN - x0) / c)
      const j0 = Math.floor((Math.min(d[o + 2], d[o + 5]) - MARGEN - z0) / c)
      const j1 = Math.floor((Math.max(d[o + 2], d[o + 5]) + MARGEN - z0) / c)
      for (let j = Math.max(0, j0); j <= Math.min(j1, this.fondo - 1); j++)
        for (let i = Math.max(0, i0); i <= Math.min(i1, this.ancho - 1); i++)
          listas[j * this.ancho + i].push(w)
    }
    this.celdas = listas.map(l => (l.length ? Int32Array.from(l) : NADA))
  }
}

const invisible = new MeshBasicMaterial({ side: DoubleSide, visible: false })
const punto = new Vector3()

/** The walls without `bit` as a mesh for rays. A ray gets its nearest wall only, from the grid. */
export class MallaMuros extends Mesh {
  constructor(
    private readonly muros: Muros,
    private readonly bit: number,
  ) {
    super(geometria(muros.segs.filter(s => !(s.flags & bit))), invisible)
    this.visible = false
    this.userData.propio = true
    this.userData.sinColision = true
  }

  override raycast(rayo: Raycaster, cruces: Intersection[]): void {
    const { muros } = this
    const { ray, near, far } = rayo
    const { x, y, z } = ray.at(near, punto)
    const t =
      near + muros.rayo(x, y, z, ray.direction.x, ray.direction.y, ray.direction.z, far - near, this.bit)
    if (t === Infinity) return
    const { a, b } = muros.segs[muros.tocado]
    cruces.push({
      distance: t,
      point: ray.at(t, new Vector3()),
      object: this,
      face: {
        a: 0,
        b: 1,
        c: 2,
        normal: new Vector3(a.z - b.z, 0, b.x - a.x).normalize(),
        materialIndex: 0,
      },
    })
  }
}

/** A standing quad for each wall: its foot may slope, its top follows. */
function geometria(segs: readonly Segmento[]): BufferGeometry {
  const p = new Float32Array(segs.length * 18)
  segs.forEach(({ a, b, h }, i) => {
    const a2 = [a.x, a.y + h, a.z]
    const b2 = [b.x, b.y + h, b.z]
    p.set([a.x, a.y, a.z, b.x, b.y, b.z, ...b2, a.x, a.y, a.z, ...b2, ...a2], i * 18)
  })
  return new BufferGeometry().setAttribute('position', new BufferAttribute(p, 3))
}
