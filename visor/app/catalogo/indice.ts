// The pack's own list of models that one may look at: what they are called, of which kind they are, how they move.
import { leerArchivo } from '../../comun/archivo'
import { lista, listaDe, mapaDe, registro, rutaSegura } from '../../comun/leer'
import { type Frase, leerFrase } from '../../idioma'

export interface Modelo {
  /** Below `assets/`. */
  archivo: string
  nombre: Frase
  categoria: Frase
  /** Name of its animation set. Whoever has one is a character. */
  anims?: string
  /** Names of its motions; the first one is what it does while it waits. */
  movimientos: ReadonlyMap<string, Frase>
}

export interface Catalogo {
  modelos: readonly Modelo[]
  /** Model of the museum's hall. */
  sala?: string
}

/** A file's name without folder and ending. */
export const nombreArchivo = (archivo: string): string =>
  archivo.slice(archivo.lastIndexOf('/') + 1).replace(/\.glb$/, '')

/** Each is a line of the menu. */
const MAXIMO = 10_000

const OTROS: Frase = { en: 'Other things', es: 'Otras cosas' }

function modelo(v: unknown): Modelo | null {
  const m = registro(v)
  const archivo = rutaSegura(m.archivo)
  if (!archivo) return null
  return {
    archivo,
    nombre: leerFrase(m.nombre) ?? { en: nombreArchivo(archivo), es: nombreArchivo(archivo) },
    categoria: leerFrase(m.categoria) ?? OTROS,
    ...(typeof m.anims === 'string' ? { anims: m.anims } : {}),
    movimientos: mapaDe(m.movimientos, leerFrase),
  }
}

export function leerModelos(v: unknown): Catalogo {
  const datos = registro(v)
  const sala = rutaSegura(datos.sala)
  return { modelos: listaDe(lista(datos.modelos).slice(0, MAXIMO), modelo), ...(sala ? { sala } : {}) }
}

let leido: Promise<Catalogo> | null = null

/** Read once. A pack without it has no catalogue and no museum. */
export function leerCatalogo(): Promise<Catalogo> {
  leido ??= leerArchivo('modelos/indice.json').then(leerModelos)
  return leido
}

export const esPersonaje = (m: Modelo): boolean => m.anims !== undefined

/** The motion that it does while it waits, when the index names one. */
export const reposo = (m: Modelo): string | undefined => m.movimientos.keys().next().value

/** Said in the place of a model that couldn't be had. */
export const NO_CARGO: Frase = { en: 'could not be loaded', es: 'no se pudo cargar' }
