// Into the headset and out again. The session draws the same scene from the player's own eyes.
import { mensajeDe, registrar, registrarError } from '../../comun/registro'
import { alCambiarIdioma, decir } from '../../idioma'
import { aviso } from '../avisos'
import { ALTURA_OJOS, cam, enVR, NAVEGADOR_CASCO, R, rig } from '../escena_base'
import { E } from '../estado'
import { mostrarPanel } from '../jugador/acciones'
import { menuAbierto, puede } from '../modos'
import { conectarAhorro } from './ahorro'
import { calibrarAltura, preguntarPosturaVR, recordarPiso } from './altura'
import { MIRA } from './listas'
import { dibujarMandos } from './mando_dibujo'
import { terminarCamaraVR } from './modo_camara'
import { contarOjos } from './ojos'
import { conectarRig } from './rig'
import { soltarSoporte } from './soporte'

const OPCIONES: XRSessionInit = { optionalFeatures: ['local-floor', 'bounded-floor', 'hand-tracking'] }
/** The headset needs a moment to know where it is; then the player is asked how he plays. */
const ESPERA = { altura: 1500, postura: 1800 } as const // ms

const yaHay = (e: unknown): boolean => e instanceof DOMException && e.name === 'InvalidStateError'

export async function entrarCasco(): Promise<void> {
  if (!navigator.xr || enVR()) return
  try {
    const sesion = await navigator.xr.requestSession('immersive-vr', OPCIONES)
    await R.xr.setSession(sesion)
  } catch (e) {
    // Two presses, or two buttons: the first one is on its way.
    if (yaHay(e)) {
      registrar('casco', 'VR: ya hay una sesión inmersiva, no se pide otra')
      return
    }
    registrarError('casco', mensajeDe(e))
    aviso(
      decir({
        en: 'No answer from the headset: is it switched on?',
        es: 'El casco no responde: ¿está encendido?',
      }),
    )
  }
}

// ---------------------------------------------------------------- with the session

let relojes: number[] = []

/**
 * Something else is before his eyes, or about to be, or he chooses in the menu that the question would take from him.
 * The title isn't in its way: it stands over that.
 */
function ocupado(): boolean {
  const { paneles } = E
  if (!puede('pregunta') || E.cendral?.demoActiva || paneles?.menuAbierto) return true
  return paneles?.menuTapado === true && !paneles.panel('titulo')?.mostrado
}

/** Whoever watches something, or has something else to answer, is asked afterwards. */
function preguntarPostura(): void {
  if (ocupado()) relojes = [window.setTimeout(preguntarPostura, MIRA)]
  else preguntarPosturaVR()
}

function alEmpezar(): void {
  // It lies open behind him, as the way in is one of its rows, and nobody there could close it.
  if (menuAbierto()) mostrarPanel(false)
  recordarPiso()
  if (E.modo === 'catalogo') {
    E.yaw = 0
    rig.position.set(0, 0, 2.5)
    rig.rotation.set(0, 0, 0)
  }
  relojes = [
    window.setTimeout(calibrarAltura, ESPERA.altura),
    window.setTimeout(preguntarPostura, ESPERA.postura),
  ]
}

function alTerminar(): void {
  for (const r of relojes) clearTimeout(r)
  E.paneles?.cerrarMenu()
  terminarCamaraVR()
  soltarSoporte()
  cam.position.set(0, ALTURA_OJOS, 0)
  cam.rotation.set(0, 0, 0)
}

// ---------------------------------------------------------------- with the page

/** In a headset's own browser the way in floats over everything, the title too. */
function botonFlotante(): void {
  if (!NAVEGADOR_CASCO) return
  const b = document.createElement('button')
  b.type = 'button'
  b.id = 'flota-vr'
  const rotular = () => {
    b.textContent = decir(
      enVR() ? { en: 'EXIT VR', es: 'SALIR DE VR' } : { en: 'ENTER VR', es: 'ENTRAR EN VR' },
    )
  }
  b.addEventListener('click', () => void (enVR() ? R.xr.getSession()?.end() : entrarCasco()))
  for (const cuando of ['sessionstart', 'sessionend'] as const) R.xr.addEventListener(cuando, rotular)
  alCambiarIdioma(rotular)
  rotular()
  document.body.append(b)
}

/** The menu offers the headset only where there is one. */
export async function conectarCasco(): Promise<void> {
  conectarRig()
  contarOjos()
  dibujarMandos()
  R.xr.setReferenceSpaceType('local-floor')
  R.xr.setFramebufferScaleFactor(1)
  R.xr.setFoveation(1)
  conectarAhorro()
  R.xr.addEventListener('sessionstart', alEmpezar)
  R.xr.addEventListener('sessionend', alTerminar)
  const hay = await navigator.xr?.isSessionSupported('immersive-vr').catch(() => false)
  const grupo = document.getElementById('g-vr')
  if (!grupo || !hay) return
  grupo.hidden = false
  document.getElementById('entrar-vr')?.addEventListener('click', () => void entrarCasco())
  botonFlotante()
}
