// The voice of a call: it paces the lines and moves the portraits' lips. Where no sound comes out, it goes on
// silently by the wall clock.
import type { InfoVoz, LineaVoz } from '../audio_consola'
import { sonido } from '../sonido'
import type { Evento } from './llamada'
import { RelojAudio } from './reloj_audio'
import type { Vocast } from './vocast'

export interface Labios {
  /** Mouth frame, 0 closed to 3. */
  boca: number
  /** 1: a blink is due. */
  ojo: number
}

export interface VozLlamada {
  id: number
  /** −1 ended or missing, 0 loading, 2 playing. */
  estado: number
  /** There is no such voice. */
  falta: boolean
  datos: InfoVoz | null
  paku: Map<number, Labios>
  /** The current subtitle line, and whether it shows. */
  subI: number
  subVis: boolean
  lipI: number
  src: AudioBufferSourceNode | null
  /** Audio time of its first sample. */
  t0: number
  reloj: RelojAudio
  /** Runs by the wall clock, since `t0w` in seconds. */
  mudo: boolean
  t0w: number
}

/** Voices that are loaded ahead. */
const ADELANTO = 2
/** Ms that the audio may take to wake up. */
const ESPERA_AUDIO = 400
/** Seconds between the order to play and the first sample. */
const ARRANQUE = 0.02
const LETRAS_MIN = 8
const PARPADEO = 4

const vozNueva = (id: number): VozLlamada => ({
  id,
  estado: 0,
  falta: false,
  datos: null,
  paku: new Map(),
  subI: 0,
  subVis: false,
  lipI: 0,
  src: null,
  t0: 0,
  reloj: new RelojAudio(),
  mudo: false,
  t0w: 0,
})

/** Lines without a text: each takes its part of the span of `sub`, longer texts a longer one. */
export function repartirSub(sub: readonly LineaVoz[], talks: readonly string[]): LineaVoz[] {
  const t0 = sub[0]?.[0] ?? 0
  const t1 = sub.at(-1)?.[1] ?? t0
  const pesos = talks.map(t => Math.max(LETRAS_MIN, t.length))
  const total = pesos.reduce((a, b) => a + b, 0)
  let t = t0
  return pesos.map(peso => {
    const ini = t
    const dura = ((t1 - t0) * peso) / total
    t += dura
    return [ini, Math.max(ini + 0.1, t - 0.05), '']
  })
}

/** Wakes the audio; false when it doesn't run within `ms`. */
async function despierta(ctx: AudioContext, ms: number): Promise<boolean> {
  if (ctx.state !== 'running')
    await Promise.race([ctx.resume().catch(() => {}), new Promise(listo => setTimeout(listo, ms))])
  return ctx.state === 'running'
}

export async function iniciarVoz(v: Vocast, id: number, eventos: readonly Evento[]): Promise<void> {
  v.pararVoz()
  const voz = vozNueva(id)
  v.voz = voz
  const idioma = v.cs.llamada?.datos?.idioma ?? 'en'
  adelantar(v, id, idioma)
  const cargada = id > 0 ? await v.voces.cargar(id, idioma) : null
  if (v.voz !== voz) return
  const ctx = v.voces.ctx()
  if (!cargada || !ctx) {
    voz.estado = -1
    voz.falta = true
    return
  }
  const suena = await despierta(ctx, ESPERA_AUDIO)
  if (v.voz !== voz) return
  voz.datos = cargada.datos
  const { sub } = cargada.datos
  const talks = eventos.flatMap(e => (e.tipo === 'hablar' ? [e.t] : []))
  if (cargada.idioma !== idioma && talks.length && sub?.length && sub.length !== talks.length)
    voz.datos = { ...cargada.datos, sub: repartirSub(sub, talks) }
  voz.estado = 2
  if (!suena) {
    vozMuda(voz, 0)
    return
  }
  const src = ctx.createBufferSource()
  src.buffer = cargada.buffer
  const cuando = ctx.currentTime + ARRANQUE
  const alTerminar = () => {
    if (v.voz === voz && voz.estado === 2 && !voz.mudo) finVoz(voz)
  }
  sonido.hablar(src, v.voces.salida ?? ctx.destination, alTerminar, cuando, cargada.offset)
  voz.src = src
  voz.t0 = cuando + (ctx.outputLatency || 0)
}

function adelantar(v: Vocast, id: number, idioma: string): void {
  const orden = v.cs.llamada?.datos?.vocesOrden ?? []
  const n = orden.indexOf(id) + 1
  for (const otra of orden.slice(n, n + ADELANTO)) void v.voces.cargar(otra, idioma)
}

export function actualizarVoz(v: Vocast): void {
  const { voz } = v
  if (voz?.estado !== 2 || !voz.datos) return
  const ahora = v.voces.ctx()?.currentTime ?? 0
  if (!voz.mudo && voz.reloj.parado(ahora)) vozMuda(voz, ahora - voz.t0)
  const t = v.tiempoVoz()
  const { seg = 0, lip = [], sub = [] } = voz.datos
  if (voz.mudo && t >= seg) {
    finVoz(voz)
    return
  }
  for (let l = lip[voz.lipI]; l && l[0] <= t; l = lip[++voz.lipI]) mover(voz, l[1], l[2])
  const linea = sub[voz.subI]
  if (!linea) return
  if (!voz.subVis) voz.subVis = linea[0] <= t
  else if (t >= linea[1]) {
    voz.subVis = false
    voz.subI++
  }
}

function mover(voz: VozLlamada, personaje: string, valor: number): void {
  const labios = labiosDe(voz, Number.parseInt(personaje, 16))
  if (valor === PARPADEO) labios.ojo = 1
  else if (valor >= 0 && valor < PARPADEO) labios.boca = valor
}

function labiosDe(voz: VozLlamada, chara: number): Labios {
  let l = voz.paku.get(chara)
  if (!l) {
    l = { boca: 0, ojo: 0 }
    voz.paku.set(chara, l)
  }
  return l
}

/** Shared by all readings. */
const lectura: Labios = { boca: 0, ojo: 0 }

export function paku({ voz }: Vocast, chara: number): Labios {
  const l = voz?.paku.get(chara)
  lectura.boca = l?.boca ?? 0
  lectura.ojo = l?.ojo ?? 0
  if (l) l.ojo = 0
  return lectura
}

export function tiempoVoz({ voz, voces }: Vocast): number {
  if (voz?.estado !== 2) return -1
  return voz.mudo ? performance.now() / 1000 - voz.t0w : (voces.ctx()?.currentTime ?? 0) - voz.t0
}

export const subActual = ({ voz }: Vocast): number | null =>
  voz?.estado === 2 && voz.subVis ? voz.subI : null

/** From second `desde` on it runs silently. */
function vozMuda(voz: VozLlamada, desde: number): void {
  voz.mudo = true
  voz.t0w = performance.now() / 1000 - desde
  sonido.cortarVoz(voz.src)
}

function finVoz(voz: VozLlamada): void {
  voz.estado = -1
  for (const l of voz.paku.values()) l.boca = l.ojo = 0
}

export function pararVoz(v: Vocast): void {
  if (!v.voz) return
  sonido.cortarVoz(v.voz.src)
  v.voz.estado = -1
  v.voz = null
}
