// What the probe sees of the running page, and what its watchers may do.
import type { Vector3 } from 'three'
import type { GuionVivo } from '../guion_vivo'
import type { Inventario } from '../inventario'
import type { Juego } from '../juego'
import { VAR } from '../partida'
import type { Evento } from './sonda'

/** How the player's head stands in the headset, m. */
export interface OjosVR {
  ojos: number
  camY: number
  vista: number
  alturaReal: number
  sentado: boolean
  reptando: boolean
  agachado: boolean
  ducto: boolean
}

export interface PaginaVista {
  readonly juego: Juego | null
  readonly inventario: Inventario | null
  readonly guion: GuionVivo | null
  readonly rig: { readonly position: Vector3 }
  readonly demo: { readonly estado: string; readonly sector: unknown } | null
  readonly vocast: { readonly abierto: boolean; readonly freq: number } | null
  readonly vr: SalasVistas | null
  readonly titulo: { readonly visible: boolean } | null
  /** What keeps the player from moving. */
  readonly trabas: Readonly<Record<string, unknown>>
  ojosVR?(): OjosVR | null
}

export interface SalasVistas {
  readonly estado: string
  readonly mision: string | null
  readonly st: string
  readonly modo: number
  /** Ticks of 1/30 s. */
  readonly tiempo: number
  readonly resultado: { readonly puesto: number; readonly final: number } | null
  readonly causa: string | null
  readonly causaFoto?: string | null
}

export interface Mirador {
  pagina(): PaginaVista | null
  poner(e: Evento): void
  /** The stage of now. */
  esc(): string | undefined
  modo(): string | undefined
  xr(): boolean
  /** ms */
  ahora(): number
  ultimoError(): string | undefined
  nombreArma(i: number): string
  nombreItem(i: number): string
  marcar(motivo: string, extra?: Record<string, unknown>): void
  /** In the headset alone, once for each key, after so many ms. */
  marcarUnaVez(clave: string, motivo: string, demora: number): void
  /** For the next seconds a dark picture is worth a look. */
  vigilar(): void
}

export const dos = (v: number): number => Math.round(v * 100) / 100
export const segundos = (ms: number): number => dos(ms / 1000)
export const hex = (v: unknown): unknown => (typeof v === 'number' ? `#${(v & 0xffff).toString(16)}` : v)

/** How far the story has come. */
export const progresoDe = (m: Mirador): number | undefined => m.pagina()?.guion?.vars.get(VAR.progreso)

export const posDe = (m: Mirador): number[] | undefined => m.pagina()?.rig.position.toArray().map(dos)
/** True, or left out of the event. */
export const enCasco = (m: Mirador): true | undefined => m.xr() || undefined

/** Objects whose methods are wrapped already, one set for each watcher. */
export function unaVez(): (o: object) => boolean {
  const vistos = new WeakSet<object>()
  return o => {
    if (vistos.has(o)) return false
    vistos.add(o)
    return true
  }
}

/** A watcher that stumbles loses only what it was about to tell. */
export function callado(f: () => void): void {
  try {
    f()
  } catch {
    // The game goes on, and so do the other watchers.
  }
}

const IGNORADAS = new Set([
  'pared',
  'choque',
  'agachado',
  'reptando',
  'enSuelo',
  'vuelo',
  'pausa',
  'esperaSalida',
])
/** What holds the player's controls. */
export const trabasActivas = (m: Mirador): string[] =>
  Object.entries(m.pagina()?.trabas ?? {}).flatMap(([k, v]) => (v && !IGNORADAS.has(k) ? k : []))
