// The options that the player finds again: a row for each, with its key in storage, how it stands before he has chosen,
// and how it is read. Whoever needs one reads and writes it here.
import { guardar, leer as leerTexto } from './preferencias'

export interface Guardada<T> {
  readonly clave: string
  readonly deFabrica: T
  /** A change on the title's screen is announced at once; else play takes it up when it begins. */
  readonly anuncia: boolean
  /** What the player has chosen; null where nothing is stored that can be read. */
  elegida(): T | null
  leer(): T
  guardar(valor: T): void
}

function guardada<T extends string | number | boolean>(
  clave: string,
  deFabrica: T,
  deTexto: (t: string) => T | undefined,
  anuncia: boolean,
): Guardada<T> {
  const elegida = () => deTexto(leerTexto(clave, '')) ?? null
  return {
    clave,
    deFabrica,
    anuncia,
    elegida,
    leer: () => elegida() ?? deFabrica,
    guardar: v => void guardar(clave, typeof v === 'boolean' ? (v ? '1' : '0') : String(v)),
  }
}

const siNo = (clave: string, deFabrica: boolean, anuncia = false) =>
  guardada<boolean>(clave, deFabrica, t => (t === '1' ? true : t === '0' ? false : undefined), anuncia)

/** One of several names; the first before he has chosen. */
const uno = <T extends string>(clave: string, valores: readonly [T, ...T[]], anuncia = false) =>
  guardada<T>(clave, valores[0], t => valores.find(v => v === t), anuncia)

/** Steps from 0 on; 2 leaves things as they are. */
const paso = (clave: string, cuantos: number, anuncia = false) =>
  guardada<number>(
    clave,
    2,
    t => {
      const v = t.trim() === '' ? Number.NaN : Number(t)
      return Number.isInteger(v) && v >= 0 && v < cuantos ? v : undefined
    },
    anuncia,
  )

export const VISTAS = ['primera', 'hombro', 'arriba'] as const
export const FILTROS = ['ninguno', 'consola', 'crt', 'tv'] as const
/** How many steps there are. */
export const PASOS = { dificultad: 5, brillo: 7, contraste: 5, color: 5 } as const

/** All that the title's screen shows and keeps. */
export const GUARDADA = {
  vista: uno('hw_vista', VISTAS),
  /** 0 very easy to 4 extreme. */
  dificultad: paso('hw_dif', PASOS.dificultad),
  sombras: siNo('hw_sombras', true),
  sonido: siNo('hw_sonido', true),
  /** Play begins in the headset. */
  vr: siNo('hw_vr', false),
  pantallaCompleta: siNo('hw_pantalla', true),
  /** All weapons and items. */
  todo: siNo('hw_todo', false),
  debug: siNo('hw_debug', false),
  pixel: siNo('hw_pixel', true, true),
  filtro: uno('hw_filtro', FILTROS, true),
  /** In the headset scenes play around the player, else on a screen. */
  vrcine: siNo('hw_vrcine', true, true),
  brillo: paso('hw_brillo', PASOS.brillo, true),
  contraste: paso('hw_contraste', PASOS.contraste, true),
  color: paso('hw_color', PASOS.color, true),
  poligonos: siNo('hw_poligonos', true, true),
}

export type ClaveGuardada = keyof typeof GUARDADA
export type Guardadas = {
  [K in ClaveGuardada]: (typeof GUARDADA)[K] extends Guardada<infer T> ? T : never
}
export const CLAVES = Object.keys(GUARDADA) as ClaveGuardada[]

export const leerTodas = (): Guardadas =>
  Object.fromEntries(CLAVES.map(k => [k, GUARDADA[k].leer()])) as Guardadas

export function guardarTodas(o: Guardadas): void {
  const una = <K extends ClaveGuardada>(k: K) => (GUARDADA[k] as Guardada<Guardadas[K]>).guardar(o[k])
  CLAVES.forEach(una)
}

/** The light of the stages; the game's own menu keeps it. */
export const LUZ_ELEGIDA = uno('hw_luz', ['original', 'moderna'])
