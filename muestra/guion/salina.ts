// The salt works: Orvek comes over the bank and sees the pump house behind the ponds.
import { ESCALERA, SALINA } from '../escenarios/salina'
import { RUMBO } from '../mundo/escenario'
import { SONIDO } from '../sonido'
import { type Historia, type Libreto, no, y } from './libreto'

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

  porton(l)

  // Radio: who answers on which frequency, and the first call, will be told here.
}

/** The gate opens to whoever comes, but an alarm bars it: then only the drain leads out. */
function porton(l: Libreto): void {
  const barrado = l.bandera()
  const abierto = l.bandera()
  const delante = l.bandera()
  for (const b of [barrado, abierto, delante]) l.poner(b, 0)
  const abrir = () => {
    l.poner(abierto, 1)
    l.abrir(SALINA.porton)
  }
  const cerrar = () =>
    l.si(abierto, () => {
      l.poner(abierto, 0)
      l.cerrar(SALINA.porton)
    })
  const umbral = l.lugar('SALINA_UMBRAL', [
    [1.4, 5.6],
    [-0.2, 3],
    [-20.3, -15],
  ])
  l.alEntrar(umbral, () => {
    l.poner(delante, 1)
    l.si(no(barrado), abrir)
  })
  l.alSalir(umbral, () => {
    l.poner(delante, 0)
    cerrar()
  })
  l.alAlertar({
    alerta: () => {
      for (const s of [0.1, 1.2, 2.3]) l.esperar(s, () => l.sonar(SONIDO.bocina))
      l.poner(barrado, 1)
      l.mensaje(SALINA.baliza, 'ABRE')
      cerrar()
    },
    calma: () => {
      l.poner(barrado, 0)
      l.mensaje(SALINA.baliza, 'CIERRA')
      l.si(y(delante, no(abierto)), abrir)
    },
  })
}
