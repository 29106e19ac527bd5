// Moves the vertices of a rigid piece, a face or a hand, from the shape that it shows to another one.
import type { BufferAttribute, BufferGeometry, Object3D } from 'three'
import { hex4 } from '../comun/hash'
import { desprender, mallasDe } from '../comun/mallas'

/** x, y, z of the vertices of each mesh, in the order of the tree. */
export type Forma = readonly Float32Array[]

interface Parte {
  geometria: BufferGeometry
  posicion: BufferAttribute
  valores: Float32Array
  desde: Float32Array
  hacia: Float32Array | null
}

export class Morph {
  activo = false
  private readonly partes: readonly Parte[]
  private modo = 0
  /** 4096: all of the shape from which it comes. */
  private k = 0
  private dados = 0
  private quedan = 0

  constructor(
    pieza: Object3D,
    private readonly variantes: ReadonlyMap<string, Forma>,
  ) {
    this.partes = mallasDe(pieza).map(m => {
      const posicion = desprender(m, 'position')
      const valores = posicion.array
      return { geometria: m.geometry, posicion, valores, desde: valores.slice(), hacia: null }
    })
  }

  /** Modes 1 to 3 go half, a quarter or an eighth of what is left in each tick, for as long as it takes. */
  ir(clave: number, modo: number, ticks: number): void {
    const forma = this.variantes.get(hex4(clave))
    if (!forma) return
    this.partes.forEach((p, i) => {
      p.desde.set(p.valores)
      const suya = forma[i]
      p.hacia = suya?.length === p.valores.length ? suya : null
    })
    this.modo = modo
    this.dados = this.quedan = Math.max(0, ticks)
    this.k = 4096
    this.activo = true
  }

  cuadro(): void {
    if (!this.activo) return
    if (this.modo === 0) this.k = this.dados > 0 ? (this.quedan * 4096) / this.dados : 0
    else {
      const paso = Math.trunc(this.k / 2 ** Math.min(3, this.modo))
      this.k = paso > 0 ? this.k - paso : 0
    }
    this.quedan--
    const w = Math.min(4096, Math.max(0, this.k)) / 4096
    for (const { posicion, valores, desde, hacia } of this.partes) {
      if (!hacia) continue
      for (let i = 0; i < valores.length; i++) valores[i] = hacia[i] + (desde[i] - hacia[i]) * w
      posicion.needsUpdate = true
    }
    if (w === 0) this.activo = false
  }
  soltar(): void {
    for (const { geometria } of this.partes) geometria.dispose()
  }
}
