// Translated briefings as they are shown: in a room's window, and beside the catalogue's missions.
import { lienzoTexto, type RGB } from '../letras'
import { type Traduccion, traduccion } from './archivo'

type Lienzo = HTMLCanvasElement | null

/** A window's text: two lines of title, one between, then the body. Pixels of the 320 × 224 frame. */
export interface BloqueVentana {
  lineas: readonly string[]
  ancho?: number
}

export interface VentanaTraducida {
  lineas: readonly string[]
  ancho: number
  alto: number
  /** A picture for each line; null until it is done, and for an empty one. */
  readonly lienzos: Lienzo[]
  /** Code of the language. */
  idioma: string
}

/** A mission of the catalogue. */
export interface MisionTexto {
  clave: string
  /** The English body. */
  texto?: readonly string[] | null
  sub?: string | null
}

/** Plain lines for the menu's small letters, or else pictures that fill in as they are done. */
export interface PanelTraducido {
  texto?: string[]
  /** The mission's subtitle, when it is a quotation. */
  sub?: string | null
  lienzos?: Lienzo[]
}

const TITULO = 3
const RENGLON = 18
const MARGEN = { x: 16, y: 12 } as const
const ANCHO = 256
const COLOR: RGB = [206, 206, 206]

let hechos = 0
/** Pictures of text finished so far: whoever draws them looks again when there are more. */
export const armados = (): number => hechos

/** For letters without accents. */
export const sinAcentos = (s: string): string =>
  s
    .replaceAll('ß', 'ss')
    .replace(/[¿¡]/g, '')
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')

async function dibujar(en: Lienzo[], i: number, texto: string, { e, fuente }: Traduccion, ancho?: number) {
  const glifos = e.g === undefined ? {} : { 2: e.g }
  const cv = await lienzoTexto(texto, fuente, glifos, COLOR, ancho)
  if (!cv) return
  en[i] = cv
  hechos++
}

/** The window in the player's language; null leaves it in English. Its title stays as it is. */
export function ventana({ lineas, ancho = ANCHO }: BloqueVentana): VentanaTraducida | null {
  const t = lineas.length > TITULO ? traduccion(lineas.slice(TITULO)) : null
  if (!t) return null
  const todas = [...lineas.slice(0, TITULO), ...t.e.tj]
  const lienzos: Lienzo[] = todas.map(() => null)
  const sinGlifos = { ...t, e: { ...t.e, g: undefined } }
  todas.forEach((l, i) => {
    if (l.trim()) void dibujar(lienzos, i, l, i < TITULO ? sinGlifos : t)
  })
  return {
    lineas: todas,
    ancho: Math.ceil((t.e.w || ancho) / 4) * 4,
    alto: RENGLON * (Math.max(todas.length, t.e.n) + 1),
    lienzos,
    idioma: t.k,
  }
}

/** Its first `quedan` letters, in a box with its corner at (X, Y). */
export function dibujarVentana(
  x: CanvasRenderingContext2D,
  { lineas, lienzos }: VentanaTraducida,
  X: number,
  Y: number,
  quedan: number,
): void {
  for (let i = 0; i < lineas.length && quedan > 0; i++) {
    const largo = lineas[i].length
    const cv = lienzos[i]
    if (cv) {
      const w = Math.min(cv.width, Math.ceil((cv.width * Math.min(quedan, largo)) / Math.max(1, largo)))
      const y = Y + MARGEN.y + RENGLON * i
      if (w > 0) x.drawImage(cv, 0, 0, w, cv.height, X + MARGEN.x, y, w, cv.height)
    }
    quedan -= largo
  }
}

/** By language and mission. */
const paneles = new Map<string, Lienzo[]>()

/** What a mission is about, for a column so wide; null leaves it in English. */
export function panel({ clave, texto, sub }: MisionTexto, anchoPanel = 108): PanelTraducido | null {
  const t = texto ? traduccion(texto) : null
  if (!t) return null
  if (t.e.l) {
    const plano = t.e.l.map(sinAcentos)
    const cita = sub?.startsWith('"') && plano[0]?.startsWith('"')
    return { texto: plano, sub: cita ? plano[0] : null }
  }
  const cual = `${t.k} ${clave}`
  let lienzos = paneles.get(cual)
  if (!lienzos) {
    const nuevos: Lienzo[] = t.e.tj.map(() => null)
    paneles.set(cual, (lienzos = nuevos))
    t.e.tj.forEach((l, i) => {
      const limpia = l.replace(/\s{2,}/g, ' ').trim()
      if (limpia) void dibujar(nuevos, i, limpia, t, anchoPanel)
    })
  }
  return { lienzos }
}
