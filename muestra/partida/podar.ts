// From a stage's script to its session file: what decides about items, the player's place and the way on is
// kept, in the short form that the session reads; everything that only happens in the stage is left out.
import { hex4 } from '../../visor/comun/hash'
import type { Actor, ValorOpcion } from '../../visor/comun/tipos_nivel'
import {
  type Argumento,
  type Bloque,
  bloqueDe,
  type DocumentoGuion,
  esOpcion,
  type Orden,
  primerBloque,
  procDe,
  type Sentencia,
} from '../../visor/vocast_zsl'

type Podada = Record<string, unknown>

/**
 * Values of the first option with this letter. Undefined means that the option is absent, which is
 * how plain switches such as `n` of a load are told.
 */
const opcion = (s: Orden, letra: string): Argumento[] | undefined =>
  s.args.filter(esOpcion).find(o => o.opt === letra)?.v
const tipoDe = (s: Orden) => (s.cmd === 'chara' ? s.tipo : undefined)
const texto = (x: Argumento | undefined) => (typeof x === 'object' && x && 'str' in x ? x.str : x)
const numero = (v: readonly ValorOpcion[] | undefined) => (typeof v?.[0] === 'number' ? v[0] : 0)

/**
 * Prunes `main` first, which fills `procs` on the way with the procedures it reaches, then lists
 * the items. `actores[n]` must be the actor of statement `doc.nivel[n]`, since the two are matched
 * by position.
 */
export function podar(st: string, doc: DocumentoGuion, actores: readonly Actor[], area: number): Podada {
  /** Whether running this comes to a statement of the kind. */
  const lleva = (b: Bloque, es: (s: Orden) => boolean, vistos = new Set<string>()): boolean =>
    b.some(s => {
      if ('eval' in s) return false
      if ('call' in s) {
        // Each procedure is looked into once per search, which also ends the search when
        // procedures call each other.
        const id = hex4(s.call)
        if (vistos.has(id)) return false
        vistos.add(id)
        return lleva(doc.procs[id] ?? [], es, vistos)
      }
      if (es(s)) return true
      const dentro = s.args.flatMap(x => (esOpcion(x) ? x.v : [x])).flatMap(x => bloqueDe(x) ?? [])
      // Blocks in other commands, such as what an item does when taken, do not run at this point
      // and do not count.
      return ['if', 'foreach', 'delay'].includes(s.cmd) && lleva(dentro, es, vistos)
    })

  const procs = new Map<string, Podada[]>()
  const proc = (id: number): Podada[] => {
    const k = hex4(id)
    const hay = procs.get(k)
    if (hay) return hay
    const b: Podada[] = []
    // Stored before its body is pruned: a procedure that calls itself finds this still empty list,
    // and the recursion ends.
    procs.set(k, b)
    b.push(...bloque(doc.procs[k] ?? []))
    return b
  }
  const argumento = (x: Argumento): unknown => {
    const b = bloqueDe(x)
    if (b) return { bloque: bloque(b) }
    return esOpcion(x) ? { opt: x.opt, v: x.v.map(argumento) } : x
  }
  const bloque = (b: Bloque): Podada[] => b.flatMap(sentencia)

  // Gives a list so that a dropped statement simply vanishes in `flatMap`.
  const sentencia = (s: Sentencia): Podada[] => {
    // Assignments stay, since a later condition may read the variable.
    if ('eval' in s) return [{ ...s }]
    if ('call' in s) return proc(s.call).length ? [{ ...s }] : []
    const valor = (letra: string) => opcion(s, letra)?.[0]
    switch (s.cmd) {
      case 'if':
      case 'foreach': {
        const podada = { cmd: s.cmd, args: s.args.map(argumento) }
        const bloques = s.args.flatMap(x => (esOpcion(x) ? x.v : [x])).flatMap(x => bloqueDe(x) ?? [])
        // Kept whole, with its condition and all branches, as soon as one branch has something
        // left. An `if` that just plays a sound disappears.
        return bloque(bloques).length ? [podada] : []
      }
      case 'return':
      case 'rand':
      case 'eval':
        return [{ cmd: s.cmd, args: s.args }]
      case 'func':
        return [{ cmd: 'func', args: s.args.filter(x => esOpcion(x) && x.opt === 'a') }]
      case 'chara':
        // The number is enough here: place, kind and count are found under it in `items`.
        if (tipoDe(s) === 'ITEM') return [{ cmd: 'item', k: s.k }]
        if (tipoDe(s) !== 'ORVEK' || !opcion(s, 'p')) return []
        return [{ cmd: 'orvek', p: opcion(s, 'p'), d: opcion(s, 'd') ?? [0, 0, 0] }]
      case 'demo':
        return [{ cmd: 'demo', s: valor('s'), p: valor('p') }]
      case 'radio':
        return valor('p') === undefined ? [] : [{ cmd: 'radiop', c: opcion(s, 'c'), p: valor('p') }]
      case 'delay': {
        const p = procDe(valor('p'))
        // A block under `e` goes before a procedure under `p`; the procedure is wrapped as a call
        // so that both are treated alike.
        const cuerpo = primerBloque(opcion(s, 'e')) ?? (p === undefined ? [] : [{ call: p, args: [] }])
        const [carga, items] = [
          lleva(cuerpo, x => x.cmd === 'load'),
          lleva(cuerpo, x => tipoDe(x) === 'ITEM'),
        ]
        // Unlike an `if`, a delay has to lead to a load or an item. One that merely sets variables
        // is dropped.
        return carga || items ? [{ cmd: 'delay', bloque: bloque(cuerpo), carga, items }] : []
      }
      case 'load': {
        const [m, p, sec] = ['m', 'p', 's'].map(l => opcion(s, l))
        return [{ cmd: 'load', st: texto(s.args[0]), m, p, s: sec, n: opcion(s, 'n') !== undefined }]
      }
      case 'restart':
        return [{ cmd: 'restart', s: opcion(s, 's') !== undefined }]
      case 'varsave': {
        const vars = s.args.filter(x => typeof x === 'object' && x && 'var' in x)
        return [{ cmd: 'varsave', a: opcion(s, 'a') !== undefined, vars }]
      }
      default:
        return []
    }
  }

  const main = bloque(doc.main)
  const charas = new Map<number, Orden>()
  // Finds the statements by number, also inside blocks that are direct arguments. That is needed
  // because `recordar` wraps each item in an `if`.
  const buscar = (b: Bloque): void => {
    for (const s of b) {
      if (!('cmd' in s)) continue
      if (s.k !== undefined) charas.set(s.k, s)
      for (const x of s.args) buscar(bloqueDe(x) ?? [])
    }
  }
  buscar(doc.main)
  const items = Object.fromEntries(
    (doc.nivel ?? []).flatMap((k, n) => {
      const [a, s] = [actores[n], charas.get(k)]
      if (a?.tipo !== 'ITEM' || !s) return []
      // What happens on taking the item. `recordar` appends its own block under the same letter,
      // but the first `x` counts here, and its first assignment names the flag in `var`.
      const x = primerBloque(opcion(s, 'x'))
      const [b, i, cuenta] = [numero(a.opts.b), numero(a.opts.i), numero(a.opts.n)]
      return [
        [k, { b, i, n: cuenta, m: a.item, nombre: a.nombre, clase: 'item', p: a.p, x, var: variableDe(x) }],
      ]
    }),
  )
  // `procs` is complete only after `main` has been pruned above. An area of 0 leaves the key out.
  return { st, main, procs: Object.fromEntries(procs), items, procs_item: {}, ...(area ? { area } : {}) }
}

/** The variable that a block sets first. */
function variableDe(b: Bloque | undefined): string | undefined {
  // An assignment has its target in front: from [tomada, 1, poner] comes the name of `tomada`.
  // Undefined if the block is missing or starts with something else.
  const [s] = b ?? []
  const v = s && 'eval' in s ? s.eval[0] : null
  return typeof v === 'object' && v && 'var' in v ? v.var : undefined
}
