// What nobody needs while the page starts waits until the loading screen has gone: sights, the end of the game. Where
// there is no such screen nothing waits.

import { alOcio } from './ocio'

let abrir = (): void => {}
const puerta =
  typeof document !== 'undefined' && document.querySelector?.('#pantalla-carga')
    ? new Promise<void>(si => {
        abrir = si
      })
    : Promise.resolve()

/** Resolves once the player has something to look at. */
export const trasCarga = (): Promise<void> => puerta

/** Whoever waits begins with the next quiet moment. */
export const terminoCarga = (): void => alOcio(abrir, 1000)
