// The interpreter of track programs: words of 4 bytes that hold a note or a command. All functions act on
// the driver's current track `mt`.
import type { Driver } from './driver'
import type { Pista } from './estado'
import { FREQ, PANT, RDM, SE_PANT, VIBX } from './tablas'

/** Tracks below this one play the song, the others the effects. */
export const MUSICA = 13

/** A program that reads this many words without a note or a rest has ended. */
const PALABRAS_MAX = 256

/**
 * Notes from here on pick an instrument instead of a pitch: 0x48 loads slot 0x4f and sounds at
 * note 0x24.
 */
const NOTA_PERCUSION = 0x48
/**
 * It has no entry in `COMANDOS`: `bendch` takes it, and `tx_read` skips one that it still meets.
 */
const DOBLEZ = 0xe4

/** What reading does after a command. */
const SIGUE = 0
/**
 * Reading stops but the program goes on; a rest and a prolonged note answer this.
 */
const ESPERA = 1
const TERMINA = 2

const s8 = (b: number) => (b << 24) >> 24

/** A slide's change per step, capped as the driver caps it. */
const pendiente = (diferencia: number, pasos: number) =>
  Math.sign(diferencia) * Math.min(0x7f0, Math.floor(Math.abs(diferencia) / pasos))

/** One tick of the track; true when its program has ended. */
export function sound_sub(d: Driver): boolean {
  // `tmp` is added on each tick and a step falls due at 256, so 128 gives one step every two
  // ticks. The remainder stays in `tmpd`, which keeps uneven tempos right on average.
  const w = d.w[d.mt]!
  d.keyfg = false
  w.tmpd += w.tmp
  if (d.mt < MUSICA && d.kaihi_time) {
    // A `kaihi_time` of 100 gives 3, so a tempo of 128 advances by 125 per tick. A tempo not above
    // `f` is left alone, or the track would stand still or run backwards.
    const f = d.kaihi_time >> 5
    if (f < w.tmp) w.tmpd -= f
  }
  if (w.tmpd >= 256) {
    w.tmpd &= 0xff
    // A length of 0 wraps to 255 here and so lasts 256 steps.
    w.ngc = (w.ngc - 1) & 0xff
    if (w.ngc) keych(d, w)
    else if (tx_read(d, w)) {
      keyoff(d)
      return true
    }
    // The tempo comes before the bend, since `swpadset` turns steps into ticks with the current
    // `tmp`.
    tempo_ch(w)
    bendch(w)
    vol_compute(d, w)
  } else note_cntl(d, w)
  if (d.keyfg) d.keyons |= 1 << d.mt
  return false
}

function keyoff(d: Driver): void {
  d.keyoffs |= 1 << d.mt
}

/** Reads commands up to the next note or rest; true at the end of the program. */
function tx_read(d: Driver, w: Pista): boolean {
  const buf = w.buf!
  for (let n = 0; n < PALABRAS_MAX; n++) {
    const p = w.p
    if (p + 4 > buf.length) return true
    // The command is the last byte of the word, and its operands run backwards from it.
    const d4 = buf[p]!
    const d3 = buf[p + 1]!
    const d2 = buf[p + 2]!
    const c = buf[p + 3]!
    if (c === 0) return true
    // The pointer moves on before the command runs: loop starts store the position after their own
    // word, and jumps overwrite it.
    w.p = p + 4
    if (c < 0x80) {
      // `ngg` is still that of the previous note: after a gate of 100 the new note is tied on,
      // with its own pitch but no key-on.
      if (w.ngg < 100 && d4) d.keyfg = true
      note_set(d, w, c, d2, d3, d4)
      return false
    }
    const sigue = COMANDOS[c]?.(d, w, d2, d3, d4) ?? SIGUE
    if (sigue !== SIGUE) return sigue === TERMINA
  }
  return true
}

function note_set(d: Driver, w: Pista, nota: number, largo: number, puerta: number, fuerza: number): void {
  w.ngs = largo
  w.ngg = puerta
  w.vol = fuerza & 0x7f
  note_compute(d, w, nota)
  w.ngc = largo
  // Steps until the key-off: 48 steps at a gate of 50 give 24. At 100 the next word is read before
  // the count runs out, so the note is not released. The least is 1, as 0 means that no key-off is
  // pending.
  w.ngo = Math.floor((puerta * largo) / 100) || 1
}

function note_compute(d: Driver, w: Pista, nota: number): void {
  if (nota >= NOTA_PERCUSION) {
    tone_set(d, w, (nota + 7) & 0xff)
    nota = 0x24
  }
  // Pitch counts 256ths of a semitone; from 96 semitones (0x6000) on it wraps.
  let x = ((nota + w.ptps) << 8) + w.tund + w.lp1_freq + w.lp2_freq
  while (x >= 0x6000) x -= 0x6000
  const antes = w.swpd
  w.vibcc = w.vibhc = w.vib_tmp_cnt = w.vib_tbl_cnt = w.vibd = 0
  w.swpd = x
  const r = d.tr[d.mt]!
  // Undoes the short release that `keych` may have set on the last step.
  r.rr = w.rrd
  r.env3_fg = true
  w.swpc = w.swsc
  if (w.swpc) {
    w.swphc = w.swshc
    if (w.swsk) {
      w.swpm = x
      w.swpd = antes
    } else {
      // The upper byte of `swss` is a signed distance: 0x0200 starts two semitones below the note,
      // 0xfe00 two above, and the slide leads back to `x`.
      w.swpd += w.swss >= 0x7f01 ? 0x10000 - w.swss : -w.swss
      swpadset(w, x)
    }
  }
  freq_set(d, w, w.swpd)
}

function tone_set(d: Driver, w: Pista, n: number): void {
  const v = d.voces[n & 0xff]
  // An empty slot leaves the previous instrument in place.
  if (!v) return
  const r = d.tr[d.mt]!
  r.addr = v.addr
  r.addr_fg = true
  w.macro = v.note
  w.micro = v.tune
  r.a_mode = v.a_mode ? 5 : 1
  r.ar = ~v.ar & 0x7f
  r.dr = ~v.dr & 0x0f
  r.env1_fg = true
  r.s_mode = MODO_SOSTEN[v.s_mode] ?? 5
  r.sr = ~v.sr & 0x7f
  r.sl = v.sl & 0x0f
  r.env2_fg = true
  r.r_mode = v.r_mode ? 7 : 3
  r.rr = w.rrd = ~v.rr & 0x1f
  r.env3_fg = true
  // A nonzero `panmod` keeps the track's own pan. Otherwise a bank pan of 10 becomes 20, the
  // middle of 0 to 40.
  if (!w.panmod) {
    w.panf = 2 * v.pan
    w.pand = v.pan * 512
  }
  w.dec_vol = v.decl_vol
}

const MODO_SOSTEN = [3, 7, 1]

/** Writes the chip's pitch for a pitch index in 256ths of a semitone. */
function freq_set(d: Driver, w: Pista, indice: number): void {
  const nt = (indice + w.micro) | 0
  const f = nt & 0xff
  const t = (((nt >> 8) & 0xff) + w.macro) & 0x7f
  const base = FREQ[t]
  let pitch = 0
  if (base !== undefined) {
    let dif = (FREQ[t + 1] ?? base) - base
    if (dif < 0) dif = 0xc9
    // The distance to the next semitone times `f` / 256, in two parts: for 0x120 and 0x80 they are
    // 0x10 + 0x80 = 0x90.
    pitch = (((dif & 0xff) * f) >> 8) + ((dif >> 8) & 0xff) * f + base
  }
  const r = d.tr[d.mt]!
  r.pitch = pitch & 0xffff
  r.pitch_fg = true
}

function volxset(d: Driver, w: Pista): void {
  const v = Math.max(0, Math.min(127, w.vol + w.lp1_vol + w.lp2_vol))
  // The track volume has 8 fractional bits: 127 with a note strength of 127 gives 63.
  const vd = ((((w.pvod >> 8) & 0xff) * v) >> 8) & 0xff
  vol_set(d, w, Math.max(0, vd - w.dec_vol))
}

function vol_set(d: Driver, w: Pista, vd: number): void {
  const r = d.tr[d.mt]!
  const canal = d.mt - MUSICA
  // Effects whose kind is not 0 take pan (0 to 64) and volume from their channel. The rest use the
  // track's pan (0 to 40), and only the music is scaled by `master`, where 0x10000 is full.
  if (canal >= 0 && d.se_playing[canal]!.kind) {
    const pan = d.sound_mono_fg ? 32 : d.se_pan[canal]!
    const v = (vd * d.se_vol[canal]!) >> 16
    r.vol_r = v * SE_PANT[pan]!
    r.vol_l = v * SE_PANT[64 - pan]!
  } else {
    const pan = d.sound_mono_fg ? 20 : Math.max(0, Math.min(40, w.pand >> 8))
    const v = canal < 0 ? (vd * d.master[d.mt]!) / 0x10000 : vd
    r.vol_r = v * PANT[pan]!
    r.vol_l = v * PANT[40 - pan]!
  }
  r.vol_fg = true
}

/** A step inside a note. */
function keych(d: Driver, w: Pista): void {
  // A slow release is shortened on the last step, so that the voice fades before the next key-on;
  // tied notes are spared.
  if (w.ngg < 100 && w.ngc === 1 && w.rrd >= 8) {
    const r = d.tr[d.mt]!
    r.rr = 7
    r.env3_fg = true
  }
  if (w.ngo && --w.ngo === 0) keyoff(d)
  let escribir = false
  if (w.swpc) {
    if (w.swphc) w.swphc--
    else {
      if (w.swsk) por_compute(w)
      else {
        w.swpc--
        // The last step lands on the target itself, which makes up for the rounding in `swpad`.
        if ((w.swpc & 0xff) === 0) w.swpd = w.swpm
        else w.swpd += w.swpad
      }
      escribir = true
    }
  }
  let onda = 0
  if (w.vibdm) {
    // For `vibhs` steps there is no vibrato, then the depth grows by `vibad` in each of `vibcs`
    // steps, then it stays at `vibdm`.
    if (w.vibhc !== w.vibhs) w.vibhc = (w.vibhc + 1) & 0xff
    else {
      if (w.vibcc === w.vibcs) w.vibd = w.vibdm
      else {
        w.vibd = w.vibcc ? w.vibd + w.vibad : w.vibad
        w.vibcc++
      }
      w.vib_tmp_cnt += w.vibcad
      if (w.vib_tmp_cnt >= 256) {
        w.vib_tmp_cnt &= 0xff
        onda = vib_compute(w)
        escribir = true
      }
    }
  }
  const azar = random(w)
  // Wave and random offset go into the written pitch but not into `swpd`, so they do not add up.
  if (azar || escribir) freq_set(d, w, w.swpd + onda + azar)
}

/** A tick between two steps: pitch movements go on. */
function note_cntl(d: Driver, w: Pista): void {
  let fd = w.swpd
  let escribir = false
  // Holds are counted in steps by `keych`; here a slide moves only once its hold is over.
  if (w.swpc && !w.swphc) {
    if (w.swsk) por_compute(w)
    else w.swpd += w.swpad
    fd = w.swpd
    escribir = true
  }
  if (w.vibd && w.vibhs === w.vibhc) {
    w.vib_tmp_cnt += w.vibcad
    if (w.vib_tmp_cnt >= 256) {
      w.vib_tmp_cnt &= 0xff
      fd += vib_compute(w)
      escribir = true
    }
  }
  const azar = random(w)
  if (azar || escribir) freq_set(d, w, fd + azar)
}

/** Volume and pan slides; a new pan is heard from the next volume write on. */
function vol_compute(d: Driver, w: Pista): void {
  if (w.pvoc) {
    // A capped slide jumps at its end: from 0 to 127 in 4 steps it adds 0x7f0 three times, which
    // reaches 23, and then sets 127.
    if (--w.pvoc === 0) w.pvod = w.pvom << 8
    else w.pvod += w.pvoad
  }
  // A rest sets `vol` to 0; the register then keeps its value, so the release can still be heard.
  if (w.vol) volxset(d, w)
  if (w.panc) {
    if (--w.panc === 0) w.pand = w.panm
    else w.pand += w.panad
    w.panf = w.pand >> 8
  }
}

function tempo_ch(w: Pista): void {
  if (!w.tmpc) return
  if (--w.tmpc === 0) w.tmpw = (w.tmpm & 0xff) << 8
  else w.tmpw += w.tmpad
  w.tmp = (w.tmpw >> 8) & 0xff
}

/** A bend word is taken at the step of the note before it. */
function bendch(w: Pista): void {
  const buf = w.buf!
  const p = w.p
  // A bend waits while a slide is running. Once taken, its word is passed over for `tx_read`.
  if (w.swpc || p + 4 > buf.length || buf[p + 3] !== DOBLEZ) return
  w.swphc = buf[p + 2]!
  w.swpc = buf[p + 1]!
  w.p = p + 4
  swpadset(w, ((buf[p]! + w.ptps) << 8) + w.tund)
}

function swpadset(w: Pista, destino: number): void {
  if (!w.swpc) return
  // 6 steps at tempo 128 make 12 ticks; two semitones (512) then give 42 per tick.
  const ticks = Math.max(1, Math.floor((w.swpc * 256) / Math.max(1, w.tmp)))
  w.swpm = Math.max(0, Math.min(0x5fff, destino))
  w.swpad = Math.trunc((w.swpm - w.swpd) / ticks)
}

function por_compute(w: Pista): void {
  const falta = w.swpm - w.swpd
  if (falta === 0) {
    w.swpc = 0
    return
  }
  const a = Math.abs(falta)
  // Moves by `swsc` / 256 of the distance left: 0x200 and 64 give 128. The minimum of 1 makes sure
  // that the target is reached, and the call after that ends the slide.
  const m = Math.max(1, (a >> 8) * w.swsc + (((a & 0xff) * w.swsc) >> 8))
  w.swpd += falta > 0 ? m : -m
}

function vib_compute(w: Pista): number {
  w.vib_tbl_cnt = (w.vib_tbl_cnt + w.vib_tc_ofst) & 0x3f
  const onda = VIBX[w.vib_tbl_cnt & 0x1f]!
  // 0x1000 gives an eighth of the table's value and 0x8000 all of it; from there each 0x100 adds
  // half of it.
  const v =
    w.vibd <= 0x7fff ? (((w.vibd >> 7) & 0xfe) * onda) >> 8 : ((((w.vibd >> 8) & 0x7f) + 2) * onda) >> 1
  return w.vib_tbl_cnt >= 32 ? -v : v
}

function random(w: Pista): number {
  if (!w.rdms) return 0
  w.rdmc += w.rdms
  if (w.rdmc <= 256) return 0
  w.rdmc &= 0xff
  w.rdmo = (w.rdmo + 1) & 0x7f
  // `rdmo` goes up to 127, so the table needs 129 entries.
  return ((RDM[w.rdmo + 1]! << 8) + RDM[w.rdmo]!) & w.rdmd
}

type Comando = (d: Driver, w: Pista, d2: number, d3: number, d4: number) => number | undefined

/** Rate of the vibrato and its step through the wave, by the upper end of the operand's range. */
const VIBRATO = [
  { hasta: 31, paso: 1, factor: 8 },
  { hasta: 63, paso: 2, factor: 4 },
  { hasta: 127, paso: 4, factor: 2 },
  { hasta: 254, paso: 8, factor: 1 },
  { hasta: 255, paso: 16, factor: 1 },
]

const instrumento: Comando = (d, w, d2) => {
  keyoff(d)
  tone_set(d, w, d2)
  return SIGUE
}

/** By the word's command byte. */
const COMANDOS: (Comando | undefined)[] = []
const definir = (byte: number, c: Comando) => {
  COMANDOS[byte] = c
}

definir(0xd0, (_, w, d2) => {
  w.tmp = d2
  return SIGUE
})
definir(0xd1, (_, w, d2, d3) => {
  w.tmpc = d2
  w.tmpm = d3
  w.tmpw = w.tmp << 8
  const dif = Math.max(-127, Math.min(127, d3 - w.tmp))
  w.tmpad = pendiente(dif * 256, Math.max(1, d2))
  return SIGUE
})
definir(0xd2, instrumento)
definir(0xd3, instrumento)
definir(0xd4, instrumento)
definir(0xd5, (_, w, d2) => {
  w.pvod = d2 << 8
  w.pvoc = 0
  return SIGUE
})
definir(0xd6, (_, w, d2, d3) => {
  w.pvoc = d2
  w.pvom = d3
  w.pvoad = d2 ? pendiente((d3 << 8) - w.pvod, d2) : 0
  return SIGUE
})
definir(0xd7, (d, _, d2, d3, d4) => {
  const r = d.tr[d.mt]!
  r.a_mode = 1
  r.ar = ~d2 & 0x7f
  r.dr = ~d3 & 0x0f
  r.sl = d4 & 0x0f
  r.env1_fg = true
  return SIGUE
})
definir(0xd8, (d, _, d2) => {
  const r = d.tr[d.mt]!
  r.s_mode = 3
  r.sr = ~d2 & 0x7f
  r.env2_fg = true
  return SIGUE
})
definir(0xd9, (d, w, d2) => {
  const r = d.tr[d.mt]!
  r.r_mode = 3
  r.rr = w.rrd = ~d2 & 0x1f
  r.env3_fg = true
  return SIGUE
})
definir(0xdd, (_, w, d2, d3) => {
  // Nonzero keeps later instruments from changing the pan. The position is signed around the
  // middle: 0xec (-20) gives 0, and 20 gives 40.
  w.panmod = d2
  w.panf = (d3 + 20) & 0xff
  w.pand = w.panf << 8
  w.panc = 0
  return SIGUE
})
definir(0xde, (_, w, d2, d3) => {
  w.panc = d2
  const destino = (d3 + 20) & 0xff
  w.panm = destino << 8
  w.panad = d2 ? pendiente((destino - w.panf) * 256, d2) : 0
  return SIGUE
})
definir(0xdf, (_, w, d2) => {
  w.ptps = s8(d2)
  return SIGUE
})
definir(0xe0, (_, w, d2) => {
  w.tund = s8(d2) * 4
  return SIGUE
})
definir(0xe1, (_, w, d2, d3, d4) => {
  w.vibhs = d2
  const v = VIBRATO.find(v => d3 <= v.hasta)!
  w.vib_tc_ofst = v.paso
  // The factors keep `vibcad` below 256, so the wave moves at most once per tick: 40 gives 160,
  // with steps of 2.
  w.vibcad = d3 * v.factor
  w.vibd = w.vibdm = d4 << 8
  return SIGUE
})
definir(0xe2, (_, w, d2) => {
  w.vibcs = d2
  // Divides the depth set by 0xe1, which therefore has to come first.
  w.vibad = d2 ? Math.floor(w.vibdm / d2) : 0
  return SIGUE
})
definir(0xe3, (_, w, d2, d3, d4) => {
  w.rdms = d2
  w.rdmd = (d3 << 8) + d4
  w.rdmc = w.rdmo = 0
  return SIGUE
})
definir(0xe5, (_, w, d2, d3, d4) => {
  // Only stored here: `note_compute` starts the slide with the next note.
  w.swsk = 0
  w.swshc = d2
  w.swsc = d3
  w.swss = d4 << 8
  return SIGUE
})
definir(0xe6, (_, w, d2) => {
  w.swshc = 0
  w.swsc = d2
  w.swsk = d2 ? 1 : 0
  return SIGUE
})
definir(0xe7, (_, w) => {
  w.lp1 = w.p
  w.lp1_cnt = w.lp1_freq = w.lp1_vol = 0
  return SIGUE
})
definir(0xe8, (d, w, d2, d3, d4) => {
  // A stop order lets an endless loop run on into the words after it.
  if (d2 === 0 && d.stop_jouchuu_se) {
    w.lp1_vol = w.lp1_freq = 0
    d.stop_jouchuu_se++
    return SIGUE
  }
  if (w.lp1 < 0) return SIGUE
  w.lp1_cnt = (w.lp1_cnt + 1) & 0xff
  // `d2` counts all passes: with 3 the section is heard three times. With 0 the condition holds on
  // every pass, also when the count wraps.
  if (w.lp1_cnt !== d2 || w.lp1_cnt === 0) {
    w.lp1_vol += s8(d3)
    w.lp1_freq += s8(d4) * 8
    w.p = w.lp1
  } else w.lp1_vol = w.lp1_freq = 0
  return SIGUE
})
definir(0xe9, (_, w) => {
  w.lp2 = w.p
  w.lp2_cnt = w.lp2_freq = w.lp2_vol = 0
  return SIGUE
})
definir(0xea, (_, w, d2, d3, d4) => {
  if (w.lp2 < 0) return SIGUE
  w.lp2_cnt = (w.lp2_cnt + 1) & 0xff
  if (w.lp2_cnt !== d2 || w.lp2_cnt === 0) {
    w.lp2_vol += s8(d3)
    w.lp2_freq += s8(d4) * 8
    w.p = w.lp2
  }
  return SIGUE
})
definir(0xeb, (_, w) => {
  w.lp3 = w.p
  return SIGUE
})
definir(0xec, (d, w) => {
  if (w.lp3 < 0) keyoff(d)
  else w.p = w.lp3
  return SIGUE
})
definir(0xed, (_, w) => {
  w.kak1 = w.p
  w.kakfg = 0
  return SIGUE
})
// The section between bracket start and second turn plays as A B A C.
definir(0xee, (_, w) => {
  // The first turn goes on into B, the second stores the start of C and returns to A, and the
  // third jumps from the end of A to C.
  if (w.kakfg === 1) {
    w.kakfg = 2
    w.kak2 = w.p
    w.p = w.kak1
  } else {
    if (w.kakfg === 2) w.p = w.kak2
    w.kakfg = 1
  }
  return SIGUE
})
definir(0xf2, (d, w, d2) => {
  keyoff(d)
  w.ngs = w.ngc = d2
  // A gate of 0 lets the next note key on, even if the one before the rest was tied.
  w.ngg = w.vol = w.ngo = 0
  return ESPERA
})
definir(0xf3, (_, w, d2, d3) => {
  // Prolongs the sounding note: new length and key-off, but no key-on and no new pitch.
  w.ngs = w.ngc = d2
  w.ngg = d3
  w.ngo = Math.floor((d3 * d2) / 100) || 1
  return ESPERA
})
definir(0xff, d => {
  keyoff(d)
  return TERMINA
})
