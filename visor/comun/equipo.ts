// Numbers by which weapons, items and pad buttons are known in saves, scripts, recorded pads and menus.

/** Life with which a campaign begins, and of whoever has no inventory that says otherwise. */
export const VIDA_LLENA = 256

/** Weapons; −1 is an empty hand. */
export const WP = {
  NINGUNA: -1,
  /** Pistol; takes a suppressor. */
  TERVIK: 0,
  /** Assault rifle. */
  BRANNOC: 1,
  GRENADE: 2,
  /** Launcher of the remote-guided missile. */
  WENDREL: 3,
  /** Launcher of homing missiles; first person. */
  HARPOOL: 4,
  /** Directional mine. */
  FENNICK: 5,
  /** Plastic charge, set off by remote control. */
  PLAXET: 6,
  STUN: 7,
  CHAFF: 8,
  /** Scoped rifle; first person. */
  OSTRID: 9,
} as const

/** Items; −1 is an empty hand. */
export const IT = {
  NINGUNO: -1,
  CIGS: 0,
  /** Binoculars. */
  SCOPE: 1,
  BOX1: 2,
  BOX2: 3,
  BOX3: 4,
  /** Night-vision goggles. */
  NVG: 5,
  /** Thermal goggles. */
  THERMG: 6,
  GASMASK: 7,
  BODYARMOR: 8,
  /** Heals a little and is used up whole; lures. */
  SORVAL: 9,
  STEALTH: 10,
  BANDANA: 11,
  CAMERA: 12,
  RATION: 13,
  MEDICINE: 14,
  /** Steadies the aim. */
  CALVEDIN: 15,
  /** Key whose form changes with temperature. */
  TESKKEY: 16,
  /** Its count is its level. */
  CARD: 17,
  TIMERBOMB: 18,
  /** Mine detector. */
  MINED: 19,
  DISC: 20,
  ROPE: 21,
  SCARF: 22,
  /** Suppressor of the pistol. */
  SUPPR: 23,
} as const

/** As screens name them, by id, in at most 8 letters; a pack may have its own. */
export const NOMBRE_ARMA: string[] = [
  'TERVIK',
  'BRANNOC',
  'GRENADE',
  'WENDREL',
  'HARPOOL',
  'FENNICK',
  'PLAXET',
  'STUN',
  'CHAFF',
  'OSTRID',
]

export const NOMBRE_ITEM: string[] = [
  'CIGS',
  'SCOPE',
  'BOX A',
  'BOX B',
  'BOX C',
  'NIGHTEYE',
  'HEATEYE',
  'GAS MASK',
  'VEST',
  'SORVAL',
  'CLOAK',
  'HEADBAND',
  'CAMERA',
  'RATION',
  'MEDICINE',
  'CALVEDIN',
  'TESK KEY',
  'CARD',
  'T-BOMB',
  'MINE DET',
  'DISC',
  'ROPE',
  'SCARF',
  'SILENCER',
]

/** Cardboard boxes to hide in. */
export const CAJAS: readonly number[] = [IT.BOX1, IT.BOX2, IT.BOX3]

/** Bits of the 16-bit pad word that menus, recorded pads, touch and headset controls share. */
export const PAD = {
  L2: 0x1,
  R2: 0x2,
  L1: 0x4,
  R1: 0x8,
  TRI: 0x10,
  CIR: 0x20,
  CRU: 0x40,
  CUA: 0x80,
  SEL: 0x100,
  START: 0x800,
  ARRIBA: 0x1000,
  DER: 0x2000,
  ABAJO: 0x4000,
  IZQ: 0x8000,
} as const
