// The sound driver: one song on 13 tracks and eight effect channels, one tick every 448 output samples.
// Track n always drives voice n.
import { CODIGO } from '../comun/codigos_sonido'
import { cargarPista, type Instrumento, pistaNueva, type Registros, regNuevo, volcar } from './estado'
import { MUSICA, sound_sub } from './programas'
import type { Voz } from './voz'

export const PISTAS = 21
export const CANALES = PISTAS - MUSICA

const TODAS = (1 << PISTAS) - 1
const BITS_MUSICA = (1 << MUSICA) - 1
/** Full level of a fade, a duck or a master. */
const LLENO = 0x10000

const DUCK_VOZ = { hasta: 0x6000, paso: 245 }
const DUCK_PRIMERA = { hasta: 0x5000, paso: 204 }

const ESPERA = 2
const SUENA = 3
const ACABA = 4
/** Play code of a song that fades out to its end. */
const APAGANDO = -1

/** The effect bank: records of 16 bytes for the ids from 128 on, then the track programs. */
const QTN_PROGRAMAS = 0x800
const SE_BANCO = 128
const SE_PISTAS_MAX = 3

/** Fade steps a tick by code word. */
const FUNDIDOS: Record<number, number> = {
  [CODIGO.entra1s]: 655,
  [CODIGO.entra3s]: 218,
  [CODIGO.entra5s]: 131,
  [CODIGO.sale05s]: 1310,
  [CODIGO.sale1s]: 655,
  [CODIGO.sale3s]: 218,
  [CODIGO.sale5s]: 131,
  [CODIGO.termina05s]: 1310,
  [CODIGO.termina1s]: 655,
  [CODIGO.termina3s]: 218,
  [CODIGO.termina5s]: 131,
}
const EVASION = { pistas2y3: 43, resto: 81 }

interface Efecto {
  code: number
  pri: number
  kind: number
  character: number
  buf: Uint8Array | null
  p: number
}

const efectoNuevo = (): Efecto => ({ code: 0, pri: 0, kind: 0, character: 0, buf: null, p: 0 })

/** An effect's definition from the resident table. */
export interface EfectoResidente {
  pri: number
  kind: number
  character: number
  pistas: Uint8Array[]
}

export class Driver {
  readonly w = Array.from({ length: PISTAS }, pistaNueva)
  readonly tr: Registros[] = Array.from({ length: PISTAS }, regNuevo)
  /** Instruments by number. */
  readonly voces: (Instrumento | undefined)[] = new Array(256).fill(undefined)
  sng: Uint8Array | null = null
  qtn: Uint8Array | null = null
  res: (EfectoResidente | undefined)[] = []

  /** The track that a program runs on, and whether it keys on in this tick. */
  mt = 0
  keyfg = false
  song_end = TODAS
  keyons = 0
  keyoffs = 0
  sng_status = ESPERA
  sng_play_code = 0
  readonly codigos: number[] = []

  private readonly fade_time = new Int32Array(MUSICA)
  readonly fade_value = new Int32Array(MUSICA)
  readonly master = new Int32Array(MUSICA).fill(LLENO)
  private fadein_time = 0
  /** Music tracks that have faded out. */
  private fout_term = 0
  private fadein_fg = 0
  private kaihi_fg = false
  /** The evasion's slow-down, 0..256. */
  kaihi_time = 0

  readonly se_playing = Array.from({ length: CANALES }, efectoNuevo)
  readonly se_request = Array.from({ length: CANALES }, () => ({ ...efectoNuevo(), fuente: 0 }))
  readonly se_vol = new Int32Array(CANALES)
  readonly se_pan = new Int32Array(CANALES).fill(32)
  readonly se_fuente = new Int32Array(CANALES)
  /** 1 asks the next endless loop to end; 2 and more: one has. */
  stop_jouchuu_se = 0

  pausa = false
  sound_mono_fg = false
  vox = false
  private vox_on_vol = 0
  private syukan = false
  private syukan_vol = 0

  /** `alEmpezar`: an effect that carries a positional source starts on a channel. */
  constructor(
    private readonly chip: readonly Voz[],
    private readonly alEmpezar: (canal: number, fuente: number) => void,
  ) {}

  tick(): void {
    for (let i = 0; i < this.codigos.length; i++) this.codigo(this.codigos[i]!)
    this.codigos.length = 0
    this.pasoCancion()
    for (let i = 0; i < CANALES; i++) {
      if (this.se_request[i]!.code) {
        this.se_off(i)
        this.se_adrs_set(i)
      } else this.pasoPista(MUSICA + i)
    }
    if (this.stop_jouchuu_se >= 2) this.stop_jouchuu_se = 0
    this.spuwr()
  }

  /** Silence at once: all tracks ended, no song. */
  callar(): void {
    this.song_end = TODAS
    this.sng_play_code = 0
    this.sng_status = ESPERA
    // Nothing is left to stop; the next looping effect must not pay for it.
    this.stop_jouchuu_se = 0
  }

  private codigo(c: number): void {
    if (c === this.sng_play_code) return
    if (c >= CODIGO.cancion && c <= CODIGO.cancion + 15) {
      if (this.sng_play_code === APAGANDO) {
        this.fade_time.fill(0)
        this.fade_value.fill(0)
        this.master.fill(0)
        this.fout_term = 0
      }
      this.sng_status = ESPERA
      this.sng_play_code = c
      this.sng_off()
      this.finEvasion()
      return
    }
    switch (c) {
      case CODIGO.calla:
        this.pausa = true
        break
      case CODIGO.sigue:
        this.pausa = false
        break
      case CODIGO.entra1s:
      case CODIGO.entra3s:
      case CODIGO.entra5s:
        this.fundirEntrada(c)
        break
      case CODIGO.sale05s:
      case CODIGO.sale1s:
      case CODIGO.sale3s:
      case CODIGO.sale5s:
        this.fundirSalida(FUNDIDOS[c]!)
        break
      case CODIGO.termina05s:
      case CODIGO.termina1s:
      case CODIGO.termina3s:
      case CODIGO.termina5s:
        this.fundirSalida(FUNDIDOS[c]!)
        this.sng_play_code = APAGANDO
        break
      case CODIGO.evasion:
        // The first two tracks stay; the rest of the song thins out, and all of it slows down.
        this.fade_time[2] = this.fade_time[3] = EVASION.pistas2y3
        for (let t = 4; t < MUSICA; t++) if (!(this.fout_term & (1 << t))) this.fade_time[t] = EVASION.resto
        this.fadein_time = 0
        this.kaihi_fg = true
        break
      case CODIGO.primeraPersona:
        this.syukan = true
        break
      case CODIGO.terceraPersona:
        this.syukan = false
        break
      case CODIGO.para:
        this.sng_play_code = 0
        this.sng_off()
        break
      case CODIGO.mono:
        this.sound_mono_fg = true
        break
      case CODIGO.estereo:
        this.sound_mono_fg = false
        break
      case CODIGO.cortaBucles:
        this.stop_jouchuu_se = 1
        break
    }
  }

  private finEvasion(): void {
    this.kaihi_fg = false
    this.kaihi_time = 0
  }

  private fundirEntrada(c: number): void {
    if (this.sng_play_code === APAGANDO) return
    if (this.sng_status < SUENA) this.fadein_fg = c
    else {
      this.fadein_time = FUNDIDOS[c]!
      this.fade_time.fill(0)
      this.fout_term = 0
    }
    this.finEvasion()
  }

  private fundirSalida(paso: number): void {
    for (let t = 0; t < MUSICA; t++) if (!(this.fout_term & (1 << t))) this.fade_time[t] = paso
    this.fadein_time = 0
  }

  private pasoCancion(): void {
    if (this.sng_status === ESPERA) {
      if (this.sng_play_code === 0 || this.sng_play_code === APAGANDO) return
      this.sng_adrs_set(this.sng_play_code)
      this.fade_time.fill(0)
      this.fade_value.fill(this.fadein_fg ? LLENO : 0)
      this.fadein_time = this.fadein_fg ? FUNDIDOS[this.fadein_fg]! : 0
      this.fadein_fg = 0
      this.fout_term = 0
      this.sng_status = SUENA
    } else if (this.sng_status === SUENA) {
      this.fadeInt()
      this.kaihi_time = this.kaihi_fg ? Math.min(256, this.kaihi_time + 1) : Math.max(0, this.kaihi_time - 16)
      for (let t = 0; t < MUSICA; t++) this.pasoPista(t)
      if ((this.song_end & BITS_MUSICA) === BITS_MUSICA) this.sng_status = ACABA
    } else {
      this.sng_off()
      this.sng_play_code = 0
      this.sng_status = ESPERA
    }
  }

  /** Fades and ducks of the music. */
  private fadeInt(): void {
    let funde = false
    for (let t = 0; t < MUSICA; t++) {
      if (!this.fade_time[t]) continue
      funde = true
      this.fade_value[t]! += this.fade_time[t]!
      if (this.fade_value[t]! < LLENO) continue
      this.fade_value[t] = LLENO
      this.fade_time[t] = 0
      this.fout_term |= 1 << t
    }
    if (funde) {
      if (this.fout_term === BITS_MUSICA && this.sng_play_code === APAGANDO) this.sng_status = ACABA
    } else {
      this.vox_on_vol = acercar(this.vox_on_vol, this.vox ? DUCK_VOZ.hasta : 0, DUCK_VOZ.paso)
      if (this.fadein_time) this.subir()
    }
    this.syukan_vol = acercar(this.syukan_vol, this.syukan ? DUCK_PRIMERA.hasta : 0, DUCK_PRIMERA.paso)
    const duck = Math.max(this.vox_on_vol, this.syukan_vol)
    for (let t = 0; t < MUSICA; t++) this.master[t] = Math.max(0, LLENO - Math.max(this.fade_value[t]!, duck))
  }

  private subir(): void {
    let queda = 0
    for (let t = 0; t < MUSICA; t++) {
      this.fade_value[t] = Math.max(0, this.fade_value[t]! - this.fadein_time)
      queda |= this.fade_value[t]!
    }
    if (!queda) this.fadein_time = 0
  }

  private pasoPista(t: number): void {
    const bit = 1 << t
    if (this.song_end & bit) return
    const w = this.w[t]!
    this.mt = t
    if (w.buf && !sound_sub(this)) return
    w.buf = null
    this.song_end |= bit
  }

  /** Puts all music tracks at the start of a song; the first step comes one tick later. */
  private sng_adrs_set(codigo: number): void {
    const f = this.sng
    if (!f) return
    const cabeza = palabra(f, (codigo & 15) * 4, 2)
    for (let t = 0; t < MUSICA; t++) {
      const p = palabra(f, cabeza + t * 4, 3)
      if (p) {
        cargarPista(this.w[t]!, f, p)
        this.song_end &= ~(1 << t)
      } else this.song_end |= 1 << t
    }
    this.keyons &= ~BITS_MUSICA
  }

  private sng_off(): void {
    for (let t = 0; t < MUSICA; t++) {
      this.tr[t]!.rr = 7
      this.tr[t]!.env3_fg = true
    }
    this.song_end |= BITS_MUSICA
    this.keyoffs |= BITS_MUSICA
  }

  /** Asks for an effect; it starts at the next tick. `fuente` is its positional source, 0 for none. */
  sePlay(codigo: number, fuente: number): void {
    const id = codigo & 0xff
    const residente = id < SE_BANCO ? this.res[id] : undefined
    const banco = id < SE_BANCO ? null : this.qtn
    if (!residente && !banco) return
    const ficha = (id - SE_BANCO) * 16
    const pri = residente?.pri ?? palabra(banco!, ficha, 1)
    const kind = residente?.kind ?? palabra(banco!, ficha + 2, 1)
    let ch = residente?.character ?? palabra(banco!, ficha + 3, 1)
    const pistas = residente
      ? residente.pistas.length
      : Math.min(SE_PISTAS_MAX, palabra(banco!, ficha + 1, 1))

    for (let i = 0; i < CANALES; i++) {
      if (!(this.song_end & (1 << (MUSICA + i)))) continue
      const e = this.se_playing[i]!
      e.code = e.pri = e.character = 0
    }
    for (let t = 0; t < pistas; t++) {
      const canal = this.elegirCanal(id, pri, ch, pistas)
      if (canal < 0) continue
      const r = this.se_request[canal]!
      r.code = codigo
      r.pri = pri
      r.kind = kind
      r.character = ch
      r.buf = residente ? residente.pistas[t]! : banco
      r.p = residente ? 0 : QTN_PROGRAMAS + palabra(banco!, ficha + 4 + t * 4, 3)
      r.fuente = fuente
      ch = 0
    }
  }

  /** The channel for one track of an effect; −1 when all are busy with more important ones. */
  private elegirCanal(id: number, pri: number, ch: number, pistas: number): number {
    for (let i = 0; i < CANALES; i++) {
      const suena = this.se_playing[i]!
      const pide = this.se_request[i]!
      if (suena.code && (suena.code & 0xff) === id && !pide.code) return i
      if (pistas === 1 && pide.code && (pide.code & 0xff) === id) return i
      if (ch && (suena.character === ch || pide.character === ch)) return i
    }
    let menor = -1
    let menorPri = 256
    for (let i = 0; i < CANALES; i++) {
      const suena = this.se_playing[i]!
      const pide = this.se_request[i]!
      if (!suena.code && !pide.code) return i
      const p = pide.code ? pide.pri : suena.pri
      if (p > menorPri) continue
      menor = i
      menorPri = p
    }
    return pri >= menorPri ? menor : -1
  }

  private se_off(i: number): void {
    const t = MUSICA + i
    this.tr[t]!.rr = 0
    this.tr[t]!.env3_fg = true
    this.song_end |= 1 << t
    this.keyoffs |= 1 << t
  }

  private se_adrs_set(i: number): void {
    const pide = this.se_request[i]!
    const suena = this.se_playing[i]!
    const code = pide.code
    suena.code = code
    suena.pri = pide.pri
    suena.kind = pide.kind
    suena.character = pide.character
    pide.code = pide.pri = pide.character = 0
    this.se_fuente[i] = pide.fuente
    pide.fuente = 0
    if (this.se_fuente[i]) this.alEmpezar(i, this.se_fuente[i]!)
    const t = MUSICA + i
    cargarPista(this.w[t]!, pide.buf, pide.p)
    this.se_vol[i] = (code & 0x3f00) * 2
    this.se_pan[i] = ((code >> 16) + 32) & 0x3f
    const resto = ~(1 << t)
    this.song_end &= resto
    this.keyons &= resto
    this.keyoffs &= resto
  }

  /** Hands the tick's work to the voices: key-offs, then registers, then key-ons. */
  private spuwr(): void {
    for (let t = 0; t < PISTAS; t++) if (this.keyoffs & (1 << t)) this.chip[t]!.keyOff()
    this.keyoffs = 0
    for (let t = 0; t < PISTAS; t++) volcar(this.tr[t]!, this.chip[t]!)
    for (let t = 0; t < PISTAS; t++) if (this.keyons & (1 << t)) this.chip[t]!.keyOn()
    this.keyons = 0
  }
}

const acercar = (v: number, destino: number, paso: number) =>
  v < destino ? Math.min(destino, v + paso) : Math.max(destino, v - paso)

/** Little-endian number of `n` bytes; what lies past the end of the file reads as 0. */
function palabra(f: Uint8Array, p: number, n: number): number {
  let v = 0
  for (let i = 0; i < n; i++) v |= (f[p + i] ?? 0) << (8 * i)
  return v
}
