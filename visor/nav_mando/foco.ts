// Page menus worked with a pad or the arrow keys: a visible focus that walks over rows of controls, and the
// edges of a pad's buttons that drive it.
import { B, type Mando } from '../controles'

export type Direccion = 'arriba' | 'abajo' | 'izq' | 'der'
export type Flanco = Direccion | 'ok' | 'atras' | 'start' | 'select' | 'l1' | 'r1'

const MARCA = 'foco-mando'

/** Older phones lack the exact question. */
const seVe = (el: HTMLElement): boolean =>
  typeof el.checkVisibility === 'function'
    ? el.checkVisibility({ visibilityProperty: true })
    : el.getClientRects().length > 0

const util = (el: HTMLElement | null | undefined): el is HTMLElement =>
  !!el && !el.matches(':disabled') && seVe(el)

export class NavMando {
  /** Row and column of the focus. */
  f = 0
  c = 0
  el: HTMLElement | null = null

  constructor(private readonly dar: () => (HTMLElement | null | undefined)[][]) {}

  /** Rows of what can be seen and used now. */
  get filas(): HTMLElement[][] {
    return this.dar()
      .map(fila => fila.filter(util))
      .filter(fila => fila.length)
  }

  pintar(el: HTMLElement | null): void {
    if (this.el !== el) this.el?.classList.remove(MARCA)
    this.el = el
    if (!el) return
    el.classList.add(MARCA)
    el.focus({ preventScroll: true })
    el.scrollIntoView({ block: 'nearest', inline: 'nearest' })
  }

  /** Finds the focus again after the content changed: the same control, else the nearest place. */
  ubicar(): HTMLElement[][] {
    const filas = this.filas
    if (!filas.length) {
      this.limpiar()
      return filas
    }
    const el = this.el
    const f = el ? filas.findIndex(fila => fila.includes(el)) : -1
    if (el && f >= 0) {
      this.f = f
      this.c = filas[f]!.indexOf(el)
    } else this.ir(filas, this.f, this.c)
    return filas
  }

  mover(d: Direccion): void {
    const filas = this.ubicar()
    const n = filas.length
    if (!n) return
    if (d === 'arriba') this.ir(filas, (this.f + n - 1) % n, this.c)
    else if (d === 'abajo') this.ir(filas, (this.f + 1) % n, this.c)
    else this.ir(filas, this.f, Math.max(0, this.c + (d === 'izq' ? -1 : 1)))
  }

  private ir(filas: HTMLElement[][], f: number, c: number): void {
    this.f = Math.min(f, filas.length - 1)
    const fila = filas[this.f]!
    this.c = Math.min(c, fila.length - 1)
    this.pintar(fila[this.c]!)
  }

  /** Presses the focused control. */
  activar(): HTMLElement | null {
    const el = this.el
    el?.click()
    return el
  }

  limpiar(): void {
    this.pintar(null)
  }
}

/** Throw of the stick that counts as a direction. */
const UMBRAL = 0.55
/** Reads before a held direction repeats, and between two repeats. */
const ESPERA = 12
const CADA = 4

interface Fuente {
  flanco: Flanco
  boton: number
  eje?: number
  signo?: number
}

const FUENTES: readonly Fuente[] = [
  { flanco: 'arriba', boton: B.ARRIBA, eje: 1, signo: -1 },
  { flanco: 'abajo', boton: B.ABAJO, eje: 1, signo: 1 },
  { flanco: 'izq', boton: B.IZQ, eje: 0, signo: -1 },
  { flanco: 'der', boton: B.DER, eje: 0, signo: 1 },
  { flanco: 'ok', boton: B.CIRCULO },
  { flanco: 'atras', boton: B.CRUZ },
  { flanco: 'start', boton: B.START },
  { flanco: 'select', boton: B.SELECT },
  { flanco: 'l1', boton: B.L1 },
  { flanco: 'r1', boton: B.R1 },
]

const NINGUNO: readonly Flanco[] = []

export class FlancosMando {
  /** Reads in a row in which each edge was held. */
  private readonly cuentas = FUENTES.map(() => 0)

  /** Once a frame: what was pressed now. `mapa` turns a logical button into the one to read. */
  leer(g: Mando | null, mapa?: (boton: number) => number): readonly Flanco[] {
    if (!g) {
      this.cuentas.fill(0)
      return NINGUNO
    }
    let salen: Flanco[] | null = null
    FUENTES.forEach(({ flanco, boton, eje, signo = 0 }, k) => {
      const apretado = g.buttons[mapa ? mapa(boton) : boton]?.pressed ?? false
      const empujado = eje !== undefined && (g.axes[eje] ?? 0) * signo > UMBRAL
      const n = apretado || empujado ? this.cuentas[k]! + 1 : 0
      this.cuentas[k] = n
      const repite = eje !== undefined && n > ESPERA && (n - ESPERA) % CADA === 0
      if (n === 1 || repite) (salen ??= []).push(flanco)
    })
    return salen ?? NINGUNO
  }
}
