// The compiled stage script as a typed tree. It is checked once, where it comes in: whatever isn't of a
// known form is left out or becomes null, so that running it never meets a surprise.
import type { Caja, Punto3 } from '../comun/tipos_nivel'

/** One operand or one operator of a postfix expression. */
export type Item = Argumento | { op: number }

export type Argumento =
  | number
  | string
  | null
  /** A script variable, such as `$w:L000a`. */
  | { var: string }
  /** An argument of the running block, counted from 1; 0 is their number. */
  | { arg: number }
  | { expr: Item[] }
  /** A name, as its hash. */
  | { id: number }
  | { proc: number }
  | { str: string }
  | { bloque: Bloque }
  /** A lettered option with arguments of its own. */
  | { opt: string; v: Argumento[] }

export interface Orden {
  cmd: string
  args: Argumento[]
  /** `chara` only: the statement's number and the actor type. */
  k?: number
  tipo?: string
}

export type Sentencia = { call: number; args: Argumento[] } | { eval: Item[] } | Orden
export type Bloque = Sentencia[]

/** Pairs of byte offset and byte value for the global and the link buffer; zero bytes are left out. */
export interface ImagenVars {
  g?: [number, number][]
  l?: [number, number][]
}

/** Boxes by zone: the key is the zone's name hash in decimal. */
export type Zonas = Record<string, Caja[]>

export interface DocumentoGuion {
  vars?: ImagenVars
  main: Bloque
  /** The key is the procedure's id as four lower-case hexadecimal digits. */
  procs: Record<string, Bloque>
  zonas: Zonas
  /** For each actor of the level record the number of the `chara` statement that made it. */
  nivel?: number[]
}

export const hex4 = (n: number): string => (n & 0xffff).toString(16).padStart(4, '0')

const esObjeto = (x: unknown): x is Record<string, unknown> =>
  typeof x === 'object' && x !== null && !Array.isArray(x)
const esNumero = (x: unknown): x is number => typeof x === 'number' && Number.isFinite(x)
const lista = (x: unknown): unknown[] => (Array.isArray(x) ? x : [])

export const leerArgumento = (x: unknown): Argumento => {
  if (esNumero(x) || typeof x === 'string') return x
  if (!esObjeto(x)) return null
  if (typeof x.var === 'string') return { var: x.var }
  if (esNumero(x.arg)) return { arg: x.arg }
  if (Array.isArray(x.expr)) return { expr: x.expr.map(leerItem) }
  if (esNumero(x.id)) return { id: x.id }
  if (esNumero(x.proc)) return { proc: x.proc }
  if (typeof x.str === 'string') return { str: x.str }
  if (Array.isArray(x.bloque)) return { bloque: leerBloque(x.bloque) }
  if (typeof x.opt === 'string') return { opt: x.opt, v: lista(x.v).map(leerArgumento) }
  return null
}

const leerItem = (x: unknown): Item => (esObjeto(x) && esNumero(x.op) ? { op: x.op } : leerArgumento(x))

export function leerBloque(x: unknown): Bloque {
  const bloque: Bloque = []
  for (const s of lista(x)) {
    if (!esObjeto(s)) continue
    if (esNumero(s.call)) bloque.push({ call: s.call, args: lista(s.args).map(leerArgumento) })
    else if (Array.isArray(s.eval)) bloque.push({ eval: s.eval.map(leerItem) })
    else if (typeof s.cmd === 'string') {
      const orden: Orden = { cmd: s.cmd, args: lista(s.args).map(leerArgumento) }
      if (esNumero(s.k)) orden.k = s.k
      if (typeof s.tipo === 'string') orden.tipo = s.tipo
      bloque.push(orden)
    }
  }
  return bloque
}

const leerPares = (x: unknown): [number, number][] =>
  lista(x).flatMap(p =>
    Array.isArray(p) && esNumero(p[0]) && esNumero(p[1]) ? [[p[0], p[1]] as [number, number]] : [],
  )

/** Also reads the variables of stored games. */
export const leerImagen = (x: unknown): ImagenVars =>
  esObjeto(x) ? { g: leerPares(x.g), l: leerPares(x.l) } : {}

const leerPunto = (x: unknown): Punto3 | null =>
  Array.isArray(x) && esNumero(x[0]) && esNumero(x[1]) && esNumero(x[2]) ? [x[0], x[1], x[2]] : null

function leerZonas(x: unknown): Zonas {
  const zonas: Zonas = {}
  if (!esObjeto(x)) return zonas
  for (const [zona, cajas] of Object.entries(x)) {
    if (!/^\d+$/.test(zona)) continue
    zonas[zona] = lista(cajas).flatMap((c): Caja[] => {
      const [a, b] = lista(c).map(leerPunto)
      return a && b ? [[a, b]] : []
    })
  }
  return zonas
}

/** Null for anything that isn't a document at all. */
export function leerDocumento(x: unknown): DocumentoGuion | null {
  if (!esObjeto(x)) return null
  const procs: Record<string, Bloque> = {}
  if (esObjeto(x.procs))
    for (const [id, b] of Object.entries(x.procs)) if (/^[0-9a-f]{4}$/.test(id)) procs[id] = leerBloque(b)
  const doc: DocumentoGuion = { main: leerBloque(x.main), procs, zonas: leerZonas(x.zonas) }
  if (x.vars !== undefined) doc.vars = leerImagen(x.vars)
  if (Array.isArray(x.nivel)) doc.nivel = x.nivel.map(k => (esNumero(k) ? k : -1))
  return doc
}
