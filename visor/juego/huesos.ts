// Finds the numbered bones of a body, once for each.
import type { Object3D } from 'three'
import type { Guardia } from './tipos'

const huesos = new WeakMap<Object3D, Map<string, Object3D>>()

/** Bone `n` of the guard: 0 hip, 2 gun shoulder, 4 gun hand, 6 head, 7 other shoulder, 9 other hand. */
export const hueso = (g: Guardia, n: number): Object3D | null => huesoDe(g.o, n)

/** The same of any body. */
export function huesoDe(cuerpo: Object3D, n: number): Object3D | null {
  let mapa = huesos.get(cuerpo)
  if (!mapa) {
    const hallados = new Map<string, Object3D>()
    cuerpo.traverse(o => {
      const nombre = /hueso_\d+$/.exec(o.name)?.[0]
      if (nombre && !hallados.has(nombre)) hallados.set(nombre, o)
    })
    // The model may still be on its way.
    if (!hallados.size) return null
    mapa = hallados
    huesos.set(cuerpo, mapa)
  }
  return mapa.get(NOMBRES[n]) ?? null
}

const NOMBRES = Array.from({ length: 10 }, (_, i) => `hueso_${i}`)
