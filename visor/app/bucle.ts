// One display frame, as a list: what runs, in which order, and with which time. The steps themselves stand in
// `orden.ts`.
import { mensajeDe, registrarError } from '../comun/registro'
import { cuadro as cuadroDebug } from '../debug'
import { pantallaCarga } from './avisos'
import { dibujar, MARCO } from './dibujo'
import { cam, enVR, R } from './escena_base'
import { E, sinMundo } from './estado'
import { mandoCuadro, mouseCuadro } from './jugador/entrada'
import { mover } from './jugador/movimiento'
import { actualizarCamara, actualizarDucto } from './jugador/vista'
import { camaraJuegoActiva } from './jugador/vistas'
import { pantalla } from './modos'
import { actualizarTintes } from './nivel/materiales'
import { correr, PASOS, TOMAN } from './orden'
import { enPausa } from './pausa'
import { adaptarResolucion } from './resolucion'
import { revisarSalidas } from './salidas'

const rotuloPausa = document.getElementById('pausa')

let pausados = 0

function cuadro(): void {
  const dtReal = E.reloj.delta()
  const dtCuadro = Math.min(dtReal, 0.1)
  const pausa = enPausa()
  // Behind the loading screen the game's time stands, or its opening would pass unseen.
  let dt = pausa || E.gameOver?.activo || E.congela || E.cargaNivel ? 0 : dtCuadro

  mandoCuadro(dtCuadro)
  mouseCuadro()
  correr(PASOS.siempre, dt, dtReal)
  // Written only on change: the browser would go over the page again.
  if (rotuloPausa && rotuloPausa.hidden === pausa) rotuloPausa.hidden = !pausa

  const quien = pantalla()
  if (quien === 'titulo' || quien === 'resultados' || quien === 'partida') {
    if (quien === 'resultados') E.rango?.cuadro(dtReal)
    E.paneles?.dibujarSolo()
    return
  }
  if (quien === 'foto') {
    TOMAN.foto?.(dtReal)
    return
  }
  cuadroDebug(dtReal)
  if (TOMAN.escena?.(dtReal)) return
  // A load's pauses say nothing about how fast the stage can be drawn.
  if (!E.cargaNivel) adaptarResolucion(dtReal)

  PASOS.partida?.(dt, dtReal)
  PASOS.inventario?.(dt, dtReal)
  if (E.inventario?.abierto) dt = 0
  PASOS.cendral?.(dt, dtReal)
  if (E.cendral?.congelado) dt = 0
  PASOS.vocast?.(dt, dtReal)
  if (E.vocast?.abierto) dt = 0
  else correr(PASOS.guion, dt, dtReal)
  PASOS.orvek?.(dt, dtReal)

  // A paused picture needn't be drawn at the display's rate; in a headset it would swim before the eyes.
  if (pausa && !enVR() && pausados++ % 4 !== 0) return

  correr(PASOS.actores, E.vocast?.abierto || pausa ? 0 : dtReal, dtReal)
  // Without a floor he would fall for ever.
  const quieto = E.vocast?.padTrabado || E.din?.bloqueaControl || sinMundo()
  PASOS.cabezaVR?.(dt, dtReal)
  actualizarDucto()
  // Who flies through the halted game moves in his own time.
  mover(quieto ? 0 : E.casco?.modoCamara ? dtCuadro : dt)
  actualizarCamara(dt)
  E.cendral?.mezclarSalida(cam, camaraJuegoActiva(), dtReal)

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
  for (let i = 0; i < E.mezcladores.length; i++) E.mezcladores[i].update(dt)
  // Nobody sees the stage behind the loading screen, the radio or the rooms' menus, and a load needs the time. In the
  // headset all but the first stand in the stage.
  if (!E.cargaNivel && (enVR() || !(E.vocast?.abierto || E.cendral?.tapa))) dibujar(dt)
  correr(PASOS.despues, dt, dtReal)
}

/** Time between two frames behind the loading screen, ms: only its bar moves, and the load needs the time. */
const TAPADO = 200
let ultimo = 0

const tapado = () =>
  !!E.cargaNivel && pantallaCarga.visible && !enVR() && !E.titulo?.visible && !E.partidaUI?.abierta

function sobra(): boolean {
  if (!tapado()) return false
  const ahora = performance.now()
  if (ahora - ultimo < TAPADO) return true
  ultimo = ahora
  return false
}

/** Set while the loop rests: even an empty frame takes the browser its time. */
let reposo = 0
/** The load is about to end, and its first picture follows at once. */
let acaba = false

function reposar(): void {
  R.setAnimationLoop(null)
  reposo = window.setTimeout(seguir, TAPADO)
}

function seguir(): void {
  if (reposo === 0) return
  clearTimeout(reposo)
  reposo = 0
  // In a headset only its own frames count; the page's begin again after them.
  if (enVR()) R.xr.setAnimationLoop(vuelta)
  else R.setAnimationLoop(vuelta)
}

/** A fault in one frame is told once; the next frame runs. */
const contadas = new Set<string>()

function vuelta(): void {
  if (sobra()) {
    if (!acaba) reposar()
    return
  }
  if (!E.cargaNivel) acaba = false
  MARCO.empezar?.()
  try {
    cuadro()
  } catch (e) {
    const lineas =
      e instanceof Error ? (e.stack ?? e.message).split('\n').slice(0, 2).join(' ') : mensajeDe(e)
    if (contadas.has(lineas)) return
    contadas.add(lineas)
    registrarError('cuadro', `cuadro: ${lineas}`)
    console.error(e)
  } finally {
    MARCO.terminar?.()
    PASOS.grabador?.(0, 0)
  }
}

export function iniciarBucle(): void {
  pantallaCarga.alAcabar = () => {
    acaba = true
    seguir()
  }
  R.xr.addEventListener('sessionstart', seguir)
  R.xr.addEventListener('sessionend', () => R.setAnimationLoop(vuelta))
  R.setAnimationLoop(vuelta)
}
