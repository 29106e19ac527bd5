// The screen on which keys, pads, touch and the headset's buttons are changed, and its rows in the side menu.
import './controles.css'
import { PantallaControles } from './pantalla'

export { nombreBotonMando as nombreBoton, nombreTecla } from '../controles'
export type { PantallaControles }

/** The page's one controls screen. */
export const pantallaControles = new PantallaControles()

if (typeof window !== 'undefined') Object.assign(window, { __controlesUI: pantallaControles })
