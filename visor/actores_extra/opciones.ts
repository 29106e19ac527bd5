// How props read their actor records, and the small arithmetic of the data: dice, sines, turns.
// Values of another kind than the one asked for read as absent.
import { Euler, Quaternion, Vector3 } from 'three'
import type { Actor, Punto3, ValorOpcion } from '../comun/tipos_nivel'
import { ANG, MM } from '../comun/unidades'
import { numeros as lista } from '../dinamicos'

export { randS, randU } from '../comun/azar'
export { rsin } from '../comun/unidades'
export { numero as num, numeros as lista, procDe } from '../dinamicos'

const esNumero = (v: unknown): v is number => typeof v === 'number' && Number.isFinite(v)

/** Three millimetre values from `i` on, as a place in metres. */
export const v3 = (n: readonly number[], i = 0): Vector3 =>
  new Vector3((n[i] ?? 0) * MM, (n[i + 1] ?? 0) * MM, (n[i + 2] ?? 0) * MM)

/** Numbers of an option in threes; an incomplete last one is dropped. */
export function vecs(a: Actor, letra: string): Punto3[] {
  const n = lista(a, letra)
  return Array.from({ length: Math.floor(n.length / 3) }, (_, i) => [n[i * 3], n[i * 3 + 1], n[i * 3 + 2]])
}

/** The hash of a name, else the value itself. */
export const tokVal = (v: ValorOpcion | undefined): Exclude<ValorOpcion, { id: number }> | undefined =>
  typeof v === 'object' && v && 'id' in v ? v.id : v

/** The number that a value stands for, names included; `si` for anything else. */
export function valor(v: ValorOpcion | undefined, si = 0): number {
  const t = tokVal(v)
  return esNumero(t) ? t : si
}

const hayLugar = (p: readonly number[]) => p.some(v => v !== 0)

/** Where the actor stands, in mm: its record's place, else its option `-p`. */
export function lugarDe(a: Actor): Punto3 {
  const [p] = vecs(a, 'p')
  return p && !hayLugar(a.p) ? p : a.p
}

/** How it is turned, in 4096ths: its record's direction, else its option `-d`. */
export function giroDe(a: Actor): Punto3 {
  const [d] = vecs(a, 'd')
  return d && !hayLugar(a.d) ? d : a.d
}

const angulos = new Euler()

/** A rotation from angles in 4096ths: about Z first, then X, then Y. */
export const eulerYXZ = (x = 0, y = 0, z = 0, q = new Quaternion()): Quaternion =>
  q.setFromEuler(angulos.set(x * ANG, y * ANG, z * ANG, 'YXZ'))
