// What the pages that take a pack tell the player. Its languages aren't known yet: what he chose for the texts of
// the game counts, and English until then. The import worker can't ask, so it sends both.

export interface Frase {
  readonly en: string
  readonly es: string
}

const CLAVE = 'hw_idioma_texto'

export function enCastellano(): boolean {
  try {
    return localStorage.getItem(CLAVE) === 'es'
  } catch {
    return false
  }
}

export const decir = (f: Frase): string => (enCastellano() ? f.es : f.en)

/** The page's own markup is English, and carries its translation. */
export function traducirPagina(): void {
  if (!enCastellano()) return
  document.documentElement.lang = 'es'
  for (const e of document.querySelectorAll<HTMLElement>('[data-es]')) e.textContent = e.dataset.es ?? ''
}
