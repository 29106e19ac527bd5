// The rows of the catalogue's title. One that has nothing behind it isn't offered.
import { conSiNo, decir, type Frase } from '../idioma'
import type { TituloDisco } from './titulo_disco'

export interface Fila {
  id: string
  texto(t: TituloDisco): string
  hacer(t: TituloDisco): void
}

/**
 * Puts off `decir` until the row's text is asked for, instead of fixing the wording when this
 * module loads.
 */
const dice = (f: Frase) => () => decir(f)

/**
 * A row without `hay` is always offered; the others are tested anew on each call of `filasDe`.
 */
const PORTADA: readonly (Fila & { hay?(t: TituloDisco): boolean })[] = [
  {
    id: 'entrenar',
    texto: dice({ en: 'TRAINING', es: 'ENTRENAMIENTO' }),
    hacer: t => t.op.alEntrenamiento(),
  },
  {
    id: 'fotos',
    texto: dice({ en: 'PHOTO SESSIONS', es: 'SESIONES DE FOTOS' }),
    hay: t => t.op.fotos().length > 0,
    hacer: t => t.pasar('fotos'),
  },
  {
    id: 'album',
    texto: dice({ en: 'ALBUM', es: 'ALBUM' }),
    hay: t => t.conAlbum,
    hacer: t => void t.abrirAlbum(),
  },
  {
    id: 'pelicula',
    texto: dice({ en: 'FILM', es: 'PELICULA' }),
    hay: t => t.op.reproducir !== null && !!t.datos?.pelicula,
    hacer: t => t.verPelicula(),
  },
  {
    id: 'todo',
    texto: t => conSiNo({ en: 'ALL OPEN', es: 'TODO ABIERTO' }, t.op.todo()),
    hacer: t => t.op.ponerTodo(!t.op.todo()),
  },
  { id: 'salir', texto: dice({ en: 'EXIT', es: 'SALIR' }), hacer: t => t.op.alSalir() },
]

/** Row of the first page at which the title opens, by its state. */
const DE_ESTADO: Readonly<Record<number, string | undefined>> = { 4: 'entrenar', 5: 'fotos' }
/** The photo sessions' own row. */
const FOTOS = 5

/**
 * A state without an entry, such as 1, or one whose row isn't offered makes `findIndex` give −1,
 * which is raised to 0, the first row.
 */
export const lugarDe = (filas: readonly Fila[], estado: number): number =>
  Math.max(
    0,
    filas.findIndex(f => f.id === DE_ESTADO[estado]),
  )

/**
 * On the photo page there is one row for each session, with the way back last, so the page has a
 * row even without sessions.
 */
export function filasDe(t: TituloDisco): readonly Fila[] {
  if (t.pant !== 'fotos') return PORTADA.filter(f => f.hay?.(t) ?? true)
  return [
    ...t.op.fotos().map(({ clave, titulo }) => ({
      id: clave,
      texto: () => titulo,
      // Passes on state 5, which `lugarDe` maps to the `fotos` row, so a title opened with it
      // begins there again.
      hacer: () => t.op.alFoto(clave, FOTOS),
    })),
    { id: 'volver', texto: dice({ en: 'BACK', es: 'VOLVER' }), hacer: () => t.pasar('') },
  ]
}
