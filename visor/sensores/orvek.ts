// The player, as devices sense him, and what they do to him and to others.
import { Vector3 } from 'three'
import { ANG, aMm, limitar, MM } from '../comun/unidades'
import { ALT_CONTROL, ALT_ORVEK, type Guardia, MODO } from '../juego'
import { and12, choca } from './angulos'
import { Camara } from './camara'
import { MEDIO } from './constantes'
import { GunCam } from './guncam'
import type { Sensores } from './sensores'
import type { InfoOrvek, OrvekAjeno } from './tipos'

/** State bit by stance. */
const POSTURA = [0, 0x20, 0x40] as const
const EN_CAJA = 0x1000
const CABEZA = 1550
const ANCHO = 300

export const nuevaInfo = (): InfoOrvek => ({
  visible: false,
  mov: new Vector3(),
  tam: new Vector3(ANCHO, 700, ANCHO),
  hzd: 0,
  estado: 0,
  caja: false,
  sigilo: false,
  ducto: false,
  dir: 0,
  cabeza: new Vector3(),
})

const segunReglas: OrvekAjeno = {
  pos: new Vector3(),
  postura: 0,
  caja: false,
  sigilo: false,
  ducto: false,
  visible: false,
}

function leerReglas({ ctx: { juego } }: Sensores): OrvekAjeno {
  const o = segunReglas
  o.visible = false
  if (!juego) return o
  o.visible = juego.activo && !juego.muerto && !juego.ctx.vuelo()
  o.pos.copy(juego.ctx.rig.position)
  o.postura = juego.postura()
  o.caja = juego.ctx.inventario?.enCaja ?? false
  o.sigilo = juego.sigilo()
  o.ducto = juego.ctx.enDucto?.() ?? false
  o.yaw = juego.ctx.yawOrvek?.() ?? 0
  return o
}

export function infoOrvek(S: Sensores): void {
  const { sn } = S
  const o = S.ctx.orvek ?? leerReglas(S)
  const alto = ALT_ORVEK[o.postura] ?? ALT_ORVEK[0]
  sn.visible = o.visible
  sn.mov.copy(o.pos).divideScalar(MM).round()
  const piso = sn.mov.y
  sn.mov.y += alto
  sn.tam.set(ANCHO, limitar(alto, 500, 700), ANCHO)
  sn.hzd = piso + aMm(ALT_CONTROL[o.postura] ?? ALT_CONTROL[0])
  sn.caja = o.caja
  sn.estado = (POSTURA[o.postura] ?? 0) | (o.caja ? EN_CAJA : 0)
  sn.sigilo = o.sigilo
  sn.ducto = o.ducto
  sn.dir = and12(Math.round(((o.yaw ?? 0) + Math.PI) / ANG))
  if (o.cabeza) sn.cabeza.copy(o.cabeza).divideScalar(MM)
  else sn.cabeza.set(sn.mov.x, piso + CABEZA, sn.mov.z)
}

// ---------------------------------------------------------------- harm

/** Adds to what he feels at the end of this tick; false when nothing can hurt him now. */
export function dañarOrvek(S: Sensores, n: number, modo: number, fuerza: Vector3 | null): boolean {
  if (!S.sn.visible || !S.dañable()) return false
  const d = (S.dañoPend ??= { n: 0, modo, x: 0, z: 0 })
  d.n += n
  d.modo = modo
  if (fuerza) {
    d.x += fuerza.x
    d.z += fuerza.z
  }
  return true
}

/** He is hurt once a tick: after the first blow nothing else would reach him. */
export function aplicarDaño(S: Sensores): void {
  const { dañoPend: d, ctx } = S
  if (!d) return
  S.dañoPend = null
  const hecho = ctx.juego?.dañoOrvek(d.n, d.modo, d.x || d.z ? { x: d.x, z: d.z } : null)
  if (hecho && ctx.juego && d.modo === MODO.derribo) ctx.juego.ov.causa = 'explosion'
}

const vivos: Guardia[] = []

/** The list is reused: read it before the next call. */
export function guardias({ ctx: { juego } }: Sensores): readonly Guardia[] {
  vivos.length = 0
  if (juego)
    for (const g of juego.ctx.guardias) if (!g.inactivo && !g.faseout && g.accion !== 'muerto') vivos.push(g)
  return vivos
}

export const TAM_GUARDIA = new Vector3(300, 900, 300)
const centro = new Vector3()

/** Middle of a guard's box; reused. */
export function cajaGuardia(g: Guardia): Vector3 {
  centro.copy(g.o.position).divideScalar(MM).y += 900
  return centro
}

const MEDIO_APARATO = new Vector3(MEDIO, MEDIO, MEDIO)

/** Hits player, guards and cameras in a box. */
export function poder(S: Sensores, c: Vector3, s: Vector3, n: number, modo: number): void {
  const { sn } = S
  if (sn.visible && choca(sn.mov, sn.tam, c, s)) S.dañarOrvek(n, modo)
  for (const g of S.guardias())
    if (choca(S.cajaGuardia(g), S.tamGuardia, c, s)) S.ctx.juego?.dañar(g, n, MODO.bala)
  golpear(S, c, s, modo)
}

/** Cameras and guns whose box it meets feel it in their next step. */
export function golpear(S: Sensores, c: Vector3, s: Vector3, modo: number): void {
  for (const d of S.lista)
    if ((d instanceof Camara || d instanceof GunCam) && d.dest === 0 && choca(d.mov, MEDIO_APARATO, c, s))
      d.golpe = modo
}
