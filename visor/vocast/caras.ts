// The two portraits: who they show, their mouths and eyes, and how they open and close.
import type { Cara, ImagenesCara } from './llamada'
import type { Vocast } from './vocast'

export interface Lado {
  /** 0 not shown, 1 simple, 2 complete, 3 static, 4 closing. */
  anim: number
  /** Whose lips move it. */
  chara: number
  /** 0 closed to 10 open, and its change in each drawn tick. */
  abre: number
  vel: number
  cara: Cara | null
  imagenes: ImagenesCara | null
}
export type Lados = readonly [izq: Lado, der: Lado]

export interface Pedido {
  activo: boolean
  chara: number
  /** 0: static. */
  code: number
  /** Ticks of cross-fade. */
  frames: number
  despertar: boolean
}
export type Pedidos = readonly [izq: Pedido, der: Pedido]

const ladoNuevo = (): Lado => ({ anim: 0, chara: 0, abre: 0, vel: 0, cara: null, imagenes: null })
export const ladosNuevos = (): Lados => [ladoNuevo(), ladoNuevo()]

const pedidoNuevo = (): Pedido => ({ activo: false, chara: 0, code: 0, frames: 0, despertar: false })
export const pedidosNuevos = (): Pedidos => [pedidoNuevo(), pedidoNuevo()]

export function pedirCara(
  v: Vocast,
  lado: 0 | 1,
  chara: number,
  code: number,
  frames: number,
  despertar: boolean,
): void {
  Object.assign(v.pedidos[lado], { activo: true, chara, code, frames, despertar })
}

export function caras(v: Vocast, _x: CanvasRenderingContext2D): void {
  for (const p of v.pedidos) {
    if (!p.activo || !v.cs.llamada?.datos) continue
    p.activo = false
    if (p.despertar) v.despertarTarea()
  }
}

export function abrirCaras(v: Vocast, vel: number): void {
  v.cs.listas = true
  for (const l of v.cs.lados) l.vel = vel
}

export function cerrarCaras(v: Vocast, _anim: boolean): void {
  for (const l of v.cs.lados) l.abre = 0
}

export function carasCerradas(v: Vocast): boolean {
  return v.cs.lados.every(l => l.abre === 0)
}
