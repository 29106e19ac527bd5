// What a logical button is called on each kind of screen, and the colours of what the panels draw themselves.
import type { Boton, MapaMandos } from './tipos'

export const COLOR = {
  /** Titles, and what is selected. */
  claro: '#b4f4ac',
  /** What is said beside it; bars. */
  medio: '#7fb08c',
  marco: '#2f4a39',
} as const

/** The trigger clicks what its ray points at. */
export const MAPA_XR: MapaMandos = {
  right: { 1: 'R2', 3: 'R1', 4: 'circulo', 5: 'cruz' },
  left: { 1: 'L2', 3: 'start', 4: 'triangulo', 5: 'cuadrado' },
}

/** A button without a row isn't heard by that kind of screen. */
type Tabla<T> = Readonly<Partial<Record<Boton, T>>>

type Direccion = 'arriba' | 'abajo' | 'izq' | 'der'
const DIRECCIONES = { arriba: 'arriba', abajo: 'abajo', izq: 'izq', der: 'der' } as const

export const A_TITULO: Tabla<Direccion | 'o' | 'x' | 'start'> = {
  circulo: 'o',
  cruz: 'x',
  start: 'start',
  ...DIRECCIONES,
}

export const A_PARTIDA: Tabla<Direccion | 'ok' | 'atras'> = {
  circulo: 'ok',
  start: 'ok',
  cruz: 'atras',
  ...DIRECCIONES,
}

export const A_RANGO: Tabla<Direccion | 'o' | 'x' | 'start' | 'otro'> = {
  circulo: 'o',
  cruz: 'x',
  start: 'start',
  triangulo: 'otro',
  cuadrado: 'otro',
  ...DIRECCIONES,
}

export const A_ASCENSOR: Tabla<'circulo' | 'cruz' | 'arriba' | 'abajo'> = {
  circulo: 'circulo',
  start: 'circulo',
  cruz: 'cruz',
  arriba: 'arriba',
  abajo: 'abajo',
}

/** Key codes: the challenge rooms, and the game-over screen. */
export const A_TECLA: Tabla<string> = {
  circulo: 'Enter',
  cruz: 'Escape',
  start: 'KeyP',
  arriba: 'ArrowUp',
  abajo: 'ArrowDown',
  izq: 'ArrowLeft',
  der: 'ArrowRight',
}

export const A_GAMEOVER: Tabla<string> = {
  circulo: 'Enter',
  start: 'Enter',
  izq: 'ArrowLeft',
  der: 'ArrowRight',
}
