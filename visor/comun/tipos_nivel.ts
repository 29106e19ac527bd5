// The records that a stage is made of: level, actors, collision, entry. Types only; the page's loader
// checks them where they come in.

/** Millimetres, unless a field says otherwise. */
export type Punto3 = [x: number, y: number, z: number]
/** Opposite corners in mm, smaller values first. */
export type Caja = [min: Punto3, max: Punto3]

/** One value of an actor's lettered option. */
export type ValorOpcion =
  number | string | null | { id: number; n: number | null } | { proc: number } | { var: string }
export type Opciones = Record<string, ValorOpcion[] | undefined>

export interface NodoRuta {
  p: Punto3
  /** Node word: what to do there. */
  cmd: number
}

export interface Ascensor {
  /** Ends of the travel: start and end. */
  s: Punto3
  e: Punto3
  /** Ticks from one end to the other. */
  c: number
  i?: number
  x?: number
  /** Sounds at the start, while moving, at the stop. */
  snd?: number[]
  /** Ticks between two moving sounds. */
  per?: number
}

export interface Cielo {
  img: string
  alto: number
  y: number
  c: number[]
  vel: number
  ancho: number
}

export interface Actor {
  tipo: string
  /** Name hash; messages go to it. */
  nombre: number
  p: Punto3
  /** Rotation in 4096ths of a turn, applied in the order Y, X, Z. */
  d: Punto3
  opts: Opciones
  /** Model path below `assets/`. */
  modelo?: string
  mapa?: number
  /** Belongs to another branch of the stage script: not built at the load. */
  evento?: boolean
  /** Seconds after the start at which it is built. */
  t?: number
  /** Statement number in the stage script. */
  k?: number
  ctx?: string
  /** Added by an overlay: the script's own list doesn't count it. */
  plenar?: boolean
  item?: string
  instancias?: { p: Punto3; d: Punto3 }[]
  puntos?: NodoRuta[]
  ruta?: number
  ruta_inicio?: number
  cuenta?: number
  brazo?: number
  /** Name of the animation set. */
  anims?: string
  escala?: number
  /** Height of the control point above the feet, mm. */
  alt_ctrl?: number
  /** Walking speed, mm a tick. */
  paso_caminar?: number
  elevador?: Ascensor
  /** Name of the guard that a lift brings. */
  espera?: number
  pared?: { a: Punto3; b: Punto3; h: number }
  corte?: { ojo: Punto3; centro: Punto3; zoom: number; cuadros: number }
  cielo?: Cielo
  modeloZako?: string
  anim_doll?: string
  /** Made by the script: its plain values. */
  valores?: number[]
  guion?: boolean

  // Marks that components leave on the record. The same object lives through the whole stage.
  _k?: number
  _extra?: unknown
  _objs?: unknown
  _partida?: unknown
  _zako?: unknown
  _torvaneEl?: unknown
  _idria?: unknown
  listo?: Promise<boolean>
  creado?: boolean
  muerto?: boolean
}

export interface MapaNivel {
  id: number
  /** Model paths of its pieces below `assets/`. */
  piezas: string[]
  /** Ids of the same pieces. */
  modelos: number[]
  /** Collision files; the first one holds the routes. */
  zqc_json: string[]
}

/** Position in mm, radius, box half size, then colour 0..255. */
export type Luz = [
  x: number,
  y: number,
  z: number,
  radio: number,
  caja: number,
  r: number,
  g: number,
  b: number,
]

export interface LuzNivel {
  luces: Luz[]
  amb: Punto3
  /** Direction, then colour. */
  main: [Punto3, Punto3] | null
}

export interface Salida {
  /** Hash of the trap zone that it lies in. */
  zona: number
  cajas: Caja[]
  /** Stage id. */
  destino: string
  m?: number
  /** Where the player arrives: control point. */
  p?: Punto3
  /** Facing on arrival, 4096ths. */
  rot?: number
}

export interface Nivel {
  id: string
  principal: number
  /** Maps shown at the start; empty means the main map alone. */
  visibles: number[]
  mapas: MapaNivel[]
  /** In the order in which the stage script counts them. */
  actores: Actor[]
  luz?: LuzNivel
  juego: { fondo: Punto3 }
  salidas: Salida[]
  /** Entry scenes: chain steps with their time in seconds. */
  demos: Record<string, unknown>[]
  /** Rules of a challenge room. */
  vr?: Record<string, unknown>
}

/** Where and how the player arrives in a stage. */
export interface Entrada {
  /** Control point; ignored when all three are 0. */
  p?: Punto3
  rot?: number
  /** 0 standing, 1 crouched, 2 prone, 3 in a duct. */
  postura?: number
  m?: number
  via?: string
  desde?: string
  /** No save point at this arrival. */
  n?: boolean
}

/** Bits of a wall: who passes through it. */
export const PARED = { jugador: 0x1, guardias: 0x2, vista: 0x4, sinRadar: 0x80 } as const

export interface ParedZqc {
  a: Punto3
  b: Punto3
  alto: number
  flags: number
}

export interface PisoZqc {
  puntos: [Punto3, Punto3, Punto3, Punto3]
  /** Material and other attributes of the floor. */
  atr: number
}

export interface TriggerZqc {
  tipo: string
  /** At most 12 letters. */
  nombre: string
  caja: Caja
}

export interface ZonaZqc {
  p: Punto3
  /** Half sizes along x and z. */
  w: number
  h: number
  vecinas: number[]
  /** Way to each neighbour, in steps of 50 mm. */
  dist: number[]
}

/** A collision file, or several joined: walls, floors, trap boxes, navigation zones, routes. */
export interface Zqc {
  grupos: { paredes: ParedZqc[]; pisos: PisoZqc[]; triggers: TriggerZqc[] }[]
  zonas: ZonaZqc[]
  rutas: { puntos: NodoRuta[] }[]
}

/** A script message: the first value is the message's hash. */
export type ValoresMensaje = readonly number[]
