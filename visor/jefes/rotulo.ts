// What encounters and characters say, written where nothing lies over it: between the boxes of item and weapon, or on
// a phone above the buttons under the thumbs.
import { partir } from '../comun/partir'
import { CAJA_HUD, type Disposicion } from '../hud'
import { alPie } from '../subtitulos'

export interface Lugar {
  /** Lower edge of the last line, and how wide a line may be; CSS pixels. */
  y: number
  ancho: number
}

/** The boxes of item and weapon, from their places; units of the HUD. */
const CAJA = { item: CAJA_HUD.w, alto: 42, aire: 4 } as const
/** What the thumbs need below and at each side, CSS pixels, or part of the window; and how much of its width is free. */
const DEDOS = {
  parado: { pie: 250, parte: 0.34, lado: 0, ancho: 0.86 },
  acostado: { pie: 64, parte: 0, lado: 185, ancho: 0.48 },
} as const
/** Between a line and the one of a loose voice below it, CSS pixels. */
const ENTRE = 4
const LETRA = 9
const RENGLON = 1.2
/** A longer line is hard to read at a glance. */
const MAX_LETRAS = 44

type Ventana = Pick<Disposicion, 'iw' | 'ih' | 'kcss' | 'item' | 'arma' | 'abreAbajo'>

export function lugarRotulo(v: Ventana): Lugar {
  const { y, ancho } = lugarLibre(v)
  return { y: Math.min(y, alPie.arriba - ENTRE), ancho }
}

function lugarLibre({ iw, ih, kcss, item, arma, abreAbajo }: Ventana): Lugar {
  if (abreAbajo) {
    const { pie, parte, lado, ancho } = ih >= iw ? DEDOS.parado : DEDOS.acostado
    return { y: ih - Math.max(pie, parte * ih), ancho: Math.min(iw * ancho, iw - 2 * lado) }
  }
  const lado = Math.min(iw / 2 - (item[0] + CAJA.item) * kcss, arma[0] * kcss - iw / 2)
  return { y: (arma[1] + CAJA.alto) * kcss, ancho: 2 * (lado - CAJA.aire * kcss) }
}

/** `s`: how much larger than on a 320 × 240 screen. */
export function decir(x: CanvasRenderingContext2D, texto: string, d: Disposicion, s: number): void {
  const { y, ancho } = lugarRotulo(d)
  const letra = Math.round(LETRA * s)
  x.font = `${letra}px monospace`
  x.textAlign = 'center'
  x.textBaseline = 'bottom'
  x.lineJoin = 'round'
  x.lineWidth = Math.max(2, s)
  x.strokeStyle = '#000'
  x.fillStyle = '#fff'
  const lineas = partir(texto, Math.min(MAX_LETRAS, Math.floor(ancho / x.measureText('0').width)))
  lineas.forEach((l, i) => {
    const abajo = y - (lineas.length - 1 - i) * letra * RENGLON
    // A word that is too long is set closer, not cut off.
    x.strokeText(l, d.iw / 2, abajo, ancho)
    x.fillText(l, d.iw / 2, abajo, ancho)
  })
}

/** A line that has been drawn in a font of the pack. */
export function pegar(x: CanvasRenderingContext2D, cv: HTMLCanvasElement, d: Disposicion, s: number): void {
  const { y, ancho } = lugarRotulo(d)
  const k = Math.max(1, Math.floor(Math.min(s, ancho / cv.width) * 10) / 10)
  x.imageSmoothingEnabled = false
  x.drawImage(
    cv,
    Math.round(d.iw / 2 - (cv.width * k) / 2),
    Math.round(y - cv.height * k),
    cv.width * k,
    cv.height * k,
  )
}
