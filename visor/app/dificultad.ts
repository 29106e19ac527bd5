// How hard the game is: as the session says, or as chosen in the options when a stage is played by itself.
import { GUARDADA } from '../comun/guardadas'
import { E } from './estado'

let elegida = GUARDADA.dificultad.leer()

export function elegirDificultad(d: number): void {
  elegida = d
}

/** 0 very easy to 4 extreme. */
export const dificultad = (): number => E.partida?.dificultad ?? elegida
