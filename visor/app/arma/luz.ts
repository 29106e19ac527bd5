// Flashes and sparks: small bright pictures that face the eye for a moment.
import { AdditiveBlending, NearestFilter, Sprite, SpriteMaterial, SRGBColorSpace, TextureLoader } from 'three'
import { registrarError } from '../../comun/registro'

const texturas = new TextureLoader()

/** A picture of the folder of weapons, as sharp as it was drawn. */
export function texArma(nombre: string) {
  const ruta = `assets/armas/${nombre}.png`
  const t = texturas.load(ruta, undefined, undefined, () => registrarError('armas', `${ruta}: no picture`))
  t.colorSpace = SRGBColorSpace
  t.magFilter = NearestFilter
  return t
}

export function luzDeArma(textura: string, tamaño: number): Sprite {
  const s = new Sprite(
    new SpriteMaterial({ map: texArma(textura), blending: AdditiveBlending, depthWrite: false, fog: false }),
  )
  s.scale.setScalar(tamaño)
  s.renderOrder = 5
  s.visible = false
  s.userData.propio = s.userData.sinColision = true
  s.raycast = () => {}
  return s
}

/** Switches lights off when their time has passed. However slow the picture, each is seen once. */
export class Relojes {
  private readonly faltan = new Map<Sprite, number>()

  encender(s: Sprite, segundos: number): void {
    s.visible = true
    this.faltan.set(s, segundos)
  }

  apagar(): void {
    for (const s of this.faltan.keys()) s.visible = false
    this.faltan.clear()
  }

  pasar(dt: number): void {
    for (const [s, t] of this.faltan) {
      if (t > 0) this.faltan.set(s, t - dt)
      else {
        s.visible = false
        this.faltan.delete(s)
      }
    }
  }
}
