// The vibration editor: two motors of sixteen pairs, 32 banks of them, and what is played of them.
import { lista, numeros } from '../comun/leer'
import { guardar, leerJson } from '../comun/preferencias'
import { limitar } from '../comun/unidades'
import type { Boton } from './botones'

/** Strength, and ticks of 1/30 s. */
export type Par = [fuerza: number, ticks: number]

export const PARES = 16
const BANCOS = 32
const CLAVE = 'qvr_vib_edit'
export const MAX = { ticks: 127, alto: 127, bajo: 255 } as const

export const MODO = { edita: 0, toca: 1, cambia: 2, archivo: 3 } as const

/**
 * `p1` and `p2` are working copies of bank `banco`; edits reach `bancos` only through
 * `guardarBanco`, so whatever changes the bank or saves must call that first.
 */
export interface Vib {
  bancos: Par[][]
  banco: number
  /** The small motor, which is on or off; and the large one. */
  p1: Par[]
  p2: Par[]
  sel: number
  /** 0 edits the large motor, 1 the small one. */
  tipo: 0 | 1
  /** See `MODO`. */
  modo: number
  sub: number
  /** While it plays: ticks left, and how far the line has come. */
  t: number
  x: number
  /**
   * Quick copies of one motor each. They outlast a change of bank, which is how a pattern is
   * carried to another, but aren't stored.
   */
  q1: Par[] | null
  q2: Par[] | null
  /** The printed text, and the pictures for which it stays. */
  salida: { texto: string; n: number } | null
}

export interface PatronVib {
  m1: number[] | null
  m2: number[] | null
}

/**
 * Copies the pairs too, since `ponerTicks` and `ponerFuerza` write into them: a shared pair would
 * change in the bank or quick copy as well.
 */
const copia = (pares: readonly Par[]): Par[] => pares.map(([f, t]) => [f, t])
/**
 * A whole bank, 32 pairs: the small motor's sixteen, then the large one's.
 */
const vacio = (): Par[] => Array.from({ length: 2 * PARES }, () => [0, 0])

/** A bank that isn't one is empty; the others stay. */
function leerBanco(v: unknown): Par[] {
  const pares = lista(v).map(p => numeros(p, 0, 255))
  return pares.length === 2 * PARES && pares.every(p => p.length === 2)
    ? pares.map(([f = 0, t = 0]) => [f, Math.min(t, MAX.ticks)])
    : vacio()
}

export function abrirVib(): Vib {
  const v = leerJson(CLAVE)
  const bancos =
    Array.isArray(v) && v.length === BANCOS ? v.map(leerBanco) : Array.from({ length: BANCOS }, vacio)
  const vib: Vib = {
    bancos,
    banco: 0,
    p1: [],
    p2: [],
    sel: 0,
    tipo: 0,
    modo: MODO.edita,
    sub: 0,
    t: 0,
    x: 0,
    q1: null,
    q2: null,
    salida: null,
  }
  cargarBanco(vib, 0)
  return vib
}

/**
 * Overwrites the working pairs unsaved and leaves `banco` as it is: both are the caller's care.
 */
export function cargarBanco(v: Vib, k: number): void {
  const b = v.bancos[k] ?? vacio()
  v.p1 = copia(b.slice(0, PARES))
  v.p2 = copia(b.slice(PARES))
}

export function guardarBanco(v: Vib, k: number): void {
  v.bancos[k] = [...copia(v.p1), ...copia(v.p2)]
}

export function guardarVib(v: Vib): void {
  guardarBanco(v, v.banco)
  guardar(CLAVE, JSON.stringify(v.bancos))
}

/**
 * The list itself, not a copy: writing to it edits the pattern.
 */
export const paresVib = (v: Vib): Par[] => (v.tipo === 0 ? v.p2 : v.p1)

/** A motor's pattern: its pairs up to the first empty one. */
function usados(pares: readonly Par[]): readonly Par[] {
  // Only a pair with both at 0 ends it. [0, 20] is a pause within the pattern and goes on to the
  // next.
  const fin = pares.findIndex(([f, t]) => f === 0 && t === 0)
  return fin < 0 ? pares : pares.slice(0, fin)
}

/** The same as the player of patterns takes it; null for none. */
export function hasta0(pares: readonly Par[]): number[] | null {
  const p = usados(pares).flat()
  // Closed with an empty pair: [200, 30] becomes 200, 30, 0, 0.
  return p.length ? [...p, 0, 0] : null
}

const largo = (pares: readonly Par[]): number => usados(pares).reduce((s, [, t]) => s + t, 0)

export function tocarVib(v: Vib, vibrar: ((p: PatronVib) => void) | undefined): void {
  vibrar?.({ m1: hasta0(v.p1), m2: hasta0(v.p2) })
  v.modo = MODO.toca
  v.x = 0
  // The longer motor sets the time, so the line runs until both are done.
  v.t = Math.max(largo(v.p1), largo(v.p2))
}

const VISTOS = 52
const DURA = 150

/** As scripts take it: on the console, and for a while on the screen. */
export function sacarParametros(v: Vib): void {
  const linea = (nombre: string, pares: readonly Par[]) =>
    `${nombre}:{ ${usados(pares)
      .map(p => p.join(','))
      .join(' ')} }`
  console.log('pad vibation parameter (for zsl)')
  console.log(linea('high', v.p1))
  console.log(linea('low', v.p2))
  const junto = (pares: readonly Par[]) => usados(pares).flat().join(',')
  // One line, cut to 52 characters for the screen; the console has it whole.
  v.salida = { texto: `high:{ ${junto(v.p1)} } low:{ ${junto(v.p2)} }`.slice(0, VISTOS), n: DURA }
}

export const EDITAR = ['INS PARAM', 'DEL PARAM', 'SWAP BACK', 'SWAP FORWARD'] as const
export const ARCHIVO = [
  'CHANGE BANK',
  'QUICK SAVE HIGH',
  'QUICK SAVE LOW',
  'QUICK LOAD HIGH',
  'QUICK LOAD LOW',
] as const

/** Applies a row of the edit menu to the chosen pair. */
export function editar(v: Vib, k: number): void {
  const pares = paresVib(v)
  const { sel } = v
  const yo = pares[sel]
  const ultimo = pares[PARES - 1]
  if (!yo || !ultimo) return
  if (k === 0) {
    // A copy, or the two places would hold one pair and change together.
    pares.splice(sel, 0, [...yo])
    pares.length = PARES
  } else if (k === 1) {
    if (sel === PARES - 1) return
    pares.splice(sel, 1)
    pares.push([...ultimo])
  } else {
    // Row 2 swaps with the next pair, row 3 with the one before. At either end there is no such
    // pair and nothing happens.
    const otro = sel + (k === 2 ? 1 : -1)
    const suyo = pares[otro]
    if (!suyo) return
    pares[otro] = yo
    pares[sel] = suyo
    // The choice goes along with the moved pair, so pressing again carries it further.
    v.sel = otro
  }
}

function deArchivo(v: Vib): void {
  if (v.sub === 1) v.q1 = copia(v.p1)
  else if (v.sub === 2) v.q2 = copia(v.p2)
  else if (v.sub === 3 && v.q1) v.p1 = copia(v.q1)
  else if (v.sub === 4 && v.q2) v.p2 = copia(v.q2)
  // Back to editing after each choice. With L2 still held, the next `cuadroVib` opens the file
  // menu again at its first row.
  v.modo = MODO.edita
}

function cambiarBanco(v: Vib, d: number): void {
  const k = limitar(v.banco + d, 0, BANCOS - 1)
  if (k === v.banco) return
  // The old bank takes the working pairs before `banco` and the pairs change, or its edits would
  // be lost.
  guardarBanco(v, v.banco)
  v.banco = k
  cargarBanco(v, k)
}

type Tecla = (v: Vib, b: Boton, vibrar: ((p: PatronVib) => void) | undefined) => void

const TECLAS: Readonly<Record<number, Tecla>> = {
  [MODO.toca](v, b) {
    // The next tick takes the count below zero, and so ends play by the usual way.
    if (b === 'x') v.t = 0
  },
  [MODO.cambia](v, b) {
    const n = EDITAR.length
    // Goes round: up from row 0 of four is (0 + 4 - 1) % 4, row 3.
    if (b === 'izq' || b === 'ar') v.sub = (v.sub + n - 1) % n
    else if (b === 'der' || b === 'ab') v.sub = (v.sub + 1) % n
    else if (b === 'o') editar(v, v.sub)
  },
  [MODO.archivo](v, b) {
    const n = ARCHIVO.length
    if (b === 'ar') v.sub = (v.sub + n - 1) % n
    else if (b === 'ab') v.sub = (v.sub + 1) % n
    else if (b === 'o') deArchivo(v)
    else if (v.sub === 0 && (b === 'izq' || b === 'der')) cambiarBanco(v, b === 'izq' ? -1 : 1)
  },
  // Single presses only. Length, and the large motor's power, follow what is held and are changed
  // in `cuadroVib`.
  [MODO.edita](v, b, vibrar) {
    if (b === 'l1') v.sel = Math.max(0, v.sel - 1)
    else if (b === 'r1') v.sel = Math.min(PARES - 1, v.sel + 1)
    else if (b === 'tri') v.tipo = v.tipo === 0 ? 1 : 0
    else if (b === 'cua') sacarParametros(v)
    else if (b === 'o') tocarVib(v, vibrar)
    else if (v.tipo === 1 && (b === 'ar' || b === 'ab')) ponerFuerza(v, v.sel, b === 'ar' ? MAX.alto : 0)
  },
}

/** True when he leaves the editor. */
export function teclaVib(v: Vib, b: Boton, vibrar?: (p: PatronVib) => void): boolean {
  // Only while editing: during play the same cross stops the pattern, and in the two menus it does
  // nothing.
  if (v.modo === MODO.edita && (b === 'x' || b === 'l3')) {
    guardarVib(v)
    return true
  }
  TECLAS[v.modo]?.(v, b, vibrar)
  return false
}

export function ponerTicks(v: Vib, k: number, t: number): void {
  const p = paresVib(v)[k]
  if (p) p[1] = limitar(t, 0, MAX.ticks)
}
export function ponerFuerza(v: Vib, k: number, f: number): void {
  const p = paresVib(v)[k]
  // The motor edited sets the top, 255 for the large and 127 for the small.
  if (p) p[0] = limitar(f, 0, v.tipo === 0 ? MAX.bajo : MAX.alto)
}

/** One tick, with what is held. */
export function cuadroVib(v: Vib, hay: ReadonlySet<Boton>): void {
  if (v.modo === MODO.toca) {
    v.x++
    // Checked after counting, so a pattern of 30 ticks takes 31 calls to end.
    if (--v.t < 0) {
      v.modo = MODO.edita
      v.x = 0
    }
    return
  }
  // The menus last as long as their trigger is held; letting go returns to editing within this
  // same tick.
  if ((v.modo === MODO.cambia && !hay.has('r2')) || (v.modo === MODO.archivo && !hay.has('l2')))
    v.modo = MODO.edita
  if (v.modo !== MODO.edita) return
  if (hay.has('r2') || hay.has('l2')) {
    // R2 wins when both triggers are held.
    v.modo = hay.has('r2') ? MODO.cambia : MODO.archivo
    v.sub = 0
    return
  }
  const [f = 0, t = 0] = paresVib(v)[v.sel] ?? []
  // Opposite buttons held together cancel out, and the value stays.
  const paso = (mas: Boton, menos: Boton) => Number(hay.has(mas)) - Number(hay.has(menos))
  if (paso('der', 'izq')) ponerTicks(v, v.sel, t + paso('der', 'izq'))
  if (v.tipo === 0 && paso('ar', 'ab')) ponerFuerza(v, v.sel, f + paso('ar', 'ab'))
}
