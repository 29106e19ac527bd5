// The bank in the south, from which one looks over everything.
import { type Escenario, RUMBO } from '../../mundo/escenario'
import { bolsas, enPared, foco } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { SALINA } from './nombres'

export const banco: Aporte = {
  nombre: 'banco',
  mundo,
}

function mundo(e: Escenario): void {
  e.solido(-9, 7, 0, 1, 22.4, 26.4, 'tierra')
  e.solido(-9, -3.6, 1, 1.8, 22.4, 22.8, 'hormigon')
  e.solido(-0.4, 7, 1, 1.8, 22.4, 22.8, 'hormigon')
  e.escalera(-3.6, -0.4, 0, 1, 20.9, 22.4, 'sur', 'hormigon')
  e.solido(4, 5, 1, 2, 24, 25, 'cajon')
  e.solido(5, 6, 1, 2, 24, 25, 'cajon')
  e.solido(4.5, 5.5, 2, 3, 24, 25, 'cajon_verde')
  bolsas(e, -7.6, 24, 1, 4)
  enPared(e, 'cartel_salobre', [-5, 1.5, 26.4], 'norte', 1.8, 0.9)
  // Over the company's name: what little light there is on the bank.
  foco(e, [-5, 2.52, 26.4], 'norte', 'sodio', { fuerza: 0.9, alcance: 8, tam: 0.16 })
  e.trampa(SALINA.zonas.mirador, -9, 7, 1, 3, 22.4, 26.4)
  e.inicio([-1.5, 1, 23.5], RUMBO.norte)
}
