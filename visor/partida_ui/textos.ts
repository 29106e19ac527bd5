// Words, sounds and colours of the session's menus.
import { decir } from '../idioma'
export const NIVELES = ['VERY EASY', 'EASY', 'NORMAL', 'HARD', 'EXTREME'] as const
export const MARCA_NIVEL: Readonly<Record<string, string>> = { 'VERY EASY': 'EXTRA' }

export const SE = { CURSOR: 31, OK: 32, ATRAS: 33, ZUMBADOR: 35 } as const

/** Titles and buttons are known by their Spanish words: this is how English reads them. */
const EN: Readonly<Record<string, string>> = {
  JUGAR: 'PLAY',
  VOLVER: 'BACK',
  IMPORTAR: 'IMPORT',
  EXPORTAR: 'EXPORT',
}
export const leida = (t: string): string => decir({ en: EN[t] ?? t, es: t })

/** The menus' font has capitals without accents. */
export const limpiar = (t: string): string =>
  t
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toUpperCase()
    .replaceAll('/', '-')

export const COLOR = {
  brillo: '#b4f4ac',
  nombre: '#9fd8a0',
  cuerpo: '#7fb08c',
  numero: '#5f8c6c',
  tenue: '#4f7a5c',
  borde: '#2f4a39',
  fondo: 'rgba(0, 4, 2, 0.97)',
  caja: 'rgba(4, 14, 8, 0.8)',
  elegida: 'rgba(0, 110, 60, 0.38)',
} as const

/** The blinking help line: its period, and how long it shows, in ms. */
export const PARPADEO = { ciclo: 2133, visible: 1733 } as const
