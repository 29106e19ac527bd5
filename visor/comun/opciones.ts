// The page-wide event that tells every part of a changed option.

export interface Opcion {
  clave: string
  valor: string | boolean
}

export function anunciarOpcion(clave: string, valor: string | boolean): void {
  dispatchEvent(new CustomEvent<Opcion>('qvr:opcion', { detail: { clave, valor } }))
}

/** Calls `fn` for every announced option; answers the function that ends it. */
export function alCambiarOpcion(fn: (clave: string, valor: string) => void): () => void {
  const oir = (e: Event) => {
    const d: unknown = e instanceof CustomEvent ? e.detail : null
    if (d && typeof d === 'object' && 'clave' in d && 'valor' in d) fn(String(d.clave), String(d.valor))
  }
  addEventListener('qvr:opcion', oir)
  return () => removeEventListener('qvr:opcion', oir)
}

/** Whether a switch is on by what was announced: the title says true and false, storage 1 and 0. */
export const valeSi = (valor: string): boolean => valor !== '0' && valor !== 'false'
