// What launches missiles: a pipe inspector's tube with a screen and a valve wheel, and the sea rescue's line
// thrower with the ear of a leak finder.
import { acero, brillo, cachas, cinta, malla, negro, tubo_crema, tubo_verde, vidrio } from './pinturas'
import { bloque, cuerpo, mango, type Pieza, pieza, poste } from './taller'

const puño = (y: number, z: number) => (p: Pieza) =>
  void mango(p, [
    [z, y, 0.02],
    [z - 0.06, y + 0.004, 0.019],
    [z - 0.105, y + 0.012, 0.021],
    [z - 0.107, y + 0.012, 0.004],
  ])

/** Short and thick, with a box, a whip aerial and the wheel that shuts it. */
export const teledirigido = (): Pieza[] => [
  pieza(tubo_verde, p => {
    cuerpo(
      p,
      [
        [0.11, 0.056],
        [0.07, 0.062],
        [-0.3, 0.062],
        [-0.36, 0.072],
        [-0.42, 0.072],
      ],
      [0, 0.1],
      10,
    )
  }),
  pieza(acero, p => {
    cuerpo(
      p,
      [
        [-0.28, 0.069],
        [-0.31, 0.069],
      ],
      [0, 0.1],
      10,
    )
    cuerpo(
      p,
      [
        [0.06, 0.069],
        [0.03, 0.069],
      ],
      [0, 0.1],
      10,
    )
    // A valve's handle, on its stem.
    cuerpo(
      p,
      [
        [0.11, 0.012],
        [0.16, 0.012],
      ],
      [0, 0.1],
      6,
    )
    bloque(p, 0.042, [0.146, 0.155], [0.094, 0.106])
    bloque(p, 0.006, [0.146, 0.155], [0.058, 0.142])
    poste(
      p,
      [
        [0.24, 0.004],
        [0.52, 0.0015],
      ],
      [0.03, -0.02],
      4,
    )
  }),
  pieza(negro, p => {
    bloque(p, 0.045, [-0.12, 0.02], [0.165, 0.245])
    // Its own muzzle.
    cuerpo(
      p,
      [
        [-0.4205, 0.058],
        [-0.422, 0.058],
      ],
      [0, 0.1],
      10,
    )
  }),
  pieza(vidrio, p => bloque(p, 0.035, [0.0205, 0.022], [0.175, 0.235])),
  pieza(cinta, p =>
    cuerpo(
      p,
      [
        [-0.13, 0.0635],
        [-0.2, 0.0635],
      ],
      [0, 0.1],
      10,
    ),
  ),
  pieza(cachas, p => {
    puño(-0.05, 0.045)(p)
    puño(-0.24, 0.045)(p)
  }),
]

/** The missile of it: a pipe runner with four fins. It looks along +Z, about its middle. */
export const corredor = (): Pieza[] => [
  pieza(tubo_crema, p =>
    poste(p, [
      [-0.22, 0.034],
      [0.16, 0.04],
      [0.23, 0.026],
      [0.25, 0.008],
    ]),
  ),
  pieza(acero, p => {
    poste(p, [
      [-0.25, 0.026],
      [-0.22, 0.036],
    ])
    for (const s of [1, -1]) {
      bloque(p, 0.003, [s * 0.034, s * 0.085], [-0.24, -0.15])
      bloque(p, 0.026, [-0.003, 0.003], [-0.24, -0.15], s * 0.06)
    }
  }),
  pieza(brillo, p =>
    poste(p, [
      [-0.252, 0.02],
      [-0.2505, 0.02],
    ]),
  ),
]

/** Long and thin, a bell at its end and a square ear in front. */
export const buscador = (): Pieza[] => [
  pieza(tubo_crema, p => {
    cuerpo(
      p,
      [
        [0.5, 0.1],
        [0.4, 0.05],
        [0.34, 0.042],
        [-0.62, 0.042],
        [-0.64, 0.05],
        [-0.7, 0.05],
      ],
      [0, 0.11],
      10,
    )
  }),
  pieza(acero, p => {
    for (const y of [0.3, -0.02, -0.46])
      cuerpo(
        p,
        [
          [y, 0.047],
          [y - 0.025, 0.047],
        ],
        [0, 0.11],
        10,
      )
    // The frame that carries the ear.
    bloque(p, 0.007, [-0.52, -0.3], [0.155, 0.17])
    // A bottle of gas below.
    cuerpo(
      p,
      [
        [-0.12, 0.012],
        [-0.14, 0.032],
        [-0.3, 0.032],
        [-0.32, 0.012],
      ],
      [0, 0.035],
    )
  }),
  pieza(negro, p => {
    bloque(p, 0.09, [-0.53, -0.515], [0.16, 0.3])
    cuerpo(
      p,
      [
        [-0.7005, 0.041],
        [-0.702, 0.041],
      ],
      [0, 0.11],
      10,
    )
    cuerpo(
      p,
      [
        [0.502, 0.085],
        [0.5005, 0.085],
      ],
      [0, 0.11],
      10,
    )
    cuerpo(
      p,
      [
        [0.06, 0.024],
        [0.02, 0.018],
        [-0.14, 0.022],
      ],
      [0.07, 0.16],
    )
  }),
  pieza(malla, p => bloque(p, 0.082, [-0.5325, -0.5305], [0.168, 0.292])),
  pieza(cinta, p =>
    cuerpo(
      p,
      [
        [0.2, 0.0445],
        [0.1, 0.0445],
      ],
      [0, 0.11],
      10,
    ),
  ),
  pieza(cachas, p => {
    puño(-0.05, 0.07)(p)
    puño(-0.36, 0.07)(p)
  }),
]
