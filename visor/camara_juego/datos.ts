// What a stage says about its camera, and what of it can be trusted.
import { esNumero, esRegistro, lista, numero, registro, texto } from '../comun/leer'
import type { Caja, Punto3 } from '../comun/tipos_nivel'

type Marca = boolean | number
type Tres = readonly number[]

/** One order to the camera: from the stage's data, or from its script while it runs. */
export interface ComandoCamara {
  /** Bounds and limits belong to the event cameras. */
  e?: Marca
  /** The camera defined by `s` turns the controls with it. */
  p?: Marca
  /** Where the camera may be, and where its target: smallest corner, then largest. */
  b?: Tres
  l?: Tres
  /** Distance and rotation of the following camera. */
  t?: number
  r?: Tres
  /** Event camera `id` 0..7. */
  s?: {
    id: number
    /** 0 follows from its own angle, 1 fixed, 2 fixed and panning along Z, 3 fixed and aimed at the player. */
    p1?: number
    interp?: number
    tipo?: number
    pos?: Tres
    trg?: Tres
    /** Bit 2: off during an alert. */
    mask?: number
  }
  /** During an alert the event cameras below this number are off. */
  a?: number
}

export interface AccionCamara {
  /** Ticks to wait. */
  t?: number
  camera?: ComandoCamara
  evento?: { cam: number; ev: string }
  corte?: { ojo: Tres; centro: Tres; zoom?: number; cuadros?: number }
  /** To another actor: name hash and values. */
  mesg?: { a: number; v: readonly number[] }
}

/** What happens when the player enters and leaves a zone. */
export interface AtaduraCamara {
  /** Name hash; 0 or none: every zone. */
  zona?: number
  nombre?: string
  cajas?: readonly Caja[]
  /** "ntrap" makes `d`, `s` and `b` count as part of the zone. */
  cmd?: string
  /** Heading and how far off it may be. */
  d?: readonly number[]
  /** Posture and button, by number. */
  s?: number
  b?: number
  /** Fires again in every tick. */
  r?: Marca
  /** Only this event. */
  cond?: number
  t?: number
  entra?: readonly AccionCamara[]
  sale?: readonly AccionCamara[]
}

/** In this box the camera goes behind a player who hugs a wall. */
export interface CajaDetras {
  caja: Caja
  pos: Punto3
  trg: Punto3
}

export interface DatosCamara {
  inicial?: readonly AccionCamara[]
  trampas?: readonly AtaduraCamara[]
  detras?: readonly CajaDetras[]
  /** Crawl spaces. */
  ductos?: readonly Caja[]
}

/** At least `n` numbers, and nothing else. */
const numeros = (v: unknown, n: number): v is number[] =>
  Array.isArray(v) && v.length >= n && v.every(x => esNumero(x))
const esTres = (v: unknown): boolean => numeros(v, 3)
/** Its corners keep their order: a box that is turned inside out holds nobody. */
const esCaja = (v: unknown): v is Caja => Array.isArray(v) && esTres(v[0]) && esTres(v[1])
const esSeis = (v: unknown): boolean => numeros(v, 6)
/** A lens without width shows nothing. */
const esZoom = (v: unknown): boolean => esNumero(v, 1)

/** Whether the members that are there are of the right form. */
const bien = (o: Record<string, unknown>, formas: Record<string, (v: unknown) => boolean>): boolean =>
  Object.entries(formas).every(([k, forma]) => o[k] === undefined || o[k] === null || forma(o[k]))

const esRanura = (s: unknown): boolean =>
  esRegistro(s) &&
  esNumero(s.id) &&
  bien(s, { p1: esNumero, interp: esNumero, tipo: esNumero, mask: esNumero, pos: esTres, trg: esTres })

const esComando = (c: unknown): boolean =>
  esRegistro(c) &&
  bien(c, { b: esSeis, l: esSeis, r: v => numeros(v, 2), t: esNumero, a: esNumero, s: esRanura })

const esCorte = (c: unknown): boolean =>
  esRegistro(c) && esTres(c.ojo) && esTres(c.centro) && bien(c, { zoom: esZoom, cuadros: esNumero })

const esAccion = (a: unknown): a is AccionCamara =>
  esRegistro(a) &&
  bien(a, {
    t: esNumero,
    camera: esComando,
    evento: e => esRegistro(e) && esNumero(e.cam),
    corte: esCorte,
    mesg: m => esRegistro(m) && esNumero(m.a) && numeros(m.v, 0),
  })

export const acciones = (v: unknown): AccionCamara[] => lista(v).filter(esAccion)
const numeroO = (v: unknown): number | undefined => (esNumero(v) ? v : undefined)

const atadura = (b: Record<string, unknown>): AtaduraCamara => ({
  zona: numero(b.zona),
  nombre: texto(b.nombre) || undefined,
  cajas: lista(b.cajas).filter(esCaja),
  cmd: b.cmd === 'ntrap' ? 'ntrap' : 'trap',
  d: numeros(b.d, 2) ? b.d : undefined,
  s: numeroO(b.s),
  b: numeroO(b.b),
  r: Boolean(b.r),
  cond: numeroO(b.cond),
  t: numeroO(b.t),
  entra: acciones(b.entra),
  sale: acciones(b.sale),
})

const esDetras = (d: unknown): d is CajaDetras =>
  esRegistro(d) && esCaja(d.caja) && esTres(d.pos) && esTres(d.trg)

/** What of a data file can be used: broken entries count as missing ones. */
export function leerDatos(d: unknown): Required<DatosCamara> {
  const datos = registro(d)
  return {
    inicial: acciones(datos.inicial),
    trampas: lista(datos.trampas).filter(esRegistro).map(atadura),
    detras: lista(datos.detras).filter(esDetras),
    ductos: lista(datos.ductos).filter(esCaja),
  }
}

/** A point exactly on the largest corner is outside. */
export const dentro = ([min, max]: Caja, p: { x: number; y: number; z: number }): boolean =>
  p.x >= min[0] && p.x < max[0] && p.y >= min[1] && p.y < max[1] && p.z >= min[2] && p.z < max[2]
