// Finding the way, and other things that every family's brain needs.
import type { Vector3 } from 'three'
import { MM } from '../comun/unidades'
import { direccionDe, MARCA, type Navegador, PIDE, sonido } from '../juego'
import type { Zako } from './soldado'
import { SIN_DIRECCION } from './tipos'

/** Steps in the same place until he plans anew. */
const ATASCADO = 300
const REPLANEA = 32
const JUNTO = 500
const SORPRESA = 20
const SE_SORPRESA = 83
/** Bit of `c3`: the way to the player is looked up again. */
const MIRA_CAMINO = 0x10

/** Each storey of a tower has its own ways: those of his. */
export function nav({ mgr: { torre }, mapaZ, g, J }: Zako): Navegador {
  if (torre) return torre.nav(g ? torre.seccionDe(Math.round(g.o.position.y / MM)) : undefined)
  return mapaZ?.nav ?? J
}

export const hacia = ({ g }: Zako, p: Vector3): number =>
  direccionDe(p.x - g!.o.position.x, p.z - g!.o.position.z)

export function objetivoJugador(z: Zako): void {
  const j = z.comandante?.jugador
  if (!j) return
  z.target.addr = j.addr
  z.target.map = j.map
  z.target.pos.copy(j.pos)
}

const seccion = (z: Zako) => z.mgr.torre?.seccion ?? 0

/**
 * Both bytes of an address hold the same zone when the place lies in just one: 5 gives 0x505. A
 * number without a zone, such as −1, leaves the old target standing.
 */
export function objetivoZona(z: Zako, n: number): void {
  const zona = z.nav().zonas[n]
  if (!zona) return
  z.target.addr = n | (n << 8)
  z.target.pos.copy(zona.p)
  z.target.map = seccion(z)
}

export function objetivoPunto(z: Zako, p: Vector3): void {
  const n = z.nav().zonaOCercana(p)
  z.target.addr = n < 0 ? SIN_DIRECCION : n | (n << 8)
  z.target.pos.copy(p)
  z.target.map = seccion(z)
}

/**
 * Gives the heading to the next point, or −1 when the target is less than 2 away, with the heading
 * already on the pad. The plan is kept until the target's address changes or the next zone is
 * reached. Since −1 comes only from a step that plans, callers must heed it at once.
 */
export function navegar(z: Zako): number {
  const n = z.nav()
  const { target, nextPos } = z
  const p = z.g!.o.position
  z.cur = n.direccion(p, z.cur)
  if (target.addr !== z.lastAddr || n.alcance(z.cur, z.nextAddr) <= 0) {
    z.lastAddr = target.addr
    if (n.alcance(z.cur, target.addr) < 2) {
      nextPos.copy(target.pos)
      z.nextAddr = target.addr
      z.g!.pad.dir = hacia(z, nextPos)
      return -1
    }
    const nx = n.navegarDir(z.cur, target.addr, p, false)
    nextPos.copy((n.zonas[nx] ?? n.zonas[target.addr & 0xff])?.p ?? target.pos)
    z.nextAddr = nx | (nx << 8)
  }
  return hacia(z, nextPos)
}

export function olvidarPlan(z: Zako): void {
  // No target has the address −1, so the next call of navegar must plan again.
  z.cur = SIN_DIRECCION
  z.lastAddr = -1
}

export function avanzar(z: Zako): boolean {
  const { pad } = z.g!
  let dir = navegar(z)
  if (dir < 0) return true
  // Here c3 counts steps within one address; a new address starts it again at 1, so only standing
  // still reaches the limit.
  if (z.cur !== z.c34) z.c3 = 1
  else if (++z.c3 > ATASCADO) {
    olvidarPlan(z)
    dir = navegar(z)
    z.c3 = 0
  }
  pad.dir = dir
  z.c34 = z.cur
  return false
}

export function avanzarSiempre(z: Zako): boolean {
  if (z.c3 % REPLANEA === 0) olvidarPlan(z)
  const dir = navegar(z)
  if (dir < 0) return true
  z.g!.pad.dir = dir
  z.c3++
  return false
}

/** 1 beside the player's last known place, 0 on the way, −1 when that is somewhere else altogether. */
export function cerca(z: Zako): -1 | 0 | 1 {
  objetivoJugador(z)
  if (z.target.map !== seccion(z)) return -1
  // directo counts c3 on the way, so the route is checked in steps 16 to 31, 48 to 63 and so on.
  if (z.c3 & MIRA_CAMINO) {
    const n = z.nav()
    z.cur = n.direccion(z.g!.o.position, SIN_DIRECCION)
    if (n.alcance(z.cur, z.target.addr) >= 2) return -1
  }
  return directo(z, JUNTO) ? 1 : 0
}

export function directo(z: Zako, r: number): boolean {
  const { position } = z.g!.o
  const dx = Math.round((z.target.pos.x - position.x) / MM)
  const dz = Math.round((z.target.pos.z - position.z) / MM)
  // A square, not a circle, and height is ignored: with r = 500, 499 on both axes still counts as
  // there.
  if (Math.abs(dx) < r && Math.abs(dz) < r) return true
  z.g!.pad.dir = direccionDe(dx, dz)
  z.c3++
  return false
}

/**
 * Needs c3 at 0 to show the mark and sound. It returns false for 20 steps with conBrillo and 21
 * without; a negative c3 ends it at once.
 */
export function marcaSorpresa(z: Zako, conBrillo: boolean): boolean {
  const g = z.g!
  if (z.c3 === 0) {
    z.J.ponerMarca(g, MARCA.ATIENDE)
    sonido(SE_SORPRESA, g.o.position)
  }
  const fin = z.c3 < 0 || z.c3 >= SORPRESA + (conBrillo ? 0 : 1)
  if (fin) return true
  if (conBrillo) g.pad.press |= PIDE.sorpresa
  z.c3++
  return false
}

/**
 * Actions do their opening step when c3 is 0, hence the reset. The route in cur and lastAddr
 * stays.
 */
export function reiniciarCerebro(z: Zako): void {
  z.t1 = z.t2 = z.t3 = z.c3 = 0
  // Who begins anew runs until his brain says otherwise.
  if (z.g) z.g.pad.mode = 1
}
