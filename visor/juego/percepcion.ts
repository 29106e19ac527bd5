// What each guard sees, hears and feels, and how sure of the player he grows. All hear one noise: the
// strongest of the moment.
import { Vector3 } from 'three'
import { IT } from '../comun/equipo'
import { alcanceDe, hastaGuardias } from '../comun/ruidos'
import { MM } from '../comun/unidades'
import { difAbs, direccionDe } from './angulos'
import { CUERPO, PENSAR, PERCIBE, SABE } from './codigos'
import type { Juego } from './juego'
import type { Guardia } from './tipos'

/** Type of the guards that see him through his camouflage. */
const VE_SIGILO = 83
/** Beyond his sight's length a guard still makes out a shape, mm. */
const VISTA_EXTRA = 2000
const ALTO_VISTA = 2000
/** So near that he needn't look that way, mm. */
const PEGADO = 500

/** The noise is replaced by a stronger one, or by one as strong that lasts longer. */
export function setRuido({ ruido }: Juego, p: number, len: number, pos: Vector3): void {
  if (p < ruido.p || (p === ruido.p && len <= ruido.len)) return
  ruido.p = p
  ruido.len = len
  ruido.pos.copy(pos)
}

export function gastarRuido({ ruido }: Juego): void {
  if (ruido.len > 0 && --ruido.len === 0) ruido.p = 0
}

export const sigilo = (juego: Juego): boolean => juego.ctx.inventario?.item === IT.STEALTH

/** One guard looks in each step, in turn: a single sight ray, however many there are. */
export const aQuienToca = (juego: Juego, vivos: Guardia[]): Guardia | null =>
  vivos[juego.com.frame % vivos.length] ?? null

const ojo = new Vector3()

export function vision(juego: Juego, g: Guardia, punto: Vector3, espectador: boolean): void {
  ojo.copy(g.o.position)
  if (!g.altCtrl) ojo.y += 1
  g.ovDir = direccionDe(punto.x - ojo.x, punto.z - ojo.z)
  g.ovDis = Math.round(ojo.distanceTo(punto) / MM)
  const { vision: v } = g
  if (
    espectador ||
    (g.myst && 'MCD'.includes(g.myst.b)) ||
    (juego.sigilo() && g.tipo !== VE_SIGILO) ||
    juego.ctx.enDucto?.()
  ) {
    v.b92 = 0
    return
  }
  if (g !== (juego.turno ?? aQuienToca(juego, juego.activos()))) return
  const ve =
    g.ovDis <= juego.com.vista[juego.com.modo] + VISTA_EXTRA &&
    Math.abs(punto.y - ojo.y) / MM <= ALTO_VISTA &&
    (g.ovDis < PEGADO || difAbs(g.facedir, g.ovDir) < v.angle) &&
    juego.libre(ojo, punto)
  v.b92 = !ve ? 0 : g.ovDis > v.len ? 1 : 2
}

export function flagsPercepcion(juego: Juego, g: Guardia): void {
  g.ba1 = 0
  if (oye(juego, g)) {
    const { ruido } = juego
    g.ba1 |= PERCIBE.ruido
    g.ruidoP = ruido.p
    g.ruidoPos.copy(ruido.pos)
    if (alcanceDe(ruido.p).camino) ruido.p = 0
  }
  // The player's weapons hit between two steps.
  const golpe = g.dañoFrame === juego.frame || g.dañoFrame > g.dañoVisto
  g.dañoVisto = g.dañoFrame
  if (juego.com.modo === 1) return
  mirarCaja(juego, g)
  if (golpe || g.capturado) g.ba1 |= PERCIBE.golpe
  if (toca(juego, g)) g.ba1 |= PERCIBE.golpe | PERCIBE.contacto
  if (g.ba3 & SABE.huellas && g.think.t2 !== PENSAR.huellas && juego.huellas.activas > 0) {
    const mm = juego.movGuardia(g, ojo)
    if (!juego.enTrampa('asiato', mm) && !juego.enTrampa('poolato', mm)) return
    const huella = juego.huellaCercana(g, mm)
    if (huella < 0) return
    g.huella = huella
    g.ba1 |= PERCIBE.huella
  }
}

function oye({ ruido, com }: Juego, g: Guardia): boolean {
  if (!(g.ba3 & SABE.oir) || ruido.p === 0) return false
  if (g.actStatus & (CUERPO.reaccion | CUERPO.piso | CUERPO.muerto)) return false
  const alcance = alcanceDe(ruido.p)
  if (alcance.camino) return com.oyente === g
  return g.o.position.distanceTo(ruido.pos) / MM < hastaGuardias(alcance, com.ruidoDis)
}

function mirarCaja(juego: Juego, g: Guardia): void {
  const { ctx } = juego
  const v = ctx.inventario?.cajaVista(
    g,
    g.vision.b92,
    ctx.rig.position,
    ctx.yawOrvek?.() ?? 0,
    juego.com.modo,
  )
  if (!v?.caja) return
  g.vision.b92 = 0
  g.ba1 |= PERCIBE.caja
  if (v.sospecha) g.ba1 |= PERCIBE.cajaRara
  if (v.cerca) g.ba1 |= PERCIBE.cajaCerca
}

/** The player's body brushes against the guard's. */
function toca(juego: Juego, g: Guardia): boolean {
  const { ctx } = juego
  if (!juego.activo || g.actStatus & (CUERPO.piso | CUERPO.muerto)) return false
  const a = g.o.position
  const b = ctx.rig.position
  if (Math.abs(a.x - b.x) >= 0.5 || Math.abs(a.z - b.z) >= 0.5 || Math.abs(a.y - b.y) >= 0.8) return false
  return !ctx.vuelo() && !(ctx.inventario?.enCaja && !juego.ov.mov)
}

export function nivelAlerta(juego: Juego, g: Guardia): void {
  const { vision: v } = g
  if (v.b92 === 2) {
    g.alertLevel = Math.min(255, g.alertLevel + 1)
    v.b94 = 2
  } else if (v.b92 === 1) {
    g.alertLevel = Math.max(0, g.alertLevel - 1)
    v.b94 = 1
  } else if (!(v.b94 === 2 && v.len > 0 && (juego.ctx.enDucto?.() || juego.noHidden()))) {
    g.alertLevel = Math.max(0, g.alertLevel - juego.com.decr)
    v.b94 = 0
  }
}
