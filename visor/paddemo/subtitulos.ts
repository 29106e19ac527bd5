// The line below a video or below credits: text, or a picture in the pack's own letters.
import type { LineaFuente, LineaVoz } from '../audio_consola'
import { caption } from '../caption'
import { idioma } from '../idioma'
import { lienzoTexto } from '../vocast'
import type { Capa } from './capa'

/** Rows of a line in the pack's letters; it shows them as high as other text. */
const RENGLON = 12
const EM = 1.2

const lienzos = new WeakMap<LineaFuente, Promise<HTMLCanvasElement | null>>()

function lienzoDe(f: LineaFuente): Promise<HTMLCanvasElement | null> {
  let l = lienzos.get(f)
  if (!l) lienzos.set(f, (l = lienzoTexto(f.tj, `${idioma.carpeta(f.i)}vocast/ui/`, { 3: f.glifos })))
  return l
}

export class Subtitulos {
  /** The line that stands there. */
  linea: LineaVoz | null = null
  lienzo: HTMLCanvasElement | null = null

  /** Shows what is said at second `t`. */
  mostrar({ sub }: Capa, lineas: readonly LineaVoz[], t: number): void {
    const l = (caption.on && lineas.find(([a, b]) => a <= t && t < b)) || null
    if (l === this.linea) return
    this.linea = l
    this.lienzo = null
    const f = l?.[3]
    sub.textContent = f ? '' : (l?.[2] ?? '')
    if (!f) return
    void lienzoDe(f).then(cv => {
      if (!cv || this.linea !== l) return
      this.lienzo = cv
      cv.style.cssText = `height:${(EM * cv.height) / RENGLON}em;image-rendering:pixelated;`
      sub.replaceChildren(cv)
    })
  }

  limpiar(): void {
    this.linea = null
    this.lienzo = null
  }
}
