// The one media element that sounds for every scene of the page. Phones let an element sound only after a touch:
// with one element, that touch is needed once.
import { alGesto, estrenar } from '../comun/estreno'

/** Whoever plays on the element. */
export interface Dueno {
  /** Its start was refused for want of a touch, and it still wants to sound. */
  readonly esperaGesto: boolean
  readonly _sonando: boolean
  /** Takes the sound up now, within the touch. */
  _reengancharAudio(): void
  /** Another player takes the element. */
  _soltarAudio(): void
}

let elemento: HTMLAudioElement | null = null
let dueno: Dueno | null = null
/** The address of a converted file: up to 40 MB that nobody else frees. */
let blob: string | null = null
let desbloqueado = false

function crear(): HTMLAudioElement {
  const a = new Audio()
  a.preload = 'auto'
  a.setAttribute('playsinline', '')
  return a
}

/** Makes `quien` the owner; whoever had it is told to let go. */
export function tomar(quien: Dueno): HTMLAudioElement {
  if (dueno && dueno !== quien) dueno._soltarAudio()
  dueno = quien
  elemento ??= crear()
  elemento.pause()
  return elemento
}

export const esDueno = (quien: Dueno): boolean => dueno === quien

/** Puts a converted file's address in the place of the last one, which is freed. */
export function ponerBlob(url: string | null): void {
  if (blob) URL.revokeObjectURL(blob)
  blob = url
}

export function soltar(quien: Dueno): void {
  if (dueno !== quien) return
  elemento?.pause()
  // Else it would go on downloading, and hold a whole scene's sound until the next one.
  elemento?.removeAttribute('src')
  elemento?.load()
  dueno = null
  ponerBlob(null)
}

alGesto(() => {
  if (dueno?.esperaGesto) {
    dueno._reengancharAudio()
    desbloqueado = true
    return
  }
  if (desbloqueado) return
  desbloqueado = true
  elemento ??= crear()
  void estrenar(elemento, !dueno, () => !!dueno?._sonando).then(si => {
    if (!si) desbloqueado = false
  })
})
