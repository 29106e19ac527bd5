// The sound chip as the audio thread keeps it: sample memory, voices, driver and mixer. It needs nothing of
// a browser, so songs can be rendered anywhere.
import { lista, numero, registro } from '../comun/leer'
import { CANALES, Driver, type EfectoResidente, PISTAS } from './driver'
import type { Instrumento } from './estado'
import { MUSICA } from './programas'
import { Reverb } from './reverb'
import { RAM, Voz } from './voz'

/** Output samples for each tick of the driver. */
export const TICK = 448
export const HZ = 44100

const VOCES = 24
const FICHA = 16
/** What is cut off dies away within so many frames, 6 ms: without them one hears a click. */
const COLA = 256

const estereo = (n: number) => [new Float64Array(n), new Float64Array(n)] as const

export type MensajeChip =
  | { tipo: 'banco' | 'sng' | 'qtn'; buf: ArrayBuffer }
  /** The pack's table of resident effects as it was read; its records may have gaps. */
  | { tipo: 'residente'; datos: unknown }
  | { tipo: 'codigo'; codigo: number }
  | { tipo: 'vox' | 'espacial'; on: boolean }
  | { tipo: 'se'; codigo: number; fuente?: number }
  | { tipo: 'volumen'; v: number }
  | { tipo: 'estado' | 'callar' }

export interface EstadoChip {
  sng: number
  qtn: number
  status: number
  play: number
  song_end: string
  pausa: boolean
  ganMusica: number
  voces: number
  instrumentos: number
  master: number[]
  fade: number[]
}

/** An effect with a positional source starts on a channel. */
export interface AvisoCanal {
  tipo: 'canal'
  i: number
  fuente: number
}

export class SPU {
  readonly ram = new Uint8Array(RAM)
  readonly voces = Array.from({ length: VOCES }, () => new Voz(this.ram))
  readonly drv: Driver
  /** Frames left until the next tick. */
  private acum = 0
  private volMaster = 1
  /** Follows `volMaster`. */
  private volumen = 1
  /** Follows the pause of the music. */
  private ganMusica = 1
  private readonly revL = new Reverb()
  private readonly revR = new Reverb(23)
  private readonly prof = 0.5
  private espacial = false

  /** The last of what was silenced, and how much of it has been heard. */
  private readonly cola = { musica: estereo(COLA), efectos: estereo(COLA), oida: COLA }

  // Work space, one value for each frame of a stretch between two ticks.
  private readonly s = new Float64Array(TICK)
  private readonly gan = new Float64Array(TICK)
  private readonly vol = new Float64Array(TICK)
  private readonly izq = new Float64Array(TICK)
  private readonly der = new Float64Array(TICK)
  private readonly envioL = new Float64Array(TICK)
  private readonly envioR = new Float64Array(TICK)

  constructor(private readonly enviar: (m: AvisoCanal | EstadoChip) => void) {
    this.drv = new Driver(this.voces, (i, fuente) => this.enviar({ tipo: 'canal', i, fuente }))
  }

  mensaje(m: MensajeChip): void {
    const d = this.drv
    switch (m.tipo) {
      case 'banco':
        this.banco(new Uint8Array(m.buf))
        break
      case 'sng':
        d.sng = new Uint8Array(m.buf)
        break
      case 'qtn':
        d.qtn = new Uint8Array(m.buf)
        break
      case 'residente':
        d.res = leerResidente(m.datos)
        break
      case 'codigo':
        d.codigos.push(m.codigo >>> 0)
        break
      case 'vox':
        d.vox = m.on
        break
      case 'se':
        d.sePlay(m.codigo >>> 0, m.fuente ?? 0)
        break
      case 'espacial':
        this.espacial = m.on
        break
      case 'volumen':
        this.volMaster = m.v
        break
      case 'estado':
        this.enviar(this.estado())
        break
      case 'callar':
        this.callar()
        break
    }
  }

  /**
   * Renders one block: output 0 is the stereo mix, outputs 1 to 8 carry the effect channels that have a
   * place in the world. Nothing is cut off at full scale: `Limitador` sees to that, with all that joins them.
   */
  process(salidas: Float32Array[][]): void {
    const izq = salidas[0]?.[0]
    if (!izq) return
    const der = salidas[0]?.[1]
    const reparte = this.espacial && salidas.length > CANALES
    if (reparte) for (let i = 1; i <= CANALES; i++) salidas[i]![0]?.fill(0)
    for (let i = 0; i < izq.length; ) {
      if (this.acum === 0) {
        this.drv.tick()
        this.acum = TICK
      }
      const n = Math.min(this.acum, izq.length - i)
      this.mezclar(n, i, reparte ? salidas : null)
      this.volcarMezcla(this.izq, izq, i, n)
      if (der) this.volcarMezcla(this.der, der, i, n)
      this.acum -= n
      i += n
    }
  }

  /** Silence at once, but for a short tail: sample memory may be written anew before it is heard. */
  private callar(): void {
    const { s, cola, voces } = this
    if (voces.some(v => v.on)) {
      for (const x of [...cola.musica, ...cola.efectos]) x.fill(0)
      cola.oida = 0
    }
    voces.forEach((voz, v) => {
      if (!voz.on) return
      const [izq, der] = v < MUSICA ? cola.musica : cola.efectos
      const gan = v < MUSICA ? this.ganMusica : 1
      voz.llenar(s, 0, COLA)
      for (let k = 0; k < COLA; k++) {
        const x = (s[k]! * gan * (1 - k / COLA)) / 0x4000
        izq[k]! += x * voz.volL
        der[k]! += x * voz.volR
      }
      voz.callar()
    })
    this.drv.callar()
  }

  /** Adds what is left of a tail to the next `n` frames. */
  private sumarCola([colaL, colaR]: ReturnType<typeof estereo>, n: number): void {
    const { izq, der, cola } = this
    for (let k = 0, i = cola.oida; k < n && i < COLA; k++, i++) {
      izq[k]! += colaL[i]!
      der[k]! += colaR[i]!
    }
  }

  /** Mixes `n` frames; positional effects go straight to their outputs, from frame `i` on. */
  private mezclar(n: number, i: number, salidas: Float32Array[][] | null): void {
    const { s, gan, vol, izq, der, envioL, envioR, cola } = this
    const meta = this.drv.pausa ? 0 : 1
    for (let k = 0; k < n; k++) {
      gan[k] = this.ganMusica += (meta - this.ganMusica) * 0.003
      const falta = this.volMaster - this.volumen
      vol[k] = this.volumen += Math.max(-1 / COLA, Math.min(1 / COLA, falta))
    }
    // Close enough: a value that creeps towards 0 for ever becomes slow to compute with.
    if (Math.abs(meta - this.ganMusica) < 1e-6) this.ganMusica = meta
    izq.fill(0, 0, n)
    der.fill(0, 0, n)
    for (let v = 0; v < MUSICA; v++) {
      const voz = this.voces[v]!
      if (!voz.on) continue
      voz.llenar(s, 0, n)
      const gL = voz.volL / 0x4000
      const gR = voz.volR / 0x4000
      for (let k = 0; k < n; k++) {
        const x = s[k]! * gan[k]!
        izq[k]! += x * gL
        der[k]! += x * gR
      }
    }
    this.sumarCola(cola.musica, n)
    // Only the music has reverb.
    this.revL.proc(izq, envioL, n)
    this.revR.proc(der, envioR, n)
    for (let k = 0; k < n; k++) {
      izq[k]! += envioL[k]! * this.prof * 2
      der[k]! += envioR[k]! * this.prof * 2
    }
    this.sumarCola(cola.efectos, n)
    cola.oida = Math.min(COLA, cola.oida + n)
    for (let v = MUSICA; v < PISTAS; v++) {
      const voz = this.voces[v]!
      if (!voz.on) continue
      voz.llenar(s, 0, n)
      const canal = v - MUSICA
      const propia = salidas && this.drv.se_fuente[canal] ? salidas[canal + 1]![0] : undefined
      if (propia) {
        const g = (voz.volL + voz.volR) / 0x8000 / 32768
        for (let k = 0; k < n; k++) propia[i + k] = s[k]! * g * vol[k]!
        continue
      }
      const gL = voz.volL / 0x4000
      const gR = voz.volR / 0x4000
      for (let k = 0; k < n; k++) {
        izq[k]! += s[k]! * gL
        der[k]! += s[k]! * gR
      }
    }
  }

  private volcarMezcla(de: Float64Array, a: Float32Array, i: number, n: number): void {
    for (let k = 0; k < n; k++) a[i + k] = (de[k]! * this.vol[k]!) / 32768
  }

  /** Loads a sample bank: instruments into their slots, sample data into its place in memory. */
  private banco(b: Uint8Array): void {
    if (b.length < FICHA) return
    const v = new DataView(b.buffer, b.byteOffset, b.byteLength)
    const primero = v.getUint32(0) / FICHA
    const tabla = v.getUint32(4)
    const fin = Math.min(FICHA + tabla, b.length)
    for (let k = 0, p = FICHA; p + FICHA <= fin; k++, p += FICHA) {
      if (primero + k < this.drv.voces.length) this.drv.voces[primero + k] = leerInstrumento(v, p)
    }
    const p = FICHA + tabla
    if (p + FICHA > b.length) return
    const destino = v.getUint32(p)
    const largo = v.getUint32(p + 4)
    if (destino + largo > RAM) return
    this.ram.set(b.subarray(p + FICHA, p + FICHA + largo), destino)
  }

  private estado(): EstadoChip {
    const d = this.drv
    return {
      sng: d.sng?.length ?? 0,
      qtn: d.qtn?.length ?? 0,
      status: d.sng_status,
      play: d.sng_play_code,
      song_end: d.song_end.toString(16),
      pausa: d.pausa,
      ganMusica: Math.round(this.ganMusica * 1000) / 1000,
      voces: this.voces.filter(v => v.on).length,
      instrumentos: d.voces.filter(v => v).length,
      master: [...d.master.subarray(0, 4)],
      fade: [...d.fade_value.subarray(0, 4)],
    }
  }
}

const leerInstrumento = (v: DataView, p: number): Instrumento => ({
  addr: v.getUint32(p, true),
  note: v.getInt8(p + 4),
  tune: v.getInt8(p + 5),
  a_mode: v.getUint8(p + 6),
  ar: v.getUint8(p + 7),
  dr: v.getUint8(p + 8),
  s_mode: v.getUint8(p + 9),
  sr: v.getUint8(p + 10),
  sl: v.getUint8(p + 11),
  r_mode: v.getUint8(p + 12),
  rr: v.getUint8(p + 13),
  pan: v.getUint8(p + 14),
  decl_vol: v.getUint8(p + 15),
})

/**
 * Effects by id: `pri`, `kind`, `character`, and `pistas`, each a list of bytes. A record with gaps still sounds,
 * at the pan and volume of whoever plays it.
 */
function leerResidente(datos: unknown): (EfectoResidente | undefined)[] {
  const res: (EfectoResidente | undefined)[] = []
  for (const [id, v] of Object.entries(registro(datos))) {
    const e = registro(v)
    const pistas = lista(e.pistas).filter(Array.isArray)
    if (!pistas.length || !/^\d{1,3}$/.test(id)) continue
    res[Number(id)] = {
      pri: numero(e.pri),
      kind: numero(e.kind, 1),
      character: numero(e.character),
      pistas: pistas.map(p => Uint8Array.from(p)),
    }
  }
  return res
}
