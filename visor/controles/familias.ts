// Pad families: how to tell them from the device's id, and what each prints on its buttons.

export type TipoMando = 'ps' | 'xbox' | 'switch' | '8bitdo' | 'generico'

export const TIPOS_MANDO: readonly TipoMando[] = ['ps', 'xbox', 'switch', '8bitdo', 'generico']

export const NOMBRE_TIPO: Readonly<Record<TipoMando | 'auto', string>> = {
  auto: 'Automático',
  ps: 'PlayStation',
  xbox: 'Xbox',
  switch: 'Nintendo Switch',
  '8bitdo': '8BitDo',
  generico: 'Genérico',
}

/** Where English says it otherwise. */
export const NOMBRE_TIPO_EN: Readonly<Partial<typeof NOMBRE_TIPO>> = {
  auto: 'Automatic',
  generico: 'Generic',
}

const FLECHAS = ['↑', '↓', '←', '→']

export const NOMBRE_BOTON: readonly string[] = [
  ...['✕', '○', '□', '△', 'L1', 'R1', 'L2', 'R2', 'SELECT', 'START', 'L3', 'R3', ...FLECHAS, 'PS'],
]

export const NOMBRES_MANDO: Readonly<Record<TipoMando, readonly string[]>> = {
  ps: NOMBRE_BOTON,
  generico: NOMBRE_BOTON,
  xbox: ['A', 'B', 'X', 'Y', 'LB', 'RB', 'LT', 'RT', 'VIEW', 'MENU', 'LS', 'RS', ...FLECHAS, 'XBOX'],
  switch: ['B', 'A', 'Y', 'X', 'L', 'R', 'ZL', 'ZR', '−', '+', 'LS', 'RS', ...FLECHAS, 'HOME'],
  '8bitdo': ['B', 'A', 'Y', 'X', 'L1', 'R1', 'L2', 'R2', 'SELECT', 'START', 'L3', 'R3', ...FLECHAS, 'HOME'],
}

/** Id texts come in two forms: "… (Vendor: 054c Product: 0ce6)", and "54c-ce6-…" without leading zeros. */
const GRUPOS = /^([0-9a-f]{1,4})-([0-9a-f]{1,4})-/

const FABRICANTES: readonly [TipoMando, string, RegExp][] = [
  ['8bitdo', '2dc8', /8bit ?do/],
  // Before the rest: these also call themselves "wireless controller".
  ['xbox', '045e', /xbox|xinput|microsoft/],
  ['switch', '057e', /pro controller|joy-?con|nintendo|switch/],
  ['ps', '054c', /dualsense|dualshock|playstation|sony|wireless controller|ps[1-5]\b/],
]

export function detectarTipo(id = ''): TipoMando {
  const t = id.toLowerCase()
  const fabricante = /vendor:\s*([0-9a-f]{4})/.exec(t)?.[1] ?? GRUPOS.exec(t)?.[1]?.padStart(4, '0')
  return FABRICANTES.find(([, codigo, texto]) => codigo === fabricante || texto.test(t))?.[0] ?? 'generico'
}

/** Labels of buttons 8 and 9, which differ between generations of the `ps` family. */
export function centralesPs(id: string): readonly [string, string] {
  const producto = GRUPOS.exec(id.toLowerCase())?.[2]?.padStart(4, '0') ?? ''
  const t = `${producto} ${id.toLowerCase()}`
  if (/0ce6|0df2|dualsense/.test(t)) return ['CREATE', 'OPTIONS']
  if (/05c4|09cc|0ba0|dualshock ?4|wireless controller/.test(t)) return ['SHARE', 'OPTIONS']
  return ['SELECT', 'START']
}

const ASCII: Readonly<Record<string, string>> = {
  '✕': 'X',
  '○': 'O',
  '□': 'CUADRADO',
  '△': 'TRIANGULO',
  '−': '-',
}
const ASCII_EN: Readonly<Record<string, string>> = { '□': 'SQUARE', '△': 'TRIANGLE' }

/** For the menu's bitmap font, which lacks the symbols. */
export const nombreAscii = (nombre: string, en = false): string =>
  (en && ASCII_EN[nombre]) || (ASCII[nombre] ?? nombre)
