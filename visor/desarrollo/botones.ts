// The room's own buttons, and where each of them comes from: keys, pad, and the bar below the picture.
import { B, type Mando } from '../controles'

export type Boton = 'ar' | 'ab' | 'izq' | 'der' | 'o' | 'x' | 'tri' | 'cua' | 'l1' | 'r1' | 'l2' | 'r2' | 'l3'

/** Its sign on the bar; null: it has no place there. */
type Fila = readonly [boton: Boton, signo: string | null, mando: number, ...teclas: string[]]

const FILAS: readonly Fila[] = [
  ['ar', '▲', B.ARRIBA, 'ArrowUp', 'KeyW'],
  ['ab', '▼', B.ABAJO, 'ArrowDown', 'KeyS'],
  ['izq', '◀', B.IZQ, 'ArrowLeft', 'KeyA'],
  ['der', '▶', B.DER, 'ArrowRight', 'KeyD'],
  ['o', '○', B.CIRCULO, 'Enter', 'Space', 'NumpadEnter'],
  ['x', '✕', B.CRUZ, 'Escape', 'Backspace'],
  ['tri', '△', B.TRIANGULO, 'KeyT'],
  ['cua', '□', B.CUADRADO, 'KeyF'],
  ['l1', 'L1', B.L1, 'KeyQ'],
  ['r1', 'R1', B.R1, 'KeyE'],
  ['l2', 'L2', B.L2, 'Digit1'],
  ['r2', 'R2', B.R2, 'Digit2'],
  ['l3', null, B.L3, 'KeyL'],
]

export const BARRA = FILAS.flatMap(([b, signo]) => (signo === null ? [] : [[b, signo] as const]))

const DE_TECLA = new Map(FILAS.flatMap(([b, , , ...teclas]) => teclas.map((t): [string, Boton] => [t, b])))
export const botonDe = (tecla: string): Boton | undefined => DE_TECLA.get(tecla)

const PALANCA = 0.6

/** What the pad holds now, added to `en`. */
export function leerMando(pad: Mando | null, en: Set<Boton>): void {
  if (!pad) return
  const [x = 0, y = 0] = pad.axes
  for (const [b, , i] of FILAS) if (pad.buttons[i]?.pressed) en.add(b)
  if (y < -PALANCA) en.add('ar')
  if (y > PALANCA) en.add('ab')
  if (x < -PALANCA) en.add('izq')
  if (x > PALANCA) en.add('der')
}
