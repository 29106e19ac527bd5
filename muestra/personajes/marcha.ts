// Walking and running: feet stand still on the ground while the body passes over them.
import { TOBILLO, type V3 } from './esqueleto'
import { formula, type Movimiento } from './movimiento'
import type { Brazo, Pie, Pose } from './postura'

export interface Marcha {
  cuadros: number
  /** Millimetres of a whole cycle, two steps. */
  avance: number
  /** Part of the cycle that a foot stays on the ground: over 0.5 walks, below runs. */
  apoyo: number
  /** Mean height of the hip; how far it rises and falls. */
  alto: number
  vaiven: number
  /** Height to which a foot is lifted on its way. */
  alza: number
  /** Half the distance between the feet; how far in front of the hip their path lies. */
  ancho?: number
  delante?: number
  /** Degrees: toes up on landing, heel up on leaving. */
  taco?: number
  despegue?: number
  /** Degrees: hip forward bend, its turn and its tilt with every step. */
  inclina?: number
  cadera?: [giro: number, ladeo: number]
  torso?: V3
  cabeza?: V3
  /** Swing of the arms in degrees, their mean lift and the bend of the elbow. */
  brazos?: { vaiven: number; alza: number; codo: number; abre?: number }
  /** Arms with something to do; `s` swings from −1 to 1 with the right leg. */
  brazoD?: (s: number, rebote: number) => Brazo
  brazoI?: (s: number, rebote: number) => Brazo
  /** Frame at which the right foot lands. */
  pisa?: number
}

const TAU = Math.PI * 2
/** From the ankle to the heel's edge and to the ball of the foot. */
const TALON = -0.05
const PLANTA = 0.12

const suave = (t: number) => t * t * (3 - 2 * t)
/** From `a` to `b` with slopes `ma` and `mb` at the ends. */
const hermite = (t: number, a: number, b: number, ma: number, mb: number) => {
  const t2 = t * t
  const t3 = t2 * t
  return (2 * t3 - 3 * t2 + 1) * a + (t3 - 2 * t2 + t) * ma + (3 * t2 - 2 * t3) * b + (t3 - t2) * mb
}

/** The foot at a phase 0..1 of its cycle, which begins when it lands. */
function pisada(fase: number, m: Marcha): Pie {
  const largo = m.avance / 1000
  const { apoyo, taco = 14, despegue = 38, delante = 0 } = m
  const enSuelo = (s: number) => {
    const punta = s < 0.2 ? -taco * (1 - s / 0.2) : s > 0.55 ? despegue * ((s - 0.55) / 0.45) ** 1.6 : 0
    // The foot rolls over its heel, then over its ball; that point doesn't move on the ground.
    const g = (punta * Math.PI) / 180
    const eje = punta < 0 ? TALON : punta > 0 ? PLANTA : 0
    const plano = delante + largo * apoyo * (0.5 - s)
    return {
      z: plano + eje - eje * Math.cos(g) + TOBILLO * Math.sin(g),
      y: eje * Math.sin(g) + TOBILLO * Math.cos(g) - TOBILLO,
      punta,
    }
  }
  if (fase < apoyo) return enSuelo(fase / apoyo)
  const s = (fase - apoyo) / (1 - apoyo)
  const a = enSuelo(1)
  const b = enSuelo(0)
  const v = -largo * (1 - apoyo) * 0.8
  return {
    z: hermite(s, a.z, b.z, v, v),
    y: a.y + (b.y - a.y) * suave(s) + m.alza * Math.sin(Math.PI * s ** 0.72),
    punta: hermite(s, a.punta, b.punta, despegue * 1.2, 0),
  }
}

export function marchar(m: Marcha): Movimiento {
  const [yaw, ladeo] = m.cadera ?? [5, 3]
  const corre = m.apoyo < 0.5
  const torso = m.torso ?? [0, 0, 0]
  const cabeza = m.cabeza ?? [0, 0, 0]
  const b = m.brazos ?? { vaiven: 26, alza: 4, codo: 18 }
  const pose = (f: number): Pose => {
    const fase = ((((f - (m.pisa ?? 0)) / m.cuadros) % 1) + 1) % 1
    const s = Math.cos(TAU * fase)
    const apoya = Math.cos(TAU * (fase - m.apoyo / 2))
    const sube = Math.cos(2 * TAU * (fase - m.apoyo / 2)) * (corre ? -1 : 1)
    const pieza = (k: number): Pie => ({ x: m.ancho ?? 0.075, giro: 6, ...pisada((fase + k) % 1, m) })
    const brazo = (k: 1 | -1): Brazo => ({
      alza: Math.abs(b.alza - k * s * b.vaiven),
      hacia: b.alza - k * s * b.vaiven < 0 ? 180 - (b.abre ?? 14) : (b.abre ?? 14),
      codo: b.codo + (k * s < 0 ? -k * s : 0) * b.vaiven * 0.45,
      giro: 12,
    })
    return {
      alto: m.alto + m.vaiven * sube,
      cadera: [m.inclina ?? 2, yaw * s, -ladeo * apoya],
      torso: [torso[0] + sube * (corre ? -2 : 1), torso[1] - yaw * 2 * s, torso[2] + ladeo * 1.3 * apoya],
      cuello: [(-(m.inclina ?? 2) - torso[0]) * 0.4, yaw * 0.5 * s - torso[1] * 0.5, 0],
      cabeza: [
        cabeza[0] - ((m.inclina ?? 2) + torso[0]) * 0.5 - sube * 1.2,
        cabeza[1] + yaw * 0.5 * s - torso[1] * 0.5,
        -ladeo * 0.3 * apoya,
      ],
      brazoD: m.brazoD?.(s, sube) ?? brazo(1),
      brazoI: m.brazoI?.(s, sube) ?? brazo(-1),
      pieD: pieza(0),
      pieI: pieza(0.5),
    }
  }
  return { cuadros: m.cuadros, ciclo: true, avance: [0, m.avance], curva: formula(pose) }
}
