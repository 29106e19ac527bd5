// The two triggers that open the equipment menus. Held, a menu stays as long as the finger; a short tap
// leaves it open until the next one.
import type { InventarioTactil } from './tactil'

/** Milliseconds below which a press is a tap. */
const TOQUE = 300
/** Frames in which a menu must have opened after a tap. */
const ESPERA = 15

export class Gatillo {
  private apretado = false
  private abierto = false
  private cerrarAlSoltar = false
  private desde = 0
  private espera = 0

  /** `menu`: 0 items, 1 weapons; `bit`: its button in the inventory's pad word. */
  constructor(
    private readonly menu: 0 | 1,
    private readonly bit: number,
  ) {}

  /** A tap left the menu open. */
  get fijo(): boolean {
    return this.abierto
  }

  apretar(inv: InventarioTactil, t: number): void {
    if (this.abierto) {
      this.cerrarAlSoltar = true
      return
    }
    if (inv.abierto && inv.menu !== undefined && inv.menu !== this.menu) return
    this.desde = t
    this.espera = 0
    this.apretado = true
    inv.botonVR?.(this.bit, true)
  }

  soltar(inv: InventarioTactil, t: number): void {
    if (this.cerrarAlSoltar) {
      this.soltarTodo(inv)
      return
    }
    if (!this.apretado) return
    this.apretado = false
    if (t - this.desde < TOQUE && !((inv.mascaraPad ?? 0) & this.bit)) this.abierto = true
    else inv.botonVR?.(this.bit, false)
  }

  /** Once a frame: notices that the menu was closed by other means, or never opened. */
  cuadro(inv: InventarioTactil): void {
    if (!this.abierto) return
    if (inv.toque !== undefined && !(inv.toque & this.bit)) {
      this.abierto = false
      this.cerrarAlSoltar = false
    } else if (!inv.abierto && ++this.espera > ESPERA) this.soltarTodo(inv)
  }

  soltarTodo(inv: InventarioTactil): void {
    if (this.apretado || this.abierto) inv.botonVR?.(this.bit, false)
    this.apretado = false
    this.abierto = false
    this.cerrarAlSoltar = false
  }
}
