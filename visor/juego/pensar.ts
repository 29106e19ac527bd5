// A guard's brain. It never moves the body: it writes what it wants into the pad and `turn`, and the body
// carries it out in the same step. Here: the frame of a thought, and finding the way.
import { Vector3 } from 'three'
import { MM } from '../comun/unidades'
import { direccionDe } from './angulos'
import { PASO, PENSAR, PIDE, SIN_ZONA } from './codigos'
import type { Juego } from './juego'
import { despejado, hayAlguien, ocupado, posar } from './lugares'
import type { Accion, Guardia, Via } from './tipos'

/** Arrived when this near on both axes, mm. */
export const LLEGA = 350
/** Room that somebody takes at a place, m. */
const JUNTO = 0.5
/** Ways are measured in steps of 50 mm: 10 m. */
const CERCA = 200
/** Look-around, steps, and how long each side takes. */
const VISTAZO = 92
const LADO = 30
/** Guards with an even rank walk beside the middle, so that two don't share one line; m. */
const DESVIO = 0.23
/** Steps without getting nearer to a waypoint until he tries another way. */
const ATASCO = 30
/** At a waypoint, m. */
const PASADO = 0.25

/** Poses of a challenge room in which a guard doesn't think. */
const SIN_PENSAR: ReadonlySet<Accion> = new Set(['finge', 'despierta', 'disfraz', 'debil', 'nodo15'])

const ESTADOS: Record<number, ((juego: Juego, g: Guardia) => void) | undefined> = {
  [PENSAR.patrulla]: (juego, g) => juego.thPatrulla(g),
  [PENSAR.ruido]: (juego, g) => juego.thRuido(g),
  [PENSAR.caja]: (juego, g) => juego.thCaja(g),
  [PENSAR.golpeado]: (juego, g) => juego.thGolpeado(g),
  [PENSAR.huellas]: (juego, g) => juego.thHuellas(g),
  [PENSAR.volver]: (juego, g) => juego.thVolver(g),
  [PENSAR.descubrir]: (juego, g) => juego.thDescubrir(g),
  [PENSAR.perseguir]: (juego, g) => juego.thPerseguir(g),
  [PENSAR.atacar]: (juego, g) => juego.thAtacar(g),
  [PENSAR.irPunto]: (juego, g) => juego.thIrPunto(g),
  [PENSAR.evasionIr]: (juego, g) => juego.thEvasionIr(g),
  [PENSAR.buscar]: (juego, g) => juego.thBuscar(g),
}

export function pensar(juego: Juego, g: Guardia): void {
  const { think, pad } = g
  pad.dir = -1
  pad.press = 0
  if (SIN_PENSAR.has(g.accion)) return
  think.c3++
  if (seguirModo(juego, g)) return
  const estado = ESTADOS[think.t2]
  if (estado) estado(juego, g)
  else juego.thPatrulla(g)
}

/** The commander's mode changes what a guard is about. True when that was all for this step. */
function seguirModo(juego: Juego, g: Guardia): boolean {
  const { think } = g
  const { modo } = juego.com
  const descubre = think.t2 === PENSAR.descubrir
  if (think.t1 === 0 && modo !== 0) {
    if (descubre) think.t1 = 1
    else juego.entrarAlerta(g)
    return !descubre
  }
  if (think.t1 === 1 && modo !== 1 && !descubre) {
    juego.entrarEvasion(g)
    return true
  }
  if (think.t1 === 2 && modo === 1 && !descubre) {
    juego.entrarAlerta(g)
    return true
  }
  if (think.t1 === 2 && modo === 0) {
    think.t1 = 0
    if (!descubre && think.t2 !== PENSAR.golpeado) {
      think.t2 = PENSAR.volver
      juego.paso(g, PASO.volver.LLAMAR)
    }
  }
  return false
}

/** Begins a sub-step of the present state. */
export function paso({ think }: Guardia, t3: number): void {
  think.t3 = t3
  think.c3 = 0
  think.l = 0
}

export function cerca({ o }: Guardia, p: Vector3, r: number): boolean {
  return Math.hypot(p.x - o.position.x, p.z - o.position.z) < r
}

/** Heads straight for a point; true when within `r` mm on both axes. */
export function directo(juego: Juego, g: Guardia, p: Vector3, r: number): boolean {
  const { o, pad } = g
  const dx = p.x - o.position.x
  const dz = p.z - o.position.z
  const falta = Math.max(Math.abs(dx), Math.abs(dz)) - r * MM
  // Where somebody stands already, beside him is near enough.
  if (falta < 0 || (falta < JUNTO && ocupado(juego, p, JUNTO, g, false))) return true
  pad.dir = direccionDe(dx, dz)
  return false
}

/**
 * Heads for a point from zone to zone; true on arrival. With `teletransporte` a guard out of the picture
 * may skip a part of a long way.
 */
export function navegarA(juego: Juego, g: Guardia, p: Vector3, teletransporte: boolean): boolean {
  const { think } = g
  const pos = g.o.position
  if (!juego.zonas.length) return juego.directo(g, p, LLEGA)
  g.dirZona = juego.direccion(pos, g.dirZona)
  if (!think.objDirP || think.objDirP.distanceTo(p) > MM) {
    think.objDirP = (think.objDirP ?? new Vector3()).copy(p)
    think.objDir = juego.direccion(p)
  }
  const meta = think.objDir & 0xff
  if (meta === SIN_ZONA) return juego.directo(g, p, LLEGA)
  if (teletransporte && g.accion === 'camina' && !juego.ctx.enPantalla(pos)) saltar(juego, g, meta)

  let via = think.pasoZona
  // Zones overlap: he may stand where he was sent to in a doorway and still count as in the room before it.
  const llego = via !== null && Math.abs(via.p.y - pos.y) < 1 && juego.cerca(g, via.p, PASADO)
  if (via && llego) g.dirZona = via.dir
  if (juego.dentroZona(juego.zonas[meta], pos) && (!via?.centros || llego)) {
    think.pasoZona = null
    if (juego.directo(g, p, LLEGA)) return true
    if (!avanza(g, p)) porElMedio(juego, g)
    return false
  }
  const otra = via?.ao !== think.objDir
  if (!via || otra || (via.centros ? llego : juego.alcance(g.dirZona, via.dir) === 0)) {
    const centros = !otra && via?.centros === true
    const par = !centros && g.rank % 2 === 0
    via = tomarVia(juego, g, juego.navegarDir(g.dirZona, think.objDir, pos, par), centros)
    if (par) {
      const orvek = juego.ctx.rig.position
      via.p.x += impar(orvek.x) ? DESVIO : -DESVIO
      via.p.z += impar(orvek.z) ? DESVIO : -DESVIO
    }
  } else if (!avanza(g, via.p)) via = porElMedio(juego, g)
  g.pad.dir = direccionDe(via.p.x - pos.x, via.p.z - pos.z)
  return false
}

/** Puts him further along his way, where nobody sees it and nobody stands. */
function saltar(juego: Juego, g: Guardia, meta: number): void {
  const aqui = g.dirZona & 0xff
  const z = juego.boundOutZone(meta, aqui, CERCA)
  if (z < 0 || z === aqui) return
  const { p } = juego.zonas[z]
  if (juego.ctx.enPantalla(p) || hayAlguien(juego, p, g)) return
  posar(juego, g, p)
  g.think.pasoZona = null
}

/** The next zone's middle, or the target itself, is where he goes now. */
function tomarVia(juego: Juego, { think }: Guardia, z: number, centros: boolean): Via {
  const via = (think.pasoZona ??= { ao: 0, dir: 0, p: new Vector3(), centros })
  via.ao = think.objDir
  via.dir = z | (z << 8)
  via.p.copy(juego.zonas[z]?.p ?? think.objDirP)
  via.centros = centros
  return via
}

/** A corner or the others led him off his way: from middle to middle of the zones it is always clear. */
function porElMedio(juego: Juego, g: Guardia): Via {
  const { think, dirZona } = g
  const { y } = g.o.position
  const ya = think.pasoZona?.centros ? think.pasoZona.dir & 0xff : -1
  const sirve = (z: number) => z !== ya && Math.abs((juego.zonas[z]?.p.y ?? Infinity) - y) < 1
  const z = [dirZona & 0xff, dirZona >> 8].find(sirve) ?? juego.zonaOCercana(g.o.position)
  return tomarVia(juego, g, z, true)
}

/** False when he hasn't come nearer to the point for a while. */
export function avanza({ o, think }: Guardia, p: Vector3): boolean {
  const { avance: a } = think
  const falta = Math.hypot(p.x - o.position.x, p.z - o.position.z)
  if (falta < a.falta - 0.1 || a.p.distanceToSquared(p) > 0.01) {
    a.p.copy(p)
    a.falta = falta
    a.parado = 0
  }
  if (++a.parado < ATASCO) return true
  a.parado = 0
  return false
}

/** Whether a coordinate in whole mm is odd. */
const impar = (m: number) => (Math.round(m / MM) & 1) === 1

/** Looks to one side and the other; true when done. */
export function mirarAlrededor(juego: Juego, g: Guardia): boolean {
  const { think, pad, rank } = g
  if (think.l === 0) g.turn = despejado(juego, g)
  const v = Math.floor(think.l / LADO) + rank
  if (v === 1 || v === 4) pad.press |= PIDE.mirarI
  else if (v === 2 || v === 5) pad.press |= PIDE.mirarD
  return ++think.l >= VISTAZO
}

/** Nothing there: back to the route, or on with the search while there is one. */
export function thinkReset2(juego: Juego, g: Guardia): void {
  const { think } = g
  if (think.t1 !== 0) {
    juego.entrarEvasion(g)
    return
  }
  think.t2 = PENSAR.patrulla
  juego.paso(g, PASO.patrulla.RODEAR)
  think.objetivo.copy(g.nodos[think.nodo].p)
  const lejos = juego.distZona(juego.zonaOCercana(g.o.position), juego.zonaOCercana(think.objetivo))
  g.pad.mode = lejos < CERCA ? 0 : 1
}
