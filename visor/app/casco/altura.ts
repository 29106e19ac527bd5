// How high the player's eyes are: measured at the start, and brought to the character's where he sits.
import { mensajeDe, registrar, registrarError } from '../../comun/registro'
import { decir } from '../../idioma'
import type { EntradaMenu } from '../../vr_paneles'
import { aviso } from '../avisos'
import { ALTURA_OJOS, R } from '../escena_base'
import { E } from '../estado'
import { ponerVR, vr } from './ajustes'
import { abrirListaVR } from './listas'
import { subirSobreTitulo } from './menu'

/** A headset lower than this lies on a table, m. */
const EN_LA_CABEZA = 0.5

/** The floor as the headset reports it. */
let espacioBase: XRReferenceSpace | null = null
let alturaRealVR = 0

/** Of the real head above the real floor, m; 0 until it was measured. */
export const alturaReal = (): number => alturaRealVR

/** With every session: what is measured is laid over the floor that it began with. */
export function recordarPiso(): void {
  espacioBase = R.xr.getReferenceSpace()
}

function medir(cuadro: XRFrame, base: XRReferenceSpace): void {
  const alto = cuadro.getViewerPose(base)?.transform.position.y
  if (alto !== undefined && alto > EN_LA_CABEZA) alturaRealVR = alto
  if (vr.sentado && alto === undefined) {
    registrar('casco', 'altura VR: the headset does not know where it is')
    return
  }
  const dy = vr.sentado && alto !== undefined ? ALTURA_OJOS - alto : 0
  R.xr.setReferenceSpace(
    dy ? base.getOffsetReferenceSpace(new XRRigidTransform({ x: 0, y: -dy, z: 0 })) : base,
  )
  aviso(
    vr.sentado
      ? decir({ en: 'Seated play: height adjusted', es: 'Modo sentado: altura ajustada' })
      : decir({ en: 'Standing play', es: 'Modo parado' }),
  )
}

/** Measures anew, and puts the floor where it belongs. The headset tells its place only within a frame. */
export function calibrarAltura(): void {
  const sesion = R.xr.isPresenting ? R.xr.getSession() : null
  espacioBase ??= sesion && R.xr.getReferenceSpace()
  const base = espacioBase
  if (!sesion || !base) return
  sesion.requestAnimationFrame((_, cuadro) => {
    try {
      medir(cuadro, base)
    } catch (e) {
      registrarError('casco', `altura VR: ${mensajeDe(e)}`)
    }
  })
}

/** The choice is stored, and the floor follows. */
export function ponerSentado(si: boolean): void {
  ponerVR('sentado', si)
  calibrarAltura()
}

const POSTURAS: readonly EntradaMenu[] = [
  { texto: 'JUEGO PARADO', en: 'I PLAY STANDING', accion: () => ponerSentado(false) },
  { texto: 'JUEGO SENTADO', en: 'I PLAY SITTING', accion: () => ponerSentado(true) },
]

/** Asked at every start. Whoever closes the menu keeps what he chose last. */
export function preguntarPosturaVR(): void {
  if (!abrirListaVR(POSTURAS)) return
  const menu = E.paneles?.menuCasco
  if (menu) menu.sel = Number(vr.sentado)
  subirSobreTitulo()
}
