// The headset's session: how it began, how often it draws, how long it lasted.
import type { WebGLRenderer } from 'three'
import type { Evento } from './sonda'
import { dos, type Mirador, segundos } from './vista'

/** After the player's height has been taken, ms. */
const MEDIDO = 2500
/**
 * Stands in when the session reports no frame rate of its own.
 */
const HZ = 72

export interface ParaPresentacion {
  mirador: Mirador
  R: WebGLRenderer
  ponerHz(hz: number): void
  enviar(): void
}

function describir(m: Mirador, s: XRSession): Evento {
  // Without a page or its eye data the record still goes out; only the fields about eyes, seating
  // and height stay undefined.
  const ojos = m.pagina()?.ojosVR?.()
  return {
    tipo: 'xr',
    fase: 'inicio',
    sentado: ojos?.sentado,
    alturaReal: ojos?.alturaReal,
    ojos: ojos ? dos(ojos.ojos) : undefined,
    hz: s.frameRate,
    hzs: s.supportedFrameRates && [...s.supportedFrameRates],
    mezcla: s.environmentBlendMode,
    mandos: [...s.inputSources].map(f => `${f.handedness}:${f.profiles[0] ?? '?'}`),
    esc: m.esc(),
    modo: m.modo(),
  }
}

/** Once for each presentation. */
export function alEmpezarXR({ mirador: m, R, ponerHz, enviar }: ParaPresentacion): void {
  const s = R.xr.getSession()
  if (!s) return
  const inicio = m.ahora()
  let hz = s.frameRate ?? HZ
  ponerHz(hz)
  setTimeout(() => m.poner(describir(m, s)), MEDIDO)
  s.addEventListener('frameratechange', () => {
    // A missing rate keeps the last known one.
    hz = s.frameRate ?? hz
    ponerHz(hz)
    m.poner({ tipo: 'xr', fase: 'hz', hz })
  })
  // It takes itself off because alEmpezarXR runs at every session start: a handler left behind
  // would report its old session's end again at the next one.
  const alTerminar = () => {
    R.xr.removeEventListener('sessionend', alTerminar)
    m.poner({ tipo: 'xr', fase: 'fin', dur: segundos(m.ahora() - inicio), esc: m.esc() })
    // Zero sends the probe's slow-frame limit back to its 60 Hz default.
    ponerHz(0)
    enviar()
  }
  R.xr.addEventListener('sessionend', alTerminar)
}
