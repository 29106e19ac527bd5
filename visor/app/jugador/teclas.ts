// What is held now, as each frame sees it.
import { E } from '../estado'

/** Buttons that are looked at once a frame: a tap may be over before, so it lasts for one. */
const DE_UN_TOQUE = new Set(['KeyG', 'KeyC', 'KeyX', 'Enter'])
/** Directions and the look: what counts is that they are held, not where they were pressed. */
const SOSTENIDA = /^(Arrow|Shift|Key[WASDE]$)/
export const esSostenida = (codigo: string): boolean => SOSTENIDA.test(codigo)

let cuadro = 0
/** The frame after which each went down, and those that came up before the next one. */
const desde = new Map<string, number>()
const breves = new Set<string>()

/** A key, or the finger's button that stands for it, goes down or up. */
export function tecla(codigo: string, abajo: boolean): void {
  if (abajo) {
    if (!E.teclas[codigo]) desde.set(codigo, cuadro)
    breves.delete(codigo)
  } else if (E.teclas[codigo] && DE_UN_TOQUE.has(codigo) && desde.get(codigo) === cuadro) {
    breves.add(codigo)
    return
  }
  E.teclas[codigo] = abajo
}

/** First in every frame. */
export function cuadroTeclas(): void {
  cuadro++
  for (const codigo of breves) {
    if (desde.get(codigo) === cuadro - 1) continue
    breves.delete(codigo)
    E.teclas[codigo] = false
  }
}
