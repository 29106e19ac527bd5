// Sabel sees the road from her workshop. She tells what the salt is good for.
import { cuando, opcion, pregunta, segun, siNo } from '../../radio/charla'
import { bandera, radioDe } from '../../radio/etapa'
import { mirta, orvek, sabel } from '../../radio/gente'
import { taller } from '../../radio/taller'

/**
 * Set outside this stage and only read here; it picks Sabel's first line.
 */
const hablado = bandera('cima.odrel.odrelHablado')

/**
 * In the call only the opening depends on the flag: if Odrel has talked, she quotes him, otherwise
 * she has seen the dust herself. Both versions mention two trucks, since Orvek's answer and her
 * advice follow either one unchanged. Each text comes in English first, then in Spanish, and an
 * option's label does the same before its replies. Mirta's question follows her greeting, and its
 * three options lead to one, three and one lines. Sabel's hints match the piles in `caravana.ts`,
 * where the one he stands at decides which number is thrown.
 */
export const radio = radioDe('camino', {
  llama: {
    quien: 'sabel',
    charla: [
      segun(
        cuando(
          hablado,
          sabel(
            'Odrel called me. Odrel! He says two trucks are after you.',
            'Me llamó Odrel. ¡Odrel! Dice que te siguen dos camiones.',
          ),
        ),
        siNo(sabel('I see dust behind you. Two trucks.', 'Veo polvo detrás de ti. Dos camiones.')),
      ),
      orvek('All I have is salt.', 'Solo tengo sal.'),
      sabel(
        'Drop it under their wheels while they aim. And when one hoots, get away from the tailgate.',
        'Tírasela a las ruedas mientras apuntan. Y si tocan bocina, aléjate del borde.',
      ),
    ],
    // `sonar` is handed on as the callback, so the call rings after a second. On the first visit
    // the chase waits three seconds after the film, later only one.
    cuando: (l, sonar) => l.esperar(1, sonar),
  },
  contestan: {
    mirta: [
      mirta('I can see your dust from here.', 'Desde aquí se ve tu polvo.'),
      pregunta(
        opcion(
          'How do I shake them off?',
          '¿Cómo me los saco de encima?',
          mirta(
            'The company owns the road, but only as far as the valley. Hold out until you are there.',
            'El camino es de la compañía, pero solo hasta el valle. Aguanta hasta ahí.',
          ),
        ),
        opcion(
          'How are the jars?',
          '¿Cómo van los frascos?',
          mirta("You tell me. You're with them.", 'Dímelo tú, que estás con ellos.'),
          orvek('They rattle.', 'Tintinean.'),
          mirta("Then they're alive.", 'Entonces están vivos.'),
        ),
        opcion('Nothing.', 'Nada.', mirta('Then look behind you.', 'Entonces mira atrás.')),
      ),
    ],
    sabel: taller(
      'camino',
      sabel(
        'Stand by the pile with a truck behind it. A sack under its wheels, and it skids.',
        'Ponte en la pila que tenga un camión detrás. Una bolsa bajo las ruedas, y patina.',
      ),
      sabel(
        'A red light on you means a rifle. Step aside at the last moment.',
        'Una luz roja sobre ti es un fusil. Hazte a un lado en el último momento.',
      ),
    ),
  },
})
