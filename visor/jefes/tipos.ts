// What encounters and characters have in common, and what they ask of the page. Places are metres and angles
// radians here; inside an encounter they are millimetres and 4096ths of a turn.
import type { Mesh, Object3D, Vector3 } from 'three'
import type { Armas } from '../armas'
import type { Cargador } from '../compartidos'
import type { Actor } from '../comun/tipos_nivel'
import type { GuionVivo } from '../guion_vivo'
import type { Guardia, Juego } from '../juego'
import type { Valor } from '../vocast_zsl'
import type { BarraJefe, HudJefes } from './hud'
import type { SubJefe, VocesFlujo } from './voces'

export type GranadaLanzada = Armas['granadas'][number]

/** A level actor, or a copy of one that starts a fight without its script. */
export interface ActorJefe extends Actor {
  forzado?: boolean
}

/** Where a blow comes from. */
export interface OrigenGolpe {
  /** Middle of the blast that deals it, m. */
  explosion?: Vector3 | null
  aturdidora?: boolean
  /** A strike of the other playable character. */
  vessik?: 'rayo' | 'espada' | null
}

/** Whoever stands in the manager's list: an encounter, a character, or what all characters share. */
export interface Participante {
  readonly vivo: boolean
  /** False until it has loaded: it isn't stepped before that. */
  readonly listo: boolean
  /** Weapons and blows reach it. */
  readonly blanco: boolean
  /** How near to its middle the player may come, m; he walks through who has none. */
  readonly solido?: number
  readonly o: Object3D | null
  readonly barras: readonly BarraJefe[]
  readonly actor: { readonly tipo: string }
  /** A fight: it needs the player's pad. */
  readonly pelea?: boolean
  /** How the rules and the weapons see it. */
  readonly proxy?: Blanco
  /** A strike with the sword counts as a punch. */
  readonly espadaComoGolpe?: boolean
  /** A chase steps it through `act` in its own frame, where there is one. */
  readonly esJeep?: boolean
  act?(): void
  /** Made at the stage's entry for a statement that the script left out: it goes when the script restarts. */
  __sinCrear?: boolean
  cuadro(): void
  dibujar(): void
  /** In every picture: `parte` of the way from the last step but one to the last has passed, 0..1. */
  suavizar?(parte: number): void
  /** The headset's player has taken his weapon into the other hand. */
  cambioDeMano?(): void
  destruir(): void
  recibirGolpe?(cuanto: number, modo: number, origen: OrigenGolpe): unknown
  /** Any blast of the player's weapons, m. Also told to those that are dead. */
  alExplotar?(p: Vector3): void
  alLanzarGranada?(g: GranadaLanzada, armas: Armas): void
  /** Before the grenades in the air move. */
  antesGranadas?(lista: GranadaLanzada[], armas: Armas): void
}

/** A guard's record that stands for somebody else. */
export type Blanco = Guardia & { readonly __jefe: Participante }

export interface EfectoJefes {
  /** Steps done, and in all. */
  t: number
  dur: number
  fn?(t: number): void
  /** Cleans up, also when the stage ends before. */
  fin?(): void
}

export interface Victoria {
  /** Actor type of who was beaten. */
  jefe: string
  proc: number
  args?: readonly Valor[]
  /** Scenes of the stage; the first one is played. */
  demos: readonly number[]
  /** The stage that follows. */
  siguiente?: string | null
}

/** A camera that an encounter holds. */
export interface TomaJefe {
  pos: Vector3
  mira: Vector3
  verOrvek?: boolean
}

export interface Soltable {
  destruir(): void
}

export interface AguaQueSube {
  /** Height of its surface, m. */
  subir(y: number): void
  soltar(): void
}

/** One record for all that live in a stage. All of it may be missing but for the rules. */
export interface ContextoJefes {
  juego?: Juego
  armas?: Armas | null
  cargar?: Cargador
  /** Where bodies and sparks are put. */
  mundo?: Object3D
  /** Plays an effect; `modo` "bomba" is heard from further away. */
  se?(id: number, pos?: Vector3 | null, modo?: string | null): void
  voces?: VocesFlujo
  /** A voice sounds that belongs to nobody in the stage: characters let it finish. */
  vozSuelta?(): boolean
  /** Code word of the sound driver. */
  musica?(codigo: number): void
  /** 0 very easy .. 4 extreme. */
  dificultad?(): number | null
  /** Water that an actor brings: the eye sees through it up to its surface. */
  agua?(a: Actor): AguaQueSube | null
  /** Gives a model the light of the place where it stands, and takes back what was made for that. */
  teñir?(o: Object3D): void
  soltar?(o: Object3D): void
  /** Takes the player's control away, or gives it back. */
  congelar?(si: boolean, quien?: string): void
  /** The game is lost although the player lives. `motivo`: what he reads. */
  gameOver?(motivo?: string): void
  /** Shows what follows a won fight. */
  alVencer?(v: Victoria): void
  /** Seconds for which a wheel that was turned too early waits for its pressure. */
  aguante?(): number
  /** Tells the player something, unless he wants no hints. */
  pista?(texto: string): void
  subtitulos?: boolean
  /** Voices are silent and counted in steps. */
  vocesSimuladas?: boolean
  /** Puts the player somewhere and turns him. */
  ubicar?(x: number, y: number, z: number, yaw: number): void
  /** Walls of the player's movement. */
  paredes?: Mesh[]
  /** The script runs an option of the actor's own statement; false when there is none. */
  alProc?(a: Actor, letra: string, proc: number): boolean
  /** Runs procedures in place of the script. */
  procGuion?(proc: number, args: readonly Valor[]): unknown
  guion?: GuionVivo
}

/** The encounters' layer of the screen. Its canvas is missing where there is no page. */
export interface PantallaJefes extends Pick<HudJefes, 'dibujar' | 'destruir'> {
  sub: SubJefe | null
  /** Levels 0..1 of the fade to black and to white, and of the bars above and below. */
  negro: number
  blanco: number
  cine: number
  /** Neither bars nor speech. */
  oculto: boolean
  readonly cv?: HTMLCanvasElement
  readonly x?: CanvasRenderingContext2D
  readonly img?: HudJefes['img']
  readonly version?: number
  readonly conBarras?: boolean
  pintarFranja?: HudJefes['pintarFranja']
}
