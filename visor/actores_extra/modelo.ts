// Models that props show.
import { type Box3, type Object3D, Vector3 } from 'three'
import { mensajeDe, registrarError } from '../comun/registro'
import type { ActoresExtra } from './actores_extra'

/** A model below `assets/`, in the light of its place. The props' own floor probe doesn't take it for a floor. */
export async function modelo(E: ActoresExtra, ruta: string): Promise<Object3D> {
  const { cargar, teñir } = E.ctx
  if (!cargar) throw new Error(`nobody loads ${ruta}`)
  const o = await cargar(ruta)
  o.traverse(m => {
    m.userData.extra = true
  })
  teñir?.(o)
  return o
}

/**
 * Shows a model in the place of what `raiz` holds: a prop that breaks. One that can't be had leaves what was there,
 * and the log names it by `que`.
 */
export async function cambiarModelo(
  E: ActoresExtra,
  raiz: Object3D,
  ruta: string | null,
  que: string,
): Promise<Object3D | null> {
  if (ruta === null) return null
  try {
    const o = await modelo(E, ruta)
    raiz.clear()
    raiz.add(o)
    return o
  } catch (e) {
    if (!E.destruido) registrarError('actores', `actores: ${que} ${ruta}: ${mensajeDe(e)}`)
    return null
  }
}

/** The eight corners of a box. */
export const esquinas = ({ min, max }: Box3): Vector3[] =>
  [min.x, max.x].flatMap(x => [min.y, max.y].flatMap(y => [min.z, max.z].map(z => new Vector3(x, y, z))))
