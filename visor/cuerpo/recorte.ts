// One mesh, cut to the triangles that maps of shadows reach.
import { BufferAttribute, type BufferGeometry, DynamicDrawUsage, type Matrix4 } from 'three'
import { type Celdas, Marcas } from './celdas'
import { type Alcance, MAX_SOMBRAS } from './sombras'

export class Recorte {
  /** The mesh's geometry with an index of its own, of which it shows one part. */
  readonly geo: BufferGeometry
  private readonly marcas: Marcas
  /** Corners of all parts. */
  private esquinas = new Uint32Array(0)
  private indice = new BufferAttribute(this.esquinas, 1)
  private readonly rango = { start: 0, count: 0 }
  /** Where each part ends. */
  private readonly fines: number[] = []
  /** What the parts were made from: marked cells, then sets of maps. */
  private readonly firma: Uint32Array
  private largo = 0

  constructor(
    readonly entera: BufferGeometry,
    private readonly celdas: Celdas,
  ) {
    this.marcas = new Marcas(celdas.cuantas)
    this.firma = new Uint32Array(celdas.cuantas + MAX_SOMBRAS)
    // All else is the mesh's own, whatever becomes of it.
    this.geo = Object.create(entera, {
      index: { get: () => this.indice },
      drawRange: { value: this.rango },
    })
  }

  vaciar(): void {
    this.marcas.quitar()
  }

  /** Takes in what map k reaches; `aCaja` leads from the mesh to the map's box. False when that is nothing. */
  sumar(k: number, aCaja: Matrix4, alcance: Alcance): boolean {
    return this.celdas.marcar(aCaja, alcance, k, this.marcas)
  }

  /** The lowest and the highest point of what map k reaches, in the world. */
  alturas(k: number, aMundo: Matrix4, en: { bajo: number; alto: number }): void {
    this.celdas.alturas(aMundo, k, this.marcas, en)
  }

  /** Makes a part for each of these sets of maps, in which bit k stands for map k. */
  partir(conjuntos: readonly { readonly mapas: number }[]): void {
    if (!this.cambia(conjuntos)) return
    const { celdas, marcas, fines } = this
    const caben = celdas.contar(marcas) * conjuntos.length * 3
    if (caben > this.esquinas.length) {
      this.esquinas = new Uint32Array(2 * caben)
      this.indice = new BufferAttribute(this.esquinas, 1).setUsage(DynamicDrawUsage)
    }
    fines.length = 0
    let fin = 0
    for (const { mapas } of conjuntos) {
      fin = celdas.juntar(mapas, marcas, this.esquinas, fin)
      fines.push(fin)
    }
    this.indice.clearUpdateRanges()
    this.indice.addUpdateRange(0, fin)
    this.indice.needsUpdate = true
  }

  /** The geometry shows part i. */
  mostrar(i: number): void {
    this.rango.start = i ? this.fines[i - 1] : 0
    this.rango.count = this.fines[i] - this.rango.start
  }

  /** True when the parts have to be made anew. */
  private cambia(conjuntos: readonly { readonly mapas: number }[]): boolean {
    const { marcas, largo } = this
    let todos = 0
    let otra = false
    this.largo = 0
    for (const { mapas } of conjuntos) {
      todos |= mapas
      otra = this.anotar(mapas) || otra
    }
    for (let i = 0; i < marcas.n; i++) {
      const c = marcas.celdas[i]
      const mapas = marcas.mapas[c] & todos
      if (mapas) otra = this.anotar((c << MAX_SOMBRAS) | mapas) || otra
    }
    return otra || this.largo !== largo
  }

  /** Writes the next number; true when another stood there. */
  private anotar(v: number): boolean {
    const otro = this.firma[this.largo] !== v
    this.firma[this.largo++] = v
    return otro
  }
}
