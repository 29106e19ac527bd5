// Rays of the page against the stage's collision meshes. They run through the grids of `rayos_camara`, so
// their cost doesn't grow with the stage.
import { type Mesh, type Object3D, Vector3 } from 'three'
import { primerGolpeVisible } from '../../rayos_camara'
import { rig } from '../escena_base'

export interface Golpe {
  distancia: number
  punto: Vector3
  /** Face normal in the world. */
  normal: Vector3
  /** Index of the triangle in its mesh. */
  cara: number
  malla: Mesh
}

const resultado = { distancia: 0, punto: new Vector3(), normal: new Vector3(), cara: 0 } as Golpe

/** Part of the player's own rig or body. */
export function esDeOrvek(o: Object3D | null): boolean {
  for (; o; o = o.parent) if (o === rig || o.userData.cuerpo) return true
  return false
}

function buscar(
  o: Vector3,
  d: Vector3,
  largo: number,
  mallas: readonly Mesh[],
  ignorar: ((o: Object3D) => boolean) | null,
): Golpe | null {
  const g = primerGolpeVisible(o, d, largo, mallas, ignorar)
  if (!g) return null
  resultado.distancia = g.distance
  resultado.punto.copy(o).addScaledVector(d, g.distance)
  resultado.normal.copy(g.normal)
  resultado.cara = g.faceIndex
  resultado.malla = g.object
  return resultado
}

/** Nearest hit of a ray along the unit direction `d`, or null. The answer is reused: read it before the next call. */
export const golpe = (o: Vector3, d: Vector3, largo: number, mallas: readonly Mesh[]) =>
  buscar(o, d, largo, mallas, null)

/** The same, but passing through the player's own rig and body. */
export const primerGolpe = (o: Vector3, d: Vector3, largo: number, mallas: readonly Mesh[]) =>
  buscar(o, d, largo, mallas, esDeOrvek)
