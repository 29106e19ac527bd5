// Attacks as a brain sees them: short sequences of buttons, counted in `c3`.
import { azar, PIDE } from '../juego'
import type { Zako } from './soldado'
import { PIDE_ZAKO } from './tipos'

/** Sub-mode to which whoever waits with his rifle ready goes when the player is upon him. */
export const ENCIMA = 11
const MUY_CERCA = 1300
const LEJOS = 4000
const A_MANO = 800
/** Where the kneeling soldier looks without a direction of his own. */
const RUMBO_FIJO = 0xa00

/** Rifle ready, towards the player. */
function apuntar(z: Zako): void {
  const { pad } = z.g!
  pad.press |= PIDE.apuntar
  pad.dir = z.ovDir
}
const disparar = (z: Zako) => void (z.g!.pad.press |= PIDE.disparar)

/** Counts the step when the attack goes on. */
function sigue(z: Zako, fin: boolean): boolean {
  if (!fin) z.c3++
  return fin
}

/** Every other step one shot, after a start that nobody can foresee. */
function conRacha(z: Zako, minimo: number, azares: number): boolean {
  apuntar(z)
  const n = z.c3
  if (n >= 12) return true
  if (n % 2 === 0 && n <= 8) disparar(z)
  z.c3 = n === 0 ? Math.max(1, minimo + azar(azares)) : n + 1
  return false
}
export const rafaga = (z: Zako): boolean => conRacha(z, 4, 4)
export const rafagaZ = (z: Zako): boolean => conRacha(z, 0, 8)

function corta(z: Zako, bit: number): boolean {
  apuntar(z)
  if (z.c3 < 10 && !(z.c3 & bit)) disparar(z)
  return sigue(z, z.c3 > 19)
}
export const rafagaCorta = (z: Zako): boolean => corta(z, 2)
export const rafagaCortaZ = (z: Zako): boolean => corta(z, 1)

export function guardiaAgachado(z: Zako, rumbo = RUMBO_FIJO): boolean {
  const { pad } = z.g!
  pad.press |= PIDE.apuntarFijo
  if (z.c3 === 0) pad.press |= PIDE_ZAKO.barrido
  pad.dir = rumbo
  return sigue(z, z.c3 < 0 || z.c3 > 80)
}

export function culatazo(z: Zako): boolean {
  apuntar(z)
  const g = z.g!
  if (z.c3 === 0) g.pad.press |= PIDE.culatazo
  return sigue(z, z.c3 > 30 || (z.c3 > 3 && g.accion !== 'culatazo'))
}

export function apuntarEsperar(z: Zako): boolean {
  apuntar(z)
  if (z.ovDis < MUY_CERCA) {
    z.a3(ENCIMA)
    return false
  }
  return sigue(z, z.ovDis > LEJOS)
}

export function apuntarZ(z: Zako): boolean {
  apuntar(z)
  return sigue(z, z.c3 > 200)
}

export function apuntarSesenta(z: Zako): boolean {
  z.g!.pad.press |= PIDE.apuntar
  return sigue(z, z.c3 >= 60)
}

export function tiro(z: Zako): boolean {
  apuntar(z)
  if (z.c3 === 0) disparar(z)
  return sigue(z, z.c3 === 4)
}

export function acercarse(z: Zako): boolean {
  const { pad } = z.g!
  const llega = z.ovDis < A_MANO
  if (llega) pad.press |= PIDE.apuntar
  else pad.dir = z.ovDir
  return sigue(z, llega)
}
