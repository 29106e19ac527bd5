// What Sabel's people hid in the salt works, each thing where it first helps. The pistol takes some courage.

import { cosa } from '../../mundo/cosas'
import type { Escenario } from '../../mundo/escenario'
import type { Aporte } from '../aporte'

export const equipo: Aporte = {
  nombre: 'equipo',
  mundo,
}

function mundo(e: Escenario): void {
  // At the foot of the first steps, in the first picture: so he learns what yellow cloth means.
  cosa(e, 'prismaticos', [-2.5, 0, 19.8])
  // On the way to the canal, before anybody has shot at him.
  cosa(e, 'racion', [-7.4, 0.02, 18.2])
  // In the lit shed, where one sees it from the door.
  cosa(e, 'tervik', [16.6, 0.9, 11.6])
  // Beside the road that leads to the gate: whoever stands still in it is a box.
  cosa(e, 'caja', [14.5, 0, 1.2])
  // The smugglers' old place beyond the footbridge.
  cosa(e, 'racion', [-29.3, 0, 10.2])
  cosa(e, 'cigarros', [-29.6, 0, 11.3])
  // On the roof of the drain, from which one sees the eyes that it blinds.
  cosa(e, 'chaff', [-26.6, 3.2, -23.4])
}
