// What the player can do, with the console's own keys and buttons.

/** Buttons by their place in the standard pad layout: an action follows the place, not the printed letter. */
export const B = {
  CRUZ: 0,
  CIRCULO: 1,
  CUADRADO: 2,
  TRIANGULO: 3,
  L1: 4,
  R1: 5,
  L2: 6,
  R2: 7,
  SELECT: 8,
  START: 9,
  L3: 10,
  R3: 11,
  ARRIBA: 12,
  ABAJO: 13,
  IZQ: 14,
  DER: 15,
  PS: 16,
} as const

/** Physical buttons that may be given to an action. The directions stay with movement. */
export const ASIGNABLES: readonly number[] = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 16]

export interface Accion {
  id: string
  texto: string
  en: string
  /** Factory key codes: the main one, then the alternative. */
  teclas: readonly string[]
  /** Factory pad button; none for what the sticks, the directions or the keyboard alone do. */
  boton?: number
  /** Shown where the pad's control can't be chosen. */
  mando?: string
  mandoEn?: string
  /** Shown beside the key. */
  extra?: string
}

const PALANCA = { mando: 'Palanca izq. / cruceta', mandoEn: 'Left stick / D-pad' }

/** In the order in which the settings show them. */
export const ACCIONES: readonly Accion[] = [
  { id: 'adelante', texto: 'Adelante', en: 'Forward', teclas: ['KeyW', 'ArrowUp'], ...PALANCA },
  { id: 'atras', texto: 'Atrás', en: 'Back', teclas: ['KeyS', 'ArrowDown'], ...PALANCA },
  { id: 'izquierda', texto: 'Izquierda', en: 'Left', teclas: ['KeyA', 'ArrowLeft'], ...PALANCA },
  { id: 'derecha', texto: 'Derecha', en: 'Right', teclas: ['KeyD', 'ArrowRight'], ...PALANCA },
  {
    id: 'caminar',
    texto: 'Caminar despacio',
    en: 'Walk slowly',
    teclas: ['ShiftLeft', 'ShiftRight'],
    mando: '— (la palanca siempre corre)',
    mandoEn: '— (the stick always runs)',
  },
  {
    id: 'cruz',
    texto: 'Agacharse / cuerpo a tierra',
    en: 'Crouch / lie down',
    teclas: ['KeyC'],
    boton: B.CRUZ,
  },
  { id: 'circulo', texto: 'Golpe / acción', en: 'Punch / action', teclas: ['KeyG'], boton: B.CIRCULO },
  {
    id: 'cuadrado',
    texto: 'Disparar / usar arma',
    en: 'Fire / use the weapon',
    teclas: ['KeyJ'],
    boton: B.CUADRADO,
    extra: 'o clic',
  },
  {
    id: 'triangulo',
    texto: 'Primera persona (mantener)',
    en: 'First person (hold)',
    teclas: ['KeyE'],
    boton: B.TRIANGULO,
  },
  { id: 'l1', texto: 'L1', en: 'L1', teclas: ['Digit1'], boton: B.L1 },
  { id: 'r1', texto: 'R1', en: 'R1', teclas: ['Digit2'], boton: B.R1 },
  { id: 'l2', texto: 'Ítems (L2)', en: 'Items (L2)', teclas: ['KeyZ'], boton: B.L2 },
  { id: 'r2', texto: 'Armas (R2)', en: 'Weapons (R2)', teclas: ['KeyX'], boton: B.R2 },
  {
    id: 'start',
    texto: 'Pausa / menú (START)',
    en: 'Pause / menu (START)',
    teclas: ['Tab', 'KeyM'],
    boton: B.START,
  },
  {
    id: 'select',
    texto: 'Vócast (SELECT)',
    en: 'Vocast (SELECT)',
    teclas: ['KeyT', 'Backspace'],
    boton: B.SELECT,
  },
  {
    id: 'mirar',
    texto: 'Mirar',
    en: 'Look',
    teclas: [],
    mando: 'Palanca derecha',
    mandoEn: 'Right stick',
    extra: 'mouse',
  },
  { id: 'recargar', texto: 'Recargar', en: 'Reload', teclas: ['KeyR'] },
  { id: 'vista', texto: 'Cambiar vista', en: 'Change view', teclas: ['KeyV'] },
  { id: 'saltar', texto: 'Saltar', en: 'Jump', teclas: ['Space'] },
]

export const ACCION: ReadonlyMap<string, Accion> = new Map(ACCIONES.map(a => [a.id, a]))
