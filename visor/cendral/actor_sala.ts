// The actors of a room as far as the room itself has to do with them. The stage loader reads the others.
import {
  entero,
  esRegistro,
  lista,
  listaDe,
  numero,
  numeroProc,
  punto3,
  registro,
  rutaSegura,
} from '../comun/leer'
import type { NodoRuta, Punto3, ValorOpcion } from '../comun/tipos_nivel'

export interface ActorSala {
  tipo: string
  nombre: number
  p: Punto3
  d: Punto3
  opts: Record<string, ValorOpcion[] | undefined>
  modelo?: string
  /** A camera's mount. */
  brazo?: string
  puntos?: NodoRuta[]
  /** A straw dummy: its model stands at its own point. */
  vrbox3?: boolean
  /** Felled, he counts for the goal. */
  cuenta?: boolean
  /** The way that a guard takes when the player may move. */
  rutaInicio?: NodoRuta[]
}

function valor(v: unknown): ValorOpcion {
  if (typeof v === 'number') return numero(v)
  if (typeof v === 'string') return v
  const proc = numeroProc(registro(v).proc)
  return proc === undefined ? null : { proc }
}

const nodos = (v: unknown): NodoRuta[] =>
  listaDe(v, x => {
    const { p, cmd } = registro(x)
    const lugar = punto3(p)
    return lugar && { p: lugar, cmd: numero(cmd) }
  })

export function leerActorSala(v: unknown): ActorSala | null {
  if (!esRegistro(v) || typeof v.tipo !== 'string') return null
  const a: ActorSala = {
    tipo: v.tipo,
    nombre: entero(v.nombre) & 0xffff,
    p: punto3(v.p) ?? [0, 0, 0],
    d: punto3(v.d) ?? [0, 0, 0],
    opts: Object.fromEntries(Object.entries(registro(v.opts)).map(([k, l]) => [k, lista(l).map(valor)])),
  }
  const modelo = rutaSegura(v.modelo)
  if (modelo) a.modelo = modelo
  const brazo = rutaSegura(v.brazo)
  if (brazo) a.brazo = brazo
  if (Array.isArray(v.puntos)) a.puntos = nodos(v.puntos)
  if (v.vrbox3 === true) a.vrbox3 = true
  if (v.cuenta === true) a.cuenta = true
  const inicio = registro(v.ruta_inicio).puntos ?? v.ruta_inicio
  if (Array.isArray(inicio)) a.rutaInicio = nodos(inicio)
  return a
}

type Opts = ActorSala['opts']

/** The numbers of an option; what isn't one is left out. */
export const numerosDe = (opts: Opts, letra: string): number[] =>
  (opts[letra] ?? []).filter(v => typeof v === 'number')

/** An option's number; `si` where its first value is none. */
export function opcionN(opts: Opts, letra: string, si: number): number {
  const v = opts[letra]?.[0]
  return typeof v === 'number' ? v : si
}

/** The procedure that an option names. */
export function procDe(opts: Opts, letra: string): number | null {
  for (const v of opts[letra] ?? []) if (v && typeof v === 'object' && 'proc' in v) return v.proc
  return null
}
