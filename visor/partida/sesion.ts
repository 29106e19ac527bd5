// A stage's session file: its entry script, pruned to what decides about items, the player's place and the way
// on. Its own statements are kept beside the blocks, which the interpreter runs like any other.
import {
  entero,
  esNumero,
  esRegistro,
  lista,
  listaDe,
  mapaDe,
  type Registro,
  registro,
  texto,
} from '../comun/leer'
import {
  type Argumento,
  type Bloque,
  type DocumentoGuion,
  leerArgumento,
  leerBloque,
  type Orden,
} from '../vocast_zsl'

/** What a pruned script says in a form of its own. */
export type Especial =
  | { cmd: 'item'; k: number }
  | { cmd: 'orvek'; p: Argumento[]; d: Argumento[] }
  | { cmd: 'demo'; s: Argumento; p: Argumento }
  | { cmd: 'radiop'; c: Argumento[] | null; p: Argumento }
  | { cmd: 'delay'; bloque: Bloque | null; proc: Argumento; carga: boolean; items: boolean }
  | { cmd: 'load'; st: string; m?: Argumento[]; p?: Argumento[]; s?: Argumento[]; n: boolean }
  | { cmd: 'restart'; s: boolean }
  | { cmd: 'varsave'; a: boolean; vars: string[] }

/** An item that the entry script can make. */
export interface ItemSesion {
  /** Box type and id; the level format's other options. */
  b: number
  i: number
  h?: number
  n?: number
  m?: string
  nombre: number
  clase: string
  /** Place in mm, as expressions. */
  p: Argumento[]
  /** What picking it up runs: a block, or a procedure. */
  x: Bloque | null
  e: number
  /** The variable that it sets, for the trace. */
  var: string
}

export interface Sesion {
  st: string
  script: DocumentoGuion
  especiales: ReadonlyMap<Orden, Especial>
  items: ReadonlyMap<number, ItemSesion>
  procsItem: Record<string, Bloque>
  area: number
}

const valores = (v: unknown) => lista(v).map(leerArgumento)
const valor = (v: unknown): Argumento => (v === undefined ? null : leerArgumento(v))

type Leer = (s: Registro, bloque: (v: unknown) => Bloque) => Especial

const ESPECIALES = new Map<unknown, Leer>(
  Object.entries<Leer>({
    item: s => ({ cmd: 'item', k: entero(s.k, -1) }),
    orvek: s => ({ cmd: 'orvek', p: valores(s.p), d: valores(s.d) }),
    demo: s => ({ cmd: 'demo', s: valor(s.s), p: valor(s.p) }),
    radiop: s => ({ cmd: 'radiop', c: Array.isArray(s.c) ? valores(s.c) : null, p: valor(s.p) }),
    delay: (s, bloque) => ({
      cmd: 'delay',
      bloque: s.bloque === undefined ? null : bloque(s.bloque),
      proc: valor(s.proc),
      carga: Boolean(s.carga),
      items: Boolean(s.items),
    }),
    load: s => ({
      cmd: 'load',
      st: texto(s.st),
      ...(s.m === undefined ? {} : { m: valores(s.m) }),
      ...(s.p === undefined ? {} : { p: valores(s.p) }),
      ...(s.s === undefined ? {} : { s: valores(s.s) }),
      n: Boolean(s.n),
    }),
    restart: s => ({ cmd: 'restart', s: Boolean(s.s) }),
    varsave: s => ({
      cmd: 'varsave',
      a: Boolean(s.a),
      vars: listaDe(s.vars, v => texto(registro(v).var) || null),
    }),
  }),
)

function leerItem(v: unknown): ItemSesion | null {
  if (!esRegistro(v)) return null
  return {
    b: entero(v.b),
    i: entero(v.i),
    ...(esNumero(v.h) ? { h: v.h } : {}),
    ...(esNumero(v.n) ? { n: v.n } : {}),
    ...(typeof v.m === 'string' ? { m: v.m } : {}),
    nombre: entero(v.nombre),
    clase: texto(v.clase),
    p: valores(v.p),
    x: Array.isArray(v.x) ? leerBloque(v.x) : null,
    e: esNumero(v.e) ? v.e : entero(registro(v.e).proc),
    var: texto(v.var),
  }
}

const procs = (v: unknown, leer: (b: unknown) => Bloque) =>
  Object.fromEntries(mapaDe(v, (b, id) => (/^[0-9a-f]{4}$/.test(id) ? leer(b) : null)))

/** Null for what is no session file. */
export function leerSesion(v: unknown): Sesion | null {
  if (!esRegistro(v) || !Array.isArray(v.main)) return null
  const especiales = new Map<Orden, Especial>()

  const argumento = (x: unknown): Argumento => {
    if (esRegistro(x) && Array.isArray(x.bloque)) return { bloque: bloque(x.bloque) }
    if (esRegistro(x) && typeof x.opt === 'string') return { opt: x.opt, v: lista(x.v).map(argumento) }
    return leerArgumento(x)
  }
  const bloque = (x: unknown): Bloque =>
    lista(x).flatMap((s): Bloque => {
      if (!esRegistro(s) || typeof s.cmd !== 'string') return leerBloque([s])
      const orden: Orden = { cmd: s.cmd, args: lista(s.args).map(argumento) }
      const especial = ESPECIALES.get(s.cmd)?.(s, bloque)
      if (especial) especiales.set(orden, especial)
      return [orden]
    })

  const items = new Map([...mapaDe(v.items, leerItem)].map(([k, i]) => [Number(k), i]))
  return {
    st: texto(v.st),
    script: { main: bloque(v.main), procs: procs(v.procs, bloque), zonas: {} },
    especiales,
    items,
    procsItem: procs(v.procs_item, leerBloque),
    area: entero(v.area),
  }
}
