// Things that lie about in a stage, each a model of its own: the renderer finds them joined while they lie still. Who is
// taken, shaken or coloured anew is drawn by himself, or not at all, from the same picture on.
import { type Material, Mesh, type Object3D, type Vector3 } from 'three'
import { unirGeos } from './geometria'
import { aspecto, type MallaSimple, simple } from './unir'

interface Cosa {
  readonly pieza: Object3D
  readonly malla: MallaSimple
  /** It lies there; elsewhere it is drawn by itself. */
  readonly lugar: Vector3
  /** How it looks; null while it isn't there to be seen. */
  material: Material | null
}

/** What a model is drawn with: one opaque mesh, whose vertices can be moved to where it lies. */
function unica(pieza: Object3D): MallaSimple | null {
  const mallas: Mesh[] = []
  pieza.traverse(o => {
    if (o instanceof Mesh) mallas.push(o)
  })
  const [m] = mallas
  const sirve = mallas.length === 1 && simple(m) && !m.material.transparent
  return sirve && m.geometry.getAttribute('position').array instanceof Float32Array ? m : null
}

/** All of them in one mesh, which stands at the world's origin. */
function juntar(mallas: readonly MallaSimple[]): Mesh {
  const [{ geometry, material }] = mallas
  const partes = mallas.map(m => ({ geo: m.geometry.clone().applyMatrix4(m.matrixWorld) }))
  const junta = new Mesh(unirGeos(partes, Object.keys(geometry.attributes), false).geo, material)
  junta.name = `cosas_${mallas.length}`
  return junta
}

export class Cosas {
  /** What is hidden isn't among the pieces. */
  readonly visto = true
  /** Who is drawn joined now, and as what. */
  piezas: Object3D[] = []
  mallas: Mesh[] = []
  private readonly cosas: readonly Cosa[]

  constructor(piezas: readonly Object3D[]) {
    this.cosas = piezas.flatMap(pieza => {
      const malla = unica(pieza)
      return malla ? { pieza, malla, lugar: pieza.position.clone(), material: null } : []
    })
  }

  /** Looks at each; true when others are joined than before. */
  mirar(mundo: Object3D): boolean {
    let cambio = false
    for (const c of this.cosas) {
      const { pieza, malla, lugar } = c
      const quieta = pieza.visible && pieza.parent === mundo && pieza.position.equals(lugar)
      const material = quieta ? malla.material : null
      if (material === c.material) continue
      c.material = material
      cambio = true
      // While it lies still nobody works out where; who was touched meanwhile catches up.
      pieza.matrixWorldAutoUpdate = !quieta
      if (!quieta) pieza.updateMatrixWorld(true)
    }
    if (cambio) this.unir()
    return cambio
  }

  private unir(): void {
    this.soltar()
    const clases = new Map<string, Cosa[]>()
    for (const c of this.cosas) {
      if (!c.material) continue
      const clave = `${aspecto(c.malla)}|${c.malla.material.map?.uuid}`
      const clase = clases.get(clave)
      if (clase) clase.push(c)
      else clases.set(clave, [c])
    }
    const juntas = [...clases.values()].filter(c => c.length > 1)
    this.piezas = juntas.flat().map(c => c.pieza)
    this.mallas = juntas.map(clase => juntar(clase.map(c => c.malla)))
  }

  soltar(): void {
    for (const m of this.mallas) m.geometry.dispose()
  }
}
