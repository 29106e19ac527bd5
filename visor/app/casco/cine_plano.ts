// How the headset's player is carried through a scene that he watches from inside. The world never turns about him:
// only a cut gives his body a new heading, behind a short black. Between two cuts he goes along with the scene's
// camera, and his head is his own.
import { Euler, Matrix4, type Object3D, Quaternion, Vector3 } from 'three'

/** What makes a cut from one frame to the next; and how far a shot may turn before it is taken up anew. */
const CORTE = { salto: 0.8, giro: 12 } as const // m, degrees
const DERIVA = 45 // degrees
/** Seconds of black. */
export const PARPADEO = { corte: 0.3, deriva: 0.22 } as const

const RAD = Math.PI / 180

/** Of the running scene. */
export const cineVR = {
  /** Where it was seen from in the last frame; null before the first. */
  pAnt: null as Vector3 | null,
  qAnt: new Quaternion(),
  /** Heading of the shot. */
  qPlano: new Quaternion(),
  /** Seconds that the black lasts yet. */
  corte: 0,
  /** Shots so far. */
  cortes: 0,
}

const pAnt = new Vector3()
/** The headset's mount on the rig. Others move it: the eyes stay where they are. */
const soporteAnt = new Vector3()

function tipoDeCorte(p: Vector3, q: Quaternion, nueva: boolean): keyof typeof PARPADEO | null {
  const { pAnt: antes, qAnt, qPlano } = cineVR
  if (nueva || !antes || p.distanceTo(antes) > CORTE.salto || q.angleTo(qAnt) > CORTE.giro * RAD)
    return 'corte'
  return q.angleTo(qPlano) > DERIVA * RAD ? 'deriva' : null
}

const ARRIBA = new Vector3(0, 1, 0)
const euler = new Euler(0, 0, 0, 'YXZ')
const local = new Matrix4()
const giro = new Quaternion()
const v = new Vector3()

/** Gives the body the heading of `q`, whatever the player looks at just now, and puts his head at `p`. */
function colocar(rig: Object3D, cabeza: Matrix4, p: Vector3, q: Quaternion): void {
  rig.updateWorldMatrix(true, false)
  const e = local.copy(rig.matrixWorld).invert().multiply(cabeza).elements
  const mira = Math.atan2(e[8], e[10])
  euler.setFromQuaternion(q)
  euler.z = 0
  rig.quaternion.setFromEuler(euler).multiply(giro.setFromAxisAngle(ARRIBA, -mira))
  rig.position.copy(p).sub(v.setFromMatrixPosition(local).applyQuaternion(rig.quaternion))
}

/**
 * Moves the rig for a frame that is seen from `p` in the direction `q`. `cabeza` is the head in the world as the rig
 * stands now; `soporte` hangs on the rig and carries it.
 */
export function seguirToma(
  rig: Object3D,
  soporte: Object3D,
  cabeza: Matrix4,
  p: Vector3,
  q: Quaternion,
  nueva: boolean,
): void {
  const corte = tipoDeCorte(p, q, nueva)
  if (corte) {
    colocar(rig, cabeza, p, q)
    cineVR.qPlano.copy(q)
    cineVR.corte = PARPADEO[corte]
    cineVR.cortes = nueva ? 0 : cineVR.cortes + 1
  } else {
    rig.position.add(p).sub(pAnt)
    rig.position.add(v.subVectors(soporteAnt, soporte.position).applyQuaternion(rig.quaternion))
  }
  cineVR.pAnt = pAnt.copy(p)
  cineVR.qAnt.copy(q)
  soporteAnt.copy(soporte.position)
}
