// Shining parts of the doll: a second skin over some faces of a piece, which shows a picture of the surroundings by the
// way in which each vertex looks.
import {
  AdditiveBlending,
  type Blending,
  BufferGeometry,
  DoubleSide,
  Mesh,
  NormalBlending,
  type Object3D,
  ShaderMaterial,
  SubtractiveBlending,
  Texture,
  Vector2,
} from 'three'
import { mallasDe } from '../comun/mallas'
import { muestra } from '../comun/muestras'
import type { DatosBrillo } from './tipos'

const VERTICE = /* glsl */ `
uniform vec2 uCentro;
uniform vec2 uEscala;
varying vec2 vUv;
void main() {
  vec3 n = normalize(normalMatrix * normal);
  vUv = uCentro + vec2(-n.x, n.y) * uEscala;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}
`
const FRAGMENTO = /* glsl */ `
uniform sampler2D uTex;
uniform float uFuerza;
varying vec2 vUv;
void main() {
  vec4 t = texture2D(uTex, vUv);
  if (t.a < 0.5) discard;
  gl_FragColor = vec4(t.rgb * uFuerza, 1.0);
}
`

const MEZCLAS: readonly Blending[] = [NormalBlending, AdditiveBlending, SubtractiveBlending, AdditiveBlending]

/** `abr`: 0 covers, 1 adds, 2 subtracts, 3 adds a quarter. */
export function materialBrillo(textura: Texture, abr: number): ShaderMaterial {
  const { width: w, height: h } = medidas(textura)
  // The picture is round; its middle and its radius in whole texels.
  const cx = (w - 1) >> 1
  const cy = (h - 1) >> 1
  const blending = MEZCLAS[abr]
  return new ShaderMaterial({
    name: 'brillo',
    vertexShader: VERTICE,
    fragmentShader: FRAGMENTO,
    uniforms: {
      uTex: { value: textura },
      uFuerza: { value: abr === 3 ? 0.25 : 1 },
      uCentro: { value: new Vector2((cx + 0.5) / w, 1 - (cy + 0.5) / h) },
      uEscala: { value: new Vector2((cx - 1) / w, (cx - 1) / h) },
    },
    blending,
    // Without it the renderer doesn't subtract.
    premultipliedAlpha: blending === SubtractiveBlending,
    transparent: true,
    depthWrite: false,
    side: DoubleSide,
    forceSinglePass: true,
    polygonOffset: true,
    polygonOffsetFactor: -1,
    polygonOffsetUnits: -4,
    fog: false,
    toneMapped: false,
  })
}

const medidas = ({ image }: Texture): { width: number; height: number } => {
  const { width, height } = Object(image)
  return width > 0 && height > 0 ? { width, height } : { width: 1, height: 1 }
}

/** The faces whose first vertex belongs to one of the objects: each is four vertices in turn. */
function caras(mapa: readonly number[], objetos: ReadonlySet<number>): number[] {
  const indices: number[] = []
  for (let v = 0; v + 3 < mapa.length; v += 4)
    if (objetos.has(mapa[v] >> 8)) indices.push(v, v + 1, v + 2, v, v + 2, v + 3)
  return indices
}

/** Hangs the shine below the meshes of its piece. It shares their buffers, so that it changes shape with them. */
export function ponerBrillo(
  pieza: Object3D,
  { mapa, objetos }: Pick<DatosBrillo, 'mapa' | 'objetos'>,
  material: ShaderMaterial,
): Mesh[] {
  const puestos: Mesh[] = []
  mallasDe(pieza).forEach((malla, k) => {
    const suyo = mapa[k]
    const { position, normal } = malla.geometry.attributes
    if (suyo?.length !== position.count) return
    const indices = caras(suyo, objetos)
    if (indices.length === 0) return
    const g = new BufferGeometry().setIndex(indices)
    g.setAttribute('position', position)
    if (normal) g.setAttribute('normal', normal)
    const m = new Mesh(g, material)
    m.renderOrder = 2
    m.frustumCulled = false
    m.raycast = () => {}
    Object.assign(m.userData, { brillo: true, sinColision: true })
    malla.add(m)
    puestos.push(m)
  })
  return puestos
}

muestra(() => new Mesh(undefined, materialBrillo(new Texture(), 1)))
