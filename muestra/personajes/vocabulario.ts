// Words for motions that several characters use: breathing, sidling, crawling, lying, getting up, and how
// weapons are held.
import type { V3 } from './esqueleto'
import { type Clave, type Curva, claves, formula, type Movimiento } from './movimiento'
import { type Brazo, type BrazoLibre, giro, type Pie, type Pose, type Postura, resolver } from './postura'

const TAU = Math.PI * 2

/** A held pose that lives: the chest rises, the weight settles, the head wanders. Cyclic. */
export function respirar(pose: Pose, cuadros = 60, fuerza = 1, mira = 4): Movimiento {
  const base = resolver(pose)
  const curva: Curva = f => {
    const t = (f / cuadros) * TAU
    const s = Math.sin(t)
    const p: Postura = {
      ...base,
      alto: base.alto - 0.003 * fuerza * (1 + s),
      q: base.q.map(q => q.clone()),
    }
    p.q[1].multiply(giro(-1.3 * fuerza * s, 0.7 * fuerza * Math.sin(t + 2), 0.5 * fuerza * Math.cos(t)))
    p.q[6].multiply(giro(1.1 * fuerza * s, mira * Math.sin(t - 0.7), 0))
    for (const h of [2, 7]) p.q[h].multiply(giro(1.6 * fuerza * s, 0, 0))
    return p
  }
  return { cuadros, ciclo: true, curva }
}

/** A motion through keys, played once. The last key's frame is its length. */
export const una = (lista: Clave[], suavizar = 1): Movimiento => ({
  cuadros: Math.round(lista.at(-1)![0]),
  curva: claves(lista),
  suavizar,
})

/** A motion through keys that begins again; the last key must repeat the first. */
export const vuelta = (lista: Clave[], suavizar = 1): Movimiento => ({ ...una(lista, suavizar), ciclo: true })

/** One pose over another; `torso` and `cabeza` add up. */
export function sobre(base: Pose, ...otras: Pose[]): Pose {
  const p: Pose = { ...base }
  const suma = (a: V3 = [0, 0, 0], b: V3 = [0, 0, 0]): V3 => [a[0] + b[0], a[1] + b[1], a[2] + b[2]]
  for (const o of otras)
    Object.assign(p, o, { torso: suma(p.torso, o.torso), cabeza: suma(p.cabeza, o.cabeza) })
  return p
}

// How weapons are held. Positions are wrists in the torso's frame, directions those of the barrel and of the
// weapon's top.
type Brazos = Pick<Pose, 'brazoD' | 'brazoI'>

/** Low in both hands, ready. */
export const PISTOLA_BAJA: Brazos = {
  brazoD: {
    mano: [-0.06, 0.05, 0.3],
    dedos: [0.12, -0.62, 0.75],
    arriba: [0, 0.75, 0.62],
    codo: [-0.8, -0.8, -0.3],
  },
  brazoI: { arma: [0.045, -0.045, -0.045], codo: [0.8, -0.9, -0.2] },
}
/** Beside the head, barrel up. */
export const ARMA_ALTA: Pick<Pose, 'brazoD'> = {
  brazoD: { mano: [-0.2, 0.33, 0.2], dedos: [0.05, 1, 0.12], arriba: [0, 0.12, -1], codo: [-0.5, -1, -0.1] },
}
/** Straight forwards at the height of the eyes. */
export const PISTOLA_APUNTA: Pose = {
  torso: [2, 0, 0],
  cabeza: [4, 0, 0],
  brazoD: {
    mano: [-0.03, 1.43, 0.46],
    en: 'suelo',
    dedos: [0, 0, 1],
    arriba: [0, 1, 0],
    codo: [-0.7, -1, 0],
  },
  brazoI: { arma: [0.045, -0.045, -0.045], codo: [0.7, -1, 0] },
}
/** Across the chest, barrel up and to the left: for running. */
export const FUSIL_TERCIADO: Brazos = {
  brazoD: {
    mano: [-0.17, 0.07, 0.2],
    dedos: [0.72, 0.42, 0.38],
    arriba: [-0.35, 0.9, -0.1],
    codo: [-1, -0.7, -0.4],
  },
  brazoI: { arma: [0.05, -0.29, 0.01], codo: [0.9, -0.9, 0] },
}
/** Across the belly, barrel down and to the left: for walking and waiting. */
export const FUSIL_BAJO: Brazos = {
  brazoD: {
    mano: [-0.16, 0.08, 0.17],
    dedos: [0.62, -0.42, 0.58],
    arriba: [0.25, 0.88, 0.35],
    codo: [-1, -0.8, -0.5],
  },
  brazoI: { arma: [0.05, -0.29, 0.01], codo: [0.9, -0.9, 0] },
}
/** At the shoulder. The left side stands in front; hips stay square, so that it also goes on running legs. */
export const FUSIL_APUNTA: Pose = {
  torso: [4, -24, 0],
  cuello: [4, 8, -4],
  cabeza: [6, 14, -8],
  brazoD: {
    mano: [-0.1, 1.385, 0.3],
    en: 'suelo',
    dedos: [0, 0, 1],
    arriba: [0, 1, 0],
    codo: [-1, -0.55, 0],
  },
  brazoI: { arma: [0.05, -0.31, 0.01], codo: [0.5, -1, 0.1] },
}

/** A foot that steps sideways; `s` −1 to the right. */
const pisadaLado = (fase: number, base: number, s: -1 | 1, largo: number): Pie => {
  const apoyo = 0.64
  const medio = (largo * apoyo) / 2
  const k = fase / apoyo
  const t = (fase - apoyo) / (1 - apoyo)
  const plano = k < 1 ? medio * (1 - 2 * k) : -medio + 2 * medio * t * t * (3 - 2 * t)
  return { x: base + s * plano, y: k < 1 ? 0 : 0.05 * Math.sin(Math.PI * t), z: 0.03, giro: 16 }
}

/** Sideways with the back to a wall; `s` −1 to the right, 1 to the left. */
export function deLado(s: -1 | 1, cuadros: number, avance: number, base: Pose): Movimiento {
  const curva = formula(f => {
    const fase = f / cuadros
    // The foot that leads steps out first. Right feet count x outwards, to −x.
    const d = pisadaLado((fase + (s < 0 ? 0 : 0.5)) % 1, -0.15, s, avance / 1000)
    const i = pisadaLado((fase + (s < 0 ? 0.5 : 0)) % 1, 0.15, s, avance / 1000)
    return sobre(base, {
      alto: (base.alto ?? 0.94) + 0.012 * Math.sin(TAU * 2 * fase),
      torso: [0, 0, 2.5 * Math.sin(TAU * fase)],
      pieD: { ...d, x: -d.x! },
      pieI: i,
    })
  })
  return { cuadros, ciclo: true, avance: [s * avance, 0], curva }
}

/** Flat on the belly, on the elbows. */
export const CUERPO_A_TIERRA: Pose = {
  alto: 0.15,
  cadera: [86, 0, 0],
  torso: [-20, 0, 0],
  cuello: [-32, 0, 0],
  cabeza: [-24, 0, 0],
  brazoD: {
    mano: [-0.17, 0.045, 0.7],
    en: 'suelo',
    codo: [-1, -0.2, -0.3],
    dedos: [0.3, 0, 1],
    arriba: [0.2, 1, 0],
  },
  brazoI: {
    mano: [0.17, 0.045, 0.7],
    en: 'suelo',
    codo: [1, -0.2, -0.3],
    dedos: [-0.3, 0, 1],
    arriba: [-0.2, 1, 0],
  },
  pieD: { x: 0.16, z: -0.83, punta: 155, giro: -14, rodilla: [-0.5, 0, 1] },
  pieI: { x: 0.16, z: -0.83, punta: 155, giro: -14, rodilla: [0.5, 0, 1] },
}

/** Crawling on elbows and knees. `s` −1 goes backwards. */
export function gatear(cuadros: number, avance: number, s: 1 | -1 = 1): Movimiento {
  const largo = avance / 1000
  const apoyo = 0.6
  /** Along the floor: back under the body, then forwards again. 0.5 is the front. */
  const ir = (fase: number) => {
    const k = fase / apoyo
    const t = (fase - apoyo) / (1 - apoyo)
    return k < 1 ? { z: 0.5 - k, sube: 0 } : { z: -0.5 + t * t * (3 - 2 * t), sube: Math.sin(Math.PI * t) }
  }
  const curva = formula(f => {
    const fase = (s * f) / cuadros
    const onda = Math.sin(TAU * fase)
    const d = ir((fase + 2) % 1)
    const i = ir((fase + 2.5) % 1)
    const brazo = (lado: 1 | -1, m: typeof d): Brazo => ({
      mano: [lado * 0.17, 0.045 + 0.05 * m.sube, 0.69 + largo * apoyo * m.z],
      en: 'suelo',
      codo: [lado, -0.1, -0.3],
      dedos: [-lado * 0.35, 0, 1],
      arriba: [-lado * 0.2, 1, 0],
    })
    const pie = (lado: 1 | -1, m: typeof d): Pie => ({
      x: 0.2 + 0.05 * (m.z + 0.5),
      z: -0.66 + largo * apoyo * m.z,
      y: 0.01 + 0.015 * m.sube,
      punta: 140,
      giro: -22,
      rodilla: [1.2 * lado, 0.1, 0.35],
    })
    return {
      ...CUERPO_A_TIERRA,
      alto: 0.165 + 0.01 * Math.sin(2 * TAU * fase),
      cadera: [84, 5 * onda, 5 * onda],
      torso: [-18, 0, -11 * onda],
      cabeza: [-24, 0, 7 * onda],
      // Opposite arm and leg go together.
      brazoD: brazo(-1, d),
      brazoI: brazo(1, i),
      pieD: pie(-1, i),
      pieI: pie(1, d),
    }
  })
  return { cuadros, ciclo: true, avance: [0, s * avance], curva }
}

/** An arm that swings while the other one holds something. */
export const columpio = (s: number, vaiven: number, alza: number, codo: number): BrazoLibre => {
  const a = alza - s * vaiven
  return {
    alza: Math.abs(a),
    hacia: a < 0 ? 165 : 12,
    codo: codo + Math.max(0, -s) * vaiven * 0.45,
    giro: 12,
  }
}

// Lying and what leads there. A held weapon comes to lie flat beside the hand.

export const BOCA_ABAJO: Pose = {
  alto: 0.125,
  cadera: [89, 0, 4],
  torso: [-2, 0, 6],
  cuello: [-4, 20, 0],
  cabeza: [-4, 44, 0],
  brazoD: {
    mano: [-0.36, 0.05, 0.66],
    en: 'suelo',
    codo: [-1, 0, 0.2],
    dedos: [0.1, 0, 1],
    arriba: [-1, 0.15, 0],
  },
  brazoI: {
    mano: [0.42, 0.05, 0.3],
    en: 'suelo',
    codo: [1, 0, 0.6],
    dedos: [0.5, 0, -0.7],
    arriba: [0, 1, 0.2],
  },
  pieD: { x: 0.17, z: -0.84, punta: 150, giro: -16, rodilla: [-0.6, 0, 1] },
  pieI: { x: 0.24, z: -0.7, punta: 150, giro: -30, rodilla: [1.4, 0.2, 0.4] },
}
export const DE_BRUCES: Pose = {
  ...BOCA_ABAJO,
  cadera: [90, 0, -5],
  torso: [-1, 0, -8],
  cuello: [-2, -18, 0],
  cabeza: [-4, -44, 0],
  brazoI: { mano: [0.26, 0.05, 0.78], en: 'suelo', codo: [1, 0, 0], dedos: [-0.3, 0, 1], arriba: [0, 1, 0] },
  pieD: { x: 0.26, z: -0.74, punta: 150, giro: -26, rodilla: [-1.4, 0.2, 0.4] },
  pieI: { x: 0.15, z: -0.84, punta: 152, giro: -12, rodilla: [0.6, 0, 1] },
}
export const BOCA_ARRIBA: Pose = {
  alto: 0.17,
  cadera: [-84, 0, 3],
  torso: [3, 0, -4],
  cuello: [10, 0, 0],
  cabeza: [4, 26, 0],
  brazoD: {
    mano: [-0.46, 0.05, -0.26],
    en: 'suelo',
    codo: [-0.6, 0.2, 0.5],
    dedos: [-0.6, 0, 0.7],
    arriba: [0.6, 0.2, 0.6],
  },
  brazoI: {
    mano: [0.44, 0.05, -0.42],
    en: 'suelo',
    codo: [0.5, 0.3, 0.6],
    dedos: [0.8, 0, 0.2],
    arriba: [0, 1, 0],
  },
  pieD: { x: 0.18, z: 0.85, y: -0.02, punta: -62, giro: 30, rodilla: [-0.4, 0, 1] },
  pieI: { x: 0.2, z: 0.7, y: -0.01, punta: -48, giro: 24, rodilla: [0.5, 0, 1] },
}

/** On one knee, hands on the way up. */
const RODILLA: Pose = {
  alto: 0.52,
  cadera: [22, 0, 0],
  torso: [30, 0, 0],
  cabeza: [-14, 0, 0],
  brazoD: { alza: 48, hacia: 16, codo: 46, giro: 10 },
  brazoI: { alza: 44, hacia: 10, codo: 52, giro: 20 },
  pieD: { x: 0.12, z: -0.32, y: 0.02, punta: 70 },
  pieI: { x: 0.13, z: 0.24 },
}

/** Shares of the time at which a person who gets up passes each stage. */
type Tiempos = [apoya: number, rodilla: number, erguido: number]

export function levantarDeCara(
  de: Pose,
  fin: Pose,
  cuadros: number,
  [a, b, c]: Tiempos = [0.3, 0.55, 0.85],
): Movimiento {
  const empuja: Pose = {
    alto: 0.45,
    cadera: [80, 0, 0],
    torso: [4, 0, 0],
    cuello: [-10, 0, 0],
    cabeza: [-12, 0, 0],
    brazoD: {
      mano: [-0.24, 0.05, 0.5],
      en: 'suelo',
      codo: [-1, 0.4, -0.6],
      dedos: [0.1, 0, 1],
      arriba: [-0.9, 0.4, 0],
    },
    brazoI: {
      mano: [0.24, 0.05, 0.5],
      en: 'suelo',
      codo: [1, 0.4, -0.6],
      dedos: [-0.1, 0, 1],
      arriba: [0, 1, 0],
    },
    pieD: { x: 0.14, z: -0.46, y: 0.02, punta: 100, rodilla: [0, 0, 1] },
    pieI: { x: 0.14, z: -0.34, y: 0.02, punta: 90, rodilla: [0.2, 0, 1] },
  }
  return una(
    [
      [0, de],
      [cuadros * a, empuja],
      [cuadros * b, RODILLA],
      [cuadros * c, sobre(fin, { torso: [12, 0, 0], cabeza: [6, 0, 0] })],
      [cuadros, fin],
    ],
    2,
  )
}

export function levantarDeEspalda(
  de: Pose,
  fin: Pose,
  cuadros: number,
  [a, b, c]: Tiempos = [0.3, 0.58, 0.86],
): Movimiento {
  const sentado: Pose = {
    alto: 0.13,
    cadera: [-34, 0, 0],
    torso: [42, 0, 0],
    cabeza: [8, 0, 0],
    brazoD: { alza: 42, hacia: 20, codo: 60 },
    brazoI: {
      mano: [0.3, 0.05, -0.2],
      en: 'suelo',
      codo: [0.7, 0.2, -0.6],
      dedos: [0.4, 0, -0.8],
      arriba: [0, 1, 0],
    },
    pieD: { x: 0.14, z: 0.5, punta: -6, rodilla: [-0.2, 1, 0.6] },
    pieI: { x: 0.14, z: 0.4, rodilla: [0.2, 1, 0.6] },
  }
  return una(
    [
      [0, de],
      [cuadros * a, sentado],
      [
        cuadros * b,
        { ...RODILLA, pieD: { x: 0.12, z: 0.1 }, pieI: { x: 0.13, z: 0.2 }, alto: 0.4, cadera: [30, 0, 0] },
      ],
      [cuadros * c, sobre(fin, { torso: [12, 0, 0], cabeza: [6, 0, 0] })],
      [cuadros, fin],
    ],
    2,
  )
}

/** The legs give way: to the knees, then forwards on the face. `golpe` is the frame at which he hits the floor. */
export function desplomarse(de: Pose, fin: Pose, cuadros: number, golpe: number): Movimiento {
  const rodillas: Pose = {
    alto: 0.5,
    cadera: [8, 0, 0],
    torso: [16, 0, 5],
    cuello: [14, 0, 0],
    cabeza: [18, 0, 0],
    brazoD: { alza: 16, hacia: 40, codo: 26 },
    brazoI: { alza: 14, hacia: 50, codo: 22 },
    pieD: { x: 0.12, z: -0.36, y: 0.02, punta: 96 },
    pieI: { x: 0.14, z: -0.33, y: 0.02, punta: 94 },
  }
  return una(
    [
      [0, de],
      [golpe * 0.16, sobre(de, { alto: 0.9, torso: [-12, 8, 6], cabeza: [-16, 0, 8] }), 'golpe'],
      [golpe * 0.55, rodillas, 'caida'],
      [golpe * 0.72, sobre(rodillas, { torso: [8, 0, 4], cabeza: [6, 0, 6] })],
      [golpe, sobre(fin, { alto: 0.13 }), 'caida'],
      [golpe + 3, sobre(fin, { alto: 0.155, torso: [-3, 0, 0] }), 'golpe'],
      [golpe + 8, fin, 'caida'],
      [cuadros, fin],
    ],
    1,
  )
}

/** Struck so hard that he goes down in one: doubled over and on the belly, or flung on the back. */
export function derribar(de: Pose, fin: Pose, cuadros: number, golpe: number, espalda: boolean): Movimiento {
  const s = espalda ? -1 : 1
  const vuela: Pose = {
    alto: 0.62,
    cadera: [44 * s, 0, 8],
    torso: espalda ? [26, 14, 0] : [22, -10, 0],
    cuello: [14, 0, 0],
    cabeza: [16, 0, 0],
    brazoD: { alza: 78, hacia: 46, codo: 30 },
    brazoI: { alza: 84, hacia: 40, codo: 26 },
    pieD: { x: 0.16, z: espalda ? 0.46 : -0.38, y: 0.08, punta: espalda ? -34 : 50 },
    pieI: { x: 0.2, z: espalda ? 0.52 : -0.28, y: 0.14, punta: espalda ? -40 : 44 },
  }
  return una(
    [
      [0, de],
      [golpe * 0.2, sobre(de, { alto: 0.93, torso: [s * 24, 10, 0], cabeza: [s * 14, 0, 0] }), 'golpe'],
      [golpe * 0.62, vuela],
      [golpe, sobre(fin, { alto: 0.13 }), 'caida'],
      [golpe + 4, sobre(fin, { alto: 0.175, torso: [-s * 5, 0, 0] }), 'golpe'],
      [golpe + 9, fin, 'caida'],
      [cuadros, fin],
    ],
    1,
  )
}

/** Hit while standing: jerks away and finds his feet. `lado` 1 turns to the left. */
export const sacudirse = (de: Pose, cuadros: number, lado: 1 | -1, fuerza = 1): Movimiento =>
  una([
    [0, de],
    [
      cuadros * 0.22,
      sobre(de, {
        alto: (de.alto ?? 0.965) - 0.07,
        torso: [-16 * fuerza, 26 * lado * fuerza, 9 * lado],
        cabeza: [14, -12 * lado, -10 * lado],
        pieD: { ...de.pieD, z: (de.pieD?.z ?? 0) + (lado > 0 ? 0.05 : -0.16) },
        pieI: { ...de.pieI, z: (de.pieI?.z ?? 0) + (lado > 0 ? -0.16 : 0.05) },
      }),
      'golpe',
    ],
    [
      cuadros * 0.5,
      sobre(de, { alto: (de.alto ?? 0.965) - 0.05, torso: [16, 8 * lado, 0], cabeza: [4, 0, 0] }),
    ],
    [cuadros, de],
  ])
