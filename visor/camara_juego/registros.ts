// The records in which the camera keeps its state: points in mm, rotations in 4096ths, times in ticks.
import { type Vec, vec } from './enteros'

/** Bits of `G.flag`. */
export const FLAG = {
  /** Leaves first person. */
  sale: 0x1,
  /** Somebody else steers the logical camera. */
  ajena: 0x2,
  /** Event cameras: fixed and aimed at the player, panning along Z, fixed, following at an angle of their own. */
  apunta: 0x4,
  corre: 0x8,
  fija: 0x10,
  sigue: 0x20,
  /** Any event camera. */
  evento: 0x3c,
  /** Enters first person. */
  entra: 0x100,
} as const

/** Largest and smallest corner, each for the following and for the event cameras. */
export type Limites = readonly [max: readonly [Vec, Vec], min: readonly [Vec, Vec]]

export const ZOOM = 320
export const LEJOS = 10000
export const INICIAL = [640, 2048, 0] as const

const sinLimite = (): Limites => {
  const par = (v: number): [Vec, Vec] => [vec(v, v, v), vec(v, v, v)]
  return [par(32767), par(-32767)]
}

export const ranura = () => ({
  /** −1 not defined, 0 follows, 1 fixed, 2 pans along Z, 3 aimed at the player. */
  p1: -1,
  tipo: 0,
  pos: vec(),
  trg: vec(),
  interp: 0,
  mask: 0,
  padTipo: 0,
  padPos: 0,
})

/** The logical camera. */
export const registroG = () => ({
  pos: vec(),
  trg: vec(),
  rot: vec(),
  track: LEJOS,
  /** 0 point and target count, 1 the target follows from the rotation, 2 the point does. */
  type: 0,
  flag: 0,
  zoom: ZOOM,
  alertMask: 100,
  /** Ticks left of the transition that runs, −1 none; 0 none, 1 halving, 2 quartering, 3 timed. */
  interp: -1,
  interpMode: 0,
  bound: sinLimite(),
  limit: sinLimite(),
  fp: 0 as 0 | 1,
})

/** Following the player: his eye, the target, the stage's angle and distance, and his own look. */
export const registroS = () => ({
  pos: vec(),
  trg: vec(),
  rot: vec(...INICIAL),
  track: LEJOS,
  rot2: vec(0, 2048, 0),
  interp: 0,
})

export const registroU = () => ({ pos: vec(), trg: vec(), rot: vec(), track: LEJOS, pad: 0 })
export const registroW = () => ({ pos: vec(), trg: vec(), rot: vec(), track: LEJOS, zoom: ZOOM })
