// Who takes part in a stage, in the order in which the loader asks them. Taking down runs through the same
// list: what holds the player goes first, what others stand on goes last.
import { cuerpoNivel } from '../cuerpo_visor'
import { guionNivel } from '../guion_visor'
import { juegoNivel } from '../juego_nivel'
import { muerteNivel } from '../muerte'
import { sonidoNivel } from '../sonido_juego'
import { COMPONENTES } from './cargador'
import { llegada } from './llegada'

COMPONENTES.push(guionNivel, sonidoNivel, llegada, cuerpoNivel, juegoNivel, muerteNivel)
