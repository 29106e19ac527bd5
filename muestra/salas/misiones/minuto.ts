// A minute: whatever is hit comes back, and each hit counts.
import { cajones, lampara, raya } from '../desvan'
import { quieto, viajero } from './blancos'
import type { Mision } from './mision'

/**
 * Height of the middle of the moving boards and of the two standing figures alike.
 */
const ALTO = 1.3
/** Two rings of boards round the middle, against each other. */
const VUELTAS = [
  { r: 3, vel: 1.4, n: 3, sentido: 1 },
  { r: 4.7, vel: 2.2, n: 3, sentido: -1 },
] as const
/**
 * Eight corners put one every 45 degrees.
 */
const LADOS = 8

/** The corners of a ring, beginning at one of them. */
const aro = (r: number, sentido: number, desde: number) =>
  Array.from({ length: LADOS }, (_, i) => {
    // `desde` is a fraction of a whole turn and a `sentido` of -1 runs the corners backwards. With
    // r 3 and `desde` 1/3 the first angle is 120 degrees, which gives x 2.6 and z -1.5.
    const a = (desde + (sentido * i) / LADOS) * Math.PI * 2
    return [r * Math.sin(a), ALTO, r * Math.cos(a)] as const
  })

/**
 * Results are points, so `marcas` falls from 55 to 28 where timed missions rise. The minute is not
 * in `limite` but in `vr2`, already in ticks: 1800 at 30 a second.
 */
export const minuto: Mision = {
  clave: 'minuto',
  titulo: ['SIXTY SECONDS', 'AS MANY AS YOU CAN'],
  grupo: 'galeria',
  tras: ['rango'],
  puntos: true,
  marcas: [55, 40, 28],
  bolsa: { armas: { BRANNOC: 400 }, mano: 'BRANNOC' },
  cuarto: {
    dice: {
      en: ['THEY COME BACK. SO DO YOU.', 'TWENTY AT LEAST, IN A MINUTE.'],
      es: ['Ellas vuelven. Tú también.', 'Veinte por lo menos, en un minuto.'],
    },
    consejo: {
      en: 'Hold {triangulo} and turn: aim · {cuadrado}: fire',
      es: 'Mantener {triangulo} y girar: apuntar · {cuadrado}: disparar',
    },
    x: [-6, 6],
    z: [-6, 6],
    inicio: [0, 0, 0],
    meta: [0, 0, 0],
    llega: [
      [2.4, 1.8, 2.6],
      [0, 0.9, 0],
    ],
    muestra: [
      [2.8, 2.2, 4.3],
      [-0.8, 0.9, -1.6],
    ],
    // The crates' outer corners lie 2.26 from the middle and the inner ring's sides come no nearer
    // than 2.77, so the boards pass outside them.
    mundo(e) {
      for (const [x, z] of [
        [-1.6, -1.6],
        [1.1, -1.6],
        [-1.6, 1.1],
        [1.1, 1.1],
      ] as const)
        cajones(e, x, x + 0.5, z, z + 0.5, 0.9)
      // `aro` doesn't repeat its first corner, so [0, r] is added to close the line on the floor.
      for (const { r } of VUELTAS) raya(e, ...aro(r, 1, 0).map(p => [p[0], p[2]] as const), [0, r])
      lampara(e, 0, 0, 'frio')
      for (const x of [-4, 4]) for (const z of [-4, 4]) lampara(e, x, z)
    },
  },
  reglas: { vr2: { limite: 1800, minimo: 20 }, visto_falla: false },
  blancos: [
    ...VUELTAS.flatMap(({ r, vel, n, sentido }, v) =>
      Array.from({ length: n }, (_, i) => viajero(`M${v}_${i}`, aro(r, sentido, i / n), vel, 2)),
    ),
    ...[-5.4, 5.4].map((x, i) => quieto(`MP_${i}`, [x, ALTO, x], 'sala_muneco', 3)),
  ],
}
