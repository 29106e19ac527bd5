// The corridor behind the eastern panes, where beams wait for whoever can't see them; and what nobody looks for.
import type { Bloque, Tramo } from '../../mundo/bloques'
import { mata, palmera, vidriera } from '../../mundo/plantas'
import { enPared, foco } from '../../mundo/utileria'
import { SONIDO } from '../../sonido/nombres'
import type { Aporte } from '../aporte'
import { LUGARES, VIDRIOS, VIVERO } from './nombres'

const X: Tramo = [11.6, 13.6]

export const rayos: Aporte = {
  nombre: 'rayos',
  mundo: e => {
    e.hueco(...X, 0, 2.8, -12.4, 13.2, 'oficina')
    // In from the corner of the glasshouse.
    e.hueco(11, 11.6, 0, 2.2, 11.6, 13)
    enPared(e, 'cartel_torre', [11, 2.3, 12.3], 'oeste', 1.2, 0.3)
    foco(e, [11, 2.85, 12.3], 'oeste', 'verde', { fuerza: 1.1, alcance: 5, tam: 0.2 })
    // Windows on the beds, with the great pane between them.
    const [desde, hasta] = [0.4, 8.4]
    e.hueco(11, 11.6, 0, 2.4, desde, hasta)
    const { a, b } = VIDRIOS.rayos
    vidriera(e, [a[0], 0, desde], a, { alto: 2.4 })
    vidriera(e, b, [b[0], 0, hasta], { alto: 2.4 })
    e.trampa(VIVERO.zonas.rayos, ...X, 0, 2, -4.4, 9.4)
    e.trampa(VIVERO.zonas.antesDeRayos, ...X, 0, 2, 9.4, 13.2)
    // Posts that carry the beams: red, because they aren't safe.
    for (const z of new Set(LUGARES.rayos.filas.map(f => f.z)))
      for (const [x, lado] of [
        [X[0], 'este'],
        [X[1], 'oeste'],
      ] as const) {
        enPared(e, 'franja', [x, 0, z], lado, 0.14, 1.5, { grueso: 0.06 })
        foco(e, [x, 1.62, z], lado, 'rojo', { fuerza: 0.5, alcance: 2.6, tam: 0.1 })
      }
    foco(e, [13.6, 2.2, 11.4], 'oeste', 'verde', { fuerza: 0.8, alcance: 5.5, tam: 0.2 })
    foco(e, [13.6, 2.2, -7.6], 'oeste', 'verde', { fuerza: 0.8, alcance: 5.5, tam: 0.2 })

    // Under the pipes in the east: what the gardener keeps for herself.
    const boca: Bloque = [13.6, 14.8, 0, 0.7, -9.9, -9]
    e.hueco(...boca, 'ducto')
    e.ducto(...boca)
    const gruta: Bloque = [14.8, 17.2, 0, 2.4, -10.4, -7]
    e.hueco(...gruta, 'encalado')
    e.trampa(VIVERO.zonas.secreto, ...gruta)
    e.solido(15.4, 16.6, 0, 0.4, -8, -7, 'cantero')
    palmera(e, [16, 0.35, -7.5], 0.9, 8, 1)
    mata(e, 'enredadera', [17.14, 0.9, -10.2], [17.14, 0.9, -8.2], 1.5)
    enPared(e, 'frascos', [14.8, 0.7, -8], 'este', 1, 1, { grueso: 0.2 })
    foco(e, [16, 1.9, -10.4], 'sur', 'verde', { fuerza: 1, alcance: 5, tam: 0.2 })
  },
  guion: l => l.alEntrar(VIVERO.zonas.secreto, () => l.unaVez('secreto', () => l.sonar(SONIDO.hallazgo))),
}
