// Texts that float over things in the stage: what he took, why he couldn't, what lies near him.
import { Vector3 } from 'three'
import type { Inventario } from './inventario'
import { enLienzo } from './lienzo'
import type { Cartel, CartelFijo, Color, EntradaItem } from './tipos'

/** Ticks that a rising text lives. */
const VIDA = 90
/** A text that stays is set anew in every step of the rules, which may come later than the next frame. */
const MARGEN = 2

/** A white text that rises from a place and is gone. */
export function flotar(inv: Inventario, pos: Vector3, h: number, msg: string): void {
  inv.textos.push({ pos: pos.clone(), h, msg, color: 'blanco', sube: 0, cartel: false, t: 0, dur: VIDA })
}

/** A text that stays at a thing as long as this is called. */
export function mantener(
  inv: Inventario,
  e: EntradaItem,
  pos: Vector3,
  h: number,
  msg: string,
  color: Color,
  sube = 0,
  cartel = false,
): void {
  let c: CartelFijo | undefined = inv.fijos.get(e)
  if (!c) {
    c = { pos, h, msg, color, sube, cartel, hasta: 0, dibujado: false }
    inv.fijos.set(e, c)
  }
  c.pos = pos
  c.h = h
  c.msg = msg
  c.color = color
  c.sube = sube
  c.cartel = cartel
  c.hasta = inv.cuadro + MARGEN
  c.dibujado = false
}

export function envejecer(inv: Inventario): void {
  const { textos } = inv
  for (let i = textos.length - 1; i >= 0; i--) {
    const c = textos[i]
    c.sube = ++c.t
    if (c.t >= c.dur) textos.splice(i, 1)
  }
}

/** One that is no longer set goes, once it has been seen. */
export function verTextos(inv: Inventario, ver: (c: Cartel) => void): void {
  for (const c of inv.textos) ver(c)
  if (!inv.fijos.size) return
  for (const [e, c] of inv.fijos) {
    if (c.hasta < inv.cuadro && c.dibujado) inv.fijos.delete(e)
    else ver(c)
    c.dibujado = true
  }
}

export function dibujarTextos(inv: Inventario, x: CanvasRenderingContext2D): void {
  inv.verTextos(c => dibujarCartel(inv, x, c))
}

/** A text rises no higher. */
const SUBE_MAX = 16
/** The line from a thing to its name: up to the right, then across. */
const LINEA = { alto: 16, largo: 40 }
const punto = new Vector3()

function dibujarCartel(inv: Inventario, x: CanvasRenderingContext2D, c: Cartel): void {
  const en = inv.o.proyectar?.(punto.copy(c.pos).setY(c.pos.y + c.h))
  if (!en?.visible) return
  const [cx, cy] = enLienzo(en.x, en.y)
  const px = Math.round(cx)
  const py = Math.round(cy) - Math.min(SUBE_MAX, Math.floor(c.sube))
  if (!c.cartel) {
    inv.letra(x, px + 1, py + 1, c.msg, 'negro', 2)
    inv.letra(x, px, py, c.msg, c.color, 2)
    return
  }
  const { alto, largo } = LINEA
  x.fillStyle = '#fff'
  for (let i = 0; i < alto; i++) x.fillRect(px + i, py - i, 1, 1)
  x.fillRect(px + alto, py - alto, largo, 1)
  inv.letra(x, px + 22, py - 23, c.msg, 'negro')
  inv.letra(x, px + 21, py - 24, c.msg, 'blanco')
}
