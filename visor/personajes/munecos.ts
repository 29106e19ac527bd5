// Makes route dolls, look triggers and their like from actor records.
import type { Object3D } from 'three'
import { mensajeDe, registrarError } from '../comun/registro'
import type { Sonora } from '../comun/sonoras'
import type { Actor } from '../comun/tipos_nivel'
import type { Participante } from '../jefes'
import { Cerrojo } from './cerrojo'
import { tomarPendientes } from './mensajes'
import { TrampaMirada } from './mirada'
import { archivoDe, Muneco } from './muneco'
import { quitarReceptor } from './quieto'
import { Sistema } from './sistema'
import { Testigo } from './testigo'
import type { ContextoPersonajes } from './tipos'

/** Motion archives, by id in four hex digits, for which the pack has a set `doll_<id>`. The page reads them in. */
export const MOV_DOLL = new Set<string>()

/** Whoever walks a round, by his type. */
const ANDAN = { DEMODOLL: Muneco, TESTIGO: Testigo }
const CAMINANTES = new Map<string, typeof Muneco>(Object.entries(ANDAN))

/** Those without a body, ready at once. */
const ESPERAN = { FINDTRAP: TrampaMirada, CERROJO: Cerrojo }
const QUIETOS = new Map<string, typeof TrampaMirada | typeof Cerrojo>(Object.entries(ESPERAN))

export type TipoMuneco = keyof typeof ANDAN | keyof typeof ESPERAN
export const CLASES_MUNECO: ReadonlyMap<string, Sonora> = new Map<string, Sonora>([...CAMINANTES, ...QUIETOS])

/** One without motions of his own stays the static model that the loader placed. */
export function esMuneco(a: Actor | null | undefined): boolean {
  if (!a) return false
  if (QUIETOS.has(a.tipo)) return true
  if (!a.modelo || !CAMINANTES.has(a.tipo)) return false
  const archivo = archivoDe(a)
  return archivo !== null && MOV_DOLL.has(archivo)
}

export function crearMuneco(actor: Actor, ctx: ContextoPersonajes): Muneco | TrampaMirada | Cerrojo | null {
  const { juego, nivel } = ctx
  if (!juego || !esMuneco(actor)) return null
  const Clase = CAMINANTES.get(actor.tipo) ?? QUIETOS.get(actor.tipo) ?? TrampaMirada
  const sis = Sistema.de(juego, ctx)
  const { mgr } = sis
  for (const j of mgr.lista.filter(j => j !== sis && j.vivo && mismo(j, actor))) j.destruir()

  const nuevo = new Clase(actor, mgr, sis)
  mgr.agregar(nuevo)
  sis.receptores.push(nuevo)
  for (const v of tomarPendientes(actor.nombre, nivel?.id)) nuevo.recibir(v)
  if (nuevo instanceof Muneco) empezar(nuevo, sis)
  else actor._idria = nuevo
  return nuevo
}

/** One character a name. */
const mismo = ({ actor: a }: Participante, b: Actor): boolean =>
  a === b || (a.tipo === b.tipo && 'nombre' in a && a.nombre === b.nombre)

function empezar(m: Muneco, sis: Sistema): void {
  const { actor } = m
  const destruir = m.destruir
  m.destruir = () => {
    destruir.call(m)
    quitarReceptor(sis, m)
  }
  const mundo = sis.ctx.mundo ?? sis.J.ctx.mundo
  const quietos = mundo.children.filter(o => o.userData.actor === actor && !o.userData.jefe)
  for (const o of quietos) o.removeFromParent()
  m.cargando = iniciar(m, mundo, quietos)
}

async function iniciar<M extends Muneco>(m: M, mundo: Object3D, quietos: Object3D[]): Promise<M | null> {
  try {
    await m.iniciar()
    for (const o of quietos) m.ctx.soltar?.(o)
    if (!m.vivo) return null
    m.listo = true
    m.actor._idria = m
    return m
  } catch (e) {
    registrarError('muñecos', `${m.actor.tipo} (${m.actor.modelo}): ${mensajeDe(e)}`)
    // Better somebody who stands there than nobody.
    if (m.vivo && quietos.length) mundo.add(...quietos)
    m.destruir()
    return null
  }
}
