// The rank at the end of a campaign. Rules and names come with the pack.
import { limitar } from '../comun/unidades'
import { decir } from '../idioma'
import { LV } from './constantes'
import type { Partida } from './partida'
import { RANGOS, REGLAS_RANGO } from './tablas'

export interface Rango {
  nombre: string
  indice: number
  alertas: number
  muertes: number
  raciones: number
  continues: number
  guardados: number
  segundos: number
}

export function calcularRango(p: Partida): Rango {
  const { continues, guardados, segundos } = p
  const cuentas = {
    alertas: p.getL(LV.EnemyWatchCount),
    muertes: p.getL(LV.EnemyKillCount),
    raciones: p.getL(LV.RationUseCount),
    continues,
    guardados,
    segundos,
  }
  // Hours are cut to whole ones: 10799 s count as 2, so a maximum of 2 on `horas` holds until
  // 10800 s.
  const valores = new Map(Object.entries({ ...cuentas, horas: Math.trunc(segundos / 3600) }))
  // Empty limits hold for any campaign, and a key that isn't among the counts is compared as 0.
  const cumple = (limites: ReadonlyMap<string, number>, bien: (v: number, limite: number) => boolean) =>
    [...limites].every(([k, limite]) => bien(valores.get(k) ?? 0, limite))
  // The first rule that fits wins, so the table's order decides; both bounds are inclusive. When
  // none fits, the group below falls back to 0.
  const regla = REGLAS_RANGO.find(r => cumple(r.max, (v, m) => v <= m) && cumple(r.min, (v, m) => v >= m))
  // Very easy and easy share the first name.
  const indice = (regla?.grupo ?? 0) + limitar(p.dificultad - 1, 0, 3)
  // A `grupo` of 4 on extreme would give 4 + 3 = 7; an index without an entry leaves the name
  // empty.
  const nombre = RANGOS[indice]
  return { nombre: nombre ? decir(nombre) : '', indice, ...cuentas }
}
