// The rules block of a room file: what makes a stage a challenge. Read once; behind this door its numbers are sane.
import {
  caja,
  entero,
  esNumero,
  esRegistro,
  lista,
  listaDe,
  mapaDe,
  numeros,
  punto3,
  type Registro,
  registro,
  rutaSegura,
  texto,
} from '../comun/leer'
import type { Caja, NodoRuta, Punto3 } from '../comun/tipos_nivel'
import type { Frase } from '../idioma'

/** A result in a ranking: ticks or points. */
export interface Marca {
  t: number
  /** Nobody has played it: it came with the pack. */
  def: boolean
  /** Milliseconds since 1970 at which it was played. */
  fecha?: number
}

/** A text in a box: two lines of title, one between, the body. */
export interface Ventana {
  lineas: string[]
  ancho: number
  alto: number
  /** Runs in the room's script when it closes, as hexadecimal text. */
  proc: string | undefined
}

/** What one can choose after a room. */
export interface OpcionClear {
  tipo: string
  st: string | undefined
  modo: number | undefined
  clave: string | undefined
}

/** Where the next room begins by itself. */
interface Automatico {
  st: string | undefined
  clave: string | undefined
  /** Ticks after the goal. */
  cuadros: number | undefined
}

/** What the player carries in a mission: −1 for what he hasn't. */
export interface InventarioSala {
  armas: number[]
  armasMax: number[]
  items: number[]
  arma: number
  item: number
}

export interface Mision {
  clave: string
  guion: string | undefined
  /** For the script alone, as they came. */
  vars: Registro
  trampas: readonly unknown[]
  /** By the zone's hash. */
  zonas: ReadonlyMap<number, Caja[]>
  inventario: InventarioSala | null
  /** Sent to the targets when the player may move: to whom, what. */
  arranque: (readonly [a: number, que: number])[]
  camaras: string | undefined
  sonido: {
    sgq: string
    bancos: string[]
    qtn: string | undefined
    canciones: [number, number] | undefined
  } | null
}

export interface Reglas {
  sala: string | undefined
  modo: number | undefined
  /** Ticks; 0 for none. */
  limite: number
  acumula: boolean
  ventana: Ventana | null
  ventanaTrampa: Ventana | null
  secuencia: {
    materializa: number
    materializaDur: number
    /** 128 is 1. */
    color: Punto3
    control: number
    mensajes: { t: number; a: number; que: number }[]
  }
  /** The clock waits for the room's script. */
  relojGuion: boolean
  meta: {
    p: Punto3
    h: Punto3 | null
    goal: { modelo: string; p: Punto3; d: Punto3 | null; oculta: boolean } | null
    apareceAlLimpiar: boolean
  } | null
  /** No guard may be left; `espera`: ticks off the time for each bullet left. */
  tiro: { proc: string | undefined; espera: number } | null
  blancos: { n: number; proc: string | undefined } | null
  fennicks: { n: number; proc: string | undefined } | null
  vr2: { limite: number; minimo: number } | null
  municion: { balas: number; max: number; silenciador: boolean } | null
  /** Three keys; what stands there before anybody has played. */
  ranking: { vars: [string, string, string]; inicial: (Marca | null)[] } | null
  clear: {
    /** Null for a slot that stays empty. */
    opciones: (OpcionClear | null)[]
    progreso: (readonly [de: number, a: number])[]
    voces: (string | null)[]
    /** Tick at which the results come, where no timeline says it. */
    mostrar: number | null
    automatico: Automatico | null
  }
  voz: string | null
  /** What to do, and with which button: {cruz} and its like stand for what the player's device calls it. */
  consejo: Frase | null
  vistoFalla: boolean
  fondo: { vrbg: number | undefined; vrbg2: number | undefined }
  variante: string
  /** Fixed shots, in mm. */
  camaras: ReadonlyMap<string, readonly number[]>
  rutas: ReadonlyMap<string, NodoRuta[]>
  items: { blanco: string | undefined; vrbox4: ReadonlyMap<string, string>; tervik: string | undefined }
  /** Models that the room's script names, by four hexadecimal digits. */
  modelosGuion: ReadonlyMap<string, string>
  disco: Mision | null
  /** A photo session, as its runner reads it. */
  foto: Registro | null
  /** The player's other body. */
  vessik: Registro | null
  /** The block as it came, for the content that reads more of it. */
  crudo: Registro
}

/** An hour of ticks: nothing in a room takes longer, but for its time limit. */
const MAX_TICKS = 108_000
const MAX_BALAS = 9999

const ticks = (v: unknown, si = 0) => entero(v, si, 0, MAX_TICKS)
const proc = (v: unknown) => (typeof v === 'string' && /^[\da-f]{1,8}$/i.test(v) ? v : undefined)
/** A whole number from 0 on; undefined where there is none. */
const cuenta = (v: unknown, max: number) => (Number.isInteger(v) && esNumero(v, 0, max) ? v : undefined)
const palabra = (v: unknown) => (typeof v === 'string' ? v : undefined)

export const leerFrase = (v: unknown): Frase | null => {
  const { en, es } = registro(v)
  return typeof en === 'string' && typeof es === 'string' ? { en, es } : null
}

export function leerMarca(v: unknown): Marca | null {
  const { t, def, fecha } = registro(v)
  if (!esNumero(t, 0, 1e9)) return null
  return { t: Math.trunc(t), def: def === true, ...(esNumero(fecha, 0, 1e15) && { fecha }) }
}

function leerVentana(v: unknown): Ventana | null {
  if (!esRegistro(v)) return null
  const caja = registro(v.cuadro_consola)
  return {
    lineas: listaDe(v.lineas, x => (typeof x === 'string' ? x : null)),
    ancho: entero(caja.ancho, 256, 16, 320),
    alto: entero(caja.alto, 160, 16, 224),
    proc: proc(v.proc),
  }
}

const nodo = (v: unknown): NodoRuta | null => {
  const { p, cmd } = registro(v)
  const donde = punto3(p)
  return donde && { p: donde, cmd: entero(cmd) }
}

const opcion = (v: unknown): OpcionClear | null => {
  if (!esRegistro(v)) return null
  const { tipo, st, modo, clave } = v
  return {
    tipo: texto(tipo),
    st: palabra(st),
    modo: cuenta(modo, 5),
    clave: palabra(clave),
  }
}

const cuentas = (v: unknown, n: number, si: number) =>
  Array.from({ length: n }, (_, i) => entero(lista(v)[i], si, -1, MAX_BALAS))

function leerMision(v: unknown): Mision | null {
  if (!esRegistro(v)) return null
  const { inventario: inv, sonido: s } = v
  const sgq = registro(s).sgq
  const [normal, otra] = numeros(registro(s).canciones)
  const zonas = new Map<number, Caja[]>()
  for (const [k, cajas] of mapaDe(v.zonas, x => listaDe(x, caja))) {
    const zona = Number.parseInt(k, 16)
    if (Number.isFinite(zona)) zonas.set(zona & 0xffff, cajas)
  }
  return {
    clave: texto(v.clave),
    guion: rutaSegura(v.guion),
    camaras: rutaSegura(v.camaras),
    vars: registro(v.vars),
    trampas: lista(v.trampas),
    zonas,
    inventario: esRegistro(inv)
      ? {
          armas: cuentas(inv.armas, 10, -1),
          armasMax: cuentas(inv.armas_max, 10, 0),
          items: cuentas(inv.items, 24, -1),
          arma: entero(inv.arma, -1, -1, 9),
          item: entero(inv.item, -1, -1, 23),
        }
      : null,
    arranque: listaDe(v.arranque, x => {
      const [a, que] = numeros(x)
      return a !== undefined && que !== undefined ? ([a, que] as const) : null
    }),
    sonido:
      typeof sgq === 'string'
        ? {
            sgq,
            bancos: listaDe(registro(s).bancos, b => (typeof b === 'string' ? b : null)),
            qtn: palabra(registro(s).qtn),
            canciones: normal !== undefined && otra !== undefined ? [normal, otra] : undefined,
          }
        : null,
  }
}

function leerRanking(v: unknown): Reglas['ranking'] {
  const [a, b, c, ...mas] = lista(registro(v).vars)
  if (typeof a !== 'string' || typeof b !== 'string' || typeof c !== 'string' || mas.length > 0) return null
  return { vars: [a, b, c], inicial: lista(registro(v).inicial).map(leerMarca) }
}

function leerMeta(v: unknown): Reglas['meta'] {
  if (!esRegistro(v)) return null
  const goal = registro(v.goal)
  const modelo = rutaSegura(goal.modelo)
  const donde = punto3(goal.p)
  const p = punto3(v.p) ?? donde
  if (!p) return null
  return {
    p,
    h: punto3(v.h),
    goal: modelo && donde ? { modelo, p: donde, d: punto3(goal.d), oculta: goal.oculta === true } : null,
    apareceAlLimpiar: v.aparece_al_limpiar === true,
  }
}

const objetivo = (v: unknown) => (esRegistro(v) ? { n: entero(v.n, 1, 1, 1000), proc: proc(v.proc) } : null)

export function leerReglas(v: unknown): Reglas {
  const b = registro(v)
  const { secuencia, municion, clear: fin, fondo, vr2, tiro, items } = b
  const sec = registro(secuencia)
  const c = registro(fin)
  const auto = c.automatico
  return {
    sala: palabra(b.sala),
    modo: cuenta(b.modo, 5),
    limite: entero(b.limite, 0, 0),
    acumula: b.acumula === true,
    ventana: leerVentana(b.ventana),
    ventanaTrampa: leerVentana(b.ventana_trampa),
    secuencia: {
      materializa: ticks(sec.materializa, 30),
      materializaDur: Math.max(1, ticks(sec.materializa_dur, 45)),
      color: punto3(sec.color) ?? [128, 128, 128],
      control: ticks(sec.control, 85),
      mensajes: listaDe(sec.mensajes, x => {
        const [t, a, que] = numeros(x)
        return t !== undefined && a !== undefined && que !== undefined ? { t, a, que } : null
      }),
    },
    relojGuion: b.reloj_guion === true,
    meta: leerMeta(b.meta),
    tiro: esRegistro(tiro) ? { espera: ticks(tiro.espera, 10), proc: proc(tiro.proc) } : null,
    blancos: objetivo(b.blancos),
    fennicks: objetivo(b.fennicks),
    vr2: esRegistro(vr2)
      ? { limite: entero(vr2.limite, 0, 0), minimo: entero(vr2.minimo, 0, 0, 9999) }
      : null,
    municion: esRegistro(municion)
      ? {
          balas: entero(municion.balas, 0, 0, MAX_BALAS),
          max: entero(municion.max, 0, 0, MAX_BALAS),
          silenciador: municion.silenciador === true,
        }
      : null,
    ranking: leerRanking(b.ranking),
    clear: {
      opciones: lista(c.opciones).map(opcion),
      progreso: listaDe(c.progreso, x => {
        const [de, a] = numeros(x)
        return de !== undefined && a !== undefined ? ([de, a] as const) : null
      }),
      voces: lista(c.voces).map(x => (typeof x === 'string' ? x : null)),
      mostrar: esNumero(c.mostrar, 0, MAX_TICKS) ? c.mostrar : null,
      automatico: esRegistro(auto)
        ? {
            st: palabra(auto.st),
            clave: palabra(auto.clave),
            cuadros: cuenta(auto.cuadros, MAX_TICKS),
          }
        : null,
    },
    voz: texto(b.voz) || null,
    consejo: leerFrase(b.consejo),
    vistoFalla: b.visto_falla !== false,
    fondo: {
      vrbg: cuenta(registro(fondo).vrbg, 99),
      vrbg2: cuenta(registro(fondo).vrbg2, 99),
    },
    variante: /^\w$/.test(texto(b.variante)) ? texto(b.variante) : 'n',
    camaras: mapaDe(b.camaras, x => numeros(x)),
    rutas: mapaDe(b.rutas, x => listaDe(x, nodo)),
    items: {
      blanco: rutaSegura(registro(items).blanco),
      tervik: rutaSegura(registro(items).tervik),
      vrbox4: mapaDe(registro(items).vrbox4, x => rutaSegura(x)),
    },
    modelosGuion: mapaDe(b.modelos_guion, x => rutaSegura(x)),
    disco: leerMision(b.disco),
    foto: esRegistro(b.foto) ? b.foto : null,
    vessik: esRegistro(b.vessik) ? b.vessik : null,
    crudo: b,
  }
}
