// What others may call by name in the pump house, and measures that several of its files share.

export const BOMBAS = {
  puertas: {
    entrada: 'BOMBAS_ENTRADA',
    control: 'BOMBAS_CONTROL',
    /** Opens only by message: the way to the glasshouse. */
    norte: 'BOMBAS_NORTE',
    sumidero: 'BOMBAS_SUMID',
    gas: 'BOMBAS_P_GAS',
    /** Asks for the first card. */
    taller: 'BOMBAS_TALLER',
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
  /** What one sees of it. */
  gasVisto: 'BOMBAS_GAS_V',
  vapor: 'BOMBAS_VAPOR',
  /** A leak beside the pumps, across the dark way behind them. */
  fuga: 'BOMBAS_FUGA',
  /** Wall beside the electrified floor. */
  pared: 'BOMBAS_PARED',
  /** What the pumps are heard by. */
  rumores: ['BOMBAS_RUIDO1', 'BOMBAS_RUIDO2', 'BOMBAS_RUIDO3'],
  alarma: 'BOMBAS_ALARMA',
  motores: ['BOMBAS_MOTOR1', 'BOMBAS_MOTOR2', 'BOMBAS_MOTOR3'],
  baliza: 'BOMBAS_BALIZA',
  /** Over the door to the glasshouse, and over the way to the electrified floor. */
  camaras: ['BOMBAS_CAM_N', 'BOMBAS_CAM_E'],
  pasos: 'BOMBAS_PASOS',
  /** From the store to the switch, and back. */
  aLaLlave: 'BOMBAS_RONDA_LLAVE',
  deLaLlave: 'BOMBAS_RONDA_VUELVE',
  /** From the gauges to the railing, to look at the dark floor. */
  alApagon: 'BOMBAS_APAGON',
  /** Where the guards go when the pumps stop. */
  alSilencio: { galeria: 'BOMBAS_SIL_G', foso: 'BOMBAS_SIL_F', control: 'BOMBAS_SIL_C' },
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

/** Floor of the pit. */
export const FOSO = -3.6

/** Marks before the grates between store and control room: feet of whoever crawls in. */
export const PASO = { x: 16.15, sur: 1.3, norte: -1.7 } as const
