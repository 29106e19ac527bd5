// Which screens have a panel: one file a group says what it reads of its screens and registers their panels.
import type { VRPaneles } from '../vr_paneles'
import { conectarCarga } from './carga'
import { type ConCendral, conectarCendral } from './cendral'
import { type ConGameOver, conectarGameOver } from './gameover'
import { type ConHud, conectarAviso, conectarHud, conectarVelos } from './hud'
import { type ConInventario, conectarInventario } from './inventario'
import { type ConMovie, conectarMovie } from './movie'
import { type ConNivel, conectarAscensor, conectarCreditos } from './nivel'
import { type ConPartida, conectarPartida } from './partida'
import { type ConPelea, conectarPelea } from './pelea'
import { type ConRango, conectarRango } from './rango'
import { type ConTitulo, conectarTitulo } from './titulo'
import { type ConVocast, conectarVocast } from './vocast'
import { type ConVoz, conectarVoz } from './voz'

/** The page's screens. Whatever is missing has no panel. */
export interface Pantallas
  extends ConTitulo,
    ConPartida,
    ConNivel,
    ConGameOver,
    ConVocast,
    ConCendral,
    ConInventario,
    ConPelea,
    ConHud {}

/** Screens that stand in front of all others. */
export interface PantallasFinales extends ConMovie, ConRango, ConVoz {}

/** Of panels with the same priority the earlier one wins. */
const CONEXIONES: readonly ((vr: VRPaneles, s: Pantallas) => void)[] = [
  conectarTitulo,
  conectarPartida,
  conectarAscensor,
  conectarCreditos,
  conectarCarga,
  conectarGameOver,
  conectarVocast,
  conectarCendral,
  conectarInventario,
  conectarPelea,
  conectarHud,
  conectarAviso,
  conectarVelos,
]
const FINALES: readonly ((vr: VRPaneles, s: PantallasFinales) => void)[] = [
  conectarMovie,
  conectarRango,
  conectarVoz,
]

export function conectar(vr: VRPaneles, s: Pantallas): void {
  const dom = typeof document === 'undefined' ? null : document
  const todas = { dom, ...s }
  for (const f of CONEXIONES) f(vr, todas)
}

export function conectarFinal(vr: VRPaneles, s: PantallasFinales): void {
  for (const f of FINALES) f(vr, s)
}
