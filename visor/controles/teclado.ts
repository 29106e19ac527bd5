// Stands before every other reader of the keyboard: a key that the player gave to an action arrives as the
// action's factory key, and a factory key without an action doesn't arrive at all.
import { traduccion } from './configuracion'

/** Answers false to let the event go on. */
export type FiltroTeclas = (e: KeyboardEvent) => boolean

let filtro: FiltroTeclas | null = null
const propios = new WeakSet<Event>()

/** Shows every physical key event to `fn` first; null takes the filter away. */
export function bloquearEntrada(fn: FiltroTeclas | null): void {
  filtro = fn
}

const enTexto = (e: Event): boolean => {
  const t = e.target
  if (t instanceof HTMLInputElement) return t.type !== 'checkbox'
  return t instanceof HTMLTextAreaElement || t instanceof HTMLSelectElement
}

function tragar(e: Event): void {
  e.preventDefault()
  e.stopImmediatePropagation()
}

function alTeclear(e: KeyboardEvent): void {
  if (propios.has(e)) return
  if (filtro && filtro(e) !== false) {
    tragar(e)
    return
  }
  if (enTexto(e)) return
  const codigo = traduccion.get(e.code)
  if (codigo === undefined) return
  tragar(e)
  if (codigo === null) return
  const nuevo = new KeyboardEvent(e.type, {
    code: codigo,
    key: e.key,
    repeat: e.repeat,
    shiftKey: e.shiftKey,
    ctrlKey: e.ctrlKey,
    altKey: e.altKey,
    metaKey: e.metaKey,
    bubbles: true,
    cancelable: true,
  })
  propios.add(nuevo)
  ;(e.target ?? window).dispatchEvent(nuevo)
}

/** First of the window's key listeners, since this component loads before all other readers. */
export function instalarTeclado(): void {
  addEventListener('keydown', alTeclear, true)
  addEventListener('keyup', alTeclear, true)
}
