// The title's picture: its layers, and the rows in chalk between them.
import { decir } from '../idioma'
import { ADD, type Color, escalar, OPACO, type TexturaMenu, textoChico, textoMenu } from '../titulo'
import type { Capa, DatosTitulo } from './datos'
import { type Pieza, pieza, type TexturaPieza, velo } from './piezas'
import type { TituloDisco } from './titulo_disco'

/** Ticks until the picture has its full light. */
const ENTRA = 12
/** A layer that hangs is drawn in strips of so many rows. */
const TIRA = 4
/** How far beside its letters a row still answers, px. */
const CERCA = 14

const TIZA: Color = [150, 154, 150]
const ELEGIDA: Color = [255, 226, 168]

/** Texts by what they say: written once, and grained as chalk is. */
const grandes = new Map<string, TexturaMenu>()
const chicos = new Map<string, TexturaPieza>()

function entizar<T extends TexturaPieza>(t: T): T {
  for (let i = 0, n = 1; i < t.d.length; i += 4) {
    n = (n * 16_807) % 2_147_483_647
    const k = 0.72 + 0.28 * ((n & 255) / 255)
    for (let c = 0; c < 3; c++) t.d[i + c] *= k
  }
  return t
}

function guardado<T>(en: Map<string, T>, s: string, hacer: () => T): T {
  let t = en.get(s)
  if (!t) en.set(s, (t = hacer()))
  return t
}

const grande = (t: TituloDisco, s: string): TexturaMenu =>
  guardado(grandes, s, () => entizar(textoMenu(t.R?.f8, s)))

/** Where a swinging layer is: −1 to 1. */
const vaiven = (f: number, ticks: number): number => Math.sin((f / ticks) * Math.PI * 2)

function poner(en: Pieza[], c: Capa, tex: TexturaPieza, f: number): void {
  const dx = c.mece ? c.mece[0] * vaiven(f, c.mece[1]) : 0
  if (!c.cuelga) {
    en.push(pieza(tex, c.x + dx, c.y, tex.w, tex.h, undefined, c.modo))
    return
  }
  for (let y = 0; y < tex.h; y += TIRA) {
    const h = Math.min(TIRA, tex.h - y)
    en.push(
      pieza(tex, Math.round(c.x + (dx * y) / tex.h), c.y + y, tex.w, h, undefined, c.modo, { sy: y, sh: h }),
    )
  }
}

const alto = (t: TituloDisco, i: number): number => (t.datos?.lista.y ?? 0) + i * (t.datos?.lista.paso ?? 0)

/** The row at a point of the frame; −1 for none. */
export function filaEn(t: TituloDisco, x: number, y: number): number {
  const { datos, R } = t
  if (!datos || !R) return -1
  const { lista } = datos
  const i = Math.floor((y - lista.y + (lista.paso - 6) / 2) / lista.paso)
  const fila = t.filas[i]
  const ancho = fila ? grande(t, fila.texto(t)).ancho : 0
  return fila && x >= lista.x - CERCA && x < lista.x + ancho + CERCA ? i : -1
}

function filas(t: TituloDisco, en: Pieza[], { x, marca, raya }: DatosTitulo['lista']): void {
  for (const [i, fila] of t.filas.entries()) {
    const texto = grande(t, fila.texto(t))
    const y = alto(t, i)
    const elegida = i === t.sel
    en.push(pieza(texto, x, y, texto.w, texto.h, elegida ? ELEGIDA : TIZA, ADD))
    if (!elegida) continue
    const flecha = t.T?.get(marca)
    if (flecha) en.push(pieza(flecha, x - flecha.w - 3 + vaiven(t.f, 40), y + (texto.h - flecha.h) / 2))
    const linea = t.T?.get(raya)
    const w = Math.min(linea?.w ?? 0, texto.ancho + 2)
    if (linea) en.push(pieza(linea, x - 2, y + texto.h + 1, w, linea.h, undefined, OPACO, { sw: w }))
  }
}

/** Below the rows: how far the player is. */
function cuenta(t: TituloDisco, en: Pieza[], x: number): void {
  const n = t.op.cuenta()
  if (!n || t.pant) return
  const s = `${decir({ en: 'CLEARED', es: 'SUPERADAS' })} ${n}`
  const texto = guardado(chicos, s, () => entizar(textoChico(t.R?.f5, s)))
  en.push(pieza(texto, x, alto(t, t.filas.length) + 4, texto.w, texto.h, escalar(TIZA, 0.9), ADD))
}

export function armar(t: TituloDisco): readonly Pieza[] {
  const { datos, T, f } = t
  const en: Pieza[] = []
  if (!datos || !T) return en
  const capas = (delante: boolean) => {
    for (const c of datos.capas) {
      const tex = T.get(c.tex)
      if (tex && c.delante === delante) poner(en, c, tex, f)
    }
  }
  capas(false)
  filas(t, en, datos.lista)
  cuenta(t, en, datos.lista.x)
  capas(true)
  if (f < ENTRA) en.push(velo(1 - f / ENTRA))
  return en
}
