// Mirta hears her own glasshouse.
import { IT } from '../../../visor/comun/equipo'
import { cuando, lleva, opcion, pregunta, segun, siNo } from '../../radio/charla'
import { radioDe } from '../../radio/etapa'
import { mirta, orvek, sabel } from '../../radio/gente'
import { taller } from '../../radio/taller'

export const radio = radioDe('vivero', {
  llama: {
    quien: 'mirta',
    charla: [
      mirta("I hear drops. You're in my glasshouse.", 'Oigo gotas. Estás en mi vivero.'),
      orvek("It's warm. Something flowers.", 'Hace calor. Algo florece.'),
      mirta("Don't step on the beds.", 'No pises los canteros.'),
      orvek('There are mines between the beds.', 'Entre los canteros hay minas.'),
      mirta("Then don't step there, either.", 'Entonces ahí tampoco.'),
    ],
    cuando: (l, sonar) => l.esperar(6, sonar),
  },
  contestan: {
    mirta: [
      mirta('How do they look? The plants, not the soldiers.', '¿Cómo se ven? Las plantas, no los soldados.'),
      orvek('Green.', 'Verdes.'),
      pregunta(
        opcion(
          'Which way on?',
          '¿Por dónde sigo?',
          mirta(
            'The way out is straight ahead, under a gun. So: not straight ahead.',
            'La salida está derecho, debajo de un arma. O sea: derecho, no.',
          ),
          mirta(
            'West between the beds and through the cold store, or east along the beams.',
            'Al oeste, entre los canteros y por la cámara fría. O al este, junto a los rayos.',
          ),
        ),
        opcion(
          'Tell me of a jar.',
          'Cuéntame de un frasco.',
          mirta(
            "Number 230 smells of rain. Nobody knows what it's good for.",
            'El 230 huele a lluvia. Nadie sabe para qué sirve.',
          ),
          orvek('For smelling of rain.', 'Para oler a lluvia.'),
          mirta("I'll write that in.", 'Eso lo voy a anotar.'),
        ),
        opcion(
          'Nothing.',
          'Nada.',
          mirta('Then water something on your way.', 'Entonces riega algo al pasar.'),
        ),
      ),
    ],
    sabel: taller(
      'vivero',
      segun(
        cuando(
          lleva(IT.MINED),
          sabel(
            'The detector draws where each mine looks. Crawl up from behind, and it is yours.',
            'El detector dibuja adónde mira cada mina. Repta por detrás y es tuya.',
          ),
        ),
        siNo(
          sabel(
            'There is a mine detector in the porch. Fetch it before you need it.',
            'Hay un detector de minas en el porche. Búscalo antes de necesitarlo.',
          ),
        ),
      ),
      segun(
        cuando(
          lleva(IT.THERMG),
          sabel(
            'And the thermal goggles show the beams. Some are for crawling, some for stepping over.',
            'Y con los lentes térmicos se ven los rayos. Unos se pasan a rastras; otros, por arriba.',
          ),
        ),
        cuando(
          lleva(IT.CIGS),
          sabel(
            'And smoke shows the beams. It is the only good that those things do.',
            'Y el humo muestra los rayos. Es lo único bueno que hacen esos cigarros.',
          ),
        ),
      ),
    ),
  },
})
