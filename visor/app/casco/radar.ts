// The radar on the wrist of the hand that walks: one looks at it as at a watch.
import {
  CanvasTexture,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  NearestFilter,
  PlaneGeometry,
  Quaternion,
  SRGBColorSpace,
  Vector3,
} from 'three'
import { radarCasco } from '../enlaces/hud'
import { miraCamara } from '../enlaces/miras'
import { cam, enVR } from '../escena_base'
import { E, enJuegoReal } from '../estado'
import { PASOS } from '../orden'
import { mandos, manoMov } from './mandos'
import { manos } from './manos'

/** Metres: its size, and its place above and behind the middle of the grip. */
const TAM = [0.126, 0.07] as const
const LUGAR = [0, 0.035, 0.02] as const
/** Tilted back, towards the eyes. */
const INCLINA = -Math.PI / 2.6

function colgar(malla: Mesh): void {
  malla.position.set(...LUGAR)
  malla.rotation.set(INCLINA, 0, 0)
}

function crear(): Mesh<PlaneGeometry, MeshBasicMaterial> {
  const map = new CanvasTexture(radarCasco.lienzo)
  map.magFilter = map.minFilter = NearestFilter
  map.generateMipmaps = false
  map.colorSpace = SRGBColorSpace
  const malla = new Mesh(
    new PlaneGeometry(...TAM),
    new MeshBasicMaterial({ map, fog: false, toneMapped: false }),
  )
  colgar(malla)
  malla.userData.propio = malla.userData.sinColision = true
  return malla
}

/** On an arm: so far from the wrist, and so far above the skin, m. */
const EN_BRAZO = { atras: 0.055, encima: 0.004 } as const
/** How far it slides round the arm towards the eyes: he sees his elbow elsewhere than he feels it. 0: not at all. */
const HACIA_OJOS = 0.8
/** How its plane leans towards the eyes. */
const [SEN, COS] = [Math.cos(INCLINA), -Math.sin(INCLINA)]

let plano: ReturnType<typeof crear> | null = null
let version = -1

/** In the museum, the catalogue and the challenge rooms there is nothing for it to show. */
const seVe = (): boolean => enVR() && enJuegoReal() && !E.cendral?.ocultaHud && !miraCamara()

export function actualizarRadarVR(): void {
  if (!seVe()) {
    if (plano) plano.visible = false
    return
  }
  plano ??= crear()
  plano.visible = true
  const mano = manoMov()
  for (const { puño } of mandos) if (puño.userData.lado === mano && plano.parent !== puño) puño.add(plano)
  if (version === radarCasco.version) return
  version = radarCasco.version
  if (plano.material.map) plano.material.map.needsUpdate = true
}

const brazo = new Vector3()
const fuera = new Vector3()
const ojos = new Vector3()
const eje = { x: new Vector3(), y: new Vector3(), z: new Vector3() }
const giro = new Matrix4()
const q = new Quaternion()

/** Once the arms have their places: it lies on the one that he sees, turned with the hand. */
export function asentarRadarVR(): void {
  const parent = plano?.parent
  if (!plano?.visible || !parent) return
  const [, bajo] = manos.mallas?.brazos?.[manoMov()] ?? []
  if (!bajo?.obj.visible) {
    colgar(plano)
    return
  }
  const { position, quaternion, scale } = bajo.obj
  brazo.set(0, 1, 0).applyQuaternion(quaternion)
  parent.getWorldQuaternion(q)
  cam.getWorldPosition(ojos).sub(position).normalize()
  fuera.set(0, 1, 0).applyQuaternion(q).addScaledVector(ojos, HACIA_OJOS)
  fuera.addScaledVector(brazo, -fuera.dot(brazo)).normalize()
  const { x, y, z } = eje
  y.copy(brazo).multiplyScalar(COS).addScaledVector(fuera, SEN)
  z.copy(fuera).multiplyScalar(COS).addScaledVector(brazo, -SEN)
  x.crossVectors(y, z)
  plano.quaternion.setFromRotationMatrix(giro.makeBasis(x, y, z)).premultiply(q.invert())
  plano.position
    .copy(position)
    .addScaledVector(brazo, bajo.largo * scale.y - EN_BRAZO.atras)
    .addScaledVector(fuera, bajo.grueso + EN_BRAZO.encima + (SEN * TAM[1]) / 2)
  parent.worldToLocal(plano.position)
}

export function conectarRadar(): void {
  PASOS.siempre.radarVR = actualizarRadarVR
}
