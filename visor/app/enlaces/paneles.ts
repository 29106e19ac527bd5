// Puts the headset's panels into the frame: which screens they show, and what the game does with a button that no
// panel takes.
import { alCambiar } from '../../controles'
import { VRPaneles } from '../../vr_paneles'
import { botonVR } from '../casco/botones'
import { aplicarZurdo } from '../casco/mandos'
import { conectarPantallaVR } from '../casco/pantalla'
import { cam, R } from '../escena_base'
import { E, sinMundo } from '../estado'
import { PASOS } from '../orden'
import { registrarEnPagina } from '../registro_pagina'
import { aguaCine } from './agua'
import { cine } from './guion_vivo'
import { franjaHud } from './hud'
import { conectarMenuCasco } from './menu_casco'
import { conectarMirasCasco } from './miras'
import { movie } from './paddemo'
import { rango } from './rango'

/** After everybody who brings a screen. */
export function conectarPaneles(): void {
  const paneles = new VRPaneles({ renderer: R, camara: cam })
  E.paneles = paneles
  registrarEnPagina('paneles', () => paneles)

  aplicarZurdo()
  alCambiar(aplicarZurdo)

  paneles
    .conectar({
      titulo: E.titulo,
      partida: E.partidaUI,
      nivel: () => E.din,
      gameOver: E.gameOver,
      vocast: E.vocast,
      cendral: E.cendral,
      inventario: E.inventario,
      hud: franjaHud,
    })
    .conectarFinal({ movie, rango, vocast: E.vocast })
    .on('boton', botonVR)

  // The level script's scenes have bars as those of the challenge rooms do.
  const { barrasCine } = paneles
  paneles.barrasCine = () => Math.max(barrasCine?.() ?? 0, cine.barrasCine())
  paneles.aguaCine = aguaCine
  conectarPantallaVR()

  conectarMirasCasco(paneles)
  conectarMenuCasco(paneles)

  PASOS.siempre.paneles = (_dt, dtReal) => paneles.update(dtReal)
  // Behind the loading screen stands half a stage.
  PASOS.despues.paneles = () => void (E.cargaNivel || sinMundo() ? paneles.dibujarSolo() : paneles.dibujar())
}
