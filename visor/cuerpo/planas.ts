// Planar shadows: a character's own meshes, laid flat on the floor below him, for where depth maps cost too
// much. The renderer needs a stencil buffer, or overlapping parts darken the floor twice.
import { EqualStencilFunc, IncrementStencilOp, Mesh, MeshBasicMaterial, type Object3D, Vector3 } from 'three'
import { mallaGemela } from '../comun/gemela'
import type { Luz, LuzNivel } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'

export interface SombraPlana {
  obj: Object3D
  /** Floor height in metres and light direction, as the shader reads them. */
  u: { uPiso: { value: number }; uDir: { value: Vector3 } }
  mallas: Mesh[]
  dir: Vector3
}

const VERTICE = /* glsl */ `
vec4 mvPosition = modelMatrix * vec4(transformed, 1.0);
mvPosition.xyz += uDir * max(0.0, mvPosition.y - uPiso) / max(0.3, -uDir.y);
mvPosition.y = uPiso + 0.02;
mvPosition = viewMatrix * mvPosition;
gl_Position = projectionMatrix * mvPosition;
`

function materialPlano(opacity: number, u: SombraPlana['u']): MeshBasicMaterial {
  const m = new MeshBasicMaterial({
    color: 0,
    transparent: true,
    opacity,
    depthWrite: false,
    stencilWrite: true,
    stencilFunc: EqualStencilFunc,
    stencilRef: 0,
    stencilZPass: IncrementStencilOp,
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -2,
  })
  m.onBeforeCompile = s => {
    Object.assign(s.uniforms, u)
    s.vertexShader = `uniform float uPiso;\nuniform vec3 uDir;\n${s.vertexShader}`.replace(
      '#include <project_vertex>',
      VERTICE,
    )
  }
  m.customProgramCacheKey = () => 'sombra-planar'
  return m
}

function aplastar(m: Mesh, material: MeshBasicMaterial): Mesh {
  const s = mallaGemela(m, material)
  s.position.copy(m.position)
  s.quaternion.copy(m.quaternion)
  s.scale.copy(m.scale)
  s.frustumCulled = false
  s.renderOrder = 1
  s.userData = { sombra: true, propio: true, sinColision: true }
  m.parent?.add(s)
  return s
}

/** Gives every mesh of a character a flat twin beside it. */
export function agregarSombra(obj: Object3D, opacidad = 0.58): SombraPlana {
  const dir = new Vector3(0.2, -1, 0.15).normalize()
  const u = { uPiso: { value: 0 }, uDir: { value: dir } }
  const material = materialPlano(opacidad, u)
  const partes: Mesh[] = []
  obj.traverse(m => {
    if (m instanceof Mesh && !m.userData.sombra && !m.userData.gemela && !m.userData.unidaPersonaje)
      partes.push(m)
  })
  return { obj, u, mallas: partes.map(m => aplastar(m, material)), dir }
}

const punto = new Vector3()
const hacia = new Vector3()
/** A lamp reaches a little beyond its box, and hardly lights from below. Millimetres. */
const HOLGURA = 1.3
const DEBAJO = 400
const MIN_ALTO = 300
const MAX_INCLINA = -0.45

function lamparaCercana(luces: readonly Luz[]): Luz | null {
  let cerca = Infinity
  let cual: Luz | null = null
  for (const l of luces) {
    const caja = l[4] * HOLGURA
    const alto = l[1] - punto.y
    if (Math.abs(l[0] - punto.x) > caja || Math.abs(l[2] - punto.z) > caja || alto < -DEBAJO || alto > caja)
      continue
    const d = Math.hypot(l[0] - punto.x, alto, l[2] - punto.z)
    if (d >= cerca) continue
    cerca = d
    cual = l
  }
  return cual
}

/** Once a frame: `pisoY` is the floor's height in metres. */
export function actualizarSombra(S: SombraPlana, pisoY: number, luz: LuzNivel | null, dt: number): void {
  S.obj.getWorldPosition(punto).divideScalar(MM)
  punto.y += 1000
  const l = luz && lamparaCercana(luz.luces)
  if (l) hacia.set(punto.x - l[0], Math.min(punto.y - l[1], -MIN_ALTO), punto.z - l[2])
  else if (luz?.main) hacia.fromArray(luz.main[0])
  else hacia.set(0.25, -1, 0.15)
  hacia.normalize()
  if (hacia.y > MAX_INCLINA) hacia.y = MAX_INCLINA
  S.dir.lerp(hacia, Math.min(1, 4 * dt))
  S.u.uPiso.value = pisoY
}

export function mostrarSombra(S: SombraPlana, si: boolean): void {
  for (const m of S.mallas) m.visible = si
}
