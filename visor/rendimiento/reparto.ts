// What the renderer finds under a character's node: in each pass only the children that it will draw, and nothing of
// a character that it can't see. Everybody else finds all of them at any time.
import { AttachedBindMode, Bone, type Layers, type Object3D, SkinnedMesh, Sphere } from 'three'
import { alcanceDe, EsferaHuesos } from './esfera_huesos'
import { cadenaDe, type Postura } from './esqueleto'
import type { Grupo } from './grupo'
import { alcanzaAVer, CapasNodo, mostrarSolo, nivelActual, paraSombra, paraVista } from './pases'
import { REND } from './rend'

const esfera = new Sphere()

/** What a bone carries: the renderer needn't go through the bones to find it. */
const cargaDe = (o: Object3D): Object3D[] => (o instanceof Bone ? o.children.flatMap(cargaDe) : [o])

/** Children for one kind of pass, and the state of the merged meshes that they belong to. */
interface Lista {
  hijos: Object3D[]
  version: number
}
const lista = (): Lista => ({ hijos: [], version: 0 })

/** Parts out of view are looked at once in 2 ** 3 passes. */
const TANTEO = 3

export class Reparto {
  private readonly todos: readonly Object3D[]
  /** What may show besides the character's own parts, such as a weapon in his hand. */
  private readonly otros: Object3D[] = []
  /** Those and a crowd of which he is the first. */
  private readonly conTropa: Object3D[] = []
  /** Children with matrices of their own, but for free bones. */
  private readonly conLugar: Object3D[] = []
  /** Bones that move nothing but the character's parts: his skeleton places them for pictures, when it is asked. */
  private readonly libres: Object3D[] = []
  private cadena: Postura['cadena'] = null
  /** How far he can reach from his first bone. */
  private readonly alcance: number
  private readonly vista = lista()
  private readonly sombra = lista()
  private readonly lejano = lista()
  /** Somebody came or went since the lists were made. */
  private cambio = true

  constructor(private readonly grupo: Grupo) {
    const { padre, partes, esqueleto } = grupo
    this.todos = padre.children
    this.alcance = alcanceDe(grupo.sombra)
    for (const o of [padre, ...partes, ...esqueleto.bones]) {
      o.addEventListener('childadded', this.revisar)
      o.addEventListener('childremoved', this.revisar)
    }
    padre.layers = new CapasNodo(padre.layers.mask, (pase, capas) => {
      if (REND.unirPersonajes && (paraSombra(capas) || paraVista(capas))) this.recortar(pase, capas)
    })
    const mover = padre.updateMatrixWorld
    padre.updateMatrixWorld = force => {
      if (this.cambio) this.repartir()
      const antes = padre.children
      padre.children = this.conLugar
      mover.call(padre, force)
      padre.children = antes
      grupo.postura.alDia = false
      grupo.postura.cadena = this.cadena
      // Everybody else asks the bones themselves.
      if (!nivelActual()) for (const h of this.libres) h.updateMatrixWorld(true)
    }
  }

  readonly revisar = (): void => {
    this.cambio = true
  }

  private repartir(): void {
    const { todos, otros, conLugar, libres, grupo } = this
    this.cambio = false
    this.vista.version = this.sombra.version = this.lejano.version = 0
    // Something may hang on a part, too.
    const propios = new Set<Object3D>([...grupo.partes.filter(p => !p.children.length), ...grupo.unidas])
    const deOtra = new Set<Object3D>(grupo.compartidas.map(c => c.malla))
    otros.length = conLugar.length = libres.length = 0
    this.cadena = this.soloSuyos() ? cadenaDe(grupo.esqueleto, grupo.padre) : null
    for (const h of todos) {
      if (!propios.has(h)) otros.push(...cargaDe(h))
      if (this.cadena && h instanceof Bone) libres.push(h)
      else if (!deOtra.has(h) || h.children.length) conLugar.push(h)
    }
  }

  /** Nothing hangs on his bones, and no skeleton but his own asks where they are. */
  private soloSuyos(): boolean {
    const { esqueleto, plantilla } = this.grupo
    let si = plantilla.sola
    for (const h of this.todos)
      h.traverse(o => {
        if (o instanceof SkinnedMesh && o.skeleton !== esqueleto) si = false
        if (o.parent instanceof Bone && !(o instanceof Bone)) si = false
      })
    return si
  }

  recortar(pase: number, capas: Layers): void {
    const { grupo } = this
    const lejos = this.lejos()
    const version = lejos ? 1 + (pase >> TANTEO) : grupo.preparar(pase, capas)
    // Looking at the parts may have parted one of them from the others.
    if (this.cambio) this.repartir()
    const tropa = lejos ? null : grupo.tropa(pase, capas)
    if (tropa) {
      mostrarSolo(grupo.padre, tropa.n === 1 ? this.encabezar(tropa.malla) : this.otros)
      return
    }
    const cual = lejos ? this.lejano : paraSombra(capas) ? this.sombra : this.vista
    if (cual.version !== version) {
      cual.version = version
      this.listar(cual.hijos, lejos ? null : grupo.incluidas(capas))
    }
    mostrarSolo(grupo.padre, cual.hijos)
  }

  private encabezar(tropa: Object3D): Object3D[] {
    const { otros, conTropa } = this
    conTropa.length = 0
    conTropa.push(...otros, tropa)
    return conTropa
  }

  /** `unidas`: parts that merged meshes draw; null when the camera sees nothing of him. */
  private listar(hijos: Object3D[], unidas: Uint8Array | null): void {
    const { padre, partes, unidas: mallas } = this.grupo
    let n = 0
    for (const o of this.otros) hijos[n++] = o
    for (let i = 0; i < partes.length; i++) {
      const parte = partes[i]
      const sobra = unidas ? unidas[i] : this.enEsfera(i)
      if (parte.parent === padre && !sobra && !parte.children.length) hijos[n++] = parte
    }
    if (unidas) for (const m of mallas) hijos[n++] = m
    hijos.length = n
  }

  /** The camera of this pass can't see him. */
  private lejos(): boolean {
    const { sombra, esqueleto } = this.grupo
    const { boundingSphere, matrixWorld, bindMode } = sombra
    if (!(boundingSphere instanceof EsferaHuesos) || bindMode !== AttachedBindMode) return false
    const { position, parent } = esqueleto.bones[0]
    if (!parent) return false
    // His first bone in the picture will do, and so will all that he can reach out of it: the sphere asks every bone.
    esfera.center.copy(position)
    esfera.radius = 0
    if (alcanzaAVer(esfera.applyMatrix4(parent.matrixWorld))) return false
    esfera.radius = this.alcance * parent.matrixWorld.getMaxScaleOnAxis()
    return !alcanzaAVer(esfera) || !alcanzaAVer(esfera.copy(boundingSphere).applyMatrix4(matrixWorld))
  }

  /** The sphere round the character holds this part, too: it hangs on the same bones, wherever it lies. */
  private enEsfera(i: number): boolean {
    const { partes, plantilla, esqueleto } = this.grupo
    return partes[i].geometry === plantilla.partes[i].geometry && partes[i].skeleton === esqueleto
  }
}
