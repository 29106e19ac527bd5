// Scenes in the headset: on the cinema screen, or from inside; there with the scene's own eyes or with those of the
// player character.
import { Matrix4, Quaternion, Vector3 } from 'three'
import { alCambiarOpcion } from '../../comun/opciones'
import type { Demo } from '../../demo'
import { decir, type Frase } from '../../idioma'
import { aguaVR } from '../enlaces/agua'
import { cam, enVR, R, rig, soporteVR } from '../escena_base'
import { E } from '../estado'
import { rotularMenu } from '../menu_lateral'
import { ponerVR, vr } from './ajustes'
import { capaCineVR } from './cine_capa'
import { ojosOrvekCine } from './cine_ojos'
import { seguirToma } from './cine_plano'

// ---------------------------------------------------------------- the player's choice

const MODOS = {
  pantalla: { en: 'SCREEN', es: 'PANTALLA' },
  adentro: { en: 'INSIDE', es: 'ADENTRO' },
  ojos: { en: "ORVEK'S EYES", es: 'OJOS DE ORVEK' },
} satisfies Record<string, Frase>

/** How scenes are watched now, in the player's language. */
export const nombreVrCine = (): string => decir(MODOS[vr.cine ? (vr.ojos ? 'ojos' : 'adentro') : 'pantalla'])

export function ponerVrCine(si: boolean): void {
  ponerVR('cine', si)
  rotularMenu()
}

/** The next of the three ways. */
export function rotarVrCine(): void {
  const { cine, ojos } = vr
  ponerVR('ojos', cine && !ojos)
  ponerVrCine(!cine || !ojos)
}

// ---------------------------------------------------------------- a frame

const p = new Vector3()
const q = new Quaternion()
const cabeza = new Matrix4()
const ARRIBA = new Vector3(0, 1, 0)

/** Draws the scene round the player; false where it has to be shown to him on a screen. */
export function dibujarCineInmersivo(demo: Demo, dt = 1 / 30): boolean {
  const { paneles } = E
  if (!enVR() || !vr.cine || !demo.activa || !demo.escena || !paneles?.xr.cabeza(cabeza)) {
    salirDeEscena(demo)
    return false
  }
  const ojos = ojosOrvekCine(demo, vr.ojos)
  if (ojos) {
    p.copy(ojos.p)
    q.setFromAxisAngle(ARRIBA, ojos.yaw)
  } else {
    demo.camara.getWorldPosition(p)
    demo.camara.getWorldQuaternion(q)
  }
  seguirToma(rig, soporteVR, cabeza, p, q, rig.userData.cineInfo !== demo.info)
  rig.userData.cineInfo = demo.info
  // A scene with a world of its own doesn't bring the rig up to date, and the headset's eyes follow it.
  rig.updateMatrixWorld(true)
  // The water that the player stands in isn't that of the scene.
  aguaVR.poner?.(null)
  demo._dibujarEscena(R, cam)
  capaCineVR(demo, dt)
  return true
}

/** A scene's camera may look up or down, and the player with it: before a screen he sits upright again. */
export function salirDeEscena(demo: Demo): void {
  if (!rig.userData.cineInfo) return
  rig.userData.cineInfo = null
  rig.rotation.set(0, E.yaw, 0)
  E.paneles?.olvidarLugares()
  ojosOrvekCine(demo, false)
}

/** Once, when the page starts. */
export function conectarCineVR(): void {
  alCambiarOpcion((clave, valor) => {
    if (clave === 'vrcine' && typeof valor === 'boolean') ponerVrCine(valor)
  })
}
