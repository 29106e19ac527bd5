// The tower's walls, its three floors, the stairs that lead round the shaft, and the cage of the lift.
import type { Tramo } from '../../mundo/bloques'
import type { Escenario } from '../../mundo/escenario'
import { puerta } from '../../mundo/mecanismos'
import { cristal } from '../../mundo/plantas'
import { enPared, foco } from '../../mundo/utileria'
import { SONIDO } from '../../sonido/nombres'
import type { Aporte } from '../aporte'
import { ALTO, ARCHIVO, GALERIA, POZO, TORRE } from './nombres'

/** Inner and outer side of the walls. */
const R = 8
const FUERA = 8.8
const TECHO = 5.4

export const cuerpo: Aporte = {
  nombre: 'cuerpo',
  mundo: e => {
    e.solido(-FUERA, FUERA, -1, ARCHIVO + 5.6, -FUERA, FUERA, 'ladrillo')
    const lado: Tramo = [-R, R]
    e.hueco(...lado, 0, TECHO, ...lado, 'maquinas')
    e.hueco(...lado, GALERIA, GALERIA + TECHO, ...lado, 'maquinas')
    e.hueco(...lado, ARCHIVO, ARCHIVO + 5, ...lado, 'archivo')
    escaleras(e)
    ventanas(e)
    jaula(e)
  },
  guion: l => l.alEntrar(TORRE.zonas.secreto, () => l.unaVez('secreto', () => l.sonar(SONIDO.hallazgo))),
}

/** Each flight begins across the room from where the last one ends. */
function escaleras(e: Escenario): void {
  // Under the first flight somebody saved what he could carry.
  enPared(e, 'frascos', [-R, 0.5, 1.7], 'este', 1.6, 1, { grueso: 0.22, marco: 'tablones' })
  foco(e, [-7.3, 1.9, 0.4], 'sur', 'verde', { fuerza: 0.9, alcance: 3.5, tam: 0.14 })
  e.trampa(TORRE.zonas.secreto, -R, -6.6, 0, 2, 0.4, 2.9)
  for (const [x, y, baranda] of [
    [[-R, -6.5], 0, -6.5],
    [[6.5, R], GALERIA, 6.5],
  ] as [Tramo, number, number][]) {
    const z: Tramo = [-6, 3]
    const abierto: Tramo = [-1.6, z[1]]
    e.hueco(...x, y + TECHO, y + ALTO, ...abierto, 'pasarela')
    e.escalera(...x, y, y + ALTO, ...z, 'sur', 'acero')
    // What lies below the upper half: room to hide, or to keep things.
    const [a, b] = x[0] < 0 ? [x[0], x[1] - 0.15] : [x[0] + 0.15, x[1]]
    e.hueco(a, b, y, y + 2.1, 0.4, z[1], 'hierro')
    // The flight's open side, and the hole above it.
    for (let i = 0; i < 5; i++) {
      const en = (k: number): [number, number] => [z[0] + 1.2 + k * 1.5, y + 0.8 + k]
      const [[z0, y0], [z1, y1]] = [en(i), en(i + 1)]
      e.malla.tubo('franja', [baranda, y0 + 0.95, z0], [baranda, y1 + 0.95, z1], 0.04, { lados: 5 })
      e.malla.tubo('franja', [baranda, y0, z0], [baranda, y0 + 0.95, z0], 0.03, { lados: 4 })
      e.pared([baranda, y0, z0], [baranda, y0, z1], 2, 4)
    }
    e.reja('baranda', [baranda, y + ALTO, abierto[0]], [baranda, y + ALTO, abierto[1]], 1)
    e.reja('baranda', [x[0], y + ALTO, abierto[0]], [x[1], y + ALTO, abierto[0]], 1)
  }
}

function ventanas(e: Escenario): void {
  for (const [y0, y1, ...lugares] of [
    [GALERIA + 1.4, GALERIA + 3.4, 4.4, 6.2],
    [ARCHIVO + 1.2, ARCHIVO + 3.6, 0.6, 2.6, 4.6],
  ] as const)
    for (const z of lugares) {
      e.hueco(-FUERA, -R, y0, y1, z, z + 1.2, 'hormigon')
      cristal(e, [-R - 0.4, y0, z], [-R - 0.4, y0, z + 1.2], y1 - y0)
    }
}

/** Wire round the shaft. It opens below and above; halfway one only passes, and is seen. */
function jaula(e: Escenario): void {
  const [x0, x1] = [POZO.x[0] - 0.2, POZO.x[1] + 0.2]
  const [z0, z1] = [POZO.z[0] - 0.2, POZO.z[1] + 0.2]
  const medio = POZO.medio[0]
  for (const y of [GALERIA, ARCHIVO]) e.hueco(x0, x1, y - ALTO + TECHO, y, z0, z1, 'pasarela')
  for (const [n, y] of [0, GALERIA, ARCHIVO].entries()) {
    const alto = n === 2 ? 3 : TECHO
    e.reja('rejilla', [x0, y, z1], [x1, y, z1], alto)
    e.reja('rejilla', [x0, y, z0], [x0, y, z1], alto)
    e.reja('rejilla', [x1, y, z0], [x1, y, z1], alto)
    if (n === 1) e.reja('rejilla', [x0, y, z0], [x1, y, z0], alto)
    else {
      e.reja('rejilla', [x0, y, z0], [medio - 0.8, y, z0], alto)
      e.reja('rejilla', [medio + 0.8, y, z0], [x1, y, z0], alto)
      e.malla.plano('rejilla', [medio - 0.8, y + 2.1, z0], [1.6, 0, 0], [0, alto - 2.1, 0])
      puerta(e, TORRE.rejas[n ? 1 : 0], [medio, y, z0], {
        eje: 'x',
        ancho: 1.6,
        hacia: 'arriba',
        nivel: null,
        textura: 'rejilla',
      })
      foco(e, [x1, y + 2.5, z0], 'norte', 'verde', { fuerza: 1.6, alcance: 6.5, tam: 0.2 })
      e.trampa(n ? TORRE.zonas.reja2 : TORRE.zonas.reja0, medio - 0.8, medio + 0.8, y, y + 2, z0 - 1.4, z0)
      e.trampa(TORRE.zonas.plataforma, x0, x1, y, y + 2, z0, z1)
    }
    for (const x of [x0, x1])
      for (const z of [z0, z1])
        e.malla.caja('acero_azul', x - 0.06, x + 0.06, y, y + alto, z - 0.06, z + 0.06)
  }
}
