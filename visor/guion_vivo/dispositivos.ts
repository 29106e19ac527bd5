// Which actors of a level are its security devices from the start. The script's actor budget and the device
// manager must choose the same ones, so both ask here.
import { hex4 } from '../comun/hash'
import type { Actor, Nivel } from '../comun/tipos_nivel'
import { TIPOS_SENSOR } from './nombres'

/** Maps shown at the start. */
export const mapasVisibles = (nivel: Pick<Nivel, 'visibles' | 'principal'>): readonly number[] =>
  nivel.visibles.length ? nivel.visibles : [nivel.principal]

/** Procedures that the level's commanders run when they are made, as the contexts of their actors. */
export function procsDeComandantes(actores: readonly Actor[]): Set<string> {
  const procs = new Set<string>()
  for (const a of actores)
    if (a.tipo === 'COMMANDER')
      for (const letra of ['c', 'n', 'm', 's'])
        for (const v of a.opts[letra] ?? [])
          if (typeof v === 'object' && v && 'proc' in v) procs.add(`proc_${hex4(v.proc)}`)
  return procs
}

/** `todos` also takes event actors and timed ones. */
export function elegirDispositivos(
  nivel: Pick<Nivel, 'actores' | 'visibles' | 'principal'>,
  todos = false,
): Actor[] {
  const visibles = mapasVisibles(nivel)
  const procs = procsDeComandantes(nivel.actores)
  // One device can be listed under several procedures.
  const vistos = new Set<string>()
  return nivel.actores.filter(a => {
    if (!TIPOS_SENSOR.has(a.tipo)) return false
    if (a.mapa !== undefined && a.mapa !== null && !visibles.includes(a.mapa)) return false
    if (!todos && ((a.evento && !procs.has(a.ctx ?? '')) || (a.t ?? 0) > 0)) return false
    const clave = a.tipo + JSON.stringify(a.opts)
    if (vistos.has(clave)) return false
    vistos.add(clave)
    return true
  })
}
