// A mirror: bodies that the script names appear on the other side of a plane. What else one sees in there belongs
// to the stage.
//
// Options: `-m` axis of the plane (0 x, 1 y, 2 z), `-p` a point on it.
import { type Material, Matrix4, Mesh, type Object3D } from 'three'
import { clone } from 'three/addons/utils/SkeletonUtils.js'
import type { Actor } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { MSG } from './constantes'
import { lista, num } from './opciones'
import type { ActorExtra } from './tipos'

interface Reflejo {
  fuente: Object3D
  copia: Object3D
  pares: Par[]
}
interface Par {
  de: Object3D
  a: Object3D
  /** Children of the source that have been looked at. */
  hijos: number
  /** Of the source: when it is another one, so is the copy's. */
  material?: Material | Material[]
}

function nodos(o: Object3D): Object3D[] {
  const todos: Object3D[] = []
  o.traverse(n => todos.push(n))
  return todos
}

const soltarMateriales = (m: Mesh): void => {
  for (const mat of [m.material].flat()) mat.dispose()
}

/** A copy doesn't take over what others have patched into a shader. */
function copiarMaterial(m: Material): Material {
  const c = m.clone()
  c.onBeforeCompile = m.onBeforeCompile
  c.customProgramCacheKey = m.customProgramCacheKey
  return c
}

/** Of the notes that others keep on a body the marks alone: the rest holds half of the stage. */
function copiar(o: Object3D): Object3D {
  const todos = nodos(o)
  const notas = todos.map(n => n.userData)
  for (const n of todos)
    n.userData = Object.fromEntries(Object.entries(n.userData).filter(([, v]) => typeof v !== 'object'))
  try {
    return clone(o)
  } finally {
    todos.forEach((n, i) => {
      n.userData = notas[i]
    })
  }
}

function emparejar(fuente: Object3D, copia: Object3D): Par[] {
  const [de, a] = [nodos(fuente), nodos(copia)]
  for (const n of a) {
    n.userData.sinColision = true
    n.frustumCulled = false
  }
  return a.slice(0, de.length).map((n, i) => ({ de: de[i], a: n, hijos: de[i].children.length }))
}

/** What he takes up while he stands there appears in the mirror, too. */
function sumarHijos(pares: Par[], p: Par): void {
  p.hijos = p.de.children.length
  for (const h of p.de.children) {
    if (h.userData.gemela || h.userData.unidaPersonaje || pares.some(q => q.de === h)) continue
    const copia = copiar(h)
    p.a.add(copia)
    pares.push(...emparejar(h, copia))
  }
}

export class Espejo implements ActorExtra {
  readonly objs = []
  private readonly plano = new Matrix4()
  private readonly reflejos = new Map<number, Reflejo>()

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    const eje = Math.min(2, Math.max(0, Math.trunc(num(a, 'm', 0))))
    const lejos = [0, 0, 0]
    lejos[eje] = 2 * (lista(a, 'p')[eje] ?? 0) * MM
    const da = [1, 1, 1]
    da[eje] = -1
    this.plano.makeScale(da[0], da[1], da[2]).setPosition(lejos[0], lejos[1], lejos[2])
  }

  mensaje(h: number, v: readonly number[]): void {
    const quien = (v[1] ?? 0) & 0xffff
    if (h === MSG.ON2) this.sumar(quien)
    else this.quitar(quien)
  }

  private sumar(quien: number): void {
    const fuente = this.reflejos.has(quien) ? null : this.E.ctx.objetoDe?.(quien)
    if (!fuente) return
    const copia = copiar(fuente)
    copia.matrixAutoUpdate = false
    this.E.agregar(copia)
    this.reflejos.set(quien, { fuente, copia, pares: emparejar(fuente, copia) })
  }

  private quitar(quien: number): void {
    const r = this.reflejos.get(quien)
    if (!r) return
    r.copia.removeFromParent()
    for (const { a, material } of r.pares) if (material && a instanceof Mesh) soltarMateriales(a)
    this.reflejos.delete(quien)
  }

  dibujar(): void {
    for (const r of this.reflejos.values()) this.reflejar(r)
  }

  private reflejar({ fuente, copia, pares }: Reflejo): void {
    copia.visible = seVe(fuente, this.E.din.scene)
    if (!copia.visible) return
    fuente.updateWorldMatrix(true, false)
    copia.matrix.multiplyMatrices(this.plano, fuente.matrixWorld)
    copia.matrixWorldNeedsUpdate = true
    for (const p of pares) {
      const { de, a } = p
      if (de.children.length !== p.hijos) sumarHijos(pares, p)
      if (a !== copia) {
        a.position.copy(de.position)
        a.quaternion.copy(de.quaternion)
        a.scale.copy(de.scale)
        a.visible = de.visible
      }
      // Merged meshes are made from the copy's own parts.
      if (de instanceof Mesh && a instanceof Mesh && !de.userData.unidaPersonaje) this.pintar(p, de, a)
    }
  }

  /** The player's own body may be unseen by him: in a mirror it isn't. */
  private pintar(p: Par, de: Mesh, a: Mesh): void {
    if (p.material !== de.material) {
      if (p.material) soltarMateriales(a)
      p.material = de.material
      a.material = Array.isArray(de.material) ? de.material.map(copiarMaterial) : copiarMaterial(de.material)
    }
    const cuerpo = de.userData.cuerpo === true && !de.userData.gemela
    if (!Array.isArray(a.material)) escribe(a.material, p.material, cuerpo)
    else for (let i = 0; i < a.material.length; i++) escribe(a.material[i], p.material, cuerpo, i)
  }

  morir(): void {
    for (const quien of [...this.reflejos.keys()]) this.quitar(quien)
  }
}

/** What the copy's material leaves in the picture: as much as its source, number `i` of several, or all. */
function escribe(m: Material, de: Material | Material[], todo: boolean, i = 0): void {
  const suyo = Array.isArray(de) ? de[i] : de
  m.colorWrite = todo || suyo.colorWrite
  m.depthWrite = todo || suyo.depthWrite
}

/** It hangs in the scene, and nothing above it is hidden. */
function seVe(o: Object3D, scene: Object3D): boolean {
  for (let n: Object3D | null = o; n; n = n.parent) {
    if (!n.visible) return false
    if (n === scene) return true
  }
  return false
}
