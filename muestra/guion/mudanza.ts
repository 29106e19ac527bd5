// Two rooms in one place: walking into the middle of the first puts the second there, with its guard.
import { MUDANZA } from '../escenarios/mudanza'
import type { Historia } from './libreto'

export const mudanza: Historia = l => {
  const [a, b] = MUDANZA.mapas
  l.mostrarMapas(a)
  l.alEntrar(MUDANZA.centro, () => l.mostrarMapas(b))
}
