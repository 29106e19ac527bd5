// What others may call by name in Odrel's hall, and the places of what he fights with. Metres.
export const CIMA = {
  odrel: 'CIMA_ODREL',
  /** In the south, back to the tower. */
  puerta: 'CIMA_PUERTA',
  /** Sluice gates under his gallery, from west to east: they open by message, upwards. */
  compuertas: ['CIMA_COMP_O', 'CIMA_COMP_M', 'CIMA_COMP_E'],
  pasos: 'CIMA_PASOS',
  zonas: {
    entrada: 'cim_entrada',
    arena: 'cim_arena',
    galeria: 'cim_galeria',
    aLaTorre: 'cim_torre',
    /** Before the wheels, in their order. */
    valvulas: ['cim_valv1', 'cim_valv2', 'cim_valv3', 'cim_valv4'],
    /** Channels in which a sluice's water runs, from west to east. */
    canales: ['cim_canal_o', 'cim_canal_m', 'cim_canal_e'],
  },
} as const

/** The hall is round: distance from its middle to the middle of a wall. */
export const RADIO = 10.6
/** The green pipe that leads round the hall, from his levers to all wheels. */
export const ANILLO = { radio: RADIO * 0.985, alto: 3.75 } as const
/** Floor of Odrel's gallery. */
export const GALERIA = 2.2

export const LUGARES = {
  /** Odrel at his levers, and his way down: the head of the stairs and their foot. */
  odrel: [0, GALERIA, -7.8],
  baja: [
    [2.7, -7.9],
    [2.7, -3.4],
  ],
  /** Middles of the grates from which steam rises. Each wheel has one before it; they come first, in its order. */
  vapor: [
    [-2.5, 0, 6],
    [-6.8, 0, 1.8],
    [6.8, 0, 1.8],
    [2.5, 0, 6],
    [-2.5, 0, -3.2],
    [2.5, 0, -3.2],
    // Nobody waits by the door, or in the corners.
    [0, 0, 7.9],
    [-7.4, 0, -2.2],
    [7.4, 0, -2.2],
  ],
  /** Channels from the sluices on. Whoever wants to the outer wheels has to cross one. */
  canales: {
    desde: -8.4,
    ancho: 1.2,
    todos: [
      { x: -5, hasta: 8.9 },
      { x: 0, hasta: 5.6 },
      { x: 5, hasta: 8.9 },
    ],
  },
  /** Feet of whoever turns a wheel, and where he looks (4096ths): clockwise from the south-west. */
  valvulas: [
    { p: [-3.4, 0, 8.2], rumbo: 3840 },
    { p: [-9, 0, 1.8], rumbo: 3072 },
    { p: [9, 0, 1.8], rumbo: 1024 },
    { p: [3.4, 0, 8.2], rumbo: 256 },
  ],
  /** Great lamps under the roof: he can put them out, or blind with them. */
  lamparas: [
    [-5, 5.4, -4.4],
    [5, 5.4, -4.4],
    [-5, 5.4, 4.4],
    [5, 5.4, 4.4],
  ],
} as const
