// Texts as pictures of their own, just large enough: captions, descriptions, names of places.
import { registro, texto } from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import { idioma } from '../idioma'
import { ALTO, type FuenteVocast, fuenteDe } from './fuente'
import { tablaZen } from './glifos'
import { pincelDe } from './pincel'
import { COLORES_TEXTO, clutColor, PASO, type RGB, Tablero } from './tablero'

/** Wide glyphs that belong to a text, by table number: each a list or a record of 72 hexadecimal digits. */
export type Glifos = Readonly<Record<number, unknown>>

const ANCHO = 320
const BLANCO: RGB = [255, 255, 255]
const VERDE: RGB = [180, 244, 172]
/** No canvas is higher than this many lines. */
const MAX_RENGLONES = 800

const tercios = (color: RGB, n: number): RGB => {
  const [r, g, b] = color.map(v => Math.round((v * n) / 3))
  return [r ?? 0, g ?? 0, b ?? 0]
}

/** A board with room for the whole text, and the text on it. */
export function tableroDeTexto(
  f: FuenteVocast,
  t: string,
  glifos: Glifos = {},
  color: RGB = BLANCO,
  ancho = ANCHO,
): Tablero {
  let renglones = 2 + (t.match(/\||#N/g)?.length ?? 0)
  if (ancho < ANCHO) renglones += Math.ceil((t.length * ALTO) / Math.max(2 * ALTO, ancho - ALTO))
  renglones = Math.min(renglones, MAX_RENGLONES)
  const tab = new Tablero(f, ancho, renglones * PASO + 2)
  tab.cH = renglones
  tab.alto = tab.h
  tab.zenT = Object.fromEntries(Object.entries(glifos).map(([n, g]) => [n, tablaZen(g)]))
  tab.zen1 = tab.zenT[1] ?? null
  tab.clut = [
    [[0, 0, 0], tercios(color, 1), tercios(color, 2), color],
    ...COLORES_TEXTO.slice(1).map(clutColor),
  ]
  tab.dibujar(t, 0, 1)
  return tab
}

/** Size of the picture that holds all ink. */
export function recorte(tab: Tablero): [w: number, h: number] {
  const ultimo = tab.px.findLastIndex(v => (v & 3) !== 0)
  return [Math.max(1, tab.maxW), ultimo < 0 ? 1 : Math.floor(ultimo / tab.w) + 2]
}

/** The text in its own canvas. It breaks once by itself; further lines are up to the text. */
export function textoEnLienzo(
  f: FuenteVocast,
  t: string,
  glifos?: Glifos,
  color?: RGB,
  ancho?: number,
): HTMLCanvasElement {
  const tab = tableroDeTexto(f, t, glifos, color, ancho)
  const x = pincelDe(...recorte(tab))
  x.drawImage(tab.volcar(), 0, 0)
  return x.canvas
}

/** The text in the font of a folder; null when that can't be drawn. */
export async function lienzoTexto(
  t: string,
  dirFuente: string,
  glifos?: Glifos,
  color?: RGB,
  ancho?: number,
): Promise<HTMLCanvasElement | null> {
  try {
    const f = await fuenteDe(dirFuente)
    return f && textoEnLienzo(f, t, glifos, color, ancho || ANCHO)
  } catch (e) {
    registrarError('vocast', `text: ${mensajeDe(e)}`)
    return null
  }
}

interface Areas {
  nombres: unknown
  fuente: FuenteVocast | null
}

const areas = new Map<string, Promise<Areas>>()

async function cargarAreas(carpeta: string): Promise<Areas> {
  const [nombres, fuente] = await Promise.all([
    fetch(`${carpeta}areas.json`)
      .then(r => (r.ok ? r.json() : null))
      .catch(() => null),
    fuenteDe(`${carpeta}ui/`),
  ])
  return { nombres, fuente }
}

/** The name of area `idx`, counted from 1, in the player's language; null in English, whose names are plain text. */
export async function lienzoArea(idx: number, color: RGB = VERDE): Promise<HTMLCanvasElement | null> {
  try {
    await idioma.iniciar()
    if (idioma.texto === 'en' || !(idx > 0)) return null
    const carpeta = `${idioma.carpeta(idioma.texto)}vocast/`
    let a = areas.get(carpeta)
    if (!a) {
      a = cargarAreas(carpeta)
      areas.set(carpeta, a)
    }
    const { nombres, fuente } = await a
    const area = Array.isArray(nombres) ? registro(nombres[idx - 1]) : {}
    const t = texto(area.t)
    return fuente && t ? textoEnLienzo(fuente, t, { 1: area.glifos }, color) : null
  } catch (e) {
    registrarError('vocast', `area ${idx}: ${mensajeDe(e)}`)
    return null
  }
}
