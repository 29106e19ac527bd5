// Whether the game waits.
import { enVR } from './escena_base'
import { E } from './estado'
import { hayMenu } from './modos'

/** A menu lies over a stage that is played, or the headset's player flies through it. */
export const enPausa = (): boolean =>
  E.juego !== null && ((enVR() && E.casco?.modoCamara === true) || hayMenu())
