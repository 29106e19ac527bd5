// What the turning view does to a sight: its angles, and the layers that shift.
import { type Camera, Vector3 } from 'three'
import { ANG, limitar } from '../comun/unidades'
import type { Movil } from './capas'

/** 4096ths of a turn. */
export interface Angulos {
  pitch: number
  rumbo: number
}

const frente = new Vector3()

/** Leaves where the camera looks in `a`; the heading within 0..4095. */
export function medir(cam: Camera, a: Angulos): void {
  frente.setFromMatrixColumn(cam.matrixWorld, 2).normalize().negate()
  // A sum with 0 is never −0, which would be written with its sign.
  a.pitch = Math.round(Math.asin(limitar(frente.y, -1, 1)) / ANG) + 0
  a.rumbo = Math.round((Math.atan2(-frente.x, -frente.z) + Math.PI) / ANG) & 4095
}

/** From one heading to the next by the shorter way. */
export const giro = (de: number, a: number): number => ((a - de + 6144) & 4095) - 2048

/** −1, 0 or 1: a single unit is no movement yet. */
export const sentido = (v: number): number => (v > 1 ? 1 : v < -1 ? -1 : 0)

/** One step towards 0. */
export const volver = (v: number, paso: number): number => v - Math.sign(v) * Math.min(Math.abs(v), paso)

/** One frame of a layer; `sx` and `sy` tell where the picture goes: right and down are positive. */
export function correrCapa(d: { x: number; y: number }, m: Movil, sx: number, sy: number): void {
  const k = m.inversa ? -m.paso : m.paso
  d.x = sx ? limitar(d.x + sx * k, -m.max, m.max) : volver(d.x, m.paso)
  if (!m.soloX) d.y = sy ? limitar(d.y + sy * k, -m.max, m.max) : volver(d.y, m.paso)
}
