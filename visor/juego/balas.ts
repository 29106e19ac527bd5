// Guards' bullets and grenades: their flight, whom they hit, and the player's hit box.
import {
  Box3,
  Euler,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  Quaternion,
  Ray,
  SphereGeometry,
  Vector3,
} from 'three'
import { DURA_EXPLOSION, RUIDO } from '../comun/ruidos'
import { PARED } from '../comun/tipos_nivel'
import { ANG, GRAVEDAD, MM } from '../comun/unidades'
import { azar } from './angulos'
import { ALT_ORVEK, DAÑO_BALA, GRANADA_QUIETA, MODO } from './constantes'
import { hueso, huesoDe } from './huesos'
import type { Juego } from './juego'
import { sonido } from './sonido'
import type { Guardia } from './tipos'

/**
 * `d` has length 1, so `v` alone sets how far a step goes.
 */
export interface Bala {
  p: Vector3
  d: Vector3
  /** m a step. */
  v: number
  recorrido: number
  /**
   * The bullet ends on the step that takes it beyond this, before any hit is tested. At 0.75 a
   * step and a range of 10 the 13th step, at 9.75 m, is the last that can hit.
   */
  alcance: number
  daño: number
  /** Walls stop it. */
  pared: boolean
  mesh: Object3D | null
}

export interface GranadaE {
  p: Vector3
  /** m a step. */
  paso: Vector3
  /**
   * Steps left until it goes off.
   */
  espoleta: number
  /**
   * Touches of wall and floor together; they only decide whether another one is heard.
   */
  rebotes: number
  obj: Object3D
  guardia: Guardia
}

const VEL_BALA = 0.75
const ALCANCE = 10
const DIFICULTAD = 2
/** Muzzle in the frame of the gun hand. */
const BOCA = new Vector3(0.005, -0.5, 0.08)

/**
 * In this order the tilt about x acts first and the swing about z after it.
 */
const giro = new Euler(0, 0, 0, 'ZYX')

export function bala(juego: Juego, g: Guardia): void {
  const p = new Vector3()
  const d = new Vector3()
  const mano = hueso(g, 4)
  if (mano) {
    // The muzzle must come from the pose of this step, so the bone and its parents are brought up
    // to date first.
    mano.updateWorldMatrix(true, false)
    mano.localToWorld(p.copy(BOCA))
    giro.set((azar(32) - 16) * ANG, 0, azar(128) * ANG)
    d.set(0, -1, 0).applyEuler(giro).transformDirection(mano.matrixWorld)
  } else {
    p.copy(g.o.position).y += 1.2
    juego.puntoOrvek(d).sub(p).normalize()
    const largo = Math.hypot(d.x, d.z)
    // A level axis across the line of fire, so that the scatter of about 1.4° goes up and down
    // only. A vertical shot has no such axis and takes x.
    const eje = largo > 0 ? punto.set(-d.z / largo, 0, d.x / largo) : punto.set(1, 0, 0)
    d.applyAxisAngle(eje, (azar(32) - 16) * ANG)
  }
  // On one step count in four, when the low two bits of `gvTime` are 0, the bullet passes through
  // walls. A difficulty that is missing or has no entry falls back to `DIFICULTAD`.
  juego.balas.push({
    p,
    d,
    v: VEL_BALA,
    recorrido: 0,
    alcance: ALCANCE * g.escala,
    daño: DAÑO_BALA[juego.ctx.dificultad?.() ?? DIFICULTAD] ?? DAÑO_BALA[DIFICULTAD],
    pared: (juego.gvTime & 3) !== 0,
    mesh: juego.ctx.balaVisual?.(p, d) ?? null,
  })
  sonido('tiro', g.o.position)
}

const caja = new Box3()
const rayo = new Ray()
const punto = new Vector3()

export function balasCuadro(juego: Juego, pies: Vector3): void {
  const { balas } = juego
  if (!balas.length) return
  const { cadera } = juego.alturasOrvek()
  // Half the height of the box, which is centred on the hip. Standing, with the hip at 1.016, it
  // reaches from 0.316 to 1.716 above the feet.
  const medio = Math.min(0.7, Math.max(0.5, cadera))
  caja.min.set(pies.x - 0.3, pies.y + cadera - medio, pies.z - 0.3)
  caja.max.set(pies.x + 0.3, pies.y + cadera + medio, pies.z + 0.3)
  // `i` moves on only past a bullet that stays, as `splice` brings the next one to the same place.
  for (let i = 0; i < balas.length; ) {
    const b = balas[i]
    if (vuela(juego, b)) {
      b.mesh?.position.copy(b.p)
      i++
    } else {
      b.mesh?.removeFromParent()
      balas.splice(i, 1)
    }
  }
}

/** One step of a bullet; false when it ends. */
function vuela(juego: Juego, b: Bala): boolean {
  const desde = rayo.origin.copy(b.p)
  b.p.addScaledVector(b.d, b.v)
  b.recorrido += b.v
  if (b.recorrido > b.alcance) return false
  if (b.pared && !juego.libre(desde, b.p)) {
    sonido('impacto', b.p)
    return false
  }
  // Nobody to hit, but the bullet still flies on until a wall or its range ends it.
  if (juego.ctx.vuelo() || juego.muerto) return true
  rayo.direction.copy(b.d)
  // From inside the box the ray would give the point where it leaves, so a bullet that starts
  // there hits where it is.
  const da = caja.containsPoint(desde) ? punto.copy(desde) : rayo.intersectBox(caja, punto)
  // The ray has no end, so a hit counts only within this step. When `dañoOrvek` refuses the
  // damage, the bullet goes on.
  return !(da && da.distanceTo(desde) <= b.v && juego.dañoOrvek(b.daño, MODO.bala, null, da))
}

// ---------------------------------------------------------------- the player's heights

const alturas = { cadera: 0, cabeza: 0 }
const CADERA = [1.016, 0.55, 0.136]
const CABEZA = [1.62, 1, 0.3]

/** The answer is reused: read it at once. */
export function alturasOrvek(juego: Juego): { cadera: number; cabeza: number } {
  const { y } = juego.ctx.rig.position
  const cuerpo = juego.ctx.cuerpo?.()
  const h0 = cuerpo?.parent ? huesoDe(cuerpo, 0) : null
  const h6 = cuerpo?.parent ? huesoDe(cuerpo, 6) : null
  const k = juego.postura()
  // The hip is measured from the feet, but the head below is a height in the world. Without an
  // attached body both come from the tables by posture.
  alturas.cadera = h0 ? Math.max(0, h0.getWorldPosition(punto).y - y) : (CADERA[k] ?? CADERA[0])
  alturas.cabeza = h6 ? h6.getWorldPosition(punto).y : y + (CABEZA[k] ?? CABEZA[0])
  return alturas
}

// ---------------------------------------------------------------- grenades

const ESPOLETA = 120
const SE = { rebote: 43, explosion: 41 } as const
/** Bits of the trigger word. */
const EN_MANO = 1
const ALTA = 2
/**
 * Either of two bits throws, and one of them is `ALTA`: with the grenade in hand, 3 is a high
 * throw and 5 a low one.
 */
const TIRA = 6
/** Distance that a grenade keeps from walls and floor. */
const RADIO = 0.1
const REBOTES_OIDOS = 3

const formaGranada = new SphereGeometry(0.05, 8, 6)
const colorGranada = new MeshBasicMaterial({ color: 0x3a4a2a })

export function objGranada(juego: Juego): Object3D {
  const o = juego.modeloArma?.('granada') ?? new Mesh(formaGranada, colorGranada)
  o.userData.propio = true
  o.userData.sinColision = true
  juego.ctx.mundo.add(o)
  return o
}

export function nuevaGranadaMano(juego: Juego, g: Guardia): void {
  juego.soltarGranadaMano(g)
  // The target is where the player is now, in millimetres; it doesn't follow him afterwards.
  const { x, z } = juego.ctx.rig.position
  const obj = juego.objGranada()
  obj.visible = false
  g.granadaMano = { timer: ESPOLETA, objetivo: { x: x / MM, z: z / MM }, obj }
}

export function soltarGranadaMano(_juego: Juego, g: Guardia): void {
  g.granadaMano?.obj.removeFromParent()
  g.granadaMano = null
}

export function manoGuardia(g: Guardia, p: Vector3): Vector3 {
  const mano = hueso(g, 9)
  if (mano) return mano.getWorldPosition(p)
  p.copy(g.o.position).y += 1.3
  return p
}

/**
 * The fuse burns only while the grenade shows, and hiding it winds the fuse back to full. If it
 * runs out in the hand, the blast hits guards as well. After a throw the same entry serves for the
 * next one.
 */
export function cuadroGranadaMano(juego: Juego, g: Guardia, gatillo: number): void {
  const m = g.granadaMano
  if (!m) return
  m.obj.visible = (gatillo & EN_MANO) !== 0
  juego.manoGuardia(g, m.obj.position)
  hueso(g, 9)?.getWorldQuaternion(m.obj.quaternion)
  if (!m.obj.visible) {
    m.timer = ESPOLETA
    return
  }
  if (--m.timer <= 0) {
    m.timer = ESPOLETA
    juego.explosionGranada(m.obj.position, true)
  } else if (gatillo & TIRA) {
    lanzar(juego, g, m.obj.position, m.timer, m.objetivo, (gatillo & ALTA) !== 0)
    m.timer = ESPOLETA
  }
}

function lanzar(
  juego: Juego,
  g: Guardia,
  mano: Vector3,
  espoleta: number,
  objetivo: { x: number; z: number },
  alta: boolean,
): void {
  // In millimetres. For a target 8 m away the low throw goes 1000 a step and the high one 500, so
  // level flight would cover the distance in 8 or 16 steps.
  const lejos = Math.hypot(objetivo.x - g.o.position.x / MM, objetivo.z - g.o.position.z / MM)
  // The high throw flies twice as long.
  const v = Math.trunc(Math.trunc(lejos / (alta ? 2 : 1)) / 8) * MM
  const obj = juego.objGranada()
  obj.position.copy(mano)
  // The guard's facing gives the direction; the target gives only the speed. The fuse goes on from
  // what was left in the hand.
  juego.granadasE.push({
    p: mano.clone(),
    paso: new Vector3(Math.sin(g.rot * ANG) * v, alta ? 0.08 : 0.02, Math.cos(g.rot * ANG) * v),
    espoleta,
    rebotes: 0,
    obj,
    guardia: g,
  })
}

const EJE_X = new Vector3(1, 0, 0)
const rodar = new Quaternion().setFromAxisAngle(EJE_X, 0.3)

export function cuadroGranadas(juego: Juego): void {
  const { granadasE } = juego
  for (let i = 0; i < granadasE.length; ) {
    const e = granadasE[i]
    mover(juego, e)
    e.obj.position.copy(e.p)
    e.obj.quaternion.multiply(rodar)
    if (--e.espoleta > 0) {
      i++
      continue
    }
    e.obj.removeFromParent()
    granadasE.splice(i, 1)
    // A thrown grenade hurts only the player and raises no noise for the guards.
    juego.explosionGranada(e.p, false)
  }
}

/**
 * Shared scratch vectors: `mover` and `explosionGranada` both overwrite `d`, so nothing in it
 * lasts beyond a call.
 */
const d = new Vector3()
const n = new Vector3()

function mover(juego: Juego, e: GranadaE): void {
  const { p, paso } = e
  const largo = paso.length()
  const movia = largo > 0
  if (movia) {
    d.copy(paso).divideScalar(largo)
    // The ray reaches `RADIO` beyond the step, so that the grenade turns back before it sinks into
    // the wall.
    const t = juego.muros.rayo(p.x, p.y, p.z, d.x, d.y, d.z, largo + RADIO, PARED.jugador)
    if (t === Infinity) p.add(paso)
    else {
      const { a, b } = juego.segs[juego.muros.tocado]
      n.set(a.z - b.z, 0, b.x - a.x).normalize()
      // The normal has to point to the side the grenade came from, or the offset below would put
      // it behind the wall.
      if (n.dot(paso) > 0) n.negate()
      // Walls are upright and change only the level part of the motion, so the height goes on as
      // if nothing were hit.
      const y = p.y + paso.y
      p.addScaledVector(d, t).addScaledVector(n, RADIO).y = y
      paso.reflect(n)
      frenar(e)
    }
  }
  const piso = juego.alturaPiso(p.x, p.z, p.y + 0.3)
  // No floor, still above it, or rising: it is in the air. The last case lets a bounce leave the
  // floor.
  if (piso === null || p.y > piso + RADIO || paso.y > 0) {
    paso.y -= GRAVEDAD
    return
  }
  p.y = piso + RADIO
  if (!movia) return
  // A fall of 0.16 a step comes back as a rise of 0.02. Once the rise is below `GRANADA_QUIETA`,
  // the grenade lies still.
  paso.y /= -8
  frenar(e)
  if (paso.y < GRANADA_QUIETA) paso.set(0, 0, 0)
}

function frenar(e: GranadaE): void {
  e.paso.x /= 4
  e.paso.z /= 4
  if (++e.rebotes < REBOTES_OIDOS) sonido(SE.rebote, e.p)
}

// ---------------------------------------------------------------- blasts

const ONDA = 128
/** By how many of the two blasts reach: faint taken, and push in mm a step. */
const DESMAYO = [0, 3, 8] as const
const EMPUJE = [0, 50, 100] as const

/** How many of the blasts at `p` reach a body `alto` tall that stands at `pies`. */
function ondas(p: Vector3, pies: Vector3, alto: number): 0 | 1 | 2 {
  // The largest gap along one axis, not the straight distance, to a body 0.6 m wide. A blast 1.2 m
  // to the side leaves 0.9 and counts as 2; at 2 m it leaves 1.7 and counts as 1.
  const lejos = Math.max(
    Math.abs(p.x - pies.x) - 0.3,
    Math.abs(p.z - pies.z) - 0.3,
    Math.abs(p.y - pies.y - alto / 2) - alto / 2,
  )
  return lejos <= 1 ? 2 : lejos <= 2 ? 1 : 0
}

export function explosionGranada(juego: Juego, p: Vector3, todos: boolean): void {
  sonido(SE.explosion, p)
  juego.alExplosionVisual?.(p)
  if (todos) {
    juego.setRuido(RUIDO.EXPLOSION, DURA_EXPLOSION, p)
    for (const g of juego.activos()) {
      const k = g.accion === 'muerto' || g.accion === 'cuelloRoto' ? 0 : ondas(p, g.o.position, 1.8)
      if (!k) continue
      juego.dañar(g, ONDA * k, MODO.bala)
      // Only those who survive the damage can faint from it.
      if (g.vital > 0) juego.dañar(g, DESMAYO[k], MODO.patada)
    }
  }
  if (juego.muerto || juego.ctx.vuelo()) return
  const pies = juego.ctx.rig.position
  const k = ondas(p, pies, (ALT_ORVEK[juego.postura()] ?? ALT_ORVEK[0]) * MM)
  if (!k) return
  d.subVectors(pies, p).setY(0)
  // Right on top of the blast there is no way out to take, and a zero vector can't be given a
  // length, so the push goes along +z.
  if (d.lengthSq() < 1e-9) d.set(0, 0, 1)
  if (juego.dañoOrvek(ONDA * k, MODO.derribo, d.setLength(EMPUJE[k]))) juego.ov.causa = 'explosion'
}

/** Bullets, flying grenades and those in hand leave the stage. */
export function quitarBalas(juego: Juego): void {
  for (const b of juego.balas) b.mesh?.removeFromParent()
  for (const e of juego.granadasE) e.obj.removeFromParent()
  for (const g of juego.ctx.guardias) juego.soltarGranadaMano(g)
  // Emptied in place, so whoever holds these lists sees them empty too.
  juego.balas.length = 0
  juego.granadasE.length = 0
}
