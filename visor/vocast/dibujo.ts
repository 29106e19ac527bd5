// The radio's picture: dial, digits, bars, message box, and the menu letters that its pages use.
import type { LecturaPad } from './botones'
import type { Vocast } from './vocast'

export type Tinta = 'base' | 'blanco'
/** 0 from X on, 1 ending at X, 2 centred on X. */
export type Alinear = 0 | 1 | 2

export const BASE = 'rgb(46 71 61)'
export const PANEL = 'rgb(19 31 26)'
export const PANEL2 = 'rgb(32 48 41)'
export const GRIS = 'rgb(128 128 128)'
export const ELEGIDA = 'rgb(120 200 170)'

export interface Imagenes {
  /** The frame's and the banner's pictures may be missing. */
  marco: HTMLImageElement | null
  call: HTMLImageElement | null
  /** The menu fonts. */
  num: HTMLImageElement
  fuente: HTMLImageElement
}

export interface Lienzos {
  /** Null outside a page. */
  canvas: HTMLCanvasElement | null
}
export const lienzosNuevos = (): Lienzos => ({ canvas: null })

export function dibujar(_v: Vocast, _pad: LecturaPad): void {}

export function textoChico(
  _v: Vocast,
  _x: CanvasRenderingContext2D,
  _X: number,
  _Y: number,
  _s: string,
  _color: Tinta = 'base',
  _alinear: Alinear = 0,
): void {}

export function textoGrande(
  _v: Vocast,
  _x: CanvasRenderingContext2D,
  _X: number,
  _Y: number,
  _s: string,
  _color: Tinta = 'base',
  _alinear: Alinear = 0,
): void {}

export function polilinea(_x: CanvasRenderingContext2D, _pts: readonly number[]): void {}
export function triangulo(_x: CanvasRenderingContext2D, _pts: readonly number[]): void {}
