// Mirta hears her own glasshouse.
import { IT } from '../../../visor/comun/equipo'
import { cuando, lleva, opcion, pregunta, segun, siNo } from '../../radio/charla'
import { radioDe } from '../../radio/etapa'
import { mirta, orvek, sabel } from '../../radio/gente'
import { taller } from '../../radio/taller'

/**
 * Each line is given twice, English first and Spanish second, so a change of sense has to be made
 * in both. What is said about the ways must agree with LUGARES: mines lie in the western lanes,
 * and the beams hang at 1.2, to be crawled under, or at 0.35, to be stepped over. In Sabel's
 * advice the mines come before the beams, and the second part opens with "And", so it leans on the
 * first. The first part has a siNo and thus a line with or without the detector; the second has
 * none, so it offers nothing for someone with neither goggles nor cigarettes.
 */
export const radio = radioDe('vivero', {
  llama: {
    quien: 'mirta',
    charla: [
      mirta("I hear dripping. You're in my glasshouse.", 'Oigo gotas. Estás en mi vivero.'),
      mirta(
        'The green door leads to the tower. A gun watches it.',
        'La puerta verde lleva a la torre. La vigila un arma.',
      ),
      mirta(
        'Go round: west through the cold store, or east past the beams.',
        'Da la vuelta: al oeste, la cámara fría; al este, los rayos.',
      ),
      mirta("And don't step on the beds.", 'Y no pises los canteros.'),
      orvek('There are mines between the beds.', 'Entre los canteros hay minas.'),
      mirta("Then don't step there, either.", 'Entonces ahí tampoco.'),
    ],
    // The call hangs on time alone, a wait of 6, and on no zone or flag. He may be in the porch or
    // well past it by then, so its words have to fit wherever he stands. Pass sonar on without
    // calling it: with brackets it would run at once, and esperar would get only its result.
    cuando: (l, sonar) => l.esperar(6, sonar),
  },
  contestan: {
    mirta: [
      mirta('How do they look? The plants, not the soldiers.', '¿Cómo están? Las plantas, no los soldados.'),
      orvek('Green.', 'Verdes.'),
      pregunta(
        opcion(
          'Which way now?',
          '¿Por dónde sigo?',
          mirta(
            'The way out is straight ahead, under a gun. So: not straight ahead.',
            'La salida está de frente, bajo un arma. O sea: de frente, no.',
          ),
          mirta(
            'Go west, between the beds and through the cold store. Or east, past the beams.',
            'Ve por el oeste, entre los canteros y la cámara fría. O por el este, entre los rayos.',
          ),
        ),
        opcion(
          'Tell me about a jar.',
          'Cuéntame de un frasco.',
          mirta(
            "Number 230 smells of rain. Nobody knows what it's good for.",
            'El 230 huele a lluvia. Nadie sabe para qué sirve.',
          ),
          orvek('For smelling of rain.', 'Para oler a lluvia.'),
          mirta("I'll write that in.", 'Eso lo anoto.'),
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
            "The detector shows which way each mine faces. Crawl up from behind, and it's yours.",
            'El detector muestra adónde mira cada mina. Llega a rastras por detrás y es tuya.',
          ),
        ),
        siNo(
          sabel(
            "There's a mine detector in the porch. Take it before you need it.",
            'Hay un detector de minas en la entrada. Llévalo antes de necesitarlo.',
          ),
        ),
      ),
      segun(
        cuando(
          lleva(IT.THERMG),
          sabel(
            'And the thermal goggles show the beams. Crawl under some, step over others.',
            'Y los lentes térmicos muestran los rayos. Unos se pasan a rastras; otros, por arriba.',
          ),
        ),
        cuando(
          lleva(IT.CIGS),
          sabel(
            "And cigarette smoke shows the beams. It's the only good it does.",
            'Y el humo muestra los rayos. Es lo único bueno que hacen esos cigarros.',
          ),
        ),
      ),
    ),
  },
})
