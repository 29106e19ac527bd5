// Materials of the models that the player loads itself, without a page that has its own.
import {
  AdditiveBlending,
  type Blending,
  type Material,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  NearestFilter,
  NormalBlending,
  type Object3D,
  SkinnedMesh,
  SubtractiveBlending,
} from 'three'

const MEZCLA: Record<string, Blending> = {
  '0': NormalBlending,
  '1': AdditiveBlending,
  '2': SubtractiveBlending,
  '3': AdditiveBlending,
}

/** The ending `_t` and a digit makes a material half-transparent. */
function transparencia(m: Material): void {
  const digito = /_t(\d)$/.exec(m.name)?.[1]
  if (digito === undefined) return
  m.transparent = true
  m.depthWrite = false
  m.alphaTest = digito === '0' ? 0.02 : 0.5
  m.forceSinglePass = true
  m.blending = MEZCLA[digito] ?? m.blending
  // Without it the renderer doesn't subtract.
  m.premultipliedAlpha = m.blending === SubtractiveBlending
}

function preparar(m: Material, colores: boolean): Material {
  if (!(m instanceof MeshStandardMaterial || m instanceof MeshBasicMaterial)) return m
  if (m.map) {
    m.map.magFilter = NearestFilter
    m.map.minFilter = NearestFilter
    m.map.generateMipmaps = false
  }
  transparencia(m)
  if (!colores) return m
  const {
    name,
    map,
    alphaTest,
    side,
    transparent,
    depthWrite,
    blending,
    premultipliedAlpha,
    forceSinglePass,
  } = m
  const plano = new MeshBasicMaterial({
    ...{ name, map, alphaTest, side, transparent, depthWrite, blending, premultipliedAlpha, forceSinglePass },
    // Light is baked at half its strength.
    color: m.color.clone().multiplyScalar(2),
    vertexColors: true,
  })
  m.dispose()
  return plano
}

export function prepararMateriales(raiz: Object3D): void {
  raiz.traverse(o => {
    if (!(o instanceof Mesh)) return
    o.frustumCulled = !(o instanceof SkinnedMesh)
    const colores = o.geometry.hasAttribute('color')
    const m: Material | Material[] = o.material
    o.material = Array.isArray(m) ? m.map(x => preparar(x, colores)) : preparar(m, colores)
  })
}
