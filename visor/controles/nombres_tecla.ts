// Key names as a Spanish keyboard prints them.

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
  if (Object.hasOwn(NOMBRES_TECLA, codigo)) return NOMBRES_TECLA[codigo]!
  return codigo.replace(/^(?:Key([A-Z])|Digit(\d)|Numpad(.+))$/, (_, letra, cifra, num) =>
    num ? `${num} (num.)` : (letra ?? cifra),
  )
}
