// While the script shows its cinema bars, the player watches through the game's own camera, whatever view he chose.
// Bars that a scene left behind go by themselves.
import { registrar } from '../../comun/registro'
import { ducto } from '../../ducto'
import { cine } from '../enlaces/guion_vivo'
import { enVR } from '../escena_base'
import { E, enJuegoReal } from '../estado'
import { ponerVista } from '../jugador/vistas'
import { puede } from '../modos'
import { demoCancel, enPrimeraGrabada, padDemo } from './pad_grabado'

/** Frames with bars and nobody who holds the player. */
const MAX_SUELTO = 120

const sinPad = () => padDemo.activo || E.padGuion.suelto || E.orvekScript.sinPad
const tienePad = () => sinPad() || demoCancel.activo

/** Something keeps the player from moving: then the bars have a reason. */
function retenido(): boolean {
  const { frenado, motion, destino } = E.orvekScript
  return (
    sinPad() ||
    frenado ||
    motion !== null ||
    destino !== null ||
    !puede('cuerpo') ||
    E.cambiando ||
    E.congeladoJefe ||
    E.muerteOrvek !== null ||
    !!E.din?.bloqueaControl ||
    !!E.juego?.orvekBloqueado()
  )
}

function revisarBarras(): void {
  E.cineSuelto = retenido() ? 0 : E.cineSuelto + 1
  if (E.cineSuelto <= MAX_SUELTO) return
  E.cineSuelto = 0
  cine.quitarCine()
  registrar('guion', 'CINEMA sin escena: se sacan las barras')
}

function corresponde(barras: boolean): boolean {
  if (!enJuegoReal()) return false
  if (!enVR()) return barras && !padDemo.activo
  const libre = !ducto.activo && !E.casco?.modoCamara && !E.camLibre?.activa
  const deSala = !!E.cendral?.demoActiva || !!E.cendral?.camaraEspecial()
  return libre && (deSala || (barras && tienePad() && !enPrimeraGrabada()))
}

/** Once a frame, after the scene's actors and before the recorded pad. */
export function actualizarVistaCine(): void {
  const barras = cine.hayCine()
  if (barras) revisarBarras()
  else E.cineSuelto = 0
  if (corresponde(barras)) {
    if (E.vista === 'arriba') return
    if (E.cineVista === null) {
      E.cineVista = E.vista
      E.cineArmaVis = E.armaVista?.grupo.visible ?? null
    }
    ponerVista('arriba')
    if (enVR() && E.casco) E.rumbo = Math.atan2(-E.casco.mirada.x, -E.casco.mirada.z)
    if (E.armaVista) E.armaVista.grupo.visible = false
    return
  }
  const antes = E.cineVista
  if (!antes) return
  E.cineVista = null
  if (!enVR() && padDemo.activo) {
    // The recording sets views of its own and gives this one back at its end.
    E.pdVista ??= antes
  } else if (antes !== E.vista) {
    const { yaw } = E
    ponerVista(antes)
    // In the headset the turn is the body's own.
    if (enVR()) E.yaw = yaw
    if (E.armaVista) E.armaVista.grupo.visible = (enVR() ? E.cineArmaVis : null) ?? antes === 'primera'
  }
  E.cineArmaVis = null
}
