// What encounters and characters say, written where nothing lies over it: between the boxes of item and weapon, or on
// a phone above the buttons under the thumbs.
import { partir } from '../comun/partir'
import { tactil } from '../controles'
import { CAJA_HUD, type Disposicion } from '../hud'
import { alPie } from '../subtitulos'

export interface Lugar {
  /** Lower edge of the last line, how wide a line may be, and how high all of them; CSS pixels. */
  y: number
  ancho: number
  alto: number
}

/** The boxes of item and weapon, from their places; units of the HUD. */
const CAJA = { item: CAJA_HUD.w, alto: 42, aire: 4 } as const
/**
 * What lies under the thumbs, as the touch controller's styles have it: a face of the diamond, which is so many faces
 * wide, and a small button. CSS pixels, or parts of the window.
 */
const DEDOS = { cara: 58, vw: 0.17, vh: 0.2, caras: 2.94, chico: 48, borde: 16 } as const
/** Width of stick and menu trigger beside each other. */
const junto = (k: number): number => 28 + Math.max(112, 136 * k) + Math.max(84, 104 * k)
/** Parts of the window: what stays below a line, and what lines may fill; under a trigger it is CSS pixels. */
const PARADO = { pie: 0.34, ancho: 0.86 } as const
const ACOSTADO = { bajoGatillo: 38, alto: 0.2, ancho: 0.48 } as const
/** Between a line and the one of a loose voice below it, CSS pixels. */
const ENTRE = 4
const LETRA = 9
/** Where there is little room, no smaller than this, CSS pixels. */
const LETRA_MIN = 13
const RENGLON = 1.2
/** A longer line is hard to read at a glance. */
const MAX_LETRAS = 44

type Ventana = Pick<Disposicion, 'iw' | 'ih' | 'kcss' | 'item' | 'arma' | 'abreAbajo' | 'tactil'>

export function lugarRotulo(v: Ventana): Lugar {
  const lugar = lugarLibre(v)
  lugar.y = Math.min(lugar.y, alPie.arriba - ENTRE)
  return lugar
}

function lugarLibre(v: Ventana): Lugar {
  if (v.abreAbajo) return entreDedos(v)
  const { iw, ih, kcss, item, arma } = v
  const lado = Math.min(iw / 2 - (item[0] + CAJA.item) * kcss, arma[0] * kcss - iw / 2)
  return { y: (arma[1] + CAJA.alto) * kcss, ancho: 2 * (lado - CAJA.aire * kcss), alto: ih }
}

/** Upright above all buttons; else over the small ones at the lower edge, and under the triggers or between them. */
function entreDedos({ iw, ih, tactil: hayDedos }: Ventana): Lugar {
  const { cara, vw, vh, caras, chico, borde } = DEDOS
  const k = Math.max(1, tactil.tam)
  const rombo = caras * Math.min(cara * k, vw * iw, vh * ih)
  if (ih >= iw) {
    const pie = Math.max(PARADO.pie * ih, 2 * borde + rombo + chico * k)
    return { y: ih - pie, ancho: iw * PARADO.ancho, alto: ih }
  }
  // A small stick leaves no room under its trigger.
  const entre = iw - 2 * junto(tactil.tam)
  const ancho = Math.min(iw * ACOSTADO.ancho, tactil.tam < 1 ? entre : iw - 2 * (borde + rombo))
  return {
    y: ih - borde - chico * k,
    ancho,
    alto: hayDedos && ancho > entre ? ACOSTADO.bajoGatillo : ih * ACOSTADO.alto,
  }
}

/** Sets the font, and answers the lines that fit the width. */
function renglones(x: CanvasRenderingContext2D, texto: string, letra: number, ancho: number): string[] {
  x.font = `${letra}px monospace`
  return partir(texto, Math.min(MAX_LETRAS, Math.floor(ancho / x.measureText('0').width)))
}

/** `s`: how much larger than on a 320 × 240 screen. */
export function decir(x: CanvasRenderingContext2D, texto: string, d: Disposicion, s: number): void {
  const { y, ancho, alto } = lugarRotulo(d)
  let letra = Math.round(LETRA * s)
  let lineas = renglones(x, texto, letra, ancho)
  while (letra > LETRA_MIN && lineas.length * letra * RENGLON > alto)
    lineas = renglones(x, texto, --letra, ancho)
  x.textAlign = 'center'
  x.textBaseline = 'bottom'
  x.lineJoin = 'round'
  x.lineWidth = Math.max(2, s)
  x.strokeStyle = '#000'
  x.fillStyle = '#fff'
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
