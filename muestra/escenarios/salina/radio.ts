// Mirta calls when he has had a first look at the works. Whoever doesn't answer hears it later, when he calls her.
import { IT, WP } from '../../../visor/comun/equipo'
import { alAzar, contacto, cuando, lleva, llevaArma, opcion, pregunta, segun, siNo } from '../../radio/charla'
import { bandera, radioDe } from '../../radio/etapa'
import { mirta, orvek, sabel } from '../../radio/gente'
import { taller } from '../../radio/taller'

/**
 * Holds the radio talk of this stage as data: one call that comes in, and what each contact says
 * when called. Each spoken line carries its English text first and its Spanish second, so a change
 * to one needs the other. The incoming call has two openings, and both lead into the same talk,
 * which enters both contacts and gives out Sabel's number. Answers are picked by state: Mirta's
 * advice on the way in hangs on the flag that the gate's script sets to 1 in an alarm and back to
 * 0 at calm, so its name must match there; Sabel's hangs on what he carries.
 */
export const radio = radioDe('salina', {
  llama: {
    quien: 'mirta',
    abre: {
      llama: [
        mirta(
          "Orvek? It's Mirta. Say something, so I know it's you.",
          '¿Orvek? Soy Mirta. Di algo, así sé que eres tú.',
        ),
        orvek('Something.', 'Algo.'),
        mirta("It's you.", 'Eres tú.'),
      ],
      contesta: [
        mirta('So you do remember how a radio works.', 'Así que te acuerdas de cómo funciona una radio.'),
      ],
    },
    charla: [
      contacto('mirta'),
      contacto('sabel'),
      mirta(
        'At dawn the trucks take my seeds. All eight hundred jars.',
        'Al alba los camiones se llevan mis semillas. Los ochocientos frascos.',
      ),
      mirta(
        "Jars can be bought. Names can't. Bring me the ledger that says which is which.",
        'Los frascos se compran. Los nombres, no. Tráeme el libro que dice cuál es cuál.',
      ),
      orvek('One book.', 'Un libro.'),
      mirta(
        'One book. If you get lost, call me. To save the night, call Sabel: 300.41.',
        'Un libro. Si te pierdes, llámame. Para guardar la noche, llama a Sabel: 300.41.',
      ),
    ],
    // Sets when the incoming call rings: the script waits 10, in the same unit as the gate's horn
    // delays of 0.1, 1.2 and 2.3, and then runs the function it was given. That function is handed
    // over without being called; with brackets after it, it would run at once, while the wait is
    // still being set up. No zone or flag is asked here, so where he walks neither hastens nor
    // delays the call. This key only shares its name with the imported helper that ties an answer
    // to a condition further down.
    cuando: (l, sonar) => l.esperar(10, sonar),
  },
  contestan: {
    mirta: [
      alAzar(
        [mirta("Mirta. I'm here.", 'Mirta. Aquí estoy.')],
        [mirta('Still breathing? Good.', '¿Sigues respirando? Bien.')],
      ),
      pregunta(
        opcion(
          'Which way in?',
          '¿Por dónde entro?',
          segun(
            cuando(
              bandera('salina.porton.barrado'),
              mirta(
                "They've barred the gate. Hide until they calm down, or take the old drain.",
                'Trabaron el portón. Escóndete hasta que se calmen, o ve por el desagüe viejo.',
              ),
            ),
            siNo(
              mirta(
                'West: up the canal to the old drain. Wade slowly. Water talks.',
                'Por el oeste: canal arriba hasta el desagüe viejo. Despacio, que el agua habla.',
              ),
              mirta(
                'East: under the sheds, then along the big pipe to the gate.',
                'Por el este: bajo los galpones, y junto al caño grande hasta el portón.',
              ),
              orvek('I laid that pipe.', 'Ese caño lo puse yo.'),
            ),
          ),
        ),
        opcion(
          'Why the ledger?',
          '¿Para qué el libro?',
          mirta(
            'Jar 412 flowers in a drought. Or is it 421? One of them kills goats.',
            'El frasco 412 florece en plena sequía. ¿O era el 421? Uno de los dos mata cabras.',
          ),
          orvek('I see.', 'Entiendo.'),
          mirta("The goats didn't.", 'Las cabras, no.'),
        ),
        opcion(
          'Nothing. Just testing.',
          'Nada. Probaba.',
          mirta("Test as often as you like. I'm up anyway.", 'Prueba cuanto quieras. Igual no duermo.'),
        ),
      ),
    ],
    sabel: taller(
      'salina',
      segun(
        cuando(
          llevaArma(WP.TERVIK),
          sabel(
            "You found the pistol. It's loud. Keep it for when you run out of ideas.",
            'Encontraste la pistola. Hace ruido. Guárdala para cuando no se te ocurra nada.',
          ),
        ),
        cuando(
          lleva(IT.BOX1),
          sabel(
            "The box. Stand still, and you're cargo. Walk, and you're a box that walks.",
            'La caja. Quieto, eres carga. Si caminas, eres una caja que camina.',
          ),
        ),
        cuando(
          lleva(IT.SCOPE),
          sabel(
            'Use the binoculars. Watch a guard walk his whole round. Then move.',
            'Usa los prismáticos. Mira la ronda entera de un guardia. Después muévete.',
          ),
        ),
        siNo(
          sabel(
            'We hid things for you on the way. Look for yellow cloth.',
            'Te escondimos cosas por el camino. Busca tela amarilla.',
          ),
        ),
      ),
      sabel(
        'And you have knuckles. Knock on a wall, and a guard comes to look.',
        'Y tienes nudillos. Golpea una pared y un guardia vendrá a ver.',
      ),
    ),
  },
})
