// What the valley's tools are made of: worn steel, oiled wood, tape over all that broke once.
import { lienzo, redondo } from '../personajes/formas'
import { LADO_SENAL, letra, senal } from '../texturas/letras'
import { type Color, rampa, type Textura } from '../texturas/pintar'

const ACERO = rampa([24, 27, 32], [128, 134, 142])
const MADERA = rampa([48, 28, 18], [160, 104, 62])
const MARCA: Color[] = [
  [90, 40, 16],
  [232, 150, 60],
]
const CINTA = rampa([20, 24, 34], [86, 96, 116])
const OXIDO = rampa([50, 26, 18], [172, 96, 52], 4)
const VERDE = rampa([22, 42, 38], [104, 142, 122])
const LATA = rampa([70, 74, 76], [206, 208, 200])
const CERA = rampa([122, 88, 34], [236, 204, 120])
const CREMA = rampa([96, 88, 72], [220, 208, 178])
const CARTON = rampa([74, 50, 30], [186, 140, 92], 6)
const OLIVA = rampa([36, 40, 24], [128, 128, 80])
const NEGRO = rampa([10, 11, 14], [64, 66, 72], 4)
const ROJO: Color[] = [
  [120, 20, 14],
  [255, 90, 60],
]
const VIDRIO: Color[] = [
  [8, 20, 30],
  [30, 70, 86],
  [120, 190, 196],
]

/**
 * A painter answers with a tone in the first palette of its list, or with a pair: the place of
 * another palette, and the tone in it. Low is dark. Here the edges at low u and v are light and
 * the far ones lose 0.3, which looks like a bevel: with v 0.5 and noise 0.5 the middle gets 0.47,
 * the far edge at u 0.95 only 0.17.
 */
export const acero = lienzo('arma_acero', [32, 32], [ACERO], (u, v, p, x, y) => {
  if (u < 0.05 || v < 0.05) return 0.95
  return 0.36 + 0.22 * (1 - v) + 0.18 * (p.ruido(x, y * 0.3, 6) - 0.5) - (u > 0.94 || v > 0.94 ? 0.3 : 0)
})
export const estrias = lienzo('arma_estrias', [32, 32], [ACERO, MARCA], (u, v, _p, x) => {
  // Tested before the grooves, so that the painted band runs across them unbroken.
  if (v > 0.42 && v < 0.52) return [1, 0.8]
  // Grooves only in the last part of u: columns 24, 27 and 30 are cut, those between them stay
  // light.
  return u > 0.72 ? (x % 3 === 0 ? 0.05 : 0.7) : 0.5 + 0.3 * (1 - v)
})
export const cachas = lienzo('arma_cachas', [32, 32], [MADERA], (u, v, p, x, y) => {
  const veta = 0.3 * (p.ruido(x * 0.5, y * 3, 8) - 0.5)
  // Two sets of diagonals, six pixels apart, cross into diamonds. The 64 keeps the difference
  // above zero and shifts the second set: x 2, y 0 gives 66, which is cut.
  const rombos = (x + y) % 6 === 0 || (x - y + 64) % 6 === 0 ? -0.3 : 0
  return 0.4 + 0.25 * redondo(u) + veta + (v > 0.3 && v < 0.85 ? rombos : 0)
})
export const madera = lienzo(
  'arma_madera',
  [64, 16],
  [MADERA],
  (u, v, p, x, y) => 0.3 + 0.4 * (1 - v) + 0.35 * (p.ruido(x * 0.6, y * 4, 10) - 0.5) - (u > 0.97 ? 0.3 : 0),
)

/** Wound about something round: the edges of its turns run across. */
export const cinta = lienzo('arma_cinta', [32, 32], [CINTA], (u, v, p, x, y) => {
  // Each eight columns the turn climbs one pixel, so the winding looks slanted: columns 0 to 7 are
  // dark at y 0, 7, 14, the next eight at y 6, 13, 20. The row after a dark one is light, as a
  // raised edge.
  const vuelta = (y + Math.floor(x / 8)) % 7
  return (
    0.3 +
    0.3 * redondo(u) +
    (vuelta === 0 ? -0.3 : vuelta === 1 ? 0.22 : 0) +
    0.14 * (p.grano(x, y) - 0.5) -
    0.1 * v
  )
})

/** Paint that chips off its edges and shows the rust below. */
const pintada = (clave: string, pintura: Color[], franja: Color[] | null = null): Textura =>
  lienzo(clave, [64, 32], [pintura, OXIDO, ...(franja ? [franja] : [])], (u, v, p, x, y) => {
    // The rim needs less to lose its paint: a stain over 0.52 is enough there, against 0.74 in the
    // middle.
    const gastado = p.mancha(x, y, 9) + (u < 0.06 || u > 0.94 || v < 0.08 || v > 0.92 ? 0.22 : 0)
    // Rust comes before the stripe, so that it eats through both paints.
    if (gastado > 0.74) return [1, 0.4 + 0.5 * p.grano(x, y)]
    // Without a stripe there is no palette 2, hence the check of `franja` before that place is
    // used.
    if (franja && v > 0.4 && v < 0.56) return [2, 0.55 + 0.3 * redondo(u)]
    return 0.34 + 0.36 * redondo(u) + 0.16 * (p.mancha(x, y, 16, 3) - 0.5)
  })
export const tubo_verde = pintada('arma_tubo_verde', VERDE, CREMA)
export const tubo_crema = pintada('arma_tubo_crema', CREMA, MARCA)
export const chapa_oliva = pintada('arma_chapa_oliva', OLIVA)

/** Cast iron with a grip cut into it. */
export const fundido = lienzo('arma_fundido', [32, 32], [ACERO, OXIDO], (u, v, p, x, y) => {
  if (p.mancha(x, y, 8) > 0.72) return [1, 0.5]
  const corte = x % 8 === 0 || y % 8 === 0
  // Where a cut meets the light line beside it, the cut wins: x 8 is dark, x 9 gets 0.2 more.
  return corte ? 0.05 : 0.26 + 0.3 * redondo(u) + (x % 8 === 1 || y % 8 === 1 ? 0.2 : 0) - 0.1 * v
})

/** A tin can with its paper. */
export const lata = lienzo('arma_lata', [32, 32], [LATA, CINTA, MARCA], (u, v, _p, _x, y) => {
  // Bare metal at both ends, with odd rows darker by 0.15 for the ridges. The paper begins only
  // after that.
  if (v < 0.14 || v > 0.86) return 0.5 + 0.4 * redondo(u) - (y % 2 ? 0.15 : 0)
  return v > 0.42 && v < 0.58 ? [2, 0.3 + 0.6 * redondo(u)] : [1, 0.35 + 0.4 * redondo(u)]
})
export const tapa = lienzo('arma_tapa', [16, 16], [LATA], (u, v) => {
  // Doubled, so that 1 is the middle of an edge and a corner about 1.41: the corners take the
  // light tone of the rim.
  const d = Math.hypot(u - 0.5, v - 0.5) * 2
  return d > 0.8 ? 0.9 : d > 0.66 ? 0.2 : 0.6
})

export const cera = lienzo('arma_cera', [32, 32], [CERA, CINTA], (_u, v, p, x, y) => {
  // Two bands of tape, tested first so that they cover the seam at column 15.
  if ((v > 0.2 && v < 0.34) || (v > 0.68 && v < 0.82)) return [1, 0.35 + 0.4 * p.grano(x, y)]
  return 0.62 + 0.34 * (p.mancha(x, y, 12) - 0.5) - (x === 15 ? 0.4 : 0)
})

/** Its front tells on which side one should not stand. */
export const frente = lienzo('arma_frente', [32, 16], [OLIVA, CREMA], (u, v, p, x, y) => {
  if (u < 0.05 || u > 0.95 || v < 0.08) return 0.85
  // Half of the width left over, in whole pixels, puts the sign in the middle. It starts at row 3,
  // clear of the light rim, which is little more than one row high.
  const mata = senal(x, y, 'calavera', Math.round((p.ancho - LADO_SENAL) / 2), 3)
  return mata ? [1, 0.8] : 0.4 + 0.3 * (p.mancha(x, y, 8) - 0.5)
})

export const negro = lienzo('arma_negro', [16, 16], [NEGRO], (u, v, p, x, y) =>
  u < 0.08 || v < 0.08 ? 0.9 : 0.3 + 0.3 * p.grano(x, y),
)
/**
 * `modelo` adds a texture's numeric `brillo` to the light of its corners: with 1 it stays over 1.5
 * whichever way the face looks.
 */
export const brillo = lienzo('arma_brillo', [8, 8], [ROJO], () => 1, { brillo: 1 })
export const vidrio = lienzo('arma_vidrio', [16, 16], [VIDRIO, NEGRO], (u, v) => {
  const d = Math.hypot(u - 0.5, v - 0.5) * 2
  // The glint is a slanting strip: u 0.3, v 0.3 add up to 0.6 and get the full tone. The frame is
  // tested first and cuts it off.
  return d > 0.86 ? [1, 0.5] : u + v < 0.7 && u + v > 0.45 ? 1 : 0.35 + 0.3 * (1 - v)
})
/** Wire before something that listens. */
export const malla = lienzo('arma_malla', [32, 32], [NEGRO, CREMA], (u, v, _p, x, y) => {
  if (u < 0.1 || u > 0.9 || v < 0.1 || v > 0.9) return [1, u < 0.1 || v < 0.1 ? 0.9 : 0.5]
  return x % 4 === 0 || y % 4 === 0 ? 0.95 : 0.1
})

/** A box for salt: ribs in the board, tape over the lid, a stamp, two holes to look through. */
const carton = (clave: string, que: 'lado' | 'ojos' | 'tapa'): Textura =>
  lienzo(clave, [64, 64], [CARTON, CREMA, NEGRO, MARCA], (u, v, p, x, y) => {
    const n = 0.52 + 0.22 * (p.mancha(x, y, 20) - 0.5) + (y % 3 === 0 ? -0.06 : 0)
    if (que === 'tapa') {
      // The gap between the flaps lies within the tape's own range, so it has to come first.
      if (Math.abs(v - 0.5) < 0.008) return [2, 0.2]
      return Math.abs(v - 0.5) < 0.07 ? [1, 0.5 + 0.2 * p.grano(x, y)] : n + 0.1
    }
    if (u < 0.03 || u > 0.97) return n - 0.25
    if (v < 0.06) return [1, 0.5]
    // One test for both holes, by distance from the middle: u 0.18 to 0.44, and 0.56 to 0.82.
    if (que === 'ojos' && v > 0.22 && v < 0.3 && Math.abs(u - 0.5) < 0.32 && Math.abs(u - 0.5) > 0.06)
      return [2, 0]
    if (letra(x, y, 'SALOBRE', 5, 32, 2)) return [3, 0.1 + 0.5 * p.grano(x, y, 2)]
    return v > 0.72 && v < 0.76 ? [3, 0.15] : n - 0.12 * v
  })
export const carton_lado = carton('caja_lado', 'lado')
export const carton_ojos = carton('caja_ojos', 'ojos')
export const carton_tapa = carton('caja_tapa', 'tapa')
