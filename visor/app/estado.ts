// The page's state: one object that every room of the page reads and writes. Units are metres, seconds
// and radians unless a line says otherwise.
import { type AnimationMixer, type Mesh, type Object3D, Vector3 } from 'three'
import { GUARDADA, LUZ_ELEGIDA, VISTAS } from '../comun/guardadas'
import { Reloj } from '../comun/reloj'
import type { Actor, Caja, Entrada, LuzNivel, Nivel, Salida, Zqc } from '../comun/tipos_nivel'
import type { CaminoMotion } from '../escaleras'
import type { Guardia, Juego } from '../juego'
import type {
  Armas,
  ArmaVista,
  CamaraJuego,
  CamaraLibre,
  Casco,
  Cendral,
  CuerpoOrvek,
  Demo,
  Dinamicos,
  GameOver,
  Inventario,
  ItemNivel,
  Jefes,
  OtroCuerpo,
  PantallaRango,
  Partida,
  PartidaUI,
  Sensores,
  Titulo,
  TomaCamara,
  Vocast,
  VRPaneles,
} from './piezas'

export { VISTAS }
export type Vista = (typeof VISTAS)[number]
export type Modo = 'escenarios' | 'museo' | 'catalogo' | 'galeria'

/** Pressed against a wall: `n` points out of it; `rumbo` faces away from it; `lado` −1 left, 1 right, 0 still. */
export interface ParedPegada {
  n: Vector3
  lado: number
  rumbo: number
}

export interface CajaMetros {
  min: { x: number; y: number; z: number }
  max: { x: number; y: number; z: number }
}

/** An exit with its boxes in metres, grown by 0.1 m. */
export interface SalidaPagina extends Omit<Salida, 'cajas'> {
  cajas: CajaMetros[]
}

/** A motion that the script plays on the player. */
export interface MovimientoGuion {
  /** Number of the motion in the player's set, and the name of the stage's own clip for it. */
  n: number
  propio: string | null
  /** The message that asked for it. */
  v: readonly number[]
  /** Its clip; null while it waits for one. */
  clip: string | null
  /** Seconds: played, in all, waited for the clip. */
  t: number
  dur: number
  espera: number
  /** Its way through the stage; null when the clip is missing. */
  fis: CaminoMotion | null
  escalera: boolean
}

export const E = {
  // ---- Input ----
  /** Held keys by factory code; pads, touch and recorded pads write the same flags. */
  teclas: {} as Record<string, boolean | undefined>,
  /** The stick: x right, y forward, −1..1. `joy` is the pointer that holds the touch stick. */
  tac: {
    x: 0,
    y: 0,
    correr: false,
    joy: null as number | null,
    mira: null as { id: number; x: number; y: number } | null,
  },
  mouseCuadrado: false,
  cuadradoVR: false,
  /** A finger holds the fire button. */
  cuadradoTactil: false,
  apuntaRaton: false,
  /** Face buttons of the pad in the last frame, a bit for each. */
  mandoAnt: 0,
  mandoMovia: false,

  // ---- View and body ----
  yaw: 0,
  /** Always within −1.5..1.5. */
  pitch: 0,
  /** Heading of the body in third person. */
  rumbo: 0,
  vista: GUARDADA.vista.leer(),
  agachado: false,
  /** Prone; then `agachado` holds, too. */
  reptando: false,
  vy: 0,
  vuelo: false,
  enSuelo: false,
  inicio: new Vector3(),
  pisoSeguro: new Vector3(),
  hayPisoSeguro: false,
  tAire: 0,
  giroListo: true,
  /** Up and down look of the game camera's own first person, 4096ths. */
  mirarJ: 0,
  arranqueCarrera: 0,
  tTransPostura: 0,
  giroOrvek: { espera: 0, movia: false, atras: false },
  pasos: { d: 0, lado: false, fase: 0, faseD: 0 },
  asioto: null as Actor | null,
  /** Attribute of the floor below the player. */
  atrPiso: 0,
  trampasZqc: [] as { nombre: string; caja: Caja }[],
  pared: null as ParedPegada | null,
  contactoPared: 0,
  choquePared: null as { n: Vector3; punto: Vector3 } | null,
  tGolpePared: 0,
  ladoGolpe: 'd' as 'd' | 'i',
  /** Seconds left of a punch. */
  tGolpe: 0,
  /** Console pad bits that the script's traps read and clear. */
  botonesGuion: 0,
  muerteOrvek: null as { t: number } | null,
  ojosOrvek: { y: null as number | null, crudo: null as number | null },
  alfaCuerpoAct: 1,
  alfaCuerpoDe: null as Object3D | null,
  stealthCuerpo: null as Object3D | null,
  padFindtrap: null as boolean | null,
  /** Recorded pad: its stick, the view to go back to, the heading it walks in. */
  pdMov: { f: 0, s: 0 },
  pdVista: null as Vista | null,
  pdRumbo: null as number | null,
  cineVista: null as Vista | null,
  cineSuelto: 0,
  cineArmaVis: null as boolean | null,
  botonesCineVR: 0,
  pararseDucto: 0,
  /** What the level script does with the player. */
  orvekScript: {
    frenado: false,
    sinPad: false,
    /** Runs there; `t` seconds so far. */
    destino: null as { p: Vector3; t: number } | null,
    motion: null as MovimientoGuion | null,
    /** Control point of the last placement; valid until the player has walked away from it. */
    ctl: null as Vector3 | null,
  },
  /** The script holds the pad: `desde` in script ticks, `st` the stage where it began. */
  padGuion: { suelto: false, desde: 0, st: null as string | null },
  /** Seconds left of aiming over the shoulder; of the arm's kick after a shot. */
  tApunta: 0,
  tDisparo: 0,

  // ---- Stage ----
  modo: 'escenarios' as Modo,
  /** The stage that runs; null before the first one. */
  nivel: null as Nivel | null,
  hz: null as Zqc | null,
  salidas: [] as SalidaPagina[],
  tNivel: 0,
  /** Set while a load runs. */
  cargaNivel: null as Promise<void> | null,
  /** From an exit or load command until the new stage stands. */
  cambiando: false,
  esperaSalida: false,
  /** The stage waits for actors that its script makes. */
  esperaRecarga: null as object | null,
  entradaActual: null as Entrada | null,
  luzNivel: null as LuzNivel | null,
  /** The console's light, baked into the stage, instead of the modern one. */
  luzOriginal: LUZ_ELEGIDA.leer() === 'original',
  dirSombra: new Vector3(-0.3, -0.8, -0.5).normalize(),
  /** Walls of the player's movement. The list itself is shared: emptied in place, never replaced. */
  colParedes: [] as Mesh[],
  colPisos: [] as Mesh[],
  /** Visible geometry that collides. */
  colisiones: [] as Mesh[],
  zakoPisos: [] as Mesh[],
  /** Who holds the player: an encounter, a character, the tower's lift. He is free when the last one lets go. */
  sujetan: new Set<string>(),
  get congeladoJefe(): boolean {
    return this.sujetan.size > 0
  },
  reloj: new Reloj(),

  /** Guards of the stage; the rules share this list, so it is emptied in place. */
  guardias: [] as Guardia[],
  items: [] as ItemNivel[],
  /** Stepped once a frame with the game's time. */
  mezcladores: [] as AnimationMixer[],
  /** The player's body; null before it has loaded, or without a model. */
  cuerpo: null as CuerpoOrvek | null,
  juego: null as Juego | null,
  /** Switch of the side menu: off, the guards stand. */
  guardiasMueven: true,
  /** The stage's own camera, for the view from above. */
  camJuego: null as CamaraJuego | null,
  sensores: null as Sensores | null,
  /** What moves in the stage by itself. */
  din: null as Dinamicos | null,

  // ---- Components that may be absent ----
  inventario: null as Inventario | null,
  armas: null as Armas | null,
  /** Where the rules have a pistol of their own: he has none. */
  desarmado: false,
  /** The weapon before the first-person eye. */
  armaVista: null as ArmaVista | null,
  vocast: null as Vocast | null,
  cendral: null as Cendral | null,
  demo: null as Demo | null,
  jefes: null as Jefes | null,
  partida: null as Partida | null,
  titulo: null as Titulo | null,
  gameOver: null as GameOver | null,
  /** How the campaign went. */
  rango: null as PantallaRango | null,
  partidaUI: null as PartidaUI | null,
  camLibre: null as CamaraLibre | null,
  casco: null as Casco | null,
  /** Walks in the character's place. */
  otroCuerpo: null as OtroCuerpo | null,
  /** Every screen in the headset. */
  paneles: null as VRPaneles | null,
  /** A recorded pad drives the player. */
  padDemo: null as { activo: boolean; cancelar(): boolean } | null,
  /** A video or credits cover the page. */
  movie: null as { activo: boolean } | null,
  /** A scene actor that owns the camera. */
  camaraActor: null as (() => TomaCamara | null) | null,
  /** A chain of scenes plays. */
  enDemo: false,
  /** A video holds the game's time. */
  congela: false,
}

export type Estado = typeof E

/** Posture number: 0 standing, 1 crouched, 2 prone. */
export const postura = () => (E.reptando ? 2 : E.agachado ? 1 : 0)

/** A stage is played by the stealth rules. */
export const enJuegoReal = () => E.juego !== null && E.modo === 'escenarios'

/** Neither a stage nor anything else to walk in: the title's lists, or a stage that could not be loaded. */
export const sinMundo = () => E.modo === 'galeria' || (E.modo === 'escenarios' && E.nivel === null)

/** The script, an encounter or the tower's lift keeps the pad from the player. */
export const sinPad = () => E.orvekScript.sinPad || E.congeladoJefe

/** A recording plays, and whoever watches presses nothing: what is said only once waits for a player. */
export const miraGrabacion = (): boolean =>
  E.padDemo?.activo === true || E.titulo?.demoAtraccion === true || E.cendral?.demoActiva === true

export const modoDebug = () => GUARDADA.debug.leer()
