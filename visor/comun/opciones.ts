// The page-wide event that tells every part of a changed option.
import { esRegistro } from './leer'

export type ValorOpcion = string | number | boolean

export interface Opcion {
  clave: string
  valor: ValorOpcion
}

export function anunciarOpcion(clave: string, valor: ValorOpcion): void {
  dispatchEvent(new CustomEvent<Opcion>('qvr:opcion', { detail: { clave, valor } }))
}

const esValor = (v: unknown): v is ValorOpcion =>
  typeof v === 'string' || typeof v === 'number' || typeof v === 'boolean'

/**
 * Calls `fn` for every announced option, with the value in the type that it was announced in: a switch is true or
 * false. Answers the function that ends it.
 */
export function alCambiarOpcion(fn: (clave: string, valor: ValorOpcion) => void): () => void {
  const oir = (e: Event) => {
    const d: unknown = e instanceof CustomEvent ? e.detail : null
    if (esRegistro(d) && typeof d.clave === 'string' && esValor(d.valor)) fn(d.clave, d.valor)
  }
  addEventListener('qvr:opcion', oir)
  return () => removeEventListener('qvr:opcion', oir)
}
