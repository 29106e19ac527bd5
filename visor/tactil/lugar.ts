// Where the menu triggers stand in landscape: below the HUD on their side, or beside the control below them; and how
// much height the HUD leaves that control.
import { CAJA_HUD, RADAR, VIDA_HUD } from '../hud'

export interface Caja {
  x: number
  y: number
  w: number
  h: number
}

export type Tamaño = Pick<Caja, 'w' | 'h'>

/** What the touch controller reads of the HUD's layout record; corners in HUD units. */
export interface DisposicionHud {
  /** Changes with the layout. */
  clave: string
  /** CSS pixels of a HUD unit. */
  kcss: number
  vida: readonly number[]
  radar: readonly number[]
  item: readonly number[]
  arma: readonly number[]
}

export interface Margenes {
  t: number
  r: number
  b: number
  l: number
}

/** Height of a box whose list opens below it: all that there is; HUD units. */
const ABIERTA = 9999

/** What the HUD covers, in CSS pixels; `abierta`: with the lists of items and weapons. */
export function cajasHud(d: DisposicionHud, abierta: boolean): Caja[] {
  const k = d.kcss
  const caja = ([x = 0, y = 0]: readonly number[], dx: number, dy: number, w: number, h: number): Caja => ({
    x: (x + dx) * k,
    y: (y + dy) * k,
    w: w * k,
    h: h * k,
  })
  const alto = abierta ? ABIERTA : CAJA_HUD.h
  return [
    caja(d.vida, -1, -1, VIDA_HUD.w + 1, VIDA_HUD.h),
    caja(d.radar, -1, -1, RADAR.w + 2, RADAR.h + 2),
    caja(d.item, -4, 0, CAJA_HUD.w + 4, alto),
    caja(d.arma, 0, 0, CAJA_HUD.w + 4, alto),
  ]
}

/** From the edge; below a HUD piece; beside a control. */
const MARGEN = 14
const BAJO_HUD = 6
const AL_LADO = 10

const orilla = (izquierda: boolean, w: number, ventana: Tamaño, { l, r }: Margenes): number =>
  izquierda ? l + MARGEN : ventana.w - r - MARGEN - w

/** Where the HUD ends above a control of that width on that side, CSS pixels. */
export function techo(
  izquierda: boolean,
  w: number,
  hud: readonly Caja[],
  ventana: Tamaño,
  seguro: Margenes,
): number {
  const x = orilla(izquierda, w, ventana, seguro)
  // Its boxes may also stand at the foot of the window.
  const encima = hud.filter(c => c.x < x + w && c.x + c.w > x && c.y < ventana.h * 0.6)
  return Math.max(0, ...encima.map(c => c.y + c.h)) + BAJO_HUD
}

/** Top-left corner of a trigger of size w × h. `debajo` is the stick or the diamond on the same side. */
export function lugarGatillo(
  izquierda: boolean,
  { w, h }: Tamaño,
  debajo: Caja,
  hud: readonly Caja[],
  ventana: Tamaño,
  seguro: Margenes,
): { x: number; y: number } {
  const x = orilla(izquierda, w, ventana, seguro)
  const y = Math.max(seguro.t + 10, techo(izquierda, w, hud, ventana, seguro))
  if (y + h <= debajo.y - 2) return { x, y }
  const p = {
    x: izquierda ? debajo.x + debajo.w + AL_LADO : debajo.x - AL_LADO - w,
    y: Math.max(seguro.t + 10, debajo.y),
  }
  // Further in, where a list would open over it: the second tap would choose something else.
  for (const c of hud)
    if (c.x < p.x + w && c.x + c.w > p.x && c.y < p.y + h && c.y + c.h > p.y)
      p.x = izquierda ? c.x + c.w + BAJO_HUD : c.x - BAJO_HUD - w
  return p
}
