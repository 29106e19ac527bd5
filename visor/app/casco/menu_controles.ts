// How the headset's controllers play: their buttons, turning, hands and vibration.
import {
  ANGULOS_GIRO,
  ayudaQuest,
  pasoLista,
  ponerQuest,
  quest,
  restaurarQuest,
  VELOCIDADES_GIRO,
  VIBRAS_QUEST,
  vibrarCuadros,
  ZONAS_MUERTAS,
} from '../../controles'
import { decir, enIngles, type Frase } from '../../idioma'
import type { EntradaMenu } from '../../vr_paneles'
import { E } from '../estado'
import { type FlagVR, ponerVR, vr } from './ajustes'
import { con, lista, menuVR, orden, pasarA, porciento, siNo, subirSobreTitulo, volverA } from './menu'
import { menuAjustesVR } from './menu_ajustes'
import { BOTONES, menuBotonesVR } from './menu_botones'

/**
 * Page titles. BOTONES and FINOS name both a row and the page behind it, while ACTUALES is only a
 * title, since its row says SEE THE CONTROLS.
 */
const CONTROLES = { en: 'CONTROLS', es: 'CONTROLES' }
const ACTUALES = { en: 'CONTROLS NOW', es: 'CONTROLES ACTUALES' }
const FINOS = { en: 'FINE SETTINGS', es: 'AJUSTES FINOS' }

/**
 * Values that stand behind a row's name. They stay pairs of languages until decir picks one, so a
 * row follows a change of language.
 */
const SUAVE = { en: 'SMOOTH', es: 'SUAVE' }
const SALTOS = { en: 'IN STEPS', es: 'POR SALTOS' }
const ZURDO = { en: 'LEFT', es: 'ZURDO' }
const DIESTRO = { en: 'RIGHT', es: 'DIESTRO' }
const ORVEK = { en: "ORVEK'S", es: 'DE ORVEK' }
const CONTROL = { en: 'CONTROLLER', es: 'CONTROL' }
const AL_CONTROL = { en: 'THE CONTROLLER', es: 'EL CONTROL' }
const A_LA_MIRADA = { en: 'THE GAZE', es: 'LA MIRADA' }

/** Ticks of the vibration that shows its new strength. */
const MUESTRA = 4

/** Steps a number of the controllers through its list, round and round. */
const pasar = (
  k: 'velGiro' | 'angulo' | 'zonaMuerta' | 'vibra',
  valores: readonly number[],
  d: number,
): boolean => ponerQuest(k, pasoLista(valores, quest[k], d, true))

/** One of two values, whichever way one steps. */
const flag = (k: FlagVR, nombre: Frase, dice: () => string = () => siNo(vr[k])): EntradaMenu =>
  lista(con(nombre, dice), () => ponerVR(k, !vr[k]))

/**
 * Decides two things for the turning row, its label and the number that it steps, so both must ask
 * here or the row would show one number and change the other.
 */
const esSuave = () => quest.giro === 'suave'
/**
 * One row serves both ways of turning: with 'suave' and velGiro at 90 it reads TURNING SPEED: 90
 * DEGREES/S, with 'saltos' and angulo at 30 TURNING ANGLE: 30 DEGREES. The number that isn't shown
 * keeps its value.
 */
const rotuloGiro = (): string =>
  esSuave()
    ? decir({
        en: `TURNING SPEED: ${quest.velGiro} DEGREES/S`,
        es: `VELOCIDAD DEL GIRO: ${quest.velGiro} GRADOS/S`,
      })
    : decir({ en: `TURNING ANGLE: ${quest.angulo} DEGREES`, es: `ANGULO DEL GIRO: ${quest.angulo} GRADOS` })

/** In another body; there are no weapons to draw. */
const otroCuerpo = (): Record<string, string> => ({
  cuadrado: decir({ en: 'BLADE', es: 'FILO' }),
  circulo: decir({ en: 'BLADE / ACTION / ACCEPT', es: 'FILO / ACCION / ACEPTAR' }),
  R2: decir({ en: 'SHORT RAY', es: 'RAYO CORTO' }),
  R1: '',
  L1: '',
})

/**
 * Built once, when the module loads. Whatever can change later is therefore given as a function
 * that reads quest or vr when it is called; a finished string here would keep the language and the
 * value of that moment. The rows with two values ignore the direction of the step, as either way
 * leads to the other value.
 */
const FILAS: readonly EntradaMenu[] = [
  orden({ en: 'SEE THE CONTROLS', es: 'VER LOS CONTROLES' }, () =>
    pasarA(ACTUALES, [
      ...ayudaQuest(enIngles(), E.otroCuerpo?.activo ? otroCuerpo() : {}).map(texto => ({
        texto,
        cierra: false,
      })),
      volverA(abrirControles),
    ]),
  ),
  orden(BOTONES, () => pasarA(BOTONES, menuBotonesVR(volverA(abrirControles)))),
  orden(FINOS, () => pasarA(FINOS, menuAjustesVR(volverA(abrirControles)))),
  lista(
    con({ en: 'TURNING', es: 'GIRO' }, () => decir(esSuave() ? SUAVE : SALTOS)),
    () => ponerQuest('giro', esSuave() ? 'saltos' : 'suave'),
  ),
  lista(rotuloGiro, d =>
    esSuave() ? pasar('velGiro', VELOCIDADES_GIRO, d) : pasar('angulo', ANGULOS_GIRO, d),
  ),
  lista(
    con({ en: 'DEAD ZONE', es: 'ZONA MUERTA' }, () => porciento(quest.zonaMuerta)),
    d => pasar('zonaMuerta', ZONAS_MUERTAS, d),
  ),
  lista(
    con({ en: 'LEADING HAND', es: 'MANO HABIL' }, () => decir(quest.zurdo ? ZURDO : DIESTRO)),
    () => ponerQuest('zurdo', !quest.zurdo),
  ),
  flag('manos', { en: 'HANDS', es: 'MANOS' }, () => decir(vr.manos ? ORVEK : CONTROL)),
  flag('cuerpo', { en: 'VISIBLE BODY', es: 'CUERPO VISIBLE' }),
  flag('golpe', { en: 'PUNCH WITH THE HAND', es: 'GOLPE CON LA MANO' }),
  flag('tanque', { en: 'TANK CONTROLS', es: 'CONTROLES DE TANQUE' }),
  lista(
    () => decir({ en: 'CONTROLLER: PORT', es: 'MANDO: PUERTO' }) + (vr.puerto2 ? ' 2' : ' 1'),
    () => ponerVR('puerto2', !vr.puerto2),
  ),
  lista(
    con({ en: 'WALK TOWARDS', es: 'MOVERSE HACIA' }, () =>
      decir(quest.dir === 'control' ? AL_CONTROL : A_LA_MIRADA),
    ),
    () => ponerQuest('dir', quest.dir === 'control' ? 'mirada' : 'control'),
  ),
  lista(
    con({ en: 'VIBRATION', es: 'VIBRACION' }, () => (quest.vibra ? porciento(quest.vibra) : 'NO')),
    d => {
      // Stored before the sample, which is there to let the new strength be felt, not the old one.
      pasar('vibra', VIBRAS_QUEST, d)
      vibrarCuadros(MUESTRA, { mando: false })
    },
  ),
  orden({ en: 'RESET TO DEFAULTS', es: 'RESTAURAR POR DEFECTO' }, restaurarQuest),
  volverA(() => {
    // The way back depends on where the player came from. It is read before the menu closes, so
    // that nothing done on closing can change the answer.
    const { paneles } = E
    const alMenu = !menuVR.desdeTitulo
    paneles?.cerrarMenu()
    // Whoever came through the menu finds it open again; whoever came from the title has it closed
    // and nothing put in its place.
    if (alMenu) paneles?.abrirMenu()
  }),
]

/**
 * Hands out the same array each time, hence readonly: a change to it would show wherever the rows
 * are used.
 */
export const menuControlesVR = (): readonly EntradaMenu[] => FILAS

/**
 * Also the way back from the pages of the current controls, the buttons and the fine settings. It
 * leaves menuVR.desdeTitulo alone, so a visit to one of them doesn't forget that the player came
 * from the title.
 */
export function abrirControles(): void {
  pasarA(CONTROLES, menuControlesVR())
}

/** The title's options show them here, where the page's own screen can't be seen. */
export function controlesDesdeTitulo(): void {
  const { paneles } = E
  // An open menu is used as it is. Only a closed one is opened, and if that fails nothing else is
  // touched.
  if (!paneles || !(paneles.menuAbierto || paneles.abrirMenu())) return
  // Set before the rows are shown, for the last of them reads it to choose between closing and
  // going back to the menu.
  menuVR.desdeTitulo = subirSobreTitulo()
  abrirControles()
}
