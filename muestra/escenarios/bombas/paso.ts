// Behind grates from the store to the switch: the way that no guard walks.
import type { Libreto } from '../../guion/libreto'
import type { Bloque } from '../../mundo/bloques'
import { type Escenario, RUMBO } from '../../mundo/escenario'
import { puerta } from '../../mundo/mecanismos'
import { foco } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { BOMBAS, PASO } from './nombres'

export const paso: Aporte = {
  nombre: 'paso',
  mundo,
  guion,
}

function mundo(e: Escenario): void {
  const { x } = PASO
  const [fondo, boca] = [-1, 0.6]
  // As far as the store's wall, or a strip would be left between the two, and stand alone in the view from above.
  e.hueco(x - 0.75, x + 0.85, 0, 2.8, boca, 1.6, 'oficina')
  const ducto: Bloque = [x - 0.45, x + 0.45, 0, 0.7, fondo, boca]
  e.hueco(...ducto, 'ducto')
  e.ducto(...ducto)
  for (const [i, nombre] of BOMBAS.rejas.entries())
    puerta(e, nombre, [x, 0, i ? fondo - 0.04 : boca + 0.04], {
      eje: 'x',
      ancho: 0.9,
      alto: 0.7,
      hacia: 'arriba',
      nivel: null,
      textura: 'rejilla',
    })
  foco(e, [x, 1.75, boca], 'sur', 'verde', { fuerza: 0.9, alcance: 4, tam: 0.16 })
  foco(e, [x, 1.75, fondo], 'norte', 'verde', { fuerza: 0.7, alcance: 3.5, tam: 0.16 })
  e.trampa(BOMBAS.zonas.rejaSur, x - 0.75, x + 0.75, 0, 2, boca, 2)
  e.trampa(BOMBAS.zonas.rejaNorte, x - 0.75, x + 0.75, 0, 2, fondo - 1.3, fondo)
}

function guion(l: Libreto): void {
  const { rejas, zonas } = BOMBAS
  l.reptar(zonas.rejaSur, rejas, [PASO.x, 0, PASO.sur], RUMBO.norte)
  l.reptar(zonas.rejaNorte, rejas, [PASO.x, 0, PASO.norte], RUMBO.sur)
}
