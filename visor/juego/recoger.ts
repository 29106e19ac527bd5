// Picking up what lies in the stage. With an inventory this is the inventory's business.
import type { Vector3 } from 'three'
import type { Juego } from './juego'
import { sonido } from './sonido'
import type { ItemNivel } from './tipos'

const ALCANCE = 0.8
const RACION = 0.35
const MUNICION = 12
const RESERVA_MAX = 108

/** `control`: the player's control point. */
export function recogerItems(juego: Juego, pies: Vector3, control: Vector3): void {
  const { inventario, items } = juego.ctx
  if (inventario) {
    inventario.cuadroItems(items, pies)
    return
  }
  // Either point is enough: an item 1.1 m from the feet but 0.5 m from the control point is still
  // taken.
  for (const item of items) {
    const { obj } = item
    // Invisible doubles as taken: `tomar` hides the object, so the next call passes over it.
    if (!obj.visible) continue
    if (obj.position.distanceTo(pies) < ALCANCE || obj.position.distanceTo(control) < ALCANCE)
      tomar(juego, item)
  }
}

function tomar(juego: Juego, { obj, nombre, alTomar }: ItemNivel): void {
  obj.visible = false
  sonido('item')
  // Both gains are capped: life 0.8 becomes 1, not 1.15, and a reserve of 100 becomes 108, not
  // 112.
  if (/ration/i.test(nombre)) juego.vida = Math.min(1, juego.vida + RACION)
  if (/tervik|bullet|bala|ammo/i.test(nombre)) {
    juego.arma.reserva = Math.min(RESERVA_MAX, juego.arma.reserva + MUNICION)
  }
  juego.ctx.aviso?.(nombre)
  alTomar?.()
}
