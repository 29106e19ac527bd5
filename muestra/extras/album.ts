// The photo album: its frame, its buttons and its keyboard, in both languages of the game.
import type { Texto } from '../escenarios/aporte'
import type { Paquete } from '../paquete'
import { Pieza } from './pintar'

const TINTA = 210
const FONDO = 26

const rotulo = (w: number, t: string) => new Pieza(w, 12).chapa().texto(t, 2, TINTA)
/** Drawn over the picture's foot: what is black there isn't seen. */
const boton = (w: number, t: string) => new Pieza(w, 12).texto(t, 2, TINTA).caja(4, 11, w - 8, 1, 60)
const linea = (w: number, h: number) => new Pieza(w, h).caja(0, 0, w, h, 128).caja(0, 0, w, 1, 190)

/** The screen's columns and rows, where the engine puts each piece. */
const TECLADO = { x: 56, y: 144, w: 256, h: 54 }
/**
 * A key's place in its string gives its column: fourteen apart from -97, so the last stands at 85.
 * The arrows follow at 121 and 135 in the first row, so a seventeenth key would run into them.
 */
const FILAS = ['ABCDEFGHIJKLM!', 'NOPQRSTUVWXYZ?', '0123456789:[]']

/** Both halves of the keyboard; `x` is where this one begins. */
function teclado(x: number, guardar: string, dejar: string): Pieza {
  const p = new Pieza(TECLADO.w / 2, TECLADO.h)
  p.caja(0, 0, p.w, p.h, FONDO).caja(0, 0, p.w, 1, 90)
  // The upright line goes on the outer edge alone: column 0 in the left half, 127 in the right.
  // The halves meet at the other edge, where a line would show as a seam.
  const borde = x === TECLADO.x ? 0 : p.w - 1
  p.caja(borde, 0, 1, p.h, 90)
  const letra = (c: string, px: number, fila: number) => {
    // Here px counts from screen column 160, and taking off x turns it into a column of this half.
    // Both halves are given every key: A lands at 9 in the left one and at -119 in the right, so
    // this relies on texto putting up with columns outside the piece.
    p.texto(c, 19 + 11 * fila, TINTA, 160 + px - x + 2)
  }
  FILAS.forEach((f, n) => {
    ;[...f].forEach((c, i) => {
      letra(c, -97 + 14 * i, n)
    })
  })
  letra('<', 121, 0)
  letra('>', 135, 0)
  letra(guardar, 99, 1)
  letra(dejar, 90, 2)
  return p
}

function colores(set: string, reset: string, dejar: string): Pieza {
  const p = new Pieza(188, 66)
  p.caja(0, 0, p.w, p.h, FONDO)
    .caja(0, 0, p.w, 1, 90)
    .caja(p.w - 1, 0, 1, p.h, 90)
  ;['R', 'G', 'B'].forEach((c, i) => {
    const y = 15 + 12 * i
    p.texto(c, y + 2, TINTA, 12)
    // The slider: its ends, its middle, and the way between.
    p.caja(77, y + 2, 93, 2, 70)
    // The way covers columns 77 to 169, so the outer marks sit on its first and last column, and
    // 123 is 46 from either. Six rows high, they reach two rows above it and two below.
    for (const x of [77, 123, 169]) p.caja(x, y, 1, 6, 100)
  })
  return p.texto(set, 53, TINTA, 24).texto(reset, 53, TINTA, 60).texto(dejar, 53, TINTA, 122)
}

type Dibujo = (decir: (t: Texto) => string) => Pieza

/**
 * Buttons and their _b labels share these words, so that both say the same. A piece's width is
 * fixed for both languages: a longer word gets no more room.
 */
const CAMBIAR = { en: 'NAME IT', es: 'NOMBRE' }
const COLOR = { en: 'COLOUR', es: 'COLOR' }
const SALIR = { en: 'BACK', es: 'VOLVER' }
const ADIOS = { en: 'LET GO', es: 'SOLTAR' }
const GUARDA = { en: 'DONE', es: 'LISTO' }
const DEJA = { en: 'CANCEL', es: 'DEJAR' }
const PONE = { en: 'SET', es: 'OK' }
const BORRA = { en: 'RESET', es: 'CERO' }

const CON_TEXTO: Record<string, Dibujo> = {
  cam_album: d => rotulo(84, d({ en: 'ALBUM', es: 'ALBUM' })),
  cam_name: d => boton(112, d(CAMBIAR)),
  cam_color: d => boton(68, d(COLOR)),
  cam_exit: d => boton(54, d(SALIR)),
  cam_ex_name: d => boton(104, d(CAMBIAR)),
  cam_ex_color: d => boton(60, d(COLOR)),
  cam_ex_exor: d => boton(84, d(ADIOS)),
  cam_ex_exit: d => boton(44, d(SALIR)),
  cam_name_b: d => rotulo(112, d(CAMBIAR)),
  cam_ex_name_b: d => rotulo(104, d(CAMBIAR)),
  cam_color_b: d => rotulo(68, d(COLOR)),
  cam_ex_color_b: d => rotulo(60, d(COLOR)),
  cam_name_entry_l: d => teclado(TECLADO.x, d(GUARDA), d(DEJA)),
  cam_name_entry_r: d => teclado(TECLADO.x + TECLADO.w / 2, d(GUARDA), d(DEJA)),
  cam_color_ad: d => colores(d(PONE), d(BORRA), d(DEJA)),
}

const MUDAS: Record<string, Pieza> = {
  cam_frame: new Pieza(204, 12).chapa(24),
  cam_line1: linea(288, 2),
  cam_line2: linea(4, 176),
  cam_line3: linea(4, 176),
  cam_color_cur: new Pieza(4, 10).caja(0, 0, 4, 10, 200).caja(0, 9, 4, 1, 90),
}

type Traducir = (clave: string, png: string, w: number, h: number) => void

/** Answers the names of all pieces. `traducir` is told of those that differ in Spanish. */
export function album(p: Paquete, traducir: Traducir): string[] {
  const escribir = (k: string, pieza: Pieza) => p.escribir(`extras/camera/${k}.png`, pieza.png())
  for (const [k, pieza] of Object.entries(MUDAS)) escribir(k, pieza)
  for (const [k, dibujar] of Object.entries(CON_TEXTO)) {
    escribir(
      k,
      dibujar(t => t.en),
    )
    // The Spanish piece keeps the English one's name in another folder, and traducir gets the bare
    // file name. Its size is the same too, as no width above depends on the words.
    const suya = dibujar(t => t.es)
    p.escribir(`idiomas/es/texturas/${k}.png`, suya.png())
    traducir(k, `${k}.png`, suya.w, suya.h)
  }
  return [...Object.keys(MUDAS), ...Object.keys(CON_TEXTO)]
}
