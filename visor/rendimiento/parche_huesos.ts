// Lets one draw call show a whole crowd: each copy of a body reads its bones, and the colour of the light on it, from
// a row of its own in the texture of bones. What is drawn once reads the first row.
import { type Material, ShaderChunk } from 'three'

const FILA = 'int y = j / size;'

/** For every shader with bones, also those that others make. */
function instalar(): void {
  const antes = ShaderChunk.skinning_pars_vertex
  const ahora = antes.replace(FILA, 'int y = j / size + gl_InstanceID;')
  if (ahora === antes) console.warn('rendimiento: the renderer reads bones in another way')
  ShaderChunk.skinning_pars_vertex = ahora
}
instalar()

const PRINCIPAL = 'void main() {'
const COLOR = 'vec4( diffuse, opacity )'

const VERTICE = /* glsl */ `
  vTinte = texelFetch(boneTexture, ivec2(textureSize(boneTexture, 0).x - 1, gl_InstanceID), 0).rgb;
`

/** Multiplies a material's colour by the one in its row of bones. Its other patches must stand already. */
export function parcheTinte(m: Material): void {
  const previo = m.onBeforeCompile
  const clave = m.customProgramCacheKey
  m.onBeforeCompile = (s, R) => {
    previo.call(m, s, R)
    s.vertexShader = s.vertexShader.replace(PRINCIPAL, `flat varying vec3 vTinte;\n${PRINCIPAL}${VERTICE}`)
    s.fragmentShader = s.fragmentShader
      .replace(PRINCIPAL, `flat varying vec3 vTinte;\n${PRINCIPAL}`)
      .replace(COLOR, 'vec4( diffuse * vTinte, opacity )')
  }
  m.customProgramCacheKey = () => `${clave.call(m)}|tinte`
}
