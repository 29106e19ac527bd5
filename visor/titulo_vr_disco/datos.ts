// What the pack says of the catalogue's title: its picture in layers, its song and its film.
import { entero, listaDe, nombreSeguro, numero, numeros, registro, texto } from '../comun/leer'

export interface SonidoTitulo {
  sgq: string
  bancos: string[]
  qtn: string | undefined
}

/** A picture of the scene. Places are pixels of the frame. */
export interface Capa {
  tex: string
  x: number
  y: number
  /** Blend mode of the frame. */
  modo: number
  /** Over the rows rather than behind them. */
  delante: boolean
  /** Swings so far to each side, and takes so many ticks for it. */
  mece: readonly [px: number, ticks: number] | null
  /** Its upper edge stays where it is. */
  cuelga: boolean
}

export interface DatosTitulo {
  /** A music of its own; without it the rooms' goes on. */
  sonido: SonidoTitulo | null
  cancion: number
  /** Name of a film below `demos/movie/` of the catalogue's folder. */
  pelicula: string
  capas: Capa[]
  /** The first row, the way to the next, and what marks the chosen one: before it, and below. */
  lista: { x: number; y: number; paso: number; marca: string; raya: string }
}

const LEJOS = 1024

function capa(v: unknown): Capa | null {
  const c = registro(v)
  const tex = nombreSeguro(c.tex)
  if (!tex) return null
  const [px, ticks] = numeros(c.mece, -LEJOS, LEJOS)
  return {
    tex,
    x: numero(c.x, 0, -LEJOS, LEJOS),
    y: numero(c.y, 0, -LEJOS, LEJOS),
    modo: entero(c.modo, 0, 0, 3),
    delante: c.delante === true,
    mece: px !== undefined && ticks !== undefined && ticks >= 2 ? [px, ticks] : null,
    cuelga: c.cuelga === true,
  }
}

function sonido(v: unknown): SonidoTitulo | null {
  const { sgq, bancos, qtn } = registro(v)
  if (typeof sgq !== 'string') return null
  return {
    sgq,
    bancos: listaDe(bancos, b => (typeof b === 'string' ? b : null)),
    qtn: typeof qtn === 'string' ? qtn : undefined,
  }
}

export function leerTitulo(v: unknown): DatosTitulo {
  const t = registro(v)
  const { x, y, paso, marca, raya } = registro(t.lista)
  return {
    sonido: sonido(t.sonido),
    cancion: entero(t.cancion, 0, 0, 255),
    pelicula: texto(t.pelicula),
    capas: listaDe(t.capas, capa).slice(0, 24),
    lista: {
      x: entero(x, 40, 0, 300),
      y: entero(y, 70, 0, 200),
      paso: entero(paso, 16, 8, 40),
      marca: nombreSeguro(marca) ?? '',
      raya: nombreSeguro(raya) ?? '',
    },
  }
}

/** All pictures that it needs, each once. */
export const texturasDe = ({ capas, lista }: DatosTitulo): string[] =>
  [...new Set([...capas.map(c => c.tex), lista.marca, lista.raya])].filter(n => n !== '')
