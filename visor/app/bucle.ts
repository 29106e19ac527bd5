// One display frame, as a list: what runs, in which order, and with which time.
import { mensajeDe, registrarError } from '../comun/registro'
import { cuadro as cuadroDebug } from '../debug'
import { cam, enVR, R, scene } from './escena_base'
import { E } from './estado'
import { mandoCuadro } from './jugador/entrada'
import { mover } from './jugador/movimiento'
import { actualizarCamara, actualizarDucto } from './jugador/vista'
import { actualizarTintes } from './nivel/materiales'
import { adaptarResolucion } from './resolucion'
import { revisarSalidas } from './salidas'

const panel = document.getElementById('panel')
const rotuloPausa = document.getElementById('pausa')

/** The side menu lies over a stage that is played: the game waits. */
export function enPausa(): boolean {
  if (enVR() || !E.juego) return false
  return panel !== null && !panel.classList.contains('oculto')
}

/** Components that run in every frame take their place in the list here. `dt` is 0 while the game waits. */
type Paso = (dt: number, dtReal: number) => void
export const PASOS = {
  /** Before any early exit: menu panel, touch controller, sights, headset panels. */
  siempre: [] as Paso[],
  /** The level script, then what it does with the player. */
  guion: [] as Paso[],
  /** Bodies, shadows, moving parts: after movement and camera. */
  escenario: [] as Paso[],
  /** After the rules: weapons, devices. */
  reglas: [] as Paso[],
  /** Last before the picture: HUD, weapon in hand. */
  pantalla: [] as Paso[],
}

const correr = (pasos: Paso[], dt: number, dtReal: number) => {
  for (const p of pasos) p(dt, dtReal)
}

/** Draws the picture; the water view and others may take it over. */
export const dibujo = { cuadro: () => R.render(scene, cam) }

let pausados = 0

function cuadro(): void {
  const dtReal = E.reloj.delta()
  const dtCuadro = Math.min(dtReal, 0.1)
  const pausa = enPausa()
  // Behind the loading screen the game's time stands, or its opening would pass unseen.
  let dt = pausa || E.gameOver?.activo || E.cargaNivel ? 0 : dtCuadro

  mandoCuadro(dtCuadro)
  correr(PASOS.siempre, dt, dtReal)
  if (rotuloPausa) rotuloPausa.hidden = !pausa

  // The title draws itself.
  if (E.titulo?.activo) return
  cuadroDebug(dtReal)
  // A load's pauses say nothing about how fast the stage can be drawn.
  if (!E.cargaNivel) adaptarResolucion(dtReal)

  if (E.enDemo || E.demo?.ocupada) {
    E.demo?.update(dtCuadro)
    E.demo?.render()
    return
  }
  E.partida?.tick(dt)
  E.inventario?.update?.(dtReal, pausa)
  if (E.inventario?.abierto) dt = 0
  E.cendral?.actualizar(dt)
  if (E.cendral?.congelado) dt = 0
  E.vocast?.update(dtReal)
  if (E.vocast?.abierto) dt = 0
  else correr(PASOS.guion, dt, dtReal)

  // A paused picture needn't be drawn at the display's rate.
  if (pausa && pausados++ % 4 !== 0) return

  const quieto = E.vocast?.padTrabado || E.din?.bloqueaControl
  actualizarDucto()
  mover(quieto ? 0 : dt)
  actualizarCamara(dt)

  if (E.modo === 'escenarios' && E.nivel) {
    E.tNivel += dt
    actualizarTintes()
    correr(PASOS.escenario, dt, dtReal)
    revisarSalidas()
  }
  // Rules come after the camera, so that an encounter's own camera can replace it.
  if (E.guardiasMueven) E.juego?.update(dt)
  correr(PASOS.reglas, dt, dtReal)
  correr(PASOS.pantalla, dt, dtReal)
  for (const mx of E.mezcladores) mx.update(dt)
  // Nobody sees the stage behind the loading screen, and the load needs the time. A headset wants every frame.
  if (!E.cargaNivel || enVR()) dibujo.cuadro()
}

/** A fault in one frame is told once; the next frame runs. */
const contadas = new Set<string>()

export function iniciarBucle(): void {
  R.setAnimationLoop(() => {
    try {
      cuadro()
    } catch (e) {
      const lineas =
        e instanceof Error ? (e.stack ?? e.message).split('\n').slice(0, 2).join(' ') : mensajeDe(e)
      if (contadas.has(lineas)) return
      contadas.add(lineas)
      registrarError('cuadro', `cuadro: ${lineas}`)
      console.error(e)
    }
  })
}
