// The layer over the compared pictures: line and handle, a word for each side, and two buttons.
import { decir } from '../idioma'
import './comparador.css'

/**
 * What the layer asks of its owner. It keeps neither position nor mode itself, so the owner has to
 * call `pintar` after changing either.
 */
export interface ContextoCortina {
  /**
   * `x` is a part of the window's width and can lie outside 0 to 1, as during a drag past the
   * edge; the owner limits it.
   */
  mover(x: number): void
  corte(): number
  modo(): 'cortina' | 'lado'
  cambiarModo(): void
  salir(): void
}

const VER = {
  cortina: { en: 'VIEW: CURTAIN', es: 'VER: CORTINA' },
  lado: { en: 'VIEW: SIDE BY SIDE', es: 'VER: LADO A LADO' },
} as const
/** Part of the width that an arrow key moves the line. */
const PASO = 0.05
const FLECHAS: Record<string, number | undefined> = { ArrowLeft: -PASO, ArrowRight: PASO }

export class Cortina {
  private readonly raiz = document.createElement('div')
  private readonly perilla = this.boton('perilla', '\u25C0\u25B6')
  /**
   * Empty until `pintar` writes the word for the current mode.
   */
  private readonly ver = this.boton('', '')

  constructor(private readonly ctx: ContextoCortina) {
    const { raiz, perilla, ver } = this
    raiz.id = 'comparador'
    const parte = (clase: string, texto = '') => {
      const e = document.createElement('div')
      e.className = clase
      e.textContent = texto
      return e
    }
    const barra = parte('barra')
    const salir = this.boton('', decir({ en: 'EXIT', es: 'SALIR' }))
    barra.append(ver, salir)
    raiz.append(
      parte('linea'),
      perilla,
      parte('rotulo izq', 'ORIGINAL'),
      parte('rotulo der', decir({ en: 'ENHANCED', es: 'MEJORADO' })),
      barra,
    )
    ver.addEventListener('click', e => {
      ctx.cambiarModo()
      // After a click the space bar is the game's again.
      if (e.detail) ver.blur()
    })
    salir.addEventListener('click', () => ctx.salir())
    perilla.setAttribute('aria-label', decir({ en: 'Move the curtain', es: 'Mover la cortina' }))
    // With the pointer captured, moves still reach the handle when the pointer runs ahead of it;
    // without a capture, mere hovering moves nothing.
    perilla.addEventListener('pointerdown', e => perilla.setPointerCapture(e.pointerId))
    perilla.addEventListener('pointermove', e => {
      if (perilla.hasPointerCapture(e.pointerId)) ctx.mover(e.clientX / innerWidth)
    })
    perilla.addEventListener('keydown', e => {
      const d = FLECHAS[e.key]
      if (d === undefined) return
      e.preventDefault()
      // Keeps the arrow from listeners further up the page as well.
      e.stopPropagation()
      ctx.mover(ctx.corte() + d)
    })
    document.body.append(raiz)
    // Asks for `corte` and `modo` while the constructor still runs, so both must work before the
    // owner holds the new object.
    this.pintar()
  }

  private boton(clase: string, texto: string): HTMLButtonElement {
    const b = document.createElement('button')
    b.type = 'button'
    b.className = clase
    b.textContent = texto
    return b
  }

  pintar(): void {
    const modo = this.ctx.modo()
    // The style sheet gets the position as a percentage: 0.25 becomes `25%`.
    this.raiz.style.setProperty('--corte', `${this.ctx.corte() * 100}%`)
    this.perilla.hidden = modo === 'lado'
    this.ver.textContent = decir(VER[modo])
  }

  /**
   * The listeners sit on the layer's own elements, so none stay behind on the page.
   */
  quitar(): void {
    this.raiz.remove()
  }
}
