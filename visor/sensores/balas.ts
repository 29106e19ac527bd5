// What flies out of devices: bullets of gun cameras and the shrapnel of mines. Their walls are asked once, when they
// start; then each tick tests one stretch of their way against the boxes of people.
import { BoxGeometry, Mesh, MeshBasicMaterial, Vector3 } from 'three'
import { DURA_EXPLOSION, RUIDO } from '../comun/ruidos'
import { MM } from '../comun/unidades'
import { MODO } from '../juego'
import { randS, randU, rotYXZ, segmentoCaja } from './angulos'
import { MASCARA, SE } from './constantes'
import { propio } from './efectos'
import type { Sensores } from './sensores'
import type { Bala, Esquirla } from './tipos'

/** A bullet that flew this far has left the stage: nobody sees it end, whatever range its gun was given. */
const SIN_FIN = 0xffff

const sig = new Vector3()
const o = new Vector3()

/** Something flies at a point of its way: who is hit first, the player or a guard? */
function alcanza(
  S: Sensores,
  desde: Vector3,
  hasta: Vector3,
  daño: number,
  modo: number,
  fuerza: Vector3 | null,
): boolean {
  const { sn } = S
  const pega = sn.visible && segmentoCaja(desde, hasta, sn.mov, sn.tam) >= 0
  if (pega && S.dañarOrvek(daño, modo, fuerza)) return true
  for (const g of S.guardias())
    if (segmentoCaja(desde, hasta, S.cajaGuardia(g), S.tamGuardia) >= 0) {
      S.ctx.juego?.dañar(g, daño, MODO.bala)
      return true
    }
  return false
}

// ---------------------------------------------------------------- bullets

export function bala(
  S: Sensores,
  desde: Vector3,
  dir: Vector3,
  daño: number,
  largo: number,
  vel: number,
): void {
  const visual = S.ctx.juego?.ctx.balaVisual
  const lejos = Math.min(largo, SIN_FIN)
  S.balas.push({
    p: desde.clone(),
    dir: dir.clone(),
    daño,
    hasta: S.rayo(desde, dir, lejos, MASCARA.ninguna) ?? lejos,
    d: 0,
    vel,
    mesh: visual?.(o.copy(desde).multiplyScalar(MM), dir) ?? null,
  })
}

export function balasCuadro(S: Sensores): void {
  const { balas } = S
  let n = 0
  for (const b of balas) {
    if (vuela(S, b)) balas[n++] = b
    else b.mesh?.removeFromParent()
  }
  balas.length = n
}

function vuela(S: Sensores, b: Bala): boolean {
  b.d += b.vel
  const llega = b.d >= b.hasta
  sig.copy(b.p).addScaledVector(b.dir, llega ? b.hasta - b.d + b.vel : b.vel)
  const pega = alcanza(S, b.p, sig, b.daño, MODO.bala, null)
  b.p.copy(sig)
  b.mesh?.position.copy(sig).multiplyScalar(MM)
  if (pega) return false
  if (!llega) return true
  if (b.hasta < SIN_FIN) {
    S.chispa(b.p)
    if (randU(4) === 0) S.son(SE.REBOTE, b.p)
  }
  return false
}

// ---------------------------------------------------------------- shrapnel

const PASO = 1500
const ALCANCE = 10000
/** The ray starts this far out, mm. */
const SALE = 200
const DAÑO = 256
/** Its push, as part of its speed. */
const EMPUJE = PASO / 32
/** Ticks for which a stopped piece is kept. */
const QUEDA = 3

const forma = new BoxGeometry(0.03, 0.03, 0.3)
const color = new MeshBasicMaterial({ color: 0xffe0a0 })
const giro = new Vector3()
const empuje = new Vector3()

/** Two pieces from a mine; `n` is how many more calls are due, 8 in the first. */
export function esquirlas(S: Sensores, pos: Vector3, dir: Vector3, n: number): void {
  rotYXZ(dir, o.set(SALE, SALE, SALE)).add(pos)
  o.x += randS(256)
  o.y += randS(128)
  if (n === 8) {
    S.son(SE.EXPLOSION, pos)
    S.ctx.juego?.setRuido(RUIDO.EXPLOSION, DURA_EXPLOSION, pos.clone().multiplyScalar(MM))
    S.explotar(o, 1.4)
  }
  for (let i = 0; i < 2; i++) lanzar(S, dir)
}

function lanzar(S: Sensores, dir: Vector3): void {
  const d = rotYXZ(giro.set(dir.x + randS(512), dir.y + randS(512), 0), new Vector3(0, 0, 1))
  const muro = S.rayo(sig.copy(o).addScaledVector(d, SALE), d, ALCANCE - SALE, MASCARA.esquirlas)
  const mesh = propio(new Mesh(forma, color))
  mesh.position.copy(o).multiplyScalar(MM)
  mesh.lookAt(sig.copy(mesh.position).add(d))
  S.grupo.add(mesh)
  S.esq.push({
    p: o.clone(),
    d,
    alcance: muro === null ? ALCANCE : muro + SALE,
    dist: 0,
    pega: muro === null ? 0 : 1,
    mesh,
    fin: 0,
  })
}

export function esquirlasCuadro(S: Sensores): void {
  const { esq } = S
  let n = 0
  for (const e of esq) {
    if (e.fin === 0) avanza(S, e)
    else if (++e.fin > QUEDA) {
      e.mesh.removeFromParent()
      continue
    }
    esq[n++] = e
  }
  esq.length = n
}

function avanza(S: Sensores, e: Esquirla): void {
  e.dist += PASO
  sig.copy(e.p).addScaledVector(e.d, e.dist >= e.alcance ? e.alcance - e.dist + PASO : PASO)
  const pega = alcanza(S, e.p, sig, DAÑO, MODO.derribo, empuje.copy(e.d).multiplyScalar(EMPUJE))
  e.p.copy(sig)
  e.mesh.position.copy(sig).multiplyScalar(MM)
  if (pega) {
    e.alcance = 0
    e.pega = 2
  }
  if (e.alcance > e.dist) return
  if (e.pega === 1 && randU(32) > 20) {
    S.chispa(e.p)
    S.son(SE.REBOTE_FUERTE, e.p)
  }
  e.fin = 1
  e.mesh.visible = false
}
