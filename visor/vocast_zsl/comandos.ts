// The commands that every interpreter knows. A command that isn't in the table has no effect.
import type { Argumento, Bloque, Orden } from './documento'
import { entero, type Valor } from './expresion'
import type { Cuerpo, Guion, Salida } from './guion'
import { oTodo } from './nombres'

/**
 * A null result lets the calling block go on to its next statement; 'return' and 'fin' end that
 * block and are handed upward.
 */
type Comando = (g: Guion, s: Orden, args: readonly Valor[], ctx: string) => Salida

const esObjeto = (x: Argumento | undefined): x is Exclude<Argumento, number | string | null> =>
  typeof x === 'object' && x !== null
export const esOpcion = (x: Argumento | undefined): x is { opt: string; v: Argumento[] } =>
  esObjeto(x) && 'opt' in x
export const bloqueDe = (x: Argumento | undefined): Bloque | undefined =>
  esObjeto(x) && 'bloque' in x ? x.bloque : undefined
export const procDe = (x: Argumento | undefined): number | undefined =>
  esObjeto(x) && 'proc' in x ? x.proc : undefined
/**
 * An empty block is still found, since an empty array is truthy.
 */
export const primerBloque = (v: readonly Argumento[] | undefined): Bloque | undefined =>
  bloqueDe(v?.find(x => bloqueDe(x)))

const COMANDOS: Record<string, Comando> = {
  if(g, s, args, ctx) {
    let cierto = g.v(s.args[0], args)
    let bloque = bloqueDe(s.args[1])
    // Tries the `i` options in order until a condition holds. With condition 0, then `i` holding 1
    // and block B, the loop takes B and stops before a later `e` is looked at.
    for (let i = 2; !cierto; i++) {
      const x = s.args[i]
      // Also ends the search past the last argument, where `x` is undefined.
      if (!esOpcion(x)) return null
      if (x.opt === 'e') return g.bloque(primerBloque(x.v), args, ctx)
      if (x.opt !== 'i') return null
      cierto = g.v(x.v[0], args)
      bloque = bloqueDe(x.v[1])
    }
    return g.bloque(bloque, args, ctx)
  },

  eval(g, s, args) {
    // The values are dropped; what lasts is the assignments made inside the expressions.
    for (const x of s.args) g.v(x, args)
    return null
  },

  return: () => 'return',

  foreach(g, s, args, ctx) {
    // Without an option this is −1, `op` is undefined and nothing runs.
    const i = s.args.findIndex(esOpcion)
    const op = s.args[i]
    const cuerpo = esOpcion(op) ? primerBloque(op.v) : undefined
    if (!cuerpo) return null
    // All values are computed before the first round, so the body can't change the list. The body
    // sees only the current value as its argument 1, and a 'return' inside it ends just that
    // round.
    for (const x of s.args.slice(0, i).map(x => g.v(x, args)))
      if (g.bloque(cuerpo, [x], ctx) === 'fin') return 'fin'
    return null
  },

  radio(g, s, args) {
    g.cmdRadio(s, args)
    return null
  },

  trap: atar,
  ntrap: atar,

  delay(g, s, args) {
    const op = g.opciones(s)
    const t = Math.abs(entero(g.v(op.t?.[0], args)))
    const bloque = primerBloque(op.e)
    const cuerpo: Cuerpo | null = bloque
      ? { k: 'b', o: bloque }
      : op.p
        ? { k: 'proc', o: entero(g.v(op.p[0], args)) }
        : null
    // At tick 100 a delay of 30 falls due at tick 130; `n` keeps entries of the same tick in the
    // order they were queued. A delay of 0 queues nothing.
    if (t && cuerpo) g.sumar(g.cola, { ...cuerpo, t: g.t + t, n: g.orden++ })
    return null
  },

  sound(g, s, args) {
    const { g: gameOver, v: voz, f: alTerminar, ...otras } = opcionesValoradas(g, s, args)
    // `Guion.gameOver` reads this back after running its procedure.
    if (gameOver) g.gameOverVox = entero(gameOver[0])
    if (voz) decir(g, entero(voz[0]), entero(alTerminar?.[0]))
    if (Object.keys(otras).length) g.intentar('sonido', () => g.op.sonido?.(otras))
    return null
  },

  system(g, s, args) {
    const op = g.opciones(s)
    for (const letra of ['g', 'c', 'a', 'w', 'i'] as const) {
      const v = op[letra]
      if (v) g.procSistema[letra] = entero(g.v(v[0], args))
    }
    return null
  },

  rand(g, s, args) {
    const n = entero(g.v(s.args[0], args))
    // A draw of 20000 with `n` 6 gives 2. Zero or a negative `n` gives 0, and no result exceeds
    // 32767.
    g.vars.resultado = n > 0 ? Math.floor(Math.random() * 32768) % n : 0
    return null
  },

  func(g, s) {
    const op = g.opciones(s)
    // −1 also stands for a missing radio link or a failed call.
    if (op.c) g.vars.resultado = g.intentar('estadoVoz', () => g.vocast?.estadoVoz()) ?? -1
    else if (op.s || op.a || op.m || op.v) g.vars.resultado = 0
    return null
  },

  restart(g) {
    g.reiniciar = true
    // Stops the callers' blocks too, because `bloque` ignores what a called procedure returns.
    // `ejecutar` restarts only once the outermost run has unwound.
    g.fin = true
    return 'fin'
  },

  load(g, s, args) {
    const v = g.v(s.args[0], args)
    const destino = typeof v === 'string' ? v : ''
    g.log('guion: load', destino)
    g.intentar('cargar', () => g.op.cargar?.(destino, opcionesValoradas(g, s, args)))
    g.fin = true
    return 'fin'
  },
}

/**
 * A Map finds only the table's own entries, not inherited names such as `toString`.
 */
const TABLA = new Map(Object.entries(COMANDOS))

export const comandoBase: Comando = (g, s, args, ctx) => TABLA.get(s.cmd)?.(g, s, args, ctx) ?? null

export function opcionesValoradas(g: Guion, s: Orden, args: readonly Valor[]): Record<string, Valor[]> {
  const valores: Record<string, Valor[]> = {}
  // An option without arguments gives an empty list, which still counts as given.
  for (const [letra, v] of Object.entries(g.opciones(s))) valores[letra] = (v ?? []).map(x => g.v(x, args))
  return valores
}

/** `trap` and `ntrap`: the body is a block among the arguments, else the last one inside the options. */
function atar(g: Guion, s: Orden, args: readonly Valor[]): Salida {
  const directo = primerBloque(s.args)
  let cuerpo: Cuerpo | null = directo ? { k: 'b', o: directo } : null
  if (!cuerpo)
    for (const x of s.args.filter(esOpcion).flatMap(x => x.v)) {
      const b = bloqueDe(x)
      const p = procDe(x)
      if (b) cuerpo = { k: 'b', o: b }
      else if (p !== undefined) cuerpo = { k: 'proc', o: p }
    }
  // A missing argument, or a block in one of these places, becomes 0 and so matches anything.
  const [zona, chara, ev] = [0, 1, 2].map(i => oTodo(entero(g.v(s.args[i], args))))
  if (cuerpo) g.sumar(g.binds, { ...cuerpo, zona, chara, ev })
  return null
}

/** Without a voice service the radio screen plays it and the procedure runs at its end. */
function decir(g: Guion, id: number, proc: number): void {
  if (g.op.voz) {
    g.intentar('voz', () => g.op.voz?.(id, proc))
    return
  }
  // Passed for success and failure alike, so a voice that fails to play still leads on to the
  // procedure; 0 means none.
  const fin = () => {
    if (proc) g.correrProc(proc)
  }
  g.intentar('reproducirVoz', () => g.vocast?.reproducirVoz(id).then(fin, fin))
}
