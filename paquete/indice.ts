// The pack's index as it lies beside the pack: numbers in bulk and one block of sorted names, so that a
// service worker that has just been woken reads it at once and finds a file by halving.

/** Where a file's bytes lie: in the pack as they are, in the pack compressed, in the media file beside it. */
export const LUGAR = { tal: 0, comprimido: 1, medios: 2 } as const

export interface Ficha {
  nombre: string
  /** One of `LUGAR`. */
  lugar: number
  desde: number
  /** Bytes that lie there. */
  largo: number
  /** Bytes once unpacked. */
  bytes: number
}

const MARCA = 0x49575148
const VERSION = 1
/** 32-bit numbers at the start: mark, version, files, bytes of the names. */
const CABECERA = 16

function comparar(a: Uint8Array, desde: number, hasta: number, b: Uint8Array): number {
  const n = Math.min(hasta - desde, b.length)
  for (let i = 0; i < n; i++) {
    const d = a[desde + i]! - b[i]!
    if (d !== 0) return d
  }
  return hasta - desde - b.length
}

/** Parts of an index of so many files, as views of one buffer. */
function partes(memoria: ArrayBuffer, cuantos: number) {
  const numeros = new Float64Array(memoria, CABECERA, cuantos * 3)
  const cortes = new Uint32Array(memoria, CABECERA + numeros.byteLength, cuantos + 1)
  const enLugares = cortes.byteOffset + cortes.byteLength
  return {
    numeros,
    cortes,
    lugares: new Uint8Array(memoria, enLugares, cuantos),
    nombres: new Uint8Array(memoria, enLugares + cuantos),
  }
}

export function escribirIndice(fichas: readonly Ficha[]): ArrayBuffer {
  const utf8 = new TextEncoder()
  const orden = fichas
    .map(ficha => ({ ficha, nombre: utf8.encode(ficha.nombre) }))
    .sort((a, b) => comparar(a.nombre, 0, a.nombre.length, b.nombre))
  const largo = orden.reduce((n, f) => n + f.nombre.length, 0)
  const cuantos = orden.length
  const memoria = new ArrayBuffer(CABECERA + cuantos * 24 + (cuantos + 1) * 4 + cuantos + largo)
  new Uint32Array(memoria, 0, 4).set([MARCA, VERSION, cuantos, largo])
  const { numeros, cortes, lugares, nombres } = partes(memoria, cuantos)
  let fin = 0
  orden.forEach(({ ficha, nombre }, i) => {
    numeros.set([ficha.desde, ficha.largo, ficha.bytes], i * 3)
    lugares[i] = ficha.lugar
    nombres.set(nombre, fin)
    cortes[i + 1] = fin += nombre.length
  })
  return memoria
}

export class Indice {
  readonly cuantos: number
  private readonly partes: ReturnType<typeof partes>
  private readonly utf8 = new TextEncoder()

  /** Throws when the file was cut off or comes from another version of the engine. */
  constructor(memoria: ArrayBuffer) {
    const [marca, version, cuantos = 0, largo = 0] =
      memoria.byteLength < CABECERA ? [] : new Uint32Array(memoria, 0, 4)
    const bytes = CABECERA + cuantos * 24 + (cuantos + 1) * 4 + cuantos + largo
    if (marca !== MARCA || version !== VERSION || memoria.byteLength !== bytes)
      throw new Error('the index of the pack is damaged')
    this.cuantos = cuantos
    this.partes = partes(memoria, cuantos)
  }

  buscar(nombre: string): Ficha | null {
    const { numeros, cortes, lugares, nombres } = this.partes
    const buscado = this.utf8.encode(nombre)
    let a = 0
    let b = this.cuantos - 1
    while (a <= b) {
      const i = (a + b) >> 1
      const d = comparar(nombres, cortes[i]!, cortes[i + 1]!, buscado)
      if (d === 0)
        return {
          nombre,
          lugar: lugares[i]!,
          desde: numeros[i * 3]!,
          largo: numeros[i * 3 + 1]!,
          bytes: numeros[i * 3 + 2]!,
        }
      if (d < 0) a = i + 1
      else b = i - 1
    }
    return null
  }
}
