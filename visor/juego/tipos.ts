// The records of the rules and what they ask of the page. Positions and lengths are in metres,
// directions in 4096ths of a turn, times in steps of 1/30 s, unless a line says otherwise.
import type { AnimationAction, Group, Object3D, Quaternion, Sprite, Vector3 } from 'three'
import type { Animador, ConjuntoAnim } from '../anim'
import type { Actor, Opciones, Zqc } from '../comun/tipos_nivel'

export type { Animador, ConjuntoAnim, OpcionesTocar as OpcionesClip } from '../anim'

// ---------------------------------------------------------------- guards

export type Accion =
  | 'quieto'
  | 'camina'
  | 'sorpresa'
  | 'agachadoRuido'
  | 'despertar'
  | 'apunta'
  | 'granada'
  | 'culatazo'
  | 'patea'
  | 'sacudon'
  | 'cubrirse'
  | 'cae'
  | 'piso'
  | 'levanta'
  | 'agarrado'
  | 'cuelloRoto'
  | 'soltado'
  | 'muerto'
  // challenge rooms only
  | 'choque'
  | 'finge'
  | 'despierta'
  | 'disfraz'
  | 'debil'
  | 'nodo15'
  // an encounter, which moves by itself
  | 'jefe'

export type EstadoGuardia =
  'patrulla' | 'sospecha' | 'alerta' | 'evasion' | 'desmayado' | 'agarrado' | 'muerto'

export interface Nodo {
  p: Vector3
  /** Node word: action, wait, facing, chance. */
  cmd: number
}

/** What the brain asks of the body. */
export interface Pad {
  /** Walking direction; −1 stands. */
  dir: number
  /** Bit 0: run. */
  mode: number
  /** Request bits of this step. */
  press: number
  /** Voice asked for; 0 none. */
  sound: number
  /** Steps left of the wait at a node, and its request bit. */
  time: number
  tmp: number
}

export interface Via {
  /** Address of the target, and of the zone that comes next. */
  ao: number
  dir: number
  p: Vector3
  /** He got stuck: on from middle to middle of the zones. */
  centros: boolean
}

export interface Pensamiento {
  /** Layer: 0 normal, 1 alert, 2 evasion. */
  t1: number
  /** State: see `PENSAR`. */
  t2: number
  /** Sub-step of the state, and of the search. */
  t3: number
  t4: number
  /** Steps in the sub-step; 1 on its first. */
  c3: number
  /** Look-around counter. */
  l: number
  /** [0]: how often the present noise was looked into. */
  modetime: [number, number]
  objetivo: Vector3
  nodo: number
  /** The node's request stays on while the guard walks to the next one. */
  enCamino: boolean
  /** Waypoint on the way to the target address. */
  pasoZona: Via | null
  /** Where he is going, how near he came, m, and the steps since then. */
  avance: { p: Vector3; falta: number; parado: number }
  /** Target address, and the point for which it was worked out. */
  objDir: number
  objDirP: Vector3 | null
  /** The next node's command is left out. */
  saltar: boolean
  /** Burst counter. */
  ratio: number
  zonaBus: number
  /** Footprint slot followed, and prints followed since the last look back. */
  huella: number
  cuenta: number
}

export interface Vista {
  /** How far the guard looks in this step, mm; 0 is blind. */
  len: number
  /** Half the cone. */
  angle: number
  /** 0 doesn't see the player, 1 sees him beyond `len`, 2 within. */
  b92: number
  /** Last outcome that counted. */
  b94: number
}

/** A suspect of a challenge room: kind letter and flag bits. */
export interface Sospechoso {
  b: string
  k: number
  a?: number
}

/** Tilt of the aiming bones 2, 6 and 7. */
export interface Ajuste {
  a2: number
  a6: number
  a7: number
  activo: boolean
}

export interface GranadaMano {
  timer: number
  /** Where the player was when it was taken out: x and z in mm. */
  objetivo: { x: number; z: number }
  obj: Object3D
}

/** What the page knows of a guard when it places him. */
export interface DatosGuardia {
  /** At the feet. `userData.guardia` holds the level's actor record. */
  o: Object3D
  an: Animador
  /** Route points, and one node word for each. */
  pts: Vector3[]
  puntosCmd: number[]
  /** Name hash. */
  nombre: number
  opts?: Opciones
  /** Not stepped. */
  inactivo?: boolean
  /** A lift will bring him. */
  esperaAscensor?: boolean
}

export interface Guardia {
  o: Object3D
  an: Animador
  pts: Vector3[]
  puntosCmd: number[]
  /** Next route point of the page's simple patrol, used while the rules stand still. */
  i: number
  nombre: number
  opts: Opciones | undefined
  inactivo: boolean
  esperaAscensor: boolean

  num: number
  /** Set up by the rules. */
  listo: boolean
  estado: EstadoGuardia
  /** Head marks "!" and "?", and the steps they stay. */
  marca: Sprite | null
  marcaQ: Sprite | null
  marcaT: number

  vital: number
  vitalMax: number
  faint: number
  faintMax: number
  /** 90 never comes back, 83 sees through the stealth item, 71 throws no grenades. */
  tipo: number
  escala: number
  altCtrl: number
  /** Walking speed, m a step. */
  pasoCaminar: number
  zonaAsignada: number
  esperas: number[]
  dirs: number[]
  nodos: Nodo[]

  rot: number
  turn: number
  /** Direction of the sight cone. */
  facedir: number
  vel: number
  /** How far he has turned from his way to pass somebody. */
  rodeo: number
  /** Steps that somebody has been in his way; below 0 he squeezes past. */
  roce: number
  pad: Pad
  think: Pensamiento
  vision: Vista
  /** Zone address, kept as memory for the next look-up. */
  dirZona: number
  alertLevel: number
  /** Direction and distance (mm) to the player. */
  ovDir: number
  ovDis: number
  /** Perception of this step: see `PERCIBE`. */
  ba1: number
  /** Abilities: 1 hears, 0x10 follows footprints. */
  ba3: number
  ruidoP: number
  ruidoPos: Vector3
  /** Closeness rank to the player, and attack radius in mm. */
  rank: number
  radio: number
  inicioPos: Vector3

  accion: Accion
  tAcc: number
  clipIdx: number
  clipAct: AnimationAction | null
  /** Clip frame that the footstep rule saw last. */
  cuadroPaso: number
  /** Torso overlay: request bit, clip, steps, whether it has ended by itself, length in seconds. */
  sup: number
  supAct: AnimationAction | null
  tSup: number
  supFin: boolean
  supDur: number
  /** The overlay that still fades out, and the steps until it is stopped. */
  supSale: AnimationAction | null
  tSale: number
  /** What the body did in this step: see `CUERPO`. */
  actStatus: number
  /** A throw or a kick ended: true for one step. */
  actend: boolean
  /** 1: wide body in this step. */
  rSphere: number
  durmiendo: boolean
  tSueño: number

  balaPendiente: boolean
  /** Steps since the fire clip started. */
  tDisp: number | null
  granadaTodo: boolean
  granadaMano: GranadaMano | null

  /** Fall kind: 0 kicked, 1 collapse, 5 let go. */
  caida: number
  caidaImpacto: number
  caidaDur: number
  tPiso: number
  tLevanta: number
  poseMsj: boolean
  gritoMuerte: boolean
  /** Step of the last hit, and of the last one that he felt. */
  dañoFrame: number
  dañoVisto: number
  /** Life when he last stood up, and the loss that knocks him down. */
  derriba: { base: number; umbral: number } | null
  estrellas: Group | null
  faseout: boolean
  /** Removed by the script: never comes back. */
  borrado: boolean
  /** Returns left; 255 without limit. */
  resets: number
  /** 1 counting down, 2 waiting for a place. */
  reset: { estado: 1 | 2; t: number } | null

  capturado: boolean
  golpes: number
  combo: number
  tCombo: number
  tirado: { t: number } | null
  tiroVR: { rot: number } | null
  /** Push a step, metres. */
  empujeVR: Vector3 | null
  /** Takes the root-motion throw and the kick push in every stage. */
  empuje14: boolean
  huella: number

  adjust: Ajuste
  qBase: (Quaternion | null)[]
  qPuesto: (Quaternion | null)[]
  /** The mixer already calls the bone tilt. */
  mezcladorAj: boolean

  yCae: number | null
  vyCae: number
  myst: Sospechoso | null
  subMyst: number
  tSub: number
  tSE: number
  esperaNodo: number
  tNodo15: number
}

// ---------------------------------------------------------------- stage

/** A wall of the rules. */
export interface Segmento {
  a: Vector3
  b: Vector3
  h: number
  flags: number
}

export type Piso = readonly [Vector3, Vector3, Vector3, Vector3]

/** A navigation zone. */
export interface Zona {
  p: Vector3
  w: number
  h: number
  /** Neighbours, and the way to each in steps of 50 mm. */
  v: number[]
  d: number[]
}

export interface Ruido {
  /** One of `RUIDO`; 0 is silence. */
  p: number
  len: number
  pos: Vector3
}

/** 0 normal, 1 alert, 2 evasion. */
export type Modo = 0 | 1 | 2

export interface Comandante {
  frame: number
  modo: Modo
  /** 0..255. */
  alerta: number
  /** Steps left. */
  evasion: number
  /** There was an alert in this stage; and before this step. */
  huboAlerta: boolean
  huboAntes: boolean
  /** Sight length by mode, mm. */
  vista: [number, number, number]
  /** Range of gunshots and quiet noises, mm. */
  ruidoDis: number
  /** Fall of the alert level a step, out of sight. */
  decr: number
  punto: Vector3
  tienePunto: boolean
  puntoEsOrvek: boolean
  orvekZona: number
  orvekPos: Vector3
  vozCd: number
  /** Zones already picked in this search. */
  elegidas: Set<number>
  tickLatido: number
  bikkuri: number
  explosiones: number
  oyente: Guardia | null
  /** Alert raised from outside for this step. */
  top: number
  resetMax: number
  resetNum: number
  puntosReset: number[]
  /** Who is kicking the player's box. */
  danbowl: Guardia | null
  reponerSiempre: boolean
  /** No footsteps of guards, no heartbeat. */
  pasosOff: boolean
}

export interface Destello {
  s: Sprite
  /** Counts left. */
  n: number
}

// ---------------------------------------------------------------- the player

export interface ReaccionOrvek {
  tipo: 'sacudon' | 'derribo' | 'piso' | 'levanta'
  t: number
  dur: number
  /** Column of `ANIM_DAÑO`. */
  k: number
  lado: 1 | 2
  /** mm a step. */
  empuje: { x: number; z: number }
}

/** The player's state in the rules. */
export interface EstadoOrvek {
  /** Invulnerable steps left. */
  inv: number
  reac: ReaccionOrvek | null
  /** The body is hidden in this step. */
  parpadeo: boolean
  /** Any button since the last step. */
  boton: boolean
  /** The grab button is held. */
  cuadrado: boolean
  tSuelto: number
  tSin: number
  combo: { t: number; nivel: 1 | 2 | 3; frente: Vector3 } | null
  estornudo: number
  mov: boolean
  /** m/s. */
  vel: number
  prev: Vector3 | null
  /** The player moves once a frame: steps over which his way is spread, 0 after the frame's first. */
  pasos: number
  /** Timed clip of a grab; without `dur` 12 steps. */
  accion: { clip: number; t: number; dur?: number } | null
  enAgua: boolean
  /** What hurt him last: whoever dies wants to know. */
  causa: 'bala' | 'golpe' | 'explosion' | 'aire' | 'corriente' | 'vapor' | 'agua' | null
}

/** What the player's body has to play. */
export interface ClipOrvek {
  clip: string
  unaVez: boolean
  tipo: string
}

// ---------------------------------------------------------------- what the page provides

export interface ItemNivel {
  obj: Object3D
  nombre: string
  actor?: Actor
  alTomar?: () => unknown
}

/** The part of the inventory that the rules read. */
export interface InventarioReglas {
  /** Equipped ids; −1 none. */
  item: number
  arma: number
  /** Counts by item id. */
  items: ArrayLike<number>
  vidaMax: number
  resfriado: boolean
  congeladas: boolean
  agachado: boolean
  abierto: boolean
  enCaja: boolean
  getVida(): number
  setVida(v: number): void
  dañoBala(daño: number): number
  /** What a guard makes of the player's box. `ver` is his sight's outcome. */
  cajaVista(
    g: Guardia,
    ver: number,
    jugador: Vector3,
    rumbo: number,
    modo: Modo,
  ): { ver: number; sospecha: boolean; cerca: boolean; caja: boolean }
  /** He knows nothing of the player's box any more. */
  olvidarCaja(g: Guardia): void
  cuadroItems(items: ItemNivel[], pies: Vector3): unknown
  /** True when a ration saved the player. */
  racionAuto(): boolean
  soltarDeGuardia(g: Guardia, modo: Modo): unknown
  primeraPersona?(): boolean
}

/** Positions in metres. What is optional may be missing or null at any time. */
export interface ContextoJuego {
  /** The stage's scene group. */
  mundo: Object3D
  /** At the player's feet; pushes move it. */
  rig: Object3D
  /** The game camera; other components read it here. */
  cam?: Object3D
  /** Shared with the page. Append later guards and call `prepararGuardia`. */
  guardias: Guardia[]
  hz: Zqc | null
  items: ItemNivel[]
  /** The guards' animation set. */
  anims: ConjuntoAnim | null
  /** Options of the stage's COMMANDER actor. */
  comandante: Opciones
  /** Floor of a moving platform. */
  pisoExtra?(x: number, z: number, y: number): number | null
  enPantalla(p: Vector3): boolean
  /** 0 standing, 1 crouched, 2 prone. */
  postura?(): number
  /** Radians; ahead is (−sin, −cos). */
  yawOrvek?(): number
  /** 0..4. */
  dificultad?(): number
  /** A tracer for a bullet from `o` along `d`. */
  balaVisual?(o: Vector3, d: Vector3): Object3D | null
  /** Phone and headset, in units of 33 ms. */
  vibrar?(n: number): void
  /** Game pads: strength and duration in turn. Left out while vibration is switched off. */
  vibrarMando?(pares: number[]): void
  /** False when the player has switched vibration off. */
  vibraActiva?(): boolean
  cabeza?(v: Vector3): unknown
  /** The player sees through his own eyes. With an inventory, that one's answer holds. */
  primeraPersona?(): boolean
  /** The free-fly camera is on. */
  vuelo(): boolean
  /** `en`: what it says in English, where that differs. */
  aviso?(texto: string, en?: string): void
  /** Flashes the screen. */
  daño?(): void
  gameOver?(): void

  /** The player stands pressed to a wall. */
  pared?(): boolean
  /** The camera's eye. */
  ojo?(): Vector3 | null
  /** Height of the player's body, mm. */
  altoCuerpo?(): number
  /** The player's body: its model holds the bones. */
  cuerpo?(): Object3D | null
  /** The player is in a duct or a crawl space. */
  enDucto?(): boolean
  /** Sends a code word to the sound engine. */
  cortarSonido?(codigo: number): void
  /** "fin": evasion ends in 60 steps. */
  alModo?(modo: Modo | 'fin'): void
  /** A dead guard has vanished. */
  alMorir?(g: Guardia): void
  inventario?: InventarioReglas | null
}

/** Rules of a challenge room. */
export interface ReglasVR {
  /** Thrown guards travel with their clip; kicks push. */
  tiro?: boolean
  /** Guards fall off ledges, and die from more than 3 m. */
  caida?: boolean
}
