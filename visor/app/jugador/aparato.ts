// The device that the player used last: what the page says of buttons names those of this one.
import { mandoConectado, nombreAccionMando, nombreTecla, TACTIL, teclasDe } from '../../controles'

type Aparato = 'teclado' | 'mando' | 'tactil'

const TACTILES: Readonly<Record<string, string>> = { circulo: '○', cruz: '✕', cuadrado: '□', triangulo: '△' }

let usado: Aparato | null = null

export const aparato = (): Aparato => usado ?? (mandoConectado() ? 'mando' : TACTIL ? 'tactil' : 'teclado')

export function usar(a: Aparato): void {
  usado = a
}

/** What performs an action there: a key, a button of the pad, a sign on the screen. */
export function nombreDe(accion: string): string {
  const a = aparato()
  if (a === 'mando') return nombreAccionMando(accion)
  return (a === 'tactil' && TACTILES[accion]) || nombreTecla(teclasDe(accion)[0])
}

export function conectarAparato(): void {
  addEventListener('keydown', () => usar('teclado'), true)
  addEventListener('pointerdown', e => usar(e.pointerType === 'touch' ? 'tactil' : 'teclado'), true)
}
