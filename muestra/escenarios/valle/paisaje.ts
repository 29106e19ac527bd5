// Fields, the road down into the valley, hills in the haze, and far away, small, the salt works of that night.
import type { Material, Tramo } from '../../mundo/bloques'
import { type Escenario, RUMBO } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'
import { PISO } from '../../mundo/materiales'
import { mata } from '../../mundo/plantas'
import type { NombreTextura } from '../../texturas'
import type { Aporte } from '../aporte'
import { type Cresta, cielo, hacia, lomas } from './alba'

/** Ground on which people walk: in the north it breaks off, so that one looks down. The valley's floor. */
const X: Tramo = [-24, 24]
const Z: Tramo = [-14, 24]
/** From the road to the truck, along z. */
const PATIO: Tramo = [9.4, 12.6]
const FONDO = -7
const CAMPO: Material = { arriba: 'campo', lados: 'tierra', abajo: 'tierra', atr: PISO.sal }
/** The works: a third of their size, and as far away as that makes them look. */
const OBRA = [-5, -74] as const

/** Three ridges, each paler than the one before it. */
const LOMAS: readonly Cresta[] = [
  { r: 114, alto: 13, ondas: 2, luz: [0.62, 0.49, 0.66] },
  { r: 106, alto: 8.5, ondas: 3, luz: [0.52, 0.45, 0.58] },
  { r: 98, alto: 4.5, ondas: 5, luz: [0.4, 0.42, 0.42] },
]

export const paisaje: Aporte = {
  nombre: 'paisaje',
  mundo: e => {
    e.inicio([1, 0, 8], RUMBO.norte)
    suelo(e)
    cielo(e, -8)
    lomas(e, FONDO + 1, LOMAS)
    obra(e)
    e.vista({ inclinacion: 500, distancia: 9 })
  },
}

function suelo(e: Escenario): void {
  e.solido(...X, -1, 0, ...Z, CAMPO)
  e.solido(-1, 3, -0.4, 0.02, ...Z, 'ripio')
  e.solido(3, 11.6, -0.4, 0.02, ...PATIO, 'ripio')
  // Beds of young plants on both sides; somebody has kept them through the dry years.
  for (const x of [-4.2, -6, -7.8, -9.6, 5.6, 7.4, 9.2, 11])
    for (let z = -13; z < PATIO[0] - 3.6; z += 4) mata(e, 'brotes', [x, 0, z], [x + 0.1, 0, z + 3.6], 0.45)
  // A milestone, and a fence along the edge.
  e.solido(3.5, 3.9, 0, 0.7, -5.2, -4.9, 'hormigon')
  for (let z = -13; z <= 15; z += 4) {
    e.malla.tubo('corteza', [-2, 0, z], [-2, 1, z], 0.06, { lados: 5 })
    if (z < 15) e.malla.tubo('corteza', [-2, 0.8, z], [-2, 0.76, z + 4], 0.035, { lados: 4 })
  }
  ladera(e)
}

/** The slope from the edge down to the valley's floor, all the way round, and the floor itself. */
function ladera(e: Escenario): void {
  const N = 24
  const borde = (a: number): V3 => {
    const [x, z] = [Math.sin(a), Math.cos(a)]
    return hacia(a, Math.min(X[1] / Math.abs(x), (z > 0 ? Z[1] : -Z[0]) / Math.abs(z)), -0.05)
  }
  for (let i = 0; i < N; i++) {
    // The ring begins in a corner, so that no piece cuts one.
    const [a, b] = [i, i + 1].map(k => ((k + 0.5 * (N / 4)) / N) * Math.PI * 2) as [number, number]
    const anillos = (g: number) => [
      borde(g),
      hacia(g, 52, FONDO * 0.8),
      hacia(g, 84, FONDO),
      hacia(g, 122, FONDO),
    ]
    const [p, q] = [anillos(a), anillos(b)]
    for (let j = 0; j < 3; j++) {
      const bruma = j / 3
      e.lejos.poligono('campo', [p[j]!, p[j + 1]!, q[j + 1]!, q[j]!], {
        luz: [0.9 + 0.28 * bruma, 0.8 + 0.2 * bruma, 0.78 + 0.34 * bruma],
      })
    }
  }
  // The road goes on, and finds its way to the gate.
  const via: [x: number, z: number, y: number][] = [
    [1, Z[0], 0],
    [2.6, -26, -1.8],
    [-0.5, -38, -3.9],
    [-3.6, -50, -5.5],
    [-0.6, -61, -6.1],
    [OBRA[0] + 1, OBRA[1] + 6, FONDO + 0.1],
  ]
  via.slice(1).forEach(([x, z, y], i) => {
    const [x0, z0, y0] = via[i]!
    const [w0, w] = [2 - i * 0.26, 2 - (i + 1) * 0.26]
    const alza = i ? 0.25 : 0.02
    e.lejos.poligono(
      'ripio',
      [
        [x0 - w0, y0 + alza, z0],
        [x0 + w0, y0 + alza, z0],
        [x + w, y + alza, z],
        [x - w, y + alza, z],
      ],
      { luz: [1.25, 1.08, 1] },
    )
  })
}

function obra(e: Escenario): void {
  const [x, z] = OBRA
  const claro: V3 = [1.05, 0.88, 0.84]
  const sombra: V3 = [0.6, 0.52, 0.62]
  const caja = (tex: NombreTextura, cx: number, cz: number, w: number, h: number, d: number, y = FONDO) =>
    e.lejos.caja(tex, x + cx - w / 2, x + cx + w / 2, y, y + h, z + cz - d / 2, z + cz + d / 2, {
      luz: claro,
      caras: 'xXZY',
      paso: 20,
    })
  // Pans that mirror the sky.
  for (const [cx, cz, w, d] of [
    [-11, 5, 8, 5],
    [-2, 5.4, 7, 4],
    [7, 5, 8, 5],
    [14, 1, 5, 6],
    [-17, -1, 5, 6],
  ] as const)
    e.lejos.plano('sal', [x + cx - w / 2, FONDO + 0.12, z + cz + d / 2], [w, 0, 0], [0, 0, -d], {
      luz: [1.35, 1.06, 0.94],
      paso: 20,
    })
  caja('ladrillo', -2, -2, 9, 3, 4)
  caja('chapa_roja', -2, -2, 9.6, 0.5, 4.6, FONDO + 3)
  caja('encalado', -13, -3, 8, 2, 4)
  caja('chapa', 5, -0.4, 3.6, 1.6, 2.4)
  // The tower: its tank hangs askew since that night.
  const torre: V3 = [x + 8, FONDO, z - 5]
  const sobre = (h: number, dx = 0): V3 => [torre[0] + dx, FONDO + h, torre[2]]
  e.lejos.tubo('ladrillo', torre, sobre(7.4), 1.7, { rb: 1.4, lados: 8, luz: claro, paso: 20 })
  e.lejos.tubo('oxido', sobre(7.4), sobre(9.8, 0.3), 2.2, { lados: 10, luz: claro, paso: 20 })
  e.lejos.tubo('oxido', sobre(9.8, 0.3), sobre(10.9, 0.44), 2.4, {
    rb: 0.2,
    lados: 10,
    luz: sombra,
    paso: 20,
  })
  // Two trucks in the white pan. They float.
  caja('cajon_verde', 5.4, 5.4, 1.5, 0.7, 0.7, FONDO + 0.2)
  caja('cajon_verde', 8.4, 4.6, 1.5, 0.6, 0.7, FONDO + 0.15)
}
