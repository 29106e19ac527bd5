// The option rows of the pad, touch and headset tabs: what each shows and what a step does.

import {
  ACCIONES_QUEST,
  ANGULOS_GIRO,
  accionQuest,
  BOTONES_QUEST,
  config,
  detectarTipo,
  mandoConectado,
  NOMBRE_TIPO,
  NOMBRE_TIPO_EN,
  pasoLista,
  ponerQuest,
  ponerTactil,
  ponerTipoMando,
  ponerVibra,
  quest,
  rotarQuest,
  TIPOS_MANDO,
  tactil,
  VELOCIDADES_GIRO,
  VIBRAS_QUEST,
  vibraActiva,
  vibrar,
  ZONAS_MUERTAS,
} from '../controles'
import { decir, decirRotulo, enIngles } from '../idioma'

/**
 * A snapshot of one setting: `valor` is fixed when the list is built, so after `cambiar` the list
 * must be built again to show the new value.
 */
export interface Opcion {
  /**
   * Goes into the row's data-op, so it must be unique within its tab.
   */
  id: string
  texto: string
  /** Small explanation under the label. */
  sub?: string
  /**
   * Text ready for display, already in the chosen language; nothing reads the setting back from
   * it.
   */
  valor: string
  /** Answers a refusal in words. */
  cambiar: (paso: number) => string | undefined
}

/**
 * Has no `id`, and deFilas relies on that to keep headings out of the options.
 */
export interface Separador {
  separador: readonly [string, string]
}
export type Fila = Opcion | Separador

/**
 * Factors through which pasoLista steps, in rising order; 1 is shown as "100 %".
 */
const L_TAM = [0.7, 0.8, 0.9, 1, 1.1, 1.2, 1.35, 1.5]
const L_OPAC = [0.3, 0.4, 0.5, 0.6, 0.7, 0.8, 0.9, 1]
const L_SENS_PAL = [0.6, 0.8, 1, 1.2, 1.5, 2]
const L_SENS_MIR = [0.4, 0.6, 0.8, 1, 1.25, 1.5, 2, 2.5, 3]

/**
 * Falls back to the common name when the English table has no entry for the type.
 */
export const nombreTipo = (t: keyof typeof NOMBRE_TIPO): string =>
  (enIngles() && NOMBRE_TIPO_EN[t]) || NOMBRE_TIPO[t]
/**
 * Rounding hides the error of binary fractions: 1.1 * 100 gives 110.00000000000001 but is shown as
 * "110 %".
 */
const porciento = (v: number) => `${Math.round(v * 100)} %`
const siNo = (v: boolean) => decir(v ? { en: 'Yes', es: 'Sí' } : { en: 'No', es: 'No' })
const mano = (zurdo: boolean) =>
  decir(zurdo ? { en: 'Left-handed', es: 'Zurdo' } : { en: 'Right-handed', es: 'Diestro' })

/**
 * With 'auto' chosen, the value also names the type found from the pad's id, or that of 'ps' while
 * no pad is connected.
 */
export function opcionesMando(): Opcion[] {
  const pad = mandoConectado()
  const propio = nombreTipo(pad ? detectarTipo(pad.id) : 'ps')
  return [
    {
      id: 'tipo',
      texto: decir({ en: 'Pad type', es: 'Tipo de joystick' }),
      sub: decir({
        en: 'Button names: ✕○□△ / A B X Y / B A Y X',
        es: 'Los nombres de los botones: ✕○□△ / A B X Y / B A Y X',
      }),
      valor: nombreTipo(config.tipo) + (config.tipo === 'auto' ? ` (${propio})` : ''),
      // `void` drops whatever the setter answers, because a returned text would count as a
      // refusal. The same holds for the other options written this way.
      cambiar: d => void ponerTipoMando(pasoLista(['auto', ...TIPOS_MANDO], config.tipo, d, true)),
    },
    {
      id: 'vibra',
      texto: decir({ en: 'Rumble', es: 'Vibración' }),
      sub: decir({ en: 'Pad, phone and Quest', es: 'Joystick, celular y Quest' }),
      valor: siNo(vibraActiva()),
      // With two states the direction doesn't matter, so either arrow flips the value.
      cambiar: () => void alternarVibra(),
    },
  ]
}

/**
 * The order counts: vibrar asks vibraActiva itself, so after switching on the player feels a
 * sample, and after switching off the call does nothing.
 */
export function alternarVibra(): void {
  ponerVibra(!vibraActiva())
  vibrar('leve')
}

/**
 * Numeric and yes/no settings have separate key types, so the compiler rejects, say, 'invertirX'
 * in a row that steps through numbers.
 */
type ClaveNumero = 'tam' | 'opacidad' | 'sensPalanca' | 'sensMirar'
type ClaveSi = 'invertirX' | 'invertirY'

/**
 * Every call reads `tactil` anew for the texts, and the helpers below tie each row to one key of
 * it.
 */
export function opcionesTactil(): Opcion[] {
  const numero = (id: string, texto: string, k: ClaveNumero, lista: number[], sub?: string): Opcion => ({
    ...{ id, texto, sub },
    valor: porciento(tactil[k]),
    // The step starts from the setting as it is at the press, not from the value that was current
    // when the row was built.
    cambiar: d => void ponerTactil(k, pasoLista(lista, tactil[k], d)),
  })
  const invertir = (id: string, texto: string, k: ClaveSi): Opcion => ({
    ...{ id, texto },
    valor: siNo(tactil[k]),
    // Negates the live setting, so two presses on the same row return to the start.
    cambiar: () => void ponerTactil(k, !tactil[k]),
  })
  return [
    numero('t-tam', decir({ en: 'Button size', es: 'Tamaño de los botones' }), 'tam', L_TAM),
    numero('t-opac', decir({ en: 'Opacity', es: 'Opacidad' }), 'opacidad', L_OPAC),
    {
      id: 't-zurdo',
      texto: decir({ en: 'Hand', es: 'Mano' }),
      sub: decir({
        en: 'Left-handed: the stick on the right, the buttons on the left',
        es: 'Zurdo: la palanca a la derecha y los botones a la izquierda',
      }),
      valor: mano(tactil.zurdo),
      // Flips a yes/no setting that is shown as a hand: true reads "Left-handed".
      cambiar: () => void ponerTactil('zurdo', !tactil.zurdo),
    },
    invertir(
      't-invy',
      decir({ en: 'Invert the view (up/down)', es: 'Invertir la vista (arriba/abajo)' }),
      'invertirY',
    ),
    invertir(
      't-invx',
      decir({ en: 'Invert the view (left/right)', es: 'Invertir la vista (izq./der.)' }),
      'invertirX',
    ),
    numero(
      ...([
        't-spal',
        decir({ en: 'Stick sensitivity', es: 'Sensibilidad de la palanca' }),
        'sensPalanca',
        L_SENS_PAL,
      ] as const),
      decir({ en: 'More = a shorter push is enough', es: 'Más = alcanza con menos recorrido' }),
    ),
    numero(
      't-smir',
      decir({ en: 'Look sensitivity', es: 'Sensibilidad de mirar' }),
      'sensMirar',
      L_SENS_MIR,
      decir({ en: 'Dragging a finger', es: 'Arrastrando el dedo' }),
    ),
    {
      id: 't-vib',
      texto: decir({ en: 'Rumble on touch', es: 'Vibración al tocar' }),
      sub: vibraActiva()
        ? undefined
        : decir({
            en: 'All rumble is switched off (tab PAD)',
            es: 'La vibración general está apagada (pestaña JOYSTICK)',
          }),
      valor: siNo(tactil.vibraToque),
      // A method with a body, because this change also gives a sample.
      cambiar() {
        ponerTactil('vibraToque', !tactil.vibraToque)
        // Reads the setting again after the change, so the buzz comes only on switching on. Once
        // instalarVibracion has replaced navigator.vibrate, the call also reaches pads and
        // headset: 12 ms round to 0 ticks of a thirtieth of a second and are raised to 1. With all
        // rumble off it stays still.
        if (tactil.vibraToque) navigator.vibrate?.(12)
      },
    },
  ]
}

/**
 * Mixes headings with options, which is why it returns Fila[] and not Opcion[]. The button rows
 * follow the order of BOTONES_QUEST, with ids made of side and index.
 */
export function filasQuest(): Fila[] {
  const botones = BOTONES_QUEST.map(
    ({ lado, i, nombre, en }): Opcion => ({
      id: `q:${lado}:${i}`,
      texto: decir({ en, es: nombre }),
      sub:
        i === 0
          ? decir({
              en: 'Also clicks on panels',
              es: 'También es el clic del rayo sobre los paneles',
            })
          : undefined,
      valor: decirRotulo(ACCIONES_QUEST.find(a => a.id === accionQuest(lado, i))!),
      // The only option here that can refuse: a false answer of rotarQuest becomes the sentence to
      // show, and success gives undefined.
      cambiar: d =>
        rotarQuest(lado, i, d)
          ? undefined
          : decir({
              en: 'START must stay on some button: put it on another one first.',
              es: 'START tiene que quedar en algún botón: ponelo primero en otro.',
            }),
    }),
  )
  // Unlike its namesake in opcionesTactil, it is handed the finished text, since the units differ:
  // °/s for speed, ° for the angle, a percentage for the dead zone. A rumble of 0 is passed as
  // "No" instead of "0 %".
  const numero = (
    id: string,
    texto: string,
    k: 'velGiro' | 'angulo' | 'zonaMuerta' | 'vibra',
    lista: readonly number[],
    valor: string,
  ): Opcion => ({ id, texto, valor, cambiar: d => void ponerQuest(k, pasoLista(lista, quest[k], d)) })
  // Chosen when the list is built; it becomes the right half of the second heading and so changes
  // with the leading hand.
  const manos = quest.zurdo
    ? {
        en: 'the right stick moves, the left one turns',
        es: 'se mueve con la palanca derecha y gira con la izquierda',
      }
    : {
        en: 'the left stick moves, the right one turns',
        es: 'se mueve con la palanca izquierda y gira con la derecha',
      }
  // Headings and options stand in display order, because deFilas keeps the order it is given.
  return [
    {
      separador: [
        decir({ en: 'Touch button', es: 'Botón del Touch' }),
        decir({ en: 'Action', es: 'Acción' }),
      ],
    },
    ...botones,
    { separador: [decir({ en: 'Sticks and options', es: 'Palancas y opciones' }), decir(manos)] },
    {
      id: 'q-giro',
      texto: decir({ en: 'Turning', es: 'Giro' }),
      valor: decir(
        quest.giro === 'suave' ? { en: 'Smooth', es: 'Suave' } : { en: 'In snaps', es: 'Por saltos' },
      ),
      // Also swaps the row that follows: 'q-vel' exists only while turning is smooth, 'q-ang' only
      // otherwise. After this change an option list built earlier holds a row that no longer
      // applies.
      cambiar: () => void ponerQuest('giro', quest.giro === 'suave' ? 'saltos' : 'suave'),
    },
    quest.giro === 'suave'
      ? numero(
          'q-vel',
          decir({ en: 'Turning speed', es: 'Velocidad del giro' }),
          'velGiro',
          VELOCIDADES_GIRO,
          `${quest.velGiro} °/s`,
        )
      : numero(
          'q-ang',
          decir({ en: 'Snap angle', es: 'Ángulo de cada salto' }),
          'angulo',
          ANGULOS_GIRO,
          `${quest.angulo}°`,
        ),
    numero(
      'q-zona',
      decir({ en: 'Stick dead zone', es: 'Zona muerta de las palancas' }),
      'zonaMuerta',
      ZONAS_MUERTAS,
      porciento(quest.zonaMuerta),
    ),
    {
      id: 'q-mano',
      texto: decir({ en: 'Leading hand', es: 'Mano hábil' }),
      sub: decir({
        en: 'Left-handed: moves with the right stick and fires with the left hand (mirrors all buttons)',
        es: 'Zurdo: se mueve con la palanca derecha y dispara con la izquierda (espeja todos los botones)',
      }),
      valor: mano(quest.zurdo),
      // Touches more than its own row: the heading above, which tells what each stick does, is
      // worded from the same setting.
      cambiar: () => void ponerQuest('zurdo', !quest.zurdo),
    },
    {
      id: 'q-dir',
      texto: decir({ en: 'Walk towards', es: 'Moverse hacia' }),
      valor: decir(
        quest.dir === 'mirada'
          ? { en: 'Where I look', es: 'La mirada' }
          : { en: 'Where I point', es: 'El control' },
      ),
      // Any value other than 'mirada' is shown as pointing, and a press then leads back to
      // 'mirada'.
      cambiar: () => void ponerQuest('dir', quest.dir === 'mirada' ? 'control' : 'mirada'),
    },
    numero(
      ...([
        'q-vib',
        decir({ en: 'Controller rumble', es: 'Vibración de los controles' }),
        'vibra',
        VIBRAS_QUEST,
      ] as const),
      quest.vibra ? porciento(quest.vibra) : 'No',
    ),
  ]
}
