// The player's own hands, arms and body in the headset.
import { actualizarDosManosVR, agarre, apartarBrazos } from '../casco/agarre'
import { ajustarCuerpoVR, cuerpoVRActivo, torsoVR } from '../casco/cuerpo'
import { golpeManoVR } from '../casco/golpe'
import { actualizarManosVR, alinearArmaVR, manos, mostrarMandos } from '../casco/manos'
import { asentarRadarVR } from '../casco/radar'
import { ventanaMira } from '../casco/ventana_mira'
import { enVR } from '../escena_base'
import { E } from '../estado'
import { PASOS } from '../orden'
import { registrarEnPagina } from '../registro_pagina'

/** After the headset's rig. */
export function conectarManosVR(): void {
  const { casco } = E
  if (casco) {
    // Whoever calls this gets the direction as it is at that moment, or null while the grip isn't
    // active.
    casco.dosManos = () => (agarre.activa ? agarre.dir : null)
    casco.cuerpoVRActivo = cuerpoVRActivo
    casco.ajustarCuerpoVR = ajustarCuerpoVR
    casco.torsoVR = torsoVR
  }
  PASOS.siempre.brazosVR = apartarBrazos
  // Starts as true, so the first frame runs in full even without a headset. From then on, frames
  // outside it return early until one has been inside.
  let puestas = true
  PASOS.pantalla.manosVR = (dt, dtReal) => {
    const enCasco = enVR()
    // Once more when the headset has gone: that puts them away.
    if (!enCasco && !puestas) return
    puestas = enCasco
    actualizarManosVR()
    golpeManoVR(dt, dtReal)
    // On the one frame after the headset has gone, these two are skipped while the calls around
    // them still run.
    if (enCasco) {
      mostrarMandos()
      alinearArmaVR()
    }
    actualizarDosManosVR(dtReal)
    asentarRadarVR()
  }
  registrarEnPagina('manosVR', () => ({ manos, agarre, ventana: ventanaMira }))
}
