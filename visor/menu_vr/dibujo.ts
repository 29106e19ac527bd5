// The picture of the room menu, and a text that tells when it has changed.
import {
  ALTO,
  ANCHO,
  type Color,
  dibujarCursor,
  dibujarRotulo,
  modular,
  type Rect,
  TINTE,
} from '../pantallas_vr'
import { conRecords } from './cifras'
import { ITEM, type Item, lugarDe } from './items'
import type { MenuVR } from './menu_vr'
import { AMARILLAS, CIFRAS, MENU, TIRA } from './plano'

type Contexto = CanvasRenderingContext2D

const PLENO: Color = [128, 128, 128]
const AMARILLO: Color = [128, 128, 64]

/**
 * Scratch that lugarDe fills for one label or digit at a time; use it before the next call
 * overwrites it.
 */
const lugar: Rect = { x: 0, y: 0, w: 0, h: 0 }

export function dibujar(m: MenuVR, c: Contexto, margen: number): void {
  const lado = Math.ceil(margen)
  fondo(m, c, lado)
  const [x, y, w, h] = m.cursor
  dibujarCursor(c, m.tex.get('marco'), x, y, w, h)
  const cifras = m.it[CIFRAS.desde]
  // Digits also show while the menu is not at rest, and beside a row without times while the first
  // digit, asked on behalf of them all, is in cierraAlto.
  if (conRecords(m, m.cur) || m.estado !== MENU.quieto || cifras?.estado === ITEM.cierraAlto)
    for (const it of m.cifras) cifra(m, c, it)
  pagina(m, c, m.pag)
  if (m.estado === MENU.pasaPagina) pagina(m, c, m.pagNext)
  if (!m.fade) return
  const { entra, n, total } = m.fade
  // With total 15 and n 5 this is 85: fading in leaves black at 170 of 255, fading out puts it at
  // 85. A fade out keeps counting past its total, so the cap holds it at full black.
  const parte = Math.floor((255 * n) / total)
  c.fillStyle = `rgb(0 0 0 / ${(entra ? Math.max(0, 255 - parte) : Math.min(255, parte)) / 255})`
  c.fillRect(-lado, 0, ANCHO + 2 * lado, ALTO)
}

function fondo(m: MenuVR, c: Contexto, lado: number): void {
  const w = ANCHO + 2 * lado
  if (m.fondoAparte?.()) {
    // The canvas has to turn transparent here, or old labels would stay and cover the backdrop
    // behind it.
    c.clearRect(-lado, 0, w, ALTO)
    return
  }
  const img = m.op.fondo?.lienzo(w)
  if (img) c.drawImage(img, -lado, 0)
  else {
    c.fillStyle = '#000'
    c.fillRect(-lado, 0, w, ALTO)
  }
}

/** Earlier items lie on top. */
function pagina(m: MenuVR, c: Contexto, p: number): void {
  const pag = m.paginas[p]
  if (!pag) return
  for (let n = pag.primero + pag.n - 1; n >= pag.primero; n--) {
    const it = m.it[n]
    if (it) rotulo(m, c, it)
  }
}

function rotulo(m: MenuVR, c: Contexto, it: Item): void {
  const id = it.bloq ? it.alt : it.tex
  if (!id || !lugarDe(it, m.it[it.dest], lugar)) return
  const luz = it.semi || it.bloq
  // A locked label shows alt, so its tex is asked as well and it stays yellow while locked.
  const amarilla = AMARILLAS.includes(id) || AMARILLAS.includes(it.tex)
  dibujarRotulo(c, m.tex.get(id), lugar, amarilla ? AMARILLO : luz ? TINTE : PLENO, luz)
}

const GRISES = new Map<number, Color>()
function gris(v: number): Color {
  let c = GRISES.get(v)
  if (!c) GRISES.set(v, (c = [v, v, v]))
  return c
}

function cifra(m: MenuVR, c: Contexto, it: Item): void {
  if (it.glifo < 0 || !lugarDe(it, undefined, lugar)) return
  const img = modular(m.tex.get(TIRA.tex), gris(it.col))
  const { celda, lado } = TIRA
  if (img) c.drawImage(img, it.glifo * celda, 0, lado, lado, lugar.x, lugar.y, lugar.w - 1, lugar.h - 1)
}

/**
 * With its own backdrop the menu puts in the tick count f, so the text differs after a tick;
 * otherwise a fixed letter stands there.
 */
export function firma(m: MenuVR): string {
  const partes: (string | number)[] = [
    m.pag,
    m.pagNext,
    m.estado,
    m.cur,
    m.curNext,
    ...m.cursor,
    m.fade?.n ?? '',
    m.fondoAparte?.() ? 'g' : m.f,
  ]
  const entra = m.estado === MENU.pasaPagina ? m.enPagina(m.pagNext) : []
  // Lock and place go in because bloquear and moverBloque change them without touching state or
  // ticks.
  for (const it of [...m.enPagina(m.pag), ...entra])
    partes.push(`${it.estado}.${it.t}.${it.bloq ? 1 : 0}.${it.x},${it.y}`)
  for (const it of m.cifras)
    partes.push([it.estado, it.t, it.tDib, it.eDib, it.glifo < 0 ? '' : it.glifo, it.col].join('.'))
  return partes.join('|')
}
