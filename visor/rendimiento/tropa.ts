// Copies of one character that look alike are drawn in one call. Each pass of the renderer gathers them anew: who is
// seen adds his bones to a common texture.
import {
  type BufferGeometry,
  type Color,
  InstancedBufferGeometry,
  type Material,
  Skeleton,
  SkinnedMesh,
  Sphere,
} from 'three'
import { escribir } from '../comun/matrices'
import { enviar, largoFila, posturaDe, texturaHuesos } from './esqueleto'
import { nivelActual } from './pases'

/** More in one pass draw themselves. */
const CUPO = 32

export class Tropa {
  /** Belongs to no scene; the first of a pass shows it to the renderer. */
  readonly malla: SkinnedMesh
  private readonly geo = new InstancedBufferGeometry()
  private readonly filas: Float32Array
  private readonly largo: number
  private pase = 0
  /** Those of this pass. */
  n = 0

  constructor(nombre: string, de: BufferGeometry, { skeleton, bindMatrix }: SkinnedMesh) {
    const { geo } = this
    for (const [k, a] of Object.entries(de.attributes)) geo.setAttribute(k, a)
    geo.setIndex(de.index)
    this.largo = largoFila(skeleton.bones.length)
    this.filas = new Float32Array(this.largo * CUPO)
    const huesos = new Skeleton()
    const textura = texturaHuesos(this.filas, CUPO)
    huesos.boneTexture = textura
    huesos.update = () => {}
    const malla = new SkinnedMesh(geo)
    malla.name = nombre
    malla.frustumCulled = false
    malla.boundingSphere = new Sphere()
    malla.bind(huesos, bindMatrix)
    // Bones lead to the world, and so does this mesh.
    malla.bindMatrixInverse.identity()
    malla.layers.enableAll()
    let enviado = 0
    malla.onBeforeRender = R => {
      // Once for both eyes.
      if (enviado === this.pase) return
      enviado = this.pase
      if (!enviar(R, textura, this.n)) textura.needsUpdate = true
    }
    this.malla = malla
  }

  /** False when there is no room left in this pass. */
  sumar(pase: number, esqueleto: Skeleton, como: Material, color: Color | null): boolean {
    if (this.pase !== pase) {
      this.pase = pase
      this.n = 0
      this.malla.material = como
    }
    posturaDe(esqueleto)
    if (this.n === CUPO || !esqueleto.boneMatrices) return false
    const en = this.n++ * this.largo
    this.filas.set(esqueleto.boneMatrices, en)
    if (color) escribir(this.filas, en + this.largo - 4, color.r, color.g, color.b)
    this.geo.instanceCount = this.n
    return true
  }

  dispose(): void {
    this.geo.dispose()
    this.malla.skeleton.dispose()
  }
}

/** A picture within the picture, such as a mirror's, gathers its own crowd while that of the outer one waits. */
export class Tropas {
  private readonly niveles: Tropa[] = []

  constructor(
    private readonly nombre: string,
    private readonly geo: BufferGeometry,
    /** One of those of which the geometry was made. */
    private readonly parte: SkinnedMesh,
  ) {}

  /** The crowd of this pass, with him in it; null when it is full. */
  sumar(pase: number, esqueleto: Skeleton, como: Material, color: Color | null): Tropa | null {
    const tropa = (this.niveles[nivelActual()] ??= new Tropa(this.nombre, this.geo, this.parte))
    return tropa.sumar(pase, esqueleto, como, color) ? tropa : null
  }

  dispose(): void {
    for (const t of this.niveles) t?.dispose()
    this.niveles.length = 0
  }
}
