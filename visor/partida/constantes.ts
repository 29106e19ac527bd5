// Sizes of what a campaign remembers, and where each value stands in the scripts' link memory.

/** Bytes of the global and of the link memory that a campaign keeps. */
export const G_BYTES = 0x800
export const L_BYTES = 0xc0
/** Link bytes that a continue puts back; behind them stand the statistics. */
export const L_RESTAURA = 0x9c
/** Areas remembered, the present one first. */
export const HISTORIAL = 8
/** Item whose count is the seconds that the timed bomb has left. */
export const IT_TIMERBOMB = 18

/** 16-bit words of the link memory, by index. Stage scripts, saved games and inventory agree on them. */
export const LV = Object.freeze({
  /** Difficulty minus one: −1 very easy … 3 extreme. */
  GameLevel: 1,
  Configuration: 2,
  ClearFlag: 3,
  /** Part of the campaign. */
  Disk: 4,
  /** Answer of the last script query. */
  Result: 5,
  /** Name hash of the present area; of the one before: `PrevArea`. */
  SaveArea: 6,
  SaveMap: 7,
  /** Where he arrived, mm. */
  PlayerPosX: 8,
  PlayerPosY: 9,
  PlayerPosZ: 10,
  Vitality: 11,
  VitalityMax: 12,
  /** Bit 0: he has a cold. */
  StatusEvent: 13,
  /** In hand; −1 nothing. */
  Weapon: 14,
  Item: 15,
  /** 0 standing, 1 crouched, 2 prone, 3 in a duct. */
  PlayerStance: 16,
  /** Ten counts, −1 for what he doesn't own; then their maxima. */
  Weapons: 17,
  WeaponsMax: 27,
  /** 24 counts; then the maxima of ration, medicine and sedative. */
  Items: 37,
  ItemsMax: 61,
  EnvironTemp: 64,
  /** The key that changes with temperature; behind them its maximum and minimum. */
  ShapeKeyState: 65,
  ShapeKeyTemp: 66,
  FrozenItemsState: 69,
  BodyTemp: 70,
  FrozenItemsTemp: 71,
  /** Frames. */
  TranquilizerTimer: 73,
  PrevArea: 74,
  EnemyWatchCount: 78,
  EnemyKillCount: 79,
  PitfallDeathCount: 80,
  MouseKillCount: 81,
  CrowKillCount: 82,
  RationUseCount: 86,
  ContinueCount: 87,
  SaveCount: 88,
  StageTimeHours: 89,
  StageTimeSeconds: 90,
  /** Whole hours, and seconds within the hour. */
  PlayTimeHours: 91,
  PlayTimeSeconds: 92,
  LastSaveHours: 93,
  LastSaveSeconds: 94,
  FirstPerson: 95,
})

/** Words of the global memory that the session shares with the scripts, by their script names. */
export const VAR = {
  /** Changes with every stage. */
  cambiosDeArea: '$b:G0000',
  /** Facing on arrival, 4096ths. */
  rumbo: '$w:G0002',
  progreso: '$w:G000a',
  /** 1..9. */
  nivelHistoria: '$w:G0044',
  /** From 1. */
  area: '$b:G00aa',
} as const

/** Difficulty 0..4. */
export const SIGLAS_NIVEL = ['VE', 'EZ', 'NM', 'HD', 'EX'] as const

export const FORMATO = 'qvr1-partida'
export const VERSION = 1
export const RANURAS = 3
export const RANURA_AUTO = 'auto'
export type Ranura = 0 | 1 | 2 | typeof RANURA_AUTO
export const BASE = 'assets/partida/'
