// Whether the game waits.
import { E } from './estado'
import { hayMenu } from './modos'

/** A menu lies over a stage that is played. */
export const enPausa = (): boolean => E.juego !== null && hayMenu()
