// What the game says about the things that Orvek carries: Sabel's labels, written in the workshop.
import { MAXIMOS, NOMBRE_ARMA, NOMBRE_ITEM, POR_NOMBRE } from '../../visor/inventario/datos'
import type { Texto } from '../escenarios/aporte'
import { ASPECTOS } from '../mundo/cosas'
import type { Paquete } from '../paquete'
import { codigos } from '../textos'

/** By weapon id. */
const ARMAS: Texto[] = [
  {
    en: 'From a drawer nobody locked. Twelve rounds, and one more if you reload in time.',
    es: 'De un cajón sin llave. Doce balas, y una más si recargas a tiempo.',
  },
  {
    en: 'Fires as long as you hold it. The trouble lasts longer.',
    es: 'Dispara mientras aprietes. El lío dura más.',
  },
  {
    en: "Hold, let go, and don't stay to watch. It counts from the moment you pull the pin.",
    es: 'Aprieta, suelta y no te quedes a mirar. Cuenta desde que sacas el seguro.',
  },
  {
    en: 'You steer it from where you stand. So stand somewhere safe.',
    es: 'Lo guías desde donde estás. Que sea un lugar seguro.',
  },
  {
    en: 'Finds its target by itself. Just tell it which.',
    es: 'Encuentra el blanco solo. Tú dile cuál.',
  },
  {
    en: 'Has a front and a back. Learn which before you put it down. Crawl to pick it up.',
    es: 'Tiene frente y espalda. Fíjate antes de ponerla. Se recoge a rastras.',
  },
  {
    en: 'Sticks to walls, and to people. Goes off when you punch the air.',
    es: 'Se pega a las paredes y a la gente. Estalla cuando das un puñetazo al aire.',
  },
  {
    en: 'Light and noise. They all wake up again, in a bad mood.',
    es: 'Luz y ruido. Todos despiertan, y de mal humor.',
  },
  {
    en: 'Kitchen foil, cut fine. For ten seconds the cameras see only weather.',
    es: 'Papel de aluminio, bien picado. Por diez segundos las cámaras solo ven niebla.',
  },
  {
    en: 'For long distances. Breathe out first: it feels your heart.',
    es: 'Para lejos. Antes suelta el aire: te siente el pulso.',
  },
]

/** By item id; then the frozen ration and the frozen Sorval. */
const ITEMS: Texto[] = [
  {
    en: "Mirta says they'll kill you. The smoke shows hidden beams.",
    es: 'Mirta dice que te van a matar. El humo muestra los rayos ocultos.',
  },
  {
    en: 'Two good eyes. All they need is your time.',
    es: 'Dos buenos ojos. Solo piden tiempo.',
  },
  {
    en: "It says seed potatoes. Stand still, and that's what you are.",
    es: 'Dice «papas de siembra». Quédate quieto, y eso eres.',
  },
  { en: 'Pump gaskets. Nobody has ever looked inside.', es: 'Juntas de bomba. Nunca miró nadie adentro.' },
  {
    en: 'Finest salt. Looks at home in every room here.',
    es: 'Sal de primera. Aquí queda bien en cualquier cuarto.',
  },
  {
    en: 'Makes the most of a little light. Look away from lamps.',
    es: 'Les alcanza con poca luz. No mires las lámparas.',
  },
  {
    en: 'Shows what is warm: people, engines, fresh bread. And beams.',
    es: 'Muestra lo tibio: gente, motores, pan recién hecho. Y los rayos.',
  },
  {
    en: 'You last longer in bad air. The smell stays.',
    es: 'Aguantas más en el aire malo. El olor se queda.',
  },
  {
    en: 'Stops half of every bullet. Mind the other half.',
    es: 'Frena media bala. Cuídate de la otra media.',
  },
  {
    en: 'Sausage from the valley. Not much of a meal, but it was made for you.',
    es: 'Embutido del valle. No llena, pero lo hicieron para ti.',
  },
  { en: 'Nobody sees who wears it. They still hear him.', es: 'Nadie ve a quien la lleva. Oírlo, lo oyen.' },
  { en: 'Tie it on, and stop counting your rounds.', es: 'Átatela y deja de contar las balas.' },
  {
    en: 'Proof of tonight. Hold still.',
    es: 'Para que quede constancia. No tiembles.',
  },
  {
    en: 'Beans. Keep them in your hand: they pick you up when you fall.',
    es: 'Porotos. Llévalos en la mano: te levantan si caes.',
  },
  {
    en: 'For colds. You sneeze louder than you think.',
    es: 'Para el resfrío. Estornudas más fuerte de lo que crees.',
  },
  { en: 'Steady hands for forty seconds.', es: 'Manos quietas por cuarenta segundos.' },
  {
    en: 'One key for three locks: warm, hot and cold. Bring your own weather.',
    es: 'Una llave para tres cerraduras: tibia, caliente y fría. El clima lo pones tú.',
  },
  {
    en: 'Level 0. Hold it in your hand at the door. Its owner sleeps well.',
    es: 'Nivel 0. Llévala en la mano ante la puerta. Su dueño duerme bien.',
  },
  { en: 'It ticks. Be elsewhere when it stops.', es: 'Hace tictac. Cuando se calle, que estés lejos.' },
  {
    en: 'Shows on the radar which way each mine faces.',
    es: 'Muestra en el radar adónde mira cada mina.',
  },
  { en: 'Somebody wanted this kept. Keep it.', es: 'Alguien quiso guardarlo. Guárdalo.' },
  { en: 'Twelve metres. It has never let anybody down.', es: 'Doce metros, y nunca soltó a nadie.' },
  { en: "Mirta's. She wants it back.", es: 'Es de Mirta. La quiere de vuelta.' },
  {
    en: 'For the pistol. It goes on by itself and stays there.',
    es: 'Para la pistola. Se pone solo, y ahí se queda.',
  },
  {
    en: 'Beans, frozen hard. Carry them in your hand for a while.',
    es: 'Porotos duros de frío. Llévalos un rato en la mano.',
  },
  { en: 'Sausage, frozen. You could drive nails with it.', es: 'Embutido helado. Sirve para clavar clavos.' },
]
/** The card's text, and the digit in it that shows the level. */
const TARJETA = 17

/**
 * Weapon and item texts carry no id of their own: the place in `ARMAS` or `ITEMS` is the id, so a
 * new entry in the middle would shift the text of everything after it. `ITEMS` has 26 entries, 0
 * to 25, and the last two, 24 and 25, are the frozen ration and the frozen Sorval. `TARJETA`
 * counts on the same order, because 17 must stay the place of the entry that begins with "Level
 * 0".
 */
export function equipo(p: Paquete): void {
  // The engine's own tables, as a pack brings them.
  p.json('hud/equipo.json', {
    armas: NOMBRE_ARMA,
    items: NOMBRE_ITEM,
    maximos: MAXIMOS,
    nombres: POR_NOMBRE,
    aspectos: ASPECTOS,
  })
  // Both languages pass through this one function, so their objects have the same keys and the
  // same order. An entry holds its English and its Spanish side by side, which keeps number 5 the
  // same thing in both. `k` is limited to the keys of `Texto`, so a misspelled language is stopped
  // by the type check.
  const textos = (k: keyof Texto) => {
    // The items are converted ahead of the returned object because `carta` has to search the
    // converted text, not the source. `map` keeps the order, and with it the ids.
    const items = ITEMS.map(t => codigos(t[k], 'objeto'))
    // `carta` tells where the level digit stands in the card's text, so that another level can be
    // put in its place. In the source "Level 0." and "Nivel 0." both have it at index 6, but the
    // search runs on what `codigos` returns and once for each language, so a translation may move
    // the digit. It takes the first "0": no other zero may come before it, and a text without one
    // gives -1. If the list had no entry 17, `carta` would be undefined.
    return { armas: ARMAS.map(t => codigos(t[k], 'objeto')), items, carta: items[TARJETA]?.indexOf('0') }
  }
  // English lies beside the other display data, while Spanish goes under its own language folder
  // with a more general file name. Both files get the same three keys, `armas`, `items` and
  // `carta`, so a key added in `textos` reaches both at once.
  p.json('hud/descripciones.json', textos('en'))
  p.json('idiomas/es/textos.json', textos('es'))
}
