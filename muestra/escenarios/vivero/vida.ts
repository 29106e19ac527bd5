// Small life of the glasshouse: tanks in which seedlings breathe, moths at the lamps, worms in spilt earth.
import type { Escenario } from '../../mundo/escenario'
import { obstaculo } from '../../mundo/utileria'
import { brillos, burbujas, rumor } from '../../mundo/vivos'
import { SONIDO, SONIDO_VIVERO } from '../../sonido/nombres'
import type { Aporte } from '../aporte'
import { LUGARES } from './nombres'

export const vida: Aporte = {
  nombre: 'vida',
  mundo: e => {
    // On both sides of the porch, so that the first thing one sees here is alive.
    for (const [i, x] of [-3.7, 3.7].entries()) acuario(e, `VIVERO_TANQUE${i + 1}`, x, 13.55)
    // The pump of the basin under the palm.
    burbujas(e, 'VIVERO_BURBUJAS', [4.7, 0.1, 2.2], [5.2, 0.38, 2.6], true)
    for (const [i, [x, y, z]] of [
      ...LUGARES.lamparas,
      [-5.4, 3.3, 12.2] as const,
      [5.4, 3.3, 12.2] as const,
    ].entries())
      e.actor('HIYOKO', `VIVERO_POLILLAS${i + 1}`, [x + 0.14, y - 0.12, z])
    brillos(e, 'VIVERO_BRILLOS', [-8.4, 3.12, 4.2], [8.4, 3.12, 4.2], [-5.4, 3.22, 12.2], [5.4, 3.22, 12.2])
    e.actor('UJI', 'VIVERO_GUSANOS', [0, 0, 0], {
      opts: { c: [-10100, 0, 12500, 9900, 0, 12700], r: [420, 360], n: [7] },
    })
    // In the duct to the cold store: it runs on before whoever crawls there, and shows where that ends.
    e.camino('VIVERO_RUTA_RATON', [
      [-13.5, 0, 9.2],
      [-13.5, 0, 1.2],
      [-17.8, 0, 0.9],
      [-18.4, 0, 1.7],
    ])
    e.actor('DUCTMOUSE', 'VIVERO_RATON', [-13.5, 0, 9.2], {
      opts: { r: [e.rutas.length - 1], X: [SONIDO_VIVERO.raton] },
    })
    rumor(e, 'VIVERO_GOTEO', [-10.6, 0, 9], SONIDO.gota, 121, 8)
  },
}

/** A glass column of water on a foot, with a lamp in it. */
function acuario(e: Escenario, nombre: string, x: number, z: number): void {
  const r = 0.26
  const [y0, y1] = [0.42, 1.72]
  const lados = { lados: 10 } as const
  e.malla.tubo('hormigon', [x, 0, z], [x, y0, z], r + 0.07, { ...lados, tapas: 'hormigon' })
  e.malla.tubo('foco_verde', [x, y0, z], [x, y0 + 0.03, z], r * 0.7, { ...lados, tapas: 'foco_verde' })
  e.malla.tubo('agua', [x, y0, z], [x, y1, z], r, { ...lados, luz: [0.5, 1, 0.72], paso: 4 })
  e.malla.tubo('acero_crema', [x, y1, z], [x, y1 + 0.08, z], r + 0.03, { ...lados, tapas: 'acero_crema' })
  e.lampara({ p: [x, y0 + 0.7, z], color: [0.4, 1, 0.6], fuerza: 0.7, alcance: 3.4 })
  obstaculo(e, [x, 0, z], r + 0.05, 1.8)
  burbujas(e, nombre, [x - 0.1, y0 + 0.06, z - 0.1], [x + 0.1, y1 - 0.04, z + 0.1])
}
