// Plug points of the page: what it reads of components that are built on their own and may be absent.
// When such a component arrives, its own type takes the place of the interface here.
import type { Object3D, Vector3 } from 'three'
import type { Actor } from '../comun/tipos_nivel'
import type { Cuerpo } from '../cuerpo'
import type { Dinamicos as Partes } from '../dinamicos'
import type { Boton } from '../vr_paneles'

/** A camera that somebody else holds for the moment. */
export interface TomaCamara {
  pos: Vector3
  mira: Vector3
  /** Vertical field of view in degrees. */
  fov?: number
  /** Show the player's body although the view is first person. */
  verOrvek?: boolean
}

export type { Armas } from '../armas'
export type { CamaraLibre } from '../camara_libre'
/** Challenge rooms. */
export type { Cendral } from '../cendral'
export type { Demo } from '../demo'
export type { GameOver } from '../gameover'
export type { Inventario } from '../inventario'
/** Encounters and scripted characters of the stage. */
export type { Jefes } from '../jefes'
export type { Partida } from '../partida'
export type { PartidaUI } from '../partida_ui'
export type { PantallaRango } from '../rango'
export type { Titulo } from '../titulo'
export type { Vocast } from '../vocast'
export type { VRPaneles } from '../vr_paneles'

/** Scene objects of a weapon held in first person. */
export interface ArmaVista {
  grupo: Object3D
  /** The weapon's own model, when it has one. */
  modelo: Object3D | null
  /** The pistol without its silencer. */
  pistola: Object3D | null
}

/** The player's body in the stage. */
export type CuerpoOrvek = Cuerpo

/** A thing to pick up. */
export interface ItemNivel {
  obj: Object3D
  nombre: string
  actor: Actor
  alTomar?: () => void
}

/** What moves in the stage by itself. */
export type Dinamicos = Partes

export type { CamaraJuego } from '../camara_juego'
/** Cameras, mines, beams and searchlights. */
export type { Sensores } from '../sensores'

/** Another body that the player may walk in, with hands of its own. */
export interface OtroCuerpo {
  activo: boolean
  /** It walks through a stage, not through a challenge room. */
  enEscenario: boolean
  /** What the headset's controllers hold. */
  botones: Partial<Record<Boton, boolean>>
  /** Number of the motion that its hands make now. */
  readonly gesto?: number | null
  /** What menus call it. */
  readonly nombre?: string | null
}

/** The headset's rig and what its two hands do for the player's movement. */
export interface Casco {
  /** The player flies through the halted game. */
  readonly modoCamara: boolean
  /** Controllers point at panels now. */
  ocupaMandos(): boolean
  /** Turns the body by radians, positive to the left. */
  girarRig(a: number): void
  /** The move stick turns instead of stepping aside. */
  tanque(): boolean
  manoMov(): 'left' | 'right'
  manoArma(): 'left' | 'right'
  /** Where the head looked in the last drawn frame. */
  mirada: Vector3
  /** Where the move hand's controller points; null without one. */
  frenteMando(): Vector3 | null
  /** Stands the player up when there is room. */
  pararse(): boolean
  /** The next placement of the trailing view jumps instead of sliding. */
  saltar(): void
  /** Right after the player's step: the view that trails behind him is where it should be now. */
  asentar(): void
  /** The feet have jumped by so many metres: the eyes don't. */
  compensarOjos(dy: number): void
  /** Where both hands point the weapon that they hold; null with one hand. */
  dosManos?(): Vector3 | null
  /** The player sees his own body; he walks it backwards. */
  cuerpoVRActivo?(): boolean
  cuerpoVRAtras?: boolean
  /** Puts the body below the eyes, after its motion was chosen. */
  ajustarCuerpoVR?(dt: number): void
  /** Spreads the body's torso out, or folds it away from before the eyes. */
  torsoVR?(cuerpo: Object3D, visible: boolean): void
  /** What the headset can afford. */
  calidad?: { sombraOrvek(): boolean; maxOtrosSombra(max: number): number }
  /** Leaves out work whose result can't be seen. */
  atajos?: boolean
}
