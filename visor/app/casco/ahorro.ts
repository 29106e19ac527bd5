// Ties what spares the headset's processor to those who can leave work out.
import { CASCO, calidadCasco, instalarCasco } from '../../rendimiento_casco'
import { R } from '../escena_base'
import { E } from '../estado'

/** After the rig, and after the renderer was told the headset's full resolution. */
export function conectarAhorro(): void {
  instalarCasco(R)
  const { casco } = E
  if (!casco) return
  casco.calidad = calidadCasco
  Object.defineProperty(casco, 'atajos', { get: () => CASCO.atajos })
}
