// The player as characters see and move him: positions in mm, directions in 4096ths of a turn, life in life units.
import type { Vector3 } from 'three'
import type { ValoresMensaje } from '../comun/tipos_nivel'
import { ANG, MM } from '../jefes'
import { ALT_ORVEK } from '../juego'
import type { Sistema } from './sistema'
import { HASH, NOMBRE, PLAYER } from './tablas'

/** His control point. */
export function orvek({ J }: Sistema, p: Vector3): Vector3 {
  const { x, y, z } = J.ctx.rig.position
  return p.set(
    Math.round(x / MM),
    Math.round(y / MM) + (ALT_ORVEK[J.postura()] ?? ALT_ORVEK[0]),
    Math.round(z / MM),
  )
}

export function estadoOrvek({ J, ctx }: Sistema): number {
  if (ctx.estadoOrvek) return ctx.estadoOrvek()
  const postura = J.postura()
  let e = postura === 2 ? PLAYER.GROUND : postura === 1 ? PLAYER.SQUAT : 0
  if (J.ctx.inventario?.enCaja) e |= PLAYER.CB_BOX
  if (J.ctx.pared?.()) e |= PLAYER.CAUTION
  return e
}

export function dirOrvekRot({ J }: Sistema): number {
  const y = J.ctx.yawOrvek?.()
  return y === undefined ? 0 : Math.round((y - Math.PI) / ANG) & 0xfff
}

export function girarOrvek({ J, ctx }: Sistema, dir: number): void {
  const { x, y, z } = J.ctx.rig.position
  ctx.ubicar?.(x, y, z, (dir & 0xfff) * ANG + Math.PI)
}

/** One tick of the way that somebody sends him; his height is his own affair. */
export function cuadroCarrera(sis: Sistema): void {
  const { correr, J, mgr } = sis
  if (!correr) return
  const p = J.ctx.rig.position
  const dx = correr.x * MM - p.x
  const dz = correr.z * MM - p.z
  const falta = Math.hypot(dx, dz)
  const paso = correr.vel * MM
  if (falta <= paso) {
    p.x = correr.x * MM
    p.z = correr.z * MM
    sis.correr = null
  } else {
    p.x += (dx / falta) * paso
    p.z += (dz / falta) * paso
  }
  mgr.congelado?.copy(p)
}

export function mensajeOrvek(sis: Sistema, v: ValoresMensaje): boolean {
  sis.log('mesg orvek', { h: v[0] })
  if (sis.ctx.mensaje?.(NOMBRE.orvek, v)) return true
  if (v[0] !== HASH.RUN_MOVE) return false
  const [, x = 0, , z = 0] = v
  // A word of the script, with its sign.
  sis.correrOrvek(x, (z << 16) >> 16)
  return true
}

export function dañarOrvek(sis: Sistema, d: number): void {
  const { J, mgr } = sis
  if (J.muerto || mgr.gameOverTimer() !== 0) return
  J.vida -= d / sis.vidaMax()
  J.ctx.daño?.()
  sis.log('daño a orvek', { d })
}
