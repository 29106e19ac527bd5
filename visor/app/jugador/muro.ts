// Leaning on a wall: who pushes into one for a moment turns his back to it and then moves along it.
import { Vector3 } from 'three'
import { enVR, rig } from '../escena_base'
import { E, enJuegoReal, type ParedPegada } from '../estado'
import { ganchos } from '../ganchos'
import { golpe } from '../nivel/rayos'
import { RADIO } from './colision'
import { terceraPersona } from './vistas'

/** Steps of pushing before the press starts. */
const CONTACTOS = 3
/** Cosines between the push and the wall's normal: into it within 45°, away from it within 60°. */
const HACIA = -0.7
const AFUERA = 0.5
/** Pushing straight into the wall, he stands. */
const QUIETO = 0.02
const SE_AGUA = 183

const desde = new Vector3()
const dir = new Vector3()

export function soltarPared(): void {
  E.pared = null
  E.contactoPared = 0
}

/** `q`: the step that the player wanted; `mov`: what walls have left of it. */
export function apoyarse(q: Vector3, mov: Vector3): void {
  if (!enJuegoReal() || E.reptando || !E.enSuelo || enVR()) soltarPared()
  else if (E.pared) seguir(E.pared, q, mov)
  else empujar(q)
}

function seguir(pared: ParedPegada, q: Vector3, mov: Vector3): void {
  const { n } = pared
  const largo = q.length()
  desde.copy(rig.position).y += E.agachado ? 0.25 : 0.75
  const hay = golpe(desde, dir.copy(n).negate(), RADIO + 0.25, E.colParedes)
  if (!hay || (largo > 0 && q.dot(n) / largo > AFUERA)) {
    soltarPared()
    return
  }
  const lado = q.x * n.z - q.z * n.x
  pared.lado = Math.abs(lado) <= QUIETO * largo ? 0 : -Math.sign(lado)
  // Seen from outside his back stays on the wall. Through his own eyes that would only feel like glue: there each
  // step away from it counts.
  if (terceraPersona()) mov.addScaledVector(n, -Math.max(0, mov.dot(n)))
}

function empujar(q: Vector3): void {
  const n = E.choquePared?.n
  const largo = q.length()
  if (!n || largo === 0 || q.dot(n) / largo >= HACIA) {
    E.contactoPared = 0
    return
  }
  if (++E.contactoPared < CONTACTOS) return
  E.pared = { n: n.clone(), lado: 0, rumbo: Math.atan2(-n.x, -n.z) }
  if (E.juego?.ov.enAgua) ganchos.seEn?.(SE_AGUA, rig.position)
  else ganchos.sonido?.('pegar', rig.position)
}
