// Key names as a Spanish keyboard prints them, and as prompts call them in the player's language.
import { decir } from '../idioma'

/**
 * Keys are KeyboardEvent.code values, which name a position and not a character: the key right of
 * L is Semicolon on every layout, and a Spanish keyboard prints Ñ there.
 */
const NOMBRES_TECLA: Readonly<Record<string, string>> = {
  ArrowUp: '↑',
  ArrowDown: '↓',
  ArrowLeft: '←',
  ArrowRight: '→',
  ShiftLeft: 'Shift izq.',
  ShiftRight: 'Shift der.',
  ControlLeft: 'Ctrl izq.',
  ControlRight: 'Ctrl der.',
  AltLeft: 'Alt',
  AltRight: 'AltGr',
  Space: 'Espacio',
  Enter: 'Enter',
  Tab: 'Tab',
  Backspace: 'Retroceso',
  CapsLock: 'Bloq Mayús',
  PageUp: 'RePág',
  PageDown: 'AvPág',
  Semicolon: 'Ñ',
  Quote: '´',
  BracketLeft: '`',
  BracketRight: '+',
  Backslash: 'Ç',
  Comma: ',',
  Period: '.',
  Slash: '-',
  Minus: "'",
  Equal: '¡',
  Backquote: 'º',
  IntlBackslash: '<',
  Delete: 'Supr',
  Insert: 'Insert',
  Home: 'Inicio',
  End: 'Fin',
  NumpadEnter: 'Enter (num.)',
}

export function nombreTecla(codigo: string | null | undefined): string {
  if (!codigo) return '—'
  // An own-property check keeps inherited names such as "constructor" from being taken for
  // entries.
  if (Object.hasOwn(NOMBRES_TECLA, codigo)) return NOMBRES_TECLA[codigo]!
  // Just one group can match, so the others are undefined: KeyW gives "W", Digit7 gives "7",
  // Numpad4 gives "4 (num.)". A code outside the pattern, such as F5, comes back unchanged.
  return codigo.replace(/^(?:Key([A-Z])|Digit(\d)|Numpad(.+))$/, (_, letra, cifra, num) =>
    num ? `${num} (num.)` : (letra ?? cifra),
  )
}

/** Where an English keyboard says something else. */
const EN_INGLES: Readonly<Record<string, string>> = {
  ShiftLeft: 'Shift',
  ShiftRight: 'Right Shift',
  ControlLeft: 'Ctrl',
  ControlRight: 'Right Ctrl',
  AltRight: 'Right Alt',
  Space: 'Space',
  Backspace: 'Backspace',
  CapsLock: 'Caps Lock',
  PageUp: 'Page Up',
  PageDown: 'Page Down',
  Semicolon: ';',
  Quote: "'",
  BracketLeft: '[',
  BracketRight: ']',
  Backslash: '\\',
  Slash: '/',
  Minus: '-',
  Equal: '=',
  Backquote: '`',
  Delete: 'Delete',
  Home: 'Home',
  End: 'End',
}

/** What a prompt calls a key. */
export function rotuloTecla(codigo: string | undefined): string {
  // Answered first because nombreTecla has no entry for it and would return the whole word.
  if (codigo === 'Escape') return 'Esc'
  const es = nombreTecla(codigo)
  // Keys without an English entry, such as Enter or KeyW, use the same text in both languages, and
  // so does the dash for a missing code.
  return decir({ en: (codigo && EN_INGLES[codigo]) || es, es })
}
