// The panel lift: from the ground to the archive, past the soldiers' storey. Its record, its model and the picture
// on its panel; the engine puts it together once the tower stands.
import { png } from '../../png'
import { azar } from '../../texturas/pintar'
import type { Aporte } from '../aporte'
import { ARCHIVO, POZO, TORRE } from './nombres'

const MODELO = 'torre_ascensor'
const PANEL = 'niveles/torre/panel.png'
/** Half its floor. */
const [AX, AZ] = [(POZO.x[1] - POZO.x[0]) / 2, (POZO.z[1] - POZO.z[0]) / 2]

/** As the tower's file names it: the floor's half sides are given 100 mm short. */
export const ASCENSOR = {
  modelo: `actores/${MODELO}.glb`,
  ux: AX * 1000 - 100,
  uz: AZ * 1000 - 100,
  textura: PANEL,
}

/** Where the panel hangs, from the middle of the floor, and the eye that looks at it; mm. */
const VISTA = { ojo: [-600, 1600, 350], centro: [-600, 1500, 1480], tam: [400, 600, 0] } as const

export const ascensor: Aporte = {
  nombre: 'ascensor',
  objetos: {
    [MODELO]: m => {
      m.caja('piso_metal', [
        [-AX, AX],
        [-0.12, 0],
        [-AZ, AZ],
      ])
      for (const s of [-1, 1]) {
        m.tubo('franja', [s * AX * 0.96, 0, AZ * 0.96], [s * AX * 0.96, 2.3, AZ * 0.96], 0.04, { lados: 5 })
        m.tubo('franja', [s * AX * 0.96, 1, AZ * 0.96], [s * AX * 0.96, 1, -AZ * 0.96], 0.03, { lados: 5 })
        m.tubo('franja', [s * AX * 0.96, 0, -AZ * 0.96], [s * AX * 0.96, 1, -AZ * 0.96], 0.04, { lados: 5 })
      }
      // The post with the panel.
      const [x, y, z] = VISTA.centro.map(v => v / 1000) as [number, number, number]
      m.caja('acero_crema', [
        [x - 0.26, x + 0.26],
        [y - 0.36, y + 0.36],
        [z + 0.02, z + 0.1],
      ])
      m.caja('acero_crema', [
        [x - 0.08, x + 0.08],
        [0, y - 0.36],
        [z + 0.02, z + 0.1],
      ])
    },
  },
  mundo: e => {
    const [x, z] = POZO.medio
    e.actor('TORVANE', TORRE.torre, [0, 0, 0], { opts: { c: [0] } })
    e.actor('TORVANE_EL', TORRE.ascensor, [x, 0, z], {
      opts: {
        p: [x * 1000, 0, z * 1000],
        // Tens of mm, and ticks.
        h: [ARCHIVO * 100],
        c: [300],
        b: [...VISTA.ojo, ...VISTA.centro, ...VISTA.tam],
      },
    })
  },
  archivos: p => p.escribir(PANEL, panel()),
}

/** Three plates below one another: the archive, the ground, and a lock without a key. */
function panel(): Uint8Array {
  const [w, h] = [64, 96]
  const rgba = new Uint8Array(w * h * 4)
  const dibujos = [
    '  ##  | #### |######|  ##  |  ##  ',
    '  ##  |  ##  |######| #### |  ##  ',
    ' #### |#    #|######|###  #|######',
  ]
  for (let y = 0; y < h; y++)
    for (let x = 0; x < w; x++) {
      const [n, j] = [Math.floor(y / 32), y % 32]
      const borde = x < 2 || x > w - 3 || j < 2 || j > 29
      const [c, f] = [Math.floor((x - 20) / 4), Math.floor((j - 6) / 4)]
      const tinta = c >= 0 && f >= 0 && dibujos[n]!.split('|')[f]?.[c] === '#'
      const v = (borde ? 0.3 : tinta ? 0.16 : 0.78) + 0.1 * (azar(x, y) - 0.5)
      rgba.set([v * 236, v * (tinta ? 120 : 226), v * (tinta ? 60 : 196), 255], (y * w + x) * 4)
    }
  return png(w, h, rgba)
}
