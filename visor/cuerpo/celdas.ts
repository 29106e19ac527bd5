// Where the triangles of a stage piece lie. A map of shadows reaches few of them, and only those are drawn with the
// code that reads it.
import { BufferAttribute, type BufferGeometry, DynamicDrawUsage, type Matrix4 } from 'three'
import { type Alcance, CAJA } from './sombras'

/** Triangles with their middles in one cube of this side share a box, metres. */
const LADO = 1.5

const medio = new Float64Array(3)
const radio = new Float64Array(3)

export class Celdas {
  readonly cuantas: number
  readonly triangulos: number
  private readonly cajas: Float32Array
  /** The cell of each triangle. */
  private readonly celda: Uint32Array

  constructor(private readonly geo: BufferGeometry) {
    const p = geo.getAttribute('position')
    const plana = !('data' in p) && !p.normalized && p.itemSize === 3 ? p.array : null
    const indice = geo.index
    const vertices = indice?.array
    this.triangulos = Math.floor((indice?.count ?? p.count) / 3)
    this.celda = new Uint32Array(this.triangulos)
    const limites: number[] = []
    const numeros = new Map<string | number, number>()
    const min = [0, 0, 0]
    const max = [0, 0, 0]
    for (let t = 0; t < this.triangulos; t++) {
      min.fill(Number.POSITIVE_INFINITY)
      max.fill(Number.NEGATIVE_INFINITY)
      for (let v = t * 3; v < t * 3 + 3; v++) {
        const i = vertices ? vertices[v] : v
        for (let eje = 0; eje < 3; eje++) {
          const x = plana ? plana[i * 3 + eje] : p.getComponent(i, eje)
          if (x < min[eje]) min[eje] = x
          if (x > max[eje]) max[eje] = x
        }
      }
      const x = Math.floor((min[0] + max[0]) / 2 / LADO)
      const y = Math.floor((min[1] + max[1]) / 2 / LADO)
      const z = Math.floor((min[2] + max[2]) / 2 / LADO)
      // Small whole numbers are found fastest.
      const cerca = Math.max(Math.abs(x), Math.abs(y), Math.abs(z)) < 512
      const clave = cerca ? ((x + 512) << 20) | ((y + 512) << 10) | (z + 512) : `${x},${y},${z}`
      let c = numeros.get(clave)
      if (c === undefined) {
        numeros.set(clave, (c = numeros.size))
        limites.push(...min, ...max)
      }
      for (let eje = 0; eje < 3; eje++) {
        const i = c * CAJA + eje
        limites[i] = Math.min(limites[i], min[eje])
        limites[i + 3] = Math.max(limites[i + 3], max[eje])
      }
      this.celda[t] = c
    }
    this.cuantas = numeros.size
    this.cajas = Float32Array.from(limites, (v, i) =>
      i % CAJA < 3 ? (v + limites[i + 3]) / 2 : (v - limites[i - 3]) / 2,
    )
  }

  /** Marks the cells that the shadows of a map reach. `e` leads from here to the map's box. True when there are any. */
  marcar({ elements: e }: Matrix4, { n, cajas: cuerpos }: Alcance, marcas: Uint8Array): boolean {
    const { cajas } = this
    let alguna = false
    for (let c = 0, j = 0; c < this.cuantas; c++, j += CAJA) {
      let i = 0
      for (; i < 3; i++) {
        medio[i] = e[i] * cajas[j] + e[i + 4] * cajas[j + 1] + e[i + 8] * cajas[j + 2] + e[i + 12]
        radio[i] =
          Math.abs(e[i]) * cajas[j + 3] +
          Math.abs(e[i + 4]) * cajas[j + 4] +
          Math.abs(e[i + 8]) * cajas[j + 5]
        if (Math.abs(medio[i]) > 1 + radio[i]) break
      }
      if (i < 3) continue
      for (let k = 0; k < n * CAJA; k += CAJA) {
        i = 0
        while (i < 3 && Math.abs(medio[i] - cuerpos[k + i]) <= cuerpos[k + i + 3] + radio[i]) i++
        if (i < 3) continue
        marcas[c] = 1
        alguna = true
        break
      }
    }
    return alguna
  }

  /** The lowest and the highest point of the marked cells. `e` leads from here to the world. */
  alturas({ elements: e }: Matrix4, marcas: Uint8Array, en: { bajo: number; alto: number }): void {
    const { cajas } = this
    en.bajo = Number.POSITIVE_INFINITY
    en.alto = Number.NEGATIVE_INFINITY
    for (let c = 0, j = 0; c < this.cuantas; c++, j += CAJA) {
      if (!marcas[c]) continue
      const medio = e[1] * cajas[j] + e[5] * cajas[j + 1] + e[9] * cajas[j + 2] + e[13]
      const radio =
        Math.abs(e[1]) * cajas[j + 3] + Math.abs(e[5]) * cajas[j + 4] + Math.abs(e[9]) * cajas[j + 5]
      en.bajo = Math.min(en.bajo, medio - radio)
      en.alto = Math.max(en.alto, medio + radio)
    }
  }

  /** Writes the corners of all triangles in marked cells, in the mesh's own order; answers how many. */
  juntar(marcas: Uint8Array, en: Uint32Array): number {
    const { celda, geo } = this
    const indice = geo.index?.array
    let n = 0
    for (let t = 0; t < celda.length; t++) {
      if (!marcas[celda[t]]) continue
      for (let v = t * 3; v < t * 3 + 3; v++) en[n++] = indice ? indice[v] : v
    }
    return n
  }
}

/** One mesh, cut to the cells that are marked. */
export class Recorte {
  /** The mesh's geometry with an index of its own. */
  readonly geo: BufferGeometry
  readonly marcas: Uint8Array
  private readonly previas: Uint8Array
  private readonly indice: Uint32Array
  private readonly atributo: BufferAttribute
  private readonly rango = { start: 0, count: 0 }

  constructor(
    readonly entera: BufferGeometry,
    readonly celdas: Celdas,
  ) {
    this.marcas = new Uint8Array(celdas.cuantas)
    this.previas = new Uint8Array(celdas.cuantas)
    this.indice = new Uint32Array(celdas.triangulos * 3)
    this.atributo = new BufferAttribute(this.indice, 1).setUsage(DynamicDrawUsage)
    // All else is the mesh's own, whatever becomes of it.
    this.geo = Object.create(entera, { index: { value: this.atributo }, drawRange: { value: this.rango } })
  }

  /** After the marks have changed. */
  rehacer(): void {
    const { marcas, previas, atributo } = this
    let i = 0
    while (i < marcas.length && marcas[i] === previas[i]) i++
    if (i === marcas.length) return
    previas.set(marcas)
    this.rango.count = this.celdas.juntar(marcas, this.indice)
    atributo.clearUpdateRanges()
    atributo.addUpdateRange(0, this.rango.count)
    atributo.needsUpdate = true
  }
}
