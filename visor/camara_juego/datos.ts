// What a stage says about its camera, and what of it can be trusted.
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

export const esObjeto = (v: unknown): v is Record<string, unknown> =>
  typeof v === 'object' && v !== null && !Array.isArray(v)

const lista = (v: unknown): unknown[] => (Array.isArray(v) ? v : [])
const numeros = (v: unknown, n: number): v is number[] =>
  Array.isArray(v) && v.length >= n && v.every(x => typeof x === 'number')
const numero = (v: unknown): number | undefined => (typeof v === 'number' ? v : undefined)
const esCaja = (v: unknown): v is Caja => Array.isArray(v) && numeros(v[0], 3) && numeros(v[1], 3)

const puede = (v: unknown, bien: (v: unknown) => boolean): boolean => v === undefined || v === null || bien(v)
const esNumero = (v: unknown): boolean => typeof v === 'number'
const esTres = (v: unknown): boolean => numeros(v, 3)

const esComando = (c: unknown): boolean =>
  esObjeto(c) &&
  puede(c.b, v => numeros(v, 6)) &&
  puede(c.l, v => numeros(v, 6)) &&
  puede(c.r, v => numeros(v, 2)) &&
  puede(c.t, esNumero) &&
  puede(c.a, esNumero) &&
  puede(c.s, s => esObjeto(s) && esNumero(s.id) && puede(s.pos, esTres) && puede(s.trg, esTres))

const esAccion = (a: unknown): a is AccionCamara =>
  esObjeto(a) &&
  puede(a.t, esNumero) &&
  puede(a.camera, esComando) &&
  puede(a.evento, e => esObjeto(e) && esNumero(e.cam)) &&
  puede(a.corte, c => esObjeto(c) && esTres(c.ojo) && esTres(c.centro)) &&
  puede(a.mesg, m => esObjeto(m) && esNumero(m.a) && numeros(m.v, 0))

const acciones = (v: unknown): AccionCamara[] => lista(v).filter(esAccion)

const atadura = (b: Record<string, unknown>): AtaduraCamara => ({
  zona: numero(b.zona) ?? 0,
  nombre: typeof b.nombre === 'string' ? b.nombre : undefined,
  cajas: lista(b.cajas).filter(esCaja),
  cmd: b.cmd === 'ntrap' ? 'ntrap' : 'trap',
  d: numeros(b.d, 2) ? b.d : undefined,
  s: numero(b.s),
  b: numero(b.b),
  r: Boolean(b.r),
  cond: numero(b.cond),
  t: numero(b.t),
  entra: acciones(b.entra),
  sale: acciones(b.sale),
})

const esDetras = (x: unknown): x is CajaDetras =>
  esObjeto(x) && esCaja(x.caja) && esTres(x.pos) && esTres(x.trg)

/** What of a data file can be used: broken entries count as missing ones. */
export function leerDatos(d: unknown): Required<DatosCamara> {
  const { inicial, trampas, detras, ductos } = esObjeto(d) ? d : {}
  return {
    inicial: acciones(inicial),
    trampas: lista(trampas).filter(esObjeto).map(atadura),
    detras: lista(detras).filter(esDetras),
    ductos: lista(ductos).filter(esCaja),
  }
}

/** A point exactly on the largest corner is outside. */
export const dentro = ([min, max]: Caja, p: { x: number; y: number; z: number }): boolean =>
  p.x >= min[0] && p.x < max[0] && p.y >= min[1] && p.y < max[1] && p.z >= min[2] && p.z < max[2]
