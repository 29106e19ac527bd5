// The rooms of the loft, in the order in which one learns: what their menu, their labels and their own files agree on.

export interface Frase {
  en: string
  es: string
}

export const MODO = { entrenamiento: 0, contrarreloj: 1, relevo: 2, tiro: 3, supervivencia: 4 } as const

/**
 * Three times in seconds, best first, that stand in a ranking before anybody has played. Whoever knows the way and
 * doesn't hesitate is second; a newcomer who has understood the room is third.
 */
export type Marcas = readonly [number, number, number]

/** What a room is about, in one word. */
export type Tema = 'pasos' | 'golpe' | 'foco' | 'camara' | 'bajo' | 'todo'

export interface Sala {
  id: string
  tema: Tema
  nombre: Frase
  /** Beside training and the runs through all rooms. */
  contrarreloj: Marcas
  tiro?: Marcas
}

export const SALAS: readonly Sala[] = [
  {
    id: 'vr01',
    tema: 'pasos',
    nombre: { en: 'QUIET FEET', es: 'PASOS QUIETOS' },
    contrarreloj: [9.5, 15, 45],
  },
  {
    id: 'vr02',
    tema: 'golpe',
    nombre: { en: 'THE KNOCK', es: 'EL GOLPE' },
    contrarreloj: [10.5, 17, 50],
    tiro: [8, 14, 45],
  },
  { id: 'vr03', tema: 'foco', nombre: { en: 'SEARCHLIGHT', es: 'EL FOCO' }, contrarreloj: [9.5, 15, 45] },
  { id: 'vr04', tema: 'camara', nombre: { en: 'BLIND SIDE', es: 'LADO CIEGO' }, contrarreloj: [8, 14, 45] },
  { id: 'vr05', tema: 'bajo', nombre: { en: 'THE LOW WAY', es: 'POR LO BAJO' }, contrarreloj: [11, 17, 45] },
  {
    id: 'vr06',
    tema: 'todo',
    nombre: { en: 'ALL OF IT', es: 'TODO JUNTO' },
    contrarreloj: [16, 26, 60],
    tiro: [20, 32, 75],
  },
]

/** Of the runs through all rooms. */
export const MARCAS_RELEVO: Marcas = [66, 110, 270]
export const MARCAS_SUPERVIVENCIA: Marcas = [72, 120, 290]

const PUESTOS = [1, 2, 3] as const
const TICKS = 30

/** Under which keys the three best times of a room are kept. The runs have one ranking for all rooms. */
export function clavesRecord(modo: number, sala = ''): string[] {
  const de = modo === MODO.relevo ? 'carrera' : modo === MODO.supervivencia ? 'aguante' : `${sala}_${modo}`
  return PUESTOS.map(n => `${de}_${n}`)
}

/** Factory times as records. */
export const records = (marcas: Marcas) => marcas.map(s => ({ t: s * TICKS, def: true }))

/**
 * The progress that opens a room. Training leads from room to room; whoever has left one may run it against the clock,
 * and shoot in it; the runs are for those who know all rooms.
 */
export function abre(modo: number, sala?: Sala): number {
  const n = sala ? SALAS.indexOf(sala) + 1 : SALAS.length
  return modo === MODO.entrenamiento ? n : n + 1
}

/** What leaving a room does to the progress: pairs of from and to. Who has never played has none. */
export const progreso = (sala: Sala): [number, number][] => {
  const n = SALAS.indexOf(sala) + 1
  const paso: [number, number] = [n, n + 1]
  return n === 1 ? [[0, n + 1], paso] : [paso]
}
