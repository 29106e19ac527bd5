// Before the foreman. Mirta knew him when he still brought her cuttings.
import { IT } from '../../../visor/comun/equipo'
import { cuando, lleva, opcion, pregunta, segun, siNo } from '../../radio/charla'
import { bandera, radioDe } from '../../radio/etapa'
import { mirta, orvek, sabel } from '../../radio/gente'
import { taller } from '../../radio/taller'

/**
 * What is said here hangs on flags set elsewhere, and their names have to match.
 * cima.odrel.odrelVencido is stage, part and flag: odrel.ts sets it at both endings, and from then
 * on Mirta's call is no longer due. torre.libro.tomado is also what makes the script tell Odrel to
 * listen, so her advice to read to him comes when he would hear it; without the ledger she tells
 * Orvek not to leave without it. In each segun, siNo is the answer for when the cuando before it
 * doesn't hold.
 */
export const radio = radioDe('cima', {
  llama: {
    quien: 'mirta',
    charla: [
      mirta("I hear the tank. So you've found Odrel.", 'Se oye el tanque. Entonces encontraste a Odrel.'),
      orvek('With his hands on the levers.', 'Con las manos en las palancas.'),
      mirta(
        'He fights with the whole works. But you greased the four wheels on the wall.',
        'Pelea con toda la planta. Pero las cuatro ruedas de la pared las engrasaste tú.',
      ),
    ],
    // esperar gets sonar itself and not its result, so that the call rings when the wait of 4 is
    // over, and not while the script is being put together.
    cuando: (l, sonar) => l.esperar(4, sonar),
    hasta: bandera('cima.odrel.odrelVencido'),
  },
  contestan: {
    mirta: [
      mirta("I'm here.", 'Aquí estoy.'),
      pregunta(
        opcion(
          'How do I stop him?',
          '¿Cómo lo detengo?',
          mirta(
            'Turn the wheel that shakes. What he sends you goes back to him.',
            'Gira la rueda que tiembla. Lo que te manda le vuelve a él.',
          ),
        ),
        opcion(
          'Who was he, before?',
          '¿Quién era, antes?',
          mirta(
            'Before the salt he brought me cuttings, wrapped in wet newspaper.',
            'Antes de la sal me traía esquejes, envueltos en diario mojado.',
          ),
          orvek('Odrel?', '¿Odrel?'),
          segun(
            cuando(
              bandera('torre.libro.tomado'),
              mirta(
                "He's in the ledger. When he's on his knees, go up to him and read it.",
                'Él sale en el libro. Cuando esté de rodillas, acércate y léeselo.',
              ),
            ),
            siNo(
              mirta(
                "He's in the ledger. Don't leave without it.",
                'Él sale en el libro. No te vayas sin el libro.',
              ),
            ),
          ),
        ),
        opcion(
          'Nothing.',
          'Nada.',
          mirta('Come back, Orvek. Book or no book.', 'Vuelve, Orvek. Con libro o sin libro.'),
        ),
      ),
    ],
    sabel: taller(
      'cima',
      segun(
        cuando(
          lleva(IT.RATION),
          sabel(
            'Keep a ration in your hand. It picks you up when you fall.',
            'Lleva una ración en la mano. Te levanta si caes.',
          ),
        ),
        siNo(
          sabel(
            'No tools tonight. You need your hands for the wheels.',
            'Hoy nada de herramientas. Las manos, para las ruedas.',
          ),
        ),
      ),
    ),
  },
})
