// What shows of a searchlight: its patch of light on the ground, the shadow that it draws out of the player, the
// light on him, and, when somebody asks for it, its beam in the air.
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  ConeGeometry,
  DoubleSide,
  DynamicDrawUsage,
  Mesh,
  MeshBasicMaterial,
  NearestFilter,
  SRGBColorSpace,
  SubtractiveBlending,
  type Texture,
  TextureLoader,
  Vector3,
} from 'three'
import { registrarError } from '../comun/registro'
import { ANG, limitar, MM } from '../comun/unidades'
import { and12, eulerDe, ratan2, rotYXZ } from './angulos'
import { propio } from './efectos'
import type { Reflector } from './reflector'
import type { Sensores } from './sensores'

/** Vertices of a side of the patch. */
const N = 7
/** Its colour, where 128 is full; it is added at a quarter of its strength. */
const MANCHA = [56, 71, 47] as const
const PLENO = 128
const CUARTO = 4
/** Pulled towards the eye: it lies in the very plane of the ground. */
const SOBRE_EL_PISO = { polygonOffset: true, polygonOffsetFactor: -2, polygonOffsetUnits: -8 } as const
/** Texture coordinates run from the rim to the middle and back: the picture is a quarter of the light. */
const plegar = (k: number): number => {
  const v = 2 * Math.trunc((255 * k) / (N - 1))
  return (v > 255 ? 511 - v : v) / 256
}

const texturas = new Map<string, Texture>()

/** A picture of the HUD folder, loaded once for the page; its first row is at v = 0. */
export function texturaLuz(archivo: string): Texture | null {
  if (typeof document === 'undefined') return null
  let t = texturas.get(archivo)
  if (!t) {
    const url = `assets/hud/${archivo}`
    t = new TextureLoader().load(url, undefined, undefined, () => {
      texturas.delete(archivo)
      registrarError('sensores', `no cargó ${url}`)
    })
    texturas.set(archivo, t)
    t.colorSpace = SRGBColorSpace
    t.flipY = false
    t.magFilter = NearestFilter
  }
  return t
}

export function mallaLuz(tex: Texture | null): Mesh<BufferGeometry, MeshBasicMaterial> {
  const g = new BufferGeometry()
  const uv = new Float32Array(N * N * 2)
  const indice: number[] = []
  for (let f = 0; f < N; f++)
    for (let c = 0; c < N; c++) {
      const a = f * N + c
      uv[a * 2] = plegar(f)
      uv[a * 2 + 1] = plegar(c)
      if (f < N - 1 && c < N - 1) indice.push(a, a + N, a + N + 1, a, a + N + 1, a + 1)
    }
  const pos = new BufferAttribute(new Float32Array(N * N * 3), 3).setUsage(DynamicDrawUsage)
  g.setAttribute('position', pos).setAttribute('uv', new BufferAttribute(uv, 2)).setIndex(indice)
  const material = new MeshBasicMaterial({
    map: tex,
    transparent: true,
    depthWrite: false,
    side: DoubleSide,
    forceSinglePass: true,
    blending: AdditiveBlending,
    fog: false,
    ...SOBRE_EL_PISO,
  })
  const [r, v, b] = MANCHA
  const k = PLENO * CUARTO
  material.color.setRGB(r / k, v / k, b / k, SRGBColorSpace)
  return luz(new Mesh(g, material), 2)
}

function luz<T extends Mesh>(m: T, orden: number): T {
  m.renderOrder = orden
  m.raycast = () => {}
  return propio(m)
}

/** The player's shadow: a square at his feet whose far corner is pulled out. */
export function sombraReflector(tex: Texture | null): Mesh<BufferGeometry, MeshBasicMaterial> {
  const g = new BufferGeometry()
  const pos = new BufferAttribute(new Float32Array(12), 3).setUsage(DynamicDrawUsage)
  g.setAttribute('position', pos)
    .setAttribute('uv', new BufferAttribute(new Float32Array([0, 0, 1, 0, 0, 1, 1, 1]), 2))
    .setIndex([0, 2, 3, 0, 3, 1])
  const material = new MeshBasicMaterial({
    map: tex,
    color: 0x9c9c9c,
    transparent: true,
    // What is taken away from the ground has no opacity of its own.
    premultipliedAlpha: true,
    depthWrite: false,
    side: DoubleSide,
    forceSinglePass: true,
    blending: SubtractiveBlending,
    fog: false,
    ...SOBRE_EL_PISO,
  })
  const m = luz(new Mesh(g, material), 3)
  // It moves with its corners.
  m.frustumCulled = false
  m.visible = false
  return m
}

/** Its tip at the lamp, its base ahead along +z. The haze shows less and less of it towards the ground. */
function formaHaz(): ConeGeometry {
  const g = new ConeGeometry(1, 1, 24, 5, true).rotateX(-Math.PI / 2)
  const { position: pos } = g.attributes
  const brillo = new Float32Array(pos.count * 3)
  for (let i = 0; i < pos.count; i++) brillo.fill((0.5 - pos.getZ(i)) ** 2, i * 3, i * 3 + 3)
  g.computeBoundingSphere()
  return g.setAttribute('color', new BufferAttribute(brillo, 3))
}

function haz(): Mesh<ConeGeometry, MeshBasicMaterial> {
  const material = new MeshBasicMaterial({
    color: 0xfff6d0,
    vertexColors: true,
    transparent: true,
    depthWrite: false,
    side: DoubleSide,
    forceSinglePass: true,
    blending: AdditiveBlending,
    fog: false,
  })
  const m = luz(new Mesh(formaHaz(), material), 4)
  m.visible = false
  return m
}

export function vestir(S: Sensores, s: Reflector): void {
  s.conoObj = haz()
  s.manchaObj = mallaLuz(S.texReflector())
  s.sombraObj = sombraReflector(S.texSombra())
  s.obj?.add(s.conoObj, s.manchaObj, s.sombraObj)
}

export function soltar({ conoObj, manchaObj, sombraObj }: Reflector): void {
  for (const m of [conoObj, manchaObj, sombraObj]) {
    m?.geometry.dispose()
    if (m?.material instanceof MeshBasicMaterial) m.material.dispose()
  }
}

const ojo = new Vector3()

export function dibujar(S: Sensores, s: Reflector): void {
  if (s.manchaObj) {
    ponerMallaLuz(s.manchaObj, s.mov, s.rot, s.altura, s.cono)
    const desde = S.ojo(ojo)
    // From below one would see it through the ground.
    s.manchaObj.visible = !desde || desde.y > s.altura * MM
    S.sombraOrvek(s)
  }
  S.luzOrvek(s)
  if (s.conoObj) dibujarHaz(S, s, s.conoObj)
}

// ---------------------------------------------------------------- the patch

/** Never quite zero: a ray along the ground would end nowhere. */
const cosSano = (a: number): number => {
  const c = Math.cos(a * ANG)
  return Math.abs(c) < 1 / 4096 ? 1 / 4096 : c
}
const tangente = (a: number): number => Math.sin(a * ANG) / cosSano(a)

const eje = new Vector3()

/** For which slope, height and width of its light a patch was last worked out. */
const abanicos = new WeakMap<Mesh, Vector3>()
const ahora = new Vector3()

/** Where a fan of 7 × 7 rays about the light's axis meets the ground. */
export function ponerMallaLuz(m: Mesh, mov: Vector3, rot: Vector3, altura: number, cono: number): void {
  rotYXZ(rot, eje.set(0, 0, 4096))
  const rumbo = ratan2(eje.x, eje.z)
  const c0 = ratan2(eje.y, Math.round(Math.hypot(eje.x, eje.z))) + 1024
  const b0 = (mov.y - altura) * MM
  const inc = Math.trunc(cono / (N - 1))
  m.position.set(mov.x, altura, mov.z).multiplyScalar(MM)
  m.rotation.y = rumbo * ANG

  const antes = abanicos.get(m)
  if (antes?.equals(ahora.set(c0, b0, inc))) return
  if (antes) antes.copy(ahora)
  else abanicos.set(m, ahora.clone())
  const { position: pos } = m.geometry.attributes
  const medio = (N - 1) / 2
  for (let f = 0; f < N; f++) {
    const af = c0 + (f - medio) * inc
    const z = b0 * tangente(af)
    const lado = b0 / cosSano(af)
    for (let c = 0; c < N; c++) pos.setXYZ(f * N + c, lado * tangente((c - medio) * inc), 0, z)
  }
  pos.needsUpdate = true
  m.geometry.computeBoundingSphere()
}

// ---------------------------------------------------------------- the player in it

/** Strength of his shadow, where 128 is black. */
const SOMBRA = 78
/** Half the side of the square at his feet, and how much higher than the ground it lies, mm. */
const PIE = 200
const SUBE = 10

const cabeza = new Vector3()

/** Full within a quarter of the light from its middle, gone at its rim. */
function fuerzaSombra({ f2A8, cono }: Reflector): number {
  const k = (cono / 2 - f2A8) / (cono / 4)
  return Math.round(SOMBRA * Math.min(1, Math.max(0, k)))
}

export function sombraOrvek(S: Sensores, s: Reflector): void {
  const { sombraObj: m, mov, altura, cono } = s
  if (!m || !(m.material instanceof MeshBasicMaterial)) return
  const { sn } = S
  const fuerza = sn.visible && s.enLuz ? fuerzaSombra(s) : 0
  m.visible = fuerza > 0
  if (!m.visible) return
  const alto = sn.cabeza.y - altura
  const h = alto < 300 ? 10 : alto > 1000 ? alto + 300 : alto
  const dx = sn.cabeza.x - mov.x
  const dz = sn.cabeza.z - mov.z
  const t = ratan2(sn.cabeza.y - mov.y, Math.round(Math.hypot(dx, dz))) + 1024
  let largo = h * ((t & 2047) === 1024 ? Math.sin(t * ANG) : Math.tan(t * ANG))
  const q = S.localDe(s, cabeza.copy(sn.cabeza))
  const a2 = and12(ratan2(Math.round(Math.hypot(q.x, q.y)), Math.round(q.z)))
  if (a2 > cono / 2) {
    // His head is out of the light: the shadow ends at its rim.
    const cerca = Math.tan(s.f2A8 * ANG)
    const divisor = Math.tan(a2 * ANG) - cerca
    largo = divisor === 0 ? 0 : (largo * (Math.tan((cono / 2) * ANG) - cerca)) / divisor
  }
  const e = (-PIE - largo) * MM
  const p = PIE * MM
  const { position: pos } = m.geometry.attributes
  pos.setXYZ(0, e, 0, e)
  pos.setXYZ(1, p, 0, -p)
  pos.setXYZ(2, -p, 0, p)
  pos.setXYZ(3, p, 0, p)
  pos.needsUpdate = true
  m.position.set(sn.mov.x, altura + SUBE, sn.mov.z).multiplyScalar(MM)
  m.rotation.y = and12(ratan2(dx, dz) + 1536) * ANG
  const k = fuerza / PLENO
  m.material.color.setRGB(k, k, k, SRGBColorSpace)
}

/** The lamp on people stands this far before him, and reaches so far about itself; mm. */
const ANTE = 512
const LUZ = { r: 1024, e: 2000 } as const
const giro = new Vector3()
const ante = new Vector3()

export function luzOrvek(S: Sensores, s: Reflector): void {
  const { sn } = S
  if (!sn.visible || !s.enLuz) {
    s.luzTmp = null
    return
  }
  const dx = sn.mov.x - s.mov.x
  const dz = sn.mov.z - s.mov.z
  const baja = ratan2(sn.mov.y - s.mov.y, Math.floor(Math.hypot(dx, dz))) + 1024
  rotYXZ(giro.set(baja, s.rot.y, 0), ante.set(0, 0, -ANTE)).add(sn.mov)
  s.luzTmp ??= { p: new Vector3(), ...LUZ }
  s.luzTmp.p.copy(ante)
}

// ---------------------------------------------------------------- the beam

/** mm: at most, along the horizon, and how far below what it lights it ends. */
const LARGO = { max: 40000, llano: 20000, hondo: 1100 } as const
const OPACO = { calma: 0.26, alerta: 0.4 } as const
/** Whose eye is nearer to it than this sees through it; from the second on it shows whole; m. */
const CERCA = [3, 15] as const
/** A lamp stands at most this high over what carries it; it looks for that so far about, m. */
const TECHO = 4

function dibujarHaz(S: Sensores, s: Reflector, m: Mesh): void {
  m.visible = S.conHaz || s.haz
  if (!m.visible || !(m.material instanceof MeshBasicMaterial)) return
  if (s.apex === undefined) {
    const p = S.ctx.techoCerca?.(s.mov.x * MM, s.mov.z * MM, TECHO, s.mov.y * MM) ?? null
    s.apex = p && s.mov.y * MM - p.y < TECHO ? p : null
  }
  const desde = s.apex ? punta.copy(s.apex) : punta.copy(s.mov).multiplyScalar(MM)
  rotYXZ(s.rot, eje.set(0, 0, 1))
  const baja = -eje.y
  const alto = desde.y / MM - s.altura + LARGO.hondo
  const largo = (baja > 0.05 ? Math.min(LARGO.max, alto / baja) : LARGO.llano) * MM
  const abre = Math.tan((s.cono / 2) * ANG)
  const k = lejania(S, desde, largo, abre)
  m.visible = k > 0
  m.material.opacity = k * (s.m1 === 1 ? OPACO.alerta : OPACO.calma)
  m.scale.set(abre * largo, abre * largo, largo)
  // Its own sphere is that of a cone as wide as it is long.
  if (m.geometry.boundingSphere) m.geometry.boundingSphere.radius = Math.hypot(0.5, abre)
  m.position.copy(desde).addScaledVector(eje, largo / 2)
  m.rotation.copy(eulerDe(s.rot))
}

const punta = new Vector3()

/** 0 in the beam and beside it, 1 from afar. */
function lejania(S: Sensores, desde: Vector3, largo: number, abre: number): number {
  const p = S.ojo(ojo)?.sub(desde)
  if (!p) return 1
  const a = limitar(p.dot(eje), 0, largo)
  const d = p.addScaledVector(eje, -a).length() - a * abre
  return limitar((d - CERCA[0]) / (CERCA[1] - CERCA[0]), 0, 1)
}
