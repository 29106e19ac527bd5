// What others may call by name in the glasshouse, and places that wait for what lives there. Metres.
import type { V3 } from '../../mundo/horno'

export const VIVERO = {
  puertas: {
    sur: 'VIVERO_P_SUR',
    /** Needs the first card. */
    fria: 'VIVERO_P_FRIA',
    friaNorte: 'VIVERO_P_FRIA_N',
    puesto: 'VIVERO_P_PUESTO',
    /** Half open after six seconds. */
    atajo: 'VIVERO_P_ATAJO',
    /** Opens only by message: the gardener is locked in behind it. */
    jardinera: 'VIVERO_P_JARDIN',
    norte: 'VIVERO_P_NORTE',
  },
  guardias: {
    oeste: 'VIVERO_G1',
    este: 'VIVERO_G2',
    fondo: 'VIVERO_G3',
    puesto: 'VIVERO_G4',
    frio: 'VIVERO_G5',
  },
  pasos: 'VIVERO_PASOS',
  /** Crows in the palm, and the round that leads there. */
  duermen: 'VIVERO_DUERMEN',
  aLasAves: 'VIVERO_A_AVES',
  agua: 'VIVERO_AGUA',
  zonas: {
    porche: 'viv_porche',
    /** Between the beds in the west: the lanes with mines. */
    canteros: 'viv_canteros',
    frio: 'viv_frio',
    /** The corridor with beams. */
    rayos: 'viv_rayos',
    antesDeRayos: 'viv_umbral',
    /** Before the gun camera. */
    atajo: 'viv_atajo',
    puesto: 'viv_puesto',
    jardinera: 'viv_jardin',
    secreto: 'viv_secreto',
    /** Under the birds. */
    aves: 'viv_aves',
    alSur: 'viv_sur',
    alNorte: 'viv_norte',
  },
} as const

/** Lamp beside the cold store's door. */
export const LUZ_FRIA = 'VIVERO_LUZ_FRIA'

/** Where features of the glasshouse have their place. */
export const LUGARES = {
  /** Mines in the lanes between the beds; feet. */
  minas: [
    [-6.9, 0, 8.6],
    [-3.7, 0, 6.3],
    [-6.9, 0, 1.4],
    [-3.7, 0, -0.4],
  ],
  /**
   * Beams across the eastern corridor: z and height of each; they run from `x[0]` to `x[1]`. Who walks passes low
   * ones, who crawls high ones.
   */
  rayos: {
    x: [11.7, 13.5],
    filas: [
      { z: 8.2, y: 1.2 },
      { z: 5.2, y: 0.35 },
      { z: 2.4, y: 1.2 },
      { z: -0.6, y: 0.35 },
      { z: -3.4, y: 1.2 },
      { z: -3.4, y: 0.35 },
    ],
  },
  /** On the wall of the straight way, half-way to its gate. */
  camaraArmada: [-1.3, 2.3, -6.9],
  /** Where the gardener works, and the end of the way on which she leads. */
  jardinera: [7.6, 0, -7.2],
  jardineraFin: [0, 0, -11.2],
  /** Monitors on the desk of the guard post: middle of their foot; they look south. */
  monitores: [
    [-9.5, 0.8, -9.15],
    [-8.9, 0.8, -9.15],
  ],
  /** Birds sit here: the palm on its island, beams of the roof. */
  perchas: [
    [6.4, 2.9, 0.7],
    [5.6, 0.95, 1.4],
    [-7.3, 5.4, -2],
    [-7.3, 5.4, 4],
    [7.3, 5.4, 8],
    [0, 6.8, 6],
  ],
  /** Walls that would take a mirror: middle of its foot, facing. */
  espejos: [[-4.2, 1, -7]],
  /** Insects turn round these lamps. */
  lamparas: [
    [-8.4, 3, 4.2],
    [8.4, 3, 4.2],
  ],
  barriles: [
    [10.3, 0, -3.2],
    [9.6, 0, -3.3],
  ],
} as const satisfies Record<string, unknown>

/** Panes as high as a door: whoever breaks one walks through. `a` to `b` is the pane's foot. */
export const VIDRIOS: Record<'porche' | 'rayos' | 'jardinera', { a: V3; b: V3; alto: number }> = {
  /** Straight from the porch to the middle way. */
  porche: { a: [-0.8, 0, 11], b: [0.8, 0, 11], alto: 2.2 },
  /** Out of the beam corridor, past the half of it. */
  rayos: { a: [11.3, 0, 3.4], b: [11.3, 0, 4.8], alto: 2.2 },
  /** Into the potting shed. */
  jardinera: { a: [6.8, 0, -4.3], b: [8.2, 0, -4.3], alto: 2.2 },
}
