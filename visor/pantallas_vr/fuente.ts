// The large letters of the challenge screens: one case, cells of 8 × 6, coloured as any other picture.
import { lienzoDe, modular, pixelesDe } from './modular'
import type { Color, Contexto, Imagen } from './tipos'

const CELDA = { w: 8, h: 6 } as const
/** Between the cells of what is drawn from: scaled by a fraction, a letter's edge takes up what lies beside its cell. */
const AIRE = 1
const TINTA = 132

export const NEUTRO: Color = [128, 128, 128]
export const GRIS: Color = [148, 148, 148]
export const NARANJA: Color = [208, 107, 57]
export const NARANJA_OSCURO: Color = [104, 53, 28]
export const ROJO: Color = [148, 0, 0]

/** Which end of a text stands at its x. */
export const ALINEA = { izq: 0, der: 1, centro: 2 } as const

interface Metrica {
  /** Its cell; absent for a blank. */
  u?: number
  v: number
  /** Room before the letter, and how far it moves the next one. */
  antes: number
  avanza: number
}

/** Signs in the order of their cells, which follow those of the digits. */
const SIGNOS: readonly (readonly [signo: string, antes: number, avanza: number])[] = [
  ['.', 1, 4],
  ['@', 1, 4],
  [':', 1, 4],
  ['_', 0, 4],
  ['!', 1, 4],
  ['?', 0, 9],
  ['+', 0, 9],
  ['-', 0, 9],
  ['/', 0, 9],
  ['*', 0, 9],
  ['{', 0, 3],
  ['}', 0, 3],
  ['<', 0, 6],
  ['>', 0, 6],
  [',', 1, 5],
]

/** By character code. */
const METRICAS = new Map<number, Metrica>([[32, { v: 0, antes: 0, avanza: 4 }]])
for (let n = 0; n < 26; n++) {
  const m = { u: n * CELDA.w, v: 0, antes: 0, avanza: 9 }
  if (n === 8) Object.assign(m, { antes: 1, avanza: 5 })
  METRICAS.set(97 + n, m).set(65 + n, m)
}
for (let n = 0; n < 10; n++) METRICAS.set(48 + n, { u: n * CELDA.w, v: CELDA.h, antes: 0, avanza: 9 })
for (const [n, [signo, antes, avanza]] of SIGNOS.entries())
  METRICAS.set(signo.charCodeAt(0), { u: 80 + n * CELDA.w, v: CELDA.h, antes, avanza })

export interface Glifo {
  /** Corner of its cell. */
  u: number
  v: number
  /** From the start of the text. */
  dx: number
}

export class Fuente {
  /** Letters in one grey; null without their picture: then nothing is written. */
  readonly img: Imagen | null
  /** The same letters, each by itself. */
  private readonly sueltas: Imagen | null

  constructor(img: Imagen | null | undefined) {
    this.img = img ? mascara(img) : null
    this.sueltas = this.img && separar(this.img)
  }

  /** The letters of a text, and the width of all of it. */
  glifos(texto: string): { glifos: Glifo[]; w: number } {
    const glifos: Glifo[] = []
    let w = 0
    for (let i = 0; i < texto.length; i++) {
      const m = METRICAS.get(texto.charCodeAt(i))
      if (!m) continue
      if (m.u !== undefined) glifos.push({ u: m.u, v: m.v, dx: w + m.antes })
      w += m.avanza
    }
    return { glifos, w }
  }

  ancho(texto: string): number {
    let w = 0
    for (let i = 0; i < texto.length; i++) w += METRICAS.get(texto.charCodeAt(i))?.avanza ?? 0
    return w
  }

  /** Lines of whole words, none wider than this. A word that is too long for a line goes on in the next. */
  partir(texto: string, ancho: number): string[] {
    const cabe = (t: string) => this.ancho(t) <= ancho
    const lineas: string[] = []
    let linea = ''
    for (const palabra of texto.split(' ')) {
      const junta = linea ? `${linea} ${palabra}` : palabra
      if (cabe(junta)) {
        linea = junta
        continue
      }
      if (linea) lineas.push(linea)
      linea = palabra
      while (!cabe(linea) && linea.length > 1) {
        let n = linea.length - 1
        while (n > 1 && !cabe(linea.slice(0, n))) n--
        lineas.push(linea.slice(0, n))
        linea = linea.slice(n)
      }
    }
    if (linea) lineas.push(linea)
    return lineas
  }

  /** `maxCar`: letters that are shown; blanks don't count. */
  texto(
    c: Contexto,
    texto: string,
    X: number,
    Y: number,
    color: Color = NEUTRO,
    alin: number = ALINEA.izq,
    maxCar = Number.POSITIVE_INFINITY,
  ): void {
    const img = modular(this.sueltas, color)
    if (!img) return
    const { w, h } = CELDA
    let x = X
    if (alin === ALINEA.der) x -= this.ancho(texto)
    else if (alin === ALINEA.centro) x -= Math.floor(this.ancho(texto) / 2)
    // Drawn in every frame: it makes no list of letters.
    let quedan = maxCar
    for (let i = 0; i < texto.length && quedan > 0; i++) {
      const m = METRICAS.get(texto.charCodeAt(i))
      if (!m) continue
      if (m.u !== undefined) {
        c.drawImage(img, suelta(m.u, w), suelta(m.v, h), w, h, x + m.antes, Y, w, h)
        quedan--
      }
      x += m.avanza
    }
  }
}

/** Where a cell's edge lies once there is room between them. */
const suelta = (borde: number, lado: number): number => borde + (borde / lado) * AIRE

function separar(img: Imagen): Imagen {
  const cv = document.createElement('canvas')
  const { w, h } = CELDA
  cv.width = suelta(Math.ceil(img.width / w) * w, w)
  cv.height = suelta(Math.ceil(img.height / h) * h, h)
  const c = cv.getContext('2d')
  for (let v = 0; v < img.height; v += h)
    for (let u = 0; u < img.width; u += w) c?.drawImage(img, u, v, w, h, suelta(u, w), suelta(v, h), w, h)
  return cv
}

function mascara(img: Imagen): Imagen | null {
  const datos = pixelesDe(img)
  if (!datos) return null
  const { data: d } = datos
  for (let i = 0; i < d.length; i += 4) {
    if (!d[i + 3]) continue
    d[i] = d[i + 1] = d[i + 2] = TINTA
    d[i + 3] = 255
  }
  return lienzoDe(datos)
}
