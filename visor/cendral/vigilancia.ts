// Cameras and searchlights of a room, the countdown for points, and what a guard's death means there.
import { type BufferGeometry, type Mesh, type MeshBasicMaterial, type Object3D, Vector3 } from 'three'
import { ANG, limitar, MM } from '../comun/unidades'
import { difAbs, difSigno, direccionDe, type Guardia } from '../juego'
import { numerosDe, procDe } from './actor_sala'
import { sinColision } from './actores'
import type { Cendral } from './cendral'
import { MODO, SE } from './constantes'
import { pita } from './ronda'

/** 4096ths of a turn: pitch downwards, heading. */
export interface Rumbo {
  vx: number
  vy: number
}

export interface CamaraV {
  /** The lens. */
  p: Vector3
  base: Rumbo
  rot: Rumbo
  /** Range, mm; half the angle of view; how far it sweeps to each side. */
  l: number
  w: number
  x: number
  /** Walls hide the player from it. */
  pared: boolean
  /** 1 and 2 sweeping, 5 looking closer, 4 alarm. */
  st: number
  c: number
  obj: Object3D | null
  led: Mesh<BufferGeometry, MeshBasicMaterial>
}

export interface Reflector {
  p: Vector3
  base: Rumbo
  rot: Rumbo
  /** Height of the plane that it lights, mm. */
  h: number
  /** Of the whole beam. */
  ang: number
  pmin: number
  pmax: number
  amp: number
  vel: number
  /** 2 and 3 sweeping, 1 following, 4 alarm. */
  st: number
  c: number
  cono: Mesh
  disco: Mesh
}

/** Points of a room that counts them. */
export interface Puntos {
  puntos: number
  vistos: number
  amarillo: number
}

const ALARMA = 4
/** Ticks that each end of a sweep lasts. */
const DESCANSO = 60
const GIRO = 8
const LED = { verde: 0x00ff00, rojo: 0xff0000 } as const
/** A camera looks closer for so long before the player counts as seen, and before it raises the alarm. */
const ENFOCA = { visto: 15, alarma: 35 } as const
const ALERTA = 255
/** Height of what the devices look for where no rules say it, m. */
const ALTO = 1.1

// ---------------------------------------------------------------- points, deaths

export function cuadroVR2(c: Cendral): void {
  const { vr2 } = c
  const reglas = c.vr?.vr2
  if (!vr2 || !reglas) return
  vr2.puntos = c.cuenta + (c.blancos?.rotos ?? 0)
  if (vr2.puntos > vr2.vistos) {
    vr2.vistos = vr2.puntos
    vr2.amarillo = 1
    c.sonar(SE.CUENTA, 0x50)
  }
  if (!c.relojCorre) return
  c.tiempo++
  const resta = reglas.limite - c.tiempo
  if (pita(resta)) c.sonar(SE.PITIDO)
  if (resta > 0) return
  c.tiempo = reglas.limite
  if (vr2.puntos >= reglas.minimo) c.ganar()
  else {
    c.vozOver = c.vr?.voz ?? null
    c.perder('tiempo')
  }
}

/** Bullets that a guard leaves where his options don't say how many, and how long they lie. */
const DEJA = { balas: 12, t: 450, alto: 0.05 } as const

export function alMorir(c: Cendral, g: Guardia): void {
  if (c.vr?.disco && c.estado === 'juego') {
    if (c.nombresCuenta.has(g.nombre & 0xffff)) c.cuenta++
    else {
      const proc = procDe(g.opts ?? {}, 'e')
      if (proc !== null) c.guion?.correr(proc)
    }
  }
  const modelo = c.vr?.items.tervik
  const { grupo } = c
  if (c.modo !== MODO.supervivencia || !grupo || !modelo) return
  const [que, cuantas = DEJA.balas] = numerosDe(g.opts ?? {}, 'h')
  if (que !== 3) return
  const donde = g.o.position.clone()
  c.ctx.cargarGlb(modelo).then(
    o => {
      if (c.grupo !== grupo) return
      o.position.copy(donde).y += DEJA.alto
      grupo.add(sinColision(o))
      c.drops.push({ o, n: cuantas, t: DEJA.t })
    },
    () => {},
  )
}

// ---------------------------------------------------------------- who looks for the player

const blanco = new Vector3()
const hacia = new Vector3()
const eje = new Vector3()

export function puntoOrvek({ J, ctx }: Cendral): Vector3 {
  if (J) return J.puntoOrvek(blanco)
  blanco.copy(ctx.jugador.position).y += ALTO
  return blanco
}

const enAlarma = ({ J }: Cendral): boolean => J?.com.modo === 1
function sostener({ J }: Cendral): void {
  if (J) J.com.alerta = ALERTA
}

export function alertar(c: Cendral): void {
  const { J } = c
  if (!J) return
  sostener(c)
  J.gopointOrvek()
  if (J.com.modo !== 1) J.ponerModo(1)
}

const and12 = (a: number): number => a & 4095
/** Downwards from the horizon. */
const picado = (d: Vector3): number => Math.round(Math.atan2(Math.hypot(d.x, d.z), d.y) / ANG) - 1024

/** `a` turned towards `b` by at most `v`. */
const acercar = (a: number, b: number, v: number): number => and12(a + limitar(difSigno(b, a), -v, v))

/** Back and forth about its rest, with a pause at each end: one tick of it. True while it turns. */
function barrer(d: CamaraV | Reflector, ida: number, vuelta: number, vel: number): boolean {
  if (++d.c <= DESCANSO) return false
  d.rot.vy = and12(d.rot.vy + (d.st === ida ? vel : -vel))
  const amplio = 'amp' in d ? d.amp : d.x - 1
  const lejos = difSigno(d.rot.vy, d.base.vy)
  if (Math.abs(lejos) <= amplio) return true
  // A light stops at its end; a camera may go a little over it.
  if ('amp' in d) d.rot.vy = and12(d.base.vy + Math.sign(lejos) * amplio)
  d.st = d.st === ida ? vuelta : ida
  d.c = 0
  return true
}

function camaraVe(c: Cendral, k: CamaraV, punto: Vector3): boolean {
  if (hacia.length() * 1000 > k.l) return false
  if (difAbs(k.rot.vy, direccionDe(hacia.x, hacia.z)) > k.w || difAbs(k.rot.vx, picado(hacia)) > k.w)
    return false
  return !k.pared || !c.J || c.J.libre(k.p, punto)
}

function cuadroCamara(c: Cendral, k: CamaraV, punto: Vector3): void {
  hacia.subVectors(punto, k.p)
  const ve = camaraVe(c, k, punto)
  const suyo = direccionDe(hacia.x, hacia.z)
  if (enAlarma(c)) {
    k.st = ALARMA
    k.led.material.color.setHex(LED.rojo)
    k.rot.vy = acercar(k.rot.vy, suyo, 16)
    if (ve) sostener(c)
  } else if (k.st === 1 || k.st === 2) {
    if (k.x >= GIRO) {
      if (barrer(k, 1, 2, GIRO) && k.c % 13 === 0) c.sonar(SE.BARRIDO, 0x10)
    } else k.c++
    if (ve) {
      k.st = 5
      k.c = 0
    }
  } else if (k.st === 5) enfocar(c, k, suyo)
  else {
    k.st = 1
    k.c = 0
    k.led.material.color.setHex(LED.verde)
  }
  if (k.obj) k.obj.rotation.y = k.rot.vy * ANG
}

function enfocar(c: Cendral, k: CamaraV, suyo: number): void {
  if (k.c === 0) {
    c.sonar(SE.LENTE)
    k.led.material.color.setHex(LED.rojo)
  }
  k.rot.vy = acercar(k.rot.vy, suyo, 24)
  if (k.c === ENFOCA.visto) {
    c.sonar(SE.SORPRESA)
    c.descubierto('camara', k.p)
  } else if (k.c === ENFOCA.alarma) {
    c.alertar()
    k.st = ALARMA
  }
  k.c++
}

export const ejeReflector = ({ rot: { vx, vy } }: Reflector): Vector3 => {
  const plano = Math.cos(vx * ANG)
  return eje.set(Math.sin(vy * ANG) * plano, -Math.sin(vx * ANG), Math.cos(vy * ANG) * plano)
}

/** Turns the light towards a point, within what its mount allows. */
export function apuntar(r: Reflector, punto: Vector3, v: number): void {
  hacia.subVectors(punto, r.p)
  r.rot.vy = acercar(r.rot.vy, direccionDe(hacia.x, hacia.z), v)
  const lejos = difSigno(r.rot.vy, r.base.vy)
  if (Math.abs(lejos) > r.amp) r.rot.vy = and12(r.base.vy + Math.sign(lejos) * r.amp)
  r.rot.vx += limitar(limitar(picado(hacia), r.pmin, r.pmax) - r.rot.vx, -v, v)
}

function cuadroReflector(c: Cendral, r: Reflector, punto: Vector3): void {
  const en = blancoLuz.set(punto.x, r.h * MM, punto.z)
  const ve = Math.round(c.ejeReflector(r).angleTo(hacia.subVectors(en, r.p)) / ANG) <= r.ang / 2
  if (enAlarma(c)) {
    r.st = ALARMA
    c.apuntar(r, en, 24)
    if (ve) sostener(c)
  } else if (r.st === 2 || r.st === 3) {
    barrer(r, 2, 3, r.vel)
    if (ve) {
      r.st = 1
      r.c = 0
      c.sonar(SE.SORPRESA)
      c.descubierto('camara', r.p)
    }
  } else if (r.st === 1) {
    c.apuntar(r, en, 32)
    if (++r.c > 14) {
      c.alertar()
      r.st = ALARMA
    }
  } else {
    r.st = 2
    r.c = 0
    r.rot.vx = r.base.vx
  }
}
const blancoLuz = new Vector3()

export function cuadroVigilancia(c: Cendral): void {
  if (c.camarasV.length === 0 && c.reflectores.length === 0) return
  const punto = c.puntoOrvek()
  for (const k of c.camarasV) cuadroCamara(c, k, punto)
  for (const r of c.reflectores) cuadroReflector(c, r, punto)
}

const ABAJO = new Vector3(0, -1, 0)
const SOBRE = 0.02
/** Length of a beam that hardly points down, m. */
const LARGO = 30

/** Puts the beams and their spots where the lights point, in every frame. */
export function moverHaces(c: Cendral): void {
  for (const r of c.reflectores) {
    const e = c.ejeReflector(r)
    const largo = e.y < -0.05 ? (r.p.y - r.h * MM) / -e.y : LARGO
    const radio = largo * Math.tan((r.ang / 2) * ANG)
    r.cono.scale.set(radio, largo, radio)
    r.cono.position.copy(r.p).addScaledVector(e, largo / 2)
    r.cono.quaternion.setFromUnitVectors(ABAJO, e)
    r.disco.position.copy(r.p).addScaledVector(e, largo).y = r.h * MM + SOBRE
    // Longer along the beam than across.
    r.disco.rotation.set(-Math.PI / 2, 0, Math.atan2(e.x, e.z) - Math.PI / 2, 'YXZ')
    r.disco.scale.set(radio / Math.max(0.2, -e.y), radio, 1)
  }
}
