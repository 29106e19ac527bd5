// Outside, where only the pipes go: out of a low hatch, along the western and the northern wall, with a way back in
// at each storey. The wind is loud there, and the works lie below.
import type { Bloque, Tramo } from '../../mundo/bloques'
import type { Escenario } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'
import { cano, foco } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { ARCHIVO, GALERIA, TORRE } from './nombres'

/** Between the wall and the outer pipe. */
const CERCA = 8.8
const BORDE = 10.2

export const afuera: Aporte = {
  nombre: 'afuera',
  mundo: e => {
    e.solido(-13.2, -8.8, -1, 0, -6.6, 9.2, 'sal_gris')
    e.solido(-13.2, -13, 0, 2.4, -6.4, 9.2, 'hormigon')
    e.solido(-13.2, -8.8, 0, 2.4, 9, 9.2, 'hormigon')
    e.solido(-13.2, -8.8, 0, 2.4, -6.6, -6.4, 'hormigon')

    const boca = (...b: Bloque) => {
      e.hueco(...b, 'ducto')
      e.ducto(...b)
    }
    boca(-CERCA, -8, 0, 0.7, 6.8, 7.7)
    foco(e, [-CERCA, 1.5, 7.2], 'oeste', 'verde', { fuerza: 1, alcance: 5, tam: 0.18 })

    subida(e, 'z', [5.4, -7], 0)
    rellano(e, -BORDE, -CERCA, GALERIA, -BORDE, -7)
    boca(-CERCA, -8, GALERIA, GALERIA + 0.7, -7.95, -7.05)
    foco(e, [-CERCA, GALERIA + 1.5, -7.5], 'oeste', 'verde', { fuerza: 1, alcance: 5, tam: 0.18 })

    subida(e, 'x', [-CERCA, 6.6], GALERIA)
    rellano(e, 6.6, 9, ARCHIVO, -BORDE, -CERCA)
    boca(7, 7.9, ARCHIVO, ARCHIVO + 0.7, -CERCA, -8)
    foco(e, [7.45, ARCHIVO + 1.5, -CERCA], 'norte', 'verde', { fuerza: 1, alcance: 5, tam: 0.18 })
    // Ends of the ways: nobody walks off them.
    orilla(e, [-BORDE, GALERIA, -BORDE], [-BORDE, GALERIA, -7])
    orilla(e, [-BORDE, GALERIA, -BORDE], [-CERCA, GALERIA, -BORDE])
    orilla(e, [6.6, ARCHIVO, -BORDE], [9, ARCHIVO, -BORDE])
    orilla(e, [9, ARCHIVO, -BORDE], [9, ARCHIVO, -CERCA])
    e.trampa(TORRE.zonas.afuera, -BORDE, 9, 0, ARCHIVO + 2, -BORDE, -CERCA)
    e.trampa(TORRE.zonas.afuera, -BORDE, -CERCA, 0, GALERIA + 2, -BORDE, 6)
  },
}

function rellano(e: Escenario, x0: number, x1: number, y: number, z0: number, z1: number): void {
  e.solido(x0, x1, y - 0.15, y, z0, z1, 'pasarela')
}

/** A pipe at the height of a hand. */
function orilla(e: Escenario, a: V3, b: V3): void {
  const alto = (p: V3, k: number): V3 => [p[0], p[1] + k, p[2]]
  e.malla.tubo('cano_verde', alto(a, 0.95), alto(b, 0.95), 0.09, { lados: 6 })
  for (const p of [a, b]) e.malla.tubo('oxido', p, alto(p, 0.95), 0.04, { lados: 4 })
  e.pared(
    [a[0], Math.min(a[1], b[1]), a[2]],
    [b[0], Math.min(a[1], b[1]), b[2]],
    1.1 + Math.abs(b[1] - a[1]),
    4,
  )
}

/** Treads on three pipes that climb one storey along the wall. */
function subida(e: Escenario, eje: 'x' | 'z', [desde, hasta]: Tramo, y: number): void {
  const n = 30
  const paso = (hasta - desde) / n
  const ancho: Tramo = [-BORDE, -CERCA]
  for (let i = 0; i < n; i++) {
    const [a, b] = [desde + i * paso, desde + (i + 1) * paso]
    const [t0, t1] = [Math.min(a, b), Math.max(a, b)]
    const alto = y + (i + 1) * 0.2
    if (eje === 'x') e.solido(t0, t1, alto - 0.15, alto, ...ancho, 'pasarela')
    else e.solido(...ancho, alto - 0.15, alto, t0, t1, 'pasarela')
  }
  const en = (l: number, a: number, h: number): V3 => (eje === 'x' ? [l, y + h, a] : [a, y + h, l])
  for (const a of [-9.1, -9.5, -9.9])
    cano(e, { r: 0.14, tex: a === -9.5 ? 'cano' : 'cano_verde' }, en(desde, a, -0.15), en(hasta, a, 5.75))
  // The outer pipe, and what holds a body back, in pieces short enough to leave free what lies below.
  const trozos = 10
  for (let i = 0; i < trozos; i++) {
    const [a, b] = [i / trozos, (i + 1) / trozos]
    orilla(e, en(desde + (hasta - desde) * a, -BORDE, 6 * a), en(desde + (hasta - desde) * b, -BORDE, 6 * b))
  }
}
