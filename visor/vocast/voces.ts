// Recorded voices, decoded and kept: the radio, the script and the encounters all ask here.
import { cargarVoz, type InfoVoz, type LineaVoz, leerInfoVoz } from '../audio_consola'
import { esNumero } from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import { type DondeVoz, idioma } from '../idioma'
import { sonido } from '../sonido'
import { conTexto } from '../subtitulos'
import type { OpcionesVocast } from './tipos'

export interface Voz {
  datos: InfoVoz
  buffer: AudioBuffer
  /** Seconds to skip when playing starts. */
  offset: number
  /** Language of the recording. */
  idioma: string
}

/** Decoded voices are large: no more are kept, and the oldest goes first. */
const VOCES_MAX = 24

export class Voces {
  /** In the order in which they were asked for. */
  readonly cache = new Map<string, Promise<Voz | null>>()
  salida: GainNode | null = null
  private contexto: AudioContext | null = null
  private volumen: number

  constructor(readonly c: { readonly base: string; readonly op: OpcionesVocast }) {
    this.volumen = c.op.volumenVoz ?? 1
  }

  /** 0 silences all voices; their lines and lips go on. */
  ponerVolumen(v: number): void {
    this.volumen = v
    // Not at once: in the middle of a word it would click.
    this.salida?.gain.setTargetAtTime(v, this.salida.context.currentTime, 0.003)
  }

  /** The audio context, made on first use; null where the browser gives none. */
  ctx(): AudioContext | null {
    if (this.contexto) return this.contexto
    const { audioCtx } = this.c.op
    try {
      const ctx = (typeof audioCtx === 'function' ? audioCtx() : audioCtx) ?? new AudioContext()
      const salida = ctx.createGain()
      salida.gain.value = this.volumen
      salida.connect(sonido.salidaDe(ctx))
      sonido.registrarMono(salida)
      this.contexto = ctx
      this.salida = salida
    } catch (e) {
      registrarError('vocast', `no audio: ${mensajeDe(e)}`)
    }
    return this.contexto
  }

  /** `desde`: the language whose number `id` is. Null when no language has the voice. */
  cargar(id: number, desde = 'en'): Promise<Voz | null> {
    if (!esNumero(id, 0)) return Promise.resolve(null)
    const clave = [desde, idioma.voz, id].join(':')
    const hecha = this.cache.get(clave)
    if (hecha) return hecha
    const voz = this.buscar(id, desde)
    this.cache.set(clave, voz)
    for (const vieja of this.cache.keys()) {
      if (this.cache.size <= VOCES_MAX) break
      this.cache.delete(vieja)
    }
    return voz
  }

  private async buscar(id: number, desde: string): Promise<Voz | null> {
    const ctx = this.ctx()
    if (!ctx) return null
    const lugares = await this.lugares(id, desde, idioma.voz).catch((): DondeVoz[] => [
      [`${this.c.base}vox/`, id],
    ])
    for (const [carpeta, n] of lugares) {
      try {
        const v = await cargarVoz(carpeta, String(n), ctx)
        if (v) return { ...v, idioma: v.datos.idioma ?? 'en' }
      } catch (e) {
        registrarError('vocast', `voice ${carpeta}${n}: ${mensajeDe(e)}`)
      }
    }
    registrarError('vocast', `no voice ${id} (${desde})`)
    return null
  }

  private async lugares(id: number, desde: string, k: string): Promise<DondeVoz[]> {
    await idioma.iniciar()
    return idioma.resolverVoz(id, desde, k, idioma.base)
  }

  /** The voice's lines as its recording in another language has them; null where none has text. */
  async subtitulosEn(id: number, k: string, desde = 'en'): Promise<LineaVoz[] | null> {
    for (const [carpeta, n] of await this.lugares(id, desde, k).catch((): DondeVoz[] => [])) {
      const info = await leerInfoVoz(carpeta, String(n))
      if (info?.sub && conTexto(info.sub)) return info.sub
    }
    return null
  }
}
