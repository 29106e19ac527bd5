// The panel in the lift: three buttons below one another, each with its part of one picture.
import {
  BufferAttribute,
  BufferGeometry,
  type Camera,
  DoubleSide,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  Raycaster,
  SRGBColorSpace,
  Vector2,
} from 'three'
import { texturaCompartida } from '../compartidos'
import { MM } from '../comun/unidades'

export const BOTONES = 3
/** Multiplies the picture: the chosen button, and the others. */
const LUZ = [97 / 128, 128 / 128, 138 / 128] as const
const SOMBRA = 32 / 128

/** `centro` and size (width, height, depth) in mm, from the middle of the lift's floor. */
export function crearPanel(
  centro: readonly number[],
  [ancho, alto, fondo]: readonly number[],
  imagen: string | undefined,
): Mesh[] {
  // Edges are cut to whole millimetres before they become metres. `y` is the upper edge, from
  // which the buttons are counted down.
  const x0 = Math.trunc(centro[0] - ancho / 2) * MM
  const x1 = x0 + ancho * MM
  const y = Math.trunc(centro[1] + alto / 2) * MM
  const z = Math.trunc(centro[2] - fondo / 2) * MM
  const paso = (alto * MM) / BOTONES
  const map = imagen ? texturaCompartida(`assets/${imagen}`) : null
  return Array.from({ length: BOTONES }, (_, k) => {
    const g = new BufferGeometry()
    const [arriba, abajo] = [y - k * paso, y - (k + 1) * paso]
    // The corners start at the larger x, where u is 0, so the picture reads the right way round
    // for somebody who looks towards +z.
    const p = [x1, arriba, z, x1, abajo, z, x0, abajo, z, x0, arriba, z]
    // v grows upwards: button 0 has the part from 2/3 to 1, button 2 that from 0 to 1/3.
    const [v1, v0] = [1 - k / BOTONES, 1 - (k + 1) / BOTONES]
    g.setAttribute('position', new BufferAttribute(new Float32Array(p), 3))
    g.setAttribute('uv', new BufferAttribute(new Float32Array([0, v1, 0, v0, 1, v0, 1, v1]), 2))
    g.setIndex([0, 1, 2, 0, 2, 3])
    // Each button has a material of its own, since `pintarPanel` colours them one by one.
    const m = new Mesh(g, new MeshBasicMaterial({ map, side: DoubleSide, alphaTest: 0.5 }))
    m.userData = { boton: k, sinColision: true }
    return m
  })
}

/**
 * With a number outside 0 to 2, such as −1, all three are dark.
 */
export function pintarPanel(botones: readonly Mesh[], elegido: number): void {
  botones.forEach((m, k) => {
    if (!(m.material instanceof MeshBasicMaterial)) return
    const [r, g, b] = k === elegido ? LUZ : [SOMBRA, SOMBRA, SOMBRA]
    m.material.color.setRGB(r, g, b, SRGBColorSpace)
  })
}

const rayo = new Raycaster()
const punto = new Vector2()

/** The button under the pointer, or −1. */
export function botonEn(botones: readonly Mesh[], cam: Object3D | undefined, e: PointerEvent): number {
  if (!cam || !esCamara(cam)) return -1
  const r =
    e.target instanceof HTMLCanvasElement
      ? e.target.getBoundingClientRect()
      : { left: 0, top: 0, width: innerWidth, height: innerHeight }
  // From pixels to −1…1 with y upwards: in a view 800 wide that starts at 0, x = 600 gives 0.5.
  punto.set(((e.clientX - r.left) / r.width) * 2 - 1, 1 - ((e.clientY - r.top) / r.height) * 2)
  rayo.setFromCamera(punto, cam)
  // Hits come nearest first; without one the index yields undefined, which ends as −1.
  const k: unknown = rayo.intersectObjects([...botones], false)[0]?.object.userData.boton
  return typeof k === 'number' ? k : -1
}

const esCamara = (o: Object3D): o is Camera => 'isCamera' in o

/**
 * Frees geometries and materials only: the meshes stay in their parent until somebody takes them
 * out.
 */
export function soltarPanel(botones: readonly Mesh[]): void {
  for (const m of botones) {
    m.geometry.dispose()
    // Its picture is shared.
    for (const x of [m.material].flat()) x.dispose()
  }
}
