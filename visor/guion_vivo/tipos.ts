// The records that the live interpreter exchanges with the page, and the callbacks through which it drives
// the stage.
import type { Actor, Nivel, Punto3, Zqc } from '../comun/tipos_nivel'
import type { Atadura, Espera, OpcionesGuion, Valor, VarsZSL } from '../vocast_zsl'

export interface Punto {
  x: number
  y: number
  z: number
}

/** What started the code that runs, and what started that. */
export interface Origen {
  tipo: 'entrada' | 'reinicio' | 'trampa' | 'delay' | 'demo' | 'sistema' | 'actor' | 'externo'
  desde?: Origen | null
  /** `trampa`: zone, who and event. */
  zona?: number
  quien?: number
  ev?: number
  /** `demo` */
  sector?: number
  /** `sistema`: which procedure; `reset`: run after a main. */
  cual?: 'a' | 'c' | 'w' | 'i'
  reset?: boolean
  /** `actor`: statement number and option letter. */
  k?: number
  letra?: string
}

/** The player as the page describes him in every frame. */
export interface Jugador {
  /** Feet, in metres. */
  pos: Punto
  /** 4096ths of a turn. */
  dir: number
  /** Bits of `ESTADO`. */
  estado: number
  /** Newly pressed in this frame: bits of `PAD`. */
  botones: number
  primeraPersona: boolean
}

/** Somebody else who sets off trap zones. */
export interface Rastreado {
  nombre: number
  /** Feet, in metres. */
  pos: Punto
}

/** An actor that a script asks for. */
export interface ActorGuion extends Actor {
  k: number
  guion: true
  /** Nobody said where: `p` is the origin then. */
  sinLugar?: true
}

export type AtaduraViva = Atadura & {
  cmd: 'trap' | 'ntrap'
  /** 1 heading, 2 posture, 4 button, 0x40 repeat. */
  flags: number
  /** Heading and how far off it may be. */
  d: [rumbo: number, ancho: number]
  s: number
  b: number
  /** Ticks until the code runs. */
  t: number
  /** Has fired, and waits until its condition fails once. */
  disparada: boolean
  mapa: number | null
}

export type EsperaViva = Espera & {
  a?: readonly Valor[]
  origen: Origen | null
  /** Queued by `delay`: dropped in a game over unless `g`. */
  delay?: boolean
  g?: boolean
  catIn?: CorteGuion
}

export interface CorteGuion {
  nombre: number
  /** Any button ends it. */
  m: boolean
}

/** How the player came into a stage. */
export interface Llegada {
  m?: number | { id: number } | null
  p?: readonly number[] | null
  /** No save point at this arrival. */
  n?: boolean
}

/** One step of the entry scenes that the page plays itself. */
export interface PasoDemo {
  st?: string
  demo?: number
}

export interface EntradaEscenario {
  nivel?: Nivel | null
  /** `disco`: the variables of the stage's document; `partida`: those that are there. */
  entrada?: 'disco' | 'partida'
  usarEstadoDeEntrada?: boolean
  carga?: Llegada | null
  demosVisor?: readonly PasoDemo[]
}

export interface InfoMensaje {
  /** Sent by code that a trap zone started. */
  trampa: boolean
  /** Sent while the stage is being entered. */
  entrada: boolean
  origen: Origen | null
  /** Sent once more by a later link of the chain. */
  reenviado?: boolean
}

export type InfoCarga =
  | {
      m: number | null
      p: Punto3
      rot: number
      s: number
      n: boolean
      desde: string
      origen: Origen | null
    }
  | { recarga: true; origen: Origen | null }
  | { reinicio: true; origen: Origen | null }

export interface UltimaCarga {
  dest: string
  info: InfoCarga
  /** The trap zone whose code asked for it. */
  zona: number | null
  /** Script tick. */
  t: number
}

export interface Trazo {
  t: number
  que: string
  [dato: string]: unknown
}

export interface RegistroMapa {
  agregar?: number[]
  quitar?: number[]
  /** Background colour, 0..255. */
  fondo?: Punto3
  actual?: number[]
}

export type RegistroSonido = {
  /** After a restart: the stage's songs, normal and alert. */
  inicio?: [normal: number, alerta: number]
  b?: [normal: number, alerta: number]
  /** Play this song now. */
  s?: number
  /** Codes of the sound driver: short, and whole. */
  c?: number
  x?: number
  e?: { pan: number; vol: number; id: number }
  /** Start the new pair `b` at once. */
  n?: true
  ruido?: Record<string, number[]>
}

export interface RegistroCamara {
  e?: 1
  p?: 1
  b?: number[]
  l?: number[]
  r?: number[]
  t?: number
  a?: number
  c?: number
  s?: { id: number; p1: number; interp: number; tipo: number; pos: number[]; trg: number[]; mask: number }
}

export interface RegistroLuz {
  /** Direction, colour, ambient colour. */
  d?: Punto3
  c?: Punto3
  a?: Punto3
}

/** A result of false: nobody can build this type. */
export type Creado = boolean | Promise<boolean>

/**
 * Everything that a script does outside itself. A missing member makes its command do nothing. The object is
 * read at every call: wrap a member at any time.
 */
export interface OpcionesVivo extends OpcionesGuion {
  /** Address of another stage script than the usual one. */
  rutaGuion?(st: string): string | null | undefined
  /** Reads a JSON document in place of `fetch`. */
  cargarJSON?(url: string): Promise<unknown>
  /** True for stages that have no script: nothing is asked for. */
  sinGuion?(st: string): boolean
  /** May set a variable before `main` runs. */
  varsEntrada?(st: string, vars: VarsZSL): void
  /** True when the script makes every actor, on entry too. */
  entradaTotal?(st: string): boolean
  /** At a restart: true when all that came from the level record is gone, so that the script makes it. */
  reinicioTotal?(): boolean
  /** The player is dying or the game-over screen shows. */
  gameOverEnCurso?(): boolean

  crearActor?(a: ActorGuion): Creado
  /** Removes all that was built for the record; it may still be building. */
  destruirActor?(a: ActorGuion): void
  /** Effect types: fades, bars, shakes, camera cuts. */
  efecto?(a: ActorGuion): Creado
  /** Ends the camera shot of a cut-in. */
  finCorte?(c: CorteGuion): void
  comandante?(a: ActorGuion): void
  /** The player's extra motions for this stage. */
  keshOrvek?(id: number): void
  colocarOrvek?(a: ActorGuion, info: { trasDemo: boolean; origen: Origen | null }): void
  /** A collision file that is already loaded. */
  zqc?(archivo: string): Zqc | null | undefined
  /** More actor types that are commanders, or that only scripts play. */
  tiposComandante?: ReadonlySet<string>
  tiposEscena?: ReadonlySet<string>

  /** True when somebody took the message. */
  mensaje?(destino: number, valores: readonly number[], info: InfoMensaje): boolean
  /** Plays a scene of the stage; completes when it has ended. */
  demo?(
    sector: number,
    info: { st: string; proc: number; mapa: number | null; origen: Origen },
  ): Promise<unknown> | undefined
  cargar?(st: string, info: InfoCarga): void
  /** Loads from exit traps go through `cargar` too; otherwise the page's exits read `ultimaCarga`. */
  salidasPorGuion?: boolean
  /** The reserved destination "change": the hand-over between the halves of a two-disc game. */
  cambiarDisco?(info: { unDisco: boolean; origen: Origen | null }): void

  luz?(r: RegistroLuz): void
  sonido?(r: RegistroSonido): void
  mapa?(r: RegistroMapa): void
  recargaMapas?(mapas: number[], info: { entrada: boolean; origen: Origen | null }): void
  camara?(r: RegistroCamara): void
  menu?(op: Record<string, Valor[]>, info: { origen: Origen | null; entrada: boolean }): void
  pad?(op: Record<string, Valor[]>, info: { origen: Origen | null; entrada: boolean }): void
  mapaVisible?(mapa: number): boolean
  puntoVisible?(valores: number[]): boolean
}
