// Who belongs to a squad, and what squads ask of the page. Lengths are in mm, times in steps of 1/30 s, unless a
// line says otherwise.
import type { Mesh, Object3D, Vector3 } from 'three'
import type { Actor, Nivel, ParedZqc, PisoZqc, Zqc } from '../comun/tipos_nivel'
import type { Torvane } from '../torres'

export interface TipoSoldado {
  /** `vigia` thinks with the rules' own guard brain; any other name is a family of `FAMILIAS`. */
  familia: string
  /** Animation set; it names its clips as the guards' set does. */
  anim: string
  vida: number
  desmayo: number
  /** Of one bullet. */
  daño: number
  /** Running speeds, mm a step: his place in the squad decides which. */
  correr?: readonly [number, number]
  /** Wears the optical camouflage. */
  velmira?: true
  /** A lamp on his rifle. */
  luz?: true
}

const RELEVO: TipoSoldado = {
  familia: 'escuadra',
  anim: 'enemy',
  vida: 192,
  desmayo: 10,
  daño: 40,
  correr: [100, 106],
}

const TROPA = {
  RELEVO_A: RELEVO,
  RELEVO_B: RELEVO,
  RELEVO_C: { ...RELEVO, luz: true },
  SOMBRA: { ...RELEVO, velmira: true },
  PLANTON: { ...RELEVO, familia: 'vigia' },
} satisfies Record<string, TipoSoldado>
export const SOLDADOS: Readonly<Record<string, TipoSoldado | undefined>> = TROPA

/** Commander type, and the soldiers that listen to it. */
const MANDOS = {
  CABO_A: 'RELEVO_A',
  CABO_B: 'RELEVO_B',
  CABO_C: 'RELEVO_C',
  CABO_SOMBRA: 'SOMBRA',
  CABO_PLANTON: 'PLANTON',
} satisfies Record<string, keyof typeof TROPA>
export const COMANDANTES: Readonly<Record<string, string | undefined>> = MANDOS
export type TipoZako = keyof typeof TROPA | keyof typeof MANDOS

export const TIPOS_COMANDANTE: ReadonlySet<string> = new Set(Object.keys(COMANDANTES))
export const TIPOS_ZAKO: ReadonlySet<string> = new Set([...Object.keys(SOLDADOS), ...TIPOS_COMANDANTE])

export const esZako = (a: Actor): boolean => TIPOS_ZAKO.has(a.tipo)

/** What may be missing belongs to parts of the page that may be absent. */
export interface ContextoZako {
  nivel: Nivel
  /** The stage's objects. */
  mundo: Object3D
  cargar(ruta: string): Promise<Object3D>
  teñir?(o: Object3D): void
  /** A collision file of the stage, read once. */
  zqc(archivo: string): Promise<Zqc | null>
  /** Runs a procedure of the stage script. */
  correrProc?(proc: number): void
  /** Present value of one of its variables. */
  variable?(nombre: string): number | null
  /** The tower in which the squads stand, if it is one. */
  torre?(): Torvane | null
  /** The blast of the player's weapons; without it grenades have a simple one of their own. */
  explosion?(p: Vector3): boolean
  /** The player wears the thermal goggles. */
  termicas?(): boolean
  luzArma?(o: Object3D): void

  // ---- For squads on a map that isn't on show
  mapaVisible?(id: number): boolean
  /** Floors and walls of the player: the shared lists themselves. */
  pisos: Mesh[]
  paredes: Mesh[]
  recalcular(): void
  mallaDePisos(pisos: PisoZqc[]): Mesh
  mallaDeParedes(paredes: ParedZqc[]): Mesh
}

// ---------------------------------------------------------------- numbers that several files share

/** Where nobody sees whoever waits, m on each axis. */
export const APARTE = 30
/** Distance of somebody who has never looked. */
export const LEJOS = 30000
export const OJO = 4000
export const SIN_DIRECCION = 0xffff

/** Clips of the guards' set that only squads use. */
export const CLIP = { apuntaAgachado: 5, barrido: 6 } as const

/** What a soldier's brain presses besides the guards' own buttons. */
export const PIDE_ZAKO = { barrido: 0x80000, cadera: 0x2000000 } as const

export const letra = (a: Actor, l: string): number | undefined => {
  const v = a.opts[l]?.[0]
  return typeof v === 'number' ? v : undefined
}

/** Procedures among an option's values. */
export const procs = (a: Actor, l: string): number[] =>
  (a.opts[l] ?? []).flatMap(v => (typeof v === 'object' && v && 'proc' in v ? [v.proc] : []))
