// A name for a photo, typed on a keyboard of its own.
import { MAX_NOMBRE } from '../fotos'
import type { Textura } from '../titulo'
import type { Pantalla } from './album'
import { dibujarFoto, X_NOMBRE, Y_NOMBRE } from './foto'

interface Tecla {
  k: string
  x: number
  w: number
}

const X = 160
const Y = 163
const PASO = 11
/** Keys that stand apart from their column, and wide ones. */
const LUGAR: Record<string, number> = { '<': 121, '>': 135, CANCEL: 90 }
const ANCHO: Record<string, number> = { ENTRY: 44, CANCEL: 54 }
/**
 * Keys stand 14 apart from x 63 on: A at 63, B at 77. The words are passed separately because
 * spreading a string would split them into letters.
 */
const fila = (letras: string, ...mas: string[]): Tecla[] =>
  [...letras, ...mas].map((k, i) => ({ k, x: X + (LUGAR[k] ?? -97 + 14 * i), w: ANCHO[k] ?? 10 }))
const TECLADO = [fila('ABCDEFGHIJKLM!<>'), fila('NOPQRSTUVWXYZ?', 'ENTRY'), fila('0123456789:[]', 'CANCEL')]

/** A finger may be this far beside a key. */
const CERCA = 2

function terminar(a: Pantalla, guardar: boolean): void {
  a.se(guardar ? 'elige' : 'vuelve')
  if (guardar) {
    // Spaces typed with `>` at the end are dropped here, not while typing, where more letters may
    // still follow.
    a.abierta.nombre = a.nombreTmp.trimEnd()
    a.cambiada = true
  }
  a.ir('foto')
}

function borrar(a: Pantalla): void {
  a.nombreTmp = a.nombreTmp.slice(0, -1)
}

function apretar(a: Pantalla, k: string): void {
  if (k === 'ENTRY' || k === 'CANCEL') {
    terminar(a, k === 'ENTRY')
    return
  }
  // Erasing an empty name leaves it empty. At full length a letter is ignored without a sound.
  if (k === '<') borrar(a)
  else if (a.nombreTmp.length < MAX_NOMBRE) a.nombreTmp += k === '>' ? ' ' : k
  else return
  a.se('elige')
}

function mover(a: Pantalla, df: number, dc: number): void {
  const { tecla } = a
  // The length is added before the remainder so that going up from row 0 gives (0 − 1 + 3) % 3 =
  // 2, not a negative index.
  tecla.fila = (tecla.fila + df + TECLADO.length) % TECLADO.length
  const n = TECLADO[tecla.fila].length
  // Sideways wraps around the row. Up and down keep the column where they can: the rows have 16,
  // 15 and 14 keys, so going down from column 15 lands on 14, ENTRY.
  tecla.col = dc ? (tecla.col + dc + n) % n : Math.min(tecla.col, n - 1)
  a.se('mueve')
}

export function paso(a: Pantalla): void {
  const { t, tecla } = a
  const toque = t.tomarToque()
  if (toque) {
    const f = Math.floor((toque.y - Y + 2) / PASO)
    // Keys are 10 wide and 14 apart, so the 2 on each side close the gap between neighbours
    // without overlap. Above or below the keyboard there is no row, and the answer is −1.
    const col = TECLADO[f]?.findIndex(k => toque.x >= k.x - CERCA && toque.x < k.x + k.w + CERCA) ?? -1
    if (col < 0) return
    a.tecla = { fila: f, col }
    apretar(a, TECLADO[f][col].k)
    return
  }
  const b = t.pulsado('arriba', 'abajo', 'izq', 'der', 'o', 'start', 'x')
  if (b === 'arriba') mover(a, -1, 0)
  else if (b === 'abajo') mover(a, 1, 0)
  else if (b === 'izq') mover(a, 0, -1)
  else if (b === 'der') mover(a, 0, 1)
  else if (b === 'o') apretar(a, TECLADO[tecla.fila][tecla.col].k)
  else if (b === 'start') terminar(a, true)
  else if (b === 'x') {
    borrar(a)
    a.se('vuelve')
  }
}

export function dibujar(a: Pantalla, fb: Textura): void {
  // The frame shows the name being typed, as the photo's own changes only on ENTRY or `start`.
  dibujarFoto(a, fb, a.nombreTmp)
  if (a.abierta.fantasma) a.pieza(fb, 'cam_ex_name_b', 199, 303, 132, 144)
  else a.pieza(fb, 'cam_name_b', 199, 311, 132, 144)
  a.pieza(fb, 'cam_name_entry_l', 56, 184, 144, 198)
  a.pieza(fb, 'cam_name_entry_r', 184, 312, 144, 198)
  const k = TECLADO[a.tecla.fila][a.tecla.col]
  a.t.cursor(fb, k.x - 1, Y + PASO * a.tecla.fila - 2, k.w, 10)
  // The marker shows for 12 of every 20 ticks, and not at all when no further letter fits.
  if (a.nombreTmp.length >= MAX_NOMBRE || a.f % 20 >= 12) return
  // The font has no bracket; a slider's marker stands where the next letter goes.
  const x = X_NOMBRE + a.textoGrande(a.nombreTmp).ancho
  a.pieza(fb, 'cam_color_cur', x, x + 2, Y_NOMBRE - 1, Y_NOMBRE + 7)
}
