// Meshes whose vertices somebody writes: copies of a model share their geometry, so each gets one of its own first.
import { BufferAttribute, type Material, Mesh, type Object3D } from 'three'

/** The meshes of a model in the order of its file; without those that the page has hung beside or below them. */
export function mallasDe(raiz: Object3D): Mesh[] {
  const mallas: Mesh[] = []
  raiz.traverse(o => {
    if (o instanceof Mesh && !o.userData.unidaPersonaje && !o.userData.brillo) mallas.push(o)
  })
  return mallas
}

/** An attribute's values as plain numbers, whatever form the file keeps them in. */
export function valoresDe(m: Mesh, nombre: 'position' | 'uv'): Float32Array {
  const a = m.geometry.getAttribute(nombre)
  const n = a.itemSize
  const v = new Float32Array(a.count * n)
  for (let i = 0; i < a.count; i++) for (let k = 0; k < n; k++) v[i * n + k] = a.getComponent(i, k)
  return v
}

/** Gives a mesh a geometry of its own and answers its attribute, ready to be written into. */
export function desprender(m: Mesh, nombre: 'position' | 'uv'): BufferAttribute & { array: Float32Array } {
  const valores = valoresDe(m, nombre)
  const a = Object.assign(new BufferAttribute(valores, m.geometry.getAttribute(nombre).itemSize), {
    array: valores,
  })
  m.geometry = m.geometry.clone()
  m.geometry.setAttribute(nombre, a)
  return a
}

/** All but picture and colour, for a material of another kind that takes the place of this one. */
export const aspectoDe = (m: Material) => ({
  name: m.name,
  alphaTest: m.alphaTest,
  side: m.side,
  transparent: m.transparent,
  depthWrite: m.depthWrite,
  forceSinglePass: m.forceSinglePass,
  blending: m.blending,
  premultipliedAlpha: m.premultipliedAlpha,
  opacity: m.opacity,
})
