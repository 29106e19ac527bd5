// Before the foreman. Mirta knew him when he still brought her cuttings.
import { IT } from '../../../visor/comun/equipo'
import { cuando, lleva, opcion, pregunta, segun, siNo } from '../../radio/charla'
import { bandera, radioDe } from '../../radio/etapa'
import { mirta, orvek, sabel } from '../../radio/gente'
import { taller } from '../../radio/taller'

export const radio = radioDe('cima', {
  llama: {
    quien: 'mirta',
    charla: [
      mirta('That echo is the tank. Then Odrel is there.', 'Ese eco es el tanque. Entonces ahí está Odrel.'),
      orvek('With his hands on the levers.', 'Con las manos en las palancas.'),
      mirta(
        'He fights with the plant. There are four wheels at the wall, and you greased them all.',
        'Pelea con la planta. Hay cuatro ruedas en la pared, y las engrasaste todas tú.',
      ),
    ],
    cuando: (l, sonar) => l.esperar(4, sonar),
  },
  contestan: {
    mirta: [
      mirta("I'm here.", 'Aquí estoy.'),
      pregunta(
        opcion(
          'How do I stop him?',
          '¿Cómo lo detengo?',
          mirta(
            'Turn his valves against him. What he sends at you goes back the way it came.',
            'Gira sus válvulas contra él. Lo que te manda vuelve por donde vino.',
          ),
        ),
        opcion(
          'Who was he?',
          '¿Quién era él?',
          mirta(
            'Before the salt he brought me cuttings, wrapped in wet newspaper.',
            'Antes de la sal me traía esquejes, envueltos en diario mojado.',
          ),
          orvek('Odrel?', '¿Odrel?'),
          segun(
            cuando(
              bandera('torre.libro.tomado'),
              mirta(
                'You have the ledger. He is in it. Go to him when he is on his knees, and read.',
                'Tienes el libro, y él figura. Acércate cuando esté de rodillas, y léele.',
              ),
            ),
            siNo(mirta('Talk to him, if he lets you.', 'Háblale, si te deja.')),
          ),
        ),
        opcion(
          'Nothing.',
          'Nada.',
          mirta('Come back, Orvek. With or without.', 'Vuelve, Orvek. Con o sin él.'),
        ),
      ),
    ],
    sabel: taller(
      'cima',
      segun(
        cuando(
          lleva(IT.RATION),
          sabel(
            'Keep the ration in your hand. It finds you when you fall.',
            'Lleva la ración en la mano. Te levanta si caes.',
          ),
        ),
        siNo(
          sabel(
            'Eleven years of tools, and you need your hands.',
            'Once años de herramientas, y te hacen falta las manos.',
          ),
        ),
      ),
    ),
  },
})
