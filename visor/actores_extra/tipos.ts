// What the manager of the props, the props themselves, their effects and the page promise each other.
// Places are in metres where a vector stands, in millimetres where three numbers stand; one tick is 1/30 s.
import type { Mesh, Object3D, Vector3 } from 'three'
import type { Sonora } from '../comun/sonoras'
import type { Actor, NodoRuta, Zqc } from '../comun/tipos_nivel'
import type { ActoresExtra } from './actores_extra'

/** `modo`: see `GOLPE`. `dir` is a unit vector; blasts bring no damage value. */
export type AlGolpe = (modo: number, dir: Vector3, punto: Vector3, daño?: number) => void

/** A box that shots and blasts can hit. The prop may move and resize it at any time. */
export interface Blanco {
  x: ActorExtra
  centro: Vector3
  /** Half of its size. */
  medio: Vector3
  alGolpe: AlGolpe
}

/** A prop in its stage. The manager calls what is there, in this order. */
export interface ActorExtra {
  readonly a: Actor
  /** Its objects in the scene: taken out, and what the engine made of them freed, when it is killed. */
  readonly objs: Object3D[]
  /** Filled by the manager's `blanco`. */
  blancos?: Blanco[]
  /** Set by the prop to give up its start, before it has added anything; by the manager when it is killed. */
  muerto?: boolean

  /** Loads and builds. What it throws ends this prop alone. */
  iniciar?(): Promise<void> | void
  /** It has joined the others. */
  listo?(): void
  /** One tick. */
  cuadro?(): void
  /** Once a display frame, after its ticks; `E.fraccion` tells how far the next tick is. */
  dibujar?(): void
  /** A script message to its name: the message's hash and all of its values. A kind without this lets it pass. */
  mensaje?(h: number, v: readonly number[]): void
  /** Undoes what it changed beside its own objects. */
  morir?(): void
  /** Where homing weapons may aim now. */
  homing?(): Vector3 | null
  /** Where the radar shows it now. */
  radar?(): Vector3 | null
}

/** Kinds read their options when they are made, and never throw there. */
export interface ClaseExtra extends Sonora {
  new (E: ActoresExtra, a: Actor): ActorExtra
  /** Hears messages from the moment it is made: it keeps them until `listo`. */
  readonly temprano?: boolean
  /** What it plays out of the stage's own sound bank, where the numbers from 128 on lie: a stage with it needs them. */
  readonly efectos?: readonly number[]
}

/** Something short-lived. */
export interface Efecto {
  /** One tick; it goes on as long as this answers true. */
  cuadro(): boolean
  dibujar?(): void
  /** It has ended, or its stage has: takes its objects away and frees them. */
  quitar?(): void
}

/** An animation of sprites, with its program in bytes. See `anime.ts`. */
export interface DefAnime {
  tex: string
  /** Columns and rows of the texture's frames. */
  dev: readonly [columnas: number, filas: number]
  nAnime: number
  /** Blend mode; 4 and more are opaque. */
  amb: number
  /** mm */
  size: readonly [ancho: number, alto: number]
  /** Grey at the start, 128 = full. */
  v: number
  script: Uint8Array
}

/** Where one sprite of an animation begins, mm and mm a tick. */
export interface InicioAnime {
  pos: readonly number[]
  speed?: readonly number[]
  /** Number of its script. */
  scr?: number
  /** Its first frame. */
  anim?: number
}

export interface InfoLampara {
  w: number
  h: number
  /** Share of its texels that may blend, 0..1. */
  stp: number
  /** Blend mode. */
  semi: number
}
export type InfoTextura = Omit<InfoLampara, 'stp'>

/** What the stage gives to its props. All of it may be missing: a scene sets little of it. */
export interface ContextoExtras {
  /** A fresh copy of a model below `assets/`. */
  cargar?(ruta: string): Promise<Object3D>
  /** Gives the object materials of its own that follow the light of the place. */
  teñir?(o: Object3D): void
  /** Id of the stage. */
  st?(): string | null
  /** The stage has no script of its own. */
  sinGuion?(st: string): boolean
  pisos?(): readonly Mesh[]
  /** Walls or floors have changed: gathers them anew. */
  alCambiar?(): void
  /** The motion that the script plays on the player, and its frame at 30 a second. */
  accionOrvek?(): { accion: number; cuadro: number } | null
  /** A bone of the player's body in the world. */
  hueso?(i: number): Vector3 | null
  ruta?(mapa: number | undefined, ruta: number): Promise<readonly NodoRuta[]>
  /** The stage's collision files, joined. */
  zqc?(): Zqc | null
  orvek?(): { agachado: boolean; reptando: boolean; pared: boolean; rumbo: number }
  /** Body of whoever bears the name. */
  objetoDe?(nombre: number): Object3D | null
  detectorMinas?(): boolean
  termica?(): boolean
  /** Number of the weapon in the player's hand. */
  arma?(): number
  dañarOrvek?(cuanto: number): void
  /** The blast of weapons; false when there are none. */
  explotar?(p: Vector3): boolean
  enGameOver?(): boolean
  /** Ends the game, and runs the procedure. False when it was over already. */
  gameOver?(proc: number | null): boolean
  /** Sends a script message. */
  mensaje?(nombre: number, v: readonly number[]): boolean
  primeraPersona?(): boolean
  /** Radians. */
  mirada?(): { rumbo: number; pitch: number }
  ponerMirada?(rumbo: number, pitch: number): void
  /** Takes the player's pad, or gives it back. */
  padDemo?(si: boolean): void
}
