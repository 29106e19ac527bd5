// What a mission puts into the player's hands, and how he gets his own things back.
import { type Inventario, LADO } from '../inventario'
import type { Juego } from '../juego'
import type { InventarioLlevado } from './carga'
import type { Cendral } from './cendral'

/** The player's own things while a room has taken them. */
export type Guardado = ReturnType<Inventario['equipaje']>

/** The weapons take out what is in hand anew. */
const OTRA_VEZ = -2

export const conInventario = (c: Cendral): boolean =>
  c.invDisco !== null &&
  c.vr?.disco != null &&
  c.estado !== 'off' &&
  c.estado !== 'menu' &&
  c.estado !== 'cargando'

export function balasTotales({ invDisco, J }: Cendral): number {
  if (invDisco) return Math.max(0, invDisco.armas[invDisco.arma] ?? 0)
  return J ? J.arma.balas + J.arma.reserva : 0
}

/** What the mission before has left him, else what this one gives; null where a room knows no inventory. */
export const queDa = ({ vr, carreraD }: Cendral): InventarioLlevado | null =>
  vr?.disco ? (carreraD?.inv ?? vr.disco.inventario) : null

/** True when the room has an inventory of its own, which the player holds from now on. */
export function ponerInventario(c: Cendral, J: Juego): boolean {
  // That of the mission before is none of this room's.
  c.invDisco = null
  const inv = c.ctx.inventario()
  const da = queDa(c)
  if (!inv || !da) return false
  // Once, before the first mission: later ones find the things of the last.
  c.invGuardado ??= inv.equipaje()
  inv.armas = da.armas.slice(0, 10)
  inv.armasMax = inv.armasMax.map((antes, i) => {
    const max = da.armasMax[i] ?? 0
    return max > 0 ? max : antes
  })
  inv.items = da.items.slice(0, 24)
  inv.arma = da.arma
  inv.item = da.item
  inv.cargador = 0
  inv.lados[LADO.armas].ultimo = da.arma
  inv.lados[LADO.items].ultimo = -1
  const armas = c.ctx.armas()
  if (armas) {
    armas.actual = OTRA_VEZ
    armas.plaxet.length = 0
    armas.minas.length = 0
    armas.granadas.length = 0
  }
  J.arma.balas = J.arma.reserva = 0
  c.invDisco = inv
  return true
}

export function devolverInventario(c: Cendral): void {
  const { invGuardado: suyo } = c
  c.invDisco = null
  c.invGuardado = null
  if (suyo) c.ctx.inventario()?.reponer(suyo)
}
