// Squads: soldiers who act together, who leads them, and the contract for the brains of their families.
import './escuadra'

export { Comandante, ComandanteVigia } from './comandante'
export { crearZako, mensajeZako, zakosAlEntrar } from './entrada'
export { FAMILIAS, type Familia } from './familias'
export { PIEZAS, type Pieza } from './piezas'
export { Zako } from './soldado'
export {
  COMANDANTES,
  type ContextoZako,
  esZako,
  SOLDADOS,
  TIPOS_COMANDANTE,
  TIPOS_ZAKO,
  type TipoZako,
} from './tipos'
export { Zakos, zakosDe } from './zakos'
