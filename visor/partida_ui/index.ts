// Screens through which the player begins, loads, saves, imports and exports a campaign.
import './menus.css'

export { RANURAS, SIGLAS_NIVEL } from '../partida'
export { type Inicio, type OpcionesUI, PartidaUI, type PasoEdicion } from './partida_ui'
export type { OpcionesRadio, RadioGuardado } from './radio'
export { NIVELES } from './textos'
