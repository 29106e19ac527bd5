// Life, weapons and items stand twice: in the scripts' link words and in the inventory. This keeps both equal.
import { VIDA_LLENA } from '../comun/equipo'
import { numero } from '../comun/leer'
import { limitar } from '../comun/unidades'
import { type ImagenVars, VarsZSL } from '../vocast_zsl'
import { L_BYTES, LV, VAR } from './constantes'
import type { Partida } from './partida'
import { palabra, ponerPalabra } from './punto'

/** What the session reads and writes of the inventory. */
export interface InventarioPartida {
  /** The rules of a stage; null between two stages. */
  juego: object | null
  vidaMax: number
  getVida(): number
  setVida(v: number): void
  resfriado: boolean
  arma: number
  item: number
  armas: number[]
  armasMax: number[]
  items: number[]
  itemsMax: number[]
  ambiente: number
  teskEstado: number
  teskTemp: number
  teskMax: number
  teskMin: number
  congeladas: boolean
  racionTemp: number
  calvedin: number
  usoRaciones: number
  postura(): number
  dificultad: number
  nivelHistoria: number
  /** Item menu, weapon menu. */
  lados: readonly { ultimo: number }[]
  bomba: number
}

interface Enlace {
  palabra: number
  /** `w`: the word as it is. */
  leer(i: InventarioPartida, w: number): number
  poner(i: InventarioPartida, v: number): void
}

type Numerico = {
  [K in keyof InventarioPartida]: InventarioPartida[K] extends number ? K : never
}[keyof InventarioPartida]

/** `sinValor` stands for a word of 0. */
const campo = (palabra: number, clave: Numerico, sinValor = 0): Enlace => ({
  palabra,
  leer: i => i[clave],
  poner: (i, v) => {
    i[clave] = v || sinValor
  },
})
const cuenta = (palabra: number, lista: 'armas' | 'armasMax' | 'items' | 'itemsMax', k: number): Enlace => ({
  palabra: palabra + k,
  leer: i => i[lista][k] ?? 0,
  poner: (i, v) => {
    i[lista][k] = v
  },
})
const cuantos = (n: number) => Array.from({ length: n }, (_, k) => k)

const TESK_MAX = 9000

/** Whole points; whoever lives has one. */
const enteras = (vida: number) => (vida > 0 ? Math.max(1, Math.round(vida)) : vida)

/** In this order: setting the life clamps it to its maximum. */
export const ENLACE: readonly Enlace[] = [
  campo(LV.VitalityMax, 'vidaMax'),
  {
    palabra: LV.Vitality,
    // Between two stages nobody knows his life but the word.
    leer: (i, w) => (i.juego ? enteras(i.getVida()) : w),
    poner: (i, v) => i.setVida(v),
  },
  {
    palabra: LV.StatusEvent,
    leer: (i, w) => (w & ~1) | (i.resfriado ? 1 : 0),
    poner: (i, v) => {
      i.resfriado = (v & 1) !== 0
    },
  },
  campo(LV.Weapon, 'arma'),
  campo(LV.Item, 'item'),
  ...cuantos(10).flatMap(k => [cuenta(LV.Weapons, 'armas', k), cuenta(LV.WeaponsMax, 'armasMax', k)]),
  ...cuantos(24).map(k => cuenta(LV.Items, 'items', k)),
  ...cuantos(3).map(k => cuenta(LV.ItemsMax, 'itemsMax', k)),
  campo(LV.EnvironTemp, 'ambiente'),
  campo(LV.ShapeKeyState, 'teskEstado'),
  campo(LV.ShapeKeyTemp, 'teskTemp'),
  campo(LV.ShapeKeyTemp + 1, 'teskMax', TESK_MAX),
  campo(LV.ShapeKeyTemp + 2, 'teskMin', -TESK_MAX),
  {
    palabra: LV.FrozenItemsState,
    leer: i => (i.congeladas ? 1 : 0),
    poner: (i, v) => {
      i.congeladas = v !== 0
    },
  },
  campo(LV.FrozenItemsTemp, 'racionTemp'),
  campo(LV.TranquilizerTimer, 'calvedin'),
  campo(LV.RationUseCount, 'usoRaciones'),
  { palabra: LV.PlayerStance, leer: i => i.postura(), poner() {} },
]

const NIVEL_MAX = 9

/** What he has: the one thing that a stage without a campaign notes of him. */
const LLEVA = [
  LV.Weapon,
  LV.Item,
  ...cuantos(10).map(k => LV.Weapons + k),
  ...cuantos(24).map(k => LV.Items + k),
]

/** A record without his life, such as the radio's own: he gets what a campaign begins with, into the save point too. */
export function completar(p: Partida, inicio: ImagenVars | null): void {
  const v = new VarsZSL()
  v.cargar(inicio)
  if (palabra(v.l, LV.VitalityMax) <= 0)
    for (const i of [LV.Vitality, LV.VitalityMax]) ponerPalabra(v.l, i, VIDA_LLENA)
  const sabe = LLEVA.some(i => p.getL(i) !== 0)
  for (let i = LV.Vitality; i < LV.EnvironTemp; i++) {
    if (sabe && LLEVA.includes(i)) continue
    p.setL(i, palabra(v.l, i))
    ponerPalabra(p.punto.l, i, palabra(v.l, i))
  }
}

/** The session wins. */
export function aplicarInventario(p: Partida, inv: InventarioPartida | null): void {
  if (!inv) return
  p.inventario = inv
  inv.dificultad = limitar(p.dificultad, 0, 4)
  const nivel = p.vars.get(VAR.nivelHistoria)
  if (nivel > 0) inv.nivelHistoria = Math.min(nivel, NIVEL_MAX)
  for (const e of ENLACE) e.poner(inv, p.getL(e.palabra))
  p._sombra ??= new Int16Array(L_BYTES / 2)
  for (const e of ENLACE) p._sombra[e.palabra] = p.getL(e.palabra)
  const [items, armas] = inv.lados
  if (inv.item >= 0 && items) items.ultimo = inv.item
  if (inv.arma >= 0 && armas) armas.ultimo = inv.arma
  const bomba = numero(p.visor.bomba, -1)
  if (bomba >= 0) inv.bomba = bomba
}

/** A word that a script or a load has changed goes to the inventory; else the inventory's value becomes the word. */
export function sincronizar(p: Partida): void {
  const { inventario: inv, _sombra: sombra } = p
  if (!inv) return
  if (!sombra) {
    p.aplicarInventario(inv)
    return
  }
  for (const e of ENLACE) {
    const w = p.getL(e.palabra)
    if (w !== sombra[e.palabra]) {
      e.poner(inv, w)
      sombra[e.palabra] = w
      continue
    }
    const suyo = Math.trunc(e.leer(inv, w))
    if (suyo === w || !Number.isFinite(suyo)) continue
    p.setL(e.palabra, suyo)
    sombra[e.palabra] = p.getL(e.palabra)
  }
  p.visor.bomba = inv.bomba
}
