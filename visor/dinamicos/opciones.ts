// Reads the lettered options of actor records, and measures their models.
import { Box3, Matrix4, Mesh, type Object3D } from 'three'
import type { Actor } from '../comun/tipos_nivel'

/** Numbers of an option, in order. */
export const numeros = (a: Actor, letra: string): number[] =>
  (a.opts[letra] ?? []).filter(v => typeof v === 'number')

export const numero = (a: Actor, letra: string, si: number, i = 0): number => {
  const v = a.opts[letra]?.[i]
  return typeof v === 'number' && Number.isFinite(v) ? v : si
}

/** Id of the first procedure that the option names. */
export function procDe(a: Actor, letra: string): number | null {
  for (const v of a.opts[letra] ?? []) if (typeof v === 'object' && v && 'proc' in v) return v.proc
  return null
}

/** Hash of the name that the option gives. */
export function nombreDe(a: Actor, letra: string): number | null {
  const v = a.opts[letra]?.[0]
  if (typeof v === 'number') return v
  return typeof v === 'object' && v && 'id' in v ? v.id : null
}

/** Hashes of all names that the option gives. */
export const nombres = (a: Actor, letra: string): number[] =>
  (a.opts[letra] ?? []).flatMap(v => (typeof v === 'object' && v && 'id' in v ? [v.id] : []))

export const esMalla = (o: Object3D): o is Mesh => o instanceof Mesh

const inversa = new Matrix4()
const relativa = new Matrix4()
const parte = new Box3()

/** Extent of a model in its own coordinates; empty without meshes. */
export function cajaPropia(o: Object3D): Box3 {
  const caja = new Box3()
  o.updateWorldMatrix(true, true)
  inversa.copy(o.matrixWorld).invert()
  o.traverse(m => {
    if (!esMalla(m)) return
    if (!m.geometry.boundingBox) m.geometry.computeBoundingBox()
    if (!m.geometry.boundingBox) return
    caja.union(
      parte.copy(m.geometry.boundingBox).applyMatrix4(relativa.multiplyMatrices(inversa, m.matrixWorld)),
    )
  })
  return caja
}
