// One open menu: its rows, its buttons, and where the selection goes.

export interface Fila {
  texto: string
  id?: string
  /** Label of a slot. */
  num?: string
  /** Short texts below the name. */
  detalle?: readonly string[]
  /** At the right. */
  marca?: string
  /** An empty slot. */
  vacia?: boolean
  /** Its name is shown as a picture in the player's language. */
  areaIdx?: number
  lienzo?: HTMLCanvasElement
}

export interface DatosMenu {
  titulo: string
  subtitulo?: string
  /** Area index of the subtitle. */
  areaIdx?: number
  filas: Fila[]
  botones?: readonly string[]
  /** Asked whenever it is shown: it names the player's keys. */
  ayuda: () => string
  centradas?: boolean
  cursor?: number
}

export interface Eleccion {
  /** The chosen row; with a button the one above it. */
  fila: number
  i: number
  boton?: string
}

export type Accion = 'arriba' | 'abajo' | 'izq' | 'der' | 'ok' | 'atras'

/** Who stays on a row for less was only passing, ms. */
const DE_PASO = 150

export class Menu {
  readonly botones: readonly string[]
  /** Selected item: rows first, then buttons. */
  sel: number
  /** Last selected row: buttons act on it. */
  fila: number
  /** The mouse crosses other rows on its way to a button: the row on which it rested, and since when it is here. */
  private reposo: number
  private desde = 0
  lienzoSub: HTMLCanvasElement | null = null

  constructor(
    readonly datos: DatosMenu,
    /** Null: the player goes back. */
    readonly alElegir: (e: Eleccion | null) => void,
  ) {
    this.botones = datos.botones ?? []
    this.sel = Math.min(Math.max(0, datos.cursor ?? 0), this.cuantos - 1)
    this.fila = Math.min(this.sel, Math.max(0, datos.filas.length - 1))
    this.reposo = this.fila
  }

  get cuantos(): number {
    return this.datos.filas.length + this.botones.length
  }
  get enBoton(): boolean {
    return this.sel >= this.datos.filas.length
  }

  /** False when it stays where it is. */
  elegir(i: number): boolean {
    if (i === this.sel || i < 0 || i >= this.cuantos) return false
    this.sel = i
    if (!this.enBoton) this.fila = i
    return true
  }

  /** The mouse has come to an item; `ahora` in ms. */
  apuntar(i: number, ahora: number): boolean {
    if (!this.enBoton && ahora - this.desde > DE_PASO) this.reposo = this.fila
    if (!this.elegir(i)) return false
    this.desde = ahora
    if (this.enBoton) this.fila = this.reposo
    return true
  }

  mover(a: Accion): boolean {
    const { sel, enBoton, fila } = this
    switch (a) {
      case 'arriba':
        return this.elegir(enBoton ? fila : sel - 1)
      case 'abajo':
        return !enBoton && this.elegir(sel + 1)
      case 'izq':
        return enBoton && sel > this.datos.filas.length && this.elegir(sel - 1)
      case 'der':
        return enBoton && this.elegir(sel + 1)
      default:
        return false
    }
  }

  eleccion(): Eleccion {
    const boton = this.botones[this.sel - this.datos.filas.length]
    return { fila: this.fila, i: this.fila, ...(boton === undefined ? {} : { boton }) }
  }
}
