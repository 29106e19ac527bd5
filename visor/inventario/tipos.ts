// The records of the inventory and what it asks of the page.
import type { Object3D, Vector3 } from 'three'
import type { Opciones } from '../comun/tipos_nivel'
import type { Foto, Imagen } from '../fotos'

/** Side of the screen and its menu. */
export const LADO = { items: 0, armas: 1 } as const
export type IdLado = 0 | 1

/** The part of the rules that the inventory uses. */
export interface JuegoInventario {
  /** 0..1 of `vidaMax`. */
  vida: number
  /** Metres; null where there is no floor. */
  alturaPiso(x: number, z: number, y: number): number | null
  ctx: { mundo: Object3D }
}

// ---------------------------------------------------------------- things to pick up

/** What a thing is when it is picked up. */
export interface TipoItem {
  /** See `MODO_ITEM`. */
  modo: number
  id: number
  /** Count, level or amount. */
  num: number
  msg: string
  /** Height of the pickup box's centre above the thing, mm. */
  h: number
  /** Kind number that produced it. */
  caja: number
}

export const MODO_ITEM = { item: 0, arma: 1, municion: 2 } as const

/** A thing that lies in the stage. */
export interface EntradaItem {
  /** Its place; hidden while the script has not put it there. */
  obj: Object3D
  nombre: string
  actor?: { opts: Opciones }
  opts?: Opciones
  /** After the pickup: runs what the stage's script ties to it. */
  alTomar?: (tipo: TipoItem) => unknown
}

/** A thing that a guard let fall. */
export interface Suelto extends EntradaItem {
  tipo: TipoItem
  suelto: {
    /** 1 falls, 0 rests. */
    estado: 0 | 1
    /** Metres a tick, upwards. */
    vy: number
    /** Ticks left. */
    vida: number
    /** 4096ths of a turn a tick. */
    giro: number
    /** Floor where the rules know none. */
    piso: number
  }
}

/** What `soltarItem` makes a thing of. */
export interface InfoSuelto {
  /** Kind: see `CLASE`. */
  b?: number
  id: number
  num?: number
  modo?: number
  msg?: string
}

export type Color = 'texto' | 'num' | 'cero' | 'bala' | 'blanco' | 'rojo' | 'negro' | 'cian'

/** A text that floats over a place in the stage. */
export interface Cartel {
  pos: Vector3
  /** Metres above `pos`. */
  h: number
  msg: string
  color: Color
  /** Pixels that it has risen. */
  sube: number
  /** Drawn with a line that leads to the thing. */
  cartel: boolean
}
/** Rises for `dur` ticks and is gone. */
export interface CartelSuelto extends Cartel {
  t: number
  dur: number
}
/** Stays while it is set again and again. */
export interface CartelFijo extends Cartel {
  /** Last frame of the inventory in which it is drawn; but however slow the machine, it is drawn once. */
  hasta: number
  dibujado: boolean
}

// ---------------------------------------------------------------- doors, entry, photos

export interface PuertaTarjeta {
  nombre: number
  /** 0 or absent opens for everybody, null only by script, else the card level. */
  nivel?: number | null
  /** Guards never pass. */
  solo_orvek?: boolean
}

export interface VeredictoPuerta {
  abre: boolean
  zumbador: boolean
  /** Only the script opens it. */
  evento: boolean
}

/** What the player carries when he enters a stage without a game record. Counts that are missing stay as they are. */
export interface EstadoEntrada {
  error?: unknown
  nivel_historia?: number
  armas?: readonly (number | null | undefined)[]
  armas_max?: readonly (number | null | undefined)[]
  items?: readonly (number | null | undefined)[]
  items_max?: readonly (number | null | undefined)[]
  vida_max?: number
}

export interface ArchivoPuertas {
  puertas: PuertaTarjeta[]
  estado_entrada: EstadoEntrada | null
}

/** Where photos are kept. */
export interface AlmacenFotos {
  leer(): Foto[]
  recortar(imagen: Imagen): string
  agregar(lista: Foto[], datos: Pick<Foto, 'img' | 'fantasma'>): Foto
}

/** A mine on the radar or in the ground. */
export interface Mina {
  pos: Vector3
  /** Heading, radians. */
  rot: number
  disparada: boolean
}

/** What the inventory tells of a guard's look at the player's box. */
export interface VistaCaja {
  ver: number
  sospecha: boolean
  cerca: boolean
  caja: boolean
}

// ---------------------------------------------------------------- menus

export interface Casilla {
  /** −1 is the empty slot. */
  id: number
  num: number
  /** Place along the L in 256ths of a cell: 0 centre. */
  pos: number
  /** 1: the closed box. */
  cur: 0 | 1
}

export const ESTADO_MENU = { cerrado: 0, abierto: 1, abre: 2, cierra: 3 } as const

export interface ConfLado {
  boton: number
  rapido: number
  mas: number
  menos: number
  pos: 'der' | 'izq' | 'arriba'
  neg: 'der' | 'izq' | 'arriba'
}

export interface Lado {
  k: IdLado
  conf: ConfLado
  /** See `ESTADO_MENU`. */
  estado: 0 | 1 | 2 | 3
  /** Cells of the open menu. */
  lista: Casilla[] | null
  sel: number
  /** Places beyond which a cell comes round on the other arm. */
  max: number
  min: number
  /** Rotation: ticks left, and way a tick. */
  mov: { n: number; paso: number }
  /** Counts down to the next step while a direction is held; −1 idle. */
  rep: number
  /** Ticks for which the closed box blinks. */
  parpadeo: number
  /** The closed box. */
  actual: Casilla
  /** What the quick button puts back. */
  ultimo: number
  /** The empty slot stands before this id. */
  previo: number
}

/** Draws on the inventory's canvas, in its units. */
export interface DibujoExtra {
  (x: CanvasRenderingContext2D, W: number, H: number): void
  /** False: it draws nothing now. Without it the canvas is drawn anew in every frame. */
  activo?: () => boolean
}

export interface OpcionesInventario {
  /** 0 very easy … 4 extreme; 2 when absent. */
  dificultad?: number
  /** 1..9. */
  nivelHistoria?: number
  se?: (id: number, pos?: Vector3 | null) => unknown
  /** `juego` or `verde`. */
  tema?: string
  tactil?: boolean
  /** What is written on the key or button that uses the chosen item; nothing for fingers. */
  nombreUsar?: () => string | undefined
  /** Receives the canvas: the page's body when absent, no canvas when null. */
  contenedor?: HTMLElement | null
  /** False: no keyboard. */
  teclado?: boolean
  /** False: no game pad. */
  mando?: boolean
  /** Key code to pad bit. */
  teclas?: Readonly<Record<string, number>>
  alCambiar?: (arma: number, item: number, armaAntes: number, itemAntes: number) => void
  /** A point of the stage on the screen, CSS pixels. */
  proyectar?: (p: Vector3) => { x: number; y: number; visible: boolean }
  primeraPersona?: () => boolean
  /** 0 standing, 1 crouched, 2 prone. */
  postura?: () => number
  /** How a thing of that kind looks in this stage, at best this very thing. */
  crearModelo?: (clase: number, id: number) => Object3D | null
  /** Where things fall; the rules' world when absent. */
  escena?: Object3D | null
  alExplotarBomba?: () => void
  fotos?: AlmacenFotos
}
