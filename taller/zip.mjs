// A folder seen as one ZIP file that is never written: its table is made once, the files' own bytes are read when
// a range of them is asked for. So the local server offers the sample pack as a single download.
import { createHash } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { open, readdir, stat } from 'node:fs/promises'
import { join, sep } from 'node:path'
import { crc32 } from 'node:zlib'

/** 1 January 2000: the same files give the same ZIP. */
const FECHA = (20 << 25) | (1 << 21) | (1 << 16)
const UTF8 = 0x800
const LLENO = 0xffffffff

/** A record of little-endian numbers, each as [bytes, value]. */
function registro(...campos) {
  const b = Buffer.alloc(campos.reduce((n, [bytes]) => n + bytes, 0))
  let en = 0
  for (const [bytes, valor] of campos) {
    if (bytes === 8) b.writeBigUInt64LE(BigInt(valor), en)
    else b.writeUIntLE(valor, en, bytes)
    en += bytes
  }
  return b
}

async function sumaDe(archivo) {
  let suma = 0
  for await (const trozo of createReadStream(archivo, { highWaterMark: 1 << 20 })) suma = crc32(trozo, suma)
  return suma
}

/** The records that tell of one file, in the long form that knows no limits. */
function cabeceras(nombre, suma, bytes, desde) {
  const comun = [[2, 45], [2, UTF8], [2, 0], [4, FECHA], [4, suma], [4, LLENO], [4, LLENO], [2, nombre.length]]
  return {
    local: Buffer.concat([
      registro([4, 0x04034b50], ...comun, [2, 20]),
      nombre,
      registro([2, 1], [2, 16], [8, bytes], [8, bytes]),
    ]),
    central: Buffer.concat([
      registro([4, 0x02014b50], [2, 45], ...comun, [2, 28], [2, 0], [2, 0], [2, 0], [4, 0], [4, LLENO]),
      nombre,
      registro([2, 1], [2, 24], [8, bytes], [8, bytes], [8, desde]),
    ]),
  }
}

/** What the folder holds now; another text after every change. */
export async function huellaCarpeta(carpeta) {
  const archivos = []
  for (const e of await readdir(carpeta, { recursive: true, withFileTypes: true })) {
    if (!e.isFile()) continue
    const archivo = join(e.parentPath, e.name)
    const { size, mtimeMs } = await stat(archivo)
    archivos.push({ archivo, nombre: archivo.slice(carpeta.length + 1).replaceAll(sep, '/'), size, mtimeMs })
  }
  archivos.sort((a, b) => (a.nombre < b.nombre ? -1 : 1))
  return { archivos, huella: createHash('sha1').update(JSON.stringify(archivos)).digest('hex') }
}

/** Size of the ZIP of these files. */
export const pesoZip = archivos =>
  archivos.reduce((n, a) => n + a.size + 30 + 20 + 46 + 28 + 2 * Buffer.byteLength(a.nombre), 56 + 20 + 22)

/** The ZIP as a list of pieces that follow each other: bytes, or a file. */
export async function armarZip(archivos) {
  const piezas = []
  const centrales = []
  let fin = 0
  const poner = pieza => {
    piezas.push({ ...pieza, desde: fin })
    fin += pieza.largo
  }
  for (const { archivo, nombre, size } of archivos) {
    const { local, central } = cabeceras(Buffer.from(nombre), await sumaDe(archivo), size, fin)
    poner({ datos: local, largo: local.length })
    poner({ archivo, largo: size })
    centrales.push(central)
  }
  const tabla = Buffer.concat(centrales)
  const [n, en] = [archivos.length, fin]
  poner({ datos: tabla, largo: tabla.length })
  const cola = Buffer.concat([
    registro([4, 0x06064b50], [8, 44], [2, 45], [2, 45], [4, 0], [4, 0], [8, n], [8, n], [8, tabla.length], [8, en]),
    registro([4, 0x07064b50], [4, 0], [8, fin], [4, 1]),
    registro([4, 0x06054b50], [2, 0], [2, 0], [2, 0xffff], [2, 0xffff], [4, LLENO], [4, LLENO], [2, 0]),
  ])
  poner({ datos: cola, largo: cola.length })
  return { piezas, bytes: fin }
}

/** The bytes from `desde` to `hasta`, both included. */
export async function* leerZip({ piezas }, desde, hasta) {
  for (const p of piezas) {
    const a = Math.max(0, desde - p.desde)
    const b = Math.min(p.largo, hasta + 1 - p.desde)
    if (a >= b) continue
    if (p.datos) yield p.datos.subarray(a, b)
    else {
      const f = await open(p.archivo)
      yield* f.createReadStream({ start: a, end: b - 1 })
    }
  }
}
