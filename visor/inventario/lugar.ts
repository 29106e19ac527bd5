// Where the boxes and cells stand, in pixels of the canvas.
import { type Disposicion, disposicionHud } from '../hud'
import type { Inventario } from './inventario'
import { bases } from './lienzo'
import { CELDA } from './menus'
import { type Casilla, LADO, type Lado } from './tipos'

/** From one cell to the next on the unfolded arms. */
const PASO_X = 56
const PASO_Y = 40
/** A cell's frame begins left of its origin. */
export const MARCO = { x: -4, w: 51, h: 29 }
/** Length of an arm of four cells, and how far beyond its end one that leaves is still seen. */
const BRAZO = 4 * CELDA
const FUERA = CELDA / 2

export interface Punto {
  x: number
  y: number
}

/** Cells below one another stand no closer than this. */
const PASO_MIN = 33
const abajo = { celdas: 4, paso: PASO_Y }

/** What fits below the box on a low screen: a phone held sideways has no room for four. Always the same record. */
function haciaAbajo(d: Disposicion, by: number): typeof abajo {
  const hay = d.H - by - MARCO.h
  abajo.celdas = d.abreAbajo ? Math.max(1, Math.min(4, Math.floor(hay / PASO_MIN))) : 4
  abajo.paso = d.abreAbajo ? Math.min(PASO_Y, Math.floor(hay / abajo.celdas)) : PASO_Y
  return abajo
}

/** Length of an arm that is shown. */
function brazo(L: Lado, hacia: Lado['conf']['pos']): number {
  if (hacia !== 'arriba') return BRAZO
  const d = disposicionHud()
  return haciaAbajo(d, bases(d)[L.k][1]).celdas * CELDA
}

/** The point belonging to a place of the L; written into `p`. */
export function posPanel(inv: Inventario, L: Lado, pos: number, p: Punto): Punto {
  const d = disposicionHud()
  const [bx, by] = bases(d)[L.k]
  const hacia = pos > 0 ? L.conf.pos : L.conf.neg
  const lejos = Math.abs(pos) * inv.zoom
  p.x = bx
  p.y = by
  if (pos === 0) return p
  if (hacia === 'arriba') p.y += (d.abreAbajo ? 1 : -1) * Math.trunc((lejos * haciaAbajo(d, by).paso) / 65536)
  else p.x += (hacia === 'der' ? 1 : -1) * Math.trunc((lejos * PASO_X) / 65536)
  return p
}

/** The weapons' cells stand a little to the right of their point. */
export const origenX = (L: Lado, x: number): number => (L.k === LADO.armas ? x - MARCO.x : x)

/** The panel that describes the chosen cell, from where its text begins. */
export const TEXTO = { w: 200, h: 80, margen: 10 }
/** What a screen hardly as wide as the text leaves free before it. */
const ORILLA = 3

/** Where that text stands: clear of both arms. Written into `p`. */
export function posTexto(L: Lado, p: Punto): Punto {
  const d = disposicionHud()
  const [bx, by] = bases(d)[L.k]
  p.x = bx + (L.k === LADO.items ? 70 : -212)
  p.y = d.abreAbajo ? by + PASO_Y + 4 : Math.max(12, by - 112)
  if (p.x < TEXTO.margen || p.x + TEXTO.w > d.W) {
    // A narrow screen: below the arm that runs down, and as far as it can above the buttons for fingers.
    p.x = Math.max(ORILLA, Math.trunc((d.W - TEXTO.w) / 2))
    const largo = Math.min(brazo(L, 'arriba'), L.conf.pos === 'arriba' ? L.max : -L.min)
    if (d.abreAbajo) p.y = by + (Math.trunc(largo / CELDA) + 1) * haciaAbajo(d, by).paso + 4
  }
  return p
}

const lista: Casilla[] = []

/** The cells of an open menu that are shown, the chosen one first; a list that the next call writes anew. */
export function visibles(L: Lado): readonly Casilla[] {
  const todas = L.lista ?? []
  const n = todas.length
  lista.length = 0
  if (!n) return lista
  const [mas, menos] = [brazo(L, L.conf.pos), brazo(L, L.conf.neg)]
  const hasta = L.max > mas ? mas + FUERA : L.max
  const desde = -L.min > menos ? -menos - FUERA : L.min
  lista.push(todas[L.sel])
  for (let i = 1; i < n; i++) {
    const c = todas[(L.sel + i) % n]
    if (c.pos < 0 || c.pos > hasta) break
    lista.push(c)
  }
  for (let i = 1; lista.length < n; i++) {
    const c = todas[(L.sel - i + n) % n]
    if (c.pos > 0 || c.pos < desde) break
    lista.push(c)
  }
  return lista
}

const aqui: Punto = { x: 0, y: 0 }

/** Index of the cell of the open menu whose frame holds the point; −1 none. The chosen one lies on top. */
export function casillaEn(inv: Inventario, x: number, y: number): number {
  const L = inv.ladoAbierto
  if (!L) return -1
  const dentro = (c: Casilla) => {
    const p = posPanel(inv, L, c.pos, aqui)
    const px = origenX(L, p.x) + MARCO.x
    return x >= px && x < px + MARCO.w && y >= p.y && y < p.y + MARCO.h
  }
  const todas = L.lista ?? []
  const vistas = visibles(L)
  if (vistas[0] && dentro(vistas[0])) return L.sel
  return todas.findIndex(c => vistas.includes(c) && dentro(c))
}
