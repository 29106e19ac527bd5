// The turntable: one model at a time, which turns slowly and can be turned by hand; and the photographs of all.
import {
  Box3,
  type BufferGeometry,
  Color,
  DoubleSide,
  GridHelper,
  type Material,
  Mesh,
  MeshBasicMaterial,
  NearestFilter,
  type Object3D,
  PerspectiveCamera,
  Scene,
  SRGBColorSpace,
  Texture,
  Vector3,
  WebGLRenderer,
} from 'three'
import { OrbitControls } from 'three/addons/controls/OrbitControls.js'
import { leerModelo } from '../compartidos'

/** Half the diagonal of the smallest thing that is framed, m. */
const MINIMO = 0.05

export class Vitrina {
  readonly R: WebGLRenderer
  private readonly escena = new Scene()
  private readonly cam = new PerspectiveCamera(40, 1, 0.01, 100)
  private readonly orbita: OrbitControls
  private readonly piso = new GridHelper(4, 16, 0x2c5a45, 0x173328)
  private readonly modelos = new Map<string, Promise<Object3D | null>>()
  private actual: Object3D | null = null

  constructor(private readonly cv: HTMLCanvasElement) {
    // The photographs copy what was drawn last.
    this.R = new WebGLRenderer({ canvas: cv, antialias: true, alpha: true, preserveDrawingBuffer: true })
    this.R.setPixelRatio(Math.min(2, devicePixelRatio))
    this.orbita = new OrbitControls(this.cam, cv)
    Object.assign(this.orbita, { enableDamping: true, autoRotate: true, autoRotateSpeed: 1.6 })
    this.escena.add(this.piso)
    // Without any model one sees the floor.
    this.mirar(1, 0)
    addEventListener('resize', () => this.medir())
  }

  medir(): void {
    const { clientWidth: w, clientHeight: h } = this.cv
    this.R.setSize(w, h, false)
    this.cam.aspect = w / Math.max(1, h)
    this.cam.updateProjectionMatrix()
  }

  /** Null when it can't be had; asked for once. */
  cargar(archivo: string): Promise<Object3D | null> {
    let m = this.modelos.get(archivo)
    if (!m) {
      m = leerModelo(`assets/${archivo}`).then(preparar, () => null)
      this.modelos.set(archivo, m)
    }
    return m
  }

  encuadrar(o: Object3D): void {
    o.position.set(0, 0, 0)
    o.updateMatrixWorld(true)
    const caja = new Box3().setFromObject(o)
    const tam = caja.getSize(new Vector3())
    const medio = caja.getCenter(new Vector3())
    const r = Math.max(MINIMO, tam.length() / 2)
    o.position.set(-medio.x, -caja.min.y, -medio.z)
    this.mirar(r, tam.y)
  }

  /** `r`: half the diagonal of what stands there, `alto` its height, m. */
  private mirar(r: number, alto: number): void {
    this.piso.scale.setScalar(Math.max(0.25, r))
    this.cam.near = r / 100
    this.cam.far = r * 100
    this.cam.position.set(1.6 * r, 1.1 * r, 1.9 * r)
    this.orbita.target.set(0, alto / 2, 0)
    this.cam.updateProjectionMatrix()
    this.orbita.update()
  }

  /** False when there is nothing to show. */
  async mostrar(archivo: string): Promise<boolean> {
    const m = await this.cargar(archivo)
    this.actual?.removeFromParent()
    this.actual = m?.clone() ?? null
    if (!this.actual) return false
    this.escena.add(this.actual)
    this.encuadrar(this.actual)
    return true
  }

  async foto(archivo: string, en: HTMLCanvasElement): Promise<void> {
    const m = await this.cargar(archivo)
    if (!m) return
    if (this.actual) this.actual.visible = false
    const copia = m.clone()
    this.escena.add(copia)
    this.encuadrar(copia)
    this.R.render(this.escena, this.cam)
    // The middle of the wide picture, in the card's own shape.
    const { width: w, height: h } = this.cv
    const ancho = Math.min(w, (h * en.width) / en.height)
    en.getContext('2d')?.drawImage(this.cv, (w - ancho) / 2, 0, ancho, h, 0, 0, en.width, en.height)
    copia.removeFromParent()
    if (!this.actual) return
    this.actual.visible = true
    this.encuadrar(this.actual)
  }

  girar(): void {
    this.R.setAnimationLoop(() => {
      this.orbita.update()
      this.R.render(this.escena, this.cam)
    })
  }
}

const mapaDe = (m: Material): Texture | null => ('map' in m && m.map instanceof Texture ? m.map : null)

/** Light is baked into the colours, at half its strength. */
function preparar(raiz: Object3D): Object3D {
  raiz.traverse(o => {
    if (!(o instanceof Mesh)) return
    const geometria: BufferGeometry = o.geometry
    const horneada = geometria.hasAttribute('color')
    const de: Material[] = [o.material].flat()
    const nuevos = de.map(m => {
      const map = mapaDe(m)
      if (map) {
        map.magFilter = NearestFilter
        map.colorSpace = SRGBColorSpace
      }
      const nuevo = new MeshBasicMaterial({
        map,
        side: DoubleSide,
        alphaTest: 0.5,
        transparent: m.transparent,
        vertexColors: horneada,
      })
      if (horneada) nuevo.color.setScalar(2)
      else if ('color' in m && m.color instanceof Color) nuevo.color.copy(m.color)
      return nuevo
    })
    o.material = Array.isArray(o.material) ? nuevos : nuevos[0]
  })
  return raiz
}
