// Free flight and jumping: tools for exploring a stage, closed while it is played.
import { conSiNo, decir } from '../../idioma'
import { aviso } from '../avisos'
import { E, enJuegoReal, modoDebug } from '../estado'

const SIN_DEBUG = {
  en: 'Flying belongs to the DEBUG MODE (OPTIONS)',
  es: 'El vuelo es del MODO DEBUG (OPCIONES)',
}
const SALTO = { juego: 7.2, libre: 4.2 } as const // m/s

export const saltoPermitido = () => !enJuegoReal()
export const velSalto = () => (enJuegoReal() ? SALTO.juego : SALTO.libre)

export function saltar(): void {
  if (E.enSuelo && !E.vuelo && saltoPermitido()) E.vy = velSalto()
}

export function rotularVuelo(): void {
  const b = document.getElementById('esc-vuelo')
  if (b) b.textContent = `${conSiNo({ en: 'Fly', es: 'Vuelo' }, E.vuelo)} (F)`
}

export function volar(si: boolean): void {
  E.vuelo = si
  E.vy = 0
  rotularVuelo()
}

/** Answers whether the player flies now. */
export function alternarVuelo(): boolean {
  if (!E.vuelo && enJuegoReal() && !modoDebug() && !E.casco?.modoCamara) aviso(decir(SIN_DEBUG))
  else volar(!E.vuelo)
  return E.vuelo
}
