// How props are drawn: textured quads and sprites in the console's colours, where 128 leaves a texture as it
// is, with its four ways of blending.
import {
  AdditiveBlending,
  type Blending,
  BufferAttribute,
  BufferGeometry,
  DoubleSide,
  DynamicDrawUsage,
  FrontSide,
  InstancedMesh,
  Line,
  type Material,
  Mesh,
  MeshBasicMaterial,
  NormalBlending,
  type Object3D,
  Sprite,
  SpriteMaterial,
  SRGBColorSpace,
  SubtractiveBlending,
  type Texture,
} from 'three'
import { hex4, strcode } from '../comun/hash'
import { MM } from '../comun/unidades'
import type { InfoLampara } from './tipos'

/** B/2 + F/2, B + F, B − F, B + F/4. Any other number is the first. */
export const MODO = { mitad: 0, suma: 1, resta: 2, cuarto: 3 } as const

/** 0..255 each, 128 = 1. */
export type ColorConsola = readonly [r: number, g: number, b: number]
export const PLENO: ColorConsola = [128, 128, 128]

/** Order of drawing: lamps and panes, other quads, sprites, what lies over the whole picture. */
export const ORDEN = { lampara: 4, quads: 5, sprite: 6, pantalla: 998 } as const

const MEZCLA: Record<number, Blending | undefined> = {
  [MODO.suma]: AdditiveBlending,
  [MODO.resta]: SubtractiveBlending,
  [MODO.cuarto]: AdditiveBlending,
}
const mezclaDe = (modo: number): Blending => MEZCLA[modo] ?? NormalBlending
/** For a new material. Without the second value the renderer doesn't subtract. */
export const mezclar = (modo: number): { blending: Blending; premultipliedAlpha: boolean } => ({
  blending: mezclaDe(modo),
  premultipliedAlpha: modo === MODO.resta,
})

type Coloreable = MeshBasicMaterial | SpriteMaterial

/** Without a mode the one stays that the material had. */
export function ponerColor(m: Coloreable, c: ColorConsola, modo?: number): void {
  const cual = modo ?? Number(m.userData.modo ?? 0)
  m.userData.modo = cual
  const k = 1 / (cual === MODO.cuarto ? 512 : 128)
  m.color.setRGB(c[0] * k, c[1] * k, c[2] * k, SRGBColorSpace)
}

export interface OpcionesMaterial {
  /** Drawn from the front only. */
  unaCara?: boolean
  /** Pulled towards the eye, over the floor or wall that it lies on. */
  subir?: number
}

/** What `soltar` may free with the object that shows it. */
const propia = <T extends Material>(m: T): T => {
  m.userData.propio = true
  return m
}

export function materialDeConsola(
  map: Texture | null,
  modo = 0,
  color: ColorConsola = PLENO,
  { unaCara = false, subir = 0 }: OpcionesMaterial = {},
): MeshBasicMaterial {
  const mitad = MEZCLA[modo] === undefined
  const m = new MeshBasicMaterial({
    map,
    transparent: true,
    depthWrite: false,
    fog: false,
    side: unaCara ? FrontSide : DoubleSide,
    forceSinglePass: true,
    ...mezclar(modo),
    opacity: mitad ? 0.5 : 1,
    alphaTest: mitad ? 0.02 : 0,
  })
  if (subir > 0)
    Object.assign(m, { polygonOffset: true, polygonOffsetFactor: -2, polygonOffsetUnits: -subir })
  ponerColor(m, color, modo)
  return propia(m)
}

/** Made by the engine, and nothing that anybody bumps into. */
export function marcarPropio(o: Object3D): void {
  o.userData.propio = true
  o.userData.sinColision = true
}

/** A picture that faces the camera; its size in mm. */
export function sprite(
  map: Texture | null,
  modo: number,
  color: ColorConsola,
  ancho: number,
  alto: number,
): Sprite {
  const m = new SpriteMaterial({
    map,
    transparent: true,
    depthWrite: false,
    fog: false,
    ...mezclar(modo),
    opacity: MEZCLA[modo] === undefined ? 0.5 : 1,
  })
  ponerColor(m, color, modo)
  const s = new Sprite(propia(m))
  s.scale.set(ancho * MM, alto * MM, 1)
  s.renderOrder = ORDEN.sprite
  s.raycast = () => {}
  marcarPropio(s)
  return s
}

/** Texture places of one quad's corners: top left, top right, bottom left, bottom right. */
export type UV8 = readonly [number, number, number, number, number, number, number, number]
const ENTERA: UV8 = [0, 1, 1, 1, 0, 0, 1, 0]

/** Loose quads in one mesh. Whoever made it writes their corners into `pos` and then calls `mover`. */
export class Quads extends Mesh<BufferGeometry, MeshBasicMaterial> {
  /** Twelve numbers a quad, metres. */
  readonly pos: Float32Array

  constructor(
    readonly n: number,
    material: MeshBasicMaterial,
    uvDe?: (i: number) => UV8,
  ) {
    const g = new BufferGeometry()
    const pos = new Float32Array(n * 12)
    const uv = new Float32Array(n * 8)
    const indice = new Uint16Array(n * 6)
    for (let i = 0; i < n; i++) {
      const b = i * 4
      uv.set(uvDe?.(i) ?? ENTERA, i * 8)
      indice.set([b, b + 2, b + 1, b + 1, b + 2, b + 3], i * 6)
    }
    g.setAttribute('position', new BufferAttribute(pos, 3).setUsage(DynamicDrawUsage))
    g.setAttribute('uv', new BufferAttribute(uv, 2))
    g.setIndex(new BufferAttribute(indice, 1))
    super(g, material)
    this.pos = pos
    // Its extent changes all the time.
    this.frustumCulled = false
    this.renderOrder = ORDEN.quads
    marcarPropio(this)
  }

  /** Lays quad `i` flat before the mesh, its edges in mm. */
  tender(i: number, x0: number, x1: number, y0: number, y1: number): void {
    const { pos } = this
    for (let k = 0; k < 4; k++) {
      const en = i * 12 + k * 3
      pos[en] = (k & 1 ? x1 : x0) * MM
      pos[en + 1] = (k < 2 ? y1 : y0) * MM
      pos[en + 2] = 0
    }
  }

  /** The corners have changed. */
  mover(): void {
    this.geometry.attributes.position.needsUpdate = true
  }

  ponerUV(i: number, uv: UV8): void {
    const a = this.geometry.attributes.uv
    a.array.set(uv, i * 8)
    a.needsUpdate = true
  }
}

export const mallaQuads = (n: number, material: MeshBasicMaterial, uvDe?: (i: number) => UV8): Quads =>
  new Quads(n, material, uvDe)

/** A rectangle of pixels, both ends included, row 0 at the top. */
export function uvRect(w: number, h: number, l: number, t: number, r: number, b: number): UV8 {
  const [x0, x1, y0, y1] = [l / w, (r + 1) / w, 1 - t / h, 1 - (b + 1) / h]
  return [x0, y0, x1, y0, x0, y1, x1, y1]
}

/** Shows one picture of a grid of them, counted from the top left, row by row. */
export function ponerCuadro(t: Texture, k: number, columnas: number, filas: number): void {
  t.repeat.set(1 / columnas, 1 / filas)
  t.offset.set((k % columnas) / columnas, 1 - (Math.floor(k / columnas) + 1) / filas)
}

/** Draws quads between where their corners were a tick ago and where they are, both in mm. */
export function entreTicks(q: Quads, antes: Float32Array, ahora: Float32Array, fraccion: number): void {
  for (let i = 0; i < ahora.length; i++) q.pos[i] = (antes[i] + (ahora[i] - antes[i]) * fraccion) * MM
  q.mover()
}

/** A lamp's texture blends only where most of its texels carry the mark for it. */
export function materialLampara(
  m: MeshBasicMaterial,
  { stp, semi }: Pick<InfoLampara, 'stp' | 'semi'>,
  pide: boolean,
  rgb: ColorConsola,
): void {
  const mezcla = pide && stp >= 0.5
  const modo = mezcla ? semi : 0
  ponerColor(m, rgb, modo)
  const como = mezclar(modo)
  const opacity = mezcla && como.blending === NormalBlending ? 0.5 : 1
  if (m.blending === como.blending && m.opacity === opacity) return
  Object.assign(m, como)
  m.opacity = opacity
  m.needsUpdate = true
}

/** The id of a model's texture, from the name of its source picture; null for other names. */
export function hashTextura(nombre: string): string | null {
  const base = /([^/\\]*)\.pcx$/i.exec(nombre)?.[1]
  if (base === undefined) return null
  return /^[0-9a-f]{4}$/.test(base) ? base : hex4(strcode(base))
}

const esDibujo = (o: Object3D): o is Mesh | Line | Sprite =>
  o instanceof Mesh || o instanceof Line || o instanceof Sprite

/** Takes an object out of the scene and frees what the engine made of it. Models belong to their cache. */
export function soltar(o: Object3D): void {
  o.removeFromParent()
  o.traverse(m => {
    if (!esDibujo(m) || !m.userData.propio) return
    // All sprites share one shape.
    if (!(m instanceof Sprite)) m.geometry.dispose()
    if (m instanceof InstancedMesh) m.dispose()
    for (const mat of [m.material].flat()) if (mat.userData.propio) soltarMaterial(mat)
  })
}

function soltarMaterial(m: Material): void {
  const map = m instanceof MeshBasicMaterial || m instanceof SpriteMaterial ? m.map : null
  if (map?.userData.copia) map.dispose()
  m.dispose()
}
