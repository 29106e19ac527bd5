// Switches of the layer that saves draw calls, what it has done so far, and both for the browser's console.
import { guardar, interruptores, leer } from '../comun/preferencias'

/** For this load only. */
const pedido = interruptores.get('rend')

export const REND = {
  /** Everything here; read when a model is loaded, so a change affects later loads. */
  activo: pedido === '1' || (pedido !== '0' && leer('hw_rend') !== '0'),
  /** Joins the primitives of map pieces. */
  unir: true,
  /** Draws like meshes of a map's pieces together, and things that lie about. */
  unirMapa: true,
  /** Leaves out characters that the camera can't see. */
  recortarPersonajes: true,
  /** Draws a character's parts together. */
  unirPersonajes: interruptores.get('rendp') !== '0',
  /** Draws characters that look alike together. */
  tropas: true,
}

export interface AtlasHecho {
  nombre: string
  w: number
  h: number
  texturas: number
}

export const CUENTA = {
  /** Models merged, their meshes before and after, and those that had to stay alone. */
  piezas: 0,
  primitivasAntes: 0,
  mallasUnidas: 0,
  sueltas: 0,
  atlas: [] as AtlasHecho[],
  /** Time spent on merging, and on characters. */
  ms: 0,
  msPersonajes: 0,
  personajesRecortables: 0,
  personajesSinRecorte: 0,
  personajesPreparados: 0,
  esqueletosAhorrados: 0,
  personajesUnidos: 0,
}

export function guardarRend(si: boolean): void {
  REND.activo = si
  guardar('hw_rend', si ? '1' : '0')
}

type Interruptor = Exclude<keyof typeof REND, 'activo'>
const esInterruptor = (k: string): k is Interruptor => k in REND && k !== 'activo'

const PUBLICOS = {
  __rendSet: (k: string, v: unknown) => (esInterruptor(k) ? (REND[k] = !!v) : undefined),
  __rendInfo: () => ({ activo: REND.activo, ...CUENTA, atlas: CUENTA.atlas.slice(-12) }),
}
if (typeof window !== 'undefined') Object.assign(window, PUBLICOS)
