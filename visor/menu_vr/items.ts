// How a label of the room menu comes, goes, and turns into another.
import type { Rect } from '../pantallas_vr'
import type { DatosItem } from './datos'

/** What a label is doing. */
export const ITEM = {
  visto: 0,
  espera: 1,
  abreLinea: 3,
  abreAlto: 4,
  cierraAlto: 5,
  cierraLinea: 6,
  cambia: 7,
  oculto: 8,
} as const

const PASOS = 5
const CAMBIO = 8

export interface Item extends DatosItem {
  /** See `ITEM`. */
  estado: number
  /** Ticks in it. */
  t: number
  /** The same before the last tick: what is drawn. */
  eDib: number
  tDib: number
  bloq: boolean
  /** The label that it turns into; −1 for none. */
  dest: number
  /** Which choice it is. */
  nproc: number
  /** A digit's picture and its grey; −1 while it has none. */
  glifo: number
  col: number
}

export const itemDe = (d: DatosItem): Item => ({
  ...d,
  barra: [...d.barra],
  estado: ITEM.oculto,
  t: 0,
  eDib: ITEM.oculto,
  tDib: 0,
  bloq: false,
  dest: -1,
  nproc: -1,
  glifo: -1,
  col: 0,
})

export function poner(it: Item, estado: number, t = 0): void {
  it.estado = estado
  it.t = t
}

/** What hasn't shown yet goes without a trace. */
export function cerrar(it: Item): void {
  const visible = it.estado !== ITEM.espera && it.estado !== ITEM.abreLinea && it.estado !== ITEM.oculto
  poner(it, visible ? ITEM.cierraAlto : ITEM.oculto)
}

/** What follows each part of the way, and after how many ticks. */
const SIGUE: Record<number, readonly [ticks: number, estado: number]> = {
  [ITEM.abreLinea]: [PASOS, ITEM.abreAlto],
  [ITEM.abreAlto]: [PASOS, ITEM.visto],
  [ITEM.cierraAlto]: [PASOS, ITEM.cierraLinea],
  [ITEM.cierraLinea]: [PASOS, ITEM.oculto],
  [ITEM.cambia]: [CAMBIO, ITEM.oculto],
}

/** One tick. Answers true when the label has just begun to open after its wait. */
export function pasar(it: Item): boolean {
  it.eDib = it.estado
  it.tDib = it.t
  if (it.estado === ITEM.espera) {
    if (it.t++ < it.delay) return false
    poner(it, ITEM.abreLinea)
    return true
  }
  const sigue = SIGUE[it.estado]
  if (sigue && ++it.t >= sigue[0]) poner(it, sigue[1])
  return false
}

const entre = (a: number, b: number, t: number): number =>
  Math.floor(((CAMBIO - 1 - t) * a + t * b) / (CAMBIO - 1))

/** Where the label is drawn after its last tick, into `r`; false while it shows nothing. */
export function lugarDe(it: Item, destino: Item | undefined, r: Rect): boolean {
  const { x, y, w, h, eDib: e, tDib: t } = it
  if (e === ITEM.oculto || e === ITEM.espera) return false
  r.x = x
  r.y = y
  r.w = w
  r.h = h
  if (e === ITEM.cambia) {
    if (!destino) return false
    r.x = entre(x, destino.x, t)
    r.y = entre(y, destino.y, t)
    r.w = entre(w, destino.w, t)
    r.h = entre(h, destino.h, t)
  } else if (e === ITEM.abreAlto || e === ITEM.cierraAlto) {
    r.h = Math.floor((h * (e === ITEM.abreAlto ? t : 4 - t)) / 4)
    r.y = y + Math.floor((h - r.h) / 2)
  }
  // A line is one pixel high, of which the last row is never drawn.
  else if (e !== ITEM.visto) return false
  return r.w > 1 && r.h > 1
}
