// First person in the headset: whoever walks through his room takes the character along below his head.
import { Vector3 } from 'three'
import { cam, rig } from '../escena_base'
import { E, enJuegoReal, sinPad } from '../estado'
import { deslizar } from '../jugador/colision'
import { vrModo } from '../jugador/vistas'
import { vrCamara } from './modo_camara'
import { cabezaVR, colgarSoporte, terceraVR } from './soporte'

const ARRIBA = new Vector3(0, 1, 0)
/** Further from his character than this, the player is put back over him, m. */
const LEJOS = 1
/** Nobody stands stiller than this. */
const QUIETO = 0.005

const paso = new Vector3()

/** Nobody else moves the character now. */
function libre(): boolean {
  const { destino, frenado, motion } = E.orvekScript
  return (
    vrModo() === 'primera' &&
    !vrCamara &&
    !E.vuelo &&
    enJuegoReal() &&
    !E.muerteOrvek &&
    !E.cargaNivel &&
    !E.cambiando &&
    !E.esperaSalida &&
    !motion &&
    !destino &&
    !frenado &&
    !sinPad() &&
    !E.padDemo?.activo &&
    !E.din?.bloqueaControl
  )
}

/** After the stage's script, before the player's own step. */
export function seguirCabezaVR(): void {
  const modo = vrModo()
  if (!modo) cabezaVR.off.set(0, 0, 0)
  if (!modo || !libre()) {
    cabezaVR.activo = false
    return
  }
  // The view has changed since it was put behind him.
  if (terceraVR.aplicado) {
    terceraVR.aplicado = null
    colgarSoporte()
  }
  cam.getWorldPosition(paso).sub(rig.position).setY(0)
  const largo = paso.length()
  const centrar = !cabezaVR.activo || largo > LEJOS
  cabezaVR.activo = true
  if (largo < QUIETO) return
  if (!centrar) {
    deslizar(rig.position, paso)
    rig.position.x += paso.x
    rig.position.z += paso.z
  }
  cabezaVR.off.sub(paso.applyAxisAngle(ARRIBA, -rig.rotation.y)).setY(0)
  colgarSoporte()
}
