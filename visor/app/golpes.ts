// Shots and blasts, as all that can be hit shares them: how far a shot gets, and who hears of an explosion.
import type { Vector3 } from 'three'
import { PARED } from '../comun/tipos_nivel'
import { E } from './estado'

/** Metres along the ray until something stops the player's shot, or null. Only measures. */
type Medida = (o: Vector3, d: Vector3, lejos: number) => number | null

/** Props, devices and others whom a shot can hit, each with its own measure. */
export const TOPES: Medida[] = []

/** How far the player's shot gets before a wall, a shut door, a prop or a device stops it; at most `lejos`. */
export function tope(o: Vector3, d: Vector3, lejos: number): number {
  const muros = E.juego?.muros.rayo(o.x, o.y, o.z, d.x, d.y, d.z, lejos, PARED.vista) ?? lejos
  let t = Math.min(lejos, muros)
  for (const medir of TOPES) t = Math.min(t, medir(o, d, t) ?? t)
  return Math.min(t, E.sensores?.tope(o, d, t) ?? t)
}

/** Takes one bullet that flew from `o` along `d` to `hasta`; answers where it hit something on that way, or null. */
type Alcanzado = (o: Vector3, d: Vector3, hasta: Vector3) => Vector3 | null

/** Props and devices whom a bullet does something to. */
export const BALAS: Alcanzado[] = []

/** Hands the player's bullet to all that isn't a guard. `hasta` moves to where it was stopped. */
export function darBala(o: Vector3, d: Vector3, hasta: Vector3): void {
  const aparato = E.sensores?.golpeBala(o, d, o.distanceTo(hasta))
  if (aparato) hasta.copy(aparato.punto)
  for (const dar of BALAS) {
    const p = dar(o, d, hasta)
    if (p) hasta.copy(p)
  }
}

/** Devices and the stage's moving parts hear of a blast, each once, whoever made it. */
export function avisarExplosion(p: Vector3, arma: number): void {
  // Weapons make their own noise, and show their own fire.
  E.sensores?.explosion(p, { ruido: !E.armas, efecto: !E.armas })
  E.din?.explosion?.(p, arma)
}

/** The blast of weapons, props and devices: hurts guards and player, and is seen and heard. */
export function explotar(p: Vector3, daño: number, arma: number): void {
  if (E.armas?.explosion) E.armas.explosion(p, daño, arma)
  else avisarExplosion(p, arma)
}
