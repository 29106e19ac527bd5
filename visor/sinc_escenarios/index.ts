// Keeps the player's equipment and the script's words about it in step while a stage runs outside a campaign.
import type { VarsZSL } from '../vocast_zsl'

export interface InventarioSinc {
  /** Weapon and item in hand. */
  arma: number
  item: number
  armas: ArrayLike<number> & { [i: number]: number }
  items: ArrayLike<number> & { [i: number]: number }
}

interface Enlace {
  /** Index of a 16-bit word in the link buffer. */
  palabra: number
  leer(inv: InventarioSinc): number
  poner(inv: InventarioSinc, v: number): void
}

const campo = (palabra: number, clave: 'arma' | 'item'): Enlace => ({
  palabra,
  leer: inv => inv[clave],
  poner: (inv, v) => {
    inv[clave] = v
  },
})
const cuentas = (desde: number, clave: 'armas' | 'items', cuantas: number): Enlace[] =>
  Array.from({ length: cuantas }, (_, i) => ({
    palabra: desde + i,
    leer: inv => inv[clave][i],
    poner: (inv, v) => {
      inv[clave][i] = v
    },
  }))

const ENLACES = [
  campo(14, 'arma'),
  campo(15, 'item'),
  ...cuentas(17, 'armas', 10),
  ...cuentas(37, 'items', 24),
]
const CADA = 0.5 // seconds

const palabra = (l: Uint8Array, i: number) => ((l[i * 2] | (l[i * 2 + 1] << 8)) << 16) >> 16

export class SincEscenarios {
  /** The run of the stage that the mirror belongs to. */
  private juego: object | null = null
  private vars: VarsZSL | null = null
  /** Each linked word as it was last seen or written. */
  private espejo: Int32Array | null = null
  private tiempo = 0

  /** Every frame of a stage without a campaign; `dt` in seconds, 0 in pause. */
  tick(
    dt: number,
    inventario: InventarioSinc | null | undefined,
    vars: VarsZSL | null | undefined,
    juego: object | null | undefined,
  ): void {
    if (!inventario || !vars?.l || !juego) return
    if (juego !== this.juego || vars !== this.vars || !this.espejo) {
      this.juego = juego
      this.vars = vars
      this.espejo = new Int32Array(96)
      for (const e of ENLACES) this.espejo[e.palabra] = palabra(vars.l, e.palabra)
    } else {
      if (!(dt > 0)) return
      this.tiempo += dt
      if (this.tiempo < CADA) return
    }
    this.tiempo = 0
    sincronizar(inventario, vars.l, this.espejo)
  }

  /** Every frame of any other situation: the next stage starts afresh. */
  olvidar(): void {
    this.juego = this.vars = this.espejo = null
    this.tiempo = 0
  }
}

/** A word that the script has changed goes to the inventory; otherwise the inventory's value becomes the word. */
function sincronizar(inv: InventarioSinc, l: Uint8Array, espejo: Int32Array): void {
  for (const e of ENLACES) {
    const v = palabra(l, e.palabra)
    if (v !== espejo[e.palabra]) {
      e.poner(inv, v)
      espejo[e.palabra] = v
      continue
    }
    const suyo = e.leer(inv)
    if (!Number.isFinite(suyo) || Math.trunc(suyo) === v) continue
    const n = Math.trunc(suyo)
    l[e.palabra * 2] = n
    l[e.palabra * 2 + 1] = n >> 8
    espejo[e.palabra] = palabra(l, e.palabra)
  }
}
