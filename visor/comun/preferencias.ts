// Stored options and URL switches, read and written safely: a browser may refuse storage at any time,
// and a stored value may be of any form.

export function leer(clave: string, porDefecto: string): string
export function leer(clave: string, porDefecto?: null): string | null
export function leer(clave: string, porDefecto: string | null = null): string | null {
  try {
    return localStorage.getItem(clave) ?? porDefecto
  } catch {
    return porDefecto
  }
}

/** Answers false when the browser refused. */
export function guardar(clave: string, valor: string): boolean {
  try {
    localStorage.setItem(clave, valor)
    return true
  } catch {
    return false
  }
}

export function borrar(clave: string): void {
  try {
    localStorage.removeItem(clave)
  } catch {
    // nothing stored then
  }
}

/** A stored JSON value; null when there is none or it can't be parsed. The caller checks its form. */
export function leerJson(clave: string): unknown {
  const t = leer(clave)
  if (t === null) return null
  try {
    return JSON.parse(t)
  } catch {
    return null
  }
}

export const leerSi = (clave: string, porDefecto: boolean): boolean => {
  const v = leer(clave)
  return v === '1' ? true : v === '0' ? false : porDefecto
}

/** A stored number within its range, else the default. */
export function leerNumero(clave: string, porDefecto: number, min: number, max: number): number {
  const t = leer(clave)
  const v = t === null || t.trim() === '' ? Number.NaN : Number(t)
  return v >= min && v <= max ? v : porDefecto
}

/** URL switches; empty outside a page. */
export const interruptores = new URLSearchParams(typeof location === 'undefined' ? '' : location.search)
