// Sabel calls before he touches anything: the floor that kills is told in time.
import { IT } from '../../../visor/comun/equipo'
import { cuando, lleva, opcion, pregunta, segun, siNo } from '../../radio/charla'
import { bandera, radioDe } from '../../radio/etapa'
import { mirta, orvek, sabel } from '../../radio/gente'
import { taller } from '../../radio/taller'

const paradas = bandera('bombas.corriente.paradas')

export const radio = radioDe('bombas', {
  llama: {
    quien: 'sabel',
    charla: [
      sabel(
        'Sabel. Touch nothing yet: they put current on the plate floor, down in the pit.',
        'Sabel. No toques nada: pusieron corriente en el piso de chapa, abajo en el foso.',
      ),
      orvek('On my floor.', 'En mi piso.'),
      sabel(
        'The switch is upstairs, behind the glass. It stays off for a minute.',
        'La llave está arriba, detrás del vidrio. Corta por un minuto.',
      ),
      orvek('A minute is plenty.', 'Un minuto sobra.'),
      sabel('You always say that.', 'Siempre dices eso.'),
    ],
    cuando: (l, sonar) => l.esperar(7, sonar),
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
          'Which way on?',
          '¿Por dónde sigo?',
          segun(
            cuando(
              paradas,
              mirta(
                'The red door in the north is open. So hurry: they hear the silence, too.',
                'La puerta roja del norte está abierta. Apúrate: ellos también oyen el silencio.',
              ),
            ),
            siNo(
              mirta(
                'The red door in the north. It opens only when the pumps stand still.',
                'La puerta roja del norte. Se abre solo si las bombas están paradas.',
              ),
              mirta(
                'Their lever is down in the pit, behind the floor that bites. Or behind the gas.',
                'La palanca está en el foso, tras el piso que muerde. O tras el gas.',
              ),
              orvek('You could have chosen a garden.', 'Podrías haber elegido un jardín.'),
              mirta("That's next.", 'Es lo que sigue.'),
            ),
          ),
        ),
        opcion(
          'Tell me of a jar.',
          'Cuéntame de un frasco.',
          mirta(
            "Number 88 is my grandmother's bean. It climbs whatever it finds.",
            'El 88 es el poroto de mi abuela. Trepa por lo que encuentra.',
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
          lleva(IT.GASMASK),
          sabel(
            'Put the mask on before the gas, not in it. You would be surprised.',
            'La máscara se pone antes del gas, no adentro. Hay quien no lo sabe.',
          ),
        ),
        siNo(
          sabel(
            'There is a mask in the sump, where the old drain comes in.',
            'Hay una máscara en el sumidero, donde llega el viejo desagüe.',
          ),
        ),
      ),
      segun(
        cuando(
          lleva(IT.CARD),
          sabel(
            'And hold that card in your hand at the blue door near the gate. My locker is in there.',
            'Y lleva esa tarjeta en la mano ante la puerta azul junto al portón. Ahí está mi armario.',
          ),
        ),
        siNo(
          sabel(
            'And the storekeeper leaves his card on the boxes. Upstairs, in the east.',
            'Y el del depósito deja su tarjeta sobre las cajas. Arriba, al este.',
          ),
        ),
      ),
    ),
  },
})
