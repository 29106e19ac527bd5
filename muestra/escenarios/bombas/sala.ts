// The hall: gallery, railings, roof lights.
import type { Escenario } from '../../mundo/escenario'
import { MATERIALES } from '../../mundo/materiales'
import { colgante, enPared, poste } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { FOSO } from './nombres'

/** Without a rim: it would hang over the pit in the view from above, which has no roof. */
const CLARABOYA = { ...MATERIALES.acero, lados: null }

export const sala: Aporte = {
  nombre: 'sala',
  mundo,
}

function mundo(e: Escenario): void {
  // The rock into which everything is cut.
  e.solido(-20, 26, -6.4, 5.1, -15, 16, 'hormigon')
  e.hueco(-10, 10, FOSO, 5, -7, 7, 'maquinas')
  const piso = [-0.25, 0] as const
  e.solido(-10, 10, ...piso, 4.4, 7, 'pasarela')
  e.solido(-10, 10, ...piso, -7, -4.4, 'pasarela')
  e.solido(-10, -7.4, ...piso, -4.4, 4.4, 'pasarela')
  e.solido(7.4, 10, ...piso, -4.4, 4.4, 'pasarela')
  // The gallery hangs from the roof: a pillar below would stand before whoever is in the pit. Its fourth corner rests on
  // the stairs, where one would stand before whoever comes up.
  for (const [x, z] of [
    [-7.4, -4.4],
    [7.1, -4.4],
    [7.1, 4.1],
  ] as const)
    poste(e, [x, x + 0.3, -0.25, 5, z, z + 0.3], 'acero')
  // Railings, with gaps for the stairs (west end of the south side) and the lift (east side).
  const baranda = (x0: number, z0: number, x1: number, z1: number) =>
    e.reja('baranda', [x0, 0, z0], [x1, 0, z1], 1)
  baranda(-5.8, 4.4, 7.4, 4.4)
  baranda(-7.4, -4.4, 7.4, -4.4)
  baranda(-7.4, -4.4, -7.4, 4.4)
  baranda(7.4, -4.4, 7.4, -1.1)
  baranda(7.4, 1.1, 7.4, 4.4)
  // The roof lights throw the moon into the pit.
  for (const x of [-5.6, -1.2, 3.2]) {
    e.hueco(x, x + 2.4, 5, 5.1, -3.4, 2.6, CLARABOYA)
    e.malla.plano('haz_frio', [x + 0.2, -3.4, 0.3], [2, 0, 0], [0, 8.2, -1.8], {
      entera: true,
      paso: 20,
      luz: [0.8, 0.8, 0.8],
    })
  }
  for (const z of [-5.7, 5.7])
    for (const x of [-6, 0, 6]) colgante(e, [x, 5, z], 1.7, 'sodio', { fuerza: 2.6, alcance: 7.5 })
  colgante(e, [8.7, 5, 0], 1.7, 'sodio', { fuerza: 2.2, alcance: 7 })
  colgante(e, [-8.7, 5, 0], 1.7, 'sodio', { fuerza: 1.6, alcance: 6 })
  for (const x of [-8, -4, 4, 8]) enPared(e, 'ventana', [x, 2.4, 7], 'norte', 1.4, 1.6)
  for (const x of [-8, -4.4, 4.4]) enPared(e, 'ventana', [x, 2.4, -7], 'sur', 1.4, 1.6, { grueso: 0.05 })
}
