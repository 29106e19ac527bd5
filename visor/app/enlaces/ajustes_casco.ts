// The headset's settings on the page: their rows in the side menu, and the controls that the title's options open.
import { pantallaControles } from '../../controles_ui'
import { conSiNo, decir } from '../../idioma'
import { AJ, AJUSTES_FABRICA, alCambiarVR, ponerAjuste, ponerVR, vr } from '../casco/ajustes'
import { nombreVrCine, rotarVrCine } from '../casco/cine'
import { controlesDesdeTitulo } from '../casco/menu_controles'
import { enVR } from '../escena_base'
import { nombrePersonaje, rotarPersonaje } from '../jugador/personaje'
import { OPCIONES, type OpcionMenu, rotularMenu } from '../menu_lateral'

/**
 * Labels are functions, not strings, so each call words the row from the values and the language
 * of that moment.
 */
const FILAS: readonly OpcionMenu[] = [
  {
    id: 'opt-vrcine',
    rotulo: () => `${decir({ en: 'VR scenes', es: 'Cinemáticas VR' })}: ${nombreVrCine().toLowerCase()}`,
    alPulsar: rotarVrCine,
  },
  {
    id: 'opt-personaje',
    rotulo: () => `${decir({ en: 'Character', es: 'Personaje' })}: ${nombrePersonaje()}`,
    alPulsar: () => rotarPersonaje(),
  },
  {
    id: 'opt-puerto2',
    // The brackets matter: without them the joined text would be the condition, and the row would
    // say 2 for either port.
    rotulo: () => decir({ en: 'Controller: port ', es: 'Mando: puerto ' }) + (vr.puerto2 ? 2 : 1),
    alPulsar: () => ponerVR('puerto2', !vr.puerto2),
  },
  {
    id: 'opt-cruce',
    rotulo: () =>
      conSiNo(
        { en: "Odrel's wheels stay turned in the headset", es: 'Las ruedas de Odrel aguantan en el casco' },
        AJ.cruce > 0,
      ),
    // Zero is off, anything above it on. Switching back on takes the factory value, so another
    // positive one set before is lost: 0.5 goes to 0, then to `AJUSTES_FABRICA.cruce`.
    alPulsar: () => ponerAjuste('cruce', AJ.cruce > 0 ? 0 : AJUSTES_FABRICA.cruce),
  },
  {
    id: 'opt-halvard',
    rotulo: () => conSiNo({ en: 'Hints against Odrel', es: 'Pistas contra Odrel' }, AJ.halvard > 0),
    alPulsar: () => ponerAjuste('halvard', AJ.halvard > 0 ? 0 : 1),
  },
]

/** After the headset's own rooms, and before the menu takes its rows. */
export function conectarAjustesCasco(): void {
  OPCIONES.push(...FILAS)
  alCambiarVR.push(rotularMenu)
  // The function itself is handed over, not its answer: the headset may be put on after this has
  // run.
  pantallaControles.enVR = enVR
  pantallaControles.alAbrirVR = controlesDesdeTitulo
}
