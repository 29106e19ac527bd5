// Whoever has got past the ponds doesn't cross them again: he goes on before the old drain, or in the dark corner beyond
// the pump house. In both nobody finds him, however long he waits.
import { no } from '../../guion/libreto'
import { RUMBO } from '../../mundo/escenario'
import { guardarEn } from '../../partida/punto'
import type { Aporte } from '../aporte'
import { LLEGADAS } from '../llegadas'
import { SALINA } from './nombres'

/** His feet. */
export const RINCON = [28.4, 0, -21] as const

export const punto: Aporte = {
  nombre: 'punto',
  guion: l => {
    const oeste = l.lugar('SAL_FRENTE_O', -24, 2, -0.5, 2, -12, -9)
    const este = l.lugar('SAL_FRENTE_E', 2, 30.4, -0.5, 2, -12, -9)
    // In the middle of a hunt nothing is saved.
    const acosado = l.bandera('radio.acosado')
    for (const [zona, pie, rumbo] of [
      [SALINA.zonas.boca, LLEGADAS.salinaDesague.p, RUMBO.norte],
      [oeste, LLEGADAS.salinaDesague.p, RUMBO.norte],
      [este, RINCON, RUMBO.oeste],
    ] as const)
      l.alEntrar(zona, () => l.si(no(acosado), () => guardarEn(l, pie, rumbo)))
  },
}
