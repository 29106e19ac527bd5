// Where the triangles of a stage piece lie. A map of shadows reaches few of them, and only those are drawn with the
// code that reads it. A piece may be a whole stage: only the first look goes through all of it.
import type { BufferGeometry, Matrix4 } from 'three'
import { Cubos } from './cubos'
import { type Alcance, CAJA } from './sombras'

/** Triangles with their middles in one cube of this side share a box, metres. */
const LADO = 1.5
/** Cells along a block's side, as a power of two. */
const BLOQUE = 3

/** Things in groups: those of group g lie from `desde[g]` on, in their own order. */
interface Grupos {
  desde: Uint32Array
  cosas: Uint32Array
}

function agrupar(grupo: Uint32Array, cuantos: number): Grupos {
  const desde = new Uint32Array(cuantos + 1)
  for (const g of grupo) desde[g + 1]++
  for (let g = 0; g < cuantos; g++) desde[g + 1] += desde[g]
  const sitio = desde.slice()
  const cosas = new Uint32Array(grupo.length)
  for (let i = 0; i < grupo.length; i++) cosas[sitio[grupo[i]]++] = i
  return { desde, cosas }
}

/** Makes box j of `a`, which holds limits, take in box i of `de`. */
function abarcar(a: Float32Array, j: number, de: Float32Array, i: number, nueva: boolean): void {
  for (let eje = 0; eje < 3; eje++) {
    const x = j * CAJA + eje
    const y = i * CAJA + eje
    a[x] = nueva ? de[y] : Math.min(a[x], de[y])
    a[x + 3] = nueva ? de[y + 3] : Math.max(a[x + 3], de[y + 3])
  }
}

/** From lower and upper limits to middles and half sizes. */
const centrar = (limites: Float32Array): Float32Array =>
  limites.map((v, i) => (i % CAJA < 3 ? (v + limites[i + 3]) / 2 : (v - limites[i - 3]) / 2))

const medio = new Float64Array(3)
const radio = new Float64Array(3)

/** Some character's shadow reaches the box that begins at j. `e` leads from it to the map's box. */
export function toca(
  e: readonly number[],
  cajas: Float32Array,
  j: number,
  { n, cajas: cuerpos }: Alcance,
): boolean {
  for (let i = 0; i < 3; i++) {
    medio[i] = e[i] * cajas[j] + e[i + 4] * cajas[j + 1] + e[i + 8] * cajas[j + 2] + e[i + 12]
    radio[i] =
      Math.abs(e[i]) * cajas[j + 3] + Math.abs(e[i + 4]) * cajas[j + 4] + Math.abs(e[i + 8]) * cajas[j + 5]
    if (Math.abs(medio[i]) > 1 + radio[i]) return false
  }
  for (let k = 0; k < n * CAJA; k += CAJA) {
    let i = 0
    while (i < 3 && Math.abs(medio[i] - cuerpos[k + i]) <= cuerpos[k + i + 3] + radio[i]) i++
    if (i === 3) return true
  }
  return false
}

/** Cells that maps reach. */
export class Marcas {
  n = 0
  readonly celdas: Uint32Array
  /** Of each cell: bit k for map k. */
  readonly mapas: Uint8Array

  constructor(cuantas: number) {
    this.celdas = new Uint32Array(cuantas)
    this.mapas = new Uint8Array(cuantas)
  }

  poner(celda: number, mapa: number): void {
    if (!this.mapas[celda]) this.celdas[this.n++] = celda
    this.mapas[celda] |= 1 << mapa
  }

  quitar(): void {
    while (this.n) this.mapas[this.celdas[--this.n]] = 0
  }
}

export class Celdas {
  readonly cuantas: number
  /** Those of one block lie together. */
  private readonly cajas: Float32Array
  private readonly bloques: Float32Array
  /** The first cell of each block, and the end. */
  private readonly primera: Uint32Array
  private readonly porCelda: Grupos

  constructor(private readonly geo: BufferGeometry) {
    const p = geo.getAttribute('position')
    const plana = !('data' in p) && !p.normalized && p.itemSize === 3 ? p.array : null
    const vertices = geo.index?.array
    const total = Math.floor((geo.index?.count ?? p.count) / 3)
    const cubos = new Cubos(total)
    const celda = new Uint32Array(total)
    const limites = new Float32Array(total * CAJA)
    const caja = new Float32Array(CAJA)
    for (let t = 0; t < total; t++) {
      for (let v = t * 3; v < t * 3 + 3; v++) {
        const i = vertices ? vertices[v] : v
        for (let eje = 0; eje < 3; eje++) {
          const x = plana ? plana[i * 3 + eje] : p.getComponent(i, eje)
          if (v === t * 3 || x < caja[eje]) caja[eje] = x
          if (v === t * 3 || x > caja[eje + 3]) caja[eje + 3] = x
        }
      }
      const nueva = cubos.cuantos
      const c = cubos.numero(
        Math.floor((caja[0] + caja[3]) / 2 / LADO) | 0,
        Math.floor((caja[1] + caja[4]) / 2 / LADO) | 0,
        Math.floor((caja[2] + caja[5]) / 2 / LADO) | 0,
      )
      abarcar(limites, c, caja, 0, c === nueva)
      celda[t] = c
    }
    this.cuantas = cubos.cuantos

    const grandes = new Cubos(this.cuantas)
    const bloque = new Uint32Array(this.cuantas)
    const { lugares } = cubos
    for (let c = 0; c < this.cuantas; c++)
      bloque[c] = grandes.numero(
        lugares[c * 3] >> BLOQUE,
        lugares[c * 3 + 1] >> BLOQUE,
        lugares[c * 3 + 2] >> BLOQUE,
      )
    const { desde, cosas: orden } = agrupar(bloque, grandes.cuantos)
    const cajas = new Float32Array(this.cuantas * CAJA)
    const bloques = new Float32Array(grandes.cuantos * CAJA)
    const nuevo = new Uint32Array(this.cuantas)
    orden.forEach((c, i) => {
      nuevo[c] = i
      abarcar(cajas, i, limites, c, true)
      abarcar(bloques, bloque[c], limites, c, i === desde[bloque[c]])
    })
    this.cajas = centrar(cajas)
    this.bloques = centrar(bloques)
    this.primera = desde
    this.porCelda = agrupar(
      celda.map(c => nuevo[c]),
      this.cuantas,
    )
  }

  /** Marks the cells that the shadows of map k reach. `e` leads from here to the map's box. True when there are any. */
  marcar({ elements: e }: Matrix4, alcance: Alcance, k: number, marcas: Marcas): boolean {
    const { primera, bloques, cajas } = this
    let alguna = false
    for (let b = 0; b < primera.length - 1; b++) {
      if (!toca(e, bloques, b * CAJA, alcance)) continue
      for (let c = primera[b]; c < primera[b + 1]; c++) {
        if (!toca(e, cajas, c * CAJA, alcance)) continue
        marcas.poner(c, k)
        alguna = true
      }
    }
    return alguna
  }

  /** The lowest and the highest point of what map k reaches. `e` leads from here to the world. */
  alturas({ elements: e }: Matrix4, k: number, marcas: Marcas, en: { bajo: number; alto: number }): void {
    const { cajas } = this
    en.bajo = Number.POSITIVE_INFINITY
    en.alto = Number.NEGATIVE_INFINITY
    for (let i = 0; i < marcas.n; i++) {
      const c = marcas.celdas[i]
      if (!(marcas.mapas[c] & (1 << k))) continue
      const j = c * CAJA
      const medio = e[1] * cajas[j] + e[5] * cajas[j + 1] + e[9] * cajas[j + 2] + e[13]
      const radio =
        Math.abs(e[1]) * cajas[j + 3] + Math.abs(e[5]) * cajas[j + 4] + Math.abs(e[9]) * cajas[j + 5]
      en.bajo = Math.min(en.bajo, medio - radio)
      en.alto = Math.max(en.alto, medio + radio)
    }
  }

  get triangulos(): number {
    return this.porCelda.cosas.length
  }

  /** Triangles in all marked cells. */
  contar({ n, celdas }: Marcas): number {
    const { desde } = this.porCelda
    let suma = 0
    for (let i = 0; i < n; i++) suma += desde[celdas[i] + 1] - desde[celdas[i]]
    return suma
  }

  /**
   * Writes the corners of all triangles that any of these maps may darken, from place `fin` on and in the mesh's own
   * order: of two faces in one plane the later one is seen. Answers where they end.
   */
  juntar(mapas: number, marcas: Marcas, en: Uint32Array, fin: number): number {
    let n = fin
    for (let i = 0; i < marcas.n; i++) {
      const c = marcas.celdas[i]
      if (marcas.mapas[c] & mapas) n = this.copiar(c, en, n)
    }
    return this.aEsquinas(en, fin, n)
  }

  /** The same for all that none of these maps reaches. */
  juntarResto(mapas: number, marcas: Marcas, en: Uint32Array, fin: number): number {
    let n = fin
    for (let c = 0; c < this.cuantas; c++) if (!(marcas.mapas[c] & mapas)) n = this.copiar(c, en, n)
    return this.aEsquinas(en, fin, n)
  }

  private copiar(celda: number, en: Uint32Array, fin: number): number {
    const { desde, cosas } = this.porCelda
    let n = fin
    for (let t = desde[celda]; t < desde[celda + 1]; t++) en[n++] = cosas[t]
    return n
  }

  /** Puts the corners of triangles in the place of their numbers. */
  private aEsquinas(en: Uint32Array, fin: number, hasta: number): number {
    let n = hasta
    en.subarray(fin, n).sort()
    const indice = this.geo.index?.array
    const ultimo = fin + (n - fin) * 3
    // From the end, as each triangle makes place for three corners.
    for (let e = ultimo; n > fin; ) {
      const v = en[--n] * 3
      for (let i = 2; i >= 0; i--) en[--e] = indice ? indice[v + i] : v + i
    }
    return ultimo
  }
}
