// One mesh, cut to the triangles that maps of shadows reach.
import { BufferAttribute, type BufferGeometry, DynamicDrawUsage, type Matrix4 } from 'three'
import { type Celdas, Marcas } from './celdas'
import { type Alcance, sombraU } from './sombras'

/** So many cells more than are reached may stay in the parts. */
const SOBRAN = 3

/** Sets of maps, in which bit k stands for map k. One without any holds all that those before it don't reach. */
type Conjuntos = readonly { readonly mapas: number }[]

export class Recorte {
  /** The mesh's geometry with an index of its own, of which it shows one part. */
  readonly geo: BufferGeometry
  /** What maps reach now, and what they reached when the parts were made. */
  private marcas: Marcas
  private hechas: Marcas
  /** Corners of all parts. */
  private esquinas = new Uint32Array(0)
  private indice = new BufferAttribute(this.esquinas, 1)
  private readonly rango = { start: 0, count: 0 }
  /** The maps of each part, and where it ends. */
  private readonly partes: { mapas: number; fin: number }[] = []

  constructor(
    readonly entera: BufferGeometry,
    private readonly celdas: Celdas,
  ) {
    this.marcas = new Marcas(celdas.cuantas)
    this.hechas = new Marcas(celdas.cuantas)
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

  /** Makes a part for each of these sets. */
  partir(conjuntos: Conjuntos): void {
    if (this.sirven(conjuntos)) return
    const { celdas, partes, marcas } = this
    this.marcas = this.hechas
    this.hechas = marcas
    const todo = conjuntos.some(c => !c.mapas)
    const caben = 3 * (todo ? celdas.triangulos : celdas.contar(marcas) * conjuntos.length)
    if (caben > this.esquinas.length) {
      this.esquinas = new Uint32Array(2 * caben)
      this.indice = new BufferAttribute(this.esquinas, 1).setUsage(DynamicDrawUsage)
    }
    partes.length = 0
    let fin = 0
    let previos = 0
    for (const { mapas } of conjuntos) {
      fin = mapas
        ? celdas.juntar(mapas, marcas, this.esquinas, fin)
        : celdas.juntarResto(previos, marcas, this.esquinas, fin)
      previos |= mapas
      partes.push({ mapas, fin })
    }
    this.indice.clearUpdateRanges()
    this.indice.addUpdateRange(0, fin)
    this.indice.needsUpdate = true
  }

  /** The geometry shows part i; false when that is nothing. */
  mostrar(i: number): boolean {
    this.rango.start = i ? this.partes[i - 1].fin : 0
    this.rango.count = this.partes[i].fin - this.rango.start
    return this.rango.count > 0
  }

  /**
   * The parts still hold all that is reached. Somewhat more does no harm: a shadow falls where it falls, and bodies that
   * breathe reach now one triangle more, now one less. Only the debug view would show it.
   */
  private sirven(conjuntos: Conjuntos): boolean {
    const { marcas, hechas, partes } = this
    if (sombraU.uSombraDebug.value > 0.5 || hechas.n > marcas.n + SOBRAN) return false
    if (conjuntos.length !== partes.length) return false
    let todos = 0
    for (let i = 0; i < partes.length; i++) {
      if (conjuntos[i].mapas !== partes[i].mapas) return false
      todos |= partes[i].mapas
    }
    for (let i = 0; i < marcas.n; i++) {
      const c = marcas.celdas[i]
      if (marcas.mapas[c] & todos & ~hechas.mapas[c]) return false
    }
    return true
  }
}
