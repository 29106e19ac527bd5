// `chara`: the actors that a script asks for. Most of them stand already, built from the level record; the
// others become actor records of the same form and go to the page.

import { hex4 } from '../comun/hash'
import { lista, listaDe, numero, punto3, registro, rutaSegura } from '../comun/leer'
import { mensajeDe } from '../comun/registro'
import type { Actor, NodoRuta, Punto3, ValorOpcion } from '../comun/tipos_nivel'
import { FPS } from '../comun/unidades'
import { type Argumento, bloqueDe, esOpcion, type Guion, type Orden, type Valor } from '../vocast_zsl'
import { tipoDe } from './escenario'
import type { GuionVivo } from './guion_vivo'
import { COMANDANTES, TIPOS_EFECTO, TIPOS_ESCENA } from './nombres'
import type { ActorGuion } from './tipos'

type Opciones = Record<string, ValorOpcion[] | undefined>

/** Values as an actor record keeps them: names and procedures stay names and procedures. */
export function resolver(g: Guion, lista: readonly Argumento[], args: readonly Valor[]): ValorOpcion[] {
  // Each value gives exactly one result, with null for a block or for anything that is still an
  // object once evaluated, so positions in the option stay as the script wrote them.
  return lista.map(x => {
    if (typeof x === 'object' && x) {
      if ('id' in x) return { id: x.id, n: null }
      if ('proc' in x) return { proc: x.proc }
      if ('bloque' in x) return null
      if ('str' in x) return x.str
    }
    const v = g.v(x, args)
    return typeof v === 'object' ? null : v
  })
}

const esNumero = (x: unknown): x is number => typeof x === 'number'
/**
 * Drops whatever isn't a number, so later values move up: [5, null, 7] gives [5, 7].
 */
const numeros = (v: readonly ValorOpcion[] | undefined): number[] => (v ?? []).filter(esNumero)
const primero = (v: readonly ValorOpcion[] | undefined, porDefecto: number): number =>
  numeros(v)[0] ?? porDefecto
const ternaEn = (n: readonly number[], i = 0): Punto3 => [n[i], n[i + 1], n[i + 2]]
/** The first three values when all three are numbers. */
const punto = (v: readonly ValorOpcion[] | undefined): Punto3 | null => {
  // Cut to three before filtering: [1, null, 3, 4] is no point, rather than the point 1, 3, 4.
  const n = numeros(v?.slice(0, 3))
  return n.length === 3 ? ternaEn(n) : null
}
const idDe = (x: ValorOpcion | undefined): number | undefined =>
  typeof x === 'object' && x && 'id' in x ? x.id : undefined
const procsDe = (v: readonly ValorOpcion[] | undefined): number[] =>
  (v ?? []).flatMap(x => (typeof x === 'object' && x && 'proc' in x ? [x.proc] : []))

const esMuñeco = (tipo: string) => tipo.startsWith('DOLL') || tipo === 'DEMODOLL'

/**
 * Decides whether a statement makes an actor at all. Commanders' procedures and ORVEK come first,
 * then the budget of actors that already stand, then the limits of the entry pass; only what gets
 * through is built and handed to the page. The return value is null on every path.
 */
export function cmdChara(g: GuionVivo, s: Orden, args: readonly Valor[], ctx: string): null {
  const [clase, nombrado] = s.args
  if (typeof clase !== 'object' || !clase || !('id' in clase)) return null
  const tipo = tipoDe(s)
  const k = s.k ?? -1
  const valor = nombrado === undefined || esOpcion(nombrado) ? null : g.v(nombrado, args)
  const nombre = typeof valor === 'number' ? valor : null
  const opts: Opciones = {}
  for (const [letra, v] of Object.entries(g.opciones(s))) opts[letra] = g.resolver(v ?? [], args)
  const entrada = g.fase === 'entrada'

  const esComandante = COMANDANTES.has(tipo) || !!g.op.tiposComandante?.has(tipo)
  if (esComandante) {
    // `z` may hold a procedure or a plain number; a procedure wins, and 0 means none.
    const sinGuardias = procsDe(opts.z)[0] ?? primero(opts.z, 0)
    if (sinGuardias > 0) g.procsSinGuardias.push(sinGuardias)
    // This comes before the returns below, so it happens even when the commander himself already
    // stands and isn't made again.
    for (const letra of ['n', 'm', 'c', 's']) for (const p of procsDe(opts[letra])) g.proc(p, [], ctx)
  }

  if (tipo === 'ORVEK') {
    // Told in the entry pass too, whereas his record is built and placed only outside it.
    const kesh = idDe(opts.o?.[0])
    if (kesh !== undefined) g.intentar('keshOrvek', () => g.op.keshOrvek?.(kesh))
    if (entrada) return null
    const a = g.armarActor(k, tipo, nombre, opts, ctx)
    g.anotar('orvek', { p: a.sinLugar ? null : a.p })
    const info = { trasDemo: g.trasDemo(g.origen), origen: g.origen }
    g.intentar('colocarOrvek', () => g.op.colocarOrvek?.(a, info))
    return null
  }

  const esEfecto = TIPOS_EFECTO.has(tipo)
  const esEscena = TIPOS_ESCENA.has(tipo) || !!g.op.tiposEscena?.has(tipo)
  const quedan = g.presupuesto.get(k) ?? 0
  // With a budget of 2 for this `k`, the first two statements only use it up and the third makes a
  // new actor. Effects and scene types neither use it nor are stopped by it.
  if (!esEfecto && !esEscena && quedan > 0) {
    g.presupuesto.set(k, quedan - 1)
    return null
  }
  if (entrada && !g.creaTodo && !esEscena && !enEntrada(g, tipo, k)) {
    if (!esEfecto) g.anotar('entrada-sin-crear', { tipo, k })
    return null
  }

  const a = g.armarActor(k, tipo, nombre, opts, ctx)
  if (esComandante) {
    g.intentar('comandante', () => g.op.comandante?.(a))
    return null
  }
  // The loose values after class and name, without options and blocks; of these only numbers are
  // kept.
  const sueltos = s.args.slice(2).filter(x => !esOpcion(x) && !bloqueDe(x))
  const valores = g.resolver(sueltos, args).filter(esNumero)
  if (valores.length) a.valores = valores
  if (tipo === 'CAT_IN') {
    g.catIn(a)
    // The game camera makes the cuts of trap zones itself.
    if (g.enTrampa(g.origen)) return null
  }
  g.crearVivo(a)
  return null
}

/** What the entry pass creates although the page builds the stage from the level record. */
const enEntrada = (g: GuionVivo, tipo: string, k: number): boolean =>
  ['PADDEMO', 'DEMOCANCEL', 'CINEMA', 'BLUR'].includes(tipo) ||
  (tipo === 'DEMODOLL' && g.conEvento.has(k)) ||
  g.delegados.has(k)

/**
 * Called once the common fields are set, and changes the record in place; `plantilla` is the
 * level's actor with the same `k`, if there is one.
 */
type Afinar = (a: ActorGuion, opts: Opciones, plantilla: Actor | undefined, g: GuionVivo) => void

/** The fields that a type adds to its record. */
const POR_TIPO: Record<string, Afinar> = {
  WALL(a, opts, _, g) {
    const m = idDe(opts.m?.[0]) ?? opts.m?.[0]
    // A model from the level record stays. Otherwise the named one is taken only if some actor of
    // the level already uses that file.
    if (a.modelo || !esNumero(m)) return
    const modelo = `niveles/${g.st}/${hex4(m)}.glb`
    if (g.nivel?.actores.some(x => x.modelo === modelo)) a.modelo = modelo
  },

  ITEM(a, opts) {
    const texto = opts.m?.[0]
    if (typeof texto === 'string') a.item = texto
  },

  WATCHER(a, opts, plantilla, g) {
    a.ruta = primero(opts.r, 0)
    const puntos = plantilla?.puntos
    // The level's points serve only for the same route on the same map. Otherwise they are emptied
    // and `crear` fetches the right ones, as the record is still built within the statement.
    if (puntos?.length && (plantilla?.ruta ?? 0) === a.ruta && plantilla?.mapa === a.mapa) {
      a.puntos = puntos
      a.p = puntos[0].p
    } else {
      a.puntos = []
      g.esperanRuta.add(a)
    }
  },

  ELEVATOR(a, opts) {
    const s = punto(opts.s)
    const e = punto(opts.e)
    const c = primero(opts.c, 300)
    // `c` divides below, so 0 leaves the record without a lift. From 0 to 3000 with `c` 300 and
    // `i` 150, the lift begins at 1500.
    if (s && e && c) {
      const i = Math.abs(primero(opts.i, 0))
      const en = (eje: number) => s[eje] + Math.trunc(((e[eje] - s[eje]) * i) / c)
      a.p = [en(0), en(1), en(2)]
      // Its place comes from its two ends, so it no longer counts as having none.
      delete a.sinLugar
      const x = numeros(opts.X)
      const snd = x.length >= 3 ? ternaEn(x) : [184, 185, 186]
      a.elevador = { s, e, c, i, x: primero(opts.x, 0), snd, per: x[3] ?? 8 }
    }
    const espera = idDe(opts.w?.[0])
    if (espera !== undefined) a.espera = espera
  },

  PUT_OBJECT(a, opts) {
    if (!opts.s) return
    const n = numeros(opts.s)
    // Six numbers for each instance, three for `p` and three for `d`; of 14 numbers, two instances
    // are made and the last two are left over.
    a.instancias = Array.from({ length: Math.floor(n.length / 6) }, (_, i) => ({
      p: ternaEn(n, i * 6),
      d: ternaEn(n, i * 6 + 3),
    }))
  },

  DYNWALL(a, opts) {
    const n = numeros(opts.p)
    if (n.length >= 6) a.pared = { a: ternaEn(n), b: ternaEn(n, 3), h: primero(opts.h, 2000) }
  },

  CAT_IN(a, opts) {
    const n = numeros(opts.c)
    if (n.length >= 6)
      a.corte = {
        ojo: ternaEn(n),
        centro: ternaEn(n, 3),
        zoom: primero(opts.a, 320),
        cuadros: primero(opts.t, 0),
      }
  },
}

/**
 * A map, because a plain object would also answer to inherited names such as 'constructor'.
 */
const AFINAR: ReadonlyMap<string, Afinar> = new Map(Object.entries(POR_TIPO))

/**
 * Builds the record without handing it over. The level's actor goes in first, so the fields after
 * it win; place and direction come from the script, then from the level, then are zeros.
 */
export function armarActor(
  g: GuionVivo,
  k: number,
  tipo: string,
  nombre: number | null,
  opts: Opciones,
  ctx: string,
): ActorGuion {
  const plantilla = g.plantillas.get(k)
  const a: ActorGuion = {
    ...limpia(plantilla),
    tipo,
    nombre: nombre ?? 0,
    mapa: g.mapa ?? plantilla?.mapa,
    ctx,
    t: Math.round((g.t / FPS) * 100) / 100,
    opts,
    k,
    guion: true,
    p: punto(opts.p) ?? plantilla?.p ?? [0, 0, 0],
    d: punto(opts.d) ?? plantilla?.d ?? [0, 0, 0],
  }
  // Marks the zeros as a missing place, not as the origin.
  if (!punto(opts.p) && !plantilla) a.sinLugar = true
  AFINAR.get(tipo)?.(a, opts, plantilla, g)
  if (esMuñeco(tipo) && !punto(opts.p)) {
    a.ruta = primero(opts.r, 0)
    // A doll on another route than the level's, or without a level actor, gets its points later in
    // `crear`.
    if (!plantilla || (plantilla.ruta ?? 0) !== a.ruta) g.esperanRuta.add(a)
  }
  return a
}

/** A level actor without what others noted on it while it was in use. */
function limpia(a: Actor | undefined): Partial<Actor> {
  // A shallow copy: the deletions leave the level's actor alone, but arrays such as `puntos` are
  // still shared with it.
  const copia: Partial<Actor> = { ...a }
  delete copia.evento
  delete copia.listo
  delete copia.creado
  delete copia.muerto
  delete copia._extra
  delete copia._objs
  delete copia._partida
  delete copia._zako
  delete copia._torvaneEl
  delete copia._idria
  return copia
}

/** An actor costs the page as much as so many statements cost the script. */
const PESO_ACTOR = 30

export function crearVivo(g: GuionVivo, a: ActorGuion): ActorGuion {
  g.trabajo += PESO_ACTOR
  g.creados.push(a)
  g.anotar('chara', { tipo: a.tipo, nombre: a.nombre, k: a.k, p: a.sinLugar ? null : a.p })
  // This promise doesn't reject: a failure is logged and becomes false, so whoever waits for
  // `listo` needs no catch of his own.
  a.listo = crear(g, a).catch((e: unknown) => {
    console.warn(`guion: chara ${a.tipo}: ${mensajeDe(e)}`)
    a.creado = false
    return false
  })
  return a
}

/** Up to the first wait this runs within the statement: an effect can take a message right after it. */
async function crear(g: GuionVivo, a: ActorGuion): Promise<boolean> {
  const { corridas, entradas } = g
  // True once either value has changed since the start, which means that the run this actor
  // belonged to is over.
  const caduco = () => corridas !== g.corridas || entradas !== g.entradas
  // `delete` answers whether the actor was waiting, so the others skip the wait altogether.
  if (g.esperanRuta.delete(a)) {
    const puntos = await g.rutaDe(a.mapa, a.ruta ?? 0)
    if (caduco() || a.muerto) return false
    a.puntos = puntos
    // A doll that has a place keeps it and gets only the points; a WATCHER always moves to the
    // first one. An empty route changes no place.
    if (puntos.length && (a.sinLugar || a.tipo === 'WATCHER')) {
      a.p = puntos[0].p
      delete a.sinLugar
    }
  }
  const cual = TIPOS_EFECTO.has(a.tipo) ? 'efecto' : 'crearActor'
  const r = g.op[cual] ? g.op[cual](a) : false
  // Waits only for an object such as a promise, so a plain answer is dealt with in the same
  // statement. Only false means not made; a callback that returns nothing counts as success.
  const hecho = (typeof r === 'object' ? await r : r) !== false
  if (!hecho) g.sinSop(`chara ${a.tipo}`)
  // Built after its run was over: nobody else will remove it.
  else if (caduco()) g.intentar(`destruirActor ${a.tipo}`, () => g.op.destruirActor?.(a))
  a.creado = hecho
  return hecho
}

/** Points of a collision file that may not have been checked yet. */
const leerRuta = (zqc: unknown, ruta: number): NodoRuta[] =>
  listaDe(registro(lista(registro(zqc).rutas)[ruta]).puntos, n => {
    const { p, cmd } = registro(n)
    const lugar = punto3(p)
    return lugar && { p: lugar, cmd: numero(cmd) }
  })

export async function rutaDe(
  g: GuionVivo,
  mapa: number | null | undefined,
  ruta: number,
): Promise<NodoRuta[]> {
  const mapas = g.nivel?.mapas ?? []
  // An unknown map falls back to the level's main one; without a file there either, the route is
  // empty.
  const archivo = (mapas.find(m => m.id === mapa) ?? mapas.find(m => m.id === g.nivel?.principal))
    ?.zqc_json[0]
  if (!archivo) return []
  // What the page already holds comes first; the file is requested only when that gives nothing.
  return leerRuta(g.intentar('zqc', () => g.op.zqc?.(archivo)) ?? (await pedirRutas(g, archivo)), ruta)
}

function pedirRutas(g: GuionVivo, archivo: string): Promise<unknown> {
  let doc = g.rutas.get(archivo)
  if (!doc) {
    doc = rutaSegura(archivo) ? g.leerJSON(`assets/${archivo}`).catch(() => null) : Promise.resolve(null)
    // The promise itself is kept, so actors asking at the same time share one request. A failed
    // one is kept as null and isn't tried again while the entry stays.
    g.rutas.set(archivo, doc)
  }
  return doc
}
