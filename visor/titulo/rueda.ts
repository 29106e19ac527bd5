// The main menu: a wheel of entries below the title's picture.
import { ADD, blit, type Color, type Textura } from './cuadro'
import type { EntradaMenu } from './entradas'
import { COLOR } from './panel'
import type { Anfitrion } from './tipos'

/** Ticks of a move, its pixels per tick, and the ticks until the next one. */
const MUEVE = { ticks: 5, px: 3, espera: 6 } as const
const PASO = 15
/** Where the selected entry stands. */
const Y = 182
/** Rows in which a tap moves up, chooses and moves down: each reaches to the next one. */
const TOQUE = { sube: 150, elige: 177, baja: 192, fin: 230 } as const
const SE_MUEVE = 31

const tinte: [number, number, number, number, number, number] = [0, 0, 0, 0, 0, 0]

/** One channel of the wheel's colour at a height: out of the dark, into the pulse in the middle, and back. */
export function canal(y: number, verde: number, pulso: number): number {
  if (y <= 167 || y >= 205) return 0
  if (y < 175) return (verde * (y - 167)) / 8
  if (y < 182) return verde + ((pulso - verde) * (y - 175)) / 7
  if (y <= 190) return pulso
  if (y < 197) return pulso + ((verde - pulso) * (y - 190)) / 7
  return (verde * (205 - y)) / 8
}

export class Rueda {
  sel = 0
  entradas: readonly EntradaMenu[] = []
  private rotulos: readonly Textura[] = []
  /** Ticks of the running move; 0 while it stands. */
  private anda = 0
  private sentido = 0
  private espera = 0
  private pendiente = 0

  poner(entradas: readonly EntradaMenu[], cursor: string | undefined): void {
    this.entradas = entradas
    this.rotulos = []
    this.sel = Math.max(
      0,
      entradas.findIndex(e => e.id === cursor),
    )
    this.parar()
  }

  rotular(como: (e: EntradaMenu) => Textura): void {
    this.rotulos = this.entradas.map(como)
  }

  parar(): void {
    this.anda = this.espera = this.pendiente = 0
  }

  private correr(pasos: number): void {
    const n = this.entradas.length
    if (n) this.sel = (((this.sel + pasos) % n) + n) % n
  }

  /** Who presses faster than it turns means the entry that he has turned to. */
  private asentar(): void {
    this.correr((this.anda ? this.sentido : 0) + this.pendiente)
    this.parar()
  }

  /** One tick. Answers the entry that was chosen, `atras`, or null. */
  cuadro(t: Anfitrion): EntradaMenu | 'atras' | null {
    const b = t.pulsado('arriba', 'abajo')
    if (b) this.pendiente = b === 'arriba' ? -1 : 1
    const toque = t.tomarToque()
    let elige = t.pulsado('o', 'start') !== null
    if (toque) {
      // A thumb has as much room on the middle entry as it needs.
      const mas = Math.max(0, (t.dedos?.alto ?? 0) - (TOQUE.baja - TOQUE.elige)) / 2
      if (toque.y >= TOQUE.elige - mas && toque.y < TOQUE.baja + mas) elige = true
      else if (toque.y >= TOQUE.sube - mas && toque.y < TOQUE.elige) this.pendiente = -1
      else if (toque.y >= TOQUE.baja && toque.y < TOQUE.fin + mas) this.pendiente = 1
    }
    if (elige) {
      this.asentar()
      return this.entradas[this.sel] ?? null
    }
    if (t.pulsado('x')) return 'atras'

    if (this.anda > 0) {
      if (++this.anda <= MUEVE.ticks) return null
      this.correr(this.sentido)
      this.anda = 0
      this.espera = MUEVE.espera
    }
    if (this.espera > 0) {
      this.espera--
      return null
    }
    const sentido = this.pendiente || (t.sostenido('arriba') ? -1 : t.sostenido('abajo') ? 1 : 0)
    if (sentido && this.entradas.length > 1) {
      this.pendiente = 0
      this.sentido = sentido
      this.anda = 1
      t.se(SE_MUEVE)
    }
    return null
  }

  dibujar(fb: Textura, pulso: Color): void {
    const n = this.rotulos.length
    if (!n) return
    const corrida = this.anda * MUEVE.px * this.sentido
    for (let k = -2; k <= 2; k++) {
      const y = Y + PASO * k - corrida
      const tex = this.rotulos[(((this.sel + k) % n) + n) % n]
      if (y <= 160 || y >= 205 || !tex) continue
      for (let c = 0; c < 3; c++) {
        tinte[c] = canal(y, COLOR.rueda[c] ?? 0, pulso[c] ?? 0)
        tinte[c + 3] = canal(y + 8, COLOR.rueda[c] ?? 0, pulso[c] ?? 0)
      }
      blit(fb, tex, 160 - tex.w / 2, y, tex.w, 8, 0, 0, 0, ADD, 0, 0, tex.w, tex.h, tinte)
    }
  }
}
