// The page's own markup in the player's language. It is written in Spanish and carries its English: `data-en` for the
// text, `data-en-label` for the name that only screen readers say.
import { decir, enIngles } from './frases'

/** Spanish names of elements that have shown their English one. */
const nombres = new WeakMap<Element, string>()

export function traducirPagina(): void {
  document.documentElement.lang = enIngles() ? 'en' : 'es'
  for (const e of document.querySelectorAll<HTMLElement>('[data-en]')) {
    e.dataset.es ??= e.textContent ?? ''
    e.textContent = decir({ en: e.dataset.en ?? '', es: e.dataset.es })
  }
  for (const e of document.querySelectorAll<HTMLElement>('[data-en-label]')) {
    const es = nombres.get(e) ?? e.getAttribute('aria-label') ?? ''
    nombres.set(e, es)
    e.setAttribute('aria-label', decir({ en: e.dataset.enLabel ?? '', es }))
  }
}
