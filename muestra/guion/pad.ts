// Recorded pads: what somebody pressed, tick by tick, written out as the game plays it back.
import { hex4, strcode } from '../../visor/comun/hash'
import type { Paquete } from '../paquete'

/** Buttons held together, and for how many ticks of 1/30 s. */
export type PasoPad = readonly [botones: number, ticks: number]

/** A slow turn of the head: one tick in `cada` presses the direction, the others only hold the view. */
export const despacio = (vista: number, hacia: number, cada: number, veces: number): PasoPad[] =>
  Array.from({ length: veces }, (): PasoPad[] => [
    [vista | hacia, 1],
    [vista, cada - 1],
  ]).flat()

export function escribirPad(p: Paquete, st: string, nombre: string, pasos: readonly PasoPad[]): void {
  p.json(`guion/paddemo/${st}_${hex4(strcode(nombre))}.json`, { pasos })
}
