// The player's options in one plain record: those in storage, and those that other modules keep.
import { caption, monoGuardado } from '../caption'
import { GUARDADA, type Guardadas, leerTodas } from '../comun/guardadas'
import { vibraActiva } from '../controles'
import { todoDesbloqueado } from '../desbloqueo'
import { idioma } from '../idioma'

export { FILTROS, guardarTodas as guardarOpciones } from '../comun/guardadas'

export interface Opciones extends Guardadas {
  desbloqueado: boolean
  /** Who is played: `orvek`, or another character's id. */
  personaje: string
  caption: boolean
  mono: boolean
  vibra: boolean
  controles: 'configurar'
  /** Language codes. */
  texto: string
  voz: string
}

export const PERSONAJE = 'orvek'

/** Who else can be played in the player character's place, and which one is chosen. */
export interface EleccionPersonaje {
  readonly otros: readonly { id: string; rotulo: string }[]
  readonly actual: string
  /** Stores the choice and tells everybody. */
  poner(id: string): void
}

/** What the page tells the options. */
export const pagina = {
  /** The game shows in a headset now. */
  enVR: (): boolean => false,
  /** Set by whoever brings such characters. */
  personaje: null as EleccionPersonaje | null,
}

export const enPantallaCompleta = (): boolean =>
  typeof document !== 'undefined' && Boolean(document.fullscreenElement)

/** A browser may refuse. */
export async function ponerPantallaCompleta(si: boolean): Promise<void> {
  try {
    if (si) await document.documentElement.requestFullscreen({ navigationUI: 'hide' })
    else await document.exitFullscreen()
  } catch {
    // the option then follows what the page really shows
  }
}

const personaje = (): string => pagina.personaje?.actual ?? PERSONAJE

export const leerOpciones = (): Opciones => ({
  ...leerTodas(),
  pantallaCompleta: enPantallaCompleta() || GUARDADA.pantallaCompleta.leer(),
  desbloqueado: todoDesbloqueado(),
  personaje: personaje(),
  caption: caption.on,
  mono: monoGuardado(),
  vibra: vibraActiva(),
  controles: 'configurar',
  texto: idioma.elegido.texto,
  voz: idioma.elegido.voz,
})

/** Reads again what the menus in play may change while the title is up. */
export function refrescarCompartidas(o: Opciones): void {
  o.todo = GUARDADA.todo.leer()
  o.desbloqueado = todoDesbloqueado()
  o.personaje = personaje()
}
