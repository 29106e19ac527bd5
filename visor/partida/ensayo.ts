// Runs a stage's pruned entry script without a stage: to learn what the entry will make, or, in transit, to carry
// the campaign through a stage that only shows a scene.
import { mensajeDe } from '../comun/registro'
import {
  type Argumento,
  entero,
  Guion,
  type Memoria,
  type Orden,
  type Salida,
  SIN_ARGS,
  type Valor,
  type VarsZSL,
} from '../vocast_zsl'
import { LV } from './constantes'
import type { Partida } from './partida'
import { guardarVariables, palabra } from './punto'
import type { Especial, Sesion } from './sesion'

/** A contact memory that holds nothing: a dry run must not write into the player's. */
export const MEMORIA_MUDA: Memoria = {
  lista: [],
  actual: 0,
  poner() {},
  marcar() {},
  borrarTodo() {},
  guardar() {},
}

export interface Creado {
  k: number
  p: number[]
}
export interface Colocado {
  p: number[]
  d: number[]
  /** 0 standing, 1 crouched, 2 prone, 3 in a duct. */
  postura: number
}
export interface OpcionesCarga {
  m?: Valor[]
  p?: Valor[]
  s?: Valor[]
  /** No save point at that entry. */
  n?: boolean
}
export interface CargaEnsayo {
  st: string
  opts: OpcionesCarga
}
export interface EscenaVista {
  st: string
  sector: number | null
  pasada: number
}
export interface ResultadoEnsayo {
  pasadas: number
  items: Creado[]
  orvek: Colocado | null
  carga: CargaEnsayo | null
  demos: EscenaVista[]
  /** The entry begins with a radio call that can't be refused. */
  llamada: boolean
}

/**
 * A script that restarts on every pass would otherwise loop for ever. At the sixth pass the dry
 * run stops and returns what that pass made.
 */
const PASADAS = 6

export class Ensayo extends Guion {
  private readonly transito: boolean
  private readonly demos: EscenaVista[] = []
  private pasada = 0
  private items: Creado[] = []
  private orvek: Colocado | null = null
  private carga: CargaEnsayo | null = null
  private otra = false
  /**
   * Holds the orders themselves, not copies, so a `delay` inside a procedure that is called twice
   * is still recognised as the same one.
   */
  private readonly demorados = new Set<Orden>()
  private llamada: { proc: number; args: Valor[] } | null = null

  constructor(
    readonly datos: Sesion,
    vars: VarsZSL,
    readonly partida: Partida,
    modo: 'entrada' | 'transito' = 'entrada',
  ) {
    super({ vars, memoria: MEMORIA_MUDA, base: '' })
    this.script = datos.script
    this.st = datos.st
    this.transito = modo === 'transito'
  }

  /**
   * Each pass begins without items, placement or load, but the variables keep what earlier passes
   * wrote; that is how a restarted script can take another branch. Scenes pile up over the passes,
   * which is why each carries its `pasada`.
   */
  correr(): ResultadoEnsayo {
    let llamada = false
    do {
      this.pasada++
      this.items = []
      this.orvek = this.carga = this.llamada = null
      this.otra = false
      this.demorados.clear()
      this.descansar()
      this.tramo(() => this.bloque(this.script?.main, SIN_ARGS, 'main'))
      // `main` has to end first, because it only notes the call. The call runs once at most: if
      // its procedure asks for a restart, the next pass goes without it.
      if (!llamada) llamada = this.correrLlamada()
    } while (this.otra && !this.carga && this.pasada < PASADAS)
    const { pasada: pasadas, items, orvek, carga, demos } = this
    // Once a call has run, a load is left out of the result, whichever pass it came from.
    return { pasadas, items, orvek, carga: llamada ? null : carga, demos, llamada }
  }

  /** The call that the entry begins with, unless the entry went elsewhere. */
  private correrLlamada(): boolean {
    const { llamada } = this
    if (this.transito || this.carga || this.otra || !llamada) return false
    this.tramo(() => this.proc(llamada.proc, llamada.args))
    return true
  }

  /** A fault ends the pass, not the entry. */
  private tramo(f: () => unknown): void {
    // A restart leaves `fin` set. Uncleared, the first scene, call or delay of the next pass would
    // report the end at once.
    this.fin = false
    try {
      f()
    } catch (e) {
      console.warn(`partida: ${this.st}: ${mensajeDe(e)}`)
    }
  }

  /** `fin` once the pass has ended within what just ran. */
  private sigue(): Salida {
    return this.fin ? 'fin' : null
  }
  private terminar(): Salida {
    this.fin = true
    return 'fin'
  }

  private numeros(v: readonly Argumento[], args: readonly Valor[]): number[] {
    return v.map(x => entero(this.v(x, args)))
  }

  private lista(v: readonly Argumento[] | undefined, args: readonly Valor[]): Valor[] | undefined {
    return v?.map(x => this.v(x, args))
  }

  /**
   * Orders that the session lists go to `especial`. Of the rest, only control flow and expressions
   * reach the base class; the others are skipped and return null, so the script runs on.
   */
  override comando(s: Orden, args: readonly Valor[], ctx: string): Salida {
    const e = this.datos.especiales.get(s)
    if (e) return this.especial(e, s, args)
    if (s.cmd === 'func') {
      const { a } = this.opciones(s)
      // Without an `a` option the result is 0, so no value of an earlier order lingers in it.
      this.vars.resultado = a ? this.partida.historialArea(entero(this.v(a[0], args))) : 0
      return null
    }
    return ['if', 'eval', 'return', 'foreach', 'rand'].includes(s.cmd) ? super.comando(s, args, ctx) : null
  }

  private especial(e: Especial, s: Orden, args: readonly Valor[]): Salida {
    switch (e.cmd) {
      case 'item':
        this.items.push({ k: e.k, p: this.numeros(this.datos.items.get(e.k)?.p ?? [], args) })
        return null

      case 'orvek':
        // Only the first placement of a pass is kept, with the posture word as it stands at that
        // moment.
        this.orvek ??= {
          p: this.numeros(e.p, args),
          d: this.numeros(e.d, args),
          postura: palabra(this.vars.l, LV.PlayerStance),
        }
        return null

      case 'demo': {
        const sector = e.s === null ? null : entero(this.v(e.s, args))
        this.demos.push({ st: this.st, sector, pasada: this.pasada })
        // The scene's procedure runs at once, since a load or restart may sit in it; `sigue` then
        // passes the end on.
        if (e.p !== null) this.proc(entero(this.v(e.p, args)))
        return this.sigue()
      }

      case 'radiop': {
        if (!e.c || e.p === null) return null
        const [freq = 0, , tiempo = 0] = this.numeros(e.c, args)
        // The sign of the third number picks the first argument: [100, 1, -1] gives [2, 100], and
        // [100, 1, 0] gives [1, 100].
        const llamada = { proc: entero(this.v(e.p, args)), args: [tiempo < 0 ? 2 : 1, freq] }
        // For an entry the first call is noted and waits until `main` is through; in transit each
        // one runs on the spot.
        if (!this.transito) this.llamada ??= llamada
        else this.proc(llamada.proc, llamada.args)
        return this.sigue()
      }

      case 'delay':
        // No time passes here, so a delay runs immediately or not at all: when it makes items, or,
        // in transit, when it leads to a load.
        if (!(e.items || (this.transito && e.carga)) || this.demorados.has(s)) return null
        // Noted before it runs, so that a block leading back to its own delay can't recurse.
        this.demorados.add(s)
        if (e.bloque) this.bloque(e.bloque, SIN_ARGS, 'delay')
        else if (e.proc !== null) this.proc(entero(this.v(e.proc, args)))
        return this.sigue()

      case 'load': {
        const opts: OpcionesCarga = {}
        for (const letra of ['m', 'p', 's'] as const) {
          // An absent list leaves no key behind, so the options hold just what the order gave.
          const v = this.lista(e[letra], args)
          if (v) opts[letra] = v
        }
        if (e.n) opts.n = true
        this.carga = { st: e.st, opts }
        return this.terminar()
      }

      case 'restart':
        this.otra = true
        return this.terminar()

      case 'varsave':
        // The one order that writes into the campaign's save point, hence in transit only; an
        // entry's dry run leaves the point as it was.
        if (this.transito) guardarVariables(this.partida, e.a ? null : e.vars)
        return null
    }
  }
}
