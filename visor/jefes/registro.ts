// Which actor types are encounters, and how one of them becomes one.
import { mensajeDe, registrarError } from '../comun/registro'
import type { Sonora } from '../comun/sonoras'
import type { Actor, Nivel } from '../comun/tipos_nivel'
import type { GuionVivo } from '../guion_vivo'
import type { Jefe } from './jefe'
import { Jefes, soltar } from './jefes'
import { MODULOS } from './modulos'
import type { ActorJefe, ContextoJefes } from './tipos'
import { Flujo, VoiceSys } from './voces'

export interface ClaseJefe extends Sonora {
  new (actor: ActorJefe, mgr: Jefes): Jefe
}

/** How the fight of a stage begins without what leads to it: the address asks for that with `jefes`. */
export interface Receta {
  /** Which actors of the level take part; or the actors themselves, in order. */
  filtro?(a: Actor): boolean
  elegir?(nv: Nivel, ctx: ContextoJefes): ActorJefe[]
  /** Where the player is put: mm, and 4096ths of a turn. */
  orvek?: { p: readonly [number, number, number]; rot: number }
  cancion?: number
  /** Collision group of the fight. */
  grupoHzd?: number
  /** Least ammunition by weapon id. */
  armas?: Readonly<Record<number, number>>
  /** Makes the script jump to the fight; `tipos` tell that it has got there. */
  guion?(g: GuionVivo): void
  tipos?: readonly string[]
}

export interface ModuloJefes {
  /** By actor type. The stage's entry makes these, and so may the script. */
  tipos?: Readonly<Record<string, ClaseJefe>>
  /** Only the script makes these, or a recipe. */
  delGuion?: Readonly<Record<string, ClaseJefe>>
  /** By stage. */
  recetas?: Readonly<Record<string, Receta>>
  /** By stage: what its entry needs beyond the level's actors. */
  entradas?: Readonly<Record<string, (nv: Nivel, ctx: ContextoJefes) => Jefe | null>>
}

/** The list of voices of a fight. It is no encounter itself. */
export const VOCES = 'VOICESYS'

export const TIPOS_JEFE = new Set([VOCES])
/** Those that a stage's entry makes; and those that only the script does. */
export const JEFES3 = new Map<string, ClaseJefe>()
const delGuion = new Map<string, ClaseJefe>()
export const RECETAS = new Map<string, Receta>()
export const ENTRADAS = new Map<string, (nv: Nivel, ctx: ContextoJefes) => Jefe | null>()

const sumar = <T>(en: Map<string, T>, filas: Readonly<Record<string, T>> = {}): void => {
  for (const [clave, v] of Object.entries(filas)) en.set(clave, v)
}

/** A later row replaces an earlier one of the same name. */
export function registrarModulo({ tipos, delGuion: otros, recetas, entradas }: ModuloJefes): void {
  sumar(JEFES3, tipos)
  sumar(delGuion, otros)
  sumar(RECETAS, recetas)
  sumar(ENTRADAS, entradas)
  for (const t of [...JEFES3.keys(), ...delGuion.keys()]) TIPOS_JEFE.add(t)
}
for (const m of MODULOS) registrarModulo(m)

export const claseJefe = (tipo: string): ClaseJefe | undefined => JEFES3.get(tipo) ?? delGuion.get(tipo)

export const esJefe = (a: Pick<Actor, 'tipo'> | null | undefined): boolean => !!a && TIPOS_JEFE.has(a.tipo)

const fallo = (a: Actor, e: unknown): void => registrarError('jefes', `${a.tipo}: ${mensajeDe(e)}`)

/** Makes the encounter, or the list of voices, that an actor stands for. It gets ready later: see `cargando`. */
export function crearJefe(actor: ActorJefe, ctx: ContextoJefes): Jefe | VoiceSys | null {
  const { juego } = ctx
  if (!juego || !esJefe(actor)) return null
  const mgr = Jefes.de(juego, ctx)
  if (actor.tipo === VOCES) return crearVoces(actor, mgr)
  const Clase = claseJefe(actor.tipo)
  if (!Clase) return null
  try {
    const j = mgr.agregar(new Clase(actor, mgr))
    j.cargando = preparar(j)
    return j
  } catch (e) {
    fallo(actor, e)
    return null
  }
}

async function preparar(j: Jefe): Promise<Jefe | null> {
  try {
    await j.iniciar()
    if (j.vivo) {
      if (j.pelea) j.mgr.adelantarRayos()
      j.listo = true
      return j
    }
  } catch (e) {
    // Whoever comes too late for his stage is no fault.
    if (j.vivo) fallo(j.actor, e)
  }
  // What it has built by now would stand about for ever.
  soltar([j])
  j.vivo = false
  return null
}

function crearVoces({ opts }: ActorJefe, mgr: Jefes): VoiceSys {
  const { voces, vocesSimuladas } = mgr.ctx
  const codigos = (opts.v ?? []).filter(x => typeof x === 'number')
  mgr.flujo?.parar()
  const flujo = new Flujo({ voces, simulado: vocesSimuladas })
  const lista = new VoiceSys(codigos, flujo)
  lista.cargando = flujo.precargar(codigos)
  mgr.flujo = flujo
  mgr.voicesys = lista
  return lista
}
