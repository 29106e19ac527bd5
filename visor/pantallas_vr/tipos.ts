// Words that all screens of the challenge rooms share.

export type Contexto = CanvasRenderingContext2D
export type Imagen = HTMLImageElement | HTMLCanvasElement

/** 128 leaves a channel of a picture as it is, 255 about doubles it. */
export type Color = readonly [r: number, g: number, b: number]

/** In pixels of the frame of 320 × 224. */
export type Caja = [x: number, y: number, w: number, h: number]

/** Pictures of labels by their name of four hexadecimal digits; null where one couldn't be had. */
export type Rotulos = ReadonlyMap<string, Imagen | null>

/** Plays an effect. */
export type Sonar = (id: number) => void

/** What the screens ask of the page's sound: code words of its driver. */
export interface Musica {
  codigo(c: number): void
}

/** The moving picture behind a screen, drawn for a canvas. */
export interface Fondo {
  /** `ancho` × 224 pixels, the frame in its middle; null while there is none. */
  lienzo(ancho: number): CanvasImageSource | null
}

/** Buttons as the screens know them; they take any other text for a key without a meaning. */
export type Boton = 'arriba' | 'abajo' | 'izq' | 'der' | 'ok' | 'cruz' | 'start' | 'cualquiera'

export const SE = {
  CURSOR: 31,
  SALE: 33,
  SIGUE: 102,
  GUARDIA: 128,
  CAMARA: 130,
  BALA: 187,
  RECORD: 192,
  LLEGA: 195,
  DERROTA: 15,
} as const
