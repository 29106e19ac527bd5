// What grows in the glasshouse, and the glass round it.
import type { NombreTextura } from '../texturas'
import type { Tramo } from './bloques'
import type { Escenario } from './escenario'
import type { V3 } from './horno'

/** Leaves take their light from above, whichever way they hang. */
const ARRIBA: V3 = [0, 1, 0]

/** A sheet of leaves from `a` to `b`, standing on the height of both. */
export function mata(e: Escenario, tex: NombreTextura, a: V3, b: V3, alto: number): void {
  e.malla.plano(tex, a, [b[0] - a[0], b[1] - a[1], b[2] - a[2]], [0, alto, 0], {
    normal: ARRIBA,
    paso: 2,
    entera: tex === 'enredadera',
  })
}

/**
 * A raised bed. Whoever ducks behind it is hidden. `planta`: what grows there, `alto` how high that is above the
 * soil; sheets of it cross each other.
 */
export function cantero(
  e: Escenario,
  x0: number,
  x1: number,
  z0: number,
  z1: number,
  planta: 'hojas' | 'brotes',
  op: { y?: number; muro?: number; alto?: number } = {},
): void {
  const { y = 0, muro = 0.9, alto = planta === 'hojas' ? 0.8 : 0.4 } = op
  e.solido(x0, x1, y, y + muro, z0, z1, 'cantero')
  const suelo = y + muro - 0.03
  const aLoLargo = z1 - z0 > x1 - x0
  const [l0, l1, a0, a1] = aLoLargo ? [z0, z1, x0, x1] : [x0, x1, z0, z1]
  const en = (l: number, a: number): V3 => (aLoLargo ? [a, suelo, l] : [l, suelo, a])
  const filas = planta === 'hojas' ? 2 : 3
  for (let i = 0; i < filas; i++) {
    const a = a0 + ((a1 - a0) * (i + 0.6)) / (filas + 0.2)
    mata(e, planta, en(l0 + 0.1, a), en(l1 - 0.1, a), alto)
  }
  for (let l = l0 + 0.5; l < l1 - 0.3; l += 1.1)
    mata(e, planta, en(l, a0 + 0.08), en(l + 0.3, a1 - 0.08), alto * 0.9)
}

/** A crown of great leaves on a trunk; `pie` is where that leaves the soil. */
export function palmera(e: Escenario, pie: V3, alto: number, hojas = 9, largo = 2.2): void {
  const cima: V3 = [pie[0] + 0.12, pie[1] + alto, pie[2] - 0.08]
  if (alto > 0.3) e.malla.tubo('corteza', pie, cima, 0.16, { rb: 0.11, lados: 7 })
  for (let i = 0; i < hojas; i++) {
    const a = (i / hojas) * Math.PI * 2 + (i % 2) * 0.2
    const sube = i % 2 ? 0.75 : 0.42
    const [c, s] = [Math.cos(a), Math.sin(a)]
    const en = (l: number, y: number, w: number): V3 => [
      cima[0] + c * l - s * w,
      cima[1] + y,
      cima[2] + s * l + c * w,
    ]
    const w = largo * 0.2
    const [m, y1, y2] = [largo * 0.5, largo * 0.3 * sube, -largo * 0.34 * (1.1 - sube)]
    const normales = [ARRIBA, ARRIBA, ARRIBA, ARRIBA]
    e.malla.poligono('palma', [en(0, 0, w), en(m, y1, w), en(m, y1, -w), en(0, 0, -w)], {
      uv: [
        [0, 1],
        [0.5, 1],
        [0.5, 0],
        [0, 0],
      ],
      normales,
    })
    e.malla.poligono('palma', [en(m, y1, w), en(largo, y2, w), en(largo, y2, -w), en(m, y1, -w)], {
      uv: [
        [0.5, 1],
        [1, 1],
        [1, 0],
        [0.5, 0],
      ],
      normales,
    })
  }
}

/** A tree in its tub, which stops a body. */
export function maceta(e: Escenario, x: number, z: number, alto = 1.5, y = 0): void {
  e.solido(x - 0.35, x + 0.35, y, y + 0.8, z - 0.35, z + 0.35, 'cajon')
  palmera(e, [x, y + 0.75, z], alto, 7, 1.15)
}

/** Panes in their iron frame. Eyes and light pass, nobody else does. */
export function cristal(e: Escenario, a: V3, b: V3, alto: number): void {
  e.malla.plano('marco', a, [b[0] - a[0], 0, b[2] - a[2]], [0, alto, 0], { paso: 2 })
  e.malla.plano('vidrio', a, [b[0] - a[0], 0, b[2] - a[2]], [0, alto, 0], { paso: 3, luz: [1, 1, 1] })
  e.pared(a, b, alto, 4)
}

/** A glass wall on a brick foot along x or z. Whoever ducks behind the foot is hidden. */
export function vidriera(e: Escenario, a: V3, b: V3, op: { zocalo?: number; alto?: number } = {}): void {
  const { zocalo = 0.9, alto = 2.6 } = op
  const g = 0.1
  const t = (i: 0 | 2): Tramo =>
    a[i] === b[i] ? [a[i] - g, a[i] + g] : [Math.min(a[i], b[i]), Math.max(a[i], b[i])]
  e.solido(...t(0), a[1], a[1] + zocalo, ...t(2), 'encalado')
  cristal(e, [a[0], a[1] + zocalo, a[2]], [b[0], b[1] + zocalo, b[2]], alto - zocalo)
}
