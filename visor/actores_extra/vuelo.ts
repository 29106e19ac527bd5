// What one bird of a flock does: each state says what comes next. A state that answers `true` has handed over within
// the same tick.
import { type Object3D, Vector3 } from 'three'
import type { Animador } from '../anim'
import type { Punto3 } from '../comun/tipos_nivel'
import { ANG, MM } from '../comun/unidades'
import type { Cuervos } from './cuervos'
import { procDe, randS, randU } from './opciones'
import type { Pose } from './pose'
import { avanzar, mirarA } from './rumbos'
import type { Blanco } from './tipos'

/** Two corners, mm. */
export type Area = readonly [Vector3, Vector3]

export const MODO_BANDADA = { posa: 0, llega: 1, parte: 2, vuela: 3, espera: 4 } as const

export type Estado =
  | 'oculto'
  | 'espera'
  | 'elige'
  | 'acerca'
  | 'posa'
  | 'posado'
  | 'percha'
  | 'despega'
  | 'planea'
  | 'vuela'
  | 'llega'
  | 'entra'
  | 'parte'
  | 'sale'
  | 'ido'
  | 'grita'
  | 'cae'
  | 'yace'
  | 'parpadea'
  | 'acaba'
  | 'nada'

/** Places in mm, angles in 4096ths of a turn, times in ticks. */
export interface Pajaro {
  o: Object3D
  an: Animador
  pose: Pose
  blanco: Blanco | null
  /** Number of the motion, its length, and how much of it has run. */
  accion: number
  cuadros: number
  cuadro: number
  p: Vector3
  /** Pitch, yaw, roll: where it wants to look. */
  rumbo: Punto3
  meta: Vector3
  ancla: Vector3
  via: Vector3
  /** Along its own axes; while it falls, the world's. */
  vel: Vector3
  /** The side to which it turns. */
  lado: number
  tA: number
  tB: number
  vuelo: number
  estado: Estado
  cae: boolean
  muerto: boolean
  visible: boolean
  herido: boolean
}

const MOTION = { cae: 4, vuela: 6, posa: 9, levanta: 10 } as const
/** Motions of free flight, drawn by eighths. */
const VUELOS = [7, 5, 5, 5, 6, 6, 6, 6]

/** mm */
const PERCHA_LEJOS = 4000
const PERCHA_CERCA = 2000
const LLEGO = 1000
const PASO = 300
const ABISMO = -20000
/** A fall: 4096ths and mm a tick. */
const VOLTEO = [164, 284, 394] as const
const GRAVEDAD = 3

/** Somewhere between two corners. */
function azar(p: Vector3, a: Vector3, b: Vector3): Vector3 {
  const en = (a: number, b: number) => a + Math.floor(((b - a) * randU(64)) / 64)
  return p.set(en(a.x, b.x), en(a.y, b.y), en(a.z, b.z))
}

const ORIGEN = new Vector3()

/** Somewhere between two neighbouring perches; the last one is the first one's neighbour. */
function perchaAzar({ perchas }: Cuervos, x: Pajaro): void {
  const m = Math.max(1, perchas.length)
  const v = randU(4096) % m
  const en = (i: number) => perchas[i] ?? ORIGEN
  if (v < m - 1) azar(x.ancla, en(v + 1), en(v))
  else azar(x.ancla, en(m - 1), en(0))
}

const mirar = (x: Pajaro, a: Vector3): void => mirarA(x.rumbo, x.p, a)

/** Towards its goal, at its own speed. */
function volar(x: Pajaro): void {
  mirar(x, x.meta)
  avanzar(x.p, x.rumbo, x.vel.z)
}

const acelerar = (x: Pajaro): void => void x.vel.set(0, 0, 100 + randU(64))

/** Plays a motion; once it has played through, the bird goes on to `sigue`. */
function tocar(c: Cuervos, x: Pajaro, motion: number, sigue: Estado): void {
  if (x.accion !== motion) c.ponerAccion(x, motion)
  else if (x.cuadro >= x.cuadros) {
    x.cuadro = 0
    x.estado = sigue
  }
}

const a = (x: Pajaro, e: Estado): true => {
  x.estado = e
  return true
}
const luego = (x: Pajaro, e: Estado): undefined => {
  x.estado = e
}

const ESTADOS: Record<Estado, (c: Cuervos, x: Pajaro) => true | undefined> = {
  oculto(_, x) {
    x.visible = false
    x.tA = randU(256)
    return a(x, 'espera')
  },
  espera(_, x) {
    if (x.tA >= 0) return
    x.visible = true
    luego(x, 'elige')
  },

  // ---- To a perch, and on it

  elige(c, x) {
    if (!c.sigue) return luego(x, 'despega')
    perchaAzar(c, x)
    if (x.p.distanceTo(lugar.addVectors(x.ancla, c.base)) > PERCHA_LEJOS) return luego(x, 'despega')
    acelerar(x)
    return a(x, 'acerca')
  },
  acerca(c, x) {
    if (!c.sigue) return luego(x, 'despega')
    if (x.p.distanceTo(x.meta) < PERCHA_CERCA) luego(x, 'posa')
    x.meta.addVectors(x.ancla, c.base)
    volar(x)
  },
  posa(c, x) {
    if (!c.sigue) return luego(x, 'despega')
    x.meta.addVectors(x.ancla, c.base)
    x.p.lerp(x.meta, 1 / 16)
    tocar(c, x, MOTION.posa, 'posado')
  },
  posado(c, x) {
    x.tA = 30 + randU(256)
    mirar(x, c.base)
    return a(x, 'percha')
  },
  percha(c, x) {
    x.p.addVectors(x.ancla, c.base)
    if (c.sigue && x.tA >= 0) return
    luego(x, x.tA < 0 && randU(64) === 0 ? 'posa' : 'despega')
  },

  // ---- In the air

  despega(c, x) {
    x.tB = 30 + randU(256)
    mirar(x, c.base)
    return a(x, 'planea')
  },
  planea(c, x) {
    if (c.sigue && x.tB < 0) return luego(x, c.modo === MODO_BANDADA.parte ? 'llega' : 'elige')
    planear(c, x)
    return a(x, 'vuela')
  },
  vuela(c, x) {
    const llego = x.p.distanceTo(x.via) < LLEGO
    x.ancla.lerp(x.via, 1 / 8)
    x.meta.copy(x.ancla)
    volar(x)
    const sigue = llego ? 'planea' : 'vuela'
    luego(x, sigue)
    tocar(c, x, x.vuelo, sigue)
  },

  // ---- Through the pass, into the stage or out of it

  llega(c, x) {
    if (c.paso) azar(x.ancla, ...c.paso)
    acelerar(x)
    return a(x, 'entra')
  },
  entra(c, x) {
    x.meta.addVectors(x.ancla, c.base)
    volar(x)
    if (c.modo === MODO_BANDADA.llega && x.p.y > c.base.y) mirar(x, c.base)
    tocar(c, x, MOTION.vuela, 'entra')
    if (x.p.distanceTo(x.meta) < PASO) luego(x, c.modo === MODO_BANDADA.parte ? 'parte' : 'despega')
  },
  parte(c, x) {
    if (c.lejos) azar(x.meta, ...c.lejos)
    mirar(x, x.meta)
    acelerar(x)
    return a(x, 'sale')
  },
  // It looks where it flies: a quarter turn further down, as the data's own rule has it, it would leave belly first.
  sale(c, x) {
    volar(x)
    tocar(c, x, MOTION.vuela, 'sale')
    if (x.p.distanceTo(x.meta) < PASO) luego(x, 'ido')
  },
  ido(_, x) {
    x.visible = false
  },

  // ---- Shot

  grita(c, x) {
    luego(x, 'cae')
    c.alertar()
  },
  cae(c, x) {
    const { p, vel } = x
    p.add(vel)
    for (let i = 0; i < 3; i++) x.rumbo[i] += VOLTEO[i]
    vel.set(Math.trunc((vel.x * 15) / 16), vel.y - GRAVEDAD, Math.trunc((vel.z * 15) / 16))
    tocar(c, x, MOTION.cae, 'cae')
    c.gritar()
    const suelo = c.E.piso(lugar.copy(p).multiplyScalar(MM), 0.3)
    const cayo = suelo !== null && p.y <= suelo / MM
    if (cayo) p.y = suelo / MM
    if (cayo || p.y < ABISMO) luego(x, 'yace')
  },
  yace(c, x) {
    x.tB = 60
    c.E.proc(procDe(c.a, 'i'))
    x.rumbo[0] = x.rumbo[2] = 0
    return a(x, 'parpadea')
  },
  parpadea(_, x) {
    x.visible = (x.tB & 3) >= 2
    if (x.tB < 0) luego(x, 'acaba')
  },
  acaba(c, x) {
    x.visible = false
    x.muerto = true
    if (x.blanco) c.E.matarBlanco(x.blanco)
    luego(x, 'nada')
  },
  nada() {},
}

const lugar = new Vector3()

/** One tick of a bird. */
export function paso(c: Cuervos, x: Pajaro): void {
  let sigue = true
  while (sigue) sigue = ESTADOS[x.estado](c, x) === true
}

/** Shot: it is thrown up by so many mm a tick, and then falls. */
export function caer(x: Pajaro, vx: number, vy: number, vz: number): void {
  x.cae = true
  x.vel.set(vx, vy, vz)
  x.estado = 'grita'
}

/** Where a bird is when the flock appears. */
export function empezar(c: Cuervos, x: Pajaro): void {
  const { modo, base } = c
  const arriba = () => void (x.p.y += 1000 + randU(2048))
  if (modo === MODO_BANDADA.posa || modo === MODO_BANDADA.parte) {
    if (randU(2) === 0) {
      perchaAzar(c, x)
      x.p.addVectors(x.ancla, base)
      mirar(x, base)
      x.estado = 'posa'
    } else {
      azar(x.ancla, ...c.cielo)
      x.p.addVectors(x.ancla, base)
      arriba()
      x.estado = 'despega'
    }
  } else if (modo === MODO_BANDADA.llega && c.lejos) {
    azar(x.p, ...c.lejos)
    x.estado = 'llega'
  } else if (modo === MODO_BANDADA.vuela && c.quieto) {
    azar(x.p, ...c.quieto)
    arriba()
    x.estado = 'despega'
  }
}

const min = new Vector3()
const max = new Vector3()
const fuera = (p: Vector3) => p.x < min.x || p.x > max.x || p.z < min.z || p.z > max.z

/** Puts `p` at a distance from a place, level with it. */
function adelante(p: Vector3, de: Vector3, rumbo: number, d: number): void {
  p.set(de.x + Math.sin(rumbo * ANG) * d, de.y, de.z + Math.cos(rumbo * ANG) * d)
}

/** The next leg: a bend ahead, then a point to its side. Where that leaves the box, it takes a short one. */
function planear(c: Cuervos, x: Pajaro): void {
  const { base, cielo } = c
  const quieto = c.sigue ? null : c.quieto
  if (quieto) {
    min.copy(quieto[0])
    max.copy(quieto[1])
  } else {
    min.addVectors(cielo[0], base)
    max.addVectors(cielo[1], base)
  }
  if (c.sigue) x.vuelo = MOTION.vuela
  else x.vuelo = c.seguia ? MOTION.levanta : VUELOS[randU(8)]

  const { ancla, via, p, rumbo } = x
  adelante(ancla, p, rumbo[1], 2000 + randU(4096))
  if (fuera(ancla)) adelante(ancla, p, rumbo[1], 1000)
  ancla.y += randS(2048)
  if (ancla.y < min.y + 500) ancla.y = min.y + 600
  else if (ancla.y > min.y + 2000) ancla.y = min.y + 2000

  const lado = rumbo[1] + (x.lado === 0 ? 1024 : -1024)
  adelante(via, ancla, lado, 1000 + randU(2048))
  if (fuera(via)) adelante(via, ancla, lado, 1000)
  else if (p.distanceTo(base) < 3500) x.lado ^= 1
  acelerar(x)
}
