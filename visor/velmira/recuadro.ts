// The part of the picture that a camouflaged character will read: his box on the screen, drawn together towards the
// middle of the view as the material does it.
import {
  Box3,
  type Camera,
  Mesh,
  type Object3D,
  type Skeleton,
  SkinnedMesh,
  Sphere,
  Vector3,
  type Vector4,
} from 'three'

/** How far a body reaches round each of its bones, m. */
const CARNE = 0.35
/** What the material leaves of a pixel's distance from the middle. */
export const ENCOGE = 0.75
const MARGEN = 2
const CERCA_MIN = 0.05

export interface Recuadro {
  x: number
  y: number
  ancho: number
  alto: number
}

const caja = new Box3()
const punto = new Vector3()
const esfera = new Sphere()
/** Corners of the box in the eye's space; bit 0 of the index is x, 1 is y, 2 is z. */
const esquinas = Array.from({ length: 8 }, () => new Vector3())
const ARISTAS = [0, 1, 2, 3, 4, 5, 6, 7].flatMap(a =>
  [1, 2, 4].flatMap(bit => (a & bit ? [] : ([[a, a | bit]] as const))),
)

/** All parts of a body share one. */
let huesos: Skeleton | null = null

function abarcar(o: Object3D): void {
  if (!o.visible) return
  if (o instanceof SkinnedMesh) {
    if (o.skeleton !== huesos)
      for (const hueso of o.skeleton.bones) {
        caja.expandByPoint(hueso.getWorldPosition(punto).addScalar(CARNE))
        caja.expandByPoint(punto.subScalar(2 * CARNE))
      }
    huesos = o.skeleton
  } else if (o instanceof Mesh) {
    if (!o.geometry.boundingSphere) o.geometry.computeBoundingSphere()
    if (o.geometry.boundingSphere) {
      esfera.copy(o.geometry.boundingSphere).applyMatrix4(o.matrixWorld)
      caja.expandByPoint(punto.copy(esfera.center).addScalar(esfera.radius))
      caja.expandByPoint(punto.copy(esfera.center).subScalar(esfera.radius))
    }
  }
  for (const hijo of o.children) abarcar(hijo)
}

let x0 = 0
let x1 = 0
let y0 = 0
let y1 = 0

function proyectar(p: Vector3, cam: Camera, vista: Vector4): void {
  punto.copy(p).applyMatrix4(cam.projectionMatrix)
  const x = vista.x + (punto.x * 0.5 + 0.5) * vista.z
  const y = vista.y + (punto.y * 0.5 + 0.5) * vista.w
  x0 = Math.min(x0, x)
  x1 = Math.max(x1, x)
  y0 = Math.min(y0, y)
  y1 = Math.max(y1, y)
}

/** In pixels from the lower left; null when he has no place in this view. The answer is one reused record. */
export function recuadroDe(raiz: Object3D, cam: Camera, vista: Vector4): Recuadro | null {
  caja.makeEmpty()
  huesos = null
  abarcar(raiz)
  if (caja.isEmpty()) return null
  const { min, max } = caja
  for (let i = 0; i < 8; i++)
    esquinas[i]
      .set(i & 1 ? max.x : min.x, i & 2 ? max.y : min.y, i & 4 ? max.z : min.z)
      .applyMatrix4(cam.matrixWorldInverse)
  const near = 'near' in cam && typeof cam.near === 'number' ? cam.near : 0
  const z = -Math.max(CERCA_MIN, near)
  x0 = y0 = Number.POSITIVE_INFINITY
  x1 = y1 = Number.NEGATIVE_INFINITY
  for (const e of esquinas) if (e.z <= z) proyectar(e, cam, vista)
  for (const [a, b] of ARISTAS) {
    const p = esquinas[a]
    const q = esquinas[b]
    if (p.z <= z === q.z <= z) continue
    proyectar(corte.lerpVectors(p, q, (z - p.z) / (q.z - p.z)), cam, vista)
  }
  if (x1 < x0) return null

  const medio = vista.x + vista.z / 2
  const izq = Math.max(vista.x, Math.floor(medio + (x0 - medio) * ENCOGE - MARGEN))
  const der = Math.min(vista.x + vista.z, Math.ceil(medio + (x1 - medio) * ENCOGE + MARGEN))
  const bajo = Math.max(vista.y, Math.floor(y0 - MARGEN))
  const arriba = Math.min(vista.y + vista.w, Math.ceil(y1 + MARGEN))
  if (der <= izq || arriba <= bajo) return null
  recuadro.x = izq
  recuadro.y = bajo
  recuadro.ancho = der - izq
  recuadro.alto = arriba - bajo
  return recuadro
}

const corte = new Vector3()
const recuadro: Recuadro = { x: 0, y: 0, ancho: 0, alto: 0 }
