// What a soldier sees of the player, and how sure of him he grows.
import { Vector3 } from 'three'
import { PARED } from '../comun/tipos_nivel'
import { limitar, MM } from '../comun/unidades'
import { difAbs, direccionDe } from '../juego'
import type { Zako } from './soldado'

/** Sight: how far, how much higher or lower, and how far to each side; nearer than that he needn't look. */
const LARGO = 6000
const ALTO = 2000
const LADO = 512
const PEGADO = 500
const BAJA = 4

const ojo = new Vector3()

/** His eye, in metres. */
export function posControl({ g }: Zako, p: Vector3): Vector3 {
  p.copy(g!.o.position).y += 1
  return p
}

export function ver(z: Zako): void {
  const { J, familia } = z
  const g = z.g!
  const com = z.comandante
  const punto = com ? com.posOrvek() : J.puntoOrvek(otro)
  posControl(z, ojo)
  z.ovDir = g.ovDir = direccionDe(punto.x - ojo.x, punto.z - ojo.z)
  z.ovDis = g.ovDis = Math.round(ojo.distanceTo(punto) / MM)
  if (familia?.siempreVe) {
    z.vista = 2
    return
  }
  if (!J.activo || J.ctx.vuelo() || J.muerto || J.ctx.enDucto?.()) {
    z.vista = 0
    return
  }
  // They take turns to look: one sight ray a step, however many they are.
  if (com && com.time % com.nVigias !== z.indice) return
  const ve =
    z.ovDis <= LARGO &&
    Math.abs(punto.y - ojo.y) / MM <= ALTO &&
    (z.ovDis < PEGADO || difAbs(g.facedir, z.ovDir) < LADO) &&
    z.libre(ojo, punto)
  z.vista = !ve ? 0 : z.ovDis > g.vision.len ? 1 : 2
}
const otro = new Vector3()

/** No wall that stops a look stands between; the storeys of a tower have walls of their own. */
export function libre({ J, mgr: { torre } }: Zako, a: Vector3, b: Vector3): boolean {
  if (!J.libre(a, b)) return false
  if (!torre) return true
  const largo = a.distanceTo(b)
  if (largo < MM) return true
  const dx = (b.x - a.x) / largo
  const dy = (b.y - a.y) / largo
  const dz = (b.z - a.z) / largo
  return torre.muros.rayo(a.x, a.y, a.z, dx, dy, dz, largo, PARED.vista) === Infinity
}

export function nivelAlerta(z: Zako): void {
  const g = z.g!
  const { vista } = z
  // Whoever has crept into a duct before his eyes isn't forgotten.
  const sabe = vista === 0 && g.vision.b94 === 2 && g.vision.len > 0 && z.J.ctx.enDucto?.() === true
  if (!sabe) {
    z.alerta = limitar(z.alerta + (vista === 2 ? 1 : vista === 1 ? -1 : -BAJA), 0, 255)
    g.vision.b94 = vista
  }
  g.vision.b92 = vista
  g.alertLevel = z.alerta
}
