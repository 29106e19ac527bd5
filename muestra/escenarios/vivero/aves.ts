// Crows sleep in the palm. Whoever walks past them upright wakes them, and the guard in the east comes to see what
// has. Who crouches passes.
import { type Libreto, no, op } from '../../guion/libreto'
import { mm } from '../../mundo/bloques'
import { type Escenario, parada } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'
import type { Malla } from '../../mundo/malla'
import { SONIDO_VIVERO } from '../../sonido/nombres'
import type { Aporte } from '../aporte'
import { VIVERO } from './nombres'

const BANDADA = 'VIVERO_BANDADA'
const GRAZNA = SONIDO_VIVERO.cuervos
/** Seconds for which the guard looks round the palm. */
const BUSCA = 40

/** Top of the palm's trunk, and its leaves: they rise by turns more and less before they hang. */
const PALMA: V3 = [6.42, 2.75, 0.72]
const HOJAS = 9

/** Where each one sits, and its heading in radians: on the backs of leaves, looking outwards. */
const SITIOS = [0, 1, 3, 4, 5, 7].map((i): readonly [V3, number] => {
  const a = (i / HOJAS) * Math.PI * 2 + (i % 2) * 0.2
  const [x, z] = [Math.cos(a), Math.sin(a)]
  return [[PALMA[0] + x * 0.7, PALMA[1] + (i % 2 ? 0.31 : 0.17), PALMA[2] + z * 0.7], Math.atan2(x, z)]
})

export const aves: Aporte = {
  nombre: 'aves',
  mundo,
  guion,
}

function mundo(e: Escenario): void {
  const modelo = e.movil(VIVERO.duermen, PALMA, m => {
    for (const [sitio, rumbo] of SITIOS) dormida(m, sitio, rumbo)
  })
  e.actor('WALL', VIVERO.duermen, PALMA, { modelo })
  e.trampa(VIVERO.zonas.aves, 2.9, 10.6, 0, 2, -3.2, 4.9)
  e.camino(VIVERO.aLasAves, [
    [3.6, 0, 4.2, parada(60, 'este', 'derecha')],
    [10, 0, 4.2, parada(60, 'oeste', 'izquierda')],
  ])
  // Three that don't sleep circle over the roof.
  e.actor('ELEVCROW', 'VIVERO_CUERVOS', [0, 0, 0], {
    opts: {
      n: [3],
      X: [GRAZNA],
      w: [0],
      p: [-9, 9.5, -6, 9, 12, 10].map(v => mm(v)),
      q: [-3, 17.4, -53, 3, 17.4, -53].map(v => mm(v)),
    },
  })
}

/** Its head under its wing. */
function dormida(m: Malla, [x, y, z]: V3, rumbo: number): void {
  const [s, c] = [Math.sin(rumbo), Math.cos(rumbo)]
  const en = (a: number, alto: number, lado = 0): V3 => [x + a * s + lado * c, y + alto, z + a * c - lado * s]
  const negro = { lados: 6, tapas: 'quemado' } as const
  m.tubo('sal_gris', en(-0.12, 0.1), en(0.02, 0.15), 0.04, { lados: 6, rb: 0.075 })
  m.tubo('sal_gris', en(0.02, 0.15), en(0.1, 0.17), 0.075, { lados: 6, rb: 0.05 })
  for (const ala of [-1, 1])
    m.tubo('quemado', en(0.03, 0.15, ala * 0.05), en(-0.17, 0.09, ala * 0.025), 0.035, {
      ...negro,
      rb: 0.012,
    })
  m.tubo('quemado', en(0.07, 0.21), en(0.13, 0.22), 0.045, { ...negro, rb: 0.03 })
  m.tubo('asiento', en(0.13, 0.215), en(0.19, 0.2), 0.014, { rb: 0.0005, lados: 4 })
  m.tubo('quemado', en(-0.12, 0.1), en(-0.27, 0.06), 0.035, { ...negro, rb: 0.02 })
}

function guion(l: Libreto): void {
  const despiertas = l.bandera('despiertas')
  const { este } = VIVERO.guardias
  l.poner(despiertas, 0)
  l.alErguirse(VIVERO.zonas.aves, () =>
    l.si(no(despiertas), () => {
      l.poner(despiertas, 1)
      l.crear(
        'ELEVCROW',
        BANDADA,
        op('n', 8),
        op('X', GRAZNA),
        op('w', 2),
        op('p', ...[1.5, 2.4, -2, 9.5, 5, 5].map(v => mm(v))),
        op('q', ...SITIOS.flatMap(([p]) => p.map(v => mm(v)))),
        // Out through the ridge, and away over the wall.
        op('y', ...[-0.5, 6.9, 4, 0.5, 7.3, 7].map(v => mm(v))),
        op('x', ...[-20, 12, 30, 20, 20, 40].map(v => mm(v))),
      )
      l.esperar(0.1, () => l.mensaje(VIVERO.duermen, 'SALIR'))
      l.sonar(SONIDO_VIVERO.despiertan)
      l.ronda(este, VIVERO.aLasAves)
      l.esperar(BUSCA, () => l.ronda(este, este))
    }),
  )
}
