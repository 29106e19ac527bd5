// The save record: what a session writes, what is accepted when it comes back, and its line in lists.
import { dosCifras } from '../comun/cifras'
import { strcode } from '../comun/hash'
import { entero, esNumero, esRegistro, lista, numero, type Registro, registro, texto } from '../comun/leer'
import { limitar } from '../comun/unidades'
import { leerImagen } from '../vocast_zsl'
import { FORMATO, G_BYTES, L_BYTES, L_RESTAURA, LV, SIGLAS_NIVEL, VERSION } from './constantes'
import type { Partida } from './partida'
import { AREA, PROGRESO, palabra, ponerPalabra } from './punto'
import { nombreArea } from './tablas'

/** A record that has been checked: what it needs is there, the rest is read with care. */
export interface Guardada extends Registro {
  formato: typeof FORMATO
  punto: { st: string; g: unknown[]; l: unknown[] } & Registro
}

export interface Resumen {
  st: string
  area: string
  dificultad: number
  siglas: string
  /** HH:MM. */
  tiempo: string
  segundos: number
  guardados: number
  continues: number
  fecha: Date | null
  auto: boolean
  disco: 1
}

/** What a caller knows better than the session. */
export interface Extra {
  area?: string
  areaIdx?: number
  auto?: boolean
}

const HORAS_MAX = 99

export const hhmm = (segundos: number): string => {
  const minutos = Math.trunc(segundos / 60)
  return `${dosCifras(Math.min(HORAS_MAX, Math.trunc(minutos / 60)))}:${dosCifras(minutos % 60)}`
}

function pares(m: Uint8Array): [number, number][] {
  const l: [number, number][] = []
  for (let i = 0; i < m.length; i++) if (m[i]) l.push([i, m[i]])
  return l
}

export function datos(p: Partida, extra: Extra = {}): Guardada {
  // Until the first stage stands there is no save point: the campaign is as it began.
  const punto = p.punto.st === null ? p.vars : p.punto
  const st = p.punto.st ?? p.st
  const g = punto.g.subarray(0, G_BYTES)
  // The automatic slot remembers the statistics of the moment, or closing the page would undo a death.
  let l = punto.l.subarray(0, L_BYTES)
  if (extra.auto) {
    l = l.slice()
    l.set(p.vars.l.subarray(L_RESTAURA, L_BYTES), L_RESTAURA)
  }
  const areaIdx = extra.areaIdx || entero(p.visor.area) || (g[AREA] ?? 0)
  const { lista: contactos, actual } = p.guion?.memoria ?? p.memoria
  return {
    formato: FORMATO,
    version: VERSION,
    fecha: new Date().toISOString(),
    area: extra.area || nombreArea(areaIdx),
    areaIdx,
    st,
    dificultad: palabra(l, LV.GameLevel) + 1,
    segundos: p.segundos,
    progreso: palabra(g, PROGRESO),
    guardados: palabra(l, LV.SaveCount),
    continues: palabra(l, LV.ContinueCount),
    frames: Math.round(p.frames),
    historial: [...p.historial],
    memoria: { lista: contactos.map(({ freq, nombre }) => ({ freq, nombre })), actual: Math.trunc(actual) },
    punto: { st, g: pares(g), l: pares(l) },
    visor: {
      ...p.visor,
      bomba: p.inventario?.bomba ?? numero(p.visor.bomba),
      ...(p.op.recordarSinMarca ? { sinMarca: p.sinMarca } : {}),
    },
    ...(extra.auto ? { auto: true } : {}),
  }
}

/** Counts one save; only the words that tell of it change in the save point. */
export function paraGuardar(p: Partida, extra: Extra = {}): Guardada {
  p.sincronizar()
  p.ponerReloj()
  p.sumar(LV.SaveCount)
  p.setL(LV.LastSaveHours, p.getL(LV.PlayTimeHours))
  p.setL(LV.LastSaveSeconds, p.getL(LV.PlayTimeSeconds))
  for (const i of [LV.LastSaveHours, LV.LastSaveSeconds, LV.SaveCount]) ponerPalabra(p.punto.l, i, p.getL(i))
  return p.datos(extra)
}

const DESCONOCIDA = 'no es una partida de QVR (formato desconocido)'

/** A stage's name becomes part of an address. */
const cambiaRuta = (st: unknown): boolean =>
  typeof st === 'string' && (/[/\\?#%\p{Cc}]/u.test(st) || st === '.' || st === '..')

const esGuardada = (v: Registro): v is Guardada => {
  const { st, g, l } = registro(v.punto)
  return v.formato === FORMATO && typeof st === 'string' && st !== '' && Array.isArray(g) && Array.isArray(l)
}

/** Gives the record, in today's form. Throws a text that says why it is none. */
export function validar(v: unknown): Guardada {
  if (!esRegistro(v)) throw new Error('no es una partida')
  const r = esGuardada(v) ? v : deLaRadio(v)
  if (!r || cambiaRuta(r.st) || cambiaRuta(r.punto.st)) throw new Error(DESCONOCIDA)
  return r
}

/** The older record that the radio's own page writes. */
function deLaRadio(v: Registro): Guardada | null {
  const { st, vars } = v
  if (v.version !== 1 || !vars || typeof st !== 'string' || !st) return null
  const { g, l } = registro(vars)
  return {
    formato: FORMATO,
    version: VERSION,
    fecha: v.fecha,
    area: v.area,
    areaIdx: v.areaIdx,
    st,
    frames: 0,
    historial: [strcode(st)],
    memoria: { lista: lista(v.memoria), actual: 0 },
    punto: { st, g: lista(g), l: lista(l) },
    visor: {},
    convertido: true,
  }
}

export function resumenDe(d: Guardada): Resumen {
  const l = new Uint8Array(L_BYTES)
  for (const [off, b] of leerImagen(d.punto).l ?? []) l[off] = b
  const o = (v: unknown, si: number) => (esNumero(v) ? v : si)
  const dificultad = o(d.dificultad, palabra(l, LV.GameLevel) + 1)
  const segundos = Math.max(0, Math.trunc(o(d.segundos, numero(d.frames) / 60)))
  const fecha = new Date(texto(d.fecha))
  return {
    st: d.punto.st || texto(d.st),
    area: (texto(d.area) || nombreArea(entero(d.areaIdx))).toUpperCase(),
    dificultad,
    siglas: SIGLAS_NIVEL[limitar(Math.trunc(dificultad), 0, 4)] ?? '',
    tiempo: hhmm(segundos),
    segundos,
    guardados: o(d.guardados, palabra(l, LV.SaveCount)),
    continues: o(d.continues, palabra(l, LV.ContinueCount)),
    fecha: Number.isNaN(fecha.getTime()) ? null : fecha,
    auto: Boolean(d.auto),
    disco: 1,
  }
}
