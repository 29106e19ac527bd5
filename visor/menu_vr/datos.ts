// The menu's file: labels in pages. Other modules trust what has passed here.
import { entero, esNumero, lista, mapaDe, registro, texto } from '../comun/leer'
import type { Caja } from '../pantallas_vr'
import { CIFRAS, ITEMS_MIN } from './plano'

/** Neighbours up, left, down, right; −1 for none. */
export type Vecinos = readonly [number, number, number, number]

export interface DatosItem {
  /** Its place in the list. */
  i: number
  x: number
  y: number
  w: number
  h: number
  /** Its label, and the one that it shows while it is locked. */
  tex: string
  alt: string
  vec: Vecinos
  /** The cursor's place, which also answers to a finger. */
  barra: Caja
  /** Ticks before it opens with the menu. */
  delay: number
  /** The page that it leads to; negative for none. */
  page: number
  /** Which label of the next page it turns into, counted from that page's first; −1 for none. */
  morph: number
  /** Above 0 a choice, below 0 saving, 0 a way to another page or a plain label. */
  proc: number
  /** 0 or more: it has times to show. */
  rec: number
  /** A label that goes with it; 0 for none. */
  link: number
  /** Drawn as light. */
  semi: boolean
  /** The progress that unlocks it. */
  abre: number
}

export interface Pagina {
  primero: number
  n: number
  /** Where the cursor begins. */
  cursor: number
  /** Where one goes back to; −1 on the top page. */
  padre: number
}

export interface DatosMenu {
  items: readonly DatosItem[]
  paginas: readonly Pagina[]
  /** Labels that the pack has. */
  texturas: ReadonlySet<string>
}

/** Far more than a frame needs. */
const LEJOS = 4096

const lugar = (v: unknown): number => entero(v, 0, -LEJOS, LEJOS)

/** Three and one: a tuple of four whatever stands there. */
function cuatro(v: unknown, leer: (x: unknown) => number): [number, number, number, number] {
  const [a, b, c, d] = lista(v)
  return [leer(a), leer(b), leer(c), leer(d)]
}

/** Throws when it isn't a menu: a menu with half of its pages would strand the player. */
export function leerMenu(v: unknown): DatosMenu {
  const raiz = registro(v)
  const crudos = lista(raiz.items).slice(0, LEJOS)
  if (crudos.length < ITEMS_MIN) throw new Error(`${crudos.length} items, at least ${ITEMS_MIN} needed`)
  const indice = (x: unknown) => entero(x, -1, -1, crudos.length - 1)
  const cuantas = lista(raiz.paginas).length
  const items = crudos.map((crudo, i): DatosItem => {
    const d = registro(crudo)
    return {
      i,
      x: lugar(d.x),
      y: lugar(d.y),
      w: lugar(d.w),
      h: lugar(d.h),
      tex: texto(d.tex),
      alt: texto(d.alt),
      vec: cuatro(d.vec, indice),
      barra: cuatro(d.barra, lugar),
      delay: entero(d.delay, 0, 0, LEJOS),
      page: entero(d.page, -1, -1, cuantas - 1),
      morph: indice(d.morph),
      proc: lugar(d.proc),
      rec: entero(d.rec, -1, -1, LEJOS),
      link: Math.max(0, indice(d.link)),
      semi: d.semi === true,
      abre: entero(d.abre, 0, 0, LEJOS),
    }
  })
  const paginas = lista(raiz.paginas).map((crudo, n): Pagina => {
    const { primero, n: largo, cursor, padre } = registro(crudo)
    if (
      !esNumero(primero, 0, CIFRAS.desde) ||
      !esNumero(largo, 1, items.length - primero) ||
      !esNumero(cursor, primero, primero + largo - 1)
    )
      throw new Error(`page ${n} lies outside the items`)
    return { primero, n: largo, cursor, padre: entero(padre, -1, -1, cuantas - 1) }
  })
  if (!paginas.length) throw new Error('no pages')
  return { items, paginas, texturas: new Set(mapaDe(raiz.texturas, () => true).keys()) }
}
