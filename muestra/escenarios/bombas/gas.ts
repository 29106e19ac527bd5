// The gas room: a mask helps, hurry helps more.
import type { Libreto } from '../../guion/libreto'
import type { Bloque } from '../../mundo/bloques'
import type { Escenario } from '../../mundo/escenario'
import { puerta } from '../../mundo/mecanismos'
import { armarios, cano, enPared, foco, tanque } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { BOMBAS, FOSO } from './nombres'

export const gas: Aporte = {
  nombre: 'gas',
  mundo,
  guion,
}

function mundo(e: Escenario): void {
  const b: Bloque = [-17, -11, FOSO, -0.9, -7, -2]
  e.hueco(...b, 'maquinas')
  e.hueco(-11, -10, FOSO, FOSO + 2.1, -5.2, -4)
  puerta(e, BOMBAS.puertas.gas, [-10.5, FOSO, -4.6], {
    eje: 'z',
    textura: 'puerta_roja',
    luz: 'rojo',
    muro: 1,
  })
  enPared(e, 'cartel_gas', [-10, FOSO + 1.4, -3.5], 'este', 0.8, 0.4)
  // Close to the walls: nobody gets caught behind them.
  tanque(e, -16.08, -6.08, 0.8, 2.2, { y: FOSO, tex: 'acero_crema' })
  tanque(e, -13.6, -6.18, 0.7, 2, { y: FOSO, tex: 'acero_crema' })
  cano(
    e,
    { r: 0.12, tex: 'cano_verde' },
    [-16.08, FOSO + 1.8, -5.3],
    [-16.08, FOSO + 1.8, -2.2],
    [-11.2, FOSO + 1.8, -2.2],
  )
  armarios(e, [-17, FOSO, -3.2], 'este', 3)
  foco(e, [-14, FOSO + 2.4, -2], 'norte', 'rojo', { fuerza: 1.5, alcance: 6.5, tam: 0.24 })
  foco(e, [-12.1, FOSO + 2.4, -7], 'sur', 'verde', { fuerza: 0.7, alcance: 4, tam: 0.18 })
  e.trampa(BOMBAS.zonas.gas, ...b)
  // Drain and harm in 4096ths a tick; a mask halves the drain. Off until the script says so.
  e.actor('FEWDAMAGE', BOMBAS.gas, [-14, FOSO, -4.5], {
    opts: { o: [8192, 4096], i: [0, 0], h: [0], m: [4], r: [16384] },
  })
  // It creeps in from the edges of what one sees.
  e.actor('GASEFFECT', BOMBAS.gasVisto, [-14, FOSO, -4.5], {
    opts: { c: [0, 0, 0, 106, 140, 34], s: [110], w: [760], f: [56], r: [44] },
  })
  const boca = [-15600, (FOSO + 1.8) * 1000, -2300]
  e.actor('SMKTRGT', BOMBAS.vapor, [-15.6, FOSO + 1.8, -2.3], {
    opts: { m: [2], c: boca, v: [0, 1024, 0], t: [90] },
  })
}

function guion(l: Libreto): void {
  const { gas, gasVisto, zonas } = BOMBAS
  l.alEntrar(zonas.gas, () => {
    l.mensaje(gas, 'AHOGA')
    l.mensaje(gasVisto, 'ON2')
  })
  l.alSalir(zonas.gas, () => {
    l.mensaje(gas, 'DEJA_RESPIRAR')
    l.mensaje(gasVisto, 'OFF2')
  })
}
