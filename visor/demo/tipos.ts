// What the scene player is given, what it answers, and what it keeps while a scene runs.
import type { Group, Mesh, Object3D, PlaneGeometry, Scene, ShaderMaterial } from 'three'
import type { Cargador } from '../compartidos'
import type { Nivel, Zqc } from '../comun/tipos_nivel'
import type { ModeloDemo, ParametrosEfecto, TramoEfecto } from './datos'

/**
 * How the picture lies on the screen: "juego" is the game's own frame with black around it, "llenar" fills the
 * screen, "cine" fills it with the rows between the cinema bars. "auto" is "cine".
 */
export type Encuadre = 'juego' | 'llenar' | 'cine' | 'auto'
export type Estado = 'vacia' | 'cargando' | 'lista' | 'reproduciendo' | 'saliendo'
export type Etapa = 'datos' | 'cuadros' | 'audio' | 'modelos'
export type Antiparras = 'nvg' | 'termica'
/** Looks that a scene gives its whole picture. */
export type Revelado = Antiparras | 'gris' | 'sepia'

/** Draws a caption: its texture, or something sharper in its place. Answers whether anything was drawn. */
export type DibujarTelop = (ctx: CanvasRenderingContext2D, png: string, o: OpcionesTelop) => boolean

export interface OpcionesTelop {
  /** Top left corner, and units of the canvas for a pixel of the texture. */
  x: number
  y: number
  kx: number
  ky: number
  alfa: number
  /** The texture itself, loaded or not. */
  img?: HTMLImageElement | null
  w: number
  h: number
  /** The shadow's texture, for captions that have one. */
  sombra?: string | null
  imgSombra?: HTMLImageElement | null
  w2?: number
  h2?: number
}

/** All may be absent. */
export interface OpcionesDemo {
  /** The 3D scene of the loaded stage: scenes that happen there are drawn in it. */
  scene?: Scene
  /** Loads a model below `assets/`; without it the player has a loader of its own. */
  cargar?: Cargador
  /** Holds the layer of bars and texts; the page's body. */
  overlay?: HTMLElement
  alMensaje?(destino: number, mensaje: readonly number[], cuadro: number): void
  /** Height of the floor below a point, in metres. */
  pisoEn?(x: number, y: number, z: number): number | null
  /** Told of every model of a scene: the page gives it the light of its place. */
  alCrearModelo?(obj: Object3D, modelo: ModeloDemo): void
  /** Root of the pack. */
  base?: string
  encuadre?: Encuadre
  /** Cinema bars. */
  barras?: boolean
  /** 0..1 */
  volumen?: number
  vibrar?: boolean
  /** Rigid models show only their fronts: scene cameras stand behind walls. */
  unaCara?: boolean
  unaCaraPersonajes?: boolean
  /** The page's checked readers of stage files; without them no stage is built around a scene. */
  leerNivel?(v: unknown, id: string): Nivel | null
  leerZqc?(v: unknown, archivo: string): Zqc | null
  /** Nobody sees the scene, so it waits. Without it: while the page is hidden. */
  oculta?(): boolean
  /** Sharp captions; without it their textures are drawn as they are. */
  dibujarTelop?: DibujarTelop
}

export interface OpcionesPreparar {
  /** A stage to build around the scene; null: none. See `dondeDibujar`. */
  contexto?: string | null
  /** Load the scene's own map pieces; by default only when it isn't drawn in the loaded stage. */
  mapas?: boolean
  alProgreso?(f: number, etapa: Etapa): void
}

export interface OpcionesJugar extends OpcionesPreparar {
  /** On the page's clock, without sound. */
  sinAudio?: boolean
}

export interface FinDemo {
  /** The viewer cut it. */
  salteada: boolean
  /** It ended on black. */
  negro: boolean
}

export interface OpcionesReproducir {
  alTerminar?(fin: FinDemo): void
  sinAudio?: boolean
}

/** A rectangle on the page, in its pixels. */
export interface Caja {
  x: number
  y: number
  w: number
  h: number
}

/** The game rows that the screen shows in the "cine" framing: the first one, and how many. */
export interface Ventana {
  yT: number
  hW: number
}

/** A model of the running scene. */
export interface ModeloVivo {
  info: ModeloDemo
  raiz: Group
  /** By number; null where the file lacks one. */
  huesos: (Object3D | null)[]
  offset: number
  n: number
  obj: Object3D | null
  /** Second head piece: it turns as bone 6 does. */
  cara: Object3D | null
}

/** Something that an effect has started. */
export interface ActorEfecto {
  vivo: boolean
}

export interface Nodo {
  tr: TramoEfecto
  /** Present in the frame that is being stepped. */
  usado: boolean
  actor: ActorEfecto | null
}

export interface Fundido extends ActorEfecto {
  /** Back to the picture. */
  entra: boolean
  blanco: boolean
  /** Frames in all, and stepped so far. */
  total: number
  k: number
}

export interface Telop {
  /** 0 waits, 1 rises, 2 holds, 3 falls, 4 is over. */
  estado: number
  timer: number
  reload: number
  /** Brightness, 0..128. */
  shade: number
  visible: boolean
  x: number
  y: number
  png: string | null
  w: number
  h: number
  png2: string | null
  w2: number
  h2: number
}

export interface Sombra extends ActorEfecto {
  /** Index in `modelos`. */
  modelo: number
  huesos: number[]
  /** 128 is 1. */
  rgb: number[]
  malla: Mesh<PlaneGeometry, ShaderMaterial> | null
}

export interface Conmutado extends ActorEfecto {
  nombre: string
  d: ParametrosEfecto
}

export interface Visor extends ActorEfecto {
  tipo: number
  k: number
  /** It asked for the goggles' own display. */
  hud: boolean
}
