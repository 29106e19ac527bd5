// Where records are stored on this device.
import { enDisco, guardarDuradero } from '../comun/duradero'
import { leerJson } from '../comun/preferencias'
import { RANURA_AUTO, RANURAS, type Ranura } from './constantes'
import { type Guardada, type Resumen, resumenDe, validar } from './registro'

export const ALMACEN = { prefijo: '' }

export interface FilaRanura {
  ranura: Ranura
  datos: Guardada | null
  resumen: Resumen | null
}

/** The radio's own page writes the same three slots. */
export const claveRanura = (r: Ranura): string =>
  `${ALMACEN.prefijo}${r === RANURA_AUTO ? 'qvr_partida_auto' : `qvr_vocast_save_${r}`}`

/** Null for an empty slot, and for one that can't be read. */
export function leerRanura(r: Ranura): Guardada | null {
  try {
    return validar(leerJson(claveRanura(r)))
  } catch {
    return null
  }
}

/** False when the browser refused; then the slot keeps what it had. */
export const escribirRanura = (r: Ranura, datos: Guardada): boolean =>
  guardarDuradero(claveRanura(r), JSON.stringify(datos))

/** Completes once what was written there outlives a browser that dies. */
export const ranuraEnDisco = (r: Ranura): Promise<void> => enDisco(claveRanura(r))

export const esRanura = (v: unknown): v is Ranura =>
  v === RANURA_AUTO || (Number.isInteger(v) && Number(v) >= 0 && Number(v) < RANURAS)

export const listar = (): FilaRanura[] =>
  ([0, 1, 2, RANURA_AUTO] as const).map(ranura => {
    const datos = leerRanura(ranura)
    return { ranura, datos, resumen: datos && resumenDe(datos) }
  })
