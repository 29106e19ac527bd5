// What the last frame was made of: each drawing that reached the screen, so that it can be drawn again.
import { type Camera, type Material, Mesh, type Object3D, Vector2, Vector4, type WebGLRenderer } from 'three'
import { guardaPantalla } from '../comun/pantalla_completa'
import { type Retoque, retoques } from '../comun/retoques'

export interface Pasada {
  escena: Object3D
  camara: Camera
  /** Passes over the whole picture share one mesh and change its material. */
  material: Material | Material[] | null
  /** It cleared the screen before drawing. */
  auto: boolean
  /** The headset was presenting. */
  xr: boolean
  /** Its part of the screen, 0 to 1. */
  readonly zona: Vector4
  readonly retoques: Retoque[]
}

/** Also where frames can't be told apart. */
const MAX = 12
const SIN_CUADRO = {}

const tam = new Vector2()

export class Pasadas {
  private actuales: Pasada[] = []
  private completas: Pasada[] = []
  /** Records of frames gone by. */
  private readonly libres: Pasada[] = []
  private clave: unknown = null
  private numero = 0
  /** While a view is drawn again nothing is noted. */
  redibuja = false

  constructor(readonly R: WebGLRenderer) {
    const contar = () => {
      this.numero++
      requestAnimationFrame(contar)
    }
    requestAnimationFrame(contar)
    const dibujar = R.render
    R.render = (escena, camara) => {
      if (!this.redibuja) this.anotar(escena, camara)
      return dibujar.call(R, escena, camara)
    }
  }

  /** Those of the last whole frame. */
  get lista(): readonly Pasada[] {
    return this.completas.length ? this.completas : this.actuales
  }

  private anotar(escena: Object3D, camara: Camera): void {
    const { R } = this
    const xr = R.xr.isPresenting
    const clave = xr ? (R.xr.getFrame() ?? SIN_CUADRO) : this.numero
    if (clave !== this.clave || this.actuales.length >= MAX) this.cerrar(clave)
    const destino = R.getRenderTarget()
    if (!guardaPantalla(destino) || (xr && !R.xr.enabled)) return
    const p = this.libres.pop() ?? {
      escena,
      camara,
      material: null,
      auto: true,
      xr,
      zona: new Vector4(),
      retoques: [],
    }
    p.escena = escena
    p.camara = camara
    p.material = escena instanceof Mesh ? escena.material : null
    p.auto = R.autoClear
    p.xr = xr
    const { x: w, y: h } = destino ? tam.set(destino.width, destino.height) : R.getDrawingBufferSize(tam)
    const v = R.getCurrentViewport(p.zona)
    v.set(v.x / w, v.y / h, v.z / w, v.w / h)
    p.retoques.length = 0
    for (const r of retoques) p.retoques.push(r)
    this.actuales.push(p)
  }

  private cerrar(clave: unknown): void {
    this.clave = clave
    if (!this.actuales.length) return
    this.libres.push(...this.completas)
    this.completas.length = 0
    const vacia = this.completas
    this.completas = this.actuales
    this.actuales = vacia
  }
}
