// Who takes part in a stage, in the order in which the loader asks them. Taking down runs through the same
// list: what holds the player goes first, what others stand on goes last.
import { camaraNivel } from '../camara_nivel'
import { cuerpoNivel } from '../cuerpo_visor'
import { dinamicosNivel } from '../dinamicos_nivel'
import { guionNivel } from '../guion_visor'
import { hornosNivel } from '../hornos'
import { juegoNivel } from '../juego_nivel'
import { muerteNivel } from '../muerte'
import { orvekNivel } from '../orvek_guion'
import { sonidoNivel } from '../sonido_juego'
import { peligroNivel } from '../zonas_peligro'
import { COMPONENTES } from './cargador'
import { dibujoRapido } from './dibujo_rapido'
import { llegada } from './llegada'
import { mapasNivel } from './mapas_exclusivos'
import { precarga } from './precarga'

COMPONENTES.push(
  dibujoRapido,
  mapasNivel,
  orvekNivel,
  guionNivel,
  sonidoNivel,
  llegada,
  cuerpoNivel,
  juegoNivel,
  peligroNivel,
  camaraNivel,
  dinamicosNivel,
  muerteNivel,
  hornosNivel,
  precarga,
)
