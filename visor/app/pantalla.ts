// The menu panel and its button, the pack's fonts, and when a scene keeps the display off the picture.
import { Interfaz } from '../interfaz'
import { callarAviso } from './avisos'
import { enVR, TACTIL } from './escena_base'
import { E, enJuegoReal } from './estado'
import { ganchos } from './ganchos'
import { pedirMouse } from './jugador/entrada'
import { enEscena, menuGuion, pantalla, puede } from './modos'
import { PASOS } from './orden'
import { fundeJefe, planoAjeno } from './plano'

/** A scene has the picture, with bars, fades or a camera of its own: boxes, dots and hints don't belong on it. */
export const sinDisplay = (): boolean => menuGuion.cine() || planoAjeno() || fundeJefe()

/** The pack's fonts by family; the browser fetches one when something is first written with it. */
const LETRAS = { QVR: 'qvr', QVR8: 'qvr8' }

export function conectarPantalla(): void {
  for (const [familia, archivo] of Object.entries(LETRAS))
    document.fonts.add(new FontFace(familia, `url(assets/hud/${archivo}.woff)`, { display: 'block' }))
  const interfaz = new Interfaz({
    tactil: TACTIL,
    alCerrar: () => {
      if (!TACTIL && !enVR() && !E.camLibre?.activa && enJuegoReal()) void pedirMouse()
    },
  })
  document.getElementById('mostrar')?.addEventListener('click', () => {
    // A phone has no other button for the pause of a room.
    if (TACTIL && E.cendral?.estado === 'juego') E.cendral.entrada('Escape')
    else interfaz.alternarMenu()
  })
  document.getElementById('cerrar')?.addEventListener('click', () => interfaz.cerrarMenu())
  const vista = { titulo: false }
  const mirar = () => {
    const quien = pantalla()
    // The session's menus and photo mode lead back to it as it stands.
    vista.titulo = !puede('menu') && quien !== 'partida' && quien !== 'foto'
    interfaz.cuadro(vista)
  }
  ganchos.alternarMenu = () => {
    // The screen may have changed hands since the last frame.
    mirar()
    interfaz.alternarMenu()
  }
  let tapaba = false
  PASOS.siempre.interfaz = () => {
    mirar()
    const quien = pantalla()
    // A phone's menu takes the whole window.
    const tapa = enEscena() || quien === 'radio' || quien === 'partida' || (TACTIL && quien === 'menu')
    if (tapa && !tapaba) callarAviso()
    tapaba = tapa
  }
}
