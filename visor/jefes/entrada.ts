// A stage is entered: encounters that its level and its script ask for, and that nobody else makes. When the
// script restarts, what was made for the old branch goes.
import { registrar } from '../comun/registro'
import type { Actor, Nivel } from '../comun/tipos_nivel'
import type { GuionVivo } from '../guion_vivo'
import type { Jefe } from './jefe'
import { Jefes, jefesDe, soltar } from './jefes'
import { PAREDES, paredDinamica, ponerPared, type Utilero } from './paredes'
import { crearJefe, ENTRADAS, JEFES3, RECETAS, TIPOS_JEFE, VOCES } from './registro'
import type { ContextoJefes } from './tipos'

/** `guion` counts when it has this stage loaded. */
export async function crearJefesEntrada(
  nv: Nivel,
  ctx: ContextoJefes,
  guion: GuionVivo | null = null,
): Promise<Jefe[]> {
  const { juego } = ctx
  if (!juego || !nv.actores.length) return []
  const mgr = Jefes.de(juego, ctx)
  const g = guion?.nivel === nv ? guion : null
  const receta = RECETAS.get(nv.id)
  const presentes = new Set(mgr.lista.flatMap(j => (j.vivo ? j.actor.tipo : [])))
  const omitidas = g ? sinCrear(g, nv.id, receta !== undefined) : new Set<number>()
  const omitido = (a: Actor) => a.evento === true && omitidas.has(a._k ?? -1)
  const suyo = (a: Actor) => omitido(a) || (!a.evento && !a.t && pedido(a, g))

  const hechos: Jefe[] = []
  const crear = (a: Actor) => {
    const j = presentes.has(a.tipo) ? null : crearJefe(a, ctx)
    if (!j || !('iniciar' in j)) return
    if (a.evento) j.__sinCrear = true
    hechos.push(j)
  }
  // The entry script took this one for made.
  for (const a of nv.actores) if (a.tipo === VOCES && !a.evento && suyo(a) && !mgr.voicesys) crearJefe(a, ctx)
  for (const a of nv.actores) if (JEFES3.has(a.tipo) && suyo(a)) crear(a)

  const resto = vocesPrimero(nv.actores.filter(a => omitido(a) && !JEFES3.has(a.tipo)))
  if (resto.length) ponerGrupo(mgr, receta?.grupoHzd)
  const utileros: Promise<void>[] = []
  for (const a of resto) {
    if (PAREDES.has(a.tipo)) utileros.push(ponerUtilero(a, nv.id, mgr))
    else if (a.tipo !== VOCES || !mgr.voicesys) crear(a)
  }
  if (g) limpiarAlReiniciar(g, ctx)
  if (resto.length) {
    const cuales = resto.map(a => `${a.tipo} k${a._k}`).join(', ')
    registrar('jefes', `entrada: creados los que el main pidió y nadie creó: ${cuales}`)
  }
  const otro = ENTRADAS.get(nv.id)?.(nv, ctx)
  if (otro) hechos.push(otro)
  await Promise.all([...utileros, ...hechos.map(j => j.cargando)])
  return hechos
}

export const vocesPrimero = <A extends Actor>(actores: readonly A[]): A[] => [
  ...actores.filter(a => a.tipo === VOCES),
  ...actores.filter(a => a.tipo !== VOCES),
]

export function ponerGrupo(mgr: Jefes, grupo: number | undefined): void {
  if (grupo !== undefined && mgr.J.ctx.hz?.grupos[grupo]) mgr.grupoHzd = grupo
}

/** The entry script has reached the actor's statement, and left it to the level record. */
function pedido(a: Actor, g: GuionVivo | null): boolean {
  if (!g || a._k === undefined) return true
  return (g.presupuesto.get(a._k) ?? 0) < (g.presupuestoBase.get(a._k) ?? 0)
}

/** Statements that the entry script reached without making their actor, which the record has for another branch. */
function sinCrear(g: GuionVivo, st: string, conParedes: boolean): Set<number> {
  const ks = new Set<number>()
  const fin = g.traza.findLastIndex(t => t.que === 'escenario' && t.st === st)
  for (let i = fin - 1; i >= 0; i--) {
    const { que, tipo, k } = g.traza[i]
    if (que === 'escenario' || que === 'load') break
    if (que !== 'entrada-sin-crear' || typeof tipo !== 'string' || typeof k !== 'number') continue
    if (TIPOS_JEFE.has(tipo) || (conParedes && PAREDES.has(tipo))) ks.add(k)
  }
  return ks
}

async function ponerUtilero(a: Actor, st: string, mgr: Jefes): Promise<void> {
  const { extrasEntrada } = mgr
  const u: Utilero | null = a.tipo === 'WALL' ? await ponerPared(a, st, mgr) : paredDinamica(a, mgr.ctx)
  if (!u) return
  u.__sinCrear = true
  extrasEntrada.push(u)
  // The script has restarted meanwhile.
  if (extrasEntrada !== mgr.extrasEntrada) soltar(extrasEntrada)
}

/** The context of the stage entered last, for each script that has been told to clean up. */
const vigilados = new WeakMap<GuionVivo, { ctx: ContextoJefes }>()

function limpiarAlReiniciar(g: GuionVivo, ctx: ContextoJefes): void {
  const hay = vigilados.get(g)
  if (hay) {
    hay.ctx = ctx
    return
  }
  const v = { ctx }
  vigilados.set(g, v)
  const { despuesDelMain } = g
  g.despuesDelMain = (...args) => {
    const mgr = args[0] && jefesDe(v.ctx.juego)
    if (mgr) quitarSinCrear(mgr)
    despuesDelMain.apply(g, args)
  }
}

function quitarSinCrear(mgr: Jefes): void {
  const sobran = mgr.lista.filter(j => j.vivo && j.__sinCrear)
  soltar([...sobran, ...mgr.extrasEntrada.splice(0)], 'restart')
  mgr.extrasEntrada = []
}
