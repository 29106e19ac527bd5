// A frame draws a character several times: in the shadow maps, then in the picture. His bones are worked out and sent
// to the graphics card only when they have moved since the last time.
import type { Bone, Skeleton } from 'three'

/** Keeps where the bones are; false when they were there already. */
function mover(huesos: readonly Bone[], previos: Float64Array): boolean {
  let movido = false
  for (let i = 0, k = 0; i < huesos.length; i++) {
    const m = huesos[i].matrixWorld.elements
    for (let j = 0; j < 16; j++, k++) {
      const v = m[j]
      if (previos[k] === v) continue
      previos[k] = v
      movido = true
    }
  }
  return movido
}

export function soloSiSeMueve(e: Skeleton): void {
  const previos = new Float64Array(e.bones.length * 16).fill(Number.NaN)
  const actualizar = e.update
  e.update = () => {
    if (mover(e.bones, previos)) actualizar.call(e)
  }
}
