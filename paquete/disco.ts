// Writes a pack's files on the device and proves them. Whatever lies there already, from a copy that was cut off or
// from an older import, is checked as well, and only what is missing or damaged is brought again.
import { FalloPaquete } from './fallo'
import type { Fuente } from './fuente'
import { type Ficha, LUGAR } from './indice'
import { esArchivo, type Leer, revisarEntrada } from './revisar'
import type { Entrada } from './tabla'

const BLOQUE = 8 << 20
/** Bytes that are read at once where files are small. */
const VENTANA = 64 << 10

/** Synchronous access to a file; only dedicated workers have it. In older browsers all but the bytes come late. */
export interface Mango {
  read(a: Uint8Array, op: { at: number }): number
  write(a: Uint8Array, op: { at: number }): number
  truncate(n: number): void | Promise<void>
  getSize(): number | Promise<number>
  flush(): void | Promise<void>
  close(): void | Promise<void>
}
declare global {
  interface FileSystemFileHandle {
    createSyncAccessHandle?(): Promise<Mango>
  }
}

/** `hecho` bytes are there; `viejos` says that they were before, and are only being checked. Throws to stop. */
export type Seguir = (hecho: number, viejos?: boolean) => void

export async function escribir<T>(
  dir: FileSystemDirectoryHandle,
  nombre: string,
  hacer: (m: Mango) => T | Promise<T>,
): Promise<T> {
  const archivo = await dir.getFileHandle(nombre, { create: true })
  if (!archivo.createSyncAccessHandle) throw new FalloPaquete('lugar')
  let mango: Mango | null = null
  // The file of a page that was just closed stays locked for a moment.
  for (let vez = 0; !mango; vez++)
    try {
      mango = await archivo.createSyncAccessHandle()
    } catch (e) {
      if (vez === 20) throw e
      await new Promise(f => setTimeout(f, 100))
    }
  try {
    const r = await hacer(mango)
    await mango.flush()
    return r
  } finally {
    await mango.close()
  }
}

/** On a full device some browsers throw, others write less than they were given. */
function escribirTodo(m: Mango, datos: Uint8Array, en: number): void {
  if (m.write(datos, { at: en }) !== datos.length) throw new DOMException('short write', 'QuotaExceededError')
}

/** Replaces a small file, unless it holds these bytes already. */
export const reemplazar = (
  dir: FileSystemDirectoryHandle,
  nombre: string,
  datos: Uint8Array,
): Promise<void> =>
  escribir(dir, nombre, async m => {
    const hay = new Uint8Array(await m.getSize())
    m.read(hay, { at: 0 })
    if (hay.length === datos.length && hay.every((b, i) => b === datos[i])) return
    await m.truncate(0)
    escribirTodo(m, datos, 0)
  })

const lectorDe =
  (m: Mango): Leer =>
  (desde, largo) => {
    const datos = new Uint8Array(largo)
    return datos.subarray(0, m.read(datos, { at: desde }))
  }

/** Small files lie close together: one read serves many of them. */
export function conVentana(leer: Leer): Leer {
  let inicio = 0
  let ventana = new Uint8Array()
  return async (desde, largo) => {
    if (largo > VENTANA / 4) return leer(desde, largo)
    if (desde < inicio || desde + largo > inicio + ventana.length) {
      ventana = new Uint8Array(await leer(desde, VENTANA))
      inicio = desde
    }
    return ventana.subarray(desde - inicio, desde - inicio + largo)
  }
}

/** Brings the pack itself into its file. Answers where the bytes of each entry begin. */
export async function copiarZip(
  zip: Mango,
  fuente: Fuente,
  entradas: readonly Entrada[],
  seguir: Seguir,
): Promise<Map<Entrada, number>> {
  const total = fuente.bytes
  const hay = await zip.getSize()
  if (hay > total) await zip.truncate(total)
  let hecho = hay >= total ? total : Math.floor(hay / BLOQUE) * BLOQUE
  // The end of a part may not have reached the disk when the device went off.
  while (hecho > 0 && hecho < total && !(await mismoBloque(zip, fuente, hecho - BLOQUE))) hecho -= BLOQUE
  const prueba = new Prueba(zip, fuente, entradas, seguir)
  await prueba.hasta(hecho, true)

  const leer = (desde: number) => {
    const r = fuente.leer(desde, Math.min(BLOQUE, total - desde))
    // Whoever waits for it sees the failure; without anybody it means nothing.
    r.catch(() => {})
    return r
  }
  let proximo = hecho < total ? leer(hecho) : null
  while (proximo) {
    seguir(hecho)
    const bloque = await proximo
    const fin = hecho + bloque.length
    // The next block is read while this one is written and proved.
    proximo = fin < total ? leer(fin) : null
    escribirTodo(zip, bloque, hecho)
    hecho = fin
    await prueba.hasta(hecho)
  }
  seguir(total)
  if ((await zip.getSize()) !== total) throw new FalloPaquete('mover')
  return prueba.inicios
}

async function mismoBloque(zip: Mango, fuente: Fuente, desde: number): Promise<boolean> {
  const origen = await fuente.leer(desde, BLOQUE)
  const copia = new Uint8Array(origen.length)
  zip.read(copia, { at: desde })
  const [a, b] = [origen, copia].map(x => new BigUint64Array(x.buffer, 0, x.length >> 3))
  return a!.every((v, i) => v === b![i])
}

/** Proves the entries in the order in which they lie, as soon as they are on the device. */
class Prueba {
  readonly inicios = new Map<Entrada, number>()
  private readonly orden: Entrada[]
  private i = 0

  constructor(
    private readonly zip: Mango,
    private readonly fuente: Fuente,
    entradas: readonly Entrada[],
    private readonly seguir: Seguir,
  ) {
    this.orden = [...entradas].sort((a, b) => a.cabecera - b.cabecera)
  }

  /** `viejos`: these bytes were there before. */
  async hasta(hecho: number, viejos = false): Promise<void> {
    let leer = this.lector(hecho, viejos)
    for (; this.i < this.orden.length; this.i++) {
      const e = this.orden[this.i]!
      const fin = this.orden[this.i + 1]?.cabecera ?? this.fuente.bytes
      if (fin > hecho) return
      let inicio = await revisarEntrada(leer, e)
      if (inicio === null) {
        await this.remendar(e.cabecera, fin)
        leer = this.lector(hecho, viejos)
        inicio = await revisarEntrada(leer, e)
      }
      // It is damaged where it comes from.
      if (inicio === null) throw new FalloPaquete('dañado', { archivo: e.nombre })
      this.inicios.set(e, inicio)
    }
  }

  /** Reads the copy as it is now. Each read also is a moment at which the player may stop. */
  private lector(hecho: number, viejos: boolean): Leer {
    const leer = conVentana(lectorDe(this.zip))
    return (desde, largo) => {
      this.seguir(viejos ? desde : hecho, viejos)
      return leer(desde, largo)
    }
  }

  private async remendar(desde: number, hasta: number): Promise<void> {
    for (let en = desde; en < hasta; en += BLOQUE)
      escribirTodo(this.zip, await this.fuente.leer(en, Math.min(BLOQUE, hasta - en)), en)
  }
}

/** Unpacks the compressed media one behind the other, and notes in the index where they lie. */
export async function soltarMedios(
  zip: Mango,
  medios: Mango,
  fichas: ReadonlyMap<Entrada, Ficha>,
  seguir: (hecho: number) => void,
): Promise<void> {
  const leerZip = lectorDe(zip)
  let fin = 0
  for (const [e, f] of fichas) {
    const desde = fin
    seguir(desde)
    if (!(await esArchivo(lectorDe(medios), desde, e.bytes, false, e))) {
      const suelto = (trozo: Uint8Array) => {
        escribirTodo(medios, trozo, fin)
        fin += trozo.length
        seguir(fin)
      }
      if (!(await esArchivo(leerZip, f.desde, f.largo, true, e, suelto))) throw new FalloPaquete('mover')
    }
    fin = desde + e.bytes
    Object.assign(f, { lugar: LUGAR.medios, desde, largo: e.bytes })
  }
  if ((await medios.getSize()) > fin) await medios.truncate(fin)
}
