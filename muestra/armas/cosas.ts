// Things as they lie in a stage, to be picked up. Sabel's people hid them there on squares of yellow oilcloth:
// whoever knows them sees it from afar, and a soldier takes it for rubbish. Top along +Y, origin on the floor.
import type { V3 } from '../personajes/esqueleto'
import { lienzo, redondo } from '../personajes/formas'
import { letra } from '../texturas/letras'
import { type Color, rampa, type Textura } from '../texturas/pintar'
import { granada, mina, plastico, tarro } from './explosivos'
import { fusil, largavista, pistola, silenciador } from './fuego'
import { buscador, teledirigido } from './lanzadores'
import {
  acero,
  brillo,
  carton_lado,
  carton_tapa,
  cinta,
  estrias,
  malla,
  negro,
  tapa,
  vidrio,
} from './pinturas'
import { bloque, cuerpo, modelo, mover, type Pieza, pieza, poste, type Tramo } from './taller'

const HULE = rampa([150, 104, 22], [252, 206, 84], 5)
const BLANCO = rampa([120, 118, 108], [246, 242, 228], 4)
const TINTA: Color[] = [[34, 38, 52]]
const ROJO = rampa([110, 24, 18], [224, 84, 56], 4)
const VERDE = rampa([20, 54, 44], [96, 176, 136], 4)
const CUERO = rampa([40, 26, 18], [132, 92, 58])

/**
 * Shade of the cloth: with the blotch at its middle, 0.5, plain cloth gets 0.62, a fold 0.38 and
 * the two lit edges 0.82. Where a fold meets an edge both apply, giving 0.58.
 */
const hule = lienzo('cosa_hule', [32, 32], [HULE], (u, v, p, x, y) => {
  const doblez = Math.abs(u - 0.5) < 0.03 || Math.abs(v - 0.5) < 0.03
  return 0.62 + 0.4 * (p.mancha(x, y, 10) - 0.5) + (doblez ? -0.24 : 0) + (u < 0.05 || v < 0.05 ? 0.2 : 0)
})

/** A printed label: paper, a coloured band, a word. */
const papel = (clave: string, banda: Color[], texto: string, x0 = 2): Textura =>
  lienzo(`cosa_${clave}`, [32, 32], [BLANCO, banda, TINTA], (u, v, p, x, y) => {
    // The word is tested first so that it stays on top. A pair names the ramp by its place in the
    // list, 2 for the ink and 1 for the band; a bare number shades the paper.
    if (letra(x, y, texto, x0, 13)) return [2, 0]
    if (v < 0.28 || v > 0.74) return [1, 0.35 + 0.4 * redondo(u) + 0.2 * (p.grano(x, y) - 0.5)]
    return 0.5 + 0.4 * redondo(u)
  })
/**
 * The last argument centres the word on 32 texels, counting four to a letter: five letters take 20
 * and leave 6 on the left, four leave 8, three leave 10. A new label needs its own value.
 */
const racion = papel('racion', VERDE, 'GUISO', 6)
const cigarros = papel('cigarros', ROJO, 'FARO', 8)
const remedio = papel('remedio', ROJO, 'TOS', 10)
const calma = papel('calma', VERDE, 'CALMA', 6)
const tarjeta = papel('tarjeta', rampa([20, 34, 66], [96, 138, 196], 4), 'PASE', 8)
/**
 * The band is painted in the same single ink as the word.
 */
const balas = papel('balas', TINTA, 'PERNOS', 4)
const cuero = lienzo('cosa_cuero', [16, 16], [CUERO], (u, v, p, x, y) =>
  u < 0.1 || v < 0.1 ? 0.8 : 0.4 + 0.3 * (p.mancha(x, y, 6) - 0.3),
)

/** Lays a weapon on its side. */
const tumbar = (piezas: Pieza[]): Pieza[] => mover(piezas, ([x, y, z]) => [-y, x, z])
/** Stands up what looks along +Z when it is carried. */
const parar = (piezas: Pieza[]): Pieza[] => mover(piezas, ([x, y, z]) => [x, z, -y])

/**
 * Height at which things rest. The middle of the cloth lies lower, at 0.6 of it, so that the two
 * surfaces don't coincide.
 */
const ALTO_HULE = 0.012

/** Sets the pieces on the middle of their cloth, which is as large as they need. */
function sobreHule(piezas: Pieza[]): Pieza[] {
  // Start values beyond any model here: a piece reaching past 9 in either direction could be
  // measured wrongly.
  const min: V3 = [9, 9, 9]
  const max: V3 = [-9, -9, -9]
  for (const { posiciones: q } of piezas)
    for (let i = 0; i < q.length; i++) {
      // Positions are one flat list of x, y, z, so i % 3 tells the axis.
      min[i % 3] = Math.min(min[i % 3], q[i])
      max[i % 3] = Math.max(max[i % 3], q[i])
    }
  const medio = (e: 0 | 2) => (min[e] + max[e]) / 2
  // Centres the group in x and z and puts its lowest point at ALTO_HULE. What mover returns isn't
  // used, so this relies on the pieces themselves being changed. The limits were taken beforehand
  // and stay those of the old place.
  mover(piezas, ([x, y, z]) => [x - medio(0), y - min[1] + ALTO_HULE, z - medio(2)])
  // Half the size plus a margin of 0.09; the next line sets the least cloth. The cigarette box,
  // 0.09 by 0.12, gives 0.135 and 0.15, which are raised to 0.2 and 0.16. The folded carton gives
  // 0.49 and 0.4025 and keeps them.
  const [w, d] = [0, 2].map(e => (max[e] - min[e]) / 2 + 0.09)
  return [pieza(hule, p => tela(p, Math.max(w, 0.2), Math.max(d, 0.16))), ...piezas]
}

/** A cloth whose corners rise a little. */
function tela(p: Pieza, w: number, d: number): void {
  const n = 4
  const v = (i: number, j: number) => {
    const [a, b] = [(2 * i) / n - 1, (2 * j) / n - 1]
    // Along both middle lines a × b is 0 and the cloth lies flat at 0.0072. At the corners the
    // square lifts it and the sine makes the lift uneven: about 0.021 at (1, 1) and 0.032 at (−1,
    // −1).
    const y = ALTO_HULE * (0.6 + 1.6 * (a * b) ** 2 + 0.5 * Math.sin(3 * a + 2 * b) * Math.abs(a * b))
    return p.vertice([a * w, y, b * d], i / n, j / n, 0)
  }
  // The corners of a square go counterclockwise as seen from above, so its normal points up.
  // Another order would turn the cloth's face to the floor.
  for (let i = 0; i < n; i++)
    for (let j = 0; j < n; j++) p.cuadro(v(i, j), v(i, j + 1), v(i + 1, j + 1), v(i + 1, j))
}

/**
 * Sizes are whole, while bloque wants half the width. The place is the middle in x and z but the
 * underside in y, so boxes are stacked by adding heights.
 */
const caja = (t: Textura, w: number, h: number, d: number, en: V3 = [0, 0, 0]): Pieza =>
  pieza(t, p => bloque(p, w / 2, [en[1], en[1] + h], [en[2] - d / 2, en[2] + d / 2], en[0]))

/** Two short tubes side by side, joined by a bridge. */
const dosTubos = (t: Textura, x: number, filas: Tramo[]): Pieza =>
  pieza(t, p => {
    // The rows run along z; the same tube is set at x and at −x.
    for (const s of [-1, 1]) poste(p, filas, [s * x, 0])
  })

/** Goggles on their strap: what the eyes are made of tells which. */
const antiparras = (ojo: Textura, cuerpoDe: Textura): Pieza[] => [
  pieza(cuero, p => {
    // Two side straps run back from the eyes, and the next block closes them behind the head.
    for (const s of [-1, 1]) bloque(p, 0.006, [0, 0.045], [-0.17, -0.01], s * 0.085)
    bloque(p, 0.088, [0, 0.045], [-0.176, -0.166])
  }),
  dosTubos(cuerpoDe, 0.04, [
    [-0.02, 0.036],
    [0.05, 0.034],
  ]),
  dosTubos(ojo, 0.04, [
    [0.0505, 0.028],
    [0.053, 0.028],
  ]),
  pieza(cuerpoDe, p => bloque(p, 0.02, [-0.01, 0.014], [-0.01, 0.03])),
]

/**
 * The keys are both the file names and, through satisfies, the members of Cosa. The entries are
 * functions because sobreHule moves the pieces it gets, so a model must be built anew for each
 * use.
 */
const COSAS = {
  // tumbar takes (x, y, z) to (−y, x, z): the weapon's top turns to −X, its +X side faces up and
  // its length stays along Z.
  tervik: () => tumbar(pistola()),
  // The small piece lies beside the box, not on it. Together they reach from x −0.065 to 0.11, so
  // sobreHule centres the pair and the box itself ends up a little to the left.
  balas: () => [caja(balas, 0.13, 0.07, 0.09), caja(tapa, 0.02, 0.012, 0.05, [0.1, 0, 0.02])],
  /** Two magazines of the soldiers' rifle, taped together the wrong way round. */
  cargador: () => [
    caja(estrias, 0.12, 0.026, 0.05, [0, 0, 0.03]),
    caja(estrias, 0.12, 0.026, 0.05, [0.03, 0, -0.03]),
    caja(cinta, 0.03, 0.029, 0.115, [0.01, 0, 0]),
  ],
  silenciador: () => tumbar(silenciador()),
  brannoc: () => tumbar(fusil()),
  ostrid: () => tumbar(largavista()),
  // parar takes (x, y, z) to (x, z, −y), so a tip at (0, 0, 1) comes to (0, 1, 0). It is a turn
  // without mirroring, and faces keep their side.
  granada: () => parar(granada()),
  stun: () => parar(tarro()),
  /** Strips of foil look out below its lid. */
  chaff: () =>
    parar([
      ...tarro(),
      pieza(tapa, p => {
        // The third number is how far the strip reaches back from z 0.062; all four end at 0.07.
        // The first runs from 0.012 to 0.07. Since parar makes z the height, they end level.
        for (const [x, y, l] of [
          [0.02, -0.095, 0.05],
          [-0.024, -0.1, 0.03],
          [0.036, -0.065, 0.06],
          [-0.037, -0.05, 0.045],
        ])
          bloque(p, 0.006, [y - 0.002, y + 0.002], [0.062 - l, 0.07], x)
      }),
    ]),
  plastico: () => parar(plastico()),
  // The one weapon here that isn't turned, since it is built with its top along +Y already.
  mina: () => mina(),
  teledirigido: () => tumbar(teledirigido()),
  buscador: () => tumbar(buscador()),
  racion: () =>
    [
      pieza(racion, p =>
        poste(
          p,
          [
            [-0.05, 0.05],
            [0.05, 0.05],
          ],
          [0, 0],
          10,
        ),
      ),
      pieza(tapa, p => {
        // Both lids are 0.002 wider in radius than the tin, which gives it a rim at either end.
        poste(
          p,
          [
            [0.05, 0.052],
            [0.055, 0.052],
          ],
          [0, 0],
          10,
        )
        // Once stood up, this lid is the lowest part, at −0.055; sobreHule then lifts the tin by
        // 0.067, so that it rests at 0.012.
        poste(
          p,
          [
            [-0.055, 0.052],
            [-0.05, 0.052],
          ],
          [0, 0],
          10,
        )
      }),
    ].flatMap(p => parar([p])),
  cigarros: () => [caja(cigarros, 0.09, 0.03, 0.12)],
  // Rows are distance along the axis and radius: the body keeps 0.03 as far as 0.03, narrows to
  // 0.012 at 0.05 and goes on as a neck.
  remedio: () =>
    parar([
      pieza(remedio, p =>
        poste(p, [
          [-0.06, 0.03],
          [0.03, 0.03],
          [0.05, 0.012],
          [0.075, 0.012],
        ]),
      ),
    ]),
  calma: () =>
    parar([
      pieza(calma, p =>
        poste(p, [
          [-0.04, 0.026],
          [0.03, 0.026],
          [0.042, 0.02],
        ]),
      ),
    ]),
  /** Flat, tied with tape: it unfolds to more than a metre. */
  caja: () => [
    caja(carton_lado, 0.8, 0.05, 0.62),
    caja(carton_tapa, 0.78, 0.03, 0.6, [0.01, 0.05, 0.01]),
    caja(cinta, 0.05, 0.084, 0.625, [-0.2, 0, 0]),
  ],
  // Left lying along z. The glass begins at 0.0855, just past the tube's end at 0.085: faces in
  // one plane would flicker. The goggles and the folding camera keep the same small gap.
  prismaticos: () => [
    dosTubos(negro, 0.036, [
      [-0.08, 0.02],
      [-0.03, 0.024],
      [0.03, 0.033],
      [0.085, 0.034],
    ]),
    dosTubos(vidrio, 0.036, [
      [0.0855, 0.027],
      [0.087, 0.027],
    ]),
    pieza(cuero, p => {
      bloque(p, 0.02, [-0.012, 0.012], [-0.04, 0.03])
      // The strap hangs at −0.03, near the underside of the tubes, so that it lies close to the
      // cloth.
      bloque(p, 0.008, [-0.03, -0.026], [-0.16, 0.06], 0.085)
      bloque(p, 0.08, [-0.03, -0.026], [-0.166, -0.158])
    }),
  ],
  /** A folding camera on its back, lens up, its strap beside it. */
  camara: () => [
    caja(cuero, 0.13, 0.055, 0.085),
    caja(acero, 0.134, 0.012, 0.089, [0, 0.02, 0]),
    pieza(negro, p =>
      cuerpo(
        p,
        [
          [0.055, 0.033],
          [0.078, 0.026],
          [0.09, 0.029],
        ],
        [0, 0.008],
      ),
    ),
    pieza(vidrio, p =>
      cuerpo(
        p,
        [
          [0.0905, 0.021],
          [0.093, 0.017],
        ],
        [0, 0.008],
      ),
    ),
    caja(vidrio, 0.024, 0.004, 0.016, [0.042, 0.055, -0.026]),
    caja(brillo, 0.012, 0.008, 0.012, [-0.048, 0.055, -0.028]),
    caja(cuero, 0.012, 0.006, 0.2, [0.085, 0, 0.03]),
  ],
  // Modelled upright, with its eyes along +z; parar then lays it on its back, eyes up.
  mascara: () =>
    [
      pieza(negro, p => {
        poste(
          p,
          [
            [-0.07, 0.07],
            [0, 0.085],
            [0.05, 0.06],
          ],
          [0, 0],
        )
        // cuerpo stacks its rows along y where poste goes along z. This part hangs down to −0.13,
        // and parar turns that to z 0.13, so it points forward on the cloth. The mesh closes it
        // just beyond, at −0.131.
        cuerpo(
          p,
          [
            [-0.06, 0.036],
            [-0.13, 0.038],
          ],
          [0, 0.04],
        )
      }),
      dosTubos(vidrio, 0.038, [
        [0.04, 0.03],
        [0.066, 0.028],
      ]),
      pieza(malla, p =>
        cuerpo(
          p,
          [
            [-0.131, 0.03],
            [-0.134, 0.03],
          ],
          [0, 0.04],
        ),
      ),
      pieza(cuero, p => bloque(p, 0.09, [-0.008, 0.012], [-0.075, -0.068])),
    ].flatMap(p => parar([p])),
  // The cord runs from z −0.22 to −0.02 and the card begins at −0.035, so its end is hidden inside
  // the card. The cloth grows with the cord, to 0.2175 on either side in z.
  tarjeta: () => [caja(tarjeta, 0.11, 0.006, 0.07), caja(cinta, 0.012, 0.004, 0.2, [0.02, 0.001, -0.12])],
  // Same shape for both goggles; the textures of eyes and body are what tells them apart.
  nocturnas: () => antiparras(vidrio, negro),
  termicas: () => antiparras(brillo, acero),
  /** A coil on a stick: it hums where iron lies. */
  detector: () =>
    [
      pieza(acero, p => {
        // Built upright, the coil below the stick. tumbar sends y to −x, so the whole reaches from
        // x −0.3 to 0.315 and needs a cloth of 0.3975 to either side.
        cuerpo(
          p,
          [
            [-0.3, 0.1],
            [-0.315, 0.1],
          ],
          [0, 0.1],
          10,
        )
        cuerpo(
          p,
          [
            [0.3, 0.012],
            [-0.3, 0.012],
          ],
          [0, 0.1],
        )
      }),
      pieza(negro, p => bloque(p, 0.04, [0.1, 0.2], [0.11, 0.16])),
      pieza(brillo, p => bloque(p, 0.006, [0.12, 0.132], [0.16, 0.165])),
    ].flatMap(p => tumbar([p])),
} satisfies Record<string, () => Pieza[]>
export type Cosa = keyof typeof COSAS

/**
 * Builds all models on each call. The key becomes the file name, so renaming an entry moves its
 * file.
 */
export const cosas = (): [string, Uint8Array][] =>
  Object.entries(COSAS).map(([n, hacer]) => [`armas/suelo/${n}.glb`, modelo(n, sobreHule(hacer()), 1, 0.74)])
