// What others may call by name in Odrel's hall, and the places of what he fights with. Metres.
export const CIMA = {
  puerta: 'CIMA_PUERTA',
  /** Wheels on their stands, clockwise from the south-west; each belongs to the vents or the sluice of its number. */
  valvulas: ['CIMA_VALV_1', 'CIMA_VALV_2', 'CIMA_VALV_3', 'CIMA_VALV_4'],
  /** Sluice gates under his gallery, from west to east: they open by message, upwards. */
  compuertas: ['CIMA_COMP_O', 'CIMA_COMP_M', 'CIMA_COMP_E'],
  pasos: 'CIMA_PASOS',
  zonas: {
    entrada: 'cim_entrada',
    arena: 'cim_arena',
    galeria: 'cim_galeria',
    /** Before the wheels, in their order. */
    valvulas: ['cim_valv1', 'cim_valv2', 'cim_valv3', 'cim_valv4'],
    /** Channels in which a sluice's water runs, from west to east. */
    canales: ['cim_canal_o', 'cim_canal_m', 'cim_canal_e'],
    /** Over the grates, in the order of `LUGARES.vapor`. */
    vapor: ['cim_vapor1', 'cim_vapor2', 'cim_vapor3', 'cim_vapor4', 'cim_vapor5', 'cim_vapor6'],
  },
} as const

/** The hall is round: distance from its middle to the middle of a wall. */
export const RADIO = 10.6
/** Floor of Odrel's gallery. */
export const GALERIA = 2.2

export const LUGARES = {
  /** Odrel at his desk, and where he comes down to. */
  odrel: [0, GALERIA, -8.2],
  odrelAbajo: [2.7, 0, -3.6],
  /** Middles of the grates from which steam rises. */
  vapor: [
    [-7.6, 0, -1.6],
    [-2.5, 0, -3.2],
    [2.5, 0, -3.2],
    [7.6, 0, -1.6],
    [-2.5, 0, 4],
    [2.5, 0, 4],
  ],
  /** Channels: x of each, and from where to where they run. */
  canales: { x: [-5, 0, 5], ancho: 1.2, z: [-8.4, 6.4] },
  /** Feet of whoever turns a wheel, and where he looks (4096ths). */
  valvulas: [
    { p: [-6.2, 0, 6.4], rumbo: 3584 },
    { p: [-9, 0, 1.8], rumbo: 3072 },
    { p: [9, 0, 1.8], rumbo: 1024 },
    { p: [6.2, 0, 6.4], rumbo: 512 },
  ],
  /** Great lamps under the roof: he can put them out, or blind with them. */
  lamparas: [
    [-5, 5.4, -4.4],
    [5, 5.4, -4.4],
    [-5, 5.4, 4.4],
    [5, 5.4, 4.4],
  ],
} as const
