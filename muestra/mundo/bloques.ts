// The solid world of a stage: boxes that fill or hollow out space, later ones over earlier ones. What is
// seen, what stops a body, what a foot stands on and what casts a shadow all come from these same boxes.
import type { Caja } from '../../visor/comun/tipos_nivel'
import type { NombreTextura } from '../texturas'

/** From and to along one axis, in metres. */
export type Tramo = readonly [desde: number, hasta: number]
/** A box from and to along x, y and z, in metres: whatever takes one takes these six numbers in a row. */
export type Bloque = readonly [x0: number, x1: number, y0: number, y1: number, z0: number, z1: number]

export interface Material {
  arriba: NombreTextura
  /** Null: nothing is drawn of them. */
  lados: NombreTextura | null
  abajo: NombreTextura
  /** Lower part of the sides, up to so many metres above the box's foot. */
  zocalo?: { alto: number; textura: NombreTextura }
  /** Floor attribute; its two low bits choose the sound of steps. */
  atr: number
  /** Wall bits: who passes through the sides. */
  flags?: number
  /** Textures begin at the box's own corner, not at the world's: crates, tiled rooms. */
  propia?: boolean
}

interface Relleno {
  /** Millimetres: x0, x1, y0, y1, z0, z1. */
  b: [number, number, number, number, number, number]
  solido: boolean
  material: Material | null
  /** Blocks light but no body and isn't drawn: stands in for a shape that isn't a box. */
  sombra?: boolean
}

/** Directions of a face: the axis it looks along, and the sign. */
export interface Cara {
  eje: 0 | 1 | 2
  signo: 1 | -1
  /** Millimetres along `eje`, and the rectangle on the two other axes in x, y, z order. */
  plano: number
  a: [number, number]
  b: [number, number]
}

export interface CaraVisible extends Cara {
  textura: NombreTextura
  /** Corner at which the texture begins, mm. */
  origen: readonly [x: number, y: number, z: number]
}
export interface CaraPiso extends Cara {
  atr: number
}
export interface CaraMuro extends Cara {
  flags: number
}

export const mm = (m: number): number => Math.round(m * 1000)
export const cajaMm = ([x0, x1, y0, y1, z0, z1]: Bloque): Caja => [
  [mm(x0), mm(y0), mm(z0)],
  [mm(x1), mm(y1), mm(z1)],
]

/** The two axes of a face on an axis, in x, y, z order. */
export const OTROS: readonly [readonly [1, 2], readonly [0, 2], readonly [0, 1]] = [
  [1, 2],
  [0, 2],
  [0, 1],
]

export class Bloques {
  private readonly rellenos: Relleno[] = []
  /** Cuts along x, y and z in mm, in rising order. */
  cortes: [number[], number[], number[]] = [[], [], []]
  /** Per cell: index + 1 of the box that fills it; negative where a hollowing box has its own surface. */
  private celdas = new Int16Array(0)
  private sombras = new Uint8Array(0)
  private lut: [Int32Array, Int32Array, Int32Array] = [
    new Int32Array(0),
    new Int32Array(0),
    new Int32Array(0),
  ]
  private n: [number, number, number] = [0, 0, 0]

  llenar(b: Bloque, material: Material): void {
    this.agregar(b, { solido: true, material })
  }

  /** `material`: surface of the walls, floor and ceiling that the hollow lays bare; null keeps theirs. */
  vaciar(b: Bloque, material: Material | null = null): void {
    this.agregar(b, { solido: false, material })
  }

  /** Blocks light alone, for a shape that isn't a box. */
  sombrear(...b: Bloque): void {
    this.agregar(b, { solido: false, material: null, sombra: true })
  }

  private agregar(b: Bloque, r: Omit<Relleno, 'b'>): void {
    const [x0, x1, y0, y1, z0, z1] = b
    if (!(Math.min(x1 - x0, y1 - y0, z1 - z0) > 0.0005))
      throw new Error(`a box without size: ${JSON.stringify(b)}`)
    this.rellenos.push({ b: [mm(x0), mm(x1), mm(y0), mm(y1), mm(z0), mm(z1)], ...r })
  }

  /**
   * Works out which cells are solid. Call once, after the last box. `aire`: open air above the highest
   * box, so that its top is seen; without it a stage has no roof for the view from above.
   */
  cerrar(aire = true): void {
    for (const eje of [0, 1, 2] as const) {
      const c = new Set<number>()
      for (const r of this.rellenos) {
        c.add(r.b[eje * 2]!)
        c.add(r.b[eje * 2 + 1]!)
        if (eje === 1 && r.material?.zocalo) {
          const y = r.b[2] + mm(r.material.zocalo.alto)
          if (y < r.b[3]) c.add(y)
        }
      }
      if (eje === 1 && aire) c.add(Math.max(...c) + 5000)
      this.cortes[eje] = [...c].sort((a, b) => a - b)
      this.n[eje] = this.cortes[eje].length - 1
      this.lut[eje] = this.hacerLut(this.cortes[eje])
    }
    const [nx, ny, nz] = this.n
    this.celdas = new Int16Array(nx * ny * nz)
    this.sombras = new Uint8Array(nx * ny * nz)
    this.rellenos.forEach((r, i) => {
      const de = (eje: 0 | 1 | 2, k: 0 | 1) => this.cortes[eje].indexOf(r.b[eje * 2 + k]!)
      const [x0, x1, y0, y1, z0, z1] = [de(0, 0), de(0, 1), de(1, 0), de(1, 1), de(2, 0), de(2, 1)]
      for (let z = z0; z < z1; z++)
        for (let y = y0; y < y1; y++) {
          const fila = (z * ny + y) * nx
          for (let x = x0; x < x1; x++) {
            if (r.sombra) this.sombras[fila + x] = 1
            else {
              this.celdas[fila + x] = r.solido ? i + 1 : r.material ? -i - 1 : 0
              this.sombras[fila + x] = r.solido ? 1 : 0
            }
          }
        }
    })
  }

  private hacerLut(cortes: number[]): Int32Array {
    const base = cortes[0]!
    const t = new Int32Array(Math.ceil((cortes.at(-1)! - base) / 100) + 2)
    let c = 0
    for (let i = 0; i < t.length; i++) {
      while (c + 1 < cortes.length - 1 && cortes[c + 1]! <= base + i * 100) c++
      t[i] = c
    }
    return t
  }

  /** Cell index along an axis, −1 outside. */
  celda(eje: 0 | 1 | 2, v: number): number {
    const c = this.cortes[eje]
    if (v < c[0]! || v >= c.at(-1)!) return -1
    let i = this.lut[eje][Math.floor((v - c[0]!) / 100)]!
    while (c[i + 1]! <= v) i++
    return i
  }

  /** Whether the point (mm) lies in something solid. Outside the world there is nothing. */
  macizo(x: number, y: number, z: number): boolean {
    const i = this.celda(0, x)
    const j = this.celda(1, y)
    const k = this.celda(2, z)
    return i >= 0 && j >= 0 && k >= 0 && this.celdas[(k * this.n[1] + j) * this.n[0] + i]! > 0
  }

  /** Whether light passes from `a` to `b` (mm). */
  pasaLuz(ax: number, ay: number, az: number, bx: number, by: number, bz: number): boolean {
    const [nx, ny] = this.n
    const [cx, cy, cz] = this.cortes
    let i = this.celda(0, ax)
    let j = this.celda(1, ay)
    let k = this.celda(2, az)
    if (i < 0 || j < 0 || k < 0) return true
    const dx = bx - ax
    const dy = by - ay
    const dz = bz - az
    const sx = dx > 0 ? 1 : 0
    const sy = dy > 0 ? 1 : 0
    const sz = dz > 0 ? 1 : 0
    let tx = dx === 0 ? 2 : (cx[i + sx]! - ax) / dx
    let ty = dy === 0 ? 2 : (cy[j + sy]! - ay) / dy
    let tz = dz === 0 ? 2 : (cz[k + sz]! - az) / dz
    for (;;) {
      if (this.sombras[(k * ny + j) * nx + i]) return false
      if (tx <= ty && tx <= tz) {
        if (tx >= 1) return true
        i += sx ? 1 : -1
        if (i < 0 || i >= nx) return true
        tx = (cx[i + sx]! - ax) / dx
      } else if (ty <= tz) {
        if (ty >= 1) return true
        j += sy ? 1 : -1
        if (j < 0 || j >= ny) return true
        ty = (cy[j + sy]! - ay) / dy
      } else {
        if (tz >= 1) return true
        k += sz ? 1 : -1
        if (k < 0 || k >= this.n[2]) return true
        tz = (cz[k + sz]! - az) / dz
      }
    }
  }

  /** The box whose surface shows between a solid and an open cell: the later one, if it has any. */
  private manda(solido: number, vacio: number): number {
    return Math.max(solido, -vacio) - 1
  }

  /** Everything that is seen, in rectangles of one texture. */
  visibles(): CaraVisible[] {
    return this.caras(
      (solido, vacio, eje, signo, y) => {
        const i = this.manda(solido, vacio)
        const m = this.rellenos[i]!
        const mat = m.material!
        const zocalo = mat.zocalo && eje !== 1 && y < m.b[2] + mm(mat.zocalo.alto)
        const cual = zocalo ? 3 : eje !== 1 ? 2 : signo > 0 ? 1 : 0
        const t = [mat.abajo, mat.arriba, mat.lados, mat.zocalo?.textura][cual]
        return t ? `${t}|${mat.propia ? i : ''}` : null
      },
      (c, k): CaraVisible => {
        const [t, i] = k.split('|') as [NombreTextura, string]
        const b = i ? this.rellenos[Number(i)]!.b : null
        return { ...c, textura: t, origen: b ? [b[0], b[2], b[4]] : [0, 0, 0] }
      },
    )
  }

  /** All that a foot can stand on. */
  pisos(): CaraPiso[] {
    return this.caras(
      (solido, vacio, eje, signo) =>
        eje === 1 && signo > 0 ? this.rellenos[this.manda(solido, vacio)]!.material!.atr : null,
      (c, atr) => ({ ...c, atr }),
    )
  }

  /** All sides that stop a body. */
  muros(): CaraMuro[] {
    return this.caras(
      (solido, _v, eje) => (eje === 1 ? null : (this.rellenos[solido - 1]!.material!.flags ?? 0)),
      (c, flags) => ({ ...c, flags }),
    )
  }

  /** Faces between solid and open cells, joined where `clave` answers the same; null leaves a face out. */
  private caras<C extends string | number, T>(
    clave: (solido: number, vacio: number, eje: 0 | 1 | 2, signo: 1 | -1, y: number) => C | null,
    hacer: (c: Cara, clave: C) => T,
  ): T[] {
    const salida: T[] = []
    const { celdas } = this
    const saltos = [1, this.n[0], this.n[0] * this.n[1]] as const
    for (const eje of [0, 1, 2] as const) {
      const [ea, eb] = OTROS[eje]
      const [na, nb] = [this.n[ea], this.n[eb]]
      const [sa, sb, sc] = [saltos[ea], saltos[eb], saltos[eje]]
      const claves: (C | null)[] = new Array(na * nb).fill(null)
      for (const signo of [1, -1] as const)
        for (let c = 1; c < this.n[eje]; c++) {
          let hay = false
          for (let b = 0; b < nb; b++)
            for (let a = 0, i = b * sb + c * sc; a < na; a++, i += sa) {
              const solido = celdas[signo > 0 ? i - sc : i]!
              if (solido <= 0) continue
              const vacio = celdas[signo > 0 ? i : i - sc]!
              if (vacio > 0) continue
              const y = eje === 0 ? a : eje === 1 ? c : b
              claves[b * na + a] = clave(solido, vacio, eje, signo, this.cortes[1][y]!)
              hay = true
            }
          // Leaves the keys empty again.
          if (hay) this.juntar(claves, na, nb, eje, signo, c, hacer, salida)
        }
    }
    return salida
  }

  /** Large rectangles of one key; upright ones first on walls, so that a doorway leaves whole posts. */
  private juntar<C extends string | number, T>(
    claves: (C | null)[],
    na: number,
    nb: number,
    eje: 0 | 1 | 2,
    signo: 1 | -1,
    c: number,
    hacer: (c: Cara, clave: C) => T,
    salida: T[],
  ): void {
    const [ea, eb] = OTROS[eje]
    const igual = (a: number, b: number, k: C) => claves[b * na + a] === k
    for (let b = 0; b < nb; b++)
      for (let a = 0; a < na; a++) {
        const k = claves[b * na + a]
        if (k === null || k === undefined) continue
        let a1 = a + 1
        let b1 = b + 1
        // Axis `a` is y on faces along x, axis `b` is y on faces along z.
        const primeroA = eje !== 2
        const crecerA = () => {
          while (a1 < na) {
            for (let j = b; j < b1; j++) if (!igual(a1, j, k)) return
            a1++
          }
        }
        const crecerB = () => {
          while (b1 < nb) {
            for (let i = a; i < a1; i++) if (!igual(i, b1, k)) return
            b1++
          }
        }
        if (primeroA) {
          crecerA()
          crecerB()
        } else {
          crecerB()
          crecerA()
        }
        for (let j = b; j < b1; j++) for (let i = a; i < a1; i++) claves[j * na + i] = null
        salida.push(
          hacer(
            {
              eje,
              signo,
              plano: this.cortes[eje][c]!,
              a: [this.cortes[ea][a]!, this.cortes[ea][a1]!],
              b: [this.cortes[eb][b]!, this.cortes[eb][b1]!],
            },
            k,
          ),
        )
      }
  }
}
