// From plain text to what the engine's text board reads. Whoever writes a caption, a call or a description for
// the game writes plain text and hands it to `codigos`, or to `paginas` when it may take several boards.
//
//   codigos('Eleven years I kept {verde:these pumps} alive.')
//   codigos('¿Quién anda ahí?', 'subtitulo')
//
// Words never break: lines are laid out here. A text that doesn't fit its place stops the build.
import { ANCHOS, avance } from './fuente'

/** Where texts stand: columns of the board, and its lines. */
export const LUGARES = {
  /** What somebody says in a radio call. */
  radio: { ancho: 252, renglones: 4 },
  /** One of the answers to choose from in a call. */
  respuesta: { ancho: 252, renglones: 1 },
  /** A name in the radio's memory. */
  contacto: { ancho: 108, renglones: 1 },
  /** Weapons and items in the inventory. */
  objeto: { ancho: 200, renglones: 4 },
  /** A line of a practice room's briefing. */
  ventana: { ancho: 290, renglones: 1 },
  /** Below scenes, films and encounters. */
  subtitulo: { ancho: 320, renglones: 2 },
} as const
export type Lugar = keyof typeof LUGARES

/** `{verde:words}` are highlighted; the others are dim and warning. */
const COLORES = ['', 'verde', 'tenue', 'roja']

/** Columns at the right that the board keeps free. */
const MARGEN = 12
const RAYA = { u: '#-', w: 18 }

interface Signo {
  /** Its codes; none for a blank that the board leaves by itself. */
  u: string
  /** Columns. */
  w: number
  color: number
  blanco?: boolean
}

const ancho = (c: keyof typeof ANCHOS) => ({ u: String.fromCharCode(ANCHOS[c]), w: MARGEN })

/** After ! and ? the board leaves a gap by itself, except before these. Their wide forms stand close. */
const CERCA: Record<string, { u: string; w: number }> = {
  '"': ancho('”'),
  "'": ancho('’'),
  '»': ancho('»'),
  '…': ancho('…'),
}
const CERRADOS = new Set(Object.values(CERCA).map(s => s.u))
const SIMPLES: Record<string, string> = { '“': '"', '”': '"', '‘': "'", '’': "'", '–': '-', '…': '...' }
const grita = (u = '') => u === '!' || u === '?'

function dibujo(c: string, antes: string | undefined): { u: string; w: number } {
  const cerca = grita(antes) ? CERCA[c] : undefined
  if (cerca) return cerca
  if (c === '—') return RAYA
  if (c === '○' || c === '✕' || c === '△' || c === '□') return ancho(c)
  const u = SIMPLES[c] ?? c
  const w = [...u].reduce((suma, l) => suma + (avance(l) ?? Number.NaN), 0)
  // The board reads these two as commands.
  if (Number.isNaN(w) || u === '#' || u === '|') throw new Error(`the radio's font can't write ${c}`)
  return { u, w }
}

/** One line of plain text as signs with their columns. */
function signos(linea: string): Signo[] {
  const lista: Signo[] = []
  let color = 0
  for (const [c, nombre] of linea.matchAll(/\{(\w+):|./gu)) {
    if (nombre) {
      color = COLORES.indexOf(nombre)
      if (color < 1) throw new Error(`no colour ${nombre}; there are ${COLORES.slice(1).join(', ')}`)
      continue
    }
    if (c === '}') {
      color = 0
      continue
    }
    if (c === ' ') lista.push({ u: c, w: avance(c) ?? 0, color, blanco: true })
    else lista.push({ ...dibujo(c, lista.at(-1)?.u), color })
  }
  for (const [n, s] of lista.entries()) {
    const sigue = lista[n + 1]
    const hueco = grita(s.u) ? 8 : 0
    // The gap after them is a blank already.
    if (sigue?.blanco && (hueco || CERRADOS.has(s.u)) && !/^[!?(]/.test(lista[n + 2]?.u ?? ''))
      Object.assign(sigue, { u: '', w: hueco })
    else if (sigue && hueco && !grita(sigue.u)) s.w += sigue.u === ')' || CERRADOS.has(sigue.u) ? 2 : hueco
  }
  return lista
}

/** Breaks a line between words. */
function partir(linea: Signo[], columnas: number): Signo[][] {
  const renglones: Signo[][] = []
  let desde = 0
  while (desde < linea.length || !renglones.length) {
    let hasta = linea.length
    let w = 0
    for (let n = desde, blanco = -1; n < linea.length; n++) {
      const s = linea[n]
      if (s?.blanco) blanco = n
      w += s?.w ?? 0
      if (w <= columnas || s?.blanco) continue
      if (blanco < 0) throw new Error('a word is wider than its line')
      hasta = blanco
      break
    }
    renglones.push(linea.slice(desde, hasta))
    desde = hasta + 1
  }
  return renglones
}

function componer(texto: string, columnas: number): Signo[][][] {
  return texto
    .normalize('NFC')
    .replaceAll('...', '…')
    .split('\f')
    .map(pagina => pagina.split('\n').flatMap(l => partir(signos(l), columnas)))
}

/** Signs as codes; each page begins in the normal colour. */
function escribir(renglones: Signo[][]): string {
  let color = 0
  return renglones
    .map(r =>
      r
        .map(s => {
          if (s.color === color || !s.u) return s.u
          color = s.color
          return `\f${color}${s.u}`
        })
        .join(''),
    )
    .join('|')
}

/**
 * The text in the codes of the game's font. `\n` begins a line, `\f` a page, `{verde:…}` gives a colour, and
 * ○ ✕ △ □ are buttons. Of several pages the radio shows the first one: see `paginas`.
 */
export function codigos(texto: string, lugar: Lugar = 'radio'): string {
  const { ancho: w, renglones } = LUGARES[lugar]
  const hechas = componer(texto, w - MARGEN)
  const largo = Math.max(...hechas.map(p => p.length))
  if (largo > renglones) throw new Error(`${largo} lines where ${lugar} has ${renglones}: ${texto}`)
  return hechas.map(escribir).join('#W')
}

/** A longer speech as one text a board: each is a talk line of its own. */
export function paginas(texto: string, lugar: Lugar = 'radio'): string[] {
  const { ancho: w, renglones } = LUGARES[lugar]
  return componer(texto, w - MARGEN).flatMap(p =>
    Array.from({ length: Math.ceil(p.length / renglones) }, (_, n) =>
      escribir(p.slice(n * renglones, (n + 1) * renglones)),
    ),
  )
}
