// What all scene actors share: the console pad's word, options of a script actor, and time in frames of 1/30 s.
import { PAD } from '../comun/equipo'
import { mensajeDe, registrarError } from '../comun/registro'
import type { Actor, ValorOpcion } from '../comun/tipos_nivel'

/** Bits of the pad word; a set bit is a held button. Start ends a recording. */
export const BOTON = { ...PAD, FIN: PAD.START } as const

/** A script actor as these actors read it. */
export type ActorEscena = Pick<Actor, 'nombre' | 'opts'> & { tipo?: string }

const esNumero = (v: ValorOpcion): v is number => typeof v === 'number'

export const numerosDe = (a: ActorEscena, letra: string): number[] => (a.opts?.[letra] ?? []).filter(esNumero)

export const numeroDe = (a: ActorEscena, letra: string, porDefecto: number): number =>
  numerosDe(a, letra)[0] ?? porDefecto

/** An option that is a name or a number. */
export function idDe(a: ActorEscena, letra: string): number | null {
  const v = a.opts?.[letra]?.[0]
  if (typeof v === 'object' && v && 'id' in v) return v.id
  return typeof v === 'number' ? v : null
}

/** Longest frame that a scene actor counts, s: a page that was hidden doesn't rush through what it missed. */
export const MAX_CUADRO = 0.25

/** A JSON file at this address; null without it, which the log then says. */
export async function pedirJson(url: string): Promise<unknown> {
  try {
    const r = await fetch(url)
    if (r.ok) return await r.json()
    registrarError('paddemo', `${url}: answer ${r.status}`)
  } catch (e) {
    registrarError('paddemo', `${url}: ${mensajeDe(e)}`)
  }
  return null
}
