// What is used up: rations, medicine, sedative. And what the armour holds back.
import { IT } from '../comun/equipo'
import type { Inventario } from './inventario'
import { SE } from './tablas'

/** Ticks of calm hands from one dose. */
const CALMA = 1200
const SORVAL = 64
/** Life that a ration gives, by difficulty from very easy on; and the life that it leaves to who would have died. */
const CURA = [1024, 384, 256] as const
const RESCATE = [Number.POSITIVE_INFINITY, 384, 256] as const

const de = (tabla: readonly number[], inv: Inventario): number =>
  tabla[Math.min(inv.nivelJuego + 1, tabla.length - 1)] ?? 0

function comer(inv: Inventario, vida: number): boolean {
  if (inv.congeladas || inv.getVida() >= inv.vidaMax) {
    inv.o.se?.(inv.congeladas ? SE.CONGELADA : SE.ZUMBADOR)
    return false
  }
  inv.setVida(inv.getVida() + vida)
  inv.usoRaciones++
  inv.o.se?.(SE.RECUPERA)
  return true
}

export function usar(inv: Inventario, id: number): boolean {
  const { items } = inv
  if (!(items[id] > 0)) return false
  switch (id) {
    case IT.RATION:
      if (!comer(inv, de(CURA, inv))) return false
      items[id]--
      return true
    case IT.SORVAL:
      if (!comer(inv, SORVAL)) return false
      items[id] = 0
      return true
    case IT.MEDICINE:
      inv.resfriado = false
      break
    case IT.CALVEDIN:
      inv.calvedin = Math.max(0, inv.calvedin) + CALMA
      break
    default:
      return false
  }
  items[id]--
  inv.o.se?.(SE.MEDICINA)
  return true
}

export function racionAuto(inv: Inventario): boolean {
  const { items } = inv
  if (inv.getVida() > 0 || inv.item !== IT.RATION || !(items[IT.RATION] > 0) || inv.congeladas) return false
  inv.setVida(de(RESCATE, inv))
  if (--items[IT.RATION] === 0) inv.item = IT.NINGUNO
  inv.usoRaciones++
  inv.o.se?.(SE.RECUPERA)
  return true
}

/** The larger half gets through. */
export const dañoBala = (inv: Inventario, d: number): number =>
  inv.item === IT.BODYARMOR ? d - Math.floor(d / 2) : d
