// Models of the props that the engine places by itself, in metres about their origin.
import type { V3 } from '../mundo/horno'
import type { Malla } from '../mundo/malla'

/** Measures of the great drum. It stands free of its wall's eight corners. */
export const TAMBOR = { radio: 0.42, alto: 1.16 } as const

/** A ring round the drum. */
const aro = (m: Malla, y: number, r: number): void =>
  m.tubo('oxido', [0, y - 0.02, 0], [0, y + 0.02, 0], r + 0.014, { lados: 12 })

export const MODELOS: Record<string, (m: Malla) => void> = {
  /** An office chair of steel pipe. */
  isu: m => {
    const barra = (a: V3, b: V3) => m.tubo('acero_crema', a, b, 0.017, { lados: 5, paso: 2 })
    for (const x of [-0.22, 0.22]) {
      barra([x, 0, 0.22], [x, 0.45, 0.19])
      // One pipe from the floor to the back.
      barra([x, 0, -0.25], [x, 0.45, -0.2])
      barra([x, 0.45, -0.2], [x, 0.9, -0.27])
      barra([x, 0.2, -0.228], [x, 0.2, 0.207])
    }
    m.caja('asiento', -0.235, 0.235, 0.44, 0.5, -0.19, 0.24)
    m.caja('asiento', -0.205, 0.205, 0.62, 0.89, -0.262, -0.222)
  },
  /** Its glass looks along −x. */
  pantalla: m => monitor(m, 'pantalla'),
  pantalla_rota: m => monitor(m, 'pantalla_rota'),
  /** It stands about its middle, so that it tumbles about that. */
  tambor: m => {
    const { radio, alto } = TAMBOR
    const [a, b]: [V3, V3] = [
      [0, -alto / 2, 0],
      [0, alto / 2, 0],
    ]
    m.tubo('tambor', a, b, radio, { lados: 12, tapas: 'tambor_tapa', paso: 2 })
    for (const y of [-alto / 2 + 0.02, -0.2, 0.2, alto / 2 - 0.02]) aro(m, y, radio)
  },
  /** Burst open above, and black. Its foot lies one radius below its origin: it rests on its side. */
  tambor_roto: m => {
    const { radio } = TAMBOR
    m.tubo('quemado', [0, -radio, 0], [0, 0.42, 0], radio, { lados: 10, tapas: 'quemado', paso: 2 })
    const n = 10
    for (let i = 0; i < n; i++) {
      const [g0, g1] = [i, i + 1].map(k => (k / n) * Math.PI * 2) as [number, number]
      const abre = i % 2 ? 1.25 : 0.8
      const h = i % 3 ? 0.62 : 0.74
      const gm = (g0 + g1) / 2
      const en = (g: number, r: number, y: number): V3 => [Math.cos(g) * r, y, Math.sin(g) * r]
      const [p, q, punta] = [en(g0, radio, 0.42), en(g1, radio, 0.42), en(gm, radio * abre, h)]
      m.poligono('quemado', [q, p, punta])
      m.poligono('quemado', [p, q, punta])
    }
  },
}

/** A screen of the old kind: as deep as it is wide. */
function monitor(m: Malla, cara: 'pantalla' | 'pantalla_rota'): void {
  m.caja('carcasa', -0.2, 0.02, 0.05, 0.42, -0.22, 0.22)
  m.caja('carcasa', 0.02, 0.2, 0.1, 0.36, -0.15, 0.15)
  m.caja('carcasa', -0.14, 0.12, 0, 0.05, -0.14, 0.14)
  const rota = cara === 'pantalla_rota'
  m.plano(cara, [-0.204, 0.09, -0.18], [0, 0, 0.36], [0, 0.29, 0], {
    entera: true,
    ...(rota ? {} : { luz: [1, 1, 1] }),
  })
}
