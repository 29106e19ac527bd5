// What the radio is given, and the records that its pieces share.
import type { FuenteVocast } from '../letras'
import type { Guion } from '../vocast_zsl'
import type { BotonConNombre } from './botones'
import type { Lados } from './caras'
import type { ArchivoLlamada, ImagenesCara } from './llamada'

/** A call from somewhere else than the script's tables. */
export interface LlamadaExtra {
  code?: number
  /** The file to read in place of the radio's own. */
  url?: string
  /** Folder of the font that its texts need. */
  fuente?: string
}

/** All may be absent; they are read at every use, so that others may wrap them later. */
export interface OpcionesVocast {
  /** The radio's folder. */
  base?: string
  /** Folder of the two menu fonts. */
  rutaHud?: string
  /** The script interpreter that the radio shares. */
  guion?: Guion
  /** The dial reaches from here 199 steps up. Without it `radio.json` tells. */
  frecuenciaMinima?: number
  se?(id: number): void
  /** A code word for the music driver. */
  musica?(code: number): void
  /** Any other sound code of a call. */
  sonido?(code: number): void
  vibrar?(ms: number): void
  alAbrir?(): void
  /** Runs after the script's own procedure. */
  alCerrar?(cb: Aviso): void
  /** May answer another record to store in place of this one. */
  alGuardar?(datos: RegistroRadio): unknown
  /** Absent: always. */
  puedeAbrir?(): boolean
  sinRespuesta?(freq: number): void
  llamadaExtra?(freq: number, st: string): LlamadaExtra | null
  /** Somebody in the stage speaks: a loose voice lets him finish. */
  otroHabla?(): boolean
  audioCtx?: AudioContext | (() => AudioContext | null)
  volumenVoz?: number
  /** Where the page layer goes; the body without it. */
  contenedor?: HTMLElement
  botonTactil?: boolean
  tactil?: boolean
  /** What is written on the player's own button; without it, what the console's says. */
  nombre?(boton: BotonConNombre): string
  /** The dial's exit caption; nothing for the radio's own. */
  textoSalir?: string | null
  /** What the buttons do now, in small letters below; nothing for none. `estado`: see `ESTADO`. */
  ayuda?(estado: number): string | null
}

/** How a call came about, and from where: what the script hears when the screen closes. */
export interface Aviso {
  tipo: number
  freq: number
}

export interface RegistroRadio {
  version: number
  fecha: string
  area: string
  areaIdx: number
  st: string
  vars: unknown
  memoria: unknown
  freq: number
}

export interface Entrante {
  /** 0: nobody calls. */
  freq: number
  code: number
  /** Ticks that it still rings; −k opens the screen at the next closed tick, with kind k. */
  timer: number
  forzada: boolean
}

/** A call file with all that was loaded for it. */
export interface LlamadaCargada extends ArchivoLlamada {
  /** Language of its texts and of its voice numbers. */
  idioma: string
  /** Null: the radio's own font. */
  fuenteTablero: FuenteVocast | null
  /** Numbers of its voices in the order of the file. */
  vocesOrden: number[]
  imagenes: ReadonlyMap<string, ImagenesCara>
}

export interface LlamadaEnCurso {
  cargando: boolean
  freq: number
  code: number
  datos: LlamadaCargada | null
  error: string | null
}

/** What the call's task asks of the state machine. */
export const PIDE = { nada: 0, linea: 1, fin: 2, guardar: 3, pregunta: 4 } as const
export type Peticion = (typeof PIDE)[keyof typeof PIDE]

/** In a call's flags: its voices are skipped. */
export const SIN_VOCES = 0x100

export interface EstadoLlamada {
  llamada: LlamadaEnCurso | null
  estado: Peticion
  /** The line that is said now. */
  texto: string
  /** A voice sets the pace. */
  enBloque: boolean
  /** The voice's subtitle that the state machine saw last. */
  subtitulos: number | null
  /** Ticks of waiting for a subtitle after the voice has ended. */
  sinVoz: number
  flags: number
  opciones: readonly string[]
  indice: number
  guardar: { area: number; nombres: readonly string[] } | null
  tareaViva: boolean
  /** The portraits have been opened. */
  listas: boolean
  lados: Lados
}

/** What the screen does now. */
export const ESTADO = {
  abre: 0,
  dial: 1,
  llama: 2,
  conecta: 3,
  linea: 4,
  voz: 5,
  fin: 6,
  despues: 7,
  nadie: 9,
  memoria: 10,
  haciaGuardar: 11,
  guardar: 12,
  desdeGuardar: 13,
  pregunta: 16,
  cierra: 18,
  oscurece: 19,
  cerrada: 20,
} as const
