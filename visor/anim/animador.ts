// Plays the motions of a set on one model, each blending into the next.
import { type AnimationAction, type AnimationMixer, LoopOnce, LoopRepeat, type Object3D } from 'three'
import { limitar } from '../comun/unidades'
import { clip } from './clip'
import type { ConjuntoAnim } from './conjuntos'
import { Mezclador, Movimiento } from './mezclador'

export interface OpcionesTocar {
  /** Seconds of the hand-over from the pose before. */
  fundido?: number
  /** Off: plays once and holds the last frame. */
  loop?: boolean
  /** Seconds into the clip at which it starts. */
  offset?: number
  /** Loops forwards and backwards. */
  idaVuelta?: boolean
}

export interface Animador {
  readonly mx: AnimationMixer
  /** Name of the clip that plays now. */
  readonly actual: string | null
  /** Starts a clip, or answers the running one unchanged. Null, and no change, when the set lacks it. */
  tocar(nombre: string, opciones?: OpcionesTocar): AnimationAction | null
}

/** Share of a clip in the pose, on its way from one value to another. */
interface Cuota {
  de: number
  a: number
  /** Mixer time at which the way began, and its seconds. */
  t0: number
  dur: number
}

/** `registrar` gets the mixer, so that the page's loop can advance it. */
export function animador(
  obj: Object3D,
  datos: ConjuntoAnim,
  registrar?: (mx: AnimationMixer) => void,
): Animador {
  const mx = new Mezclador(obj)
  const base = obj.getObjectByName('hueso_0')?.position.toArray()
  const acciones = new Map<string, AnimationAction[]>()
  const cuotas = new Map<AnimationAction, Cuota>()
  let actual: string | null = null
  let accion: AnimationAction | null = null
  registrar?.(mx)

  const cuotaAhora = (a: AnimationAction) => {
    const c = cuotas.get(a)
    return c ? c.de + (c.a - c.de) * limitar((mx.time - c.t0) / c.dur, 0, 1) : 0
  }

  /** An action of the clip that doesn't show any more. One that comes back while it still fades has a twin. */
  const accionDe = (nombre: string, idaVuelta: boolean): AnimationAction | null => {
    const c = clip(datos, nombre, base)
    if (!c) return null
    const clave = idaVuelta ? `${nombre} ↔` : nombre
    const hechas = acciones.get(clave)
    if (!hechas) {
      const nueva = mx.clipAction(idaVuelta ? new Movimiento(c, true) : c)
      acciones.set(clave, [nueva])
      return nueva
    }
    const libre = hechas.reduce((x, y) => (cuotaAhora(y) < cuotaAhora(x) ? y : x))
    if (hechas.length > 1 || cuotaAhora(libre) === 0) return libre
    hechas.push(mx.clipAction(new Movimiento(c, idaVuelta)))
    return hechas[1]
  }

  /**
   * Fades out whatever shows, and tells whether anything did. A clip may be left in the middle of its
   * own blend: each goes down from the share that it has, and together they start at 1, or the rest
   * pose would shine through.
   */
  const soltar = (dur: number): boolean => {
    let total = 0
    for (const a of cuotas.keys()) total += cuotaAhora(a)
    for (const a of cuotas.keys()) {
      const de = total > 0 ? cuotaAhora(a) / total : 0
      if (de > 0 && dur > 0) {
        a.setEffectiveWeight(de).fadeOut(dur)
        cuotas.set(a, { de, a: 0, t0: mx.time, dur })
      } else {
        a.stop()
        cuotas.delete(a)
      }
    }
    return cuotas.size > 0
  }

  return {
    mx,
    get actual() {
      return actual
    },
    tocar(nombre, { fundido = 0.25, loop = true, offset = 0, idaVuelta = false } = {}) {
      if (nombre === actual) return accion
      const a = accionDe(nombre, loop && idaVuelta)
      if (!a) return null
      cuotas.delete(a)
      const funde = soltar(fundido)
      a.reset().setEffectiveTimeScale(1).setEffectiveWeight(1)
      a.setLoop(loop ? LoopRepeat : LoopOnce, Number.POSITIVE_INFINITY)
      a.clampWhenFinished = !loop
      a.time = offset
      if (funde) a.fadeIn(fundido)
      a.play()
      cuotas.set(a, { de: funde ? 0 : 1, a: 1, t0: mx.time, dur: funde ? fundido : 1 })
      actual = nombre
      accion = a
      return a
    },
  }
}
