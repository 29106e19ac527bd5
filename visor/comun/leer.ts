// The door for everything that comes from outside: pack files, storage, peers. Each reader takes a value of
// any form and answers with one of the right type and of a sane size, so that the code behind needn't ask again.
import type { Caja, Punto3 } from './tipos_nivel'

export type Registro = Record<string, unknown>

/** Far beyond every number of the data, whose words have 32 bits. JSON reads `1e999` as Infinity. */
const MAYOR = 2 ** 33
/** No stage reaches further from its origin, in mm: tables of cells are laid over it. */
const LEJOS = 1_000_000

export const esRegistro = (v: unknown): v is Registro =>
  typeof v === 'object' && v !== null && !Array.isArray(v)

/** A finite number within the range, both ends included. */
export const esNumero = (v: unknown, min = -MAYOR, max = MAYOR): v is number =>
  typeof v === 'number' && v >= min && v <= max

/** The number, or `si` where there is none or it lies outside the range. */
export const numero = (v: unknown, si = 0, min = -MAYOR, max = MAYOR): number =>
  esNumero(v, min, max) ? v : si

/** Like `numero`, for counts and indices: a fraction isn't one. */
export const entero = (v: unknown, si = 0, min = -MAYOR, max = MAYOR): number =>
  Number.isInteger(v) ? numero(v, si, min, max) : si

export const texto = (v: unknown, si = ''): string => (typeof v === 'string' ? v : si)

/** A procedure's number; rooms also write it as hexadecimal text. */
export function numeroProc(v: unknown): number | undefined {
  const n = typeof v === 'string' && /^[\da-f]{1,8}$/i.test(v) ? Number.parseInt(v, 16) : v
  return Number.isInteger(n) && esNumero(n, 0) ? n : undefined
}

/** A record to read members from; empty where there is none. */
export const registro = (v: unknown): Registro => (esRegistro(v) ? v : {})

/** A list to go through; empty where there is none. */
export const lista = (v: unknown): unknown[] => (Array.isArray(v) ? v : [])

/** What `leer` makes of each entry, without those that it refuses with null or undefined. */
export function listaDe<T>(v: unknown, leer: (x: unknown) => T | null | undefined): T[] {
  const bien: T[] = []
  for (const x of lista(v)) {
    const leido = leer(x)
    if (leido !== null && leido !== undefined) bien.push(leido)
  }
  return bien
}

/** The same for a record whose keys are data. A map, because a key may be called `constructor`. */
export function mapaDe<T>(
  v: unknown,
  leer: (x: unknown, clave: string) => T | null | undefined,
): Map<string, T> {
  const bien = new Map<string, T>()
  for (const [clave, x] of Object.entries(registro(v))) {
    const leido = leer(x, clave)
    if (leido !== null && leido !== undefined) bien.set(clave, leido)
  }
  return bien
}

/** The numbers of a list; whatever else stands in it is left out. */
export const numeros = (v: unknown, min = -MAYOR, max = MAYOR): number[] =>
  lista(v).filter(x => esNumero(x, min, max))

/** A place or a direction, in mm; null when one of its three numbers is missing or absurd. */
export function punto3(v: unknown): Punto3 | null {
  const [x, y, z] = lista(v)
  return esNumero(x, -LEJOS, LEJOS) && esNumero(y, -LEJOS, LEJOS) && esNumero(z, -LEJOS, LEJOS)
    ? [x, y, z]
    : null
}

/** A box may say "everywhere" with corners beyond every stage. */
const esquina = (v: unknown): Punto3 | null =>
  punto3(numeros(v).map(n => Math.min(LEJOS, Math.max(-LEJOS, n))))

/** A box from two corners in any order: smallest, then largest. */
export function caja(v: unknown): Caja | null {
  const [a, b] = lista(v).map(esquina)
  if (!a || !b) return null
  return [
    [Math.min(a[0], b[0]), Math.min(a[1], b[1]), Math.min(a[2], b[2])],
    [Math.max(a[0], b[0]), Math.max(a[1], b[1]), Math.max(a[2], b[2])],
  ]
}

/** A path below `assets/`. Nothing that is read can name a place outside it. */
export function rutaSegura(v: unknown): string | undefined {
  if (typeof v !== 'string' || v === '' || v.length > 300) return undefined
  if (/[\\:?#%]|^\/|\/\/|(^|\/)\.\.?(\/|$)/.test(v)) return undefined
  return v
}

/** One name of a file or folder, such as a stage's id. */
export const nombreSeguro = (v: unknown): string | undefined =>
  typeof v === 'string' && /^[\w-]{1,64}$/.test(v) ? v : undefined
