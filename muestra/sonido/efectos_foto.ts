// Effects of a photo session, by the engine's own numbers. They lie over those that every stage has.
import { COMUNES, type Efecto, efecto, son, tono } from './efectos'

export const EFECTOS_FOTO: Record<number, Efecto> = {
  ...COMUNES,
  /** A flashbulb: each shot of the way in, or her face after a long look. */
  177: efecto(
    120,
    son(['clic', 210, 'E4', 0.05], ['chispa', 150, 'E5', 0.08]),
    son(['aire', 110, 'G5', 0.25]),
  ),
  178: efecto(120, son(['clic', 200, 'C4', 0.06]), tono('kalimba', 220, '-:0.5 D5:1 A5 D6:6', 99)),
  /** A ring of rope is crossed. */
  182: efecto(110, son(['clic', 170, 'G4', 0.04]), tono('timbre', 120, 'A5:0.7 D6:3', 99)),
  /** The last ten seconds; then the spring has run down. */
  184: efecto(120, tono('pitido', 110, 'A4:0.8')),
  185: efecto(150, tono('zumbador', 110, 'D3:6')),
  186: efecto(
    150,
    tono('campana', 220, 'D5:8', 99),
    son(['corredera', 130, 'G3', 0.3], ['corredera', 120, 'E3']),
  ),
}
