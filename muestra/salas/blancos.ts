// What one shoots at in the loft, and the chalk mark that one has to reach. Targets are drawn about their middle.
import type { Malla } from '../mundo/malla'
import { escribirObjeto } from '../mundo/objeto'
import type { Paquete } from '../paquete'

/** A crate's boards with a target on each side, seen from wherever one stands. */
function cajon(m: Malla, medio: number): void {
  m.caja('tiza_blanco', -medio, medio, -medio, medio, -medio, medio, { entera: true, caras: 'xXzZ' })
  m.caja('tabla_lisa', -medio, medio, -medio, medio, -medio, medio, { entera: true, caras: 'yY' })
}

const MODELOS = {
  /** Hangs on a rope, or travels along a line. */
  sala_blanco: m => {
    cajon(m, 0.3)
    m.tubo('soga', [0, 0.3, 0], [0, 0.62, 0], 0.014, { lados: 5 })
    m.tubo('soga', [0, 0.62, 0], [0, 0.68, 0], 0.04, { lados: 6, tapas: 'soga' })
  },
  /** Stands in the way. */
  sala_cajon: m => cajon(m, 0.5),
  /** A man of straw on a stake, with a board before his chest. */
  sala_muneco: m => {
    m.tubo('tabla_lisa', [0, -1.1, 0], [0, 0.1, 0], 0.045, { lados: 6 })
    m.tubo('paja', [0, -0.42, 0], [0, 0.3, 0], 0.17, { rb: 0.21, lados: 8, tapas: 'paja' })
    m.tubo('paja', [-0.52, 0.2, 0], [0.52, 0.2, 0], 0.07, { lados: 6, tapas: 'paja' })
    m.tubo('paja', [0, 0.33, 0], [0, 0.6, 0], 0.12, { rb: 0.13, lados: 8, tapas: 'paja' })
    for (const y of [0.31, -0.1]) m.tubo('soga', [0, y, 0], [0, y + 0.03, 0], 0.215, { lados: 8 })
    m.plano('tiza_blanco', [-0.17, -0.2, 0.23], [0.34, 0, 0], [0, 0.34, 0], { entera: true })
  },
  /** Lies on the floor and turns, with a low light about it. */
  sala_meta: m => {
    const luz = [1, 1, 1] as const
    m.plano('tiza_meta', [-0.55, 0.004, 0.55], [1.1, 0, 0], [0, 0, -1.1], { entera: true, luz })
    m.tubo('luz_meta', [0, 0.01, 0], [0, 0.56, 0], 0.54, { lados: 12, luz })
  },
} satisfies Record<string, (m: Malla) => void>

/** Paths of these models, for the rooms' records. */
export const rutaModelo = (nombre: keyof typeof MODELOS): string => `actores/${nombre}.glb`

export function escribirBlancos(paquete: Paquete): void {
  for (const [nombre, dibujar] of Object.entries(MODELOS)) escribirObjeto(paquete, nombre, dibujar)
}
