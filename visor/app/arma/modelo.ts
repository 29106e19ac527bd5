// What weapon models need before they can be shown: the moving slide, the muzzle, and a place before all walls.
import { Box3, type BufferAttribute, type Material, Mesh, NoBlending, type Object3D, Vector3 } from 'three'
import { MODELOS } from '../../armas'
import { materialesDe } from '../../cuerpo_cerca'

// ---------------------------------------------------------------- the slide

/** How far it goes back, m. */
const RECORRIDO = 0.022

interface Corredera {
  pos: BufferAttribute
  /** Places along the barrel at rest, and which vertices move. */
  quieta: Float32Array
  vertices: number[]
}

/** Top of the pistol, or the front's underside. */
const esCorredera = (y: number, z: number) => z > 0.06 || (Math.abs(z + 0.01) < 0.004 && y < -0.12)

const correderas = new WeakMap<Object3D, Corredera[]>()
let corrida = 0
let deQuien: Object3D | null = null

/** Gives the model vertices of its own, as its slide moves by itself. */
export function prepararCorredera(modelo: Object3D): void {
  const partes: Corredera[] = []
  modelo.traverse(m => {
    if (!(m instanceof Mesh)) return
    m.geometry = m.geometry.clone()
    const pos: BufferAttribute = m.geometry.attributes.position
    const vertices: number[] = []
    const quieta = new Float32Array(pos.count)
    for (let n = 0; n < pos.count; n++) {
      quieta[n] = pos.getY(n)
      if (esCorredera(quieta[n], pos.getZ(n))) vertices.push(n)
    }
    if (vertices.length) partes.push({ pos, quieta, vertices })
  })
  correderas.set(modelo, partes)
}

/** `k` 0..1: shut to open. */
export function moverCorredera(modelo: Object3D, k: number): void {
  if (modelo === deQuien && Math.abs(k - corrida) < 0.001) return
  deQuien = modelo
  corrida = k
  for (const { pos, quieta, vertices } of correderas.get(modelo) ?? []) {
    for (const n of vertices) pos.setY(n, quieta[n] + k * RECORRIDO)
    pos.needsUpdate = true
  }
}

// ---------------------------------------------------------------- the muzzle

const P = (x: number, y: number, z: number) => new Vector3(x, y, z)

/** In the model's own frame, by its path. Others are measured. */
const BOCA_ARMA = new Map<string, Vector3>([
  [MODELOS.TERVIK, P(0, -0.25, 0.02)],
  [MODELOS.tervik2, P(0, -0.36, 0.02)],
  [MODELOS.BRANNOC, P(0, -0.5, 0.086)],
])
const caja = new Box3()

/** The lowest point of the model's own geometry, which is where its barrel ends. */
function medirBoca(modelo: Object3D): Vector3 {
  let y = 0
  modelo.traverse(m => {
    if (!(m instanceof Mesh)) return
    caja.setFromBufferAttribute(m.geometry.attributes.position)
    y = Math.min(y, caja.min.y)
  })
  return P(0, y, 0.05)
}

export function bocaDe(ruta: string, modelo: Object3D): Vector3 {
  let p = BOCA_ARMA.get(ruta)
  if (!p) BOCA_ARMA.set(ruta, (p = medirBoca(modelo)))
  return p
}

// ---------------------------------------------------------------- before all walls

/**
 * Part of the picture's depth that the weapon before the eye takes, nearest first: a barrel that reaches into a wall
 * is seen whole. 1 leaves it where it is, as in a headset, where both eyes would notice.
 */
export const hondo = { value: 0.3 }

/**
 * It is drawn after whoever wears optical camouflage: he shows the picture that lies behind him, and a weapon that
 * stood in it already would be seen twice.
 */
const ORDEN = 1

const adelantados = new WeakSet<Material>()

export function adelantar(m: Material): void {
  if (adelantados.has(m)) return
  adelantados.add(m)
  if (!m.transparent) Object.assign(m, { transparent: true, blending: NoBlending, forceSinglePass: true })
  const previo = m.onBeforeCompile
  const clave = m.customProgramCacheKey()
  m.onBeforeCompile = (s, R) => {
    previo.call(m, s, R)
    s.uniforms.uHondo = hondo
    s.vertexShader = `uniform float uHondo;\n${s.vertexShader.replace(
      '#include <logdepthbuf_vertex>',
      '#include <logdepthbuf_vertex>\ngl_Position.z = mix(-gl_Position.w, gl_Position.z, uHondo);',
    )}`
  }
  m.customProgramCacheKey = () => `${clave}|adelante`
}

export function adelantarModelo(modelo: Object3D): void {
  modelo.traverse(m => {
    if (!(m instanceof Mesh)) return
    m.frustumCulled = false
    m.renderOrder = ORDEN
    m.castShadow = m.receiveShadow = false
    m.raycast = () => {}
    for (const mat of materialesDe(m)) adelantar(mat)
  })
}
