// The submenu of optional screens: what the pack tells beyond the game, and the player's photos.

import type { Registro } from '../comun/leer'
import { todoDesbloqueado } from '../desbloqueo'
import { decirRotulo } from '../idioma'
import type { Textura } from './cuadro'
import { hayExtra } from './entradas'
import { type Apertura, COLOR, cerrando, dibujarItem, dibujarPanel, haySeleccion } from './panel'
import type { Anfitrion, Punto } from './tipos'

/**
 * A row of the submenu. The rectangle, in pixels of the frame, places the picture and the cursor
 * and is also what the pointer is tested against.
 */
interface Item {
  id: 'preope' | 'album' | 'salir'
  tex: string
  /** Where the picture is missing. */
  texto: string
  en: string
  x: number
  y: number
  w: number
  h: number
}

const PREOPE: Item = {
  id: 'preope',
  tex: 'sp_pre',
  texto: 'ANTES DE ESTO',
  en: 'BEFORE THIS',
  x: 80,
  y: 90,
  w: 160,
  h: 8,
}
const ALBUM: Item = { id: 'album', tex: 'sp_album', texto: 'ALBUM', en: 'ALBUM', x: 136, y: 109, w: 48, h: 8 }
const SALIR: Item = { id: 'salir', tex: 'sp_exit', texto: 'EXIT', en: 'EXIT', x: 132, y: 158, w: 56, h: 12 }

const SE = { MUEVE: 31, SALE: 33, ENTRA: 102 } as const
/** A pointer counts this far beside an item. */
const CERCA = { x: 8, y: 6 } as const

/**
 * The widened ranges include their first pixel and exclude the last: `ALBUM` answers for x from
 * 128 to 191 and y from 103 to 122.
 */
const dentro = ({ x, y, w, h }: Item, p: Punto) =>
  p.x >= x - CERCA.x && p.x < x + w + CERCA.x && p.y >= y - CERCA.y && p.y < y + h + CERCA.y

/**
 * Holds the rows and the selected index. `armar` has to run before `cuadro` can choose anything,
 * since the list starts empty.
 */
export class MenuEspecial {
  items: Item[] = []
  sel = 0

  constructor(private readonly t: Anfitrion) {}

  /** `fotos`: the player has some. */
  armar(extras: Registro, fotos: boolean): void {
    const album = hayExtra(extras, 'camera') && (todoDesbloqueado() || fotos)
    // The copy moves the first row up to make room for the album and leaves the shared `PREOPE` at
    // 90.
    this.items = album ? [{ ...PREOPE, y: 74 }, ALBUM, SALIR] : [PREOPE, SALIR]
    // The list can shrink between visits: with `salir` selected as 2 of three rows, losing the
    // album makes it 1, still `salir`.
    this.sel = Math.min(this.sel, this.items.length - 1)
  }

  /**
   * Does nothing, and makes no sound, for the row already selected or an index without a row. This
   * covers the −1 of a failed search and both ends of the list, so the selection does not wrap
   * around.
   */
  private mover(a: number): void {
    if (a === this.sel || !this.items[a]) return
    this.sel = a
    this.t.se(SE.MUEVE)
  }

  /** One tick; answers the screen to open, or `salir`. */
  cuadro(): Item['id'] | null {
    const { t, items } = this
    const sobre = t._hover()
    if (sobre) this.mover(items.findIndex(i => dentro(i, sobre)))
    const toque = t.tomarToque()
    // A tap on a row selects and chooses it in the same tick, ahead of any button. A tap elsewhere
    // is used up without effect, and the buttons are still read.
    const tocado = toque ? items.findIndex(i => dentro(i, toque)) : -1
    if (tocado >= 0) {
      this.mover(tocado)
      return this.elegir()
    }
    const b = t.pulsado('arriba', 'abajo', 'o', 'start', 'x')
    if (b === 'arriba') this.mover(this.sel - 1)
    else if (b === 'abajo') this.mover(this.sel + 1)
    else if (b === 'x') {
      t.se(SE.SALE)
      return 'salir'
    } else if (b) return this.elegir()
    return null
  }

  private elegir(): Item['id'] | null {
    const id = this.items[this.sel]?.id ?? null
    if (id) this.t.se(id === 'salir' ? SE.SALE : SE.ENTRA)
    return id
  }

  dibujar(fb: Textura, a: Apertura): void {
    const { t } = this
    dibujarPanel(fb, t, t.R.tex.get('sp_special'), a)
    this.items.forEach((item, i) => {
      const elegido = i === this.sel && haySeleccion(a)
      const tex = t.R.tex.get(item.tex) ?? t.texto('plano', decirRotulo(item))
      dibujarItem(fb, tex, item.x, item.y, item.w, item.h, elegido ? COLOR.elegido : COLOR.item, a)
      // The cursor goes away as soon as the panel closes, even while the row still has its
      // selected colour.
      if (elegido && !cerrando(a)) t.cursor(fb, item.x, item.y, item.w, item.h)
    })
  }
}
