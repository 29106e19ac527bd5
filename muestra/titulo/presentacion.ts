// The two pictures before the title, without a word of story: furrows in salt, and a shelf under seal.

import { TEXTO } from '../hud/letras'
import { en } from '../hud/mapa'
import { azar } from '../texturas/pintar'
import { Lienzo, lim, mezcla, por, type RGB, ruido, suave } from './lienzo'

/** Writes with the page's letters, `k` pixels for each of theirs and `aire` between them. */
function escribir(l: Lienzo, texto: string, x: number, y: number, k: number, aire: number, c: RGB): void {
  const letras = [...texto].map(s => TEXTO.get(s) ?? null)
  // Starts at -aire because there is one gap fewer than there are letters. A sign without a
  // picture counts as a blank 3 letter pixels wide, and the loop below must advance by the same
  // widths or the text is off centre.
  const ancho = letras.reduce((n, m) => n + (m ? m.w * k : 3 * k) + aire, -aire)
  let X = Math.round(x - ancho / 2)
  for (const m of letras) {
    if (m)
      for (let j = 0; j < m.h; j++)
        for (let i = 0; i < m.w; i++) if (en(m, i, j)) l.caja(X + i * k, y + j * k, k, k, c)
    X += (m ? m.w * k : 3 * k) + aire
  }
}

/** A harrow has been drawn through the salt; light falls in low from the left. */
export function surcos(): Lienzo {
  const l = new Lienzo(320, 224)
  const alto = (x: number, y: number) => {
    const eje = 96 + 17 * Math.sin(x / 62 + 0.6) + 5 * Math.sin(x / 21)
    const d = y - eje
    // Ridges lie 9 pixels apart, with tops at 0, 9 and 18 to either side of the bent axis. They
    // fade between 21 and 27, so the raked strip has no hard border.
    const surco = Math.abs(d) < 27 ? Math.cos((d / 9) * Math.PI * 2) * suave(27, 21, Math.abs(d)) : 0
    return 1.5 * surco + 0.9 * ruido(x / 3, y / 2.4, 3) + 0.7 * ruido(x / 9, y / 7, 4)
  }
  l.pintar((x, y) => {
    // The height difference across the diagonal stands in for the slope. Level ground gets 0.42 of
    // the light; a difference of -1 gives 0.78, and one of 2 would fall below zero and is held at
    // 0.03.
    const ladera = alto(x + 1.4, y + 1.4) - alto(x - 1.4, y - 1.4)
    const orilla = suave(0, 70, Math.min(x, 319 - x))
    const foco = Math.exp(-(((x - 160) / 104) ** 2) - ((y - 92) / 48) ** 2) * orilla
    const luz = lim(0.42 - ladera * 0.36, 0.03, 1.1)
    return por(mezcla([70, 104, 132], [244, 236, 214], lim(luz)), luz * foco)
  })
  // Must come after `pintar`, which gives a colour to every pixel and would wipe the letters out.
  escribir(l, 'HARROWMARK', 160, 168, 2, 8, [206, 224, 222])
  return l
}

/** What the jars hold, dark and light. */
const SEMILLAS: readonly (readonly [RGB, RGB])[] = [
  [
    [92, 52, 26],
    [206, 142, 78],
  ],
  [
    [44, 62, 30],
    [138, 166, 84],
  ],
  [
    [96, 26, 26],
    [196, 74, 58],
  ],
  [
    [120, 92, 34],
    [240, 206, 118],
  ],
  [
    [36, 30, 44],
    [110, 96, 132],
  ],
  [
    [110, 100, 86],
    [232, 222, 200],
  ],
]

/** A shelf of the seed archive, sealed with a paper band. One place is empty. */
export function estante(w = 320, h = 224): Lienzo {
  // Painted from back to front, since `poner` replaces what is there: wall and board, jars, paper
  // band, wax.
  const l = new Lienzo(w, h)
  const [cx, suelo] = [w / 2, h * 0.68]
  const foco = (x: number, y: number) =>
    suave(0, 60, Math.min(x, w - 1 - x)) *
    Math.exp(-(((x - cx) / (w * 0.34)) ** 2) - ((y - suelo + 34) / 66) ** 2)
  l.pintar((x, y) => {
    const veta = ruido(x / 26, y / 1.6, 21) * 0.5 + ruido(x / 9, y / 1.2, 22) * 0.3
    const tabla = y > suelo && y < suelo + 9
    const c: RGB = tabla ? [150, 92, 48] : [52, 36, 28]
    const canto = y > suelo && y < suelo + 1.5 ? 1.5 : 1
    return por(c, foco(x, y) * (0.5 + veta) * canto)
  })
  const [aj, hj] = [31, 54]
  // At a width of 320 this makes 8 places, 38 pixels apart, with centres from 27 to 293; the empty
  // one is i = 5, at 217.
  const n = Math.floor((w - 16) / (aj + 7))
  for (let i = 0; i < n; i++) {
    const X = Math.round(cx + (i - (n - 1) / 2) * (aj + 7))
    // Only dust says that something stood here.
    if (i === Math.floor(n / 2) + 1) {
      // Added rather than set, so the grain of the board still shows through the dust.
      for (let x = -13; x <= 13; x++) l.sumar(X + x, suelo + 1, [70, 60, 48], foco(X + x, suelo) * 0.9)
      continue
    }
    const [oscura, clara] = SEMILLAS[i % SEMILLAS.length]!
    const lleno = hj * (0.5 + 0.3 * azar(i, 4, 8))
    for (let y = 0; y < hj; y++)
      for (let x = -15; x <= 15; x++) {
        const u = x / 15
        // The outline draws in over the top ten rows: full width up to y = 44, about 0.93 at 48
        // where the cork begins, and 0.66 at the last row.
        const hombro = y > hj - 10 ? 1 - ((y - hj + 10) / 10) ** 2 * 0.42 : 1
        if (Math.abs(u) > hombro) continue
        const [px, py] = [X + x, Math.floor(suelo) - y]
        const redondo = Math.sqrt(Math.max(0, 1 - (u / hombro) ** 2))
        const f = foco(px, py)
        if (y >= hj - 6) {
          // Cork and its cloth.
          l.poner(px, py, por([168, 122, 74], f * (0.4 + 0.7 * redondo)))
          continue
        }
        // Grains are cells of 2 × 2 pixels, moved sideways by one pixel in every other pair of
        // rows, like bricks, so that they don't line up in columns.
        const grano = azar(Math.floor(px / 2 + (y % 4 < 2 ? 0.5 : 0)), Math.floor(y / 2), 300 + i)
        let c: RGB = y < lleno ? mezcla(oscura, clara, grano * (0.35 + 0.65 * redondo)) : [40, 48, 46]
        // A streak of shine three pixels wide, x from -11 to -9, on seeds and empty glass alike.
        if (u < -0.55 && u > -0.75) c = mezcla(c, [235, 244, 236], 0.55)
        if (Math.abs(u) > hombro - 0.1) c = mezcla(c, [120, 150, 146], 0.5)
        l.poner(px, py, por(c, f * (0.55 + 0.5 * redondo)))
      }
  }
  // The company's band, and its wax.
  const banda = (x: number) => suelo - 25 + 2.4 * Math.sin(x / 37)
  for (let x = 0; x < w; x++)
    for (let j = 0; j < 11; j++) {
      const y = Math.floor(banda(x)) + j
      const sombra = j === 10 ? 0.5 : 0.86 + 0.2 * ruido(x / 3, j, 41)
      const raya = j === 1 || j === 8
      l.poner(x, y, por(raya ? [150, 58, 40] : [214, 204, 178], foco(x, y) * sombra))
    }
  // Half a jar's step left of the middle: at the default width that is 141, the centre of the
  // fourth jar. Adding 5 puts it on the middle one of the band's 11 rows.
  const [sx, sy] = [cx - 19, banda(cx - 19) + 5]
  for (let y = -9; y <= 9; y++)
    for (let x = -9; x <= 9; x++) {
      // Noise lengthens the distance by up to 1.6, so the rim wanders between radius 7.8 and 9.4
      // like pressed wax.
      const d = Math.hypot(x, y) + ruido(x / 2 + 9, y / 2 + 9, 43) * 1.6
      if (d > 9.4) continue
      const relieve = d > 6 && d < 7.4 ? 1.35 : Math.abs(x) + Math.abs(y) < 4 ? 1.3 : 1
      l.poner(sx + x, sy + y, por([176, 30, 24], (0.72 - (x + y) * 0.026) * relieve))
    }
  return l
}
