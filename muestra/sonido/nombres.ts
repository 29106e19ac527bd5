// Names of the effects that stages and stories ask for. What they sound like stands in `efectos.ts`.

/** Floors by name: the pair of effects for the left and the right foot. */
export const PASOS_SUELO = {
  hormigon: [0xa8, 0xa9],
  sal: [0xc8, 0xc9],
  metal: [0xca, 0xcb],
  agua: [0xcc, 0xcd],
  tierra: [0xce, 0xcf],
  loza: [0xd0, 0xd1],
  madera: [0xd2, 0xd3],
} as const

/** What stages and stories ask for. Below 128 lie the engine's own effects, which every stage has. */
export const SONIDO = {
  rifle: 27,
  golpeSordo: 51,
  barrido: 56,
  pitido: 106,
  /** He has found something. */
  hallazgo: 126,
  // Wherever there is water.
  zambullida: 176,
  chapoteo: 177,
  reventon: 186,
  // Doors, lifts, machines.
  puertaAbre: 0xc0,
  puertaCierra: 0xc1,
  ascensorArranca: 0xc2,
  ascensorMarcha: 0xc3,
  ascensorPara: 0xc4,
  persiana: 0xc5,
  valvula: 0xc6,
  bocina: 0xc7,
  /** To be repeated every 60 ticks. */
  maquina: 0xd4,
  transformador: 0xd5,
  /** Seldom, somewhere. */
  gota: 0xd6,
  rafagaViento: 0xd7,
  vapor: 0xd8,
  /** Until the code word that stops looping effects. */
  zumbidoElectrico: 0xd9,
} as const

/** The pump house: each pump hums its own note in its own time, in ticks. */
export const BOMBAS_DEL_FOSO = [
  { efecto: 0xe3, nota: 'F3', cada: 60 },
  { efecto: 0xe4, nota: 'G3', cada: 66 },
  { efecto: 0xe5, nota: 'A3', cada: 74 },
] as const

/** The glasshouse: its folding door has the numbers under which birds and mice are heard elsewhere. */
export const SONIDO_VIVERO = {
  /** Three caws, the cry of one that is shot, and four beats of wings. */
  cuervos: 0xe6,
  raton: 0xee,
  /** All of them start up at once. */
  despiertan: 0xef,
} as const

/** The foreman's hall: each of his blows is heard before it falls. */
export const SONIDO_CIMA = {
  silba: 0xda,
  chorro: 0xdb,
  torrente: 0xdc,
  raspa: 0xdd,
  llavazo: 0xde,
  /** A wheel without pressure, and one that has it. */
  trabada: 0xdf,
  presion: 0xe0,
  apagon: 0xe1,
  botaOdrel: 0xe2,
} as const

/** A case: a locker that is empty, one with wet things in it, and what drips from them. */
export const SONIDO_CASO = { hueco: 0xda, mojado: 0xdb, gotea: 0xdc } as const
