// The camera that the player carries: it takes what he sees, and what he doesn't.
import { MathUtils, PerspectiveCamera, Vector3 } from 'three'
import { sacarFoto } from '../../camara_libre'
import { puntoEnCuadro } from '../../fotos'
import { guion } from '../enlaces/guion_vivo'
import { cam, R, scene } from '../escena_base'

const ANCHO = 640

/** The view as a camera of its own: of a picture that is cut off, only the part that is seen. */
function ojo(): PerspectiveCamera {
  cam.updateWorldMatrix(true, false)
  const c = new PerspectiveCamera().copy(cam, false)
  cam.matrixWorld.decompose(c.position, c.quaternion, c.scale)
  const { view, fov } = cam
  if (view?.enabled) {
    const alto = Math.tan(MathUtils.degToRad(fov / 2)) * (view.height / view.fullHeight)
    c.fov = 2 * MathUtils.radToDeg(Math.atan(alto))
  }
  return c
}

export async function capturarFoto(): Promise<ImageBitmap> {
  const { enabled } = R.xr
  // The picture is taken before this returns; in a headset it would be two.
  R.xr.enabled = false
  let foto: Promise<Blob>
  try {
    foto = sacarFoto(R, { escena: scene, camara: ojo(), tipo: 'plana', ancho: ANCHO })
  } finally {
    R.xr.enabled = enabled
  }
  return createImageBitmap(await foto)
}

const p = new Vector3()

/** Code of the hidden thing that is in the picture now; 0 none. */
export function codigoFantasma(): number {
  const { codigo = 0, pos } = guion.fotoFantasma ?? {}
  if (!codigo || !pos) return 0
  cam.updateWorldMatrix(true, false)
  p.fromArray(pos).multiplyScalar(0.001).applyMatrix4(cam.matrixWorldInverse)
  const z = -p.z
  p.applyMatrix4(cam.projectionMatrix)
  return puntoEnCuadro({ x: p.x, y: p.y, z }) ? codigo : 0
}
