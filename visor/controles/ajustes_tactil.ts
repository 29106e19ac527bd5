// How the controller on the phone's screen looks and feels.
import { guardar, interruptores } from '../comun/preferencias'
import { avisarCambio } from './cambios'
import { leerRegistro } from './guardado'

const CLAVE = 'hw_tactil'

const FABRICA = {
  /** Scale of the buttons. */
  tam: 1,
  opacidad: 1,
  /** Stick on the right, buttons on the left. */
  zurdo: false,
  invertirY: false,
  invertirX: false,
  /** 1.5 reaches the full throw with two thirds of the way. */
  sensPalanca: 1,
  sensMirar: 1,
  /** A short vibration at each touch. */
  vibraToque: true,
}

export type AjustesTactil = typeof FABRICA

/** The live record. */
export const tactil: AjustesTactil = { ...FABRICA }

const esClave = (k: string): k is keyof AjustesTactil => Object.hasOwn(FABRICA, k)
const sirve = (k: keyof AjustesTactil, v: unknown) => typeof v === typeof FABRICA[k] && !Number.isNaN(v)

function grabar(): void {
  guardar(CLAVE, JSON.stringify(tactil))
  avisarCambio()
}

export function ponerTactil(clave: string, valor: unknown): boolean {
  if (!esClave(clave) || !sirve(clave, valor)) return false
  Object.assign(tactil, { [clave]: valor })
  grabar()
  return true
}

export function restaurarTactil(): void {
  Object.assign(tactil, FABRICA)
  grabar()
}

for (const [k, v] of Object.entries(leerRegistro(CLAVE))) {
  if (esClave(k) && sirve(k, v)) Object.assign(tactil, { [k]: v })
}

/** The page is played by touch: a finger is the main pointer, or the address asks for it. */
export const TACTIL: boolean =
  interruptores.has('tactil') || (typeof matchMedia === 'function' && matchMedia('(pointer: coarse)').matches)
