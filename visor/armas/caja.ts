// The cardboard box: over the player as long as he wears it, and off through the air when a guard kicks it.
import { BoxGeometry, Mesh, type Object3D, Vector3 } from 'three'
import { CAJAS } from '../comun/equipo'
import { GRAVEDAD } from '../comun/unidades'
import type { Guardia } from '../juego'
import type { Armas } from './armas'
import { color, propio } from './modelos'

/** Where the model's own origin stands above the floor and behind the player's middle, m. */
const ORIGEN = new Vector3(0, 0.394, -0.221)
const forma = new BoxGeometry(0.75, 0.8, 0.6).translate(0, 0.4, 0)

/** Its group stands on the floor, in the middle. */
const nuevaCaja = (armas: Armas): Object3D =>
  armas.modelo(
    'caja',
    () => propio(new Mesh(forma, color(0x8a6a40))),
    o => o.position.add(ORIGEN),
  )

export function cuadroCaja(armas: Armas): void {
  if (CAJAS.includes(armas.inv.item)) {
    const o = (armas.caja ??= nuevaCaja(armas))
    if (!o.parent) armas.escena.add(o)
    o.visible = !armas.enPrimera() && !armas.ctx.cajaPorDentro?.()
    llevarCaja(armas)
  } else armas.caja?.removeFromParent()
  volar(armas)
}

/** Also between steps: the player moves in every frame, and it would shake about him. */
export function llevarCaja(armas: Armas): void {
  const { caja, juego } = armas
  if (!caja?.parent) return
  caja.position.copy(armas.posOrvek())
  caja.rotation.y = (juego?.ctx.yawOrvek?.() ?? 0) + Math.PI
}

// ---------------------------------------------------------------- kicked away

/** m a step: ahead and up. */
const VEL = { lejos: 0.09, sube: 0.16 } as const
/** Steps from which it blinks, and after which it is gone. */
const T = { titila: 19, fin: 40 } as const

export function cajaVuela(armas: Armas, g: Guardia): void {
  armas.cajaVolando?.obj.removeFromParent()
  const obj = nuevaCaja(armas)
  const p = armas.posOrvek()
  obj.position.copy(p)
  obj.rotation.y = armas.caja?.rotation.y ?? 0
  const v = new Vector3().subVectors(p, g.o.position).setY(0)
  if (v.lengthSq() < 1e-9) v.set(0, 0, -1)
  armas.cajaVolando = { obj, v: v.setLength(VEL.lejos).setY(VEL.sube), t: 0 }
  if (armas.caja) armas.caja.visible = false
}

function volar(armas: Armas): void {
  const c = armas.cajaVolando
  if (!c) return
  const { obj, v } = c
  c.t++
  obj.position.add(v)
  v.y -= GRAVEDAD
  obj.rotation.x += 0.25
  obj.rotation.z += 0.12
  const piso = armas.piso(obj.position)
  if (obj.position.y < piso) {
    obj.position.y = piso
    v.multiplyScalar(0.3).y = Math.abs(v.y)
  }
  obj.visible = c.t < T.titila || !(c.t & 2)
  if (c.t < T.fin) return
  obj.removeFromParent()
  armas.cajaVolando = null
}
