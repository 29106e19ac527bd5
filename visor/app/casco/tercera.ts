// The headset's view from behind the character, and how far the view through his eyes goes down with him.
import { Vector3 } from 'three'
import { ducto } from '../../ducto'
import { ALTURA_OJOS, cam, rig } from '../escena_base'
import { E, enJuegoReal, postura } from '../estado'
import { ganchos } from '../ganchos'
import { aRig, distanciaCamara } from '../jugador/distancia_camara'
import { alturaOjosOrvek } from '../jugador/ojos'
import { pivoteTercera, vrModo } from '../jugador/vistas'
import { puede } from '../modos'
import { vr } from './ajustes'
import { alturaReal } from './altura'
import { vrCamara } from './modo_camara'
import { bajaVR, colgarSoporte, terceraVR } from './soporte'

const ARRIBA = new Vector3(0, 1, 0)
/** From the character's feet to the floor of the player's space, m. */
const DETRAS = { lejos: 2.3, alto: 0.8 } as const
/** His chest by posture: what the view must never lose. */
const PECHO = [1.2, 0.8, 0.4] as const
/** Further than this he was put elsewhere. */
const SALTO = 6
/** e^−k of the way is left after a second: in the open, before a wall, and for the posture. */
const RITMO = { libre: 3, tapada: 8, postura: 8 } as const
const CUADRO_MAX = 0.1
/** What the wanted view, and the real head, keep from a wall; and how near to the chest they come at most. */
const MARGEN = { ojo: 0.3, cabeza: 0.25 } as const
const MINIMO = { ojo: 0.4, cabeza: 0.3 } as const
/** The view never comes nearer to the floor, m. */
const SUELO = 0.12
const NADA = 0.002

const derecha = new Vector3()
const origen = new Vector3()
const ojo = new Vector3()
const cabeza = new Vector3()
const pecho = new Vector3()
const aplicado = new Vector3()

const acercar = (ritmo: number, dt: number) => 1 - Math.exp(-ritmo * Math.min(dt, CUADRO_MAX))

const enTercera = () => vrModo() === 'tercera' && puede('casco')

// ---------------------------------------------------------------- from behind

/** Leaves in `origen` where the player's floor should be. False: a wall has brought it nearer. */
function buscarLugar(): boolean {
  const sen = Math.sin(E.yaw)
  const cos = Math.cos(E.yaw)
  derecha.set(cos, 0, -sen)
  origen.set(sen * DETRAS.lejos, DETRAS.alto, cos * DETRAS.lejos).add(rig.position)
  pecho.copy(rig.position).y += PECHO[postura()]
  ojo.copy(origen).y += ALTURA_OJOS
  const k = distanciaCamara(pecho, ojo, derecha, MARGEN.ojo, MINIMO.ojo)
  if (k >= 1) return true
  origen.copy(ojo.sub(pecho).multiplyScalar(k).add(pecho)).y -= ALTURA_OJOS
  return false
}

/** The real head may have gone through a wall by itself: then the whole view comes before it at once. */
function sacarCabeza(): void {
  const { S } = terceraVR
  cabeza.copy(cam.position).applyAxisAngle(ARRIBA, E.yaw).add(S)
  const k = distanciaCamara(pecho, cabeza, derecha, MARGEN.cabeza, MINIMO.cabeza, true)
  if (k >= 1) return
  ojo.subVectors(cabeza, pecho).multiplyScalar(k).add(pecho)
  S.add(ojo).sub(cabeza)
  cabeza.copy(ojo)
}

function ponerDetras(dt: number): void {
  const { S, activo, saltar } = terceraVR
  const libre = buscarLugar()
  if (!activo || saltar || S.distanceTo(origen) > SALTO) S.copy(origen)
  else S.lerp(origen, acercar(libre ? RITMO.libre : RITMO.tapada, dt))
  terceraVR.activo = true
  terceraVR.saltar = false
  sacarCabeza()
  ganchos.alfaCuerpo?.(cabeza.distanceTo(pecho))
  pivoteTercera.copy(pecho)
  terceraVR.aplicado = aRig(aplicado.copy(S))
}

/** Right after the character's own step: the view stays in the world while he walks, and turns with him at once. */
export function asentarTerceraVR(): void {
  if (!terceraVR.aplicado) return
  if (terceraVR.saltar) ponerDetras(0)
  else aRig(aplicado.copy(terceraVR.S))
  colgarSoporte()
}

// ---------------------------------------------------------------- through his eyes

/** How far the view has to go down, m; negative is lower. */
function bajada(dt: number): number {
  const ojos = alturaOjosOrvek(dt)
  // One's own head sits where his does, whatever he does.
  if (vr.sentado) return ojos - ALTURA_OJOS
  const real = cam.position.y
  let baja = 0
  if (E.reptando || ducto.activo || E.orvekScript.motion?.escalera)
    baja = ojos - (alturaReal() || ALTURA_OJOS)
  else if (E.agachado) baja = Math.min(0, ojos - real)
  return Math.max(baja, Math.min(0, SUELO - real))
}

/** In every frame of the headset, whatever shows. `dt`: real seconds. */
export function seguirTerceraVR(dt: number): void {
  const modo = vrModo()
  if (!modo) return
  if (enTercera()) ponerDetras(dt)
  else {
    terceraVR.activo = false
    terceraVR.aplicado = null
    if (E.alfaCuerpoAct < 1) ganchos.alfaCuerpo?.(null)
  }
  let baja = 0
  if (!terceraVR.aplicado && modo === 'primera' && enJuegoReal() && puede('casco') && !vrCamara)
    baja = bajada(dt)
  else E.ojosOrvek.y = null
  bajaVR.y += (baja - bajaVR.y) * acercar(RITMO.postura, dt)
  if (Math.abs(bajaVR.y) < NADA) bajaVR.y = 0
  colgarSoporte()
}
