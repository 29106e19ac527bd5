// The page's two orders, whole: what one frame runs, and how a stage is entered and taken down. Every component
// has a named place here; its joint in `enlaces/` fills that place when the page starts. A place may stay empty.
import type { Entrada, Nivel } from '../comun/tipos_nivel'
import type { Carga } from './nivel/cargador'

// ---------------------------------------------------------------- one frame

/** `dt` is the game's time in seconds, 0 while it waits; `dtReal` always passes. */
export type Paso = (dt: number, dtReal: number) => void
const paso = (): Paso | null => null

/**
 * Steps of a frame, in this order; the main loop calls the groups one after the other. `PASOS.reglas.armas = dt =>
 * armas.update(dt)` is all that a component does to take part.
 */
export const PASOS = {
  /** Before any early exit, also under menus and scenes. */
  siempre: {
    interfaz: paso(),
    mando: paso(),
    tactil: paso(),
    vocast: paso(),
    /** The session's menus and the game-over screen keep clocks of their own. */
    menusPartida: paso(),
    gameOver: paso(),
    /** Shows or hides the boxes of what he carries. */
    cajas: paso(),
    /** What the headset's scope looks at; the sights go by it. */
    ventanaMira: paso(),
    /** Sight overlays: binoculars first, then the weapons' own. */
    binoculares: paso(),
    miras: paso(),
    casco: paso(),
    radarVR: paso(),
    paneles: paso(),
    terceraVR: paso(),
    /** Arms show only in frames that place them. */
    brazosVR: paso(),
  },
  /** Each may stop the game's time for all that follows: `detiene` is asked after its step. */
  partida: paso(),
  inventario: paso(),
  cendral: paso(),
  vocast: paso(),
  /** The level script, then what it does with the player. Not while a radio call is open. */
  guion: {
    guion: paso(),
    equipo: paso(),
  },
  orvek: paso(),
  /** In the headset the character goes where the real head has gone. */
  cabezaVR: paso(),
  /** Actors of scenes, before the player moves; they see the buttons of this frame. */
  actores: {
    demoCancel: paso(),
    lifeUp: paso(),
    movie: paso(),
    escenaPendiente: paso(),
    vistaCine: paso(),
    padDemo: paso(),
    despertar: paso(),
  },
  /** With a stage, after movement and camera. */
  escenario: {
    luz: paso(),
    cuerpo: paso(),
    dinamicos: paso(),
    torres: paso(),
    camara: paso(),
  },
  /** After the rules. */
  reglas: {
    /** What encounters show between two steps. */
    jefes: paso(),
    armas: paso(),
    /** The player's other body: its buttons and its blows. */
    vessik: paso(),
    sigilo: paso(),
    /** Goggles: the picture's filter. */
    gafas: paso(),
    sensores: paso(),
    muerte: paso(),
    hornos: paso(),
    /** Outside stages: what stands in the museum, and on the catalogue's turntable. */
    museo: paso(),
    catalogo: paso(),
  },
  /** Last before the picture. */
  pantalla: {
    disparo: paso(),
    hud: paso(),
    consejos: paso(),
    /** Which button does something here. */
    pistas: paso(),
    armaVista: paso(),
    /** In the headset: hands, a real punch, controllers, how the weapon lies, both hands on it, arms. */
    manosVR: paso(),
    sonido: paso(),
    /** Takes out of the picture who stands in the lens; `despues` brings him back. */
    lente: paso(),
  },
  /** After the picture: panels in the headset. */
  despues: {
    lente: paso(),
    paneles: paso(),
  },
  /** The frame as the player sees it, with the screen's filter: the recorder. */
  grabador: paso(),
}

/** Whoever draws a whole frame in the game's place. */
export const TOMAN = {
  /** Photo mode. */
  foto: null as ((dtReal: number) => void) | null,
  /** A chain of scenes, or one scene, with the radio steps between them; false while none runs. */
  escena: null as ((dtReal: number) => boolean) | null,
}

/** Runs the steps of a group. */
export function correr(grupo: Record<string, Paso | null>, dt: number, dtReal: number): void {
  for (const k in grupo) grupo[k]?.(dt, dtReal)
}

// ---------------------------------------------------------------- one stage

/** What a component does with a stage. The loader waits for each step. */
export interface Componente {
  /** While the old stage still stands: the name of the next one is all that is known. */
  precargar?(st: string, entrada: Entrada): void
  /** Before the actors are built. */
  preparar?(c: Carga): Promise<void> | void
  /** Actors, collision and the player's place are there. */
  construir?(c: Carga): Promise<void> | void
  /** Everything stands: the entry script, and what it makes. */
  entrar?(c: Carga): Promise<void> | void
  /** The loading screen has gone; time runs. Nobody waits for this. */
  empezar?(nivel: Nivel, entrada: Entrada): void
  /** The stage ends. */
  soltar?(): void
}

/** Who takes part in each step of a stage, in this order. */
export const ORDEN = {
  // Rooms end first: no stage begins with what they have put into the player's hands.
  precargar: ['cendral', 'guion', 'sonido', 'escenas'],
  preparar: [
    'dibujo',
    'mapas',
    'imagen',
    'luz',
    'agua',
    'dinamicos',
    'inventario',
    'extras',
    'torres',
    'zako',
  ],
  construir: [
    'orvek',
    'torres',
    'llegada',
    'cuerpo',
    'juego',
    // The inventory first, then what the session remembers of it.
    'inventario',
    'partida',
    'armas',
    'armaVista',
    'sensores',
    'jefes',
    'personajes',
    'zako',
    'camara',
    'extras',
    'dinamicos',
    'hornos',
  ],
  entrar: [
    'guion',
    // What the script named but left to others.
    'torres',
    'jefes',
    'zako',
    'extras',
    // Only now everybody is there to hear the script's first messages.
    'mensajes',
    'inventario',
    'jefesForzados',
    'llegada',
    'dinamicos',
    'jugador',
    'precarga',
    'aguaVR',
  ],
  empezar: ['partida', 'escenas', 'vocast', 'consejos', 'jugador'],
  // What holds the player goes first, what others stand on last. Weapons are built on the rules and go before them.
  soltar: [
    'foto',
    'casco',
    'orvek',
    'padDemo',
    'escenas',
    'vocast',
    'guion',
    'sensores',
    'armaVista',
    'armas',
    'inventario',
    'jefes',
    'personajes',
    'zako',
    'torres',
    'juego',
    'extras',
    'dinamicos',
    'camara',
    // Orvek's own body comes back, and goes with the stage.
    'vessik',
    'cuerpo',
    'muerte',
    'hornos',
    'agua',
    'luz',
    'imagen',
    'mapas',
    'precarga',
    'museo',
    'catalogo',
  ],
} as const satisfies Record<keyof Componente, readonly string[]>

export type Lugar = (typeof ORDEN)[keyof typeof ORDEN][number]

const puestos = new Map<string, Componente>()

/** Gives a component its place in every stage. */
export function ponerComponente(lugar: Lugar, c: Componente): void {
  if (puestos.has(lugar)) throw new Error(`two components in one place: ${lugar}`)
  for (const [momento, lugares] of Object.entries<readonly string[]>(ORDEN))
    if (momento in c && !lugares.includes(lugar)) throw new Error(`${lugar} has no place in "${momento}"`)
  puestos.set(lugar, c)
}

/** The components that take part in a step, in its order. */
export const componentes = (momento: keyof Componente): Componente[] =>
  ORDEN[momento].flatMap(lugar => puestos.get(lugar) ?? [])
