// Takes a picture of a 3D scene, larger than any screen. Materials write display colours into the targets used here
// with the shaders that they have, so the picture looks like the screen; the player's image settings come afterwards.
import {
  type Camera,
  Euler,
  LinearMipmapLinearFilter,
  MathUtils,
  Matrix3,
  Matrix4,
  PerspectiveCamera,
  Quaternion,
  type Scene,
  type Texture,
  Vector3,
  type WebGLRenderer,
  type WebGLRenderTarget,
} from 'three'
import type { VistaAgua, ZonaAgua } from '../agua'
import { EXPOSICION_NEUTRA } from '../ajustes_imagen'
import { ponerExposicion } from '../antiparras_vr'
import { crearLamina, crearPase, cubrir } from '../comun/pantalla_completa'
import { conXMP360 } from './panorama'
import { Revelado } from './revelado'

export type TipoFoto = '360' | 'plana'

export interface Foto {
  escena: Scene
  camara: PerspectiveCamera
  tipo?: TipoFoto
  /** Pixels; 0 is the kind's own width. */
  ancho?: number
  /** The water that the camera is in, and who shows how it looks from there. */
  agua?: ZonaAgua | null
  vistaAgua?: Pick<VistaAgua, 'aplicar'> | null
  /** Filter functions as the page's style has them. */
  filtro?: string
  /** Without stairs at the edges. */
  suave?: boolean
  /** Most pixels of a side of the panorama's cube; 0 for no limit. */
  caraMax?: number
  /** Draws the scene in a way of its own. */
  dibujar?(camara: Camera): void
}

const ANCHO = { '360': 4096, plana: 3840 } as const
const MUESTRAS = 4
const CALIDAD = 0.92
/** Pixels that are drawn at once: a picture of 8K as a whole would need a gigabyte for its smooth edges. */
const FRANJA = 4_000_000

/** Pixels of a picture; `max` is the largest texture's side. */
export function tamañoDe(tipo: TipoFoto, ancho: number, max: number): { w: number; h: number } {
  const w = Math.min(ancho || ANCHO[tipo], max)
  if (tipo === 'plana') return { w, h: Math.round((w * 9) / 16) }
  const par = w - (w % 2)
  return { w: par, h: par / 2 }
}

// ---------------------------------------------------------------- what is drawn

/** Everything that a shot makes on the graphics card; freed at its end. */
class Taller {
  private readonly hechas: WebGLRenderTarget[] = []

  lamina(...op: Parameters<typeof crearLamina>): WebGLRenderTarget {
    const l = crearLamina(...op)
    this.hechas.push(l)
    return l
  }

  soltar(): void {
    for (const l of this.hechas) l.dispose()
  }
}

/** A camera of its own at the same place, without what hangs from the other one. */
function copiar(camara: PerspectiveCamera, aspecto: number): PerspectiveCamera {
  camara.updateWorldMatrix(true, false)
  const c = new PerspectiveCamera().copy(camara, false)
  camara.matrixWorld.decompose(c.position, c.quaternion, c.scale)
  c.matrixAutoUpdate = true
  c.aspect = aspecto
  c.clearViewOffset()
  return c
}

/** Sides of the cube round the camera: pitch and yaw from its heading. */
const LADOS = [
  [0, 0],
  [0, Math.PI / 2],
  [0, Math.PI],
  [0, -Math.PI / 2],
  [Math.PI / 2, 0],
  [-Math.PI / 2, 0],
] as const
/** Pixels that a side shows beyond its edge, so that neighbours meet without a seam. */
const ORILLA = 2

const LADO = /* glsl */ `
uniform sampler2D tLado;
uniform mat3 uLado;
uniform float uOrilla;
varying vec2 vUv;
void main() {
  float lon = (vUv.x - 0.5) * ${(2 * Math.PI).toFixed(9)};
  float lat = (vUv.y - 0.5) * ${Math.PI.toFixed(9)};
  vec3 d = uLado * vec3(sin(lon) * cos(lat), sin(lat), -cos(lon) * cos(lat));
  vec2 p = d.xy / max(-d.z, 0.0001);
  vec4 c = texture2D(tLado, p * uOrilla * 0.5 + 0.5);
  if (-d.z * 1.0002 < max(abs(d.x), abs(d.y))) discard;
  gl_FragColor = vec4(c.rgb, 1.0);
}
`

/** Draws the sides of the cube one after the other and lays each where it belongs in the panorama. */
function panorama(R: WebGLRenderer, f: Foto, taller: Taller, w: number, h: number): WebGLRenderTarget {
  const { suave = false, caraMax = 0, camara } = f
  const { maxCubemapSize } = R.capabilities
  const n = Math.min(maxCubemapSize, suave ? Math.min(w, caraMax || w) : w / 2)
  const lado = taller.lamina(n, n, { profundidad: true })
  if (suave) {
    lado.texture.generateMipmaps = true
    lado.texture.minFilter = LinearMipmapLinearFilter
  }
  const orilla = (n - 2 * ORILLA) / n
  const ojo = new PerspectiveCamera(2 * MathUtils.radToDeg(Math.atan(1 / orilla)), 1, camara.near, camara.far)
  ojo.layers.mask = camara.layers.mask
  camara.getWorldPosition(ojo.position)
  const rumbo = new Quaternion().setFromAxisAngle(new Vector3(0, 1, 0), yawDe(camara))

  const todo = taller.lamina(w, h)
  const pase = crearPase({
    name: 'panorama',
    fragmentShader: LADO,
    uniforms: {
      tLado: { value: lado.texture },
      uLado: { value: new Matrix3() },
      uOrilla: { value: orilla },
    },
  })
  try {
    for (const [pitch, yaw] of LADOS) {
      const giro = new Quaternion().setFromEuler(new Euler(pitch, yaw, 0, 'YXZ'))
      ojo.quaternion.multiplyQuaternions(rumbo, giro)
      R.setRenderTarget(lado)
      dibujar(R, f, ojo)
      pase.uniforms.uLado.value.setFromMatrix4(new Matrix4().makeRotationFromQuaternion(giro.invert()))
      R.setRenderTarget(todo)
      cubrir(R, pase)
    }
  } finally {
    pase.dispose()
  }
  return todo
}

const yawDe = (camara: Camera): number =>
  new Euler().setFromQuaternion(camara.getWorldQuaternion(new Quaternion()), 'YXZ').y

function dibujar(R: WebGLRenderer, f: Foto, camara: Camera): void {
  if (f.dibujar) f.dibujar(camara)
  else R.render(f.escena, camara)
}

/** A flat picture, strip by strip from the top. */
function porFranjas(R: WebGLRenderer, f: Foto, taller: Taller, papel: Revelado): void {
  const { w, h } = papel
  const camara = copiar(f.camara, w / h)
  const alto = Math.min(h, Math.ceil(FRANJA / w))
  const lamina = taller.lamina(w, alto, { profundidad: true, muestras: f.suave ? MUESTRAS : 0 })
  for (let y = 0; y < h; y += alto) {
    // The last one may hang over the lower edge.
    camara.setViewOffset(w, h, 0, y, w, alto)
    R.setRenderTarget(lamina)
    dibujar(R, f, camara)
    papel.copiar(R, lamina, alto, y)
  }
}

/** Water waves the whole picture: it has to be there as one. */
function entera(R: WebGLRenderer, f: Foto, taller: Taller, w: number, h: number): WebGLRenderTarget {
  const lamina = taller.lamina(w, h, { profundidad: true, muestras: f.suave ? MUESTRAS : 0 })
  R.setRenderTarget(lamina)
  dibujar(R, f, copiar(f.camara, w / h))
  return lamina
}

function mojar(R: WebGLRenderer, f: Foto, taller: Taller, seca: WebGLRenderTarget): WebGLRenderTarget {
  if (!f.agua || !f.vistaAgua) return seca
  const mojada = taller.lamina(seca.width, seca.height)
  const textura: Texture = seca.texture
  f.vistaAgua.aplicar(R, textura, mojada, f.agua)
  return mojada
}

// ---------------------------------------------------------------- a shot

/** What the graphics card has refused since the last call; it says so nowhere else. */
function revisar(R: WebGLRenderer): void {
  const gl = R.getContext()
  if (gl.isContextLost()) throw new Error('se perdió la memoria de video')
  const e = gl.getError()
  if (e === gl.OUT_OF_MEMORY || e === gl.INVALID_FRAMEBUFFER_OPERATION)
    throw new Error('no alcanza la memoria de video')
}

/** All that needs the renderer, at once: no other picture comes between. */
function tomar(R: WebGLRenderer, f: Foto, papel: Revelado): void {
  const antes = {
    destino: R.getRenderTarget(),
    limpia: R.autoClear,
    recorta: R.getScissorTest(),
    exposicion: R.toneMappingExposure,
  }
  const taller = new Taller()
  R.getContext().getError()
  R.setScissorTest(false)
  R.autoClear = true
  ponerExposicion(R, EXPOSICION_NEUTRA)
  try {
    const { w, h } = papel
    if (f.tipo === 'plana' && !(f.agua && f.vistaAgua)) porFranjas(R, f, taller, papel)
    else {
      const seca = f.tipo === 'plana' ? entera(R, f, taller, w, h) : panorama(R, f, taller, w, h)
      papel.copiar(R, mojar(R, f, taller, seca), h, 0)
    }
    revisar(R)
  } finally {
    taller.soltar()
    R.autoClear = antes.limpia
    R.setScissorTest(antes.recorta)
    R.toneMappingExposure = antes.exposicion
    R.setRenderTarget(antes.destino)
  }
}

/** The picture as a JPEG. The scene is drawn before the first wait. */
export async function sacarFoto(R: WebGLRenderer, foto: Foto): Promise<Blob> {
  const f: Foto = { ...foto, tipo: foto.tipo ?? '360' }
  const { w, h } = tamañoDe(f.tipo ?? '360', f.ancho ?? 0, R.capabilities.maxTextureSize)
  const papel = new Revelado(w, h, f.filtro)
  try {
    tomar(R, f, papel)
    const jpeg = await papel.jpeg(CALIDAD)
    if (f.tipo === 'plana') return jpeg
    return new Blob([conXMP360(new Uint8Array(await jpeg.arrayBuffer()), w, h)], { type: 'image/jpeg' })
  } finally {
    papel.soltar()
  }
}
