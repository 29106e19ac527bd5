// Motions of the torso alone, over whatever the legs do: aiming, firing and throwing while running.
import { AnimationClip, LoopOnce, LoopRepeat } from 'three'
import { clip } from '../anim'
import { FPS } from '../comun/unidades'
import type { AccionTorso, Cuerpo } from './cuerpo'

/** Rotations of bones 1 to 9: from the spine up, without hip and legs. */
const PISTA_TORSO = /^hueso_[1-9]\.quaternion$/

/** From this share on the torso simply has the motion: the weight would grow without end. */
const LLENO = 0.98
const PESO_LLENO = 50

/** Seconds of a linear hand-over to the next pose. */
export const fundido = (interp: number) => (interp + 1) / FPS

/** The action that plays this clip on the torso, made once; null when the set lacks the clip. */
export function accionTorso(C: Cuerpo, nombre: string): AccionTorso | null {
  const hecha = C.torso.get(nombre)
  if (hecha !== undefined) return hecha
  if (!C.datos) return null
  const c = clip(C.datos, nombre)
  let a: AccionTorso | null = null
  if (c) {
    const pistas = c.tracks.filter(p => PISTA_TORSO.test(p.name))
    const accion = C.an.mx.clipAction(new AnimationClip(`${nombre} (torso)`, c.duration, pistas))
    accion.setEffectiveWeight(0).play()
    a = { accion, f: 0 }
  }
  C.torso.set(nombre, a)
  return a
}

/**
 * Leads the torso to `nombre`, or back to the whole body's motion. The mixer averages actions by weight; the
 * body's has weight 1, so a weight of f / (1 − f) gives the torso's action the share f.
 */
export function actualizarTorso(
  C: Cuerpo,
  nombre: string | null,
  una: boolean,
  interp: number,
  dt: number,
): void {
  const elegida = nombre === null ? null : accionTorso(C, nombre)
  if (elegida && nombre !== C.torsoActual) {
    elegida.accion.reset().setLoop(una ? LoopOnce : LoopRepeat, Number.POSITIVE_INFINITY)
    elegida.accion.clampWhenFinished = una
    elegida.accion.play()
    if (C.torsoActual === null) elegida.f = 0
  }
  C.torsoActual = elegida ? nombre : null
  const paso = dt / fundido(interp)
  for (const a of C.torso.values()) {
    if (!a || (a !== elegida && a.f === 0)) continue
    a.f = a === elegida ? Math.min(1, a.f + paso) : Math.max(0, a.f - paso)
    a.accion.setEffectiveWeight(a.f >= LLENO ? PESO_LLENO : a.f / (1 - a.f))
  }
}
