// The briefings of the practice rooms, in English and Spanish.
import type { Paquete } from '../paquete'
import { codigos } from '../textos'
import { avance, escribirFuente } from '../textos/fuente'

const TABLA = 'ventanas_salas'
const CARPETA = 'vr/disco/idiomas/'
/** Columns of an English letter; free ones on both sides of a line; rows from line to line. */
const LETRA = 8
const MARGEN = 32
const RENGLON = 18
/** Narrower boxes look lost. */
const ANCHO_MIN = 200

interface Lineas {
  en: readonly string[]
  es: readonly string[]
}

const ancho = (columnas: readonly number[]): number =>
  Math.ceil((Math.max(ANCHO_MIN, ...columnas) + MARGEN) / 4) * 4

/**
 * The window that a room opens with, for its rules block: two lines of title, which stay English, and what is to be
 * done. The same English text always has the same Spanish one.
 */
export function ventana(p: Paquete, titulo: readonly [string, string], { en, es }: Lineas) {
  p.anotar(TABLA, en.join('\n'), {
    tj: es.map(l => codigos(l, 'ventana')),
    w: ancho(es.map(l => [...l].reduce((w, c) => w + (avance(c) ?? LETRA), 0))),
    // The catalogue has it in its own small letters, which break between words.
    l: es,
  })
  const lineas = [...titulo, '', ...en]
  return {
    lineas,
    cuadro_consola: { ancho: ancho(lineas.map(l => l.length * LETRA)), alto: RENGLON * (lineas.length + 1) },
  }
}

export function ventanasSalas(p: Paquete): void {
  p.json(`${CARPETA}es.json`, { ventanas: p.tabla(TABLA) })
  escribirFuente(p, `${CARPETA}eu/ui/`)
}
