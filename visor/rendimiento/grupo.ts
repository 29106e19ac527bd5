// One character on the stage: its parts, and the merged meshes that draw them together. The parts are looked at again
// and again: what a merged mesh would draw exactly alike steps back, the rest draws itself.
import {
  AttachedBindMode,
  Box3,
  Layers,
  type Material,
  Object3D,
  type Skeleton,
  SkinnedMesh,
  type WebGLRenderer,
} from 'three'
import { Compartida, juntas } from './compartida'
import { type Postura, soloSiSeMueve } from './esqueleto'
import { Indice } from './indice'
import { colorDe, copiarHoy, MaterialesCuerpo, mismoMaterial } from './material_cuerpo'
import { paraSombra, paraVista, renderDe } from './pases'
import { type MiembroCuerpo, type Plantilla, type PlantillaCuerpo, usaSuTextura } from './plantilla'
import { REND } from './rend'
import { Reparto } from './reparto'
import { neutra } from './textura'
import type { Tropa } from './tropa'

/** Copies of characters, made by others, that get their own merged meshes before the next drawing. */
export const clonadas: UnidaPersonaje[] = []

/** Draws several parts of a character at once. Others may treat it as one more part; it doesn't mind. */
export class UnidaPersonaje extends SkinnedMesh {
  readonly isUnidaPersonaje = true
  grupo: Grupo | null = null
  /** For this pass. */
  turno: Material | null = null
  private vinculada = false
  // Not on each mesh: the browser would keep it as a dictionary, which is slower to read.
  static {
    Object.defineProperties(UnidaPersonaje.prototype, {
      visible: {
        get(this: UnidaPersonaje) {
          return this.vinculada
        },
        set() {},
      },
      material: {
        get(this: UnidaPersonaje) {
          return this.turno
        },
        set(this: UnidaPersonaje, m: Material) {
          if (!this.vinculada) this.turno = m
        },
      },
    })
  }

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
    this.vinculada = true
  }

  override copy(o: Object3D, recursive?: boolean): this {
    super.copy(o as SkinnedMesh, recursive)
    this.layers.mask = 0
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

/** In first person the player's own body lies round the camera and shows nothing; drawn, it costs as much as a crowd. */
const dejaHuella = (m: Material | null): boolean =>
  m !== null && (m.colorWrite || m.depthWrite || m.stencilWrite)

class Cuerpo {
  readonly indice: Indice
  readonly malla: UnidaPersonaje
  private readonly materiales: MaterialesCuerpo
  /** The first member that is drawn, and its material. */
  private primero = 0
  private como: Material | null = null
  private version = -1
  /** Others of his kind look as he does. */
  private enTropa = false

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

  /**
   * What the game changes on a whole character from one frame to the next shows on the member that stands for all:
   * false when that asks for a closer look.
   */
  sigue(): boolean {
    const { como, malla, grupo } = this
    const { material, visible, layers } = grupo.partes[this.plantilla.miembros[this.primero].parte]
    if (material !== como || !visible || como.transparent || !como.visible || !layers.isEnabled(0))
      return false
    if (como.version !== this.version || !malla.turno) return false
    if (!this.enTropa) copiarHoy(como, malla.turno)
    return true
  }

  /** After all of him was looked at; `entero` when this body is all that he shows. */
  vestir(entero: boolean): void {
    const { como, malla, materiales } = this
    const { traje } = this.plantilla
    this.enTropa = false
    if (!como) return
    this.version = como.version
    if (entero && !malla.renderOrder && dejaHuella(como)) {
      // The first one decides, and so does the next when nobody wears it any more.
      if (!traje.es(como) && traje.visto < vistos.cuadros - 1) traje.tomar(como)
      this.enTropa = traje.es(como)
    }
    if (this.enTropa) materiales.seguirFiltro(como)
    else malla.turno = materiales.para(como)
  }

  /** The crowd that he has joined for this pass; null when he draws himself. */
  tropa(pase: number): Tropa | null {
    const { como, enTropa, malla, materiales, grupo } = this
    if (!como || !enTropa) return null
    const { traje, tropas } = this.plantilla
    const tropa =
      REND.tropas && traje.material && traje.esHoy(como)
        ? tropas.sumar(pase, grupo.esqueleto, traje.material, colorDe(como))
        : null
    if (tropa) traje.visto = vistos.cuadros
    else {
      this.enTropa = false
      malla.turno = materiales.para(como)
    }
    return tropa
  }

  /** True when others are included than in the last pass. */
  preparar(dibujadas: Uint8Array): boolean {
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
          this.primero = i
          como = material
          orden = parte.renderOrder
        }
        indice.incluidas[i] = 1
        dibujadas[m.parte] = 1
        // The later of two faces in one plane is seen: nobody may be drawn before his turn.
      } else if (como && parte.visible && parte.layers.isEnabled(0)) break
    }
    this.como = como
    malla.renderOrder = orden
    return indice.rehacer()
  }
}

/** In a crowd, each character has all of his parts looked at once in so many passes. */
const TURNOS = 4
/** Characters that the last picture showed, and those of the running one. */
const vistos = { pase: 0, cuadros: 0, antes: 0, ahora: 0 }
let hechos = 0

function contar(pase: number): void {
  if (vistos.pase !== pase) {
    vistos.pase = pase
    vistos.cuadros++
    vistos.antes = vistos.ahora
    vistos.ahora = 0
  }
  vistos.ahora++
}

const leToca = (puesto: number): boolean =>
  (vistos.cuadros + puesto) % Math.min(TURNOS, Math.max(1, vistos.antes)) === 0

const sigue = (c: Cuerpo): boolean => c.sigue()

export class Grupo {
  readonly esqueleto: Skeleton
  readonly postura: Postura
  readonly sombra: UnidaPersonaje
  readonly cuerpos: readonly Cuerpo[]
  readonly unidas: readonly UnidaPersonaje[]
  /** Those that lie where the first part lies. */
  readonly compartidas: Compartida[] = []
  private readonly reparto: Reparto
  private readonly indiceSombra: Indice
  /** Parts that merged bodies draw in this pass. */
  private readonly enCuerpo: Uint8Array
  private paseSombra = 0
  private paseCuerpo = 0
  private readonly puesto = hechos++
  /** His shadow has been worked out before. */
  private conSombra = false
  /** Changes when other parts are drawn by others. */
  private version = 1

  constructor(
    readonly plantilla: Plantilla,
    readonly partes: readonly SkinnedMesh[],
    readonly padre: Object3D,
    R: WebGLRenderer,
  ) {
    this.esqueleto = partes[0].skeleton
    this.postura = soloSiSeMueve(this.esqueleto, R)
    this.enCuerpo = new Uint8Array(partes.length)
    this.indiceSombra = new Indice(plantilla.sombra.geo, plantilla.sombra.tramos)
    this.sombra = new UnidaPersonaje(this.indiceSombra.geo)
    this.sombra.vincular(this, 'sombra', () => this.indiceSombra.cuenta > 0)
    plantilla.propias.push(this.indiceSombra.geo, this.esqueleto)
    this.cuerpos = plantilla.cuerpos.map(p => new Cuerpo(this, p))
    this.unidas = [this.sombra, ...this.cuerpos.map(c => c.malla)]
    padre.add(...this.unidas)
    partes.forEach((p, i) => {
      p.layers = new CapasParte(this, i, p.layers.mask)
    })
    const [primera, ...resto] = partes
    for (const p of [...resto, ...this.unidas])
      if (p.bindMode === primera.bindMode && juntas(p, primera))
        this.compartidas.push(new Compartida(p, primera))
    this.reparto = new Reparto(this)
  }

  /**
   * Works out, once in each pass, who is drawn by whom; the answer changes with it. In a crowd all parts are looked at
   * in turns only. What changes the whole character also changes the part that stands for a body, and counts at once.
   */
  preparar(pase: number, capas: Layers): number {
    if (paraSombra(capas)) {
      if (this.paseSombra !== pase) {
        this.paseSombra = pase
        // Shadows come before their picture: in one frame he has his turn for both.
        if (this.conSombra && !leToca(this.puesto + 1)) return this.version
        this.conSombra = true
        this.separar()
        if (this.prepararSombra()) this.version++
      }
    } else if (this.paseCuerpo !== pase) {
      this.paseCuerpo = pase
      contar(pase)
      if (!leToca(this.puesto) && this.cuerpos.every(sigue)) return this.version
      this.mirar()
    }
    return this.version
  }

  private mirar(): void {
    this.separar()
    this.enCuerpo.fill(0)
    let cambio = false
    for (const c of this.cuerpos) cambio = c.preparar(this.enCuerpo) || cambio
    if (cambio) this.version++
    const entero = this.cuerpos.length === 1 && !this.enCuerpo.includes(0) && this.derecho()
    for (const c of this.cuerpos) c.vestir(entero)
  }

  /** A crowd's bones lead from the model's own place to the world, without mirrors between. */
  private derecho(): boolean {
    const { sombra, padre, plantilla } = this
    return (
      sombra.bindMode === AttachedBindMode &&
      sombra.bindMatrix.equals(plantilla.partes[0].bindMatrix) &&
      padre.matrixWorld.determinant() > 0
    )
  }

  /** The crowd that he has joined for this pass, with all who look alike; null when he draws himself. */
  tropa(pase: number, capas: Layers): Tropa | null {
    return paraSombra(capas) ? null : (this.cuerpos[0]?.tropa(pase) ?? null)
  }

  /** Parts that merged meshes draw in such a pass. */
  incluidas(capas: Layers): Uint8Array {
    return paraSombra(capas) ? this.indiceSombra.incluidas : this.enCuerpo
  }

  private separar(): void {
    const { compartidas } = this
    for (let i = compartidas.length - 1; i >= 0; i--)
      if (compartidas[i].separar()) {
        compartidas.splice(i, 1)
        this.reparto.revisar()
      }
  }

  /** True when others are included than in the last pass. */
  private prepararSombra(): boolean {
    const { indiceSombra: indice, partes, sombra } = this
    let como: Material | null = null
    for (let i = 0; i < partes.length; i++) {
      const { layers, material } = partes[i]
      const si = layers.isEnabled(2) && !this.motivo(i, sombra)
      indice.incluidas[i] = si ? 1 : 0
      if (si && !como && !Array.isArray(material)) como = material
    }
    if (como) sombra.turno = como
    return indice.rehacer()
  }

  /** A merged mesh draws this part in this pass. */
  dibuja(parte: number, pase: number, capas: Layers): boolean {
    if (!paraSombra(capas) && !paraVista(capas)) return false
    this.preparar(pase, capas)
    return this.incluidas(capas)[parte] === 1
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
    if (
      parte.bindMode !== unida.bindMode ||
      (parte.bindMatrix !== unida.bindMatrix && !parte.bindMatrix.equals(unida.bindMatrix))
    )
      return 'bindMatrix'
    return null
  }

  /** Index entries that this merged mesh draws now. */
  cuentaDe(unida: UnidaPersonaje): number {
    if (unida === this.sombra) return this.indiceSombra.cuenta
    return this.cuerpos.find(c => c.malla === unida)?.indice.cuenta ?? 0
  }
}
