// What the developers' probe adds to a frame while it watches the game, and how long a picture of the game takes it.
import { medirEnPagina } from './pagina/fuentes'

export const medir = () => medirEnPagina('sonda')
