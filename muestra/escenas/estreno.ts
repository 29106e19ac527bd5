// Shows scenes to whoever enters a stage for the first time: the files, and the story's word for them.
import type { Aporte } from '../escenarios/aporte'
import { type Escena, filmar } from './pelicula'

/** A stage's scenes at its first entry, one after the other. */
export const estreno = (...escenas: Escena[]): Aporte => ({
  nombre: 'escenas',
  archivos: p => {
    for (const e of escenas) filmar(p, e)
  },
  guion: l => l.estreno(escenas.map(e => e.numero)),
})
