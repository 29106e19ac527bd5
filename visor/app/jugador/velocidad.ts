// How fast the player moves, by what he does and what he carries.
import { E } from '../estado'
import { ganchos } from '../ganchos'

export type ClaseMovimiento = 'correr' | 'arrancar' | 'agachado' | 'reptar' | 'paredD' | 'paredI'

/** m/s, until the player's own motions tell. */
const REFERENCIA: Record<ClaseMovimiento, number> = {
  correr: 3.45,
  arrancar: 0.72,
  agachado: 2.74,
  reptar: 0.78,
  paredD: 0.68,
  paredI: 0.68,
}

/** Weapon in hand; without a weapons system the pistol counts. */
export const armaEnMano = () => (E.armas && E.inventario ? E.inventario.arma : 0)

export const velocidad = (clase: ClaseMovimiento, arma = armaEnMano()): number =>
  ganchos.velOrvek?.(arma, clase) ?? REFERENCIA[clase]
