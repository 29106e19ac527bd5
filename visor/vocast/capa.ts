// The radio on the page: its layer, its touch buttons, the banner of an incoming call and the button that opens it.
import type { Vocast } from './vocast'

export interface Elementos {
  raiz: HTMLElement
}

/** Null outside a page. */
export function crearDOM(_v: Vocast): Elementos | null {
  return null
}
export function acomodar(_v: Vocast): void {}
export function mostrarCapa(_v: Vocast, _si: boolean): void {}
export function verBoton(_v: Vocast): void {}
export function mostrarBoton(_v: Vocast): void {}
export function dibujarAviso(_v: Vocast): void {}
export function presentar(_v: Vocast): void {}
