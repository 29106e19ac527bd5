// The radio on the page: its layer with the touch buttons, the banner of an incoming call, and the button that
// opens it on phones.
import './vocast.css'
import type { CanvasTexture, Mesh, MeshBasicMaterial, PlaneGeometry } from 'three'
import { pincelDe } from '../letras'
import { nombreDeBoton, P } from './botones'
import { bloqueada } from './entrante'
import { conectarTeclado } from './mando'
import { tocarMemoria } from './memoria'
import { senalar } from './pregunta'
import { ESTADO } from './tipos'
import { H, W } from './trazo'
import type { Vocast } from './vocast'

export interface Elementos {
  raiz: HTMLElement
  aviso: CanvasRenderingContext2D
  /** The button that the banner names. */
  avisado: string
  /** Only on touch devices. */
  boton: HTMLElement | null
}

/**
 * Each name serves three times: as the end of the CSS class, as the grid area, and as what
 * `v.boton` is told.
 */
const CONTROLES: readonly [nombre: string, rotulo: string][] = [
  ['izq', '◀'],
  ['arriba', '▲'],
  ['der', '▶'],
  ['abajo', '▼'],
  ['circulo', 'CALL ○'],
  ['cruz', '×'],
  ['select', 'EXIT'],
]

function elemento(tipo: string, clase: string, ...hijos: (Node | string)[]): HTMLElement {
  const e = document.createElement(tipo)
  e.className = clase
  e.append(...hijos)
  return e
}

/** Null outside a page. */
export function crearDOM(v: Vocast): Elementos | null {
  if (typeof window === 'undefined' || !v.canvas) return null
  const { op, canvas } = v
  const controles = CONTROLES.map(([nombre, rotulo]) => control(v, nombre, rotulo))
  const raiz = elemento('div', 'vocast-capa', canvas, elemento('div', 'vocast-mandos', ...controles))
  const aviso = pincelDe(W, H)
  aviso.canvas.className = 'vocast-aviso'
  // Both begin hidden; `mostrarCapa` shows the layer and `dibujarAviso` the banner.
  raiz.hidden = aviso.canvas.hidden = true
  const boton = op.botonTactil ? elemento('button', 'vocast-boton', 'VOCAST') : null
  if (boton) {
    boton.hidden = true
    boton.addEventListener('pointerdown', e => {
      e.preventDefault()
      v.abrir()
    })
  }
  const donde = op.contenedor ?? document.body
  donde.append(raiz, aviso.canvas)
  if (boton) donde.append(boton)
  tocarPantalla(v, canvas)
  conectarTeclado(v)
  addEventListener('resize', () => v.acomodar())
  return { raiz, aviso, avisado: '', boton }
}

/**
 * A touch button that holds its key for as long as the finger is down.
 */
function control(v: Vocast, nombre: string, rotulo: string): HTMLElement {
  const b = elemento('button', `vocast-${nombre}`, rotulo)
  b.style.gridArea = nombre
  b.addEventListener('pointerdown', e => {
    e.preventDefault()
    // With the pointer captured, a finger that slides off the button still reports its release
    // here, so the key can't stay stuck.
    b.setPointerCapture(e.pointerId)
    b.classList.add('on')
    v.boton(nombre, true)
  })
  const soltar = () => {
    // One release can fire both `pointerup` and `lostpointercapture`. The class tells whether the
    // key is still down, so that it goes up once.
    if (!b.classList.contains('on')) return
    b.classList.remove('on')
    v.boton(nombre, false)
  }
  for (const s of ['pointerup', 'pointercancel', 'lostpointercapture']) b.addEventListener(s, soltar)
  return b
}

/**
 * Points are in the screen's own pixels, not the page's. A touch at (100, 80) tunes left, (220,
 * 80) right and (160, 110) presses down; anywhere else on the dial calls.
 */
function enDial(_v: Vocast, x: number, y: number): number {
  if (y > 60 && y < 95) {
    if (x > 80 && x < 120) return P.LEFT
    if (x > 200 && x < 240) return P.RIGHT
  }
  return x > 120 && x < 200 && y > 100 && y < 125 ? P.DOWN : P.CIRCLE
}

/** What a touch at a point of the screen presses, page by page; on any other the call goes on. */
const AL_TOCAR: Record<number, ((v: Vocast, x: number, y: number) => number) | undefined> = {
  [ESTADO.dial]: enDial,
  [ESTADO.memoria]: tocarMemoria,
  [ESTADO.pregunta]: (v, _x, y) => {
    // The answer under the finger is marked first, so that the press which follows confirms that
    // one and not the one marked before.
    senalar(v, y)
    return P.CIRCLE
  },
}

/**
 * The whole screen acts as one button, whose meaning is settled where and when the touch begins.
 * `bit` keeps what went down, so the same key goes up even if the page has changed meanwhile.
 */
function tocarPantalla(v: Vocast, canvas: HTMLCanvasElement): void {
  let bit = 0
  canvas.addEventListener('pointerdown', e => {
    e.preventDefault()
    // A second finger takes over from the first, whose key must be let go before `bit` is
    // overwritten.
    if (bit) v.tecla(bit, false)
    const c = canvas.getBoundingClientRect()
    // The canvas is stretched by CSS, so the offset is scaled back: a touch halfway across gives W
    // / 2 at whatever size it is shown.
    const x = ((e.clientX - c.left) * W) / c.width
    const y = ((e.clientY - c.top) * H) / c.height
    // Pages without an entry press CIRCLE. A handler that answers 0 presses nothing, since `??`
    // lets 0 through.
    bit = AL_TOCAR[v.estado]?.(v, x, y) ?? P.CIRCLE
    if (bit) v.tecla(bit, true)
  })
  const soltar = () => {
    if (bit) v.tecla(bit, false)
    // Cleared so that a `pointerleave` after `pointerup` doesn't release the key again.
    bit = 0
  }
  for (const s of ['pointerup', 'pointercancel', 'pointerleave']) canvas.addEventListener(s, soltar)
}

// ---- Layout

/** What of the window the screen may take beside the touch buttons. */
const ARRIBA = 0.62
/**
 * Room for the buttons on either side when a touch screen lies flat: at 800 px wide a side takes
 * 192, at 1000 it stops at 200 and leaves 600 for the picture.
 */
const LADO = { px: 200, parte: 0.24 } as const
/** A whole scale is sharper; it is taken when the picture shrinks by no more than this. */
const ENTERA = 0.82

/**
 * Fits the screen into the window and must run again whenever that changes size. Touch devices
 * held upright give up height for the buttons, those held flat give up width.
 */
export function acomodar({ dom, canvas, op }: Vocast): void {
  if (!dom || !canvas) return
  const tactil = op.tactil || matchMedia('(pointer: coarse)').matches
  const alta = innerHeight > innerWidth
  dom.raiz.classList.toggle('tactil', tactil)
  dom.raiz.classList.toggle('alta', tactil && alta)
  const ancho = tactil && !alta ? innerWidth - 2 * Math.min(LADO.px, LADO.parte * innerWidth) : innerWidth
  const alto = tactil && alta ? innerHeight * ARRIBA : innerHeight
  let k = Math.min(ancho / W, alto / H)
  const entera = Math.floor(k)
  // A scale of 2.3 drops to 2, as 2 / 2.3 is 0.87; 2.6 stays, as 2 / 2.6 is only 0.77. Below 2
  // nothing is rounded, however near to 1 it is.
  if (entera >= 2 && entera / k > ENTERA) k = entera
  canvas.style.width = `${Math.round(W * k)}px`
  canvas.style.height = `${Math.round(H * k)}px`
  const margen = Math.max(8, (alto - H * k) / 2)
  // The empty string takes back the margin of an earlier upright layout once the device is turned.
  canvas.style.marginTop = tactil && alta ? `calc(${margen}px + env(safe-area-inset-top))` : ''
  // As large as the display's own pictures.
  const escala = Math.max(1, Math.min(innerWidth / W, innerHeight / 240)) * (tactil ? 1.25 : 1)
  dom.aviso.canvas.style.width = `${W * escala}px`
  dom.aviso.canvas.style.height = `${H * escala}px`
}

/**
 * The page's layer and the headset's panel are independent: either may be absent, and both follow
 * the same switch.
 */
export function mostrarCapa({ dom, malla }: Vocast, si: boolean): void {
  if (dom) dom.raiz.hidden = !si
  if (malla) malla.visible = si
}

// ---- Over the game

function mostrar(e: HTMLElement, si: boolean): void {
  // Writes to the page only when something changes, so it can be called again and again at little
  // cost.
  if (e.hidden === si) e.hidden = !si
}

export function verBoton(v: Vocast): void {
  const boton = v.dom?.boton
  // Without a `puedeAbrir` the answer is undefined, which allows it; only a plain false hides the
  // button.
  if (boton) mostrar(boton, !v.abierto && !bloqueada(v) && v.op.puedeAbrir?.() !== false)
}

export function mostrarBoton({ dom, entrante }: Vocast): void {
  // A frequency of 0 means that nobody is calling.
  dom?.boton?.classList.toggle('llama', entrante.freq !== 0)
}

export function dibujarAviso(v: Vocast): void {
  if (!v.dom) return
  const x = v.dom.aviso
  // While somebody speaks its button does nothing.
  const seVe = v.avisoVisible && v.entrante.freq !== 0 && !bloqueada(v)
  mostrar(x.canvas, seVe)
  if (!seVe) return
  const boton = nombreDeBoton(v, 'select')
  // The picture stays on its canvas while hidden, so it is drawn anew only when the button's name
  // differs from the last one drawn, as after a change of input device.
  if (v.dom.avisado === boton) return
  v.dom.avisado = boton
  x.clearRect(0, 0, W, H)
  if (v.img?.call) x.drawImage(v.img.call, 130, 49)
  v.textoChico(x, 160, 63, `PUSH ${boton}`, 'blanco', 2)
}

// ---- In the headset

export interface Biblioteca {
  /**
   * The imports from three above are types only; whoever wants the panel hands over the classes
   * themselves.
   */
  CanvasTexture: typeof CanvasTexture
  Mesh: typeof Mesh
  MeshBasicMaterial: typeof MeshBasicMaterial
  PlaneGeometry: typeof PlaneGeometry
  NearestFilter: CanvasTexture['magFilter']
  LinearFilter: CanvasTexture['minFilter']
  SRGBColorSpace: string
}

/** The screen as a panel, so many metres wide; hidden until the radio opens. */
export function panelVR(v: Vocast, lib: Biblioteca, ancho: number): Mesh | null {
  if (!v.canvas) return null
  const textura = new lib.CanvasTexture(v.canvas)
  textura.magFilter = lib.NearestFilter
  // Nearest keeps the pixels hard when the panel is close. The smaller sizes use a plain linear
  // filter, which needs no mipmaps, so none are built at each upload.
  textura.minFilter = lib.LinearFilter
  textura.colorSpace = lib.SRGBColorSpace
  textura.generateMipmaps = false
  v.usarTextura(textura)
  const material = new lib.MeshBasicMaterial({ map: textura, toneMapped: false })
  // The height follows from the width, so the picture keeps its proportions.
  v.malla = new lib.Mesh(new lib.PlaneGeometry(ancho, (ancho * H) / W), material)
  v.malla.name = 'vocast'
  v.malla.visible = false
  return v.malla
}

export function presentar({ abierto, textura, dom, estado }: Vocast): void {
  // A canvas texture is sent to the GPU only when flagged; a closed radio costs no upload.
  if (abierto && textura) textura.needsUpdate = true
  // From a call leads no way out but its end.
  if (abierto) dom?.raiz.classList.toggle('con-salida', estado === ESTADO.dial || estado === ESTADO.memoria)
}
