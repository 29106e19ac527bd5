// The range: over the counter at boards that travel, and at men of straw behind glass.
import type { Escenario } from '../../mundo/escenario'
import { lampara, raya } from '../desvan'
import { quieto, viajero, vidrio } from './blancos'
import type { Mision } from './mision'

/** Height of a gun, and of what it is aimed at, m. */
const ALTO = 1.3
/** Lanes: how far north, how wide, how fast. */
const CARRILES = [
  { z: -0.6, x: 3.6, vel: 0.9 },
  { z: -2.4, x: 4.2, vel: 1.5 },
  { z: -4.2, x: 4.2, vel: 2.1 },
] as const
const PAJA = [-3.2, 0, 3.2] as const
const FONDO = -5.4

/** From wall to wall, between him and the lanes. */
const MOSTRADOR = { x: 5.5, z: [1.4, 2], alto: 1 } as const

/** At hip height nothing is felt: whoever runs up to it would lean on it, and fire with his back to the lanes. */
function mostrador(e: Escenario): void {
  const { x, z, alto } = MOSTRADOR
  for (let i = -x; i < x; i++) e.malla.caja('cajon', i, i + 1, 0, alto, ...z, { entera: true })
  e.pared([-x, 0, z[1]], [x, 0, z[1]], 0.5)
  e.pared([-x, alto - 0.05, z[1]], [x, alto - 0.05, z[1]], 0.2)
}

export const rango: Mision = {
  clave: 'rango',
  titulo: ['THE RANGE', 'BOARDS AND GLASS'],
  grupo: 'galeria',
  limite: 120,
  marcas: [20, 30, 70],
  bolsa: { armas: { TERVIK: 60 }, items: { SUPPR: 1 }, mano: 'TERVIK' },
  cuarto: {
    dice: {
      en: ['BOARDS TRAVEL: AIM AHEAD OF THEM.', 'FACE GLASS: IT HOLDS THREE.'],
      es: ['Apunta por delante de las tablas.', 'Frente al vidrio: aguanta tres.'],
    },
    consejo: {
      en: 'Hold {triangulo} and turn: aim · {cuadrado}: fire',
      es: 'Mantener {triangulo} y girar: apuntar · {cuadrado}: disparar',
    },
    x: [-5.5, 5.5],
    z: [-6, 6],
    inicio: [0, 0, 3.4],
    meta: [-4.2, 0, 4.6],
    llega: [
      [-2.4, 1.5, 2.6],
      [-4.2, 0.9, 4.6],
    ],
    muestra: [
      [0, 2.1, 3.6],
      [0, 1.1, -4],
    ],
    mundo(e) {
      mostrador(e)
      for (const { z, x } of CARRILES) raya(e, [-x, z], [x, z])
      lampara(e, 0, 3.8, 'frio')
      for (const x of [-3.4, 0, 3.4]) lampara(e, x, -2.6)
      lampara(e, -4.2, 4.6, 'verde')
    },
  },
  reglas: {
    blancos: { n: CARRILES.length + PAJA.length },
    meta: { aparece_al_limpiar: true },
  },
  blancos: [
    ...CARRILES.map(({ z, x, vel }, i) =>
      viajero(
        `RANGO_${i}`,
        [
          [-x, ALTO, z],
          [x, ALTO, z],
        ],
        vel,
      ),
    ),
    ...PAJA.map((x, i) => quieto(`PAJA_${i}`, [x, ALTO, FONDO], 'sala_muneco')),
    ...PAJA.map((x, i) => vidrio(`VIDRIO_${i}`, [x, ALTO, FONDO + 0.7], 1.6, 1.8)),
  ],
}
