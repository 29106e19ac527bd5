// The radar on the wrist of the hand that walks: one looks at it as at a watch.
import { CanvasTexture, Mesh, MeshBasicMaterial, NearestFilter, PlaneGeometry, SRGBColorSpace } from 'three'
import { radarCasco } from '../enlaces/hud'
import { miraCamara } from '../enlaces/miras'
import { enVR } from '../escena_base'
import { E, enJuegoReal } from '../estado'
import { PASOS } from '../orden'
import { mandos, manoMov } from './mandos'

/** Metres: its size, and its place above and behind the middle of the grip. */
const TAM = [0.126, 0.07] as const
const LUGAR = [0, 0.035, 0.02] as const
/** Tilted back, towards the eyes. */
const INCLINA = -Math.PI / 2.6

function crear(): Mesh<PlaneGeometry, MeshBasicMaterial> {
  const map = new CanvasTexture(radarCasco.lienzo)
  map.magFilter = map.minFilter = NearestFilter
  map.generateMipmaps = false
  map.colorSpace = SRGBColorSpace
  const malla = new Mesh(
    new PlaneGeometry(...TAM),
    new MeshBasicMaterial({ map, fog: false, toneMapped: false }),
  )
  malla.position.set(...LUGAR)
  malla.rotation.x = INCLINA
  malla.userData.propio = malla.userData.sinColision = true
  return malla
}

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

export function conectarRadar(): void {
  PASOS.siempre.radarVR = actualizarRadarVR
}
