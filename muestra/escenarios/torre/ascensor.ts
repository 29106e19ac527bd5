// The panel lift: from the ground to the archive, past the soldiers' storey. Whoever stands in it chooses at its
// panel; whoever finds its gate shut calls it.
import { PARADA } from '../../../visor/torres'
import { igual, type Libreto, no, procDe } from '../../guion/libreto'
import { RUMBO } from '../../mundo/escenario'
import { png } from '../../png'
import { SONIDO } from '../../sonido/nombres'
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

/** In front of the panel, at both stops. */
const ANTE_PANEL = ['tor_panel0', 'tor_panel2'] as const
/** What the script is told of each stop. */
const PARADAS = ['TORRE_PARADA_0', 'TORRE_PARADA_2'] as const
/** Between two sounds of its winch, s. */
const CADA = 0.27

export const ascensor: Aporte = {
  nombre: 'ascensor',
  guion,
  objetos: {
    [MODELO]: m => {
      // A little over the storey's own floor.
      m.caja('piso_metal', -AX, AX, -0.1, 0.02, -AZ, AZ)
      for (const s of [-1, 1]) {
        m.tubo('franja', [s * AX * 0.96, 0, AZ * 0.96], [s * AX * 0.96, 2.3, AZ * 0.96], 0.04, { lados: 5 })
        m.tubo('franja', [s * AX * 0.96, 1, AZ * 0.96], [s * AX * 0.96, 1, -AZ * 0.96], 0.03, { lados: 5 })
        m.tubo('franja', [s * AX * 0.96, 0, -AZ * 0.96], [s * AX * 0.96, 1, -AZ * 0.96], 0.04, { lados: 5 })
      }
      // The post with the panel.
      const [x, y, z] = VISTA.centro.map(v => v / 1000) as [number, number, number]
      m.caja('acero_crema', x - 0.26, x + 0.26, y - 0.36, y + 0.36, z + 0.02, z + 0.1)
      m.caja('acero_crema', x - 0.08, x + 0.08, 0, y - 0.36, z + 0.02, z + 0.1)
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
        c: [210],
        u: [{ proc: procDe(PARADAS[0]) }],
        o: [{ proc: procDe(PARADAS[1]) }],
        b: [...VISTA.ojo, ...VISTA.centro, ...VISTA.tam],
      },
    })
    for (const [i, y] of [0, ARCHIVO].entries())
      e.trampa(ANTE_PANEL[i]!, -1.1, 0.9, y, y + 2, -0.2, POZO.z[1])
  },
  archivos: p => p.escribir(PANEL, panel()),
}

function guion(l: Libreto): void {
  const arriba = l.bandera('arriba')
  const marcha = l.bandera('marcha')
  const torno = l.escena(yo =>
    l.si(marcha, () => {
      l.sonar(SONIDO.ascensorMarcha, 34)
      l.esperar(CADA, () => l.correr(yo))
    }),
  )
  for (const [i, parada] of PARADAS.entries()) {
    const reja = TORRE.rejas[i]!
    l.alLlamar(parada, () =>
      l.si(
        igual({ arg: 1 }, PARADA.llega),
        () => {
          l.poner(arriba, i)
          l.poner(marcha, 0)
          l.sonar(SONIDO.ascensorPara, 44)
          l.abrir(reja)
        },
        () => {
          l.cerrar(reja)
          l.sonar(SONIDO.ascensorArranca, 44)
          l.poner(marcha, 1)
          l.esperar(2, () => l.correr(torno))
        },
      ),
    )
    // Whichever way he looks: against the wire he stands with his back to it.
    l.alPulsar(ANTE_PANEL[i]!, () => l.mensaje(TORRE.ascensor, i ? 'PANEL_ARRIBA' : 'PANEL_ABAJO'))
  }
  const llamar = (zona: string, falta: Parameters<Libreto['si']>[0], que: 'SUBIR' | 'BAJAR') =>
    l.alPulsar(zona, () => l.si(falta, () => l.mensaje(TORRE.ascensor, que)), RUMBO.sur)
  llamar(TORRE.zonas.reja0, arriba, 'BAJAR')
  llamar(TORRE.zonas.reja2, no(arriba), 'SUBIR')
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
