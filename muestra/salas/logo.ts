// The sign of a failed room: a wide open eye over the word, and below the answers still water that ends in the dark.
import type { Paquete } from '../paquete'
import { anchoTiza, type Segmento, type Tiza, trazar } from './letras'

const MEDIO = 160
const LETRA: Tiza = { w: 24, h: 32, paso: 33, pluma: 1 }
const Y = 72
const OJO = { y: 44, w: 34, h: 13, iris: 7 } as const
const ORILLA = 158

/** A line through points on a curve, `n` pieces long. */
const curva = (n: number, en: (t: number) => readonly [number, number]): Segmento[] =>
  Array.from({ length: n }, (_, i) => [...en(i / n), ...en((i + 1) / n)] as const)

function ojo(): Segmento[] {
  const parpado = (lado: number) =>
    curva(5, t => [MEDIO + OJO.w * (2 * t - 1), OJO.y + lado * OJO.h * Math.sin(Math.PI * t)])
  const iris = curva(6, t => [
    MEDIO + OJO.iris * Math.cos(2 * Math.PI * t),
    OJO.y + OJO.iris * Math.sin(2 * Math.PI * t),
  ])
  const rayos = [-2, -1, 0, 1, 2].map((n): Segmento => {
    const a = n * 0.42
    const en = (r: number) => [MEDIO + 1.6 * r * Math.sin(a), OJO.y - r * Math.cos(a)] as const
    return [...en(OJO.h + 5), ...en(OJO.h + 12)]
  })
  return [...parpado(-1), ...parpado(1), ...iris, ...rayos]
}

/** From the middle outwards; the engine lets the last line and the last but two end in the dark. */
function orilla(): Segmento[] {
  const tramo = (lado: number, n: number): Segmento => [
    MEDIO + lado * (4 + n * 32),
    ORILLA,
    MEDIO + lado * (30 + n * 32 + (n === 3 ? 20 : 0)),
    ORILLA,
  ]
  const orden = [
    [-1, 0],
    [1, 0],
    [-1, 1],
    [1, 1],
    [1, 2],
    [-1, 3],
    [-1, 2],
    [1, 3],
  ] as const
  // The eye looks back out of the water.
  const ondas = [10, 18, 25].map(
    (y, n): Segmento => [MEDIO - 44 + 14 * n, ORILLA + y, MEDIO + 44 - 14 * n, ORILLA + y],
  )
  return [...ondas, ...orden.map(([lado, n]) => tramo(lado, n))]
}

export function logo(p: Paquete): void {
  const palabra = 'FAILED'
  const letras = trazar(palabra, LETRA, MEDIO - anchoTiza(palabra, LETRA) / 2, Y)
  const lineas = [...ojo(), ...letras, ...orilla()]
  p.json('vr/comun/vrover.json', { lineas: lineas.flat().map(Math.round) })
}
