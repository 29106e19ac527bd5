// Puts the headset's panels into the frame: which screens they show, and what the game does with a button that no
// panel takes.
import { alCambiar } from '../../controles'
import { Sistema } from '../../personajes'
import { Subtitulo } from '../../subtitulos'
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
import { verPista } from './pistas'
import { rango } from './rango'

const deJefe = new Subtitulo()
const dePersonaje = new Subtitulo()
/** Whoever speaks outside a call. There is room for one: an encounter first, and last who mutters on his round. */
function subtituloVoz(): Subtitulo {
  deJefe.decir(E.jefes?.flujo?.lineaSub() ?? null)
  if (deJefe.linea) return deJefe
  const suelta = E.vocast?.subtituloVoz()
  if (suelta?.linea) return suelta
  dePersonaje.decir(Sistema.actual?.flujo.lineaSub() ?? null)
  return dePersonaje
}

/** What stage scripts and encounters lay over the page's picture lies round the head. */
function conectarFundidos(paneles: VRPaneles): void {
  const velo = (color: string, alfa: () => number) => {
    const v = { color, alfa: 0 }
    paneles.velos.push(() => {
      v.alfa = alfa()
      return v
    })
  }
  velo('#000', () => Math.max(cine.fundidos().negro, E.jefes?.hud.negro ?? 0))
  velo('#fff', () => Math.max(cine.fundidos().blanco, E.jefes?.hud.blanco ?? 0))
  const { barrasCine } = paneles
  paneles.barrasCine = () => Math.max(barrasCine?.() ?? 0, cine.barrasCine(), E.jefes?.hud.cine ?? 0)
}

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
      pelea: () => E.jefes,
      hud: franjaHud,
    })
    .conectarFinal({ movie, rango, vocast: { subtituloVoz } })
    .on('boton', botonVR)

  conectarFundidos(paneles)
  paneles.aguaCine = aguaCine
  conectarPantallaVR()

  paneles.carteles.push(verPista)
  conectarMirasCasco(paneles)
  conectarMenuCasco(paneles)

  PASOS.siempre.paneles = (_dt, dtReal) => paneles.update(dtReal)
  // Behind the loading screen stands half a stage.
  PASOS.despues.paneles = () => void (E.cargaNivel || sinMundo() ? paneles.dibujarSolo() : paneles.dibujar())
}
