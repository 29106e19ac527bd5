// A camera that an encounter puts over the game's own for its short scenes.
import { PerspectiveCamera, Vector3 } from 'three'
import { MM } from '../../comun/unidades'
import type { Apoyo, XYZ } from './apoyo'

export interface Toma {
  /** Metres. */
  ojo: Vector3
  centro: Vector3
  /** Vertical, in degrees. */
  fov: number
}

/** Half the height of the screen for which zooms are given. */
const MEDIA = 120

/** The page answers here: a headset shows what its wearer looks at, and no camera may take that from him. */
export const enCasco = { hook: null as (() => boolean) | null }

export function ponerCamara(a: Apoyo, ojo: XYZ, centro: XYZ, zoom: number): void {
  a.camara ??= { ojo: new Vector3(), centro: new Vector3(), fov: 0 }
  a.camara.ojo.copy(ojo).multiplyScalar(MM)
  a.camara.centro.copy(centro).multiplyScalar(MM)
  a.camara.fov = (2 * Math.atan(MEDIA / zoom) * 180) / Math.PI
}

const ponerFov = (cam: PerspectiveCamera, fov: number): void => {
  cam.fov = fov
  cam.updateProjectionMatrix()
}

/** After the rules of every drawn frame: by then the game has placed its own camera. */
export function aplicarCamara(a: Apoyo): void {
  const { cam, rig } = a.J.ctx
  if (!a.camara || !cam || a.ctx.camaraEscena === false || enCasco.hook?.()) return
  const { ojo, centro, fov } = a.camara
  a.posPrevia ??= cam.position.clone()
  rig.updateWorldMatrix(true, false)
  rig.worldToLocal(cam.position.copy(ojo))
  cam.lookAt(centro)
  if (!(cam instanceof PerspectiveCamera) || Math.abs(cam.fov - fov) <= 0.01) return
  a.fovPrevio ??= cam.fov
  ponerFov(cam, fov)
}

export function soltarCamara(a: Apoyo): void {
  const { cam } = a.J.ctx
  a.camara = null
  if (a.fovPrevio !== null && cam instanceof PerspectiveCamera) ponerFov(cam, a.fovPrevio)
  a.fovPrevio = null
  // The game's camera glides from where it is: it would fly in from the scene's place, through every wall.
  if (a.posPrevia) cam?.position.copy(a.posPrevia)
  a.posPrevia = null
}

/** Where the picture is seen from; mm. */
export function posCamara(a: Apoyo): Vector3 {
  const { cam } = a.J.ctx
  return cam ? cam.getWorldPosition(new Vector3()).divideScalar(MM) : a.orvek()
}
