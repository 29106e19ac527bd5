// The album's first screen: all photos by number and name.
import { dosCifras } from '../comun/cifras'
import { escalar, type Textura } from '../titulo'
import type { Pantalla } from './album'
import { CLARO, VERDE } from './base'

const FILAS = 8
const ALTO_FILA = 16
const Y = 52
/** A tap from here down leaves. */
const PIE = 196
/** Ticks of darkness before the list takes input; ticks that leaving takes. */
const ENTRA = 8
const SALE = 16

function filaEn(a: Pantalla, y: number): number {
  const n = Math.floor((y - Y) / ALTO_FILA)
  const i = n + a.tope
  // Both tests are needed: with `tope` 3, a point just above the list gives n = −1 and i = 2, a
  // real photo that isn't on screen.
  return n >= 0 && n < FILAS && i < a.lista.length ? i : -1
}

function elegir(a: Pantalla, i: number): void {
  if (i === a.sel || !a.lista[i]) return
  a.sel = i
  a.se('mueve')
}

function dejar(a: Pantalla): void {
  a.se('vuelve')
  a.ir('saliendo')
}

export function paso(a: Pantalla): void {
  if (a.f <= ENTRA) {
    // Emptied in place, so presses made during the dark ticks don't act on the list later.
    // `cuadro` counts before this runs, so tick 9 is the first that reads input.
    a.t.pulsadas.length = 0
    return
  }
  leer(a)
  // Scrolls just far enough to keep the selection among the 8 rows: `sel` 8 with `tope` 0 gives 1,
  // and going back to `sel` 0 gives 0.
  a.tope = Math.max(0, Math.min(a.tope, a.sel), a.sel - FILAS + 1)
}

function leer(a: Pantalla): void {
  const { t } = a
  const sobre = t._hover()
  // A pointer over a row selects it before the tap is read, so a tap there opens the photo at
  // once; otherwise the first tap selects and the second opens.
  if (sobre) elegir(a, filaEn(a, sobre.y))
  const toque = t.tomarToque()
  if (toque) {
    const i = filaEn(a, toque.y)
    // Not awaited: `abrir` switches to `cargando` before its first wait, so the next tick can't
    // open it twice.
    if (i >= 0 && i === a.sel) void a.abrir()
    else if (i >= 0) elegir(a, i)
    else if (toque.y >= PIE) dejar(a)
    return
  }
  const b = t.pulsado('arriba', 'abajo', 'o', 'start', 'x')
  if (b === 'arriba') elegir(a, a.sel - 1)
  else if (b === 'abajo') elegir(a, a.sel + 1)
  else if (b === 'x') dejar(a)
  else if (b && a.lista.length) void a.abrir()
}

export function salir(a: Pantalla): void {
  if (a.f >= SALE) a.fin = true
}

export function dibujar(a: Pantalla, fb: Textura): void {
  // Brightness: rises over the first 8 ticks, falls over the 16 of leaving (tick 4 gives 0.75),
  // and stays full while a photo loads.
  const k =
    a.estado === 'lista'
      ? Math.min(1, a.f / ENTRA)
      : a.estado === 'saliendo'
        ? Math.max(0, 1 - a.f / SALE)
        : 1
  const tinte = escalar(VERDE, k)
  a.pieza(fb, 'cam_album', 118, 202, 10, 22, tinte)
  a.pieza(fb, 'cam_line1', 16, 304, 26, 28, tinte)
  if (!a.lista.length) a.grande(fb, 'NO PHOTO', 160 - a.textoGrande('NO PHOTO').ancho / 2, 100, tinte)
  for (let i = a.tope; i < Math.min(a.lista.length, a.tope + FILAS); i++) {
    const { n, nombre } = a.lista[i]
    const y = Y + ALTO_FILA * (i - a.tope)
    const suyo = i === a.sel ? escalar(CLARO, k) : tinte
    a.grande(fb, `PHOTO ${dosCifras(n)}`, 48, y, suyo)
    if (nombre) a.grande(fb, nombre, 128, y, suyo)
    if (i === a.sel && a.estado === 'lista') a.t.cursor(fb, 44, y - 2, 224, 9, Math.round(255 * k), 1)
  }
  if (a.lista.length > FILAS) a.chico(fb, `${a.sel + 1} ${a.lista.length}`, null, 192, tinte)
}
