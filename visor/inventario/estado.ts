// Counts, maxima, and what may be in hand.
import { CAJAS, IT, WP } from '../comun/equipo'
import { esNumero } from '../comun/leer'
import { limitar } from '../comun/unidades'
import { MAXIMOS } from './datos'
import type { Inventario } from './inventario'
import { ARMA_OJOS, ITEM_CONSUMO, ITEM_OJOS, TIPO_ARMA, TIPO_ITEM } from './tablas'
import { type EstadoEntrada, LADO } from './tipos'

/** Opens every door. */
const TARJETA_MAESTRA = 7
/** Can't be used while he steers a missile. */
const SIN_MISIL_ITEMS: readonly number[] = [IT.SCOPE, ...CAJAS, IT.CAMERA]
const SIN_MISIL_ARMAS: readonly number[] = [WP.HARPOOL, WP.OSTRID]

export const esCaja = (id: number): boolean => CAJAS.includes(id)
/**
 * An id outside the table, such as −1 for an empty hand, counts as having no flags, so callers
 * need not check it first.
 */
export const armaOjos = (id: number): boolean => ((TIPO_ARMA[id] ?? 0) & ARMA_OJOS) !== 0
export const itemOjos = (id: number): boolean => ((TIPO_ITEM[id] ?? 0) & ITEM_OJOS) !== 0
export const esConsumo = (id: number): boolean => ((TIPO_ITEM[id] ?? 0) & ITEM_CONSUMO) !== 0
/** Maximum of something that is used up. */
export const maximoDe = (inv: Inventario, id: number): number => inv.itemsMax[id - IT.RATION] ?? 0

/**
 * The connected rules keep life as a fraction of the maximum: 0.5 with a maximum of 768 reads as
 * 384. `setVida` divides again, after limiting the value to 0..vidaMax.
 */
export function getVida(inv: Inventario): number {
  return inv.juego ? inv.juego.vida * inv.vidaMax : inv.vidaPropia
}

export function setVida(inv: Inventario, v: number): void {
  const vida = limitar(v, 0, inv.vidaMax)
  if (inv.juego) inv.juego.vida = vida / inv.vidaMax
  else inv.vidaPropia = vida
}

/**
 * The column is the difficulty less one, held within 0..3: difficulties 0 and 1 both read column
 * 0, 4 reads column 3.
 */
const raciones = (inv: Inventario): number =>
  MAXIMOS[inv.nivelHistoria]?.racion[limitar(inv.nivelJuego, 0, 3)] ?? 1

/** Counts above a new maximum stay. */
export function aplicarMaximos(inv: Inventario, nivel: number): void {
  // Zero and NaN become level 1, 2.9 becomes 2, and a level beyond the table takes its last row.
  inv.nivelHistoria = limitar(Math.trunc(nivel) || 1, 1, MAXIMOS.length - 1)
  const m = MAXIMOS[inv.nivelHistoria]
  if (!m) return
  // A copy, because `copiar` writes into this array and would otherwise change the shared table.
  inv.armasMax = [...m.armas]
  // The order follows the ids from IT.RATION on, since `maximoDe` finds the place by subtracting
  // that id.
  inv.itemsMax = [raciones(inv), m.medicina, m.calvedin]
  inv.vidaMax = m.vida
}

/** Counts that are missing leave the present ones. */
function copiar(a: number[], de: EstadoEntrada['armas']): void {
  // Runs over the present array, so surplus entries of a record are ignored.
  for (const i of a.keys()) {
    const v = de?.[i]
    if (esNumero(v)) a[i] = Math.trunc(v)
  }
}

/**
 * The order matters: the level sets all maxima first, then the record's own values replace them. A
 * record with an error changes nothing.
 */
export function aplicarEstado(inv: Inventario, e: EstadoEntrada | null | undefined): void {
  if (!e || e.error) return
  if (e.nivel_historia && e.nivel_historia > 0) inv.aplicarMaximos(e.nivel_historia)
  copiar(inv.armas, e.armas)
  if (e.armas_max?.some(v => (v ?? 0) > 0)) copiar(inv.armasMax, e.armas_max)
  copiar(inv.items, e.items)
  if (e.items_max) {
    copiar(inv.itemsMax, e.items_max)
    // Ration maxima follow the difficulty, whatever number the record brought.
    inv.itemsMax[0] = raciones(inv)
  }
  if (e.vida_max && e.vida_max > 0) inv.vidaMax = e.vida_max
  // Zero rounds are enough to start with this weapon in hand; only −1 leaves the hand empty.
  inv.arma = inv.armas[WP.TERVIK] >= 0 ? WP.TERVIK : WP.NINGUNA
  inv.item = IT.NINGUNO
  inv.lados[LADO.armas].ultimo = inv.arma
  inv.lados[LADO.items].ultimo = IT.NINGUNO
}

/** Everything about him that isn't the stage's. */
export function equipaje(inv: Inventario) {
  const { arma, item, armas, armasMax, items, itemsMax, cargador, cargadorMax, vidaMax, nivelHistoria } = inv
  const { calvedin, resfriado, racionTemp, congeladas, bomba, teskEstado, teskTemp, usoRaciones } = inv
  return structuredClone({
    ...{ arma, item, armas, armasMax, items, itemsMax, cargador, cargadorMax, vidaMax, nivelHistoria },
    ...{ calvedin, resfriado, racionTemp, congeladas, bomba, teskEstado, teskTemp, usoRaciones },
  })
}
export type Equipaje = ReturnType<typeof equipaje>

/**
 * Cloned once more, so the same bundle can be given back repeatedly without later play altering
 * its arrays.
 */
export function reponer(inv: Inventario, e: Equipaje): void {
  Object.assign(inv, structuredClone(e))
  inv.lados[LADO.armas].ultimo = e.arma
  inv.lados[LADO.items].ultimo = e.item
}

export function darTodo(inv: Inventario): void {
  // Counts are only raised. A maximum of 0 stands for no known limit here and gives 99.
  for (const id of inv.armas.keys()) inv.armas[id] = Math.max(inv.armas[id], inv.armasMax[id] || 99)
  for (const id of inv.items.keys()) {
    if (id === IT.TIMERBOMB) continue
    const hasta = esConsumo(id) ? maximoDe(inv, id) || 5 : id === IT.CARD ? TARJETA_MAESTRA : 1
    inv.items[id] = Math.max(inv.items[id], hasta)
  }
}

/**
 * Something at the eye in one hand bars its counterpart in the other, here and in
 * `armaDeshabilitada`. The script's bits are read by id: with 8 set, only id 3 is barred.
 */
export function itemDeshabilitado(inv: Inventario, id: number): boolean {
  if (id < 0) return false
  return (
    (armaOjos(inv.arma) && itemOjos(id)) ||
    ((inv.agachado || inv.ducto) && esCaja(id)) ||
    (inv.misilEnVuelo && SIN_MISIL_ITEMS.includes(id)) ||
    ((inv.deshabilitados >> id) & 1) === 1
  )
}

export function armaDeshabilitada(inv: Inventario, id: number): boolean {
  if (id < 0) return false
  return (
    inv.sinArmas ||
    (itemOjos(inv.item) && armaOjos(id)) ||
    (inv.agachado && id === WP.HARPOOL) ||
    ((inv.chaff || inv.jamming) && id === WP.WENDREL) ||
    (inv.misilEnVuelo && SIN_MISIL_ARMAS.includes(id)) ||
    ((inv.deshabilitadas >> id) & 1) === 1
  )
}

export function equiparArma(inv: Inventario, id: number): boolean {
  if (id >= 0) {
    // A weapon with 0 rounds may be taken up, whereas `equiparItem` wants more than 0. Ids outside
    // the list count as not held.
    if (!((inv.armas[id] ?? -1) >= 0) || inv.armaDeshabilitada(id)) return false
    inv.lados[LADO.armas].ultimo = id
  }
  // Any negative id ends as −1. The side's `ultimo` keeps the previous weapon, since only a
  // successful choice writes it.
  inv.arma = Math.max(id, WP.NINGUNA)
  return true
}

export function equiparItem(inv: Inventario, id: number): boolean {
  if (id >= 0) {
    if (!((inv.items[id] ?? -1) > 0) || inv.itemDeshabilitado(id)) return false
    inv.lados[LADO.items].ultimo = id
  }
  inv.item = Math.max(id, IT.NINGUNO)
  return true
}
