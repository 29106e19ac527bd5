// Which actors the script has asked for while the stage was entered.
import type { Actor, Nivel } from '../comun/tipos_nivel'
import type { GuionVivo } from '../guion_vivo'

/**
 * Those of the record that its entry pass has reached, then those for which the record has nobody. Actors that wait
 * for an event or a time aren't among them.
 */
export function deLaEntrada(nivel: Nivel, g: GuionVivo, tipos: readonly string[]): Actor[] {
  const pedidos = nivel.actores.filter(a => {
    if (!tipos.includes(a.tipo) || a.evento || (a.t && a.t > 0)) return false
    const base = g.nivel === nivel && a._k !== undefined ? g.presupuestoBase.get(a._k) : undefined
    return a._k === undefined || base === undefined || (g.presupuesto.get(a._k) ?? 0) < base
  })
  // The trace goes back further than this stage: its entry lies between the last two.
  const entradas = g.traza.flatMap((x, i) => (x.que === 'escenario' ? [i] : []))
  for (const x of g.traza.slice((entradas.at(-2) ?? -1) + 1)) {
    const { que, tipo, k } = x
    if (que !== 'entrada-sin-crear' || typeof tipo !== 'string' || typeof k !== 'number') continue
    const nodo = tipos.includes(tipo) ? g.nodos.get(k) : undefined
    if (!nodo) continue
    const opts: Actor['opts'] = {}
    for (const [letra, v] of Object.entries(g.opciones(nodo))) opts[letra] = g.resolver(v ?? [], [])
    const [, nombrado] = nodo.args
    const nombre = typeof nombrado === 'object' && nombrado && 'id' in nombrado ? nombrado.id : null
    const a = g.armarActor(k, tipo, nombre, opts, 'main')
    a.mapa = g.plantillas.get(k)?.mapa ?? a.mapa
    pedidos.push(a)
  }
  return pedidos
}
