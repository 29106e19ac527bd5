// What the player holds, and the menus to choose it: one panel for items, one for weapons, in the corners below the
// gaze.
import { PAD } from '../../comun/equipo'
import type { Boton, Recorte } from '../tipos'
import type { VRPaneles } from '../vr_paneles'
import { type FuenteRotulos, ponerRotulos } from './rotulos'

export interface InventarioCasco extends FuenteRotulos {
  readonly cv: HTMLCanvasElement | null
  /** Pixels of the canvas for a unit of the layout, and the boxes of item and weapon in those units. */
  readonly k: number
  readonly base: readonly [item: readonly number[], arma: readonly number[]]
  /** The boxes stand above, and their menus open downwards. */
  readonly abreAbajo: boolean
  /** The open menu; −1 none. */
  readonly menu: number
  /** Rises with each picture. */
  readonly version: number
  /** Set by the panels: they show what floats over the stage, so that the canvas holds boxes and menus alone. */
  aparte: (() => boolean) | null
  casillaEn(x: number, y: number): number
  tocarVR(x: number, y: number): unknown
  botonVR(bit: number, abajo: boolean): void
}
export interface ConInventario {
  inventario?: InventarioCasco | null
}

const PAD_DE: Readonly<Partial<Record<Boton, number>>> = {
  circulo: PAD.CIR,
  cruz: PAD.CRU,
  triangulo: PAD.TRI,
  cuadrado: PAD.CUA,
  arriba: PAD.ARRIBA,
  abajo: PAD.ABAJO,
  izq: PAD.IZQ,
  der: PAD.DER,
  L1: PAD.L1,
  L2: PAD.L2,
  R1: PAD.R1,
  R2: PAD.R2,
  start: PAD.START,
}

/** Logical pixels: a box alone, and its open menu. */
const CAJA = { w: 72, h: 48 } as const
const MENU = { w: 300, h: 206 } as const
/** An open menu takes the place of these. */
const TAPA = ['hud', 'aviso']

const LADOS = [
  { k: 0, id: 'items', tipo: 'izq' },
  { k: 1, id: 'armas', tipo: 'der' },
] as const

function agregarEsquina(vr: VRPaneles, inv: InventarioCasco, { k, id, tipo }: (typeof LADOS)[number]): void {
  const corte = { x: 0, y: 0, w: 0, h: 0, lw: 0, lh: 0, e: 1, x0: 0, y0: 0 } satisfies Recorte
  const abierto = () => inv.menu === k

  vr.agregar({
    id,
    tipo,
    prio: 60,
    esquina: `${inv.abreAbajo ? 'arriba' : 'abajo'}-${tipo}`,
    escucha: ['L2', 'R2', 'L1', 'R1'],
    visible: () => inv.listo && inv.visible,
    captura: abierto,
    tapa: () => (abierto() ? TAPA : null),
    lienzo: () => inv.cv,
    recorte() {
      const [bx, by] = inv.base[k]
      if (!(inv.k > 0) || bx === undefined || by === undefined) return null
      const { w, h } = abierto() ? MENU : CAJA
      corte.x0 = abierto() && k === 1 ? bx + 60 - w : bx - 12
      corte.y0 = inv.abreAbajo ? by - 6 : abierto() ? by + 36 - h : by - 12
      corte.x = corte.x0 * inv.k
      corte.y = corte.y0 * inv.k
      corte.w = w * inv.k
      corte.h = h * inv.k
      corte.lw = w
      corte.lh = h
      return corte
    },
    firma: () => inv.version,
    entrada: {
      boton(n, abajo) {
        const bit = PAD_DE[n]
        if (bit) inv.botonVR(bit, abajo)
      },
      // Beside its cells the ray goes through, and the trigger fires.
      acepta: (x, y) => abierto() && inv.casillaEn(corte.x0 + x, corte.y0 + y) >= 0,
      tocar: (x, y) => inv.tocarVR(corte.x0 + x, corte.y0 + y),
    },
  })
}

export function conectarInventario(vr: VRPaneles, { inventario: inv }: ConInventario): void {
  if (!inv || vr.panel('items')) return
  inv.aparte = () => vr.activo
  for (const l of LADOS) agregarEsquina(vr, inv, l)
  ponerRotulos(vr, inv)
}
