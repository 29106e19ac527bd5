// The finest things of the night, one by one, in the light of a studio: what stands in stages as part of them is a model
// of its own here.
import { bomba, motor } from '../escenarios/bombas/foso'
import { dibujarCamion } from '../escenarios/camino/camion'
import { Escenario } from '../mundo/escenario'
import { farol } from '../mundo/utileria'

const ESTUDIO = {
  cielo: {
    luna: [-0.45, -0.78, -0.44],
    colorLuna: [0.62, 0.58, 0.5],
    abierto: [0.52, 0.55, 0.6],
    cerrado: [0.3, 0.31, 0.34],
  },
  fondo: [0, 0, 0],
  ambiente: [200, 200, 200],
  pasoLuz: 0.6,
} satisfies ConstructorParameters<typeof Escenario>[1]

/** In metres about the floor below them; their best side looks south. */
const PIEZAS: Record<string, (e: Escenario) => void> = {
  frasco,
  bomba: e => {
    bomba(e, 0, 0)
    motor(e.malla, 0, 0)
  },
  farol: e => farol(e, 0, 0, 'sur'),
  camion: e => dibujarCamion(e, [0, 1.22, 0]),
}

/** Number 118, as it came home. */
function frasco(e: Escenario): void {
  const m = e.malla
  const r = 0.075
  m.tubo('semillas', [0, 0.008, 0], [0, 0.15, 0], r - 0.006, { lados: 14, tapas: 'semillas' })
  m.tubo('corcho', [0, 0.2, 0], [0, 0.245, 0], 0.052, { rb: 0.056, lados: 12, tapas: 'corcho' })
  // Round the front of the glass.
  const n = 5
  for (let i = 0; i < n; i++) {
    const [a, b] = [i, i + 1].map(k => (k / n - 0.5) * 1.5) as [number, number]
    const en = (g: number, y: number): [number, number, number] => [
      Math.sin(g) * (r + 0.002),
      y,
      Math.cos(g) * (r + 0.002),
    ]
    m.poligono('etiqueta', [en(a, 0.045), en(b, 0.045), en(b, 0.13), en(a, 0.13)], {
      uv: [
        [i / n, 1],
        [(i + 1) / n, 1],
        [(i + 1) / n, 0],
        [i / n, 0],
      ],
    })
  }
  m.tubo('vidrio', [0, 0, 0], [0, 0.17, 0], r, { lados: 14 })
  m.tubo('vidrio', [0, 0.17, 0], [0, 0.2, 0], r, { rb: 0.056, lados: 14 })
  m.tubo('vidrio', [0, 0.2, 0], [0, 0.23, 0], 0.058, { lados: 14 })
}

export const rutaPieza = (nombre: string): string => `modelos/${nombre}.glb`

export function piezas(): Map<string, Uint8Array> {
  return new Map(
    Object.entries(PIEZAS).map(([nombre, dibujar]) => {
      const e = new Escenario(nombre, ESTUDIO)
      // Air all round: it is seen from every side.
      e.hueco(-6, 6, -1, 8, -8, 8)
      dibujar(e)
      return [rutaPieza(nombre), e.enUno()]
    }),
  )
}
