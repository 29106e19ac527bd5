// What a panel is, what the panels need of a headset, and the buttons that both speak of.
import type { CanvasTexture, ColorRepresentation, Group, Matrix4, Mesh, Object3D, Vector3 } from 'three'

export type Lado = 'left' | 'right'

/** Buttons as the game knows them; which part of a controller they are on is the map's affair. */
export type Boton =
  | 'circulo'
  | 'cruz'
  | 'triangulo'
  | 'cuadrado'
  | 'L1'
  | 'L2'
  | 'R1'
  | 'R2'
  | 'start'
  | 'select'
  | 'arriba'
  | 'abajo'
  | 'izq'
  | 'der'

/** For each hand, what the buttons of the controllers' standard profile do. */
export type MapaMandos = Record<Lado, Readonly<Record<number, Boton | undefined>>>

// ---------------------------------------------------------------- a panel

/** The part of a canvas that a panel shows. */
export interface Recorte {
  /** In pixels of the canvas. */
  x: number
  y: number
  w: number
  h: number
  /** Its logical size, and how many pixels of the panel's picture a logical one gets. */
  lw: number
  lh: number
  e: number
  /** Where the part begins in the screen's own coordinates: for its touches, the panels don't read it. */
  x0?: number
  y0?: number
}

/** A layer over the whole view. Without a colour, or with black, it darkens. */
export interface Velo {
  color?: ColorRepresentation
  /** 0..1 */
  alfa: number
}
export type FuenteVelo = () => Velo | null | undefined

/** Points are logical pixels of the panel. */
export interface EntradaPanel {
  boton?(n: Boton, abajo: boolean, lado: Lado): void
  /** The ray of the active hand has moved to this point. */
  apuntar?(x: number, y: number): void
  /** A trigger was pulled there. */
  tocar?(x: number, y: number, lado: Lado): void
  /** False lets the ray through. */
  acepta?(x: number, y: number): boolean
  /** The trigger that had pulled here was let go. */
  soltar?(lado: Lado): void
}

/** What a screen says of its panel. Its functions are asked in every frame: they make no new objects. */
export interface DefinicionPanel {
  id: string
  /** A row of `DISPOSICION`. */
  tipo: string
  /** Decides who covers whom, who is the one in the middle, and who gets the buttons. */
  prio?: number
  /** Panels of lower priority make way for it. */
  exclusivo?: boolean
  visible(): unknown
  /** It takes every button. */
  captura?(): unknown
  /** Buttons that it takes while nobody captures. */
  escucha?: readonly Boton[]
  lienzo?(): HTMLCanvasElement | null | undefined
  recorte?(): Recorte | null | undefined
  /** Logical size of the whole canvas. */
  logico?: { w: number; h: number }
  /** Changes with the picture; without it the canvas is taken over in every frame. */
  firma?(): unknown
  /** Sharp pixels. */
  pixel?: boolean
  /** The corner that stands in the type's direction, such as `abajo-izq`. */
  esquina?: `${'abajo' | 'arriba'}-${'izq' | 'der'}`
  entrada?: EntradaPanel
  /** Draws the canvas, once its signature has changed. */
  preparar?(): void
  opacidad?(dt: number): number
  velo?: FuenteVelo
  /** A plane that its owner draws himself. */
  malla?: Mesh
  /** Ids of panels that it hides. */
  tapa?(): readonly string[] | null | undefined
  /** Black takes the place of the world. */
  solo?: boolean
  /** Size of a `malla` against the usual one. */
  escala?(): number
}

/** Where something stands that follows the player. Angles in radians. */
export interface Seguimiento {
  yaw: number
  pitch: number
  /** Only of what stands in the room. */
  pos: Vector3
  /** It is on its way back before the eyes. */
  mover: boolean
  /** The headset knew where the head was. */
  valida: boolean
}

/** Something placed before the player; without `seg` it is placed anew. */
export interface Colocado {
  readonly pivote: Object3D
  seg: Seguimiento | null
}

export interface Panel extends DefinicionPanel, Colocado {
  /** Whoever changes it gives the plane the `renderOrder` that belongs to it: 10 more. */
  prio: number
  readonly exclusivo: boolean
  readonly escucha: readonly Boton[]
  readonly pixel: boolean
  readonly solo: boolean
  readonly pivote: Group
  readonly mesh: Mesh
  /** The plane's own size, before its scale. */
  readonly plano: { readonly w: number; readonly h: number }
  /** Null with a `malla`. */
  readonly tex: CanvasTexture | null
  lw: number
  lh: number
  /** Times that its picture was handed to the graphics card. */
  subidas: number
  mostrado: boolean
  alfa: number
  /** The part that shows now. */
  corte: Recorte | null
  readonly subida: Subida
}

/** What was taken over last. */
export interface Subida {
  firma: unknown
  lienzo: HTMLCanvasElement | null
  w: number
  h: number
  /** Holds the part of a larger canvas. */
  corte: HTMLCanvasElement | null
}

// ---------------------------------------------------------------- a headset

/** A controller or a bare hand. */
export interface FuenteCasco {
  readonly handedness: string
  readonly targetRayMode?: string
  readonly gamepad?: {
    readonly axes: readonly number[]
    readonly buttons: readonly { readonly pressed: boolean }[]
    readonly hapticActuators?: readonly unknown[]
  } | null
}

/** A session's own pinches. */
export interface SesionCasco {
  addEventListener(tipo: 'selectstart' | 'selectend', f: (e: { inputSource: FuenteCasco }) => void): void
}

/** All that the panels know of a headset; tests bring their own. */
export interface AdaptadorCasco {
  activo(): boolean
  /** Writes the head's pose in the world. */
  cabeza(m: Matrix4): Matrix4 | null
  fuentes(): ArrayLike<FuenteCasco>
  /** Looks along its −Z axis. */
  rayo(f: FuenteCasco): Object3D | null
  sesion?(): SesionCasco | null
}

/** Where the head is and looks; yaw positive to the left. */
export interface Cabeza {
  readonly pos: Vector3
  yaw: number
  pitch: number
  valida: boolean
}

// ---------------------------------------------------------------- what else stands among the panels

/** Cinema, big screen, bars, labels: whatever takes part in the panels' frame without being one. */
export interface Pieza {
  /** Where it stands in the room; it goes with the player as panels do. */
  readonly seg?: Seguimiento | null
  /** First in every frame, with or without a headset. */
  empezar?(): void
  /** The panels have their places. */
  colocar?(dt: number): void
  /** The panels are drawn next; `solo`: over black, without the world. */
  preparar?(solo: boolean): void
  /** The player has put the headset on, or stands elsewhere: it shows before his eyes again. */
  olvidar?(): void
  /** He takes the headset off. */
  salir?(): void
}
