// Lines as pictures in the pack's own letters, each made once.
import type { LineaFuente, LineaVoz } from '../audio_consola'
import { idioma } from '../idioma'
import { lienzoTexto, type RGB } from '../letras'

type Lienzo = HTMLCanvasElement | null

interface Dibujo {
  /** Missing while it is made; null when it can't be. */
  lienzo?: Lienzo
  hecho: Promise<Lienzo>
}

/** The pictures of one kind of letter. */
export class Lienzos {
  private readonly dibujos = new WeakMap<LineaFuente, Dibujo>()

  constructor(
    private readonly color?: RGB,
    /** The last touch to a finished picture. */
    private readonly acabar = (cv: HTMLCanvasElement) => cv,
  ) {}

  /** The line's picture, begun when it is first asked for. */
  de(f: LineaFuente): Dibujo {
    let d = this.dibujos.get(f)
    if (!d) {
      const nuevo: Dibujo = { hecho: this.dibujar(f).then(cv => (nuevo.lienzo = cv)) }
      this.dibujos.set(f, (d = nuevo))
    }
    return d
  }

  private async dibujar({ tj, i, carpeta, glifos }: LineaFuente): Promise<Lienzo> {
    const fuente = carpeta ?? (i && `${idioma.carpeta(i)}vocast/ui/`)
    const cv = fuente ? await lienzoTexto(tj, fuente, { 3: glifos }, this.color) : null
    return cv && this.acabar(cv)
  }
}

/** White, as voices are shown. */
export const BLANCOS = new Lienzos()

/** A voice's line as a picture; null while it is made, when it can't be, and for plain text. */
export const lienzoSub = ([, , , enFuente]: LineaVoz): HTMLCanvasElement | null =>
  (enFuente && BLANCOS.de(enFuente).lienzo) ?? null
