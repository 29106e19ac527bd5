// The valley's harvest figure: a clockwork scarecrow with a painted face, brass buttons and braids of straw, whom one
// photographs in the loft. Writes her models and poses, and answers what a session's record says of her.
import type { DatosPelo } from '../../visor/foto_pelo'
import type { Paquete } from '../paquete'
import { lienzo } from '../personajes/formas'
import { Pieza } from '../personajes/piel'
import { png } from '../png'
import { type Color, rampa } from '../texturas/pintar'
import { aro, boca, cara, craneo, ojo } from './figura_cara'
import { hacerPose } from './figura_claves'
import { botones, corona, cuerpo, llave } from './figura_cuerpo'
import { cuerpoGlb, LLAVE, reposo, rigidaGlb, suyo } from './figura_esqueleto'
import { mano } from './figura_manos'
import { dosTrenzas, trenzaLarga } from './figura_pelo'
import { BOCAS, GESTOS, MANOS, POSES } from './figura_poses'

const CARPETA = 'vr/foto/figura'
const modelo = (nombre: string) => `${CARPETA}/${nombre}.glb`

/** Her head and hands by number. */
const [CABEZA, MANO_D, MANO_I] = [6, 4, 9].map(suyo)
const TORSO = 1

/** Keys of the groups whose pieces change shape together. */
const GRUPO = { cara: 0xba38, boca: 0xb7d9, manoD: 0x6b49, manoI: 0xa344 } as const

interface Cambiante {
  nombre: string
  hueso: number
  grupo: number
  /** The first one is how she is modelled. */
  formas: Pieza[][]
}

const CAMBIANTES = (): Cambiante[] => [
  { nombre: 'cara', hueso: CABEZA, grupo: GRUPO.cara, formas: GESTOS.map(cara) },
  { nombre: 'boca', hueso: CABEZA, grupo: GRUPO.boca, formas: BOCAS.map(b => [boca(b)]) },
  { nombre: 'mano_d', hueso: MANO_D, grupo: GRUPO.manoD, formas: MANOS.map(m => [mano(0, m)]) },
  { nombre: 'mano_i', hueso: MANO_I, grupo: GRUPO.manoI, formas: MANOS.map(m => [mano(1, m)]) },
]

const clave = (i: number) => i.toString(16).padStart(4, '0')

/** Other shapes are read for their vertices alone. */
const SIN_PINTAR = lienzo('figura_lisa', [4, 4], [rampa([128, 128, 128], [128, 128, 128])], () => 0)

// ---- what shines

/** A round picture of the lamps about her, by the way in which a surface looks. */
function reflejo(
  luces: readonly (readonly [x: number, y: number, ancho: number, c: Color])[],
  fondo: (y: number) => Color,
) {
  const lado = 64
  const medio = (lado - 1) >> 1
  const px = new Uint8Array(lado * lado * 4)
  for (let j = 0; j < lado; j++)
    for (let i = 0; i < lado; i++) {
      const [x, y] = [(medio - i) / (medio - 1), (medio - j) / (medio - 1)]
      const suma = fondo(y).slice()
      for (const [lx, ly, ancho, c] of luces) {
        const k = Math.exp(-(((x - lx) ** 2 + (y - ly) ** 2) / ancho ** 2))
        for (let e = 0; e < 3; e++) suma[e] += c[e] * k
      }
      px.set([...suma.map(v => Math.min(255, Math.round(v / 8) * 8)), 255], (j * lado + i) * 4)
    }
  return png(lado, lado, px)
}

const BRILLOS = {
  /** Lamps in brass, with the dark floor's edge across. */
  laton: reflejo(
    [
      [-0.35, 0.5, 0.2, [255, 226, 170]],
      [0.5, 0.42, 0.14, [220, 180, 120]],
      [0.1, -0.7, 0.3, [70, 36, 10]],
    ],
    y => (y > 0.05 ? [46 * y, 34 * y, 16 * y] : [0, 0, 0]),
  ),
  /** A window's worth of light on varnish. */
  laca: reflejo(
    [
      [-0.3, 0.42, 0.16, [255, 250, 236]],
      [0.42, 0.36, 0.1, [190, 170, 140]],
      [0, 0.9, 0.3, [90, 90, 100]],
    ],
    () => [0, 0, 0],
  ),
} as const

/** Source objects: what shines, and what doesn't. */
const [MATE, BRILLA] = [0, 1]
const mapaDe = (objeto: number, p: Pieza): number[] => p.huesos.map((_, i) => objeto * 256 + (i & 255))

function envmap() {
  const brillo = (pieza: string, png: keyof typeof BRILLOS, abr: number, mapa: number[][]) => ({
    pieza,
    textura: { png: `${CARPETA}/${png}.png`, abr },
    objetos: [BRILLA],
    mapa,
  })
  const [mascara, ...mate] = cara(GESTOS[0])
  return [
    brillo('figura_botones', 'laton', 1, [mapaDe(BRILLA, botones())]),
    brillo('figura_llave', 'laton', 1, [mapaDe(BRILLA, llave(reposo(LLAVE)))]),
    brillo('figura_cara', 'laca', 3, [mapaDe(BRILLA, mascara), ...mate.map(p => mapaDe(MATE, p))]),
  ]
}

/** The dark on the floor below her, which goes where she goes. */
function sombra(): Pieza {
  const lado = 64
  const px = new Uint8Array(lado * lado * 4)
  for (let i = 0; i < lado * lado; i++) {
    const r = Math.hypot((i % lado) - 31.5, Math.floor(i / lado) - 31.5) / 32
    px[i * 4 + 3] = r < 1 ? Math.round(190 * (1 - r) ** 0.8) : 0
  }
  const p = new Pieza({ nombre: 'figura_sombra.pcx', png: png(lado, lado, px), transparencia: 't0' })
  const r = 0.46
  const v = [
    [-1, 1],
    [1, 1],
    [1, -1],
    [-1, -1],
  ].map(([x, z]) => p.vertice([x * r, 0.016, z * r + 0.05], (x + 1) / 2, (z + 1) / 2, 0))
  p.cuadro(v[0], v[1], v[2], v[3])
  return p
}

// ---- what she knows

/** Pose numbers by what they are. */
const P = {
  reposo: 0,
  saludo: 1,
  reverencia: 2,
  cuarto: 3,
  siembra: 4,
  cruz: 5,
  secreto: 6,
  vuelta: 7,
  baile: 8,
} as const

/** `trenzas`: two short braids. `cadena`: a long one that swings, for which she turns more. */
const PEINADOS = {
  trenzas: {
    pelo: dosTrenzas,
    sabe: [P.saludo, P.reverencia, P.siembra, P.cuarto, P.cruz],
    aprende: [P.secreto, P.vuelta, P.baile],
  },
  cadena: {
    pelo: trenzaLarga,
    sabe: [P.siembra, P.vuelta, P.cruz, P.cuarto, P.saludo],
    aprende: [P.baile, P.reverencia, P.secreto],
  },
} as const
export type Peinado = keyof typeof PEINADOS

/** First in this order, then one of all of them at a time. */
const poses = (orden: readonly number[]) => ({
  arreglo: orden,
  poses: { ...Object.fromEntries(orden.map(n => [n, n])), 0: [P.reposo, ...orden] },
})

/** Cleared missions for each pose that she learns. */
const POR_POSE = 2

// ---- into the pack

export function escribirFigura(p: Paquete): void {
  p.escribir(modelo('cuerpo'), cuerpoGlb('figura', [...cuerpo(), craneo(), ...corona(aro)]))
  const rigida = (nombre: string, hueso: number, piezas: Pieza[]) =>
    p.escribir(modelo(nombre), rigidaGlb(`figura_${nombre}`, piezas, { en: reposo(hueso) }))
  for (const { nombre, hueso, formas } of CAMBIANTES()) {
    rigida(nombre, hueso, formas[0])
    formas.forEach((forma, i) => {
      const glb = rigidaGlb(`figura_${nombre}`, forma, { en: reposo(hueso), con: SIN_PINTAR })
      p.escribir(modelo(`${nombre}_${clave(i)}`), glb)
    })
  }
  rigida('ojo_i', CABEZA, [ojo(1)])
  rigida('ojo_d', CABEZA, [ojo(-1)])
  rigida('botones', TORSO, [botones()])
  rigida('llave', LLAVE, [llave(reposo(LLAVE))])
  p.escribir(modelo('sombra'), rigidaGlb('figura_sombra', [sombra()]))
  for (const [nombre, { pelo }] of Object.entries(PEINADOS)) p.escribir(modelo(`pelo_${nombre}`), pelo().glb)
  for (const [nombre, datos] of Object.entries(BRILLOS)) p.escribir(`${CARPETA}/${nombre}.png`, datos)
  p.json(`${CARPETA}/poses.json`, POSES.map(hacerPose))
}

const muneca = () => ({
  movs: `${CARPETA}/poses.json`,
  cuerpo: modelo('cuerpo'),
  piezas: [
    ...CAMBIANTES().map(({ nombre, hueso, grupo, formas }) => ({
      modelo: modelo(nombre),
      hueso,
      hash: `figura_${nombre}`,
      variantes: Object.fromEntries(formas.map((_, i) => [clave(i), modelo(`${nombre}_${clave(i)}`)])),
      mensaje: grupo,
    })),
    { modelo: modelo('ojo_i'), hueso: CABEZA, hash: 'figura_ojo_i', nombre: 'ojo_i' },
    { modelo: modelo('ojo_d'), hueso: CABEZA, hash: 'figura_ojo_d', nombre: 'ojo_d' },
    { modelo: modelo('botones'), hueso: TORSO, hash: 'figura_botones' },
    { modelo: modelo('llave'), hueso: LLAVE, hash: 'figura_llave' },
  ],
  sueltos: [{ modelo: modelo('sombra'), tipo: 'banco' }],
  p: [0, 0, 0],
  d: [0, 0, 0],
  eventos: Object.fromEntries(POSES.map((p, i) => [i, p.eventos])),
  sonidos: Object.fromEntries(POSES.map((p, i) => [i, p.sonidos])),
})

/** Her part of a session's record. */
export function figura(peinado: Peinado) {
  const { pelo: hacer, sabe, aprende } = PEINADOS[peinado]
  const pelo: DatosPelo = { ...hacer().datos, modelo: modelo(`pelo_${peinado}`) }
  return {
    muneca: muneca(),
    pelo,
    envmap: envmap(),
    luz: {
      main: [
        [0.45, -0.72, -0.6],
        [255, 222, 176],
      ],
      amb: [70, 64, 76],
    },
    ...poses(sabe),
    // What she has learnt last comes first.
    categorias: aprende.map((_, i) => ({
      desde: (i + 1) * POR_POSE,
      foto: poses([...aprende.slice(0, i + 1).reverse(), ...sabe]),
    })),
  }
}
