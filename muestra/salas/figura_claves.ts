// From motions as people have them to the harvest figure's pose file: keys whose curves run smoothly through all of them.
import { Quaternion } from 'three'
import type { Curva } from '../personajes/movimiento'
import { esqueletoDe, giro } from '../personajes/postura'
import { enSuOrden, TALLA } from './figura_esqueleto'

export interface PoseFigura {
  cuadros: number
  curva: Curva
  /** How far she has turned at a frame, degrees; a pose ends on a quarter. */
  gira?: (f: number) => number
  /** Where she stands at a frame, mm from where she began: to her left, and forwards. */
  anda?: (f: number) => readonly [x: number, z: number]
  /** Turns of the key in her back. */
  cuerda?: number
  /** Share of the motion that comes in jerks, as from a wheel with teeth; 0 to 1. */
  traqueteo?: number
}

/** Frames between two keys. */
const CADA = 3
const DIENTE = 2 * CADA
/** Quaternions this near count as one. */
const IGUAL = 1 - 1e-6

const suave = (t: number) => t * t * (3 - 2 * t)

/** Half of each tooth's time she moves, and then she waits. */
function engranaje(f: number, cuanto: number): number {
  const diente = Math.floor(f / DIENTE)
  const t = f / DIENTE - diente
  return f + cuanto * ((diente + suave(Math.min(1, t * 2))) * DIENTE - f)
}

/** Half the logarithm of a turn: its axis, as long as half its angle. */
function log(q: Quaternion): [number, number, number] {
  const s = Math.hypot(q.x, q.y, q.z)
  const k = s < 1e-9 ? 0 : Math.atan2(s, q.w) / s
  return [q.x * k, q.y * k, q.z * k]
}

function exp([x, y, z]: readonly number[]): Quaternion {
  const a = Math.hypot(x, y, z)
  const k = a < 1e-9 ? 1 : Math.sin(a) / a
  return new Quaternion(x * k, y * k, z * k, Math.cos(a))
}

/** Bends the way through a key so that it arrives and leaves in one direction. */
function control(antes: Quaternion, q: Quaternion, despues: Quaternion): Quaternion {
  const inversa = q.clone().invert()
  const a = log(inversa.clone().multiply(antes))
  const b = log(inversa.multiply(despues))
  return q.clone().multiply(exp(a.map((v, i) => -(v + b[i]) / 4)))
}

const enteros = (q: Quaternion) => [q.x, q.y, q.z, q.w].map(v => Math.round(v * 4096))

function clavesDe(giros: readonly Quaternion[]): number[][] {
  // Neighbours on one side of the sphere: the short way round is the one meant.
  for (let i = 1; i < giros.length; i++)
    if (giros[i].dot(giros[i - 1]) < 0) giros[i].set(-giros[i].x, -giros[i].y, -giros[i].z, -giros[i].w)
  const claves: number[][] = []
  let ultima = 0
  giros.forEach((q, i) => {
    const antes = giros[Math.max(0, i - 1)]
    const despues = giros[Math.min(giros.length - 1, i + 1)]
    // Within a rest one key is as good as many.
    if (i > 0 && i < giros.length - 1 && q.dot(antes) > IGUAL && q.dot(despues) > IGUAL) return
    claves.push([Math.max(1, (i - ultima) * CADA), ...enteros(q), ...enteros(control(antes, q, despues))])
    ultima = i
  })
  return claves
}

export function hacerPose(p: PoseFigura) {
  const { cuadros, curva, gira = () => 0, anda = () => [0, 0], cuerda = 1, traqueteo = 0.6 } = p
  const pasos = Math.ceil(cuadros / CADA)
  const en = (i: number) => engranaje(Math.min(cuadros, i * CADA), traqueteo)
  const marcos = Array.from({ length: pasos + 1 }, (_, i) => {
    const f = en(i)
    const giros = enSuOrden(esqueletoDe(curva(f)))
    giros[0].premultiply(giro(0, gira(f), 0))
    giros.push(giro(0, 0, (f / cuadros) * 360 * cuerda))
    return giros
  })
  const raiz: number[] = []
  let [x, z] = [0, 0]
  for (let f = 1; f <= cuadros; f++) {
    const g = engranaje(f, traqueteo)
    const [ax, az] = anda(g).map(Math.round)
    raiz.push(ax - x, Math.round(curva(engranaje(f - 1, traqueteo)).alto * 1000 * TALLA), az - z)
    ;[x, z] = [ax, az]
  }
  return { cuadros, huesos: marcos[0].map((_, h) => clavesDe(marcos.map(m => m[h]))), raiz }
}
