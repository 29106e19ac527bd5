// The title's options in the running game. Most are heard of by whom they concern; play takes up the others when
// it begins.
import { alCambiarOpcion, anunciarOpcion } from '../../comun/opciones'
import { enPantallaCompleta, type Opciones, pagina, ponerPantallaCompleta } from '../../titulo'
import { entrarCasco } from '../casco/sesion'
import { elegirDificultad } from '../dificultad'
import { enVR } from '../escena_base'
import { ponerVista } from '../jugador/vistas'
import { rotularMenu } from '../menu_lateral'
import { ponerSombras } from './sombras'
import { ponerSonido } from './sonido'

/** With the title's choice, in the player's gesture: a browser gives neither full screen nor headset without. */
export function aplicarOpciones(o: Opciones): void {
  ponerVista(o.vista)
  elegirDificultad(o.dificultad)
  ponerSombras(o.sombras)
  ponerSonido(o.sonido)
  if (o.vr) void entrarCasco()
  else if (o.pantallaCompleta !== enPantallaCompleta()) void ponerPantallaCompleta(o.pantallaCompleta)
  anunciarOpcion('dificultad', o.dificultad)
}

/** After all who listen to options: the menu then says what they have done. */
export function conectarOpciones(): void {
  pagina.enVR = enVR
  alCambiarOpcion(rotularMenu)
}
