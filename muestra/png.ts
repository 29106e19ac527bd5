// Writes PNG files from raw pixels.
import { deflateSync } from 'node:zlib'

/**
 * Entry n is what eight shifts of byte n leave, lowest bit first: 0 stays 0, 128 becomes
 * 0xedb88320.
 */
const TABLA = Uint32Array.from({ length: 256 }, (_, n) => {
  let c = n
  for (let i = 0; i < 8; i++) c = c & 1 ? 0xedb88320 ^ (c >>> 1) : c >>> 1
  return c >>> 0
})

function crc(datos: Uint8Array): number {
  let c = 0xffffffff
  for (const b of datos) c = TABLA[(c ^ b) & 0xff]! ^ (c >>> 8)
  return (c ^ 0xffffffff) >>> 0
}

function bloque(tipo: string, datos: Uint8Array): Uint8Array {
  const b = new Uint8Array(12 + datos.length)
  const v = new DataView(b.buffer)
  // Big-endian, DataView's default, as PNG demands; the length leaves out the 12 bytes around
  // `datos`.
  v.setUint32(0, datos.length)
  for (let i = 0; i < 4; i++) b[4 + i] = tipo.charCodeAt(i)
  b.set(datos, 8)
  // Covers type and data but not the length, so both must be in place by now.
  v.setUint32(8 + datos.length, crc(b.subarray(4, 8 + datos.length)))
  return b
}

/** `rgba`: four bytes a pixel, first row on top. */
export function png(ancho: number, alto: number, rgba: Uint8Array | Uint8ClampedArray): Uint8Array {
  if (rgba.length !== ancho * alto * 4) throw new Error('png: the pixels do not fill the picture')
  const cabeza = new Uint8Array(13)
  const v = new DataView(cabeza.buffer)
  v.setUint32(0, ancho)
  v.setUint32(4, alto)
  // Eight bits a channel, RGBA, not interlaced.
  cabeza.set([8, 6, 0, 0, 0], 8)
  // A filter byte leads each row, left at 0 for unfiltered: at width 2 a row takes 9 bytes.
  const filas = new Uint8Array((ancho * 4 + 1) * alto)
  for (let y = 0; y < alto; y++)
    filas.set(rgba.subarray(y * ancho * 4, (y + 1) * ancho * 4), y * (ancho * 4 + 1) + 1)
  const partes = [
    Uint8Array.of(0x89, 0x50, 0x4e, 0x47, 13, 10, 26, 10),
    bloque('IHDR', cabeza),
    bloque('IDAT', deflateSync(filas, { level: 9 })),
    bloque('IEND', new Uint8Array(0)),
  ]
  return Buffer.concat(partes)
}
