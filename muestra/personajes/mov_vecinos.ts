// Motions of those who are no soldiers: the worker of the pump house and the archive's gardener. A round names what
// they do at a point by these words: see `muestra/mundo/vecinos.ts`.
import type { ConjuntoAnim } from '../../visor/anim'
import { type Marcha, marchar } from './marcha'
import { hacerClip, type Movimiento } from './movimiento'
import type { Pose } from './postura'
import * as V from './vocabulario'

/**
 * The rest pose the standing motions leave from and come back to. The single-run motions in the
 * tables below, such as `abre` and `llama`, have it at their first and last key, so a change here
 * moves both ends of them.
 */
const DE_PIE: Pose = {
  alto: 0.97,
  torso: [4, 0, 0],
  cuello: [4, 0, 0],
  cabeza: [4, 0, 0],
  brazoD: { alza: 8, hacia: 60, codo: 18, giro: 16 },
  brazoI: { alza: 8, hacia: 60, codo: 18, giro: 16 },
  pieD: { x: 0.11, z: -0.02, giro: 16 },
  pieI: { x: 0.11, z: 0.03, giro: 12 },
}
/** A step that isn't in a hurry. */
const PASEO: Marcha = {
  cuadros: 27,
  avance: 1120,
  pisa: 12,
  apoyo: 0.6,
  alto: 0.942,
  vaiven: 0.012,
  alza: 0.05,
  ancho: 0.08,
  delante: -0.02,
  inclina: 3,
  cadera: [4, 4],
  torso: [5, 0, 0],
  cabeza: [2, 0, 0],
  brazos: { vaiven: 20, alza: 4, codo: 16 },
}
/** A hand on something before the chest; `s` −1 is the right one. */
const mano = (s: -1 | 1, x: number, y: number, z: number) => ({
  mano: [s * x, y, z] as [number, number, number],
  codo: [s, -0.5, 0] as [number, number, number],
  dedos: [-s * 0.15, 0.1, 1] as [number, number, number],
  arriba: [-s * 0.3, 1, 0] as [number, number, number],
})

/**
 * `mano` mirrors x by its side, so 0.06 and 0.08 put the hands at x −0.06 and 0.08, the right one
 * 0.06 higher. While `anota` writes, only the right hand gets new places, a few hundredths apart.
 */
const LIBRETA: Pose = V.sobre(DE_PIE, {
  torso: [4, 6, 0],
  cabeza: [10, -6, 0],
  brazoD: mano(-1, 0.06, 0.26, 0.28),
  brazoI: mano(1, 0.08, 0.2, 0.26),
})
/**
 * `s` runs from −1 to 1 and tilts both hands about a middle height of 0.24. At 1 the right is at
 * 0.36 and the left at 0.12; at −1 they change places; at 0.8 they are at 0.336 and 0.144. The
 * head turns against the torso.
 */
const vueltaDeLlave = (s: number): Pose =>
  V.sobre(DE_PIE, {
    alto: 0.95,
    torso: [12, 16 * s, 4 * s],
    cabeza: [-4, -12 * s, 0],
    brazoD: mano(-1, 0.17, 0.24 + 0.12 * s, 0.36),
    brazoI: mano(1, 0.17, 0.24 - 0.12 * s, 0.36),
  })
/**
 * `abre` has this pose at frames 24 and 40 with a twist of the torso at 32 between them, so the
 * turn comes from the body and the hand gets no new place.
 */
const CON_LLAVE: Pose = V.sobre(DE_PIE, {
  alto: 0.95,
  torso: [16, -6, 0],
  cabeza: [12, 4, 0],
  brazoD: mano(-1, 0.06, 0.06, 0.36),
})
const TAZA: Pose = V.sobre(DE_PIE, { brazoD: mano(-1, 0.08, 0.22, 0.24) })
/**
 * The hand rises from 0.22 to 0.44 and comes in from 0.24 to 0.18. It is written out because
 * `mano` would point the fingers ahead, and here they point mostly across the face.
 */
const BEBE: Pose = V.sobre(TAZA, {
  torso: [-6, 0, 0],
  cabeza: [-14, 0, 0],
  brazoD: { mano: [-0.05, 0.44, 0.18], codo: [-1, -0.1, 0], dedos: [0.7, 0.3, 0.4], arriba: [0, 1, 0] },
})
/**
 * The spread replaces each arm whole, so the `giro` of 16 in `DE_PIE` is gone. The other parts are
 * the same objects as in `DE_PIE`: changing them in place would change both poses.
 */
const MANOS_ARRIBA: Pose = {
  ...DE_PIE,
  brazoD: { alza: 150, hacia: 60, codo: 60 },
  brazoI: { alza: 150, hacia: 60, codo: 60 },
}
/** On his heels, hands behind his head. */
const SENTADO: Pose = {
  alto: 0.36,
  cadera: [8, 0, 0],
  torso: [22, 0, 0],
  cuello: [14, 0, 0],
  cabeza: [12, 0, 0],
  brazoD: { mano: [-0.1, 0.5, -0.06], codo: [-1, 0.2, 0.4], dedos: [1, 0.2, -0.2], arriba: [0, 0.4, 1] },
  brazoI: { mano: [0.1, 0.5, -0.06], codo: [1, 0.2, 0.4], dedos: [-1, 0.2, -0.2], arriba: [0, 0.4, 1] },
  pieD: { x: 0.1, z: -0.08, punta: 130, y: 0, rodilla: [0, 0.3, 1] },
  pieI: { x: 0.1, z: -0.08, punta: 130, y: 0, rodilla: [0, 0.3, 1] },
}
/**
 * Both hands are near height 0.42, fingers pointing at each other. `preso` starts and ends on this
 * pose, so its struggle closes without a jump when it comes round.
 */
const PRESO: Pose = {
  ...DE_PIE,
  alto: 0.94,
  torso: [-8, 0, 0],
  cuello: [-12, 0, 0],
  cabeza: [-12, 6, 0],
  brazoD: { mano: [-0.05, 0.42, 0.13], dedos: [0.9, 0.35, 0], arriba: [0, 0, 1], codo: [-1, -0.3, 0.5] },
  brazoI: { mano: [0.07, 0.43, 0.13], dedos: [-0.9, 0.35, 0], arriba: [0, 0, 1], codo: [1, -0.3, 0.5] },
}

/** What the worker does, in the order in which his round and his eyes ask for it. */
const OBRERO = {
  quieto: V.respirar(DE_PIE, 80, 1.2, 9),
  camina: marchar(PASEO),
  anota: V.vuelta([
    [0, LIBRETA],
    [14, V.sobre(LIBRETA, { cabeza: [-18, 4, 0] })],
    [40, V.sobre(LIBRETA, { cabeza: [-16, 8, 0] })],
    [54, LIBRETA],
    [62, V.sobre(LIBRETA, { brazoD: mano(-1, 0.03, 0.27, 0.27) })],
    [70, V.sobre(LIBRETA, { brazoD: mano(-1, 0.07, 0.25, 0.27) })],
    [78, V.sobre(LIBRETA, { brazoD: mano(-1, 0.02, 0.26, 0.27) })],
    [90, LIBRETA],
  ]),
  ajusta: V.vuelta([
    [0, vueltaDeLlave(-1)],
    [20, vueltaDeLlave(1)],
    [34, vueltaDeLlave(0.8)],
    [54, vueltaDeLlave(-1)],
  ]),
  abre: V.una([
    [0, DE_PIE],
    [10, V.sobre(DE_PIE, { torso: [6, -10, 0], brazoD: mano(-1, 0.24, -0.06, 0.1) })],
    [24, CON_LLAVE],
    [32, V.sobre(CON_LLAVE, { torso: [0, 0, 4] })],
    [40, CON_LLAVE],
    [54, DE_PIE],
  ]),
  bebe: V.vuelta([
    [0, TAZA],
    [30, TAZA],
    [44, BEBE],
    [70, BEBE],
    [86, TAZA],
    [110, TAZA],
  ]),
  asombro: V.una([
    [0, DE_PIE],
    [
      5,
      V.sobre(DE_PIE, {
        alto: 0.98,
        torso: [-16, 0, 0],
        cabeza: [-4, 0, 0],
        brazoD: { alza: 60, hacia: 30, codo: 90 },
        brazoI: { alza: 60, hacia: 30, codo: 90 },
        pieD: { x: 0.13, z: -0.16, punta: 14, y: 0.02 },
      }),
      'golpe',
    ],
    [16, V.sobre(MANOS_ARRIBA, { torso: [-8, 0, 0] })],
    [60, V.sobre(MANOS_ARRIBA, { torso: [-4, 0, 0] })],
    [80, DE_PIE],
  ]),
  preso: V.vuelta([
    [0, PRESO],
    [9, V.sobre(PRESO, { torso: [0, 10, 4] })],
    [18, V.sobre(PRESO, { torso: [4, -9, -4] })],
    [28, PRESO],
  ]),
  sentado: V.respirar(SENTADO, 60, 1.6, 5),
  tendido: V.respirar(V.DE_BRUCES, 90, 0.4, 0),
} satisfies Record<string, Movimiento>

const SENALA: Pose = V.sobre(DE_PIE, {
  torso: [16, -18, 0],
  cabeza: [14, -10, 0],
  brazoD: { alza: 48, hacia: 34, codo: 4 },
  brazoI: { mano: [0.02, 0.5, 0.2], codo: [1, -0.4, 0], dedos: [-0.3, 0.9, 0], arriba: [0, 0, 1] },
})
/**
 * `llama` goes between this elbow of 20 and one of 96 every 8 frames, which makes two beckons
 * before the arm comes down.
 */
const LLAMA: Pose = V.sobre(DE_PIE, {
  torso: [2, 26, 0],
  cabeza: [0, 34, 0],
  brazoI: { alza: 74, hacia: 80, codo: 20 },
})
const CUIDA: Pose = V.sobre(DE_PIE, {
  alto: 0.93,
  torso: [22, 0, 0],
  cabeza: [10, 0, 0],
  brazoD: mano(-1, 0.1, 0, 0.36),
  brazoI: mano(1, 0.12, -0.02, 0.34),
})

/**
 * The order of the keys is the clip number: `quieto` 0, `camina` 1, `cuida` 2, `llama` 3, `avisa`
 * 4. Add new motions at the end, or the later ones get other numbers.
 */
const JARDINERA = {
  quieto: V.respirar(V.sobre(DE_PIE, { torso: [-2, 0, 0] }), 70, 1, 6),
  camina: marchar({ ...PASEO, cuadros: 25, avance: 1000, ancho: 0.06, torso: [3, 0, 0], cabeza: [8, 0, 0] }),
  cuida: V.vuelta([
    [0, CUIDA],
    [16, V.sobre(CUIDA, { torso: [2, 8, 0], brazoD: mano(-1, 0.02, 0.04, 0.4) })],
    [32, V.sobre(CUIDA, { torso: [0, -6, 0], brazoI: mano(1, 0.04, 0.04, 0.4) })],
    [48, CUIDA],
  ]),
  llama: V.una([
    [0, DE_PIE],
    [10, LLAMA],
    [18, V.sobre(LLAMA, { brazoI: { alza: 80, hacia: 70, codo: 96 } })],
    [26, LLAMA],
    [34, V.sobre(LLAMA, { brazoI: { alza: 80, hacia: 70, codo: 96 } })],
    [46, DE_PIE],
  ]),
  /** A finger on her lips, the other one at what lies in the earth. */
  avisa: V.una([
    [0, DE_PIE],
    [12, SENALA],
    [40, V.sobre(SENALA, { torso: [2, 2, 0] })],
    [54, DE_PIE],
  ]),
} satisfies Record<string, Movimiento>

/**
 * Clips are numbered by place in the table, and the number goes into both the name and
 * `hacerClip`. Keys must be words: JavaScript puts keys that look like whole numbers first,
 * whatever the order they were written in.
 */
const conjunto = (movs: Record<string, Movimiento>): ConjuntoAnim => ({
  fps: 30,
  huesos: 16,
  clips: Object.fromEntries(Object.values(movs).map((m, n) => [`anim ${n}`, hacerClip(n, m)])),
})

/**
 * `Vecino` comes from these keys, so a new neighbour added here is accepted by the functions
 * below.
 */
const VECINOS = { obrero: OBRERO, jardinera: JARDINERA } as const
export type Vecino = keyof typeof VECINOS
/** What they do at a point of their round. */
export type Hace = Exclude<keyof typeof OBRERO | keyof typeof JARDINERA, 'quieto' | 'camina'>

export const animsVecino = (quien: Vecino): ConjuntoAnim => conjunto(VECINOS[quien])

/** Position of a motion in the set. */
export function movimientoDe(quien: Vecino, que: Hace): number {
  // `Object.keys` gives the same order as the `Object.values` in `conjunto`, so this place is the
  // clip's number: `preso` of the worker is 7, "anim 7".
  const n = Object.keys(VECINOS[quien]).indexOf(que)
  // `Hace` joins the words of both neighbours, so the compiler lets `jardinera` be asked for
  // `bebe`. That gives −1, for which no clip exists, and it stops here.
  if (n < 0) throw new Error(`"${quien}" doesn't know how to "${que}"`)
  return n
}
