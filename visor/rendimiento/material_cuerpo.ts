// The material with which a merged body is drawn: in every pass the same as its members', but for the atlas.
import { Color, Material, MeshBasicMaterial, type Texture } from 'three'
import { ordenarComo } from './orden'
import { parcheAtlas } from './parche_atlas'
import { parcheTinte } from './parche_huesos'
import { mapaDe } from './textura'

/** Each material has its own of these; `_alphaTest` is set through its accessor, which knows the shader. */
const PROPIAS = new Set([
  'isMaterial',
  'uuid',
  'name',
  'type',
  'version',
  'userData',
  '_listeners',
  'map',
  'defines',
  '_alphaTest',
  'onBeforeCompile',
  'customProgramCacheKey',
])

/** Properties of each class of material, from the first one seen. */
const porClase = new Map<unknown, string[]>()

function propiedades(m: Material): string[] {
  let p = porClase.get(m.constructor)
  if (!p) porClase.set(m.constructor, (p = Object.keys(m).filter(k => !PROPIAS.has(k))))
  return p
}

interface Comparable {
  equals(o: unknown): boolean
  copy(o: unknown): unknown
}
const comparable = (v: unknown): v is Comparable =>
  typeof v === 'object' && v !== null && 'equals' in v && 'copy' in v && typeof v.equals === 'function'

const iguales = (a: unknown, b: unknown): boolean =>
  Object.is(a, b) || a === b || (comparable(a) && comparable(b) && a.equals(b))

function mismosDefines(a: Material, b: Material): boolean {
  if (a.defines === b.defines) return true
  if (!a.defines || !b.defines) return false
  const claves = Object.keys(a.defines)
  if (claves.length !== Object.keys(b.defines).length) return false
  for (const k of claves) if (a.defines[k] !== b.defines[k]) return false
  return true
}

/**
 * What all classes have in common. It runs for every part of every character in every frame, and reading by
 * name takes ten times as long.
 */
const mismaBase = (a: Material, b: Material): boolean =>
  a.visible === b.visible &&
  a.transparent === b.transparent &&
  a.opacity === b.opacity &&
  a.alphaTest === b.alphaTest &&
  a.alphaHash === b.alphaHash &&
  a.alphaToCoverage === b.alphaToCoverage &&
  a.premultipliedAlpha === b.premultipliedAlpha &&
  a.side === b.side &&
  a.shadowSide === b.shadowSide &&
  a.vertexColors === b.vertexColors &&
  a.colorWrite === b.colorWrite &&
  a.toneMapped === b.toneMapped &&
  a.dithering === b.dithering &&
  a.precision === b.precision &&
  a.forceSinglePass === b.forceSinglePass &&
  a.allowOverride === b.allowOverride &&
  a.blending === b.blending &&
  a.blendSrc === b.blendSrc &&
  a.blendDst === b.blendDst &&
  a.blendEquation === b.blendEquation &&
  a.blendSrcAlpha === b.blendSrcAlpha &&
  a.blendDstAlpha === b.blendDstAlpha &&
  a.blendEquationAlpha === b.blendEquationAlpha &&
  a.blendAlpha === b.blendAlpha &&
  a.blendColor.equals(b.blendColor) &&
  a.depthFunc === b.depthFunc &&
  a.depthTest === b.depthTest &&
  a.depthWrite === b.depthWrite &&
  a.polygonOffset === b.polygonOffset &&
  a.polygonOffsetFactor === b.polygonOffsetFactor &&
  a.polygonOffsetUnits === b.polygonOffsetUnits &&
  a.stencilWrite === b.stencilWrite &&
  a.stencilWriteMask === b.stencilWriteMask &&
  a.stencilFunc === b.stencilFunc &&
  a.stencilRef === b.stencilRef &&
  a.stencilFuncMask === b.stencilFuncMask &&
  a.stencilFail === b.stencilFail &&
  a.stencilZFail === b.stencilZFail &&
  a.stencilZPass === b.stencilZPass &&
  a.clippingPlanes === b.clippingPlanes &&
  a.clipIntersection === b.clipIntersection &&
  a.clipShadows === b.clipShadows

const BASE = new Set(Object.keys(new Material()))
/** What each class adds. */
const propiasDeClase = new Map<unknown, string[]>()

function adicionales(m: Material): string[] {
  let p = propiasDeClase.get(m.constructor)
  if (!p) propiasDeClase.set(m.constructor, (p = propiedades(m).filter(k => !BASE.has(k))))
  return p
}

/** What the console's materials add, but for the colour. */
const mismaBasica = (a: MeshBasicMaterial, b: MeshBasicMaterial): boolean =>
  a.fog === b.fog &&
  a.wireframe === b.wireframe &&
  a.wireframeLinewidth === b.wireframeLinewidth &&
  a.wireframeLinecap === b.wireframeLinecap &&
  a.wireframeLinejoin === b.wireframeLinejoin &&
  a.alphaMap === b.alphaMap &&
  a.lightMap === b.lightMap &&
  a.lightMapIntensity === b.lightMapIntensity &&
  a.aoMap === b.aoMap &&
  a.aoMapIntensity === b.aoMapIntensity &&
  a.specularMap === b.specularMap &&
  a.envMap === b.envMap &&
  a.envMapRotation.equals(b.envMapRotation) &&
  a.combine === b.combine &&
  a.reflectivity === b.reflectivity &&
  a.refractionRatio === b.refractionRatio

/** Looks alike, but for picture and patches, and for the colour if that doesn't matter. */
function mismoAspecto(a: Material, b: Material, conColor = true): boolean {
  if (!mismaBase(a, b)) return false
  if (a instanceof MeshBasicMaterial && b instanceof MeshBasicMaterial)
    // All materials of a character in the stage's light have one colour.
    return (!conColor || a.color === b.color || a.color.equals(b.color)) && mismaBasica(a, b)
  for (const k of adicionales(a))
    if ((conColor || k !== 'color') && !iguales(Reflect.get(a, k), Reflect.get(b, k))) return false
  return true
}

export const colorDe = (m: Material): Color | null =>
  'color' in m && m.color instanceof Color ? m.color : null

/** Takes over what the game changes on a whole character from one frame to the next. */
export function copiarHoy(de: Material, a: Material): void {
  a.opacity = de.opacity
  a.colorWrite = de.colorWrite
  a.depthWrite = de.depthWrite
  const color = colorDe(de)
  if (color) colorDe(a)?.copy(color)
}

/** Both draw alike, whatever picture they show. */
export const mismoMaterial = (a: Material, b: Material): boolean =>
  a === b ||
  (a.constructor === b.constructor &&
    a.onBeforeCompile === b.onBeforeCompile &&
    a.customProgramCacheKey === b.customProgramCacheKey &&
    mismoAspecto(a, b) &&
    mismosDefines(a, b))

function copiarMaterial(de: Material, a: Material): void {
  if (mismoAspecto(de, a)) return
  for (const k of propiedades(de)) {
    const v: unknown = Reflect.get(de, k)
    const suyo: unknown = Reflect.get(a, k)
    if (iguales(v, suyo)) continue
    if (comparable(v) && comparable(suyo)) suyo.copy(v)
    else Reflect.set(a, k, v)
  }
  if (a.alphaTest !== de.alphaTest) a.alphaTest = de.alphaTest
}

interface Copia {
  m: Material
  compilar: Material['onBeforeCompile']
  clave: Material['customProgramCacheKey']
  version: number
}

/** What a merged body shows in place of `fuente`. */
function copiaDe(fuente: Material, atlas: Texture): Copia {
  const m = fuente.clone()
  if ('map' in m) m.map = atlas
  m.name = `unido_${fuente.name || fuente.id}`
  m.onBeforeCompile = fuente.onBeforeCompile
  m.customProgramCacheKey = fuente.customProgramCacheKey
  parcheAtlas(m)
  parcheTinte(m)
  return {
    m,
    compilar: fuente.onBeforeCompile,
    clave: fuente.customProgramCacheKey,
    version: fuente.version,
  }
}

/** The look of a crowd: one material for all, but each has a colour of his own. */
export class Traje {
  /** When somebody wore it last, in pictures. */
  visto = 0
  private copia: Copia | null = null

  constructor(private readonly atlas: Texture) {}

  get material(): Material | null {
    return this.copia?.m ?? null
  }

  /** From now on it is this one's look. */
  tomar(de: Material): void {
    this.dispose()
    this.copia = copiaDe(de, this.atlas)
    copiarMaterial(de, this.copia.m)
    ordenarComo(this.copia.m, de)
    colorDe(this.copia.m)?.set('white')
  }

  es(m: Material): boolean {
    const { copia: c } = this
    return (
      c !== null &&
      c.m.constructor === m.constructor &&
      c.compilar === m.onBeforeCompile &&
      c.clave === m.customProgramCacheKey &&
      mismoAspecto(m, c.m, false) &&
      mismosDefines(m, c.m)
    )
  }

  /** The same for what the game changes from one frame to the next. */
  esHoy(m: Material): boolean {
    const { material } = this
    return (
      material !== null &&
      m.opacity === material.opacity &&
      m.colorWrite === material.colorWrite &&
      m.depthWrite === material.depthWrite
    )
  }

  dispose(): void {
    this.copia?.m.dispose()
    this.copia = null
  }
}

/** Merged materials of one body, by the material of the member that they stand for. */
export class MaterialesCuerpo {
  private readonly copias = new Map<Material, Copia>()
  /** The texture whose filters the atlas has, as it was sent last. */
  private seguida: Texture | null = null
  private version = -1

  constructor(private readonly atlas: Texture) {}

  private hacer(fuente: Material): Copia {
    this.soltar(fuente)
    const copia = copiaDe(fuente, this.atlas)
    this.copias.set(fuente, copia)
    fuente.addEventListener('dispose', this.alSoltar)
    return copia
  }

  private readonly alSoltar = ({ target }: { target: Material }): void => this.soltar(target)

  private soltar(fuente: Material): void {
    fuente.removeEventListener('dispose', this.alSoltar)
    this.copias.get(fuente)?.m.dispose()
    this.copias.delete(fuente)
  }

  dispose(): void {
    for (const fuente of [...this.copias.keys()]) this.soltar(fuente)
  }

  /** The merged form of `fuente` as it is now. */
  para(fuente: Material): Material {
    let c = this.copias.get(fuente)
    if (c?.compilar !== fuente.onBeforeCompile || c.clave !== fuente.customProgramCacheKey)
      c = this.hacer(fuente)
    copiarMaterial(fuente, c.m)
    if (c.version !== fuente.version) {
      c.version = fuente.version
      c.m.needsUpdate = true
    }
    ordenarComo(c.m, fuente)
    this.seguirFiltro(fuente)
    return c.m
  }

  /** The atlas is shown as sharp or smooth as the texture that it replaces. */
  seguirFiltro(fuente: Material): void {
    const { atlas } = this
    const t = mapaDe(fuente)
    // A change of its filters only counts once it is sent again.
    if (!t || (t === this.seguida && t.version === this.version)) return
    this.seguida = t
    this.version = t.version
    if (
      atlas.magFilter === t.magFilter &&
      atlas.minFilter === t.minFilter &&
      atlas.anisotropy === t.anisotropy
    )
      return
    atlas.magFilter = t.magFilter
    atlas.minFilter = t.minFilter
    atlas.anisotropy = t.anisotropy
    atlas.needsUpdate = true
  }
}
