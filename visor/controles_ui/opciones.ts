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

export interface Opcion {
  id: string
  texto: string
  /** Small explanation under the label. */
  sub?: string
  valor: string
  /** Answers a refusal in words. */
  cambiar: (paso: number) => string | undefined
}

export interface Separador {
  separador: readonly [string, string]
}
export type Fila = Opcion | Separador

const L_TAM = [0.7, 0.8, 0.9, 1, 1.1, 1.2, 1.35, 1.5]
const L_OPAC = [0.3, 0.4, 0.5, 0.6, 0.7, 0.8, 0.9, 1]
const L_SENS_PAL = [0.6, 0.8, 1, 1.2, 1.5, 2]
const L_SENS_MIR = [0.4, 0.6, 0.8, 1, 1.25, 1.5, 2, 2.5, 3]

const porciento = (v: number) => `${Math.round(v * 100)} %`
const siNo = (v: boolean) => (v ? 'Sí' : 'No')
const mano = (zurdo: boolean) => (zurdo ? 'Zurdo' : 'Diestro')

export function opcionesMando(): Opcion[] {
  const pad = mandoConectado()
  const propio = NOMBRE_TIPO[pad ? detectarTipo(pad.id) : 'ps']
  return [
    {
      id: 'tipo',
      texto: 'Tipo de joystick',
      sub: 'Los nombres de los botones: ✕○□△ / A B X Y / B A Y X',
      valor: config.tipo === 'auto' ? `${NOMBRE_TIPO.auto} (${propio})` : NOMBRE_TIPO[config.tipo],
      cambiar: d => void ponerTipoMando(pasoLista(['auto', ...TIPOS_MANDO], config.tipo, d, true)),
    },
    {
      id: 'vibra',
      texto: 'Vibración',
      sub: 'Joystick, celular y Quest',
      valor: siNo(vibraActiva()),
      cambiar: () => void alternarVibra(),
    },
  ]
}

export function alternarVibra(): void {
  ponerVibra(!vibraActiva())
  vibrar('leve')
}

type ClaveNumero = 'tam' | 'opacidad' | 'sensPalanca' | 'sensMirar'
type ClaveSi = 'invertirX' | 'invertirY'

export function opcionesTactil(): Opcion[] {
  const numero = (id: string, texto: string, k: ClaveNumero, lista: number[], sub?: string): Opcion => ({
    ...{ id, texto, sub },
    valor: porciento(tactil[k]),
    cambiar: d => void ponerTactil(k, pasoLista(lista, tactil[k], d)),
  })
  const invertir = (id: string, texto: string, k: ClaveSi): Opcion => ({
    ...{ id, texto },
    valor: siNo(tactil[k]),
    cambiar: () => void ponerTactil(k, !tactil[k]),
  })
  return [
    numero('t-tam', 'Tamaño de los botones', 'tam', L_TAM),
    numero('t-opac', 'Opacidad', 'opacidad', L_OPAC),
    {
      id: 't-zurdo',
      texto: 'Mano',
      sub: 'Zurdo: la palanca a la derecha y los botones a la izquierda',
      valor: mano(tactil.zurdo),
      cambiar: () => void ponerTactil('zurdo', !tactil.zurdo),
    },
    invertir('t-invy', 'Invertir la vista (arriba/abajo)', 'invertirY'),
    invertir('t-invx', 'Invertir la vista (izq./der.)', 'invertirX'),
    numero(
      ...(['t-spal', 'Sensibilidad de la palanca', 'sensPalanca', L_SENS_PAL] as const),
      'Más = corre con menos recorrido',
    ),
    numero('t-smir', 'Sensibilidad de mirar', 'sensMirar', L_SENS_MIR, 'Arrastrando el dedo'),
    {
      id: 't-vib',
      texto: 'Vibración al tocar',
      sub: vibraActiva() ? undefined : 'La vibración general está apagada (pestaña JOYSTICK)',
      valor: siNo(tactil.vibraToque),
      cambiar() {
        ponerTactil('vibraToque', !tactil.vibraToque)
        if (tactil.vibraToque) navigator.vibrate?.(12)
      },
    },
  ]
}

export function filasQuest(): Fila[] {
  const botones = BOTONES_QUEST.map(
    ({ lado, i, nombre }): Opcion => ({
      id: `q:${lado}:${i}`,
      texto: nombre,
      sub: i === 0 ? 'También es el clic del rayo sobre los paneles' : undefined,
      valor: ACCIONES_QUEST.find(a => a.id === accionQuest(lado, i))!.texto,
      cambiar: d =>
        rotarQuest(lado, i, d) ? undefined : 'START tiene que quedar en algún botón: ponelo primero en otro.',
    }),
  )
  const numero = (
    id: string,
    texto: string,
    k: 'velGiro' | 'angulo' | 'zonaMuerta' | 'vibra',
    lista: readonly number[],
    valor: string,
  ): Opcion => ({ id, texto, valor, cambiar: d => void ponerQuest(k, pasoLista(lista, quest[k], d)) })
  const [mueve, gira] = quest.zurdo ? ['derecha', 'izquierda'] : ['izquierda', 'derecha']
  return [
    { separador: ['Botón del Touch', 'Acción'] },
    ...botones,
    { separador: ['Palancas y opciones', `se mueve con la palanca ${mueve} y gira con la ${gira}`] },
    {
      id: 'q-giro',
      texto: 'Giro',
      valor: quest.giro === 'suave' ? 'Suave' : 'Por saltos',
      cambiar: () => void ponerQuest('giro', quest.giro === 'suave' ? 'saltos' : 'suave'),
    },
    quest.giro === 'suave'
      ? numero('q-vel', 'Velocidad del giro', 'velGiro', VELOCIDADES_GIRO, `${quest.velGiro} °/s`)
      : numero('q-ang', 'Ángulo de cada salto', 'angulo', ANGULOS_GIRO, `${quest.angulo}°`),
    numero('q-zona', 'Zona muerta de las palancas', 'zonaMuerta', ZONAS_MUERTAS, porciento(quest.zonaMuerta)),
    {
      id: 'q-mano',
      texto: 'Mano hábil',
      sub: 'Zurdo: se mueve con la palanca derecha y dispara con la izquierda (espeja todos los botones)',
      valor: mano(quest.zurdo),
      cambiar: () => void ponerQuest('zurdo', !quest.zurdo),
    },
    {
      id: 'q-dir',
      texto: 'Moverse hacia',
      valor: quest.dir === 'mirada' ? 'La mirada' : 'El control',
      cambiar: () => void ponerQuest('dir', quest.dir === 'mirada' ? 'control' : 'mirada'),
    },
    numero(
      ...(['q-vib', 'Vibración de los controles', 'vibra', VIBRAS_QUEST] as const),
      quest.vibra ? porciento(quest.vibra) : 'No',
    ),
  ]
}
