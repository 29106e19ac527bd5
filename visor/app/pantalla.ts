// The menu panel and its button, the pack's fonts, and what the level script does to the screen.
import { soltarMouse } from '../comun/mouse'
import { Interfaz } from '../interfaz'
import { callarAviso } from './avisos'
import { enVR, TACTIL } from './escena_base'
import { E, enJuegoReal } from './estado'
import { ganchos } from './ganchos'
import { pedirMouse } from './jugador/entrada'
import { enEscena, enListas } from './modos'
import { PASOS } from './orden'

/** What the level script does to the screen: no radar at all, or a jammed one; the black bars of a scene. */
export const menuGuion = { jamming: false, radarApagado: false, cine: () => false }

/** The pack's fonts by family; the browser fetches one when something is first written with it. */
const LETRAS = { QVR: 'qvr', QVR8: 'qvr8' }

export function conectarPantalla(): void {
  for (const [familia, archivo] of Object.entries(LETRAS))
    document.fonts.add(new FontFace(familia, `url(assets/hud/${archivo}.woff)`, { display: 'block' }))
  const interfaz = new Interfaz({
    tactil: TACTIL,
    // Without its cursor nothing in it can be clicked.
    alAbrir: soltarMouse,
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
  ganchos.alternarMenu = () => interfaz.alternarMenu()
  let tapaba = false
  const vista = { cine: false, titulo: false, vocast: false, gameOver: false }
  PASOS.siempre.interfaz = () => {
    vista.cine = enEscena()
    vista.titulo = E.titulo?.visible || enListas() || !!E.cendral?.bloqueaControl
    vista.vocast = E.vocast?.abierto ?? false
    vista.gameOver = E.gameOver?.activo ?? false
    interfaz.cuadro(vista)
    // A phone's menu takes the whole window.
    const tapa = vista.cine || vista.vocast || !!E.partidaUI?.abierta || (TACTIL && interfaz.abierto)
    if (tapa && !tapaba) callarAviso()
    tapaba = tapa
  }
}
