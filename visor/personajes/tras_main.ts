// After the script's main has run: whoever stands there from the level record, but was not asked for, goes. And what
// a restart of the script puts back.
import type { Actor } from '../comun/tipos_nivel'
import type { GuionVivo } from '../guion_vivo'
import type { Sistema } from './sistema'
import { TIPOS_SOBRANTES } from './tablas'
import type { DelNivel } from './tipos'

/** Who ended by himself and has been counted. */
const descontados = new WeakSet<DelNivel>()

export function trasMain(sis: Sistema, g: GuionVivo, reinicio: boolean): void {
  if (reinicio) sis.reiniciar()
  const nivel = sis.ctx.nivel ?? null
  const mismo = g.nivel === nivel
  sis.log('tras el main', {
    ...{ reinicio, st: g.st, nivelGuion: g.nivel?.id ?? null, nivel: nivel?.id ?? null, mismo },
  })
  if (!g.nivel || !mismo) return
  const creados = new Set<Actor>(g.creados)
  for (const j of candidatos(sis)) {
    const a = registroDe(j)
    const k = a?._k
    if (!a || k === undefined) continue
    const base = g.presupuestoBase.get(k) ?? 0
    if (!j.vivo) {
      // The level's own actor is gone: next time the script makes one.
      if (!reinicio || descontados.has(j) || creados.has(a) || base <= 0) continue
      descontados.add(j)
      g.presupuestoBase.set(k, base - 1)
      continue
    }
    if (creados.has(a) || (!reinicio && !TIPOS_SOBRANTES.has(a.tipo))) continue
    if (base <= 0 || (g.presupuesto.get(k) ?? 0) <= 0) continue
    sis.log('sobra', { tipo: a.tipo, nombre: a.nombre, reinicio })
    if (j.quitar) j.quitar()
    else j.destruir?.()
    if (a._idria === j) delete a._idria
    g.presupuestoBase.set(k, base - 1)
    descontados.add(j)
  }
}

/** What he was made from; null for whoever stands for no actor of the stage. */
const registroDe = ({ actor: a }: DelNivel): Actor | null => (a && esActor(a) ? a : null)
const esActor = (a: { readonly tipo: string }): a is Actor => 'opts' in a

/** Characters, receivers, and whoever else in the manager's list belongs to them. */
function candidatos(sis: Sistema): Set<DelNivel> {
  const todos = new Set<DelNivel>([...sis.personajes, ...sis.receptores])
  for (const j of sis.mgr.lista) if ('dePersonajes' in j && j.dePersonajes) todos.add(j)
  return todos
}
