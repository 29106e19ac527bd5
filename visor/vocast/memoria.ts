// The list of known frequencies, eight at a time.
import type { Contacto } from '../vocast_zsl'
import { type LecturaPad, P } from './botones'
import { SE } from './sonidos'
import { GRIS, LETRA, PANEL, polilinea, triangulo } from './trazo'
import type { Vocast } from './vocast'

export interface PaginaMemoria {
  lista: readonly Contacto[]
  idx: number
  /** The first contact that shows. */
  top: number
  /** Held direction, and ticks until it moves again. */
  rep: number
  repN: number
  /** −1 opening, 1 closing, 0 still; `cont` 0 is open, 4 and more folded. */
  anim: number
  cont: number
  /** The chosen frequency, −1 for none. */
  sel: number
  /** The names that show, each in its cell. */
  nombres: HTMLCanvasElement | null
}

const CONTACTOS = 16
const VISIBLES = 8
/** Ticks until a held direction moves again: after the opening, the first move and the others. */
const REPITE = { alAbrir: 14, primera: 10, otra: 2 }
const PLEGADA = 4

/** Cell of a name on the board. */
const ANCHO = 96
const ALTO = 12

export function abrirMemoria(v: Vocast): void {
  const { lista, actual } = v.guion.memoria
  const m: PaginaMemoria = {
    lista: lista.slice(0, CONTACTOS),
    idx: Math.min(actual, Math.max(0, Math.min(lista.length, CONTACTOS) - 1)),
    top: 0,
    rep: 2,
    repN: REPITE.alAbrir,
    anim: -1,
    cont: PLEGADA,
    sel: 0,
    nombres: null,
  }
  while (m.idx >= m.top + VISIBLES) m.top += 2
  v.mem = m
  escribirNombres(v, m)
}

function escribirNombres({ tabMem }: Vocast, m: PaginaMemoria): void {
  tabMem.limpiar()
  m.lista.slice(m.top, m.top + VISIBLES).forEach(({ nombre }, i) => {
    tabMem.dibujar(nombre, (i % 2) * ANCHO, (i >> 1) * ALTO, 2)
  })
  m.nombres = tabMem.volcar()
}

export function moverMemoria(v: Vocast, d: number): void {
  const { mem: m } = v
  if (!m) return
  if (d) v.se(SE.RCURSOR)
  if (m.lista[m.idx + d]) m.idx += d
  if (m.idx < m.top) m.top -= 2
  else if (m.idx >= m.top + VISIBLES) m.top += 2
  escribirNombres(v, m)
}

/** Where the cells of the unfolded list stand. */
const CELDA = { x: 22, y: 133, w: 138, h: 20 } as const

/**
 * What a finger does there: a name that is touched is chosen first, whichever shone before; above and below the names the
 * list goes on. Elsewhere it means nobody.
 */
export function tocarMemoria(v: Vocast, x: number, y: number): number {
  const { mem: m } = v
  if (!m || m.cont > 0) return 0
  const fila = Math.floor((y - CELDA.y) / CELDA.h)
  const columna = Math.floor((x - CELDA.x) / CELDA.w)
  if (columna < 0 || columna > 1) return 0
  if (fila === -1) return P.UP
  if (fila === VISIBLES / 2) return P.DOWN
  const i = m.top + 2 * fila + columna
  if (fila < 0 || fila > VISIBLES / 2 || !m.lista[i]) return 0
  if (i !== m.idx) v.moverMemoria(i - m.idx)
  return P.CIRCLE
}

const rumbo = (status: number): number =>
  status & P.UP ? -2 : status & P.DOWN ? 2 : status & P.LEFT ? -1 : status & P.RIGHT ? 1 : 0

export function pasoMemoria(v: Vocast, { press, status }: LecturaPad): number {
  const { mem: m } = v
  if (!m) return -1
  const d = rumbo(status)
  if (d !== m.rep) {
    m.rep = d
    m.repN = REPITE.primera
    if (d) v.moverMemoria(d)
  } else if (d && --m.repN < 0) {
    m.repN = REPITE.otra
    v.moverMemoria(d)
  }
  const elegido = m.lista[m.idx]
  if (press & P.CIRCLE && elegido) {
    v.guion.memoria.marcar(elegido.freq)
    m.sel = elegido.freq
    m.anim = 1
    v.se(SE.SELECT)
  } else if (press & P.CROSS) {
    m.sel = -1
    m.anim = 1
    v.se(SE.CANCEL)
  }
  return m.anim === 0 && m.cont > PLEGADA ? m.sel : 0
}

/** The chosen name shines: its neighbours at three quarters, itself once and a half. */
const BRILLO = [-1, 0, 1].flatMap(dy => [-1, 0, 1].map(dx => ({ dx, dy, luz: dx || dy ? 0.75 : 1 })))
BRILLO.push({ dx: 0, dy: 0, luz: 0.5 })

export function dibujarMemoria(v: Vocast, x: CanvasRenderingContext2D): void {
  const { mem: m } = v
  if (!m) return
  if (m.cont === 0 && v.tiempo % 16 >= 5) {
    x.fillStyle = GRIS
    if (m.top > 0) triangulo(x, [155, 125, 160, 120, 165, 125])
    if (m.lista.length > m.top + VISIBLES) triangulo(x, [156, 212, 160, 216, 164, 212])
  }
  const paso = CELDA.h - 5 * m.cont
  for (let i = 0; i < VISIBLES; i++)
    casilla(v, x, m, i, CELDA.x + CELDA.w * (i % 2), CELDA.y + paso * (i >> 1))
  const fondo = 136 + 4 * paso
  x.fillStyle = PANEL
  polilinea(x, [75, 114, 16, 114, 16, fondo, 160, fondo])
  polilinea(x, [244, 114, 304, 114, 304, fondo, 160, fondo])
  m.cont += m.anim
  if (m.cont < 1 || m.cont > PLEGADA) m.anim = 0
}

function casilla(
  v: Vocast,
  x: CanvasRenderingContext2D,
  m: PaginaMemoria,
  i: number,
  X: number,
  Y: number,
): void {
  x.fillStyle = '#000'
  x.fillRect(X, Y, 138, 16)
  x.fillStyle = PANEL
  x.fillRect(X + 3, Y + 1, 35, 9)
  polilinea(x, [X + 1, Y + 12, X + 137, Y + 12])
  const contacto = m.lista[m.top + i]
  if (!contacto) return
  const cifras = String(contacto.freq).padStart(5, '0')
  v.textoChico(x, X + 4, Y + 3, cifras.slice(0, -2))
  v.textoChico(x, X + 24, Y + 3, cifras.slice(-2))
  x.fillStyle = LETRA
  x.fillRect(X + 22, Y + 6, 1, 2)
  const { nombres } = m
  if (!nombres) return
  const [sx, sy] = [(i % 2) * ANCHO, (i >> 1) * ALTO]
  const nombre = (dx: number, dy: number) =>
    x.drawImage(nombres, sx, sy, ANCHO, ALTO, X + 42 + dx, Y + dy, ANCHO, ALTO)
  x.globalCompositeOperation = 'lighter'
  if (m.top + i !== m.idx) nombre(0, 0)
  else
    for (const { dx, dy, luz } of BRILLO) {
      x.globalAlpha = luz
      nombre(dx, dy)
    }
  x.globalAlpha = 1
  x.globalCompositeOperation = 'source-over'
}
