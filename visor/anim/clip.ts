// Turns one motion of an animation set into a clip for the scene's animation mixer.
import {
  AnimationClip,
  Euler,
  type EulerOrder,
  Quaternion,
  QuaternionKeyframeTrack,
  VectorKeyframeTrack,
} from 'three'
import { ANG, FPS, MM } from '../comun/unidades'
import type { Clip, ConjuntoAnim } from './conjuntos'

/** Order in which the three angles of a bone are composed, for clips built from now on. */
export let ORDEN: EulerOrder = 'ZYX'

export function setOrden(o: EulerOrder): void {
  ORDEN = o
}

const angulos = new Euler()
const giro = new Quaternion()

/** A motion that can be played, or null. */
const buscar = (datos: ConjuntoAnim, nombre: string): Clip | null => {
  const c = Object.hasOwn(datos.clips, nombre) ? datos.clips[nombre] : undefined
  return c && c.cuadros > 0 ? c : null
}

/** All that have the same motions and the same hip play the same clips. */
const hechos = new WeakMap<Clip, Map<string, AnimationClip>>()

/**
 * The clip `nombre` of a set, or null. `raizBase` is where the hip bone rests in the model: the hip
 * moves up and down only, its advance is the caller's business (`paso`).
 */
export function clip(
  datos: ConjuntoAnim,
  nombre: string,
  raizBase: readonly [number, number, number] = [0, 0, 0],
): AnimationClip | null {
  const c = buscar(datos, nombre)
  if (!c) return null
  let suyos = hechos.get(c)
  if (!suyos) hechos.set(c, (suyos = new Map()))
  const clave = [nombre, ORDEN, ...raizBase].join()
  const hecho = suyos.get(clave) ?? armar(datos, nombre, c, raizBase)
  suyos.set(clave, hecho)
  return hecho
}

function armar(
  { huesos, fps = FPS }: ConjuntoAnim,
  nombre: string,
  c: Clip,
  raizBase: readonly [number, number, number],
): AnimationClip {
  // A cycle closes with its first frame, so that it wraps without a jump.
  const claves = c.ciclo && c.cuadros > 1 ? c.cuadros + 1 : c.cuadros
  const tiempos = new Float32Array(claves)
  const caderas = new Float32Array(claves * 3)
  const rotaciones = Array.from({ length: huesos }, () => new Float32Array(claves * 4))
  for (let k = 0; k < claves; k++) {
    const f = k % c.cuadros
    tiempos[k] = k / fps
    caderas[k * 3] = raizBase[0]
    caderas[k * 3 + 1] = c.altura[f] * MM
    caderas[k * 3 + 2] = raizBase[2]
    for (let h = 0; h < huesos; h++) {
      const i = (f * huesos + h) * 3
      angulos.set(c.rot[i] * ANG, c.rot[i + 1] * ANG, c.rot[i + 2] * ANG, ORDEN)
      giro.setFromEuler(angulos).toArray(rotaciones[h], k * 4)
    }
  }
  const pistas = [
    ...rotaciones.map((r, h) => new QuaternionKeyframeTrack(`hueso_${h}.quaternion`, tiempos, r)),
    new VectorKeyframeTrack('hueso_0.position', tiempos, caderas),
  ]
  return new AnimationClip(nombre, c.cuadros / fps, pistas)
}

/** Speed of the root over a whole motion in m/s; null without frames or without root motion. */
export function avanceClip(datos: ConjuntoAnim, nombre: string): number | null {
  const c = buscar(datos, nombre)
  if (!c?.paso) return null
  let x = 0
  let z = 0
  for (let f = 0; f < c.cuadros; f++) {
    x += c.paso[f * 2]
    z += c.paso[f * 2 + 1]
  }
  return (Math.hypot(x, z) / c.cuadros) * (datos.fps ?? FPS) * MM
}
