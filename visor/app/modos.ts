// What the page does now, and whose the screen is. Keys, pad, fingers, mouse, headset and the frame ask here. A new
// screen is a line in `pantalla`; what may go on over it, a word in `SOBRE`.
import { enVR } from './escena_base'
import { E, type Modo } from './estado'

// ---------------------------------------------------------------- the mode

/** Told after every change of mode. */
export const alCambiarModo: (() => void)[] = []

/** The side menu's buttons, one for each mode that it offers. */
export const botonesModo = () => document.querySelectorAll<HTMLElement>('#panel [data-modo]')

export function ponerModo(modo: Modo): void {
  E.modo = modo
  for (const b of botonesModo()) b.classList.toggle('activo', b.dataset.modo === modo)
  document.body.classList.toggle('sin-escenario', modo !== 'escenarios')
  for (const fn of alCambiarModo) fn()
}

// ---------------------------------------------------------------- whose the screen is

/** What the level script does to the screen: no radar at all, or a jammed one; the black bars of a scene. */
export const menuGuion = { jamming: false, radarApagado: false, cine: () => false }

const panel = typeof document === 'undefined' ? null : document.getElementById('panel')
/** The side menu is unfolded on the page. */
export const menuAbierto = (): boolean => panel !== null && !panel.classList.contains('oculto')

/**
 * A menu holds the game. In the headset its own counts, unless something hides it: nobody could ever get to that; or the
 * wearer flies through what stands still.
 */
export const hayMenu = (): boolean =>
  enVR()
    ? E.casco?.modoCamara === true || (E.paneles?.menuAbierto === true && !E.paneles.menuTapado)
    : menuAbierto()

/** A scene or a chain of them has the picture. */
export const hayEscena = (): boolean => E.enDemo || E.demo?.ocupada === true
/** The same, or a film. */
export const enEscena = (): boolean => hayEscena() || E.movie?.activo === true

/** Whose the screen is, from what covers all to play. The first line that holds decides. */
export function pantalla() {
  if (E.partidaUI?.abierta) return 'partida'
  if (E.camLibre?.activa) return 'foto'
  if (E.rango?.activo) return 'resultados'
  if (E.titulo?.visible) return E.titulo.demoAtraccion ? 'demostracion' : 'titulo'
  if (E.vocast?.abierto) return 'radio'
  if (E.movie?.activo) return 'pelicula'
  if (hayEscena()) return 'escena'
  if (E.gameOver?.activo) return 'gameOver'
  if (E.cendral?.bloqueaControl) return 'salas'
  // The title's lists of scenes and songs; nothing stands behind them.
  if (E.modo === 'galeria') return 'listas'
  // Its script hasn't said yet where it leads: it may still call him, but he opens nothing any more.
  if (E.esperaSalida) return 'salida'
  if (E.cargaNivel || E.cambiando) return 'carga'
  if (hayMenu()) return 'menu'
  if (E.inventario?.abierto) return 'equipo'
  if (E.din?.ascensorUI.visible) return 'panel'
  // The buttons of the tower's lift.
  if (E.sujetan.has('torre')) return 'torre'
  if (menuGuion.cine()) return 'barras'
  return 'juego'
}
export type Pantalla = ReturnType<typeof pantalla>

/** The player is in his stage, and its time is his. */
const JUGANDO = ['juego', 'equipo', 'panel', 'torre', 'barras'] as const

/** What may begin or go on over which screens. Whatever isn't named has to wait. */
const SOBRE = {
  /** Posture, blows, shots. */
  cuerpo: ['juego', 'barras'],
  /** The menus of what he carries. */
  equipo: ['juego', 'equipo'],
  /** What he carries stands in the picture. */
  cajas: ['juego', 'equipo', 'panel', 'torre', 'menu', 'radio', 'gameOver', 'salas', 'salida'],
  radio: ['juego', 'panel', 'torre', 'barras', 'salida'],
  /** The player's choice between the views, and flight. */
  vista: ['juego', 'equipo', 'menu'],
  /** Light and textures. */
  imagen: ['juego', 'equipo', 'panel', 'torre', 'menu'],
  menu: [...JUGANDO, 'menu'],
  foto: [...JUGANDO, 'menu', 'escena'],
  /** The captured mouse. Where it isn't, he points. */
  mouse: [...JUGANDO, 'foto', 'salida', 'carga'],
  /** Something that a headset's wearer is asked by the way. */
  pregunta: ['juego', 'titulo', 'listas', 'salas'],
  /** He stands in his stage. */
  casco: [...JUGANDO, 'menu', 'radio', 'gameOver', 'salas', 'salida', 'carga'],
  /** A phone's stick and buttons. A finger may stay on the stick from one stage to the next. */
  dedos: [...JUGANDO, 'foto', 'salida', 'carga', 'escena'],
} satisfies Record<string, readonly Pantalla[]>

/** `que` may begin or go on now. */
export function puede(que: keyof typeof SOBRE): boolean {
  const sobre: readonly Pantalla[] = SOBRE[que]
  return sobre.includes(pantalla())
}
