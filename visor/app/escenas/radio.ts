// A radio call between two scenes: the radio stands over black until the player closes it.
import { Color } from 'three'
import { registrar } from '../../comun/registro'
import type { PasoCadena } from '../../demo'
import { guion } from '../enlaces/guion_vivo'
import { R } from '../escena_base'
import { E } from '../estado'
import { PASOS } from '../orden'

/** Seconds within which a call must have opened the radio. */
const ABRE = 4
/** Opens it at once. */
const DIRECTA = 3

let llamada: { fin: () => void; t: number; abrio: boolean } | null = null

/** A call stands between two scenes now. */
export const hayRadioCadena = (): boolean => llamada !== null

/** Completes when the call is over, or at once where nobody can call. */
export function radioDeCadena({ radio: sola, radio_c }: PasoCadena): Promise<void> {
  const [frecuencia, codigo, modo] = radio_c ?? [sola ?? 0, 0, DIRECTA]
  const r = E.vocast
  if (!r?.listo || !frecuencia || !codigo) {
    registrar('demo', `radio ${frecuencia}: passed over`)
    return Promise.resolve()
  }
  guion.radioOff = false
  guion.procCallback = -1
  r.llamadaEntrante(frecuencia, codigo, modo || DIRECTA)
  return new Promise(fin => {
    llamada = { fin, t: 0, abrio: false }
  })
}

/** The chain is stopped: its call doesn't stay open behind what comes next. */
export function colgarRadioCadena(): void {
  if (!llamada) return
  const { fin } = llamada
  llamada = null
  E.vocast?.cerrarDelTodo()
  fin()
}

const fondo = new Color()

/** A frame of the pending call; false when there is none. */
export function dibujarRadioCadena(dtReal: number): boolean {
  if (!llamada) return false
  llamada.t += dtReal
  PASOS.vocast?.(0, dtReal)
  if (E.vocast?.abierto) llamada.abrio = true
  else if (llamada.abrio || llamada.t > ABRE) {
    const { fin } = llamada
    llamada = null
    fin()
  }
  if (E.paneles?.dibujarSolo()) return true
  const alfa = R.getClearAlpha()
  R.getClearColor(fondo)
  R.setClearColor(0, 1)
  R.clear()
  R.setClearColor(fondo, alfa)
  return true
}
