// The page's one way to sound: songs, effects, positional effects, alert music, ducks and options. It talks
// to the audio thread by messages alone.

import { guardarMono, monoGuardado } from '../caption'
import { CODIGO } from '../comun/codigos_sonido'
import { esRegistro, lista, mapaDe, numeros, type Registro } from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import { type AvisoCanal, type EstadoChip, HZ, type MensajeChip, moduloChip } from '../spu-worklet'
import { SE } from './se'

export interface PuntoSonido {
  x: number
  y: number
  z: number
}

/** A stage's entry in the sound table; names without folder and ending. */
export interface SonidoEscenario {
  bancos?: string[]
  sgq?: string
  qtn?: string
  /** The normal and the alert song. */
  canciones?: [normal: number, alerta: number]
}

const BASE = 'assets/sonido/'
const BANCO_RESIDENTE = 'residente'
const CANALES = 8
const FUENTES_MAX = 64
const ID_FUENTE_MAX = 0x7fffffff
/** Seconds in which a voice that is broken off fades. */
const CORTE = 0.02

export const MODO = { normal: 0, alerta: 1, evasion: 2 } as const

const codigoSe = (id: number, pan: number, vol: number) =>
  (id & 0xff) | ((vol & 0x3f) << 8) | ((pan & 0xff) << 16)

/** A name from the sound table may climb out of its folder, but not out of the pack. */
function dentroDelPaquete(ruta: string): boolean {
  const pagina = typeof document === 'undefined' ? 'http://localhost/visor/' : document.baseURI
  return new URL(BASE + ruta, pagina).pathname.startsWith(new URL('assets/', pagina).pathname)
}

/** Bytes of a pack file; null when the pack lacks it, an error when nothing answers. */
async function traer(ruta: string): Promise<ArrayBuffer | null> {
  if (!dentroDelPaquete(ruta)) return null
  const r = await fetch(BASE + ruta)
  return r.ok ? r.arrayBuffer() : null
}

async function traerTabla(ruta: string): Promise<Registro> {
  const v: unknown = await (await fetch(BASE + ruta)).json()
  if (!esRegistro(v)) throw new Error(`${ruta}: not a table`)
  return v
}

function leerEscenario(v: unknown): SonidoEscenario | null {
  if (!esRegistro(v)) return null
  const [normal, alerta] = numeros(v.canciones)
  return {
    bancos: lista(v.bancos).filter(b => typeof b === 'string'),
    ...(typeof v.sgq === 'string' && { sgq: v.sgq }),
    ...(typeof v.qtn === 'string' && { qtn: v.qtn }),
    ...(normal !== undefined && alerta !== undefined && { canciones: [normal, alerta] }),
  }
}

export class Sonido {
  ctx: AudioContext | null = null
  nodo: AudioWorkletNode | null = null
  /** By effect channel. */
  panners: PannerNode[] = []
  listo = false
  /** By stage or by a key that another module added. */
  tabla: Record<string, SonidoEscenario | undefined> | null = null
  /** The sound set that is loaded, being loaded or waiting for the start. */
  escenario: string | null = null
  canciones: [normal: number, alerta: number] = [0, 0]
  modo: number | undefined
  volumen = 0.9
  mono = monoGuardado()
  espacial = false
  readonly nodosMono = new Set<GainNode>()
  /** Points of positional effects that may not have started yet, oldest first. */
  readonly fuentes = new Map<number, PuntoSonido>()
  sigFuente = 1
  /** Answers of the audio thread. */
  alMensaje: ((m: EstadoChip) => void) | null = null

  private arranque: Promise<void> | null = null
  private residentes: Promise<[ArrayBuffer | null, Registro, Registro]> | null = null
  private vozEnviada: boolean | undefined
  /** Voices that sound now, and what fades those that are broken off. */
  private readonly hablan = new Map<AudioBufferSourceNode | HTMLMediaElement, GainNode | null>()
  private primeraEnviada: boolean | undefined
  private readonly elementos = new WeakSet<HTMLMediaElement>()
  /** Elements whose end is listened for. */
  private readonly atendidos = new WeakSet<HTMLMediaElement>()
  private salidaElementos: GainNode | null = null
  /** All that `ctx` plays leaves the page through this. */
  private salida: GainNode | null = null

  /** Starts the sound; call it from a gesture of the player. Later calls wake a suspended output. */
  async iniciar(): Promise<void> {
    if (!this.arranque) {
      this.arranque = this.arrancar().catch(e =>
        registrarError('sonido', `sonido no disponible: ${mensajeDe(e)}`),
      )
      await this.arranque
      return
    }
    // The output is woken at once, within the player's gesture; whoever waits needs the start itself.
    await this.despertar()
    await this.arranque
  }

  private async despertar(): Promise<void> {
    const { ctx } = this
    if (!ctx || ctx.state === 'running') return
    const seguir = () => ctx.resume().catch(() => {})
    // On a touch screen only the end of a touch counts as the player's gesture.
    globalThis.addEventListener?.('pointerup', seguir, { once: true, capture: true })
    await seguir()
  }

  private async arrancar(): Promise<void> {
    const ctx = new AudioContext({ sampleRate: HZ, latencyHint: 'interactive' })
    this.ctx = ctx
    // Asked for at once, while the browser still counts this as the player's gesture.
    const despierto = this.despertar()
    // Both run side by side; whichever fails first ends the start.
    const [[banco, residente, tabla]] = await Promise.all([this.traerResidentes(), this.construir(ctx)])
    this.residentes = null
    this.tabla = Object.fromEntries(mapaDe(tabla, leerEscenario))
    this.listo = true
    if (banco) this.enviar({ tipo: 'banco', buf: banco }, [banco])
    this.enviar({ tipo: 'residente', datos: residente })
    this.enviar({ tipo: 'volumen', v: this.volumen })
    this.enviar({ tipo: 'espacial', on: this.espacial })
    if (this.mono) this.codigo(CODIGO.mono)
    if (this.hablan.size) this.voz(true)
    if (this.escenario !== null) {
      this.cargarEscenario(this.escenario).catch(e => registrarError('sonido', mensajeDe(e)))
    }
    await despierto
  }

  /** The resident files; a stage that is asked for before the first gesture has them fetched already. */
  private traerResidentes() {
    this.residentes ??= Promise.all([
      traer(`bancos/${BANCO_RESIDENTE}.vbk`),
      traerTabla('residente.json'),
      traerTabla('escenarios.json'),
    ])
    return this.residentes
  }

  /** The audio graph: the chip's mix, a panner for each effect channel, and what keeps their sum from clipping. */
  private async construir(ctx: AudioContext): Promise<void> {
    const salida = new GainNode(ctx)
    this.salida = salida
    try {
      await ctx.audioWorklet.addModule(await moduloChip())
    } catch (e) {
      // Voices need no chip.
      salida.connect(ctx.destination)
      throw e
    }
    salida
      .connect(
        new AudioWorkletNode(ctx, 'qvr-salida', {
          channelCount: 2,
          channelCountMode: 'explicit',
          outputChannelCount: [2],
        }),
      )
      .connect(ctx.destination)
    const nodo = new AudioWorkletNode(ctx, 'qvr-spu', {
      numberOfInputs: 0,
      numberOfOutputs: 1 + CANALES,
      outputChannelCount: [2, ...new Array(CANALES).fill(1)],
    })
    nodo.connect(salida, 0)
    // Who hears with one ear does so in the headset, too.
    const lugares = new GainNode(ctx)
    lugares.connect(salida)
    this.registrarMono(lugares)
    for (let i = 0; i < CANALES; i++) {
      // The volume of an effect already includes its distance.
      const panner = new PannerNode(ctx, {
        panningModel: 'HRTF',
        distanceModel: 'inverse',
        refDistance: 1,
        rolloffFactor: 0,
      })
      nodo.connect(panner, i + 1)
      panner.connect(lugares)
      this.panners.push(panner)
    }
    nodo.port.onmessage = e => this.recibir(e.data)
    this.nodo = nodo
  }

  private recibir(m: AvisoCanal | EstadoChip): void {
    if (!('tipo' in m)) {
      this.alMensaje?.(m)
      return
    }
    const punto = this.fuentes.get(m.fuente)
    if (punto) this.ubicar(m.i, punto)
  }

  /** Silences the old sound set, loads the one of a stage and plays its normal song. */
  async cargarEscenario(st: string): Promise<void> {
    this.escenario = st
    if (!this.listo) {
      this.traerResidentes().catch(() => {
        // The start tries again.
        this.residentes = null
      })
      return
    }
    this.enviar({ tipo: 'callar' })
    const e = this.tabla?.[st]
    if (!e) return
    const [sng, qtn, ...bancos] = await Promise.all([
      e.sgq ? traer(`sgq/${e.sgq}.sgq`) : null,
      e.qtn ? traer(`qtn/${e.qtn}.qtn`) : null,
      ...(e.bancos ?? []).map(b => traer(`bancos/${b}.vbk`)),
    ])
    // A newer request has taken over.
    if (this.escenario !== st) return
    for (const buf of bancos) if (buf) this.enviar({ tipo: 'banco', buf }, [buf])
    if (sng) this.enviar({ tipo: 'sng', buf: sng }, [sng])
    if (qtn) this.enviar({ tipo: 'qtn', buf: qtn }, [qtn])
    this.canciones = e.canciones ?? [1, 2]
    this.modo = MODO.normal
    this.cancion(this.canciones[0])
  }

  /** Posts to the audio thread; before the sound is ready everything is dropped. */
  enviar(m: MensajeChip, entrega: Transferable[] = []): void {
    if (this.listo) this.nodo?.port.postMessage(m, entrega)
  }

  /** A code word of the driver: songs, fades, ducks. */
  codigo(c: number): void {
    this.enviar({ tipo: 'codigo', codigo: c >>> 0 })
  }

  /** 0 stops the music. */
  cancion(n: number): void {
    this.codigo(n ? CODIGO.cancion | n : CODIGO.para)
  }

  /** `pan` −32 (left) to 31, `vol` 0 to 63. */
  se(id: number, pan = 0, vol = 63): void {
    this.enviar({ tipo: 'se', codigo: codigoSe(id, pan, vol) })
  }

  /** An effect at a point of the world, in metres; `vol` already includes its distance. */
  seEspacial(id: number, punto: PuntoSonido, vol = 63): void {
    const fuente = this.sigFuente
    this.sigFuente = fuente === ID_FUENTE_MAX ? 1 : fuente + 1
    this.fuentes.set(fuente, { x: punto.x, y: punto.y, z: punto.z })
    if (this.fuentes.size > FUENTES_MAX) {
      for (const vieja of this.fuentes.keys()) {
        this.fuentes.delete(vieja)
        break
      }
    }
    this.enviar({ tipo: 'se', codigo: codigoSe(id, 0, vol), fuente })
  }

  /** The listener's head: where it is, where it looks and where its top is. */
  oyente(p: PuntoSonido, frente: PuntoSonido, arriba: PuntoSonido): void {
    if (!this.ctx || !this.espacial) return
    const o = this.ctx.listener
    const t = this.ctx.currentTime
    if (!o.positionX) {
      o.setPosition(p.x, p.y, p.z)
      o.setOrientation(frente.x, frente.y, frente.z, arriba.x, arriba.y, arriba.z)
      return
    }
    o.positionX.setValueAtTime(p.x, t)
    o.positionY.setValueAtTime(p.y, t)
    o.positionZ.setValueAtTime(p.z, t)
    o.forwardX.setValueAtTime(frente.x, t)
    o.forwardY.setValueAtTime(frente.y, t)
    o.forwardZ.setValueAtTime(frente.z, t)
    o.upX.setValueAtTime(arriba.x, t)
    o.upY.setValueAtTime(arriba.y, t)
    o.upZ.setValueAtTime(arriba.z, t)
  }

  /** Puts the panner of effect channel `i` at a point. */
  ubicar(i: number, p: PuntoSonido): void {
    const panner = this.panners[i]
    if (!panner || !this.ctx) return
    const t = this.ctx.currentTime
    panner.positionX.setValueAtTime(p.x, t)
    panner.positionY.setValueAtTime(p.y, t)
    panner.positionZ.setValueAtTime(p.z, t)
  }

  /** The music follows the guards' alert: see `MODO`. */
  alerta(m: number): void {
    const antes = this.modo
    if (m === antes) return
    this.modo = m
    if (m === MODO.alerta) {
      if (antes === MODO.normal) {
        this.se(SE.SIRENA)
        this.codigo(CODIGO.termina1s)
        this.cancion(this.canciones[1])
      } else if (antes === MODO.evasion) this.codigo(CODIGO.entra1s)
    } else if (m === MODO.evasion) this.codigo(CODIGO.evasion)
    else {
      this.se(SE.RADAR_OK)
      this.cancion(this.canciones[0])
    }
  }

  /** The last seconds of the evasion: the music fades out. */
  finEvasion(): void {
    this.codigo(CODIGO.sale3s)
  }

  gameOver(): void {
    this.codigo(CODIGO.cortaBucles)
    this.codigo(CODIGO.termina1s)
    this.se(SE.GAMEOVER)
  }

  callar(): void {
    this.enviar({ tipo: 'callar' })
  }

  /**
   * Starts a recorded voice, whoever speaks: as long as one is heard, the music steps back. `cuando` is the audio
   * clock's second, `desde` how far into the recording it begins; `alTerminar` also runs for one that was cut off.
   */
  hablar(src: AudioBufferSourceNode, a: AudioNode, alTerminar: () => void, cuando = 0, desde = 0): void {
    const nivel = src.context.createGain()
    src.connect(nivel).connect(a)
    src.onended = () => {
      nivel.disconnect()
      this.calla(src)
      alTerminar()
    }
    src.start(cuando, desde)
    this.habla(src, nivel)
  }

  /** Stops such a voice. Within a word it would click, were it not faded. */
  cortarVoz(src: AudioBufferSourceNode | null): void {
    const nivel = src && this.hablan.get(src)
    if (!nivel) return
    const { currentTime, state } = src.context
    nivel.gain.setTargetAtTime(0, currentTime, CORTE / 4)
    // A clock that stands would let a last bit of it be heard much later.
    src.stop(state === 'running' ? currentTime + CORTE : 0)
  }

  /** The same for a voice that an element of the page plays, until it stops for whatever reason. */
  hablarElemento(el: HTMLMediaElement): void {
    if (!this.atendidos.has(el)) {
      this.atendidos.add(el)
      for (const e of ['pause', 'ended', 'error']) el.addEventListener(e, () => this.atender(el))
    }
    this.habla(el, null)
    el.play().catch(() => this.atender(el))
  }

  /** What it tells may be about the recording before. */
  private atender(el: HTMLMediaElement): void {
    if (el.paused || el.ended || el.error) this.calla(el)
  }

  private habla(quien: AudioBufferSourceNode | HTMLMediaElement, nivel: GainNode | null): void {
    this.hablan.set(quien, nivel)
    this.voz(true)
  }

  private calla(quien: AudioBufferSourceNode | HTMLMediaElement): void {
    this.hablan.delete(quien)
    this.voz(this.hablan.size > 0)
  }

  /** A voice plays, or none does. */
  voz(on: boolean): void {
    if (!this.listo || on === this.vozEnviada) return
    this.vozEnviada = on
    this.enviar({ tipo: 'vox', on })
  }

  /** First person makes the music quieter. Without a value the last state is forgotten and the next one is sent. */
  primeraPersona(si?: boolean | null): void {
    if (!this.listo || si === undefined || si === null) this.primeraEnviada = undefined
    else if (si !== this.primeraEnviada) {
      this.primeraEnviada = si
      this.codigo(si ? CODIGO.primeraPersona : CODIGO.terceraPersona)
    }
  }

  /** Effects that have a place go through their own panners. */
  setEspacial(si: boolean): void {
    this.espacial = si
    this.enviar({ tipo: 'espacial', on: si })
  }

  setVolumen(v: number): void {
    this.volumen = v
    this.enviar({ tipo: 'volumen', v })
  }

  setMono(si: boolean): boolean {
    this.mono = si
    guardarMono(si)
    this.codigo(si ? CODIGO.mono : CODIGO.estereo)
    for (const n of this.nodosMono) this.aplicarMono(n)
    return si
  }

  /** A gain node, of any audio context, that follows the mono option. */
  registrarMono(n?: GainNode | null): void {
    if (!n) return
    this.nodosMono.add(n)
    this.aplicarMono(n)
  }

  private aplicarMono(n: GainNode): void {
    try {
      n.channelCountMode = this.mono ? 'explicit' : 'max'
      n.channelCount = this.mono ? 1 : 2
      n.channelInterpretation = 'speakers'
    } catch {
      // a closed context refuses
    }
  }

  /** Where a sound of this context goes to be heard. */
  salidaDe(ctx: BaseAudioContext): AudioNode {
    return ctx === this.ctx && this.salida ? this.salida : ctx.destination
  }

  /** With mono on, the element plays through this object's output from now on. */
  monoElemento(el?: HTMLMediaElement | null): void {
    const { ctx } = this
    if (!el || !this.mono || this.elementos.has(el) || ctx?.state !== 'running') return
    try {
      // One for all: elements come and go.
      if (!this.salidaElementos) {
        this.salidaElementos = ctx.createGain()
        this.salidaElementos.connect(this.salidaDe(ctx))
        this.registrarMono(this.salidaElementos)
      }
      ctx.createMediaElementSource(el).connect(this.salidaElementos)
      this.elementos.add(el)
    } catch (e) {
      registrarError('sonido', `mono: ${mensajeDe(e)}`)
    }
  }
}

export const sonido = new Sonido()
