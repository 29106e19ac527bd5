// Doors and shutters: a leaf that slides out of its gap, and an invisible wall that stands in the gap while
// the leaf is less than half open.
import {
  BufferAttribute,
  BufferGeometry,
  DoubleSide,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  Vector3,
} from 'three'
import { PALABRA } from '../comun/palabras'
import type { Actor } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import type { Dinamicos } from './dinamicos'
import { cajaPropia, nombres, numero, numeros } from './opciones'
import type { CajaTrampa, InfoCuadro } from './tipos'

/**
 * What an actor's options replace: `-m` the leaf's way in mm, `-t` ticks that it takes, `-b` the box in which
 * somebody opens it, `-X` sounds of opening and closing, `-a` 1 begins open, `-l` names of the lamps beside it:
 * never its own, or they would take its messages.
 * `empuje`: the larger, the quicker the start and the softer the end.
 */
const TIPO = {
  DOOR: { ticks: 30, empuje: 2.5, sonidos: [192, 193] },
  SHUTTER: { ticks: 60, empuje: 0.8, sonidos: [197, 197] },
} as const
/** Part of the leaf that stays in sight when nobody says how far it slides, m. */
const ASOMA = 0.06
const ZUMBADOR = 35
/** Nobody may stand this near to the gap's middle when the leaf comes back, m. */
const ESPACIO = 0.38
/** Height of a body, m. */
const CUERPO = 1.8
/** From here on the gap is free. */
const LIBRE = 0.5

export const MENSAJE_PERSIANA = { abre: PALABRA.ABRE, cierra: PALABRA.CIERRA, mata: PALABRA.KILL } as const

export interface Puerta {
  o: Object3D
  actor: Actor
  mapa?: number
  /** Middle of the gap in metres. */
  centro: Vector3
  /** Boxes in which somebody opens it. Without any it opens by message. */
  trampas?: { cajas: CajaTrampa[] }[]
  /** Open requests of scripts. */
  contador: number
  forzada: 'abierta' | null
  /** 0 shut, 1 open. */
  f: number
  /** The same a tick ago. */
  antes: number
  /** As the last picture showed it. */
  vista: number
  abriendo: boolean
  /** It has buzzed at whoever stands before it. */
  zumbo: boolean
  cerrada: Vector3
  viaje: Vector3
  ticks: number
  empuje: number
  sonidos: readonly number[]
  lamparas: readonly number[]
  hueco: Hueco | null
  /** The gap's wall is in the list. */
  solida: boolean
}

/** The gap that the shut leaf fills: a line on the floor and two heights, and its wall. */
export interface Hueco {
  ax: number
  az: number
  bx: number
  bz: number
  y0: number
  y1: number
  muro: Mesh
}

const invisible = new MeshBasicMaterial({ side: DoubleSide, visible: false })

/** A quad through the middle of the leaf, across its thinnest side. */
function huecoDe(o: Object3D): Hueco | null {
  const caja = cajaPropia(o)
  if (caja.isEmpty()) return null
  const { min, max } = caja
  const porX = max.x - min.x >= max.z - min.z
  const x = (min.x + max.x) / 2
  const z = (min.z + max.z) / 2
  const a = porX ? new Vector3(min.x, min.y, z) : new Vector3(x, min.y, min.z)
  const b = porX ? new Vector3(max.x, min.y, z) : new Vector3(x, min.y, max.z)
  o.localToWorld(a)
  o.localToWorld(b)
  const y0 = a.y
  const y1 = y0 + (max.y - min.y)
  const g = new BufferGeometry()
  const p = [a.x, y0, a.z, b.x, y0, b.z, b.x, y1, b.z, a.x, y1, a.z]
  g.setAttribute('position', new BufferAttribute(new Float32Array(p), 3))
  g.setIndex([0, 1, 2, 0, 2, 3])
  const muro = new Mesh(g, invisible)
  muro.userData = { propio: true, sinColision: true }
  muro.matrixAutoUpdate = false
  return { ax: a.x, az: a.z, bx: b.x, bz: b.z, y0, y1, muro }
}

const enMetros = (n: readonly number[]) => new Vector3(n[0] * MM, n[1] * MM, n[2] * MM)

function viajeDe(a: Actor, o: Object3D): Vector3 {
  const m = numeros(a, 'm')
  if (m.length >= 3) return enMetros(m).applyQuaternion(o.quaternion)
  const caja = cajaPropia(o)
  const d = caja.isEmpty() ? new Vector3() : caja.getSize(new Vector3())
  if (a.tipo === 'SHUTTER') return new Vector3(0, Math.max(0, d.y - ASOMA), 0)
  const v = d.x >= d.z ? new Vector3(d.x - ASOMA, 0, 0) : new Vector3(0, 0, d.z - ASOMA)
  return v.applyQuaternion(o.quaternion)
}

export function crearPuerta(din: Dinamicos, a: Actor, o: Object3D): Puerta {
  const tipo = a.tipo === 'SHUTTER' ? TIPO.SHUTTER : TIPO.DOOR
  const hueco = huecoDe(o)
  const b = numeros(a, 'b')
  const x = numeros(a, 'X')
  const abierta = numero(a, 'a', 0) === 1
  const p: Puerta = {
    o,
    actor: a,
    mapa: a.mapa,
    centro: hueco
      ? new Vector3((hueco.ax + hueco.bx) / 2, (hueco.y0 + hueco.y1) / 2, (hueco.az + hueco.bz) / 2)
      : o.position.clone(),
    contador: 0,
    forzada: abierta ? 'abierta' : null,
    f: abierta ? 1 : 0,
    antes: abierta ? 1 : 0,
    vista: 0,
    abriendo: abierta,
    zumbo: false,
    cerrada: o.position.clone(),
    viaje: viajeDe(a, o),
    ticks: Math.max(1, numero(a, 't', tipo.ticks)),
    empuje: tipo.empuje,
    sonidos: x.length >= 2 ? x : tipo.sonidos,
    lamparas: nombres(a, 'l'),
    hueco,
    solida: false,
  }
  if (a.tipo === 'DOOR' && b.length >= 6)
    p.trampas = [{ cajas: [{ min: enMetros(b), max: enMetros(b.slice(3)) }] }]
  if (hueco) {
    din.mundo.add(hueco.muro)
    hueco.muro.updateMatrixWorld(true)
  }
  ponerMuro(din, p, !abierta)
  colocar(p, p.f)
  return p
}

function ponerMuro(din: Dinamicos, p: Puerta, si: boolean): void {
  const { paredes } = din
  if (p.solida === si || !p.hueco || !paredes) return
  p.solida = si
  if (si) paredes.push(p.hueco.muro)
  else {
    const i = paredes.indexOf(p.hueco.muro)
    if (i >= 0) paredes.splice(i, 1)
  }
  din.alCambiarParedes?.()
}

function colocar(p: Puerta, f: number): void {
  p.vista = f
  p.o.position.copy(p.cerrada).addScaledVector(p.viaje, f)
}

/** Where a body is tested against trap boxes: above the feet, so that thresholds don't matter. */
const TANTEO = 0.5

function enTrampas(p: Puerta, pos: Vector3): boolean {
  const { trampas } = p
  if (!trampas) return false
  const y = pos.y + TANTEO
  for (let i = 0; i < trampas.length; i++) {
    const { cajas } = trampas[i]
    for (let k = 0; k < cajas.length; k++) {
      const { min, max } = cajas[k]
      if (pos.x >= min.x && pos.x <= max.x && y >= min.y && y <= max.y && pos.z >= min.z && pos.z <= max.z)
        return true
    }
  }
  return false
}

/** Somebody stands before it who may pass. */
function pedida(din: Dinamicos, p: Puerta, info: InfoCuadro): boolean {
  if (!p.trampas) return false
  const { nombre } = p.actor
  let abre = false
  if (info.jugador && enTrampas(p, info.jugador)) {
    const v = din.puedeAbrir(nombre, true)
    abre = v.abre
    if (v.zumbador && !p.zumbo) din.sonido?.(ZUMBADOR, p.centro)
    if (!abre && !p.zumbo) din.alPuerta?.(p, 'niega')
    p.zumbo = !abre
  } else p.zumbo = false
  for (let i = 0; !abre && i < info.guardias.length; i++) {
    const g = info.guardias[i]
    abre = info.vivo(g) && enTrampas(p, g.o.position) && din.puedeAbrir(nombre, false).abre
  }
  return abre
}

function enHueco(h: Hueco, pos: Vector3): boolean {
  if (pos.y >= h.y1 || pos.y + CUERPO <= h.y0) return false
  const dx = h.bx - h.ax
  const dz = h.bz - h.az
  const l2 = dx * dx + dz * dz || 1
  const s = Math.min(1, Math.max(0, ((pos.x - h.ax) * dx + (pos.z - h.az) * dz) / l2))
  const x = pos.x - h.ax - dx * s
  const z = pos.z - h.az - dz * s
  return x * x + z * z < ESPACIO * ESPACIO
}

/** Somebody stands in the open gap: the leaf would shut him in. */
function ocupada({ hueco, solida }: Puerta, info: InfoCuadro): boolean {
  if (!hueco || solida) return false
  if (info.jugador && enHueco(hueco, info.jugador)) return true
  for (let i = 0; i < info.guardias.length; i++) {
    const g = info.guardias[i]
    if (!g.inactivo && enHueco(hueco, g.o.position)) return true
  }
  return false
}

/** What is left of the way after one more tick: fast at first, then ever slower, there in `ticks`. */
function resto(r: number, empuje: number, ticks: number): number {
  const cola = 1 / (Math.exp(empuje) - 1)
  return Math.max(0, (r + cola) * Math.exp(-empuje / ticks) - cola)
}

export function ticPuerta(din: Dinamicos, p: Puerta, info: InfoCuadro): void {
  if (!p.o.visible) {
    // Taken away by the script: nothing is left in the gap.
    ponerMuro(din, p, false)
    return
  }
  p.antes = p.f
  const abrir = p.forzada === 'abierta' || pedida(din, p, info) || (p.f > 0 && ocupada(p, info))
  if (abrir !== p.abriendo) {
    p.abriendo = abrir
    din.sonido?.(p.sonidos[abrir ? 0 : 1], p.centro)
    din.alPuerta?.(p, abrir ? 'abre' : 'cierra')
  }
  if (abrir ? p.f >= 1 : p.f <= 0) return
  const r = resto(abrir ? 1 - p.f : p.f, p.empuje, p.ticks)
  p.f = r < 1e-4 ? (abrir ? 1 : 0) : abrir ? 1 - r : r
  ponerMuro(din, p, p.f < LIBRE)
}

export function dibujarPuerta(p: Puerta, fraccion: number): void {
  const f = p.antes + (p.f - p.antes) * fraccion
  if (f !== p.vista) colocar(p, f)
}

/** Way from `o` along `d` to the shut leaf, in lengths of `d`; Infinity when it isn't in the way. */
export function crucePuerta({ hueco: h, solida }: Puerta, o: Vector3, d: Vector3): number {
  if (!h || !solida) return Infinity
  const vx = h.bx - h.ax
  const vz = h.bz - h.az
  const den = d.x * vz - d.z * vx
  if (Math.abs(den) < 1e-12) return Infinity
  const wx = h.ax - o.x
  const wz = h.az - o.z
  const t = (wx * vz - wz * vx) / den
  const s = (wx * d.z - wz * d.x) / den
  if (t < 0 || s < 0 || s > 1) return Infinity
  const y = o.y + d.y * t
  return y >= h.y0 && y <= h.y1 ? t : Infinity
}

/** Shutters have no rules of their own: they do what they are told. */
export function mensajePersiana(p: Puerta, m: number): boolean {
  if (m === MENSAJE_PERSIANA.abre) p.forzada = 'abierta'
  else if (m === MENSAJE_PERSIANA.cierra) p.forzada = null
  else if (m === MENSAJE_PERSIANA.mata) p.o.visible = false
  else return false
  return true
}

export function soltarPuerta(din: Dinamicos, p: Puerta): void {
  if (!p.hueco) return
  const i = din.paredes?.indexOf(p.hueco.muro) ?? -1
  if (i >= 0) din.paredes?.splice(i, 1)
  p.hueco.muro.removeFromParent()
  p.hueco.muro.geometry.dispose()
}
