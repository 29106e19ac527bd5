// A call's file: what is said, by whom, with which face and voice, and what it asks and changes.
import {
  entero,
  esNumero,
  esRegistro,
  lista,
  listaDe,
  mapaDe,
  nombreSeguro,
  numeros,
  type Registro,
  rutaSegura,
  texto,
} from '../comun/leer'
import { type TablaZen, tablaZen } from '../letras'
import { type Argumento, leerArgumento } from '../vocast_zsl'

/** What each kind of event carries. */
export interface DatosEvento {
  /** Somebody says a line; `cara` 0 shows static. `frames` of cross-fade come before it, 0 for none. */
  hablar: { personaje: number; cara: number; frames: number; t: string }
  /** Another face; with `espera` the call waits until it is there. */
  cara: { personaje: number; cara: number; frames: number; espera: boolean }
  /** The voice sets the pace of the lines in `eventos`. */
  voz: { vox: number; eventos: Evento[] }
  /** The name "clear" takes the frequency out of the memory. */
  contacto: { freq: number; nombre: string }
  /** `nombres`: two entries for each area, the first is its name. */
  guardar: { area: Argumento; nombres: string[] }
  /** `sub`: "se" or "vibracion". */
  sonido: { sub: string; codigo: number; fuerza: number; frames: number }
  pregunta: { opciones: string[] }
  if: { ramas: Rama[] }
  switch: { valor: Argumento; casos: Caso[] }
  randswitch: { total: number; casos: Peso[] }
  eval: { expr: Argumento }
}
export type TipoEvento = keyof DatosEvento
export type Evento<K extends TipoEvento = TipoEvento> = { [T in K]: { tipo: T } & DatosEvento[T] }[K]

/** Without a condition it always runs. */
export interface Rama {
  cond: Argumento
  eventos: Evento[]
}
/** `caso` null: whatever the others don't name. */
export interface Caso {
  caso: number | string | null
  eventos: Evento[]
}
export interface Peso {
  peso: number
  eventos: Evento[]
}

/** A patch of the 52×89 picture. */
export type Parche = readonly [x: number, y: number, w: number, h: number]

export interface CuadroCara {
  /** None: the step is a command. */
  img?: string
  /** Ticks to fade into it, and ticks that it stays. */
  fundido: number
  espera: number
  /** "sonido_se" or "repetir". */
  comando?: string
  arg: number
}

/** `carpeta`: its folder below `caras/`. */
export type Cara =
  | { tipo: 'simple'; carpeta: string; ojos: (Parche | null)[]; boca: (Parche | null)[] }
  | { tipo: 'completa'; carpeta: string; cuadros: CuadroCara[] }

export interface ArchivoLlamada {
  eventos: Evento[]
  /** By face code, as four hexadecimal digits. */
  caras: ReadonlyMap<string, Cara>
  /** The call's own wide glyphs. */
  glifosBytes: TablaZen
  /** `SIN_VOCES` may be set from the start. */
  flags: number
}

/** Pictures of a face. What didn't load is null, and the face goes without. */
export interface ImagenesCara {
  base: HTMLImageElement | null
  ojos: (HTMLImageElement | null)[]
  boca: (HTMLImageElement | null)[]
  cuadros: (HTMLImageElement | null)[]
}

const LADO = 4096
/** Ticks that a face may take to fade into another: the call may wait for it. */
const FUNDIDO_MAX = 300

const fundido = (v: unknown): number => entero(v, 0, 0, FUNDIDO_MAX)

function parche(v: unknown): Parche | null {
  const [x, y, w, h] = numeros(v, 0, LADO)
  return w !== undefined && h !== undefined ? [x ?? 0, y ?? 0, w, h] : null
}

function cuadro(v: unknown): CuadroCara | null {
  if (!esRegistro(v)) return null
  return {
    img: rutaSegura(v.img),
    fundido: fundido(v.fundido),
    espera: entero(v.espera, 0, 0),
    comando: texto(v.comando) || undefined,
    arg: entero(v.arg),
  }
}

function cara(v: unknown): Cara | null {
  if (!esRegistro(v)) return null
  const carpeta = rutaSegura(v.carpeta)
  if (!carpeta) return null
  if (v.tipo === 'completa') return { tipo: 'completa', carpeta, cuadros: listaDe(v.cuadros, cuadro) }
  return { tipo: 'simple', carpeta, ojos: lista(v.ojos).map(parche), boca: lista(v.boca).map(parche) }
}

const si = (v: unknown): boolean => v === true || (esNumero(v) && v !== 0)
const textos = (v: unknown): string[] => lista(v).map(t => texto(t))
const casoDe = (v: unknown) => (esNumero(v) || typeof v === 'string' ? v : null)
const dentro = (v: Registro): { eventos: Evento[] } => ({ eventos: leerEventos(v.eventos) })
const ramas = <T>(v: unknown, leer: (r: Registro) => T): T[] =>
  listaDe(v, r => (esRegistro(r) ? leer(r) : null))

const LEER: Record<string, ((e: Registro) => Evento) | undefined> = {
  hablar: e => ({
    tipo: 'hablar',
    personaje: entero(e.personaje),
    cara: entero(e.cara),
    frames: fundido(e.frames),
    t: texto(e.t, texto(e.texto)),
  }),
  cara: e => ({
    tipo: 'cara',
    personaje: entero(e.personaje),
    cara: entero(e.cara),
    frames: fundido(e.frames),
    espera: si(e.espera),
  }),
  voz: e => ({ tipo: 'voz', vox: entero(e.vox, -1), ...dentro(e) }),
  contacto: e => ({ tipo: 'contacto', freq: entero(e.freq), nombre: texto(e.nombre) }),
  guardar: e => ({ tipo: 'guardar', area: leerArgumento(e.area), nombres: textos(e.nombres) }),
  sonido: e => ({
    tipo: 'sonido',
    sub: texto(e.sub),
    codigo: entero(e.codigo),
    fuerza: entero(e.fuerza),
    frames: entero(e.frames, 0, 0, 3000),
  }),
  pregunta: e => ({ tipo: 'pregunta', opciones: textos(e.opciones) }),
  if: e => ({ tipo: 'if', ramas: ramas(e.ramas, r => ({ cond: leerArgumento(r.cond), ...dentro(r) })) }),
  switch: e => ({
    tipo: 'switch',
    valor: leerArgumento(e.valor),
    casos: ramas(e.casos, c => ({ caso: casoDe(c.caso), ...dentro(c) })),
  }),
  randswitch: e => ({
    tipo: 'randswitch',
    total: entero(e.total, 0, 0),
    casos: ramas(e.casos, c => ({ peso: entero(c.peso), ...dentro(c) })),
  }),
  eval: e => ({ tipo: 'eval', expr: leerArgumento(e.expr) }),
}

const leerEventos = (v: unknown): Evento[] =>
  listaDe(v, e => {
    const tipo = esRegistro(e) ? texto(e.tipo) : ''
    return esRegistro(e) && Object.hasOwn(LEER, tipo) ? LEER[tipo]?.(e) : null
  })

/** Unknown events are left out; fails when it isn't a call at all. */
export function leerLlamada(v: unknown): ArchivoLlamada {
  if (!esRegistro(v) || !Array.isArray(v.eventos)) throw new Error('not a call')
  return {
    eventos: leerEventos(v.eventos),
    caras: mapaDe(v.caras, (c, clave) => (nombreSeguro(clave) ? cara(c) : null)),
    glifosBytes: tablaZen(v.glifos),
    flags: entero(v.flags),
  }
}

/** All events with those inside them, in the order of the file. */
export function* recorrer(eventos: readonly Evento[]): Generator<Evento> {
  for (const e of eventos) {
    yield e
    if (e.tipo === 'voz') yield* recorrer(e.eventos)
    else if (e.tipo === 'if') for (const r of e.ramas) yield* recorrer(r.eventos)
    else if (e.tipo === 'switch' || e.tipo === 'randswitch')
      for (const c of e.casos) yield* recorrer(c.eventos)
  }
}
