// The view from above in the headset: the game on a big screen before the player.
import { CanvasTexture, LinearFilter, NearestFilter, SRGBColorSpace } from 'three'
import { DIBUJAN } from '../dibujo'
import { aguaEnPantalla } from '../enlaces/agua'
import { radarCasco } from '../enlaces/hud'
import { cam, R, scene } from '../escena_base'
import { E } from '../estado'
import { vrModo } from '../jugador/vistas'

let radar: CanvasTexture | null = null
let version = -1

/** The picture of the wrist's radar. */
function texturaRadar(): CanvasTexture | null {
  if (!radarCasco.visible) return null
  if (!radar) {
    radar = new CanvasTexture(radarCasco.lienzo)
    radar.colorSpace = SRGBColorSpace
    radar.generateMipmaps = false
    radar.magFilter = NearestFilter
    radar.minFilter = LinearFilter
  }
  if (version !== radarCasco.version) {
    version = radarCasco.version
    radar.needsUpdate = true
  }
  return radar
}

const op = { radar: null as CanvasTexture | null, agua: aguaEnPantalla }

export function conectarPantallaVR(): void {
  DIBUJAN.pantalla = dt => {
    if (vrModo() !== 'pantalla') return false
    // Two lights that take turns do so here, too.
    DIBUJAN.comparador?.(dt)
    op.radar = texturaRadar()
    return E.paneles?.dibujarPantalla(R, cam, scene, op) ?? false
  }
}
