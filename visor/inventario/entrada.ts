// The pad word of the menus: keyboard, game pad, touch and headset in one, or a recorded pad in their place.
import { PAD } from '../comun/equipo'
import { B, mando } from '../controles'
import type { Inventario } from './inventario'

export const TECLAS: Readonly<Record<string, number>> = {
  KeyZ: PAD.L2,
  KeyX: PAD.R2,
  Digit1: PAD.L1,
  Digit2: PAD.R1,
  ArrowUp: PAD.ARRIBA,
  KeyW: PAD.ARRIBA,
  ArrowDown: PAD.ABAJO,
  KeyS: PAD.ABAJO,
  ArrowLeft: PAD.IZQ,
  KeyA: PAD.IZQ,
  ArrowRight: PAD.DER,
  KeyD: PAD.DER,
  Enter: PAD.CIR,
  Space: PAD.CIR,
}
/** With the menus closed these belong to the game. */
const SOLO_ABIERTO = PAD.ARRIBA | PAD.ABAJO | PAD.IZQ | PAD.DER | PAD.CIR

const MANDO: readonly (readonly [boton: number, bit: number])[] = [
  [B.CRUZ, PAD.CRU],
  [B.CIRCULO, PAD.CIR],
  [B.CUADRADO, PAD.CUA],
  [B.TRIANGULO, PAD.TRI],
  [B.L1, PAD.L1],
  [B.R1, PAD.R1],
  [B.L2, PAD.L2],
  [B.R2, PAD.R2],
  [B.ARRIBA, PAD.ARRIBA],
  [B.ABAJO, PAD.ABAJO],
  [B.IZQ, PAD.IZQ],
  [B.DER, PAD.DER],
]

function bitsMando(): number {
  const botones = mando()?.buttons
  let bits = 0
  if (botones) for (const [boton, bit] of MANDO) if (botones[boton]?.pressed) bits |= bit
  return bits
}

/** First thing in every tick. */
export function leerPad(inv: Inventario): void {
  const teclas = inv.o.teclas ?? TECLAS
  let bits = inv.toque
  for (const codigo of inv.teclasPuestas) bits |= teclas[codigo] ?? 0
  if (inv.o.mando !== false) bits |= bitsMando()
  bits = inv.padExterno ?? bits
  inv.padCrudo = bits
  inv.padCuadro |= bits
  bits &= ~inv.mascaraPad
  const { pad } = inv
  pad.press = bits & ~pad.prev
  pad.status = pad.prev = bits
  // What was pressed and let go between two ticks has been seen once now.
  inv.toque &= ~inv.toqueSuelto
  inv.toqueSuelto = 0
  for (const codigo of inv.teclasSueltas) inv.teclasPuestas.delete(codigo)
  inv.teclasSueltas.clear()
}

export function botonVR(inv: Inventario, bit: number, abajo: boolean): void {
  if (abajo) {
    inv.toque |= bit
    inv.toqueSuelto &= ~bit
  } else inv.toqueSuelto |= inv.toque & bit
}

const escribe = (t: EventTarget | null): boolean =>
  (t instanceof HTMLInputElement && t.type !== 'checkbox') ||
  t instanceof HTMLTextAreaElement ||
  t instanceof HTMLSelectElement

/** Listens to the page; answers the function that ends it. */
export function conectarTeclado(inv: Inventario): () => void {
  const teclas = inv.o.teclas ?? TECLAS
  const { teclasPuestas: puestas, teclasSueltas: sueltas } = inv
  const fin = new AbortController()
  const oir = { capture: true, signal: fin.signal }
  const parar = (e: Event) => {
    e.stopImmediatePropagation()
    e.preventDefault()
  }
  addEventListener(
    'keydown',
    e => {
      const bit = teclas[e.code]
      // Away with the game: what is pressed in a scene or the title must not act afterwards.
      if (!bit || escribe(e.target) || inv.lienzo?.raiz.hidden) return
      if (bit & SOLO_ABIERTO && !inv.abierto) {
        // Held since the menu was open: the player must not walk off with it.
        if (e.repeat && puestas.has(e.code)) parar(e)
        return
      }
      if (!e.repeat) {
        puestas.add(e.code)
        sueltas.delete(e.code)
      }
      if (inv.abierto) parar(e)
      else e.preventDefault()
    },
    oir,
  )
  addEventListener('keyup', e => void (puestas.has(e.code) && sueltas.add(e.code)), oir)
  addEventListener('mousedown', e => inv.abierto && parar(e), oir)
  addEventListener('blur', () => puestas.clear(), oir)
  return () => fin.abort()
}
