// The plant that he fights with: three channels with their sluices, grates for steam, and four wheels.
import type { Tramo } from '../../mundo/bloques'
import type { Escenario } from '../../mundo/escenario'
import { puerta } from '../../mundo/mecanismos'
import { armarios, cano, colgante, enPared, foco, obstaculo } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { CIMA, GALERIA, LUGARES } from './nombres'

/** Front of the dam under the gallery. */
const DIQUE = -8.4

export const planta: Aporte = {
  nombre: 'planta',
  mundo: e => {
    galeria(e)
    canales(e)
    vapor(e)
    valvulas(e)
  },
}

/** Odrel's place: he sees everything from there, and everything hears him. */
function galeria(e: Escenario): void {
  e.solido(
    [
      [-6.2, 6.2],
      [0, GALERIA - 0.2],
      [-9.9, DIQUE],
    ],
    'hormigon',
  )
  e.solido(
    [
      [-6.2, 6.2],
      [GALERIA - 0.2, GALERIA],
      [-9.9, -7.2],
    ],
    'pasarela',
  )
  // Down between two channels.
  const baja: Tramo = [2.1, 3.3]
  e.escalera([baja, [-7.2, -4.1]], 0, GALERIA, 'z', -1, 'acero')
  e.reja('baranda', [-6.2, GALERIA, -7.2], [baja[0], GALERIA, -7.2], 1)
  e.reja('baranda', [baja[1], GALERIA, -7.2], [6.2, GALERIA, -7.2], 1)
  e.reja('baranda', [-6.2, GALERIA, -9.9], [-6.2, GALERIA, -7.2], 1)
  e.reja('baranda', [6.2, GALERIA, -9.9], [6.2, GALERIA, -7.2], 1)
  for (const x of [-2.4, 0, 2.4])
    e.solido(
      [
        [x - 1, x + 1],
        [GALERIA, GALERIA + 0.9],
        [-9.9, -9.2],
      ],
      'maquina',
    )
  enPared(e, 'tablero', [-1.1, GALERIA + 1.1, -9.9], 'sur', 2, 1.6, { grueso: 0.2 })
  enPared(e, 'tablero', [1.1, GALERIA + 1.1, -9.9], 'sur', 2, 1.6, { grueso: 0.2 })
  armarios(e, [-4.6, GALERIA, -9.9], 'sur', 3)
  colgante(e, [0, 7, -8.2], 2, 'sodio', { fuerza: 4, alcance: 7 })
  e.trampa(CIMA.zonas.galeria, [
    [-6.2, 6.2],
    [GALERIA, GALERIA + 2],
    [-9.9, -7.2],
  ])
}

function canales(e: Escenario): void {
  const { x: ejes, ancho, z } = LUGARES.canales
  ejes.forEach((x, i) => {
    const lado: Tramo = [x - ancho / 2, x + ancho / 2]
    e.hueco([lado, [-0.4, 0], [z[0], z[1]]], 'salmuera')
    e.superficie('agua', lado, -0.22, [z[0], z[1]])
    e.trampa('pool', [lado, [-0.4, 1.2], [z[0], z[1]]])
    e.trampa(CIMA.zonas.canales[i]!, [lado, [-0.5, 2], [z[0], z[1]]])
    for (const s of lado)
      e.solido(
        [
          [s - 0.06, s + 0.06],
          [-0.2, 0.02],
          [z[0], z[1]],
        ],
        'franja',
      )
    // Mouth, gate, and the grate through which the water leaves.
    e.hueco([lado, [-0.4, 1.3], [-9.6, DIQUE]], 'foso')
    puerta(e, CIMA.compuertas[i]!, [x, 0, DIQUE + 0.06], {
      eje: 'x',
      ancho,
      alto: 1.3,
      hacia: 'arriba',
      nivel: null,
      tipo: 'SHUTTER',
      textura: 'persiana',
      ticks: 24,
    })
    foco(e, [x, 1.65, DIQUE], 'sur', 'verde', { fuerza: 0.8, alcance: 4, tam: 0.18 })
    e.malla.plano('rejilla', [lado[0], -0.02, z[1]], [ancho, 0, 0], [0, 0, -1])
  })
}

function vapor(e: Escenario): void {
  LUGARES.vapor.forEach(([x, , z], i) => {
    const r = 0.7
    e.solido(
      [
        [x - r, x + r],
        [-0.1, 0.02],
        [z - r, z + r],
      ],
      'franja',
    )
    e.hueco(
      [
        [x - r + 0.15, x + r - 0.15],
        [-0.5, 0.02],
        [z - r + 0.15, z + r - 0.15],
      ],
      'hierro',
    )
    const w = 2 * (r - 0.15)
    e.malla.plano('rejilla', [x - w / 2, 0, z + w / 2], [w, 0, 0], [0, 0, -w])
    // One stands on the grate, not in the hole below it.
    const c = w / 2
    e.piso(
      [
        [x - c, 0, z - c],
        [x + c, 0, z - c],
        [x + c, 0, z + c],
        [x - c, 0, z + c],
      ],
      1,
    )
    e.trampa(CIMA.zonas.vapor[i]!, [
      [x - 0.9, x + 0.9],
      [0, 2],
      [z - 0.9, z + 0.9],
    ])
  })
}

function valvulas(e: Escenario): void {
  LUGARES.valvulas.forEach(({ p: [px, , pz], rumbo }, i) => {
    const a = (rumbo / 4096) * Math.PI * 2
    const [x, z] = [px + Math.sin(a) * 0.75, pz + Math.cos(a) * 0.75]
    const [lx, lz] = [px + Math.sin(a) * 1.7, pz + Math.cos(a) * 1.7]
    cano(
      e,
      [
        [x, 0, z],
        [x, 0.95, z],
      ],
      0.14,
    )
    cano(
      e,
      [
        [x, 0.4, z],
        [lx, 0.4, lz],
      ],
      0.1,
      { tex: 'cano_verde' },
    )
    obstaculo(e, x, z, 0.2, 0, 1.1)
    const pie = [x, 0.95, z] as const
    const modelo = e.movil(CIMA.valvulas[i]!, pie, m => {
      m.tubo('oxido', pie, [x, 1.2, z], 0.04, { lados: 5 })
      for (const k of [0, 1, 2]) {
        const g = (k * Math.PI) / 3
        const [c, s] = [Math.cos(g) * 0.3, Math.sin(g) * 0.3]
        m.tubo('puerta_roja', [x - c, 1.18, z - s], [x + c, 1.18, z + s], 0.025, { lados: 4 })
      }
      for (let k = 0; k < 10; k++) {
        const en = (j: number) => {
          const g = (j / 10) * Math.PI * 2
          return [x + Math.cos(g) * 0.3, 1.18, z + Math.sin(g) * 0.3] as const
        }
        m.tubo('puerta_roja', en(k), en(k + 1), 0.035, { lados: 5 })
      }
    })
    e.actor('PUT_OBJECT', CIMA.valvulas[i]!, pie, { modelo })
    e.trampa(CIMA.zonas.valvulas[i]!, [
      [px - 0.8, px + 0.8],
      [0, 2],
      [pz - 0.8, pz + 0.8],
    ])
  })
}
