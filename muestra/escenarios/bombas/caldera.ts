// The bath in which brine boils down, beside the way to the switch. Its railing is broken in one place: whoever
// steps through there is dead.
import { cajaMm } from '../../mundo/bloques'
import type { Escenario } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'
import { cano, enPared } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { BOMBAS, FOSO } from './nombres'

/** Light of boiling brine. */
const BRASA: V3 = [1, 0.24, 0.08]

export const caldera: Aporte = {
  nombre: 'caldera',
  mundo,
}

function mundo(e: Escenario): void {
  const x = [19.5, 22.9] as const
  const z = [-5.1, -2.1] as const
  const nivel = FOSO - 0.55
  const fondo = FOSO - 2.3
  e.solido(x[0] - 0.3, x[1] + 0.3, FOSO - 0.3, FOSO + 0.02, z[0] - 0.3, z[1] + 0.3, 'franja')
  e.hueco(...x, fondo, FOSO + 0.02, ...z, 'hierro')
  e.superficie('hirviente', ...x, nivel, ...z)
  e.actor('FURNACE', BOMBAS.caldera, [x[0], nivel, z[1]], {
    opts: { b: cajaMm([...x, fondo, nivel, ...z]).flat() },
  })
  for (const lx of [20.3, 22.1])
    e.lampara({ p: [lx, FOSO + 0.1, -3.6], color: BRASA, fuerza: 2.6, alcance: 6.5 })
  // Steam, as far as the ceiling.
  for (const [vx, vz, ancho, alto] of [
    [20.4, -4.5, 1.8, 3.4],
    [21.9, -4.2, 1.8, 3.5],
    [21, -3.4, 1.9, 3.1],
    [22.1, -2.8, 1.4, 2.4],
  ])
    e.malla.plano('vapor', [vx + ancho / 2, nivel + alto, vz], [-ancho, 0, 0], [0, -alto, 0], {
      entera: true,
      paso: 20,
      luz: [1, 1, 1],
    })
  cano(e, { r: 0.16 }, [20, FOSO + 3, -4.8], [20, nivel - 0.1, -4.8])
  cano(e, { r: 0.16 }, [22.4, FOSO + 3, -4.8], [22.4, nivel - 0.1, -4.8])
  enPared(e, 'cartel_caldera', [21.2, FOSO + 1.9, -5.4], 'sur', 1.8, 0.45)
  const borde = z[1] + 0.12
  const [roto, sigue] = [20.5, 21.9]
  e.reja('baranda', [x[0] - 0.12, FOSO, borde], [roto, FOSO, borde], 1)
  e.reja('baranda', [sigue, FOSO, borde], [x[1] + 0.12, FOSO, borde], 1)
  for (const bx of [x[0] - 0.12, x[1] + 0.12]) e.reja('baranda', [bx, FOSO, -5.4], [bx, FOSO, borde], 1)
  // Its torn ends hang over the bath.
  e.malla.tubo('franja', [roto, FOSO + 0.95, borde], [roto + 0.4, FOSO + 0.3, borde - 0.45], 0.03, {
    lados: 4,
  })
  e.malla.tubo('franja', [sigue, FOSO + 0.95, borde], [sigue - 0.2, FOSO + 0.1, borde - 0.35], 0.03, {
    lados: 4,
  })
}
