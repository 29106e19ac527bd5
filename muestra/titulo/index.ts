// The title of the sample game: its picture and how it comes in, to the five notes of the theme.
import { traducir } from '../escenas/pelicula'
import type { Paquete } from '../paquete'
import { EXTRAS, imagenesRelato } from './extras'
import { letrero, type Pieza } from './letrero'
import { Lienzo, type RGB } from './lienzo'
import { frente, HORIZONTE, LAMPARAS, nubes, PANORAMA, panorama, resplandor } from './noche'
import { cursor, mitades, plano, rotulos, rotulosEs } from './piezas'
import { estante, surcos } from './presentacion'

/** Ticks of the entry at which the theme's notes sound: D F E A G. */
const NOTAS = [0, 51, 103, 206, 283] as const
const SUMA = 1

const SODIO: RGB = [150, 78, 22]

/** The works with the man before them, for the pages of the story. */
function vista(fondo: Lienzo, delante: Lienzo): Lienzo {
  return new Lienzo(320, 140).pintar((x, y) => {
    const [fx, fy] = [x + 30, y + 34]
    const borde = Math.min(1, x / 24, (319 - x) / 24, y / 18, (139 - y) / 18)
    const c = delante.hay(fx, fy) ? delante.leer(fx, fy) : fondo.leer(fx, fy)
    return [c[0] * borde, c[1] * borde, c[2] * borde]
  })
}

export function titulo(p: Paquete): void {
  const fondo = panorama()
  const delante = frente()
  const letras: Pieza[] = letrero('SALITRE', 160, 19)
  const [fondo1, fondo2] = mitades(plano())
  const [logo1_l, logo1_r] = mitades(surcos())
  const [logo2_l, logo2_r] = mitades(estante())
  const lienzos: Record<string, Lienzo> = {
    ...cursor(),
    ...rotulos(),
    ...imagenesRelato(),
    ...Object.fromEntries(letras.map(l => [l.nombre, l.lienzo])),
    rel_obra: vista(fondo, delante),
    sp_back_l: fondo1,
    sp_back_r: fondo2,
    ...{ logo1_l, logo1_r, logo2_l, logo2_r },
    panorama: fondo,
    frente: delante,
    nubes_altas: nubes(91, 62, 0.5),
    nubes_bajas: nubes(57, 34, 0.54),
    lampara: resplandor(9, SODIO),
    faro: resplandor(5, [220, 30, 22], 0.3),
    farol: resplandor(3, [230, 150, 60], 0.4),
  }
  for (const [nombre, l] of Object.entries(lienzos)) p.escribir(`titulo/${nombre}.png`, l.png())

  for (const [nombre, l] of Object.entries(rotulosEs())) {
    p.escribir(`idiomas/es/texturas/${nombre}.png`, l.png())
    traducir(p, nombre, `${nombre}.png`, l.w, l.h)
  }

  const [, F, E, A] = NOTAS
  const capas = [
    { tex: 'nubes_altas', x: -PANORAMA.x, y: 24, modo: SUMA, desde: F, tarda: 90, deriva: 0.07 },
    { tex: 'nubes_bajas', x: 0, y: 72, modo: SUMA, desde: F, tarda: 90, deriva: 0.13 },
    { tex: 'frente', x: -delante.ox, y: -delante.oy, desde: 0, tarda: 50 },
    // One lamp after the other, and none burns quite steadily.
    ...LAMPARAS.map(({ x, y }, i) => ({
      tex: 'lampara',
      x: x - 9,
      y: y - 9,
      modo: SUMA,
      desde: E + i * 11,
      tarda: 5,
      late: [67 + 23 * i, 0.22, i / 5],
    })),
    // The tower warns whoever flies.
    { tex: 'faro', x: 244, y: 56, modo: SUMA, desde: E + 40, tarda: 10, late: [84, 1, 0] },
    // A watchman's round on the far dyke, and his lantern in the water.
    { tex: 'farol', x: 128, y: 125, modo: SUMA, desde: E, tarda: 30, anda: [66, 0, 640] },
    { tex: 'farol', x: 128, y: 131, modo: SUMA, desde: E, tarda: 30, anda: [66, 0, 640], late: [9, 0.5, 0] },
    ...letras.map(({ nombre, x, y }, i) => ({ tex: nombre, x, y, desde: A + i * 9, tarda: 40, grano: true })),
  ]
  p.json('titulo/titulo.json', {
    texturas: Object.fromEntries(Object.keys(lienzos).map(n => [n, { png: `${n}.png` }])),
    arte: {
      fondo: 'panorama',
      x: PANORAMA.x,
      y: PANORAMA.y,
      agua: HORIZONTE,
      tarda: 70,
      yAviso: 182,
      capas,
    },
  })
}

export { EXTRAS }
