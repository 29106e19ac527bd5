// One stream of speech: it loads a voice, waits for its cue, plays it, and knows which of its lines sounds now.
import { cargarVoz, type InfoVoz, type LineaVoz, leerInfoVoz } from '../../audio_consola'
import { mensajeDe, registrarError } from '../../comun/registro'
import { FPS } from '../../comun/unidades'
import { sonido } from '../../sonido'
import { lineaEn, subsTexto } from '../../subtitulos'
import type { Voces } from '../../vocast'

/** The radio's voices, as far as a stream needs them. */
export type VocesFlujo = Pick<Voces, 'cargar' | 'ctx' | 'salida' | 'subtitulosEn'>

export interface OpcionesFlujo {
  voces?: VocesFlujo | null
  /** No sound: a voice is only counted down in steps. */
  simulado?: boolean
  /** A voice starts. */
  alHablar?(codigo: number, datos: InfoVoz | null): void
}

interface VozLista {
  datos: InfoVoz | null
  buffer: AudioBuffer | null
  /** Seconds to skip at the start. */
  offset: number
  /** Lines in the language that the player reads. */
  subs: readonly LineaVoz[] | null
}

const BASE = 'assets/vocast/vox/'
const ahora = () => performance.now() / 1000

/** For streams without the radio's voices: one context for the whole page. */
let contexto: AudioContext | null = null
function propio(): AudioContext | null {
  try {
    contexto ??= new AudioContext()
  } catch (e) {
    registrarError('jefes', `no audio: ${mensajeDe(e)}`)
  }
  return contexto
}

export class Flujo {
  /** −1 idle, 0 loading, 1 loaded and waiting for its cue, 2 playing. */
  estado: -1 | 0 | 1 | 2 = -1
  src: AudioBufferSourceNode | null = null
  /** Rises with every request and every stop: whatever comes for an older one is dropped. */
  pedido = 0
  listo: VozLista | null = null
  codigo = -1
  /** Steps left of a voice without sound. */
  resto = 0
  /** Descriptions read ahead, by code. */
  readonly dur = new Map<number, InfoVoz>()
  /** When it started: the audio clock's seconds, or the page's. */
  t0 = 0

  constructor(readonly op: OpcionesFlujo = {}) {}

  async precargar(ids: readonly number[]): Promise<void> {
    await Promise.all(
      ids.map(async id => {
        const info = id >= 0 ? await leerInfoVoz(BASE, String(id)) : null
        if (info) this.dur.set(id, info)
      }),
    )
  }

  /** One step of 1/30 s. */
  tick(): void {
    if (this.op.simulado && this.estado === 2 && --this.resto <= 0) this.callarse()
  }

  private ctx(): AudioContext | null {
    return this.op.voces ? this.op.voces.ctx() : propio()
  }

  /** Null when the voice can't be had. */
  async cargar(id: number): Promise<VozLista | null> {
    const { voces } = this.op
    const ctx = this.ctx()
    try {
      const v = voces ? await voces.cargar(id) : ctx && (await cargarVoz(BASE, String(id), ctx))
      return (
        v && { datos: v.datos, buffer: v.buffer, offset: v.offset, subs: await this.subsTexto(id, v.datos) }
      )
    } catch (e) {
      registrarError('jefes', `voice ${id}: ${mensajeDe(e)}`)
      return null
    }
  }

  subsTexto(id: number, datos: InfoVoz): Promise<readonly LineaVoz[]> {
    const { voces } = this.op
    return subsTexto(datos, voces ? lengua => voces.subtitulosEn(id, lengua) : undefined)
  }

  /** The line that sounds now. */
  lineaSub(): LineaVoz | null {
    if (this.estado !== 2) return null
    return lineaEn(this.listo?.subs ?? this.listo?.datos?.sub ?? [], this.segundos())
  }

  /** Asks for a voice; it waits for `empezar`. */
  vox(id: number): void {
    this.parar()
    const n = ++this.pedido
    this.estado = 0
    this.codigo = id
    if (this.op.simulado) {
      this.listo = { datos: this.dur.get(id) ?? null, buffer: null, offset: 0, subs: null }
      this.estado = 1
      return
    }
    void this.cargar(id).then(v => {
      if (n !== this.pedido) return
      this.listo = v ?? { datos: null, buffer: null, offset: 0, subs: null }
      this.estado = 1
    })
  }

  empezar(): void {
    const { listo, op } = this
    if (this.estado !== 1 || !listo) return
    op.alHablar?.(this.codigo, listo.datos)
    this.estado = 2
    const ctx = op.simulado || !listo.buffer ? null : this.ctx()
    if (!ctx) {
      const seg = listo.datos?.seg ?? 0
      this.t0 = ahora()
      this.resto = Math.max(1, Math.round(seg * FPS))
      if (!op.simulado) this.callarseTras(seg)
      return
    }
    const src = ctx.createBufferSource()
    this.src = src
    this.t0 = ctx.currentTime
    const alTerminar = () => {
      if (this.src === src) this.callarse()
    }
    try {
      src.buffer = listo.buffer
      sonido.hablar(src, op.voces?.salida ?? ctx.destination, alTerminar, 0, listo.offset)
    } catch (e) {
      registrarError('jefes', `voice ${this.codigo}: ${mensajeDe(e)}`)
      this.callarse()
      return
    }
    // Its clock stands until the player's first key: the voice would never end.
    if (ctx.state !== 'running') this.callarseTras(src.buffer?.duration ?? 0, ctx)
  }

  private callarseTras(segundos: number, ctx?: AudioContext): void {
    const n = this.pedido
    setTimeout(() => {
      // What can be heard by now ends by itself.
      if (n === this.pedido && this.estado === 2 && ctx?.state !== 'running') this.callarse()
    }, segundos * 1000)
  }

  /** The voice is over, also for a source whose clock still stands: it would speak out of turn later. */
  private callarse(): void {
    const { src } = this
    this.src = null
    this.estado = -1
    sonido.cortarVoz(src)
  }

  parar(): void {
    this.pedido++
    this.callarse()
    this.listo = null
    this.resto = 0
  }

  /** Seconds of the voice that have been heard. */
  segundos(): number {
    if (this.estado !== 2) return 0
    if (this.op.simulado) return ((this.listo?.datos?.seg ?? 0) * FPS - this.resto) / FPS
    return (this.src?.context.currentTime ?? ahora()) - this.t0
  }
}
