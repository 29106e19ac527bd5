// What the harvest figure does when she is wound up. Every pose begins and ends as she stands at rest, so that any may
// follow any other.
import { claves, formula } from '../personajes/movimiento'
import type { BrazoA, BrazoLibre, Pose } from '../personajes/postura'
import { sobre } from '../personajes/vocabulario'
import type { Boca, Gesto } from './figura_cara'
import type { PoseFigura } from './figura_claves'
import type { Mano } from './figura_manos'

// ---- shapes of the face, the mouth and the hands, by their number; 0 is how they are modelled

export const GESTOS: readonly Gesto[] = [
  { parpados: [0, 0], cejas: [0, 0], mejillas: 0.2 },
  { parpados: [1, 1], cejas: [-0.002, 0], mejillas: 0.2 },
  { parpados: [0.12, 0.12], cejas: [0.006, 0], mejillas: 1 },
  { parpados: [-0.12, -0.12], cejas: [0.012, -0.003], mejillas: 0 },
  { parpados: [1, 0], cejas: [0.003, 0.002], mejillas: 1 },
  { parpados: [0.4, 0.4], cejas: [-0.002, 0.005], mejillas: 0 },
]
/**
 * Names for positions in GESTOS, so the two lists must keep the same order. A face added at the
 * end is harmless, but one put in the middle shifts the numbers after it, and 'guino' would no
 * longer close one lid alone.
 */
const CARA = { normal: 0, cerrada: 1, alegre: 2, asombro: 3, guino: 4, severa: 5 } as const

/**
 * The place in this list is the number that a mouth event carries, through BOCA. The sign of
 * `curva` tells the moods apart: 0.0095 for 'sonrie', -0.005 for 'seria'.
 */
export const BOCAS: readonly Boca[] = [
  // Never quite closed: a face without a surface has no light.
  { ancho: 0.023, curva: 0.004, abre: 0.0003 },
  { ancho: 0.031, curva: 0.0095, abre: 0.004 },
  { ancho: 0.012, curva: 0, abre: 0.015 },
  { ancho: 0.03, curva: 0.011, abre: 0.016 },
  { ancho: 0.02, curva: -0.005, abre: 0 },
]
const BOCA = { normal: 0, sonrie: 1, o: 2, rie: 3, seria: 4 } as const

/**
 * `mano` turns these bends into angles. A finger at 1 starts at 0.12 + 1.35 = 1.47 radians and
 * gains 1.25 at each further stretch, so it curls into the palm; a finger at 0 keeps 0.12 all
 * along. That is how 'senala', with 0 for its first finger and 1 for the other three, points.
 */
export const MANOS: readonly Mano[] = [
  { dedos: [0.18, 0.22, 0.26, 0.3], pulgar: 0.3, abre: 0.3 },
  { dedos: [0, 0, 0, 0.04], pulgar: 0, abre: 1 },
  { dedos: [0.95, 1, 1, 1], pulgar: 1, abre: 0 },
  { dedos: [0, 1, 1, 1], pulgar: 0.9, abre: 0 },
  { dedos: [0.62, 0.7, 0.35, 0.2], pulgar: 0.85, abre: 0.2 },
]
/**
 * Positions in MANOS, to be kept in step with it. One table serves both hands; the side is told by
 * the event's type instead.
 */
const MANO = { suelta: 0, abierta: 1, puno: 2, senala: 3, pellizca: 4 } as const

// ---- poses

const brazo = (alza: number, hacia: number, codo: number, mas: Partial<BrazoLibre> = {}): BrazoLibre => ({
  alza,
  hacia,
  codo,
  ...mas,
})
/**
 * The dance, number 8, writes these four numbers again as the start of `jarra`. Change both
 * together, or her arms will jump when the dance begins and ends.
 */
const QUIETO = brazo(27, 72, 24, { giro: 12 })

/**
 * The stance that joins the poses. Those made of keys have it at frame 0 and at their last frame;
 * those made by formula must come to the same numbers there by their own arithmetic.
 */
const CASA: Pose = {
  pieD: { x: 0.085, giro: 12 },
  pieI: { x: 0.085, giro: 12 },
  brazoD: QUIETO,
  brazoI: QUIETO,
}
/**
 * A key names just what differs from CASA, and what it leaves out goes back to rest. In the
 * sowing, the key at 76 gives a torso and a head alone, so by then both arms and the forward foot
 * have come home.
 */
const con = (...mas: Pose[]): Pose => sobre(CASA, ...mas)

/** Wrists in the torso's frame. */
const en = (x: number, y: number, z: number, mas: Partial<BrazoA> = {}): BrazoA => ({
  mano: [x, y, z],
  ...mas,
})

/** On her pole, with her arms on the crossbar: what she was built for. */
const CRUZ: Pose = { brazoD: brazo(88, 90, 4), brazoI: brazo(88, 90, 4) }
/**
 * The elbows go from CRUZ's 4 to 86 while the upper arms hardly move, so the forearms dangle from
 * the crossbar. CRUZ sets arms alone, which leaves each key that uses it free to place the head.
 */
const COLGADA: Pose = {
  brazoD: brazo(84, 92, 86, { giro: 88 }),
  brazoI: brazo(84, 92, 86, { giro: 88 }),
  torso: [7, 0, 0],
  cuello: [14, 0, 0],
  cabeza: [26, 0, 9],
}

/**
 * Adds to the movement what is set off at certain frames. Those frames count from the pose's own
 * start, and in POSES they stay below its `cuadros`.
 */
export interface Figura extends PoseFigura {
  /** Frame, what, ticks or mode, and what it becomes. */
  eventos: number[][]
  /**
   * Nothing here sorts these pairs, unlike `eventos`: the sowing lists 14, 72 and then 33.
   */
  sonidos: [cuadro: number, id: number][]
}

/**
 * The tick goes with her ordinary movement; the bell marks a single moment of a pose. In poses 4
 * and 5 it comes a few frames ahead of the 'golpe' key: 33 before 38, and 82 before 86.
 */
const SE = { tic: 36, campana: 102 } as const

// Events as the pack has them: frame, type, mode, ticks, and what for.
const mira = (f: number, x: number, y: number, z: number, ticks = 6) => [f, 0, 0, ticks, x, y, z]
/**
 * The name becomes its number in the last place: cara(36, 'cerrada', 5) gives [36, 1, 0, 5, 1].
 * Mode 0 goes with a length in ticks.
 */
const cara = (f: number, cual: keyof typeof CARA, ticks = 4) => [f, 1, 0, ticks, CARA[cual]]
const boca = (f: number, cual: keyof typeof BOCA, ticks = 5) => [f, 2, 0, ticks, BOCA[cual]]
/**
 * Hands use mode 2 with 0 ticks, where faces and mouths use mode 0 with a length. Type 3 is the
 * right hand and type 4 the left, so manoD(4, 'puno') gives [4, 3, 2, 0, 2].
 */
const manoD = (f: number, cual: keyof typeof MANO) => [f, 3, 2, 0, MANO[cual]]
const manoI = (f: number, cual: keyof typeof MANO) => [f, 4, 2, 0, MANO[cual]]
/**
 * Two events, not one, which is why `enFila` also takes lists. It ends on 'normal' whatever the
 * face was before: in the dance, the blink at 70 also ends the 'alegre' set at 8.
 */
const parpadea = (f: number) => [cara(f, 'cerrada', 2), cara(f + 4, 'normal', 2)]

/**
 * Takes single events and lists of them, told apart by whether the first element is a number; an
 * empty list adds nothing. Sorting by frame lets a pose write its events in the order they are
 * thought of, as the greeting does with `mira` at 8 after `cara` at 10. The sort is stable, so
 * events of one frame keep their written order.
 */
const enFila = (...listas: (number[] | number[][])[]): number[][] =>
  listas
    .flatMap(l => (typeof l[0] === 'number' ? [l as number[]] : (l as number[][])))
    .sort((a, b) => a[0] - b[0])

/**
 * The declared return type keeps each pair a tuple; without it the pairs would widen to number[]
 * and not fit `sonidos`. tics(6, 42) gives [[6, 36], [42, 36]].
 */
const tics = (...cuadros: number[]) => cuadros.map((f): [number, number] => [f, SE.tic])

/**
 * A pose is known by its place here, so moving one renumbers those after it. Since any may follow
 * any other, a pose that changes the face, the mouth or a hand must also set it back to 'normal'
 * or 'suelta' before it ends, as these do; the next one won't do it for them. With keys, the last
 * key's frame must equal `cuadros`.
 */
export const POSES: readonly Figura[] = [
  // 0: she ticks, looks about, and then at whoever stands before her. A session begins with this, and a camera that
  // comes near her face from the second second on.
  {
    cuadros: 72,
    curva: claves([
      [0, CASA],
      [8, con({ cadera: [0, 0, 2], torso: [0, 4, -3], cabeza: [-2, 20, 3] })],
      [18, con({ cadera: [0, 0, -2], torso: [0, -5, 3], cabeza: [0, -20, -3] })],
      [28, con({ cabeza: [-1, 0, 0] })],
      [42, con({ torso: [0, 0, -1], cabeza: [6, 2, 6] })],
      [54, con({ cabeza: [0, 0, 0] })],
      [62, con({ cabeza: [-1, 0, -3] })],
      [72, CASA],
    ]),
    eventos: enFila(
      mira(2, 900, 1500, 1800),
      mira(10, -900, 1500, 1800),
      mira(22, 0, 1500, 3000),
      // The flash over, she opens her eyes.
      cara(36, 'cerrada', 5),
      cara(53, 'alegre', 4),
      boca(53, 'sonrie', 4),
      cara(66, 'normal'),
      boca(66, 'normal'),
    ),
    sonidos: tics(6, 42),
  },
  // 1: a greeting, with all of the arm.
  {
    cuadros: 84,
    curva: claves([
      [0, CASA],
      [16, con({ brazoD: brazo(142, 82, 34), torso: [-2, 0, 5], cabeza: [-3, -6, -8], cadera: [0, 0, -3] })],
      [25, con({ brazoD: brazo(126, 84, 6), torso: [-2, 0, 8], cabeza: [-3, -6, -12], cadera: [0, 0, -4] })],
      [34, con({ brazoD: brazo(150, 82, 52), torso: [-2, 0, 3], cabeza: [-3, -6, -5], cadera: [0, 0, -2] })],
      [43, con({ brazoD: brazo(126, 84, 6), torso: [-2, 0, 8], cabeza: [-3, -6, -12], cadera: [0, 0, -4] })],
      [52, con({ brazoD: brazo(150, 82, 52), torso: [-2, 0, 3], cabeza: [-3, -6, -5], cadera: [0, 0, -2] })],
      [64, con({ brazoD: brazo(120, 80, 30), cabeza: [4, 0, 3] })],
      [84, CASA],
    ]),
    traqueteo: 0.35,
    eventos: enFila(
      manoD(4, 'abierta'),
      cara(10, 'alegre'),
      boca(10, 'rie'),
      mira(8, -300, 1550, 2500),
      boca(60, 'normal'),
      cara(64, 'normal'),
      manoD(66, 'suelta'),
    ),
    sonidos: tics(8, 70),
  },
  // 2: a curtsy; she spreads her skirt and bows.
  {
    cuadros: 96,
    curva: claves([
      [0, CASA],
      [14, con({ brazoD: brazo(36, 84, 8), brazoI: brazo(36, 84, 8), cabeza: [-5, 0, 0] })],
      [
        40,
        con({
          alto: 0.8,
          pieD: { x: 0.05, z: 0.08, giro: 22 },
          pieI: { x: -0.03, z: -0.2, y: 0.05, punta: 38, giro: 24 },
          brazoD: brazo(52, 86, 12),
          brazoI: brazo(52, 86, 12),
          torso: [26, 0, 0],
          cuello: [10, 0, 0],
          cabeza: [22, 0, 0],
        }),
      ],
      [
        58,
        con({
          alto: 0.8,
          pieD: { x: 0.05, z: 0.08, giro: 22 },
          pieI: { x: -0.03, z: -0.2, y: 0.05, punta: 38, giro: 24 },
          brazoD: brazo(52, 86, 12),
          brazoI: brazo(52, 86, 12),
          torso: [18, 0, 0],
          cabeza: [-8, 10, 8],
        }),
      ],
      [80, con({ brazoD: brazo(34, 82, 10), brazoI: brazo(34, 82, 10) })],
      [96, CASA],
    ]),
    traqueteo: 0.5,
    eventos: enFila(
      manoD(6, 'pellizca'),
      manoI(6, 'pellizca'),
      boca(18, 'sonrie'),
      cara(26, 'cerrada', 5),
      cara(48, 'alegre'),
      mira(46, 200, 1500, 2000),
      boca(80, 'normal'),
      cara(80, 'normal'),
      manoD(82, 'suelta'),
      manoI(82, 'suelta'),
    ),
    sonidos: tics(12, 36, 64),
  },
  // 3: a quarter of a turn, tooth by tooth.
  {
    cuadros: 48,
    curva: formula(f => {
      // One full circle over the 48 frames, so that the sines below are 0 at both ends and the
      // pose meets CASA there.
      const t = (f / 48) * Math.PI * 2
      // Each foot lifts twice. The negative half of the sine is cut to 0, which keeps that foot on
      // the floor while the other, half a circle later, is up. The factor sin(t / 2) makes the
      // middle steps the highest: at frame 6 the right foot is at about 0.019, at frame 18 the
      // left one at about 0.046.
      const pisa = (fase: number) => Math.max(0, Math.sin(t * 2 + fase)) * 0.05 * Math.sin(t / 2)
      return con({
        pieD: { x: 0.085, giro: 12, y: pisa(0) },
        pieI: { x: 0.085, giro: 12, y: pisa(Math.PI) },
        cadera: [0, 0, 2 * Math.sin(t * 2)],
        // The head stays behind, and comes after.
        cabeza: [0, -26 * Math.sin(t / 2) ** 2, 0],
      })
    }),
    // Degrees, at an even pace: 45 at frame 24, when the head lags most, by 26. Unlike the stance,
    // this doesn't come back to 0; she ends facing 90 degrees away.
    gira: f => 90 * (f / 48),
    traqueteo: 1,
    cuerda: 2,
    eventos: enFila(parpadea(20), mira(2, 800, 1500, 2000)),
    sonidos: tics(1, 7, 13, 19, 25, 31, 37, 43),
  },
  // 4: she sows: a hand into the apron, and a wide throw; the braid flies.
  {
    cuadros: 90,
    curva: claves([
      [0, CASA],
      [
        16,
        con({
          brazoD: en(0.02, 0.03, 0.23),
          brazoI: en(0.12, 0.04, 0.2),
          torso: [8, 14, 0],
          cabeza: [16, 4, 0],
        }),
      ],
      [
        28,
        con({
          brazoD: en(0.14, 0.12, 0.27),
          brazoI: en(0.14, 0.04, 0.19),
          torso: [4, 30, 0],
          cabeza: [0, 16, 0],
          pieD: { x: 0.085, z: 0.16, giro: 12 },
        }),
      ],
      [
        38,
        con({
          brazoD: brazo(84, 96, 4),
          brazoI: en(0.14, 0.04, 0.19),
          torso: [2, -34, 0],
          cabeza: [-4, -34, 0],
          pieD: { x: 0.085, z: 0.16, giro: 20 },
        }),
        'golpe',
      ],
      [
        58,
        con({
          brazoD: brazo(96, 104, 2),
          brazoI: en(0.14, 0.04, 0.19),
          torso: [0, -38, 3],
          cabeza: [-6, -30, 4],
          pieD: { x: 0.085, z: 0.16, giro: 20 },
        }),
      ],
      [76, con({ torso: [0, -8, 0], cabeza: [4, -4, 0] })],
      [90, CASA],
    ]),
    traqueteo: 0.25,
    eventos: enFila(
      manoD(4, 'puno'),
      mira(6, 100, 900, 500),
      mira(30, -2500, 1400, 900),
      manoD(32, 'abierta'),
      boca(34, 'sonrie'),
      parpadea(60),
      boca(70, 'normal'),
      manoD(74, 'suelta'),
      mira(74, 0, 1500, 3000),
    ),
    sonidos: [...tics(14, 72), [33, SE.campana]],
  },
  // 5: on her pole: the wind sways her, until she wakes with a start.
  {
    cuadros: 132,
    curva: claves([
      [0, CASA],
      [16, con(CRUZ, { cabeza: [-4, 0, 0] })],
      [30, con(COLGADA)],
      [48, con(COLGADA, { cadera: [0, 0, 4], torso: [0, 5, 3], cabeza: [0, 0, -14] })],
      [66, con(COLGADA, { cadera: [0, 0, -4], torso: [0, -5, -3], cabeza: [0, 0, 4] })],
      [80, con(COLGADA)],
      [86, con(CRUZ, { cabeza: [-14, 0, 0], alto: 0.978 }), 'golpe'],
      [96, con(CRUZ, { cabeza: [0, 38, 0] })],
      [108, con(CRUZ, { cabeza: [0, -38, 0] })],
      [118, con({ brazoD: brazo(50, 84, 12), brazoI: brazo(50, 84, 12), cabeza: [6, 0, 0] })],
      [132, CASA],
    ]),
    traqueteo: 0.3,
    eventos: enFila(
      manoD(10, 'abierta'),
      manoI(10, 'abierta'),
      cara(22, 'cerrada', 8),
      boca(22, 'seria'),
      cara(80, 'asombro', 2),
      boca(80, 'o', 2),
      mira(86, 1600, 1500, 1400, 4),
      mira(99, -1600, 1500, 1400, 4),
      cara(112, 'normal'),
      boca(112, 'normal'),
      mira(112, 0, 1500, 3000),
      manoD(116, 'suelta'),
      manoI(116, 'suelta'),
    ),
    sonidos: [...tics(14, 44, 62), [82, SE.campana]],
  },
  // 6: a secret: a finger on her lips, a look to both sides, and a wink.
  {
    cuadros: 96,
    curva: claves([
      [0, CASA],
      [
        18,
        con({
          brazoD: en(-0.014, 0.396, 0.2, {
            dedos: [0.1, 1, -0.15],
            arriba: [0.9, 0, 0.3],
            codo: [-0.9, -0.8, 0.4],
          }),
          torso: [6, 4, 0],
          cabeza: [4, 0, 0],
        }),
      ],
      [
        34,
        con({
          brazoD: en(-0.014, 0.396, 0.2, {
            dedos: [0.1, 1, -0.15],
            arriba: [0.9, 0, 0.3],
            codo: [-0.9, -0.8, 0.4],
          }),
          torso: [8, 10, 0],
          cabeza: [2, 12, 4],
        }),
      ],
      [
        50,
        con({
          brazoD: en(-0.014, 0.396, 0.2, {
            dedos: [0.1, 1, -0.15],
            arriba: [0.9, 0, 0.3],
            codo: [-0.9, -0.8, 0.4],
          }),
          torso: [8, -10, 0],
          cabeza: [2, -12, -4],
        }),
      ],
      [
        66,
        con({
          brazoD: en(-0.014, 0.396, 0.2, {
            dedos: [0.1, 1, -0.15],
            arriba: [0.9, 0, 0.3],
            codo: [-0.9, -0.8, 0.4],
          }),
          torso: [10, 0, 0],
          cabeza: [-4, 0, 12],
        }),
      ],
      [80, con({ cabeza: [0, 0, 6] })],
      [96, CASA],
    ]),
    traqueteo: 0.5,
    eventos: enFila(
      manoD(4, 'senala'),
      boca(12, 'o'),
      mira(22, 1700, 1500, 1500),
      cara(22, 'severa'),
      mira(40, -1700, 1500, 1500),
      mira(54, 0, 1500, 2500),
      cara(58, 'guino', 2),
      boca(58, 'sonrie'),
      cara(74, 'normal'),
      boca(78, 'normal'),
      manoD(78, 'suelta'),
    ),
    sonidos: tics(10, 30, 46),
  },
  // 7: a whole turn on her toes, arms round an invisible sheaf.
  {
    cuadros: 78,
    curva: (() => {
      // `s` is -1 for the right arm and 1 for the left. Wrists given by `en` lie in the torso's
      // frame, so x must change sign for the hand, the fingers and the elbow alike; `brazo` takes
      // the same numbers for both sides.
      const arco = (s: -1 | 1) =>
        en(s * 0.1, 0.79, 0.07, { dedos: [-s * 0.75, 0.6, 0], arriba: [0, 0, 1], codo: [s, 0.15, 0.2] })
      // Shared by the keys at 24 and 56, so she holds still on her toes while `gira` carries her
      // from about 29 to 343 degrees.
      const alta = con({
        alto: 0.99,
        brazoD: arco(-1),
        brazoI: arco(1),
        pieD: { x: 0.04, y: 0.05, punta: 34, giro: 6 },
        pieI: { x: 0.04, y: 0.05, punta: 34, giro: 6 },
        cabeza: [-6, 0, 0],
      })
      // She crouches and twists back at 14, just before the turn starts at 16, and sinks again at
      // 66, once it has stopped at 62.
      return claves([
        [0, CASA],
        [14, con({ alto: 0.9, brazoD: brazo(52, 30, 40), brazoI: brazo(52, 80, 10), torso: [4, -16, 0] })],
        [24, alta],
        [56, alta],
        [66, con({ alto: 0.93, brazoD: brazo(62, 84, 10), brazoI: brazo(62, 84, 10) })],
        [78, CASA],
      ])
    })(),
    gira: f => {
      // The turn fills frames 16 to 62. Without the limits the curve below would run on outside
      // them, and at frame 0 she would already stand turned by some 161 degrees.
      const t = Math.min(1, Math.max(0, (f - 16) / 46))
      // Starts and stops without a jerk, as the slope is 0 at both ends: 0 at frame 16, 180 at 39,
      // and 360 at 62, which is the way she faced before.
      return 360 * t * t * (3 - 2 * t)
    },
    traqueteo: 0,
    cuerda: 3,
    eventos: enFila(
      cara(12, 'alegre'),
      boca(12, 'rie'),
      manoD(10, 'abierta'),
      manoI(10, 'abierta'),
      cara(64, 'normal'),
      boca(64, 'normal'),
      manoD(66, 'suelta'),
      manoI(66, 'suelta'),
    ),
    sonidos: [[16, SE.campana], ...tics(62)],
  },
  // 8: a dance from foot to foot, hands on her hips.
  {
    cuadros: 96,
    curva: formula(f => {
      // Grows from 0 to 1 over the first 12 frames, stays there until 84, and falls back to 0 at
      // 96.
      const entra = Math.min(1, f / 12, (96 - f) / 12)
      // The same ramp with its corners rounded: 0.16 at frame 3, 0.5 at frame 6. Whatever departs
      // from rest below is multiplied by it, so that the dance grows out of CASA and sinks back
      // into it.
      const k = entra * entra * (3 - 2 * entra)
      // Four sways of 24 frames. A foot is highest at 6, 18, 30 and so on, the very frames of the
      // ticks in `sonidos`; a change of tempo has to move both.
      const t = (f / 96) * Math.PI * 8
      const s = Math.sin(t)
      // `lado` 1 lifts the right foot while `s` is positive, -1 the left one while it is negative;
      // the other stays planted at CASA's place. At frame 30, with `k` and `s` both 1, the right
      // foot is at x 0.135, y 0.13 and z 0.1, and the left at x 0.085 and y 0.
      const pie = (lado: number) => ({
        x: 0.085 + 0.05 * k * Math.max(0, lado * s),
        y: 0.13 * k * Math.max(0, lado * s),
        z: 0.1 * k * Math.max(0, lado * s),
        punta: 24 * k * Math.max(0, lado * s),
        giro: 12,
      })
      // From the arms at rest (27, 72, 24, 12) when `k` is 0 to hands on hips (46, 110, 104, 52)
      // when it is 1.
      const jarra = brazo(27 + 19 * k, 72 + 38 * k, 24 + 80 * k, { giro: 12 + 40 * k })
      // She dips between steps, when `s` passes 0: 0.968 - 0.035 = 0.933 with `k` at 1, and the
      // full 0.968 with a foot at its highest. Hips and head lean one way and the torso the other,
      // which keeps her balanced over the standing foot.
      return con({
        alto: 0.968 - 0.035 * k * (1 - Math.abs(s)),
        pieD: pie(1),
        pieI: pie(-1),
        brazoD: jarra,
        brazoI: jarra,
        cadera: [0, 0, -5 * k * s],
        torso: [0, 8 * k * s, 8 * k * s],
        cabeza: [0, 0, -9 * k * s],
      })
    }),
    // Out to one side, back through the middle at frame 48, out to the other and home: about 78 at
    // frame 24 and -78 at 72. The second sine makes her set off and arrive gently, and both are 0
    // at frame 96, so the dance ends where it began.
    anda: f => [110 * Math.sin((f / 96) * Math.PI * 2) * Math.sin((f / 96) * Math.PI), 0],
    traqueteo: 0.2,
    cuerda: 2,
    eventos: enFila(
      cara(8, 'alegre'),
      boca(8, 'sonrie'),
      manoD(6, 'puno'),
      manoI(6, 'puno'),
      boca(30, 'rie'),
      boca(54, 'sonrie'),
      parpadea(70),
      cara(80, 'normal'),
      boca(84, 'normal'),
      manoD(82, 'suelta'),
      manoI(82, 'suelta'),
    ),
    sonidos: tics(6, 18, 30, 42, 54, 66, 78, 90),
  },
]
