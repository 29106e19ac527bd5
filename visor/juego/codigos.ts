// The bit words and state numbers by which a guard's senses, brain and body talk to each other.

/** States of the brain (`think.t2`). */
export const PENSAR = {
  patrulla: 0,
  ruido: 1,
  caja: 2,
  golpeado: 4,
  huellas: 5,
  volver: 6,
  descubrir: 7,
  perseguir: 8,
  atacar: 9,
  irPunto: 10,
  evasionIr: 11,
  buscar: 13,
} as const

/** Sub-steps of those states (`think.t3`); a number means something within its state only. */
export const PASO = {
  /** To the node through the zones, straight to it, and standing there. */
  patrulla: { RODEAR: 0, ANDAR: 1, ESPERAR: 2 },
  ruido: { MIRAR: 5, ALARMA: 6, AGACHARSE: 8, IR: 9, BUSCAR: 11, DORMIDO: 14, DORMIDO_ALARMA: 15 },
  caja: { VER: 5, IR: 9, ACERCARSE: 10, MIRAR: 11, PATEAR: 12, ESPERAR: 13 },
  golpeado: { REPONERSE: 4, MIRAR: 5, DORMIDO: 14 },
  huellas: { SORPRESA: 5, SEGUIR: 10, PERDIDA: 11, ATRAS: 32 },
  volver: { LLAMAR: 3 },
  /** Sees the player; is startled by something loud; finds the player where he looked for something else. */
  descubrir: { VER: 14, SOBRESALTO: 16, ENCONTRAR: 17 },
  /** Unseen he may skip a part of the way; then on foot, and the last part straight. */
  perseguir: { ACORTAR: 18, CORRER: 19, DERECHO: 20 },
  atacar: { RAFAGA: 21, GRANADA: 24, CULATAZO: 25, RAFAGA_PUESTO: 26, APUNTAR: 27 },
  irPunto: { CORRER: 28, ACORTAR: 29, ESPERAR: 30 },
  evasionIr: { CORRER: 0 },
  buscar: { BUSCAR: 34 },
} as const
/** What he does while he searches (`think.t4`). */
export const BUSCA = { IR: 2, MIRAR: 3 } as const

/** What shows over his head. */
export const MARCA = {
  /** "!" with its sound: he has found somebody. */
  DESCUBRE: 0,
  /** "!" in silence: he has noticed something. */
  ATIENDE: 4,
  /** "?" */
  DUDA: 5,
} as const

/**
 * What he wants to say (`pad.sound`). From 240 on the words depend on the moment; the others are effects of the stage's
 * sound bank.
 */
export const VOZ = {
  /** Throws a grenade. */
  GRANADA: 0x83,
  /** He noticed something: on his round, while searching, and a box while searching. */
  OH: 0x88,
  OTRA_VEZ: 0x95,
  CAJA_RARA: 0x96,
  /** Nothing there, while searching. */
  SIN_RASTRO: 0x84,
  PATEA: 0x8c,
  /** Who goes there? */
  QUIEN: 240,
  RUIDO: 241,
  CAJA: 242,
  HUELLAS: 243,
  NADA: 244,
  VUELVAN: 245,
  /** Here he is! And the same, but not each time. */
  ACA: 246,
  ACA_A_VECES: 247,
} as const

/** What a guard notices in a step (`ba1`). */
export const PERCIBE = {
  ruido: 0x1,
  cajaRara: 0x2,
  golpe: 0x4,
  contacto: 0x8,
  huella: 0x10,
  cajaCerca: 0x40,
  caja: 0x80,
} as const

/** What a guard is able to (`ba3`). */
export const SABE = { oir: 0x1, huellas: 0x10 } as const

/** What the body did in a step (`actStatus`). */
export const CUERPO = {
  quieto: 0x1,
  preso: 0x4,
  reaccion: 0x8,
  dormido: 0x10,
  piso: 0x20,
  muerto: 0x40,
  camina: 0x100,
} as const

/** What the brain asks for (`pad.press`). */
export const PIDE = {
  mirarD: 0x1,
  mirarI: 0x2,
  mirarAbajo: 0x4,
  sorpresa: 0x20,
  estornudo: 0x40,
  radio: 0x80,
  pose: 0x100,
  dormir: 0x200,
  cuello: 0x400,
  estirarse: 0x800,
  despertar: 0x1000,
  mirarArriba: 0x2000,
  apuntar: 0x10000,
  apuntarFijo: 0x20000,
  disparar: 0x40000,
  granada: 0x100000,
  culatazo: 0x200000,
  patearCaja: 0x400000,
  poseI: 0x800000,
  poseI2: 0x1000000,
  agacharse: 0x2000000,
} as const

/** Action name to clip index: the position in the guards' animation set. */
export const A = {
  PARADO: 0,
  CAMINAR: 1,
  CORRER: 2,
  APUNTAR: 3,
  DISPARAR: 4,
  GRANADA: 7,
  CULATAZO: 8,
  MIRAR_D: 9,
  MIRAR_I: 10,
  MIRAR_ABAJO: 11,
  AGACHADO_RUIDO: 13,
  MIRAR_ARRIBA: 14,
  SACUDON: 15,
  SORPRESA: 16,
  PATEAR: 17,
  PATEADO: 18,
  ESTIRARSE: 19,
  DORMIR: 20,
  DESPERTAR: 21,
  RADIO: 22,
  CUELLO: 23,
  ESTORNUDO: 24,
  POSE_I: 25,
  POSE_I2: 26,
  AGARRADO: 27,
  PRE_CUELLO: 28,
  CUELLO_ROTO: 29,
  SOLTADO: 30,
  TIRADO: 31,
  CUBRIRSE: 32,
  CAE_RAPIDO: 34,
  EMPUJADO_ATRAS: 35,
  EMPUJADO_ADELANTE: 36,
  CAE: 37,
  PISO_ABAJO: 39,
  PISO_ARRIBA: 40,
  PISO_CARA: 41,
  LEVANTA_CARA: 42,
  LEVANTA_ESPALDA: 43,
  LEVANTA_GOLPE_ABAJO: 44,
  LEVANTA_GOLPE_ESPALDA: 45,
  ARRASTRADO: 48,
  LEVANTA_MSJ: 49,
  NODO15: 50,
} as const

/** Addresses with no zone in the low byte, or in both. */
export const SIN_ZONA = 0xff
export const SIN_DIRECCION = 0xffff
