// Proves a pack's files by the checksums of its directory: the copy on the device, or the pack itself before
// anything is given up for it.
import { crc32 } from './crc'
import { CABECERA, type Entrada, inicioDatos } from './tabla'

/** Gives bytes, fewer where there are no more. */
export type Leer = (desde: number, largo: number) => Uint8Array | Promise<Uint8Array>

const TROZO = 1 << 20

/** Reads on from one place, piece by piece. */
function chorro(leer: Leer, desde: number, largo: number): ReadableStream<Uint8Array<ArrayBuffer>> {
  let leido = 0
  return new ReadableStream({
    async pull(control) {
      const trozo = leido < largo ? await leer(desde + leido, Math.min(TROZO, largo - leido)) : null
      if (!trozo?.length) return control.close()
      leido += trozo.length
      // A copy: the reader may use its memory again.
      control.enqueue(new Uint8Array(trozo))
    },
  })
}

/** Whether these bytes are, or unpack to, the file of that entry. `recibir` gets them as they come. */
export async function esArchivo(
  leer: Leer,
  desde: number,
  largo: number,
  comprimido: boolean,
  { bytes, suma }: Pick<Entrada, 'bytes' | 'suma'>,
  recibir?: (trozo: Uint8Array) => void,
): Promise<boolean> {
  let n = 0
  let c = 0
  const sumar = (trozo: Uint8Array): boolean => {
    n += trozo.length
    // A file that is longer than it says would fill the device.
    if (n > bytes) return false
    c = crc32(trozo, c)
    recibir?.(trozo)
    return true
  }
  if (!comprimido) {
    for (let i = 0; i < largo; ) {
      const trozo = await leer(desde + i, Math.min(TROZO, largo - i))
      if (!trozo.length || !sumar(trozo)) return false
      i += trozo.length
    }
    return n === bytes && c === suma
  }
  let fallo: unknown = null
  const atento: Leer = async (d, l) => {
    try {
      return await leer(d, l)
    } catch (e) {
      fallo = e
      throw e
    }
  }
  const lector = chorro(atento, desde, largo).pipeThrough(new DecompressionStream('deflate-raw')).getReader()
  for (;;) {
    const trozo = await lector.read().catch(() => null)
    // The player cancelled, or the source is gone: that says nothing about the file.
    if (fallo) throw fallo
    if (!trozo) return false
    if (trozo.done) return n === bytes && c === suma
    if (!sumar(trozo.value)) {
      lector.cancel().catch(() => {})
      return false
    }
  }
}

/** Where the bytes of an entry begin; null when its header or its bytes are damaged. */
export async function revisarEntrada(leer: Leer, e: Entrada): Promise<number | null> {
  const desde = inicioDatos(await leer(e.cabecera, CABECERA), e.cabecera)
  return desde !== null && (await esArchivo(leer, desde, e.largo, e.comprimido, e)) ? desde : null
}
