// A folder seen as one ZIP file that is never written: its table is made once, the files' own bytes are read when
// a range of them is asked for. So the local server offers the sample pack as a single download.
import { createHash } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { open, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { crc32 } from 'node:zlib'
import { archivosDe } from './carpeta.mjs'

/** 1 January 2000: the same files give the same ZIP. */
const FECHA = (20 << 25) | (1 << 21) | (1 << 16)
const UTF8 = 0x800
const LLENO = 0xffffffff

/** A record of little-endian numbers. `anchos` gives the bytes of each, one digit for a number. */
function registro(anchos, ...valores) {
  const b = Buffer.alloc([...anchos].reduce((n, ancho) => n + Number(ancho), 0))
  let en = 0
  valores.forEach((valor, i) => {
    const ancho = Number(anchos[i])
    if (ancho === 8) b.writeBigUInt64LE(BigInt(valor), en)
    else b.writeUIntLE(valor, en, ancho)
    en += ancho
  })
  return b
}

async function sumaDe(archivo) {
  let suma = 0
  for await (const trozo of createReadStream(archivo, { highWaterMark: 1 << 20 })) suma = crc32(trozo, suma)
  return suma
}

/** The records that tell of one file, in the long form that knows no limits. */
function cabeceras(nombre, suma, bytes, desde) {
  const comun = [45, UTF8, 0, FECHA, suma, LLENO, LLENO, nombre.length]
  return {
    local: Buffer.concat([
      registro('4222444422', 0x04034b50, ...comun, 20),
      nombre,
      registro('2288', 1, 16, bytes, bytes),
    ]),
    central: Buffer.concat([
      registro('4222244442222244', 0x02014b50, 45, ...comun, 28, 0, 0, 0, 0, LLENO),
      nombre,
      registro('22888', 1, 24, bytes, bytes, desde),
    ]),
  }
}

/** What the folder holds now; another text after every change. */
export async function huellaCarpeta(carpeta) {
  const archivos = []
  for (const nombre of await archivosDe(carpeta)) {
    const archivo = join(carpeta, nombre)
    const { size, mtimeMs } = await stat(archivo)
    archivos.push({ archivo, nombre, size, mtimeMs })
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
    registro('4822448888', 0x06064b50, 44, 45, 45, 0, 0, n, n, tabla.length, en),
    registro('4484', 0x07064b50, 0, fin, 1),
    registro('42222442', 0x06054b50, 0, 0, 0xffff, 0xffff, LLENO, LLENO, 0),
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
