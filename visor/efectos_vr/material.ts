// Light as the console adds it: five bits a channel, colours with 128 as 1, black texels transparent.
import {
  AdditiveBlending,
  DoubleSide,
  NearestFilter,
  NoColorSpace,
  ShaderMaterial,
  type Texture,
  TextureLoader,
} from 'three'
import { mensajeDe, registrarError } from '../comun/registro'

const VERTICE = /* glsl */ `
attribute vec3 col;
varying vec2 vUv;
varying vec3 vCol;
void main() {
  vUv = uv;
  vCol = col;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}
`
const FRAGMENTO = /* glsl */ `
uniform sampler2D uTex;
uniform float uFuerza;
varying vec2 vUv;
varying vec3 vCol;
void main() {
  vec3 t = floor(texture2D(uTex, vUv).rgb * 255.0 + 0.5);
  if (t == vec3(0.0)) discard;
  // A hair more, so that a whole number stays one on its way through the triangle.
  vec3 c = min(floor(floor(t / 8.0) * vCol / 128.0 + 0.002), 31.0);
  gl_FragColor = vec4(c / 31.0 * uFuerza, 1.0);
}
`

/** `abr` 3 adds a quarter of the light, all others the whole. */
export const materialConsola = (
  textura: Texture | null,
  { abr = 1 }: { abr?: number } = {},
): ShaderMaterial =>
  new ShaderMaterial({
    name: 'consola',
    vertexShader: VERTICE,
    fragmentShader: FRAGMENTO,
    uniforms: { uTex: { value: textura }, uFuerza: { value: abr === 3 ? 0.25 : 1 } },
    transparent: true,
    blending: AdditiveBlending,
    depthWrite: false,
    side: DoubleSide,
    forceSinglePass: true,
    fog: false,
    toneMapped: false,
  })

const texturas = new Map<string, Promise<Texture | null>>()

async function cargar(url: string): Promise<Texture | null> {
  try {
    const t = await new TextureLoader().loadAsync(url)
    t.colorSpace = NoColorSpace
    t.magFilter = t.minFilter = NearestFilter
    t.generateMipmaps = false
    return t
  } catch (e) {
    registrarError('vr', `${url}: ${mensajeDe(e)}`)
    return null
  }
}

/** Asked for once; null when it can't be had. */
export function texturaConsola(url: string): Promise<Texture | null> {
  let t = texturas.get(url)
  if (!t) texturas.set(url, (t = cargar(url)))
  return t
}
