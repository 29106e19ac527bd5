// The page layer over a scene's picture: cinema bars, captions, sights, subtitles. Each part is laid out and drawn
// anew only when something has changed, at the screen's own resolution.
import { decir } from '../idioma'
import { FILTRO_ANTIPARRAS } from '../inventario'
import type { Demo } from './demo'
import { PLENO } from './efectos'
import { ASPECTO, COLUMNAS, FILAS, LIBRE } from './encuadre'
import { dibujarMira } from './mira'
import { mostrarSubtitulo } from './subtitulos'
import type { Caja, OpcionesTelop, Telop } from './tipos'

/**
 * A screen that reports a ratio of 4 still gets a caption canvas of only three pixels per page
 * pixel, which bounds its memory and drawing time.
 */
const MAX_DPR = 3
/** Frames after which captions are drawn once more: a better picture of them may have come. */
const REPASO = 15

/** Where things lie, in page pixels: `sy`, `tx` a row and a column of the frame; `gx`, `oy` its corner in the box. */
export interface Medidas {
  caja: Caja
  cine: boolean
  barras: boolean
  sy: number
  oy: number
  gx: number
  tx: number
  /** Subtitles: size of the letters, distance from the bottom, least height. */
  letra: number
  pie: number
  minimo: number
}

export interface Capa {
  raiz: HTMLElement
  cuadro: HTMLElement
  lienzoM: HTMLCanvasElement
  arriba: HTMLElement
  abajo: HTMLElement
  telops: HTMLElement
  lienzoT: HTMLCanvasElement
  sub: HTMLElement
  carga: HTMLElement
  ayuda: HTMLElement
  boton: HTMLButtonElement
  imgs: Map<string, HTMLImageElement>
  /**
   * What `disponer` laid out last. The caption drawing takes its offsets and scales from here, so
   * the layout has to come first in a frame.
   */
  caja: Medidas
  /** Version of the subtitle that stands there. */
  dicho: number
  /**
   * What the caption canvas shows, as text; empty means that it is blank.
   */
  firmaT: string
  firmaM: string
}

const SIN_MEDIR: Readonly<Medidas> = {
  caja: { x: 0, y: 0, w: 0, h: 0 },
  cine: false,
  barras: false,
  sy: 0,
  oy: 0,
  gx: 0,
  tx: 0,
  letra: 0,
  pie: 0,
  minimo: 0,
}

const LLENA = 'position:absolute;inset:0;width:100%;height:100%;'
const BARRA = 'position:absolute;left:0;right:0;background:#000;'
const CHICA = 'position:absolute;font:13px ui-monospace,Menlo,Consolas,monospace;color:#cfd3cf;'
const HUMANISTA = '"Trebuchet MS",Verdana,Arial,sans-serif'
const BORDE = '-1px 0 #000,1px 0 #000,0 -1px #000,0 1px #000'

/**
 * Builds the elements once, hidden. None but the root has a z-index, so the order of creation is
 * the order of stacking: sights lowest, then bars, captions and subtitles. The root lets pointer
 * events through; only the button takes them.
 */
export function armarCapa(demo: Demo): Capa {
  const crear = <K extends 'div' | 'canvas' | 'button'>(tipo: K, padre: HTMLElement | null, css: string) => {
    const e = document.createElement(tipo)
    e.style.cssText = css
    padre?.append(e)
    return e
  }
  const raiz = crear(
    'div',
    demo.o.overlay ?? document.body,
    'all:initial;position:fixed;inset:0;z-index:40;visibility:hidden;pointer-events:none;' +
      'user-select:none;-webkit-user-select:none;touch-action:none;',
  )
  const cuadro = crear('div', raiz, 'position:absolute;overflow:hidden;')
  const lienzoM = crear('canvas', cuadro, `${LLENA}image-rendering:pixelated;display:none;`)
  const arriba = crear('div', cuadro, `${BARRA}top:0;height:0;`)
  const abajo = crear('div', cuadro, `${BARRA}bottom:0;height:0;`)
  const telops = crear('div', cuadro, LLENA)
  const lienzoT = crear('canvas', telops, LLENA)
  const sub = crear(
    'div',
    cuadro,
    'position:absolute;left:4%;right:4%;display:none;flex-direction:column;justify-content:flex-end;' +
      `align-items:center;text-align:center;white-space:pre-line;color:#e8e8e8;font-family:${HUMANISTA};` +
      'line-height:1.2;letter-spacing:0.02em;',
  )
  const carga = crear('div', raiz, `${CHICA}right:14px;bottom:12px;display:none;`)
  const ayuda = crear('div', raiz, `${CHICA}right:14px;top:12px;opacity:0;transition:opacity 0.6s;`)
  ayuda.style.textShadow = BORDE
  const boton = crear(
    'button',
    raiz,
    `${CHICA}display:none;pointer-events:auto;padding:12px 16px;background:#000b;border:1px solid #cfd3cf88;` +
      'border-radius:4px;cursor:pointer;letter-spacing:0.06em;' +
      'top:calc(14px + env(safe-area-inset-top));right:calc(14px + env(safe-area-inset-right));',
  )
  return {
    ...{ raiz, cuadro, lienzoM, arriba, abajo, telops, lienzoT, sub, carga, ayuda, boton },
    imgs: new Map(),
    caja: { ...SIN_MEDIR },
    dicho: -1,
    firmaT: '',
    firmaM: '',
  }
}

/** Places box, bars and subtitles where the picture lies now. */
function disponer(demo: Demo, ui: Capa): void {
  const b = demo._caja ?? demo.caja(innerWidth, innerHeight)
  const { yT, hW } = demo._ventana ?? { yT: LIBRE.desde, hW: LIBRE.filas }
  const cine = demo.modo === 'cine'
  const barras = demo.barras && !cine
  // In cinema mode the box's height holds just the window's rows, otherwise the whole frame.
  const sy = b.h / (cine ? hW : FILAS)
  const u = ui.caja
  const c = u.caja
  const igual = c.x === b.x && c.y === b.y && c.w === b.w && c.h === b.h
  // Avoids style changes on every frame. A new scale counts once it would shift the window's far
  // edge by a tenth of a row or more; the initial `sy` of 0 therefore leads to a first layout.
  if (igual && u.cine === cine && u.barras === barras && Math.abs(u.sy - sy) * hW < 0.1 * sy) return
  Object.assign(c, b)
  u.cine = cine
  u.barras = barras
  u.sy = sy
  // A cinema window cuts rows off the top, so the frame's corner lies above the box: from row
  // 22.44 on, 163.12 rows in a box 1080 high give an `sy` of 6.62 and an `oy` of about -148.6.
  u.oy = cine ? -yT * sy : 0
  const modo = demo.modo
  // Width that the frame's columns take within the box; the rest is split evenly to both sides
  // through `gx`.
  const gw = cine
    ? Math.min(b.w, FILAS * sy * ASPECTO)
    : modo === 'llenar'
      ? Math.min(b.w, b.h * ASPECTO)
      : b.w
  u.gx = (b.w - gw) / 2
  u.tx = gw / COLUMNAS
  // The width sets a limit in cinema mode, and 14 pixels are the least. With `sy` 6.62 and a box
  // 1920 wide, the smaller of 50 and 56 gives 50; a box 390 wide allows 11, which is raised to 14.
  u.letra = cine
    ? Math.max(14, Math.min(Math.round(9.5 * sy * 0.8), Math.round(b.w / 34)))
    : Math.max(11, Math.round(9.5 * sy))
  u.pie = Math.round((cine ? 6 : 4) * sy)
  u.minimo = cine ? 0 : Math.round(32 * sy)

  const { style } = ui.cuadro
  style.left = `${b.x}px`
  style.top = `${b.y}px`
  style.width = `${b.w}px`
  style.height = `${b.h}px`
  // The bars cover the rows outside `LIBRE`. In cinema mode both shrink to zero.
  ui.arriba.style.height = `${barras ? Math.round(LIBRE.desde * sy) : 0}px`
  ui.abajo.style.height = `${barras ? Math.round((FILAS - LIBRE.desde - LIBRE.filas) * sy) : 0}px`
  ui.sub.style.fontSize = `${u.letra}px`
  ui.sub.style.textShadow = cine ? `${BORDE},0 0 4px #000,0 0 9px #000` : BORDE
  demo._subNormal()
  ui.sub.style.display = 'none'
}

/** A caption's picture, asked for at its first use. */
function imagen(demo: Demo, ui: Capa, png: string | null): HTMLImageElement | null {
  // One element per path, kept in `imgs`. It is handed out at once, mostly before it has loaded,
  // so whoever draws it has to ask `cargada`.
  if (!png) return null
  let img = ui.imgs.get(png)
  if (!img) {
    img = new Image()
    img.src = demo.base + png
    ui.imgs.set(png, img)
  }
  return img
}

/**
 * A picture that failed to load is `complete` too; only its width of 0 tells it apart.
 */
const cargada = (img: HTMLImageElement | null | undefined): img is HTMLImageElement =>
  !!img?.complete && img.naturalWidth > 0

/** The texture as it is. */
function telopSimple(x: CanvasRenderingContext2D, _png: string, o: OpcionesTelop): boolean {
  // Drawing nothing is fine here: the signature changes when the picture arrives, and the captions
  // are drawn again.
  if (!cargada(o.img)) return false
  x.globalAlpha = o.alfa
  x.drawImage(o.img, o.x, o.y, o.w * o.kx, o.h * o.ky)
  x.globalAlpha = 1
  return true
}

const seVe = (t: Telop) => t.visible && t.png !== null

/** Changes with what the captions look like; empty without any. */
export function firmaTelops(demo: Demo): string {
  const { _ui: ui } = demo
  if (!ui || !demo._telops.some(seVe)) return ''
  // Grows by one every `REPASO` frames, at 15, 30 and so on, which forces a new drawing even if no
  // caption has changed.
  let firma = `${Math.floor(demo.cuadro / REPASO)}`
  // The shade is capped as in the drawing, so values above `PLENO` cause no needless redraw.
  // `imagen` also starts the download here, and the loaded flag brings a redraw once it is done.
  for (const t of demo._telops)
    if (seVe(t))
      firma += `|${t.png} ${t.png2} ${t.x} ${t.y} ${Math.min(PLENO, t.shade)} ${cargada(imagen(demo, ui, t.png))}`
  return firma
}

export type LugarTelops = Pick<OpcionesTelop, 'x' | 'y' | 'kx' | 'ky'>

/** Draws them on a canvas where the frame's corner is at (x, y) and its pixel measures `kx` by `ky`. */
export function pintarTelops(demo: Demo, en: CanvasRenderingContext2D, { x, y, kx, ky }: LugarTelops): void {
  const { _ui: ui } = demo
  if (!ui) return
  // The host's own drawing function replaces the plain one, and is handed the shadow's picture as
  // well.
  const dibujar = demo.o.dibujarTelop ?? telopSimple
  for (const t of demo._telops) {
    if (!t.visible || !t.png) continue
    dibujar(en, t.png, {
      x: x + t.x * kx,
      y: y + t.y * ky,
      kx,
      ky,
      alfa: Math.min(PLENO, t.shade) / PLENO,
      img: imagen(demo, ui, t.png),
      w: t.w,
      h: t.h,
      sombra: t.png2,
      imgSombra: imagen(demo, ui, t.png2),
      w2: t.w2,
      h2: t.h2,
    })
  }
}

function dibujarTelops(demo: Demo, ui: Capa): void {
  const puestos = firmaTelops(demo)
  // Nothing to show and nothing standing there. If captions have just gone, the code runs on with
  // an empty signature and clears the canvas once.
  if (!puestos && !ui.firmaT) return
  const { caja: b, gx, oy, tx, sy } = ui.caja
  const dpr = Math.min(MAX_DPR, devicePixelRatio || 1)
  const w = Math.max(1, Math.round(b.w * dpr))
  const h = Math.max(1, Math.round(b.h * dpr))
  // Size and place belong to the signature, since a moved or resized box needs a new drawing as
  // much as a changed caption.
  const firma = puestos && `${w} ${h} ${gx} ${oy} ${tx} ${sy} ${puestos}`
  if (firma === ui.firmaT) return
  ui.firmaT = firma
  const { lienzoT } = ui
  const x = lienzoT.getContext('2d')
  if (!x) return
  // Setting a canvas's size reallocates and clears it even when the value is the same.
  if (lienzoT.width !== w || lienzoT.height !== h) {
    lienzoT.width = w
    lienzoT.height = h
  }
  x.clearRect(0, 0, w, h)
  // Page pixels become canvas pixels here: a box 390 wide at a ratio of 3 is 1170 across.
  pintarTelops(demo, x, { x: gx * dpr, y: oy * dpr, kx: tx * dpr, ky: sy * dpr })
}

const FILTRO = { ...FILTRO_ANTIPARRAS, gris: 'grayscale(1)', sepia: 'sepia(0.9)' } as const

/** Sets the picture's filter; null gives the host its own back. */
export function filtroCanvas(demo: Demo, f: string | null): void {
  const { lienzo } = demo
  if (!lienzo || f === demo._filtro) return
  // The host's filter is noted only on the step away from null; later on it would be the scene's
  // own filter that is read.
  if (demo._filtro === null) demo._filtroHost = lienzo.style.filter
  lienzo.style.filter = f ?? demo._filtroHost
  demo._filtro = f
}

export function dibujarOverlay(demo: Demo, t: number): void {
  const ui = demo._ui
  if (!ui) return
  ui.raiz.style.visibility = 'visible'
  const { revelado } = demo
  // An empty string is not null: it takes the host's filter off for as long as the scene is drawn.
  demo._filtroCanvas(revelado ? FILTRO[revelado] : '')
  disponer(demo, ui)
  dibujarTelops(demo, ui)
  // A cut darkens them with the picture.
  const { _salida: salida } = demo
  // 0.25 s into a cut of 1 s leaves 0.75. Without a cut the inline value is removed, which makes
  // them opaque again.
  ui.telops.style.opacity = salida ? String(Math.max(0, 1 - salida.t / salida.dur)) : ''
  dibujarMira(demo, ui)
  mostrarSubtitulo(demo, ui, t)
}

export function limpiarOverlay(demo: Demo): void {
  // Comes before the check for a layer, because the filter sits on the picture's canvas and has to
  // go back even without one.
  demo._filtroCanvas(null)
  const ui = demo._ui
  if (!ui) return
  for (const e of [ui.sub, ui.carga, ui.boton, ui.lienzoM]) e.style.display = 'none'
  ui.ayuda.style.opacity = '0'
  ui.raiz.style.visibility = 'hidden'
  demo.subtitulo.callar()
  ui.imgs.clear()
  ui.lienzoT.getContext('2d')?.clearRect(0, 0, ui.lienzoT.width, ui.lienzoT.height)
  // Must go with the clearing: a kept signature could match the next captions, and the canvas
  // would stay blank.
  ui.firmaT = ''
  ui.firmaM = ''
}

export const CARGANDO = { en: 'LOADING…', es: 'CARGANDO…' }

export function mostrarCarga(demo: Demo, si: boolean): void {
  const ui = demo._ui
  if (!ui) return
  if (si) {
    // The root may still be hidden, since loading comes before the first drawn frame. Switching
    // the text off leaves the root as it is.
    ui.raiz.style.visibility = 'visible'
    ui.carga.textContent = decir(CARGANDO)
  }
  ui.carga.style.display = si ? 'block' : 'none'
}
