// What others may call by name in the salt works: tests, and features that share a thing.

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
    /** Stands by himself near the start: somebody to be crept up to. */
    solo: 'SALINA_G1',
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
    /** Where the canal ends, before the old drain. */
    boca: 'sal_boca',
    /** Foot and head of the ladder to the roof of the old drain. */
    escalera: 'sal_escalera',
    techo: 'sal_techo',
  },
} as const

/** Where the ladder stands: feet of whoever begins to climb. */
export const ESCALERA = { x: -28.4, z: -21.05, abajo: 0.2, arriba: 3.2 } as const
