// What the player takes, uses and holds in his hands.
import type { Inventario } from '../../inventario'
import type { Mirador } from '../vista'

interface Foto {
  arma: number
  item: number
  armas: readonly number[]
  items: readonly number[]
}
/** More changes at once mean that a whole inventory was loaded. */
const MUCHAS = 3
const EQUIPA_MAX = 20

/**
 * Compares each look at the inventory with the one before and adds up the differences until
 * resumir sends them.
 */
export class Equipaje {
  private antes: Foto | null = null
  private equipa: string[] = []
  private recoge: Record<string, number> = {}
  private usa: Record<string, number> = {}

  constructor(private readonly m: Mirador) {}

  olvidar(): void {
    // Without an earlier picture the next look only sets a new baseline and reports nothing.
    this.antes = null
  }

  mirar({ arma, item, armas, items }: Inventario, callado: boolean): void {
    const { antes, m } = this
    // The lists are copied, because a kept reference would change along with an inventory edited
    // in place and hide the difference.
    const ahora: Foto = { arma, item, armas: [...armas], items: [...items] }
    // Stored before the early returns, so changes during a silent look or a bulk load are not
    // reported later.
    this.antes = ahora
    if (!antes || callado) return
    const distintas = (a: readonly number[], b: readonly number[]) =>
      b.filter((v, i) => v !== (a[i] ?? -1)).length
    if (distintas(antes.armas, ahora.armas) + distintas(antes.items, ahora.items) > MUCHAS) return
    if (arma !== antes.arma) {
      this.equipa.push(`arma ${m.nombreArma(arma)}`)
      if (arma >= 0) m.marcarUnaVez(`arma${arma}`, 'cambio de arma', 1500)
    }
    if (item !== antes.item) this.equipa.push(`item ${m.nombreItem(item)}`)
    this.contar(antes.armas, ahora.armas, i => m.nombreArma(i))
    this.contar(antes.items, ahora.items, i => m.nombreItem(i))
  }

  private contar(antes: readonly number[], ahora: readonly number[], nombre: (i: number) => string): void {
    for (const [i, y] of ahora.entries()) {
      const x = antes[i] ?? -1
      if (x === y) continue
      // A new entry counts at least one, even with amount 0: from -1 to 0 adds 1, from -1 to 12
      // adds 12.
      if (x < 0 && y >= 0) sumar(this.recoge, nombre(i), Math.max(1, y))
      else if (y > x) sumar(this.recoge, nombre(i), y - x)
      else if (y >= 0 || x > 0) sumar(this.usa, nombre(i), x - Math.max(0, y))
    }
  }

  resumir(): void {
    const { equipa, recoge, usa, m } = this
    if (!equipa.length && !Object.keys(recoge).length && !Object.keys(usa).length) return
    m.poner({ tipo: 'items', esc: m.esc(), equipa: equipa.slice(0, EQUIPA_MAX), recoge, usa })
    // New containers instead of emptied ones: the queued event still holds recoge and usa.
    this.equipa = []
    this.recoge = {}
    this.usa = {}
  }
}

function sumar(en: Record<string, number>, k: string, n: number): void {
  en[k] = (en[k] ?? 0) + n
}
