// What a photo session gets: its place in the scene and its block of the room file, read and checked. Positions are
// millimetres, angles 4096ths of a turn, times ticks of 1/30 s.
import type { Object3D } from 'three'
import type { Punto3 } from '../comun/tipos_nivel'
import type { DatosPelo } from '../foto_pelo'

export interface OpcionesFoto {
  /** Takes whatever the session shows; it stands at the scene's origin. */
  grupo: Object3D
  /** A ready copy of a model below `assets/`. */
  cargarGlb(url: string): Promise<Object3D>
  /** Where the pack's files are; `assets/` unless said otherwise. */
  base?: string
  foto: BloqueFoto
  /** An effect of the mode's bank. */
  sonar(id: number): void
  /** At the player's feet, metres. */
  jugador: Object3D
}

export interface BloqueFoto {
  /** Seconds; 0 for a session without an end. */
  tiempo: number
  /** Rings above it flash when they are crossed, 0 to 5. */
  nivel: number
  /** By ring, mm. */
  radios: readonly number[]
  intro: 0 | 1 | 2
  escenario: EscenarioFoto | null
  muneca: DatosMuneca
  /** One value for each change of pose; null leaves the doll in its first one. */
  arreglo: readonly number[] | null
  /** The value's decimal text, and the poses of which one is drawn. */
  poses: ReadonlyMap<string, readonly number[]>
  luz: LuzFoto
  pelo: DatosPelo | null
  envmap: readonly DatosBrillo[]
}

export interface EscenarioFoto {
  /** Model paths. */
  anillos: readonly string[]
  modelos: readonly ModeloFoto[]
  /** Colour of the lines on the floor, 0 to 255; null for none. */
  hex: Punto3 | null
  set1: Entrada1 | null
}

export interface ModeloFoto {
  modelo: string
  pos: Punto3
  rot: number
  /** 128 is 1. */
  color: Punto3 | null
  /** `rango`, `texto` and `obj_edg` are animated. */
  grupo: string
}

/** Pieces that move away at the beginning. */
export interface Entrada1 {
  piezas: readonly { modelo: string; de: Punto3; a: Punto3 }[]
  ticks: number
  /** `flash`: ticks, 0 for none; `sonido`: 0 for none. */
  sucesos: readonly { tick: number; flash: number; sonido: number }[]
}

export interface DatosMuneca {
  /** The pose file, below the session's base. */
  movs: string
  cuerpo: string
  piezas: readonly DatosPieza[]
  sueltos: readonly { modelo: string; tipo: string }[]
  p: Punto3
  d: Punto3
  /** By the pose's number, in the order of their frames. */
  eventos: ReadonlyMap<number, readonly SucesoPose[]>
  sonidos: ReadonlyMap<number, readonly SonidoPose[]>
}

export interface DatosPieza {
  modelo: string
  /** From which it hangs; −1 for the body itself. */
  hueso: number
  hash: string
  nombre: string
  /** Model paths of its other shapes, by four hexadecimal digits. */
  variantes: ReadonlyMap<string, string>
  /** The morph group that it belongs to; 0 for none. */
  mensaje: number
}

/** At a frame of its pose the eyes turn to a place, or the pieces of a group take another shape. */
export type SucesoPose =
  | { cuadro: number; modo: number; ticks: number; punto: Punto3 }
  | { cuadro: number; modo: number; ticks: number; grupo: number; variante: number }

export interface SonidoPose {
  cuadro: number
  id: number
}

/** Colours in steps of 0 to 255. */
export interface LuzFoto {
  /** In which the light travels. */
  direccion: Punto3
  color: Punto3
  ambiente: Punto3
}

export interface DatosBrillo {
  /** The `hash` of a piece. */
  pieza: string
  png: string
  /** How it blends, 0 to 3. */
  abr: number
  /** Source objects that shine. */
  objetos: ReadonlySet<number>
  mapa: readonly (readonly number[])[]
}
