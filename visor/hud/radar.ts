// The map of the radar: walls, guards and devices with their view cones, and the player in the middle.
import type { Tinte } from './atlas'
import { RADAR } from './disposicion'
import type { Firma } from './firma'
import { MEZCLA, Raster } from './raster'

interface Punto {
  readonly x: number
  readonly y: number
  readonly z: number
}

/** A guard, a device or a mine. Metres and radians. */
export interface PuntoRadar {
  p?: Punto | null
  /** Heading of the view cone. */
  r?: number
  /** Reach of the cone; 0 leaves the dot alone. */
  dis?: number
  /** Half the opening angle. */
  mitad?: number
  /** Whole opening angle, where `mitad` is absent. */
  ang?: number
  /** `celeste`, `rojo` or `amarillo`; without it `tipo`, `estado` and `alerta` decide. */
  color?: string
  tipo?: string
  estado?: string
  alerta?: boolean
  /** Within the player's height band; worked out from `p` when absent. */
  enAltura?: boolean
}

/** A wall in metres. `flags` bit 0x80 keeps it off the radar. */
export interface MuroRadar {
  a: readonly number[]
  b: readonly number[]
  h: number
  flags: number
}

export interface DatosRadar {
  segs?: readonly MuroRadar[] | null
  /** The player's feet. */
  yo?: Punto | null
  /** The player's view. */
  yaw?: number
  pitch?: number
  /** Turns the map: the view direction stays up. */
  giroRadar?: number
  /** False hides the player's own cone. */
  primeraPersona?: boolean
  guardias?: readonly PuntoRadar[] | null
  /** Mines and points that the script marks. */
  minas?: readonly PuntoRadar[] | null
}

/** Radar pixels for each metre. */
const ESCALA_RADAR = (13 / 4096) * 1000
/** The player's pixel. */
const CX = 34
const CY = 26
const OCULTO = 0x80
/** Height of the player's band: a wall outside it is drawn dim. */
const SOBRE = 1
const BAJO = 0.8
/** Points above or below these are a dark dot. */
const BANDA = 2

export const FONDO_NORMAL: Tinte = [0, 24, 24]
export const VERDE: Tinte = [0, 160, 72]
const MURO_LEJOS: Tinte = [0, 64, 0]
const NEGRO: Tinte = [0, 0, 0]
const CONO: Record<string, readonly [centro: Tinte, borde: Tinte]> = {
  celeste: [
    [0, 128, 128],
    [0, 0, 16],
  ],
  rojo: [
    [160, 0, 0],
    [16, 0, 0],
  ],
  amarillo: [
    [160, 160, 0],
    [8, 8, 0],
  ],
}
const ALCANCE_VISTA = 6.144
const MITAD_VISTA = (300 / 4096) * Math.PI * 2
const ORIGEN: Punto = { x: 0, y: 0, z: 0 }

/** Length in pixels of a cone of `dis` metres. */
export const largoCono = (dis: number): number => Math.trunc((Math.trunc(dis * ESCALA_RADAR) * 3) / 2)

function colorDe(q: PuntoRadar): keyof typeof CONO {
  if (q.color) return q.color in CONO ? q.color : 'celeste'
  if (/CAMERA|FENNICK/.test(q.tipo ?? '')) return 'amarillo'
  return (q.estado ? q.estado !== 'normal' : q.alerta) ? 'rojo' : 'celeste'
}

/** Where the map stands in this frame. */
const m = { px: 0, pz: 0, ix: 0, iz: 0, giro: 0, cos: 1, sen: 0 }

function centrar(yo: Punto, giro: number): void {
  m.px = yo.x * ESCALA_RADAR
  m.pz = yo.z * ESCALA_RADAR
  m.ix = CX - Math.trunc(m.px)
  m.iz = CY - Math.trunc(m.pz)
  m.giro = giro
  m.cos = Math.cos(giro)
  m.sen = Math.sin(giro)
}

// Without a turn the map moves in whole pixels, so that its walls keep their shape.
const enX = (x: number, z: number): number => {
  if (!m.giro) return m.ix + Math.trunc(x * ESCALA_RADAR)
  return CX + Math.trunc((x * ESCALA_RADAR - m.px) * m.cos - (z * ESCALA_RADAR - m.pz) * m.sen)
}
const enY = (x: number, z: number): number => {
  if (!m.giro) return m.iz + Math.trunc(z * ESCALA_RADAR)
  return CY + Math.trunc((x * ESCALA_RADAR - m.px) * m.sen + (z * ESCALA_RADAR - m.pz) * m.cos)
}

/** Bright walls of this frame, drawn after the dim ones: four numbers each. */
const cerca: number[] = []

function muros(R: Raster, segs: readonly MuroRadar[], y: number): void {
  cerca.length = 0
  const fuera = (py: number, h: number) => py > y + SOBRE || py + h < y - BAJO
  for (const s of segs) {
    if (s.flags & OCULTO) continue
    const [ax = 0, ay = 0, az = 0] = s.a
    const [bx = 0, by = 0, bz = 0] = s.b
    const x0 = enX(ax, az)
    const x1 = enX(bx, bz)
    if ((x0 < -2 && x1 < -2) || (x0 > 71 && x1 > 71)) continue
    const y0 = enY(ax, az)
    const y1 = enY(bx, bz)
    if ((y0 < -2 && y1 < -2) || (y0 > 54 && y1 > 54)) continue
    if (fuera(ay, s.h) && fuera(by, s.h)) R.linea(x0, y0, x1, y1, MURO_LEJOS)
    else cerca.push(x0, y0, x1, y1)
  }
  for (let n = 0; n < cerca.length; n += 4)
    R.linea(cerca[n] ?? 0, cerca[n + 1] ?? 0, cerca[n + 2] ?? 0, cerca[n + 3] ?? 0, VERDE)
}

/** Where a point lies on the map, and the length of its cone; −1 for one at another height. */
const lugar = { x: 0, y: 0, largo: 0 }

/** Finds the place of a point. False when it is too far away. */
function ubicar(q: PuntoRadar, yo: Punto): boolean {
  if (!q.p) return false
  const x = enX(q.p.x, q.p.z)
  const y = enY(q.p.x, q.p.z)
  if (x < -40 || x > 110 || y < -40 || y > 92) return false
  const dy = q.p.y - yo.y
  const largo = (q.enAltura ?? (dy >= -BANDA && dy < BANDA)) ? largoCono(q.dis ?? 4) : -1
  lugar.x = x
  lugar.y = y
  lugar.largo = largo
  return true
}

const mitadDe = (q: PuntoRadar): number => q.mitad ?? (q.ang ?? Math.PI / 2) / 2

function punto(R: Raster, q: PuntoRadar, yo: Punto, mina: boolean): void {
  if (!ubicar(q, yo)) return
  const { x, y, largo } = lugar
  if (largo < 0) {
    R.pix(x, y, 200, 0, 0, MEZCLA.opaca)
    return
  }
  const [centro, borde] = CONO[mina ? 'amarillo' : colorDe(q)] ?? [NEGRO, NEGRO]
  R.cono(x, y, (q.r ?? 0) - m.giro, mitadDe(q), largo, centro, borde)
  R.pix(x, y, 255, 100, 0, MEZCLA.opaca)
}

/** Whether the whole map, with a pixel around it, lies to the left of the way from (x, y) to (a, b). */
const aLaIzquierda = (x: number, y: number, a: number, b: number): boolean =>
  Math.max((a - x) * (-1 - y), (a - x) * (RADAR.h - y)) <
  Math.min((b - y) * (-1 - x), (b - y) * (RADAR.w - x))

/** Whether half a cone may show: the triangle of its origin and its ends along `r` and along the smaller angle `s`. */
function alcanza({ x, y, largo }: typeof lugar, r: number, s: number): boolean {
  const ax = x + Math.sin(r) * largo
  const ay = y + Math.cos(r) * largo
  const bx = x + Math.sin(s) * largo
  const by = y + Math.cos(s) * largo
  if (Math.max(x, ax, bx) < -1 || Math.min(x, ax, bx) > RADAR.w) return false
  if (Math.max(y, ay, by) < -1 || Math.min(y, ay, by) > RADAR.h) return false
  return !aLaIzquierda(x, y, ax, ay) && !aLaIzquierda(ax, ay, bx, by) && !aLaIzquierda(bx, by, x, y)
}

function verPunto(f: Firma, q: PuntoRadar, yo: Punto, mina: boolean): void {
  if (!ubicar(q, yo)) return
  const { x, y, largo } = lugar
  const r = (q.r ?? 0) - m.giro
  const mitad = mitadDe(q)
  // Most who walk beside the map look elsewhere.
  const fuera = x < 0 || x >= RADAR.w || y < 0 || y >= RADAR.h
  if (fuera && !alcanza(lugar, r + mitad, r) && !alcanza(lugar, r, r - mitad)) return
  f.ver(x + y * 1000)
  f.ver(largo)
  if (largo <= 0) return
  f.ver(mina ? 'amarillo' : colorDe(q))
  f.ver(r)
  f.ver(mitad)
}

/** Background and walls, which only change when the player has moved by a pixel. */
const fondo = new Raster(RADAR.w, RADAR.h)
let segsDe: DatosRadar['segs']
/** For what the walls were drawn. */
const puesto = new Float64Array(4).fill(Number.NaN)

function sinCambio(segs: DatosRadar['segs'], y: number): boolean {
  const x = m.giro ? m.px : m.ix
  const z = m.giro ? m.pz : m.iz
  if (segs === segsDe && x === puesto[0] && z === puesto[1] && m.giro === puesto[2] && y === puesto[3])
    return true
  segsDe = segs
  puesto[0] = x
  puesto[1] = z
  puesto[2] = m.giro
  puesto[3] = y
  return false
}

/** The walls have been drawn so often. */
let fondos = 0

function ponerFondo(d: DatosRadar): Punto {
  const yo = d.yo ?? ORIGEN
  centrar(yo, d.giroRadar ?? 0)
  if (sinCambio(d.segs, yo.y)) return yo
  fondos++
  fondo.limpiar()
  fondo.rect(0, 0, fondo.w, fondo.h, FONDO_NORMAL, MEZCLA.media)
  if (d.segs) muros(fondo, d.segs, yo.y)
  return yo
}

const largoVista = (pitch = 0): number => largoCono(ALCANCE_VISTA * Math.cos(pitch))

/** Names all that the map would show. */
export function verRadar(d: DatosRadar, f: Firma, puntos: boolean): void {
  const yo = ponerFondo(d)
  f.ver(fondos)
  if (!puntos) return
  if (d.guardias) for (const q of d.guardias) verPunto(f, q, yo, false)
  if (d.minas) for (const q of d.minas) verPunto(f, q, yo, true)
  if (d.primeraPersona === false) return
  f.ver(d.yaw)
  f.ver(largoVista(d.pitch))
}

/** Draws the map, all of it anew. `puntos` false: the blink's dark part, walls only. */
export function radarNormal(d: DatosRadar, R: Raster, puntos: boolean): void {
  const yo = ponerFondo(d)
  R.copiar(fondo)
  if (!puntos) return
  if (d.guardias) for (const q of d.guardias) punto(R, q, yo, false)
  if (d.minas) for (const q of d.minas) punto(R, q, yo, true)
  if (d.primeraPersona !== false)
    R.cono(CX, CY, (d.yaw ?? 0) + Math.PI - m.giro, MITAD_VISTA, largoVista(d.pitch), VERDE, NEGRO)
  R.pix(CX, CY, 200, 200, 200, MEZCLA.opaca)
}
