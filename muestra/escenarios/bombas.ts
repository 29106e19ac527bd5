// The pump house: a hall on two floors round a pit, three great pumps at its bottom and moonlight through
// the roof. From the works one arrives on the gallery (the gate) or down in the sump (the drain). The way on
// is the red door in the north, which opens only when the pumps stand still: somebody has to cross the
// electrified floor for that, or go through the gas.
//
// x grows to the east, z to the south. The gallery is at height 0, the pit at −3.6.
import type { Bloque } from '../mundo/bloques'
import { cajaMm, Escenario, parada } from '../mundo/escenario'
import type { V3 } from '../mundo/horno'
import { ascensor, puerta } from '../mundo/mecanismos'
import {
  armarios,
  barriles,
  bolsas,
  cano,
  colgante,
  enPared,
  foco,
  obstaculo,
  tanque,
  valvula,
  vigia,
} from '../mundo/utileria'
import { LLEGADAS } from './llegadas'

export const BOMBAS = {
  puertas: {
    entrada: 'BOMBAS_ENTRADA',
    control: 'BOMBAS_CONTROL',
    /** Opens only by message: the way to the glasshouse. */
    norte: 'BOMBAS_NORTE',
    sumidero: 'BOMBAS_SUMID',
    gas: 'BOMBAS_P_GAS',
  },
  persiana: 'BOMBAS_PERSIANA',
  ascensor: 'BOMBAS_ASCENSOR',
  /** Grates of the short duct, in the store and in the control room. */
  rejas: ['BOMBAS_REJA_S', 'BOMBAS_REJA_N'],
  /** Boiling brine. */
  caldera: 'BOMBAS_CALDERA',
  /** Glow, arcs and harm of the electrified floor. */
  piso: 'BOMBAS_PISO',
  chispas: 'BOMBAS_CHISPAS',
  descarga: 'BOMBAS_DESCARGA',
  /** Air of the gas room; it starts harmless. */
  gas: 'BOMBAS_GAS',
  vapor: 'BOMBAS_VAPOR',
  motores: ['BOMBAS_MOTOR1', 'BOMBAS_MOTOR2', 'BOMBAS_MOTOR3'],
  baliza: 'BOMBAS_BALIZA',
  /** Over the door to the glasshouse, and over the way to the electrified floor. */
  camaras: ['BOMBAS_CAM_N', 'BOMBAS_CAM_E'],
  pasos: 'BOMBAS_PASOS',
  /** From the store to the switch and back. */
  aLaLlave: 'BOMBAS_RONDA_LLAVE',
  guardias: { galeria: 'BOMBAS_G1', foso: 'BOMBAS_G2', control: 'BOMBAS_G3', deposito: 'BOMBAS_G4' },
  zonas: {
    entrada: 'bom_entrada',
    piso: 'bom_piso',
    gas: 'bom_gas',
    /** Before the switch that cuts the current, and before the one that stops the pumps. */
    llave: 'bom_llave',
    parar: 'bom_parar',
    ascensor: 'bom_ascensor',
    /** Before the two grates. */
    rejaSur: 'bom_reja_s',
    rejaNorte: 'bom_reja_n',
    secreto: 'bom_secreto',
    alPorton: 'bom_porton',
    alDesague: 'bom_desague',
    norte: 'bom_norte',
  },
} as const

const FOSO = -3.6
/** Light of boiling brine. */
const BRASA: V3 = [1, 0.24, 0.08]

/** Marks before the grates between store and control room: feet of whoever crawls in. */
export const PASO = { x: 16.15, sur: 1.3, norte: -1.7 } as const

export function bombas(): Escenario {
  const e = new Escenario('bombas', {
    cielo: {
      luna: [0.34, -0.92, 0.2],
      colorLuna: [1.5, 1.9, 2.7],
      abierto: [0.16, 0.2, 0.3],
      cerrado: [0.042, 0.046, 0.056],
    },
    fondo: [8, 12, 24],
    ambiente: [56, 60, 72],
    pasoLuz: 0.5,
    interior: true,
  })
  e.solido(
    [
      [-20, 26],
      [-6.4, 5.4],
      [-15, 16],
    ],
    'hormigon',
  )
  sala(e)
  foso(e)
  entrada(e)
  control(e)
  deposito(e)
  paso(e)
  desague(e)
  cuartoGas(e)
  corriente(e)
  caldera(e)
  norte(e)
  gente(e)
  vistas(e)
  return e
}

/** The hall: gallery, railings, roof lights. */
function sala(e: Escenario): void {
  e.hueco(
    [
      [-10, 10],
      [FOSO, 5],
      [-7, 7],
    ],
    'maquinas',
  )
  const piso = [-0.25, 0] as const
  e.solido([[-10, 10], piso, [4.4, 7]], 'pasarela')
  e.solido([[-10, 10], piso, [-7, -4.4]], 'pasarela')
  e.solido([[-10, -7.4], piso, [-4.4, 4.4]], 'pasarela')
  e.solido([[7.4, 10], piso, [-4.4, 4.4]], 'pasarela')
  // The gallery hangs from the roof: a pillar below would stand before whoever is in the pit.
  for (const x of [-7.4, 7.1])
    for (const z of [-4.4, 4.1])
      e.solido(
        [
          [x, x + 0.3],
          [-0.25, 5],
          [z, z + 0.3],
        ],
        'acero',
      )
  // Railings, with gaps for the stairs (west end of the south side) and the lift (east side).
  const baranda = (x0: number, z0: number, x1: number, z1: number) =>
    e.reja('baranda', [x0, 0, z0], [x1, 0, z1], 1)
  baranda(-5.8, 4.4, 7.4, 4.4)
  baranda(-7.4, -4.4, 7.4, -4.4)
  baranda(-7.4, -4.4, -7.4, 4.4)
  baranda(7.4, -4.4, 7.4, -1.1)
  baranda(7.4, 1.1, 7.4, 4.4)
  // The roof lights throw the moon into the pit.
  for (const x of [-5.6, -1.2, 3.2]) {
    e.hueco(
      [
        [x, x + 2.4],
        [5, 5.4],
        [-3.4, 2.6],
      ],
      'acero',
    )
    e.malla.plano('haz_frio', [x + 0.2, -3.4, 0.3], [2, 0, 0], [0, 8.2, -1.8], {
      entera: true,
      paso: 20,
      luz: [0.8, 0.8, 0.8],
    })
  }
  for (const z of [-5.7, 5.7])
    for (const x of [-6, 0, 6]) colgante(e, [x, 5, z], 1.7, 'sodio', { fuerza: 2.6, alcance: 7.5 })
  colgante(e, [8.7, 5, 0], 1.7, 'sodio', { fuerza: 2.2, alcance: 7 })
  colgante(e, [-8.7, 5, 0], 1.7, 'sodio', { fuerza: 1.6, alcance: 6 })
  for (const x of [-8, -4, 4, 8]) enPared(e, 'ventana', [x, 2.4, 7], 'norte', 1.4, 1.6, { grueso: 0.05 })
  for (const x of [-8, -4.4, 4.4]) enPared(e, 'ventana', [x, 2.4, -7], 'sur', 1.4, 1.6, { grueso: 0.05 })
}

/** Bottom of the pit: stairs, the pumps, a sump, the lift. */
function foso(e: Escenario): void {
  e.solido(
    [
      [-10, 10],
      [FOSO - 0.4, FOSO],
      [-7, 7],
    ],
    'foso',
  )
  e.escalera(
    [
      [-7.3, -5.8],
      [-1, 4.4],
    ],
    FOSO,
    0,
    'z',
    1,
    'acero',
  )
  // Its handrail keeps hurried men from falling off.
  e.malla.tubo('franja', [-5.84, FOSO + 1, -0.9], [-5.84, 0.95, 4.4], 0.04, { lados: 5 })
  for (const t of [0, 0.33, 0.66])
    e.malla.tubo(
      'franja',
      [-5.84, FOSO + 0.1 - t * FOSO, -0.9 + t * 5.3],
      [-5.84, FOSO + 1 - t * (FOSO - 0.05), -0.9 + t * 5.3],
      0.03,
      { lados: 4 },
    )
  e.pared([-5.8, FOSO, -0.8], [-5.8, FOSO, 4.4], 0.95 - FOSO, 4)
  e.hueco(
    [
      [-4.6, 5],
      [FOSO - 0.5, FOSO],
      [-6.6, -5],
    ],
    'salmuera',
  )
  e.superficie('agua', [-4.6, 5], FOSO - 0.2, [-6.6, -5])
  e.trampa('pool', [
    [-4.6, 5],
    [FOSO - 0.5, FOSO + 1.2],
    [-6.6, -5],
  ])
  // Three pumps: a base, a bell, a motor that shakes, a pipe down into the sump.
  BOMBAS.motores.forEach((nombre, i) => {
    const x = -3 + i * 3.1
    e.solido(
      [
        [x - 1.05, x + 1.05],
        [FOSO, FOSO + 0.35],
        [-1.9, 1.5],
      ],
      'franja',
    )
    tanque(e, x, -0.9, 0.85, 2.1, { y: FOSO + 0.35, tex: 'acero_verde' })
    // Close behind the bell, so that it hides neither the red door nor anybody below.
    cano(
      e,
      [
        [x, FOSO + 2.4, -0.9],
        [x, FOSO + 2.75, -0.9],
        [x, FOSO + 2.75, -2],
        [x, FOSO, -2],
      ],
      0.2,
    )
    obstaculo(e, x, -2, 0.2, FOSO, FOSO + 2)
    // Behind the pumps nobody looks.
    foco(e, [x + 0.62, FOSO + 1.5, -1.62], 'norte', 'verde', { fuerza: 1.5, alcance: 5, tam: 0.16 })
    valvula(e, [x, FOSO + 1.5, 1], 'foco_rojo')
    const p = [x, FOSO + 0.35, 0.9] as const
    const modelo = e.movil(nombre, p, m => {
      m.caja(
        'maquina',
        [
          [x - 0.55, x + 0.55],
          [p[1], p[1] + 1.1],
          [0.45, 1.35],
        ],
        { entera: true },
      )
      m.tubo('oxido', [x, p[1] + 0.6, 0.1], [x, p[1] + 0.6, 0.5], 0.2, { lados: 8 })
    })
    e.pared([x - 0.6, p[1], 1.4], [x + 0.6, p[1], 1.4], 1.1)
    e.pared([x - 0.6, p[1], -0.2], [x - 0.6, p[1], 1.4], 1.1)
    e.pared([x + 0.6, p[1], -0.2], [x + 0.6, p[1], 1.4], 1.1)
    e.actor('SHAKEMODEL', nombre, p, { modelo, opts: { a: [1], s: [12] } })
    foco(e, [x + 0.9, FOSO + 2, 1.5], 'sur', 'verde', { fuerza: 0.7, alcance: 3.5, tam: 0.14 })
  })
  e.solido(
    [
      [-4, 4.2],
      [FOSO + 1.9, FOSO + 2.1],
      [1.42, 1.5],
    ],
    'acero',
  )
  e.hueco([
    [5.2, 7.4],
    [FOSO - 0.15, FOSO],
    [-1.1, 1.1],
  ])
  ascensor(e, BOMBAS.ascensor, [6.3, FOSO, 0], { ancho: 2.2, fondo: 2.2, sube: -FOSO, arriba: true })
  e.trampa(BOMBAS.zonas.ascensor, [
    [5.2, 7.4],
    [FOSO, 2],
    [-1.1, 1.1],
  ])
  for (const z of [-1.2, 1.2])
    for (const x of [5.15, 7.3])
      e.malla.caja('acero_azul', [
        [x - 0.04, x + 0.04],
        [FOSO, 2.4],
        [z - 0.04, z + 0.04],
      ])
  // What the pumps lift leaves under the gallery.
  cano(
    e,
    [
      [-3.6, FOSO - 0.3, -6.8],
      [-3.6, -0.6, -6.8],
      [9.6, -0.6, -6.8],
    ],
    0.16,
    { tex: 'cano_verde' },
  )
  // Green: the lift. Sodium: the foot of the stairs, which the gallery overlooks, and the round in the south.
  foco(e, [5.15, FOSO + 2.1, 1.24], 'sur', 'verde', { fuerza: 1.2, alcance: 5, tam: 0.18 })
  foco(e, [5.15, FOSO + 2.1, -1.24], 'norte', 'verde', { fuerza: 1.2, alcance: 5, tam: 0.18 })
  foco(e, [-7.4, -0.5, -2.6], 'este', 'sodio', { fuerza: 2.2, alcance: 6, tam: 0.24 })
  e.actor('PATOLAMP', BOMBAS.baliza, [7.3, 2.42, -1.2], { modelo: 'actores/baliza.glb', opts: { s: [181] } })
  for (const s of [-1, 1]) {
    colgante(e, [s * 8.6, -0.25, -5.6], 0.35, 'frio', { fuerza: 1.6, alcance: 5.5 })
    foco(e, [s * 10, -1.1, 5.9], s < 0 ? 'este' : 'oeste', 'sodio', { fuerza: 3, alcance: 8.5, tam: 0.24 })
  }
  barriles(
    e,
    [
      [-9.6, -2.8],
      [-9.6, -2.1],
      [9.6, -6.5],
    ],
    FOSO,
  )
  e.solido(
    [
      [8.4, 9.4],
      [FOSO, FOSO + 1],
      [-3.6, -2.6],
    ],
    'cajon',
  )
  e.solido(
    [
      [-1, 0],
      [FOSO, FOSO + 1],
      [6, 7],
    ],
    'cajon_verde',
  )
  e.solido(
    [
      [0, 1],
      [FOSO, FOSO + 1],
      [6, 7],
    ],
    'cajon',
  )
}

/** From the gate of the salt works. */
function entrada(e: Escenario): void {
  e.inicio(LLEGADAS.bombasPorton.p, LLEGADAS.bombasPorton.rumbo)
  e.hueco(
    [
      [-2.4, 2.4],
      [0, 3],
      [7.4, 14.6],
    ],
    'oficina',
  )
  e.hueco([
    [-0.7, 0.7],
    [0, 2.1],
    [7, 7.4],
  ])
  // It stands open: whoever arrives sees the rounds on the gallery.
  puerta(e, BOMBAS.puertas.entrada, [0, 0, 7.2], { eje: 'x', ancho: 1.4, opts: { a: [1] } })
  colgante(e, [0, 3, 10.4], 0.35, 'sodio', { fuerza: 1.9, alcance: 7 })
  enPared(e, 'cartel_bombas', [0, 2.3, 7.4], 'sur', 1.6, 0.4)
  enPared(e, 'persiana', [0, 0, 14.6], 'norte', 3.2, 2.8, { grueso: 0.06 })
  enPared(e, 'cartel_salina', [0, 2.85, 14.54], 'norte', 0.6, 0.14, { grueso: 0.03 })
  armarios(e, [-2.4, 0, 9.6], 'este', 3)
  e.solido(
    [
      [1.4, 2.4],
      [0, 1],
      [11, 12],
    ],
    'cajon',
  )
  bolsas(e, 1.8, 8.2, 0, 3)
  e.trampa(BOMBAS.zonas.entrada, [
    [-2.4, 2.4],
    [0, 3],
    [7.4, 12.4],
  ])
  e.salida(
    BOMBAS.zonas.alPorton,
    [
      [-2.4, 2.4],
      [0, 2.8],
      [13.4, 14.6],
    ],
    'salina',
    LLEGADAS.salinaPorton,
  )
  // A grate behind the lockers: along the wall and down into the store.
  const ducto: Bloque[] = [
    [
      [2.4, 12],
      [0, 0.7],
      [9.4, 10.3],
    ],
    [
      [11.1, 12],
      [0, 0.7],
      [7, 9.4],
    ],
  ]
  for (const b of ducto) {
    e.hueco(b, 'ducto')
    e.ducto(b)
  }
  foco(e, [7, 0.66, 9.4], 'sur', 'verde', { fuerza: 0.25, alcance: 3, tam: 0.08 })
}

/** Above the pit, behind glass: the switch for the current. */
function control(e: Escenario): void {
  e.hueco(
    [
      [10.4, 17],
      [0, 3],
      [-7, -1],
    ],
    'oficina',
  )
  e.hueco([
    [10, 10.4],
    [0, 2.1],
    [-3.1, -1.9],
  ])
  puerta(e, BOMBAS.puertas.control, [10.2, 0, -2.5], {
    eje: 'z',
    hacia: -1,
    textura: 'puerta_azul',
    luz: 'sodio',
  })
  e.hueco([
    [10, 10.4],
    [1.1, 2.3],
    [-6.4, -4],
  ])
  e.reja('rejilla', [10.2, 1.1, -4], [10.2, 1.1, -6.4], 1.2, { sinPared: true })
  e.solido(
    [
      [11, 12],
      [0, 0.9],
      [-6.4, -4],
    ],
    'maquina',
  )
  enPared(e, 'tablero', [14, 1, -7], 'sur', 1.4, 1.4, { grueso: 0.2 })
  enPared(e, 'cartel_tension', [14, 2.5, -7], 'sur', 1.2, 0.3)
  foco(e, [13, 2.3, -7], 'sur', 'rojo', { fuerza: 0.9, alcance: 4, tam: 0.16 })
  enPared(e, 'tablero', [16.2, 1, -7], 'sur', 1, 1, { grueso: 0.2 })
  armarios(e, [17, 0, -3.2], 'oeste', 4)
  colgante(e, [13.8, 3, -3.8], 0.3, 'frio', { tubo: 'x', fuerza: 1.7, alcance: 6.5 })
  e.trampa(BOMBAS.zonas.llave, [
    [13, 15],
    [0, 2],
    [-7, -5.6],
  ])
}

function deposito(e: Escenario): void {
  e.hueco(
    [
      [10.4, 17],
      [0, 2.8],
      [1.6, 7],
    ],
    'oficina',
  )
  e.hueco([
    [10, 10.4],
    [0, 2.1],
    [3.4, 4.6],
  ])
  armarios(e, [13.4, 0, 1.6], 'sur', 6)
  e.solido(
    [
      [15.8, 16.8],
      [0, 1],
      [5.8, 6.8],
    ],
    'cajon',
  )
  e.solido(
    [
      [14.8, 15.8],
      [0, 1],
      [5.8, 6.8],
    ],
    'cajon',
  )
  e.solido(
    [
      [15.4, 16.4],
      [1, 2],
      [5.8, 6.8],
    ],
    'cajon_verde',
  )
  colgante(e, [13, 2.8, 4.6], 0.25, 'sodio', { fuerza: 1.2, alcance: 5.5 })
  e.trampa(BOMBAS.zonas.secreto, [
    [14.4, 17],
    [0, 2],
    [2, 5.6],
  ])
}

/** Behind grates from the store to the switch: the way that no guard walks. */
function paso(e: Escenario): void {
  const { x } = PASO
  const [fondo, boca] = [-1, 0.6]
  e.hueco(
    [
      [x - 0.75, x + 0.75],
      [0, 2.8],
      [boca, 1.6],
    ],
    'oficina',
  )
  const ducto: Bloque = [
    [x - 0.45, x + 0.45],
    [0, 0.7],
    [fondo, boca],
  ]
  e.hueco(ducto, 'ducto')
  e.ducto(ducto)
  for (const [i, nombre] of BOMBAS.rejas.entries())
    puerta(e, nombre, [x, 0, i ? fondo - 0.04 : boca + 0.04], {
      eje: 'x',
      ancho: 0.9,
      alto: 0.7,
      hacia: 'arriba',
      nivel: null,
      textura: 'rejilla',
    })
  foco(e, [x, 1.75, boca], 'sur', 'verde', { fuerza: 0.9, alcance: 4, tam: 0.16 })
  foco(e, [x, 1.75, fondo], 'norte', 'verde', { fuerza: 0.7, alcance: 3.5, tam: 0.16 })
  e.trampa(BOMBAS.zonas.rejaSur, [
    [x - 0.75, x + 0.75],
    [0, 2],
    [boca, 2],
  ])
  e.trampa(BOMBAS.zonas.rejaNorte, [
    [x - 0.75, x + 0.75],
    [0, 2],
    [fondo - 1.3, fondo],
  ])
}

/** Where the drain of the salt works ends. */
function desague(e: Escenario): void {
  e.hueco(
    [
      [-17, -11],
      [FOSO, -0.9],
      [2, 7],
    ],
    'foso',
  )
  e.hueco([
    [-11, -10],
    [FOSO, FOSO + 2.1],
    [4, 5.2],
  ])
  puerta(e, BOMBAS.puertas.sumidero, [-10.5, FOSO, 4.6], {
    eje: 'z',
    textura: 'puerta_azul',
    luz: 'sodio',
    muro: 1,
    // Open like the one upstairs.
    opts: { a: [1] },
  })
  e.hueco(
    [
      [-16.6, -13.4],
      [FOSO - 0.4, FOSO],
      [4.8, 6.8],
    ],
    'salmuera',
  )
  e.superficie('agua', [-16.6, -13.4], FOSO - 0.12, [4.8, 6.8])
  const boca: Bloque = [
    [-20, -17],
    [FOSO, FOSO + 0.7],
    [3, 3.95],
  ]
  e.hueco([[-19.6, -17], boca[1], boca[2]], 'ducto')
  e.ducto([[-19.6, -17], boca[1], boca[2]])
  e.salida(BOMBAS.zonas.alDesague, [[-19.6, -18.4], boca[1], boca[2]], 'salina', LLEGADAS.salinaDesague)
  foco(e, [-17, FOSO + 1.4, 3.5], 'este', 'verde', { fuerza: 1.1, alcance: 5, tam: 0.2 })
  foco(e, [-12.6, FOSO + 2.3, 7], 'norte', 'frio', { fuerza: 1.2, alcance: 5.5, tam: 0.24 })
  cano(
    e,
    [
      [-17, FOSO + 2.2, 6.5],
      [-11.2, FOSO + 2.2, 6.5],
    ],
    0.2,
    { tex: 'cano_verde' },
  )
  // A low way into the gas room, for whoever found a mask.
  const paso: Bloque = [
    [-13.2, -12.3],
    [FOSO, FOSO + 0.7],
    [-2, 2],
  ]
  e.hueco(paso, 'ducto')
  e.ducto(paso)
}

function cuartoGas(e: Escenario): void {
  const b: Bloque = [
    [-17, -11],
    [FOSO, -0.9],
    [-7, -2],
  ]
  e.hueco(b, 'maquinas')
  e.hueco([
    [-11, -10],
    [FOSO, FOSO + 2.1],
    [-5.2, -4],
  ])
  puerta(e, BOMBAS.puertas.gas, [-10.5, FOSO, -4.6], {
    eje: 'z',
    textura: 'puerta_roja',
    luz: 'rojo',
    muro: 1,
  })
  enPared(e, 'cartel_gas', [-10, FOSO + 1.4, -3.5], 'este', 0.8, 0.4)
  tanque(e, -15.6, -5.6, 0.8, 2.2, { y: FOSO, tex: 'acero_crema' })
  tanque(e, -13.6, -5.9, 0.7, 2, { y: FOSO, tex: 'acero_crema' })
  cano(
    e,
    [
      [-15.6, FOSO + 1.8, -4.8],
      [-15.6, FOSO + 1.8, -2.2],
      [-11.2, FOSO + 1.8, -2.2],
    ],
    0.12,
    { tex: 'cano_verde' },
  )
  armarios(e, [-17, FOSO, -3.2], 'este', 3)
  foco(e, [-14, FOSO + 2.4, -2], 'norte', 'rojo', { fuerza: 1.5, alcance: 6.5, tam: 0.24 })
  foco(e, [-12.1, FOSO + 2.4, -7], 'sur', 'verde', { fuerza: 0.7, alcance: 4, tam: 0.18 })
  e.trampa(BOMBAS.zonas.gas, b)
  // Drain and harm in 4096ths a tick; a mask halves the drain. Off until the script says so.
  e.actor('FEWDAMAGE', BOMBAS.gas, [-14, FOSO, -4.5], {
    opts: { o: [8192, 4096], i: [0, 0], h: [0], m: [4], r: [16384] },
  })
  const boca = [-15600, (FOSO + 1.8) * 1000, -2300]
  e.actor('SMKTRGT', BOMBAS.vapor, [-15.6, FOSO + 1.8, -2.3], {
    opts: { m: [2], c: boca, v: [0, 1024, 0], t: [90] },
  })
}

/** The floor that kills, and behind it the switch that stops the pumps. */
function corriente(e: Escenario): void {
  const piso: Bloque = [
    [10.4, 18],
    [FOSO, FOSO + 2.6],
    [-1.4, 1.4],
  ]
  e.hueco([[10, 18.4], piso[1], piso[2]], 'maquinas')
  e.solido(
    [
      [11, 17.6],
      [FOSO - 0.2, FOSO + 0.02],
      [-1.4, 1.4],
    ],
    'chapa',
  )
  enPared(e, 'cartel_tension', [10, FOSO + 2.7, 0], 'oeste', 1.6, 0.4)
  for (const x of [12, 14.6, 17])
    foco(e, [x, FOSO + 2.3, -1.4], 'sur', 'rojo', { fuerza: 0.8, alcance: 4, tam: 0.18 })
  cano(
    e,
    [
      [10.1, FOSO + 2.46, 1.2],
      [18.3, FOSO + 2.46, 1.2],
    ],
    0.12,
  )
  e.trampa(BOMBAS.zonas.piso, [
    [11, 17.6],
    [FOSO, FOSO + 1.8],
    [-1.4, 1.4],
  ])
  e.actor('ELECFLOOR', BOMBAS.piso, [14.3, FOSO, 0], { opts: { a: [1] } })
  const y = FOSO * 1000 + 40
  e.actor('FLR_SPA', BOMBAS.chispas, [14.3, FOSO, 0], {
    opts: { b: [11000, y, -1400, 17600, y, 1400], t: [24], l: [900] },
  })
  e.actor('ELECDAMAGE', BOMBAS.descarga, [14.3, FOSO, 0], { opts: { s: [1280], c: [30] } })
  e.hueco(
    [
      [18.4, 24],
      [FOSO, FOSO + 3],
      [-5.4, 4],
    ],
    'maquinas',
  )
  puerta(e, BOMBAS.persiana, [18.2, FOSO, 0], {
    eje: 'z',
    ancho: 2.8,
    alto: 2.6,
    hacia: 'arriba',
    tipo: 'SHUTTER',
    textura: 'persiana',
    nivel: null,
    ticks: 60,
  })
  enPared(e, 'tablero', [24, FOSO + 0.9, 0], 'oeste', 2, 1.6, { grueso: 0.25 })
  foco(e, [24, FOSO + 2.8, 0], 'oeste', 'verde', { fuerza: 1.3, alcance: 6, tam: 0.26 })
  armarios(e, [20.6, FOSO, 4], 'norte', 5)
  colgante(e, [21, FOSO + 3, 0], 0.3, 'frio', { tubo: 'z', fuerza: 1.6, alcance: 6 })
  barriles(
    e,
    [
      [23.4, 3.4],
      [22.7, 3.5],
    ],
    FOSO,
  )
  e.trampa(BOMBAS.zonas.parar, [
    [22.4, 24],
    [FOSO, FOSO + 2],
    [-1.2, 1.2],
  ])
}

/**
 * The bath in which brine boils down, beside the way to the switch. Its railing is broken in one place: whoever
 * steps through there is dead.
 */
function caldera(e: Escenario): void {
  const x = [19.5, 22.9] as const
  const z = [-5.1, -2.1] as const
  const nivel = FOSO - 0.55
  const fondo = FOSO - 2.3
  e.solido(
    [
      [x[0] - 0.3, x[1] + 0.3],
      [FOSO - 0.3, FOSO + 0.02],
      [z[0] - 0.3, z[1] + 0.3],
    ],
    'franja',
  )
  e.hueco([x, [fondo, FOSO + 0.02], z], 'hierro')
  e.superficie('hirviente', x, nivel, z)
  e.actor('FURNACE', BOMBAS.caldera, [x[0], nivel, z[1]], {
    opts: { b: cajaMm([x, [fondo, nivel], z]).flat() },
  })
  for (const lx of [20.3, 22.1])
    e.lampara({ p: [lx, FOSO + 0.1, -3.6], color: BRASA, fuerza: 2.6, alcance: 6.5 })
  // Steam, as far as the ceiling.
  for (const [vx, vz, ancho, alto] of [
    [20.4, -4.5, 1.8, 3.4],
    [21.9, -4.2, 1.8, 3.5],
    [21, -3.4, 1.9, 3.1],
    [22.1, -2.8, 1.4, 2.4],
  ])
    e.malla.plano('vapor', [vx + ancho / 2, nivel + alto, vz], [-ancho, 0, 0], [0, -alto, 0], {
      entera: true,
      paso: 20,
      luz: [1, 1, 1],
    })
  cano(
    e,
    [
      [20, FOSO + 3, -4.8],
      [20, nivel - 0.1, -4.8],
    ],
    0.16,
  )
  cano(
    e,
    [
      [22.4, FOSO + 3, -4.8],
      [22.4, nivel - 0.1, -4.8],
    ],
    0.16,
  )
  enPared(e, 'cartel_caldera', [21.2, FOSO + 1.9, -5.4], 'sur', 1.8, 0.45)
  const borde = z[1] + 0.12
  const [roto, sigue] = [20.5, 21.9]
  e.reja('baranda', [x[0] - 0.12, FOSO, borde], [roto, FOSO, borde], 1)
  e.reja('baranda', [sigue, FOSO, borde], [x[1] + 0.12, FOSO, borde], 1)
  for (const bx of [x[0] - 0.12, x[1] + 0.12]) e.reja('baranda', [bx, FOSO, -5.4], [bx, FOSO, borde], 1)
  // Its torn ends hang over the bath.
  e.malla.tubo('franja', [roto, FOSO + 0.95, borde], [roto + 0.4, FOSO + 0.3, borde - 0.45], 0.03, {
    lados: 4,
  })
  e.malla.tubo('franja', [sigue, FOSO + 0.95, borde], [sigue - 0.2, FOSO + 0.1, borde - 0.35], 0.03, {
    lados: 4,
  })
}

/** On to the glasshouse. */
function norte(e: Escenario): void {
  e.hueco(
    [
      [-1.4, 1.4],
      [0, 2.8],
      [-14, -7.4],
    ],
    'oficina',
  )
  e.hueco([
    [-0.7, 0.7],
    [0, 2.1],
    [-7.4, -7],
  ])
  puerta(e, BOMBAS.puertas.norte, [0, 0, -7.2], { eje: 'x', ancho: 1.4, nivel: null, textura: 'puerta_roja' })
  enPared(e, 'cartel_vivero', [0, 2.25, -7], 'sur', 1.6, 0.4)
  foco(e, [-1.2, 2, -7], 'sur', 'rojo', { fuerza: 1.1, alcance: 5, tam: 0.2 })
  foco(e, [1.2, 2, -7], 'sur', 'rojo', { fuerza: 1.1, alcance: 5, tam: 0.2 })
  colgante(e, [0, 2.8, -10.4], 0.25, 'verde', { fuerza: 1.5, alcance: 7 })
  e.trampa(BOMBAS.zonas.norte, [
    [-1.4, 1.4],
    [0, 2],
    [-14, -12.4],
  ])
}

function gente(e: Escenario): void {
  e.mando(
    [4.5, 5, 4.5],
    [
      [0, 0, 9],
      [15, 0, -4],
      [-14, FOSO, 4],
    ],
    // The pumps drown what happens further away: also the click of a switch.
    5,
  )
  vigia(e, BOMBAS.camaras[0], [3, 2.9, -7], { rumbo: 3072, alcance: 8, barrido: 620 })
  vigia(e, BOMBAS.camaras[1], [9.7, -0.95, -0.45], { rumbo: 3072, alcance: 8.5, barrido: 640 })
  const g = BOMBAS.guardias
  e.ronda(g.galeria, [
    [-8.7, 0, 5.7, parada(30, 'este')],
    [9.3, 0, 5.7, parada(60, 'norte', 'derecha')],
    [9.3, 0, -5.7, parada(30, 'oeste')],
    [-8.7, 0, -5.7, parada(60, 'sur', 'abajo')],
  ])
  e.ronda(g.foso, [
    [-8.7, FOSO, 5.2],
    [8.6, FOSO, 5.2, parada(60, 'norte')],
    [2, FOSO, 5.2, parada(30, 'norte', 'derecha')],
    [-8.7, FOSO, 5.2],
    [-8.7, FOSO, -3.6, parada(60, 'sur', 'radio')],
  ])
  // Now and then he leaves his gauges and leans on the railing: from the entrance one sees him do it.
  e.ronda(
    g.control,
    [
      [14.4, 0, -4.6, parada(60, 'norte', 'cuello')],
      [11.6, 0, -2.5],
      [8.6, 0, -2.6],
      [8, 0, -3.9, parada(90, 'oeste', 'abajo')],
      [8.6, 0, -2.6],
      [11.6, 0, -2.5],
    ],
    { t: [15, 30, 60, 540] },
  )
  e.ronda(g.deposito, [
    [13, 0, 4.4, parada(450, 'oeste', 'radio')],
    [15.4, 0, 4.4, parada(90, 'sur')],
  ])
  e.camino(BOMBAS.aLaLlave, [
    [13, 0, 4.4],
    [11, 0, 4],
    [9.3, 0, 4],
    [9.3, 0, -2.5],
    [11.6, 0, -2.5],
    [14, 0, -4.8, parada(90, 'norte', 'cuello')],
    [11.6, 0, -2.5],
    [9.3, 0, -2.5],
    [9.3, 0, 4],
    [11, 0, 4],
  ])
  e.actor('ASIOTOKUN', BOMBAS.pasos, [0, 0, 0], {
    opts: { f: [169, 168, 173, 172, 175, 174, 177, 176], i: [5, 6, 5, 6] },
  })
}

/** The view from above. The house has no roof for it, but the gallery hides the pit. */
function vistas(e: Escenario): void {
  const abajo = [FOSO - 0.6, FOSO + 1.6] as const
  e.vista({ inclinacion: 720, distancia: 10 })
  // Under the gallery it looks in from below; the foot of the stairs is seen from above.
  e.vista(
    { inclinacion: 235, distancia: 5, ojo: { y: [-6, -0.4] }, cambio: 'rapido' },
    'foso',
    [[-10, -7.3], abajo, [-7, 7]],
    [[-5.5, 10], abajo, [-7, 7]],
    [[-7.3, -5.5], abajo, [4.2, 7]],
    [[-7.3, -5.5], abajo, [-7, -4.2]],
  )
  // Among the pumps it looks in from above; behind them it stands between them and the player.
  e.vista({ inclinacion: 620, distancia: 4.7, cambio: 'rapido' }, 'bombas', [[-4.3, 4.5], abajo, [-2, 1.6]])
  e.vista({ inclinacion: 430, distancia: 5.9, ojo: { z: [-7, -1.8] }, cambio: 'rapido' }, 'tras', [
    [-4.6, 5.6],
    abajo,
    [-7, -2],
  ])
  // Rooms lie over the electrified floor: it looks in from below theirs.
  e.vista({ inclinacion: 300, distancia: 5.6, ojo: { y: [-6, -0.15] }, cambio: 'rapido' }, 'corriente', [
    [10.2, 18.2],
    abajo,
    [-1.4, 1.4],
  ])
  // Over the wall of the entrance, and of the way out; and on the right side of the western one.
  e.vista({ inclinacion: 900, distancia: 10 }, 'umbral', [
    [-2.4, 2.4],
    [0, 2],
    [6, 7.7],
  ])
  e.vista({ inclinacion: 720, distancia: 8, ojo: { z: [-14, -7.1] }, cambio: 'rapido' }, 'norte', [
    [-1.4, 1.4],
    [0, 2],
    [-14, -7.2],
  ])
  e.vista({ inclinacion: 720, distancia: 9, ojo: { x: [-18, -10.05] }, cambio: 'rapido' }, 'oeste', [
    [-17.2, -10],
    abajo,
    [-7, 7],
  ])
}
