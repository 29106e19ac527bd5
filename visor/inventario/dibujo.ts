// Draws the boxes of what he holds, and the open menu. Only when something has changed.
import { IT, WP } from '../comun/equipo'
import { type Disposicion, disposicionHud } from '../hud'
import { NOMBRE_ARMA, NOMBRE_ITEM } from './datos'
import { esConsumo, maximoDe } from './estado'
import type { Inventario } from './inventario'
import { bases } from './lienzo'
import { MARCO, origenX, type Punto, posPanel, visibles } from './lugar'
import { type Casilla, type DibujoExtra, ESTADO_MENU, LADO, type Lado } from './tipos'

/** Icon by id. */
const ICONO_ARMA = [1, 3, 5, 10, 9, 8, 7, 6, 11, 4] as const
/**
 * The position is the item id, so the order must hold: ids 2, 3 and 4 share picture 17, ids 14 and
 * 15 share 21.
 */
const ICONO_ITEM = [
  14, 30, 17, 17, 17, 15, 16, 19, 18, 25, 32, 31, 12, 22, 21, 21, 23, 27, 26, 20, 28, 24, 29, 13,
] as const
const TERVIK_CALLADA = 2
const NO_SIRVE = 40
const HELADA = 48
/** Weapons with more rounds show no number. */
const CUENTA_MAX = 9999
const LINEA_NVG = 'rgba(0,16,0,.22)'
/** No icon reaches further out of its box. */
const ORILLA = 8

/**
 * One point for all calls: posPanel writes into it, so x and y must be read before the next call.
 */
const aqui: Punto = { x: 0, y: 0 }

/**
 * The early returns stand before `cambio`, because that call takes over the new values while it
 * compares them. While the canvas is hidden or the pictures are not ready, the signature stays
 * untouched and the difference is still found later.
 */
export function dibujar(inv: Inventario): void {
  const { lienzo, arte } = inv
  if (!lienzo || !arte.listo || lienzo.raiz.hidden) return
  const d = disposicionHud()
  const texto = inv.textoDescripcion()
  if (!cambio(inv, d, texto)) return
  const x = lienzo.empezar(d)
  const { width: W, height: H } = lienzo.cv
  const aparte = inv.aparte?.() ?? false
  if (!aparte) {
    if (inv.item === IT.NVG) {
      x.fillStyle = LINEA_NVG
      for (let y = 0; y < H; y += 2) x.fillRect(0, y, W, 1)
    }
    inv.dibujarTextos(x)
  }
  for (const L of inv.lados) {
    if (L.estado === ESTADO_MENU.cerrado) cajaCerrada(inv, x, L)
    else {
      inv.dibujarLista(x, L)
      inv.dibujarDescripcion(x, L, texto)
    }
  }
  // The loop variable hides the function of the same name: each extra paints here, after the boxes
  // and so over them.
  if (!aparte) for (const dibujar of inv.extras) dibujar(x, W, H)
  if (inv.abierto || inv.item === IT.NVG || enCualquierParte(inv)) lienzo.ceñir(0, H)
  else lienzo.ceñir(...renglon(inv, d))
  inv.acomodarTactil()
}

/** The rows of the closed boxes; empty when he holds nothing. */
function renglon({ arma, item }: Inventario, d: Disposicion): [y0: number, y1: number] {
  // With both boxes at y = 100 the rows run from 92 to 108 plus the height of the frame.
  const ys = bases(d).map(([, y]) => y)
  return arma < 0 && item < 0 ? [0, 0] : [Math.min(...ys) - ORILLA, Math.max(...ys) + MARCO.h + ORILLA]
}

/**
 * Forgetting the signature makes the next visible frame draw even if no value has changed
 * meanwhile. A repeated call with the same state leaves it alone, so it costs no new picture.
 */
export function ocultar(inv: Inventario, si: boolean): void {
  const raiz = inv.lienzo?.raiz
  if (!raiz || raiz.hidden === si) return
  raiz.hidden = si
  inv.firma.olvidar()
}

/** The other menu pushes the box off the screen. */
function cajaCerrada(inv: Inventario, x: CanvasRenderingContext2D, L: Lado): void {
  const puesto = (L.k === LADO.items ? inv.item : inv.arma) >= 0
  const p = posPanel(inv, L, 0, aqui)
  // With a menu open, this closed box belongs to the other side. It slides by a quarter of the
  // zoom, items to the left and weapons to the right: 32 at zoom 128, and at 256 it is no longer
  // drawn. With both closed, a blinking box shows at remainders 2 and 3 of its counter and is dark
  // at 0 and 1, whether or not something is held.
  if (inv.abierto) {
    if (!puesto || inv.zoom >= 256) return
    const lejos = Math.trunc(inv.zoom / 4)
    inv.panel(x, L, L.actual, p.x + (L.k === LADO.items ? -lejos : lejos), p.y)
  } else if (L.parpadeo > 0 ? (L.parpadeo & 3) > 1 : puesto) inv.panel(x, L, L.actual, p.x, p.y)
}

/** The chosen cell lies on top, the furthest below. */
export function dibujarLista(inv: Inventario, x: CanvasRenderingContext2D, L: Lado): void {
  const vistas = visibles(L)
  for (let i = vistas.length - 1; i >= 0; i--) {
    const p = posPanel(inv, L, vistas[i].pos, aqui)
    inv.panel(x, L, vistas[i], p.x, p.y)
  }
}

/** One cell, or a closed box. */
export function panel(
  inv: Inventario,
  x: CanvasRenderingContext2D,
  L: Lado,
  c: Casilla,
  px: number,
  py: number,
): void {
  const { tema } = inv.arte
  const ox = origenX(L, px)
  const { x: mx, w, h } = MARCO
  x.fillStyle = tema.marco
  x.fillRect(ox, py, 47, 1)
  x.fillRect(ox + mx, py, 14, 20)
  x.fillRect(ox + 45, py + 1, 2, 19)
  x.fillRect(ox + mx, py + 20, w, h - 20)
  x.fillStyle = c.pos === 0 && !c.cur ? tema.sel : tema.ventana
  // The window fits between the strips: 10 + 35 = 45, where the right one begins, and 1 + 19 = 20,
  // where the lower block begins.
  x.fillRect(ox + 10, py + 1, 35, 19)
  // Leaves before a negative id can reach the tables of names and pictures.
  if (c.id < 0) {
    inv.letra(x, ox + 46, py + 22, 'NO ITEM', 'texto', 1)
    return
  }
  if (L.k === LADO.armas) celdaArma(inv, x, c, ox, py)
  else celdaItem(inv, x, c, ox, py)
}

function celdaArma(inv: Inventario, x: CanvasRenderingContext2D, c: Casilla, ox: number, py: number): void {
  const { id, num } = c
  // The magazine is known for the weapon in hand alone, so only its own cell may show rounds in
  // place of the name.
  if (c.cur && id === inv.arma && inv.cargadorMax > 0) inv.cargadorBalas(x, ox + 45, py + 20)
  else inv.letra(x, ox + 46, py + 22, NOMBRE_ARMA[id] ?? '', 'texto', 1)
  const icono = id === WP.TERVIK && inv.silenciador === 0 ? TERVIK_CALLADA : ICONO_ARMA[id]
  inv.icono(x, icono, ox, py, c.pos === 0)
  if (num >= 0 && num <= CUENTA_MAX) inv.numero2(x, ox, py + 11, num, inv.armasMax[id])
  if (inv.armaDeshabilitada(id)) inv.icono(x, NO_SIRVE, ox - 2, py + 6, true)
}

/**
 * Consumables show count and maximum, the card its level, the bomb its number; other items show
 * none. For the card, `letra` answers where "LV." ends, and the digits start there. The marks come
 * last, so that they lie over the picture.
 */
function celdaItem(inv: Inventario, x: CanvasRenderingContext2D, c: Casilla, ox: number, py: number): void {
  const { id, num } = c
  inv.letra(x, ox + 46, py + 22, NOMBRE_ITEM[id] ?? '', 'texto', 1)
  inv.icono(x, ICONO_ITEM[id], ox, py, c.pos === 0)
  if (esConsumo(id)) inv.numero2(x, ox, py + 11, num, maximoDe(inv, id))
  else if (id === IT.CARD) inv.numero(x, inv.letra(x, ox, py + 14, 'LV.'), py + 12, num)
  else if (id === IT.TIMERBOMB) inv.numero(x, ox + 10, py + 10, num)
  if (inv.congeladas && (id === IT.RATION || id === IT.SORVAL)) inv.icono(x, HELADA, ox - 2, py + 6, true)
  if (inv.itemDeshabilitado(id)) inv.icono(x, NO_SIRVE, ox - 2, py + 6, true)
}

export function icono(
  inv: Inventario,
  x: CanvasRenderingContext2D,
  cual: number,
  px: number,
  py: number,
  claro: boolean,
): void {
  const i = inv.arte.iconos.get(cual)
  const img = claro ? inv.arte.claro : inv.arte.oscuro
  if (i && img) x.drawImage(img, i.u, i.v, i.w, i.h, px + i.ox, py + i.oy, i.w, i.h)
}

// ---------------------------------------------------------------- what the last picture showed

/** Compares the present values with those of the last frame, one after the other. */
export class Firma {
  /**
   * A value is known by its position alone, so each frame must pass the same values in the same
   * order.
   */
  private readonly vistos: (number | string)[] = []
  private i = 0
  private distinta = false

  ver(v: number | string): this {
    if (this.vistos[this.i] !== v) {
      this.vistos[this.i] = v
      this.distinta = true
    }
    this.i++
    return this
  }

  /** The next picture is drawn in any case. */
  olvidar(): void {
    // An empty list reads as undefined, which differs from any number or string.
    this.vistos.length = 0
  }

  /** True when a value was another one. */
  fin(): boolean {
    const { distinta } = this
    // Back to the first position; without this the next frame would be compared with the wrong
    // entries.
    this.i = 0
    this.distinta = false
    return distinta
  }
}

/**
 * An extra without `activo` counts as drawing; only a plain false takes it out.
 */
const dibuja = (e: DibujoExtra): boolean => e.activo?.() !== false

/** Something stands at a place of the stage, or covers the whole picture. */
const enCualquierParte = (inv: Inventario): boolean =>
  !inv.aparte?.() && (inv.textos.length > 0 || inv.fijos.size > 0 || inv.extras.some(dibuja))

/**
 * Whatever the picture depends on has to pass through here, or its change stays unseen until
 * something else changes. No comparison is cut short: all values must be taken over in the same
 * frame.
 */
function cambio(inv: Inventario, d: Disposicion, texto: string): boolean {
  const { firma: f, lados } = inv
  f.ver(d.clave).ver(texto)
  // What moves with the camera is drawn in every frame, and once more when it has gone.
  f.ver(enCualquierParte(inv) ? performance.now() : 0).ver(Number(inv.aparte?.() ?? false))
  f.ver(inv.menu).ver(inv.zoom).ver(inv.arma).ver(inv.item).ver(inv.cargador).ver(inv.cargadorMax)
  f.ver(inv.deshabilitadas).ver(inv.deshabilitados)
  // Seven switches in one number: crouched and without weapons gives 4 + 16 = 20. Chaff and
  // jamming share a bit, since they block the same weapon.
  f.ver(
    Number(inv.misilEnVuelo) |
      (Number(inv.chaff || inv.jamming) << 1) |
      (Number(inv.agachado) << 2) |
      (Number(inv.ducto) << 3) |
      (Number(inv.sinArmas) << 4) |
      (Number(inv.congeladas) << 5) |
      (Number(inv.silenciador === 0) << 6),
  )
  f.ver(inv.armasMax[inv.arma] ?? 0).ver(maximoDe(inv, inv.item))
  for (const L of lados) {
    f.ver(L.estado).ver(L.sel).ver(L.mov.n).ver(L.actual.id).ver(L.actual.num)
    // The 1 keeps a running blink apart from none: a counter of 4 gives 1, an ended one 0.
    f.ver(L.parpadeo > 0 ? 1 + (L.parpadeo & 3) : 0).ver(L.lista?.[L.sel]?.num ?? 0)
  }
  return f.fin()
}
