// What the pack's builder found to be unused, and what is known about it.

import { esNumero, esRegistro, listaDe, numero, registro, rutaSegura, texto } from '../comun/leer'
import { type Frase, leerFrase } from '../idioma'

/**
 * An unreadable phrase becomes an empty one, so whoever prints it needs no check of its own.
 */
const frase = (v: unknown): Frase => leerFrase(v) ?? { en: '', es: '' }

export interface Modelo {
  nombre: Frase
  archivo: string
  codigo: string
  categoria: string
  /**
   * Null means unknown, and the page prints "?" for it; a 0 would be shown as a real count.
   */
  piezas: number | null
  caras: number | null
  /** m */
  ancho: number
  alto: number
  escenarios: string[]
}

export interface Nota {
  titulo: Frase
  texto: Frase
  imagenes: string[]
  fuente: Frase
}

export interface Datos {
  cuenta: { sin_usar: number; catalogo: number; guiones: number; fuentes_c: number }
  modelos: Modelo[]
  documentado: Nota[]
}

/**
 * The null stands for an entry to be left out: what isn't a string doesn't reach the list.
 */
const cadenas = (v: unknown) => listaDe(v, x => (typeof x === 'string' ? x : null))
const cuenta = (v: unknown) => (esNumero(v, 0) ? v : null)

/**
 * Only a `v` that isn't a record makes the whole answer null. Further down, a bad field falls back
 * to a default and a bad entry costs just itself.
 */
export function leerDatos(v: unknown): Datos | null {
  if (!esRegistro(v)) return null
  const c = registro(v.cuenta)
  return {
    cuenta: {
      sin_usar: numero(c.sin_usar),
      catalogo: numero(c.catalogo),
      guiones: numero(c.guiones),
      fuentes_c: numero(c.fuentes_c),
    },
    modelos: listaDe(v.modelos, x => {
      const m = registro(x)
      // The one field that a model can't do without: it is the address to load from and the key
      // under which `Vitrina` keeps the model. Without a usable path the entry is dropped.
      const archivo = rutaSegura(m.archivo)
      return archivo === undefined
        ? null
        : {
            nombre: frase(m.nombre),
            archivo,
            codigo: String(m.codigo ?? ''),
            categoria: texto(m.categoria),
            piezas: cuenta(m.piezas),
            caras: cuenta(m.caras),
            ancho: numero(m.ancho, 0, 0),
            alto: numero(m.alto, 0, 0),
            escenarios: cadenas(m.escenarios),
          }
    }),
    documentado: listaDe(v.documentado, x => {
      // Notes are kept even when their fields are unreadable; such fields come out empty, and only
      // bad image paths are left out.
      const n = registro(x)
      return {
        titulo: frase(n.titulo),
        texto: frase(n.texto),
        imagenes: listaDe(n.imagenes, i => rutaSegura(i)),
        fuente: frase(n.fuente),
      }
    }),
  }
}
