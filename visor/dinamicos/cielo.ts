// Sky and weather: a panorama that drifts round the stage, and falling snow.
import {
  BufferAttribute,
  BufferGeometry,
  CylinderGeometry,
  DoubleSide,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  Points,
  RepeatWrapping,
  ShaderMaterial,
  type Texture,
  Vector3,
} from 'three'
import type { Actor, Cielo } from '../comun/tipos_nivel'
import { ANG, FPS, MM } from '../comun/unidades'
import { numero, numeros } from './opciones'

/**
 * A sky record: `y` and `alto` foot and height of the picture in mm, `ancho` diameter of its round, `c` its
 * middle (x, z) or nothing to go along with the camera, `vel` drift in 4096ths of a turn a minute.
 */
const CIELO = { alto: 60_000, ancho: 200_000, lados: 32 } as const
const MINUTO = 60

export interface CieloVivo {
  m: Mesh<CylinderGeometry, MeshBasicMaterial>
  /** rad/s */
  vel: number
  sigue: boolean
}

export function crearCielo(escena: Object3D, c: Cielo, tex: Texture): CieloVivo {
  const alto = (c.alto > 1 ? c.alto : CIELO.alto) * MM
  const radio = ((c.ancho > 1 ? c.ancho : CIELO.ancho) * MM) / 2
  const forma = new CylinderGeometry(radio, radio, alto, CIELO.lados, 1, true)
  // As often round as the picture's own proportions ask.
  const img: unknown = tex.image
  const proporcion =
    typeof img === 'object' && img && 'width' in img && 'height' in img
      ? Number(img.width) / Number(img.height)
      : 4
  const veces = Math.max(1, Math.round((2 * Math.PI * radio) / (alto * (proporcion || 4))))
  const uv = forma.attributes.uv
  for (let i = 0; i < uv.count; i++) uv.setX(i, uv.getX(i) * veces)
  tex.wrapS = RepeatWrapping
  tex.needsUpdate = true
  const m = new Mesh(
    forma,
    new MeshBasicMaterial({
      map: tex,
      transparent: true,
      depthWrite: false,
      side: DoubleSide,
      forceSinglePass: true,
      fog: false,
    }),
  )
  m.position.set((c.c[0] ?? 0) * MM, c.y * MM + alto / 2, (c.c[1] ?? 0) * MM)
  // Behind everything else that one looks through.
  m.renderOrder = -10
  m.frustumCulled = false
  m.raycast = () => {}
  m.userData = { propio: true, sinColision: true }
  escena.add(m)
  return { m, vel: (c.vel * ANG) / MINUTO, sigue: c.c.length < 2 }
}

const ojo = new Vector3()

export function dibujarCielo(c: CieloVivo, cam: Object3D, dt: number): void {
  c.m.rotation.y += c.vel * dt
  if (!c.sigue) return
  cam.getWorldPosition(ojo)
  c.m.position.x = ojo.x
  c.m.position.z = ojo.z
}

export function soltarCielo(c: CieloVivo): void {
  c.m.removeFromParent()
  c.m.geometry.dispose()
  c.m.material.dispose()
}

/** Options: `-n` flakes, `-v` fall in mm a tick, `-w` wind in mm a tick, `-b` box (`SNOWAREA`). */
const NIEVE = { copos: 700, cae: 45, viento: 12, lado: [18, 10, 18], tam: 0.024 } as const

export interface Nieve {
  /** Its visibility switches the snow. */
  pts: Points<BufferGeometry, ShaderMaterial>
  /** It falls round the camera, not in a place of its own. */
  sigue: boolean
}

const VERTICE = `
uniform float t; uniform vec3 centro, lado, vel; uniform float tam, alto;
void main() {
  vec3 p = position * lado + vel * t;
  p.x += sin(t * 0.9 + position.z * 40.0) * 0.15;
  p = mod(p - centro, lado) + centro - lado * 0.5;
  vec4 v = viewMatrix * vec4(p, 1.0);
  gl_Position = projectionMatrix * v;
  gl_PointSize = clamp(tam * alto / max(0.1, -v.z), 1.0, 7.0);
}`
const FRAGMENTO = `
void main() {
  if (length(gl_PointCoord - 0.5) > 0.5) discard;
  gl_FragColor = vec4(vec3(0.86, 0.9, 1.0), 0.85);
}`

export function crearNieve(escena: Object3D, a: Actor): Nieve {
  const n = Math.min(8000, Math.max(1, numero(a, 'n', NIEVE.copos)))
  const azar = Float32Array.from({ length: n * 3 }, Math.random)
  const b = numeros(a, 'b')
  const fija = a.tipo === 'SNOWAREA' && b.length >= 6
  const lado = fija
    ? new Vector3(b[3] - b[0], b[4] - b[1], b[5] - b[2]).multiplyScalar(MM)
    : new Vector3(...NIEVE.lado)
  const centro = fija
    ? new Vector3(b[0] + b[3], b[1] + b[4], b[2] + b[5]).multiplyScalar(MM / 2)
    : new Vector3()
  const viento = numero(a, 'w', NIEVE.viento) * MM * FPS
  const material = new ShaderMaterial({
    vertexShader: VERTICE,
    fragmentShader: FRAGMENTO,
    transparent: true,
    depthWrite: false,
    uniforms: {
      t: { value: 0 },
      centro: { value: centro },
      lado: { value: lado },
      vel: { value: new Vector3(viento, -numero(a, 'v', NIEVE.cae) * MM * FPS, viento / 2) },
      tam: { value: NIEVE.tam },
      alto: { value: 700 },
    },
  })
  const forma = new BufferGeometry().setAttribute('position', new BufferAttribute(azar, 3))
  const pts = new Points(forma, material)
  pts.frustumCulled = false
  pts.raycast = () => {}
  pts.userData = { propio: true, sinColision: true }
  escena.add(pts)
  return { pts, sigue: !fija }
}

export function dibujarNieve({ pts, sigue }: Nieve, cam: Object3D, dt: number): void {
  if (!pts.visible) return
  const u = pts.material.uniforms
  u.t.value += dt
  if (sigue) cam.getWorldPosition(u.centro.value)
}

export function soltarNieve({ pts }: Nieve): void {
  pts.removeFromParent()
  pts.geometry.dispose()
  pts.material.dispose()
}
