// What a voice outside any call says, below the gaze.
import { lienzoNuevo } from '../lienzos'
import { escribirRenglones, vecesQueCabe } from '../renglones'
import type { VRPaneles } from '../vr_paneles'

interface Dicho {
  /** Rises whenever there is something else to draw. */
  readonly version: number
  readonly texto: string
  /** In the pack's own letters. */
  readonly lienzo: HTMLCanvasElement | null
}
export interface ConVoz {
  vocast?: { subtituloVoz(): Dicho } | null
}

const W = 640
const H = 72
/** Between the lines, and round a picture, in pixels. */
const RENGLON = 22
const ORILLA = 3
const FILAS = 3
const BANDA = 'rgba(0, 0, 0, 0.35)'

export function conectarVoz(vr: VRPaneles, { vocast: v }: ConVoz): void {
  if (!v || vr.panel('voz_sub')) return
  const lienzo = lienzoNuevo(W, H)
  vr.agregar({
    id: 'voz_sub',
    tipo: 'subtitulo',
    prio: 54,
    pixel: false,
    logico: { w: W / 2, h: H / 2 },
    // A picture or a text is enough. With no picture and an empty text the answer is falsy, and
    // there is nothing to show.
    visible() {
      const s = v.subtituloVoz()
      return s.lienzo ?? s.texto
    },
    lienzo: () => lienzo,
    // Two speakers may have said as much.
    firma: () => `${v.subtituloVoz().version}|${v.subtituloVoz().texto}`,
    // The same canvas serves every line, and the band is translucent: without clearing, old words
    // would stay and the band would darken with each drawing.
    preparar() {
      const c = lienzo.getContext('2d')
      if (!c) return
      c.clearRect(0, 0, W, H)
      const { lienzo: hecho, texto } = v.subtituloVoz()
      if (hecho) pegar(c, hecho)
      else escribir(c, texto)
    },
  })
}

function banda(c: CanvasRenderingContext2D, alto: number): void {
  c.fillStyle = BANDA
  c.fillRect(0, (H - alto) / 2, W, alto)
}

/**
 * The limit of 66 px leaves 3 px above and below for the band. A picture that comes out 40 px high
 * gets a band of 46 from y 13, and itself starts at 16.
 */
function pegar(c: CanvasRenderingContext2D, hecho: HTMLCanvasElement): void {
  const { width, height } = hecho
  const k = vecesQueCabe(hecho, W - 8, H - 2 * ORILLA)
  const [w, h] = [width * k, height * k]
  banda(c, h + 2 * ORILLA)
  c.imageSmoothingEnabled = false
  c.drawImage(hecho, Math.round((W - w) / 2), Math.round((H - h) / 2), w, h)
}

/**
 * Lines after the third are dropped, since 3 × 22 + 6 = 72 already fills the height. The rows lie
 * evenly about the middle: three stand at y 14, 36 and 58, a single one at 36.
 */
function escribir(c: CanvasRenderingContext2D, texto: string): void {
  const filas = texto.split('\n').slice(0, FILAS)
  banda(c, filas.length * RENGLON + 6)
  const y = (H - (filas.length - 1) * RENGLON) / 2
  escribirRenglones(c, filas, { letra: 19, entre: RENGLON, borde: 4, x: W / 2, y, ancho: W - 8 })
}
