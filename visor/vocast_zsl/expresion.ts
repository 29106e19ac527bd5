// Values of arguments and of postfix expressions.
import type { Argumento, Bloque, Item } from './documento'
import type { VarsZSL } from './vars'

/** A block counts as true; commands take it out of its wrapper. */
export type Valor = number | string | { bloque: Bloque }

export const SIN_ARGS: readonly Valor[] = []

/** Texts and blocks count as 0 wherever a number is wanted. */
export const entero = (v: Valor | null | undefined): number => (typeof v === 'number' ? v | 0 : 0)

export function valorZSL(vars: VarsZSL, x: Argumento | undefined, args: readonly Valor[] = SIN_ARGS): Valor {
  if (typeof x === 'number') return x | 0
  if (x === null || x === undefined) return 0
  if (typeof x === 'string') return x
  if ('var' in x) return vars.get(x.var)
  if ('arg' in x) return x.arg === 0 ? args.length : (args[x.arg - 1] ?? 0)
  if ('expr' in x) return exprZSL(vars, x.expr, args)
  if ('id' in x) return x.id
  if ('proc' in x) return x.proc
  if ('str' in x) return x.str
  if ('bloque' in x) return x
  return 0
}

const FIN = 0
const ASIGNAR = 20

/** Every operator takes two operands; a unary one works on the right one. */
const OPERADORES: readonly (((a: number, b: number) => number) | undefined)[] = [
  undefined,
  (_, b) => -b | 0,
  (_, b) => (b === 0 ? 1 : 0),
  (_, b) => ~b,
  (a, b) => (a + b) | 0,
  (a, b) => (a - b) | 0,
  Math.imul,
  (a, b) => (b === 0 ? 0 : (a / b) | 0),
  (a, b) => (b === 0 ? 0 : (a % b) | 0),
  (a, b) => (a === b ? 1 : 0),
  (a, b) => (a !== b ? 1 : 0),
  (a, b) => (a < b ? 1 : 0),
  (a, b) => (a <= b ? 1 : 0),
  (a, b) => (a > b ? 1 : 0),
  (a, b) => (a >= b ? 1 : 0),
  (a, b) => a | b,
  (a, b) => a & b,
  (a, b) => a ^ b,
  (a, b) => (a || b ? 1 : 0),
  (a, b) => (a && b ? 1 : 0),
]

const calc = (op: number, a: Valor, b: Valor): number => OPERADORES[op]?.(entero(a), entero(b)) ?? 0

// One stack serves all expressions; a nested one works above `tope` and puts it back.
const valores: Valor[] = []
const nombres: (string | null)[] = []
let tope = 0

export function exprZSL(vars: VarsZSL, items: readonly Item[], args: readonly Valor[] = SIN_ARGS): number {
  const base = tope
  try {
    for (const x of items) {
      if (typeof x !== 'object' || x === null || !('op' in x)) {
        const v = valorZSL(vars, x, args)
        valores[tope] = v
        nombres[tope++] = typeof x === 'object' && x !== null && 'var' in x ? x.var : null
        continue
      }
      if (x.op === FIN) break
      const b = tope > base ? valores[--tope] : 0
      const hayA = tope > base
      const a = hayA ? valores[--tope] : 0
      const nombre = hayA ? nombres[tope] : null
      if (x.op === ASIGNAR && nombre !== null) vars.set(nombre, entero(b))
      valores[tope] = x.op === ASIGNAR ? b : calc(x.op, a, b)
      nombres[tope++] = null
    }
    return tope > base ? entero(valores[tope - 1]) : 0
  } finally {
    tope = base
  }
}
