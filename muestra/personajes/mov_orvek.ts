// All motions of Orvek, by their numbers. Weapons share most of them: a set names which number each one uses.
import type { ConjuntoAnim } from '../../visor/anim'
import { type Marcha, marchar } from './marcha'
import { type Clave, formula, hacerClip, type Movimiento } from './movimiento'
import type { Brazo, Pose } from './postura'
import * as V from './vocabulario'

/**
 * Most standing clips start or end here, so a change shows almost everywhere. The landing in clip
 * 108 repeats this pose one metre lower by hand: `alto` −0.028 is 0.972 − 1, and the feet have the
 * same x and z with y −1. Move the feet here and they must be moved there.
 */
const DE_PIE: Pose = {
  alto: 0.972,
  torso: [2, 0, 0],
  cabeza: [2, 0, 0],
  brazoD: { alza: 9, hacia: 66, codo: 20, giro: 20 },
  brazoI: { alza: 9, hacia: 66, codo: 22, giro: 20 },
  pieD: { x: 0.105, z: 0.035, giro: 14 },
  pieI: { x: 0.105, z: -0.04, giro: 16 },
}
/**
 * The torso turns −8 and the head 8, so he keeps looking straight ahead over a turned body. The
 * fist guard is laid over this stance and takes its feet and height from it.
 */
const ALERTA: Pose = V.sobre(DE_PIE, {
  alto: 0.93,
  torso: [8, -8, 0],
  cabeza: [-6, 8, 0],
  pieD: { x: 0.13, z: -0.1, giro: 24 },
  pieI: { x: 0.12, z: 0.12, giro: 6 },
  brazoD: { alza: 34, hacia: 20, codo: 78, giro: 26 },
  brazoI: { alza: 44, hacia: 14, codo: 80, giro: 26 },
})
/**
 * Hip and torso bend 14 + 26 = 40 forward, neck and head take back 16 + 18 = 34, which leaves the
 * gaze only 6 down. Change one and the others need to follow. The left foot rests on its toes,
 * hence its `y` and `punta`.
 */
const AGACHADO: Pose = {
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
 * Neck and head together turn −56, to his right. Clips that go along the wall to the left give
 * both again with the opposite sign, so a new angle here has to be repeated in 28 and 30.
 */
const PARED: Pose = {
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
 * A plain spread, so each field named below replaces the one from PARED whole, while the palms and
 * the turned head are kept. The palms are not given in 'suelo', so they sink with the body from
 * 0.955 to 0.5.
 */
const PARED_AGACHADO: Pose = {
  ...PARED,
  alto: 0.5,
  cadera: [-4, 0, 0],
  torso: [8, 0, 0],
  pieD: { x: 0.17, z: 0.24, giro: 24 },
  pieI: { x: 0.16, z: 0.16, giro: 20, punta: 20, y: 0.02 },
}
/**
 * Holds the right arm alone. Spread over a pose it leaves the left arm as it was, so a man at the
 * wall keeps his left palm on it. It has to come after the pose in the spread, or the pose's own
 * arm wins.
 */
const ARMADO = { brazoD: V.ARMA_ALTA.brazoD! }

/**
 * 1955 mm in 17 frames is 115 mm a frame, or 3.45 m a second at the 30 fps set at the end. Other
 * gaits spread this one and replace what differs. Whoever overrides `cuadros` must set `avance` as
 * well, since the speed is their quotient.
 */
const CORRER: Marcha = {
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
 * Keeps the 17 frames, `pisa` and hip sway of CORRER, so the rhythm of the steps is the same and
 * only the way covered shrinks: 1553 / 17 is about 91 mm a frame. The overrides work because they
 * stand after the spread.
 */
const CORRER_AGACHADO: Marcha = {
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
const arrancar = (avance: number, de: Pose, brazos: Pick<Pose, 'brazoD' | 'brazoI'>): Movimiento => ({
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
const PISTOLA_CORRE = { brazoD: () => V.ARMA_ALTA.brazoD!, brazoI: (s: number) => V.columpio(-s, 38, 6, 80) }
/**
 * Both hands are on the rifle, so neither function looks at the phase. They are functions at all
 * because a Marcha asks for its arms anew along the stride.
 */
const FUSIL_CORRE = { brazoD: () => V.FUSIL_TERCIADO.brazoD!, brazoI: () => V.FUSIL_TERCIADO.brazoI! }
/** A launcher lies on the shoulder, its tube over the collar bone. */
const TUBO: Pick<Pose, 'brazoD' | 'brazoI'> = {
  brazoD: { mano: [-0.2, 0.3, 0.2], dedos: [0, 0.12, 1], arriba: [0, 1, -0.12], codo: [-0.7, -1, 0] },
  brazoI: { arma: [0.06, -0.2, -0.01], codo: [0.6, -1, 0] },
}
/**
 * The left hand is placed by `arma`, relative to the tube, so only the right arm decides where the
 * launcher lies.
 */
const TUBO_CORRE = { brazoD: () => TUBO.brazoD!, brazoI: () => TUBO.brazoI! }
/** Something small and touchy, held in front of the belly. */
const CARGA: Pick<Pose, 'brazoD' | 'brazoI'> = {
  brazoD: { mano: [-0.1, 0.08, 0.27], dedos: [0.5, 0, 0.8], arriba: [0.3, 1, 0], codo: [-1, -0.8, -0.2] },
  brazoI: { mano: [0.12, 0.08, 0.27], dedos: [-0.5, 0, 0.8], arriba: [-0.3, 1, 0], codo: [1, -0.8, -0.2] },
}
/**
 * Both arms stay fixed, so the load does not swing with the steps. The charge and the mine share
 * these arms.
 */
const CARGA_CORRE = { brazoD: () => CARGA.brazoD!, brazoI: () => CARGA.brazoI! }
/**
 * No left arm is given, so a pose spread with this keeps its own. The type says so too, which is
 * why GRANADA_CORRE has to bring a swing for the free hand.
 */
const GRANADA: Pick<Pose, 'brazoD'> = {
  brazoD: { mano: [-0.16, 0.16, 0.24], dedos: [0.2, 0.8, 0.5], arriba: [0, 0.5, -0.8], codo: [-0.8, -1, 0] },
}
/**
 * The left arm swings with the same numbers as in PISTOLA_CORRE. Keep the two alike if both runs
 * should look the same.
 */
const GRANADA_CORRE = { brazoD: () => GRANADA.brazoD!, brazoI: (s: number) => V.columpio(-s, 38, 6, 80) }

/** Recoil: the weapon comes back and up, the shoulders take it. */
const disparo = (p: Pose, atras: number, sube: number, cuadros: number): Movimiento => {
  // The arm is optional in a Pose, so the `!` is a promise by the caller. A pose without one makes
  // the `in` test below throw a TypeError.
  const b = p.brazoD!
  // An arm may also be given by angles or by `arma`, and then there is no point to push back. The
  // table is built when the module loads, so a wrong pose fails at import and not when the shot is
  // played.
  if (!('mano' in b)) throw new Error('a shot needs a hand that aims')
  const [x, y, z] = b.mano
  // `k` is the share of the full kick. For the pistol, with `atras` 0.05 and `sube` 0.3, a `k` of
  // 1 brings the hand back 0.05 and up 0.3 × 0.25 = 0.075. `dedos` and `arriba` tilt together and
  // stay at right angles: sube·k − sube·k is 0. Spreading `b` first keeps its elbow and its frame
  // of reference.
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
  // Starts at half the kick, so the first frame already shows the shot, peaks at frame 1 and ends
  // on the untouched aiming pose. `cuadros` must be more than 3 to keep the keys in order; the
  // rifle comes closest with 4.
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
 * The stance for everything that is aimed. Rifle and launcher are laid over it, so moving the feet
 * here moves them in all three. The pistol arms are the last layer.
 */
const APUNTA = V.sobre(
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
/**
 * The rifle's arms come last, after those of the pistol that APUNTA brings along. Clips 5, 44, 48
 * and 122 all start from this pose, so the sight line stays the same between aiming and firing.
 */
const APUNTA_FUSIL = V.sobre(APUNTA, { torso: [-2, 0, 0], cabeza: [-4, 0, 0] }, V.FUSIL_APUNTA)
/**
 * TUBO brings both arms, then `brazoD` is written again and replaces its right arm whole; the
 * other way round TUBO would win. The left arm needs no second version, because `arma` places it
 * relative to the tube. The right hand is fixed at 1.38 in 'suelo', so it does not depend on the
 * body's height.
 */
const APUNTA_TUBO = V.sobre(APUNTA, {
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
 * `lado` 1 strikes with the left, −1 with the right, and the computed key names only that arm, so
 * the other stays in the guard. For 1 the torso turns −34 and the head 30 back, which keeps his
 * eyes on the target. The fist is set in 'suelo' at 1.42, whatever the body does.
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
const combo = (base: Pose): Movimiento =>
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
const AHOGA: Pose = {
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
 * The right hand comes in from z 0.3 to 0.22, and that is the squeeze; the left arm is not named
 * and is left to AHOGA. Clip 38 goes into this pose and out again, clip 39 begins in it, so the
 * grip must suit both.
 */
const APRIETA = V.sobre(AHOGA, {
  alto: 0.93,
  torso: [-8, 6, 2],
  cabeza: [4, 0, 0],
  brazoD: { mano: [0.2, 0.38, 0.22], codo: [-0.3, -0.2, 1], dedos: [0.9, 0.2, -0.6], arriba: [0, 1, 0] },
})
/**
 * `s` 1 throws to the right, −1 to the left. The torso turns −10, then 26 the other way to wind
 * up, then −52 for the throw, all times `s`. In the throw both hands shift by −0.1 × s and stay
 * 0.16 apart, as if still holding on: for 1 the right hand is at −0.2 and the left at −0.04.
 */
const lanzar = (s: 1 | -1): Movimiento =>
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
const tocar = (lado: 1 | -1, base: Pose, cuadros: number): Movimiento => {
  // `cerca` is the distance from the wall, added to z −0.12. At −0.02 the knuckles are at −0.14,
  // just past the −0.13 where the palms of PARED rest, so the rap reaches the wall; at 0.13 the
  // hand is well clear. The head gets its 78 only for the left hand.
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
  // The lift takes a share of the clip, but what follows is counted in whole and half frames, so
  // the raps are 5 frames apart at any length. With 18 frames `g` is 3.96 and they land at 6.46
  // and 11.46. The last key before the end is `g` + 9, so `cuadros` must be at least 12.
  const g = cuadros * 0.22
  // Begins and ends on `base`, so the clip can be cut in from the pose at the wall and back to it
  // without a jump.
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
 * The arms are replaced whole by a spread, and the body stays exactly DE_PIE. Standing, starting
 * to run, reloading and being hit all use this one pose, so they join.
 */
const CON_PISTOLA = conArma(DE_PIE, V.PISTOLA_BAJA)
/**
 * The same for the rifle. The blows of clip 34 also start and end here.
 */
const CON_FUSIL = conArma(DE_PIE, V.FUSIL_BAJO)

/** Both hands down on the floor or flat on a wall, then back. */
const poner = (base: Pose, alto: number, cuadros: number): Movimiento => {
  // `alto` only chooses between floor and wall at 0.7 and is not used as a height: a caller's 0.5
  // gives a pose with 0.46, a 1 gives 0.94. On the floor the hands are set in 'suelo' at 0.1, so
  // they touch down wherever the body is; at the wall they go with the body.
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
  // The same pose at 35 and 60 per cent makes him hold still while he presses. In a clip of 20
  // frames that is from 7 to 12.
  return V.una([
    [0, base],
    [cuadros * 0.35, pone],
    [cuadros * 0.6, pone],
    [cuadros, base],
  ])
}

/**
 * `saca` is the point at the weapon where the left hand works. The right arm is never named, so it
 * keeps the weapon as `base` holds it, and `saca` has to suit that hold.
 */
const recargar = (base: Pose, saca: [number, number, number], cuadros: number): Movimiento => {
  // The left hand at the weapon. It serves twice, for taking the magazine out and for bringing the
  // new one.
  const b: Brazo = { mano: saca, codo: [1, -0.8, 0], dedos: [-0.5, 0.6, 0.5], arriba: [0, 0.5, -0.8] }
  // Down at the left side, behind the weapon point, where the new magazine comes from.
  const bolsa: Brazo = {
    mano: [0.2, -0.1, 0.06],
    codo: [1, 0.2, -0.5],
    dedos: [0, -1, 0.1],
    arriba: [0, 0, 1],
  }
  // Bends the head 16 towards the weapon. It is laid on at each key between the first and last, so
  // he looks up again only at the end.
  const mira: Pose = { torso: [4, 0, 0], cabeza: [16, 0, 0] }
  // Weapon, pouch, weapon, then a push 0.05 upwards to seat the magazine. With 36 frames the keys
  // fall at about 6.5, 14.4, 22.3 and 24.5. The push builds a new `mano`, because `b` is also used
  // by the keys before it and must not change.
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
function escalera(metros: number): Movimiento {
  // Rung spacing in metres. It is both the height of a step and the measure for the reach of hands
  // and feet, so they keep in time when it changes.
  const peldano = 0.3
  // The sign is dropped here and comes back through `s`, so the frame count is positive in both
  // directions. 3 m makes 10 rungs.
  const pasos = Math.abs(metros) / peldano
  // Frames for one rung. Going down is quicker: 3 m takes 100 frames up and 80 down.
  const porPaso = metros > 0 ? 10 : 8
  // A height that is no multiple of 0.3 ends partway through a rung, with one hand and one foot
  // still moving: 1 m gives 33 frames, which is 3.3 rungs.
  const cuadros = Math.round(pasos * porPaso)
  const s = Math.sign(metros)
  // Each frame is worked out afresh from `f` with nothing kept between calls, so frames can be
  // asked for in any order.
  const curva = formula(f => {
    // Counts in rungs: the whole part `n` says how many are done, the rest `k` how far the present
    // one is. Frame 25 on the way up gives 2.5, so `n` is 2 and `k` 0.5.
    const t = f / porPaso
    const n = Math.floor(t)
    const k = t - n
    // Eases from 0 to 1 with no speed at either end, so the body comes to rest at each rung and
    // the next one starts without a jerk.
    const suave = k * k * (3 - 2 * k)
    // At frame 25 this is (2 + 0.5) × 0.3 = 0.75 m. At the last frame of a full climb `k` is 0 and
    // the sum is exactly the rungs done, so nothing is left over.
    const sube = (n + suave) * peldano * s
    // Hands and feet of one side are on their way while those of the other hold on.
    const par = n % 2 === 0
    // Runs from −0.15 to 0.15 going up for what moves, and back for what holds. The holding side
    // sinks by just as much as the body rises, so it stays on its rung. At the end of a step the
    // mover is at 0.15, where the holder of the next begins, so the change of sides does not show.
    const lejos = (mueve: boolean) => peldano * s * (mueve ? suave * 2 - 1 : 1 - 2 * suave) * 0.5
    // The hand is given relative to the body, so `sube` is not added here; the body carries it up.
    const brazo = (lado: 1 | -1, mueve: boolean): Brazo => ({
      mano: [0.17 * lado, 0.46 + lejos(mueve), 0.36],
      codo: [lado, -0.8, 0],
      dedos: [0, 0.3, 1],
      arriba: [0, 1, -0.3],
    })
    // The feet are measured from the floor and need `sube` added. For a holding foot the rise in
    // `sube` and the fall in `lejos` cancel; a moving one climbs 0.6, two rungs at once, past the
    // other.
    const pie = (mueve: boolean) => ({ x: 0.12, z: 0.3, y: sube + 0.22 + lejos(mueve), punta: -4 })
    // On even rungs the right hand goes with the left foot, on odd ones the left hand with the
    // right foot. The hip rolls from 3 to −3 and then from −3 to 3, so it meets itself at each
    // change. He looks up when climbing and down when descending.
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
  // No `avance` is given, unlike in the gaits: the whole way is in `alto`, which ends at 0.94 + 3
  // for a climb of 3 m.
  return { cuadros, curva }
}
/** Turning a big valve wheel: his trade. */
const VALVULA = (a: number): Pose => {
  // Puts the hand on a circle of radius 0.21 about a centre 0.16 up and 0.42 in front. Both hands
  // use the same circle, so they look fixed to one wheel.
  const mano = (lado: 1 | -1): Brazo => {
    // Angle from the top of the wheel in radians. The hands are 1.15 to each side and `a` moves
    // both alike, so they stay 2.3 apart. With `a` 0.55 the left is at 1.7, a little below the
    // middle, and the right at −0.6, near the top.
    const g = lado * 1.15 + a
    return {
      mano: [Math.sin(g) * 0.21, 0.16 + Math.cos(g) * 0.21, 0.42],
      codo: [lado, -0.7, 0],
      dedos: [-Math.sin(g) * 0.3, 0.2, 1],
      arriba: [0, 1, -0.2],
    }
  }
  // The same `a` that is an angle for the hands is scaled for the body: 0.55 turns the torso 5.5
  // and rolls it −4.4, so the shoulders go along with the wheel.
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
 * Three pulls, with keys at 6, 20, 32, 46, 58 and 72. Each pull takes 14 frames and the way back
 * 12. Clip 109 spreads them between frame 0 and a fixed end at 88, so a fourth pull, with keys at
 * 84 and 98, would need a later end.
 */
const giroValvula: Clave[] = [0, 1, 2].flatMap((n): Clave[] => [
  [n * 26 + 6, VALVULA(0.55)],
  [n * 26 + 20, VALVULA(-0.6)],
])

/**
 * The number is the name by which a clip is found, so renumbering an entry breaks whoever asks for
 * it; gaps do no harm. The text is for the reader and does not reach the clip. All of it is
 * computed as the module loads, so helpers and poses held in a `const` must stand above.
 */
const MOVIMIENTOS: Record<number, [que: string, m: Movimiento]> = {
  0: ['standing, pistol', V.respirar(CON_PISTOLA)],
  1: ['standing, rifle', V.respirar(CON_FUSIL)],
  2: ['standing', V.respirar(DE_PIE, 72)],
  3: ['standing, grenade', V.respirar({ ...DE_PIE, ...GRANADA })],
  5: ['rifle at the shoulder', V.respirar(APUNTA_FUSIL, 48, 0.35, 0)],
  6: ['standing, on his guard', V.respirar(ALERTA, 44, 1.3, 8)],
  8: ['starting to run, pistol', arrancar(144, CON_PISTOLA, ARMADO)],
  9: ['starting to run, rifle', arrancar(144, CON_FUSIL, V.FUSIL_TERCIADO)],
  10: ['running, pistol', marchar({ ...CORRER, ...PISTOLA_CORRE })],
  11: ['running, rifle', marchar({ ...CORRER, ...FUSIL_CORRE })],
  12: ['running', marchar({ ...CORRER, avance: 1842 })],
  13: [
    'dragging somebody by the neck',
    marchar({
      ...CORRER,
      cuadros: 30,
      avance: 800,
      apoyo: 0.64,
      alto: 0.915,
      vaiven: 0.01,
      alza: 0.05,
      ancho: 0.1,
      delante: -0.03,
      taco: 4,
      despegue: 24,
      inclina: -2,
      cadera: [4, 4],
      torso: [-6, 8, 0],
      cabeza: [0, 10, -6],
      // The arms of the choke hold, the same at every phase, so the grip does not slip between
      // standing and dragging. He covers 800 mm in 30 frames, about 27 a frame against 115 in the
      // run.
      brazoD: () => AHOGA.brazoD!,
      brazoI: () => AHOGA.brazoI!,
    }),
  ],
  15: ['crouching, armed', V.respirar({ ...AGACHADO, ...ARMADO })],
  16: ['crouching', V.respirar(AGACHADO)],
  17: [
    'crouched run, pistol',
    marchar({ ...CORRER_AGACHADO, ...PISTOLA_CORRE, brazoI: s => V.columpio(-s, 24, 34, 66) }),
  ],
  18: ['crouched run, rifle', marchar({ ...CORRER_AGACHADO, ...FUSIL_CORRE })],
  19: ['crouched run', marchar(CORRER_AGACHADO)],
  20: [
    'from a crouch to the belly',
    V.una([
      [0, AGACHADO],
      [
        5,
        {
          ...V.CUERPO_A_TIERRA,
          alto: 0.42,
          cadera: [66, 0, 0],
          torso: [10, 0, 0],
          pieD: { x: 0.15, z: -0.46, punta: 90, y: 0.02 },
          pieI: { x: 0.15, z: -0.5, punta: 96, y: 0.02 },
        },
      ],
      [12, V.CUERPO_A_TIERRA],
    ]),
  ],
  22: ['prone', V.respirar(V.CUERPO_A_TIERRA, 60, 1, 10)],
  23: ['crawling', V.gatear(27, 704)],
  24: ['crawling backwards', V.gatear(27, 704, -1)],
  25: ['back to the wall, armed', V.respirar({ ...PARED, ...ARMADO }, 60, 1, 10)],
  26: ['back to the wall', V.respirar(PARED, 60, 1, 10)],
  27: ['along the wall to the right, armed', V.deLado(-1, 24, 544, { ...PARED, ...ARMADO, alto: 0.93 })],
  28: [
    'along the wall to the left, armed',
    V.deLado(1, 24, 544, { ...PARED, ...ARMADO, alto: 0.93, cuello: [0, 16, 0], cabeza: [0, 40, 0] }),
  ],
  29: ['along the wall to the right', V.deLado(-1, 24, 600, { ...PARED, alto: 0.93 })],
  30: [
    'along the wall to the left',
    V.deLado(1, 24, 600, { ...PARED, alto: 0.93, cuello: [0, 16, 0], cabeza: [0, 40, 0] }),
  ],
  31: ['crouched with the back to the wall, armed', V.respirar({ ...PARED_AGACHADO, ...ARMADO }, 60, 1, 10)],
  34: [
    'striking with the rifle, and a kick',
    V.una(
      [
        [0, CON_FUSIL],
        [
          4,
          V.sobre(CON_FUSIL, {
            torso: [12, 38, 0],
            cabeza: [0, -30, 0],
            brazoD: {
              mano: [0.02, 0.26, 0.4],
              dedos: [0.55, 0.55, -0.75],
              arriba: [0.3, 0.6, 0.7],
              codo: [-1, -0.3, 0],
            },
          }),
          'golpe',
        ],
        [7, V.sobre(CON_FUSIL, V.FUSIL_TERCIADO)],
        [
          11,
          V.sobre(CON_FUSIL, {
            torso: [12, -30, 0],
            cabeza: [0, 26, 0],
            brazoD: {
              mano: [-0.06, 0.24, 0.36],
              dedos: [0.7, 0.1, 0.7],
              arriba: [-0.3, 0.9, 0],
              codo: [-1, -0.3, 0],
            },
          }),
          'golpe',
        ],
        [17, V.sobre(CON_FUSIL, V.FUSIL_TERCIADO, { pieD: { x: 0.1, z: 0.18, y: 0.42, punta: 16 } })],
        [
          22,
          V.sobre(CON_FUSIL, V.FUSIL_TERCIADO, {
            alto: 0.95,
            cadera: [-22, 0, 4],
            pieD: { x: 0.02, z: 0.74, y: 0.72, punta: -22 },
          }),
          'golpe',
        ],
        [34, CON_FUSIL],
      ],
      0,
    ),
  ],
  35: ['punch, punch, kick', combo(DE_PIE)],
  36: ['throwing somebody to the right', lanzar(1)],
  37: ['throwing somebody to the left', lanzar(-1)],
  38: [
    'squeezing a neck',
    V.una([
      [0, AHOGA],
      [4, APRIETA, 'golpe'],
      [12, AHOGA],
    ]),
  ],
  39: [
    'breaking a neck and letting go',
    V.una([
      [0, APRIETA],
      [10, V.sobre(APRIETA, { torso: [0, -16, 0] })],
      [
        13,
        V.sobre(AHOGA, {
          torso: [4, 30, 0],
          cabeza: [0, -14, 0],
          brazoD: { mano: [0.3, 0.36, 0.2], codo: [-0.3, -0.2, 1], dedos: [0.9, 0, -0.4], arriba: [0, 1, 0] },
          brazoI: {
            mano: [-0.04, 0.42, 0.34],
            codo: [1, -0.3, 0.4],
            dedos: [-0.9, 0.2, 0],
            arriba: [0, 0.6, 0.7],
          },
        }),
        'golpe',
      ],
      [26, V.sobre(AHOGA, { alto: 0.92, torso: [8, 6, 0] })],
      [
        38,
        V.sobre(DE_PIE, {
          alto: 0.94,
          torso: [12, 0, 0],
          cabeza: [12, 0, 0],
          brazoD: { alza: 34, hacia: 20, codo: 30 },
          brazoI: { alza: 34, hacia: 20, codo: 30 },
        }),
      ],
      [56, DE_PIE],
    ]),
  ],
  40: ['knocking on the wall with the right hand, armed', tocar(-1, { ...PARED, ...ARMADO }, 18)],
  41: ['knocking on the wall with the left hand, armed', tocar(1, { ...PARED, ...ARMADO }, 18)],
  42: ['aiming the pistol', V.respirar(APUNTA, 48, 0.35, 0)],
  43: ['charge in both hands, back to the wall', V.respirar({ ...PARED, ...CARGA }, 60, 1, 8)],
  44: ['aiming the long rifle', V.respirar(V.sobre(APUNTA_FUSIL, { alto: 0.93 }), 60, 0.25, 0)],
  45: ['pistol ready', V.respirar({ ...ALERTA, ...V.PISTOLA_BAJA }, 48, 0.8, 3)],
  46: ['rifle ready', V.respirar({ ...ALERTA, ...V.FUSIL_BAJO }, 48, 0.8, 3)],
  47: ['firing the pistol', disparo(APUNTA, 0.05, 0.3, 8)],
  48: ['firing the rifle', disparo(APUNTA_FUSIL, 0.035, 0.06, 4)],
  49: ['sticking a charge on somebody', poner({ ...DE_PIE, ...CARGA }, 1, 20)],
  50: [
    'throwing a grenade',
    V.una([
      [
        0,
        V.sobre(DE_PIE, {
          torso: [-12, -46, 0],
          cabeza: [4, 36, 0],
          brazoD: {
            mano: [-0.4, 0.52, -0.16],
            codo: [-0.5, 0.2, -0.8],
            dedos: [0, 1, -0.2],
            arriba: [0, 0, -1],
          },
          brazoI: { alza: 70, hacia: 10, codo: 20 },
        }),
      ],
      [
        4,
        V.sobre(DE_PIE, {
          torso: [0, -10, 0],
          cabeza: [0, 6, 0],
          brazoD: { mano: [-0.3, 0.82, 0.04], codo: [-1, 0, -0.3], dedos: [0, 1, 0.2], arriba: [0, 0, -1] },
        }),
        'parejo',
      ],
      [
        7,
        V.sobre(DE_PIE, {
          alto: 0.93,
          torso: [14, 22, 0],
          cabeza: [0, -14, 0],
          brazoD: {
            mano: [-0.14, 0.6, 0.38],
            codo: [-0.8, 0, 0.2],
            dedos: [0, 0.5, 0.9],
            arriba: [0, 0, -1],
          },
        }),
        'parejo',
      ],
      [
        12,
        V.sobre(DE_PIE, {
          alto: 0.92,
          torso: [24, 36, 0],
          cabeza: [-8, -20, 0],
          brazoD: {
            mano: [0.08, 0.08, 0.42],
            codo: [-0.8, -0.4, 0],
            dedos: [0.2, -0.6, 0.8],
            arriba: [0, 1, 0],
          },
        }),
        'golpe',
      ],
      [24, DE_PIE],
    ]),
  ],
  51: ['reloading the pistol', recargar(CON_PISTOLA, [-0.03, -0.02, 0.25], 36)],
  52: ['reloading the rifle', recargar(CON_FUSIL, [0, -0.06, 0.24], 42)],
  53: ['crouched with a charge in both hands', V.respirar({ ...PARED_AGACHADO, ...CARGA }, 60, 1, 8)],
  56: ['pressing a charge on', poner({ ...DE_PIE, ...CARGA }, 1, 24)],
  57: [
    'mine in both hands, looking for its place',
    V.respirar(V.sobre(DE_PIE, { ...CARGA, alto: 0.93, torso: [14, 0, 0], cabeza: [12, 0, 0] })),
  ],
  58: ['setting a mine on the floor', poner({ ...DE_PIE, ...CARGA }, 0.5, 34)],
  60: [
    'pulling the pin, arm back',
    V.una([
      [0, { ...DE_PIE, ...GRANADA }],
      [
        7,
        V.sobre(DE_PIE, GRANADA, {
          cabeza: [12, 0, 0],
          brazoI: {
            mano: [-0.06, 0.2, 0.28],
            codo: [1, -0.6, 0],
            dedos: [-0.8, 0.3, 0.3],
            arriba: [0, 0.4, 1],
          },
        }),
      ],
      [
        16,
        V.sobre(DE_PIE, {
          torso: [-12, -46, 0],
          cabeza: [4, 36, 0],
          brazoD: {
            mano: [-0.4, 0.52, -0.16],
            codo: [-0.5, 0.2, -0.8],
            dedos: [0, 1, -0.2],
            arriba: [0, 0, -1],
          },
          brazoI: { alza: 70, hacia: 10, codo: 20 },
        }),
      ],
      [
        20,
        V.sobre(DE_PIE, {
          torso: [-12, -46, 0],
          cabeza: [4, 36, 0],
          brazoD: {
            mano: [-0.4, 0.52, -0.16],
            codo: [-0.5, 0.2, -0.8],
            dedos: [0, 1, -0.2],
            arriba: [0, 0, -1],
          },
          brazoI: { alza: 70, hacia: 10, codo: 20 },
        }),
      ],
    ]),
  ],
  61: ['hit, pistol in hand', V.sacudirse(CON_PISTOLA, 14, 1)],
  62: ['hit, rifle in hand', V.sacudirse(CON_FUSIL, 14, 1)],
  63: ['hit', V.sacudirse(DE_PIE, 14, 1)],
  64: ['hit from the other side, pistol in hand', V.sacudirse(CON_PISTOLA, 14, -1)],
  65: ['hit from the other side', V.sacudirse(DE_PIE, 14, -1)],
  66: [
    'hit while prone',
    V.una([
      [0, V.CUERPO_A_TIERRA],
      [4, V.sobre(V.CUERPO_A_TIERRA, { alto: 0.17, torso: [16, 0, 10], cabeza: [26, 14, 0] }), 'golpe'],
      [14, V.sobre(V.CUERPO_A_TIERRA, { torso: [12, 0, 4], cabeza: [18, 6, 0] })],
      [29, V.CUERPO_A_TIERRA],
    ]),
  ],
  67: ['knocked on his back, on the floor at frame 12', V.derribar(DE_PIE, V.BOCA_ARRIBA, 46, 12, true)],
  68: ['knocked on his belly, on the floor at frame 20', V.derribar(DE_PIE, V.BOCA_ABAJO, 46, 20, false)],
  69: ['lying on his back', V.respirar(V.BOCA_ARRIBA, 50, 1.4, 3)],
  70: ['lying on his belly', V.respirar(V.BOCA_ABAJO, 50, 1, 0)],
  71: ['getting up from the back', V.levantarDeEspalda(V.BOCA_ARRIBA, DE_PIE, 26)],
  72: ['getting up from the belly', V.levantarDeCara(V.BOCA_ABAJO, DE_PIE, 26)],
  73: [
    'running on his guard, rifle',
    marchar({
      ...CORRER,
      ...FUSIL_CORRE,
      torso: [13, 0, 0],
      alto: 0.885,
      // Stands after FUSIL_CORRE and so replaces its right arm; above that spread it would have no
      // effect. The left arm is still the one FUSIL_CORRE brings.
      brazoD: () => V.FUSIL_BAJO.brazoD!,
    }),
  ],
  74: ['aiming a launcher', V.respirar(APUNTA_TUBO, 48, 0.35, 0)],
  75: ['running, launcher', marchar({ ...CORRER, ...TUBO_CORRE })],
  76: ['standing, launcher', V.respirar({ ...DE_PIE, ...TUBO })],
  77: ['starting to run, launcher', arrancar(134, { ...DE_PIE, ...TUBO }, TUBO)],
  78: ['crouching, launcher', V.respirar({ ...AGACHADO, ...TUBO })],
  79: ['crouched run, launcher', marchar({ ...CORRER_AGACHADO, ...TUBO_CORRE })],
  80: [
    'running on his guard, pistol',
    marchar({
      ...CORRER,
      torso: [13, 0, 0],
      alto: 0.885,
      // PISTOLA_CORRE is left out on purpose of the pose: both hands stay at the pistol, and
      // neither arm swings with the stride.
      brazoD: () => V.PISTOLA_BAJA.brazoD!,
      brazoI: () => V.PISTOLA_BAJA.brazoI!,
    }),
  ],
  81: ['firing a guided missile', disparo(APUNTA_TUBO, 0.06, 0.05, 24)],
  82: [
    'starting to run',
    arrancar(156, DE_PIE, {
      brazoD: { alza: 30, hacia: 165, codo: 70 },
      brazoI: { alza: 34, hacia: 12, codo: 80 },
    }),
  ],
  83: ['hit from the other side, rifle in hand', V.sacudirse(CON_FUSIL, 14, -1)],
  84: ['from the belly to standing', V.levantarDeCara(V.CUERPO_A_TIERRA, DE_PIE, 14, [0.3, 0.6, 0.88])],
  85: ['prone, launcher', V.respirar(V.CUERPO_A_TIERRA, 60, 1, 4)],
  87: ['crouched with the back to the wall, launcher', V.respirar({ ...PARED_AGACHADO, ...TUBO }, 60, 1, 6)],
  88: ['knocking on the wall with the right hand', tocar(-1, PARED, 24)],
  89: ['knocking on the wall with the left hand', tocar(1, PARED, 24)],
  90: ['standing, charge', V.respirar({ ...DE_PIE, ...CARGA })],
  91: ['starting to run, charge', arrancar(104, { ...DE_PIE, ...CARGA }, CARGA)],
  92: ['running, charge', marchar({ ...CORRER, ...CARGA_CORRE })],
  93: ['crouched run, charge', marchar({ ...CORRER_AGACHADO, ...CARGA_CORRE })],
  95: ['standing, mine', V.respirar({ ...DE_PIE, ...CARGA })],
  96: ['starting to run, mine', arrancar(144, { ...DE_PIE, ...CARGA }, CARGA)],
  97: ['running, mine', marchar({ ...CORRER, ...CARGA_CORRE })],
  98: ['crouched run, mine', marchar({ ...CORRER_AGACHADO, ...CARGA_CORRE })],
  99: ['crouching, mine', V.respirar({ ...AGACHADO, ...CARGA })],
  100: ['prone, mine', V.respirar(V.CUERPO_A_TIERRA, 60, 1, 4)],
  101: ['crawling, mine', V.gatear(27, 704)],
  102: ['crouched with the back to the wall, mine', V.respirar({ ...PARED_AGACHADO, ...CARGA }, 60, 1, 6)],
  103: ['starting to run, grenade', arrancar(124, { ...DE_PIE, ...GRANADA }, GRANADA)],
  104: ['running, grenade', marchar({ ...CORRER, ...GRANADA_CORRE })],
  105: ['firing a homing missile', disparo(APUNTA_TUBO, 0.08, 0.08, 24)],
  106: ['climbing a ladder, 3 m', escalera(3)],
  107: ['going down a ladder, 3 m', escalera(-3)],
  108: [
    'jumping down 1 m',
    V.una([
      [0, DE_PIE],
      [8, V.sobre(AGACHADO, { alto: 0.74 })],
      [
        13,
        V.sobre(DE_PIE, {
          alto: 0.98,
          torso: [10, 0, 0],
          brazoD: { alza: 70, hacia: 80, codo: 40 },
          brazoI: { alza: 74, hacia: 76, codo: 40 },
          pieD: { x: 0.12, z: 0.16, y: 0.1 },
          pieI: { x: 0.12, z: -0.1, y: 0.06, punta: 20 },
        }),
      ],
      [
        21,
        V.sobre(DE_PIE, {
          alto: -0.06,
          torso: [6, 0, 0],
          brazoD: { alza: 100, hacia: 80, codo: 30 },
          brazoI: { alza: 96, hacia: 76, codo: 30 },
          pieD: { x: 0.12, z: 0.06, y: -1, punta: 16 },
          pieI: { x: 0.12, z: -0.02, y: -0.97, punta: 20 },
        }),
        'caida',
      ],
      [
        25,
        V.sobre(AGACHADO, {
          alto: -0.55,
          torso: [14, 0, 0],
          pieD: { x: 0.13, z: 0.14, y: -1 },
          pieI: { x: 0.13, z: -0.08, y: -0.98, punta: 20 },
        }),
        'golpe',
      ],
      [
        38,
        V.sobre(DE_PIE, {
          alto: -0.028,
          pieD: { x: 0.105, z: 0.035, y: -1 },
          pieI: { x: 0.105, z: -0.04, y: -1 },
        }),
      ],
    ]),
  ],
  109: ['turning a valve wheel', V.una([[0, DE_PIE], ...giroValvula, [88, DE_PIE]])],
  110: [
    'going through a door',
    {
      ...marchar({
        ...CORRER,
        cuadros: 30,
        avance: 1200,
        apoyo: 0.58,
        alto: 0.94,
        vaiven: 0.012,
        alza: 0.06,
        ancho: 0.08,
        delante: -0.03,
        taco: 14,
        despegue: 34,
        inclina: 3,
        cadera: [5, 3],
        torso: [4, 0, 0],
        // Reaches forward at every phase, as if pushing the door. `ciclo: false` comes after the
        // spread of the finished gait and overrides what it says, so one stride is played and not
        // repeated.
        brazoD: () => ({
          mano: [-0.14, 0.24, 0.46],
          codo: [-1, -0.7, 0],
          dedos: [0.1, 0.5, 0.8],
          arriba: [0, 0.8, -0.5],
        }),
      }),
      ciclo: false,
    },
  ],
  122: [
    'the hands of somebody who looks through a long scope',
    {
      cuadros: 32,
      curva: formula(f => {
        // One full round over the clip. The 32 is the same number as `cuadros` above and has to
        // change with it, or the sway does not close.
        const t = (f / 32) * Math.PI * 2
        // Is 0 at frame 0, 1 at 16 and 0 again at 32, so the tremble fades in and out and the clip
        // meets the still aiming pose at both ends.
        const k = Math.sin(t / 2)
        // `cadera` stands after the spread to replace the pose's own. At frame 8 `k` is about 0.71
        // and the hip gets 0.71 × (0.7 − 0.35), about 0.25, and 0.71 × −0.3, about −0.21. The
        // mixed sines keep the path from looking like a plain circle.
        return {
          ...APUNTA_FUSIL,
          cadera: [
            k * (0.7 * Math.sin(t) + 0.35 * Math.sin(3 * t)),
            k * (0.6 * Math.sin(2 * t) - 0.3 * Math.sin(t)),
            0,
          ],
        }
      }),
    },
  ],
  125: [
    'dying on the belly',
    V.una([
      [0, V.CUERPO_A_TIERRA],
      [6, V.sobre(V.CUERPO_A_TIERRA, { alto: 0.17, torso: [-12, 0, 0], cabeza: [-10, 0, 0] }), 'golpe'],
      [20, V.DE_BRUCES, 'caida'],
      [40, V.DE_BRUCES],
    ]),
  ],
  128: ['dying on his feet', V.desplomarse(DE_PIE, V.DE_BRUCES, 60, 34)],
  129: ['crouched with the back to the wall', V.respirar(PARED_AGACHADO, 60, 1, 10)],
}

/**
 * Turns the table into named clips such as "anim 12". A new motion needs only an entry in
 * MOVIMIENTOS.
 */
export function animsOrvek(): ConjuntoAnim {
  // Object.entries gives the numbers as strings, hence Number(n) for `hacerClip`. Whole-number
  // keys come out in rising order by the rules of the language, so no sort is needed. The frame
  // counts above are meant for these 30 fps: another value changes the speed of every clip.
  return {
    fps: 30,
    huesos: 16,
    clips: Object.fromEntries(
      Object.entries(MOVIMIENTOS).map(([n, [, m]]) => [`anim ${n}`, hacerClip(Number(n), m)]),
    ),
  }
}
