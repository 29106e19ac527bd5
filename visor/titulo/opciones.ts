// The player's options in one plain record: read from storage and from the modules that keep some of them, and
// written back.
import { PASOS } from '../ajustes_imagen'
import { caption, monoGuardado } from '../caption'
import { guardar, leer, leerSi } from '../comun/preferencias'
import { vibraActiva } from '../controles'
import { todoDesbloqueado } from '../desbloqueo'
import { FILTROS, type Filtro } from '../filtro_pantalla'
import { idioma } from '../idioma'

export { FILTROS }

export const VISTAS = ['primera', 'hombro', 'arriba'] as const
export const DIFICULTADES = 5
const NORMAL = 2

export interface Opciones {
  vista: (typeof VISTAS)[number]
  /** 0 very easy to 4 extreme. */
  dificultad: number
  sombras: boolean
  sonido: boolean
  /** Play begins in the headset. */
  vr: boolean
  pantallaCompleta: boolean
  /** All weapons and items. */
  todo: boolean
  desbloqueado: boolean
  /** Who is played: `orvek`, or another character's id. */
  personaje: string
  caption: boolean
  mono: boolean
  vibra: boolean
  controles: 'configurar'
  debug: boolean
  pixel: boolean
  filtro: Filtro
  /** Steps of the picture; 2 leaves it as it is. */
  brillo: number
  contraste: number
  color: number
  poligonos: boolean
  /** In the headset scenes play around the player, else on a screen. */
  vrcine: boolean
  /** Language codes. */
  texto: string
  voz: string
}

export const PERSONAJE = 'orvek'

/** Who else can be played in the player character's place, and which one is chosen. */
export interface EleccionPersonaje {
  readonly otros: readonly { id: string; rotulo: string }[]
  readonly actual: string
  /** Stores the choice and tells everybody. */
  poner(id: string): void
}

/** What the page tells the options. */
export const pagina = {
  /** The game shows in a headset now. */
  enVR: (): boolean => false,
  /** Set by whoever brings such characters. */
  personaje: null as EleccionPersonaje | null,
}

/** A stored step; anything but a whole number within the range reads as the middle one. */
function paso(clave: string, cuantos: number): number {
  const t = leer(clave, '').trim()
  const v = t === '' ? Number.NaN : Number(t)
  return Number.isInteger(v) && v >= 0 && v < cuantos ? v : NORMAL
}

const uno = <T extends string>(valores: readonly T[], clave: string): T => {
  const v = leer(clave)
  return valores.find(x => x === v) ?? valores[0]
}

export const enPantallaCompleta = (): boolean =>
  typeof document !== 'undefined' && Boolean(document.fullscreenElement)

/** A browser may refuse. */
export async function ponerPantallaCompleta(si: boolean): Promise<void> {
  try {
    if (si) await document.documentElement.requestFullscreen({ navigationUI: 'hide' })
    else await document.exitFullscreen()
  } catch {
    // the option then follows what the page really shows
  }
}

const personaje = (): string => pagina.personaje?.actual ?? PERSONAJE

export const leerOpciones = (): Opciones => ({
  vista: uno(VISTAS, 'hw_vista'),
  dificultad: paso('hw_dif', DIFICULTADES),
  sombras: leerSi('hw_sombras', true),
  sonido: leerSi('hw_sonido', true),
  vr: leerSi('hw_vr', false),
  pantallaCompleta: enPantallaCompleta() || leerSi('hw_pantalla', true),
  todo: leerSi('hw_todo', false),
  desbloqueado: todoDesbloqueado(),
  personaje: personaje(),
  caption: caption.on,
  mono: monoGuardado(),
  vibra: vibraActiva(),
  controles: 'configurar',
  debug: leerSi('hw_debug', false),
  pixel: leerSi('hw_pixel', true),
  filtro: uno(FILTROS, 'hw_filtro'),
  brillo: paso('hw_brillo', PASOS.brillo),
  contraste: paso('hw_contraste', PASOS.contraste),
  color: paso('hw_color', PASOS.color),
  poligonos: leerSi('hw_poligonos', true),
  vrcine: leerSi('hw_vrcine', true),
  texto: idioma.elegido.texto,
  voz: idioma.elegido.voz,
})

/** Reads again what the menus in play may change while the title is up. */
export function refrescarCompartidas(o: Opciones): void {
  o.todo = leerSi('hw_todo', false)
  o.desbloqueado = todoDesbloqueado()
  o.personaje = personaje()
}

const CLAVES = {
  vista: 'hw_vista',
  dificultad: 'hw_dif',
  sombras: 'hw_sombras',
  sonido: 'hw_sonido',
  vr: 'hw_vr',
  pantallaCompleta: 'hw_pantalla',
  todo: 'hw_todo',
  debug: 'hw_debug',
  pixel: 'hw_pixel',
  filtro: 'hw_filtro',
  vrcine: 'hw_vrcine',
  brillo: 'hw_brillo',
  contraste: 'hw_contraste',
  color: 'hw_color',
  poligonos: 'hw_poligonos',
} as const satisfies Partial<Record<keyof Opciones, string>>

const enTexto = (v: string | number | boolean): string =>
  typeof v === 'boolean' ? (v ? '1' : '0') : String(v)

/** Writes what no other module keeps. */
export function guardarOpciones(o: Opciones): void {
  for (const [k, clave] of Object.entries(CLAVES) as [keyof typeof CLAVES, string][])
    guardar(clave, enTexto(o[k]))
}
