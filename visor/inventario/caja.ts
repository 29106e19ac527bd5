// Hiding in a box: guards don't see him, but they notice a box that stands where none stood.
import { Vector3 } from 'three'
import { esCaja } from './estado'
import type { Inventario } from './inventario'
import type { VistaCaja } from './tipos'

const ALERTA = 1
const VE = 2
/** A box that moved further is another matter; within `PATEA` a guard may kick it. Metres. */
const MISMA = 0.05
const PATEA = 1.5

/** Where and how each guard saw the box last. */
const vistas = new WeakMap<object, { p: Vector3; rumbo: number | null }>()
const respuesta: VistaCaja = { ver: 0, sospecha: false, cerca: false, caja: false }

export const enCaja = (inv: Inventario): boolean => esCaja(inv.item) && !inv.agachado

/** Whoever comes back in a guard's place knows no box. */
export const olvidarCaja = (g: object): void => void vistas.delete(g)

/** The answer is one record, written anew at every call. */
export function cajaVista(
  inv: Inventario,
  g: { o: { position: Vector3 } },
  ver: number,
  jugador: Vector3,
  rumbo: number,
  modo: number,
): VistaCaja {
  const r = respuesta
  r.ver = ver
  r.sospecha = r.cerca = r.caja = false
  if (modo === ALERTA || ver !== VE || !enCaja(inv) || inv.seMovio) return r
  let v = vistas.get(g)
  if (!v) {
    v = { p: new Vector3(30, 30, 30), rumbo: null }
    vistas.set(g, v)
  }
  r.ver = 0
  r.caja = true
  if (v.p.distanceTo(jugador) > MISMA || v.rumbo !== rumbo) {
    v.p.copy(jugador)
    v.rumbo = rumbo
    r.sospecha = true
  } else r.cerca = g.o.position.distanceTo(jugador) < PATEA
  return r
}
