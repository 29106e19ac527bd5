// Where a pack comes from: a file that the player chose, or an address that answers byte ranges.
import { FalloPaquete } from './fallo'

export interface Fuente {
  readonly bytes: number
  /** Throws `abrir` when the bytes can't be had. */
  leer(desde: number, largo: number): Promise<Uint8Array<ArrayBuffer>>
}

/** What the player knows it by: the file's name, also that of one to download. */
export const nombreDe = (origen: File | string): string =>
  typeof origen === 'string' ? new URL(origen).pathname.replace(/.*\//, '') : origen.name

export const deArchivo = (archivo: Blob): Fuente => ({
  bytes: archivo.size,
  async leer(desde, largo) {
    const datos = await archivo
      .slice(desde, desde + largo)
      .arrayBuffer()
      .catch(() => null)
    if (datos?.byteLength !== Math.min(largo, archivo.size - desde)) throw new FalloPaquete('abrir')
    return new Uint8Array(datos)
  },
})

const CORTE = {
  en: 'The download broke off. Check the connection and go on: it continues where it stopped.',
  es: 'Se cortó la descarga. Revisa la conexión y sigue: continúa donde quedó.',
}
const CAMBIO = {
  en: 'The pack changed during the download. Begin the download again.',
  es: 'El paquete cambió mientras bajaba. Empieza la descarga otra vez.',
}

export async function deDireccion(url: string): Promise<Fuente> {
  let version: string | null = null
  /** One range, and the size of the whole. */
  async function pedir(desde: number, largo: number) {
    const r = await fetch(url, {
      headers: { Range: `bytes=${desde}-${desde + largo - 1}` },
      cache: 'no-store',
    }).catch(() => null)
    const total = Number(/\/(\d+)$/.exec(r?.headers.get('Content-Range') ?? '')?.[1])
    if (r?.status !== 206 || !total) throw new FalloPaquete('abrir', { texto: CORTE })
    const esta = `${total} ${r.headers.get('ETag') ?? ''}`
    if (esta !== (version ??= esta)) throw new FalloPaquete('abrir', { texto: CAMBIO })
    const datos = await r.arrayBuffer().catch(() => null)
    if (datos?.byteLength !== Math.min(largo, total - desde))
      throw new FalloPaquete('abrir', { texto: CORTE })
    return { datos, total }
  }
  const { total } = await pedir(0, 1)
  return {
    bytes: total,
    leer: async (desde, largo) => new Uint8Array((await pedir(desde, largo)).datos),
  }
}
