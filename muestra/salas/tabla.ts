// The rooms of the loft, in the order in which one learns: what their menu, their labels and their own files agree on.

export interface Frase {
  en: string
  es: string
}

export const MODO = { entrenamiento: 0, contrarreloj: 1, relevo: 2, tiro: 3, supervivencia: 4 } as const

/** Three times in seconds, best first, that stand in a ranking before anybody has played. */
export type Marcas = readonly [number, number, number]

export interface Sala {
  id: string
  /** What it is about, in one word. */
  tema: string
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
    contrarreloj: [16, 22, 45],
  },
  {
    id: 'vr02',
    tema: 'golpe',
    nombre: { en: 'THE KNOCK', es: 'EL GOLPE' },
    contrarreloj: [16, 22, 45],
    tiro: [16, 22, 45],
  },
  { id: 'vr03', tema: 'foco', nombre: { en: 'SEARCHLIGHT', es: 'EL FOCO' }, contrarreloj: [16, 22, 45] },
  { id: 'vr04', tema: 'camara', nombre: { en: 'BLIND SIDE', es: 'LADO CIEGO' }, contrarreloj: [16, 22, 45] },
  { id: 'vr05', tema: 'bajo', nombre: { en: 'THE LOW WAY', es: 'POR LO BAJO' }, contrarreloj: [16, 22, 45] },
  {
    id: 'vr06',
    tema: 'todo',
    nombre: { en: 'ALL OF IT', es: 'TODO JUNTO' },
    contrarreloj: [24, 34, 60],
    tiro: [24, 34, 60],
  },
]

/** Of the runs through all rooms. */
export const MARCAS_RELEVO: Marcas = [110, 150, 270]
export const MARCAS_SUPERVIVENCIA: Marcas = [130, 180, 300]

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

/** What leaving a room in training does to the progress: from, to. */
export const progreso = (sala: Sala): [number, number] => {
  const n = SALAS.indexOf(sala) + 1
  return [n, n + 1]
}
