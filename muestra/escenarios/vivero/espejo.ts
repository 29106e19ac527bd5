// A shaving mirror in the guard post. What one sees in it is a small room behind the wall.
import { PALABRA } from '../../../visor/comun/palabras'
import type { Libreto } from '../../guion/libreto'
import { mm } from '../../mundo/bloques'
import type { Escenario } from '../../mundo/escenario'
import type { Aporte } from '../aporte'

const ESPEJO = 'VIVERO_ESPEJO'
const CERCA = 'viv_espejo'

/** Plane of the glass; from and to along z; lower and upper edge. */
const X = -4
const Z = [-9.1, -7.9] as const
const Y = [0.8, 2] as const
/** Depth of what lies behind, and so how far from the glass one is still seen. */
const HONDO = 1.5

export const espejo: Aporte = {
  nombre: 'espejo',
  mundo,
  guion,
}

function mundo(e: Escenario): void {
  e.hueco(X + 0.1, X + HONDO, 0, 2.8, -9.4, -7.6, 'oficina')
  e.hueco(X, X + 0.1, ...Y, ...Z)
  e.lampara({ p: [X + 0.9, 2.5, -8.4], color: [1, 0.62, 0.3], fuerza: 0.9, alcance: 3.5 })
  // From above it isn't there: a lid as dark as the void round it, on which whoever looks from the south looks down.
  e.malla.plano('encalado', [X + 0.02, 2.82, -6.4], [HONDO + 0.2, 0, 0], [0, 0, -3], {
    luz: [0.002, 0.004, 0.009],
    paso: 9,
  })
  const marco = (b: readonly [number, number], z: readonly [number, number]) =>
    e.malla.caja('acero_crema', X - 0.04, X + 0.02, ...[...b], ...[...z])
  marco([Y[0] - 0.06, Y[0]], [Z[0] - 0.06, Z[1] + 0.06])
  marco([Y[1], Y[1] + 0.06], [Z[0] - 0.06, Z[1] + 0.06])
  marco(Y, [Z[0] - 0.06, Z[0]])
  marco(Y, [Z[1], Z[1] + 0.06])
  e.malla.plano('reflejo', [X + 0.01, Y[0], Z[0]], [0, 0, Z[1] - Z[0]], [0, Y[1] - Y[0], 0], {
    luz: [0.8, 0.8, 0.8],
    paso: 9,
  })
  // Nothing passes.
  e.pared([X, 0, Z[0]], [X, 0, Z[1]], 2.8)
  e.actor('MIRROR', ESPEJO, [X, Y[0], -8.5], { opts: { m: [0], p: [mm(X), 0, 0] } })
  e.trampa(CERCA, X - HONDO + 0.1, X, 0, 2, -9.4, -7.4)
}

function guion(l: Libreto): void {
  l.alEntrar(CERCA, () => l.mensaje(ESPEJO, 'ON2', PALABRA.ORVEK))
  l.alSalir(CERCA, () => l.mensaje(ESPEJO, 'OFF2', PALABRA.ORVEK))
}
