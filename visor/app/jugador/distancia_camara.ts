// How far the camera may go: the free part of the way from the player to where it would like to be.
import { Vector3 } from 'three'
import { primerGolpeCamara } from '../../rayos_camara'
import { cam, rig } from '../escena_base'
import { E } from '../estado'
import { esDeOrvek } from '../nivel/rayos'

/** Offsets at the camera's end, sideways and up: its picture has a width. */
const RAYOS_CAM = [
  [0, 0],
  [-0.25, 0],
  [0.25, 0],
  [0, 0.2],
] as const
const RAYO_CENTRO = [RAYOS_CAM[0]] as const

const EJE_Y = new Vector3(0, 1, 0)

/** A point of the world in the frame of the rig, and back: the camera is placed there. */
export const aRig = (v: Vector3) => v.sub(rig.position).applyAxisAngle(EJE_Y, -rig.rotation.y)
export const aMundo = (v: Vector3) => v.applyAxisAngle(EJE_Y, rig.rotation.y).add(rig.position)

const meta = new Vector3()
const dir = new Vector3()
const base = new Vector3()
const ojo = new Vector3()

function primero(o: Vector3, far: number): number | null {
  const enPared = primerGolpeCamara(o, dir, far, E.colParedes, esDeOrvek)?.distance ?? null
  return primerGolpeCamara(o, dir, enPared ?? far, E.colisiones, esDeOrvek)?.distance ?? enPared
}

/**
 * Free part of the way from the pivot `p` to the camera point `c`, 0..1. The camera keeps `margen` from what
 * it meets, but comes no nearer to the pivot than `minimo` or, before a very near wall, half the way to it.
 */
export function distanciaCamara(
  p: Vector3,
  c: Vector3,
  lateral: Vector3,
  margen: number,
  minimo: number,
  soloCentro = false,
): number {
  let k = 1
  for (const [lado, alto] of soloCentro ? RAYO_CENTRO : RAYOS_CAM) {
    meta.copy(c).addScaledVector(lateral, lado)
    meta.y += alto
    dir.subVectors(meta, p)
    const l = dir.length()
    if (l < 0.0001) continue
    dir.divideScalar(l)
    const hit = primero(p, l + margen)
    if (hit === null) continue
    let libre = hit - margen
    if (libre < minimo) libre = Math.max(libre, Math.min(minimo, hit * 0.5))
    k = Math.min(k, Math.max(0, libre) / l)
  }
  return k
}

/** Lowers the pivot below a ceiling or ledge that the player stands under. */
export function pivoteLibre(p: Vector3, lateral: Vector3): void {
  base.copy(rig.position).y += E.agachado ? 0.25 : 0.75
  if (p.y <= base.y) return
  const k = distanciaCamara(base, p, lateral, 0.12, 0, true)
  if (k < 1) p.sub(base).multiplyScalar(k).add(base)
}

/** The camera lags behind and may have crossed a wall on its way: then it comes before it at once. */
export function camaraDelLadoDeOrvek(p: Vector3, lateral: Vector3, margen: number): void {
  aMundo(ojo.copy(cam.position))
  const k = distanciaCamara(p, ojo, lateral, margen, 0.3, true)
  if (k >= 1) return
  cam.position.copy(aRig(ojo.sub(p).multiplyScalar(k).add(p)))
}
