// The three views: which one is in force, and changing between them.

import { Vector3 } from 'three'
import { GUARDADA } from '../../comun/guardadas'
import { pasoLista } from '../../controles'
import { ducto } from '../../ducto'
import { decir, type Frase } from '../../idioma'
import { aviso } from '../avisos'
import { enVR } from '../escena_base'
import { E, enJuegoReal, sinPad, VISTAS, type Vista } from '../estado'

/** The last point about which a third-person view turned. */
export const pivoteTercera = new Vector3()

const VISTA: Record<Vista, Frase> = {
  primera: { en: 'View: first person', es: 'Vista: 1ra persona' },
  hombro: { en: 'View: over the shoulder', es: 'Vista: 3ra persona (sobre el hombro)' },
  arriba: { en: 'View: original (from above)', es: 'Vista: original (cámara del juego)' },
}
export const rotuloVista = (): string => decir(VISTA[E.vista])

/** How the headset shows the game: through the player's eyes, from behind him, or on a big screen. */
export function vrModo(): 'primera' | 'tercera' | 'pantalla' | null {
  if (!enVR()) return null
  if (E.modo !== 'escenarios' || ducto.activo || E.casco?.modoCamara || E.vista === 'primera')
    return 'primera'
  return E.vista === 'hombro' ? 'tercera' : 'pantalla'
}

/** The player's body is seen from outside. */
export const terceraPersona = () => (enVR() ? vrModo() !== 'primera' : E.vista !== 'primera')

/** The stage's own camera shows the game. */
export const camaraJuegoActiva = () => E.vista === 'arriba' && (!enVR() || vrModo() === 'pantalla')

/** The picture is what the player's own eyes see; under the game camera, too, while it goes into them. */
export const porSusOjos = () =>
  !terceraPersona() || (camaraJuegoActiva() && E.camJuego?.primeraPersona === true)

/**
 * He looks through what he holds or wears. Under the game camera that takes the button, or each duct would be crawled
 * through a scope; and the headset's big screen has no sights.
 */
export const miraPorAlgo = () =>
  !terceraPersona() || (porSusOjos() && !enVR() && (!ducto.activo || E.teclas.KeyE === true))

/** The player aims over the shoulder: the camera comes close. */
export const apuntaHombro = () =>
  E.vista === 'hombro' &&
  !enVR() &&
  enJuegoReal() &&
  (E.apuntaRaton || E.teclas.KeyE === true) &&
  !E.vuelo &&
  !E.reptando &&
  !ducto.activo &&
  !E.inventario?.abierto

/** The camera rides on a guided missile. */
export const camaraEnMisil = () =>
  !!E.armas?.misil && !E.armas.misil.perdido && !enVR() && (E.vista !== 'arriba' || E.teclas.KeyE === true)

/** The weapon held before the first-person eye is to be seen. */
export const armaALaVista = () =>
  !(E.desarmado && !E.armas) && E.vista === 'primera' && !ducto.activo && !camaraEnMisil()

/** Told after every change of the view. */
export const alCambiarVista: (() => void)[] = []

/** Sets the view without storing it as the player's choice. */
export function ponerVista(v: Vista): void {
  if (v === E.vista) return
  if (v === 'arriba') E.rumbo = E.yaw
  else if (E.vista === 'arriba') {
    E.yaw = E.rumbo
    E.pitch = v === 'hombro' ? -0.15 : 0
  }
  E.vista = v
  E.casco?.saltar()
  for (const fn of alCambiarVista) fn()
}

/** The player's own view while another one is held. */
let suya: Vista | null = null

/** Holds a view, whatever the player has chosen; null gives him his own back. */
export function sostenerVista(v: Vista | null): void {
  if (v) {
    suya ??= E.vista
    ponerVista(v)
  } else if (suya) {
    ponerVista(suya)
    suya = null
  }
}

/** The view that comes next, or the one before with −1. */
export const vistaVecina = (d = 1): Vista => pasoLista(VISTAS, E.vista, d, true)

/**
 * A place, a ladder, black bars or a recorded pad have a view of their own, whatever he would choose; and whoever takes his
 * control away may be showing him something.
 */
const vistaAjena = (): boolean =>
  (suya ?? E.cineVista ?? E.pdVista) !== null || E.orvekScript.motion?.escalera === true || sinPad()

/** The player chooses a view; without one, the next in turn. */
export function cambiarVista(v: Vista = vistaVecina()): void {
  if (vistaAjena()) return
  // From outside the headset it is only the practice room's: on the way out he gets his own back.
  if (!E.cendral?.activo || enVR()) GUARDADA.vista.guardar(v)
  ponerVista(v)
  aviso(rotuloVista())
}
