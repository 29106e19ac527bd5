// The commands of a running stage. What isn't here is left to the interpreter below.
import {
  comandoBase,
  entero,
  esOpcion,
  type Orden,
  opcionesValoradas,
  type Salida,
  type Valor,
} from '../vocast_zsl'
import { cuerpoDe, terna } from './comandos_comunes'
import type { GuionVivo } from './guion_vivo'
import type { RegistroLuz } from './tipos'

/**
 * A command gets its statement, the arguments of the procedure around it and the context name.
 * Null lets the script go on, and 'fin' ends it.
 */
type Comando = (g: GuionVivo, s: Orden, args: readonly Valor[], ctx: string) => Salida

const nada = (): null => null

/** `menu` and `pad`: every option with its values goes to the page, on entry too. */
const alVisor =
  (cual: 'menu' | 'pad'): Comando =>
  (g, s, args) => {
    const op = opcionesValoradas(g, s, args)
    const entrada = g.fase === 'entrada'
    g.anotar(cual, op)
    // The page hears of entry through the flag and may decide by it. Without a callback only the
    // log entry remains.
    g.intentar(cual, () => g.op[cual]?.(op, { origen: g.origen, entrada }))
    return null
  }

const TABLA: Record<string, Comando> = {
  chara: (g, s, args, ctx) => g.cmdChara(s, args, ctx),
  mesg: (g, s, args) => g.cmdMesg(s, args),
  trap: (g, s, args) => g.cmdTrampa(s, args),
  ntrap: (g, s, args) => g.cmdTrampa(s, args),
  demo: (g, s, args) => g.cmdDemo(s, args),
  load: (g, s, args) => g.cmdLoad(s, args),
  map: (g, s, args) => g.cmdMap(s, args),
  sound: (g, s, args) => g.cmdSound(s, args),
  camera: (g, s, args) => g.cmdCamera(s, args),
  func: (g, s, args) => g.cmdFunc(s, args),
  menu: alVisor('menu'),
  pad: alVisor('pad'),

  delay(g, s, args) {
    const op = g.opciones(s)
    // A time below zero counts as long, and outlives a game over; `g` turns the sign.
    const t = entero(g.v(op.t?.[0], args)) * (op.g ? -1 : 1)
    // Nothing is queued when the time is 0 or no code is named. A `t` of 30 with option `g`
    // becomes -30: still due 30 ticks from now, but with the mark `g` set.
    const cuerpo = cuerpoDe(g, op.p, op.e, args)
    if (t && cuerpo)
      g.sumar(g.cola, {
        ...cuerpo,
        t: g.t + Math.abs(t),
        n: g.orden++,
        a: [],
        origen: g.origen,
        delay: true,
        g: t < 0,
      })
    return null
  },

  restart(g, s, args) {
    const op = g.opciones(s)
    const proc = op.p ? entero(g.v(op.p[0], args)) : -1
    // Without option `p` this is -1, which stands for no procedure.
    g.procReinicio = proc
    g.origenReinicio = g.origen
    if (op.s) g.guardarPunto()
    g.anotar('restart', { proc })
    // Only flags are set here. The restart itself is left to whoever reads them once the script
    // has ended.
    g.reiniciar = true
    g.fin = true
    return 'fin'
  },

  varsave(g, s) {
    // Option `a` saves the whole point. Otherwise only the variables named in the statement are
    // copied to the saved ones, and other arguments are skipped.
    if (s.args.some(x => esOpcion(x) && x.opt === 'a')) g.guardarPunto()
    else
      for (const x of s.args) if (typeof x === 'object' && x && 'var' in x) g.sv.set(x.var, g.vars.get(x.var))
    return null
  },

  light(g, s, args) {
    if (g.fase === 'entrada') return null
    const op = opcionesValoradas(g, s, args)
    const luz: RegistroLuz = {}
    // Options that aren't given stay absent, so the page can tell them from zeros. Missing numbers
    // within one become 0: `d` with a single 1 gives [1, 0, 0].
    for (const letra of ['d', 'c', 'a'] as const) if (op[letra]) luz[letra] = terna(op[letra])
    g.anotar('light', { ...luz })
    g.intentar('luz', () => g.op.luz?.(luz))
    return null
  },

  /** Captions aren't shown; only the code that follows them runs. */
  jimaku(g, s, args) {
    // A missing or zero `e` means that no code follows.
    const proc = entero(g.v(g.opciones(s).e?.[0], args))
    if (proc) g.luego({ k: 'proc', o: proc }, [], { tipo: 'actor', desde: g.origen })
    return null
  },

  system(g, s, args, ctx) {
    const nombre = g.opciones(s).s
    if (nombre) g.nombreEscenario = g.v(nombre[0], args)
    // Only the stage name is taken here; the whole statement still goes on to the base interpreter
    // for its other options.
    return comandoBase(g, s, args, ctx)
  },

  print(g, s, args) {
    g.anotar('print', { v: s.args.map(x => g.v(x, args)) })
    return null
  },

  mapdef: nada,
  start: nada,
  demodebug: nada,
}

/**
 * A Map finds only the names listed above, where a plain object would also answer to inherited
 * ones such as `constructor`.
 */
export const COMANDOS: ReadonlyMap<string, Comando> = new Map(Object.entries(TABLA))
