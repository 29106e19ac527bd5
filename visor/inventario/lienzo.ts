// The inventory's canvas over the picture of the stage. One of its pixels is one unit of the layout, and the
// browser enlarges it: a redraw costs next to nothing, however fine the screen is.
import './inventario.css'
import { type Disposicion, disposicionHud } from '../hud'
import { pincelDe } from '../letras'

/** The canvas is shifted by a part of a unit, so that its pixels lie on those of the display. */
const corrido = ({ item }: Disposicion): [x: number, y: number] => [item[0] % 1, item[1] % 1]

const cajas: Record<'item' | 'arma', [x: number, y: number]> = { item: [0, 0], arma: [0, 0] }
const ambas = [cajas.item, cajas.arma] as const
let cajasDe = ''

/** Boxes of item and weapon, in pixels of the canvas. Asked for in every frame: always the same two points. */
export function bases(d = disposicionHud()): typeof ambas {
  if (d.clave && d.clave === cajasDe) return ambas
  cajasDe = d.clave
  const [dx, dy] = corrido(d)
  for (const k of ['item', 'arma'] as const) {
    cajas[k][0] = Math.round(d[k][0] - dx)
    cajas[k][1] = Math.round(d[k][1] - dy)
  }
  return ambas
}

/** A place of the page on the canvas. */
export function enLienzo(x: number, y: number): [x: number, y: number] {
  const d = disposicionHud()
  const [dx, dy] = corrido(d)
  return [x / d.kcss - dx, y / d.kcss - dy]
}

/** A place of the canvas on the page, CSS pixels. */
export function enPagina(x: number, y: number): [x: number, y: number] {
  const d = disposicionHud()
  const [dx, dy] = corrido(d)
  return [(x + dx) * d.kcss, (y + dy) * d.kcss]
}

export class Lienzo {
  /** Everything of the inventory that stands on the page. */
  readonly raiz = document.createElement('div')
  readonly cv: HTMLCanvasElement
  private readonly x = pincelDe(1, 1)
  private clave = ''
  private borde: string | null = null
  /** Pictures drawn so far: who copies the canvas sees by it that there is a new one. */
  version = 0

  constructor(padre: HTMLElement) {
    this.cv = this.x.canvas
    this.cv.id = 'invcv'
    this.raiz.append(this.cv)
    padre.append(this.raiz)
  }

  /** Empties the canvas, which covers the window. */
  empezar(d: Disposicion): CanvasRenderingContext2D {
    const { cv, x } = this
    if (d.clave !== this.clave) {
      this.clave = d.clave
      const [dx, dy] = corrido(d)
      // Never beyond the window: a phone would make it larger.
      cv.width = Math.floor(d.W - dx)
      cv.height = Math.floor(d.H - dy)
      const [left, top] = enPagina(0, 0)
      const medidas = { left, top, width: cv.width * d.kcss, height: cv.height * d.kcss }
      for (const [k, v] of Object.entries(medidas)) cv.style.setProperty(k, `${v}px`)
    }
    x.clearRect(0, 0, cv.width, cv.height)
    x.imageSmoothingEnabled = false
    this.version++
    return x
  }

  /** The browser blends only the rows from `y0` to `y1` with the picture below: none when nothing stands there. */
  ceñir(y0: number, y1: number): void {
    const { cv } = this
    const { kcss } = disposicionHud()
    const arriba = Math.max(0, y0) * kcss
    const abajo = Math.max(0, cv.height - y1) * kcss
    const borde = y1 > y0 ? `inset(${arriba}px 0 ${abajo}px)` : ''
    if (borde === this.borde) return
    this.borde = borde
    cv.style.visibility = borde ? '' : 'hidden'
    cv.style.clipPath = borde
  }

  destruir(): void {
    this.raiz.remove()
  }
}
