// The yard with everything that tests measure, and a lift that answers.
import { PALABRA } from '../../../visor/comun/palabras'
import { type Libreto, no } from '../../guion/libreto'
import { type Escenario, RUMBO } from '../../mundo/escenario'
import { ascensor, bulto, puerta } from '../../mundo/mecanismos'
import { SONIDO } from '../../sonido/nombres'
import type { Aporte } from '../aporte'
import { PRUEBA } from './nombres'

/**
 * Joins a stage builder and a script under one name. The builder lays a walled yard from solids
 * and cuts, then adds mechanisms, water and trap boxes. The script holds no reference to them: the
 * ids in PRUEBA tie both halves together, so an id must be the same in each.
 */
export const patio: Aporte = {
  nombre: 'patio',
  mundo,
  guion,
}

function mundo(e: Escenario): void {
  e.solido(-12.4, 12.4, -1.6, 0, -12.4, 12.4, 'hormigon')
  for (const [a, b] of [
    [-12.4, -12],
    [12, 12.4],
  ] as const) {
    // Each pair serves first as x bounds, then as z bounds, so two passes give four walls.
    e.solido(a, b, 0, 3, -12.4, 12.4, 'hormigon')
    e.solido(-12.4, 12.4, 0, 3, a, b, 'hormigon')
  }

  // The wall with the door and the duct.
  e.solido(-12, 12, 0, 3, -6.4, -6, 'hormigon')
  e.hueco(-0.6, 0.6, 0, 2.1, -6.4, -6)
  puerta(e, PRUEBA.puerta, [0, 0, -6.2], { eje: 'x' })
  e.solido(-10, -8, 0, 1.2, -6, -4.5, 'chapa')
  // One cut goes through both the wall (z -6.4 to -6) and the box before it (to -4.5), so both are
  // laid first.
  e.hueco(-9.45, -8.55, 0, 0.7, -6.4, -4.5)
  e.ducto(-9.45, -8.55, 0, 0.7, -6.4, -4.5)

  // The lift and its deck.
  e.hueco(9, 11, -0.15, 0, -11, -9)
  ascensor(e, PRUEBA.ascensor, [10, 0, -10], { ancho: 2, fondo: 2, sube: 3, botones: true })
  bulto(e, PRUEBA.bulto, [9.5, 0, -10.5], 0.5, 'cajon')
  // Its top at 3 matches the lift's rise of 3, and it starts at z -9, where the shaft ends.
  e.solido(8.9, 12, 2.8, 3, -9, -6.4, 'chapa')

  e.escalera(6, 8, 0, 1, -1.5, 0, 'norte', 'hormigon')
  e.solido(6, 8, 0, 1, -3.5, -1.5, 'hormigon')
  e.solido(10, 11, 0, 1, -1.5, -0.5, 'cajon')
  e.solido(10, 11, 0, 1, 0.5, 1.5, 'cajon')

  e.solido(-9, -6, 0.9, 1.5, -2, 0, 'hormigon')
  e.solido(-9.9, -8.8, 0, 3, 1.5, 2.8, 'hormigon')
  e.solido(-9.9, -8.8, 0, 3, 4, 5, 'hormigon')

  e.hueco(-10, -6, -1.2, 0, 6, 10)
  e.escalera(-7.8, -6, -1.2, 0, 6, 7.2, 'este', 'hormigon')
  // The surface lies 0.05 below the yard, leaving 1.15 of water in the 1.2 pit.
  e.agua(PRUEBA.agua, -10, -6, -1.2, -0.05, 6, 10)

  e.vista({ inclinacion: 640, distancia: 10 })
  e.trampa(PRUEBA.zona, -1, 1, 0, 2, -1, 1)
  e.salida(PRUEBA.salida, 10.4, 12, 0, 2, 10.4, 12, 'prueba', { p: [0, 0, 8], rumbo: RUMBO.norte })
  e.inicio(PRUEBA.inicio, RUMBO.norte)
  e.ronda(PRUEBA.guardia, PRUEBA.ronda)
  e.lampara({ p: [0, 2.8, -9], color: [1, 0.62, 0.25], fuerza: 1.6, alcance: 8 })
  e.actor('ASIOTOKUN', 'PRUEBA_PASOS', [0, 0, 0], { opts: { f: [169, 168, 169, 168, 169, 168, 169, 168] } })
}

function guion(l: Libreto): void {
  // The action button in the middle of the yard sends the lift up and down in turn.
  const arriba = l.bandera('arriba')
  l.poner(arriba, 0)
  // The flag changes on arrival, not on the press: a second press during the first ride up still
  // finds 0 and asks for up again.
  l.alMoverse(PRUEBA.ascensor, PALABRA.LLEGA_ARRIBA, () => l.poner(arriba, 1))
  l.alMoverse(PRUEBA.ascensor, PALABRA.LLEGA_ABAJO, () => l.poner(arriba, 0))
  l.alPulsar(PRUEBA.zona, () =>
    l.si(
      no(arriba),
      () => l.subir(PRUEBA.ascensor),
      () => l.bajar(PRUEBA.ascensor),
    ),
  )

  l.alAlertar({ alerta: () => l.sonar(SONIDO.bocina) })
}
