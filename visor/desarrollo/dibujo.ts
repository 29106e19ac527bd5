// The room's picture, in a frame of 320×224 at double size.
import { decir, type Frase } from '../idioma'
import { H, W } from './capa'
import type { SalaDesarrollo } from './sala'
import { ARCHIVO, EDITAR, MODO, type Par, paresVib, type Vib } from './vib'

type X = CanvasRenderingContext2D

const BLANCO = '#fff'
const TENUE = '#3b7a5c'
const NARANJA = '#f0963c'

/**
 * Takes places in frame units and doubles them here; the letters' 16px are thus 8 units, the step
 * between rows in the lists below.
 */
function texto(x: X, s: string, X: number, Y: number, color = BLANCO, alin: CanvasTextAlign = 'left'): void {
  x.font = '16px QVR, monospace'
  x.textBaseline = 'top'
  x.textAlign = alin
  x.fillStyle = color
  x.fillText(s, 2 * X, 2 * Y)
}
const alMedio = (x: X, s: string, y: number, color = BLANCO) => texto(x, s, W / 2, y, color, 'center')

const AYUDA = {
  menu: { en: '↑↓ CHOOSE   ○ ENTER   ✕ BACK', es: '↑↓ ELEGIR   ○ ENTRAR   ✕ VOLVER' },
  sonido: { en: '↑↓ (L1 x10)   ○ PLAY   ✕ BACK', es: '↑↓ (L1 x10)   ○ PLAY   ✕ VOLVER' },
} satisfies Record<string, Frase>

/**
 * Paints the whole frame anew, so nothing has to be erased. The notice goes last, over whichever
 * screen is open.
 */
export function dibujar(s: SalaDesarrollo, x: X): void {
  x.fillStyle = '#000'
  x.fillRect(0, 0, 2 * W, 2 * H)
  if (s.pant === 'menu') {
    const { nodos, i } = s.nivel
    // Undefined when the level is empty, and then no name is drawn.
    const n = nodos[i]
    alMedio(x, n ? decir({ en: n.en, es: n.texto }) : '', 116)
    alMedio(x, `${i + 1}/${nodos.length}`, 132, TENUE)
    alMedio(x, decir(AYUDA.menu), 206, TENUE)
  } else if (s.pant === 'sonido') dibujarSonido(s, x)
  else if (s.vib) dibujarVib(s.vib, x)
  if (s.aviso) alMedio(x, s.aviso.texto, 150, NARANJA)
}

function dibujarSonido({ datos, snd }: SalaDesarrollo, x: X): void {
  const voces = datos?.sonido ?? []
  const voz = voces[snd.i]
  alMedio(x, snd.sonando ? 'PLAYING' : (voz?.nombre ?? 'NO MENU'), 116)
  if (voz && !snd.sonando) alMedio(x, `#${voz.id}   ${snd.i + 1}/${voces.length}`, 132, TENUE)
  alMedio(x, snd.sonando ? '✕ STOP' : decir(AYUDA.sonido), 206, TENUE)
}

/** Lighter, and stronger for the chosen pair. */
const COLOR = { alto: ['#7fb8e8', '#2f7fd0'], bajo: ['#e8b07f', '#e06a1e'] } as const
/**
 * The bars' floor. A strength is drawn at a third of its size, so the greatest, 255, stands 85
 * above it, at 70, which is `TOPE`.
 */
const BASE = 155
const TOPE = 70
const DESDE = 16

const AYUDA_VIB: readonly (readonly [x: number, y: number, Frase])[] = [
  [32, 16, { en: 'VIBRATION EDITOR', es: 'EDITOR DE VIBRACION' }],
  [32, 24, { en: 'L1 R1  SELECT PAIR', es: 'L1 R1  ELEGIR PAR' }],
  [32, 32, { en: '< >  CHANGE LENGTH', es: '< >  CAMBIAR LARGO' }],
  [32, 40, { en: '↑ ↓  CHANGE POWER', es: '↑ ↓  CAMBIAR FUERZA' }],
  [32, 48, { en: 'L3  EXIT', es: 'L3  SALIR' }],
  [168, 24, { en: '○  PLAY', es: '○  TOCAR' }],
  [168, 32, { en: '△  CHANGE TYPE', es: '△  CAMBIAR TIPO' }],
  [168, 40, { en: '□  PRINT PARAMETERS', es: '□  ESCRIBIR PARAMETROS' }],
  [168, 48, { en: 'R2  EDIT MENU', es: 'R2  MENU DE EDICION' }],
  [168, 56, { en: 'L2  FILE MENU', es: 'L2  MENU DE ARCHIVO' }],
]

/**
 * Each pair is a stroke as wide as its ticks, and the next begins where it ends: [200, 30] and
 * [50, 5] give 16 to 46 at height 89, then 46 to 51 at 139. A pair of no ticks has no width, so it
 * can't be seen.
 */
function barras(x: X, pares: readonly Par[], colores: readonly [string, string], sel: number): void {
  let X = DESDE
  for (const [k, [f, t]] of pares.entries()) {
    x.fillStyle = colores[k === sel ? 1 : 0]
    x.fillRect(2 * X, 2 * (BASE - Math.floor(f / 3)), 2 * t, 2)
    X += t
  }
}

function linea(x: X, color: string, x0: number, y0: number, ancho: number, alto: number): void {
  x.fillStyle = color
  x.fillRect(2 * x0, 2 * y0, 2 * ancho, 2 * alto)
}

function dibujarVib(v: Vib, x: X): void {
  for (const [X, Y, frase] of AYUDA_VIB) {
    // Narrower letters: two columns have to fit.
    x.save()
    x.scale(0.8, 1)
    // The scale narrows the place as well as the letters; dividing by it first keeps the column
    // where the table says.
    texto(x, decir(frase), X / 0.8, Y)
    x.restore()
  }
  texto(x, `Edit vibration - type ${2 - v.tipo}`, 32, 64)
  // Only the motor being edited shows a chosen pair: -1 is no pair's index.
  barras(x, v.p1, COLOR.alto, v.tipo === 1 ? v.sel : -1)
  barras(x, v.p2, COLOR.bajo, v.tipo === 0 ? v.sel : -1)
  linea(x, '#888', DESDE, BASE, W - DESDE, 1)
  linea(x, '#444', DESDE, TOPE, W - DESDE, 1)
  // One unit a tick, the same measure as the bars' widths, so the line crosses each pair while its
  // ticks run.
  linea(x, '#f44', DESDE + v.x, TOPE, 1, BASE - TOPE)
  const n = (s: number, ancho: number) => String(s).padStart(ancho)
  // Two columns of eight: pair 11 stands at 132, 184.
  for (const [k, [f, t]] of paresVib(v).entries())
    texto(
      x,
      `${k === v.sel ? 'E' : ' '}${n(k, 2)}- ${n(f, 3)} ${n(t, 3)}`,
      32 + 100 * Math.floor(k / 8),
      160 + 8 * (k % 8),
    )
  if (v.modo === MODO.cambia) menu(x, 'EDIT MENU', EDITAR, v.sub)
  else if (v.modo === MODO.archivo)
    menu(
      x,
      'FILE MENU',
      ARCHIVO.map((f, i) => (i === 0 ? `${f} ${v.banco}` : f)),
      v.sub,
    )
  // Counted by pictures drawn, not by ticks, so drawing changes the editor here. From 150 the text
  // shows in 149 pictures, and later counts below zero draw nothing.
  if (v.salida && --v.salida.n > 0) texto(x, v.salida.texto, 16, 140, NARANJA)
}

function menu(x: X, titulo: string, filas: readonly string[], sub: number): void {
  texto(x, titulo, 230, 160)
  // The chosen row stands out by being 8 units further left.
  for (const [i, f] of filas.entries()) texto(x, f, i === sub ? 230 : 238, 172 + 8 * i)
}
