// What others may call by name in the water tower, its measures, and places that wait for who lives there.
// Heights are true ones, as the player has them: the ground at 0, the gallery at 6, the archive at 12.
import type { Tramo } from '../../mundo/bloques'

export const TORRE = {
  /** Names of its three maps, the lowest first. */
  mapas: ['torre', 'TORRE_GALERIA', 'TORRE_ARCHIVO'],
  torre: 'TORRE_TORRE',
  ascensor: 'TORRE_ASCENSOR',
  /** Gates of the lift's cage, below and above: they open only by message. */
  rejas: ['TORRE_REJA_0', 'TORRE_REJA_2'],
  puertas: {
    sur: 'TORRE_P_SUR',
    cuartel: 'TORRE_P_CUARTEL',
    /** To Odrel's hall: opens only by message. */
    cima: 'TORRE_P_CIMA',
  },
  guardias: { valvulas: 'TORRE_G2' },
  pasos: 'TORRE_PASOS',
  zonas: {
    entrada: 'tor_entrada',
    /** On the lift's platform at its two stops, and before the gates. */
    plataforma: 'tor_platafor',
    reja0: 'tor_reja0',
    reja2: 'tor_reja2',
    /** The way along the pipes. */
    afuera: 'tor_afuera',
    cuartel: 'tor_cuartel',
    archivo: 'tor_archivo',
    /** Before the desk with the ledger. */
    libro: 'tor_libro',
    secreto: 'tor_secreto',
    alSur: 'tor_sur',
    aLaCima: 'tor_cima',
  },
} as const

/** From floor to floor, and floors. */
export const ALTO = 6
export const GALERIA = ALTO
export const ARCHIVO = 2 * ALTO

/** The lift's shaft through all storeys; its middle is where the engine puts who rides. */
export const POZO: { x: Tramo; z: Tramo; medio: readonly [number, number] } = {
  x: [-1.1, 2.1],
  z: [-1.6, 1.6],
  medio: [0.5, 0],
}

export const LUGARES = {
  /** On the desk in the archive: the ledger that says which jar is which. */
  libro: [-3.4, 13.02, -6.6],
  /** Heavier tools are kept here: one on each upper storey. */
  equipo: [
    [1.4, 6, -6.8],
    [6.8, 12, 6.6],
  ],
  /** The water rises from here to the height of the archive's floor. */
  agua: { x: [-8, 8], z: [-8, 8], desde: -0.2, hasta: 11.6 },
} as const
