// Screen effects of scripts: fades, cinema bars, blur and vibration. The layers lie above the game and let
// every touch through.
import type { Actor } from '../comun/tipos_nivel'
import { FPS } from '../comun/unidades'
import { H } from './nombres'

/** The blur effect of the picture. */
export interface DesenfoqueGuion {
  prender(nombre: number, valores: number[]): void
  mensaje(destino: number, valores: readonly number[]): boolean
  apagar(nombre?: number): boolean
}

export interface OpcionesEfectos {
  /** Receives the layers; the page's body when absent. */
  contenedor?: HTMLElement | null
  /** Takes milliseconds. */
  vibrar?: (ms: number) => unknown
  desenfoque?: DesenfoqueGuion
}

export interface EfectosGuion {
  /** False for a type that isn't an effect of this layer. */
  efecto(a: Pick<Actor, 'tipo' | 'nombre' | 'opts' | 'valores'>): boolean
  mensaje(destino: number, valores: readonly number[]): boolean
  /** At each restart and stage change. */
  limpiar(): void
  quitarCine(): void
  hayCine(): boolean
  /** How far the bars have come in, 0..1: for whoever draws them himself. */
  barrasCine(): number
  /** The same of the fades: how much black and how much white lies over the picture. The answer is reused. */
  fundidos(): Readonly<{ negro: number; blanco: number }>
}

interface Capa {
  tipo: 'FADEIO' | 'CINEMA'
  blanco: boolean
  elementos: HTMLElement[]
  relojes: ReturnType<typeof setTimeout>[]
  /** Its fade: from where to where, since when, for how long; milliseconds. */
  de: number
  a: number
  desde: number
  dura: number
}

/** Ticks of the bars' own fade, and of a fade that a message clears. */
const CINE = 15
const ACLARAR = 30
/** A cinema time from here on: the bars stay until a message ends them. */
const SIN_FIN = 30000
const VIBRAR_MAX_MS = 1500

export function efectosPorDefecto(op: OpcionesEfectos = {}): EfectosGuion {
  const capas = new Map<number, Capa>()
  const contenedor = () => op.contenedor ?? (typeof document === 'undefined' ? null : document.body)
  const vibrar = op.vibrar ?? ((ms: number) => navigator.vibrate?.(ms))

  const quitar = (nombre: number) => {
    const capa = capas.get(nombre)
    if (!capa) return
    for (const r of capa.relojes) clearTimeout(r)
    for (const e of capa.elementos) e.remove()
    capas.delete(nombre)
  }

  const poner = (nombre: number, tipo: Capa['tipo'], estilos: string[]): Capa | null => {
    const padre = contenedor()
    if (!padre) return null
    quitar(nombre)
    const elementos = estilos.map(estilo => {
      const e = padre.ownerDocument.createElement('div')
      e.style.cssText = `position:fixed;left:0;right:0;z-index:6;pointer-events:none;opacity:0;${estilo}`
      padre.append(e)
      return e
    })
    const capa: Capa = { tipo, blanco: false, elementos, relojes: [], de: 0, a: 0, desde: 0, dura: 0 }
    capas.set(nombre, capa)
    return capa
  }

  const fundir = (capa: Capa, de: number, a: number, ticks: number, alFin?: () => void) => {
    const s = Math.max(0, ticks) / FPS
    Object.assign(capa, { de, a, desde: performance.now(), dura: s * 1000 })
    for (const e of capa.elementos) {
      e.style.transition = 'none'
      e.style.opacity = String(de)
      // Read once, so that the start value counts before the way to the end value begins.
      void e.offsetWidth
      e.style.transition = `opacity ${s}s linear`
      e.style.opacity = String(a)
    }
    if (alFin) capa.relojes.push(setTimeout(alFin, s * 1000 + 30))
  }

  const desvanecer = (nombre: number, ticks: number) => {
    const capa = capas.get(nombre)
    if (capa) fundir(capa, 1, 0, ticks, () => quitar(nombre))
  }

  const numeros = (v: readonly unknown[] | undefined) => (v ?? []).filter(x => typeof x === 'number')

  const EFECTOS: Record<string, (a: Parameters<EfectosGuion['efecto']>[0]) => boolean> = {
    FADEIO({ nombre, opts }) {
      const m = numeros(opts.m)[0] ?? 0
      const s = Math.max(1, numeros(opts.s)[0] ?? 30)
      const capa = poner(nombre, 'FADEIO', [`top:0;bottom:0;background:${m & 2 ? '#fff' : '#000'}`])
      if (!capa) return false
      capa.blanco = (m & 2) !== 0
      if (m & 1) fundir(capa, 1, 0, s, () => quitar(nombre))
      else fundir(capa, 0, 1, s)
      return true
    },

    CINEMA({ nombre, opts }) {
      const negro = 'background:#000'
      const capa = poner(nombre, 'CINEMA', [`top:0;height:10%;${negro}`, `bottom:0;height:16.7%;${negro}`])
      if (!capa) return false
      fundir(capa, 0, 1, CINE)
      const t = numeros(opts.t)[0] ?? SIN_FIN
      if (t < SIN_FIN)
        capa.relojes.push(setTimeout(() => mensaje(nombre, [H.CINE_FIN]), (Math.max(0, t) / FPS) * 1000))
      return true
    },

    BLUR({ nombre, opts }) {
      op.desenfoque?.prender(nombre, numeros(opts.d))
      return true
    },

    PADVIBRATE({ valores = [] }) {
      const ticks = valores.reduce((suma, v, i) => (i % 2 ? suma + v : suma), 0)
      try {
        vibrar(Math.min(VIBRAR_MAX_MS, Math.round((ticks / FPS) * 1000)))
      } catch {
        // The device doesn't vibrate then.
      }
      return true
    },
  }
  const tabla = new Map(Object.entries(EFECTOS))

  function mensaje(destino: number, valores: readonly number[]): boolean {
    if (op.desenfoque?.mensaje(destino, valores)) return true
    const capa = capas.get(destino)
    const m = valores[0] & 0xffff
    if (!capa) return false
    if (m === H.KILL || m === H.CINE_BORRA) quitar(destino)
    else if (capa.tipo === 'FADEIO' && m === H.FUNDIDO_ENTRA) desvanecer(destino, ACLARAR)
    else if (capa.tipo === 'CINEMA' && m === H.CINE_FIN) desvanecer(destino, CINE)
    else return false
    return true
  }

  /** How strong it is at this moment. */
  const fuerza = ({ de, a, desde, dura }: Capa) =>
    de + (a - de) * (dura > 0 ? Math.min(1, (performance.now() - desde) / dura) : 1)
  const velo = { negro: 0, blanco: 0 }

  const cines = () => [...capas].filter(([, c]) => c.tipo === 'CINEMA')

  return {
    efecto: a => tabla.get(a.tipo)?.(a) ?? false,
    mensaje,
    limpiar() {
      for (const nombre of [...capas.keys()]) quitar(nombre)
      op.desenfoque?.apagar()
    },
    quitarCine() {
      for (const [nombre] of cines()) desvanecer(nombre, CINE)
    },
    hayCine: () => capas.size > 0 && cines().length > 0,
    barrasCine() {
      let k = 0
      for (const c of capas.values()) if (c.tipo === 'CINEMA') k = Math.max(k, fuerza(c))
      return k
    },
    fundidos() {
      velo.negro = velo.blanco = 0
      for (const c of capas.values()) {
        if (c.tipo !== 'FADEIO') continue
        const color = c.blanco ? 'blanco' : 'negro'
        velo[color] = Math.max(velo[color], fuerza(c))
      }
      return velo
    },
  }
}
