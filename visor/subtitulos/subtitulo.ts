import type { LineaVoz } from '../audio_consola'
import { caption } from '../caption'
import { BLANCOS, type Lienzos } from './lienzos'
import { lineaEn } from './lineas'

/** What a screen shows of a voice, a video or a scene. Several screens may draw the same one. */
export class Subtitulo {
  linea: LineaVoz | null = null
  /** The line's picture; null for plain text, and while the picture is made. */
  lienzo: HTMLCanvasElement | null = null
  /** The picture can't be made. */
  falla = false
  /** Rises whenever there is something else to draw: a screen that has drawn this one has nothing to do. */
  version = 0

  constructor(private readonly lienzos: Lienzos = BLANCOS) {}

  /** Plain text to write; empty for a line in the pack's letters. */
  get texto(): string {
    return this.linea && !this.linea[3] ? this.linea[2] : ''
  }

  /** There is something to be seen. */
  get visible(): boolean {
    return this.lienzo !== null || this.texto !== ''
  }

  /** Second `t` of what is said; nothing shows where the player wants no captions. */
  mostrar(lineas: readonly LineaVoz[], t: number): void {
    this.poner(caption.on ? lineaEn(lineas, t) : null)
  }

  /** The line that somebody else has found. */
  decir(l: LineaVoz | null): void {
    this.poner(caption.on ? l : null)
  }

  callar(): void {
    this.poner(null)
  }

  private poner(l: LineaVoz | null): void {
    if (l === this.linea) return
    this.linea = l
    this.lienzo = null
    this.falla = false
    this.version++
    if (!l?.[3]) return
    const { lienzo, hecho } = this.lienzos.de(l[3])
    if (lienzo !== undefined) this.dibujado(lienzo)
    else
      void hecho.then(cv => {
        if (this.linea !== l) return
        this.dibujado(cv)
        this.version++
      })
  }

  private dibujado(cv: HTMLCanvasElement | null): void {
    this.lienzo = cv
    this.falla = cv === null
  }
}
