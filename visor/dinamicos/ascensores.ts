// Lifts: platforms that travel between two points and take along whoever and whatever stands on them.
import { Box3, type Object3D, Raycaster, Vector3 } from 'three'
import { PALABRA } from '../comun/palabras'
import { registrar } from '../comun/registro'
import type { Actor } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import type { Dinamicos } from './dinamicos'
import { cajaPropia } from './opciones'
import type { GuardiaMovil, InfoCuadro } from './tipos'

/** Used when the record has none: sounds at the start, while moving, at the stop; ticks between the second. */
const SONIDOS = [184, 185, 186]
const PERIODO = 8
/** A lift that no script and no panel moves goes by itself when the player has stood on it this long, ticks. */
const PACIENCIA = 45
/** How far above or below the platform's top feet may be to stand on it, m. */
const PIES = 0.25
/** A platform that comes down stops this far above somebody's feet, m. */
const CUERPO = 1.85
/** It waits for him this long, ticks, and then goes back. */
const ESTORBO = 45
/** Things rest on the platform, or on one another, within this, m. */
const APOYO = 0.06

/** Told to the lift's script: it leaves for an end, has arrived there. */
const ESTADO = {
  sube: PALABRA.SALE_ARRIBA,
  arriba: PALABRA.LLEGA_ARRIBA,
  baja: PALABRA.SALE_ABAJO,
  abajo: PALABRA.LLEGA_ABAJO,
} as const

export interface Ascensor {
  o: Object3D
  actor: Actor
  /** Part of the way, 0 at the start point, 1 at the end point. */
  f: number
  /** The same a tick ago. */
  antes: number
  /** 1 end, 0 start, null stands. */
  destino: number | null
  /** Ticks for which the player has stood on it; −1 until he has left it after a ride. */
  espera: number
  /** A script has moved it: it no longer goes by itself. */
  porGuion: boolean
  /** Moves only when it is told to, and only from end to end. */
  fiel: boolean
  /** A state that its script hasn't heard of yet. */
  aviso: number | null
  /** Name of the actor that rides along wherever it stands. */
  lleva: number | null
  /** The guard that it brings. */
  guardia: GuardiaMovil | null
  /** It has a floor menu. */
  panel: boolean
  /** On its way. */
  marcha: boolean
  /** The player rides. */
  conOrvek: boolean
  /** Travel data; null keeps it where it is. */
  via: { s: Vector3; e: Vector3; ticks: number; sonidos: readonly number[]; periodo: number } | null
  tMarcha: number
  /** Ticks for which somebody has stood in its way. */
  tEstorbo: number
  /** Extent of the model round its own point, and where its floor lies. */
  caja: Box3
  suelo: number
  cargas: Object3D[]
  guardias: GuardiaMovil[]
}

const enMetros = (p: readonly number[]) => new Vector3(p[0] * MM, p[1] * MM, p[2] * MM)

export function crearAscensor(a: Actor, o: Object3D): Ascensor {
  const d = a.elevador
  const f = d ? Math.min(1, Math.abs(d.i ?? 0) / Math.max(1, d.c)) : 0
  const lift: Ascensor = {
    o,
    actor: a,
    f,
    antes: f,
    destino: null,
    espera: 0,
    porGuion: false,
    fiel: Boolean(d?.x),
    aviso: null,
    lleva: null,
    guardia: null,
    panel: false,
    marcha: false,
    conOrvek: false,
    via: d
      ? {
          s: enMetros(d.s),
          e: enMetros(d.e),
          ticks: Math.max(1, d.c),
          sonidos: d.snd?.length ? d.snd : SONIDOS,
          periodo: d.per || PERIODO,
        }
      : null,
    tMarcha: 0,
    tEstorbo: 0,
    caja: cajaPropia(o),
    suelo: 0,
    cargas: [],
    guardias: [],
  }
  lift.suelo = sueloDe(o, lift.caja)
  if (lift.via) o.position.lerpVectors(lift.via.s, lift.via.e, f)
  else registrar('carga', `ELEVATOR #${a.nombre.toString(16)}: no travel data, it stays where it is`)
  return lift
}

const rayo = new Raycaster()
const ABAJO = new Vector3(0, -1, 0)

/** What one stands on in the middle of the model: rails, posts and a roof may rise above it. */
function sueloDe(o: Object3D, caja: Box3): number {
  if (caja.isEmpty()) return 0
  rayo.set(new Vector3(o.position.x, o.position.y + 0.5, o.position.z), ABAJO)
  const golpe = rayo.intersectObject(o, true)[0]
  return golpe ? golpe.point.y - o.position.y : caja.max.y
}

/** Height of the platform's floor, m. */
const tope = (a: Ascensor) => a.o.position.y + a.suelo

function sobre(a: Ascensor, x: number, z: number, margen = 0): boolean {
  const { min, max } = a.caja
  const p = a.o.position
  return (
    x >= p.x + min.x - margen &&
    x <= p.x + max.x + margen &&
    z >= p.z + min.z - margen &&
    z <= p.z + max.z + margen
  )
}

/** Somebody with his feet at `p` stands on it. */
export const encima = (a: Ascensor, p: Vector3): boolean =>
  sobre(a, p.x, p.z) && Math.abs(p.y - tope(a)) <= PIES

/** Top of the platform under a point, when it can carry somebody there. */
export function pisoAscensor(a: Ascensor, x: number, z: number): number | null {
  return a.o.visible && sobre(a, x, z) ? tope(a) : null
}

/** The platform would come down on him. */
function debajo(a: Ascensor, p: Vector3): boolean {
  if (!sobre(a, p.x, p.z, 0.2) || p.y > tope(a) - PIES) return false
  return a.o.position.y + a.caja.min.y - p.y < CUERPO
}

function estorban(a: Ascensor, info: InfoCuadro): boolean {
  if (!a.via || a.destino === null) return false
  const baja = (a.via.e.y - a.via.s.y) * (a.destino - a.f) < 0
  if (!baja) return false
  if (info.jugador && debajo(a, info.jugador)) return true
  for (let i = 0; i < info.guardias.length; i++) {
    const g = info.guardias[i]
    if (g !== a.guardia && info.vivo(g) && debajo(a, g.o.position)) return true
  }
  return false
}

const caja = new Box3()

/** All that lies on the platform: things on it, and things on those. */
function cargar(din: Dinamicos, a: Ascensor): void {
  a.cargas.length = 0
  const apoyos: Box3[] = [
    new Box3(a.caja.min.clone().add(a.o.position), a.caja.max.clone().add(a.o.position).setY(tope(a))),
  ]
  const quedan: Object3D[] = []
  for (const o of din.mundo.children) {
    if (o === a.o || !esCarga(o)) continue
    if (a.lleva !== null && o.userData.actor?.nombre === a.lleva) a.cargas.push(o)
    else if (sobre(a, o.position.x, o.position.z)) quedan.push(o)
  }
  for (let i = 0; i < apoyos.length; i++) {
    for (let k = quedan.length - 1; k >= 0; k--) {
      const o = quedan[k]
      if (caja.setFromObject(o).isEmpty()) caja.setFromCenterAndSize(o.position, CERO)
      const b = apoyos[i]
      if (Math.abs(caja.min.y - b.max.y) > APOYO) continue
      if (caja.max.x < b.min.x || caja.min.x > b.max.x || caja.max.z < b.min.z || caja.min.z > b.max.z)
        continue
      a.cargas.push(o)
      apoyos.push(caja.clone())
      quedan.splice(k, 1)
    }
  }
}
const CERO = new Vector3()

/** Loose things: actors of the stage that are neither people nor moving parts, and whatever is marked `suelto`. */
function esCarga(o: Object3D): boolean {
  const { actor, suelto, guardia } = o.userData
  if (!o.visible || guardia || !(actor || suelto)) return false
  const tipo: unknown = actor?.tipo
  return tipo !== 'ELEVATOR' && tipo !== 'DOOR' && tipo !== 'SHUTTER'
}

function partir(din: Dinamicos, a: Ascensor, info: InfoCuadro): void {
  a.marcha = true
  a.tMarcha = 0
  a.aviso = a.destino === 1 ? ESTADO.sube : ESTADO.baja
  cargar(din, a)
  a.guardias.length = 0
  for (const g of info.guardias)
    if (
      g === a.guardia ||
      (a.lleva !== null && g.nombre === a.lleva) ||
      (!g.inactivo && encima(a, g.o.position))
    )
      a.guardias.push(g)
  if (a.via) din.sonido?.(a.via.sonidos[0], a.o.position)
}

function llegar(din: Dinamicos, a: Ascensor): void {
  a.marcha = false
  a.aviso = a.destino === 1 ? ESTADO.arriba : ESTADO.abajo
  a.destino = null
  a.espera = -1
  a.lleva = null
  if (a.via) din.sonido?.(a.via.sonidos[2] ?? SONIDOS[2], a.o.position)
  const g = a.guardia
  if (!g) return
  a.guardia = null
  g.inactivo = false
  g.esperaAscensor = false
  din.alBajar?.(g)
}

/** A guard who is still to come stands on the platform from its first tick on. */
function traer(a: Ascensor, info: InfoCuadro): void {
  if (a.actor.espera === undefined || a.guardia || a.marcha) return
  const g = info.guardias.find(x => x.nombre === a.actor.espera)
  if (!g?.esperaAscensor) return
  a.guardia = g
  g.o.position.set(a.o.position.x, tope(a), a.o.position.z)
  g.o.visible = true
  a.destino = a.f < 0.5 ? 1 : 0
}

/** Nobody tells it where to go: the player gets on, and it takes him to the other end. */
function solo(a: Ascensor, info: InfoCuadro): void {
  if (a.fiel || a.porGuion || a.panel) return
  const sube = !!info.jugador && encima(a, info.jugador)
  if (!sube) a.espera = 0
  else if (a.espera >= 0 && ++a.espera >= PACIENCIA) a.destino = a.f < 0.5 ? 1 : 0
}

export function ticAscensor(din: Dinamicos, a: Ascensor, info: InfoCuadro): void {
  a.antes = a.f
  if (!a.o.visible || !a.via) return
  if (a.aviso !== null) {
    const estado = a.aviso
    a.aviso = null
    din.alElevador?.(a.actor, estado)
  }
  traer(a, info)
  if (a.destino === null) solo(a, info)
  if (a.destino === null) return
  if (!a.marcha) partir(din, a, info)
  if (estorban(a, info)) {
    if (++a.tEstorbo < ESTORBO) return
    a.destino = 1 - a.destino
    a.aviso = a.destino === 1 ? ESTADO.sube : ESTADO.baja
  }
  a.tEstorbo = 0
  const paso = 1 / a.via.ticks
  a.f = a.destino === 1 ? Math.min(1, a.f + paso) : Math.max(0, a.f - paso)
  // Counted in whole ticks: the last hair of a sum of fractions isn't a tick of its own.
  if (Math.abs(a.f - a.destino) < paso / 2) a.f = a.destino
  if (++a.tMarcha % a.via.periodo === 0) din.sonido?.(a.via.sonidos[1] ?? SONIDOS[1], a.o.position)
  if (a.f === a.destino) llegar(din, a)
}

const lugar = new Vector3()
const paso = new Vector3()

/** Moves the platform to where it is now, between two ticks, and its riders by the same step. */
export function dibujarAscensor(din: Dinamicos, a: Ascensor, info: InfoCuadro, fraccion: number): void {
  if (!a.via) return
  lugar.lerpVectors(a.via.s, a.via.e, a.antes + (a.f - a.antes) * fraccion)
  const orvek = info.jugador ?? null
  const sube = a.o.visible && orvek !== null && encima(a, orvek)
  // Until the picture has arrived, too.
  a.conOrvek = sube && (a.marcha || a.antes !== a.f)
  paso.copy(lugar).sub(a.o.position)
  if (paso.lengthSq() === 0) return
  const suelo = lugar.y + a.suelo
  for (const g of a.guardias) {
    const p = g.o.position
    if (g.inactivo || encima(a, p)) p.set(p.x + paso.x, suelo, p.z + paso.z)
  }
  for (const o of a.cargas) o.position.add(paso)
  a.o.position.copy(lugar)
  a.o.updateMatrixWorld(true)
  if (sube && orvek) din.llevarOrvek?.(paso.setY(suelo - orvek.y))
}
