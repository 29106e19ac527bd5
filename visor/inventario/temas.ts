// The two looks of boxes and menus.
import type { Tinte } from '../hud'
import type { Color } from './tipos'

export interface Tema {
  /** A cell's frame, its window, and the window of the chosen cell. */
  marco: string
  ventana: string
  sel: string
  letras: Record<Color, Tinte>
  /** Digits and pips come from the display's own picture, tinted so. */
  mod?: Partial<Record<Color, Tinte>>
}

/** The same in every look. */
const COMUNES = {
  blanco: [200, 200, 200],
  rojo: [255, 48, 48],
  negro: [1, 1, 1],
  cian: [0, 160, 160],
} as const satisfies Partial<Record<Color, Tinte>>

const TEMAS = {
  juego: {
    marco: '#000',
    ventana: 'rgba(0,0,0,.5)',
    sel: 'rgba(0,0,128,.5)',
    letras: {
      ...COMUNES,
      texto: [189, 189, 189],
      num: [123, 123, 123],
      cero: [189, 41, 0],
      bala: [247, 41, 0],
    },
    mod: { texto: [128, 128, 128], num: [0x57, 0x57, 0x57], cero: [0x80, 0x20, 0], bala: [128, 32, 32] },
  },
  verde: {
    marco: 'rgb(2,12,6)',
    ventana: 'rgba(0,22,10,.5)',
    sel: 'rgba(0,110,60,.55)',
    letras: {
      ...COMUNES,
      texto: [180, 244, 172],
      num: [127, 176, 140],
      cero: [216, 52, 42],
      bala: [255, 90, 70],
    },
  },
} as const satisfies Record<string, Tema>

export const temaDe = (nombre: string | undefined): Tema => (nombre === 'juego' ? TEMAS.juego : TEMAS.verde)
