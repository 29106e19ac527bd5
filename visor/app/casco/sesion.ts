// Into the headset and out again. The session draws the same scene from the player's own eyes.
import { mensajeDe, registrarError } from '../../comun/registro'
import { decir } from '../../idioma'
import { aviso } from '../avisos'
import { R, soporteVR } from '../escena_base'
import { conectarRig } from './rig'

const OPCIONES: XRSessionInit = { optionalFeatures: ['local-floor', 'bounded-floor', 'hand-tracking'] }

export async function entrarCasco(): Promise<void> {
  if (!navigator.xr || R.xr.isPresenting) return
  try {
    const sesion = await navigator.xr.requestSession('immersive-vr', OPCIONES)
    await R.xr.setSession(sesion)
  } catch (e) {
    registrarError('casco', mensajeDe(e))
    aviso(
      decir({
        en: 'No answer from the headset: is it switched on?',
        es: 'El casco no responde: ¿está encendido?',
      }),
    )
  }
}

/** The menu offers the headset only where there is one. */
export async function conectarCasco(): Promise<void> {
  conectarRig()
  R.xr.setReferenceSpaceType('local-floor')
  R.xr.setFramebufferScaleFactor(1)
  R.xr.setFoveation(1)
  for (const i of [0, 1]) soporteVR.add(R.xr.getController(i), R.xr.getControllerGrip(i))
  const hay = await navigator.xr?.isSessionSupported('immersive-vr').catch(() => false)
  const grupo = document.getElementById('g-vr')
  if (!grupo || !hay) return
  grupo.hidden = false
  document.getElementById('entrar-vr')?.addEventListener('click', () => void entrarCasco())
}
