// What the page does now: a stage, the museum, the catalogue, or the lists that the title opens. Whoever changes
// that says so here, and everybody who follows it hears of it.
import { E, type Modo } from './estado'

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

/** A scene, a chain of them or a film has the picture. */
export const enEscena = (): boolean => E.enDemo || !!E.demo?.ocupada || !!E.movie?.activo

/**
 * A list of scenes or songs owns the keys, and nothing of the game is to be had below it. What plays over the list, the
 * title's demonstration and the challenge rooms keep their own.
 */
export const enListas = (): boolean =>
  E.modo === 'galeria' && !enEscena() && !E.titulo?.visible && !E.cendral?.activo
