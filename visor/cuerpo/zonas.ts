// Which maps of shadows may darken a mesh, which of its triangles, and where in the picture.
import { type BufferGeometry, type Camera, Matrix4, type Object3D, Vector3 } from 'three'
import { Celdas, toca } from './celdas'
import { Recorte } from './recorte'
import { Recuadro } from './recuadro'
import { alcances, CAJA, imagen, MAX_SOMBRAS, pasada, sombraU } from './sombras'

const aCaja = new Matrix4()
const centro = new Vector3()
const mitad = new Vector3()

const deMuchos = (o: Object3D): boolean =>
  'isInstancedMesh' in o || 'isBatchedMesh' in o || 'isSkinnedMesh' in o

/** Map k may darken this object. Leaves in `aCaja` the way from the object to the map's box. */
function alcanza(k: number, o: Object3D, g: BufferGeometry): boolean {
  if (!g.boundingBox) g.computeBoundingBox()
  const e = aCaja.multiplyMatrices(sombraU.uSombraCaja.value[k], o.matrixWorld).elements
  if (!g.boundingBox || deMuchos(o)) return true
  g.boundingBox.getCenter(centro)
  g.boundingBox.getSize(mitad).multiplyScalar(0.5)
  for (let i = 0; i < 3; i++) {
    const medio = e[i] * centro.x + e[i + 4] * centro.y + e[i + 8] * centro.z + e[i + 12]
    const radio = Math.abs(e[i]) * mitad.x + Math.abs(e[i + 4]) * mitad.y + Math.abs(e[i + 8]) * mitad.z
    if (Math.abs(medio) > 1 + radio) return false
  }
  return true
}

/** A mesh smaller than this is drawn whole, metres. */
const CHICA = 2

const celdas = new WeakMap<BufferGeometry, Celdas | null>()
const recortes = new WeakMap<Object3D, Recorte>()

const hacerCeldas = (g: BufferGeometry): Celdas | null =>
  g.boundingBox && g.boundingBox.getSize(mitad).length() > CHICA ? new Celdas(g) : null

/** Null for what is small, moves within itself or is only partly shown. */
function recorteDe(o: Object3D, g: BufferGeometry): Recorte | null {
  const entera = g.drawRange.start === 0 && g.drawRange.count === Number.POSITIVE_INFINITY
  const p = g.getAttribute('position')
  const cambia = 'version' in p && p.version > 0
  if (!entera || cambia || g.morphAttributes.position || deMuchos(o)) return null
  let suyas = celdas.get(g)
  if (suyas === undefined) celdas.set(g, (suyas = hacerCeldas(g)))
  if (!suyas) return null
  let r = recortes.get(o)
  if (r?.entera !== g) recortes.set(o, (r = new Recorte(g, suyas)))
  return r
}

// ---------------------------------------------------------------- maps that darken the same places

/** Of each map: all that must be drawn together with it, and itself; bit k for map k. */
const juntos = new Uint8Array(MAX_SOMBRAS)
let agrupada = -1

const deCaja = sombraU.uSombraCaja.value.map(m => m.clone())

/** Some shadow of map b may fall where map a has one. */
function cruza(a: number, b: number): boolean {
  const { elements } = aCaja.multiplyMatrices(sombraU.uSombraCaja.value[a], deCaja[b])
  const { n, cajas } = alcances[b]
  for (let j = 0; j < n * CAJA; j += CAJA) if (toca(elements, cajas, j, alcances[a])) return true
  return false
}

/** Once for the maps of a frame. */
function agrupar(): void {
  if (agrupada === pasada) return
  agrupada = pasada
  for (let b = 0; b < sombraU.uSombraN.value; b++) {
    deCaja[b].copy(sombraU.uSombraCaja.value[b]).invert()
    let todos = 1 << b
    // Boxes lean; each way alone may find them nearer than they are.
    for (let a = 0; a < b; a++) if (!(todos & (1 << a)) && cruza(a, b) && cruza(b, a)) todos |= juntos[a]
    for (let k = 0; k <= b; k++) if (todos & (1 << k)) juntos[k] = todos
  }
}

// ---------------------------------------------------------------- what they darken of a mesh

/** A part of the picture, and the maps whose shadows may fall there. */
interface Zona {
  mapas: number
  readonly recuadro: Recuadro
}
const reserva: readonly Zona[] = Array.from({ length: MAX_SOMBRAS }, () => ({
  mapas: 0,
  recuadro: new Recuadro(),
}))

/** What the maps may do to the mesh that was looked at last. */
export const sombreado = {
  /** All that may darken it. */
  mapas: 0,
  /** Null for a mesh that is drawn whole. */
  recorte: null as Recorte | null,
  /** Where the picture shows what they darken, for one that isn't: no place is darkened by maps of two. */
  zonas: [] as Zona[],
}

const alturas = { bajo: 0, alto: 0 }

/** Takes in where the picture shows what map k darkens between the heights; false when it shows none of it. */
function agregar(k: number, camara: Camera): boolean {
  const { zonas } = sombreado
  let i = 0
  while (i < zonas.length && !(zonas[i].mapas & juntos[k])) i++
  const zona = reserva[i]
  if (i === zonas.length) {
    zona.mapas = 0
    zona.recuadro.vaciar(camara)
  }
  if (!zona.recuadro.sumar(sombraU.uSombraCaja.value[k], alcances[k], alturas.bajo, alturas.alto))
    return false
  zona.mapas |= 1 << k
  zonas[i] = zona
  return true
}

/** Finds out about a mesh, or about a part of it that can't be cut further. False when nothing darkens it. */
export function mirar(o: Object3D, g: BufferGeometry, parte: boolean, camara: Camera): boolean {
  agrupar()
  const fuera = imagen.camara === camara ? imagen.fuera : 0
  let recorte: Recorte | null | undefined
  sombreado.mapas = 0
  sombreado.zonas.length = 0
  for (let k = 0; k < sombraU.uSombraN.value; k++) {
    if (fuera & (1 << k) || !alcanza(k, o, g)) continue
    if (recorte === undefined) {
      recorte = parte ? null : recorteDe(o, g)
      recorte?.vaciar()
    }
    if (recorte) {
      if (!recorte.sumar(k, aCaja, alcances[k])) continue
      recorte.alturas(k, o.matrixWorld, alturas)
      if (!agregar(k, camara)) continue
    }
    sombreado.mapas |= 1 << k
  }
  sombreado.recorte = recorte ?? null
  return sombreado.mapas > 0
}
