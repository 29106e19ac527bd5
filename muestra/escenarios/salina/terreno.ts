// Salt ground, the wall round the works, and the roads between the ponds.
import type { Escenario } from '../../mundo/escenario'
import type { Aporte } from '../aporte'

export const terreno: Aporte = {
  nombre: 'terreno',
  mundo,
}

function mundo(e: Escenario): void {
  e.solido(-31, 31, -2.4, 0, -27, 27, 'sal_gris')
  // Outside of the wall: there the night begins, and a phone held upright looks far down.
  e.lejos.plano('sal_gris', [-31, 0, 36], [62, 0, 0], [0, 0, -9], { paso: 3 })
  e.lejos.plano('hormigon', [-31, 0, 27], [62, 0, 0], [0, 2.6, 0], { paso: 3 })
  // The wall round the works, with wire on top; not in the south, where the view from above looks in over it.
  const muro = 'hormigon'
  e.solido(-31, -30.4, 0, 2.6, -27, 27, muro)
  e.solido(30.4, 31, 0, 2.6, -27, 27, muro)
  e.solido(-31, 31, 0, 2.6, 26.4, 27, muro)
  e.solido(-31, 31, 0, 2.6, -27, -26.4, muro)
  const alto = (a: [number, number], b: [number, number]) =>
    e.reja('alambrado', [a[0], 2.6, a[1]], [b[0], 2.6, b[1]], 1, { sinPared: true })
  alto([-30.7, -26.7], [-30.7, 26.7])
  alto([30.7, 26.7], [30.7, -26.7])
  // Roads of gravel between the ponds.
  const camino = (x0: number, x1: number, z0: number, z1: number) =>
    e.solido(x0, x1, -0.4, 0.02, z0, z1, 'ripio')
  camino(-9, -5, 8, 22)
  camino(-9, -5, -9, 4)
  camino(-22, 10, 4.6, 7.4)
  camino(-22, 28, -16, -10)
  camino(24, 28, -10, 20)
  camino(10.6, 24, 3, 6)
}
