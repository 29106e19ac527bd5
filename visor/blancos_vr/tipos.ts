// The records of the targets, and what they ask of whoever runs the room. Metres, and ticks of 1/30 s.
import type { Mesh, MeshBasicMaterial, Object3D, PlaneGeometry, Vector3 } from 'three'
import type { Armas } from '../armas'
import type { Punto3 } from '../comun/tipos_nivel'
import type { Sensores } from '../sensores'

/** A target of the room's file, or one that its script asks for. */
export interface ActorBlanco {
  tipo: string
  /** Name hash: its low 16 bits count. */
  nombre: number
  /** Below the data pack. */
  modelo?: string | null
  /** The way that it travels; mm. */
  puntos?: readonly { p: readonly number[] }[] | null
  /** A straw dummy: its model stands on the target's point. */
  vrbox3?: boolean
  opts?: Readonly<Record<string, unknown>>
  /** Of every actor; targets go by their route and their options. */
  p?: Punto3
  d?: Punto3
}

export type ArmasBlancos = Pick<
  Armas,
  | 'bala'
  | 'pared'
  | 'explosion'
  | 'visualExplosion'
  | 'misil'
  | 'terminarWendrel'
  | 'misilS'
  | 'minas'
  | 'dentroZona'
  | 'dispararMina'
> & { readonly juego: { readonly vista: Object3D | null } | null }
export type SensoresBlancos = Pick<Sensores, 'explosion'>

export interface OpcionesBlancos {
  /** Takes all that is built. */
  grupo: Object3D
  cargarGlb(ruta: string): Promise<Object3D>
  actores: readonly ActorBlanco[]
  /** Those of now: each stage has its own. */
  armas(): ArmasBlancos | null | undefined
  sensores(): SensoresBlancos | null | undefined
  sonar(id: number): void
  /** The player's walls, changed in place. */
  paredes(): Object3D[] | null | undefined
  /** Runs a procedure of the room's script. */
  alRomperProc(proc: number, b: Blanco): void
  /** `rotos` of `total` are broken. */
  alRomper(rotos: number, total: number): void
}

/** Along which axis a wall panel lies. */
export type Eje = 'x' | 'z'

export interface Blanco {
  readonly nombre: number
  readonly centro: Vector3
  readonly inicio: Vector3
  readonly ruta: readonly Vector3[]
  /** Point of the route that it reached last. */
  punto: number
  /** A tick. */
  readonly vel: number
  vivo: boolean
  readonly obj: Object3D | null
  /** From the model's origin to its middle. */
  readonly medio: Vector3
  /** Bullets hit so near to the centre. */
  readonly radio: number
  readonly panel: Eje | null
  readonly muñeco: boolean
  readonly proc: number | null
  /** Ticks until it comes back: in all (0 never), and left. */
  readonly vuelve: number
  falta: number
  /** It hasn't been told to start. */
  espera: boolean
  /** Null: the first hit breaks it. */
  vida: number | null
  readonly procCae: number | null
  /** Ticks of its fall; 0 while it hangs. */
  cae: number
  pared: Mesh | null
}

export interface Vidrio {
  readonly malla: Mesh<PlaneGeometry, MeshBasicMaterial>
  /** Hits that it still holds. */
  aguanta: number
  vivo: boolean
}
