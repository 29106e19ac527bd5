// Music as plain text: a track is written note by note and becomes a program of the sound driver.
import { MIDI_0 } from './banco'

/** Steps of a sixteenth note. */
export const SEMICORCHEA = 6

const LARGO_MAX = 240
const PERCUSION = 0x48
const NOTAS: Record<string, number> = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 }

/** MIDI number of "D4", "F#3", "Bb2". */
export function midi(nombre: string): number {
  const m = /^([A-G])([#b]?)(-?\d)$/.exec(nombre)
  if (!m) throw new Error(`not a note: ${nombre}`)
  return NOTAS[m[1]!]! + (m[2] === '#' ? 1 : m[2] === 'b' ? -1 : 0) + 12 * (Number(m[3]) + 1)
}

/** A note as it will be heard: for checking what was rendered. */
export interface NotaEscrita {
  /** Steps since the start of the track. */
  en: number
  largo: number
  midi: number
}

export class Pista {
  private readonly palabras: number[] = []
  private fuerza = 100
  private puerta = 90
  private transporte = 0
  /** Steps written so far, with all plain repeats played. */
  pasos = 0
  /** Steps of the part that repeats for ever; 0 for none. */
  vuelta = 0
  private marca = -1
  /** Where the word of the sounding note lies. */
  private ultima = -1
  private sonando: NotaEscrita | null = null
  readonly escritas: NotaEscrita[] = []

  private palabra(c: number, d2 = 0, d3 = 0, d4 = 0): this {
    this.palabras.push(d4 & 0xff, d3 & 0xff, d2 & 0xff, c)
    return this
  }

  // --- sound ---

  instrumento(n: number): this {
    return this.palabra(0xd2, n)
  }

  /** 0 to 255. */
  volumen(v: number): this {
    return this.palabra(0xd5, v)
  }

  /** The volume moves to `v` within `semicorcheas`. */
  hasta(v: number, semicorcheas: number): this {
    return this.palabra(0xd6, Math.min(255, semicorcheas * SEMICORCHEA), v)
  }

  /** −20 left to 20 right; instruments no longer change it. */
  pan(p: number): this {
    return this.palabra(0xdd, 1, p)
  }

  panHasta(p: number, semicorcheas: number): this {
    return this.palabra(0xde, Math.min(255, semicorcheas * SEMICORCHEA), p)
  }

  /** `espera` steps of hold, `ritmo` 0 to 255, `hondura` in about 1/128 semitone, `entra` steps to full depth. */
  vibrato(espera: number, ritmo: number, hondura: number, entra = 0): this {
    this.palabra(0xe1, espera, ritmo, hondura)
    return this.palabra(0xe2, entra)
  }

  /** Each note starts `semitonos` below its pitch (negative: above) and glides there within `pasos`. */
  desliza(semitonos: number, pasos: number, espera = 0): this {
    return this.palabra(0xe5, espera, pasos, semitonos)
  }

  /** Notes glide from one to the next; 0 ends it. */
  portamento(ritmo: number): this {
    return this.palabra(0xe6, ritmo)
  }

  /** The note before this bends to `nombre` within `pasos`. */
  dobla(nombre: string, pasos: number, espera = 0): this {
    return this.palabra(0xe4, espera, pasos, midi(nombre) - MIDI_0)
  }

  /** The pitch trembles by up to `mascara` 256ths of a semitone. */
  tiembla(ritmo: number, mascara: number): this {
    return this.palabra(0xe3, ritmo, mascara >> 8, mascara)
  }

  /** Fine tuning in 64ths of a semitone. */
  afina(n: number): this {
    return this.palabra(0xe0, n)
  }

  /** In semitones, for all notes that follow. */
  sube(semitonos: number): this {
    this.transporte = semitonos
    return this.palabra(0xdf, semitonos)
  }

  /** 256 makes a step in each tick. */
  tempo(t: number): this {
    return this.palabra(0xd0, t)
  }

  frena(t: number, semicorcheas: number): this {
    return this.palabra(0xd1, Math.min(255, semicorcheas * SEMICORCHEA), t)
  }

  /** Velocity of the notes that follow, 1 to 127, and how much of its length each one sounds, in percent. */
  toque(fuerza: number, puerta = this.puerta): this {
    this.fuerza = fuerza
    this.puerta = puerta
    return this
  }

  // --- notes ---

  /**
   * Notes with their length in sixteenths, which stays until another one is given: "D4:4 F4 E4:8 -:2 A4".
   * `-` is a rest, `_` lengthens the note before; `!` at the end makes a note louder, `?` softer.
   */
  notas(texto: string): this {
    let largo = 4
    for (const t of texto.trim().split(/\s+/)) {
      const [, nombre, duracion, acentos] = /^([^:!?]+)(?::([\d.]+))?([!?]?)$/.exec(t) ?? []
      if (!nombre) throw new Error(`can't read "${t}"`)
      if (duracion) largo = Number(duracion)
      const pasos = Math.round(largo * SEMICORCHEA)
      const acento = acentos === '!' ? 1.27 : acentos === '?' ? 0.65 : 1
      if (nombre === '-') this.silencio(largo)
      else if (nombre === '_') this.extiende(pasos, this.puerta)
      else this.nota(midi(nombre) - MIDI_0, pasos, acento)
    }
    return this
  }

  /** Hits on a grid of sixteenths: each letter is a drum of `juego`, a capital is louder, `.` waits. */
  golpes(dibujo: string, juego: Record<string, number>): this {
    const trazo = dibujo.replace(/[\s|]/g, '')
    for (let i = 0; i < trazo.length; ) {
      let largo = 1
      while (trazo[i + largo] === '.') largo++
      const letra = trazo[i]!
      if (letra === '.') this.silencio(largo)
      else {
        const tambor = juego[letra.toLowerCase()]
        if (tambor === undefined) throw new Error(`no drum "${letra}"`)
        this.nota(PERCUSION + tambor, largo * SEMICORCHEA, letra === letra.toLowerCase() ? 0.75 : 1.1, 99)
      }
      i += largo
    }
    return this
  }

  silencio(semicorcheas: number): this {
    this.ultima = -1
    let quedan = Math.round(semicorcheas * SEMICORCHEA)
    this.pasos += quedan
    for (; quedan > 0; quedan -= LARGO_MAX) this.palabra(0xf2, Math.min(LARGO_MAX, quedan))
    return this
  }

  /** Waits `pasos` before all that has been written so far. */
  antes(pasos: number): this {
    this.palabras.unshift(0, 0, pasos, 0xf2)
    this.pasos += pasos
    this.ultima = -1
    return this
  }

  private nota(c: number, pasos: number, acento = 1, puerta = this.puerta): this {
    const fuerza = Math.max(1, Math.min(127, Math.round(this.fuerza * acento)))
    if (c < 1 || c > 0x7f) throw new Error(`note out of reach: ${c}`)
    this.sonando = { en: this.pasos, largo: 0, midi: c + MIDI_0 + this.transporte }
    if (c < PERCUSION) this.escritas.push(this.sonando)
    this.ultima = this.palabras.length
    const primero = Math.min(LARGO_MAX, pasos)
    this.palabra(c, primero, puerta, fuerza)
    this.contar(primero)
    return this.extiende(pasos - primero, puerta)
  }

  /** The sounding note goes on. */
  private extiende(pasos: number, puerta: number): this {
    for (; pasos > 0; pasos -= LARGO_MAX) {
      if (this.ultima < 0) throw new Error('no note to lengthen')
      // What is tied to the next word must not be let go.
      this.palabras[this.ultima + 1] = 100
      this.ultima = this.palabras.length
      const n = Math.min(LARGO_MAX, pasos)
      this.palabra(0xf3, n, puerta)
      this.contar(n)
    }
    return this
  }

  private contar(pasos: number): void {
    this.pasos += pasos
    if (this.sonando) this.sonando.largo += pasos
  }

  // --- repeats ---

  /** Plays `parte` n times; one such repeat may hold another. */
  veces(n: number, parte: (p: this) => void): this {
    const dentro = this.enVeces
    if (dentro > 1) throw new Error('repeats nest two deep')
    this.enVeces++
    const antes = this.pasos
    this.palabra(dentro ? 0xe7 : 0xe9)
    parte(this)
    this.palabra(dentro ? 0xe8 : 0xea, n)
    this.pasos = antes + (this.pasos - antes) * n
    this.enVeces--
    return this
  }
  private enVeces = 0

  /** All from here on repeats for ever, up to `sinFin`. */
  desdeAqui(): this {
    this.marca = this.pasos
    return this.palabra(0xeb)
  }

  sinFin(): this {
    if (this.marca < 0) throw new Error('no mark to return to')
    this.vuelta = this.pasos - this.marca
    return this.palabra(0xec)
  }

  /** A loop that the page can end: for effects that hum until they are told to stop. */
  zumba(parte: (p: this) => void): this {
    this.palabra(0xe7)
    parte(this)
    return this.palabra(0xe8, 0)
  }

  programa(): Uint8Array {
    return Uint8Array.from([...this.palabras, 0, 0, 0, 0xff])
  }
}

/** A song: up to 13 tracks. Parts that repeat for ever must stay together. */
export interface Cancion {
  /** 256 makes a step in each tick. */
  tempo: number
  pistas: Pista[]
}

export function cancion(tempo: number, ...pistas: ((p: Pista) => Pista)[]): Cancion {
  if (pistas.length > 13) throw new Error('a song has 13 tracks')
  const hechas = pistas.map(f => f(new Pista().tempo(tempo)))
  const vuelta = Math.max(...hechas.map(p => p.vuelta))
  for (const [i, p] of hechas.entries()) {
    if (p.vuelta && vuelta % p.vuelta)
      throw new Error(`track ${i} repeats after ${p.vuelta} steps, the song after ${vuelta}`)
  }
  return { tempo, pistas: hechas }
}

/** Song file: songs are numbered from 1. */
export function sgq(canciones: Cancion[]): Uint8Array {
  const cabezas = 16 * 4
  const indice = new Uint8Array(cabezas + canciones.length * 13 * 4)
  const v = new DataView(indice.buffer)
  const programas: Uint8Array[] = []
  let fin = indice.length
  canciones.forEach((c, n) => {
    const cabeza = cabezas + n * 13 * 4
    v.setUint16((n + 1) * 4, cabeza, true)
    c.pistas.forEach((p, k) => {
      const bytes = p.programa()
      v.setUint32(cabeza + k * 4, fin, true)
      programas.push(bytes)
      fin += bytes.length
    })
  })
  return unir([indice, ...programas])
}

export function unir(partes: Uint8Array[]): Uint8Array {
  const todo = new Uint8Array(partes.reduce((n, p) => n + p.length, 0))
  let p = 0
  for (const parte of partes) {
    todo.set(parte, p)
    p += parte.length
  }
  return todo
}
