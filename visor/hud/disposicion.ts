// Where each piece of the 2D display goes: one record that every drawer shares, in units of a 320 × 240
// screen. A unit is a whole number of device pixels wherever the window allows it.
import { guardar, interruptores, leer } from '../comun/preferencias'
import { limitar } from '../comun/unidades'

const W0 = 320
const H0 = 240
/** Height that the page gives the MENU and radio buttons, CSS pixels. */
export const BOTON_ALTO = 34
/** Width and height of the radar in units. */
export const RADAR = { w: 69, h: 52 }
/** The same of LIFE, with the air below it, and of a box of item or weapon. */
export const VIDA_HUD = { w: 130, h: 24 } as const
export const CAJA_HUD = { w: 51, h: 29 } as const
/** A cell of the open lists, with the gap before it. */
export const CASILLA = 56
const CLAVE = 'hw_hud'

export const MODOS_HUD = { original: 'Original', adaptado: 'Adaptado' } as const
export type ModoHud = keyof typeof MODOS_HUD
type Punto = [x: number, y: number]

/** Places are in units from the window's corner unless a line says otherwise. */
export interface Disposicion {
  /** Changes whenever the layout does; empty forces a new one. */
  clave: string
  modo: ModoHud
  tactil: boolean
  dpr: number
  /** Window in CSS pixels. */
  iw: number
  ih: number
  /** Device pixels per unit. */
  kd: number
  /** CSS pixels per unit. */
  kcss: number
  /** Window in units. */
  W: number
  H: number
  /** The 320 × 240 frame, in the mode that has one. */
  marco: [x: number, y: number, w: number, h: number] | null
  vida: Punto
  /** Units from LIFE to what stands beside it: longer bars are drawn to this length. */
  largoVida: number
  radar: Punto
  item: Punto
  arma: Punto
  /** The rotating menus open downwards. */
  abreAbajo: boolean
  /** CSS pixels. */
  botonMenu: { x: number; y: number; alto: number }
  /** Notices on a phone: upper edge and greatest width, in the middle of the window; CSS pixels. */
  avisos: { y: number; ancho: number }
  /** Where the LIFE bar is in its frame right now: 16 at rest, less while it slides. */
  vidaY: number
  /** Origin in CSS pixels for bars that move with LIFE. */
  origenJefes: Punto
  /** Page clock (ms) until which somebody else's bars keep LIFE shown. */
  jefeHasta: number
}

const d: Disposicion = {
  clave: '',
  modo: 'original',
  tactil: false,
  dpr: 1,
  iw: W0,
  ih: H0,
  kd: 1,
  kcss: 1,
  W: W0,
  H: H0,
  marco: [0, 0, W0, H0],
  vida: [16, 16],
  largoVida: 215,
  radar: [235, 16],
  item: [16, 184],
  arma: [256, 184],
  abreAbajo: false,
  botonMenu: { x: 15, y: 40, alto: BOTON_ALTO },
  avisos: { y: 0, ancho: W0 },
  vidaY: 16,
  origenJefes: [0, 0],
  jefeHasta: 0,
}

let modo: ModoHud | null = null
let tactil: boolean | null = null
let sonda: HTMLElement | null = null
/** Insets of notches and rounded corners, CSS pixels. */
const seguras = { t: 0, r: 0, b: 0, l: 0, clave: '' }

function esTactil(): boolean {
  if (tactil === null)
    try {
      tactil = interruptores.has('tactil') || matchMedia('(pointer: coarse)').matches
    } catch {
      tactil = false
    }
  return tactil
}

const esModo = (m: string | null): m is ModoHud => m === 'original' || m === 'adaptado'

/** The player has chosen one. */
export const hayModoHud = (): boolean => esModo(leer(CLAVE))

export function modoHud(): ModoHud {
  if (!modo) {
    const m = leer(CLAVE)
    modo = esModo(m) ? m : esTactil() ? 'adaptado' : 'original'
  }
  return modo
}

export function ponerModoHud(m: string): void {
  if (!esModo(m)) return
  modo = m
  d.clave = ''
  guardar(CLAVE, m)
  if (typeof dispatchEvent === 'function') dispatchEvent(new CustomEvent('hud-modo', { detail: m }))
}

export function configurarHud(opc: { tactil?: boolean }): void {
  if (opc.tactil === undefined) return
  tactil = opc.tactil
  d.clave = ''
}

/** Corner and size of what somebody else draws over the display, CSS pixels. */
export type CajaAjena = readonly [x: number, y: number, w: number, h: number]
let ajena: CajaAjena | null = null

/** The menu's button and notices keep clear of this. */
export function reservarHud(caja: CajaAjena | null): void {
  if (caja?.join() === ajena?.join()) return
  ajena = caja
  d.clave = ''
}

/** The menu's button, a little apart from what lies there. */
const FILA = { ancho: 96, aire: 14 } as const

/** Below it, unless there is room beside it. */
export function esquivar(b: { x: number; y: number; alto: number }, [x, y, w, h]: CajaAjena): void {
  const { ancho, aire } = FILA
  if (b.x < x + w && b.x + ancho > x && b.y < y + h + aire && b.y + b.alto > y) b.y = Math.ceil(y + h + aire)
}

function medirSeguras(): void {
  if (!sonda) {
    if (!document.body) return
    sonda = document.createElement('div')
    sonda.style.cssText =
      'position:fixed;left:0;top:0;width:0;height:0;visibility:hidden;pointer-events:none;padding:' +
      ['top', 'right', 'bottom', 'left'].map(l => `env(safe-area-inset-${l}, 0px)`).join(' ')
    document.body.append(sonda)
    addEventListener('resize', () => {
      seguras.clave = ''
      d.clave = ''
    })
  }
  const e = getComputedStyle(sonda)
  seguras.t = Number.parseFloat(e.paddingTop) || 0
  seguras.r = Number.parseFloat(e.paddingRight) || 0
  seguras.b = Number.parseFloat(e.paddingBottom) || 0
  seguras.l = Number.parseFloat(e.paddingLeft) || 0
  seguras.clave = [seguras.t, seguras.r, seguras.b, seguras.l].join()
}

/** Calls after which the window is measured again, whether or not the browser has told of a change. */
const MIDE = 60
let llamadas = 0

/**
 * The shared record. Cheap to call at any time: it is worked out again only after a change, and the browser is seldom
 * asked for the window's size, which takes longer than all the rest.
 */
export function disposicionHud(): Disposicion {
  if (d.clave && ++llamadas % MIDE) return d
  if (typeof window === 'undefined' || !window.innerWidth) return d
  const { innerWidth: iw, innerHeight: ih } = window
  const dpr = Math.min(3, window.devicePixelRatio || 1)
  if (d.clave && iw === d.iw && ih === d.ih && dpr === d.dpr) return d
  if (!seguras.clave) medirSeguras()
  repartir(d, iw, ih, dpr, modoHud(), esTactil(), seguras)
  if (ajena) esquivar(d.botonMenu, ajena)
  ponerAvisos(d, seguras.t, ajena)
  d.clave = [iw, ih, dpr, d.modo, d.tactil, seguras.clave, ajena].join('|')
  return d
}

/** Fills the record for a window; pure, so that it can be tested. */
export function repartir(
  o: Disposicion,
  iw: number,
  ih: number,
  dpr: number,
  m: ModoHud,
  dedo: boolean,
  s: { t: number; r: number; b: number; l: number },
): void {
  const exacta = Math.min(iw / W0, ih / H0) * dpr
  let kd = Math.max(1, Math.floor(exacta + 1e-6))
  // In a small window the next whole step down would be far too small.
  if (kd < 0.8 * exacta) kd = Math.max(1, exacta)
  const enTelefono = m === 'adaptado' && dedo
  if (enTelefono) kd = Math.max(1, Math.floor(limitar(Math.min(iw, ih) / 195, 1.25, 3) * dpr + 1e-6))
  const k = kd / dpr
  Object.assign(o, { modo: m, tactil: dedo, dpr, iw, ih, kd, kcss: k, W: iw / k, H: ih / k })
  /** On a whole device pixel, so that edges stay sharp. */
  const en = (x: number, y: number): Punto => [Math.round(x * kd) / kd, Math.round(y * kd) / kd]
  const [sl, st, sr, sb] = [s.l / k, s.t / k, s.r / k, s.b / k]
  o.marco = null
  o.abreAbajo = enTelefono
  if (m === 'original') {
    const [x, y] = en((iw / k - W0) / 2, (ih / k - H0) / 2)
    o.marco = [x, y, W0, H0]
    o.vida = [x + 16, y + 16]
    o.radar = [x + 235, y + 16]
    o.item = [x + 16, y + 184]
    o.arma = [x + 256, y + 184]
  } else if (enTelefono) {
    // The touch controls hold the lower corners: everything else goes to the top.
    o.vida = en(sl + 11, st + 10)
    o.radar = en(o.W - sr - 10 - RADAR.w - 1, st + 11)
    o.item = en(sl + 14, o.vida[1] + 24 + BOTON_ALTO / k + 6)
    o.arma =
      ih >= iw
        ? en(o.W - sr - 10 - CAJA_HUD.w, o.radar[1] + RADAR.h + 7)
        : en(o.radar[0] - 1 - 6 - CAJA_HUD.w, o.radar[1] - 1)
  } else {
    o.vida = en(sl + 16, st + 16)
    o.radar = en(o.W - sr - 16 - RADAR.w, st + 16)
    o.item = en(sl + 16, o.H - sb - 56)
    o.arma = en(o.W - sr - 64, o.H - sb - 56)
  }
  // Beside the weapon's box its open list begins.
  const alLadoVida = enTelefono && iw > ih ? o.arma[0] - CASILLA : o.radar[0]
  o.largoVida = Math.floor(alLadoVida - o.vida[0]) - 4
  const alLado = !dedo && o.marco !== null && o.marco[0] * k >= 150
  o.botonMenu.x = Math.round(alLado ? 12 + s.l : (o.vida[0] - 1) * k)
  o.botonMenu.y = Math.round(alLado ? 12 + s.t : (o.vida[1] + 24) * k)
}

/** What the fuel beside the weapon's box takes, units. */
const COMBUSTIBLE = 9
/**
 * The sign of a call in an upright window: where it begins, CSS pixels, and its height as part of the width; and the part
 * of any other window's height at which it ends.
 */
const LLAMADA = { y: 124, alto: 0.29, acostada: 0.38 } as const
/** The buttons of menu and radio side by side, CSS pixels. */
const BOTONES = 180
/** CSS pixels: of a narrower notice hardly anything fits on a line, a wider one is hard to read. */
const AVISO = { min: 200, max: 560, aire: 6 } as const

/** Between LIFE and the weapon's box, where there is room: below them is the picture, and the sign of a call. */
function ponerAvisos(o: Disposicion, arriba: number, ajeno: CajaAjena | null): void {
  const { iw, ih, kcss: k, vida, radar, item, arma, botonMenu, avisos } = o
  /** Width in the middle of the window that leaves both sides free, CSS pixels. */
  const entre = (izq: number, der: number) => 2 * Math.min(iw / 2 - izq, der - iw / 2) - AVISO.aire
  // Otherwise the boxes stand below, and LIFE only shows when it changes.
  const bajoArma = o.abreAbajo ? (arma[1] + CAJA_HUD.h) * k : 0
  const finVida = o.abreAbajo ? (vida[0] + Math.min(VIDA_HUD.w, o.largoVida)) * k : 0
  const izquierda = Math.max(finVida, botonMenu.x + BOTONES, ajeno ? ajeno[0] + ajeno[2] : 0)
  avisos.y = arriba
  avisos.ancho = entre(izquierda, o.abreAbajo ? (arma[0] - COMBUSTIBLE) * k : iw)
  if (ih >= iw) {
    avisos.y = Math.max(LLAMADA.y + LLAMADA.alto * iw + arriba, bajoArma + AVISO.aire)
    avisos.ancho = iw * 0.86
  } else if (avisos.ancho < AVISO.min && ajeno) {
    // A practice room's clock stands beside it, its briefing below.
    avisos.y = bajoArma + 2 * AVISO.aire
    avisos.ancho = entre(ajeno[0] + ajeno[2], iw)
  } else if (avisos.ancho < AVISO.min) {
    const bajo = Math.max(botonMenu.y + botonMenu.alto, bajoArma) + 2 * AVISO.aire
    avisos.y = Math.max(bajo, LLAMADA.acostada * ih)
    avisos.ancho = entre((item[0] + CAJA_HUD.w) * k, (radar[0] - 1) * k)
  }
  avisos.ancho = Math.floor(limitar(avisos.ancho, AVISO.min, AVISO.max))
}

/** Encounter bars are drawn at frame places: this origin makes them slide with LIFE. */
export function actualizarOrigenJefes(o: Disposicion): void {
  o.origenJefes[0] = (o.vida[0] - 16) * o.kcss
  o.origenJefes[1] = (o.vida[1] - 16 + o.vidaY - 16) * o.kcss
}
