// The one door for scripted characters: who is one, how he is made, how he goes.
import { mensajeDe, registrarError } from '../comun/registro'
import type { Actor } from '../comun/tipos_nivel'
import { type Jefes, jefesDe, type Participante } from '../jefes'
import type { Juego } from '../juego'
import { crearMuneco, esMuneco } from './munecos'
import type { Personaje } from './personaje'
import { Sistema, sistemaDe } from './sistema'
import type { ContextoPersonajes } from './tipos'

/** Whoever was made: a character with a body, or one who only listens and looks. */
export interface Creado extends Participante {
  /** Completes with him, or with null when he couldn't be set up. */
  cargando: Promise<unknown> | null
}

export interface Familia {
  es(a: Actor): boolean
  crear(a: Actor, ctx: ContextoPersonajes): Creado | null
}

/** Asked in this order: the first that knows the type makes him. */
export const FAMILIAS: Familia[] = [{ es: esMuneco, crear: crearMuneco }]

/** Characters without a family: one of a type at a time. */
export const TIPOS_IDRIA = new Map<string, new (a: Actor, mgr: Jefes, sis: Sistema) => Personaje>()

const familiaDe = (a: Actor) => FAMILIAS.find(f => f.es(a))

export const esIdria = (a: Actor | null | undefined): boolean =>
  !!a && (familiaDe(a) !== undefined || TIPOS_IDRIA.has(a.tipo))

/** Answers at once; he is stepped when his body is there. Null when the actor is no character. */
export function crearIdria(a: Actor, ctx: ContextoPersonajes): Creado | null {
  const { juego } = ctx
  if (!juego) return null
  const familia = familiaDe(a)
  if (familia) return familia.crear(a, ctx)
  const Clase = TIPOS_IDRIA.get(a.tipo)
  if (!Clase) return null
  const sis = Sistema.de(juego, ctx)
  const { mgr } = sis
  for (const j of [...mgr.lista]) if (j.vivo && j.actor.tipo === a.tipo) j.destruir()
  const p = new Clase(a, mgr, sis)
  mgr.agregar(p)
  p.cargando = empezar(p)
  return p
}

async function empezar<P extends Personaje>(p: P): Promise<P | null> {
  const { actor } = p
  try {
    await p.iniciar()
  } catch (e) {
    // Whoever comes too late for his stage is no fault.
    if (p.vivo) registrarError('idria', `${actor.tipo}: ${mensajeDe(e)}`)
    p.destruir()
    return null
  }
  // Gone before he was there.
  if (!p.vivo) return null
  p.listo = true
  actor._idria = p
  return p
}

/** Removes the character of this record, also one who is still on his way. */
export function destruirIdria(a: Actor): boolean {
  const p = esIdria(a) ? Sistema.actual?.mgr.lista.find(j => j.vivo && j.actor === a) : undefined
  delete a._idria
  p?.destruir()
  return p !== undefined
}

/** The character system of these rules, for diagnostics. */
export const personajesDe = (juego: Juego | null): Sistema | null => sistemaDe(juego && jefesDe(juego))

export { crearIdria as crearPersonaje, destruirIdria as destruirPersonaje, esIdria as esPersonaje }
