// Which screens have a panel: one file a group says what it reads of its screens and registers their panels.
import type { VRPaneles } from '../vr_paneles'
import { type ConPartida, conectarPartida } from './partida'
import { type ConTitulo, conectarTitulo } from './titulo'
import { type ConVocast, conectarVocast } from './vocast'

/** The page's screens. Whatever is missing has no panel. */
export interface Pantallas extends ConTitulo, ConPartida, ConVocast {}

/** Screens that stand in front of all others. */
export type PantallasFinales = object

/** Of panels with the same priority the earlier one wins. */
const CONEXIONES: readonly ((vr: VRPaneles, s: Pantallas) => void)[] = [
  conectarTitulo,
  conectarPartida,
  conectarVocast,
]
const FINALES: readonly ((vr: VRPaneles, s: PantallasFinales) => void)[] = []

export function conectar(vr: VRPaneles, s: Pantallas): void {
  for (const f of CONEXIONES) f(vr, s)
}

export function conectarFinal(vr: VRPaneles, s: PantallasFinales): void {
  for (const f of FINALES) f(vr, s)
}
