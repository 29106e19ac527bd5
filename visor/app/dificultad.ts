// How hard the game is: as the session says, or as chosen in the options when a stage is played by itself.
import { leerOpciones } from '../titulo'
import { E } from './estado'

let elegida = leerOpciones().dificultad

export function elegirDificultad(d: number): void {
  elegida = d
}

/** 0 very easy to 4 extreme. */
export const dificultad = (): number => E.partida?.dificultad ?? elegida
