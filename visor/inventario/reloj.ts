// What time does to the things he carries: cold and warmth, the sedative, the timed bomb.
import { IT } from '../comun/equipo'
import { FPS } from '../comun/unidades'
import type { Inventario } from './inventario'
import { SE } from './tablas'

/** Rations are frozen below it; a neutral place warms them. */
const HIELO = -7200
const TEMPLA = 10
/** What his body gives to a ration in his hand. */
const CUERPO = 360

/** One tick. What happens once a second is spread over the first ticks of it. */
export function reloj(inv: Inventario): void {
  if (inv.calvedin > 0) inv.calvedin--
  const f = inv.cuadro % FPS
  if (f === 0) raciones(inv)
  else if (f === 1) llave(inv)
  else if (f === 2) bomba(inv)
}

function raciones(inv: Inventario): void {
  if (!(inv.items[IT.RATION] > 0)) return
  const enMano = inv.item === IT.RATION
  const paso = inv.ambiente || TEMPLA
  inv.racionTemp += enMano ? CUERPO + Math.max(0, paso) : paso
  if (inv.racionTemp < HIELO) {
    inv.racionTemp = HIELO
    inv.congeladas = true
  } else if (inv.racionTemp >= 0) {
    inv.racionTemp = 0
    if (inv.congeladas && enMano) inv.o.se?.(SE.DESCONGELA)
    inv.congeladas = false
  }
}

function llave(inv: Inventario): void {
  if (!(inv.items[IT.TESKKEY] > 0)) return
  let paso = inv.ambiente
  if (paso === 0) {
    if (inv.teskEstado === 0) {
      inv.teskTemp = 0
      return
    }
    paso = inv.teskTemp < 0 ? TEMPLA : -TEMPLA
  }
  inv.teskTemp += paso
  if (inv.teskTemp > inv.teskMax) {
    inv.teskTemp = inv.teskMax
    inv.teskEstado = 1
  } else if (inv.teskTemp < inv.teskMin) {
    inv.teskTemp = inv.teskMin
    inv.teskEstado = 2
  } else if ((inv.teskEstado === 2 && inv.teskTemp >= 0) || (inv.teskEstado === 1 && inv.teskTemp <= 0))
    inv.teskEstado = 0
}

/** He may put it away, but it goes on counting; only its count and the clock are the same number. */
function bomba(inv: Inventario): void {
  if (!(inv.bomba > 0) || inv.itemDeshabilitado(IT.TIMERBOMB)) return
  inv.items[IT.TIMERBOMB] = --inv.bomba
  const enMano = inv.item === IT.TIMERBOMB
  if (inv.bomba > 0) {
    if (enMano) inv.o.se?.(SE.BOMBA_TIC)
    return
  }
  if (enMano) inv.item = IT.NINGUNO
  inv.o.alExplotarBomba?.()
}
