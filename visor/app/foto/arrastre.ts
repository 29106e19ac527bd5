// Looks round in photo mode by dragging, with the mouse or a finger, and zooms with the wheel. The page below hears
// of neither.
import { mouseTomado } from '../../comun/mouse'
import { R } from '../escena_base'
import { libre } from './modo'

/** Rad a pixel. */
const ARRASTRE = { mouse: 0.004, dedo: 0.006 } as const
/** From here on it was a drag, not a click. */
const QUIETO = 4 // px
/** What a drag doesn't begin on. */
const AJENOS = 'button, #joy, #panel'

/** Once, when the page starts. */
export function conectarArrastre(): void {
  let arrastre: { id: number; x: number; y: number; largo: number } | null = null
  let movida = false
  const oir = (
    tipo: 'pointerdown' | 'pointermove' | 'pointerup' | 'pointercancel',
    f: (e: PointerEvent) => void,
  ) =>
    addEventListener(
      tipo,
      e => {
        if (libre.activa) f(e)
        // Whoever leaves in the middle of a drag has ended it.
        else arrastre = null
      },
      { capture: true },
    )

  oir('pointerdown', e => {
    const ajeno = e.target instanceof Element && e.target.closest(AJENOS)
    if (ajeno || arrastre || mouseTomado()) return
    e.stopPropagation()
    movida = false
    arrastre = { id: e.pointerId, x: e.clientX, y: e.clientY, largo: 0 }
  })
  oir('pointermove', e => {
    if (arrastre?.id !== e.pointerId) return
    const k = e.pointerType === 'mouse' ? ARRASTRE.mouse : ARRASTRE.dedo
    const [dx, dy] = [e.clientX - arrastre.x, e.clientY - arrastre.y]
    arrastre.x = e.clientX
    arrastre.y = e.clientY
    arrastre.largo += Math.abs(dx) + Math.abs(dy)
    libre.mirar(dx * k, dy * k)
  })
  const soltar = (e: PointerEvent) => {
    if (arrastre?.id !== e.pointerId) return
    movida = arrastre.largo > QUIETO
    arrastre = null
  }
  oir('pointerup', soltar)
  oir('pointercancel', soltar)
  // A click on the picture captures the mouse; the end of a drag isn't meant so.
  addEventListener(
    'click',
    e => {
      if (libre.activa && movida && e.target === R.domElement) e.stopPropagation()
      movida = false
    },
    { capture: true },
  )
  addEventListener(
    'wheel',
    e => {
      if (!libre.activa) return
      e.preventDefault()
      e.stopPropagation()
      libre.zoom(Math.sign(e.deltaY))
    },
    { capture: true, passive: false },
  )
}
