// The player's own hands and arms for the headset, cut out of his body's model by its bones.
import {
  type Bone,
  type BufferGeometry,
  DoubleSide,
  Group,
  type Material,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  Quaternion,
  SkinnedMesh,
  Texture,
  Vector3,
} from 'three'
import { mensajeDe } from '../comun/registro'
import { recortar } from './recortar'

export type Lado = 'right' | 'left'
export const LADOS: readonly Lado[] = ['right', 'left']

/** Bones whose triangles are the hand. The forearm is none: held before the eyes, it covers the view. */
const HUESOS: Readonly<Record<Lado, readonly number[]>> = { right: [4], left: [9] }
/** From the shoulder to the hand. */
const CADENA: Readonly<Record<Lado, readonly [number, number, number]>> = {
  right: [2, 3, 4],
  left: [7, 8, 9],
}

/** How a hand lies in its grip: fingers and barrels point along the model's −y, which becomes forward; its front, up. */
export const BASE = new Quaternion().setFromRotationMatrix(
  new Matrix4().makeBasis(new Vector3(-1, 0, 0), new Vector3(0, 0, 1), new Vector3(0, 1, 0)),
)
const ARRIBA = new Vector3(0, 1, 0)

/** Light in the stage doesn't reach the hands. */
const CLARO = 0xb0b0b0
/** Two joints at one place, m. */
const LARGO = 0.25

/** Part of an arm: its origin lies in its upper joint, the next joint on +y. */
export interface Tramo {
  obj: Group
  /** Between the joints at rest, m. */
  largo: number
  /** From its middle to the skin where a watch sits, m. */
  grueso: number
}
/** Upper arm and forearm of each side. */
export type Brazos = Readonly<Record<Lado, readonly [Tramo, Tramo]>>

export interface Mallas extends Readonly<Record<Lado, Group>> {
  /** Null for a model without whole arms. */
  brazos: Brazos | null
}

const esPiel = (o: Object3D): o is SkinnedMesh => o instanceof SkinnedMesh && !o.userData.unidaPersonaje

/** Never part of the stage, and nobody else's to free. */
function suelto<T extends Object3D>(o: T): T {
  o.userData.sinColision = o.userData.propio = true
  return o
}

/** Only while it is needed does a hand show. */
function grupo(nombre: string): Group {
  const g = suelto(new Group())
  g.name = nombre
  g.visible = false
  return g
}

const mapaDe = (m: Material): Texture | null => ('map' in m && m.map instanceof Texture ? m.map : null)

/** Materials of one preparation: meshes that share a picture share theirs, too. */
class Taller {
  private readonly hechos = new Map<Texture | null, MeshBasicMaterial>()

  /** The picture is a copy: the original goes with its stage, the hands stay. */
  private material({ material }: SkinnedMesh, conColor: boolean): MeshBasicMaterial {
    const mapa = mapaDe(Array.isArray(material) ? material[0] : material)
    let m = this.hechos.get(mapa)
    if (!m) {
      const map = mapa?.clone() ?? null
      if (map) map.needsUpdate = true
      m = new MeshBasicMaterial({ map, color: CLARO, side: DoubleSide, vertexColors: conColor })
      this.hechos.set(mapa, m)
    }
    return m
  }

  malla(de: SkinnedMesh, geo: BufferGeometry): Mesh {
    const m = suelto(new Mesh(geo, this.material(de, geo.hasAttribute('color'))))
    m.frustumCulled = false
    m.raycast = () => {}
    return m
  }
}

/** A bone's place in the rest pose; null when there is none of that number. */
function articulacion(modelo: Object3D, n: number): Vector3 | null {
  const h: Object3D | Bone | undefined = modelo.getObjectByName(`hueso_${n}`)
  return h ? h.getWorldPosition(new Vector3()) : null
}

function mano(modelo: Object3D, pieles: readonly SkinnedMesh[], lado: Lado, taller: Taller): Group | null {
  const huesos = HUESOS[lado]
  const origen = articulacion(modelo, huesos[0])
  if (!origen) return null
  const g = grupo(`mano_orvek_${lado}`)
  g.quaternion.copy(BASE)
  for (const piel of pieles) {
    const geo = recortar(piel, huesos, origen, 3)
    if (geo) g.add(taller.malla(piel, geo))
  }
  return g.children.length ? g : null
}

function brazo(
  modelo: Object3D,
  pieles: readonly SkinnedMesh[],
  lado: Lado,
  taller: Taller,
): [Tramo, Tramo] | null {
  const cadena = CADENA[lado]
  const p = cadena.map(n => articulacion(modelo, n))
  const tramo = (n: 0 | 1): Tramo | null => {
    const [desde, hasta] = [p[n], p[n + 1]]
    if (!desde || !hasta) return null
    const hacia = hasta.clone().sub(desde)
    const largo = hacia.length() || LARGO
    const obj = grupo(`brazo_orvek_${lado}_${n}`)
    const gira = new Quaternion().setFromUnitVectors(hacia.normalize(), ARRIBA)
    for (const piel of pieles) {
      const geo = recortar(piel, [cadena[n]], desde, 2)
      if (!geo) continue
      geo.applyQuaternion(gira)
      geo.computeVertexNormals()
      obj.add(taller.malla(piel, geo))
    }
    return { obj, largo, grueso: gruesoDe(obj, largo) }
  }
  const [alto, bajo] = [tramo(0), tramo(1)]
  return alto && bajo && [alto, bajo]
}

/** So much of an arm before the hand is its wrist, m. */
const MUÑECA = 0.1

/** The farthest point of the wrist from the line between the joints. */
function gruesoDe(obj: Group, largo: number): number {
  let grueso = 0
  for (const m of obj.children) {
    if (!(m instanceof Mesh)) continue
    const p = m.geometry.getAttribute('position')
    for (let i = 0; i < p.count; i++)
      if (p.getY(i) > largo - MUÑECA) grueso = Math.max(grueso, Math.hypot(p.getX(i), p.getZ(i)))
  }
  return grueso
}

export class ManosOrvek {
  /** Null until they are made. */
  mallas: Mallas | null = null
  private pedido: Promise<Mallas | null> | null = null

  /** `cargar` gives a copy of the player's body that stands nowhere yet. */
  constructor(private readonly cargar: () => Promise<Object3D>) {}

  /** Once for the whole run, however often it is asked for; null when the model gives no hands. */
  preparar(): Promise<Mallas | null> {
    this.pedido ??= this.hacer().catch(e => {
      console.warn(`no hands for the headset: ${mensajeDe(e)}`)
      return null
    })
    return this.pedido
  }

  /** They go with the body that they were cut from. */
  soltar(): void {
    const { mallas } = this
    this.mallas = this.pedido = null
    if (!mallas) return
    const { right, left, brazos } = mallas
    const tramos = brazos ? LADOS.flatMap(l => brazos[l].map(t => t.obj)) : []
    for (const g of [right, left, ...tramos]) {
      g.removeFromParent()
      for (const m of g.children) {
        if (!(m instanceof Mesh)) continue
        m.geometry.dispose()
        const { material } = m
        if (!(material instanceof MeshBasicMaterial)) continue
        material.map?.dispose()
        material.dispose()
      }
    }
  }

  private async hacer(): Promise<Mallas | null> {
    const modelo = await this.cargar()
    modelo.updateMatrixWorld(true)
    const pieles: SkinnedMesh[] = []
    modelo.traverse(o => {
      if (esPiel(o)) pieles.push(o)
    })
    const taller = new Taller()
    const right = mano(modelo, pieles, 'right', taller)
    const left = mano(modelo, pieles, 'left', taller)
    if (!right || !left) throw new Error('the model has no hands')
    const [der, izq] = LADOS.map(l => brazo(modelo, pieles, l, taller))
    this.mallas = { right, left, brazos: der && izq ? { right: der, left: izq } : null }
    return this.mallas
  }
}
