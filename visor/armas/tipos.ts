// The records of the weapons and what they ask of the page. Positions and lengths are in metres, speeds in
// metres a step, times in steps of 1/30 s, headings in 4096ths of a turn, unless a line says otherwise.
import type { Face, Object3D, Points, Vector3 } from 'three'
import type { Inventario } from '../inventario'
import type { Guardia } from '../juego'

/** The part of the inventory that the weapons read and write. */
export type InventarioArmas = Pick<
  Inventario,
  | 'arma'
  | 'item'
  | 'armas'
  | 'armasMax'
  | 'items'
  | 'cargador'
  | 'cargadorMax'
  | 'abierto'
  | 'padExterno'
  | 'filtro'
  | 'calvedin'
  | 'nivelJuego'
  | 'extras'
  | 'base'
  | 'letra'
  | 'chaff'
  | 'misilEnVuelo'
>

export interface Mira {
  o: Vector3
  /** Unit direction. */
  d: Vector3
}

/** What the page gives; all of it may be missing. */
export interface ContextoArmas {
  /** Where things are put; without it the world of the rules. */
  escena?: Object3D
  /** Loads a model below `assets/`. */
  cargar?(ruta: string): Promise<Object3D>
  /** At the player's feet. */
  rig?: Object3D
  se?(id: number, pos?: Vector3): void
  /** A tracer at `o` that flies along `d`. */
  balaVisual?(o: Vector3, d: Vector3): Object3D | null
  /** Where the player aims now. */
  mira?(): Mira
  /** How far his shot gets before something else than a wall of the rules stops it. Changes nothing. */
  tope?(o: Vector3, d: Vector3, lejos: number): number
  /** Factor on the range of pistol and rifle. */
  alcanceX?(): number
  aviso?(texto: string): void
  /** The fire button is down. */
  cuadrado?(): boolean
  /** Told of every bullet that leaves after the press: bursts, and the pistol's. */
  alRafaga?(r: Resultado, o: Vector3, d: Vector3): void
  /** 0 standing, 1 crouched, 2 prone. */
  postura?(): number
  /** He sees through his own eyes; without an answer he does. */
  primeraPersona?(): boolean
  /** The box is seen from within. */
  cajaPorDentro?(): boolean
  vibrar?(n: number): void
  /** Takes a photo: what it gives is the shot's result. */
  foto?(): unknown
  /** A white flash before the eyes. */
  destello?(): void
  alEquipar?(id: number, previo: number, arma: RegistroArma): void
  /** Floor under a point where no rules run. */
  piso?(p: Vector3): number
}

/** The weapon in hand as others show it. */
export interface RegistroArma {
  id: number
  nombre: string
  icono: 'tervik_sil' | 'tervik' | 'brannoc' | null
  balas: number
  cargador: number
  /** Rounds beside those in the magazine. */
  reserva: number
  /** Steps left. */
  recargando: number
  silenciador: boolean
  modelo: string | undefined
  retroceso: number
}

/**
 * Whom the homing launcher can lock on to: a guard, or a record that passes for one in the place of a larger target,
 * which it then names.
 */
export type Fijable = Guardia & { readonly __grande?: object }

/** What a pull of the trigger did. Who shows it goes by what is there. */
export interface Resultado {
  /** Where the bullet stopped. */
  impacto?: Vector3
  guardia?: Guardia | null
  pared?: boolean
  /** Kick of the weapon in view. */
  retroceso?: number
  silenciador?: boolean
  /** A slow round that is still on its way. */
  trazadora?: boolean
  /** Weapon id of a grenade: its pin is out, or it is about to leave the hand, or it has left. */
  granada?: number
  espoleta?: number
  lanzando?: boolean
  lanzada?: boolean
  paso?: Vector3
  plaxet?: Carga
  enGuardia?: boolean
  enPared?: boolean
  mina?: Mina
  misil?: Misil
  harpool?: boolean
  fijado?: Fijable | null
  foto?: unknown
}

/** A bullet that hit at once. */
export interface Impacto extends Resultado {
  impacto: Vector3
  guardia: Guardia | null
  pared: boolean
}

/** Where a ray met a wall. `face` tells its normal, in the frame of `object`. */
export interface Golpe {
  distance: number
  point: Vector3
  face?: Pick<Face, 'normal'> | null
  object: Object3D
}

/** What the hands did last. */
export interface Gesto {
  /** Pin pulled, thrown, placed, stuck on a guard, launched. */
  tipo: 'seguro' | 'tira' | 'pone' | 'poneGuardia' | 'lanza'
  id: number
  /** Step in which it began. */
  f: number
}

export interface EstadoAnim {
  tipo: Gesto['tipo'] | 'mantiene' | 'rafaga'
  id: number
  /** Seconds since it began. */
  t: number
}

export interface GranadaMano {
  id: number
  /** Steps until it bursts, wherever it is. */
  espoleta: number
  /** Steps in a row in which the button was seen up. */
  sinBoton: number
  /** Steps until it leaves the hand; absent while it is simply held. */
  sale?: number
  o: Vector3
  d: Vector3
}

export interface Granada {
  id: number
  p: Vector3
  paso: Vector3
  espoleta: number
  rebotes: number
  obj: Object3D
  /** Where it left the hand. */
  salida: Vector3
  quieta: boolean
  /** Where it first touched the floor. */
  primerPique: Vector3 | null
  /** What encounters noted on it. */
  m1?: number
}

/** A plastic charge. */
export interface Carga {
  pos: Vector3
  normal: Vector3
  /** Whom it sticks to, and where in his own frame. */
  guardia: Guardia | null
  local: Vector3
  obj: Object3D
  perdida: boolean
}

export interface Mina {
  pos: Vector3
  /** Radians; 0 faces +z. */
  rot: number
  /** Laid by the player. */
  propia: boolean
  /** He lies where he laid it: only when he comes back does he take it up. */
  nueva: boolean
  t: number
  /** Fired or picked up. */
  disparada: boolean
  obj: Object3D
  /** He was told that he can't carry one more. */
  full: boolean
  levantada: boolean
  /** Leaves the list at the end of the step. */
  borrar: boolean
}

/** The guided missile. */
export interface Misil {
  p: Vector3
  rumbo: number
  /** Place and heading before the last step: the eye that rides on it glides from there. */
  antes: { p: Vector3; rumbo: number }
  /** Heading that it turns to. */
  giro: number
  vel: number
  /** Steps of slow flight left; of the shake after it. */
  freno: number
  turbo: number
  t: number
  /** Out of control. */
  perdido: boolean
  obj: Object3D
  /** Above the floor. */
  alto: number
}

export interface MisilHarpool {
  p: Vector3
  d: Vector3
  t: number
  blanco: Fijable | null
  obj: Object3D
  /** Steps of climbing left. */
  despegue: number
}

export interface Trazadora {
  p: Vector3
  d: Vector3
  /** Way behind it. */
  rec: number
  mesh: Object3D | null
}

export interface ResultadoExplosion {
  pos: Vector3
  guardias: { g: Guardia; daño: number; vital: number }[]
  /** What the player took. */
  orvek: number
}

/** Something that runs for `dur` steps; `fin` runs in any case. */
export interface Efecto {
  t: number
  dur: number
  fn?(t: number): void
  fin?(): void
}

export interface CajaVolando {
  obj: Object3D
  v: Vector3
  t: number
}

/** How the hands sway before a scope: by frame, 4096ths of a turn. */
export interface Temblor {
  rx: number[]
  ry: number[]
  n: number
}

export type Nube = Points
