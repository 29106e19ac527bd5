// One line into the debug log. The log itself hooks in when the page starts; where there is none
// (tests, workers), warnings still reach the console.

export type Registrador = (etiqueta: string, texto: string, error?: boolean) => void

let destino: Registrador | null = null

export function ponerRegistrador(r: Registrador | null): void {
  destino = r
}

export function registrar(etiqueta: string, texto: string): void {
  destino?.(etiqueta, texto)
}

/** Something went wrong: shown as an error in the log. */
export function registrarError(etiqueta: string, texto: string): void {
  if (destino) destino(etiqueta, texto, true)
  else console.warn(`[${etiqueta}] ${texto}`)
}

/** Text of whatever was thrown: pictures that can't be had throw a bare event. */
export const mensajeDe = (e: unknown): string =>
  e instanceof Error ? e.message : e instanceof Event ? 'the picture is missing' : String(e)
