// What the catalogue's title shows to nobody: somebody at the range, and somebody in a hurry.
import { PAD } from '../../../visor/comun/equipo'
import type { PasoPad } from '../../guion/pad'
import { minuto } from './minuto'
import type { Mision } from './mision'
import { rango } from './rango'

const { ARRIBA, ABAJO, IZQ, DER, CUA } = PAD

const tiros = (n: number, cada: number): PasoPad[] =>
  Array.from({ length: n }, (): PasoPad[] => [
    [CUA, 3],
    [0, cada - 3],
  ]).flat()

/** Turns that way, and fires. */
const hacia = (lado: number, n: number, cada: number): PasoPad[] => [[lado, 6], [0, 4], ...tiros(n, cada)]

const DEMOSTRACIONES: readonly (readonly [Mision, PasoPad[]])[] = [
  [
    rango,
    [
      [0, 20],
      ...hacia(ARRIBA, 6, 14),
      [IZQ, 26],
      ...hacia(ARRIBA, 8, 14),
      [DER, 52],
      ...hacia(ARRIBA, 8, 14),
      [IZQ, 14],
      ...hacia(ARRIBA, 8, 18),
    ],
  ],
  [
    minuto,
    [[0, 15], ...[ARRIBA, DER, ABAJO, IZQ, ARRIBA, IZQ, ABAJO, DER].flatMap(lado => hacia(lado, 7, 9))],
  ],
]

/** By mission, as the title plays them one after the other. */
export const demostraciones = () =>
  DEMOSTRACIONES.map(([{ clave }, pasos]) => ({ clave, st: `vr_${clave}`, pasos }))
