// The rows of the main menu, and which of them a data pack can serve.
import { type Registro, registro } from '../comun/leer'

export interface EntradaMenu {
  id: string
  texto: string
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
  { id: 'jugar', texto: 'JUGAR', preguntaNivel: true },
  { id: 'vr', texto: 'DESAFIOS' },
  { id: 'museo', texto: 'MUSEO' },
  { id: 'objetos', texto: 'OBJETOS' },
  { id: 'escenarios', texto: 'ESCENARIOS' },
  { id: 'opciones', texto: 'OPCIONES', dentro: true },
  { id: 'briefing', texto: 'BRIEFING', tex: 'op_brf', dentro: true, extra: 'brf' },
  { id: 'special', texto: 'SPECIAL', tex: 'op_special', dentro: true, extra: 'preope' },
  { id: 'cine', texto: 'CINEMATICAS' },
  { id: 'musica', texto: 'MUSICA' },
  { id: 'desarrollo', texto: 'DESARROLLO' },
  { id: 'sin_usar', texto: 'SIN USAR' },
]

/** The extras have this key, with at least one member. */
export const hayExtra = (extras: Registro, clave: string): boolean =>
  Object.keys(registro(extras[clave])).length > 0

export const ofrecidas = (entradas: readonly EntradaMenu[], extras: Registro): EntradaMenu[] =>
  entradas.filter(e => !e.extra || hayExtra(extras, e.extra))
