// Runs in the player page: writes down what its picture shows, as any program could load it. Characters keep
// their bones and move as they just moved.
import {
  AnimationClip,
  Bone,
  BufferGeometry,
  type Camera,
  Group,
  type InstancedMesh,
  type Material,
  Matrix4,
  Mesh,
  type Object3D,
  QuaternionKeyframeTrack,
  Skeleton,
  SkinnedMesh,
  type WebGLRenderer,
} from 'three'
import { GLTFExporter } from 'three/addons/exporters/GLTFExporter.js'

declare const __rendSet: (que: string, si: boolean) => void

/** Moments of each bone's motion, and seconds between them. */
const MOMENTOS = 12
const CADA = 0.1

interface Dibujada {
  geometry: BufferGeometry
  material: Material
  object: Object3D
}

/** A file has what lies on the floor in parts; the game joins them. */
const enPartes = (o: Object3D): o is Mesh & { partes: readonly Mesh<BufferGeometry, Material>[] } =>
  'isMallaUnida' in o && o.userData.sinColision === true

/** What the renderer draws for a camera, in its order. */
function dibujadas(R: WebGLRenderer, escena: Object3D, camara: Camera): Dibujada[] {
  const lista: Dibujada[] = []
  const dibujar = R.renderBufferDirect
  R.renderBufferDirect = (c, e, geometry, material, object, grupo) => {
    // In first person the player's own body only throws its shadow.
    if (material.colorWrite)
      for (const p of enPartes(object) ? object.partes : [{ geometry, material }])
        lista.push({ geometry: p.geometry, material: p.material, object })
    dibujar.call(R, c, e, geometry, material, object, grupo)
  }
  // A file has the map's pieces as they come, and each character by himself.
  __rendSet('unirMapa', false)
  __rendSet('tropas', false)
  R.render(escena, camara)
  __rendSet('unirMapa', true)
  __rendSet('tropas', true)
  R.renderBufferDirect = dibujar
  return lista
}

const esPiel = (o: Object3D): o is SkinnedMesh => 'isSkinnedMesh' in o
const sonVarias = (o: Object3D): o is InstancedMesh => 'isInstancedMesh' in o

/** Lights that the game draws together, one by one. Their matrices end with their opacity. */
function separar(geometry: BufferGeometry, material: Material, o: InstancedMesh): Mesh[] {
  return Array.from({ length: o.count }, (_, i) => {
    const lugar = new Matrix4()
    o.getMatrixAt(i, lugar)
    const suyo = aspecto(material)
    suyo.opacity *= lugar.elements[15]
    lugar.elements[15] = 1
    const m = new Mesh(forma(geometry), suyo)
    lugar.premultiply(o.matrixWorld).decompose(m.position, m.quaternion, m.scale)
    return m
  })
}

/** Geometry and material without what only the game knows. */
function forma(g: BufferGeometry): BufferGeometry {
  const limpia = new BufferGeometry().setIndex(g.index)
  for (const [nombre, a] of Object.entries(g.attributes))
    if (nombre !== 'atlasRect') limpia.setAttribute(nombre, a)
  limpia.setDrawRange(g.drawRange.start, g.drawRange.count)
  return limpia
}

function aspecto(m: Material): Material {
  const limpio = m.clone()
  limpio.userData = { blending: m.blending, depthWrite: m.depthWrite, side: m.side }
  return limpio
}

/** A copy of a skeleton that stands where the original stands. */
function copiarHuesos({ bones }: Skeleton, en: Group): Bone[] {
  const copias = bones.map(() => new Bone())
  bones.forEach((h, i) => {
    const c = copias[i]
    const padre = bones.indexOf(h.parent as Bone)
    if (padre >= 0) {
      c.position.copy(h.position)
      c.quaternion.copy(h.quaternion)
      c.scale.copy(h.scale)
      copias[padre].add(c)
    } else {
      // Pictures don't need to know where it is.
      h.updateWorldMatrix(true, false)
      h.matrixWorld.decompose(c.position, c.quaternion, c.scale)
      en.add(c)
    }
  })
  return copias
}

const dormir = (s: number) => new Promise(si => setTimeout(si, s * 1000))

/** A binary file in base 64. */
export async function exportar(): Promise<string> {
  const { R, cam, escena } = window.__qvr
  const todo = new Group()
  const esqueletos = new Map<Skeleton, Bone[]>()
  const materiales = new Map<Material, Material>()
  for (const { geometry, material, object } of dibujadas(R, escena, cam)) {
    if (sonVarias(object)) {
      todo.add(...separar(geometry, material, object))
      continue
    }
    let m = materiales.get(material)
    if (!m) materiales.set(material, (m = aspecto(material)))
    let malla: Mesh
    if (esPiel(object)) {
      const piel = new SkinnedMesh(forma(geometry), m)
      let huesos = esqueletos.get(object.skeleton)
      if (!huesos) esqueletos.set(object.skeleton, (huesos = copiarHuesos(object.skeleton, todo)))
      piel.bind(new Skeleton(huesos, object.skeleton.boneInverses), object.bindMatrix)
      malla = piel
    } else {
      malla = new Mesh(forma(geometry), m)
      object.matrixWorld.decompose(malla.position, malla.quaternion, malla.scale)
    }
    todo.add(malla)
  }

  const tiempos = Array.from({ length: MOMENTOS }, (_, i) => i * CADA)
  const giros = new Map<Bone, number[]>()
  for (let i = 0; i < MOMENTOS; i++) {
    for (const [original, copias] of esqueletos)
      copias.forEach((c, k) => {
        if (!(c.parent instanceof Bone)) return
        const suyos = giros.get(c) ?? []
        suyos.push(...original.bones[k].quaternion.toArray())
        giros.set(c, suyos)
      })
    await dormir(CADA)
  }
  const pistas = [...giros].map(([h, v]) => new QuaternionKeyframeTrack(`${h.uuid}.quaternion`, tiempos, v))
  const camara = cam.clone()
  camara.clear()
  cam.matrixWorld.decompose(camara.position, camara.quaternion, camara.scale)
  todo.add(camara)

  const glb = await new GLTFExporter().parseAsync(todo, {
    binary: true,
    animations: [new AnimationClip('mover', -1, pistas)],
  })
  if (!(glb instanceof ArrayBuffer)) throw new Error('no binary file')
  let texto = ''
  for (let i = 0; i < glb.byteLength; i += 8192)
    texto += String.fromCharCode(...new Uint8Array(glb, i, Math.min(8192, glb.byteLength - i)))
  return btoa(texto)
}
