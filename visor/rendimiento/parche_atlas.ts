// Holds each sample of an atlas within the texture's own rectangle: smoothed edges look a little past their
// triangle, and far surfaces much further.
import { Material } from 'three'

const VERTICE = /* glsl */ `
attribute vec4 atlasRect;
flat varying vec4 vAtlasRect;
#ifdef USE_MAP
  uniform sampler2D map;
#endif
`

/** From the middle of its first texel to the middle of its last one. */
const VERTICE_RECT = /* glsl */ `
#ifdef USE_MAP
  vec2 tamAtlas = vec2(textureSize(map, 0));
  vAtlasRect = vec4(atlasRect.xy + 0.5, atlasRect.xy + atlasRect.zw - 0.5) / tamAtlas.xyxy;
#endif
`

const FRAGMENTO = /* glsl */ `
#ifdef USE_MAP
  diffuseColor *= texture2D(map, clamp(vMapUv, vAtlasRect.xy, vAtlasRect.zw));
#endif
`

const PRINCIPAL = 'void main() {'

/** Copies of a material lose its compile hook, and aren't in here either. */
const parchados = new WeakSet<Material>()

export const tieneParche = (m: Material): boolean => parchados.has(m)

/** What tells the programs of a material's own compile hook apart. */
function clavePrevia(m: Material): () => string {
  const propia = m.customProgramCacheKey
  if (propia !== Material.prototype.customProgramCacheKey) return propia.bind(m)
  const texto = m.onBeforeCompile === Material.prototype.onBeforeCompile ? '' : m.onBeforeCompile.toString()
  return () => texto
}

/** Makes a material draw from an atlas. Its other patches must stand already. */
export function parcheAtlas(m: Material): void {
  if (parchados.has(m)) return
  parchados.add(m)
  const previo = m.onBeforeCompile
  const clave = clavePrevia(m)
  m.onBeforeCompile = (s, R) => {
    previo.call(m, s, R)
    if (s.vertexShader.includes('vAtlasRect')) return
    s.vertexShader = s.vertexShader.replace(PRINCIPAL, `${VERTICE}${PRINCIPAL}${VERTICE_RECT}`)
    s.fragmentShader = s.fragmentShader
      .replace(PRINCIPAL, `flat varying vec4 vAtlasRect;\n${PRINCIPAL}`)
      .replace('#include <map_fragment>', FRAGMENTO)
  }
  m.customProgramCacheKey = () => `${clave()}|atlas`
  m.needsUpdate = true
}
