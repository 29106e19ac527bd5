// The compiled stage script as a typed tree. It is checked once, where it comes in: whatever isn't of a
// known form is left out or becomes null, so that running it never meets a surprise.
import { caja, esNumero, esRegistro, lista, listaDe, mapaDe } from '../comun/leer'
import type { Caja } from '../comun/tipos_nivel'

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

export const leerArgumento = (x: unknown): Argumento => {
  if (esNumero(x) || typeof x === 'string') return x
  if (!esRegistro(x)) return null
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

const leerItem = (x: unknown): Item => (esRegistro(x) && esNumero(x.op) ? { op: x.op } : leerArgumento(x))

export function leerBloque(x: unknown): Bloque {
  const bloque: Bloque = []
  for (const s of lista(x)) {
    if (!esRegistro(s)) continue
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
  esRegistro(x) ? { g: leerPares(x.g), l: leerPares(x.l) } : {}

/** Null for anything that isn't a document at all. */
export function leerDocumento(x: unknown): DocumentoGuion | null {
  if (!esRegistro(x)) return null
  const procs = mapaDe(x.procs, (b, id) => (/^[0-9a-f]{4}$/.test(id) ? leerBloque(b) : null))
  const zonas = mapaDe(x.zonas, (cajas, zona) => (/^\d+$/.test(zona) ? listaDe(cajas, caja) : null))
  const doc: DocumentoGuion = {
    main: leerBloque(x.main),
    procs: Object.fromEntries(procs),
    zonas: Object.fromEntries(zonas),
  }
  if (x.vars !== undefined) doc.vars = leerImagen(x.vars)
  if (Array.isArray(x.nivel)) doc.nivel = x.nivel.map(k => (esNumero(k) ? k : -1))
  return doc
}
