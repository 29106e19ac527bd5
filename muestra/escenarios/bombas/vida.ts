// What makes the pump house an old one: a leak that scalds, oil under the pumps, haze round the lamps.
import { mm } from '../../mundo/bloques'
import type { Escenario } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'
import { brillos, burbujas, manchas, rumor } from '../../mundo/vivos'
import { BOMBAS_DEL_FOSO, SONIDO } from '../../sonido/nombres'
import type { Aporte } from '../aporte'
import { BOMBAS, FOSO } from './nombres'

export const vida: Aporte = {
  nombre: 'vida',
  mundo,
}

function mundo(e: Escenario): void {
  // From the riser of the last pump, across the way behind them. It hisses before it shoots.
  e.actor('SMKTRGT', BOMBAS.fuga, [3.2, FOSO + 1, -2.24], {
    opts: { m: [0], c: [3200, mm(FOSO + 1), -2240], v: [0, 2048, 0], t: [70] },
  })
  const vaho: V3 = [21.2, FOSO + 1.1, -3.6]
  e.actor('SMOKE', 'BOMBAS_VAHO', vaho, { valores: vaho.map(v => mm(v)) })
  e.actor('BLACKSMOKE', 'BOMBAS_HOLLIN', [22.4, FOSO, -4.8], { opts: { p: [22400, mm(FOSO + 0.2), -4800] } })
  burbujas(e, 'BOMBAS_BURBUJAS', [-4, FOSO - 0.45, -6.3], [4.4, FOSO - 0.2, -5.3], true)
  manchas(
    e,
    'BOMBAS_ACEITE',
    [104, 100, 92],
    [[-1.6, FOSO, 2.3], 0.55],
    [[-1.1, FOSO, 2.9], 0.3],
    [[1.5, FOSO, -2.9], 0.5],
    [[4.7, FOSO, 0.6], 0.42],
    [[-6.4, FOSO, 5.6], 0.6],
    [[-3.7, 0, -5.7], 0.4],
  )
  BOMBAS.rumores.forEach((nombre, i) => {
    const { efecto, cada } = BOMBAS_DEL_FOSO[i]
    rumor(e, nombre, [-3 + i * 3.1, FOSO + 1, 0.9], efecto, cada, 14)
  })
  rumor(e, 'BOMBAS_GOTAS', [-14.8, FOSO, 5.6], SONIDO.gota, 97, 7)
  rumor(e, 'BOMBAS_RED', [14, 1.5, -6.8], SONIDO.transformador, 60, 5)
  brillos(
    e,
    'BOMBAS_BRILLOS',
    [-9.6, -0.55, 5.9],
    [9.6, -0.55, 5.9],
    [-7, -0.5, -2.6],
    [8.6, -0.72, -5.6],
    [-8.6, -0.72, -5.6],
  )
  // Across the whole picture while they hunt.
  e.actor('REDALERT', BOMBAS.alarma, [0, 0, 0], { opts: { t: [20], s: [1], c: [0, 0, 0, 42, 4, 0] } })
}
