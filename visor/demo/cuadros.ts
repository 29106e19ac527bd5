// Reads a scene's frames: 16-bit values, each stored as its difference from the frame before, often compressed.

/** Frames that are worked out before the page gets a turn. */
const LOTE = 400

/** Packed bytes that are unpacked in one go: still frames grow a hundredfold. */
const RODAJA = 16_384

/** Gives the page a turn. A timer would make it wait for some milliseconds each time. */
const turno = () =>
  new Promise<void>(sigue => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = () => {
      port1.close()
      sigue()
    }
    port2.postMessage(0)
  })

function enRodajas(archivo: ArrayBuffer): ReadableStream<Uint8Array<ArrayBuffer>> {
  let i = 0
  return new ReadableStream({
    async pull(salida) {
      await turno()
      if (i >= archivo.byteLength) return salida.close()
      salida.enqueue(new Uint8Array(archivo, i, Math.min(RODAJA, archivo.byteLength - i)))
      i += RODAJA
    },
  })
}

/** Fills `destino` with a file, unpacked where it is compressed. Answers how many bytes there were for it. */
async function llenar(destino: Uint8Array, archivo: ArrayBuffer): Promise<number> {
  const cruda = new Uint8Array(archivo)
  if (cruda[0] !== 0x1f || cruda[1] !== 0x8b) {
    destino.set(cruda.subarray(0, destino.length))
    return Math.min(cruda.length, destino.length)
  }
  const lector = enRodajas(archivo).pipeThrough(new DecompressionStream('gzip')).getReader()
  let bytes = 0
  try {
    while (bytes < destino.length) {
      const { done, value } = await lector.read()
      if (done) break
      const trozo = value.subarray(0, destino.length - bytes)
      destino.set(trozo, bytes)
      bytes += trozo.length
    }
    await lector.cancel()
  } catch {
    // A file that breaks off: the caller sees what it lacks.
  }
  return bytes
}

/** `n` frames of `stride` values, one after the other. Long scenes leave the page its turns. */
export async function bajarCuadros(
  url: string,
  n: number,
  stride: number,
  alProgreso?: (f: number) => void,
): Promise<Int16Array> {
  const r = await fetch(url)
  if (!r.ok) throw new Error(`cuadros.bin ${r.status}`)
  const v = new Int16Array(n * stride)
  const bytes = await llenar(new Uint8Array(v.buffer), await r.arrayBuffer())
  if (bytes < v.byteLength) throw new Error(`cuadros.bin trae ${bytes} bytes, esperaba ${v.byteLength}`)
  for (let hechos = 1; hechos < n; ) {
    const fin = Math.min(n, hechos + LOTE)
    // The sums wrap round at 16 bits, as they did when the differences were taken.
    for (let k = hechos * stride; k < fin * stride; k++) v[k] += v[k - stride]
    hechos = fin
    alProgreso?.(hechos / n)
    if (hechos < n) await turno()
  }
  return v
}
