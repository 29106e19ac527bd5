// How the weapon before the eye moves: a spring that a shot kicks, the slide, the walk, the turning view, the
// reload, and what the hand does with things that are thrown or placed. Metres, seconds, radians.
import type { EstadoAnim } from '../../armas'
import { limitar, normalizarAngulo } from '../../comun/unidades'

const RESORTE = { rigidez: 520, freno: 30, paso: 0.004, kick: [-0.4, 1.2], vk: 40 } as const
/** How quickly the slide goes, and comes back; seconds that a shot holds it. */
const CORREDERA = { va: 30, vuelve: 18, tiro: 0.04 } as const
const MAX = { vel: 7, sway: 0.05 } as const

export const anim = {
  /** Recoil: place and speed of the spring. */
  kick: 0,
  vk: 0,
  /** Way of the slide, 0..1, and seconds for which a shot still holds it back. */
  corr: 0,
  golpeCorr: 0,
  /** Phase of the walk. */
  bob: 0,
  /** What lags behind the turning view. */
  swayX: 0,
  swayY: 0,
  yawPrev: 0,
  pitchPrev: 0,
  posPrev: { x: 0, z: 0 },
}
type Anim = Pick<typeof anim, 'kick' | 'vk' | 'corr' | 'golpeCorr'>

/** Stable also when a frame takes long. */
export function resorte(a: Anim, dt: number): void {
  const n = Math.ceil(dt / RESORTE.paso - 1e-9)
  const h = dt / n
  for (let i = 0; i < n; i++) {
    a.vk += (-RESORTE.rigidez * a.kick - RESORTE.freno * a.vk) * h
    a.kick += a.vk * h
  }
  a.kick = limitar(a.kick, RESORTE.kick[0], RESORTE.kick[1])
  a.vk = limitar(a.vk, -RESORTE.vk, RESORTE.vk)
}

/** An empty pistol stays open. */
export function correr(a: Anim, dt: number, vacia: boolean): void {
  if (a.golpeCorr > 0) {
    a.golpeCorr -= dt
    a.corr = 1
    return
  }
  const ritmo = !vacia && a.corr > 0.5 ? CORREDERA.vuelve : CORREDERA.va
  a.corr += ((vacia ? 1 : 0) - a.corr) * Math.min(1, dt * ritmo)
}

/** A shot: the weapon kicks, and its slide goes back. */
export function patear(retroceso: number, conCorredera: boolean): void {
  anim.vk += retroceso
  if (conCorredera) anim.golpeCorr = CORREDERA.tiro
}

/** Offsets of the pose. */
export interface Desvio {
  x: number
  y: number
  z: number
  /** About the three axes. */
  rx: number
  ry: number
  rz: number
}

export const nuevoDesvio = (): Desvio => ({ x: 0, y: 0, z: 0, rx: 0, ry: 0, rz: 0 })

/** What the walk and the turning view add; the player is at `p`. */
export function andar(
  s: Desvio,
  dt: number,
  p: { x: number; z: number },
  mira: { yaw: number; pitch: number },
  agachado: boolean,
  ahora: number,
): void {
  const a = anim
  const vel = Math.min(MAX.vel, Math.hypot(p.x - a.posPrev.x, p.z - a.posPrev.z) / dt)
  a.posPrev.x = p.x
  a.posPrev.z = p.z
  a.bob += dt * (4 + 1.6 * vel) * (vel > 0.3 ? 1 : 0.25)
  const amp = Math.min(1, vel / 3) * (agachado ? 0.5 : 1)
  const gira = limitar(normalizarAngulo(mira.yaw - a.yawPrev) * 0.6, -MAX.sway, MAX.sway)
  const sube = limitar((mira.pitch - a.pitchPrev) * 0.6, -MAX.sway, MAX.sway)
  a.yawPrev = mira.yaw
  a.pitchPrev = mira.pitch
  const k = Math.min(1, 10 * dt)
  a.swayX += (gira - a.swayX) * k
  a.swayY += (sube - a.swayY) * k
  s.x += Math.sin(a.bob) * 0.008 * amp + 0.4 * a.swayX
  s.y += -Math.abs(Math.cos(a.bob)) * 0.01 * amp + Math.sin(ahora / 900) * 0.0015 - 0.3 * a.swayY
  s.ry += a.swayX
  s.rz += 0.5 * a.swayX
}

/** `k` 0..1 of the way through a reload: the weapon goes down and comes back. */
export function recargar(s: Desvio, k: number): void {
  const rd = Math.sin(Math.PI * Math.max(0, k))
  s.y -= 0.12 * rd
  s.rx -= 0.6 * rd
  s.rz += 0.35 * rd
}

const sumar = (s: Desvio, y: number, z: number, rx: number): void => {
  s.y += y
  s.z += z
  s.rx += rx
}

const TIRA = 0.23
const poner = (s: Desvio, t: number): void => {
  const k = Math.sin(Math.PI * Math.min(1, t / 0.55))
  sumar(s, -0.2 * k, -0.12 * k, -0.7 * k)
}

/** By kind of gesture, `t` seconds after its start. */
export const GESTOS: Partial<Record<EstadoAnim['tipo'], (s: Desvio, t: number) => void>> = {
  mantiene(s, t) {
    const k = Math.min(1, t / 0.2)
    sumar(s, 0.06 * k, 0.07 * k, 0.55 * k)
  },
  tira(s, t) {
    if (t < TIRA) {
      const p = t / TIRA
      sumar(s, 0.06 - 0.18 * p, 0.07 - 0.27 * p, 0.55 - 1.45 * p)
      return
    }
    const falta = 1 - limitar((t - TIRA) / 0.45, 0, 1)
    sumar(s, -0.12 * falta, -0.2 * falta, -0.9 * falta)
  },
  pone: poner,
  poneGuardia: poner,
}
