// Reads and checks a pack's directory. Nothing that it lets through can name a place outside the pack, lie
// outside the file or need more than plain unpacking.
import { Reader, ZipReader } from '@zip.js/zip.js/lib/zip-core-custom.js'
import { FalloPaquete } from './fallo'
import type { Frase } from './frases'
import type { Fuente } from './fuente'
import { inflar } from './inflar'
import { nombreSeguro } from './nombres'

/** A file as the directory tells it. `cabecera` is where its own header begins in the pack. */
export interface Entrada {
  nombre: string
  cabecera: number
  comprimido: boolean
  largo: number
  bytes: number
  /** Checksum of the unpacked bytes. */
  suma: number
}

export interface Tabla {
  /** Names the content: the size of the pack and the hash of its directory, which holds every checksum. */
  id: string
  entradas: Entrada[]
}

/** Bytes of a file's own header before its name. */
export const CABECERA = 30
const FIRMA = 0x04034b50
/** Longest directory that is read: some two million files. */
const TABLA_MAX = 256e6
const VERSION = 1
/** Nothing unpacks to more than this many times its size. */
const ESTIRA_MAX = 1032

/**
 * The page reads its tables whole, most of them at every visit: one without bounds would lock the player out for good.
 * Stages, scenes and motions are asked for one at a time, and may be long.
 */
const TEXTO_MAX = { tabla: 2e6, suelto: 64e6 } as const
const SUELTO = /^(anim|demos|guion|niveles|vr)\/(?!indice\.json$)/

const mal = (texto: Frase) => new FalloPaquete('formato', { texto })

/** Where the bytes of a file begin, from its own header; null when there is no header. */
export function inicioDatos(cabecera: Uint8Array, desde: number): number | null {
  const v = new DataView(cabecera.buffer, cabecera.byteOffset, cabecera.byteLength)
  if (v.byteLength < CABECERA || v.getUint32(0, true) !== FIRMA) return null
  return desde + CABECERA + v.getUint16(26, true) + v.getUint16(28, true)
}

class Lector extends Reader<Fuente> {
  fallo: unknown = null

  constructor(private readonly fuente: Fuente) {
    super(fuente)
    this.size = fuente.bytes
  }

  override async readUint8Array(desde: number, largo: number): Promise<Uint8Array> {
    if (largo > TABLA_MAX)
      throw mal({
        en: "The file's index is too big. Choose a data pack.",
        es: 'El índice del archivo es demasiado grande. Elige un paquete de datos.',
      })
    try {
      return await this.fuente.leer(desde, Math.min(largo, this.size - desde))
    } catch (e) {
      this.fallo = e
      throw e
    }
  }
}

export async function leerTabla(fuente: Fuente): Promise<Tabla> {
  const lector = new Lector(fuente)
  const zip = new ZipReader(lector)
  const entradas: Entrada[] = []
  const vistos = new Set<string>()
  try {
    for await (const e of zip.getEntriesGenerator({ filenameValidation: 'tolerant' })) {
      if (e.directory) continue
      const nombre = nombreSeguro(e.filename)
      if (nombre === null)
        throw mal({
          en: `The pack holds a name that is not allowed: “${e.filename}”. Build it again.`,
          es: `El paquete trae un nombre que no vale: «${e.filename}». Ármalo de nuevo.`,
        })
      if (vistos.has(nombre))
        throw mal({
          en: `The pack holds “${nombre}” twice. Build it again.`,
          es: `El paquete trae dos veces «${nombre}». Ármalo de nuevo.`,
        })
      vistos.add(nombre)
      if (e.encrypted)
        throw mal({
          en: 'The pack has a password. Build it again without one.',
          es: 'El paquete tiene contraseña. Ármalo de nuevo sin ella.',
        })
      if (e.compressionMethod !== 0 && e.compressionMethod !== 8)
        throw mal({
          en: `“${nombre}” is packed in a way that can not be read. Build the .zip in the normal way.`,
          es: `«${nombre}» está comprimido de un modo que no vale. Arma el .zip con el modo normal.`,
        })
      const comprimido = e.compressionMethod === 8
      const { offset: cabecera, compressedSize: largo, uncompressedSize: bytes, signature: suma = 0 } = e
      const cabe = comprimido ? bytes <= largo * ESTIRA_MAX : bytes === largo
      if (cabecera < 0 || cabecera + CABECERA + largo > fuente.bytes || !cabe)
        throw mal({
          en: 'The pack is cut off. Copy it again, then choose it once more.',
          es: 'El paquete está cortado. Cópialo de nuevo y elígelo otra vez.',
        })
      if (nombre.endsWith('.json') && bytes > TEXTO_MAX[SUELTO.test(nombre) ? 'suelto' : 'tabla'])
        throw mal({
          en: `“${nombre}” in the pack is too big to be read. Choose another pack, or build it again.`,
          es: `«${nombre}» es demasiado grande para leerlo. Elige otro paquete, o ármalo de nuevo.`,
        })
      entradas.push({ nombre, cabecera, comprimido, largo, bytes, suma })
    }
  } catch (e) {
    if (lector.fallo) throw lector.fallo
    throw e instanceof FalloPaquete ? e : new FalloPaquete('formato')
  }
  await revisarFicha(fuente, entradas)
  const tabla = await fuente.leer(zip.directoryOffset ?? 0, zip.directoryLength ?? 0)
  const huella = new Uint8Array(await crypto.subtle.digest('SHA-256', tabla))
  const hex = Array.from(huella, b => b.toString(16).padStart(2, '0')).join('')
  return { id: `${fuente.bytes}-${hex}`, entradas }
}

const campo = (o: unknown, clave: string): unknown =>
  o !== null && typeof o === 'object' ? Reflect.get(o, clave) : undefined

/** `paquete.json` says what the file is. */
async function revisarFicha(fuente: Fuente, entradas: readonly Entrada[]): Promise<void> {
  const e = entradas.find(x => x.nombre === 'paquete.json')
  if (!e) {
    const dentro = entradas.find(x => x.nombre.endsWith('/paquete.json'))
    throw dentro
      ? mal({
          en: 'The data lies inside a folder. Zip what is in the folder, not the folder.',
          es: 'Los datos están dentro de una carpeta. Comprime el contenido de la carpeta, no la carpeta.',
        })
      : mal({
          en: 'That .zip is no data pack: it has no paquete.json. Choose another file.',
          es: 'Ese .zip no es un paquete de datos: le falta paquete.json. Elige otro archivo.',
        })
  }
  if (e.bytes > 1e6 || e.largo > 1e6) throw new FalloPaquete('formato')
  const desde = inicioDatos(await fuente.leer(e.cabecera, CABECERA), e.cabecera)
  if (desde === null) throw new FalloPaquete('formato')
  const datos = await fuente.leer(desde, e.largo)
  let ficha: unknown = null
  try {
    const texto = e.comprimido ? await inflar(new Blob([datos]), e.bytes) : datos
    ficha = JSON.parse(new TextDecoder().decode(texto))
  } catch {
    throw new FalloPaquete('formato')
  }
  const version = campo(ficha, 'version')
  if (campo(ficha, 'formato') !== 'hw-paquete' || typeof version !== 'number')
    throw new FalloPaquete('formato')
  if (version > VERSION)
    throw mal({
      en: 'The pack is newer than this game. Reload the page and choose it again.',
      es: 'El paquete es más nuevo que este juego. Actualiza la página y elígelo otra vez.',
    })
}
