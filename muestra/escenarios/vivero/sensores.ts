// What guards the three ways through the glasshouse: mines between the beds, beams in the eastern corridor, a gun
// on the straight way. Who creeps passes the mines and may take them along; beams want to be stepped over, ducked
// under or waited for; the gun wants to be blinded.
import { RUMBO } from '../../mundo/escenario'
import { ametralladora, minar, rayo } from '../../mundo/vigilancia'
import type { Aporte } from '../aporte'
import { LUGARES, VIVERO } from './nombres'

/** Where two beams close the way, both go out for a moment. */
const LATE = [75, 45] as const

export const sensores: Aporte = {
  nombre: 'sensores',
  mundo: e => {
    const { minas, rayos, camaraArmada } = LUGARES
    minas.forEach((p, i) => {
      minar(e, `VIVERO_MINA${i + 1}`, [...p], RUMBO.sur)
    })
    const [x0, x1] = rayos.x
    rayos.filas.forEach(({ z, y }, i) => {
      const juntos = rayos.filas.filter(f => f.z === z).length > 1
      rayo(e, `VIVERO_RAYO${i + 1}`, [x0, y, z], [x1, y, z], juntos ? LATE : undefined)
    })
    // Whoever only runs stands before the gate, and dies there; whoever turns back at the first shots lives. It sees the
    // whole passage, and nobody who walks past its mouth.
    ametralladora(e, 'VIVERO_ARMA', [...camaraArmada], {
      rumbo: RUMBO.este,
      alcance: 3.4,
      angulo: 1150,
      rafaga: [3, 1],
    })
  },
  // One beam of each kind shows itself. For the others there are goggles, and smoke.
  guion: l =>
    l.alEntrar(VIVERO.zonas.antesDeRayos, () => {
      for (const n of [1, 2]) l.mensaje(`VIVERO_RAYO${n}`, 'RAYO_SE_VE')
    }),
}
