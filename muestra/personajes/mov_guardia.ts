// All motions of the soldiers. The rules pick them by position: a row's place in the list is its index.
import type { ConjuntoAnim } from '../../visor/anim'
import { type Marcha, marchar } from './marcha'
import { hacerClip, type Movimiento } from './movimiento'
import type { Pose } from './postura'
import * as V from './vocabulario'

/**
 * Makes the soldiers' motion set out of a few base poses. `V.sobre` lays changes over a base, and
 * the helpers of `vocabulario` turn poses into breathing, single or looping motions, while
 * `marchar` computes walking and running from a list of measures. The results stand in
 * `MOVIMIENTOS`, which `animsGuardia` turns into numbered clips. Many rows begin or end in this
 * standing pose, so that one motion can follow another without a jump; a change here reaches all
 * of them, and also `mov_caso`, which borrows this pose, `UNA_MANO` and `SENAL`.
 */
export const DE_PIE: Pose = {
  alto: 0.972,
  torso: [3, 6, 0],
  cabeza: [2, -6, 0],
  pieD: { x: 0.13, z: -0.05, giro: 22 },
  pieI: { x: 0.12, z: 0.06, giro: 10 },
  ...V.FUSIL_BAJO,
}
/**
 * Torso and head are set to zero first, since the standing pose turns them 6 degrees against each
 * other and the aim would inherit that. The feet stand 0.31 m apart from back to front, the left
 * one ahead, and the hip sinks 17 mm to allow for it. Both firing rows start and end in this pose,
 * so shots can follow each other, or follow the aiming row, without a jerk.
 */
const APUNTA: Pose = V.sobre(
  { ...DE_PIE, torso: [0, 0, 0], cabeza: [0, 0, 0], alto: 0.955 },
  { pieD: { x: 0.16, z: -0.14, giro: 34 }, pieI: { x: 0.1, z: 0.17, giro: 4 } },
  V.FUSIL_APUNTA,
)
/**
 * A spread replaces whole entries, so the right arm and both feet are written out in full here;
 * the left arm, torso and head remain those of `APUNTA`. With the hip down at 0.5 the right hand
 * is placed from the ground, 0.915 m up, and not from the body: if `alto` changes, the hand stays
 * at its height and the arm has to make up the difference. The right foot stands behind him on its
 * ball, its heel tipped up by 74 degrees.
 */
const APUNTA_AGACHADO: Pose = {
  ...APUNTA,
  alto: 0.5,
  brazoD: {
    mano: [-0.1, 0.915, 0.3],
    en: 'suelo',
    dedos: [0, 0, 1],
    arriba: [0, 1, 0],
    codo: [-1, -0.55, 0],
  },
  pieD: { x: 0.13, z: -0.3, y: 0.03, punta: 74 },
  pieI: { x: 0.12, z: 0.3 },
}

/**
 * A cycle covers 1150 mm in 23 frames, 50 mm a frame or 1.5 m a second at 30 frames. Change
 * `avance` or `cuadros` alone and the speed changes with it. Each foot is on the ground for 0.58 *
 * 23 = 13.3 frames, so both are down together for about 1.8 frames twice in a cycle. The right
 * foot lands at frame 10.5 and the left one half a cycle later, at 22. The hip rides at 0.938,
 * lower than in standing, which leaves the legs some length for the stride.
 */
const CAMINAR: Marcha = {
  cuadros: 23,
  avance: 1150,
  pisa: 10.5,
  apoyo: 0.58,
  alto: 0.938,
  vaiven: 0.013,
  alza: 0.055,
  ancho: 0.085,
  delante: -0.03,
  taco: 16,
  despegue: 36,
  inclina: 2,
  cadera: [5, 3],
  torso: [3, 4, 0],
  // Takes no notice of the swing that `marchar` passes in, so the hand keeps its hold on the rifle
  // through the whole step. Were the arm missing from `FUSIL_BAJO`, nothing would fail: `marchar`
  // would fall back to its own swinging arm, and the hand would leave the rifle.
  brazoD: () => V.FUSIL_BAJO.brazoD!,
  // Has to come from the same hold as the right arm, as both hands are on one rifle.
  brazoI: () => V.FUSIL_BAJO.brazoI!,
}
/**
 * 1700 mm in 17 frames make 100 mm a frame, twice the walking speed. With `apoyo` below 0.5
 * `marchar` treats it as a run: it turns the rise and fall of the body round, so that the hip is
 * lowest in the middle of a foot's stay on the ground and highest in flight. A foot is down for
 * 0.38 * 17 = 6.5 frames, and twice in a cycle, for about 2 frames, neither touches the ground.
 * The right foot lands at frame 7.5, the left one at 16.
 */
const CORRER: Marcha = {
  cuadros: 17,
  avance: 1700,
  pisa: 7.5,
  apoyo: 0.38,
  alto: 0.905,
  vaiven: 0.024,
  alza: 0.2,
  ancho: 0.065,
  delante: -0.045,
  taco: 8,
  despegue: 42,
  inclina: 9,
  cadera: [8, 4],
  torso: [8, 0, 0],
  // Running uses another hold than walking, the one that the startled and surprised rows take up
  // too. As in walking, the arms ignore the step, and both must come from the same hold.
  brazoD: () => V.FUSIL_TERCIADO.brazoD!,
  brazoI: () => V.FUSIL_TERCIADO.brazoI!,
}

/** Looks somewhere, a little restless. */
const mirar = (mas: Pose, cuadros = 50) => V.respirar(V.sobre(DE_PIE, mas), cuadros, 1, 7)

/** The rifle hangs in the right hand while the left one is busy. */
export const UNA_MANO: Pose = {
  ...DE_PIE,
  brazoD: { alza: 12, hacia: 40, codo: 24, giro: 10, muneca: [-20, 0, 0] },
}

/**
 * Gives a copy of an aiming pose kicked back by a shot: `atras` is how many metres the right hand
 * goes back, `sube` how steeply its fingers tip upwards. It is meant for poses that aim straight
 * ahead, because it writes the direction of the fingers anew and drops the one in `p`. The left
 * arm is not touched here. Firing calls it twice, strongly at frame 1 and about half as strongly
 * at frame 3, before the aim is back at frame 8.
 */
const retroceso = (p: Pose, atras: number, sube: number): Pose => {
  // The pose has to bring a right arm along: the `in` test on the next line throws on undefined.
  const b = p.brazoD!
  // An arm is given either by the place of its hand or by angles. Only the first kind has a place
  // to push back; a pose with angles comes back as it is, without recoil.
  if (!('mano' in b)) return p
  const [x, y, z] = b.mano
  // With 0.045 and 0.07 the hand goes 45 mm back and 0.07 * 0.3 = 0.021, so 21 mm, up, while the
  // fingers rise 0.07 over a length of 1, about 4 degrees. Spreading `b` first keeps what else the
  // arm says, such as its elbow and whether the place counts from the ground. The torso tips back
  // by 3 degrees whatever the strength.
  return V.sobre(p, {
    torso: [-3, 0, 0],
    brazoD: { ...b, mano: [x, y + sube * 0.3, z - atras], dedos: [0, sube, 1] },
  })
}

/**
 * Both hands are at his own throat, fingers pointing inwards from either side and elbows out,
 * while back, neck and head lean backwards. The rows in which somebody holds him are built on it:
 * held, head forced round, neck broken, released and dragged. The first four have it unchanged at
 * frame 0, so the game can go from holding to any of the other three without a jump; a change here
 * must suit all of them.
 */
const AGARRADO: Pose = {
  alto: 0.93,
  cadera: [-3, 0, 0],
  torso: [-6, 0, 0],
  cuello: [-12, 0, 0],
  cabeza: [-12, 6, 0],
  brazoD: { mano: [-0.05, 0.42, 0.13], dedos: [0.9, 0.35, 0], arriba: [0, 0, 1], codo: [-1, -0.3, 0.5] },
  brazoI: { mano: [0.07, 0.43, 0.13], dedos: [-0.9, 0.35, 0], arriba: [0, 0, 1], codo: [1, -0.3, 0.5] },
  pieD: { x: 0.13, z: 0.06, giro: 14 },
  pieI: { x: 0.12, z: 0.13, punta: 12, y: 0.02 },
}
/** Sat down against nothing, one arm pointing: what a fallen witness shows. */
export const SENAL: Pose = {
  alto: 0.13,
  cadera: [-12, 0, 0],
  torso: [24, 0, 8],
  cabeza: [22, -14, 0],
  brazoD: {
    mano: [-0.3, 0.05, 0.05],
    en: 'suelo',
    codo: [-1, 0.2, 0],
    dedos: [-0.3, 0, 1],
    arriba: [-1, 0.1, 0],
  },
  brazoI: { alza: 82, hacia: 22, codo: 8 },
  pieD: { x: 0.2, z: 0.8, y: -0.02, punta: -50, rodilla: [-0.3, 1, 0.3] },
  pieI: { x: 0.16, z: 0.5, punta: -8, rodilla: [0.3, 1, 0.5] },
}
/**
 * Both feet stand 0.2 m or more in front of the hip, so he leans on something behind him; the pose
 * itself holds no wall and makes sense only where there is one. It serves the row in which he is
 * pushed back: at frame 17 he hits the wall, at 24 he has sunk by 0.1 m, and by 44 he lies on his
 * back.
 */
const CONTRA_PARED: Pose = {
  ...DE_PIE,
  alto: 0.9,
  torso: [-4, 0, 0],
  pieD: { x: 0.14, z: 0.2 },
  pieI: { x: 0.14, z: 0.24 },
}

/**
 * The far end of the kick, at frame 18. The foot is as high as in `alzaPie`, 0.42, and only goes
 * forward, from 0.16 to 0.72: 0.56 m in six frames. The hip tips back by 14 degrees and the torso
 * bends 10 forward against it, so that he keeps his balance over the left foot. At frame 23 the
 * same pose comes again with a straighter torso, which lets the leg hang in the air for a moment.
 */
const patada: Pose = {
  ...DE_PIE,
  alto: 0.93,
  cadera: [-14, 0, 0],
  torso: [10, 0, 0],
  pieD: { x: 0.06, z: 0.72, y: 0.42, punta: -18 },
  pieI: { x: 0.1, z: -0.02, giro: 20 },
}
/**
 * The lifted foot before the kick at frame 12 and again after it at frame 30, so the leg comes
 * down by the way it went up. The standing foot differs from the one in `patada` by just 20 mm and
 * 2 degrees; set them further apart and he would slide on the leg that carries him.
 */
const alzaPie: Pose = {
  ...DE_PIE,
  alto: 0.95,
  cadera: [-6, 0, 0],
  torso: [12, 0, 0],
  pieD: { x: 0.09, z: 0.16, y: 0.42, punta: 20 },
  pieI: { x: 0.1, z: 0, giro: 18 },
}

/**
 * The text of a row is for the reader and never reaches the clip. A key is a frame, a pose and,
 * where given, the manner in which it is reached. Frames named in the texts for the throw, the
 * blow and the kick are keys of their rows, 45, 3 and 18, so text and key have to move together.
 * The list has 49 rows, 0 to 48, and `mov_caso` goes on from 49: a row put in the middle renumbers
 * those after it, and one added at the end takes a number already used there.
 */
const MOVIMIENTOS: [que: string, m: Movimiento][] = [
  ['standing', V.respirar(DE_PIE, 72)],
  ['walking', marchar(CAMINAR)],
  ['running', marchar(CORRER)],
  ['aiming', V.respirar(APUNTA, 48, 0.35, 0)],
  [
    'firing',
    V.una(
      [
        [0, APUNTA],
        [1, retroceso(APUNTA, 0.045, 0.07), 'golpe'],
        [3, retroceso(APUNTA, 0.02, 0.03)],
        [8, APUNTA],
      ],
      0,
    ),
  ],
  ['aiming, crouched', V.respirar(APUNTA_AGACHADO, 48, 0.35, 0)],
  [
    'firing while sweeping round',
    V.una(
      [
        [0, APUNTA],
        [1, retroceso(APUNTA, 0.04, 0.05), 'golpe'],
        [9, APUNTA],
      ],
      0,
    ),
  ],
  [
    'throwing a grenade: out of the pouch, pin, throw at frame 45',
    V.una([
      [0, UNA_MANO],
      [
        6,
        V.sobre(UNA_MANO, {
          torso: [4, 0, 0],
          cabeza: [10, 8, 0],
          brazoI: { mano: [0.12, 0.02, 0.2], codo: [1, -0.4, 0], dedos: [-0.5, 0.3, 0.6], arriba: [0, 1, 0] },
        }),
      ],
      [
        17,
        V.sobre(UNA_MANO, {
          torso: [2, 0, 0],
          brazoI: {
            mano: [0.05, 0.26, 0.24],
            codo: [1, -0.4, 0],
            dedos: [-0.5, 0.8, 0.2],
            arriba: [0, 0, 1],
          },
        }),
      ],
      [
        24,
        V.sobre(UNA_MANO, {
          torso: [2, 0, 0],
          brazoI: { mano: [0.1, 0.24, 0.26], codo: [1, -0.4, 0], dedos: [-0.4, 0.8, 0.2], arriba: [0, 0, 1] },
        }),
      ],
      [
        38,
        V.sobre(UNA_MANO, {
          alto: 0.94,
          torso: [-12, 44, 0],
          cabeza: [6, -30, 0],
          brazoI: {
            mano: [0.42, 0.5, -0.2],
            codo: [0.5, 0.2, -0.8],
            dedos: [0.1, 1, -0.3],
            arriba: [0, 0, -1],
          },
        }),
      ],
      [
        42,
        V.sobre(UNA_MANO, {
          torso: [0, 10, 0],
          brazoI: { mano: [0.3, 0.82, 0.04], codo: [1, 0, -0.3], dedos: [0, 1, 0], arriba: [0, 0, -1] },
        }),
        'parejo',
      ],
      [
        45,
        V.sobre(UNA_MANO, {
          alto: 0.95,
          torso: [12, -20, 0],
          cabeza: [0, 12, 0],
          brazoI: { mano: [0.16, 0.62, 0.36], codo: [0.8, 0, 0.2], dedos: [0, 0.7, 0.7], arriba: [0, 0, -1] },
        }),
        'caida',
      ],
      [
        51,
        V.sobre(UNA_MANO, {
          alto: 0.93,
          torso: [24, -34, 0],
          cabeza: [-10, 20, 0],
          brazoI: {
            mano: [-0.05, 0.1, 0.42],
            codo: [0.8, -0.4, 0],
            dedos: [-0.2, -0.6, 0.8],
            arriba: [0, 1, 0],
          },
        }),
        'golpe',
      ],
      [62, DE_PIE],
    ]),
  ],
  [
    'striking with the butt, at frame 3',
    V.una(
      [
        [0, V.sobre(DE_PIE, { torso: [-4, -26, 0], ...V.FUSIL_TERCIADO })],
        [
          3,
          V.sobre(DE_PIE, {
            alto: 0.93,
            torso: [14, 40, 0],
            cabeza: [0, -30, 0],
            brazoD: {
              mano: [0.02, 0.26, 0.38],
              dedos: [0.55, 0.55, -0.75],
              arriba: [0.3, 0.6, 0.7],
              codo: [-1, -0.3, 0],
            },
            pieD: { x: 0.12, z: 0.22, giro: 6 },
            pieI: { x: 0.13, z: -0.14, giro: 20 },
          }),
          'golpe',
        ],
        [
          8,
          V.sobre(DE_PIE, {
            alto: 0.94,
            torso: [12, 34, 0],
            cabeza: [0, -26, 0],
            brazoD: {
              mano: [0, 0.22, 0.36],
              dedos: [0.6, 0.5, -0.65],
              arriba: [0.3, 0.6, 0.7],
              codo: [-1, -0.3, 0],
            },
            pieD: { x: 0.12, z: 0.2, giro: 6 },
            pieI: { x: 0.13, z: -0.14, giro: 20 },
          }),
        ],
        [19, DE_PIE],
      ],
      0,
    ),
  ],
  ['looking to the right', mirar({ torso: [0, -22, 0], cuello: [0, -14, 0], cabeza: [0, -36, 0] })],
  ['looking to the left', mirar({ torso: [0, 20, 0], cuello: [0, 14, 0], cabeza: [0, 46, 0] })],
  ['looking down', mirar({ torso: [18, 0, 0], cuello: [12, 0, 0], cabeza: [24, 0, 0] })],
  ['listening', mirar({ torso: [6, -10, 0], cabeza: [0, -8, 16] })],
  [
    'crouching towards a noise',
    V.respirar(
      V.sobre(DE_PIE, {
        alto: 0.7,
        cadera: [10, 0, 0],
        torso: [18, -4, 0],
        cabeza: [-16, 4, 0],
        pieD: { x: 0.14, z: -0.26, y: 0.02, punta: 26, giro: 24 },
        pieI: { x: 0.12, z: 0.24, giro: 6 },
      }),
      50,
      1,
      9,
    ),
  ],
  ['looking up', mirar({ torso: [-12, 0, 0], cuello: [-12, 0, 0], cabeza: [-16, 0, 0] })],
  ['flinching', V.sacudirse(DE_PIE, 22, 1, 1.2)],
  [
    'surprised',
    V.una([
      [0, DE_PIE],
      [
        4,
        V.sobre(DE_PIE, {
          alto: 0.985,
          torso: [-14, 0, 0],
          cabeza: [-6, 0, 0],
          ...V.FUSIL_TERCIADO,
          pieD: { x: 0.14, z: -0.14, punta: 16, y: 0.02 },
        }),
        'golpe',
      ],
      [
        10,
        V.sobre(DE_PIE, {
          alto: 0.93,
          torso: [8, 0, 0],
          ...V.FUSIL_TERCIADO,
          pieD: { x: 0.15, z: -0.16, giro: 24 },
          pieI: { x: 0.13, z: 0.12 },
        }),
      ],
      [
        21,
        V.sobre(DE_PIE, {
          alto: 0.94,
          torso: [6, 0, 0],
          ...V.FUSIL_TERCIADO,
          pieD: { x: 0.15, z: -0.16, giro: 24 },
          pieI: { x: 0.13, z: 0.12 },
        }),
      ],
    ]),
  ],
  [
    'kicking a box, at frame 18',
    V.una([
      [0, DE_PIE],
      [12, alzaPie],
      [18, patada, 'golpe'],
      [23, V.sobre(patada, { torso: [2, 0, 0] })],
      [30, alzaPie],
      [40, DE_PIE],
    ]),
  ],
  [
    'looking at what he uncovered',
    V.una([
      [0, DE_PIE],
      [10, V.sobre(DE_PIE, { alto: 0.93, torso: [20, 0, 0], cabeza: [16, 0, 0] })],
      [40, V.sobre(DE_PIE, { alto: 0.93, torso: [20, 8, 0], cabeza: [14, 10, 0] })],
      [50, DE_PIE],
    ]),
  ],
  [
    'stretching, with a yawn at frame 90',
    V.una(
      [
        [0, DE_PIE],
        [
          16,
          V.sobre(UNA_MANO, {
            torso: [6, 0, 0],
            cabeza: [8, 0, 0],
            brazoI: { alza: 60, hacia: 60, codo: 50 },
          }),
        ],
        [
          40,
          V.sobre(UNA_MANO, {
            alto: 0.985,
            torso: [-16, 6, -6],
            cuello: [-8, 0, 0],
            cabeza: [-16, 0, 0],
            brazoD: { alza: 58, hacia: 88, codo: 20 },
            brazoI: { alza: 166, hacia: 70, codo: 22 },
          }),
        ],
        [
          62,
          V.sobre(UNA_MANO, {
            alto: 0.985,
            torso: [-14, -8, 8],
            cuello: [-8, 0, 0],
            cabeza: [-14, 0, 0],
            brazoD: { alza: 62, hacia: 92, codo: 16 },
            brazoI: { alza: 172, hacia: 60, codo: 10 },
          }),
        ],
        [
          84,
          V.sobre(UNA_MANO, {
            torso: [4, 0, 0],
            cabeza: [-8, 0, 0],
            brazoI: { mano: [0.05, 0.5, 0.19], codo: [1, -0.5, 0], dedos: [-0.8, 0.5, 0], arriba: [0, 0, 1] },
          }),
        ],
        [
          100,
          V.sobre(UNA_MANO, {
            torso: [8, 0, 0],
            cabeza: [2, 0, 0],
            brazoI: {
              mano: [0.05, 0.49, 0.19],
              codo: [1, -0.5, 0],
              dedos: [-0.8, 0.5, 0],
              arriba: [0, 0, 1],
            },
          }),
        ],
        [116, DE_PIE],
      ],
      2,
    ),
  ],
  [
    'asleep on his feet',
    V.respirar(
      V.sobre(DE_PIE, {
        alto: 0.955,
        cadera: [3, 0, 3],
        torso: [16, -4, 3],
        cuello: [20, 0, 0],
        cabeza: [30, 8, 10],
        pieD: { x: 0.17, z: 0.02, giro: 22 },
        pieI: { x: 0.16, z: 0.04, giro: 18 },
      }),
      90,
      2.6,
      1,
    ),
  ],
  [
    'startled awake',
    V.una([
      [0, V.sobre(DE_PIE, { torso: [16, 0, 0], cuello: [20, 0, 0], cabeza: [30, 0, 0] })],
      [
        5,
        V.sobre(DE_PIE, { alto: 0.985, torso: [-12, 0, 0], cabeza: [-12, 0, 0], ...V.FUSIL_TERCIADO }),
        'golpe',
      ],
      [14, V.sobre(DE_PIE, { torso: [4, -20, 0], cabeza: [0, -34, 0], ...V.FUSIL_TERCIADO })],
      [25, V.sobre(DE_PIE, { torso: [4, 18, 0], cabeza: [0, 34, 0], ...V.FUSIL_TERCIADO })],
      [36, DE_PIE],
    ]),
  ],
  [
    'radio at the ear, with a yawn at frame 60',
    V.una(
      [
        [0, DE_PIE],
        [
          14,
          V.sobre(UNA_MANO, {
            cabeza: [0, 8, 10],
            brazoI: {
              mano: [0.19, 0.5, 0.06],
              codo: [1, -0.6, 0.3],
              dedos: [-0.2, 0.9, 0.1],
              arriba: [0, 0, 1],
            },
          }),
        ],
        [
          46,
          V.sobre(UNA_MANO, {
            cabeza: [4, 12, 8],
            brazoI: {
              mano: [0.19, 0.5, 0.06],
              codo: [1, -0.5, 0.4],
              dedos: [-0.2, 0.9, 0.1],
              arriba: [0, 0, 1],
            },
          }),
        ],
        [
          60,
          V.sobre(UNA_MANO, {
            torso: [-6, 0, 0],
            cabeza: [-14, 0, 0],
            brazoI: { mano: [0.05, 0.5, 0.19], codo: [1, -0.5, 0], dedos: [-0.8, 0.5, 0], arriba: [0, 0, 1] },
          }),
        ],
        [
          78,
          V.sobre(UNA_MANO, {
            torso: [-2, 0, 0],
            cabeza: [-8, 0, 0],
            brazoI: {
              mano: [0.05, 0.49, 0.19],
              codo: [1, -0.5, 0],
              dedos: [-0.8, 0.5, 0],
              arriba: [0, 0, 1],
            },
          }),
        ],
        [94, DE_PIE],
      ],
      2,
    ),
  ],
  [
    'rubbing his neck',
    V.una(
      [
        [0, DE_PIE],
        ...[12, 20, 28, 36, 44].map((f, i): [number, Pose] => [
          f,
          V.sobre(UNA_MANO, {
            torso: [6, 0, 0],
            cuello: [10, 0, 0],
            cabeza: [12, i % 2 ? -12 : 10, i % 2 ? 8 : -8],
            brazoI: {
              mano: [0.1, 0.42 + (i % 2) * 0.05, -0.1],
              codo: [1, 0.4, 0.4],
              dedos: [-1, 0.2, -0.2],
              arriba: [0, 0.4, 1],
            },
          }),
        ]),
        [60, DE_PIE],
      ],
      2,
    ),
  ],
  [
    'sneezing',
    V.una([
      [0, DE_PIE],
      [
        12,
        V.sobre(UNA_MANO, {
          torso: [-10, 0, 0],
          cuello: [-8, 0, 0],
          cabeza: [-18, 0, 0],
          brazoI: { alza: 50, hacia: 10, codo: 100 },
        }),
      ],
      [
        18,
        V.sobre(UNA_MANO, {
          torso: [-14, 0, 0],
          cuello: [-10, 0, 0],
          cabeza: [-22, 0, 0],
          brazoI: { alza: 55, hacia: 10, codo: 105 },
        }),
      ],
      [
        21,
        V.sobre(UNA_MANO, {
          alto: 0.94,
          torso: [34, 0, 0],
          cuello: [16, 0, 0],
          cabeza: [22, 0, 0],
          brazoI: { mano: [0.04, 0.48, 0.19], codo: [1, -0.5, 0], dedos: [-0.8, 0.5, 0], arriba: [0, 0, 1] },
        }),
        'golpe',
      ],
      [
        30,
        V.sobre(UNA_MANO, {
          torso: [24, 0, 0],
          cuello: [10, 0, 0],
          cabeza: [14, 0, 0],
          brazoI: { mano: [0.03, 0.48, 0.19], codo: [1, -0.5, 0], dedos: [-0.8, 0.5, 0], arriba: [0, 0, 1] },
        }),
      ],
      [50, DE_PIE],
    ]),
  ],
  ['sitting on the floor and pointing', V.respirar(SENAL, 60, 0.5, 0)],
  [
    'sinking to the floor, pointing',
    V.una([
      [0, DE_PIE],
      [10, V.sobre(DE_PIE, { alto: 0.88, torso: [18, 0, 8], cabeza: [14, 0, 0] })],
      [
        30,
        {
          ...SENAL,
          alto: 0.42,
          cadera: [10, 0, 0],
          torso: [30, 0, 6],
          pieD: { x: 0.16, z: 0.3 },
          pieI: { x: 0.15, z: 0.24 },
        },
      ],
      [37, SENAL, 'caida'],
      [66, SENAL],
    ]),
  ],
  [
    'held by the neck',
    V.vuelta([
      [0, AGARRADO],
      [
        9,
        V.sobre(AGARRADO, {
          alto: 0.945,
          torso: [-6, 12, 5],
          cabeza: [6, 10, 0],
          pieI: { x: 0.14, z: 0.3, y: 0.05, punta: -10 },
        }),
      ],
      [
        18,
        V.sobre(AGARRADO, {
          alto: 0.915,
          torso: [4, -10, -5],
          cabeza: [0, -12, 0],
          pieD: { x: 0.14, z: 0.24, y: 0.04 },
        }),
      ],
      [28, AGARRADO],
    ]),
  ],
  [
    'head forced to the side',
    V.una([
      [0, AGARRADO],
      [8, V.sobre(AGARRADO, { torso: [0, 8, 0], cabeza: [4, 34, 10] })],
      [16, V.sobre(AGARRADO, { cabeza: [4, 40, 12] })],
    ]),
  ],
  [
    'neck broken: hangs, then drops',
    V.una([
      [0, AGARRADO],
      [10, V.sobre(AGARRADO, { cabeza: [4, 30, 10] })],
      [
        13,
        V.sobre(AGARRADO, { alto: 0.9, torso: [4, -20, 0], cuello: [0, -34, 0], cabeza: [10, -52, 16] }),
        'golpe',
      ],
      [
        22,
        {
          ...AGARRADO,
          alto: 0.86,
          cuello: [24, -30, 0],
          cabeza: [28, -40, 20],
          brazoD: { alza: 10, hacia: 40, codo: 12 },
          brazoI: { alza: 8, hacia: 40, codo: 10 },
        },
      ],
      [
        36,
        {
          ...V.BOCA_ABAJO,
          alto: 0.5,
          cadera: [14, 0, 0],
          torso: [20, 0, 8],
          cuello: [24, -30, 0],
          cabeza: [24, -40, 0],
          brazoD: { alza: 12, hacia: 40, codo: 12 },
          brazoI: { alza: 10, hacia: 40, codo: 10 },
          pieD: { x: 0.13, z: -0.34, y: 0.02, punta: 96 },
          pieI: { x: 0.15, z: -0.3, y: 0.02, punta: 94 },
        },
        'caida',
      ],
      [50, V.BOCA_ABAJO, 'caida'],
      [53, V.sobre(V.BOCA_ABAJO, { alto: 0.15 }), 'golpe'],
      [57, V.BOCA_ABAJO, 'caida'],
      [68, V.BOCA_ABAJO],
    ]),
  ],
  [
    'released: slides down on his back',
    V.una([
      [0, AGARRADO],
      [
        6,
        {
          ...V.BOCA_ARRIBA,
          alto: 0.45,
          cadera: [-36, 0, 0],
          torso: [20, 0, 0],
          pieD: { x: 0.15, z: 0.5, punta: -20 },
          pieI: { x: 0.16, z: 0.44, punta: -10 },
          brazoD: { alza: 40, hacia: 80, codo: 30 },
          brazoI: { alza: 46, hacia: 70, codo: 30 },
        },
        'caida',
      ],
      [12, V.BOCA_ARRIBA, 'caida'],
      [16, V.BOCA_ARRIBA],
    ]),
  ],
  [
    'thrown over the hip, on the floor at frame 22',
    {
      ...V.una([
        [0, V.sobre(DE_PIE, { torso: [-10, 0, 0] })],
        [
          7,
          {
            ...DE_PIE,
            alto: 1.0,
            cadera: [-50, 0, 20],
            torso: [16, 0, 0],
            pieD: { x: 0.16, z: 0.5, y: 0.4, punta: 20 },
            pieI: { x: 0.2, z: 0.36, y: 0.5, punta: 30 },
            brazoD: { alza: 100, hacia: 60, codo: 30 },
            brazoI: { alza: 110, hacia: 50, codo: 20 },
          },
        ],
        [
          15,
          {
            ...DE_PIE,
            alto: 0.72,
            cadera: [-96, 0, 6],
            torso: [24, 0, 0],
            cabeza: [20, 0, 0],
            pieD: { x: 0.16, z: 0.6, y: 0.8, punta: -40 },
            pieI: { x: 0.2, z: 0.5, y: 0.86, punta: -40 },
            brazoD: { alza: 120, hacia: 70, codo: 30 },
            brazoI: { alza: 130, hacia: 70, codo: 20 },
          },
        ],
        [22, V.BOCA_ARRIBA, 'caida'],
        [25, V.sobre(V.BOCA_ARRIBA, { alto: 0.18 }), 'golpe'],
        [29, V.BOCA_ARRIBA, 'caida'],
        [34, V.BOCA_ARRIBA],
      ]),
      // He flies backwards, as he faces whoever throws him, and slides a little.
      camino: f => [0, f < 22 ? -1500 * (f / 22) : -1500 - 260 * (1 - (1 - (f - 22) / 12) ** 2)],
    },
  ],
  [
    'covering his eyes',
    V.una([
      [0, DE_PIE],
      [
        4,
        V.sobre(DE_PIE, {
          alto: 0.93,
          torso: [14, 0, 0],
          cuello: [10, 0, 0],
          cabeza: [16, 0, 0],
          brazoD: {
            mano: [-0.08, 0.5, 0.17],
            codo: [-1, 0.1, 0.3],
            dedos: [0.5, 0.8, 0],
            arriba: [0, 0, -1],
          },
          brazoI: {
            mano: [0.09, 0.52, 0.17],
            codo: [1, 0.1, 0.3],
            dedos: [-0.5, 0.8, 0],
            arriba: [0, 0, -1],
          },
        }),
        'golpe',
      ],
      [
        14,
        V.sobre(DE_PIE, {
          alto: 0.9,
          torso: [22, 12, 0],
          cuello: [12, 0, 0],
          cabeza: [18, 0, 8],
          brazoD: {
            mano: [-0.08, 0.49, 0.17],
            codo: [-1, 0.1, 0.3],
            dedos: [0.5, 0.8, 0],
            arriba: [0, 0, -1],
          },
          brazoI: {
            mano: [0.09, 0.51, 0.17],
            codo: [1, 0.1, 0.3],
            dedos: [-0.5, 0.8, 0],
            arriba: [0, 0, -1],
          },
        }),
      ],
    ]),
  ],
  ['staggering', V.sacudirse(DE_PIE, 30, -1, 1.5)],
  ['knocked off his feet, on the floor at frame 17', V.derribar(DE_PIE, V.BOCA_ABAJO, 45, 17, false)],
  [
    'pushed back against a wall, sliding down',
    V.una([
      [0, DE_PIE],
      [
        6,
        V.sobre(DE_PIE, {
          torso: [20, 0, 0],
          cabeza: [10, 0, 0],
          pieD: { x: 0.14, z: 0.2, y: 0.03 },
          pieI: { x: 0.14, z: 0.26 },
        }),
        'golpe',
      ],
      [17, V.sobre(CONTRA_PARED, { torso: [-8, 0, 0], cabeza: [-14, 0, 0] }), 'caida'],
      [24, V.sobre(CONTRA_PARED, { alto: 0.8, torso: [10, 0, 0], cabeza: [20, 0, 0] })],
      [44, V.BOCA_ARRIBA],
    ]),
  ],
  [
    'pushed forwards',
    V.una([
      [0, DE_PIE],
      [
        5,
        V.sobre(DE_PIE, { alto: 0.92, cadera: [10, 0, 0], torso: [-14, 0, 0], cabeza: [-16, 0, 0] }),
        'golpe',
      ],
      [
        14,
        V.sobre(DE_PIE, {
          alto: 0.88,
          torso: [30, 0, 0],
          pieD: { x: 0.13, z: 0.3 },
          pieI: { x: 0.13, z: -0.2, punta: 30, y: 0.04 },
        }),
      ],
      [28, DE_PIE],
    ]),
  ],
  ['collapsing, on the floor at frame 37', V.desplomarse(DE_PIE, V.DE_BRUCES, 67, 37)],
  ['knocked on his back', V.derribar(DE_PIE, V.BOCA_ARRIBA, 45, 17, true)],
  ['lying on his belly', V.respirar(V.BOCA_ABAJO, 60, 0.4, 0)],
  ['lying on his back', V.respirar(V.BOCA_ARRIBA, 60, 0.6, 0)],
  ['lying on his face', V.respirar(V.DE_BRUCES, 60, 0.4, 0)],
  ['getting up from the belly', V.levantarDeCara(V.BOCA_ABAJO, DE_PIE, 26)],
  ['getting up from the back', V.levantarDeEspalda(V.BOCA_ARRIBA, DE_PIE, 26)],
  ['getting up slowly from the belly', V.levantarDeCara(V.BOCA_ABAJO, DE_PIE, 71, [0.34, 0.62, 0.88])],
  ['getting up slowly from the back', V.levantarDeEspalda(V.BOCA_ARRIBA, DE_PIE, 71, [0.36, 0.64, 0.9])],
  [
    'sitting against a wall',
    V.respirar({ ...SENAL, brazoI: { alza: 30, hacia: 30, codo: 50 }, cabeza: [30, 10, 0] }, 60, 0.8, 0),
  ],
  ['looking over his shoulder', mirar({ torso: [0, 34, 0], cuello: [0, 20, 0], cabeza: [0, 52, 0] })],
  [
    'dragged, struggling',
    V.vuelta([
      [
        0,
        V.sobre(AGARRADO, {
          alto: 0.84,
          cadera: [-16, 0, 0],
          pieD: { x: 0.14, z: 0.5, punta: -24 },
          pieI: { x: 0.13, z: 0.34, y: 0.06 },
        }),
      ],
      [
        8,
        V.sobre(AGARRADO, {
          alto: 0.86,
          cadera: [-18, 0, 0],
          torso: [4, 16, 6],
          cabeza: [0, 12, 0],
          pieD: { x: 0.14, z: 0.34, y: 0.08 },
          pieI: { x: 0.13, z: 0.54, punta: -24 },
        }),
      ],
      [
        16,
        V.sobre(AGARRADO, {
          alto: 0.84,
          cadera: [-16, 0, 0],
          torso: [-2, -14, -6],
          cabeza: [0, -14, 0],
          pieD: { x: 0.14, z: 0.52, punta: -24 },
          pieI: { x: 0.13, z: 0.36, y: 0.08 },
        }),
      ],
      [
        24,
        V.sobre(AGARRADO, {
          alto: 0.84,
          cadera: [-16, 0, 0],
          pieD: { x: 0.14, z: 0.5, punta: -24 },
          pieI: { x: 0.13, z: 0.34, y: 0.06 },
        }),
      ],
    ]),
  ],
]

/**
 * Drops the text of each row and uses its index twice, for the name of the clip and as the number
 * given to `hacerClip`. The kick, eighteenth in the list, thus becomes `anim 17`. The clips are
 * computed anew at every call; nothing is kept between calls.
 */
export function animsGuardia(): ConjuntoAnim {
  // Frame numbers in the rows count at this rate: the kick at frame 18 lands after 0.6 seconds,
  // and a walking cycle of 23 frames lasts 0.77. `mov_caso` states the same rate and number of
  // bones for clips made from these poses, so a change belongs in both places.
  return {
    fps: 30,
    huesos: 16,
    clips: Object.fromEntries(MOVIMIENTOS.map(([, m], n) => [`anim ${n}`, hacerClip(n, m)])),
  }
}
