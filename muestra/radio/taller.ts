// Sabel answers alike all night: she writes the record, she knows her tools, and she has work to do.
import type { AREAS } from '../textos'
import { alAzar, type Charla, guarda, opcion, pregunta } from './charla'
import { sabel } from './gente'

/** `consejo`: what she says in this stage about the things that he carries. */
export const taller = (st: keyof typeof AREAS, ...consejo: Charla): Charla => [
  alAzar(
    [sabel('Workshop.', 'Taller.')],
    [sabel("Sabel. My hands are busy. My ears aren't.", 'Sabel. Tengo ocupadas las manos, no las orejas.')],
    [sabel("Make it quick, I'm soldering.", 'Rápido, que estoy soldando.')],
  ),
  pregunta(
    opcion(
      'Save the night so far.',
      'Guarda la noche hasta aquí.',
      guarda(st),
      alAzar(
        [sabel('Right. Off you go.', 'Bien. Anda.')],
        [sabel('Try to make the next page shorter.', 'Que la próxima página sea más corta.')],
      ),
    ),
    opcion('What can I use here?', '¿Qué puedo usar aquí?', ...consejo),
    opcion(
      'Nothing. Just testing.',
      'Nada. Probaba.',
      sabel('It works. I built it.', 'Funciona. La hice yo.'),
    ),
  ),
]
