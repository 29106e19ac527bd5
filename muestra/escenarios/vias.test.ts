// Each stage can be crossed unseen in two ways; whoever walks upright where the lamps are is seen, and from afar.
import { beforeAll, describe, expect, test } from 'vitest'
import type { Bloque } from '../mundo/bloques'
import { BOMBAS } from './bombas'
import { escenario, type IdEscenario } from './index'
import { LLEGADAS } from './llegadas'
import { Recorrido } from './recorrido'
import { SALINA } from './salina'
import { RINCON } from './salina/punto'
import { TORRE } from './torre'
import { VIVERO } from './vivero'

/**
 * A place to stand, with y at the height of the feet: 0 on the road, -1.2 in the canal. Readonly,
 * since several routes share points.
 */
type Pie = readonly [x: number, y: number, z: number]

/**
 * Finds a zone's box by searching the triggers in every group of the stage; the first match wins.
 * A name that no trigger carries gives undefined, and reading its box throws, so a renamed zone
 * fails its test loudly.
 */
const zona = (id: IdEscenario, nombre: string) =>
  escenario(id)
    .zqc.grupos.flatMap(g => g.triggers)
    .find(t => t.nombre === nombre)!.caja

const BANCO: Pie = [-1.5, 1, 23.5]
/** Boxes that close the other ways. */
const CIERRA = {
  porton: [1.5, 5.5, 0, 3, -20, -17],
  desague: [-27.5, -25.5, -0.5, 1, -24, -21],
  puertaFria: [-12, -11, 0, 2, -3.6, -2],
  atajo: [-1.4, 1.4, 0, 2, -9.9, -4],
  rayos: [11, 13.6, 0, 2, 4, 6],
  camaraFria: [-18.6, -11, 0, 2, -9.4, 2],
  escalera: [-8, -6.5, 0.5, 6, -6, 3],
  caños: [-13.2, -8.9, -1, 13, -10.4, 9],
} satisfies Record<string, Bloque>

/**
 * Each row gives a start, a zone to reach and the boxes that shut the other ways. Both tower rows
 * share start and goal, and only the closed box tells them apart: without it one open route would
 * satisfy both.
 */
const VIAS: [id: IdEscenario, via: string, desde: Pie, hasta: string, cerradas: Bloque[]][] = [
  ['salina', 'up the canal and through the drain', BANCO, SALINA.zonas.alDesague, [CIERRA.porton]],
  ['salina', 'along the yard to the gate', BANCO, SALINA.zonas.alPorton, [CIERRA.desague]],
  ['bombas', 'from the gate to the switch', LLEGADAS.bombasPorton.p, BOMBAS.zonas.llave, []],
  ['bombas', 'from the drain to the pumps', LLEGADAS.bombasDesague.p, BOMBAS.zonas.parar, []],
  [
    'vivero',
    'through the cold store without a card',
    LLEGADAS.viveroSur.p,
    VIVERO.zonas.alNorte,
    [CIERRA.puertaFria, CIERRA.atajo, CIERRA.rayos],
  ],
  [
    'vivero',
    'along the beams',
    LLEGADAS.viveroSur.p,
    VIVERO.zonas.alNorte,
    [CIERRA.atajo, CIERRA.camaraFria],
  ],
  ['torre', 'up the stairs', LLEGADAS.torreSur.p, TORRE.zonas.archivo, [CIERRA.caños]],
  ['torre', 'along the pipes outside', LLEGADAS.torreSur.p, TORRE.zonas.archivo, [CIERRA.escalera]],
]

// A stage that throws while it is built fails here, before any test has run.
beforeAll(() => {
  for (const id of ['salina', 'bombas', 'vivero', 'torre'] as const) escenario(id)
})

// The second column serves only the title, hence the unused parameter.
test.each(VIAS)('%s: %s, unseen', (id, _, desde, hasta, cerradas) => {
  // Null means that no unseen way to the zone was found with these boxes shut.
  expect(new Recorrido(escenario(id), desde, cerradas).sinSerVisto(zona(id, hasta))).not.toBeNull()
})

describe('fair', () => {
  const abiertos: [via: string, Pie[]][] = [
    [
      'road',
      [
        [-7, 0, 18],
        [-7, 0, -12.5],
        [3.5, 0, -13],
        [3.5, 0, -17.6],
      ],
    ],
    [
      'yard',
      [
        [11.5, 0, 19],
        [11.5, 0, -10],
        [3.5, 0, -15],
      ],
    ],
  ]
  test.each(abiertos)('the lit %s is dangerous, and one is seen in time to act', (_, camino) => {
    // Walks on which nobody noticed come back as null and are dropped, so the count below is of
    // sightings alone.
    const vistos = new Recorrido(escenario('salina'), camino[0]!).paseos(camino).filter(d => d !== null)
    expect(vistos.length).toBeGreaterThan(16)
    // The comparison is needed, as sort without one orders numbers as text, 10 before 9. Of 17
    // values the median is at index 8; of an even count it is the upper of the middle two. So some
    // sightings may fall below the limit, but never more than half.
    vistos.sort((a, b) => a - b)
    expect(vistos[Math.floor(vistos.length / 2)]).toBeGreaterThan(6)
  })

  test('whoever wades up the canal is never seen', () => {
    const canal: Pie[] = [
      [-26.5, -1.2, 19],
      [-26.5, -1.2, -17],
    ]
    const vistos = new Recorrido(escenario('salina'), canal[0]!).paseos(canal, 1.2)
    // Compared with an empty list, so that a failure prints the values of the sightings.
    expect(vistos.filter(d => d !== null)).toEqual([])
  })

  // Common start of the three routes over the crossing, which part at its last point.
  const AL_CRUCE: Pie[] = [BANCO, [-2, 0, 20.4], [-7, 0, 17], [-7, 0, 6]]
  const { p: porche } = LLEGADAS.viveroSur
  // The last two routes mirror each other in x, so both sides of the beds are held to the same
  // measure.
  const huidas: [donde: string, id: IdEscenario, Pie[]][] = [
    ['on the road to the gate', 'salina', [BANCO, [-2, 0, 20.4], [-7, 0, 17], [-7, 0, -12.5], [3.5, 0, -13]]],
    [
      'on the way to the canal',
      'salina',
      [BANCO, [-2, 0, 20.4], [-9, 0, 20.4], [-22.6, 0, 20], [-22.6, 0, -8]],
    ],
    [
      'on the gallery',
      'bombas',
      [LLEGADAS.bombasPorton.p, [0, 0, 6], [-8.6, 0, 5.7], [-8.6, 0, -5.7], [0, 0, -5.7]],
    ],
    ['west of the beds', 'vivero', [porche, [0, 0, 13], [-3.5, 0, 12.8], [-10.2, 0, 11.6], [-10.2, 0, -3]]],
    ['east of the beds', 'vivero', [porche, [0, 0, 13], [3.5, 0, 12.8], [10.2, 0, 11.6], [10.2, 0, -3]]],
  ]
  test.each(huidas)('who is found %s, runs and hides, gets away most times', (_, id, camino) => {
    const { vistos, vivos } = new Recorrido(escenario(id), camino[0]!).huidas(camino)
    // Checked before the ratio, which would mean little with few sightings and be NaN with none.
    expect(vistos).toBeGreaterThan(7)
    // With 8 sightings 6 must be survived: 6/8 is 0.75, 5/8 only 0.625. With 10 it takes 8, since
    // 7/10 is not above the limit.
    expect(vivos / vistos).toBeGreaterThan(0.7)
  })

  const cruces: [adonde: string, Pie[]][] = [
    ['to the gate', [...AL_CRUCE, [-7, 0, -12.5], [3.5, 0, -13]]],
    ['to the yard', [...AL_CRUCE, [10.9, 0, 5.6], [11.5, 0, -10]]],
    ['to the canal', [...AL_CRUCE, [-22.6, 0, 6]]],
  ]
  test.each(cruces)('so does who is found over the crossing %s and only runs back', (_, camino) => {
    // These routes all begin at BANCO, through AL_CRUCE, so the start agrees with their first
    // point. The limits are those of the test above; what differs is aCiegas.
    const { vistos, vivos } = new Recorrido(escenario('salina'), BANCO).huidas(camino, { aCiegas: true })
    expect(vistos).toBeGreaterThan(7)
    expect(vivos / vistos).toBeGreaterThan(0.7)
  })

  // The last column is how long one must stay unfound: 15 seconds behind the gate of the works,
  // 240 in the other places.
  const quietos: [donde: string, id: IdEscenario, p: Pie, segundos: number][] = [
    ['where the game begins', 'salina', BANCO, 240],
    ['under the footbridge', 'salina', [-26.5, -1.2, 5.8], 240],
    ['behind the gate of the works', 'salina', LLEGADAS.salinaPorton.p, 15],
    ['at the drain of the works', 'salina', LLEGADAS.salinaDesague.p, 240],
    ['beyond the pump house', 'salina', RINCON, 240],
    ['inside the pump house', 'bombas', LLEGADAS.bombasPorton.p, 240],
    ['in the sump', 'bombas', LLEGADAS.bombasDesague.p, 240],
    ['before the glasshouse', 'vivero', LLEGADAS.viveroSur.p, 240],
    ['at the taped pane of its porch', 'vivero', [0, 0, 11.35], 240],
    ['in the foot of the tower', 'torre', LLEGADAS.torreSur.p, 240],
  ]
  test.each(quietos)('nobody finds who waits %s', (_, id, p, segundos) => {
    // The same place is both the start and where the wait is spent.
    expect(new Recorrido(escenario(id), p).vistoEn(p, segundos)).toBeNull()
  })
})
