// Bullets between characters and everybody else. Those of the player's side fly here; those of the enemy's side are
// handed to the rules, which hit the player with them. Lengths in mm.
import { Box3, type Object3D, Ray, Vector3 } from 'three'
import { PARED } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { esBlanco } from '../jefes'
import type { Guardia } from '../juego'
import type { Personaje } from './personaje'
import type { Sistema } from './sistema'

/** 1: the player's side, 2: the enemy's. */
export type LadoBala = 1 | 2

export interface BalaPersonaje {
  pos: Vector3
  dir: Vector3
  /** mm a tick. */
  vel: number
  largo: number
  daño: number
  lado: LadoBala
  recorrido: number
  de: Personaje | null
  /** Way to the first wall; `largo` without one. */
  hitDist: number
  hitPos: Vector3 | null
  mesh: Object3D | null
}

export type OpcionesBala = Partial<Pick<BalaPersonaje, 'vel' | 'largo' | 'daño' | 'lado' | 'de'>>

/** Reach of the rules' own bullets, m. */
const ALCANCE = 10

export function nuevaBala(
  sis: Sistema,
  origen: Vector3,
  hacia: Vector3,
  { vel = 750, largo = 10000, daño = 64, lado = 1, de = null }: OpcionesBala = {},
): BalaPersonaje | null {
  const { J } = sis
  const dir = hacia.clone().normalize()
  const p = origen.clone().multiplyScalar(MM)
  const mesh = J.ctx.balaVisual?.(p, dir) ?? null
  if (lado === 2) {
    J.balas.push({ p, d: dir, v: vel * MM, recorrido: 0, alcance: ALCANCE, daño, pared: true, mesh })
    return null
  }
  const pared = J.muros.rayo(p.x, p.y, p.z, dir.x, dir.y, dir.z, largo * MM, PARED.vista) / MM
  const hay = pared !== Infinity
  const pos = origen.clone()
  const bala: BalaPersonaje = {
    ...{ pos, dir, vel, largo, daño, lado, recorrido: 0, de, mesh },
    hitDist: hay ? pared : largo,
    hitPos: hay ? pos.clone().addScaledVector(dir, pared) : null,
  }
  sis.balas.push(bala)
  return bala
}

export function soltarBalas(sis: Sistema): void {
  for (const b of sis.balas) b.mesh?.removeFromParent()
  sis.balas.length = 0
}

// ---------------------------------------------------------------- the player's side

/** The character for whom the rules' record stands. */
export function personajeDe({ personajes }: Sistema, g: Guardia | null): Personaje | null {
  if (!g || !esBlanco(g)) return null
  for (const p of personajes) if (p === g.__jefe) return p
  return null
}

const enemigo = (sis: Sistema, g: Guardia): boolean =>
  g.accion !== 'muerto' && personajeDe(sis, g)?.lado !== 'jugador'

/** Whom a bullet of the player's side may hit: a new list. */
export const blancosJugador = (sis: Sistema, excluir: Guardia | null = null): Guardia[] =>
  sis.J.activos().filter(g => g !== excluir && enemigo(sis, g))

/** A body as a cylinder: radius, height standing and lying; m. */
const CUERPO = { radio: 0.33, alto: 1.85, tendido: 0.5 } as const
const TENDIDO: ReadonlySet<string> = new Set(['piso', 'cae', 'soltado'])

const a = new Vector3()
const s = new Vector3()
const fin = new Vector3()

/** How far along the segment from `a` by `s` it passes through him, 0..1; Infinity when it misses. */
function cruce({ o: { position: q }, accion }: Guardia): number {
  const plano = s.x * s.x + s.z * s.z || 1e-9
  const t = Math.min(1, Math.max(0, ((q.x - a.x) * s.x + (q.z - a.z) * s.z) / plano))
  if (Math.hypot(a.x + s.x * t - q.x, a.z + s.z * t - q.z) > CUERPO.radio) return Infinity
  const alto = a.y + s.y * t - q.y
  return alto >= 0 && alto <= (TENDIDO.has(accion) ? CUERPO.tendido : CUERPO.alto) ? t : Infinity
}

export function balasCuadro(sis: Sistema): void {
  const { balas } = sis
  // What somebody fires because he was hit flies from the next tick on.
  let n = balas.length
  if (!n) return
  const blancos = sis.J.activos()
  for (let i = 0; i < Math.min(n, balas.length); ) {
    const b = balas[i]
    if (vuela(sis, b, blancos)) {
      i++
      continue
    }
    b.mesh?.removeFromParent()
    const donde = balas.indexOf(b)
    if (donde >= 0) balas.splice(donde, 1)
    n--
  }
}

/** One tick of a bullet; false when it ends. */
function vuela(sis: Sistema, b: BalaPersonaje, blancos: readonly Guardia[]): boolean {
  b.recorrido += b.vel
  const choca = b.recorrido > b.hitDist
  if (choca && b.hitPos) fin.copy(b.hitPos)
  else fin.copy(b.pos).addScaledVector(b.dir, b.vel)
  a.copy(b.pos).multiplyScalar(MM)
  s.copy(fin).multiplyScalar(MM).sub(a)

  let quien: Guardia | null = null
  let cerca = Infinity
  for (const g of blancos) {
    if (!enemigo(sis, g) || (b.de && personajeDe(sis, g) === b.de)) continue
    const t = cruce(g)
    if (t >= cerca) continue
    cerca = t
    quien = g
  }
  if (quien) {
    sis.J.dañar(quien, b.daño, 1)
    sis.log('bala pega', { daño: b.daño })
    return false
  }
  b.pos.copy(fin)
  if (b.mesh) {
    b.mesh.position.copy(fin).multiplyScalar(MM)
    b.mesh.lookAt(a.copy(b.mesh.position).add(b.dir))
  }
  if (!choca && b.recorrido < b.largo) return true
  if (b.hitPos) sis.mgr.chispa(b.hitPos.clone().multiplyScalar(MM), 0.25, 3)
  return false
}

// ---------------------------------------------------------------- soldiers' bullets

const caja = new Box3()
const rayo = new Ray()
const punto = new Vector3()
/** Rounding of the way of one tick, m. */
const PELO = 1e-6

/** Runs after the rules, which have moved their bullets already. */
export function balasEnemigas(sis: Sistema): void {
  const { balas } = sis.J
  if (!balas.length || !sis.personajes.some(expuesto)) return
  for (let i = 0; i < balas.length; ) {
    const b = balas[i]
    rayo.direction.copy(b.d)
    rayo.origin.copy(b.p).addScaledVector(b.d, -b.v)
    const quien = sis.personajes.find(p => expuesto(p) && alcanza(p, b.v))
    if (!quien) {
      i++
      continue
    }
    b.mesh?.removeFromParent()
    balas.splice(i, 1)
    quien.golpeEnemigo({ daño: b.daño, pos: punto.clone() })
  }
}

const expuesto = (p: Personaje): boolean => p.vivo && p.listo && p.lado === 'jugador' && p.blancoEnemigo

/** Leaves in `punto` where the bullet meets his box within this tick's way. */
function alcanza(p: Personaje, v: number): boolean {
  const c = p.cajaBlanco()
  if (!c) return false
  caja.min.copy(c.min)
  caja.max.copy(c.max)
  return rayo.intersectBox(caja, punto) !== null && punto.distanceTo(rayo.origin) <= v + PELO
}
