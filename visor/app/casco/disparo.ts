// The fire button of the headset: the shot leaves the hand that holds the weapon.
import { enVR } from '../escena_base'
import { E } from '../estado'
import { disparar, soltarDisparo } from '../jugador/acciones'
import { ponerPersonaje } from '../museo/poner'

export function dispararVR(): void {
  if (!enVR() || E.modo !== 'escenarios') return
  if (E.juego?.activo) disparar()
  // Without rules there is nobody to shoot at: somebody is put there.
  else void ponerPersonaje()
}

export const soltarVR = soltarDisparo
