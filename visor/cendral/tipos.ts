// What the challenge rooms ask of the page, and what they tell it.
import type { Object3D, PerspectiveCamera, Scene, Vector3, WebGLRenderer } from 'three'
import type { Armas } from '../armas'
import type { CamaraJuego } from '../camara_juego'
import type { Registro } from '../comun/leer'
import type { Foto } from '../fotos'
import type { ArmaHud } from '../hud'
import type { Inventario } from '../inventario'
import type { Juego } from '../juego'
import type { Movie } from '../paddemo'
import type { Sensores } from '../sensores'
import type { SonidoEscenario } from '../sonido'
import type { Marca } from './reglas'

/** What the screen shows of the mode. `off`: nothing. */
export type EstadoSalas =
  | 'off'
  | 'menu'
  | 'cargando'
  | 'ventana'
  | 'intro'
  | 'juego'
  | 'pausa'
  | 'clear'
  | 'derrota'
  | 'gameover'
  /** A photo session has ended. */
  | 'fin'

export interface SonidoSalas {
  se(id: number, pan?: number, vol?: number): void
  /** 0 stops the music. */
  cancion(n: number): void
  codigo(c: number): void
  canciones: [normal: number, alerta: number]
  modo: number | undefined
  tabla: Record<string, SonidoEscenario | undefined> | null
  cargarEscenario(clave: string): Promise<unknown>
}

/** The player's other body. */
export interface OtroCuerpo {
  activar(cfg: Registro): Promise<void> | void
  desactivar(): void
  /** Null while the player is Orvek. */
  readonly actual: Object3D | null
  /** Its own strike, in place of the rules'. */
  golpear?: Juego['golpear']
}

export interface ContextoCendral {
  escena: Scene
  camara: PerspectiveCamera
  /** At the player's feet. */
  jugador: Object3D
  /** Builds the world from a level record, and its rules; rejects when it can't. */
  cargarNivel(nv: Registro): Promise<void>
  juego(): Juego | null
  /** A ready copy of a model below `assets/`. */
  cargarGlb(ruta: string): Promise<Object3D>
  /** The walls that stop the player, as a list that may be added to. */
  paredes(): Object3D[]
  /** What the player carries, also while a room has taken it from him. */
  inventario(): Inventario | null
  armas(): Armas | null
  sensores(): Sensores | null
  /** Words of a room's script for the player, with their values. */
  mensajeOrvek?(mensaje: number, valores: readonly number[]): void

  sonido?: SonidoSalas
  /** The player's body; null while it isn't shown. */
  cuerpo?(): Object3D | null
  renderer?: WebGLRenderer
  camJuego?(): CamaraJuego | null
  /** Takes the room's own camera where the page has none. */
  ponerCamJuego?(c: CamaraJuego): void
  hud?: { recuadroArma(x: CanvasRenderingContext2D, X: number, Y: number, a: ArmaHud): void }
  /** The page's screen after a death. */
  gameOver?(que: { alSeguir(): void; alSalir(): void }): void
  /** Shows the weapon in the player's hand. */
  mostrarArma?(si: boolean): void
  /** Opens all rooms, whatever was stored. */
  desbloquearTodo?: boolean
  /** Takes the mode's two canvases. */
  contenedor?: HTMLElement
  /** Where the pack's files are; `assets/` unless said otherwise. */
  base?: string
  movie?: Movie
  /** The player's photos. */
  fotos?(): Foto[]
  vessik?: OtroCuerpo
}

/** A shot that the page's camera takes for this frame. */
export interface Toma {
  pos: Vector3
  mira: Vector3
  fov?: number
  verOrvek?: boolean
}

interface Sala {
  st: string
  modo: number
}

export interface Sucesos {
  menu: undefined
  /** A room stands. */
  sala: Sala
  /** The player may move. */
  inicio: Sala
  meta: Record<string, never>
  /** `cuadros`: ticks; `tiempo`: what is ranked; `puesto`: 0 to 2, or 3. */
  clear: Sala & { cuadros: number; tiempo: number; puesto: number }
  derrota: Sala & { causa: Causa | 'salida' }
  /** The player has left the mode. */
  salir: undefined
  record: { clave: string; lista: ReadonlyMap<string, Marca>; puesto: number }
  /** The player must look along a direction on the ground. */
  girar: { dx: number; dz: number }
}

/** Why a room was lost. */
export type Causa = 'visto' | 'tiempo' | 'muerte'

/** A fade of the whole frame; one that has gone out stays black. */
export interface Fundido {
  modo: 'entra' | 'sale'
  n: number
  total: number
}

/** Something that happens at a tick. */
export interface Cita {
  t: number
  fn: () => void
  hecho?: boolean
}

export type { Marco } from '../pantallas_vr'
