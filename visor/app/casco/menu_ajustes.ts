// The headset's fine settings: a list of values each.
import { decir, type Frase } from '../../idioma'
import type { EntradaMenu } from '../../vr_paneles'
import { AJ, AJUSTES_FABRICA, type AjusteVR, ponerAjuste } from './ajustes'
import { alLado, con, lista, orden, porciento, siNo } from './menu'

interface Fila {
  nombre: Frase
  valores: readonly number[]
  /** What a value is called. */
  dice(v: number): string
}

/**
 * The keys must equal the values of the `golpe` row below exactly; a value outside them, such as
 * 2, is shown as the bare number.
 */
const FUERZA = new Map<number, Frase>([
  [1.6, { en: 'SOFT', es: 'SUAVE' }],
  [2.4, { en: 'NORMAL', es: 'NORMAL' }],
  [3.2, { en: 'HARD', es: 'FUERTE' }],
])

/**
 * A setting added to `AjusteVR` doesn't compile until it has a row here. The order of `valores` is
 * the order of the steps, and from the last they go round to the first.
 */
const FILAS: Record<AjusteVR, Fila> = {
  harpool: {
    nombre: { en: 'HARPOOL LOCK-ON', es: 'MARGEN DE LA HARPOOL' },
    valores: [1, 2, 3, 5],
    dice: v => (v === 1 ? decir({ en: 'AS IN THE ORIGINAL', es: 'COMO EL ORIGINAL' }) : `X${v}`),
  },
  cruce: {
    nombre: { en: "ODREL'S WHEELS STAY TURNED", es: 'LAS RUEDAS DE ODREL AGUANTAN' },
    valores: [0, 1, 2, 3],
    dice: v => (v ? `${v} S` : 'NO'),
  },
  halvard: {
    nombre: { en: 'HINTS AGAINST ODREL', es: 'PISTAS CONTRA ODREL' },
    valores: [0, 1],
    dice: v => siNo(v > 0),
  },
  golpe: {
    nombre: { en: 'PUNCH WITH THE HAND', es: 'GOLPE CON LA MANO' },
    valores: [1.6, 2.4, 3.2],
    dice(v) {
      const f = FUERZA.get(v)
      return f ? decir(f) : String(v)
    },
  },
  cuerpo: {
    nombre: { en: 'VISIBLE BODY, FURTHER BACK', es: 'CUERPO VISIBLE, HACIA ATRAS' },
    valores: [0, 0.06, 0.12, 0.2, 0.3, 0.4],
    dice: v => `${Math.round(v * 100)} CM`,
  },
  mira: {
    nombre: { en: 'SIZE OF THE SCOPE WINDOW', es: 'TAMANO DE LA VENTANA DE MIRA' },
    valores: [0.75, 1, 1.25, 1.5],
    dice: porciento,
  },
}
/**
 * The order of the rows follows the factory's table, not `FILAS`.
 */
const claves = Object.keys(AJUSTES_FABRICA) as AjusteVR[]

/** It ends with the row that leads back. */
export const menuAjustesVR = (volver: EntradaMenu): EntradaMenu[] => [
  ...claves.map(k => {
    const { nombre, valores, dice } = FILAS[k]
    // `AJ[k]` is read inside both functions, so the text and the next step follow a reset at once.
    // A value between the steps, such as 0.1 for `cuerpo`, counts as the first: right gives 0.06,
    // left 0.4.
    return lista(
      con(nombre, () => dice(AJ[k])),
      d => ponerAjuste(k, alLado(valores, AJ[k], d)),
    )
  }),
  orden({ en: 'RESET THESE SETTINGS', es: 'RESTAURAR AJUSTES' }, () => {
    for (const k of claves) ponerAjuste(k, AJUSTES_FABRICA[k])
  }),
  volver,
]
