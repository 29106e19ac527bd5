// Guards of the challenge rooms: suspects who lie as if dead, hold a disguise, or are knocked against a
// wall. Rooms give a guard his variant record (`myst`) and install their own rules.
import { RUIDO } from '../comun/ruidos'
import { ANG } from '../comun/unidades'
import type { Cuerpo } from './acciones'
import { difAbs, direccionDe } from './angulos'
import { terminado } from './clips'
import { A, CUERPO } from './codigos'
import type { Juego } from './juego'
import type { Accion, Guardia } from './tipos'

/** Flag bit that is cleared when he is found out. */
const DISIMULA = 0x100
const SIN_FIN = Number.POSITIVE_INFINITY
/** Near enough to notice, mm. */
const CERCA = 2000
const LEJOS = 2501

const UNA_VEZ = { loop: false }

/** Who is down, held or already hit doesn't hit the wall. */
const SIN_CHOQUE: ReadonlySet<Accion> = new Set(['muerto', 'cuelloRoto', 'cae', 'piso', 'agarrado', 'choque'])

export function chocarPared(juego: Juego, g: Guardia): void {
  if (SIN_CHOQUE.has(g.accion)) return
  juego.quitarSuperpuesta(g)
  juego.seVR?.(0xd4, g.o.position)
  if (g.myst) g.myst.k &= ~DISIMULA
  juego.cambiar(g, 'choque', A.EMPUJADO_ATRAS, UNA_VEZ)
}

export function fingirMuerto(juego: Juego, g: Guardia): void {
  juego.quitarSuperpuesta(g)
  juego.cambiar(g, 'finge', A.PISO_ABAJO)
}

export function despertarMystery(juego: Juego, g: Guardia): void {
  if (g.accion !== 'finge') return
  juego.seVR?.(0xde, g.o.position)
  juego.cambiar(g, 'despierta', A.LEVANTA_GOLPE_ABAJO, UNA_VEZ)
}

/** Only who stands or walks by himself strikes a pose. */
const LIBRE: ReadonlySet<Accion> = new Set(['quieto', 'camina'])

/** The node actions that only suspects know. False: it is none of them, or he is held or down. */
export function posarNodo(juego: Juego, g: Guardia, accion: number, espera: number): boolean {
  if (!LIBRE.has(g.accion)) return false
  const pasos = espera === 6 ? SIN_FIN : g.esperas[espera]
  if (accion === 10) juego.chocarPared(g)
  else if (accion === 11) posar(juego, g, 'disfraz', pasos, A.PARADO)
  else if (accion === 14) posar(juego, g, 'debil', pasos, A.PARADO)
  else if (accion === 15) {
    const cuadros = juego.cuadrosClip(A.NODO15)
    posar(juego, g, 'nodo15', pasos, cuadros ? A.NODO15 : A.PARADO)
    g.tNodo15 = cuadros || 45
  } else return false
  return true
}

function posar(juego: Juego, g: Guardia, accion: Accion, pasos: number, idx: number): void {
  juego.quitarSuperpuesta(g)
  juego.cambiar(g, accion, idx, idx === A.NODO15 ? UNA_VEZ : undefined)
  g.esperaNodo = pasos
  g.subMyst = 0
  g.tSub = 0
  g.tSE = 0
}

/** One step of a pose's wait; true when it ended. */
function fin(juego: Juego, g: Guardia): boolean {
  if (--g.esperaNodo > 0) return false
  juego.cambiar(g, 'quieto', A.PARADO)
  return true
}

const choque: Cuerpo = (juego, g, vista) => {
  g.vision.len = vista
  g.actStatus |= CUERPO.reaccion
  if (g.tAcc === 17) {
    juego.seVR?.(0x33, g.o.position)
    juego.setRuido(RUIDO.LLAMA, 4, g.o.position)
  } else if (g.tAcc === 44) juego.ponerClip(g, A.PISO_ARRIBA)
  else if (g.tAcc === 104) juego.ponerClip(g, A.LEVANTA_GOLPE_ESPALDA, UNA_VEZ)
  else if (g.tAcc > 104 && terminado(g)) juego.cambiar(g, 'quieto', A.PARADO)
}

const finge: Cuerpo = (_juego, g) => {
  g.actStatus |= CUERPO.piso
}

const despierta: Cuerpo = (juego, g) => {
  g.actStatus |= CUERPO.reaccion
  if (g.tAcc === 68) juego.ponerClip(g, A.ESTIRARSE, UNA_VEZ)
  else if (g.tAcc === 78) juego.seVR?.(0x92, g.o.position)
  else if (g.tAcc > 80 && terminado(g)) juego.cambiar(g, 'quieto', A.PARADO)
}

/** Drops the disguise while the player is near. */
const disfraz: Cuerpo = (juego, g, vista) => {
  g.vision.len = vista
  const d = juego.distOrvek(g)
  g.tSub++
  if (g.subMyst === 0 && d < CERCA) {
    g.subMyst = 26
    g.tSub = 0
    juego.ponerClip(g, A.POSE_I2, UNA_VEZ)
  } else if (g.subMyst === 26) {
    if (g.tSub === 10) juego.seVR?.(0xd9, g.o.position)
    if (terminado(g)) {
      g.subMyst = 25
      juego.ponerClip(g, A.POSE_I)
    }
  } else if (g.subMyst === 25 && d >= LEJOS) {
    g.subMyst = 0
    juego.ponerClip(g, A.PARADO)
  }
  fin(juego, g)
}

/** Gives himself away by a sound, more often when the player looks at him. */
const debil: Cuerpo = (juego, g, vista) => {
  g.vision.len = vista
  if (juego.primeraPersonaVR?.() && juego.distOrvek(g) < CERCA) {
    const p = juego.ctx.rig.position
    const hacia = direccionDe(p.x - g.o.position.x, p.z - g.o.position.z)
    const yaw = juego.rumboOrvekVR?.() ?? null
    const rumbo = yaw === null ? hacia + 2048 : Math.round(yaw / ANG)
    if (++g.tSE > (difAbs(hacia, rumbo) < 1800 ? 40 : 20)) {
      g.tSE = 0
      juego.seVR?.(0xd5, g.o.position)
    }
  }
  fin(juego, g)
}

const nodo15: Cuerpo = (juego, g, vista) => {
  g.vision.len = vista
  if (g.tAcc > g.tNodo15) juego.cambiar(g, 'quieto', A.PARADO)
  else fin(juego, g)
}

/** Their bodies, beside those of ordinary guards. */
export const VARIANTES = { choque, finge, despierta, disfraz, debil, nodo15 }
