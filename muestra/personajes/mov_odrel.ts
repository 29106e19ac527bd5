// All motions of Odrel. His valve key tells what he is about to do: it stands beside him, turns, goes up, comes down.
import type { ConjuntoAnim } from '../../visor/anim'
import { MOVIMIENTO as M } from '../../visor/jefes/odrel/movimientos'
import { type Marcha, marchar } from './marcha'
import { hacerClip, type Movimiento } from './movimiento'
import type { Brazo, Pose } from './postura'
import * as V from './vocabulario'

/** Leans on the key as on a stick. */
const BASTON: Brazo = {
  mano: [-0.4, 0.99, 0.17],
  en: 'suelo',
  dedos: [0.02, -1, 0],
  arriba: [0, 0, 1],
  codo: [-1, 0.1, -0.4],
}
/** Thumb behind the belt. */
const CINTO: Brazo = {
  mano: [0.25, 0.02, 0.13],
  codo: [1, 0.1, -0.4],
  dedos: [-0.7, -0.6, 0.2],
  arriba: [0, 0.3, 1],
}

/** As he stands when nobody disturbs him. */
export const EN_PIE: Pose = {
  alto: 0.972,
  torso: [-3, 4, 0],
  cabeza: [6, -4, 0],
  brazoD: BASTON,
  brazoI: CINTO,
  pieD: { x: 0.16, z: 0.02, giro: 22 },
  pieI: { x: 0.15, z: -0.02, giro: 18 },
}

/**
 * Only the left arm is named here. The key arm is left to what EN_PIE gives, so the key stays
 * planted while the left hand works.
 */
const TIRA: Pose = V.sobre(EN_PIE, {
  torso: [-12, -14, 0],
  cabeza: [14, 10, 0],
  brazoI: { mano: [0.24, 0.72, 0.24], codo: [1, 0.2, 0], dedos: [0, 1, 0.2], arriba: [0, -0.2, 1] },
})
/**
 * The head's −26 works against the torso's 30, so the face stays nearly level while he bends.
 */
const BAJA: Pose = V.sobre(EN_PIE, {
  alto: 0.9,
  torso: [30, 8, 0],
  cabeza: [-26, -6, 0],
  brazoI: { mano: [0.2, 0.02, 0.44], codo: [1, 0.4, -0.2], dedos: [0, -0.4, 1], arriba: [0, 1, 0.3] },
  pieI: { x: 0.16, z: 0.24, giro: 8 },
})
/** Both hands on the key's T, the socket on a spindle before him; `s` −1 to 1 is how far it is turned. */
const gira = (s: number): Pose =>
  V.sobre(EN_PIE, {
    alto: 0.93,
    torso: [18, 26 * s, 0],
    cabeza: [-14, -22 * s, 0],
    brazoD: {
      mano: [-0.1 + 0.1 * s, 1.06, 0.46 - 0.08 * s],
      en: 'suelo',
      dedos: [0, -1, 0.02],
      arriba: [0.6 * s, 0, 1],
      codo: [-1, 0.3, -0.2],
    },
    brazoI: { arma: [0.2, 0.12, 0.06], codo: [1, 0.3, 0] },
    pieD: { x: 0.17, z: -0.16, giro: 26 },
    pieI: { x: 0.17, z: 0.18, giro: 8 },
  })

/**
 * Written out in full instead of laid over EN_PIE, so a change to the standing pose does not reach
 * it. The key hand is given in 'suelo' at 0.98, close to BASTON's 0.99, although `alto` falls from
 * 0.972 to 0.5: the key keeps its height while the body sinks.
 */
export const ARRODILLADO: Pose = {
  alto: 0.5,
  cadera: [10, 0, 0],
  torso: [24, -6, 4],
  cuello: [10, 0, 0],
  cabeza: [10, 6, 0],
  brazoD: {
    mano: [-0.3, 0.98, 0.34],
    en: 'suelo',
    dedos: [0, -1, 0.04],
    arriba: [0, 0, 1],
    codo: [-1, -0.2, -0.2],
  },
  brazoI: { alza: 40, hacia: 14, codo: 30, giro: 20 },
  pieD: { x: 0.14, z: -0.36, y: 0.02, punta: 86 },
  pieI: { x: 0.15, z: 0.24, giro: 8 },
}

/** The key lies on his shoulder while he walks. */
const AL_HOMBRO: Brazo = {
  mano: [-0.2, 0.2, 0.24],
  dedos: [-0.06, 0.55, -0.84],
  arriba: [0, 0.84, 0.55],
  codo: [-0.8, -1, 0],
}
/**
 * 1500 over 30 frames is 50 a frame, so change both together to keep the pace. ANDA_ODREL is this
 * same object and not a copy: an edit here reaches the scenes as well as `camina`.
 */
const PASO: Marcha = {
  cuadros: 30,
  avance: 1500,
  pisa: 0,
  apoyo: 0.62,
  alto: 0.935,
  vaiven: 0.016,
  alza: 0.07,
  ancho: 0.11,
  delante: -0.02,
  taco: 14,
  despegue: 30,
  inclina: 5,
  cadera: [6, 4],
  torso: [6, 0, 0],
  // Takes no phase, so the arm holds still under the key through the whole stride.
  brazoD: () => AL_HOMBRO,
  // The free arm is the one that swings. Its phase is negated, which puts it half a swing away
  // from what `s` itself would give.
  brazoI: s => V.columpio(-s, 20, 8, 24),
}
/** How he walks in scenes, too. */
export const ANDA_ODREL = PASO

/**
 * Raising and striking are separate clips, each breathing in its own pose. The stroke from here
 * down to PEGA is not keyed in either of them.
 */
const ALZA: Pose = V.sobre(EN_PIE, {
  alto: 0.95,
  torso: [-18, 6, 0],
  cabeza: [16, -4, 0],
  brazoD: {
    mano: [-0.12, 0.68, 0.06],
    dedos: [0.05, 0.72, -0.7],
    arriba: [0, 0.7, 0.72],
    codo: [-1, 0.3, 0.3],
  },
  brazoI: { mano: [0.1, 0.7, 0.02], codo: [1, 0.3, 0.3], dedos: [-0.6, 0.6, 0], arriba: [0, 0.6, 0.6] },
  pieD: { x: 0.15, z: -0.2, giro: 26 },
  pieI: { x: 0.14, z: 0.22, giro: 6 },
})
/**
 * `saca` is laid over this pose, so moving the hands or feet here moves them there too.
 */
const PEGA: Pose = V.sobre(EN_PIE, {
  alto: 0.82,
  torso: [46, -4, 0],
  cabeza: [-32, 0, 0],
  brazoD: {
    mano: [-0.06, 0.5, 0.62],
    en: 'suelo',
    dedos: [0.02, -0.42, 1],
    arriba: [0, 1, 0.42],
    codo: [-1, 0.2, 0],
  },
  brazoI: { arma: [0.02, -0.16, 0.01], codo: [1, 0.2, 0] },
  pieD: { x: 0.16, z: -0.34, punta: 26, giro: 16 },
  pieI: { x: 0.15, z: 0.34, giro: 6 },
})
/** It sticks between two plates of the floor. */
const saca = (s: number): Pose =>
  V.sobre(PEGA, { alto: 0.84 - 0.02 * s, torso: [-8 - 10 * s, 8 * s, 0], cabeza: [6, 0, 0] })

/**
 * The key arm is given by angles and not by a hand target, so nothing ties the hand to the floor
 * while he reels.
 */
const GOLPEADO: Pose = V.sobre(EN_PIE, {
  torso: [-16, 22, 6],
  cabeza: [-10, 16, 0],
  brazoD: { alza: 50, hacia: 40, codo: 70 },
  brazoI: { mano: [0.04, 0.52, 0.26], codo: [1, -0.1, 0.3], dedos: [-0.8, 0.5, 0], arriba: [0, 0.4, 1] },
})
/**
 * The left hand is placed by `arma`, relative to the key, so it follows when the right hand's
 * target is moved.
 */
const HABLA: Pose = V.sobre(EN_PIE, {
  torso: [8, -4, 0],
  cabeza: [8, 4, 0],
  brazoD: { mano: [-0.1, 0.99, 0.3], en: 'suelo', dedos: [0, -1, 0], arriba: [0, 0, 1], codo: [-1, 0, -0.2] },
  brazoI: { arma: [0.03, 0.15, 0.03], codo: [1, 0, 0] },
})

/** Back and forth, for ever. */
const vaiven = (pose: (s: number) => Pose, cuadros: number): Movimiento =>
  V.vuelta([
    [0, pose(-1)],
    [cuadros / 2, pose(1)],
    [cuadros, pose(-1)],
  ])

/**
 * The Record type ties the keys to M: a motion added there without an entry here does not compile.
 * `vaiven` starts and ends on the same pose, so `gira` is turned fully at frame 11 and back at 22.
 */
const MOVIMIENTOS: Record<keyof typeof M, Movimiento> = {
  quieto: V.respirar(EN_PIE, 72, 1.2, 8),
  tira: V.respirar(TIRA, 40, 0.8, 0),
  baja: V.respirar(BAJA, 40, 1, 0),
  gira: vaiven(gira, 22),
  arrodillado: V.respirar(ARRODILLADO, 44, 2.6, 3),
  camina: marchar(PASO),
  alza: V.respirar(ALZA, 30, 0.8, 0),
  pega: V.respirar(PEGA, 30, 0.4, 0),
  saca: vaiven(saca, 14),
  golpeado: V.respirar(GOLPEADO, 30, 0.5, 0),
  habla: V.respirar(HABLA, 72, 1.2, 6),
}

export function animsOdrel(): ConjuntoAnim {
  // Object.entries yields plain string keys, hence the cast before each name is swapped for its
  // number in M.
  const clips = Object.entries(MOVIMIENTOS).map(([k, m]) => [M[k as keyof typeof M], m] as const)
  // The table is written by name, so the clips are put in order of number here. Keys such as "anim
  // 3" keep the order of insertion, which makes this sort decide the final order.
  clips.sort(([a], [b]) => a - b)
  // Two names with one number in M would share a key, and the later clip would replace the
  // earlier.
  return { huesos: 16, clips: Object.fromEntries(clips.map(([n, m]) => [`anim ${n}`, hacerClip(n, m)])) }
}
