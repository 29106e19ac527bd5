// What the player's body and the characters' shadows cost in a frame, measured on the real page: by shadow map,
// and with few and many guards in the stage.
import { medirEnPagina } from './pagina/fuentes'

export const medir = () => medirEnPagina('cuerpo')
