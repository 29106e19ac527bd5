// Odrel breaks in: he knows who is on his stairs.
import { WP } from '../../../visor/comun/equipo'
import { no } from '../../guion/libreto'
import { cuando, llevaArma, opcion, pregunta, segun, siNo } from '../../radio/charla'
import { radioDe } from '../../radio/etapa'
import { mirta, odrel, orvek, sabel } from '../../radio/gente'
import { taller } from '../../radio/taller'

export const radio = radioDe('torre', {
  llama: {
    quien: 'odrel',
    irrumpe: true,
    charla: [
      odrel(
        'I know that step. Eleven years I heard it on my stairs.',
        'Conozco ese paso. Once años lo oí en mis escaleras.',
      ),
      orvek('You never swept them, Odrel.', 'Nunca las barriste, Odrel.'),
      odrel(
        "Go home, Orvek. I'll tell the soldiers that it was a fox.",
        'Vete a casa, Orvek. Les diré a los soldados que era un zorro.',
      ),
      orvek('Foxes have no use for books.', 'A los zorros no les sirven los libros.'),
      odrel("So it's the ledger. Then I'd better read it.", 'Así que es el libro. Entonces mejor lo leo.'),
    ],
    // Once beaten he has nothing to say about steps.
    cuando: (l, sonar) => l.si(no(l.bandera('cima.odrel.odrelVencido')), () => l.esperar(5, sonar)),
  },
  contestan: {
    mirta: [
      mirta('You sound high up.', 'Suenas alto.'),
      pregunta(
        opcion(
          'Where is the archive?',
          '¿Dónde está el archivo?',
          mirta(
            'On the third floor. There are stairs, and soldiers on them.',
            'En el tercer piso. Hay escaleras, y en ellas soldados.',
          ),
          mirta(
            'There is a lift, and soldiers who hear it. And a hatch to the pipes outside.',
            'Hay un ascensor, y soldados que lo oyen. Y una escotilla a los caños de afuera.',
          ),
          orvek('And no soldiers there?', '¿Y ahí no hay soldados?'),
          mirta('They have more sense.', 'Son más sensatos.'),
        ),
        opcion(
          'Tell me of a jar.',
          'Cuéntame de un frasco.',
          mirta(
            'Number 1 is wheat. Every thief begins with number 1.',
            'El 1 es trigo. Todo ladrón empieza por el 1.',
          ),
          orvek('And the ledger?', '¿Y el libro?'),
          mirta("Begins in my mother's hand.", 'Empieza con la letra de mi madre.'),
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
            'That launcher finds its man by itself. You only have to want it.',
            'Ese lanzador encuentra a su hombre solo. Tú solo tienes que quererlo.',
          ),
        ),
        cuando(
          llevaArma(WP.WENDREL),
          sabel(
            'You steer that rocket, and meanwhile nobody steers you. Stand in a corner.',
            'A ese cohete lo guías tú, y mientras tanto a ti no te cuida nadie. Ponte en un rincón.',
          ),
        ),
        siNo(
          sabel(
            'They keep heavy things on each floor up there. I would not shoot in an archive.',
            'En cada piso de arriba guardan cosas pesadas. Yo no dispararía en un archivo.',
          ),
        ),
      ),
    ),
  },
})
