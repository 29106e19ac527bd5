// Something hidden stands in the photo. It can be let go: then it fades away for good.
import type { Textura } from '../titulo'
import type { Pantalla } from './album'
import { CLARO, VERDE } from './base'
import { dibujarFoto } from './foto'

/** Ticks of its going. */
const SE_VA = 90
const Y = 204
const RESPUESTAS = [
  { texto: 'NO', x: 196 },
  { texto: 'YES', x: 244 },
]

function responder(a: Pantalla, i: number): void {
  if (i === a.si || !RESPUESTAS[i]) return
  a.si = i
  a.se('mueve')
}

/**
 * YES (1) starts the fade from `f` 0; NO (0) goes straight back to the photo.
 */
function cerrar(a: Pantalla): void {
  if (a.si) {
    a.se('elige')
    a.fase = 1
    a.f = 0
    return
  }
  a.se('vuelve')
  a.ir('foto')
}

export function paso(a: Pantalla): void {
  if (a.fase) {
    if (a.f < SE_VA) return
    a.abierta.fantasma = 0
    a.velo = null
    a.boton = 0
    // Saving can drop the oldest photos; when the open one is among them, only the list is left to
    // go to.
    if (a.guardar()) a.ir('foto')
    else a.ir('lista', 9)
    return
  }
  const toque = a.t.tomarToque()
  if (toque) {
    // Each answer reaches 24 to either side of `x` + 12: NO from 184 to 232, YES from 232 to 280,
    // ends excluded.
    const i = RESPUESTAS.findIndex(r => Math.abs(toque.x - r.x - 12) < 24 && toque.y >= Y - 8)
    if (i < 0) return
    if (i === a.si) cerrar(a)
    else responder(a, i)
    return
  }
  const b = a.t.pulsado('izq', 'der', 'o', 'start', 'x')
  if (b === 'izq') responder(a, 0)
  else if (b === 'der') responder(a, 1)
  else if (b === 'x') {
    // Backing out counts as NO even while YES is chosen, so it can't start the fade.
    a.si = 0
    cerrar(a)
  } else if (b) cerrar(a)
}

export function dibujar(a: Pantalla, fb: Textura): void {
  // At `f` 45 of 90 the last argument is 0.5; until YES is confirmed it stays 1.
  dibujarFoto(a, fb, undefined, a.fase ? Math.max(0, 1 - a.f / SE_VA) : 1)
  if (a.fase) return
  a.grande(fb, 'LET IT GO', 48, Y)
  RESPUESTAS.forEach(({ texto, x }, i) => {
    const ancho = a.grande(fb, texto, x, Y, i === a.si ? CLARO : VERDE)
    if (i === a.si) a.t.cursor(fb, x - 4, Y - 2, ancho + 6, 9)
  })
}
