// Puts the camera and every model where a frame has them.
import { type Object3D, Vector3 } from 'three'
import { ANG, MM } from '../comun/unidades'
import { BLOQUE, CAMARA } from './datos'
import type { Demo } from './demo'
import { ALTO_PROY, encuadrar } from './encuadre'
import type { ModeloVivo } from './tipos'

/**
 * A positive roll turns the camera clockwise, as seen from behind it.
 */
export const SIGNO_ROLL = -1
/**
 * Distance of projection for a frame that stores 0; it gives a `fov` of about 42.2 degrees.
 */
const CLIP = 320

/**
 * Shared by all calls, to spare new vectors in every frame; `proyectar` borrows `mira` too, so
 * neither keeps a value between calls.
 */
const ojo = new Vector3()
const mira = new Vector3()

const girar = (o: Object3D, v: Int16Array, k: number) =>
  o.rotation.set(v[k] * ANG, v[k + 1] * ANG, v[k + 2] * ANG)

/**
 * `p` is where the model's block begins in `v`. A model that didn't load stays hidden whatever the
 * frame says.
 */
function posar(m: ModeloVivo, v: Int16Array, p: number): void {
  m.raiz.visible = v[p + BLOQUE.visible] !== 0 && m.obj !== null
  if (!m.raiz.visible) return
  const lugar = p + BLOQUE.lugar
  girar(m.raiz, v, p + BLOQUE.giro)
  m.raiz.position.set(v[lugar] * MM, v[lugar + 1] * MM, v[lugar + 2] * MM)
  for (let j = 0; j < m.n; j++) {
    const h = m.huesos[j]
    // A missing bone keeps its place in `huesos` as null, so the others still read their own three
    // values: bone 2 starts 6 after the first.
    if (h) girar(h, v, p + BLOQUE.huesos + 3 * j)
  }
  // Copied after the loop, which has just given the head its new turn.
  const cabeza = m.huesos[6]
  if (m.cara && cabeza) m.cara.quaternion.copy(cabeza.quaternion)
}

/** Frames count from 1. */
export function aplicarCuadro(demo: Demo, c: number): void {
  const { datos: v, stride, camara } = demo
  // A frame out of range leaves the picture as it was.
  if (!v || c < 1 || c > demo.n) return
  demo.cuadro = c
  const o = (c - 1) * stride
  const e = o + CAMARA.ojo
  const t = o + CAMARA.mira
  ojo.set(v[e], v[e + 1], v[e + 2]).multiplyScalar(MM)
  mira.set(v[t], v[t + 1], v[t + 2]).multiplyScalar(MM)
  camara.position.copy(ojo)
  camara.up.set(0, 1, 0)
  // A camera without a direction stays turned as it was: its roll would add up with every display frame.
  if (Math.abs(mira.x - ojo.x) + Math.abs(mira.y - ojo.y) + Math.abs(mira.z - ojo.z) > 1e-6) {
    camara.lookAt(mira)
    // `lookAt` overwrites the whole rotation, so the roll can only come after it.
    const roll = v[o + CAMARA.roll]
    if (roll) camara.rotateZ(SIGNO_ROLL * roll * ANG)
  }
  const fov = (2 * Math.atan(ALTO_PROY / (v[o + CAMARA.clip] || CLIP)) * 180) / Math.PI
  // `encuadrar` leaves `fov` as it is set here, so the comparison is between the angles of frames,
  // even where the projection uses a wider one.
  if (Math.abs(fov - camara.fov) > 1e-4) {
    camara.fov = fov
    encuadrar(demo)
  }
  for (const m of demo.modelos) posar(m, v, o + m.offset)
  demo._actualizarSombras()
}

const redondo = (v: number, cifras: number) => Number(v.toFixed(cifras))
const lugar = (p: Vector3) => p.toArray().map(v => redondo(v, 3))

export interface Proyeccion {
  cuadro: number
  t: number
  fov: number
  aspect: number
  ojo: number[]
  modelos: {
    nombre: string
    tipo: number
    raiz: number[]
    /** Percent of the frame, from its top left corner. */
    pantalla: number[]
    enCuadro: boolean
    /**
     * World heights of the lowest and highest bone, or of the root where no bone was found.
     */
    huesoMin_y: number
    huesoMax_y: number
  }[]
}

/** Where everybody stands in the picture, for whoever checks a scene. */
export function proyectar(demo: Demo): Proyeccion {
  const { camara } = demo
  // `project` uses the inverse of the camera's matrix, which may be older than its pose if nothing
  // was drawn since.
  camara.updateMatrixWorld()
  return {
    cuadro: demo.cuadro,
    t: redondo(demo.tiempo, 3),
    fov: redondo(camara.fov, 2),
    aspect: redondo(camara.aspect, 3),
    ojo: lugar(camara.position),
    modelos: demo.modelos
      .filter(m => m.raiz.visible)
      .map(m => {
        const raiz = m.raiz.getWorldPosition(new Vector3())
        const ndc = raiz.clone().project(camara)
        const altos = m.huesos.flatMap(h => (h ? [h.getWorldPosition(mira).y] : []))
        return {
          nombre: m.info.nombre,
          tipo: m.info.tipo,
          raiz: lugar(raiz),
          pantalla: [redondo(((ndc.x + 1) / 2) * 100, 1), redondo(((1 - ndc.y) / 2) * 100, 1)],
          enCuadro: Math.abs(ndc.x) <= 1 && Math.abs(ndc.y) <= 1 && ndc.z < 1,
          huesoMin_y: redondo(altos.length ? Math.min(...altos) : raiz.y, 3),
          huesoMax_y: redondo(altos.length ? Math.max(...altos) : raiz.y, 3),
        }
      }),
  }
}
