// The radio's ten buttons, as bits.

export const P = {
  UP: 1,
  DOWN: 2,
  LEFT: 4,
  RIGHT: 8,
  CIRCLE: 16,
  CROSS: 32,
  TRIANGLE: 64,
  SQUARE: 128,
  SELECT: 256,
  START: 512,
} as const

/** All directions, all face buttons. */
export const UDLR = 15
export const ABXY = 240

/** Those that the radio's own texts name, as the console prints them. */
const IMPRESO = { select: 'SELECT', circulo: 'O', cruz: 'X' } as const
export type BotonConNombre = keyof typeof IMPRESO
type Nombrados = { op: { nombre?(boton: BotonConNombre): string } }
export const nombreDeBoton = ({ op }: Nombrados, b: BotonConNombre): string => op.nombre?.(b) ?? IMPRESO[b]

/** What one tick reads: pressed and released since the last one, and held. */
export interface LecturaPad {
  press: number
  release: number
  status: number
}
