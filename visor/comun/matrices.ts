// Before each picture the renderer works out where every object of the scene is. Most of a stage's are hidden or never
// move: those are passed over.
import { Object3D, type Scene, Vector3 } from 'three'

const { updateMatrixWorld: comun } = Object3D.prototype

function ubicar(o: Object3D, forzar: boolean): void {
  if (o.matrixAutoUpdate) o.updateMatrix()
  const cambia = forzar || o.matrixWorldNeedsUpdate
  if (cambia) {
    if (o.parent) o.matrixWorld.multiplyMatrices(o.parent.matrixWorld, o.matrix)
    else o.matrixWorld.copy(o.matrix)
    o.matrixWorldNeedsUpdate = false
  }
  const { children } = o
  for (let i = 0; i < children.length; i++) {
    const h = children[i]
    if (!h.matrixWorldAutoUpdate) continue
    if (!h.visible) {
      // Whoever asks for its place meanwhile has it worked out.
      if (cambia) h.matrixWorldNeedsUpdate = true
    } else if (h.updateMatrixWorld === comun) ubicar(h, cambia)
    else h.updateMatrixWorld(cambia)
  }
}

/** From now on hidden objects of this scene wait until they show, and fixed ones aren't visited. */
export function ubicarLoVisible(escena: Scene): void {
  escena.updateMatrixWorld = (forzar = false) => ubicar(escena, forzar)
}

/** Neither it nor anything in it will move again: where it is is worked out now, for good. */
export function fijar(o: Object3D): void {
  o.updateWorldMatrix(true, true)
  o.matrixWorldAutoUpdate = false
}

/**
 * The library reads a matrix's column with the function that reads any list. Once that has seen lists of other things
 * than numbers, browsers turn each matrix that it reads into such a list, and all matrices that are worked out with it:
 * every sum with them takes several times as long from then on.
 */
export function leerColumnasAparte(): void {
  Vector3.prototype.setFromMatrixColumn = function ({ elements }, columna) {
    const i = columna * 4
    return this.set(elements[i], elements[i + 1], elements[i + 2])
  }
}

/**
 * Three numbers into a list, as the library's `toArray` does. That one has seen lists of all kinds, and makes an object
 * of every number that passes.
 */
export function escribir(lista: Float32Array, en: number, x: number, y: number, z: number): void {
  lista[en] = x
  lista[en + 1] = y
  lista[en + 2] = z
}
