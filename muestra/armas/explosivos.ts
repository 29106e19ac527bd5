// What is thrown or laid down, from the quarry's store and the kitchen's shelf. All of it looks along +Z when it
// lies where it belongs.
import { tubo } from '../personajes/formas'
import {
  acero,
  brillo,
  carton_lado,
  carton_ojos,
  carton_tapa,
  cera,
  chapa_oliva,
  cinta,
  frente,
  fundido,
  lata,
  negro,
  tapa,
} from './pinturas'
import { bloque, mover, type Pieza, pieza, poste } from './taller'

/** In the palm of the hand that holds it. */
const PALMA = -0.065

/** A ring to pull. */
function anilla(p: Pieza, x: number, y: number, z: number): void {
  for (const r of [0.013, 0.0095])
    tubo(
      p,
      [
        { c: [x + 0.002, y, z], r: [r, r], hueso: 0 },
        { c: [x - 0.002, y, z], r: [r, r], hueso: 0 },
      ],
      {
        lados: 8,
        eje: 'izquierda',
      },
    )
}

/** A pipe fitting with a cap at each end and a lever along its side. */
export const granada = (): Pieza[] => [
  pieza(fundido, p =>
    poste(
      p,
      [
        [-0.038, 0.022],
        [-0.03, 0.031],
        [0.024, 0.031],
        [0.032, 0.022],
      ],
      [0, PALMA],
    ),
  ),
  pieza(acero, p => {
    poste(
      p,
      [
        [-0.05, 0.02],
        [-0.037, 0.024],
      ],
      [0, PALMA],
      6,
    )
    poste(
      p,
      [
        [0.03, 0.019],
        [0.048, 0.019],
      ],
      [0, PALMA],
      6,
    )
    bloque(p, 0.006, [PALMA - 0.036, PALMA - 0.031], [-0.02, 0.05])
    bloque(p, 0.006, [PALMA - 0.036, PALMA + 0.01], [0.047, 0.051])
    anilla(p, 0, PALMA + 0.022, 0.046)
  }),
]

/** A tin of preserves with a ring in its lid: what is in it, his ears will tell. */
export const tarro = (): Pieza[] => [
  pieza(lata, p =>
    poste(
      p,
      [
        [-0.058, 0.031],
        [0.056, 0.031],
      ],
      [0, PALMA],
      10,
    ),
  ),
  pieza(tapa, p => {
    poste(
      p,
      [
        [0.056, 0.0325],
        [0.061, 0.0325],
      ],
      [0, PALMA],
      10,
    )
    poste(
      p,
      [
        [-0.061, 0.0325],
        [-0.058, 0.0325],
      ],
      [0, PALMA],
      10,
    )
  }),
  pieza(acero, p => {
    poste(
      p,
      [
        [0.06, 0.009],
        [0.075, 0.007],
      ],
      [0, PALMA],
      6,
    )
    bloque(p, 0.0045, [PALMA - 0.037, PALMA], [0.072, 0.076])
    bloque(p, 0.0045, [PALMA - 0.037, PALMA - 0.034], [0.01, 0.076])
    anilla(p, 0, PALMA + 0.014, 0.072)
  }),
]

/** Two bars of quarry wax, taped to the receiver of a door bell. */
export const plastico = (): Pieza[] => [
  pieza(cera, p => {
    bloque(p, 0.028, [PALMA - 0.09, PALMA + 0.09], [0, 0.032], -0.03)
    bloque(p, 0.028, [PALMA - 0.09, PALMA + 0.09], [0, 0.032], 0.03)
  }),
  pieza(negro, p => {
    bloque(p, 0.03, [PALMA - 0.02, PALMA + 0.03], [0.032, 0.047])
    poste(
      p,
      [
        [0.04, 0.002],
        [0.13, 0.001],
      ],
      [0.022, PALMA + 0.024],
      4,
    )
  }),
  pieza(brillo, p => bloque(p, 0.005, [PALMA - 0.012, PALMA - 0.002], [0.047, 0.051], -0.014)),
]

/** A bent box on two pairs of legs: the side that says so is the one to keep away from. */
export const mina = (): Pieza[] => {
  const cara = (p: Pieza, z: number, hacia: 1 | -1) => {
    // Five upright strips of a shallow curve.
    const x = (i: number) => hacia * (0.11 - 0.044 * i)
    const hondo = (i: number) => z - 0.9 * x(i) ** 2 * 2
    for (let i = 0; i < 5; i++) {
      const v = (k: number, y: number) => p.vertice([x(k), y, hondo(k)], 1 - k / 5, y > 0.1 ? 0 : 1, 0)
      p.cuadro(v(i, 0.04), v(i, 0.14), v(i + 1, 0.14), v(i + 1, 0.04))
    }
  }
  const piezas = [
    pieza(frente, p => cara(p, 0.03, 1)),
    pieza(chapa_oliva, p => {
      cara(p, -0.012, -1)
      for (const i of [-2, -1, 0, 1, 2]) {
        const z = 0.008 - 1.8 * (0.044 * i) ** 2
        bloque(p, 0.0225, [0.0405, 0.1395], [z - 0.019, z + 0.009], 0.044 * i)
      }
    }),
    pieza(acero, p => {
      for (const x of [-0.07, 0.07])
        for (const z of [-0.035, 0.03]) bloque(p, 0.004, [0, 0.045], [z - 0.004, z + 0.004], x)
      bloque(p, 0.008, [0.139, 0.16], [-0.002, 0.014])
    }),
    pieza(cinta, p => bloque(p, 0.008, [0.039, 0.142], [-0.024, 0.012], 0.1)),
  ]
  // Carried by its top.
  return mover(piezas, ([x, y, z]) => [x, y - 0.16, z])
}

/** Where the box's own origin lies, as the engine expects it: above the floor, and before its middle. */
const CAJA = { alto: 0.394, fondo: 0.221 } as const

/** A salt box without a bottom, for somebody who crouches. */
export const caja = (): Pieza[] => {
  const [w, h, d] = [0.4, 0.82, 0.34]
  const [y0, y1] = [-CAJA.alto, h - CAJA.alto]
  const [z0, z1] = [CAJA.fondo - d, CAJA.fondo + d]
  const lado = (p: Pieza, a: [number, number], b: [number, number]) => {
    const v = (q: [number, number], y: number, u: number) => p.vertice([q[0], y, q[1]], u, y > 0 ? 0 : 1, 0)
    p.cuadro(v(a, y0, 0), v(b, y0, 1), v(b, y1, 1), v(a, y1, 0))
    // From within, too.
    p.cuadro(v(a, y1, 0), v(b, y1, 1), v(b, y0, 1), v(a, y0, 0))
  }
  return [
    pieza(carton_ojos, p => lado(p, [-w, z1], [w, z1])),
    pieza(carton_lado, p => {
      lado(p, [w, z1], [w, z0])
      lado(p, [w, z0], [-w, z0])
      lado(p, [-w, z0], [-w, z1])
    }),
    pieza(carton_tapa, p => {
      const v = (x: number, z: number) => p.vertice([x, y1, z], (x + w) / (2 * w), (z - z0) / (2 * d), 0)
      p.cuadro(v(-w, z1), v(w, z1), v(w, z0), v(-w, z0))
    }),
  ]
}
