// The kinds of actors that a stage may name: all for which the engine has a row in one of its tables.
import { CLASES as PROPS, TIPOS_EXTRA, type TipoExtra } from '../../visor/actores_extra'
import type { TipoGuion } from '../../visor/actores_guion'
import { SONORAS_PAGINA, TIPOS_PAGINA, type TipoPagina } from '../../visor/app/nivel/tipos'
import type { Sonoras } from '../../visor/comun/sonoras'
import { SONORAS_DINAMICOS, TIPOS_DINAMICOS, type TipoDinamico } from '../../visor/dinamicos'
import { TIPOS_SENSOR, type TipoSensor } from '../../visor/guion_vivo'
import { claseJefe, TIPOS_JEFE, type TipoJefe } from '../../visor/jefes'
import { CLASES_MUNECO, type TipoMuneco } from '../../visor/personajes'
import { TIPOS_ZAKO, type TipoZako } from '../../visor/zako'
// Its kinds join those of the props.
import '../../visor/actores_guion'

export type Clase =
  TipoExtra | TipoGuion | TipoPagina | TipoDinamico | TipoSensor | TipoJefe | TipoMuneco | TipoZako

export const CLASES: ReadonlySet<string> = new Set([
  ...TIPOS_EXTRA,
  ...TIPOS_PAGINA,
  ...TIPOS_DINAMICOS,
  ...TIPOS_SENSOR,
  ...TIPOS_JEFE,
  ...CLASES_MUNECO.keys(),
  ...TIPOS_ZAKO,
])

const SIN_CLASE = new Map(Object.entries({ ...SONORAS_DINAMICOS, ...SONORAS_PAGINA }))

/** The options in which a kind names effects. */
export const sonorasDe = (tipo: string): Sonoras =>
  (PROPS.get(tipo) ?? CLASES_MUNECO.get(tipo) ?? claseJefe(tipo))?.sonoras ?? SIN_CLASE.get(tipo) ?? {}
