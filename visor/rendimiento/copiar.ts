// Copies a texture into an atlas and repeats its edge round it.
import { BORDE } from './borde'

/** A texture's place in an atlas, in texels, without its border. */
export interface Hueco {
  x: number
  y: number
  w: number
  h: number
}

/** `atlas` is W texels wide. */
export function copiar(atlas: Uint32Array, W: number, { x, y, w, h }: Hueco, bytes: Uint8Array): void {
  const texeles = new Uint32Array(bytes.buffer, bytes.byteOffset, w * h)
  // Rows are so short that a plain loop beats the copying functions.
  for (let j = 0, de = 0; j < h; j++) {
    let en = (y + j) * W + x
    for (let k = 1; k <= BORDE; k++) atlas[en - k] = texeles[de]
    for (let i = 0; i < w; i++) atlas[en++] = texeles[de++]
    for (let k = 0; k < BORDE; k++) atlas[en + k] = texeles[de - 1]
  }
  const fila = (j: number) => (y + j) * W + x - BORDE
  const ancho = w + 2 * BORDE
  for (let k = 1; k <= BORDE; k++) {
    atlas.copyWithin(fila(-k), fila(0), fila(0) + ancho)
    atlas.copyWithin(fila(h - 1 + k), fila(h - 1), fila(h - 1) + ancho)
  }
}
