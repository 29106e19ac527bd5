// A guard's brain. It never moves the body: it writes what it wants into the pad and `turn`, and the body
// carries it out in the same step. Here: the frame of a thought, and finding the way.
import { Vector3 } from 'three'
import { MM } from '../comun/unidades'
import { direccionDe } from './angulos'
import { PENSAR, PIDE, SIN_DIRECCION, SIN_ZONA } from './codigos'
import type { Juego } from './juego'
import type { Accion, Guardia } from './tipos'

/** Arrived when this near on both axes, mm. */
export const LLEGA = 350
/** Ways are measured in steps of 50 mm: 10 m. */
const CERCA = 200
/** Look-around, steps, and how long each side takes. */
const VISTAZO = 92
const LADO = 30
/** Guards with an even rank walk beside the middle, so that two don't share one line; m. */
const DESVIO = 0.23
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
      juego.paso(g, 3)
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
export function directo({ o, pad }: Guardia, p: Vector3, r: number): boolean {
  const dx = p.x - o.position.x
  const dz = p.z - o.position.z
  if (Math.abs(dx) < r * MM && Math.abs(dz) < r * MM) return true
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

  if (teletransporte && g.accion === 'camina' && !juego.ctx.enPantalla(pos)) {
    const aqui = g.dirZona & 0xff
    const z = juego.boundOutZone(meta, aqui, CERCA)
    if (z >= 0 && z !== aqui && !juego.ctx.enPantalla(juego.zonas[z].p)) {
      pos.copy(juego.zonas[z].p)
      pos.y += 1
      g.dirZona = juego.direccion(pos, SIN_DIRECCION)
      think.pasoZona = null
    }
  }

  if (juego.dentroZona(juego.zonas[meta], pos)) {
    think.pasoZona = null
    return juego.directo(g, p, LLEGA)
  }
  let via = think.pasoZona
  // Zones overlap: he may stand where he was sent to in a doorway and still count as in the room before it.
  if (via && Math.abs(via.p.y - pos.y) < 1 && juego.cerca(g, via.p, PASADO)) g.dirZona = via.dir
  if (!via || via.ao !== think.objDir || juego.alcance(g.dirZona, via.dir) === 0) {
    via = think.pasoZona ??= { ao: 0, dir: 0, p: new Vector3() }
    const par = g.rank % 2 === 0
    const z = juego.navegarDir(g.dirZona, think.objDir, pos, par)
    via.ao = think.objDir
    via.dir = z | (z << 8)
    via.p.copy(juego.zonas[z]?.p ?? p)
    if (par) {
      const orvek = juego.ctx.rig.position
      via.p.x += impar(orvek.x) ? DESVIO : -DESVIO
      via.p.z += impar(orvek.z) ? DESVIO : -DESVIO
    }
  }
  g.pad.dir = direccionDe(via.p.x - pos.x, via.p.z - pos.z)
  return false
}

/** Whether a coordinate in whole mm is odd. */
const impar = (m: number) => (Math.round(m / MM) & 1) === 1

/** Looks to one side and the other; true when done. */
export function mirarAlrededor({ think, pad, rank }: Guardia): boolean {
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
  juego.paso(g, 0)
  think.objetivo.copy(g.nodos[think.nodo].p)
  const lejos = juego.distZona(juego.zonaOCercana(g.o.position), juego.zonaOCercana(think.objetivo))
  g.pad.mode = lejos < CERCA ? 0 : 1
}
