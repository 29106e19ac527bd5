// In from the pump house: a porch of glass, from which one sees all the rounds before anybody sees in.

import type { V3 } from '../../mundo/horno'
import { puerta } from '../../mundo/mecanismos'
import { maceta, vidriera } from '../../mundo/plantas'
import { colgante, enPared, foco } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { LLEGADAS } from '../llegadas'
import { VIDRIOS, VIVERO } from './nombres'

export const entrada: Aporte = {
  nombre: 'entrada',
  mundo: e => {
    e.inicio(LLEGADAS.viveroSur.p, LLEGADAS.viveroSur.rumbo)
    e.hueco(-1.4, 1.4, 0, 2.8, 14.4, 19, 'oficina')
    e.hueco(-0.7, 0.7, 0, 2.1, 14, 14.4)
    puerta(e, VIVERO.puertas.sur, [0, 0, 14.2], {
      eje: 'x',
      ancho: 1.4,
      textura: 'puerta_azul',
      opts: { a: [1] },
    })
    colgante(e, [0, 2.8, 15.1], 0.25, 'frio', { tubo: 'x', fuerza: 1.3, alcance: 6 })
    // The glasshouse grows in here, and its light falls on it.
    e.lampara({ p: [0, 1.6, 15.4], color: [0.6, 1, 0.7], fuerza: 1.3, alcance: 3.6 })
    const trepa = (o: V3, u: V3, alto: number) =>
      e.malla.plano('enredadera', o, u, [0, alto, 0], { entera: true })
    trepa([-1.36, 1.3, 16.1], [0, 0, -1.7], 1.5)
    trepa([1.36, 1.5, 14.4], [0, 0, 1.3], 1.3)
    trepa([-1.4, 2.14, 14.44], [2.8, 0, 0], 0.66)
    enPared(e, 'puerta_azul', [0, 0, 19], 'norte', 1.2, 2.1, { grueso: 0.06 })
    enPared(e, 'cartel_bombas', [0, 2.2, 19], 'norte', 1.2, 0.3)
    enPared(e, 'cartel_vivero', [0, 2.25, 14], 'norte', 1.6, 0.4)
    e.salida(VIVERO.zonas.alSur, -1.4, 1.4, 0, 2.6, 17.6, 19, 'bombas', LLEGADAS.bombasNorte)

    // The porch: open on both sides, glass ahead.
    const { a, b } = VIDRIOS.porche
    vidriera(e, [-2.4, 0, 11], a)
    vidriera(e, b, [2.4, 0, 11])
    for (const x of [-2.4, 2.4]) vidriera(e, [x, 0, 11], [x, 0, 12.4])
    maceta(e, -1.85, 11.6, 0.15)
    maceta(e, 1.85, 11.6, 0.15)
    foco(e, [-1.6, 2.5, 14], 'norte', 'verde', { fuerza: 1, alcance: 4.5, tam: 0.2 })
    e.trampa(VIVERO.zonas.porche, -2.4, 2.4, 0, 2, 11, 14)
  },
}
