// Bullets that fly straight at the player. Unlike those of the manager they may pass through walls, be as large as
// a barrel, or hurt like a blast.
import { type Object3D, Vector3 } from 'three'
import { MM } from '../../comun/unidades'
import { alcanzaOrvek } from '../caja_orvek'
import type { Apoyo, XYZ } from './apoyo'

/** Lengths in mm. */
export interface OpcionesBala {
  origen: XYZ
  /** Of any length. */
  dir: XYZ
  /** Life points. */
  daño: number
  /** The longest flight, and the way of one step. */
  largo: number
  vel: number
  tam?: number
  /** Walls and floors stop it. */
  hzd?: boolean
  /** It leaves a spark on the wall. */
  chispa?: boolean
  blast?: boolean
}

export interface BalaRecta {
  pos: Vector3
  /** Way of one step. */
  step: Vector3
  vel: number
  /** Way behind it. */
  dist: number
  hitDist: number
  hitPos: Vector3
  hit: boolean
  daño: number
  tam: number
  chispa: boolean
  blast: boolean
  mesh: Object3D | null
}

const TAM = 30
const CHISPA = { escala: 0.3, pasos: 4 } as const

export function bala(a: Apoyo, op: OpcionesBala): BalaRecta {
  const { largo, vel, hzd = true } = op
  const pos = new Vector3().copy(op.origen)
  const dir = new Vector3().copy(op.dir).normalize()
  const golpe = hzd ? a.mgr.pared(pos, dir, largo, -1, 0) : null
  const b: BalaRecta = {
    pos,
    step: dir.clone().multiplyScalar(vel),
    vel,
    dist: 0,
    hitDist: golpe?.dist ?? largo,
    hitPos: golpe ? golpe.punto.clone() : pos.clone().addScaledVector(dir, largo),
    hit: golpe !== null,
    daño: op.daño,
    tam: op.tam ?? TAM,
    chispa: op.chispa ?? true,
    blast: op.blast ?? false,
    mesh: a.J.ctx.balaVisual?.(pos.clone().multiplyScalar(MM), dir) ?? null,
  }
  a.balas.push(b)
  return b
}

export function cuadroBalas(a: Apoyo): void {
  for (let i = 0; i < a.balas.length; ) {
    const b = a.balas[i]
    if (vuela(a, b)) i++
    else {
      b.mesh?.removeFromParent()
      a.balas.splice(i, 1)
    }
  }
}

const desde = new Vector3()
const dir = new Vector3()
const punto = new Vector3()

/** One step; false when it ends. */
function vuela(a: Apoyo, b: BalaRecta): boolean {
  b.dist += b.vel
  const llega = b.dist > b.hitDist
  desde.copy(b.pos).multiplyScalar(MM)
  if (llega) b.pos.copy(b.hitPos)
  else b.pos.add(b.step)
  b.mesh?.position.copy(b.pos).multiplyScalar(MM)
  if (daEnOrvek(a, b)) {
    a.dañarOrvek(b.daño, b.blast ? 'blast' : 'bala')
    return false
  }
  if (llega && b.hit && b.chispa)
    a.mgr.chispa(punto.copy(b.hitPos).multiplyScalar(MM), CHISPA.escala, CHISPA.pasos)
  return !llega
}

/** On its way from `desde` to where it is now. */
function daEnOrvek(a: Apoyo, b: BalaRecta): boolean {
  if (!a.orvekVivo() || a.orvekInvencible()) return false
  const largo = dir.copy(b.pos).multiplyScalar(MM).sub(desde).length()
  return largo > 0 && alcanzaOrvek(a.J, desde, dir.divideScalar(largo), largo, punto, (b.tam / 2) * MM)
}
