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
