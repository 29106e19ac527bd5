// Small pictures that the guards' rules show in the world: "!" and "?" over a head, the flash of eyes that
// found somebody, and the print of a boot.
import type { Paquete } from './paquete'
import { png } from './png'

/** `#` is white, `.` the dark rim, a blank nothing. The game gives the white its colour. */
const AVISO = [
  '   ......   ',
  '  ..####..  ',
  '  .######.  ',
  '  .######.  ',
  '  .######.  ',
  '  .######.  ',
  '  ..####..  ',
  '   .####.   ',
  '   .####.   ',
  '   ..##..   ',
  '    .##.    ',
  '    ....    ',
  '   ......   ',
  '   .####.   ',
  '   .####.   ',
  '   ......   ',
]
const DUDA = [
  '  ........  ',
  ' ..######.. ',
  '..########..',
  '.###....###.',
  '.###.  .###.',
  '.....  .###.',
  '     ..###..',
  '    ..###.. ',
  '   ..###..  ',
  '   .###..   ',
  '   .###.    ',
  '   .....    ',
  '   .....    ',
  '   .###.    ',
  '   .###.    ',
  '   .....    ',
]
/** Toes on top. */
const BOTA = [
  '   ###  ',
  '  ##### ',
  ' #######',
  ' ## # ##',
  ' #######',
  ' # ## ##',
  ' #######',
  ' ## # ##',
  ' ###### ',
  '  ##### ',
  '  ####  ',
  '        ',
  '  ####  ',
  ' ###### ',
  ' ###### ',
  '  ####  ',
]

/** Drawn in the middle of a square, so that a sprite keeps its shape. */
function dibujo(filas: readonly string[], ancho: number): Uint8Array {
  const rgba = new Uint8Array(ancho * filas.length * 4)
  const margen = (ancho - filas[0]!.length) / 2
  filas.forEach((fila, y) => {
    for (let x = 0; x < fila.length; x++) {
      if (fila[x] === ' ') continue
      const v = fila[x] === '#' ? 255 : 16
      rgba.set([v, v, v, 255], (y * ancho + margen + x) * 4)
    }
  })
  return png(ancho, filas.length, rgba)
}

/** Three pictures side by side: a point, a long streak, and its last glow. */
function destello(): Uint8Array {
  const [w, h] = [32, 16]
  const rgba = new Uint8Array(w * 3 * h * 4)
  const formas = [
    { largo: 7, alto: 4, fuerza: 1 },
    { largo: 15, alto: 7, fuerza: 1 },
    { largo: 12, alto: 2, fuerza: 0.5 },
  ]
  formas.forEach(({ largo, alto, fuerza }, n) => {
    for (let y = 0; y < h; y++) {
      for (let x = 0; x < w; x++) {
        const dx = Math.abs(x + 0.5 - w / 2) / largo
        const dy = Math.abs(y + 0.5 - h / 2) / alto
        // A four-pointed star: thin where both distances count.
        const v = Math.max(0, 1 - Math.sqrt(dx) - Math.sqrt(dy) * 0.9) * 2.2 * fuerza
        const nivel = Math.round(Math.min(1, v) * 4) / 4
        rgba.set([255, 250, 225, nivel * 255], (y * w * 3 + n * w + x) * 4)
      }
    }
  })
  return png(w * 3, h, rgba)
}

export function marcas(p: Paquete): void {
  p.escribir('hud/b_mark.png', dibujo(AVISO, 16))
  p.escribir('hud/q_mark.png', dibujo(DUDA, 16))
  p.escribir('hud/asiato.png', dibujo(BOTA, 8))
  p.escribir('hud/kirari.png', destello())
}
