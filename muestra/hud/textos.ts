// The page's two fonts, made of one alphabet: QVR thin, QVR8 with strokes twice as wide.
import { type Fuente, woff } from './fuente'
import { ACENTOS, TEXTO, TEXTO_NEGRO } from './letras'
import { type Mapa, nuevo, pegar } from './mapa'

/** Rows of a letter above the line, and the room over them for accents. */
const ALTO = 7
const SOBRE = 3
const BAJO = 2

/** Accented letters: letter and accent come from the character itself. */
const ACENTUADAS = 'ÁÉÍÓÚÀÈÌÒÙÂÊÎÔÛÄËÏÖÜÃÕÑÅÇáéíóúàèìòùâêîôûäëïöüãõñåç'
const ACENTO: Record<string, string> = {
  '\u0300': '`',
  '\u0301': '´',
  '\u0302': '^',
  '\u0303': 'ª',
  '\u0308': '¨',
  '\u030a': '˚',
}
const IGUALES: Record<string, string> = { '−': '-', '–': '-', '‘': "'", '’': "'", '“': '"', '”': '"' }

const negro = (m: Mapa): Mapa => {
  const b = nuevo(m.w + 1, m.h)
  pegar(b, m, 0, 0)
  pegar(b, m, 1, 0)
  return b
}

/** First row with ink. */
const cima = (m: Mapa) => {
  const n = m.px.findIndex(v => v > 0)
  return Math.floor(n / m.w)
}

function acentuar(c: string, letras: Map<string, Mapa>, grueso: boolean): Mapa {
  const [letra = '', marca = ''] = c.normalize('NFD')
  const dibujada = letras.get(letra)
  if (!dibujada) throw new Error(`no letter for ${c}`)
  const m = nuevo(Math.max(dibujada.w, 3), SOBRE + ALTO + BAJO)
  const x = (m.w - dibujada.w) >> 1
  pegar(m, dibujada, x, SOBRE)
  if (marca === '\u0327') {
    const medio = (m.w - 1) >> 1
    m.px[(SOBRE + ALTO) * m.w + medio] = 1
    m.px[(SOBRE + ALTO + 1) * m.w + medio - 1] = 1
    return m
  }
  // The accent takes the place of the dot.
  if (letra === 'i') m.px.fill(0, 0, (SOBRE + 2) * m.w)
  const fino = ACENTOS.get(ACENTO[marca] ?? '')
  if (!fino) throw new Error(`no accent for ${c}`)
  // Only a single stroke can grow thicker without closing up.
  const acento = grueso && fino.w === 2 ? negro(fino) : fino
  pegar(m, acento, Math.max(0, (m.w - acento.w) >> 1), cima(m) - 3)
  return m
}

const enmarcar = (m: Mapa): Mapa => {
  const g = nuevo(m.w, SOBRE + ALTO + BAJO)
  pegar(g, m, 0, SOBRE)
  return g
}

function fuente(nombre: string, em: number, grueso: boolean): Fuente {
  const letras = new Map([...TEXTO].map(([c, m]) => [c, grueso ? negro(m) : m]))
  if (grueso) for (const [c, m] of TEXTO_NEGRO) letras.set(c, m)
  const glifos = new Map([...letras].map(([c, m]) => [c, enmarcar(m)]))
  for (const c of ACENTUADAS) glifos.set(c, acentuar(c, letras, grueso))
  for (const [c, otra] of Object.entries(IGUALES)) {
    const m = glifos.get(otra)
    if (m) glifos.set(c, m)
  }
  return { nombre, glifos, base: SOBRE + ALTO, em, sube: ALTO, blanco: grueso ? 5 : 4 }
}

export const qvr = () => woff(fuente('QVR', 8, false))
export const qvr8 = () => woff(fuente('QVR8', 9, true))
