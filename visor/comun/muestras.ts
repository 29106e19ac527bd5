// What first appears in play, one of each kind: the page gets their shaders ready with every stage, so that neither
// an alarm nor a step into water stutters.
import type { Object3D } from 'three'

const recetas: (() => Object3D)[] = []
const hechas: Object3D[] = []

/** `hacer` is called once, behind the first loading screen. */
export function muestra(hacer: () => Object3D): void {
  recetas.push(hacer)
}

export function muestras(): readonly Object3D[] {
  for (const hacer of recetas.splice(0)) hechas.push(hacer())
  return hechas
}
