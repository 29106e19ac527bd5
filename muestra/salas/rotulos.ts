// Labels of the rooms' pause and results, by the names under which the engine asks for them.
import { traducir } from '../escenas/pelicula'
import type { Paquete } from '../paquete'
import { Lienzo, lim } from '../titulo/lienzo'
import { anchoDe, anchoTiza, type Estilo, pizarra, rotular, type Tiza, trazar } from './letras'
import { type Frase, SALAS } from './tabla'

/** Where a set of labels lies, and the family name by which the languages know it. */
export interface Juego {
  carpeta: string
  familia: string
}
const PANTALLAS: Juego = { carpeta: 'vr/comun/tex/', familia: 'vr' }

/** The mode's own name, as it stands on the board. */
export const PRACTICA: Frase = { en: 'PRACTICE', es: 'PRÁCTICA' }
const TITULO: Tiza = { w: 11, h: 16, paso: 15, pluma: 1.15 }
const AIRE = 2
/** Room for an accent. */
const SOBRE = 6
export const ALTO_TITULO = SOBRE + TITULO.h + AIRE + 2
export const ANCHO_TITULO = Math.ceil(anchoTiza(PRACTICA.en, TITULO)) + 2 * AIRE + 1

export const titulo = (texto: string): Lienzo =>
  pizarra(trazar(texto, TITULO, AIRE, SOBRE), TITULO.pluma, ANCHO_TITULO, ALTO_TITULO)

/** A picture in both languages; `es` is left out where both are the same. */
export function escribirRotulo(
  p: Paquete,
  { carpeta, familia }: Juego,
  id: string,
  en: Lienzo,
  es?: Lienzo,
): void {
  p.escribir(`${carpeta}${id}.png`, en.png())
  if (!es) return
  const clave = `${familia}_${id}`
  const png = `${clave}.png`
  p.escribir(`idiomas/es/texturas/${png}`, es.png())
  traducir(p, clave, png, es.w, es.h)
}

/** Words in a picture of a fixed size. */
const FIJOS: Record<string, Frase & Estilo & { w: number; h?: number }> = {
  edaf: { en: 'CONTINUE', es: 'SEGUIR', w: 68 },
  e43c: { en: 'RESTART', es: 'REPETIR', w: 64 },
  '6dc8': { en: 'EXIT', es: 'SALIR', w: 56, h: 14, caja: true },
  '8d82': { en: 'TRY AGAIN', es: 'OTRA VEZ', w: 76 },
  '7f9c': { en: 'NEXT ROOM', es: 'OTRA SALA', w: 90 },
  a242: { en: 'SURVIVAL FROM THE START', es: 'AGUANTE DESDE EL INICIO', w: 200 },
}

/** Words as wide as they are. */
const SUELTOS: Record<string, Frase> = {
  '1866': { en: 'TIME ATTACK', es: 'CONTRARRELOJ' },
  '1eec': { en: 'SHOOTING', es: 'TIRO' },
  a90a: { en: 'TRAINING', es: 'ENTRENAMIENTO' },
  '98b0': { en: 'ROOM', es: 'SALA' },
  a6f9: { en: 'CLEARED', es: 'SUPERADA' },
}

/** The last word also stands alone: it begins at this column. */
const AGUANTE = { w: 132, corte: 76 } as const
const SUPERVIVENCIA: readonly [Frase, Frase] = [
  { en: 'SIX IN A ROW', es: 'SIN RESPIRO' },
  { en: 'SURVIVAL', es: 'AGUANTE' },
]

export function rotuloAguante(lengua: keyof Frase, luz = 1): Lienzo {
  const [antes, solo] = SUPERVIVENCIA
  const a = rotular(antes[lengua], AGUANTE.corte, 8, { lugar: 0, luz })
  const b = rotular(solo[lengua], AGUANTE.w - AGUANTE.corte, 8, { lugar: 0, luz })
  return new Lienzo(AGUANTE.w, 8).pintar((x, y) => {
    const [l, u] = x < AGUANTE.corte ? [a, x] : [b, x - AGUANTE.corte]
    return l.hay(u, y) ? l.leer(u, y) : null
  })
}

/** Light that runs towards the heading, over `alto` rows; the room's number lies on it. */
const estela = (alto: number, luz: number): Lienzo =>
  new Lienzo(36, 8).pintar((x, y) => {
    const v = luz * (1 - Math.abs(x / 17 - 1)) * lim(1.5 - Math.abs(y - 3) / alto)
    return v > 8 ? [v, v, v] : null
  })

/** A chalk mark that hangs from the subtitle to the heading. */
const raya = (): Lienzo =>
  new Lienzo(2, 11).pintar((x, y) => (x ? null : [200 - 12 * y, 200 - 12 * y, 200 - 12 * y]))

export function rotulos(p: Paquete): void {
  const hechos: string[] = []
  const escribir = (id: string, en: Lienzo, es?: Lienzo) => {
    hechos.push(id)
    escribirRotulo(p, PANTALLAS, id, en, es)
  }
  for (const [id, { en, es, w, h = 8, ...estilo }] of Object.entries(FIJOS))
    escribir(id, rotular(en, w, h, estilo), rotular(es, w, h, estilo))
  for (const [id, { en, es }] of Object.entries(SUELTOS))
    escribir(id, rotular(en, anchoDe(en) + 1, 8), rotular(es, anchoDe(es) + 1, 8))
  escribir('9f93', titulo(PRACTICA.en), titulo(PRACTICA.es))
  escribir('93d8', rotuloAguante('en'), rotuloAguante('es'))
  escribir('dd3d', estela(4, 70))
  escribir('6462', estela(0.6, 150))
  escribir('b25c', raya())
  p.json(`${PANTALLAS.carpeta}rotulos.json`, Object.fromEntries(hechos.map(id => [id, true])))

  for (const [n, { id }] of SALAS.entries())
    p.escribir(`vr/${id}/tex/7e37.png`, rotular(`0${n + 1}`, anchoDe('00') + 1, 8).png())
}
