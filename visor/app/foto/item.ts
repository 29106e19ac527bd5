// The camera that the player carries: it takes what he sees, and what he doesn't.
import { MathUtils, type Object3D, PerspectiveCamera, Vector3 } from 'three'
import { sacarFoto } from '../../camara_libre'
import { puntoEnCuadro } from '../../fotos'
import { lugarBrazos } from '../casco/agarre'
import { ventanaMira } from '../casco/ventana_mira'
import { guion } from '../enlaces/guion_vivo'
import { cam, enVR, R, scene, soporteVR } from '../escena_base'
import { E } from '../estado'
import { vrModo } from '../jugador/vistas'

const ANCHO = 640

/** Through which camera he sees what he photographs: in the headset it is the finder's, or the big screen's. */
function lente(): PerspectiveCamera {
  if (!enVR()) return cam
  if (ventanaMira.e) return ventanaMira.cam
  return vrModo() === 'pantalla' && E.paneles ? E.paneles.pantalla.ojo : cam
}

/** The view as a camera of its own: of a picture that is cut off, only the part that is seen. */
function ojo(): PerspectiveCamera {
  const lleva = lente()
  lleva.updateWorldMatrix(true, false)
  const c = new PerspectiveCamera().copy(lleva, false)
  lleva.matrixWorld.decompose(c.position, c.quaternion, c.scale)
  const { view, fov } = lleva
  if (view?.enabled) {
    const alto = Math.tan(MathUtils.degToRad(fov / 2)) * (view.height / view.fullHeight)
    c.fov = 2 * MathUtils.radToDeg(Math.atan(alto))
  }
  return c
}

/** In the headset he has his own hands and body about his eyes. */
function propios(): Object3D[] {
  if (!enVR()) return []
  const cuerpo = vrModo() === 'primera' ? E.cuerpo?.obj : null
  return [soporteVR, lugarBrazos, ...(cuerpo ? [cuerpo] : [])].filter(o => o.visible)
}

export async function capturarFoto(): Promise<ImageBitmap> {
  const { enabled } = R.xr
  const apartados = propios()
  // The picture is taken before this returns; in a headset it would be two.
  R.xr.enabled = false
  for (const o of apartados) o.visible = false
  let foto: Promise<Blob>
  try {
    foto = sacarFoto(R, { escena: scene, camara: ojo(), tipo: 'plana', ancho: ANCHO })
  } finally {
    R.xr.enabled = enabled
    for (const o of apartados) o.visible = true
  }
  return createImageBitmap(await foto)
}

const p = new Vector3()

/** Code of the hidden thing that is in the picture now; 0 none. */
export function codigoFantasma(): number {
  const { codigo = 0, pos } = guion.fotoFantasma ?? {}
  if (!codigo || !pos) return 0
  const c = lente()
  c.updateWorldMatrix(true, false)
  p.fromArray(pos).multiplyScalar(0.001).applyMatrix4(c.matrixWorldInverse)
  const z = -p.z
  p.applyMatrix4(c.projectionMatrix)
  return puntoEnCuadro({ x: p.x, y: p.y, z }) ? codigo : 0
}
