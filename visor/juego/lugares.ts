// Places for a guard: where there is floor, room and something to see, and where nobody stands already.
import { Vector3 } from 'three'
import { PARED } from '../comun/tipos_nivel'
import { ANG, limitar } from '../comun/unidades'
import type { Juego } from './juego'
import type { Accion, Guardia } from './tipos'

/** Further apart in height two stand on different floors, m. */
const PISO = 1.2
/** Height of walls that stop a body, and of those that stop a look; m. */
const CADERA = 0.75
const OJO = 1.3
/** Room that an arrival out of nothing needs, m. */
const LLEGADA = 1.8
/** Who lies, falls or is held takes no room. */
const SIN_CUERPO: ReadonlySet<Accion> = new Set([
  'muerto',
  'cuelloRoto',
  'agarrado',
  'cae',
  'piso',
  'soltado',
  'finge',
])

export const deCuerpo = (g: Guardia): boolean => !SIN_CUERPO.has(g.accion)

export const mismoPiso = (a: Vector3, b: Vector3): boolean => Math.abs(a.y - b.y) < PISO

/** A floor at about the same height; a stage without floors has no edges. */
export function pisable(juego: Juego, x: number, y: number, z: number): boolean {
  const piso = juego.alturaPiso(x, z, y)
  return piso === null ? !juego.pisos.length : piso > y - 0.5
}

/** Way from a point to the next wall without `bit`, m; Infinity beyond `largo`. */
const hastaPared = (juego: Juego, p: Vector3, alto: number, dir: number, largo: number, bit: number) =>
  juego.muros.rayo(p.x, p.y + alto, p.z, Math.sin(dir * ANG), 0, Math.cos(dir * ANG), largo, bit)

/** That way there is floor and no wall, as far as `largo`. */
export function abierto(juego: Juego, g: Guardia, dir: number, largo: number): boolean {
  const p = g.o.position
  return (
    hastaPared(juego, p, CADERA, dir, largo, PARED.guardias) === Infinity &&
    pisable(juego, p.x + Math.sin(dir * ANG) * largo, p.y - g.altCtrl, p.z + Math.cos(dir * ANG) * largo)
  )
}

// ---------------------------------------------------------------- who is there

/** Somebody stands within `r` of a point, or walks there, too, with `andando`. */
export function ocupado(juego: Juego, p: Vector3, r: number, salvo: Guardia, andando: boolean): boolean {
  const { vivos } = juego
  for (let i = 0; i < vivos.length; i++) {
    const otro = vivos[i]
    if (otro === salvo || (!andando && otro.vel > 0) || !deCuerpo(otro)) continue
    const q = otro.o.position
    if (Math.hypot(q.x - p.x, q.z - p.z) < r && mismoPiso(p, q)) return true
  }
  return false
}

/** Somebody would land on somebody else. */
export const hayAlguien = (juego: Juego, p: Vector3, quien: Guardia): boolean =>
  ocupado(juego, p, LLEGADA, quien, true)

/** Puts somebody into the middle of a zone, on the floor there. */
export function posar(juego: Juego, g: Guardia, { x, y, z }: Vector3): void {
  g.o.position.set(x, juego.alturaPiso(x, z, y + 1) ?? y + 1, z)
  g.dirZona = juego.direccion(g.o.position)
}

// ---------------------------------------------------------------- each his own corner

/** How far from the same point guards search, and from walls; m. */
const ABANICO = 2.8
const DE_PARED = 0.5
/** Eighths of a turn are tried one after the other, from another one each time. */
const OCTAVO = 512
const CAMBIA = 128

const rincon = new Vector3()
const mejorRincon = new Vector3()

/** Moves a point that several guards run to, so that each has his own corner of it; it stays in its zone. */
export function repartir(juego: Juego, g: Guardia, p: Vector3): void {
  const zona = juego.zonas[juego.zonaDe(p)]
  if (!zona) return
  let mejor = aSolas(juego, g, mejorRincon.copy(p))
  const primera = g.rank + Math.floor(juego.gvTime / CAMBIA) * 3
  for (let k = 0; k < 8; k++) {
    const dir = ((primera + k) * OCTAVO) & 4095
    const sen = Math.sin(dir * ANG)
    const cos = Math.cos(dir * ANG)
    const pared = hastaPared(juego, p, CADERA, dir, ABANICO + DE_PARED, PARED.guardias)
    const r = Math.min(ABANICO, pared - DE_PARED)
    rincon.set(
      limitar(p.x + sen * r, zona.p.x - zona.w, zona.p.x + zona.w),
      p.y,
      limitar(p.z + cos * r, zona.p.z - zona.h, zona.p.z + zona.h),
    )
    const solo = aSolas(juego, g, rincon)
    if (r <= 0 || solo <= mejor + 0.1 || !pisable(juego, rincon.x, p.y, rincon.z)) continue
    mejor = solo
    mejorRincon.copy(rincon)
  }
  p.copy(mejorRincon)
}

/** How far a place is from those where the others search, m. */
function aSolas({ vivos }: Juego, g: Guardia, p: Vector3): number {
  let cerca = ABANICO
  for (const otro of vivos) {
    if (otro === g || otro.think.t1 !== 2) continue
    const q = otro.think.objetivo
    cerca = Math.min(cerca, Math.hypot(q.x - p.x, q.z - p.z))
  }
  return cerca
}

/** A wall right before the muzzle, one too near to be looked at, and what is worth a look; m. */
const NARIZ = 1.3
const ABURRE = 2
const LEJOS = 4

const vista = (juego: Juego, g: Guardia, dir: number): number =>
  hastaPared(juego, g.o.position, OJO, dir, LEJOS, PARED.vista)

/** A wall stands between him and what he wants to aim at, right before the muzzle. */
export const tapado = (juego: Juego, g: Guardia, dir: number): boolean => vista(juego, g, dir) < NARIZ

/** Where somebody who begins to look around turns to: away from a wall before him. */
export function despejado(juego: Juego, g: Guardia): number {
  let mejor = g.turn
  let lejos = vista(juego, g, mejor)
  if (lejos > ABURRE) return mejor
  for (let k = 1; k < 8 && lejos < LEJOS; k++) {
    const dir = (g.turn + (k % 2 ? k + 1 : -k) * (OCTAVO / 2)) & 4095
    const v = vista(juego, g, dir)
    if (v <= lejos) continue
    lejos = v
    mejor = dir
  }
  return mejor
}
