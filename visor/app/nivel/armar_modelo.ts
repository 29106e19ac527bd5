// Makes a model's objects from what its file says: the same that the full loader would make of it, at once and without
// a copy of the file's numbers.
import {
  Bone,
  Box3,
  BufferAttribute,
  BufferGeometry,
  ClampToEdgeWrapping,
  DoubleSide,
  Group,
  LinearFilter,
  LinearMipmapLinearFilter,
  LinearMipmapNearestFilter,
  type MagnificationTextureFilter,
  Matrix4,
  Mesh,
  MeshStandardMaterial,
  type MinificationTextureFilter,
  MirroredRepeatWrapping,
  NearestFilter,
  NearestMipmapLinearFilter,
  NearestMipmapNearestFilter,
  Object3D,
  PropertyBinding,
  RepeatWrapping,
  Skeleton,
  SkinnedMesh,
  Sphere,
  SRGBColorSpace,
  Texture,
  type Wrapping,
} from 'three'
import type { MaterialGlb, ModeloGlb, Numeros, ParteGlb, TexturaGlb } from '../../rendimiento'

/**
 * Keys are WebGL's codes, as glTF samplers write them. The two plain filters are valid for
 * shrinking too, so `MIN` takes them over.
 */
const MAG: Record<number, MagnificationTextureFilter> = { 9728: NearestFilter, 9729: LinearFilter }
const MIN: Record<number, MinificationTextureFilter> = {
  ...MAG,
  9984: NearestMipmapNearestFilter,
  9985: LinearMipmapNearestFilter,
  9986: NearestMipmapLinearFilter,
  9987: LinearMipmapLinearFilter,
}
const BORDES: Record<number, Wrapping> = {
  33071: ClampToEdgeWrapping,
  33648: MirroredRepeatWrapping,
  10497: RepeatWrapping,
}

/**
 * A code that the tables don't know, or none, falls back to linear filtering with mipmaps and to
 * repeating.
 */
export function crearTextura(imagen: ImageBitmap, { nombre, filtros: f }: TexturaGlb): Texture {
  const t = new Texture(imagen)
  t.name = nombre
  // glTF counts texture coordinates from the top left, so the image must not be turned over.
  t.flipY = false
  t.colorSpace = SRGBColorSpace
  t.magFilter = MAG[f.mag] ?? LinearFilter
  t.minFilter = MIN[f.min] ?? LinearMipmapLinearFilter
  t.wrapS = BORDES[f.s] ?? RepeatWrapping
  t.wrapT = BORDES[f.t] ?? RepeatWrapping
  // Only the filters that read mipmaps need them: 9987 makes them, 9729 doesn't.
  t.generateMipmaps = t.minFilter !== NearestFilter && t.minFilter !== LinearFilter
  t.needsUpdate = true
  return t
}

/**
 * Gives a view on `bytes`, not a copy, so a write shows in the shared buffer. `en` counts bytes
 * and must be a multiple of the element's size, or the constructor throws; `largo` counts
 * elements. Any other type is read as floats.
 */
function arregloDe(bytes: ArrayBuffer, { tipo, en, largo }: Numeros) {
  if (tipo === 5121) return new Uint8Array(bytes, en, largo)
  if (tipo === 5123) return new Uint16Array(bytes, en, largo)
  if (tipo === 5125) return new Uint32Array(bytes, en, largo)
  return new Float32Array(bytes, en, largo)
}

function geometriaDe(bytes: ArrayBuffer, { atributos, indice, caja }: ParteGlb): BufferGeometry {
  const g = new BufferGeometry()
  for (const a of atributos)
    g.setAttribute(a.nombre, new BufferAttribute(arregloDe(bytes, a), a.porVertice, false))
  g.setIndex(new BufferAttribute(arregloDe(bytes, indice), 1, false))
  const box = new Box3()
  box.min.fromArray(caja)
  box.max.fromArray(caja, 3)
  g.boundingBox = box
  // The bounds come from the box, without a walk over the vertices: a box from 0,0,0 to 2,2,1 has
  // its centre at 1,1,0.5 and a radius of 1.5.
  g.boundingSphere = new Sphere(box.getCenter(new Sphere().center), box.min.distanceTo(box.max) / 2)
  return g
}

/**
 * A blended material leaves the depth buffer alone, so that it doesn't hide what is drawn behind
 * it later.
 */
function materialDe(m: MaterialGlb, map: Texture, vertexColors: boolean): MeshStandardMaterial {
  const material = new MeshStandardMaterial({
    name: m.nombre,
    map,
    vertexColors,
    metalness: m.metal,
    roughness: m.rugoso,
    transparent: m.mezcla,
    depthWrite: !m.mezcla,
    alphaTest: m.corte,
  })
  if (m.doble) material.side = DoubleSide
  return material
}

/** `texturas` are the model's, in the order of its list. */
export function armarModelo(modelo: ModeloGlb, bytes: ArrayBuffer, texturas: readonly Texture[]): Group {
  const usados = new Map<string, number>()
  // The first use of a name keeps it and later ones are numbered: `caja`, `caja_1`, `caja_2`.
  // Names are cleaned first, because animation tracks find their objects by the cleaned name.
  const unico = (nombre: string) => {
    const limpio = PropertyBinding.sanitizeNodeName(nombre)
    const veces = usados.get(limpio)
    usados.set(limpio, veces === undefined ? 0 : veces + 1)
    return veces === undefined ? limpio : `${limpio}_${veces + 1}`
  }
  const materiales = new Map<string, MeshStandardMaterial>()
  // Nodes take their names before any mesh does, so a mesh called like a node gets the number.
  const nombres = modelo.nodos.map(n => unico(n.nombre))

  const objetos = modelo.nodos.map((n, i) => {
    const partes = n.partes.map(p => {
      const geo = geometriaDe(bytes, p)
      const color = geo.hasAttribute('color')
      // Parts share a material unless only one of them has vertex colours: material 3 can become
      // `3 true` and `3 false`.
      const clave = `${p.material} ${color}`
      const suyo = modelo.materiales[p.material]
      const material = materiales.get(clave) ?? materialDe(suyo, texturas[suyo.textura], color)
      materiales.set(clave, material)
      const piel = n.piel >= 0 && geo.hasAttribute('skinIndex') && geo.hasAttribute('skinWeight')
      const malla = piel ? new SkinnedMesh(geo, material) : new Mesh(geo, material)
      // This writes through the view, so the weights in `bytes` change as well.
      if (malla instanceof SkinnedMesh) malla.normalizeSkinWeights()
      malla.name = unico(n.malla)
      return malla
    })
    let o: Object3D
    // A single part stands for its node directly. Several go into a group, a bone carries its
    // parts as a child, and a node with neither is a plain object.
    if (partes.length === 1 && !n.hueso) o = partes[0]
    else {
      const grupo = partes.length > 1 ? new Group().add(...partes) : partes[0]
      o = n.hueso ? new Bone() : (grupo ?? new Object3D())
      if (n.hueso && grupo) o.add(grupo)
    }
    o.userData.name = n.nombre
    o.name = nombres[i]
    if (n.lugar) o.position.fromArray(n.lugar)
    if (n.giro) o.quaternion.set(n.giro[0], n.giro[1], n.giro[2], n.giro[3])
    if (n.escala) o.scale.fromArray(n.escala)
    return o
  })

  const esqueletos = modelo.pieles.map(({ huesos, inversas }) => {
    const numeros = arregloDe(bytes, inversas)
    // Bone k belongs to matrix k, sixteen numbers each, so every joint listed here must be a node
    // marked `hueso`.
    return new Skeleton(
      huesos.flatMap(h => (objetos[h] instanceof Bone ? objetos[h] : [])),
      huesos.map((_, k) => new Matrix4().fromArray(numeros, k * 16)),
    )
  })
  // Handing over an identity matrix keeps `bind` from working out the inverses anew and losing the
  // file's.
  const ligar = new Matrix4()
  // Has to come before the nodes are joined: `traverse` now meets only the node's own parts, and
  // later it would also bind the meshes of nodes below to this skin.
  modelo.nodos.forEach((n, i) => {
    if (n.piel >= 0)
      objetos[i].traverse(m => {
        if (m instanceof SkinnedMesh) m.bind(esqueletos[n.piel], ligar)
      })
  })
  modelo.nodos.forEach((n, i) => {
    for (const h of n.hijos) objetos[i].add(objetos[h])
  })
  // Node 0 is taken as the root; only what hangs from it gets into the result.
  const raiz = new Group().add(objetos[0])
  raiz.updateMatrixWorld()
  return raiz
}
