// Round things look round under the modern light: models come with one normal for each face, as on the console, and
// this option averages them where faces bend only a little. Shapes stay as they are, and drawing costs no more.
import { type BufferGeometry, Mesh, type Object3D, SkinnedMesh } from 'three'
import { GUARDADA } from '../comun/guardadas'
import { calcular, type Normales } from './suavizar'

const hechas = new WeakMap<BufferGeometry, Normales>()
const raices = new Set<Object3D>()

let suaves = GUARDADA.poligonos.leer()

function escribir(raiz: Object3D): void {
  raiz.traverse(o => {
    const g = o instanceof Mesh ? hechas.get(o.geometry) : undefined
    if (!g || g.puestas === suaves) return
    const de = suaves ? g.suaves : g.caras
    const { atributo } = g
    for (let i = 0; i < atributo.count; i++) atributo.setXYZ(i, de[i * 3], de[i * 3 + 1], de[i * 3 + 2])
    // Interleaved attributes pass it on to their common buffer.
    atributo.needsUpdate = true
    g.puestas = suaves
  })
}

/** Characters are shown in other lights, too. */
function conPiel(raiz: Object3D): boolean {
  let hay = false
  raiz.traverse(o => {
    hay ||= o instanceof SkinnedMesh
  })
  return hay
}

let despierta = true

export const normalesSuaves = {
  get suaves(): boolean {
    return suaves
  },

  /** Called with each model whose normals were changed after it had been handed out. */
  alEscribir: null as ((raiz: Object3D) => void) | null,

  /** Milliseconds spent on averaging; for diagnostics. */
  ms: 0,

  /** The baked light shows no normals: things that are loaded in it wait for `despertar`. */
  dormir(): void {
    despierta = false
  },
  despertar(): void {
    if (despierta) return
    despierta = true
    if (suaves) for (const raiz of raices) this.rehacer(raiz)
  },

  /** For every newly loaded model, once its meshes and materials are what they will be. */
  registrar(raiz: Object3D): void {
    raices.add(raiz)
    if (!suaves || !(despierta || conPiel(raiz))) return
    try {
      this.calcular(raiz)
      escribir(raiz)
    } catch (e) {
      console.warn('normales suaves:', e)
    }
  },

  /** Before its geometry is freed. */
  olvidar(raiz: Object3D): void {
    raices.delete(raiz)
  },

  poner(si: boolean): void {
    if (si === suaves) return
    suaves = si
    GUARDADA.poligonos.guardar(si)
    for (const raiz of raices) this.rehacer(raiz)
  },

  /** Gives a model that is in use the normals that were chosen. */
  rehacer(raiz: Object3D): void {
    try {
      if (suaves) this.calcular(raiz)
      escribir(raiz)
      this.alEscribir?.(raiz)
    } catch {
      // This model keeps the normals that it has.
    }
  },

  alternar(): void {
    this.poner(!suaves)
  },

  calcular(raiz: Object3D): void {
    const inicio = performance.now()
    calcular(raiz, hechas)
    this.ms += performance.now() - inicio
  },
}
