// For those who draw characters' shadows without the renderer: what it would find of a character in such a pass.
import { type BufferGeometry, Layers, type Object3D } from 'three'
import { UnidaPersonaje } from './grupo'
import { REND } from './rend'

const SOLO_SOMBRA = new Layers()
SOLO_SOMBRA.set(2)

export interface Lanzan {
  /** The merged mesh that stands for the character's parts, if he has one. */
  unida: UnidaPersonaje | null
  /** Something else of him throws a shadow, too. */
  otros: boolean
}

export function quienesLanzan(o: Object3D): Lanzan {
  const unidas: UnidaPersonaje[] = []
  const partes: Object3D[] = []
  o.traverse(h => {
    if (!(h instanceof UnidaPersonaje)) partes.push(h)
    else if (h.userData.unidaPersonaje === 'sombra') unidas.push(h)
  })
  const unida = unidas[0] ?? null
  const propias = new Set<Object3D>(unida?.grupo?.partes)
  return { unida, otros: partes.some(h => h.layers.isEnabled(2) && !propias.has(h)) }
}

/** Everything that throws a character's shadow, in one geometry for all of his copies; null when he lacks a part. */
export const siluetaDe = ({ grupo }: UnidaPersonaje): BufferGeometry | null =>
  grupo?.plantilla.sombra.geo ?? null

/** Looks, once for each number of a pass, whether the merged mesh throws all of a character's shadow now. */
export function lanzaTodo({ grupo, parent }: UnidaPersonaje, pase: number): boolean {
  if (!REND.unirPersonajes || !grupo || parent !== grupo.padre) return false
  // The renderer's own passes have positive numbers.
  grupo.preparar(-pase, SOLO_SOMBRA)
  for (const si of grupo.incluidas(SOLO_SOMBRA)) if (!si) return false
  return true
}
