// Short-lived pictures of the devices: fire, sparks, smoke, and captions over a thing that he takes.
import {
  AdditiveBlending,
  CanvasTexture,
  LinearFilter,
  NearestFilter,
  NormalBlending,
  type Object3D,
  Sprite,
  SpriteMaterial,
  SRGBColorSpace,
  type Texture,
  Vector3,
} from 'three'
import { MM } from '../comun/unidades'
import { pintar } from '../juego'
import { randS, randU } from './angulos'
import type { Aparato } from './aparato'
import type { Sensores } from './sensores'

/** The devices' own: no ray and no wall test finds it. */
export function propio<T extends Object3D>(o: T): T {
  o.traverse(h => {
    h.userData.propio = true
    h.userData.sinColision = true
  })
  return o
}

const LADO = 64
/** Opacity from the middle to the rim: whole, then at this part of the radius, then nothing. */
const BORDE = { en: 0.4, opaco: 0.6 } as const

export function texRadial(r: number, g: number, b: number): Texture {
  const t = pintar(LADO, (x, y) => {
    const k = Math.sqrt(x * x + y * y) / (LADO / 2)
    const a =
      k < BORDE.en
        ? 1 - ((1 - BORDE.opaco) * k) / BORDE.en
        : BORDE.opaco * Math.max(0, (1 - k) / (1 - BORDE.en))
    return [r, g, b, 255 * a]
  })
  t.magFilter = t.minFilter = LinearFilter
  return t
}

/** Null where nobody would read it. */
function texTexto(texto: string, color: string): Texture | null {
  if (typeof document === 'undefined') return null
  const lienzo = document.createElement('canvas')
  lienzo.width = 128
  lienzo.height = 24
  const x = lienzo.getContext('2d')
  if (!x) return null
  x.font = 'bold 16px monospace'
  x.textAlign = 'center'
  x.fillStyle = '#010101'
  x.fillText(texto, 65, 18)
  x.fillStyle = color
  x.fillText(texto, 64, 17)
  const t = new CanvasTexture(lienzo)
  t.colorSpace = SRGBColorSpace
  t.magFilter = NearestFilter
  return t
}

/** `pos` in mm, sizes in metres. */
export function efecto(
  S: Sensores,
  tex: Texture | null,
  pos: Vector3,
  t: number,
  tam0: number,
  tam1: number,
  color: number,
  aditivo: boolean,
): void {
  const material = new SpriteMaterial({
    map: tex,
    color,
    transparent: true,
    depthWrite: false,
    blending: aditivo ? AdditiveBlending : NormalBlending,
  })
  const s = propio(new Sprite(material))
  s.raycast = () => {}
  s.position.copy(pos).multiplyScalar(MM)
  s.scale.setScalar(tam0)
  S.grupo.add(s)
  S.fx.push({ s, t, t0: t, tam0, tam1 })
}

export function cuadroEfectos({ fx }: Sensores): void {
  for (let i = fx.length - 1; i >= 0; i--) {
    const e = fx[i]
    e.t--
    const k = e.t / e.t0
    e.s.scale.setScalar(e.tam0 + (e.tam1 - e.tam0) * (1 - k))
    e.s.material.opacity = Math.max(0, k)
    if (e.t > 0) continue
    e.s.removeFromParent()
    e.s.material.dispose()
    fx.splice(i, 1)
  }
}

export function explotar(S: Sensores, p: Vector3, tam: number): void {
  S.efecto(S.texFuego, p, 14, 0.3 * tam, tam, 0xffffff)
  S.efecto(S.texLuz, p, 4, 1.5 * tam, 2 * tam, 0xffe0b0)
}

const nube = new Vector3()

export function humo(S: Sensores, p: Vector3, n: number): void {
  for (let i = 0; i < n; i++) {
    nube.set(randS(200), randU(256), randS(200)).add(p)
    S.efecto(S.texHumo, nube, 30 + randU(16), 0.2, 0.8, 0x808080, false)
  }
}

// ---------------------------------------------------------------- captions

const ALTO = 0.6
/** Metres that it rises in a tick, and at most. */
const SUBE = { paso: 0.01, hasta: 0.16 } as const

/** Shows `texto` over a device in this tick and in the next one. */
export function cartel(S: Sensores, s: Aparato, texto: string, color: string): void {
  const cual = texto + color
  if (!s.cartelSpr || s.cartelTxt !== cual) {
    quitarCartel(s)
    const material = new SpriteMaterial({ map: texTexto(texto, color), depthTest: false, depthWrite: false })
    s.cartelSpr = propio(new Sprite(material))
    s.cartelSpr.raycast = () => {}
    s.cartelSpr.scale.set(0.8, 0.15, 1)
    s.cartelSpr.renderOrder = 999
    s.cartelTxt = cual
    S.grupo.add(s.cartelSpr)
  }
  if (s.mov) s.cartelSpr.position.copy(s.mov).multiplyScalar(MM)
  s.cartelSpr.position.y += ALTO + Math.min(SUBE.hasta, SUBE.paso * s.f130)
  s.cartelT = 2
}

export function quitarCartel(s: Aparato): void {
  if (!s.cartelSpr) return
  s.cartelSpr.removeFromParent()
  s.cartelSpr.material.map?.dispose()
  s.cartelSpr.material.dispose()
  s.cartelSpr = null
}
