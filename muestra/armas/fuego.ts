// What fires bullets: Orvek's bolt pistol, the soldiers' rifle, and a surveyor's telescope on a long barrel.
import { tubo } from '../personajes/formas'
import { acero, cachas, cinta, estrias, madera, vidrio } from './pinturas'
import { bloque, canon, cuerpo, mango, type Pieza, pieza, poste } from './taller'

/**
 * Orvek's pistol, made for driving bolts. All corners of its slide lie over z 0.06, or at −0.01 in front of
 * y −0.12: by that the engine finds them when the slide moves.
 */
export const pistola = (): Pieza[] => [
  pieza(acero, p => {
    bloque(p, 0.0155, [-0.14, 0.006], [0.002, 0.059])
    bloque(p, 0.005, [-0.118, -0.112], [-0.042, 0.002])
    bloque(p, 0.005, [-0.118, -0.08], [-0.045, -0.04])
    canon(p, 0.011, 0.026, -0.2, -0.25)
  }),
  pieza(estrias, p => {
    bloque(p, 0.019, [-0.232, -0.13], [-0.01, 0.066])
    bloque(p, 0.017, [-0.228, 0.012], [0.0605, 0.072])
  }),
  pieza(cachas, p =>
    mango(p, [
      [0.004, -0.052, 0.024],
      [-0.05, -0.046, 0.023],
      [-0.1, -0.036, 0.025],
      [-0.102, -0.036, 0.004],
    ]),
  ),
]

/** The oil filter of a small pump, taped on: it swallows the bang. */
export const silenciador = (): Pieza[] => [
  pieza(cinta, p =>
    cuerpo(
      p,
      [
        [-0.252, 0.017],
        [-0.258, 0.021],
        [-0.3, 0.021],
        [-0.302, 0.0195],
      ],
      [0, 0.026],
    ),
  ),
  pieza(acero, p => {
    cuerpo(
      p,
      [
        [-0.3, 0.0205],
        [-0.352, 0.0205],
        [-0.36, 0.014],
      ],
      [0, 0.026],
    )
    bloque(p, 0.004, [-0.25, -0.235], [0.036, 0.05])
  }),
]

/** The soldiers' rifle. */
export const fusil = (): Pieza[] => [
  pieza(acero, p => {
    bloque(p, 0.018, [-0.2, 0.07], [0.045, 0.108])
    bloque(p, 0.006, [-0.19, -0.05], [0.128, 0.138])
    bloque(p, 0.005, [-0.19, -0.18], [0.108, 0.128])
    bloque(p, 0.005, [-0.06, -0.05], [0.108, 0.128])
    bloque(p, 0.0035, [-0.462, -0.452], [0.095, 0.128])
    bloque(p, 0.004, [-0.118, -0.07], [0.002, 0.007])
    canon(p, 0.011, 0.086, -0.38, -0.5)
  }),
  pieza(madera, p => {
    bloque(p, 0.021, [-0.4, -0.2], [0.056, 0.104])
    bloque(p, 0.011, [FIN_ALAMBRE, FIN_ALAMBRE + 0.014], [-0.028, 0.05])
  }),
  pieza(cinta, p => {
    alambre(p, 0.096, 0.042)
    alambre(p, 0.056, -0.02)
  }),
  pieza(estrias, p => bloque(p, 0.013, [-0.175, -0.125], [-0.075, 0.046])),
  pieza(cachas, empuñadura),
]

/** The soldiers' stock is bent from wire: it leaves the eye a free view. */
const FIN_ALAMBRE = 0.2

/** One of its two rods, from the action down to the pad. */
function alambre(p: Pieza, desde: number, hasta: number): void {
  const r: [number, number] = [0.0055, 0.0055]
  tubo(
    p,
    [
      { c: [0, FIN_ALAMBRE, hasta], r, hueso: 0 },
      { c: [0, 0.066, desde], r, hueso: 0 },
    ],
    { lados: 5 },
  )
}

/** A shoulder stock from the action back to `fin`. */
function culata(p: Pieza, fin: number): void {
  const k = (fin - 0.068) / 0.194
  const ancho = 0.016
  const filas = [
    [fin, 0.04, 0.004],
    [fin - 0.002, 0.04, 0.058],
    [0.068 + 0.092 * k, 0.06, 0.038],
    [0.068, 0.075, 0.03],
  ]
  tubo(
    p,
    filas.map(([y, z, alto]) => ({ c: [0, y, z], r: [ancho, alto], hueso: 0, forma: 3 })),
    { lados: 8 },
  )
}

function empuñadura(p: Pieza): void {
  mango(p, [
    [0.046, -0.052, 0.022],
    [-0.02, -0.047, 0.021],
    [-0.075, -0.035, 0.023],
    [-0.077, -0.035, 0.004],
  ])
}

/** A boring rod for a barrel, and the archive's old theodolite taped over it. */
export const largavista = (): Pieza[] => [
  pieza(acero, p => {
    bloque(p, 0.015, [-0.17, 0.07], [0.05, 0.1])
    canon(p, 0.0105, 0.08, -0.16, -0.74)
    cuerpo(
      p,
      [
        [-0.7, 0.017],
        [-0.745, 0.017],
      ],
      [0, 0.08],
      6,
    )
    // The bolt sticks out to the right, with a ball to pull it.
    bloque(p, 0.014, [0, 0.012], [0.072, 0.084], -0.026)
    bloque(p, 0.008, [-0.003, 0.015], [0.063, 0.08], -0.044)
    for (const y of [-0.13, 0.02])
      poste(
        p,
        [
          [0.1, 0.006],
          [0.13, 0.006],
        ],
        [0, y],
        5,
      )
  }),
  pieza(madera, p => {
    bloque(p, 0.019, [-0.42, -0.15], [0.046, 0.082])
    culata(p, 0.34)
  }),
  pieza(cinta, p => {
    cuerpo(
      p,
      [
        [0.11, 0.022],
        [0.06, 0.022],
        [0.045, 0.0165],
        [-0.13, 0.0165],
        [-0.16, 0.028],
        [-0.235, 0.028],
      ],
      [0, 0.148],
    )
    cuerpo(
      p,
      [
        [-0.4, 0.0145],
        [-0.36, 0.0145],
      ],
      [0, 0.08],
    )
  }),
  pieza(vidrio, p => {
    bloque(p, 0.015, [0.1105, 0.112], [0.133, 0.163])
    bloque(p, 0.019, [-0.237, -0.2355], [0.129, 0.167])
  }),
  pieza(estrias, p => bloque(p, 0.009, [-0.13, -0.06], [0.015, 0.05])),
  pieza(cachas, empuñadura),
]
