// A soldier's body: turning, walking, floors and walls, and what he does beyond a guard's own actions.
import { Vector3 } from 'three'
import { HUESO } from '../comun/huesos'
import { alturaEn } from '../comun/suelos'
import { PARED } from '../comun/tipos_nivel'
import { ANG, MM } from '../comun/unidades'
import {
  A,
  azar,
  BIT_GUARDIAS,
  direccionDe,
  girar,
  type Muros,
  PIDE,
  pisada,
  sonido,
  sonidoPaso,
} from '../juego'
import type { Zako } from './soldado'
import { CLIP, OJO, PIDE_ZAKO } from './tipos'

/**
 * Moves a soldier one step and runs two actions of his own, a sweep of fire and a grenade throw.
 * `mover` turns him, advances him, pushes him out of walls and settles his height. `cuerpo` reads
 * the pad and either hands the step to the rules or continues his own action, which `accion` names
 * and `tAccion` counts. Floors and walls come from the tower, his own map or the rules, in that
 * order.
 */
const RADIO = 0.25
const RADIO_ANCHO = 0.45
const PASO = 50
const CORRER = 100

// ---------------------------------------------------------------- walking

export function mover(z: Zako): void {
  const g = z.g!
  const p = g.o.position
  girar(g)
  if (g.vel > 0) {
    p.x += Math.sin(g.rot * ANG) * g.vel
    p.z += Math.cos(g.rot * ANG) * g.vel
    pasos(z)
  }
  const preso = g.accion === 'agarrado'
  if (!preso) {
    z.J.apartar(g)
    z.chocar(p, g.rSphere > 0 ? RADIO_ANCHO : RADIO)
  }
  const h = z.piso(p)
  // Half the gap goes each step, so 0.2 m leaves 0.1, then 0.05; under 0.00001 he snaps to the
  // floor, which ends the halving.
  if (h !== null) p.y = Math.abs(h - p.y) < 1e-5 ? h : (p.y + h) / 2
  else if (!preso) p.y -= 0.05
}

export function piso({ J, mgr: { torre }, mapaZ }: Zako, { x, y, z }: Vector3): number | null {
  if (torre) return alturaEn(torre.suelo, x, z, y)
  if (mapaZ?.propio) return alturaEn(mapaZ.suelo, x, z, y)
  return J.alturaPiso(x, z, y)
}

/** The walls around him: a tower's, a map's of its own, or those of the rules. */
const murosDe = ({ J, mgr: { torre }, mapaZ }: Zako): Muros =>
  torre?.muros ?? (mapaZ?.propio ? mapaZ.muros : J.muros)

export function chocar(z: Zako, p: Vector3, r: number): void {
  const muros = murosDe(z)
  if (muros === z.J.muros) z.J.chocar(p, r, BIT_GUARDIAS)
  else muros.empujar(p, r, BIT_GUARDIAS)
}

const CODO = 0.3
const RODILLA = 0.5
const DESNIVEL = 0.3

/** He can walk straight to a place: level floor, and room for his shoulders. */
export function despejado(z: Zako, a: Vector3): boolean {
  const p = z.g!.o.position
  const dx = a.x - p.x
  const dz = a.z - p.z
  const d = Math.hypot(dx, dz)
  if (Math.abs(a.y - p.y) > DESNIVEL) return false
  if (d < CODO) return true
  const muros = murosDe(z)
  const sen = dx / d
  const cos = dz / d
  // Runs twice, at -0.3 and 0.3, shifting the ray sideways along (cos, -sen); a single ray down
  // the middle would miss a corner that catches a shoulder.
  for (let lado = -CODO; lado <= CODO; lado += 2 * CODO) {
    const x = p.x + cos * lado
    const y = p.y + RODILLA
    if (muros.rayo(x, y, p.z - sen * lado, sen, 0, cos, d, PARED.guardias) !== Infinity) return false
  }
  // For 1.2 m it probes at 0.5 and 1.0. Each height is compared with where he stands, not with the
  // last probe, so a long gentle ramp fails too.
  for (let t = 0.5; t < d; t += 0.5) {
    const h = z.piso(paso.set(p.x + sen * t, p.y, p.z + cos * t))
    if (h === null || Math.abs(h - p.y) > DESNIVEL) return false
  }
  return true
}
const paso = new Vector3()

const SUBE = 31
const BAJA = 23
/** A step this much higher or lower is one on stairs, mm. */
const PELDAÑO = 50

export function pasos(z: Zako): void {
  const g = z.g!
  const pie = pisada(g)
  if (!pie) return
  let se = sonidoPaso(Math.max(0, z.indice), pie)
  const y = Math.round(g.o.position.y / MM)
  if (z.familia?.pasosEscalera) {
    if (y > z.yPaso + PELDAÑO) se += SUBE
    else if (y < z.yPaso - PELDAÑO) se += BAJA
  }
  z.yPaso = y
  sonido(se, g.o.position)
}

// ---------------------------------------------------------------- one step after the brain

const UNA_VEZ = { loop: false, fundido: 0 } as const

export function cuerpo(z: Zako): void {
  const { J } = z
  const g = z.g!
  // A blow ends what he was about.
  if (z.accion && g.accion !== 'apunta') z.accion = null
  // Both start from aiming only, and the sweep wins if both bits are set. Step 0 of the action
  // runs in this same call.
  if (!z.accion && g.accion === 'apunta') {
    if (g.pad.press & PIDE_ZAKO.barrido) empezar(z, 'barrido', CLIP.barrido)
    else if (g.pad.press & PIDE.granada) empezar(z, 'granada', A.GRANADA)
  }
  if (z.accion === 'barrido') z.barrido()
  else if (z.accion === 'granada') z.lanzarGranada()
  else {
    if (z.familia?.cadera && g.pad.press & PIDE_ZAKO.cadera) g.pad.press |= PIDE.disparar
    // The rules would throw the guards' own grenade.
    g.pad.press &= ~PIDE.granada
    // Radar and screen read a guard's mood from the layer of his mind.
    g.think.t1 = z.alerta === 255 ? 1 : z.humor
    J.actuar(g)
    if (g.accion === 'apunta') {
      // Only the fixed aim alone counts as crouching; with both bits set he stands.
      const agachado = (g.pad.press & (PIDE.apuntar | PIDE.apuntarFijo)) === PIDE.apuntarFijo
      if (g.tAcc === 0 && agachado) J.ponerClip(g, CLIP.apuntaAgachado)
      if (g.pad.dir >= 0) g.turn = g.pad.dir
    } else if (g.accion === 'camina') g.vel = velocidad(z) * MM
  }
  if (g.vision.len > 0) g.vision.len = OJO
}

const velocidad = ({ g, def, indice }: Zako): number =>
  g!.clipIdx === A.CORRER ? (def.correr?.[indice & 1] ?? CORRER) : PASO

function empezar(z: Zako, accion: 'barrido' | 'granada', clip: number): void {
  const g = z.g!
  z.accion = accion
  z.tAccion = 0
  g.vel = 0
  g.balaPendiente = false
  z.J.ponerClip(g, clip, UNA_VEZ)
}

/** Back to the rifle at the shoulder. */
function acabar(z: Zako): void {
  const g = z.g!
  z.accion = null
  z.J.cambiar(g, 'apunta', A.APUNTAR)
  g.tAcc = 1
}

// ---------------------------------------------------------------- sweeping fire

const GIRO: Record<number, number | undefined> = { 1: -256, 3: 256, 5: 256, 7: -256 }

/** Three shots: to one side, straight on, to the other. */
export function barrido(z: Zako): void {
  // Shots fall at 2, 4 and 6, turns at 1, 3, 5 and 7. From 100 he faces 3940, 100, 356 and 100
  // again, with 4096 units to the circle: the turns add up to 0. The tenth call ends it.
  const g = z.g!
  const t = z.tAccion++
  g.vision.len = OJO
  g.actStatus = 0
  g.vel = 0
  const giro = GIRO[t]
  if (giro !== undefined) {
    g.rot = g.turn = g.facedir = (g.rot + giro) & 4095
    g.o.rotation.y = g.rot * ANG
  } else if (t === 2 || t === 4 || t === 6) {
    z.J.ponerClip(g, CLIP.barrido, UNA_VEZ)
    if (g.clipAct) g.clipAct.time = 0
    z.J.bala(g)
  }
  if (t >= 9) acabar(z)
}

// ---------------------------------------------------------------- grenade

const ESPOLETA = 120
const SE_SEGURO = 44
const SALTO = 0.02

/**
 * `t` is the clock of the throw: target at 0, fuse from 5, release at 45, end at 51. The fuse
 * loses 41 steps in the hand, so 79 of 120 are left for the flight. A blow before the release
 * makes `cuerpo` drop the action, and nothing is thrown.
 */
export function lanzarGranada(z: Zako): void {
  const g = z.g!
  const t = z.tAccion++
  g.vision.len = OJO
  g.actStatus = 0
  g.vel = 0
  if (t === 0) {
    const donde = z.objGranada ?? z.comandante?.jugador.pos ?? z.J.puntoOrvek(punto)
    // Copied, because the source may be the commander's own vector or the scratch `punto`, which
    // `soltarGranada` overwrites.
    z.objGranada = (z.objGranada ?? new Vector3()).copy(donde)
    z.espoleta = ESPOLETA
    z.granadaFin = false
    g.turn = direccionDe(donde.x - g.o.position.x, donde.z - g.o.position.z)
  }
  if (t >= 5) z.espoleta--
  if (t === 17) sonido(SE_SEGURO, g.o.position)
  if (t === 45) soltarGranada(z)
  if (t <= 50) return
  z.objGranada = null
  z.granadaFin = true
  acabar(z)
}

const punto = new Vector3()

function soltarGranada(z: Zako): void {
  const g = z.g!
  const { x, z: pz } = z.objGranada!
  // An eighth of the distance per step: 4 m gives 0.5. The direction is where he faces now, so an
  // unfinished turn sends it wide of the target.
  const v = Math.hypot(x - g.o.position.x, pz - g.o.position.z) / 8
  const paso = new Vector3(Math.sin(g.rot * ANG) * v, SALTO, Math.cos(g.rot * ANG) * v)
  z.mgr.granada(mano(z, punto), paso, Math.max(1, z.espoleta))
}

/**
 * Writes into `p` and returns it, so whoever keeps the result must bring his own vector. Without
 * the bone it is a point 1.2 m above his position.
 */
function mano({ g }: Zako, p: Vector3): Vector3 {
  const hueso = g!.o.getObjectByName(HUESO.mano)
  if (hueso) return hueso.getWorldPosition(p)
  p.copy(g!.o.position).y += 1.2
  return p
}

// ---------------------------------------------------------------- shots

const VEL_BALA = 0.75
const ALCANCE = 10
const eje = new Vector3()

export function bala(z: Zako): void {
  const { J } = z
  const g = z.g!
  const p = mano(z, new Vector3())
  const d = J.puntoOrvek(new Vector3()).sub(p).normalize()
  const largo = Math.hypot(d.x, d.z)
  // A level axis square to the shot, so the scatter tilts it up or down, not sideways. A vertical
  // shot has no such axis and takes x, which avoids dividing by 0.
  if (largo > 0) eje.set(-d.z / largo, 0, d.x / largo)
  else eje.set(1, 0, 0)
  d.applyAxisAngle(eje, (azar(32) - 16) * ANG)
  // False on every fourth frame; such a bullet keeps the full 10 m here, whatever wall stands in
  // the way.
  const pared = (J.frame & 3) !== 0
  // The rules know the walls of their own map only.
  const muros = murosDe(z)
  const hasta =
    pared && muros !== J.muros ? muros.rayo(p.x, p.y, p.z, d.x, d.y, d.z, ALCANCE, PARED.vista) : ALCANCE
  J.balas.push({
    p,
    d,
    v: VEL_BALA,
    recorrido: 0,
    alcance: Math.min(ALCANCE, hasta),
    daño: z.daño,
    pared,
    mesh: J.ctx.balaVisual?.(p, d) ?? null,
  })
  sonido('tiro', g.o.position)
  z.tiros++
}
