// Things that lie in the stage: what they are when he picks them up, and what becomes of his counts.
import type { Vector3 } from 'three'
import { IT, WP } from '../comun/equipo'
import type { Opciones } from '../comun/tipos_nivel'
import { encaja, NOMBRE_ARMA, NOMBRE_ITEM, POR_NOMBRE } from './datos'
import { esConsumo, maximoDe } from './estado'
import type { Inventario } from './inventario'
import { CLASE, EQUIPO } from './tablas'
import { type EntradaItem, MODO_ITEM, type TipoItem } from './tipos'

/** Middle of the pickup box above the thing, mm. */
export const ALTURA = 450
const MUY_FACIL = -1
const EXTREMO = 3

/** What the inventory remembers of a thing as long as the stage lasts. */
export interface Memoria {
  /** Null makes no pickup. */
  tipo: TipoItem | null
  /** 2 is gone: taken, or nothing to pick up. */
  estado: 0 | 2
  /** Ticks since he was refused, and why. */
  cont: number
  full: string | null
  /** Where it lies. */
  base: Vector3 | null
  /** Ticks in which its name may show. */
  cartel: number
}
const memorias = new WeakMap<EntradaItem, Memoria>()

export function recordar(e: EntradaItem, tipo: TipoItem | null): Memoria {
  const m: Memoria = { tipo, estado: 0, cont: 0, full: null, base: null, cartel: 0 }
  memorias.set(e, m)
  return m
}

export const memoria = (inv: Inventario, e: EntradaItem): Memoria =>
  memorias.get(e) ?? recordar(e, leerTipo(inv, e))

/** On the lowest difficulty the rifle never runs dry, and nobody leaves ammunition for it. */
export const sinUso = (inv: Inventario, arma: number): boolean =>
  arma === WP.BRANNOC && inv.nivelJuego === MUY_FACIL

function leerTipo(inv: Inventario, e: EntradaItem): TipoItem | null {
  const opts: Opciones = e.actor?.opts ?? e.opts ?? {}
  const opcion = (letra: string): number | null => {
    const v = opts[letra]?.[0]
    return typeof v === 'number' ? v : null
  }
  const nombre = e.nombre.trim()
  let caja = opcion('b') ?? CLASE.arma
  let id = opcion('i')
  let num = opcion('n') ?? 1
  if (id === null) {
    const fila = POR_NOMBRE.find(([patron]) => encaja(nombre, patron))
    if (!fila) return null
    ;[, caja, id, num] = fila
    const escrita = /[*x]\s*(\d{1,4})/i.exec(nombre)
    if (escrita) num = Number(escrita[1])
  }
  const modo = modoDe(inv, caja, id)
  if (modo === null) return null
  const msg = nombre || (modo === MODO_ITEM.item ? NOMBRE_ITEM : NOMBRE_ARMA)[id] || ''
  return { modo, id, num, msg, h: opcion('h') ?? ALTURA, caja }
}

function modoDe(inv: Inventario, caja: number, id: number): number | null {
  if (id === EQUIPO) return MODO_ITEM.item
  const { arma, municion, misiles, racion } = CLASE
  if (caja === municion || caja === misiles)
    return id in inv.armas && !sinUso(inv, id) ? MODO_ITEM.municion : null
  if (caja === arma) return id in inv.armas ? MODO_ITEM.arma : null
  if (caja === racion) return id === IT.RATION && inv.nivelJuego < EXTREMO ? MODO_ITEM.item : null
  return id in inv.items ? MODO_ITEM.item : null
}

/** 1 taken, 0 full, 2 no weapon for it. */
export function agregar(inv: Inventario, { modo, id, num }: TipoItem): 0 | 1 | 2 {
  const { armas, armasMax, items } = inv
  if (modo !== MODO_ITEM.item) {
    if (armas[id] < 0) {
      if (modo === MODO_ITEM.municion) return 2
      // He keeps the weapon even if he can't load it yet.
      armas[id] = 0
    }
    return llenar(armas, id, num, armasMax[id])
  }
  if (id === EQUIPO) {
    inv.equipoApagado = false
    return 1
  }
  if (esConsumo(id)) return llenar(items, id, num, maximoDe(inv, id))
  items[id] = num
  // The bomb's count is its clock.
  if (id === IT.TIMERBOMB) inv.bomba = num
  return 1
}

function llenar(cuentas: number[], id: number, num: number, max: number): 0 | 1 {
  if (cuentas[id] >= max) return 0
  cuentas[id] = Math.min(max, Math.max(0, cuentas[id]) + num)
  return 1
}
