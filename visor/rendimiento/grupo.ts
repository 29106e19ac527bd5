// One character on the stage: its parts, and the merged meshes that draw them together. In every pass each part
// is looked at anew: what a merged mesh would draw exactly alike steps back, the rest draws itself.
import {
  Box3,
  type BufferAttribute,
  BufferGeometry,
  DynamicDrawUsage,
  Layers,
  type Material,
  Object3D,
  type Skeleton,
  SkinnedMesh,
  type WebGLRenderer,
} from 'three'
import { soloSiSeMueve } from './esqueleto'
import type { Tramo } from './geometria'
import { MaterialesCuerpo, mismoMaterial } from './material_cuerpo'
import { renderDe } from './pases'
import { type MiembroCuerpo, type Plantilla, type PlantillaCuerpo, usaSuTextura } from './plantilla'
import { REND } from './rend'
import { neutra } from './textura'

const NORMAL = 1
const SOMBRA = 1 << 2

/** Shadow maps see the casters' layer and not the ordinary one. */
const paraSombra = (capas: Layers): boolean => (capas.mask & (SOMBRA | NORMAL)) === SOMBRA
const paraVista = (capas: Layers): boolean => (capas.mask & NORMAL) !== 0

/** Copies of characters, made by others, that get their own merged meshes before the next drawing. */
export const clonadas: UnidaPersonaje[] = []

/** Draws several parts of a character at once. Others may treat it as one more part; it doesn't mind. */
export class UnidaPersonaje extends SkinnedMesh {
  readonly isUnidaPersonaje = true
  grupo: Grupo | null = null
  /** For this pass. */
  turno: Material | null = null

  /** Becomes part of a character. Visibility and material are no longer anybody else's to set. */
  vincular(grupo: Grupo, tipo: 'sombra' | 'cuerpo', incluye: () => boolean): void {
    const [primera] = grupo.partes
    this.grupo = grupo
    this.name = `${tipo}_${tipo === 'sombra' ? 'unida' : 'unido'}`
    this.userData = { unidaPersonaje: tipo, sinColision: true }
    this.bindMode = primera.bindMode
    this.bind(grupo.esqueleto, primera.bindMatrix)
    this.position.copy(primera.position)
    this.quaternion.copy(primera.quaternion)
    this.scale.copy(primera.scale)
    this.frustumCulled = false
    this.boundingBox = new Box3()
    this.boundingSphere = this.geometry.boundingSphere
    this.turno = Array.isArray(primera.material) ? null : primera.material
    this.layers = new CapasUnida(this, tipo === 'sombra' ? paraSombra : paraVista, incluye)
    Object.defineProperties(this, {
      visible: { get: () => true, set: () => {} },
      material: { get: () => this.turno, set: () => {} },
    })
  }

  override copy(o: Object3D, recursive?: boolean): this {
    super.copy(o as SkinnedMesh, recursive)
    this.layers.mask = 0
    this.visible = false
    if (o instanceof UnidaPersonaje) {
      this.grupo = o.grupo
      if (o.grupo && REND.unirPersonajes) clonadas.push(this)
    }
    return this
  }

  override raycast(): void {}
}

/** A merged mesh is on no layer; it is drawn in the passes in which it includes somebody. */
class CapasUnida extends Layers {
  constructor(
    private readonly malla: UnidaPersonaje,
    private readonly admite: (capas: Layers) => boolean,
    private readonly incluye: () => boolean,
  ) {
    super()
    this.mask = 0
  }

  /** Whoever gathers casters one by one finds the merged one among them. */
  override isEnabled(capa: number): boolean {
    return this.admite === paraSombra && capa === 2
  }

  override test(capas: Layers): boolean {
    const { grupo, parent } = this.malla
    if (!REND.unirPersonajes || !grupo || parent !== grupo.padre || !this.admite(capas)) return false
    const pase = renderDe(capas)
    if (!pase) return false
    grupo.preparar(pase, capas)
    return this.incluye()
  }
}

/** A part steps back in the passes in which a merged mesh draws it. */
class CapasParte extends Layers {
  constructor(
    private readonly grupo: Grupo,
    private readonly parte: number,
    mask: number,
  ) {
    super()
    this.mask = mask
  }

  override test(capas: Layers): boolean {
    if (!super.test(capas)) return false
    const pase = REND.unirPersonajes ? renderDe(capas) : 0
    return !pase || !this.grupo.dibuja(this.parte, pase, capas)
  }
}

/** The index of a merged mesh, cut to the members that it draws in this pass. */
class Indice {
  readonly geo = new BufferGeometry()
  readonly incluidas: Uint8Array
  private readonly previas: Uint8Array
  private readonly total: BufferAttribute
  private readonly propio: BufferAttribute
  cuenta: number

  constructor(
    plantilla: BufferGeometry,
    private readonly tramos: readonly Tramo[],
  ) {
    const { geo } = this
    for (const [nombre, a] of Object.entries(plantilla.attributes)) geo.setAttribute(nombre, a)
    if (!plantilla.index) throw new Error('a template without an index')
    this.total = plantilla.index
    this.propio = this.total.clone().setUsage(DynamicDrawUsage)
    geo.setIndex(this.propio)
    geo.boundingSphere = plantilla.boundingSphere
    this.cuenta = this.total.count
    this.incluidas = new Uint8Array(tramos.length)
    this.previas = new Uint8Array(tramos.length).fill(1)
  }

  /** Rebuilds the index when others are included than in the last pass. */
  rehacer(): void {
    const { incluidas, previas, tramos } = this
    let igual = true
    for (let i = 0; i < tramos.length && igual; i++) igual = incluidas[i] === previas[i]
    if (igual) return
    previas.set(incluidas)
    let n = 0
    for (let i = 0; i < tramos.length; i++) {
      if (!incluidas[i]) continue
      const { start, count } = tramos[i]
      this.propio.array.set(this.total.array.subarray(start, start + count), n)
      n += count
    }
    this.cuenta = n
    this.propio.clearUpdateRanges()
    this.propio.addUpdateRange(0, n)
    this.propio.needsUpdate = n > 0
    this.geo.setDrawRange(0, n)
  }
}

/** In first person the player's own body lies round the camera and shows nothing; drawn, it costs as much as a crowd. */
const dejaHuella = (m: Material | null): boolean =>
  m !== null && (m.colorWrite || m.depthWrite || m.stencilWrite)

const juntas = (a: Object3D, b: Object3D): boolean =>
  a.parent === b.parent &&
  a.position.equals(b.position) &&
  a.quaternion.equals(b.quaternion) &&
  a.scale.equals(b.scale)

/**
 * A character's parts lie in one place, so they share the matrices of the first one: it alone works them out. A part
 * that somebody moves has its own again.
 */
function compartirLugar(primera: SkinnedMesh, parte: SkinnedMesh): void {
  if (parte.bindMode !== primera.bindMode || !juntas(parte, primera)) return
  parte.matrixWorld = primera.matrixWorld
  parte.bindMatrixInverse = primera.bindMatrixInverse
  const propia = parte.updateMatrixWorld
  parte.updateMatrixWorld = force => {
    if (juntas(parte, primera)) {
      for (const h of parte.children) h.updateMatrixWorld(true)
      return
    }
    parte.matrixWorld = parte.matrixWorld.clone()
    parte.bindMatrixInverse = parte.bindMatrixInverse.clone()
    parte.updateMatrixWorld = propia
    parte.updateMatrixWorld(force)
  }
}

class Cuerpo {
  readonly indice: Indice
  readonly malla: UnidaPersonaje
  private readonly materiales: MaterialesCuerpo

  constructor(
    private readonly grupo: Grupo,
    private readonly plantilla: PlantillaCuerpo,
  ) {
    this.indice = new Indice(
      plantilla.geo,
      plantilla.miembros.map(m => m.tramo),
    )
    this.materiales = new MaterialesCuerpo(plantilla.atlas)
    this.malla = new UnidaPersonaje(this.indice.geo)
    this.malla.vincular(grupo, 'cuerpo', () => this.indice.cuenta > 0 && dejaHuella(this.malla.turno))
    const { material } = grupo.partes[plantilla.miembros[0].parte]
    // At once, so that its shader is compiled behind the loading screen.
    if (!Array.isArray(material)) this.malla.turno = this.materiales.para(material)
    grupo.plantilla.propias.push(this.indice.geo, this.materiales)
  }

  /** The member's material when the merged mesh may draw it. */
  private listo(m: MiembroCuerpo): Material | null {
    const { grupo, malla } = this
    const parte = grupo.partes[m.parte]
    const { material } = parte
    if (!parte.layers.isEnabled(0) || Array.isArray(material) || grupo.motivo(m.parte, malla)) return null
    return !material.transparent && usaSuTextura(material, m) && neutra(m.textura) ? material : null
  }

  preparar(dibujadas: Uint8Array): void {
    const { indice, malla, plantilla, grupo } = this
    indice.incluidas.fill(0)
    let como: Material | null = null
    let orden = 0
    for (let i = 0; i < plantilla.miembros.length; i++) {
      const m = plantilla.miembros[i]
      const parte = grupo.partes[m.parte]
      const material = this.listo(m)
      if (material && (!como || (parte.renderOrder === orden && mismoMaterial(como, material)))) {
        if (!como) {
          como = material
          orden = parte.renderOrder
        }
        indice.incluidas[i] = 1
        dibujadas[m.parte] = 1
        // The later of two faces in one plane is seen: nobody may be drawn before his turn.
      } else if (como && parte.visible && parte.layers.isEnabled(0)) break
    }
    indice.rehacer()
    if (!como) return
    malla.turno = this.materiales.para(como)
    malla.renderOrder = orden
  }
}

export class Grupo {
  readonly esqueleto: Skeleton
  readonly sombra: UnidaPersonaje
  readonly cuerpos: readonly Cuerpo[]
  private readonly indiceSombra: Indice
  /** Parts that merged bodies draw in this pass. */
  private readonly enCuerpo: Uint8Array
  private paseSombra = 0
  private paseCuerpo = 0

  constructor(
    readonly plantilla: Plantilla,
    readonly partes: readonly SkinnedMesh[],
    readonly padre: Object3D,
    R: WebGLRenderer,
  ) {
    this.esqueleto = partes[0].skeleton
    soloSiSeMueve(this.esqueleto, R)
    this.enCuerpo = new Uint8Array(partes.length)
    this.indiceSombra = new Indice(plantilla.sombra.geo, plantilla.sombra.tramos)
    this.sombra = new UnidaPersonaje(this.indiceSombra.geo)
    this.sombra.vincular(this, 'sombra', () => this.indiceSombra.cuenta > 0)
    plantilla.propias.push(this.indiceSombra.geo, this.esqueleto)
    this.cuerpos = plantilla.cuerpos.map(p => new Cuerpo(this, p))
    padre.add(this.sombra, ...this.cuerpos.map(c => c.malla))
    partes.forEach((p, i) => {
      p.layers = new CapasParte(this, i, p.layers.mask)
    })
    for (const p of [...partes.slice(1), this.sombra, ...this.cuerpos.map(c => c.malla)])
      compartirLugar(partes[0], p)
  }

  /** Works out, once in each pass, who is drawn by whom. */
  preparar(pase: number, capas: Layers): void {
    if (paraSombra(capas)) {
      if (this.paseSombra === pase) return
      this.paseSombra = pase
      this.prepararSombra()
    } else if (this.paseCuerpo !== pase) {
      this.paseCuerpo = pase
      this.enCuerpo.fill(0)
      for (const c of this.cuerpos) c.preparar(this.enCuerpo)
    }
  }

  private prepararSombra(): void {
    const { indiceSombra: indice, partes, sombra } = this
    let como: Material | null = null
    for (let i = 0; i < partes.length; i++) {
      const { layers, material } = partes[i]
      const si = layers.isEnabled(2) && !this.motivo(i, sombra)
      indice.incluidas[i] = si ? 1 : 0
      if (si && !como && !Array.isArray(material)) como = material
    }
    indice.rehacer()
    if (como) sombra.turno = como
  }

  /** A merged mesh draws this part in this pass. */
  dibuja(parte: number, pase: number, capas: Layers): boolean {
    if (!paraSombra(capas) && !paraVista(capas)) return false
    this.preparar(pase, capas)
    return (paraSombra(capas) ? this.indiceSombra.incluidas : this.enCuerpo)[parte] === 1
  }

  /** Why a merged mesh can't draw this part; null when it can. */
  motivo(i: number, unida: UnidaPersonaje): string | null {
    const parte = this.partes[i]
    const { material } = parte
    if (parte.parent !== this.padre || unida.parent !== this.padre) return 'padre'
    if (!parte.visible) return 'oculta'
    if (!material || Array.isArray(material) || !material.visible) return 'material'
    if (parte.geometry !== this.plantilla.partes[i].geometry) return 'geometria'
    if (parte.skeleton !== this.esqueleto) return 'esqueleto'
    if (parte.onBeforeRender !== Object3D.prototype.onBeforeRender) return 'onBeforeRender'
    if (parte.matrixWorld !== unida.matrixWorld && !parte.matrixWorld.equals(unida.matrixWorld))
      return 'matrixWorld'
    if (parte.bindMode !== unida.bindMode || !parte.bindMatrix.equals(unida.bindMatrix)) return 'bindMatrix'
    return null
  }

  /** Index entries that this merged mesh draws now. */
  cuentaDe(unida: UnidaPersonaje): number {
    if (unida === this.sombra) return this.indiceSombra.cuenta
    return this.cuerpos.find(c => c.malla === unida)?.indice.cuenta ?? 0
  }
}
