// Names and places that tests use. Places are the feet, in metres.
export const PRUEBA = {
  inicio: [0, 0, 8],
  guardia: 'PRUEBA_GUARDIA',
  /** His round: west to east along the north wall and back. */
  ronda: [
    [-6, 0, -10],
    [6, 0, -10],
  ],
  puerta: 'PRUEBA_PUERTA',
  lugarPuerta: [0, 0, -6.2],
  ascensor: 'PRUEBA_ASCENSOR',
  lugarAscensor: [10, 0, -10],
  /** A loose crate on the lift. */
  bulto: 'PRUEBA_BULTO',
  ducto: [-9, 0, -6.2],
  escalera: [7, 0, 1],
  cajones: [10.5, 0, -1],
  cornisa: [-7.5, 0, -1],
  pasillo: [-9.4, 0, 3.4],
  agua: 'PRUEBA_AGUA',
  lugarAgua: [-8, -1.2, 8],
  /** Wears the optical camouflage. */
  velo: 'PRUEBA_VELO',
  lugarVelo: [4.4, 0, 1.6],
  /** Trap box at the middle of the yard. */
  zona: 'prueba_zona',
  salida: 'a_prueba',
  lugarSalida: [11, 0, 11],
} as const
