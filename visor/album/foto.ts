// One photo, and what can be done with it.
import { dosCifras } from '../comun/cifras'
import { ADD, blit, type Color, OPACO, type Textura } from '../titulo'
import type { Pantalla } from './album'

type Accion = 'nombre' | 'color' | 'exor' | 'salir'
interface Boton {
  id: Accion
  tex: string
  x: number
  w: number
}

const X = 160
/**
 * Places count from the middle of the screen, so −144 becomes 16.
 */
const boton = (id: Accion, tex: string, x: number, w: number): Boton => ({ id, tex, x: X + x, w })
const BOTONES = [
  boton('nombre', 'cam_name', -144, 112),
  boton('color', 'cam_color', -5, 68),
  boton('salir', 'cam_exit', 90, 54),
]
/** When something hidden is in the picture. */
const BOTONES_EX = [
  boton('nombre', 'cam_ex_name', -144, 104),
  boton('color', 'cam_ex_color', -42, 60),
  boton('exor', 'cam_ex_exor', 17, 84),
  boton('salir', 'cam_ex_exit', 100, 44),
]
const Y = 202
const ALTO = 12
const PIE = 196
/** The number and the name in the frame above the picture. */
const TITULO_CHICO: Color = [58, 92, 78]
export const Y_NOMBRE = 13
export const X_NOMBRE = 83

/**
 * `a.boton` is an index into this list, whose length depends on the photo; opening a photo puts it
 * back to 0.
 */
const botonesDe = (a: Pantalla) => (a.abierta.fantasma ? BOTONES_EX : BOTONES)

/** −100 paints a channel black, 0 leaves it, 100 nearly doubles it. */
export const tinteDe = (ajuste: readonly number[]): Color => {
  // Cut to whole numbers: −100 gives 0, −50 gives 63, 0 gives 127 and 100 gives 255.
  const [r, g, b] = ajuste.map(v => Math.trunc(((v + 100) * 255) / 200))
  return [r, g, b]
}

function elegir(a: Pantalla, i: number): void {
  // An index off either end, or the −1 of a tap beside the buttons, finds no entry and changes
  // nothing.
  if (i === a.boton || !botonesDe(a)[i]) return
  a.boton = i
  a.se('mueve')
}

const HACER: Record<Accion, (a: Pantalla) => void> = {
  nombre(a) {
    a.nombreTmp = a.abierta.nombre
    a.tecla = { fila: 0, col: 0 }
    a.ir('nombre')
  },
  color(a) {
    // A copy, so that cancelling leaves the photo's own values as they were.
    a.adj = [...a.abierta.ajuste]
    a.filaColor = a.botonColor = 0
    a.ir('color')
  },
  exor(a) {
    a.fase = a.si = 0
    a.ir('exor')
  },
  salir(a) {
    if (a.cambiada) a.guardar()
    // Starting at tick 9 puts the list past its 8 dark ticks: it shows at full brightness and
    // takes input at once.
    a.ir('lista', 9)
  },
}

function correr(a: Pantalla, id: Accion): void {
  a.se(id === 'salir' ? 'vuelve' : 'elige')
  HACER[id](a)
}

export function paso(a: Pantalla): void {
  const { t } = a
  const botones = botonesDe(a)
  const toque = t.tomarToque()
  if (toque) {
    const i = toque.y < PIE ? -1 : botones.findIndex(b => toque.x >= b.x && toque.x < b.x + b.w)
    // The first tap on a button selects it, the second runs it.
    if (i >= 0 && i === a.boton) correr(a, botones[i].id)
    else elegir(a, i)
    return
  }
  const b = t.pulsado('izq', 'der', 'o', 'start', 'x')
  if (b === 'izq') elegir(a, a.boton - 1)
  else if (b === 'der') elegir(a, a.boton + 1)
  else if (b === 'x') correr(a, 'salir')
  else if (b) correr(a, botones[a.boton].id)
}

/** The photo in its frame. `velo`: how much of the hidden thing is seen. */
export function dibujarFoto(a: Pantalla, fb: Textura, nombre = a.abierta.nombre, velo = 1): void {
  // While the sliders are open their unsaved values tint the picture, so each move shows at once.
  // In other states `adj` may belong to an earlier photo.
  const [r, g, b] = tinteDe(a.estado === 'color' ? a.adj : a.abierta.ajuste)
  blit(fb, a.imagen, 16, 22, 288, 176, r, g, b, OPACO)
  // The hidden thing takes the photo's tint too. It is added to the picture, so with `velo` at 0
  // it adds nothing.
  blit(fb, a.velo, 33, 30, 254, 160, r * velo, g * velo, b * velo, ADD)
  // The frame comes after the picture because its lines overlap the picture's edges.
  a.pieza(fb, 'cam_frame', 16, 220, 10, 22)
  a.pieza(fb, 'cam_album', 220, 304, 10, 22)
  a.pieza(fb, 'cam_line1', 16, 304, 196, 198)
  a.pieza(fb, 'cam_line2', 302, 306, 22, 198)
  a.pieza(fb, 'cam_line3', 14, 18, 22, 198)
  a.chico(fb, `PHOTO ${dosCifras(a.abierta.n)}`, 26, 14, TITULO_CHICO)
  a.grande(fb, nombre, X_NOMBRE, Y_NOMBRE)
}

export function dibujar(a: Pantalla, fb: Textura): void {
  dibujarFoto(a, fb)
  botonesDe(a).forEach((b, i) => {
    // `undefined` keeps the default tint, so that only the mode changes.
    a.pieza(fb, b.tex, b.x, b.x + b.w, Y, Y + ALTO, undefined, ADD)
    if (i === a.boton) a.t.cursor(fb, b.x, Y, b.w, ALTO, 255, 1)
  })
}
