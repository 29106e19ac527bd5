// Odrel breaks in: he knows who is on his stairs.
import { WP } from '../../../visor/comun/equipo'
import { cuando, llevaArma, opcion, pregunta, segun, siNo } from '../../radio/charla'
import { bandera, radioDe } from '../../radio/etapa'
import { mirta, odrel, orvek, sabel } from '../../radio/gente'
import { taller } from '../../radio/taller'

/**
 * Holds the tower's radio talk: a call in which Odrel breaks in by himself, and what two others
 * answer when they are called. His call waits for `cuando` and is dropped once the flag in `hasta`
 * is set. Mirta opens with one remark and then offers three questions, each with its own lines.
 * Sabel's advice goes by the launcher he carries, and `siNo` has the line for carrying neither.
 * Each spoken line is a pair, English first and Spanish second, and the questions keep that order
 * too.
 */
export const radio = radioDe('torre', {
  llama: {
    quien: 'odrel',
    irrumpe: true,
    charla: [
      odrel(
        'I know that step. Eleven years I heard it on my stairs.',
        'Conozco ese paso. Once años lo oí en mi escalera.',
      ),
      orvek('You never swept them, Odrel.', 'Nunca la barriste, Odrel.'),
      odrel(
        "Go home, Orvek. I'll tell the soldiers it was a fox.",
        'Vete a casa, Orvek. A los soldados les digo que era un zorro.',
      ),
      orvek('Foxes have no use for books.', 'A los zorros no les sirven los libros.'),
      odrel(
        "The ledger? It's up on the top floor. I'd better read it first.",
        '¿El libro? Está arriba de todo. Mejor lo leo yo antes.',
      ),
    ],
    // Nothing rings here yet: `sonar` is handed on to `l.esperar`, so the call comes after a wait
    // of 5 and not at the moment the wait is set up. Calling `sonar` directly would let Odrel
    // break in at once; without passing it on, this condition would never start his call.
    cuando: (l, sonar) => l.esperar(5, sonar),
    // Once beaten he has nothing to say about steps.
    hasta: bandera('cima.odrel.odrelVencido'),
  },
  contestan: {
    mirta: [
      mirta("You're whispering. So you're in the tower.", 'Susurras. Entonces estás en la torre.'),
      pregunta(
        opcion(
          'Where is the archive?',
          '¿Dónde está el archivo?',
          mirta(
            'On the top floor. There are stairs, with soldiers on them.',
            'Arriba de todo. Hay una escalera, con soldados.',
          ),
          mirta(
            "There's a lift, but they hear it. And there's a hatch to the pipes outside.",
            'Hay un ascensor, pero lo oyen. Y hay una escotilla a los caños de afuera.',
          ),
          orvek('And no soldiers there?', '¿Y ahí no hay soldados?'),
          mirta('They have more sense.', 'Son más sensatos.'),
        ),
        opcion(
          'Tell me about a jar.',
          'Cuéntame de un frasco.',
          mirta(
            'Number 1 is wheat. Every thief begins with number 1.',
            'El 1 es trigo. Todo ladrón empieza por el 1.',
          ),
          orvek('And the ledger?', '¿Y el libro?'),
          mirta("It begins in my mother's handwriting.", 'Empieza con la letra de mi madre.'),
        ),
        opcion('Nothing.', 'Nada.', mirta("Then don't look down.", 'Entonces no mires abajo.')),
      ),
    ],
    sabel: taller(
      'torre',
      segun(
        cuando(
          llevaArma(WP.HARPOOL),
          sabel(
            'That launcher finds its man by itself. You just point it.',
            'Ese lanzador encuentra solo a su hombre. Tú apunta.',
          ),
        ),
        cuando(
          llevaArma(WP.WENDREL),
          sabel(
            'While you steer that rocket, nobody looks after you. Stand in a corner.',
            'Mientras guías ese cohete, a ti no te cuida nadie. Ponte en un rincón.',
          ),
        ),
        siNo(
          sabel(
            "There's a launcher on each floor above you. Just don't fire it in the archive.",
            'En cada piso de arriba hay un lanzador. Pero no dispares en el archivo.',
          ),
        ),
      ),
    ),
  },
})
