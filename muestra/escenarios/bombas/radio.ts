// Sabel calls before he touches anything: the floor that kills is told in time.
import { IT } from '../../../visor/comun/equipo'
import { no } from '../../guion/libreto'
import { cuando, lleva, opcion, pregunta, segun, siNo } from '../../radio/charla'
import { bandera, radioDe } from '../../radio/etapa'
import { mirta, orvek, sabel } from '../../radio/gente'
import { taller } from '../../radio/taller'

/**
 * Holds what is said over the radio in the pump house: one call that comes by itself, and what two
 * people answer when he calls them. Two flags of the stage tie the talk to its state; they are
 * read here and not set. One tells whether the pumps stand still and picks the lines, the other
 * bounds the opening call. What he carries, mask or card, picks lines too. The flags are found by
 * their text, so a flag renamed where it is set must be renamed here as well.
 */
const paradas = bandera('bombas.corriente.paradas')
/** He has found the switch by himself. */
const cortada = bandera('bombas.corriente.dicho_corriente')

/**
 * Mirta asks the same flag twice, for her greeting and for the way, so that both agree: while the
 * pumps run she speaks of the noise and sends him to the switch, afterwards of the silence and the
 * open door. Sabel's three hints are decided one by one. With the pumps running, the card in his
 * pocket and no mask, they are the switch, the mask in the sump and the blue door. The first has
 * no other case, so it falls away once the pumps stand still.
 */
export const radio = radioDe('bombas', {
  llama: {
    quien: 'sabel',
    charla: [
      sabel(
        'Sabel. Careful: they put current on the steel floor, down in the pit.',
        'Sabel. Cuidado: le pusieron corriente al piso de chapa, abajo en el foso.',
      ),
      orvek('My floor.', 'Mi piso.'),
      sabel(
        'The switch is upstairs, in the east, behind the window. It stays off for a minute.',
        'El interruptor está arriba, al este, detrás de la ventana. Corta por un minuto.',
      ),
      orvek('A minute is plenty.', 'Un minuto sobra.'),
      sabel('You always say that.', 'Siempre dices eso.'),
    ],
    // Gives him seven seconds before it rings. The wait gets sonar itself, not its result: called
    // here, it would ring at once. The flag below ends the matter, since a warning about the
    // switch is no use to someone who has found it. Places and times in the lines, such as the
    // minute without current, are plain text in two languages, and must be changed by hand in both
    // when the level changes.
    cuando: (l, sonar) => l.esperar(7, sonar),
    hasta: cortada,
  },
  contestan: {
    mirta: [
      segun(
        cuando(
          paradas,
          mirta(
            'The pumps have stopped. I can hear it from here.',
            'Se callaron las bombas. Se oye desde aquí.',
          ),
        ),
        siNo(mirta('I can hardly hear you. Are those the pumps?', 'Casi no te oigo. ¿Son las bombas?')),
      ),
      pregunta(
        opcion(
          'Which way now?',
          '¿Por dónde sigo?',
          segun(
            cuando(
              paradas,
              mirta(
                'The red door is open. Hurry: they hear the silence, too.',
                'La puerta roja está abierta. Apúrate: ellos también oyen el silencio.',
              ),
            ),
            siNo(
              mirta(
                'The red door, on the north side. It opens when the pumps stop.',
                'La puerta roja, al norte. Se abre cuando paran las bombas.',
              ),
              mirta(
                'You stop them down in the pit, behind the floor that bites.',
                'Se paran abajo, en el foso, detrás del piso que muerde.',
              ),
              mirta(
                'Switch it off first: upstairs, in the east, behind the window.',
                'Córtale antes la corriente: arriba, al este, detrás de la ventana.',
              ),
              orvek('Does anything here not bite?', '¿Aquí hay algo que no muerda?'),
              mirta("My plants. They're next.", 'Mis plantas. Son lo que sigue.'),
            ),
          ),
        ),
        opcion(
          'Tell me about a jar.',
          'Cuéntame de un frasco.',
          mirta(
            "Number 88 is my grandmother's bean. It climbs whatever it finds.",
            'El 88 es el poroto de mi abuela. Trepa por todo lo que encuentra.',
          ),
          orvek('I could use that tonight.', 'Esta noche me serviría.'),
          mirta("Bring the ledger, and I'll plant you one.", 'Trae el libro y te planto uno.'),
        ),
        opcion('Nothing.', 'Nada.', mirta('Then breathe, and go on.', 'Entonces respira, y sigue.')),
      ),
    ],
    sabel: taller(
      'bombas',
      segun(
        cuando(
          no(paradas),
          sabel(
            'The switch for the floor. Upstairs, in the east, behind the window. One minute, then it bites.',
            'El interruptor del piso. Arriba, al este, detrás de la ventana. Un minuto, y muerde.',
          ),
        ),
      ),
      segun(
        cuando(
          lleva(IT.GASMASK),
          sabel(
            'The mask goes on before the gas, not in it. People forget.',
            'La máscara se pone antes del gas, no adentro. La gente se olvida.',
          ),
        ),
        siNo(
          sabel(
            "There's a gas mask in the sump, where the old drain comes in.",
            'Hay una máscara de gas en el sumidero, donde llega el desagüe viejo.',
          ),
        ),
      ),
      segun(
        cuando(
          lleva(IT.CARD),
          sabel(
            'And that card opens the blue door by the entrance. Hold it in your hand.',
            'Y esa tarjeta abre la puerta azul de la entrada. Llévala en la mano.',
          ),
        ),
        siNo(
          sabel(
            'And the storeman leaves his card on the boxes. Upstairs, in the east.',
            'Y el del depósito deja su tarjeta sobre las cajas. Arriba, al este.',
          ),
        ),
      ),
    ),
  },
})
