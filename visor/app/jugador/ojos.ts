// Where the player's own eyes are: the head bone of his body, and the smoothed height for the headset.
import { type Object3D, Vector3 } from 'three'
import { HUESO } from '../../comun/huesos'
import { limitar } from '../../comun/unidades'
import { ducto } from '../../ducto'
import { E, postura } from '../estado'

/** Eye height while the body can't tell: standing, crouched, prone. */
const ALTURA_SUPUESTA = [1.55, 0.95, 0.15]

const punto = new Vector3()
const origen = new Vector3()

// The head bone is looked up once for each body.
let cuerpoDe: Object3D | null = null
let cabeza: Object3D | null = null
let torso: Object3D | null = null

function huesos(): Object3D | null {
  const obj = E.cuerpo?.obj ?? null
  if (obj !== cuerpoDe) {
    cuerpoDe = obj
    cabeza = obj?.getObjectByName(HUESO.cabeza) ?? null
    torso = obj?.getObjectByName(HUESO.torso) ?? null
  }
  return obj?.parent ? cabeza : null
}

/** Height of the player's head in the world; null without a body. */
export function cabezaOrvek(): number | null {
  return huesos()?.getWorldPosition(punto).y ?? null
}

/** Eye height above the body's feet as it is, with a torso that the headset has folded away spread out again. */
function alturaCruda(): number | null {
  const h = huesos()
  const obj = E.cuerpo?.obj
  if (!h || !obj) return null
  if (!torso || torso.scale.x === 1) return h.getWorldPosition(punto).y - obj.getWorldPosition(origen).y
  const escala = torso.scale.x
  // What is read below brings the bones from his feet to his head up to date by itself.
  const todo = !E.casco?.atajos
  torso.scale.setScalar(1)
  if (todo) obj.updateWorldMatrix(true, true)
  const y = h.getWorldPosition(punto).y - obj.getWorldPosition(origen).y
  torso.scale.setScalar(escala)
  if (todo) obj.updateWorldMatrix(true, true)
  else h.updateWorldMatrix(true, false)
  return y
}

/** Smoothed eye height above the feet. */
export function alturaOjosOrvek(dt: number): number {
  const o = E.ojosOrvek
  let y = alturaCruda()
  o.crudo = y
  const escalera = E.orvekScript.motion?.escalera === true && y !== null && y > -4 && y < 7
  if (!escalera) {
    const enDucto = ducto.activo
    if (y === null || !(y >= 0.02 && y <= 2.2)) y = ALTURA_SUPUESTA[enDucto ? 2 : postura()]
    if (E.reptando || enDucto) y += 0.32
    if (enDucto) y = limitar(y, 0.15, 0.25)
  }
  const destino = y ?? 0
  if (o.y === null) o.y = destino
  else o.y += (destino - o.y) * (1 - Math.exp(-Math.min(dt, 0.1) * (escalera ? 12 : 4)))
  return o.y
}
