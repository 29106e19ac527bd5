// The mouth of a duct. The view changes there, and with it what a direction means; but who holds a key or a stick
// wants to go on: it leads on the way it led, until it is let go or turned.
import { ducto } from '../../ducto'
import { enVR } from '../escena_base'
import { E, type Vista } from '../estado'
import { camaraJuegoActiva } from './vistas'

/** Turned further than this, a stick is held another way. */
const MISMO = Math.cos(Math.PI / 6)

/** What the player's step asks for: forward, right, and the heading of forward. */
interface Pedido {
  f: number
  s: number
  yaw: number
}

/** The direction held in the last step, and where it led. */
const antes = { f: 0, s: 0, rumbo: 0 }
/** The same as it was at the mouth; `yaw` and `vista` of the first step behind it. */
const boca = { f: 0, s: 0, rumbo: 0, yaw: 0, vista: 'primera' as Vista }
let guia = false
let dentro = false
let ojoDentro = false

/**
 * The game camera goes in and out a tick later than the player, or a hair further on: it still sees, or already sees,
 * through his eyes.
 */
export const ojoEnDucto = (): boolean => camaraJuegoActiva() && E.camJuego?.enDucto === true

/** Somebody has put the player elsewhere: what he holds leads nowhere yet. */
export function olvidarUmbral(): void {
  guia = false
  antes.f = antes.s = 0
}

/** Still held as at the mouth. Who stops to look around through his own eyes has let go, too. */
function sigue({ f, s }: Pedido): boolean {
  if (E.vista !== boca.vista || enVR() || E.padDemo?.activo) return false
  if (E.vista === 'arriba' && E.teclas.KeyE && !ducto.activo) return false
  return f * boca.f + s * boca.s > MISMO * Math.hypot(f, s) * Math.hypot(boca.f, boca.s)
}

/** Answers whether `o` leads straight on from the mouth: then nothing else may turn the player. */
export function cruzar(o: Pedido): boolean {
  if (ducto.activo !== dentro || ojoEnDucto() !== ojoDentro) {
    dentro = ducto.activo
    ojoDentro = ojoEnDucto()
    Object.assign(boca, antes)
    boca.yaw = E.yaw
    boca.vista = E.vista
    guia = true
  }
  guia &&= sigue(o)
  antes.f = o.f
  antes.s = o.s
  if (!guia) return false
  o.f = Math.hypot(o.f, o.s)
  o.s = 0
  // Through his own eyes and over his shoulder the look goes on steering.
  o.yaw = boca.rumbo + (camaraJuegoActiva() ? 0 : E.yaw - boca.yaw)
  return true
}

/** The step's direction is final. */
export function recordarRumbo({ f, s, yaw }: Pedido): void {
  // It may only have turned him.
  if (f === 0 && s === 0) antes.f = antes.s = 0
  else antes.rumbo = yaw + Math.atan2(-s, f)
}
