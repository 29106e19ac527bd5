// The picture of a portrait without a face: the noise of an empty frequency.

/** Upper bounds of chance, and the tone below each. */
const TONOS = [
  [0.431, 16, 24, 16],
  [0.509, 49, 74, 49],
  [0.691, 82, 123, 82],
  [0.795, 115, 173, 115],
  [0.938, 148, 222, 148],
  [1, 181, 8, 181],
] as const

let img: ImageData | null = null

export function ruido(x: CanvasRenderingContext2D): void {
  img ??= x.createImageData(x.canvas.width, x.canvas.height)
  const { data } = img
  for (let n = 0; n < data.length; n += 4) {
    const u = Math.random()
    let t = 0
    while (u >= (TONOS[t]?.[0] ?? 1)) t++
    const [, r, g, b] = TONOS[t] ?? TONOS[0]
    data[n] = r
    data[n + 1] = g
    data[n + 2] = b
    data[n + 3] = 255
  }
  x.putImageData(img, 0, 0)
}
