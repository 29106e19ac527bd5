/**
 * Gives `rango.mjs` its types; callers must tell null from false.
 */
export function rango(cabecera: string | null | undefined, largo: number): [number, number] | null | false
