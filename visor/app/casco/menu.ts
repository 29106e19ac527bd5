// What the lists of the headset's menu share: their title, and the forms that a row takes.
import { decir, type Frase } from '../../idioma'
import type { EntradaMenu, Entradas } from '../../vr_paneles'
import { E } from '../estado'

/** Higher than the title's own screen. */
const SOBRE_TITULO = 101

export const menuVR = {
  /** What stands over the rows; null: the first list. */
  titulo: null as Frase | null,
  /** The title's options have opened it, and it leads back to them. */
  desdeTitulo: false,
}

/** It begins and ends with its first list. */
export function olvidarMenu(): void {
  menuVR.titulo = null
  menuVR.desdeTitulo = false
}

/** Lifts the open menu above the title, which would hide it; true when the title is there. */
export function subirSobreTitulo(): boolean {
  const menu = E.paneles?.menuCasco
  if (!menu || !E.titulo?.visible) return false
  menu.prio = SOBRE_TITULO
  return true
}

/** Another list takes the place of this one. */
export function pasarA(titulo: Frase, filas: Entradas): void {
  menuVR.titulo = titulo
  E.paneles?.submenu(filas)
}

// ---------------------------------------------------------------- rows

const SI = { en: 'YES', es: 'SI' }
const NO = { en: 'NO', es: 'NO' }
export const siNo = (si: boolean): string => decir(si ? SI : NO)
export const porciento = (v: number): string => `${Math.round(v * 100)}%`

/** "NAME: VALUE", read anew in every frame. */
export const con =
  (nombre: Frase, valor: () => string): (() => string) =>
  () =>
    `${decir(nombre)}: ${valor()}`

/** A setting whose values lie side by side: `mover` hears −1 on left, 1 on right and when it is chosen. */
export const lista = (texto: () => string, mover: (d: number) => unknown): EntradaMenu => ({
  texto,
  izq: () => mover(-1),
  der: () => mover(1),
  accion: () => mover(1),
  cierra: false,
})

/** A setting that changes when it is chosen. */
export const interruptor = (texto: () => string, accion: () => unknown): EntradaMenu => ({
  texto,
  accion,
  cierra: false,
})

/** Leads to another list, or does something without leaving this one. */
export const orden = ({ en, es }: Frase, accion: () => unknown): EntradaMenu => ({
  texto: es,
  en,
  accion,
  cierra: false,
})

/** Cross runs it, too. */
export const volverA = (accion: () => unknown): EntradaMenu => ({
  ...orden({ en: '< BACK', es: '< VOLVER' }, accion),
  volver: true,
})

/** The value beside `v`, going on at the other end. One that isn't in the list counts as its first. */
export function alLado<T>(valores: readonly T[], v: T, d: number): T {
  const n = valores.length
  return valores[(Math.max(0, valores.indexOf(v)) + d + n) % n]
}
