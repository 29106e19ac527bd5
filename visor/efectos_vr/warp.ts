// The player appears out of a point, as a line that widens to his shape, and goes the same way. Only what is drawn
// changes, his shadow with it: where he stands and how large he is stays as it was.
import { type Camera, Matrix4, Mesh, type Object3D, Quaternion, Vector3 } from 'three'
import { HUESO } from '../comun/huesos'

/** Scales in 4096ths: across, and in height. */
const ANCHO = [4096, 1024, 256, 64, 16, 4, 2, 2, 2, 2, 2, 2, 0, 0, 0, 0] as const
const ALTO = [4096, 8000, 12000, 16000, 8000, 4096, 2048, 512, 128, 32, 16, 1, 0, 0, 0, 0] as const
const ENTERO = 4096
const MINIMO = 1e-4

/** The timer's low bits are the place in the tables; the others say where it goes. */
const LUGAR = 0xf
const ENTRA = 0x10
const SALE = 0x20

type Antes = Object3D['onBeforeRender']
type AntesSombra = Object3D['onBeforeShadow']
interface Enganche {
  dibujo: Antes
  sombra: AntesSombra
}

const cambio = new Matrix4()
const centro = new Vector3()
const giro = new Quaternion()
const m = new Matrix4()

export class Warp {
  private tiempo: number
  private cuerpo: Object3D | null = null
  private hueso: Object3D | null = null
  private readonly mallas = new Map<Mesh, Enganche>()
  /** Across, and in height. */
  private readonly medida: [number, number] = [1, 1]

  /** `oculto`: the body isn't drawn until it enters. */
  constructor({ oculto = true }: { oculto?: boolean } = {}) {
    this.tiempo = oculto ? LUGAR : 0
  }

  entrar(): void {
    this.tiempo = ENTRA | LUGAR
  }

  salir(): void {
    this.tiempo = SALE
  }

  /** One tick of 1/30 s. */
  cuadro(): void {
    if (this.tiempo & ENTRA && --this.tiempo === ENTRA) this.tiempo = 0
    if (this.tiempo & SALE && ++this.tiempo === (SALE | LUGAR)) this.tiempo = LUGAR
    if (this.normal) this.devolver()
  }

  /** The answer is reused: read it at once. */
  get escala(): readonly [number, number] {
    const i = this.tiempo & LUGAR
    this.medida[0] = ANCHO[i] / ENTERO
    this.medida[1] = ALTO[i] / ENTERO
    return this.medida
  }

  get normal(): boolean {
    return (this.tiempo & LUGAR) === 0
  }

  /** In every frame: the body that the player has now. */
  enganchar(cuerpo: Object3D): void {
    if (cuerpo !== this.cuerpo) {
      this.soltar()
      this.cuerpo = cuerpo
      this.hueso = cuerpo.getObjectByName(HUESO.cadera) ?? null
    }
    // What he takes into his hand meanwhile goes with him. A whole body is drawn faster without us.
    if (!this.normal) cuerpo.traverse(this.enganche)
  }

  private readonly enganche = (o: Object3D): void => {
    if (!(o instanceof Mesh) || this.mallas.has(o)) return
    const antes: Enganche = { dibujo: o.onBeforeRender, sombra: o.onBeforeShadow }
    this.mallas.set(o, antes)
    o.onBeforeRender = (...a) => {
      antes.dibujo.apply(o, a)
      this.deformar(o)
    }
    o.onBeforeShadow = (...a) => {
      antes.sombra.apply(o, a)
      if (this.deformar(o)) verDesde(o, a[3])
    }
  }

  /** Always from where the mesh really is, so that several drawings in one frame don't add up. */
  private deformar(malla: Mesh): boolean {
    const { cuerpo } = this
    if (!cuerpo || this.normal) return false
    const [ancho, alto] = this.escala
    if (malla.matrixAutoUpdate) malla.updateMatrix()
    const medioCuerpo = this.hueso ?? cuerpo
    medioCuerpo.getWorldPosition(centro)
    cuerpo.matrixWorld.decompose(medio, giro, medio)
    cambio
      .makeTranslation(centro)
      .multiply(m.makeRotationFromQuaternion(giro))
      .scale(medio.set(Math.max(MINIMO, ancho), Math.max(MINIMO, alto), Math.max(MINIMO, ancho)))
      .multiply(m.makeRotationFromQuaternion(giro.invert()))
      .multiply(m.makeTranslation(centro.negate()))
    const { matrixWorld } = malla
    if (malla.parent) matrixWorld.multiplyMatrices(malla.parent.matrixWorld, malla.matrix)
    else matrixWorld.copy(malla.matrix)
    matrixWorld.premultiply(cambio)
    if (!ancho || !alto) matrixWorld.scale(medio.set(0, 0, 0))
    return true
  }

  /** Every mesh gets back just what it had: a body with other handlers is drawn in pieces. */
  private devolver(): void {
    if (!this.mallas.size) return
    for (const [malla, { dibujo, sombra }] of this.mallas) {
      malla.onBeforeRender = dibujo
      malla.onBeforeShadow = sombra
      malla.matrixWorldNeedsUpdate = true
    }
    this.mallas.clear()
  }

  soltar(): void {
    this.devolver()
    this.cuerpo = this.hueso = null
  }
}

const medio = new Vector3()

function verDesde(malla: Mesh, camara: Camera): void {
  malla.modelViewMatrix.multiplyMatrices(camara.matrixWorldInverse, malla.matrixWorld)
}
