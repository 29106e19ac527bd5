// What the title and the screens that it hosts know of each other.
import type { Foto } from '../fotos'
import type { Textura } from './cuadro'
import type { Dedos } from './lista_dedos'
import type { Opciones } from './opciones'
import type { Apertura } from './panel'

export type Boton = 'arriba' | 'abajo' | 'izq' | 'der' | 'o' | 'x' | 'start'

/** A point of the frame of 320 × 224. */
export interface Punto {
  x: number
  y: number
}

export type Estado =
  | 'cerrado'
  | 'carga'
  | 'tocar'
  | 'modo'
  | 'modo_sale'
  | 'logo1'
  | 'logo2'
  | 'negro'
  | 'demo'
  | 'entrada'
  | 'start'
  | 'menu'
  | 'opc_abre'
  | 'opciones'
  | 'opc_cierra'
  | 'esp_abre'
  | 'especial'
  | 'esp_cierra'
  | 'extra_carga'
  | 'extra'
  | 'fundido'
  | 'saliendo'

/** Loaded once a page; a picture that failed is missing. */
export interface Recursos {
  tex: ReadonlyMap<string, Textura>
  /** The catalogue's record of each picture. */
  info: ReadonlyMap<string, { png: string }>
  /** Font sheets: big and small. */
  f8: Textura | null
  f5: Textura | null
}

/** What the title needs of the sound front end. */
export interface SonidoTitulo {
  se(id: number): void
  cancion(n: number): void
  codigo?(c: number): void
  iniciar?(): Promise<void> | void
  cargarEscenario?(st: string): Promise<void>
  setVolumen?(v: number): void
  setMono?(si: boolean): unknown
  /** The sound set that is loaded or waits for the start. */
  escenario?: string | null
  listo?: boolean
  readonly ctx?: { readonly state: string } | null
}

/** The title as its menus and the screens that it hosts see it. */
export interface Anfitrion {
  readonly R: Recursos
  readonly sonido: SonidoTitulo
  readonly estado: Estado
  /** Ticks since the show began, and in this state. */
  readonly n: number
  readonly f: number
  /** While the title is shown. */
  opc: Opciones
  /** The browser can show the game in a headset. */
  readonly vrPosible: boolean
  /** Presses and taps of this tick; a screen may empty it. */
  readonly pulsadas: (Boton | Punto)[]
  /** Removes and gives the first queued press among these. */
  pulsado(...botones: Boton[]): Boton | null
  /** Removes and gives the first queued tap. */
  tomarToque(): Punto | null
  sostenido(b: Boton): boolean
  /** Null where nobody touches the title. */
  readonly dedos: Dedos | null
  /** Rows that a finger has moved since the last tick; null while none lies on the screen. */
  tomarArrastre(): number | null
  /** The pointer's place, once after it has moved. */
  _hover(): Punto | null
  se(id: number): void
  /** The 9-piece cursor around a rectangle; mode 1 around items, 0 as a frame outside. */
  cursor(fb: Textura, x: number, y: number, w: number, h: number, brillo?: number, modo?: number): void
  /** A text texture, built once a show: `menu` in big letters that know their width, else a plain label. */
  texto(clase: string, texto: string): Textura & { ancho?: number }
  /** The live list of photos. */
  fotosAlbum: (() => Foto[]) | null
  /** Enters a state. */
  ir(estado: Estado, f?: number): void
}

/** A screen inside the title: the class `Pantalla` of its module is built with the title as its host. */
export interface Pantalla {
  /** The player has left. */
  fin: boolean
  cargar(): Promise<void>
  /** One tick of 1/30 s. */
  cuadro(): void
  dibujar(fb: Textura): void
}

/** The options screen. It ends by `ir('opc_cierra')`. */
export interface MenuOpciones {
  /** It opens: the first row is selected. */
  abrir(): void
  /** One tick while it stands open. */
  cuadro(): void
  /** `cabeza`: the header box. */
  dibujar(fb: Textura, cabeza: Textura, a: Apertura): void
  /** For fingers, over the window's whole height: the frame begins at (x0, y0). */
  dibujarParaDedos(en: Textura, x0: number, y0: number, a: Apertura): void
}
