// The rows of the main menu, and which of them a data pack can serve.
import { type Registro, registro } from '../comun/leer'

export interface EntradaMenu {
  id: string
  texto: string
  en: string
  /** Its label is a picture of the catalogue, when there is one. */
  tex?: string
  /** Stays inside the title. */
  dentro?: boolean
  /** Offered only when the pack's extras have something under this key. */
  extra?: string
  /** Whoever takes over asks for the difficulty. */
  preguntaNivel?: boolean
}

export const ENTRADAS: readonly EntradaMenu[] = [
  { id: 'jugar', texto: 'JUGAR', en: 'PLAY', preguntaNivel: true },
  { id: 'vr', texto: 'PRACTICA', en: 'PRACTICE' },
  { id: 'museo', texto: 'MUSEO', en: 'MUSEUM' },
  { id: 'objetos', texto: 'OBJETOS', en: 'OBJECTS' },
  { id: 'escenarios', texto: 'ESCENARIOS', en: 'STAGES' },
  { id: 'opciones', texto: 'OPCIONES', en: 'OPTIONS', dentro: true },
  { id: 'briefing', texto: 'BRIEFING', en: 'BRIEFING', tex: 'op_brf', dentro: true, extra: 'brf' },
  { id: 'special', texto: 'SPECIAL', en: 'SPECIAL', tex: 'op_special', dentro: true, extra: 'preope' },
  { id: 'cine', texto: 'CINEMATICAS', en: 'SCENES' },
  { id: 'musica', texto: 'MUSICA', en: 'MUSIC' },
  { id: 'desarrollo', texto: 'DESARROLLO', en: 'DEVELOPMENT' },
  { id: 'sin_usar', texto: 'SIN USAR', en: 'UNUSED' },
]

/** The extras have this key, with at least one member. */
export const hayExtra = (extras: Registro, clave: string): boolean =>
  Object.keys(registro(extras[clave])).length > 0

export const ofrecidas = (entradas: readonly EntradaMenu[], extras: Registro): EntradaMenu[] =>
  entradas.filter(e => !e.extra || hayExtra(extras, e.extra))
