// The plant that he fights with: three channels with their sluices, grates for steam, and four wheels.
import type { Tramo } from '../../mundo/bloques'
import type { Escenario } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'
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
    palancas(e)
  },
}

/** Odrel's place: he sees everything from there, and everything hears him. */
function galeria(e: Escenario): void {
  e.solido(-6.2, 6.2, 0, GALERIA - 0.2, -9.9, DIQUE, 'hormigon')
  e.solido(-6.2, 6.2, GALERIA - 0.2, GALERIA, -9.9, -7.2, 'pasarela')
  // Down between two channels.
  const baja: Tramo = [2.1, 3.3]
  e.escalera(...baja, 0, GALERIA, -7.2, -4.1, 'norte', 'acero')
  e.reja('baranda', [-6.2, GALERIA, -7.2], [baja[0], GALERIA, -7.2], 1)
  e.reja('baranda', [baja[1], GALERIA, -7.2], [6.2, GALERIA, -7.2], 1)
  e.reja('baranda', [-6.2, GALERIA, -9.9], [-6.2, GALERIA, -7.2], 1)
  e.reja('baranda', [6.2, GALERIA, -9.9], [6.2, GALERIA, -7.2], 1)
  // Side by side, without a gap to be caught in.
  for (const x of [-2.3, 0, 2.3]) e.solido(x - 1.15, x + 1.15, GALERIA, GALERIA + 0.9, -9.9, -9.2, 'maquina')
  // Dark behind him, so that one reads from afar what he does.
  for (const x of [-2.9, 2.9]) enPared(e, 'tablero', [x, GALERIA + 1.1, -9.9], 'sur', 2, 1.6, { grueso: 0.2 })
  armarios(e, [-5.2, GALERIA, -9.9], 'sur', 3)
  colgante(e, [0, 7, -8.2], 2, 'sodio', { fuerza: 4, alcance: 7 })
  e.trampa(CIMA.zonas.galeria, -6.2, 6.2, GALERIA, GALERIA + 2, -9.9, -7.2)
}

/** Levers as tall as a man's chest, on both sides of him. */
function palancas(e: Escenario): void {
  const z = -7.6
  for (const s of [-1, 1])
    for (const [i, x] of [0.7, 1, 1.3].entries()) {
      const pie = [x * s, GALERIA, z] as const
      const arriba = [x * s, GALERIA + 1.05, z + (i % 2 ? 0.24 : -0.2)] as const
      e.malla.tubo('maquina', pie, [pie[0], GALERIA + 0.3, z], 0.1, { lados: 6 })
      e.malla.tubo('acero_azul', pie, arriba, 0.024, { lados: 5 })
      e.malla.tubo('puerta_roja', arriba, [arriba[0], arriba[1] + 0.14, arriba[2]], 0.05, { lados: 6 })
    }
}

function canales(e: Escenario): void {
  const { todos, ancho, desde } = LUGARES.canales
  todos.forEach(({ x, hasta }, i) => {
    const lado: Tramo = [x - ancho / 2, x + ancho / 2]
    const z: Tramo = [desde, hasta]
    e.hueco(...lado, -0.4, 0, ...z, 'salmuera')
    e.superficie('agua', ...lado, -0.22, ...z)
    e.trampa('pool', ...lado, -0.4, 1.2, ...z)
    e.trampa(CIMA.zonas.canales[i]!, ...lado, -0.5, 2, ...z)
    for (const s of lado) e.solido(s - 0.06, s + 0.06, -0.2, 0.02, ...z, 'franja')
    // Mouth, gate, and the grate through which the water leaves.
    e.hueco(...lado, -0.4, 1.3, -9.6, DIQUE, 'foso')
    puerta(e, CIMA.compuertas[i]!, [x, 0, DIQUE + 0.06], {
      eje: 'x',
      ancho,
      alto: 1.3,
      hacia: 'arriba',
      nivel: null,
      tipo: 'SHUTTER',
      textura: 'persiana',
      ticks: 12,
    })
    foco(e, [x, 1.65, DIQUE], 'sur', 'verde', { fuerza: 0.8, alcance: 4, tam: 0.18 })
    e.malla.plano('rejilla', [lado[0], -0.02, hasta], [ancho, 0, 0], [0, 0, -1])
  })
}

function vapor(e: Escenario): void {
  for (const [x, , z] of LUGARES.vapor) {
    const r = 0.7
    e.solido(x - r, x + r, -0.1, 0.02, z - r, z + r, 'franja')
    e.hueco(x - r + 0.15, x + r - 0.15, -0.5, 0.02, z - r + 0.15, z + r - 0.15, 'hierro')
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
  }
}

/** Where a wheel sits on its stand. */
export function huso(i: number): V3 {
  const { p, rumbo } = LUGARES.valvulas[i]!
  const a = (rumbo / 4096) * Math.PI * 2
  return [p[0] + Math.sin(a) * 0.75, 1.18, p[2] + Math.cos(a) * 0.75]
}

function valvulas(e: Escenario): void {
  LUGARES.valvulas.forEach(({ p: [px, , pz], rumbo }, i) => {
    const [x, , z] = huso(i)
    const a = (rumbo / 4096) * Math.PI * 2
    const [lx, lz] = [px + Math.sin(a) * 1.7, pz + Math.cos(a) * 1.7]
    cano(e, { r: 0.14 }, [x, 0, z], [x, 1.1, z])
    cano(e, { r: 0.1, tex: 'cano_verde' }, [x, 0.4, z], [lx, 0.4, lz])
    obstaculo(e, [x, 0, z], 0.2, 1.1)
    e.trampa(CIMA.zonas.valvulas[i]!, px - 0.8, px + 0.8, 0, 2, pz - 0.8, pz + 0.8)
  })
}
