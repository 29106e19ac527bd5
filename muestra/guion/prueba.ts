// The test yard: a lift that answers, in a place that tests know.
import { ASCENSOR } from '../../visor/guion_vivo'
import { PRUEBA } from '../escenarios/prueba'
import { SONIDO } from '../sonido'
import { type Historia, no } from './libreto'

export const prueba: Historia = l => {
  // The action button in the middle of the yard sends the lift up and down in turn.
  const arriba = l.bandera()
  l.poner(arriba, 0)
  l.alMoverse(PRUEBA.ascensor, ASCENSOR.arriba, () => l.poner(arriba, 1))
  l.alMoverse(PRUEBA.ascensor, ASCENSOR.abajo, () => l.poner(arriba, 0))
  l.alPulsar(PRUEBA.zona, () =>
    l.si(
      no(arriba),
      () => l.subir(PRUEBA.ascensor),
      () => l.bajar(PRUEBA.ascensor),
    ),
  )

  l.alAlertar({ alerta: () => l.sonar(SONIDO.bocina) })
}
