// A room's camera file: what the game's camera reads of it, and what the room adds. It says where the camera stands
// during the briefing, the entry and at the goal, and what happens then, tick by tick.
import { type AccionCamara, acciones, type DatosCamara, leerDatos } from '../camara_juego'
import { esNumero, esRegistro, listaDe, numeros, registro, texto } from '../comun/leer'

/** Something that a timeline starts, at its tick. */
export interface SucesoSala {
  t: number
  /** The player's arrival, the results. */
  chara: string
  mesg: readonly number[] | null
  /** An effect; a voice. */
  efecto: number | null
  voz: string | null
  /** The player may move, or press a button. */
  pad: boolean
}

export interface DatosSala extends Required<DatosCamara> {
  ventana: readonly AccionCamara[]
  ventana_ev: readonly SucesoSala[]
  inicial_ev: readonly SucesoSala[]
  llegada: readonly AccionCamara[]
  llegada_ev: readonly SucesoSala[]
}

function leerSuceso(v: unknown): SucesoSala | null {
  const { t, chara, mesg, sound, pad } = registro(v)
  if (!esNumero(t, 0, 100_000)) return null
  const { e, v: voz } = registro(sound)
  const palabras = numeros(mesg)
  const [id] = Array.isArray(voz) ? voz : []
  return {
    t,
    chara: texto(chara),
    mesg: palabras.length ? palabras : null,
    efecto: numeros(e)[2] ?? null,
    voz: typeof id === 'string' || typeof id === 'number' ? String(id) : null,
    pad: esRegistro(pad) && 's' in pad,
  }
}

const sucesos = (v: unknown) => listaDe(v, leerSuceso)

export function leerDatosSala(v: unknown): DatosSala | null {
  if (!esRegistro(v)) return null
  return {
    ...leerDatos(v),
    ventana: acciones(v.ventana),
    ventana_ev: sucesos(v.ventana_ev),
    inicial_ev: sucesos(v.inicial_ev),
    llegada: acciones(v.llegada),
    llegada_ev: sucesos(v.llegada_ev),
  }
}
