// The kinds of actors that a stage may name: all for which the engine has a row in one of its tables.
import { TIPOS_EXTRA, type TipoExtra } from '../../visor/actores_extra'
import type { TipoGuion } from '../../visor/actores_guion'
import { TIPOS_PAGINA, type TipoPagina } from '../../visor/app/nivel/tipos'
import { TIPOS_DINAMICOS, type TipoDinamico } from '../../visor/dinamicos'
import { TIPOS_SENSOR, type TipoSensor } from '../../visor/guion_vivo'
import { TIPOS_JEFE, type TipoJefe } from '../../visor/jefes'
import { TIPOS_MUNECO, type TipoMuneco } from '../../visor/personajes'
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
  ...TIPOS_MUNECO,
  ...TIPOS_ZAKO,
])
