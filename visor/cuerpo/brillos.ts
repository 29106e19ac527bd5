// Glows at lamps: sprites that brighten when one looks straight into them.
import {
  AdditiveBlending,
  type Camera,
  CanvasTexture,
  Color,
  type Object3D,
  Sprite,
  SpriteMaterial,
  SRGBColorSpace,
  Vector3,
} from 'three'
import { limitar, MM } from '../comun/unidades'

/** Place in mm, colour 0..255, size in mm. */
export type Brillo = readonly [x: number, y: number, z: number, r: number, g: number, b: number, tam: number]

const LADO = 64
/** Distance in metres up to which a glow is whole, and over which it then goes out. */
const LEJOS = { entero: 14, apaga: 22 } as const

let halo: CanvasTexture | null = null

function texturaHalo(): CanvasTexture {
  if (halo) return halo
  const lienzo = document.createElement('canvas')
  lienzo.width = lienzo.height = LADO
  const ctx = lienzo.getContext('2d')
  if (ctx) {
    const r = LADO / 2
    const g = ctx.createRadialGradient(r, r, 0, r, r, r)
    for (const [lugar, alfa] of [
      [0, 1],
      [0.18, 0.55],
      [0.5, 0.12],
      [1, 0],
    ])
      g.addColorStop(lugar, `rgba(255, 255, 255, ${alfa})`)
    ctx.fillStyle = g
    ctx.fillRect(0, 0, LADO, LADO)
  }
  halo = new CanvasTexture(lienzo)
  halo.colorSpace = SRGBColorSpace
  return halo
}

export function crearBrillos(lista: readonly Brillo[], padre: Object3D): Sprite[] {
  return lista.map(([x, y, z, r, g, b, tam]) => {
    const s = new Sprite(
      new SpriteMaterial({
        map: texturaHalo(),
        color: new Color().setRGB(r / 255, g / 255, b / 255, SRGBColorSpace),
        blending: AdditiveBlending,
        transparent: true,
        depthWrite: false,
        opacity: 0.3,
        fog: false,
      }),
    )
    s.position.set(x * MM, y * MM, z * MM)
    s.scale.setScalar(tam * MM)
    s.renderOrder = 3
    s.userData = { propio: true, sinColision: true, base: tam * MM }
    // Whoever aims at the bearer has no camera at hand, which a sprite asks for.
    s.raycast = () => {}
    padre.add(s)
    return s
  })
}

const ojo = new Vector3()
const mira = new Vector3()
const v = new Vector3()

/** Once a frame. */
export function actualizarBrillos(lista: readonly Sprite[], cam: Camera): void {
  if (!lista.length) return
  cam.getWorldPosition(ojo)
  cam.getWorldDirection(mira)
  for (const s of lista) {
    s.getWorldPosition(v).sub(ojo)
    const d = v.length()
    const frente = d > 0 ? Math.max(0, v.dot(mira) / d) : 0
    const lejos = limitar(1 - (d - LEJOS.entero) / LEJOS.apaga, 0, 1)
    s.visible = lejos > 0
    s.material.opacity = (0.18 + frente ** 10 * 0.8) * lejos
    s.scale.setScalar(s.userData.base * (1 + frente ** 16 * 1.6))
  }
}
