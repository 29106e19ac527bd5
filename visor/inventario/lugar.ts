// Where the boxes and cells stand, in pixels of the canvas.
import { limitar } from '../comun/unidades'
import { CAJA_HUD, CASILLA, type Disposicion, disposicionHud, VIDA_HUD } from '../hud'
import type { Inventario } from './inventario'
import { bases } from './lienzo'
import { CELDA } from './menus'
import { type Casilla, LADO, type Lado } from './tipos'

/** A cell's frame begins left of its origin. */
export const MARCO = { x: -4, ...CAJA_HUD }
/** How far beyond the end of an arm a cell that leaves it is still seen. */
const FUERA = CELDA / 2

export interface Punto {
  x: number
  y: number
}

type Rumbo = Lado['conf']['pos']

/** Cells that an arm shows at most. */
const CELDAS = 4
/** From one cell to the next; where that doesn't fit they stand closer, but no closer than `min`. */
const PASO = { x: { pleno: CASILLA, min: 52 }, y: { pleno: 40, min: 33 } } as const

/** Room between the box and what ends an arm: the window, or LIFE, which he has to see when he chooses what heals him. */
function hueco(d: Disposicion, [bx, by]: readonly number[], hacia: Rumbo): number {
  const derecha = d.vida[0] + Math.min(VIDA_HUD.w, d.largoVida)
  const abajo = d.vida[1] + VIDA_HUD.h
  if (hacia === 'der') return d.W - bx - MARCO.w
  if (hacia === 'izq') return bx - (by < abajo ? derecha : 0)
  return d.abreAbajo ? d.H - by - MARCO.h : by - (bx < derecha ? abajo : 0)
}

const tramo = { celdas: CELDAS, paso: 0 }

/** How many cells an arm shows, and how far apart. Always the same record. */
function medirBrazo(L: Lado, hacia: Rumbo): typeof tramo {
  const d = disposicionHud()
  const { pleno, min } = hacia === 'arriba' ? PASO.y : PASO.x
  const hay = hueco(d, bases(d)[L.k], hacia)
  const largo = hacia === L.conf.pos ? L.max : -L.min
  tramo.celdas = limitar(Math.floor(hay / min), 1, CELDAS)
  const tiene = limitar(Math.trunc(largo / CELDA), 1, tramo.celdas)
  tramo.paso = Math.min(pleno, Math.max(min, Math.floor(hay / tiene)))
  return tramo
}

/** Length of an arm that is shown. */
const brazo = (L: Lado, hacia: Rumbo): number => medirBrazo(L, hacia).celdas * CELDA

/** The point belonging to a place of the L; written into `p`. */
export function posPanel(inv: Inventario, L: Lado, pos: number, p: Punto): Punto {
  const d = disposicionHud()
  const [bx, by] = bases(d)[L.k]
  const hacia = pos > 0 ? L.conf.pos : L.conf.neg
  p.x = bx
  p.y = by
  if (pos === 0) return p
  const lejos = Math.trunc((Math.abs(pos) * inv.zoom * medirBrazo(L, hacia).paso) / 65536)
  if (hacia === 'arriba') p.y += d.abreAbajo ? lejos : -lejos
  else p.x += hacia === 'der' ? lejos : -lejos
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
  p.y = d.abreAbajo ? by + PASO.y.pleno + 4 : Math.max(12, by - 112)
  if (p.x < TEXTO.margen || p.x + TEXTO.w > d.W) {
    // A narrow screen: below the arm that runs down, and as far as it can above the buttons for fingers.
    p.x = Math.max(ORILLA, Math.trunc((d.W - TEXTO.w) / 2))
    const largo = Math.min(brazo(L, 'arriba'), L.conf.pos === 'arriba' ? L.max : -L.min)
    if (d.abreAbajo) p.y = by + (Math.trunc(largo / CELDA) + 1) * medirBrazo(L, 'arriba').paso + 4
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
