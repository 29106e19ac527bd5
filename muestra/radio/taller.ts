// Sabel answers alike all night: she writes the record, she knows her tools, and she has work to do.
import type { AREAS } from '../textos'
import { alAzar, type Charla, guarda, opcion, pregunta } from './charla'
import { sabel } from './gente'

/** `consejo`: what she says in this stage about the things that he carries. */
export const taller = (st: keyof typeof AREAS, ...consejo: Charla): Charla => [
  alAzar(
    [sabel('Workshop.', 'Taller.')],
    [sabel("Sabel. I'm listening, my hands aren't.", 'Sabel. Yo escucho; mis manos, no.')],
    [sabel('Go on. The lamp is hot and the pen is wet.', 'Dime. La lámpara arde y la pluma moja.')],
  ),
  pregunta(
    opcion(
      'Write the night down.',
      'Anota la noche.',
      guarda(st),
      alAzar(
        [sabel("It's in the book. Off you go.", 'Está en el cuaderno. Anda.')],
        [sabel('Noted. Try to make the next page shorter.', 'Anotado. Que la próxima página sea más corta.')],
      ),
    ),
    opcion('About my tools.', 'Sobre las herramientas.', ...consejo),
    opcion(
      'Nothing. Just testing.',
      'Nada. Probaba.',
      sabel('It works. I built it.', 'Funciona. La hice yo.'),
    ),
  ),
]
