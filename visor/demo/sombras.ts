// Shadows under the people of a scene: a quad on the floor, as large as four of their bones lie apart.
import {
  AddEquation,
  CustomBlending,
  Mesh,
  OneFactor,
  PlaneGeometry,
  ReverseSubtractEquation,
  ShaderMaterial,
  type Texture,
  Vector3,
  ZeroFactor,
} from 'three'
import { alturaEn } from '../comun/suelos'
import type { Demo } from './demo'
import type { ModeloVivo, Sombra } from './tipos'

/** Metres: a floor further below belongs to another storey; a root is that high above the feet's lowest bone. */
const LEJOS = 2.5
const PIE = 0.08
/** The stage's own floors are found from a little lower: their search reaches up by a whole step. */
const BAJO = 0.05
/** Above the floor, so that the two don't flicker. */
const SOBRE = 0.012

/** Takes its colour away from the picture, and leaves the target's opacity alone. */
export const RESTAR = {
  blending: CustomBlending,
  blendEquation: ReverseSubtractEquation,
  blendSrc: OneFactor,
  blendDst: OneFactor,
  blendEquationAlpha: AddEquation,
  blendSrcAlpha: ZeroFactor,
  blendDstAlpha: OneFactor,
} as const

/** The picture's background is dark grey, not black: without it the quad's edge doesn't show. */
export const matSombra = (textura: Texture, [r, g, b]: readonly number[]): ShaderMaterial =>
  new ShaderMaterial({
    uniforms: { mapa: { value: textura }, color: { value: new Vector3(r, g, b).divideScalar(128) } },
    vertexShader: `
varying vec2 vUv;
void main() {
  vUv = uv;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}`,
    fragmentShader: `
uniform sampler2D mapa; uniform vec3 color; varying vec2 vUv;
void main() {
  vec4 t = texture2D(mapa, vUv);
  gl_FragColor = vec4(max(t.rgb - 0.035, 0.0) * t.a * color, 1.0);
}`,
    ...RESTAR,
    transparent: true,
    depthWrite: false,
    toneMapped: false,
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -2,
  })

export function quitarSombra(s: Sombra): void {
  s.malla?.removeFromParent()
  s.malla?.geometry.dispose()
  s.malla?.material.dispose()
  s.malla = null
}

function crearMalla(textura: Texture, rgb: readonly number[]): NonNullable<Sombra['malla']> {
  const forma = new PlaneGeometry()
  forma.setIndex([0, 2, 1, 1, 2, 3])
  const m = new Mesh(forma, matSombra(textura, rgb))
  m.frustumCulled = false
  m.renderOrder = 3
  m.rotation.order = 'YXZ'
  return m
}

const base = new Vector3()
const punto = new Vector3()
const raiz = new Vector3()

const huesoDe = (s: Sombra, m: ModeloVivo, i: number) => m.huesos[s.huesos[i]] ?? m.huesos[0] ?? m.raiz

/** Shapes the quad by how far the other three bones lie from the first, along and across the model. */
function medir(s: Sombra, m: ModeloVivo, yaw: number, malla: NonNullable<Sombra['malla']>): void {
  huesoDe(s, m, 0).getWorldPosition(base)
  let x0 = Infinity
  let x1 = -Infinity
  let z0 = Infinity
  let z1 = -Infinity
  for (let i = 1; i < 4; i++) {
    huesoDe(s, m, i).getWorldPosition(punto)
    const dx = base.x - punto.x
    const dz = base.z - punto.z
    const lejos = Math.hypot(dx, dz)
    const dir = Math.atan2(dx, dz) - yaw
    const x = lejos * Math.sin(dir)
    const z = lejos * Math.cos(dir)
    x0 = Math.min(x0, x)
    x1 = Math.max(x1, x)
    z0 = Math.min(z0, z)
    z1 = Math.max(z1, z)
  }
  let x = (x1 - x0) / 2
  let z = (z1 - z0) / 2
  let cerca: number
  let lejos: number
  if (z > 0.5) {
    // Somebody lies there.
    x += 0.1
    cerca = 0.01 - z
    lejos = z + 0.05
  } else {
    x += 0.2
    z += 0.2
    cerca = -z
    lejos = z
  }
  const p = malla.geometry.attributes.position
  p.setXYZ(0, -x, 0, cerca)
  p.setXYZ(1, x, 0, cerca)
  p.setXYZ(2, -x, 0, lejos)
  p.setXYZ(3, x, 0, lejos)
  p.needsUpdate = true
}

/** Height of the floor that a model stands on. */
function piso(demo: Demo, m: ModeloVivo, { x, y, z }: Vector3): number {
  const h = demo.o.pisoEn?.(x, y + 0.5, z) ?? alturaEn(demo._pisos, x, z, y - BAJO)
  if (h !== null && h >= y - LEJOS) return h
  let bajo = Infinity
  for (const hueso of m.huesos) if (hueso) bajo = Math.min(bajo, hueso.getWorldPosition(punto).y)
  return bajo < Infinity ? bajo - PIE : y
}

/** After each frame's poses. */
export function actualizarSombras(demo: Demo): void {
  const { _texturaSombra: textura, grupo } = demo
  if (!textura || !grupo) return
  for (const s of demo._sombras) {
    const m = demo.modelos[s.modelo]
    if (!m || !s.vivo) continue
    if (!s.malla) grupo.add((s.malla = crearMalla(textura, s.rgb)))
    s.malla.visible = m.raiz.visible
    if (!m.raiz.visible) continue
    const yaw = m.raiz.rotation.y
    medir(s, m, yaw, s.malla)
    m.raiz.getWorldPosition(raiz)
    s.malla.position.set(raiz.x, piso(demo, m, raiz) + SOBRE, raiz.z)
    s.malla.rotation.set(0, yaw, 0)
  }
}
