// What the game says about the things that Orvek carries: Sabel's labels, written in the workshop.
import { MAXIMOS, NOMBRE_ARMA, NOMBRE_ITEM, POR_NOMBRE } from '../../visor/inventario/datos'
import type { Texto } from '../escenarios/aporte'
import type { Paquete } from '../paquete'
import { codigos } from '../textos'

/** By weapon id. */
const ARMAS: Texto[] = [
  {
    en: 'A pistol from a drawer that nobody locked. Twelve rounds, and one more for the careful.',
    es: 'Una pistola de un cajón sin llave. Doce balas, y una más para el precavido.',
  },
  {
    en: 'Fires as long as you hold it. The trouble lasts longer.',
    es: 'Dispara mientras aprietes. El lío dura más.',
  },
  {
    en: "Hold, let go, don't stay to watch. It starts counting when you pull the pin.",
    es: 'Aprieta, suelta y no te quedes a mirar. Cuenta desde que sacas el seguro.',
  },
  {
    en: 'A rocket that you steer from where you stand. Stand somewhere good.',
    es: 'Un cohete que guías desde donde estás. Elige bien dónde estar.',
  },
  {
    en: 'Finds its target by itself. Only tell it which one.',
    es: 'Encuentra el blanco solo. Tú dile cuál.',
  },
  {
    en: 'Has a front and a back. Learn which before you put it down. Crawl to pick it up.',
    es: 'Tiene frente y espalda. Apréndelos antes de ponerla. Se recoge a rastras.',
  },
  {
    en: 'Sticks to walls, and to people. Goes off when you punch the air.',
    es: 'Se pega a las paredes y a la gente. Estalla cuando das un puñetazo al aire.',
  },
  {
    en: 'Light and noise. Everybody wakes up again, and nobody is grateful.',
    es: 'Luz y ruido. Todos vuelven a despertar, y nadie lo agradece.',
  },
  {
    en: 'Kitchen foil, cut fine. For ten seconds the cameras see only weather.',
    es: 'Papel de cocina, bien picado. Diez segundos en que las cámaras solo ven niebla.',
  },
  {
    en: 'For long distances. Breathe out first; it hears your heart.',
    es: 'Para lo lejano. Antes suelta el aire: te oye el corazón.',
  },
]

/** By item id; then the frozen ration and the frozen Sorval. */
const ITEMS: Texto[] = [
  {
    en: 'Mirta says they will kill you. Their smoke shows beams that the eye misses.',
    es: 'Mirta dice que te van a matar. El humo muestra los rayos que el ojo no ve.',
  },
  {
    en: 'Two good eyes for whoever has the time to use them.',
    es: 'Dos buenos ojos para quien tiene tiempo de usarlos.',
  },
  {
    en: 'Seed potatoes, it says. Stand still, and you are seed potatoes.',
    es: 'Dice papas de siembra. Quédate quieto y eres papas de siembra.',
  },
  { en: 'Pump gaskets. Nobody has ever looked inside.', es: 'Juntas de bomba. Jamás miró nadie adentro.' },
  {
    en: 'Salt, first quality. At home in every room here.',
    es: 'Sal de primera. Aquí queda bien en cualquier cuarto.',
  },
  {
    en: 'Makes little light do. Look away from lamps.',
    es: 'Se arregla con poca luz. No mires las lámparas.',
  },
  {
    en: 'Shows what is warm: people, engines, fresh bread. And beams.',
    es: 'Muestra lo tibio: gente, motores, pan recién hecho. Y los rayos.',
  },
  {
    en: 'Bad air lasts longer. The smell stays.',
    es: 'El aire malo rinde más. El olor se queda.',
  },
  {
    en: 'Stops half of every bullet. Mind the other half.',
    es: 'Para la mitad de cada bala. Cuídate de la otra.',
  },
  {
    en: 'Sausage from the valley. Not much of a meal, but it was made for you.',
    es: 'Embutido del valle. No llena, pero lo hicieron para ti.',
  },
  { en: 'Nobody sees who wears it. They still hear him.', es: 'Nadie ve a quien la lleva. Oírlo, lo oyen.' },
  { en: 'Tie it on, and stop counting your rounds.', es: 'Átatela y deja de contar las balas.' },
  {
    en: 'For the record of this night. Hold still.',
    es: 'Para que quede constancia de esta noche. No tiembles.',
  },
  {
    en: 'Beans. Keep them in your hand, and they find you when you fall.',
    es: 'Porotos. Llévalos en la mano y te levantan si caes.',
  },
  {
    en: 'Against colds. You sneeze louder than you think.',
    es: 'Para el resfrío. Estornudas más fuerte de lo que crees.',
  },
  { en: 'Quiet hands for forty seconds.', es: 'Manos quietas por cuarenta segundos.' },
  {
    en: 'One key for three locks: as it is, hot, and cold. Bring your own weather.',
    es: 'Una llave para tres cerraduras: tibia, caliente y fría. El clima lo pones tú.',
  },
  {
    en: 'Level 0. Hold it in your hand at the door. It belonged to somebody who slept well.',
    es: 'Nivel 0. Llévala en la mano ante la puerta. Era de alguien que dormía bien.',
  },
  { en: 'It ticks. Be elsewhere when it stops.', es: 'Hace tic. Cuando se calle, que sea lejos.' },
  {
    en: 'Draws on the radar where each mine is looking.',
    es: 'Dibuja en el radar hacia dónde mira cada mina.',
  },
  { en: 'Somebody wanted this kept. So keep it.', es: 'Alguien quiso guardarlo. Guárdalo.' },
  { en: 'Twelve metres, and it has never let go of anybody.', es: 'Doce metros, y nunca soltó a nadie.' },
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

export function equipo(p: Paquete): void {
  // The engine's own tables, as a pack brings them.
  p.json('hud/equipo.json', { armas: NOMBRE_ARMA, items: NOMBRE_ITEM, maximos: MAXIMOS, nombres: POR_NOMBRE })
  const textos = (k: keyof Texto) => {
    const items = ITEMS.map(t => codigos(t[k], 'objeto'))
    return { armas: ARMAS.map(t => codigos(t[k], 'objeto')), items, carta: items[TARJETA]?.indexOf('0') }
  }
  p.json('hud/descripciones.json', textos('en'))
  p.json('idiomas/es/textos.json', textos('es'))
}
