// The player looks down and sees his own legs and hips. They turn with his walk; his torso is folded away, as the eyes
// are where its head would be.
import { type Object3D, Vector3 } from 'three'
import { HUESO } from '../../comun/huesos'
import { limitar, normalizarAngulo } from '../../comun/unidades'
import { velVR } from '../enlaces/cuerpo'
import { cam, enVR } from '../escena_base'
import { E } from '../estado'
import { vrModo } from '../jugador/vistas'
import type { Casco } from '../piezas'
import { AJ, vr } from './ajustes'

/** From the eyes to the hips, m. */
const CADERA = { detrasTierra: 0.5, debajo: 0.3, debajoMin: 0.05 } as const
/** Slower than this he stands, m/s. */
const ANDA = 0.3
/** Further off his look than this he walks backwards, rad. */
const ATRAS = 2
/** rad/s */
const GIRA = { andando: 8, arrastrado: 4, asienta: 0.35 } as const
/** How far the head turns before it drags the body along, rad; and how little doesn't matter. */
const CUELLO = { pie: 0.87, tierra: 1.2, calma: 0.15 } as const
/** Parts of the way in a second. */
const SIGUE = { cadera: 12, detras: 4 } as const
const DOBLADO = 0.001

/** Where the body faces, rad; null while it isn't seen. */
let rumbo: number | null = null
/** Hips in the body's own space, smoothed: they don't stay over its origin when he crouches or crawls. */
const cadera = new Vector3()
let detras = AJ.cuerpo

/** Where the head looked in the last frame, rad. */
export function rumboCabeza(): number {
  const m = E.casco?.mirada
  return m ? Math.atan2(-m.x, -m.z) : E.yaw
}

/** Where the shoulders face: legs may walk aside, but arms that went with them would cross his face. */
export function rumboHombros(): number {
  const cabeza = rumboCabeza()
  return rumbo === null ? cabeza : cabeza + limitar(normalizarAngulo(rumbo - cabeza), -CUELLO.pie, CUELLO.pie)
}

export const cuerpoVRActivo = (): boolean =>
  enVR() && vr.cuerpo && vrModo() === 'primera' && !E.casco?.modoCamara && !E.camLibre?.activa

// ---------------------------------------------------------------- bones

let huesosDe: Object3D | null = null
let pelvis: Object3D | undefined
let torso: Object3D | undefined

function buscar(cuerpo: Object3D): void {
  if (cuerpo === huesosDe) return
  huesosDe = cuerpo
  pelvis = cuerpo.getObjectByName(HUESO.cadera)
  torso = cuerpo.getObjectByName(HUESO.torso)
}

/** Arms and head hang from the torso: they fold with it. */
export function torsoVR(cuerpo: Object3D, visible: boolean): void {
  buscar(cuerpo)
  const escala = visible ? 1 : DOBLADO
  if (!torso || torso.scale.x === escala) return
  torso.scale.setScalar(escala)
  torso.updateWorldMatrix(true, true)
}

// ---------------------------------------------------------------- every frame

const hacia = (ahora: number, meta: number, paso: number): number =>
  ahora + limitar(normalizarAngulo(meta - ahora), -paso, paso)

/** Who stands turns his head alone, until the body must follow; then it settles below him. */
function parado(ahora: number, cabeza: number, dt: number): number {
  const r = normalizarAngulo(cabeza - ahora)
  const limite = E.reptando ? CUELLO.tierra : CUELLO.pie
  if (Math.abs(r) > limite) return hacia(ahora, cabeza - Math.sign(r) * limite, GIRA.arrastrado * dt)
  return !E.reptando && Math.abs(r) > CUELLO.calma ? hacia(ahora, cabeza, GIRA.asienta * dt) : ahora
}

/** The body's new heading. Backwards he walks with his face ahead. */
function girar(casco: Casco, ahora: number, dt: number): number {
  const cabeza = rumboCabeza()
  const marcha = Math.atan2(-velVR.x, -velVR.z)
  const anda = velVR.v >= ANDA
  const atras = anda && Math.abs(normalizarAngulo(marcha - cabeza)) > ATRAS
  casco.cuerpoVRAtras = atras
  return anda ? hacia(ahora, atras ? marcha + Math.PI : marcha, GIRA.andando * dt) : parado(ahora, cabeza, dt)
}

const ojos = new Vector3()
const p = new Vector3()

/** After the body's motion was chosen and it was put where the player is. */
export function ajustarCuerpoVR(dt: number): void {
  const { casco } = E
  const cuerpo = E.cuerpo?.obj
  if (!cuerpo || !casco) return
  if (!cuerpoVRActivo()) {
    rumbo = null
    casco.cuerpoVRAtras = false
    return
  }
  buscar(cuerpo)
  if (!pelvis) return
  cam.getWorldPosition(ojos)
  cuerpo.worldToLocal(pelvis.getWorldPosition(p))
  if (rumbo === null) {
    rumbo = rumboCabeza()
    cadera.copy(p)
  } else cadera.lerp(p, Math.min(1, SIGUE.cadera * dt))
  rumbo = girar(casco, rumbo, dt)
  detras += ((E.reptando ? CADERA.detrasTierra : AJ.cuerpo) - detras) * Math.min(1, SIGUE.detras * dt)

  const [sen, cos] = [Math.sin(rumbo), Math.cos(rumbo)]
  const piso = cuerpo.position.y
  const bajo = E.agachado || E.reptando
  const debajo = bajo ? Math.max(CADERA.debajoMin, CADERA.debajo - detras) : CADERA.debajo
  // The model faces its own +z: turned by half a turn more, its x and z change their signs.
  cuerpo.rotation.set(0, rumbo + Math.PI, 0)
  cuerpo.position.set(
    ojos.x + cadera.x * cos + cadera.z * sen + sen * detras,
    // Who sits has his eyes lower than a standing man's hips allow.
    piso + Math.min(0, ojos.y - debajo - (piso + cadera.y)),
    ojos.z - cadera.x * sen + cadera.z * cos + cos * detras,
  )
}
