// A headset doesn't let anybody change its field of view. What rifle, binoculars and guided missile see is drawn by a
// camera of its own into a picture that hangs before the player's eyes.
import {
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  PerspectiveCamera,
  PlaneGeometry,
  type Scene,
  ShaderMaterial,
  Vector3,
  type WebGLRenderer,
  type WebGLRenderTarget,
} from 'three'
import { crearLamina, filmar } from '../comun/pantalla_completa'
import { limitar } from '../comun/unidades'
import type { Panel, VRPaneles } from '../vr_paneles'

export interface FuenteMira {
  tipo: 'ostrid' | 'scope' | 'wendrel'
  pos: Vector3
  dir: Vector3
  /** 320 is the plain view. */
  zoom: number
}

const ANCHO = 512
const ALTO = 384
const PLANO = 320
/** Of its panel. */
const LOGICO = { w: 320, h: 240 } as const
/** Degrees. */
const FOV = { base: 60, min: 4 } as const
/** The sights drawn over it have no edge that the picture could end at. */
const SOBRA = 1.2
/** Four bars that leave the target free: half the way between them, length and width. */
const CRUZ = { en: 0.62, largo: 0.8, ancho: 0.018 } as const
const ORDEN_CRUZ = 12

/** The picture holds display colours, with all that goggles and settings do to them: they stay what they are. */
const CRISTAL = {
  uniforms: { tFuente: { value: null } },
  vertexShader: /* glsl */ `
varying vec2 vUv;
void main() {
  vUv = uv;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}
`,
  fragmentShader: /* glsl */ `
uniform sampler2D tFuente;
varying vec2 vUv;
void main() {
  gl_FragColor = vec4(texture2D(tFuente, vUv).rgb, 1.0);
}
`,
}

function cruzNueva(): Mesh {
  const { en, largo, ancho } = CRUZ
  const material = new MeshBasicMaterial({
    color: 0x7dffa0,
    opacity: 0.75,
    transparent: true,
    toneMapped: false,
    depthTest: false,
    depthWrite: false,
  })
  const cruz = new Mesh()
  cruz.position.z = 0.001
  for (const s of [-1, 1])
    for (const [w, h, x, y] of [
      [largo, ancho, s * en, 0],
      [ancho, largo, 0, s * en],
    ]) {
      const barra = new Mesh(new PlaneGeometry(w, h), material)
      barra.position.set(x, y, 0)
      barra.renderOrder = ORDEN_CRUZ
      cruz.add(barra)
    }
  return cruz
}

const hacia = new Vector3()

export class VentanaMiraVR {
  readonly cam = new PerspectiveCamera(FOV.base, ANCHO / ALTO, 0.03, 3000)
  readonly mesh = new Mesh(new PlaneGeometry(4, 3).scale(SOBRA, SOBRA, 1), new ShaderMaterial(CRISTAL))
  readonly cruz = cruzNueva()
  /** What it shows; null while it is off. */
  e: FuenteMira | null = null
  /** Its size against the usual one. */
  escala = 1
  private imagen: WebGLRenderTarget | null = null
  private escena: Scene | null = null
  private readonly estaban: boolean[] = []

  constructor() {
    this.mesh.add(this.cruz)
  }

  /** In logical pixels of the panels. */
  get ancho(): number {
    return LOGICO.w * (this.escala || 1) * SOBRA
  }

  /** Its place below the sights. Null where there are no panels, or they have it already. */
  conectar(paneles: VRPaneles | null): Panel | null {
    if (!paneles || paneles.panel('ventana_mira')) return null
    return paneles.agregar({
      id: 'ventana_mira',
      tipo: 'visera',
      prio: 1,
      malla: this.mesh,
      logico: LOGICO,
      // Panels measure the whole plane: what is beyond the sights comes on top.
      escala: () => this.ancho / LOGICO.w,
      visible: () => this.e !== null,
    })
  }

  /** Once in every frame; null turns it off. */
  poner(e: FuenteMira | null): void {
    this.e = e
    if (!e) return
    const { cam } = this
    const fov = limitar(FOV.base / ((e.zoom || PLANO) / PLANO), FOV.min, FOV.base)
    if (Math.abs(fov - cam.fov) > 0.01) {
      cam.fov = fov
      cam.updateProjectionMatrix()
    }
    cam.position.copy(e.pos)
    cam.lookAt(hacia.copy(e.pos).add(e.dir))
    cam.updateMatrixWorld()
    this.cruz.visible = e.tipo === 'ostrid'
  }

  private readonly rodar = (R: WebGLRenderer): void => {
    if (this.escena) R.render(this.escena, this.cam)
  }

  /** Draws the scene without `ocultar`; false while it is off. */
  dibujar(R: WebGLRenderer, escena: Scene, ocultar: readonly (Object3D | null | undefined)[]): boolean {
    if (!this.e) return false
    const { estaban } = this
    this.imagen ??= crearLamina(ANCHO, ALTO, { profundidad: true, muestras: 4 })
    this.escena = escena
    for (let i = 0; i < ocultar.length; i++) {
      const o = ocultar[i]
      if (!o) continue
      estaban[i] = o.visible
      o.visible = false
    }
    try {
      filmar(R, this.imagen, this.rodar)
    } finally {
      // Backwards: somebody may be named twice.
      for (let i = ocultar.length - 1; i >= 0; i--) {
        const o = ocultar[i]
        if (o) o.visible = estaban[i]
      }
      this.escena = null
    }
    this.mesh.material.uniforms.tFuente.value = this.imagen.texture
    return true
  }
}
