// Fingers on boxes and cells: a box opens its menu, a cell is chosen, a second touch takes it.
import { PAD } from '../comun/equipo'
import { disposicionHud } from '../hud'
import { decir } from '../idioma'
import { esConsumo } from './estado'
import type { Inventario } from './inventario'
import { enLienzo, enPagina, type Lienzo } from './lienzo'
import { MARCO, origenX, type Punto, posPanel, posTexto, TEXTO } from './lugar'
import { SE } from './tablas'
import { ESTADO_MENU, LADO } from './tipos'

/** A click on the canvas, in its units. True when it hit a cell of the open menu. */
export function tocarVR(inv: Inventario, x: number, y: number): boolean {
  const L = inv.ladoAbierto
  if (!L) return false
  const i = inv.casillaEn(x, y)
  if (i < 0) return false
  if (i === L.sel) inv.toque &= ~L.conf.boton
  else if (L.estado === ESTADO_MENU.abierto) {
    L.sel = i
    L.mov.n = 0
    inv.reposicionar(L)
    inv.o.se?.(SE.ELEGIR)
  }
  return true
}

/** The cells lie over the touch controls: a finger beside them reaches what is below. */
function alMando(e: PointerEvent): boolean {
  const suyo = document.elementsFromPoint(e.clientX, e.clientY).find(el => el.closest('#tactil'))
  return suyo !== undefined && !suyo.dispatchEvent(new PointerEvent(e.type, e))
}

/** A finger also closes the menu beside the cells, or while it unfolds. */
export function tocar(inv: Inventario, e: PointerEvent): void {
  const L = inv.ladoAbierto
  if (!L) return
  e.preventDefault()
  const tocada = inv.tocarVR(...enLienzo(e.clientX, e.clientY))
  if (!tocada && alMando(e)) return
  if (!tocada || L.estado !== ESTADO_MENU.abierto) inv.toque &= ~L.conf.boton
}

const lugar: Punto = { x: 0, y: 0 }

const USAR = { en: 'USE', es: 'USAR' }

/** The page's elements over the canvas: what fingers find, and what uses the chosen thing. */
export class Dedos {
  private readonly cajas: HTMLElement[] = []
  private readonly usar = boton('inv-usar', '')

  constructor(
    private readonly inv: Inventario,
    private readonly lienzo: Lienzo,
  ) {
    if (inv.tactil) this.ponerCajas()
    this.usar.addEventListener('pointerdown', e => {
      e.preventDefault()
      inv.botonVR(PAD.CIR, true)
      inv.botonVR(PAD.CIR, false)
    })
    lienzo.raiz.append(...this.cajas, this.usar)
  }

  private ponerCajas(): void {
    const { inv } = this
    this.lienzo.cv.addEventListener('pointerdown', e => inv.tocar(e))
    for (const { k, conf } of inv.lados) {
      const el = boton('inv-caja', '')
      const esItems = k === LADO.items
      el.ariaLabel = esItems ? 'Ítems' : 'Armas'
      el.dataset.enLabel = esItems ? 'Items' : 'Weapons'
      el.addEventListener('pointerdown', e => {
        e.preventDefault()
        if (!inv.abierto && !(inv.mascaraPad & conf.boton)) inv.botonVR(conf.boton, true)
      })
      this.cajas.push(el)
    }
  }

  /** Keys and pads read which one it is; a finger has the button itself. */
  private rotular(): void {
    const tecla = this.inv.o.nombreUsar?.()
    const texto = decir(USAR)
    if (this.usar.textContent === `${tecla ?? ''}${texto}`) return
    const kbd = document.createElement('kbd')
    kbd.textContent = tecla ?? ''
    this.usar.replaceChildren(...(tecla ? [kbd] : []), texto)
  }

  /** After each drawing. */
  acomodar(): void {
    const { inv } = this
    if (inv.tactil) this.lienzo.cv.style.pointerEvents = inv.abierto ? 'auto' : 'none'
    document.body.classList.toggle('inv-abierto', inv.abierto)
    for (const [i, el] of this.cajas.entries()) {
      const L = inv.lados[i]
      const p = posPanel(inv, L, 0, lugar)
      poner(el, !inv.abierto, origenX(L, p.x) + MARCO.x, p.y, MARCO)
    }
    const L = inv.lados[LADO.items]
    const c = L.estado === ESTADO_MENU.abierto ? L.lista?.[L.sel] : null
    // In the corner of the description: beside the box it would lie over the next cell.
    const p = posTexto(L, lugar)
    const sirve = !!c && esConsumo(c.id) && c.num > 0
    if (sirve) this.rotular()
    poner(this.usar, sirve, p.x, p.y + TEXTO.h)
  }

  destruir(): void {
    document.body.classList.remove('inv-abierto')
  }
}

function boton(clase: string, texto: string): HTMLButtonElement {
  const el = document.createElement('button')
  el.className = clase
  el.textContent = texto
  el.hidden = true
  return el
}

/** `x`, `y` in pixels of the canvas; an element without a size of the canvas stands above the point. */
function poner(
  el: HTMLElement,
  visible: boolean,
  x: number,
  y: number,
  medida?: { w: number; h: number },
): void {
  el.hidden = !visible
  if (!visible) return
  const { kcss } = disposicionHud()
  const [left, top] = enPagina(x, y)
  el.style.left = `${left}px`
  el.style.top = `${top}px`
  if (!medida) return
  el.style.width = `${medida.w * kcss}px`
  el.style.height = `${medida.h * kcss}px`
}
