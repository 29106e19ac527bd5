// The pad of characters that read buttons themselves: keyboard, game pad, headset and taps on the picture, merged
// into one console pad word a game frame. While somebody uses it, its keys belong to it and to nobody else.
import { PAD as BITS } from '../comun/equipo'
import { B, mando } from '../controles'
import { STATE } from './tablas'

export const PAD = {
  L2: BITS.L2,
  R2: BITS.R2,
  L1: BITS.L1,
  R1: BITS.R1,
  TRIANGLE: BITS.TRI,
  CIRCLE: BITS.CIR,
  CROSS: BITS.CRU,
  SQUARE: BITS.CUA,
  SELECT: BITS.SEL,
  START: BITS.START,
  UP: BITS.ARRIBA,
  RIGHT: BITS.DER,
  DOWN: BITS.ABAJO,
  LEFT: BITS.IZQ,
} as const
export const PAD_UDLR = PAD.UP | PAD.RIGHT | PAD.DOWN | PAD.LEFT

export const TECLAS: ReadonlyMap<string, number> = new Map([
  ['KeyG', PAD.CIRCLE],
  ['Space', PAD.CIRCLE],
  ['KeyC', PAD.CROSS],
  ['KeyX', PAD.CROSS],
  ['KeyF', PAD.SQUARE],
  ['KeyZ', PAD.TRIANGLE],
  ['KeyT', PAD.SELECT],
  ['Backspace', PAD.SELECT],
  ['Enter', PAD.START],
  ['KeyQ', PAD.L1],
  ['KeyE', PAD.R1],
  ['Digit1', PAD.L2],
  ['Digit3', PAD.R2],
  ['ArrowUp', PAD.UP],
  ['KeyW', PAD.UP],
  ['ArrowDown', PAD.DOWN],
  ['KeyS', PAD.DOWN],
  ['ArrowLeft', PAD.LEFT],
  ['KeyA', PAD.LEFT],
  ['ArrowRight', PAD.RIGHT],
  ['KeyD', PAD.RIGHT],
])

/** By the logical buttons of the input component, which knows what the player gave to each. */
const BOTONES: readonly (readonly [boton: number, bit: number])[] = [
  [B.CRUZ, PAD.CROSS],
  [B.CIRCULO, PAD.CIRCLE],
  [B.CUADRADO, PAD.SQUARE],
  [B.TRIANGULO, PAD.TRIANGLE],
  [B.L1, PAD.L1],
  [B.R1, PAD.R1],
  [B.L2, PAD.L2],
  [B.R2, PAD.R2],
  [B.SELECT, PAD.SELECT],
  [B.START, PAD.START],
  [B.ARRIBA, PAD.UP],
  [B.ABAJO, PAD.DOWN],
  [B.IZQ, PAD.LEFT],
  [B.DER, PAD.RIGHT],
]
/** How far a stick or a trigger has to go to count as a button. */
const HONDO = 0.5

/** By the names that the headset's panels use. */
const BOTON_VR: ReadonlyMap<string, number> = new Map([
  ['circulo', PAD.CIRCLE],
  ['cruz', PAD.CROSS],
  ['cuadrado', PAD.SQUARE],
  ['triangulo', PAD.TRIANGLE],
  ['select', PAD.SELECT],
  ['start', PAD.START],
  ['L1', PAD.L1],
  ['R1', PAD.R1],
  ['L2', PAD.L2],
  ['R2', PAD.R2],
])

/** The headset's buttons are one set for the whole page: held, and pressed since the last read. */
const vr = { abajo: 0, pulsos: 0 }

/** A button of the headset that no panel took. */
export function botonMandoVR(nombre: string, abajo: boolean): void {
  const bit = BOTON_VR.get(nombre)
  if (bit === undefined) return
  if (abajo) {
    vr.abajo |= bit
    vr.pulsos |= bit
  } else vr.abajo &= ~bit
}

/** What the pad needs of its character system. */
export interface DuenoMando {
  /** `STATE` bits. */
  readonly estado: number
  readonly mascaraPad: boolean
  readonly padMask: number
  mando?: Mando
  readonly ctx: { readonly lienzo?: () => EventTarget | null }
}

const enTexto = ({ target }: Event): boolean =>
  typeof HTMLElement !== 'undefined' &&
  (target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement)

const tragar = (e: Event): void => {
  e.preventDefault()
  e.stopImmediatePropagation()
}

export class Mando {
  readonly usuarios = new Set<object>()
  /** Codes of the keys held now. */
  readonly abajo = new Set<string>()
  /** Of these, the ones that others saw go down before the pad was in use: they hear of the release, too. */
  private readonly compartidas = new Set<string>()
  /** Bits of keys pressed since the last read. */
  pulsos = 0
  /** Word of the last read before lock and mask: what was held then is no new press when they end. */
  prev = 0
  /** Held, and newly pressed, at the last read. */
  status = 0
  press = 0
  frame = -1
  /** Taps on the picture that have not counted yet. */
  toques = 0
  private fin: AbortController | null = null

  constructor(readonly sis: DuenoMando) {}

  activar(quien: object): void {
    // What was pressed in the headset while nobody read it is long past.
    if (!this.usuarios.size) vr.pulsos = 0
    this.usuarios.add(quien)
    if (this.fin || typeof window === 'undefined') return
    this.fin = new AbortController()
    // Before everybody else who listens to the page.
    const op = { capture: true, signal: this.fin.signal }
    window.addEventListener('keydown', e => this.baja(e), op)
    window.addEventListener('keyup', e => this.sube(e), op)
    // A cancelled pointer press sends no mouse press after it, so one press counts once.
    for (const tipo of ['pointerdown', 'mousedown'] as const)
      window.addEventListener(tipo, e => this.toca(e), op)
    // Keys that come up in another window are never heard of.
    window.addEventListener('blur', () => this.abajo.clear(), op)
  }

  desactivar(quien: object): void {
    this.usuarios.delete(quien)
    if (this.usuarios.size) return
    this.fin?.abort()
    this.fin = null
    this.abajo.clear()
    this.compartidas.clear()
    this.pulsos = this.toques = this.prev = this.status = this.press = 0
  }

  private baja(e: KeyboardEvent): void {
    const bit = TECLAS.get(e.code)
    if (bit === undefined || enTexto(e)) return
    tragar(e)
    if (!e.repeat) {
      this.pulsos |= bit
      this.compartidas.delete(e.code)
    } else if (!this.abajo.has(e.code)) this.compartidas.add(e.code)
    this.abajo.add(e.code)
  }

  private sube(e: KeyboardEvent): void {
    if (this.abajo.delete(e.code) && !this.compartidas.delete(e.code)) e.stopImmediatePropagation()
  }

  /** A tap on the picture, or the touch controls' own circle. */
  private toca(e: Event): void {
    const { target } = e
    const boton =
      typeof Element !== 'undefined' && target instanceof Element && target.closest('[data-b=circulo]')
    if (!boton && (!target || target !== this.sis.ctx.lienzo?.())) return
    tragar(e)
    this.toques++
  }

  /** The word of this moment, without taps, lock and mask. A button that went down and up again still counts. */
  crudo(): number {
    let w = this.pulsos | vr.abajo | vr.pulsos
    vr.pulsos = 0
    for (const codigo of this.abajo) w |= TECLAS.get(codigo) ?? 0
    const pad = mando()
    if (!pad) return w
    for (const [boton, bit] of BOTONES) {
      const b = pad.buttons[boton]
      if (b && (b.pressed || b.value > HONDO)) w |= bit
    }
    const [x = 0, y = 0] = pad.axes
    if (x < -HONDO) w |= PAD.LEFT
    else if (x > HONDO) w |= PAD.RIGHT
    if (y < -HONDO) w |= PAD.UP
    else if (y > HONDO) w |= PAD.DOWN
    return w
  }

  /** `frame`: the manager's counter. Who asks later in the same frame gets the same answer. */
  leer(frame: number): this {
    if (frame === this.frame) return this
    this.frame = frame
    let w = this.crudo()
    let toque = 0
    if (this.toques > 0) {
      this.toques--
      toque = PAD.CIRCLE
    }
    let press = (w & ~this.prev) | toque
    this.prev = w
    w |= toque
    this.pulsos = 0
    const { estado, mascaraPad, padMask } = this.sis
    if (estado & STATE.PADRELEASE) w = press = 0
    else if (mascaraPad) {
      w &= padMask
      press &= padMask
    }
    this.status = w & 0xffff
    this.press = press & 0xffff
    return this
  }
}

/** The pad of a character system: made when somebody first asks for it. */
export function mandoDe(sis: DuenoMando): Mando {
  sis.mando ??= new Mando(sis)
  return sis.mando
}
