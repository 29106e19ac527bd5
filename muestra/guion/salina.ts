// The salt works: Orvek comes over the bank and sees the pump house behind the ponds.
import { ESCALERA, SALINA } from '../escenarios/salina'
import { RUMBO } from '../mundo/escenario'
import { SONIDO } from '../sonido'
import type { Historia } from './libreto'

export const salina: Historia = l => {
  const { zonas, guardias } = SALINA

  l.apertura(() => {
    l.aclarar(2.5)
    l.cine(7)
    // From above the bank over the ponds to the lit gate.
    l.toma('SALINA_VISTA', [-2, 9, 27], [3.5, 1, -18], 5)
  })

  // Under the footbridge one hears the water drip from the planks, and nothing of the guards.
  l.alEntrar(zonas.puente, () => l.sonar(SONIDO.gota, 50))

  // The southern shed is lit. Who lingers there throws a shadow that the road's guard comes to look at.
  const aLaLuz = l.bandera()
  l.poner(aLaLuz, 0)
  l.alEntrar(zonas.galpon, () => {
    l.poner(aLaLuz, 1)
    l.esperar(12, () => l.si(aLaLuz, () => l.ronda(guardias.camino, guardias.patio)))
  })
  l.alSalir(zonas.galpon, () => l.poner(aLaLuz, 0))

  l.alEntrar(zonas.secreto, () => l.unaVez(() => l.sonar(126)))

  // Up to the roof of the old drain, and down again.
  const { x, z, abajo, arriba } = ESCALERA
  l.escalar(zonas.escalera, 'sube', [x, abajo, z], RUMBO.norte, RUMBO.norte)
  l.escalar(zonas.techo, 'baja', [x, arriba, z], RUMBO.norte)

  // An alarm closes the ranks at the gate; when it is over, everybody walks his own round again.
  const refuerzos = [guardias.dique, guardias.camino]
  l.alAlertar({
    alerta: () => {
      for (const s of [0.1, 1.2, 2.3]) l.esperar(s, () => l.sonar(SONIDO.bocina))
      for (const g of refuerzos) l.ronda(g, guardias.porton)
    },
    calma: () => {
      for (const g of refuerzos) l.ronda(g, g)
    },
  })

  // Radio: who answers on which frequency, and the first call, will be told here.
}
