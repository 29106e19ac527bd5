// The catalogue's picture: the way that led here, the rows, and the panel about the chosen one.
import { ALINEA, ALTO, ANCHO, type Color, type Contexto, dibujarCursor, tiempoTexto } from '../pantallas_vr'
import { panel as traducido } from '../vr_textos'
import { limpio, type Nodo } from './catalogo'
import { FILAS, PASO, Y0 } from './lugares'
import type { MenuDisco } from './menu_vr_disco'

const GRIS: Color = [148, 148, 148]
const CLARO: Color = [206, 206, 206]
const OSCURO: Color = [72, 72, 72]
const NARANJA: Color = [208, 107, 57]
const MARRON: Color = [104, 53, 28]
const VERDE: Color = [120, 200, 150]

/** The panel: its left edge, the width of pictures and of lines, and below which nothing is written. */
const P = { x: 206, ancho: 108, linea: 107, fin: 180, lienzo: 186 } as const
const RENGLON = 9
const RASTRO = 44

/**
 * Painted from back to front, so the order counts: backdrop, dimming, header, cursor, rows, panel,
 * notice, fade. The strips beside the picture are covered too: a `margen` of 10.2 gives a `lado`
 * of 11, and the fills start at −11 and are ANCHO + 22 wide.
 */
export function dibujar(m: MenuDisco, x: Contexto, margen: number): void {
  const lado = Math.ceil(margen)
  const ancho = ANCHO + 2 * lado
  if (m.fondoAparte?.()) x.clearRect(-lado, 0, ancho, ALTO)
  else {
    const fondo = m.op.fondo?.lienzo(ancho)
    if (fondo) x.drawImage(fondo, -lado, 0)
    else {
      x.fillStyle = '#000'
      x.fillRect(-lado, 0, ancho, ALTO)
    }
  }
  x.fillStyle = 'rgb(0 0 0 / .45)'
  x.fillRect(-lado, 0, ancho, ALTO)
  cabecera(m, x)
  const [cx, cy, cw, ch] = m.cur
  dibujarCursor(x, m.op.marco, cx, cy, cw, ch)
  filas(m, x)
  m.panel(x, m.elegido)
  const { fuente } = m.op
  if (m.aviso) {
    x.fillStyle = 'rgb(0 0 0 / .75)'
    x.fillRect(60, 196, 200, 14)
    fuente.texto(x, m.aviso.texto, 160, 200, NARANJA, ALINEA.centro)
  }
  const { fade } = m
  if (!fade) return
  // `cuadro()` drops the fade once `n` reaches `total`, so `k` stays below 1. With 3 of 10 ticks
  // gone the black is at .7 when the menu comes in, and at .3 when it goes out.
  const k = fade.n / fade.total
  x.fillStyle = `rgb(0 0 0 / ${fade.modo === 'entra' ? 1 - k : k})`
  x.fillRect(-lado, 0, ancho, ALTO)
}

function cabecera({ pila, op: { fuente } }: MenuDisco, x: Contexto): void {
  fuente.texto(x, 'CENDRAL', 160, 12, CLARO, ALINEA.centro)
  // The root has no label and is left out. A long way is cut at its front, so that the deepest
  // place stays readable.
  const camino = pila
    .slice(1)
    .map(n => limpio(n.nodo.texto))
    .join(' / ')
  fuente.texto(x, camino.slice(-RASTRO), 160, 24, GRIS, ALINEA.centro)
  if (pila.length > 1) fuente.texto(x, '<', 8, 12, GRIS)
  x.fillStyle = 'rgb(64 64 64)'
  x.fillRect(10, 36, 300, 1)
}

/**
 * Whether a row is drawn as usable. An open branch stays dark while nothing under it can be
 * played; the rows that open all or lead back are never dark.
 */
const lista = (n: Nodo): boolean =>
  n.que === 'rama' ? n.jugables > 0 : n.mision ? n.mision.jugable && n.abierta : true

function filas(m: MenuDisco, x: Contexto): void {
  const t = m.tope
  if (!t) return
  const { fuente, textoVolver } = m.op
  const { hijos } = t.nodo
  const fin = Math.min(hijos.length, t.ini + FILAS)
  for (let k = t.ini; k < fin; k++) {
    const h = hijos[k]
    if (!h) continue
    // Must agree with `barra()` and `clic()`, which count from the same numbers: with `ini` at 3,
    // row 5 stands at 50 + 2 * 13 = 76.
    const y = Y0 + (k - t.ini) * PASO
    const elegida = k === t.sel
    const rotulo = (h.que === 'volver' && textoVolver?.()) || h.texto
    fuente.texto(x, limpio(rotulo), 20, y, elegida ? CLARO : lista(h) ? GRIS : OSCURO)
    if (h.superada) {
      x.fillStyle = `rgb(${VERDE.join(' ')})`
      x.fillRect(9, y + 1, 3, 3)
    }
    if (h.que === 'rama')
      fuente.texto(x, `${h.jugables}/${h.n}`, 190, y, lista(h) ? GRIS : OSCURO, ALINEA.der)
    else if (h.mision?.sub.startsWith('"')) {
      // The opening quote is looked for in the catalogue's own `sub`; a translation only replaces
      // what is shown. Quotes go before the cut, so "Quiet feet in salt" leaves `Quiet feet ` with
      // its blank, eleven characters.
      const sub = traducido(h.mision)?.sub ?? h.mision.sub
      fuente.texto(x, limpio(sub).slice(0, 11), 190, y, elegida ? CLARO : OSCURO, ALINEA.der)
    }
  }
  if (t.ini > 0) fuente.texto(x, '-', 104, 40, GRIS, ALINEA.centro)
  if (fin < hijos.length) fuente.texto(x, '+', 104, 193, GRIS, ALINEA.centro)
}

/**
 * The blocks below share one pen position, `y`, so their order in the code is their order down the
 * panel. Without a node only the empty box is drawn.
 */
export function panel(m: MenuDisco, x: Contexto, n: Nodo | null): void {
  x.fillStyle = 'rgb(0 0 0 / .5)'
  x.fillRect(202, 44, 112, 146)
  x.strokeStyle = 'rgb(64 64 64)'
  x.lineWidth = 1
  x.strokeRect(202.5, 44.5, 111, 145)
  if (!n) return
  const { fuente } = m.op
  let y = 52
  const escribir = (lineas: readonly string[], color: Color) => {
    for (const l of lineas)
      for (const trozo of fuente.partir(limpio(l), P.linea)) {
        // Leaves both loops: once the panel is full, the remaining lines of this call are dropped.
        if (y > P.fin) return
        fuente.texto(x, trozo, P.x, y, color)
        y += RENGLON
      }
  }
  const pie = (s: string) => fuente.texto(x, s, P.x, P.fin, NARANJA)

  if (n.que === 'volver')
    escribir(m.op.textoVolver?.() ? ['CENDRAL', 'MAIN MENU'] : ['CENDRAL', 'ROOMS'], GRIS)
  else if (n.que === 'todo') {
    const como = m.todo ? 'ON' : m.todoAbierto ? 'ON (OPTIONS: ALL UNLOCKED)' : 'MISSIONS OPEN WITH PROGRESS'
    escribir(['ALL MISSIONS OPEN FOR TESTING', como], GRIS)
    y += 4
    escribir([`CLEARED ${m.prog?.cuenta ?? 0}/${m.prog?.total ?? 0}`], GRIS)
  } else if (n.mision) {
    const { mision } = n
    y = 50
    escribir(mision.titulo.slice(0, 2), CLARO)
    y += 3
    const t = traducido(mision, P.ancho)
    if (t?.lienzos) {
      for (const cv of t.lienzos) {
        if (!cv) continue
        // Pictures aren't cut: at `y` 170 one of height 17 would end at 187, past 186, so it and
        // those after it are left out.
        if (y + cv.height > P.lienzo) break
        x.drawImage(cv, P.x, y)
        y += cv.height + 1
      }
    } else
      escribir(
        (t?.texto ?? mision.texto).filter(l => l.trim() !== ''),
        GRIS,
      )
    y += 3
    if (mision.limite > 0) {
      fuente.texto(x, `LIMIT ${tiempoTexto(mision.limite)}`, P.x, y, GRIS)
      y += 10
    }
    // The ranking is asked for only when the mission can be played; null counts as an empty one.
    for (const [i, r] of (mision.jugable ? (m.op.record(mision) ?? []) : []).entries()) {
      if (y > 172) break
      fuente.texto(
        x,
        `${['1st', '2nd', '3rd'][i]} ${tiempoTexto(Math.abs(r.t))}`,
        P.x,
        y,
        r.def ? MARRON : NARANJA,
      )
      y += RENGLON
    }
    // A shut mission says so first, even if it couldn't be played when open.
    if (!n.abierta) pie('LOCKED')
    else if (!mision.jugable) pie('SOON')
  } else {
    escribir([n.texto], CLARO)
    y += 4
    escribir([`MISSIONS ${n.n}`], GRIS)
    y += 1
    escribir([`PLAYABLE ${n.jugables}`], n.jugables > 0 ? VERDE : OSCURO)
    if (!n.abierta) pie('LOCKED')
  }
}
