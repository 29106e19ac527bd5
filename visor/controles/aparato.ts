// The device that the player pressed last, and what is written on the key or button that does something there.
// Whatever the page says of keys and buttons asks here, each time that it shows it.
import { Oyentes } from '../comun/oyentes'
import { alCambiarIdioma, enIngles } from '../idioma'
import { TACTIL } from './ajustes_tactil'
import { alCambiar } from './cambios'
import { teclasDe, traduccion } from './configuracion'
import { mandoConectado } from './mandos'
import { nombreAccionMando } from './nombres_mando'
import { rotuloTecla } from './nombres_tecla'
import { botonQuestDe } from './quest'

export type Aparato = 'teclado' | 'mando' | 'tactil' | 'casco'

let usado: Aparato | null = null
let enCasco = (): boolean => false
const cambia = new Oyentes<void>('controles')

export const aparato = (): Aparato =>
  enCasco() ? 'casco' : (usado ?? (mandoConectado() ? 'mando' : TACTIL ? 'tactil' : 'teclado'))

/** What the listeners were told last. */
let dicho: Aparato | null = null
function revisar(): void {
  const a = aparato()
  if (a === dicho) return
  dicho = a
  cambia.avisar()
}

/** The player has pressed something there. */
export function usar(a: Aparato): void {
  usado = a
  revisar()
}

/** Worn sticks never rest at zero: a real push tells that the pad is used. */
const EMPUJADA = 0.5
const empujada = (eje: number) => Math.abs(eje) > EMPUJADA

/**
 * Once a display frame: a pad tells nobody when it is pressed, nor a headset when it is put on. A pad that is played
 * back doesn't count.
 */
export function mirarAparato(): void {
  const g = mandoConectado()
  if (g && (g.buttons.some(b => b.pressed) || g.axes.some(empujada))) usado = 'mando'
  revisar()
}

/** What menus call their two answers: whatever key or button gives them. */
const MENU = {
  ok: { teclas: ['Enter', 'Space'], boton: 'circulo' },
  volver: { teclas: ['Escape'], boton: 'cruz' },
} as const
const deMenu = (accion: string) => (accion === 'ok' || accion === 'volver' ? MENU[accion] : null)

/** The key that arrives as this one: the player may have given it to something else. */
function fisica(codigo: string): string | undefined {
  for (const [de, a] of traduccion) if (a === codigo) return de
  return traduccion.has(codigo) ? undefined : codigo
}

/** Name of the key that arrives as this one. */
export const nombreLlega = (codigo: string): string => rotuloTecla(fisica(codigo))

const SIGNOS: Readonly<Record<string, string>> = { circulo: '○', cruz: '✕', cuadrado: '□', triangulo: '△' }

/** L1 to R2 are written large, on the screen and in the headset's settings. */
const enGrande = (boton: string): string => (/^[lr][12]$/.test(boton) ? boton.toUpperCase() : boton)

/** The sign that each button on the screen bears: the word beside it changes with what it does. */
const rotuloTactil = (boton: string): string =>
  SIGNOS[boton] ?? (boton === 'select' ? 'VOCAST' : /^[lr][12]$/.test(boton) ? enGrande(boton) : '—')

const NOMBRES: Readonly<Record<Aparato, (accion: string) => string>> = {
  teclado: a => rotuloTecla(deMenu(a)?.teclas.map(fisica).find(Boolean) ?? teclasDe(a)[0]),
  mando: a => nombreAccionMando(deMenu(a)?.boton ?? a),
  tactil: a => rotuloTactil(deMenu(a)?.boton ?? a),
  casco: a => botonQuestDe(deMenu(a)?.boton ?? enGrande(a), enIngles()) ?? '—',
}

/** Name of what performs an action of `ACCIONES`, or `ok` and `volver` in menus, on the device of the moment. */
export const nombreDe = (accion: string): string => NOMBRES[aparato()](accion)

/** Calls `fn` when names may read differently: another device, other keys, another language. */
export function alCambiarNombres(fn: () => void): void {
  cambia.agregar(fn)
}

/** `si`: whether the headset presents. Then its controllers are what the player holds. */
export function ponerCasco(si: () => boolean): void {
  enCasco = si
}

/** Before every other listener: some keep what they hear to themselves. */
export function instalarAparato(): void {
  addEventListener('keydown', () => usar('teclado'), true)
  addEventListener('pointerdown', e => usar(e.pointerType === 'mouse' ? 'teclado' : 'tactil'), true)
  const avisar = () => cambia.avisar()
  alCambiar(avisar)
  alCambiarIdioma(avisar)
}
