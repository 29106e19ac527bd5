// The storekeeper's camera, left among his boxes.
import { cosa } from '../../mundo/cosas'
import type { Aporte } from '../aporte'

export const camaraFotos: Aporte = {
  nombre: 'camara_fotos',
  mundo: e => cosa(e, 'camara', [11.3, 0, 6.1]),
}
