// The triangles of one mesh in world space, sorted into cubic cells: a ray tests only those of the cells
// that it crosses. The same cells answer which wall stands nearest to a point.
import type { Vector3Like } from 'three'

/** Side of a cell in metres. */
export const CELDA = 1
/** A triangle that touches more cells than this stands in a short list that every query tests. */
const MAX_CELDAS = 4096
/** So does one that lies this many cells away from the origin: it would make every walk long. */
const LEJOS = 4096
/** Grids of at most so many cells are a plain list of all; larger ones, mostly empty, list only what isn't. */
const DENSA = 1 << 16
/** Triangles that lie on the border of two cells belong to both. */
const BORDE = 1e-4
/** Lets neighbouring triangles overlap by a hair, so that no ray slips through their seam. */
const COSTURA = 1e-6

/** Which triangles of a mesh count: those whose material shows the side that the ray meets. */
export type Admite = (triangulo: number, frente: boolean) => boolean

/** The nearest point found by `cercano`, on the height of the query. */
export interface Cercano {
  d2: number
  x: number
  z: number
}

/**
 * Origin and direction of the ray that is being followed. They stand here, as numbers handed from one function to the
 * next leave garbage with every triangle.
 */
const R = new Float64Array(6)

export class Rejilla {
  /** Distance and triangle of the last successful `rayo`. */
  t = 0
  triangulo = 0

  private readonly sellos: Int32Array
  private sello = 0
  /** Cell key to its place in `inicio`; an absent key is an empty cell. Null where the key itself is the place. */
  private celdas: Map<number, number> | null = null
  private inicio = new Int32Array(1)
  private lista = new Int32Array(0)
  private grandes: number[] = []
  // Extent in cells: first cell and count per axis.
  private readonly min = [0, 0, 0]
  private readonly n = [0, 0, 0]

  /** `tri`: nine numbers a triangle, world space. Without `celdas` every query tests all of them. */
  constructor(
    readonly tri: Float32Array,
    celdas = true,
  ) {
    const cuantos = tri.length / 9
    this.sellos = new Int32Array(cuantos)
    if (celdas) this.repartir(cuantos)
    else for (let i = 0; i < cuantos; i++) this.grandes.push(i)
  }

  private repartir(cuantos: number): void {
    const { tri, min, n } = this
    const max = [-Infinity, -Infinity, -Infinity]
    min.fill(Infinity)
    const caja = new Int32Array(cuantos * 6)
    /** Cells that all triangles touch, each counted anew. */
    let toques = 0
    for (let i = 0; i < cuantos; i++) {
      let total = 1
      for (let e = 0; e < 3; e++) {
        const a = tri[i * 9 + e]
        const b = tri[i * 9 + 3 + e]
        const c = tri[i * 9 + 6 + e]
        const desde = Math.floor((Math.min(a, b, c) - BORDE) / CELDA)
        const hasta = Math.floor((Math.max(a, b, c) + BORDE) / CELDA)
        caja[i * 6 + e] = desde
        caja[i * 6 + 3 + e] = hasta
        total *= Math.max(-desde, hasta) > LEJOS ? MAX_CELDAS + 1 : hasta - desde + 1
      }
      if (!(total <= MAX_CELDAS)) {
        // What isn't a triangle at all, as after damaged data, is met by nothing.
        if (Number.isFinite(total)) this.grandes.push(i)
        // An empty range: the passes below skip it.
        caja[i * 6 + 3] = caja[i * 6] - 1
        continue
      }
      toques += total
      for (let e = 0; e < 3; e++) {
        min[e] = Math.min(min[e], caja[i * 6 + e])
        max[e] = Math.max(max[e], caja[i * 6 + 3 + e])
      }
    }
    if (min[0] === Infinity) return
    for (let e = 0; e < 3; e++) n[e] = max[e] - min[e] + 1

    // First the cells of each triangle, then the triangles of each cell.
    const todas = n[0] * n[1] * n[2]
    const celdas = todas > DENSA ? new Map<number, number>() : null
    this.celdas = celdas
    const tocadas = new Int32Array(toques)
    const hasta = new Int32Array(cuantos)
    let k = 0
    for (let i = 0; i < cuantos; i++) {
      const c = i * 6
      for (let x = caja[c]; x <= caja[c + 3]; x++)
        for (let y = caja[c + 1]; y <= caja[c + 4]; y++)
          for (let z = caja[c + 2]; z <= caja[c + 5]; z++) {
            const clave = this.clave(x, y, z)
            let lugar = clave
            if (celdas) {
              lugar = celdas.get(clave) ?? celdas.size
              if (lugar === celdas.size) celdas.set(clave, lugar)
            }
            tocadas[k++] = lugar
          }
      hasta[i] = k
    }
    const cuantas = celdas?.size ?? todas
    const inicio = new Int32Array(cuantas + 1)
    for (let j = 0; j < k; j++) inicio[tocadas[j] + 1]++
    for (let c = 0; c < cuantas; c++) inicio[c + 1] += inicio[c]
    const puesto = inicio.slice()
    const lista = new Int32Array(k)
    for (let i = 0, j = 0; i < cuantos; i++) for (; j < hasta[i]; j++) lista[puesto[tocadas[j]]++] = i
    this.inicio = inicio
    this.lista = lista
  }

  /** Place of a cell in `inicio`; undefined for an empty one that has none. */
  private lugar(clave: number): number | undefined {
    return this.celdas ? this.celdas.get(clave) : clave
  }

  private clave(x: number, y: number, z: number): number {
    const { min, n } = this
    return x - min[0] + n[0] * (y - min[1] + n[1] * (z - min[2]))
  }

  /** The nearest triangle that the ray meets within `far`, from either side unless `admite` refuses it. */
  rayo(o: Readonly<Vector3Like>, d: Readonly<Vector3Like>, far: number, admite: Admite | null): boolean {
    R[0] = o.x
    R[1] = o.y
    R[2] = o.z
    R[3] = d.x
    R[4] = d.y
    R[5] = d.z
    this.t = far
    this.triangulo = -1
    const { grandes } = this
    for (let k = 0; k < grandes.length; k++) this.probar(grandes[k], admite)
    this.recorrer(admite)
    return this.triangulo >= 0
  }

  /** Walks the cells along the ray, from where it enters the grid. */
  private recorrer(admite: Admite | null): void {
    const nx = this.n[0]
    const ny = this.n[1]
    const nz = this.n[2]
    if (nx === 0) return
    const ox = R[0]
    const oy = R[1]
    const oz = R[2]
    const dx = R[3]
    const dy = R[4]
    const dz = R[5]
    const x0 = this.min[0]
    const y0 = this.min[1]
    const z0 = this.min[2]
    const ix = 1 / dx
    const iy = 1 / dy
    const iz = 1 / dz
    const t = Math.max(0, entrada(x0, nx, ox, ix), entrada(y0, ny, oy, iy), entrada(z0, nz, oz, iz))
    const fin = Math.min(this.t, salida(x0, nx, ox, ix), salida(y0, ny, oy, iy), salida(z0, nz, oz, iz))
    // Written so that a ray that isn't one, with NaN in it, ends here: it would never leave the grid.
    if (!(t <= fin)) return

    const sello = ++this.sello
    let x = dentro(Math.floor((ox + dx * t) / CELDA) - x0, nx)
    let y = dentro(Math.floor((oy + dy * t) / CELDA) - y0, ny)
    let z = dentro(Math.floor((oz + dz * t) / CELDA) - z0, nz)
    const px = dx > 0 ? 1 : -1
    const py = dy > 0 ? 1 : -1
    const pz = dz > 0 ? 1 : -1
    // Distance along the ray to the next border, and between two borders, per axis.
    let tx = dx === 0 ? Infinity : ((x + x0 + (dx > 0 ? 1 : 0)) * CELDA - ox) * ix
    let ty = dy === 0 ? Infinity : ((y + y0 + (dy > 0 ? 1 : 0)) * CELDA - oy) * iy
    let tz = dz === 0 ? Infinity : ((z + z0 + (dz > 0 ? 1 : 0)) * CELDA - oz) * iz
    const sx = Math.abs(CELDA * ix)
    const sy = Math.abs(CELDA * iy)
    const sz = Math.abs(CELDA * iz)

    for (;;) {
      const c = this.lugar(x + nx * (y + ny * z))
      if (c !== undefined) {
        for (let k = this.inicio[c]; k < this.inicio[c + 1]; k++) {
          const i = this.lista[k]
          if (this.sellos[i] === sello) continue
          this.sellos[i] = sello
          this.probar(i, admite)
        }
      }
      const borde = Math.min(tx, ty, tz)
      if (borde > this.t) return
      if (tx === borde) {
        x += px
        if (x < 0 || x >= nx) return
        tx += sx
      } else if (ty === borde) {
        y += py
        if (y < 0 || y >= ny) return
        ty += sy
      } else {
        z += pz
        if (z < 0 || z >= nz) return
        tz += sz
      }
    }
  }

  /** Ray against one triangle; a nearer hit becomes the answer. */
  private probar(i: number, admite: Admite | null): void {
    const dx = R[3]
    const dy = R[4]
    const dz = R[5]
    const v = this.tri
    const k = i * 9
    const ax = v[k]
    const ay = v[k + 1]
    const az = v[k + 2]
    const e1x = v[k + 3] - ax
    const e1y = v[k + 4] - ay
    const e1z = v[k + 5] - az
    const e2x = v[k + 6] - ax
    const e2y = v[k + 7] - ay
    const e2z = v[k + 8] - az
    const px = dy * e2z - dz * e2y
    const py = dz * e2x - dx * e2z
    const pz = dx * e2y - dy * e2x
    const det = e1x * px + e1y * py + e1z * pz
    if (Math.abs(det) < 1e-12) return
    const inv = 1 / det
    const sx = R[0] - ax
    const sy = R[1] - ay
    const sz = R[2] - az
    const u = (sx * px + sy * py + sz * pz) * inv
    if (u < -COSTURA || u > 1 + COSTURA) return
    const qx = sy * e1z - sz * e1y
    const qy = sz * e1x - sx * e1z
    const qz = sx * e1y - sy * e1x
    const w = (dx * qx + dy * qy + dz * qz) * inv
    if (w < -COSTURA || u + w > 1 + COSTURA) return
    const t = (e2x * qx + e2y * qy + e2z * qz) * inv
    if (!(t >= 0 && t <= this.t) || (t === this.t && this.triangulo >= 0)) return
    if (admite && !admite(i, det > 0)) return
    this.t = t
    this.triangulo = i
  }

  /**
   * The point nearest to (x, z) among all triangles cut at the height `y`. Takes only what is nearer than
   * `mejor`, and writes it there.
   */
  cercano(x: number, y: number, z: number, mejor: Cercano): boolean {
    const x0 = this.min[0]
    const z0 = this.min[2]
    const nx = this.n[0]
    const ny = this.n[1]
    const nz = this.n[2]
    let hay = false
    for (const i of this.grandes) if (this.cortar(i, x, y, z, mejor)) hay = true
    const cy = Math.floor(y / CELDA) - this.min[1]
    if (cy < 0 || cy >= ny) return hay
    const sello = ++this.sello
    const r = Math.sqrt(mejor.d2)
    const xa = Math.max(0, Math.floor((x - r) / CELDA) - x0)
    const xb = Math.min(nx - 1, Math.floor((x + r) / CELDA) - x0)
    const za = Math.max(0, Math.floor((z - r) / CELDA) - z0)
    const zb = Math.min(nz - 1, Math.floor((z + r) / CELDA) - z0)
    for (let cx = xa; cx <= xb; cx++)
      for (let cz = za; cz <= zb; cz++) {
        const c = this.lugar(cx + nx * (cy + ny * cz))
        if (c === undefined) continue
        for (let k = this.inicio[c]; k < this.inicio[c + 1]; k++) {
          const i = this.lista[k]
          if (this.sellos[i] === sello) continue
          this.sellos[i] = sello
          if (this.cortar(i, x, y, z, mejor)) hay = true
        }
      }
    return hay
  }

  /** The segment in which a triangle meets the height `y`, and its point nearest to (x, z). */
  private cortar(i: number, x: number, y: number, z: number, mejor: Cercano): boolean {
    const v = this.tri
    const k = i * 9
    let n = 0
    let ax = 0
    let az = 0
    let bx = 0
    let bz = 0
    for (let e = 0; e < 3; e++) {
      const p = k + e * 3
      const q = k + ((e + 1) % 3) * 3
      const yp = v[p + 1] - y
      const yq = v[q + 1] - y
      if (yp < 0 === yq < 0) continue
      const f = yp / (yp - yq)
      const cx = v[p] + (v[q] - v[p]) * f
      const cz = v[p + 2] + (v[q + 2] - v[p + 2]) * f
      if (n++ === 0) {
        ax = cx
        az = cz
      } else {
        bx = cx
        bz = cz
      }
    }
    if (n < 2) return false
    const ux = bx - ax
    const uz = bz - az
    const l2 = ux * ux + uz * uz
    const f = l2 > 0 ? Math.min(1, Math.max(0, ((x - ax) * ux + (z - az) * uz) / l2)) : 0
    const cx = ax + ux * f
    const cz = az + uz * f
    const d2 = (x - cx) * (x - cx) + (z - cz) * (z - cz)
    if (d2 >= mejor.d2) return false
    mejor.d2 = d2
    mejor.x = cx
    mejor.z = cz
    return true
  }
}

const dentro = (c: number, n: number) => (c < 0 ? 0 : c >= n ? n - 1 : c)

// Where a ray enters and leaves the slab of `n` cells from `c` on one axis; `i` is 1 / its direction there.
function entrada(c: number, n: number, o: number, i: number): number {
  const a = c * CELDA - o
  const b = a + n * CELDA
  if (Math.abs(i) === Infinity) return a <= 0 && b > 0 ? -Infinity : Infinity
  return Math.min(a * i, b * i)
}

function salida(c: number, n: number, o: number, i: number): number {
  if (Math.abs(i) === Infinity) return Infinity
  const a = c * CELDA - o
  return Math.max(a * i, (a + n * CELDA) * i)
}
