// The console pad on a phone's screen.
import './tactil.css'

export type { Caja, DisposicionHud } from './lugar'
export {
  type BotonUtil,
  type ContextoTactil,
  type CuadroTactil,
  type InventarioTactil,
  Tactil,
} from './tactil'
