// The salt works by night. The player comes over the bank in the south and sees it all: pans and brine
// ponds between dykes, a yard with two sheds on piers in the east, a deep canal in the west, and at the far
// end the pump house with its lit gate. Two ways lead there unseen: wading up the canal to the old drain,
// or crawling under the sheds and along the great pipe to the gate.
//
// x grows to the east, z to the south; the dykes are at height 0.
import type { Bloque } from '../mundo/bloques'
import { noche } from '../mundo/cielo'
import { Escenario, parada, RUMBO } from '../mundo/escenario'
import { puerta } from '../mundo/mecanismos'
import { goteo, nubes } from '../mundo/nubes'
import {
  barriles,
  bolsas,
  cano,
  enPared,
  escaleraDeMano,
  farol,
  foco,
  pila,
  torre,
  valvula,
} from '../mundo/utileria'
import { LLEGADAS } from './llegadas'

export const SALINA = {
  porton: 'SALINA_PORTON',
  /** Lamp over the gate: it turns while the gate is barred. */
  baliza: 'SALINA_BALIZA',
  reflectorOeste: 'SALINA_LUZ_O',
  reflectorEste: 'SALINA_LUZ_E',
  canal: 'SALINA_CANAL',
  pasos: 'SALINA_PASOS',
  /** Prints that the player leaves in the white pans. */
  huellas: 'SALINA_HUELLAS',
  guardias: {
    dique: 'SALINA_G1',
    cruce: 'SALINA_G2',
    camino: 'SALINA_G3',
    patio: 'SALINA_G4',
    porton: 'SALINA_G5',
    orilla: 'SALINA_G6',
  },
  /** Trap boxes. */
  zonas: {
    mirador: 'sal_mirador',
    cruce: 'sal_cruce',
    puente: 'sal_puente',
    galpon: 'sal_galpon',
    secreto: 'sal_secreto',
    alPorton: 'sal_porton',
    alDesague: 'sal_desague',
    /** Foot and head of the ladder to the roof of the old drain. */
    escalera: 'sal_escalera',
    techo: 'sal_techo',
  },
} as const

/** Where the ladder stands: feet of whoever begins to climb. */
export const ESCALERA = { x: -28.4, z: -21.05, abajo: 0.2, arriba: 3.2 } as const

type T = readonly [number, number]

export function salina(): Escenario {
  const e = new Escenario('salina', {
    cielo: {
      luna: [0.8, -0.57, 0.16],
      colorLuna: [0.34, 0.45, 0.7],
      abierto: [0.05, 0.068, 0.12],
      cerrado: [0.03, 0.034, 0.05],
    },
    fondo: [8, 12, 26],
    ambiente: [62, 74, 104],
  })
  suelo(e)
  banco(e)
  canal(e)
  estanques(e)
  patio(e)
  casaDeBombas(e)
  gente(e)
  noche(e, [0, 0], 2700)
  nubes(e)
  goteo(e, 'SALINA_ONDAS1', [-15, -0.15, 13.5], { cada: 1.7, ancho: 4.5 })
  goteo(e, 'SALINA_ONDAS2', [1.8, -0.15, -2.6], { cada: 1.9, ancho: 4.5 })
  vistas(e)
  return e
}

function suelo(e: Escenario): void {
  e.solido(
    [
      [-31, 31],
      [-2.4, 0],
      [-27, 27],
    ],
    'sal_gris',
  )
  // The wall round the works, with wire on top.
  const muro = 'hormigon'
  e.solido(
    [
      [-31, -30.4],
      [0, 2.6],
      [-27, 27],
    ],
    muro,
  )
  e.solido(
    [
      [30.4, 31],
      [0, 2.6],
      [-27, 27],
    ],
    muro,
  )
  e.solido(
    [
      [-31, 31],
      [0, 2.6],
      [26.4, 27],
    ],
    muro,
  )
  e.solido(
    [
      [-31, 31],
      [0, 2.6],
      [-27, -26.4],
    ],
    muro,
  )
  const alto = (a: [number, number], b: [number, number]) =>
    e.reja('alambrado', [a[0], 2.6, a[1]], [b[0], 2.6, b[1]], 1, { sinPared: true })
  alto([-30.7, 26.7], [30.7, 26.7])
  alto([-30.7, -26.7], [-30.7, 26.7])
  alto([30.7, 26.7], [30.7, -26.7])
  // Roads of gravel between the ponds.
  for (const b of [
    [
      [-9, -5],
      [8, 22],
    ],
    [
      [-9, -5],
      [-9, 4],
    ],
    [
      [-22, 10],
      [4.6, 7.4],
    ],
    [
      [-22, 28],
      [-16, -10],
    ],
    [
      [24, 28],
      [-10, 20],
    ],
    [
      [10.6, 24],
      [3, 6],
    ],
  ] as [T, T][])
    e.solido([b[0], [-0.4, 0.02], b[1]], 'ripio')
}

/** The bank in the south, from which one looks over everything. */
function banco(e: Escenario): void {
  e.solido(
    [
      [-9, 7],
      [0, 1],
      [22.4, 26.4],
    ],
    'tierra',
  )
  e.solido(
    [
      [-9, -3.6],
      [1, 1.8],
      [22.4, 22.8],
    ],
    'hormigon',
  )
  e.solido(
    [
      [-0.4, 7],
      [1, 1.8],
      [22.4, 22.8],
    ],
    'hormigon',
  )
  e.escalera(
    [
      [-3.6, -0.4],
      [20.9, 22.4],
    ],
    0,
    1,
    'z',
    1,
    'hormigon',
  )
  e.solido(
    [
      [4, 5],
      [1, 2],
      [24, 25],
    ],
    'cajon',
  )
  e.solido(
    [
      [5, 6],
      [1, 2],
      [24, 25],
    ],
    'cajon',
  )
  e.solido(
    [
      [4.5, 5.5],
      [2, 3],
      [24, 25],
    ],
    'cajon_verde',
  )
  bolsas(e, -7.6, 24, 1, 4)
  enPared(e, 'cartel_salobre', [-5, 1.5, 26.4], 'norte', 1.8, 0.9)
  e.trampa(SALINA.zonas.mirador, [
    [-9, 7],
    [1, 3],
    [22.4, 26.4],
  ])
  e.inicio([-2, 1, 24.6], RUMBO.norte)
}

/** Deep enough to wade; a footbridge crosses it to the forgotten bank. */
function canal(e: Escenario): void {
  const x: T = [-28, -25]
  e.hueco([x, [-1.2, 0], [-20, 21]], 'salmuera')
  e.escalera([x, [19.2, 21]], -1.2, 0, 'z', 1, 'hormigon')
  e.escalera([x, [-20, -18.2]], -1.2, 0, 'z', -1, 'hormigon')
  e.agua(SALINA.canal, [x, [-1.2, -0.07], [-20, 21]])
  for (const [a, b] of [
    [-28.25, -28],
    [-25, -24.75],
  ] as T[])
    e.solido(
      [
        [a, b],
        [-0.1, 0.12],
        [-18, 19],
      ],
      'hormigon',
    )
  // The bridge: three steps up, planks, three steps down.
  e.escalera(
    [
      [-24.9, -24],
      [5, 6.6],
    ],
    0,
    0.6,
    'x',
    -1,
    'madera',
  )
  e.escalera(
    [
      [-29, -28.1],
      [5, 6.6],
    ],
    0,
    0.6,
    'x',
    1,
    'madera',
  )
  e.solido(
    [
      [-28.1, -24.9],
      [0.45, 0.6],
      [5, 6.6],
    ],
    'madera',
  )
  for (const z of [5, 6.6]) e.reja('baranda', [-28.1, 0.6, z], [-24.9, 0.6, z], 1)
  e.trampa(SALINA.zonas.puente, [
    [-28, -25],
    [-1.2, 0.4],
    [4, 7.6],
  ])
  // What somebody hid there.
  e.solido(
    [
      [-30, -29],
      [0, 1],
      [8, 9],
    ],
    'cajon_verde',
  )
  barriles(e, [
    [-29.6, 3.6],
    [-29.8, 4.4],
    [-29.1, 3.9],
  ])
  e.trampa(SALINA.zonas.secreto, [
    [-30.4, -28.3],
    [0, 2],
    [9, 12],
  ])
  // The old drain: low, dark, and with a green lamp, because it is safe.
  e.solido(
    [
      [-30.4, -23],
      [0, 3.2],
      [-26.4, -21.4],
    ],
    'ladrillo',
  )
  subida(e)
  const boca: Bloque = [
    [-27, -26.05],
    [0, 0.7],
    [-25.4, -21.4],
  ]
  e.hueco(boca, 'ducto')
  e.ducto(boca)
  foco(e, [-25.4, 1.3, -21.4], 'sur', 'verde', { fuerza: 0.9, alcance: 5, tam: 0.2 })
  cano(
    e,
    [
      [-24, 0, -21.1],
      [-24, 3.6, -21.1],
      [-24, 3.6, -23],
    ],
    0.14,
    { tex: 'cano_verde' },
  )
  e.salida(
    SALINA.zonas.alDesague,
    [
      [-27, -26.05],
      [0, 0.7],
      [-25.4, -23.6],
    ],
    'bombas',
    LLEGADAS.bombasDesague,
  )
  e.solido(
    [
      [-23.8, -22.8],
      [0, 1],
      [-20, -19],
    ],
    'cajon',
  )
  // Mooring posts and sluice boards along the water.
  for (const z of [-12, -4, 2, 12, 17]) {
    e.malla.tubo('tablones', [-25.2, -0.9, z], [-25.2, 0.5, z], 0.09, { lados: 6, tapas: 'tablones' })
    e.malla.tubo('tablones', [-27.8, -0.9, z + 1.3], [-27.8, 0.4, z + 1.3], 0.09, {
      lados: 6,
      tapas: 'tablones',
    })
  }
}

/** A ladder to the drain's roof: from there one sees all the rounds. */
function subida(e: Escenario): void {
  const { x, abajo, arriba } = ESCALERA
  const pared = -21.4
  const ancho: T = [x - 0.6, x + 0.6]
  e.solido([ancho, [0, abajo], [pared, pared + 0.9]], 'hormigon')
  escaleraDeMano(e, [x, abajo, pared], arriba - abajo + 0.9)
  foco(e, [x + 1, 2.5, pared], 'sur', 'frio', { fuerza: 0.9, alcance: 4.5, tam: 0.2 })
  // The works' wall is lower than the roof: nobody climbs out that way.
  e.solido(
    [
      [-30.4, -30.1],
      [arriba, arriba + 1.1],
      [-26.4, pared],
    ],
    'hormigon',
  )
  e.solido(
    [
      [-30.1, -23],
      [arriba, arriba + 1.1],
      [-26.4, -26.1],
    ],
    'hormigon',
  )
  e.trampa(SALINA.zonas.escalera, [ancho, [0, 2], [pared, pared + 0.9]])
  e.trampa(SALINA.zonas.techo, [ancho, [arriba, arriba + 2], [pared - 1.1, pared]])
}

/** A pan or pond with a lip of planks; deeper ones hold brine. */
function estanque(e: Escenario, x: T, z: T, que: 'salmuera' | 'salar'): void {
  const hondo = que === 'salmuera' ? 0.4 : 0.2
  e.hueco([x, [-hondo, 0.05], z], que)
  for (const b of [
    [
      [x[0] - 0.25, x[0]],
      [z[0] - 0.25, z[1] + 0.25],
    ],
    [
      [x[1], x[1] + 0.25],
      [z[0] - 0.25, z[1] + 0.25],
    ],
    [x, [z[0] - 0.25, z[0]]],
    [x, [z[1], z[1] + 0.25]],
  ] as [T, T][])
    e.solido([b[0], [-0.3, 0.1], b[1]], 'madera')
  // As high as the point by which the rules place a standing man.
  const alto: T = [-hondo, 1.2]
  if (que === 'salmuera') {
    e.superficie('agua', x, -0.15, z)
    e.trampa('pool', [x, alto, z])
  } else e.trampa('asiato', [x, alto, z])
}

function estanques(e: Escenario): void {
  // From the dykes between the pans guards see the prints in the salt, too.
  e.trampa('poolato', [
    [-24, 11],
    [-0.5, 1.5],
    [-12, 22],
  ])
  estanque(e, [-21, -9.6], [8.4, 19], 'salmuera')
  estanque(e, [-4.4, 8], [8.4, 19], 'salar')
  estanque(e, [-21, -9.6], [-9, 3.6], 'salar')
  estanque(e, [-4.4, 8], [-9, 3.6], 'salmuera')
  // Raked heaps: cover across the white pans.
  pila(e, 1.2, 15.6, 1.7, 1.9, -0.2)
  pila(e, 5, 12, 1.9, 2.2, -0.2)
  pila(e, -1.6, 11, 1.5, 1.6, -0.2)
  pila(e, -13, -0.6, 1.7, 1.9, -0.2)
  pila(e, -17.6, -5.4, 2, 2.3, -0.2)
  pila(e, -12.4, -6.6, 1.4, 1.5, -0.2)
  // Feed pipes on trestles, with their valves.
  cano(
    e,
    [
      [-21.6, 0.3, 8.2],
      [-21.6, 0.3, 18.6],
    ],
    0.12,
    { tex: 'cano_verde' },
  )
  valvula(e, [-21.6, 0.4, 10])
  valvula(e, [-21.6, 0.4, 16])
  // Sluice gates where the dykes cross.
  for (const [x, z] of [
    [-9.45, 8.2],
    [-4.55, 3.7],
  ] as const) {
    e.solido(
      [
        [x - 0.5, x + 0.5],
        [-0.3, 0.75],
        [z - 0.08, z + 0.08],
      ],
      'madera',
    )
    valvula(e, [x, 0.75, z])
  }
  farol(e, -4.7, 7.7, 'oeste')
  e.trampa(SALINA.zonas.cruce, [
    [-9, -5],
    [0, 2],
    [4, 8],
  ])
}

/** A shed on brick piers: one can crawl below its floor. */
function galpon(e: Escenario, x: T, z: T): void {
  const piso = 0.7
  const techo = 3.5
  e.solido([x, [piso, techo], z], 'chapa')
  e.solido(
    [
      [x[0] - 0.5, x[1] + 0.5],
      [techo, techo + 0.14],
      [z[0] - 0.5, z[1] + 0.5],
    ],
    'techo',
  )
  e.solido(
    [
      [x[0] + 2, x[1] - 2],
      [techo + 0.14, techo + 0.6],
      [z[0] + 1.4, z[1] - 1.4],
    ],
    'techo',
  )
  for (const i of [0, 0.5, 1])
    for (const j of [0, 1]) {
      const px = x[0] + 0.1 + (x[1] - x[0] - 0.6) * i
      const pz = z[0] + 0.1 + (z[1] - z[0] - 0.6) * j
      e.solido(
        [
          [px, px + 0.4],
          [0, piso],
          [pz, pz + 0.4],
        ],
        'ladrillo',
      )
    }
  e.ducto([x, [0, piso], z])
}

function patio(e: Escenario): void {
  const sur: [T, T] = [
    [13, 22],
    [9, 15],
  ]
  const norte: [T, T] = [
    [13, 22],
    [-7, -1],
  ]
  galpon(e, ...sur)
  galpon(e, ...norte)
  // The southern shed is open towards the yard: a store with a lamp.
  e.hueco(
    [
      [13.2, 21.8],
      [0.85, 3.3],
      [9.2, 14.8],
    ],
    'revoque',
  )
  e.solido(
    [
      [13.2, 21.8],
      [0.7, 0.9],
      [9.2, 14.8],
    ],
    'madera',
  )
  e.hueco([
    [16.8, 18.2],
    [0.9, 3],
    [9, 9.2],
  ])
  e.escalera(
    [
      [16.7, 18.3],
      [7.8, 9],
    ],
    0,
    0.8,
    'z',
    1,
    'madera',
  )
  e.solido(
    [
      [13.4, 14.4],
      [0.9, 1.9],
      [13.6, 14.6],
    ],
    'cajon',
  )
  e.solido(
    [
      [14.4, 15.4],
      [0.9, 1.9],
      [13.6, 14.6],
    ],
    'cajon',
  )
  bolsas(e, 20.8, 13.8, 0.9, 5)
  bolsas(e, 19.6, 13.8, 0.9, 3)
  foco(e, [17.5, 2.6, 14.8], 'norte', 'sodio', { fuerza: 1.7, alcance: 6 })
  e.trampa(SALINA.zonas.galpon, [
    [13.2, 21.8],
    [0.9, 3],
    [9.2, 14.8],
  ])
  enPared(e, 'ventana_luz', [15, 1.8, 15], 'sur', 1, 0.8)
  enPared(e, 'ventana_luz', [20, 1.8, 15], 'sur', 1, 0.8)
  enPared(e, 'ventana', [13, 1.8, 12], 'oeste', 1, 0.8)
  enPared(e, 'puerta_azul', [17.5, 0.85, -1], 'sur', 1.1, 2.1, { grueso: 0.05 })
  e.escalera(
    [
      [16.7, 18.3],
      [-1, 0.2],
    ],
    0,
    0.8,
    'z',
    -1,
    'madera',
  )
  enPared(e, 'ventana', [15, 1.8, -1], 'sur', 1, 0.8)
  enPared(e, 'ventana', [20.4, 1.8, -1], 'sur', 1, 0.8)
  foco(e, [19, 2.9, -1], 'sur', 'sodio', { fuerza: 1.5, alcance: 7 })

  // The great pipe, waist-high: it hides whoever creeps along it. Gaps where the road crosses.
  cano(
    e,
    [
      [10, 0.45, 19],
      [10, 0.45, 8.2],
    ],
    0.42,
    { solido: true },
  )
  cano(
    e,
    [
      [10, 0.45, 3],
      [10, 0.45, -8.6],
    ],
    0.42,
    { solido: true },
  )
  cano(
    e,
    [
      [10, 0.45, 8.2],
      [10, 3.4, 8.2],
      [10, 3.4, 3],
      [10, 0.45, 3],
    ],
    0.3,
  )
  for (const z of [17, 13.5, 10, 1, -2.5, -6])
    e.solido(
      [
        [9.5, 10.5],
        [0, 0.2],
        [z - 0.15, z + 0.15],
      ],
      'hormigon',
    )
  valvula(e, [10, 0.85, 12], 'foco_rojo')
  valvula(e, [10, 0.85, -4], 'foco_rojo')

  // Salt ready for the trucks, and what stands about.
  pila(e, 28, 8.4, 2.4, 3.2)
  pila(e, 28.2, 3.4, 2, 2.5)
  pila(e, 28, -3.6, 2.3, 2.9)
  cinta(e)
  e.solido(
    [
      [12.6, 13.6],
      [0, 1],
      [0.6, 1.6],
    ],
    'cajon',
  )
  e.solido(
    [
      [12.6, 13.6],
      [0, 1],
      [1.6, 2.6],
    ],
    'cajon',
  )
  e.solido(
    [
      [12.6, 13.6],
      [1, 2],
      [1.1, 2.1],
    ],
    'cajon_verde',
  )
  e.solido(
    [
      [23, 24],
      [0, 1],
      [-6, -5],
    ],
    'cajon',
  )
  e.solido(
    [
      [22.8, 23.8],
      [0, 1],
      [17, 18],
    ],
    'cajon_verde',
  )
  barriles(e, [
    [12.8, 16],
    [13.5, 16.2],
    [13.1, 16.8],
    [22.7, 0.4],
    [23.3, 0.8],
  ])
  farol(e, 12.7, 7.6, 'oeste')
  farol(e, 23.4, -8.6, 'sur')
  farol(e, 29, 16, 'oeste', { fuerza: 6 })
}

/** The belt that carries salt to the top of the heap. */
function cinta(e: Escenario): void {
  const [x, z0, z1] = [28, 16.5, 9.2]
  const [y0, y1] = [0.7, 3.9]
  e.malla.plano('oxido', [x - 0.45, y0, z0], [0.9, 0, 0], [0, y1 - y0, z1 - z0])
  e.malla.plano('tablones', [x + 0.45, y0 - 0.12, z0], [-0.9, 0, 0], [0, y1 - y0, z1 - z0])
  for (const s of [-1, 1]) {
    const a = [x + s * 0.5, y0 - 0.1, z0] as const
    const b = [x + s * 0.5, y1 - 0.1, z1] as const
    e.malla.tubo('cano_verde', a, b, 0.07, { lados: 4 })
    for (const t of [0.05, 0.45, 0.8]) {
      const p = [a[0], a[1] + (b[1] - a[1]) * t, a[2] + (b[2] - a[2]) * t] as const
      e.malla.tubo('cano_verde', [p[0] + s * 0.15, 0, p[2]], p, 0.05, { lados: 4 })
    }
  }
  e.solido(
    [
      [x - 0.7, x + 0.7],
      [0, 0.9],
      [16.5, 17.7],
    ],
    'maquina',
  )
  e.pared([x - 0.6, 0, 16.5], [x - 0.6, 0, 12], 1.6)
  e.pared([x + 0.6, 0, 16.5], [x + 0.6, 0, 12], 1.6)
  e.pared([x - 0.6, 0, 12], [x + 0.6, 0, 12], 1.6)
}

function casaDeBombas(e: Escenario): void {
  const frente = -18
  e.solido(
    [
      [-16, 24],
      [0, 6],
      [-26.4, frente],
    ],
    'ladrillo',
  )
  e.solido(
    [
      [-16.3, 24.3],
      [6, 6.25],
      [-26.4, frente + 0.3],
    ],
    'hormigon',
  )
  e.solido(
    [
      [-16, 24],
      [0, 0.6],
      [frente, frente + 0.12],
    ],
    'hormigon',
  )
  // The tall middle with the gate.
  e.solido(
    [
      [-1.5, 8.5],
      [0, 7.6],
      [-26.4, frente + 0.5],
    ],
    'revoque',
  )
  e.solido(
    [
      [-1.8, 8.8],
      [7.6, 7.9],
      [-26.4, frente + 0.8],
    ],
    'hormigon',
  )
  const hueco: T = [1.8, 5.2]
  e.hueco([hueco, [0, 3], [-22.5, frente + 0.5]], 'ladrillo')
  e.hueco([hueco, [0, 3.4], [-22.5, frente - 0.8]], 'revoque')
  e.solido(
    [
      [1.3, 1.8],
      [0, 3.4],
      [frente + 0.5, frente + 0.72],
    ],
    'hormigon',
  )
  e.solido(
    [
      [5.2, 5.7],
      [0, 3.4],
      [frente + 0.5, frente + 0.72],
    ],
    'hormigon',
  )
  e.solido(
    [
      [1.3, 5.7],
      [3, 3.5],
      [frente + 0.5, frente + 0.75],
    ],
    'hormigon',
  )
  puerta(e, SALINA.porton, [3.5, 0, frente - 0.1], {
    eje: 'x',
    ancho: 3.4,
    alto: 3,
    hacia: 'arriba',
    textura: 'persiana',
    ticks: 45,
    // The script opens it to whoever comes, but not in an alarm.
    nivel: null,
  })
  e.actor('PATOLAMP', SALINA.baliza, [5.45, 3.5, frente + 0.63], {
    modelo: 'actores/baliza.glb',
    opts: { c: [255, 70, 36] },
  })
  enPared(e, 'cartel_bombas', [3.5, 3.7, frente + 0.5], 'sur', 3.2, 0.8, { grueso: 0.08 })
  foco(e, [0.6, 3.1, frente + 0.5], 'sur', 'sodio', { fuerza: 4, alcance: 11, tam: 0.42 })
  foco(e, [6.4, 3.1, frente + 0.5], 'sur', 'sodio', { fuerza: 4, alcance: 11, tam: 0.42 })
  foco(e, [3.5, 2.7, -22.5], 'sur', 'sodio', { fuerza: 1.6, alcance: 6 })
  for (const x of [-0.2, 3.5, 7.2])
    enPared(e, 'ventana_luz', [x, 5.2, frente + 0.5], 'sur', 1.2, 1.6, { grueso: 0.05 })
  for (const x of [-13.5, -10.5, -7.5, -4.5, 11.5, 14.5, 17.5, 20.5])
    enPared(e, x === -7.5 || x === 14.5 ? 'ventana_luz' : 'ventana', [x, 2.9, frente], 'sur', 1.2, 1.6, {
      grueso: 0.05,
    })
  cano(
    e,
    [
      [-15, 0.2, frente + 0.35],
      [-15, 5.4, frente + 0.35],
      [-12, 5.4, frente + 0.35],
    ],
    0.16,
    { tex: 'cano_verde' },
  )
  cano(
    e,
    [
      [9.4, 0, frente + 0.4],
      [9.4, 4.6, frente + 0.4],
      [23, 4.6, frente + 0.4],
    ],
    0.2,
  )
  enPared(e, 'tablero', [10.4, 1.1, frente], 'sur', 1, 1, { grueso: 0.15 })
  foco(e, [10.4, 2.4, frente], 'sur', 'rojo', { fuerza: 0.8, alcance: 4, tam: 0.16 })
  e.salida(SALINA.zonas.alPorton, [hueco, [0, 3], [-22.5, -20.4]], 'bombas', LLEGADAS.bombasPorton)
  e.solido(
    [
      [-3.6, -2.6],
      [0, 1],
      [-17.3, -16.3],
    ],
    'cajon',
  )
  e.solido(
    [
      [-4.6, -3.6],
      [0, 1],
      [-17.3, -16.3],
    ],
    'cajon_verde',
  )
  e.solido(
    [
      [11.6, 12.6],
      [0, 1],
      [-17.5, -16.5],
    ],
    'cajon',
  )
  farol(e, -12.6, -9.5, 'norte')
  torre(e, SALINA.reflectorOeste, -20, -21.4, { rumbo: 420 })
  torre(e, SALINA.reflectorEste, 27, 21.6, { rumbo: 2700 })
}

function gente(e: Escenario): void {
  const g = SALINA.guardias
  // Hunting they see no further than calm: who runs and turns a corner is rid of them.
  e.mando(
    [5.5, 5, 4.5],
    [
      [3.5, 0, -16.6],
      [-17, 0, -13],
      [27, 0, -13],
    ],
  )
  /** These follow footprints in the salt. */
  const rastreador = { c: [1] }
  /** In an alarm these hold a place (mm) instead of joining the hunt. */
  const puesto = (x: number, z: number) => ({ n: [x, 0, z] })
  e.ronda(
    g.dique,
    [
      [-7, 0, 16.6, parada(60, 'oeste', 'derecha')],
      [-7, 0, 6],
      [-7, 0, -8.4, parada(60, 'este', 'izquierda')],
      [-7, 0, 6],
    ],
    rastreador,
  )
  e.ronda(
    g.cruce,
    [
      [-20, 0, 5.6, parada(60, 'oeste')],
      [6.6, 0, 5.6, parada(30, 'norte', 'derecha')],
    ],
    rastreador,
  )
  e.ronda(
    g.camino,
    [
      [-18, 0, -12.6, parada(30, 'sur')],
      [20, 0, -12.6, parada(60, 'sur', 'izquierda')],
    ],
    puesto(12000, -12600),
  )
  e.ronda(g.patio, [
    [11.5, 0, 18.4],
    [24.8, 0, 18.4, parada(30, 'oeste')],
    [24.8, 0, -9.4, parada(60, 'norte', 'cuello')],
    [11.5, 0, -9.4],
  ])
  e.ronda(
    g.porton,
    [
      // At both ends he turns his back to the gate.
      [7.4, 0, -15.4, parada(450, 'este', 'estirarse')],
      [7.6, 0, -15.4, parada(60, 'este')],
      [-0.4, 0, -15.4, parada(90, 'oeste', 'radio')],
      [-0.6, 0, -15.4, parada(60, 'oeste')],
    ],
    puesto(3500, -15400),
  )
  e.ronda(
    g.orilla,
    [
      [-23, 0, 17, parada(30, 'este')],
      [-23, 0, -16.4, parada(60, 'sur', 'derecha')],
    ],
    rastreador,
  )
  e.actor('ASIATOKUN', SALINA.huellas, [0, 0, 0])
  // Steps: two sounds for each floor, and salt that crunches.
  e.actor('ASIOTOKUN', SALINA.pasos, [0, 0, 0], { opts: { f: [169, 168, 173, 172, 175, 174, 177, 176] } })
}

/** The view from above. Sheds hide who stands north of them, so there the camera finds other places. */
function vistas(e: Escenario): void {
  e.vista({ inclinacion: 540, distancia: 10.5, mira: { x: [-27, 27], z: [-32, 23.2] } })
  const frente: T = [12.3, 22.7]
  // It looks out through the northern shed, over the southern one, and out of its wall.
  e.vista({ inclinacion: 190, distancia: 5.4, cambio: 'corte' }, 'norte', [frente, [0, 2], [-10.4, -7]])
  e.vista({ inclinacion: 880, distancia: 10 }, 'alero', [frente, [0, 2], [5.4, 9]])
  e.vista(
    {
      inclinacion: 420,
      distancia: 4.6,
      ojo: { y: [0, 3.6], z: [0, 9.15] },
      mira: { z: [0, 8.4] },
      cambio: 'corte',
    },
    'sur',
    [frente, [0, 2], [7.8, 9]],
  )
  e.vista(
    { inclinacion: 400, distancia: 4.6, ojo: { y: [0, 3.6], z: [0, 14.95] }, cambio: 'corte' },
    'galpon',
    [
      [13, 22],
      [1.7, 4],
      [9, 15],
    ],
    [
      [16.6, 18.4],
      [1.3, 4],
      [7.9, 9],
    ],
  )
  // Heaps, the belt and a tower's legs.
  e.vista({ inclinacion: 850, distancia: 9.5 }, 'cinta', [
    [25.4, 30.4],
    [0, 3],
    [-6.5, 19],
  ])
  // Past the gate it stands in the masonry over the passage.
  e.vista(
    { inclinacion: 780, distancia: 6, ojo: { y: [0, 7.4], z: [-27, -18.3] }, cambio: 'corte' },
    'porton',
    [
      [1.8, 5.2],
      [0, 3],
      [-22.5, -18.8],
    ],
  )
}
