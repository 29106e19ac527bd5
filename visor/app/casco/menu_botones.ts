// What each button of the headset's controllers does.
import {
  type AccionQuest,
  accionQuest,
  BOTONES_QUEST,
  mayusculas,
  restaurarBotonesQuest,
  rotarQuest,
} from '../../controles'
import { decir, type Frase } from '../../idioma'
import type { EntradaMenu } from '../../vr_paneles'
import { con, lista, menuVR, orden } from './menu'

export const BOTONES = { en: 'CONTROLLER BUTTONS', es: 'BOTONES DEL TOUCH' }
const FALTA_START = { en: 'START MUST STAY ON A BUTTON', es: 'START TIENE QUE QUEDAR EN UN BOTON' }

const NADA = { en: 'NOTHING', es: 'NADA' }
/**
 * Typed over each action, so that a new one can't go without a name; null, a button without a
 * task, is named by `NADA`.
 */
const ACCIONES: Record<NonNullable<AccionQuest>, Frase> = {
  cuadrado: { en: 'FIRE', es: 'DISPARAR' },
  circulo: { en: 'PUNCH / ACTION', es: 'GOLPE / ACCION' },
  cruz: { en: 'CROUCH / BACK', es: 'AGACHARSE / VOLVER' },
  triangulo: { en: 'TRIANGLE', es: 'TRIANGULO' },
  L2: { en: 'ITEMS (HOLD)', es: 'ITEMS (MANTENER)' },
  R2: { en: 'WEAPONS (HOLD)', es: 'ARMAS (MANTENER)' },
  L1: { en: 'ITEM IN / OUT', es: 'SACAR / GUARDAR ITEM' },
  R1: { en: 'WEAPON IN / OUT', es: 'SACAR / GUARDAR ARMA' },
  start: { en: 'MENU / PAUSE', es: 'MENU / PAUSA' },
  select: { en: 'VOCAST', es: 'VOCAST' },
}

export const menuBotonesVR = (volver: EntradaMenu): EntradaMenu[] => [
  ...BOTONES_QUEST.map(({ lado, i, nombre, en }) =>
    lista(
      con({ en: mayusculas(en), es: mayusculas(nombre) }, () => {
        // Asked here and not once outside, or the row would go on showing the action it was built
        // with.
        const accion = accionQuest(lado, i)
        return decir(accion ? ACCIONES[accion] : NADA)
      }),
      d => {
        // False means that the button kept its action because it holds the last START. The next
        // step that succeeds, on any row, puts the plain title back over the warning.
        menuVR.titulo = rotarQuest(lado, i, d) ? BOTONES : FALTA_START
      },
    ),
  ),
  orden({ en: 'RESET BUTTONS', es: 'RESTAURAR BOTONES' }, () => {
    restaurarBotonesQuest()
    // A warning from an earlier refused step would otherwise stay over the rows.
    menuVR.titulo = BOTONES
  }),
  volver,
]
