// Draws further parts of a mesh that the renderer has just drawn. All but the maps of shadows is on the graphics card
// already, and the renderer's way there is a long one.
import type { BufferGeometry, Material, WebGLRenderer } from 'three'
import { MAPAS, uniformes } from './uniformes'

/** Where a shader reads a value; of a texture, the first in `cache` is its unit. */
interface Valor {
  readonly addr: WebGLUniformLocation
  readonly cache: ArrayLike<number>
}
interface Dibujado {
  readonly currentProgram: { getUniforms(): { readonly map: Readonly<Record<string, Valor | undefined>> } }
}
const dibujado = (p: unknown): p is Dibujado => typeof p === 'object' && p !== null && 'currentProgram' in p
const enTarjeta = (p: unknown): p is { __webglTexture: WebGLTexture } =>
  typeof p === 'object' && p !== null && '__webglTexture' in p

/**
 * Draws what the geometry shows now, with the present maps in all of the shader's places for them. False, with nothing
 * done, when the renderer has to.
 */
export function repetir(R: WebGLRenderer, material: Material, geo: BufferGeometry, lugares: number): boolean {
  const p = R.properties.get(material)
  if (!dibujado(p)) return false
  const { map } = p.currentProgram.getUniforms()
  // A shader that doesn't use the maps doesn't have them.
  if (!map.uSombra) return false
  const gl = R.getContext()
  gl.uniformMatrix4fv(map.uSombra.addr, false, uniformes.uSombra.value)
  for (let i = 0; i < lugares; i++) {
    const t = R.properties.get(uniformes[MAPAS[i]].value)
    const unidad = map[MAPAS[i]]?.cache[0]
    if (unidad !== undefined && enTarjeta(t))
      R.state.bindTexture(gl.TEXTURE_2D, t.__webglTexture, gl.TEXTURE0 + unidad)
  }
  const { start, count } = geo.drawRange
  gl.drawElements(gl.TRIANGLES, count, gl.UNSIGNED_INT, start * Uint32Array.BYTES_PER_ELEMENT)
  R.info.update(count, gl.TRIANGLES, 1)
  return true
}
