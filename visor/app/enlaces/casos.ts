// Practice rooms with a culprit: the rooms' runner gets what they are made of.
import { contenidoCasos } from '../../casos_vr'
import { E } from '../estado'

/** After the rooms. */
export function conectarCasos(): void {
  if (E.cendral) Object.assign(E.cendral.contenido, contenidoCasos())
}
