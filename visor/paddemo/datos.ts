// What the pack says of its videos and credits, checked where it enters.
import { type LineaVoz, leerLineas } from '../audio_consola'
import { esNumero, esRegistro, listaDe, mapaDe, numero, registro, rutaSegura, texto } from '../comun/leer'
import { pedirJson } from './boton'

/** Longest video: a day at 60 frames a second. */
const MAX_CUADROS = 86_400 * 60

export interface Video {
  /** Below the data folder. */
  archivo: string
  w: number
  h: number
  cuadros: number
  fps: number
  /** Seconds. */
  duracion: number
  sub: readonly LineaVoz[] | null
  /** Language of its voice. */
  idioma: string
}

function leerVideo(v: unknown): Video | null {
  if (!esRegistro(v)) return null
  const archivo = rutaSegura(v.archivo)
  if (!archivo) return null
  return {
    archivo,
    w: numero(v.w, 320, 1, 1e4),
    h: numero(v.h, 160, 1, 1e4),
    // Of unknown length: it plays to its own end.
    cuadros: numero(v.cuadros, MAX_CUADROS, 1, MAX_CUADROS),
    fps: numero(v.fps, 30, 1, 240),
    duracion: numero(v.duracion, 0, 0, 86_400),
    sub: Array.isArray(v.sub) ? leerLineas(v.sub) : null,
    idioma: texto(v.idioma),
  }
}

const pedir = (carpeta: string, id: string) => pedirJson(`${carpeta}demos/movie/${id}.json`)

export const pedirVideo = async (carpeta: string, id: string): Promise<Video | null> =>
  leerVideo(await pedir(carpeta, id))

/** Its lines alone: a language may have them without a video of its own. */
export async function pedirLineas(carpeta: string, id: string): Promise<readonly LineaVoz[] | null> {
  const { sub } = registro(await pedir(carpeta, id))
  return Array.isArray(sub) ? leerLineas(sub) : null
}

/** An image and its height in rows. */
export interface ImagenCreditos {
  png: string
  h: number
}

export interface Creditos {
  /** Cards by set, and the pages of the roll as `credit`. */
  archivos: ReadonlyMap<string, readonly ImagenCreditos[]>
  /** Earliest entry of each page, 1/60 s. */
  tiempos_rodillo: readonly number[]
}

export async function pedirCreditos(carpeta: string): Promise<Creditos | null> {
  const v = await pedirJson(`${carpeta}demos/creditos/creditos.json`)
  if (!esRegistro(v)) return null
  return {
    archivos: mapaDe(v.archivos, l =>
      listaDe(l, i => {
        const png = esRegistro(i) && rutaSegura(i.png)
        return png && esRegistro(i) ? { png, h: numero(i.h, 0, 0, 1e5) } : null
      }),
    ),
    // Their places count: what isn't a number is 0.
    tiempos_rodillo: Array.isArray(v.tiempos_rodillo)
      ? v.tiempos_rodillo.map(t => (esNumero(t, 0, 1e9) ? t : 0))
      : [],
  }
}
