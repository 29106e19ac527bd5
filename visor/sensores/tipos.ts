// What the security devices ask of the page, and the records that they hand out. Lengths in mm and angles in
// 4096ths of a turn, unless a line says metres or radians.
import type { Mesh, Object3D, Sprite, Vector3 } from 'three'
import type { Nivel, Zqc } from '../comun/tipos_nivel'
import type { Juego } from '../juego'
import type { Aparato } from './aparato'

/** A player whom the rules don't know. */
export interface OrvekAjeno {
  /** Feet, metres. */
  pos: Vector3
  /** 0 standing, 1 crouched, 2 prone. */
  postura: number
  caja: boolean
  sigilo: boolean
  ducto: boolean
  visible: boolean
  /** Metres. */
  cabeza?: Vector3
  /** Radians. */
  yaw?: number
}

export interface ContextoSensores {
  /** The stage's scene group. */
  mundo: Object3D
  /** Without the rules devices still run; their alert stays among them. */
  juego: Juego | null
  nivel: Pick<Nivel, 'actores' | 'visibles' | 'principal' | 'luz'>
  /** A fresh copy of a model below `assets/`. */
  cargar?(ruta: string): Promise<Object3D>
  /** Takes such a copy back when its device goes. */
  soltar?(modelo: Object3D): void
  /** Metres along the unit direction to a shut door, or null. All in metres. */
  puerta?(o: Vector3, d: Vector3, largo: number): number | null
  /** Highest collision point near (x, z) and below `yMax`: where the cone of a searchlight begins. Metres. */
  techoCerca?(x: number, z: number, radio: number, yMax: number): Vector3 | null
  /** Actors of other branches of the script become devices, too. */
  todos?: boolean
  orvek?: OrvekAjeno
  /** Runs a script procedure for a device. */
  alProc?(proc: number, s: Aparato, arg?: number): void
  /** What the player looks through. */
  camara?: Object3D | null
  /** The player's body, to be lit up. */
  cuerpo?(): Object3D | null
  /** Where mines that he takes are counted, by weapon id. */
  inventario?: { armas: number[]; armasMax: ArrayLike<number> } | null
  /** Collision record where the rules have none. */
  hz?: Zqc | null
}

/** The player as devices see him, renewed in every tick. */
export interface InfoOrvek {
  visible: boolean
  /** Control point, and half sizes of his box about it. */
  mov: Vector3
  tam: Vector3
  /** Height against which the radar compares devices. */
  hzd: number
  /** 0x20 crouched, 0x40 prone, 0x1000 in a box. */
  estado: number
  caja: boolean
  sigilo: boolean
  ducto: boolean
  dir: number
  cabeza: Vector3
}

export interface Bala {
  p: Vector3
  dir: Vector3
  daño: number
  /** Where it stops, how far it is, and how far it flies in a tick. */
  hasta: number
  d: number
  vel: number
  mesh: Object3D | null
}

export interface Esquirla {
  p: Vector3
  d: Vector3
  alcance: number
  dist: number
  /** 0 nothing ahead, 1 a wall, 2 it hit somebody. */
  pega: 0 | 1 | 2
  mesh: Mesh
  /** Ticks since it stopped. */
  fin: number
}

export interface Efecto {
  s: Sprite
  /** Ticks left, and at the start. */
  t: number
  t0: number
  /** Metres. */
  tam0: number
  tam1: number
}

/** Damage that reaches the player within one tick: he feels it as one hit. */
export interface Daño {
  n: number
  modo: number
  x: number
  z: number
}

/** A device on the radar; metres and radians. */
export interface EntradaRadar {
  p: Vector3
  r: number
  alerta: boolean
  /** 0 draws the dot alone. */
  dis: number
  mitad: number
  color: 'amarillo' | 'celeste'
  tipo: string
  enAltura: boolean
}

/** A light that a searchlight throws on people: where, how strong, and half the box that it reaches. */
export interface LuzTmp {
  p: Vector3
  r: number
  e: number
}

export interface ResumenAparato {
  tipo: string
  nombre: number
  m: [number, number]
  t: number
  rot: { x: number; y: number } | null
  led: readonly number[] | null
  dest: number
  activo: boolean
  estado?: number
  explota?: boolean
  visible?: boolean
}

export interface GolpeAparato {
  /** Metres. */
  distancia: number
  sensor: Aparato
  punto: Vector3
}
