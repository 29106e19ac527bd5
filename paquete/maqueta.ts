// Small packs for tests.
import {
  Uint8ArrayReader,
  Uint8ArrayWriter,
  ZipWriter,
  type ZipWriterConstructorOptions,
} from '@zip.js/zip.js'

export const FICHA = '{"formato":"hw-paquete","version":1}'

type Archivos = Record<string, string | Uint8Array>

/** A pack with these files. `level` 0 stores them. */
export const empaquetar = (archivos: Archivos, opciones?: ZipWriterConstructorOptions): Promise<Buffer> =>
  comprimir({ 'paquete.json': FICHA, ...archivos }, opciones)

export async function comprimir(
  archivos: Archivos,
  opciones: ZipWriterConstructorOptions = {},
): Promise<Buffer> {
  const zip = new ZipWriter(new Uint8ArrayWriter(), { useWebWorkers: false, ...opciones })
  for (const [nombre, datos] of Object.entries(archivos))
    await zip.add(
      nombre,
      nombre.endsWith('/')
        ? undefined
        : new Uint8ArrayReader(typeof datos === 'string' ? Buffer.from(datos) : datos),
      { directory: nombre.endsWith('/') },
    )
  return Buffer.from(await zip.close(Buffer.from('a comment')))
}

/** The same pack with a file renamed, as no tool would do it. Both names are equally long. */
export function renombrar(zip: Buffer, antes: string, despues: string): Buffer {
  const otro = Buffer.from(zip)
  for (let i = otro.indexOf(antes); i >= 0; i = otro.indexOf(antes, i)) otro.write(despues, i)
  return otro
}
