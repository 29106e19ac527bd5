// A scripted scene as the pack stores it: for every frame of 1/30 s the camera and the whole pose of every model,
// and beside that a track of effects, subtitles and one sound file. `cabecera.ts` reads and checks it.
import type { InfoAudio, LineaVoz } from '../audio_consola'

/** Format of the scene files that this player reads. */
export const VERSION = 2

/** Values at the start of every frame: eye, target (mm), roll (4096ths), projection distance. */
export const CAMARA = { ojo: 0, mira: 3, roll: 6, clip: 7, valores: 8 } as const

/** Values of a model within a frame, from its `offset` on: visible, root rotation, root place, then its bones. */
export const BLOQUE = { visible: 0, giro: 1, lugar: 4, huesos: 7 } as const

export interface ModeloDemo {
  /** Path below `assets/`; null for a model that is never drawn. */
  glb: string | null
  nombre: string
  /** Shadows find their model by this number. */
  tipo: number
  /** In how many frames it is seen; with 0 it isn't loaded. */
  visible_cuadros: number
  /** Index of its first value within a frame. */
  offset: number
  huesos: number
  /** Rest place of bone 0 in metres, for models in one piece. */
  t0: [x: number, y: number, z: number]
}

export interface PiezaDemo {
  glb: string
  nombre: string
}

/** What an effect is told; which of these it reads depends on its kind. */
export interface ParametrosEfecto {
  /** Fades: to or from white, and their length. */
  blanco?: boolean
  cuadros?: number
  /** Captions: ids of the texture and of its shadow, frames to hold, place in the 320×224 frame. */
  tex?: number
  tex2?: number
  reload?: number
  x?: number
  y?: number
  /** Messages to the host. */
  destino?: number
  mensaje?: number[]
  /** Shadows: type of the model, its four bones, colour with 128 = 1; or the end of its shadow. */
  modelo?: number
  sacar?: boolean
  huesos?: number[]
  rgb?: number[]
  /** Screen effects that are on or off. */
  prender?: boolean
  /** The two motors of a pad. */
  v1?: number
  v2?: number
}

/** An effect that stays present from frame `c0` to `c1`, both included. */
export interface TramoEfecto {
  /** `EF` says which. */
  tipo: number
  /** Spans of one id in consecutive frames are one effect. */
  id: number
  c0: number
  c1: number
  /** Name, for the log. */
  n: string
  d: ParametrosEfecto
  /** Raw parameters. */
  p: number[]
}

export interface TexturaDemo {
  /** Path below `assets/`. */
  png: string
  /** Size in the 320×224 frame. */
  w: number
  h: number
}

/** The header `demos/<sector>/demo.json`. */
export interface InfoDemo {
  version: number
  n_cuadros: number
  cuadros: {
    archivo: string
    /** 16-bit values of one frame. */
    stride: number
  }
  modelos: ModeloDemo[]
  /** The scene's own map pieces. */
  mapas: PiezaDemo[]
  /** The stage around it, where the caller names none. */
  contexto: string | null
  efectos: TramoEfecto[]
  subtitulos: LineaVoz[]
  /** Caption textures; the id has four hexadecimal digits. */
  texturas: Map<string, TexturaDemo>
  /** Without a file the scene is silent. */
  audio: InfoAudio
}

/** Second of the sound, second of the picture; both columns grow. */
export type MapaTiempo = readonly (readonly [audio: number, anim: number])[]

/** One step of a chain: a scene, or a radio call. */
export interface PasoCadena {
  /** The stage that it belongs to. */
  st?: string
  /** The scene's number. */
  demo?: number
  /** Seconds after the stage starts; 0 or nothing at the entry. */
  t?: number
  pasada?: number
  /** A frequency makes it a radio step. */
  radio?: number | null
  /** Frequency, call, mode of the radio screen. */
  radio_c?: [frecuencia: number, llamada: number, modo: number]
}

/** Steps that play in a row. */
export interface Cadena {
  pasos: PasoCadena[]
}

/** `demos/cadenas.json`. */
export interface Cadenas {
  /** By the stage entered: what plays, then the stage to load. */
  entrada_cadena: ReadonlyMap<string, Cadena & { destino?: string }>
  /** What the title shows when nobody does anything. */
  apertura: Cadena
  partida_nueva: Cadena
  /** By the stage left: exits that pass through a stage which only shows scenes. */
  salidas: ReadonlyMap<string, readonly (Cadena & { zona: number; via: string })[]>
}
