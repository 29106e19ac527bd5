// What the shadow maps know of a character. He is looked at once in each frame, however many maps show him.
import { AttachedBindMode, type BufferGeometry, type Object3D } from 'three'
import { type Lanzan, lanzaTodo, posturaDe, quienesLanzan, siluetaDe } from '../rendimiento'
import { hacerSilueta, type Silueta } from './silueta'

export interface Figura extends Lanzan {
  readonly o: Object3D
  /** All of him; null when his vertices can't be told from his bones. */
  readonly geo: BufferGeometry | null
  readonly silueta: Silueta | null
  /** Where his bones are, as matrices. */
  huesos: Float32Array | null
  /** Nothing but his silhouette throws his shadow. */
  entera: boolean
  vista: number
}

/** Copies of a character share theirs. */
const siluetas = new WeakMap<BufferGeometry, Silueta | null>()
const figuras = new WeakMap<Object3D, Figura>()

/** Somebody below a character came or went. */
function olvidar({ target }: { target: Object3D }): void {
  for (let p: Object3D | null = target; p; p = p.parent) figuras.delete(p)
}

function hacer(o: Object3D): Figura {
  o.traverse(h => {
    h.addEventListener('childadded', olvidar)
    h.addEventListener('childremoved', olvidar)
  })
  const { unida, otros } = quienesLanzan(o)
  const geo = unida?.bindMode === AttachedBindMode ? siluetaDe(unida) : null
  let silueta = geo && siluetas.get(geo)
  if (geo && unida && silueta === undefined)
    siluetas.set(geo, (silueta = hacerSilueta(geo, unida.bindMatrix)))
  return { o, unida, otros, geo, silueta: silueta ?? null, huesos: null, entera: false, vista: 0 }
}

/** Hidden, or in something hidden within the character. */
function oculta({ o, unida }: Figura): boolean {
  let p = unida?.parent
  while (p && p !== o && p.visible) p = p.parent
  return !p?.visible
}

export function figuraDe(o: Object3D, cuadro: number): Figura {
  let f = figuras.get(o)
  if (!f) figuras.set(o, (f = hacer(o)))
  const { unida } = f
  if (f.vista === cuadro || !unida || !f.silueta) return f
  f.vista = cuadro
  posturaDe(unida.skeleton)
  f.huesos = unida.skeleton.boneMatrices
  f.entera = !f.otros && lanzaTodo(unida, cuadro) && !oculta(f)
  return f
}
