// The colours of a photo: red, green, blue, each more or less.
import { limitar } from '../comun/unidades'
import type { Textura } from '../titulo'
import type { Pantalla } from './album'
import { CLARO, VERDE } from './base'
import { dibujarFoto } from './foto'

/**
 * One press of left or right moves a channel by this much; a finger can also land on the values in
 * between.
 */
const PASO = 2
const MAX = 100
/** The sliders: where they begin, how long they are, the first row. */
const X = 87
const LARGO = 92
const Y = 147
const ALTO = 12
/** Where a finger means a slider. */
const TOCA = { x0: 69, x1: 197, y: 148 }

const FILA_BOTONES = 3
const Y_BOTONES = 184
/**
 * `hasta` is where a finger's reach ends. The first entry whose `hasta` lies beyond x is taken, so
 * they must stay in rising order: x 100 is past 80 but short of 150, which means reset.
 */
const BOTONES = [
  { hace: set, x: 32, w: 28, hasta: 80 },
  { hace: reset, x: 68, w: 52, hasta: 150 },
  { hace: cancelar, x: 130, w: 56, hasta: 320 },
]

function set(a: Pantalla): void {
  a.se('elige')
  // A copy, because the sliders write into `adj` in place. `cambiada` makes the photo screen store
  // the list on the way out.
  a.abierta.ajuste = [...a.adj]
  a.cambiada = true
  a.ir('foto')
}

function reset(a: Pantalla): void {
  a.se('elige')
  // Only the working copy goes back to zero; the photo keeps its colours until `set` runs.
  a.adj = [0, 0, 0]
}

function cancelar(a: Pantalla): void {
  a.se('vuelve')
  a.ir('foto')
}

const poner = (a: Pantalla, v: number) => {
  a.adj[a.filaColor] = limitar(v, -MAX, MAX)
}

function tocar(a: Pantalla, x: number, y: number): void {
  // Tested before the sliders, as the third slider's band, 172 to 183, reaches into this one.
  if (y >= 182 && y <= 197) {
    BOTONES.find(b => x < b.hasta)?.hace(a)
    return
  }
  const i = Math.floor((y - TOCA.y) / ALTO)
  if (i < 0 || i >= FILA_BOTONES || x < TOCA.x0 || x > TOCA.x1) return
  a.filaColor = i
  // The inverse of the marker's place in `dibujar`: x 133 gives 46 × 200 / 92 − 100 = 0. The touch
  // band is wider than the slider, so x 69 gives −139, which `poner` cuts to −100.
  poner(a, Math.round(((x - X) * 2 * MAX) / LARGO) - MAX)
}

function fila(a: Pantalla, i: number): void {
  if (i < 0 || i > FILA_BOTONES) return
  a.filaColor = i
  a.se('mueve')
}

function lado(a: Pantalla, d: number): void {
  if (a.filaColor < FILA_BOTONES) poner(a, a.adj[a.filaColor] + d * PASO)
  else if (BOTONES[a.botonColor + d]) {
    a.botonColor += d
    a.se('mueve')
  }
}

export function paso(a: Pantalla): void {
  const toque = a.t.tomarToque()
  if (toque) {
    tocar(a, toque.x, toque.y)
    return
  }
  // On a slider, `o` and `start` only go down to the buttons; pressed again there, they run the
  // selected one.
  const b = a.t.pulsado('arriba', 'abajo', 'izq', 'der', 'o', 'start', 'x')
  if (b === 'arriba') fila(a, a.filaColor - 1)
  else if (b === 'abajo') fila(a, a.filaColor + 1)
  else if (b === 'izq') lado(a, -1)
  else if (b === 'der') lado(a, 1)
  else if (b === 'x') cancelar(a)
  else if (b && a.filaColor < FILA_BOTONES) fila(a, FILA_BOTONES)
  else if (b) BOTONES[a.botonColor].hace(a)
}

export function dibujar(a: Pantalla, fb: Textura): void {
  dibujarFoto(a, fb)
  if (a.abierta.fantasma) a.pieza(fb, 'cam_ex_color_b', 10, 70, 120, 132)
  else a.pieza(fb, 'cam_color_b', 10, 78, 120, 132)
  a.pieza(fb, 'cam_color_ad', 10, 198, 132, 198)
  a.adj.forEach((v, i) => {
    const y = Y + ALTO * i
    const elegida = i === a.filaColor
    const x = X + Math.round(((v + MAX) * LARGO) / (2 * MAX))
    a.pieza(fb, 'cam_color_cur', x - 2, x + 2, y - 2, y + 8, elegida ? CLARO : VERDE)
    a.grande(fb, String(Math.abs(v)), 40, y + 3)
    if (elegida) a.t.cursor(fb, 69, y - 2, 128, 9)
  })
  if (a.filaColor < FILA_BOTONES) return
  const { x, w } = BOTONES[a.botonColor]
  a.t.cursor(fb, x, Y_BOTONES, w, 9)
}
