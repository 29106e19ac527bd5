// What the player's step and camera cost in a frame, measured on the real page.
import { medirEnPagina } from './pagina/fuentes'

export const medir = () => medirEnPagina('jugador')
