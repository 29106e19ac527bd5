// What the sequencer keeps for each track: the state of its program and a mirror of its voice's registers.
import type { Voz } from './voz'

const PISTA = {
  // Note timing, in steps; `ngg` is the gate in percent of the note's length.
  ngs: 0,
  ngg: 0,
  ngc: 1,
  ngo: 0,
  // Tempo: 256 makes one step in each tick.
  tmp: 255,
  tmpd: 1,
  tmpc: 0,
  tmpw: 0,
  tmpm: 0,
  tmpad: 0,
  // Volume; `pvod` is the track's volume × 256, so a track is silent until its first volume command.
  vol: 127,
  pvod: 127,
  pvoc: 0,
  pvom: 0,
  pvoad: 0,
  dec_vol: 0,
  // Pan on the scale 0..40.
  panf: 10,
  pand: 2560,
  panc: 0,
  panm: 0,
  panad: 0,
  panmod: 0,
  // Pitch in 256ths of a semitone; `macro` and `micro` belong to the instrument.
  ptps: 0,
  tund: 0,
  macro: 0,
  micro: 0,
  swpd: 0,
  rrd: 0,
  // Sweep and portamento (`swsk` 1).
  swpc: 0,
  swphc: 0,
  swpad: 0,
  swpm: 0,
  swsc: 0,
  swshc: 0,
  swsk: 0,
  swss: 0,
  // Vibrato.
  vibhs: 0,
  vibhc: 0,
  vibcad: 0,
  vib_tc_ofst: 1,
  vib_tmp_cnt: 0,
  vib_tbl_cnt: 0,
  vibdm: 0,
  vibd: 0,
  vibcs: 0,
  vibcc: 0,
  vibad: 0,
  // Random pitch.
  rdms: 0,
  rdmc: 0,
  rdmo: 0,
  rdmd: 0,
  // Two loops, a repeat mark and a bracket; positions are −1 for none.
  lp1: -1,
  lp2: -1,
  lp1_cnt: 0,
  lp2_cnt: 0,
  lp1_vol: 0,
  lp2_vol: 0,
  lp1_freq: 0,
  lp2_freq: 0,
  lp3: -1,
  kak1: 0,
  kak2: 0,
  kakfg: 0,
}

export type Pista = typeof PISTA & {
  /** The program and the byte position of its next word. */
  buf: Uint8Array | null
  p: number
}

export const pistaNueva = (): Pista => ({ buf: null, p: 0, ...PISTA })

/** Puts the track at the start of a program, all else fresh. */
export function cargarPista(w: Pista, buf: Uint8Array | null, p: number): void {
  Object.assign(w, PISTA)
  w.buf = buf
  w.p = p
}

export interface Registros {
  vol_l: number
  vol_r: number
  vol_fg: boolean
  pitch: number
  pitch_fg: boolean
  addr: number
  addr_fg: boolean
  a_mode: number
  ar: number
  dr: number
  env1_fg: boolean
  s_mode: number
  sr: number
  sl: number
  env2_fg: boolean
  r_mode: number
  rr: number
  env3_fg: boolean
}

export const regNuevo = (): Registros => ({
  vol_l: 0,
  vol_r: 0,
  vol_fg: false,
  pitch: 0,
  pitch_fg: false,
  addr: 0,
  addr_fg: false,
  a_mode: 1,
  ar: 0,
  dr: 0,
  env1_fg: false,
  s_mode: 3,
  sr: 0,
  sl: 0,
  env2_fg: false,
  r_mode: 3,
  rr: 0,
  env3_fg: false,
})

/** Writes what has changed in the mirror into the voice. */
export function volcar(r: Registros, v: Voz): void {
  if (r.vol_fg) {
    v.volL = Math.min(0x3fff, r.vol_l)
    v.volR = Math.min(0x3fff, r.vol_r)
    r.vol_fg = false
  }
  if (r.pitch_fg) {
    v.pitch = r.pitch
    r.pitch_fg = false
  }
  if (r.addr_fg) {
    v.start = r.addr
    r.addr_fg = false
  }
  if (r.env1_fg) {
    v.amode = r.a_mode
    v.ar = r.ar
    v.dr = r.dr
    v.sl = r.sl
    r.env1_fg = false
  }
  if (r.env2_fg) {
    v.smode = r.s_mode
    v.sr = r.sr
    v.sl = r.sl
    r.env2_fg = false
  }
  if (r.env3_fg) {
    v.rmode = r.r_mode
    v.rr = r.rr
    r.env3_fg = false
  }
}

/** An instrument as the sample bank gives it; rates are stored inverted. */
export interface Instrumento {
  addr: number
  note: number
  tune: number
  a_mode: number
  ar: number
  dr: number
  s_mode: number
  sr: number
  sl: number
  r_mode: number
  rr: number
  pan: number
  decl_vol: number
}
