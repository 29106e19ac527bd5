// What a controller's button does in the game, once no panel wants it. The steps are asked in their order: the first
// that takes the button ends the matter.
import { PAD } from '../../comun/equipo'
import { botonMandoVR } from '../../personajes'
import type { Boton } from '../../vr_paneles'
import { demoCancel, padDemo } from '../escenas/pad_grabado'
import { E, enJuegoReal } from '../estado'
import { abrirVocast } from '../jugador/acciones'
import { alternarAgachado, golpearPared } from '../jugador/posturas'
import { vrModo } from '../jugador/vistas'
import { puede } from '../modos'
import { dispararVR, soltarVR } from './disparo'

/** True: the button is taken. */
type Paso = (n: Boton, abajo: boolean) => boolean

/** The ways out of a scene that speaks over the running game. */
const CINE: Partial<Record<Boton, number>> = { cruz: PAD.CRU, circulo: PAD.CIR, start: PAD.START }

function saltearVoz(n: Boton, abajo: boolean): boolean {
  const bit = CINE[n]
  if (!bit) return false
  if (abajo) E.botonesCineVR |= bit
  else E.botonesCineVR &= ~bit
  const espera = demoCancel.activo && demoCancel.fase === 'espera' && (demoCancel.mascara & bit) !== 0
  return espera || (n === 'cruz' && padDemo.activo && padDemo.cancelable)
}

const DEL_OTRO: ReadonlySet<Boton> = new Set(['circulo', 'cuadrado', 'cruz', 'R1', 'L1', 'R2'])

/** Another body has hands of its own. */
function otroCuerpo(n: Boton, abajo: boolean): boolean {
  const otro = E.otroCuerpo
  if (!otro?.activo || !DEL_OTRO.has(n)) return false
  otro.botones[n] = abajo
  if (n === 'circulo' && abajo) E.botonesGuion |= PAD.CIR
  // In a stage he crouches like everybody else.
  return n !== 'cruz' || !otro.enEscenario
}

const ZOOM: Partial<Record<Boton, number>> = { circulo: 3200, cruz: 320 }

/** Glasses and camera before the eyes: it stays where it was let go. */
function acercar(n: Boton, abajo: boolean): boolean {
  const zoom = ZOOM[n]
  const { armas } = E
  if (!zoom || !armas?.itemConZoom()) return false
  armas.zoomPedido = abajo ? zoom : armas.zoomItem
  return true
}

function gatillo(n: Boton, abajo: boolean): boolean {
  if (n !== 'cuadrado') return false
  E.cuadradoVR = abajo
  if (abajo) dispararVR()
  else soltarVR()
  return true
}

/** On the big screen it looks through the character's eyes. */
function mirar(n: Boton, abajo: boolean): boolean {
  if (n !== 'triangulo') return false
  E.teclas.KeyE = abajo && vrModo() === 'pantalla'
  return true
}

function actuar(n: Boton, abajo: boolean): boolean {
  if (!abajo || !enJuegoReal() || E.muerteOrvek) return true
  if (n === 'select') abrirVocast()
  else if (!puede('cuerpo')) return true
  else if (n === 'circulo') golpearPared()
  else if (n === 'cruz') alternarAgachado()
  return true
}

const PASOS: readonly Paso[] = [saltearVoz, otroCuerpo, acercar, gatillo, mirar, actuar]

export function botonVR(n: Boton, abajo: boolean): void {
  // Characters and encounters that read a pad hear every one.
  botonMandoVR(n, abajo)
  for (const paso of PASOS) if (paso(n, abajo)) return
}
