// The save point: a copy of the scripts' two memories, to which a continue returns and which every save writes.
import type { VarsZSL } from '../vocast_zsl'
import { G_BYTES, L_BYTES, VAR } from './constantes'
import type { Partida } from './partida'

export interface Punto {
  g: Uint8Array
  l: Uint8Array
  /** Where it was taken; null before the first one. */
  st: string | null
}

export const puntoNuevo = (): Punto => ({ g: new Uint8Array(G_BYTES), l: new Uint8Array(L_BYTES), st: null })

/** A signed 16-bit word. */
export const palabra = (m: ArrayLike<number>, i: number): number =>
  (((m[i * 2] ?? 0) | ((m[i * 2 + 1] ?? 0) << 8)) << 16) >> 16

export function ponerPalabra(m: Uint8Array, i: number, v: number): void {
  m[i * 2] = v
  m[i * 2 + 1] = v >> 8
}

export const PROGRESO = Number.parseInt(VAR.progreso.slice(4), 16) / 2
export const AREA = Number.parseInt(VAR.area.slice(4), 16)

/** All of both memories, as they are now. */
export function tomar(p: Partida, st = p.st): void {
  p.punto.g.set(p.vars.g.subarray(0, G_BYTES))
  p.punto.l.set(p.vars.l.subarray(0, L_BYTES))
  p.punto.st = st
  p.log(`punto de regreso en ${st}`)
}

const BYTES: Readonly<Record<string, number>> = { w: 2, s: 2, p: 2, b: 1, c: 1, i: 4 }

/** One script variable, into the save point alone. */
export function ponerVariable(p: Partida, nombre: string, valor: number): void {
  const ref = p.vars.parse(nombre)
  if (ref) escribir(p.punto[ref.mem], ref, valor)
}

type Ref = NonNullable<ReturnType<VarsZSL['parse']>>

function escribir(m: Uint8Array, { tipo, off, bit }: Ref, valor: number): void {
  if (off >= m.length) return
  if (tipo === 'f') {
    const b = bit ?? 0
    if (b <= 7) m[off] = valor ? m[off] | (1 << b) : m[off] & ~(1 << b)
    return
  }
  for (let i = 0; i < (BYTES[tipo] ?? 0); i++) m[off + i] = valor >> (8 * i)
}

/** What the script's `varsave` asks for: these variables, or everything. */
export function guardarVariables(p: Partida, nombres: readonly string[] | null): void {
  if (!nombres) tomar(p)
  else for (const n of nombres) ponerVariable(p, n, p.vars.get(n))
}
