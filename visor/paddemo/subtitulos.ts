// The line below a video or below credits: text, or a picture in the pack's own letters.
import type { Subtitulo } from '../subtitulos'
import type { Capa } from './capa'

/** Rows of a line in the pack's letters; it shows them as high as other text. */
const RENGLON = 12
const EM = 1.2

export function escribir(capa: Capa, { version, lienzo, texto }: Subtitulo): void {
  if (capa.dicho === version) return
  capa.dicho = version
  if (lienzo) {
    lienzo.style.cssText = `height:${(EM * lienzo.height) / RENGLON}em;image-rendering:pixelated;`
    capa.sub.replaceChildren(lienzo)
  } else capa.sub.textContent = texto
}
