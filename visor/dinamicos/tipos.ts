// What moving parts read of the stage that they belong to, and what they ask of it.
import type { Mesh, Object3D, Vector3 } from 'three'
import type { Actor } from '../comun/tipos_nivel'

/** Where the parts live. A scene of the scene player gives no walls. */
export interface Escena {
  scene: Object3D
  /** The group of the stage's own objects. */
  mundo: Object3D
  cam: Object3D
  /** Walls of the player's movement: the shared list itself. */
  paredes?: Mesh[]
}

/** Somebody besides the player who opens doors and rides lifts. */
export interface GuardiaMovil {
  nombre: number
  o: Object3D
  inactivo: boolean
  esperaAscensor?: boolean
}

export interface InfoCuadro {
  /** The player's feet in metres; in a scene the camera. */
  jugador?: Vector3 | null
  guardias: readonly GuardiaMovil[]
  /** On his feet and in the stage. */
  vivo(g: GuardiaMovil): boolean
}

/** Whether a door lets somebody through. */
export interface Veredicto {
  abre: boolean
  /** He holds a card that isn't enough. */
  zumbador?: boolean
  /** Only the script opens it. */
  evento?: boolean
}

/** A door's row in the stage's `puertas.json`. */
export interface NivelPuerta {
  nombre: number
  /** 0 or absent opens for everybody, null only by script. */
  nivel?: number | null
  solo_orvek?: boolean
}

export interface CajaTrampa {
  min: { x: number; y: number; z: number }
  max: { x: number; y: number; z: number }
}

/** Lights of a lift's panel, as the prop manager builds them. */
export interface LucesPanel {
  panel(visible: boolean, elegido: number): void
  luz(prendida: boolean, llamado: boolean): void
}

/** The manager of the stage's props. It hangs on the moving parts, which step it and ask it first. */
export interface GestorProps {
  readonly porNombre: ReadonlyMap<number, readonly object[]>
  update(dt: number, info: { jugador?: Vector3 | null }): void
  mensaje(destino: number, valores: readonly number[]): boolean
  explosion(p: Vector3): void
  /** What the radar shows of them: dots without a cone. */
  puntosRadar(): readonly { p: Vector3; dis: 0; enAltura: true }[]
  lucesPanel(a: Actor): Promise<LucesPanel | null>
  matar(x: object): void
  /** Kills the props of a record. */
  quitar(a: Actor): void
  destruir(): void
}
