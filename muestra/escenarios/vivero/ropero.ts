// A closet off the corridor, behind a folding door that opens to whoever stands before it, on either side. Nobody looks
// into it from outside: a place to let the round go by.
import { PARED } from '../../../visor/comun/tipos_nivel'
import type { Libreto } from '../../guion/libreto'
import { cosa } from '../../mundo/cosas'
import type { Escenario } from '../../mundo/escenario'
import { colgante } from '../../mundo/utileria'
import type { Aporte } from '../aporte'

const PUERTA = 'VIVERO_PLEGADIZA'
const UMBRAL = 'viv_ropero'

/** Middle of its door, and the corridor's northern wall. */
const X = 4
const Z = -12.4

export const ropero: Aporte = {
  nombre: 'ropero',
  mundo,
  guion,
}

function mundo(e: Escenario): void {
  e.hueco(X - 1, X + 1, 0, 2.6, Z - 2.2, Z - 0.3, 'oficina')
  e.hueco(X - 0.75, X + 0.75, 0, 2.5, Z - 0.3, Z)
  colgante(e, [X, 2.6, Z - 1.4], 0.2, 'verde', { fuerza: 0.8, alcance: 3.5 })
  e.actor('DOOR2', PUERTA, [X, 0, Z - 0.15])
  e.pared([X - 0.75, 0, Z - 0.15], [X + 0.75, 0, Z - 0.15], 2.5, PARED.jugador | PARED.sinRadar)
  e.trampa(UMBRAL, X - 0.9, X + 0.9, 0, 2, Z - 1, Z + 0.75)
  cosa(e, 'racion', [X + 0.5, 0, Z - 1.8])
}

function guion(l: Libreto): void {
  l.alEntrar(UMBRAL, () => l.mensaje(PUERTA, 'ABRE'))
  l.alSalir(UMBRAL, () => l.mensaje(PUERTA, 'CIERRA'))
}
