// How Orvek stands, runs, fights and works: the poses and acts that his motions are made of.
import { MathUtils } from 'three'
import type { Marcha } from './marcha'
import { type Clave, claves, formula, type Movimiento } from './movimiento'
import { type Brazo, mezclar, type Pose, resolver } from './postura'
import * as V from './vocabulario'

/**
 * The pose that most others are laid over, in metres and degrees. Hands carry a signed x, negative
 * on the right; feet have a positive x on both sides, their distance from the middle. `escalera`
 * repeats the 0.972 of `alto`, so change both together.
 */
export const DE_PIE: Pose = {
  alto: 0.972,
  torso: [2, 0, 0],
  cabeza: [2, 0, 0],
  brazoD: { alza: 9, hacia: 66, codo: 20, giro: 20 },
  brazoI: { alza: 9, hacia: 66, codo: 22, giro: 20 },
  pieD: { x: 0.105, z: 0.035, giro: 14 },
  pieI: { x: 0.105, z: -0.04, giro: 16 },
}
export const ALERTA: Pose = V.sobre(DE_PIE, {
  alto: 0.93,
  torso: [8, -8, 0],
  cabeza: [-6, 8, 0],
  pieD: { x: 0.13, z: -0.1, giro: 24 },
  pieI: { x: 0.12, z: 0.12, giro: 6 },
  brazoD: { alza: 34, hacia: 20, codo: 78, giro: 26 },
  brazoI: { alza: 44, hacia: 14, codo: 80, giro: 26 },
})
/**
 * Written out in full instead of being laid over `DE_PIE`. `poner` and `porDucto` build on it, so
 * a change here also moves the low work and the way down to the floor.
 */
export const AGACHADO: Pose = {
  alto: 0.56,
  cadera: [14, 0, 0],
  torso: [26, 0, 0],
  cuello: [-16, 0, 0],
  cabeza: [-18, 0, 0],
  pieD: { x: 0.12, z: 0.2, giro: 12 },
  pieI: { x: 0.13, z: -0.2, giro: 20, punta: 40, y: 0.06 },
  brazoD: { alza: 34, hacia: 24, codo: 62, giro: 24 },
  brazoI: { alza: 30, hacia: 24, codo: 58, giro: 24 },
}

// With the back to a wall, palms on it.
const PALMA = (s: 1 | -1, y = -0.115): Brazo => ({
  mano: [0.29 * s, y, -0.13],
  codo: [s, 0, -0.2],
  dedos: [0.3 * s, -0.9, -0.2],
  arriba: [0.9 * s, 0.3, 0],
})
/**
 * Both palms come from one mirrored formula: −1 gives the right arm, 1 the left.
 */
export const PARED: Pose = {
  alto: 0.955,
  cadera: [-2, 0, 0],
  torso: [-2, 0, 0],
  cuello: [0, -16, 0],
  cabeza: [0, -40, 0],
  brazoD: PALMA(-1),
  brazoI: PALMA(1),
  pieD: { x: 0.15, z: 0.06, giro: 20 },
  pieI: { x: 0.13, z: 0.04, giro: 14 },
}
/**
 * The spread is shallow: a foot named here replaces that of `PARED` entirely, while neck, head and
 * both arms stay as they were.
 */
export const PARED_AGACHADO: Pose = {
  ...PARED,
  alto: 0.5,
  cadera: [-4, 0, 0],
  torso: [8, 0, 0],
  pieD: { x: 0.17, z: 0.24, giro: 24 },
  pieI: { x: 0.16, z: 0.16, giro: 20, punta: 20, y: 0.02 },
}
/**
 * Just the right arm, so that it can be laid over any body pose and leave the left arm to it.
 */
export const ARMADO = { brazoD: V.ARMA_ALTA.brazoD! }

/**
 * An `avance` of 1955 over 17 `cuadros` makes 115 for each of them. Changing one without the other
 * changes the speed.
 */
export const CORRER: Marcha = {
  cuadros: 17,
  avance: 1955,
  pisa: 7.5,
  apoyo: 0.35,
  alto: 0.9,
  vaiven: 0.026,
  alza: 0.24,
  ancho: 0.055,
  delante: -0.05,
  taco: 10,
  despegue: 42,
  inclina: 8,
  cadera: [9, 4],
  torso: [8, 0, 0],
  brazos: { vaiven: 40, alza: 4, codo: 84 },
}
/**
 * Keeps the 17 `cuadros` of the run and covers less ground, about 91 in each. `cadera` and `pisa`
 * are taken over; `brazos` is replaced as a whole, so it must name all its parts.
 */
export const CORRER_AGACHADO: Marcha = {
  ...CORRER,
  avance: 1553,
  apoyo: 0.44,
  alto: 0.66,
  vaiven: 0.014,
  alza: 0.12,
  ancho: 0.08,
  delante: -0.02,
  taco: 6,
  despegue: 34,
  inclina: 20,
  torso: [30, 0, 0],
  cabeza: [-4, 0, 0],
  brazos: { vaiven: 26, alza: 34, codo: 70 },
}
/** Six frames out of the standing pose into the run. `avance` in mm. */
export const arrancar = (avance: number, de: Pose, brazos: Pick<Pose, 'brazoD' | 'brazoI'>): Movimiento => ({
  ...V.una([
    [0, V.sobre(de, { alto: 0.95, torso: [8, 0, 0] })],
    [
      3,
      V.sobre(de, brazos, {
        alto: 0.91,
        cadera: [6, -6, 0],
        torso: [14, 0, 0],
        pieD: { x: 0.07, z: 0.12, y: 0.12, punta: 14 },
        pieI: { x: 0.08, z: -0.16, punta: 14, y: 0.03 },
      }),
    ],
    [
      6,
      V.sobre(de, brazos, {
        alto: 0.89,
        cadera: [8, -9, 0],
        torso: [12, 0, 0],
        pieD: { x: 0.06, z: 0.3, y: 0.06, punta: -8 },
        pieI: { x: 0.07, z: -0.3, punta: 34, y: 0.08 },
      }),
    ],
  ]),
  ciclo: true,
  avance: [0, avance],
})

/** How each kind of thing is carried: still, running, crouched. */
export const PISTOLA_CORRE = {
  // Arms are functions here because one of them may depend on the swing. This one holds the gun
  // and ignores it.
  brazoD: () => V.ARMA_ALTA.brazoD!,
  // The free arm swings against `s`, with nearly the numbers that `CORRER` gives to empty arms.
  brazoI: (s: number) => V.columpio(-s, 38, 6, 80),
}
/**
 * Both hands are on the rifle, so neither arm follows the stride.
 */
export const FUSIL_CORRE = { brazoD: () => V.FUSIL_TERCIADO.brazoD!, brazoI: () => V.FUSIL_TERCIADO.brazoI! }
/** A launcher lies on the shoulder, its tube over the collar bone. */
export const TUBO: Pick<Pose, 'brazoD' | 'brazoI'> = {
  brazoD: { mano: [-0.2, 0.3, 0.2], dedos: [0, 0.12, 1], arriba: [0, 1, -0.12], codo: [-0.7, -1, 0] },
  brazoI: { arma: [0.06, -0.2, -0.01], codo: [0.6, -1, 0] },
}
/**
 * As with the rifle: an arm that swung would let go of the tube.
 */
export const TUBO_CORRE = { brazoD: () => TUBO.brazoD!, brazoI: () => TUBO.brazoI! }
/** Something small and touchy, held in front of the belly. */
export const CARGA: Pick<Pose, 'brazoD' | 'brazoI'> = {
  brazoD: { mano: [-0.1, 0.08, 0.27], dedos: [0.5, 0, 0.8], arriba: [0.3, 1, 0], codo: [-1, -0.8, -0.2] },
  brazoI: { mano: [0.12, 0.08, 0.27], dedos: [-0.5, 0, 0.8], arriba: [-0.3, 1, 0], codo: [1, -0.8, -0.2] },
}
/**
 * Both hands stay on the thing, whatever the legs do.
 */
export const CARGA_CORRE = { brazoD: () => CARGA.brazoD!, brazoI: () => CARGA.brazoI! }
/**
 * Names the right arm alone; while running the left one swings freely, as with the pistol.
 */
export const GRANADA: Pick<Pose, 'brazoD'> = {
  brazoD: { mano: [-0.16, 0.16, 0.24], dedos: [0.2, 0.8, 0.5], arriba: [0, 0.5, -0.8], codo: [-0.8, -1, 0] },
}
export const GRANADA_CORRE = {
  brazoD: () => GRANADA.brazoD!,
  brazoI: (s: number) => V.columpio(-s, 38, 6, 80),
}

/** Recoil: the weapon comes back and up, the shoulders take it. */
export const disparo = (p: Pose, atras: number, sube: number, cuadros: number): Movimiento => {
  // The recoil moves a hand, so the pose must give its right arm by `mano`. An arm given by
  // angles, like those of `DE_PIE`, ends in the error below.
  const b = p.brazoD!
  if (!('mano' in b)) throw new Error('a shot needs a hand that aims')
  const [x, y, z] = b.mano
  // The pose at strength k of the kick. With `atras` 0.04 and `sube` 0.2, full strength takes the
  // hand 4 cm back and 5 cm up and tilts it by 0.2 to 1. `arriba` leans back by the same amount
  // and so stays at a right angle to `dedos`.
  const golpe = (k: number): Pose =>
    V.sobre(p, {
      torso: [-5 * k, 0, 0],
      cabeza: [3 * k, 0, 0],
      brazoD: {
        ...b,
        mano: [x, y + sube * 0.25 * k, z - atras * k],
        dedos: [0, sube * k, 1],
        arriba: [0, 1, -sube * k],
      },
    })
  // Begins at half strength, since the shot is already under way at frame 0, and peaks one frame
  // later. `cuadros` has to be more than 3, or the last key would not come after the others.
  return V.una(
    [
      [0, golpe(0.5)],
      [1, golpe(1), 'golpe'],
      [3, golpe(0.45)],
      [cuadros, p],
    ],
    0,
  )
}

/**
 * The stance for all aiming: rifle and launcher are laid over it, so moving its feet moves theirs.
 */
export const APUNTA = V.sobre(
  DE_PIE,
  {
    alto: 0.955,
    torso: [-2, 0, 0],
    cabeza: [-2, 0, 0],
    pieD: { x: 0.14, z: -0.1, giro: 24 },
    pieI: { x: 0.11, z: 0.12, giro: 4 },
  },
  V.PISTOLA_APUNTA,
)
export const APUNTA_FUSIL = V.sobre(APUNTA, { torso: [-2, 0, 0], cabeza: [-4, 0, 0] }, V.FUSIL_APUNTA)
/**
 * `brazoD` has to stand after the spread, where it replaces the arm of `TUBO`. Its hand is
 * measured from the floor, at 1.38, and so keeps its height when the trunk moves. The left arm
 * stays the one of `TUBO`, which is placed by the weapon.
 */
export const APUNTA_TUBO = V.sobre(APUNTA, {
  ...TUBO,
  torso: [0, -10, 0],
  cabeza: [0, 8, 0],
  brazoD: {
    mano: [-0.19, 1.38, 0.26],
    en: 'suelo',
    dedos: [0, 0, 1],
    arriba: [0, 1, 0],
    codo: [-0.7, -1, 0],
  },
})

// --- Blows and holds

const GUARDIA_PUÑOS: Pose = V.sobre(ALERTA, {
  brazoD: { mano: [-0.1, 0.3, 0.22], codo: [-0.8, -1, 0], dedos: [0.2, 0.7, 0.5], arriba: [0, 0.4, -0.8] },
  brazoI: { mano: [0.1, 0.32, 0.3], codo: [0.8, -1, 0], dedos: [-0.2, 0.6, 0.6], arriba: [0, 0.4, -0.8] },
})
/**
 * A straight punch, 1 with the left and −1 with the right. The fist is placed from the floor, so
 * the turn of the trunk does not carry it off its target. The head turns back 30 of the trunk's 34
 * degrees and keeps looking ahead.
 */
const puno = (lado: 1 | -1): Pose =>
  V.sobre(GUARDIA_PUÑOS, {
    torso: [6, -34 * lado, 0],
    cabeza: [0, 30 * lado, 0],
    [lado > 0 ? 'brazoI' : 'brazoD']: {
      mano: [0.02 * lado, 1.42, 0.54],
      en: 'suelo',
      codo: [lado, -0.5, 0],
      dedos: [0, 0, 1],
      arriba: [-lado * 0.6, 0.8, 0],
    },
  })
/** Left, right, and a kick: they land at frames 4, 11 and 22. */
export const combo = (base: Pose): Movimiento =>
  V.una(
    [
      [0, base],
      [2, V.sobre(GUARDIA_PUÑOS, { torso: [0, -18, 0] })],
      [4, puno(1), 'golpe'],
      [7, GUARDIA_PUÑOS],
      [11, puno(-1), 'golpe'],
      [14, GUARDIA_PUÑOS],
      [
        18,
        V.sobre(GUARDIA_PUÑOS, {
          alto: 0.95,
          cadera: [-8, 0, 0],
          pieD: { x: 0.1, z: 0.18, y: 0.44, punta: 16 },
          pieI: { x: 0.08, z: 0.02, giro: 30 },
        }),
      ],
      [
        22,
        V.sobre(GUARDIA_PUÑOS, {
          alto: 0.95,
          cadera: [-26, 0, 6],
          torso: [4, 0, 0],
          cabeza: [6, 0, 0],
          pieD: { x: 0.02, z: 0.72, y: 0.84, punta: -22 },
          pieI: { x: 0.08, z: -0.04, giro: 40 },
        }),
        'golpe',
      ],
      [
        27,
        V.sobre(GUARDIA_PUÑOS, {
          alto: 0.94,
          pieD: { x: 0.1, z: 0.3, y: 0.26, punta: 10 },
          pieI: { x: 0.08, z: 0, giro: 30 },
        }),
      ],
      [34, base],
    ],
    0,
  )

/** An arm round the neck of somebody who stands in front, a little to the left. */
export const AHOGA: Pose = {
  alto: 0.95,
  cadera: [-2, 0, 0],
  torso: [-6, 8, 0],
  cabeza: [0, 16, -10],
  brazoD: { mano: [0.2, 0.36, 0.3], codo: [-0.3, -0.3, 1], dedos: [0.9, 0, -0.5], arriba: [0, 1, 0] },
  brazoI: { mano: [0.1, 0.45, 0.31], codo: [1, -0.3, 0.4], dedos: [-0.8, 0.3, 0], arriba: [0, 0.6, 0.7] },
  pieD: { x: 0.14, z: -0.12, giro: 24 },
  pieI: { x: 0.13, z: 0.12, giro: 6 },
}
/**
 * The same hold drawn tight: the right hand comes 8 cm closer to the body, from 0.3 to 0.22. Left
 * arm and feet are those of `AHOGA`, so switching between the two moves no foot.
 */
export const APRIETA = V.sobre(AHOGA, {
  alto: 0.93,
  torso: [-8, 6, 2],
  cabeza: [4, 0, 0],
  brazoD: { mano: [0.2, 0.38, 0.22], codo: [-0.3, -0.2, 1], dedos: [0.9, 0.2, -0.6], arriba: [0, 1, 0] },
})
/**
 * Grips at frame 5 and throws at 12; `s` picks the side. The trunk winds up to 26 one way and
 * swings to 52 the other. At the end both hands shift together: for 1 they are at −0.2 and −0.04,
 * for −1 at 0 and 0.16, so they stay 16 cm apart around what they hold.
 */
export const lanzar = (s: 1 | -1): Movimiento =>
  V.una([
    [0, V.sobre(DE_PIE, { alto: 0.93, torso: [8, -10 * s, 0] })],
    [
      5,
      V.sobre(DE_PIE, {
        alto: 0.86,
        torso: [16, 26 * s, 0],
        brazoD: { mano: [-0.02, 0.3, 0.4], codo: [-1, -0.4, 0], dedos: [0.2, 0.2, 1], arriba: [0, 1, 0] },
        brazoI: { mano: [0.12, 0.26, 0.4], codo: [1, -0.4, 0], dedos: [-0.2, 0.2, 1], arriba: [0, 1, 0] },
        pieD: { x: 0.16, z: -0.14 },
        pieI: { x: 0.16, z: 0.2 },
      }),
      'golpe',
    ],
    [
      12,
      V.sobre(DE_PIE, {
        alto: 0.8,
        torso: [44, -52 * s, 0],
        cabeza: [-10, 20 * s, 0],
        brazoD: {
          mano: [-0.1 - 0.1 * s, 0.02, 0.42],
          codo: [-1, 0, 0],
          dedos: [-0.3 * s, -0.6, 0.7],
          arriba: [0, 0.7, 0.6],
        },
        brazoI: {
          mano: [0.06 - 0.1 * s, 0.02, 0.42],
          codo: [1, 0, 0],
          dedos: [-0.3 * s, -0.6, 0.7],
          arriba: [0, 0.7, 0.6],
        },
        pieD: { x: 0.2, z: -0.1 },
        pieI: { x: 0.2, z: 0.2 },
      }),
      'golpe',
    ],
    [22, DE_PIE],
  ])

/** Two raps on the wall behind, with the arm of `lado` −1 right, 1 left. */
export const tocar = (lado: 1 | -1, base: Pose, cuadros: number): Movimiento => {
  // `cerca` is the distance of the hand from its resting depth, positive meaning away from the
  // wall. At 0.13 it is drawn back to z 0.01, at −0.02 it touches at −0.14. The head turns for the
  // left arm; for the right one it looks straight.
  const a = (cerca: number): Pose =>
    V.sobre(base, {
      cabeza: [0, lado > 0 ? 78 : 0, 0],
      [lado > 0 ? 'brazoI' : 'brazoD']: {
        mano: [0.37 * lado, 0.26, -0.12 + cerca],
        codo: [lado, -0.5, 0.4],
        dedos: [0.2 * lado, 0.75, -0.4],
        arriba: [-lado, 0.2, 0],
      },
    })
  // The start grows with the length, but the raps keep their own pace. With 30 frames g is 6.6 and
  // they land at 9.1 and 14.1. The last of these keys is at g + 9, so `cuadros` has to be at least
  // 12 for the keys to stay in order.
  const g = cuadros * 0.22
  return V.una(
    [
      [0, base],
      [g, a(0.13)],
      [g + 2.5, a(-0.02), 'caida'],
      [g + 5, a(0.1)],
      [g + 7.5, a(-0.02), 'caida'],
      [g + 9, a(0.02)],
      [cuadros, base],
    ],
    0,
  )
}

/** Whoever is hit keeps what he holds. */
const conArma = (p: Pose, b: Pick<Pose, 'brazoD' | 'brazoI'>): Pose => ({ ...p, ...b })
/**
 * Both arms are replaced and the rest of the stance is left alone.
 */
export const CON_PISTOLA = conArma(DE_PIE, V.PISTOLA_BAJA)
export const CON_FUSIL = conArma(DE_PIE, V.FUSIL_BAJO)

/** Both hands down on the floor or flat on a wall, then back. */
export const poner = (base: Pose, alto: number, cuadros: number): Movimiento => {
  // `alto` just chooses between two poses: below 0.7 he crouches and his hands are measured from
  // the floor, 10 cm above it; from 0.7 on he stands and they are placed by his body.
  const pone: Pose =
    alto < 0.7
      ? V.sobre(AGACHADO, {
          alto: 0.46,
          torso: [18, 0, 0],
          brazoD: {
            mano: [-0.1, 0.1, 0.42],
            en: 'suelo',
            codo: [-1, 0.3, 0],
            dedos: [0.2, -0.5, 0.8],
            arriba: [0, 0.8, 0.5],
          },
          brazoI: {
            mano: [0.1, 0.1, 0.42],
            en: 'suelo',
            codo: [1, 0.3, 0],
            dedos: [-0.2, -0.5, 0.8],
            arriba: [0, 0.8, 0.5],
          },
        })
      : V.sobre(DE_PIE, {
          alto: 0.94,
          torso: [10, 0, 0],
          brazoD: {
            mano: [-0.08, 0.26, 0.5],
            codo: [-1, -0.7, 0],
            dedos: [0.1, 0.4, 0.9],
            arriba: [0, 0.9, -0.4],
          },
          brazoI: {
            mano: [0.1, 0.26, 0.46],
            codo: [1, -0.7, 0],
            dedos: [-0.1, 0.4, 0.9],
            arriba: [0, 0.9, -0.4],
          },
        })
  // The same pose twice makes him hold still in between: with 40 frames, from 14 to 24.
  return V.una([
    [0, base],
    [cuadros * 0.35, pone],
    [cuadros * 0.6, pone],
    [cuadros, base],
  ])
}

/**
 * The left hand goes to the weapon at `saca`, down to the pouch, back to the weapon, and pushes 5
 * cm upwards. With 50 frames these keys lie at 9, 20, 31 and 34. The right arm is not touched and
 * keeps the weapon as `base` holds it, so `saca` has to fit that pose.
 */
export const recargar = (base: Pose, saca: [number, number, number], cuadros: number): Movimiento => {
  const b: Brazo = { mano: saca, codo: [1, -0.8, 0], dedos: [-0.5, 0.6, 0.5], arriba: [0, 0.5, -0.8] }
  const bolsa: Brazo = {
    mano: [0.2, -0.1, 0.06],
    codo: [1, 0.2, -0.5],
    dedos: [0, -1, 0.1],
    arriba: [0, 0, 1],
  }
  // He looks down at his hands. It is laid over `base` in each key between the first and the last,
  // so the head does not bob during the work.
  const mira: Pose = { torso: [4, 0, 0], cabeza: [16, 0, 0] }
  return V.una([
    [0, base],
    [cuadros * 0.18, V.sobre(base, mira, { brazoI: b })],
    [cuadros * 0.4, V.sobre(base, mira, { brazoI: bolsa })],
    [cuadros * 0.62, V.sobre(base, mira, { brazoI: b })],
    [
      cuadros * 0.68,
      V.sobre(base, mira, { brazoI: { ...b, mano: [saca[0], saca[1] + 0.05, saca[2]] } }),
      'golpe',
    ],
    [cuadros, base],
  ])
}

// --- What level scripts ask for

/** Hand over hand on a ladder in front; `metros` up, or down when negative. The hip's height tells the way. */
export function escalera(metros: number): Movimiento {
  const peldano = 0.3
  // May be a fraction. Three metres up are 10 rungs and 100 frames; the same way down takes 80.
  const pasos = Math.abs(metros) / peldano
  const porPaso = metros > 0 ? 10 : 8
  const trepa = Math.round(pasos * porPaso)
  const s = Math.sign(metros)
  const subir = formula(f => {
    const t = f / porPaso
    const n = Math.floor(t)
    const k = t - n
    // Starts and ends each step at rest, so the body halts briefly at every rung.
    const suave = k * k * (3 - 2 * k)
    const sube = (n + suave) * peldano * s
    // Hands and feet of one side are on their way while those of the other hold on.
    const par = n % 2 === 0
    // Where a hand or foot is, as seen from the climbing body. The moving one goes from half a
    // rung behind to half a rung ahead. The holding one goes the opposite way by 0.3 × `suave`,
    // just what the body gains, and so stays on its rung. Each ends where its next role begins, so
    // nothing jumps between steps.
    const lejos = (mueve: boolean) => peldano * s * (mueve ? suave * 2 - 1 : 1 - 2 * suave) * 0.5
    // The hand is placed relative to the body and rises with it; `sube` must not be added here. In
    // even steps the right hand moves together with the left foot, in odd ones the other two.
    const brazo = (lado: 1 | -1, mueve: boolean): Brazo => ({
      mano: [0.17 * lado, 0.46 + lejos(mueve), 0.36],
      codo: [lado, -0.8, 0],
      dedos: [0, 0.3, 1],
      arriba: [0, 1, -0.3],
    })
    // Feet are measured from the floor where the climb began, so here `sube` has to be added.
    const pie = (mueve: boolean) => ({ x: 0.12, z: 0.3, y: sube + 0.22 + lejos(mueve), punta: -4 })
    return {
      alto: 0.94 + sube,
      cadera: [4, 0, par ? 3 - 6 * suave : 6 * suave - 3],
      torso: [2, 0, 0],
      cabeza: [s > 0 ? -22 : 14, 0, 0],
      brazoD: brazo(-1, par),
      brazoI: brazo(1, !par),
      pieD: pie(!par),
      pieI: pie(par),
    }
  })
  // At the top he steps over the edge, at the bottom he lets go.
  const deja = 14
  // Standing at the other end: hip and both feet are shifted by `metros`, which is negative on the
  // way down.
  const llega = resolver(
    V.sobre(DE_PIE, {
      alto: metros + 0.972,
      pieD: { ...DE_PIE.pieD, y: metros },
      pieI: { ...DE_PIE.pieI, y: metros },
    }),
  )
  // Runs from 0 to 1 in the 14 frames after the climb, and drives both the change of pose and the
  // step forward.
  const parte = (f: number) => MathUtils.smoothstep(f, trepa, trepa + deja)
  return {
    cuadros: trepa + deja,
    // The climb is held at its last frame during the change; going on with it would start another
    // rung.
    curva: f => (f < trepa ? subir(f) : mezclar(subir(trepa), llega, parte(f))),
    // In millimetres. Going up, he moves 60 cm forward over the edge; going down, he stays where
    // the ladder stands.
    camino: f => [0, metros > 0 ? 600 * parte(f) : 0],
  }
}

/** On hands and knees, about to lie down. */
export const A_GATAS: Pose = {
  ...V.CUERPO_A_TIERRA,
  alto: 0.42,
  cadera: [66, 0, 0],
  torso: [10, 0, 0],
  pieD: { x: 0.15, z: -0.46, punta: 90, y: 0.02 },
  pieI: { x: 0.15, z: -0.5, punta: 96, y: 0.02 },
}

/** Down on his belly and so many metres on, through something low. There he stays. */
export function porDucto(metros: number): Movimiento {
  const ciclo = 27
  // Whole cycles of about 0.8 m, so that he stops where a cycle ends. Three metres give 4 cycles,
  // 132 as `llega` and 138 frames in all. `metros` has to be 0.4 or more: with no cycle there
  // would be nothing to divide the way by.
  const vueltas = Math.round(metros / 0.8)
  const [baja, llega] = [24, 24 + vueltas * ciclo]
  const cuadros = llega + 6
  const tendido = resolver(V.CUERPO_A_TIERRA)
  // Ends in the very pose that `tendido` holds, so the change at frame `baja` is not seen.
  const echarse = claves([
    [0, DE_PIE],
    [9, AGACHADO],
    [17, A_GATAS],
    [baja, V.CUERPO_A_TIERRA],
  ])
  // The length of a cycle is fitted to the way, 750 mm in the example of three metres, so that the
  // limbs keep pace with `camino`.
  const repta = V.gatear(ciclo, (metros * 1000) / vueltas)
  const { smoothstep } = MathUtils
  return {
    cuadros,
    // Lying still and crawling are mixed. The crawl comes in over 6 frames and fades out from 6
    // frames before the arrival until the last frame but one, which leaves him lying flat.
    curva: f =>
      f < baja
        ? echarse(f)
        : mezclar(
            tendido,
            repta.curva(f - baja),
            smoothstep(f, baja, baja + 6) * (1 - smoothstep(f, llega - 6, cuadros - 1)),
          ),
    // He stays in place while he lies down, then moves evenly and stops at `llega`. For three
    // metres, frame 78 is half way, at 1500 mm. The clamp keeps him there in the frames after
    // that.
    camino: f => [0, metros * 1000 * MathUtils.clamp((f - baja) / (llega - baja), 0, 1)],
  }
}

/** Turning a big valve wheel: his trade. */
const VALVULA = (a: number): Pose => {
  // A hand on the rim of a wheel with a radius of 0.21, its centre 0.42 in front. The hands sit
  // 1.15 radians to either side of the top, and `a` turns both alike, so they keep their distance
  // as if they gripped it. With `a` 0 the left one is at x 0.19, y 0.25.
  const mano = (lado: 1 | -1): Brazo => {
    const g = lado * 1.15 + a
    return {
      mano: [Math.sin(g) * 0.21, 0.16 + Math.cos(g) * 0.21, 0.42],
      codo: [lado, -0.7, 0],
      dedos: [-Math.sin(g) * 0.3, 0.2, 1],
      arriba: [0, 1, -0.2],
    }
  }
  return V.sobre(DE_PIE, {
    alto: 0.91,
    torso: [14, a * 10, -a * 8],
    cabeza: [4, 0, 0],
    brazoD: mano(-1),
    brazoI: mano(1),
    pieD: { x: 0.17, z: -0.12, giro: 20 },
    pieI: { x: 0.16, z: 0.14 },
  })
}

/**
 * Three pulls, one every 26 frames: at 6, 32 and 58 the hands have reached over, at 20, 46 and 72
 * they have pulled through 1.15 radians. There is no key at frame 0 and no way back to standing;
 * whoever uses the list has to add both ends.
 */
export const giroValvula: Clave[] = [0, 1, 2].flatMap((n): Clave[] => [
  [n * 26 + 6, VALVULA(0.55)],
  [n * 26 + 20, VALVULA(-0.6)],
])
