// Writes a text onto the board: its controls and escapes, and where a line may break.
import {
  angosto,
  COLOR,
  codigosDe,
  FIN,
  NO_ABRE,
  NO_CIERRA,
  PRIMER_SIGNO,
  RENGLON,
  SIN_MARCAS,
  TABULADOR,
} from './codigos'
import { ALTO } from './fuente'
import type { Tablero } from './tablero'

const ESCAPE = angosto('#')
const BARRA = angosto('|')
/** Drawn narrow it is the long dash; drawn wide it erases. */
const RAYA = 0
/** Multiples that the tab goes to. */
const TAB = 24
/** Free columns at the board's right edge, where closing marks may hang. */
const MARGEN = 12

/** Escapes that stand for a character. */
const SIGNOS = new Map([
  [angosto('1'), angosto('@')],
  [angosto('2'), angosto('~')],
  // Button symbols.
  [0x901d, 0x901d],
  [0x901e, 0x901e],
  [0x9024, 0x9024],
  [angosto('-'), RAYA],
  [0x9006, RAYA],
])
const ESCAPE_RENGLON = angosto('N')
const ESCAPE_TAB = angosto('S')
const ESCAPE_PAGINA = angosto('W')

const EXCLAMACION = angosto('!')
const PREGUNTA = angosto('?')
const grita = (m: number) => m === EXCLAMACION || m === PREGUNTA
/** Brackets and the like, which stand close to the mark before them. */
const pegado = (m: number) =>
  m === angosto('(') || m === angosto(')') || (m >= 0x9009 && m <= 0x900e) || m === 0x9015

/** Closing marks that may hang even where another one follows. */
const PUNTO = 0x9003
const CIERRE = 0x8123

const cuelga = (n: number, d: number) =>
  (n & NO_ABRE) !== 0 && ((n & SIN_MARCAS) === PUNTO || !(d & NO_ABRE) || (d & SIN_MARCAS) === CIERRE)

export function escribir(t: Tablero, texto: string, xtop: number, ytop: number, color0: number): number {
  const codigos = codigosDe(texto, t.f.europea)
  const en = (n: number) => codigos[n] ?? FIN
  const borde = t.w - MARGEN
  let i = 0
  let x = xtop
  let y = ytop
  let color = color0
  let lineas = 0
  let resultado = 0
  /** Something has been drawn. */
  let dibujado = false
  /** The line was just broken without being asked: a line break that follows is already done. */
  let roto = false
  /** The last character that came from the text itself. */
  let actual = 0

  const detenido = () => 0x80000000 | Math.min(i, codigos.length)
  /** Draws a character and answers its advance. */
  const signo = (m: number, donde: number): number => {
    if (m < 0x8100) return t.hankaku(donde, y, m & 0xff, color)
    t.zenkaku(donde, y, m, color)
    return ALTO
  }
  /** Goes to the next line; false when the board has no more. */
  const bajar = (hasta: number): boolean => {
    t.maxW = Math.max(t.maxW, hasta)
    x = xtop
    y += t.lSkip + ALTO
    return ++lineas < t.cH && y + ALTO - 1 < t.alto
  }

  t.maxW = 0
  for (;;) {
    const c = en(i)
    if (c === FIN) return resultado
    i++
    let m = c & SIN_MARCAS
    const escapado = c >= PRIMER_SIGNO && m === ESCAPE
    if (escapado) m = en(i++) & SIN_MARCAS
    const dibuja = escapado ? SIGNOS.get(m) : m

    if (escapado ? m === ESCAPE_RENGLON : c === RENGLON || m === BARRA) {
      if (roto) roto = false
      else if (!bajar(x)) return detenido()
      continue
    }
    if (escapado ? m === ESCAPE_TAB : c === TABULADOR) {
      x = (Math.floor(x / TAB) + 1) * TAB
      continue
    }
    if (escapado && m === ESCAPE_PAGINA) {
      t.maxW = Math.max(t.maxW, x)
      if (dibujado) return detenido()
      continue
    }
    if (c === COLOR) {
      color = ((en(i++) & 0xff) - 0x30) & 3
      continue
    }
    if (c < PRIMER_SIGNO || dibuja === undefined) continue

    if (!escapado) actual = i - 1
    let avance = signo(dibuja, x)
    if (dibuja !== RAYA) {
      if (grita(dibuja)) {
        const sigue = en(i) & SIN_MARCAS
        if (!grita(sigue)) avance += pegado(sigue) ? 2 : 8
      }
      dibujado = true
    }

    const sigue = en(i)
    const ancho = t.ancho(sigue & SIN_MARCAS)
    if (ancho > 0 && x + avance + ancho - 1 >= borde) {
      if (en(actual) & NO_CIERRA) {
        // The character moves to the next line.
        t.zenkaku(x, y, RAYA, color)
        i = actual
        avance = 0
      } else if (cuelga(sigue, en(i + 1))) {
        i++
        avance += signo(sigue & SIN_MARCAS, x + avance)
      }
      resultado = 1
      roto = true
      if (!bajar(x + avance)) return en(i) === FIN ? 0 : detenido()
    } else {
      x += avance
      roto = false
    }
    t.maxW = Math.max(t.maxW, x)
  }
}
