// The animations that props use, written as programs and packed into the bytes that `anime.ts` runs.
import { CUADROS_HUMO } from './humo'
import type { DefAnime } from './tipos'

type Pasos = readonly number[]

const palabra = (n: number): Pasos => [(n >> 8) & 0xff, n & 0xff]
const palabras = (op: number, n: readonly number[]): Pasos => [op, ...n.flatMap(palabra)]

/** Next frame, random frame. */
const SIGUE: Pasos = [1, 0xff]
const AZAR: Pasos = [1, 0xfe]
const espera = (ticks: number): Pasos => palabras(2, [ticks])
const mueve = (...mm: [number, number, number]): Pasos => palabras(4, mm)
const tinte = (...rgb: [number, number, number]): Pasos => [8, ...rgb.map(c => c & 0xff)]
const crece = (ancho: number, alto = ancho): Pasos => palabras(10, [ancho, alto])
const veces = (n: number, ...cuerpo: Pasos[]): Pasos => [...palabras(12, [n]), ...cuerpo.flat(), 13]
const FIN: Pasos = [15]

/** Length of the code, number of scripts, where each begins, the scripts. */
export function armar(...guiones: Pasos[][]): Uint8Array {
  const codigos = guiones.map(g => g.flat())
  const donde: number[] = []
  let en = 3 + 2 * codigos.length
  for (const c of codigos) {
    donde.push(en)
    en += c.length
  }
  const largo = codigos.reduce((n, c) => n + c.length, 0)
  return Uint8Array.from([
    ...palabra(largo),
    codigos.length,
    ...donde.flatMap(n => palabra(n)),
    ...codigos.flat(),
  ])
}

const humo = (amb: number, lado: number, v: number, ...guiones: Pasos[][]): DefAnime => ({
  tex: 'smoke',
  dev: CUADROS_HUMO,
  nAnime: 30,
  amb,
  size: [lado, lado],
  v,
  script: armar(...guiones),
})

const sube = [mueve(0, 150, 0), crece(300)]

/** Heavy black puffs that rise. */
export const ANIME_HUMO_NEGRO = humo(2, 1000, 32, [
  AZAR,
  veces(7, ...sube, espera(1), ...sube, espera(1), ...sube, SIGUE, tinte(-4, -4, -4), espera(1)),
  FIN,
])

/** A thread of smoke from a broken screen. */
export const ANIME_PANEL = humo(1, 100, 80, [
  AZAR,
  veces(4, SIGUE, crece(10), espera(1)),
  veces(32, SIGUE, mueve(0, 20, 0), espera(1)),
  veces(47, tinte(-1, -1, -1), SIGUE, crece(10), espera(1)),
  FIN,
])

const chamusca = (inicio: number, ancho: number, alto: number): Pasos[] => [
  inicio ? crece(inicio) : [],
  AZAR,
  veces(7, espera(1), crece(ancho, alto), SIGUE, espera(1)),
  veces(7, SIGUE, espera(1), SIGUE, tinte(-1, -1, -1), espera(1)),
  FIN,
]
/** Smoke where current has burnt something, in four sizes. */
export const ANIME_SMOKE_LN1 = humo(
  2,
  500,
  16,
  chamusca(0, 50, 50),
  chamusca(500, 100, 100),
  chamusca(1000, 200, 100),
  chamusca(2000, 400, 400),
)

const vapor = (color: Pasos, apaga: Pasos): Pasos[] => [
  color,
  veces(5, SIGUE, crece(50), espera(1)),
  veces(10, SIGUE, crece(100), apaga, espera(1)),
  FIN,
]
/** Steam from a pipe: white, and in three colours. */
export const ANIME_VAPOR = humo(
  1,
  300,
  128,
  vapor([], tinte(-12, -12, -12)),
  vapor(tinte(0, -64, -64), tinte(-12, -6, -6)),
  vapor(tinte(-32, 0, -32), tinte(-9, -12, -9)),
  vapor(tinte(-32, -32, 0), tinte(-9, -9, -12)),
)

export const ANIME_GRUA_A = humo(2, 1500, 64, [
  AZAR,
  veces(7, crece(200), SIGUE, tinte(-8, -8, -8), espera(1)),
  FIN,
])

/** The second one is the smoke of something that falls into molten metal: it begins with a flash. */
export const ANIME_GRUA_B = humo(
  1,
  800,
  64,
  [AZAR, veces(7, crece(300), SIGUE, tinte(-8, -8, -8), espera(1)), FIN],
  [
    AZAR,
    crece(500),
    tinte(-66, -66, -66),
    espera(1),
    veces(15, crece(200), SIGUE, tinte(-16, -16, -16), espera(1)),
    FIN,
  ],
)
