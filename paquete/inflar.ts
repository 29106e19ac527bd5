/** Unpacks a file of a pack whole. Throws when it isn't as long as the directory says. */
export async function inflar(datos: Blob, bytes: number): Promise<Uint8Array<ArrayBuffer>> {
  const salida = new Uint8Array(bytes)
  let n = 0
  const lector = datos.stream().pipeThrough(new DecompressionStream('deflate-raw')).getReader()
  for (;;) {
    const { done, value } = await lector.read()
    if (done) break
    if (n + value.length > bytes) {
      void lector.cancel()
      throw new Error('the file is longer than it says')
    }
    salida.set(value, n)
    n += value.length
  }
  if (n !== bytes) throw new Error('the file is shorter than it says')
  return salida
}
