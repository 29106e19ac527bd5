// Lights a stage from its own light record: its main light is the sun, its ambient colour fills the shade, and the
// lamps nearest to the player are a few real lights that move on as he walks. The light baked into the stage stays
// beneath; these add to it for each pixel.
import {
  AmbientLight,
  type Color,
  type DirectionalLight,
  HemisphereLight,
  Material,
  Mesh,
  MeshLambertMaterial,
  MeshPhongMaterial,
  MeshStandardMaterial,
  NoBlending,
  NormalBlending,
  type Object3D,
  PointLight,
  SkinnedMesh,
  Vector3,
} from 'three'
import type { Luz, LuzNivel } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'

/** Weights of the baked light and of the lights added to it. */
const HORNO = 0.85
const DIRECTA = 0.45

/** Seconds between two choices of lamps. */
const CADA = 0.25
/** Part of the way to its strength that a lamp goes in a second. */
const FUNDIDO = 4
/** Lamps count up to twice their radius and this far from the player, mm. */
const LEJOS = 6000

interface Foco {
  luz: PointLight
  /** Shining, or fading out. */
  meta: boolean
  lampara: Luz | null
  fuerza: number
}

/** A lamp in reach and how much it matters. */
interface Candidata {
  lampara: Luz
  puntos: number
}

const lum = (c: Color) => Math.max(c.r, c.g, c.b, 0.02)
const porPuntos = (a: Candidata, b: Candidata) => b.puntos - a.puntos

/** Sets a light's colour to full brightness and answers how bright it was. */
function repartir(luz: { color: Color }, r: number, g: number, b: number): number {
  luz.color.setRGB(r / 255, g / 255, b / 255)
  const l = lum(luz.color)
  luz.color.multiplyScalar(1 / l)
  return l
}

const parchados = new WeakSet<Material>()
const MARCA = '|luz-moderna1'

/** Weights for a surface, and for what shines itself and is laid over the picture: no light falls on that. */
const PESOS = { superficie: [HORNO, DIRECTA], resplandor: [1, 0] } as const

const fragmentos = ([horno, directa]: readonly [number, number]): readonly (readonly [string, string])[] => [
  [
    '#include <color_fragment>',
    /* glsl */ `
#if defined(USE_COLOR) || defined(USE_COLOR_ALPHA)
  diffuseColor.a *= vColor.a;
#endif
`,
  ],
  [
    '#include <emissivemap_fragment>',
    /* glsl */ `
#include <emissivemap_fragment>
#if defined(USE_COLOR) || defined(USE_COLOR_ALPHA)
  totalEmissiveRadiance += diffuseColor.rgb * vColor.rgb * ${(2 * horno).toFixed(2)};
#endif
`,
  ],
  [
    '#include <lights_fragment_end>',
    /* glsl */ `
#include <lights_fragment_end>
// The baked light has the ambient light in it, also what rough surfaces throw back of it.
reflectedLight.indirectDiffuse = reflectedLight.indirectSpecular = vec3(0.0);
reflectedLight.directDiffuse *= ${directa.toFixed(2)};
reflectedLight.directSpecular *= ${directa.toFixed(2)};
`,
  ],
]

const esIluminado = (m: Material) =>
  m instanceof MeshStandardMaterial || m instanceof MeshLambertMaterial || m instanceof MeshPhongMaterial

/** Its other patches must stand already. */
function parchar(m: Material): void {
  if (parchados.has(m) || !esIluminado(m)) return
  parchados.add(m)
  const previo = m.onBeforeCompile
  const clave = m.customProgramCacheKey
  const propia = clave !== Material.prototype.customProgramCacheKey
  const texto = previo === Material.prototype.onBeforeCompile ? '' : previo.toString()
  // A copy of a patched material brings the patch along.
  if (propia && clave.call(m).includes(MARCA)) return
  const tipo = m.blending === NormalBlending || m.blending === NoBlending ? 'superficie' : 'resplandor'
  m.onBeforeCompile = (s, R) => {
    previo.call(m, s, R)
    for (const [donde, con] of fragmentos(PESOS[tipo]))
      s.fragmentShader = s.fragmentShader.replace(donde, con)
  }
  m.customProgramCacheKey = () =>
    `${propia ? clave.call(m) : texto}${MARCA}${tipo === 'superficie' ? '' : tipo}`
  m.needsUpdate = true
}

export interface OpcionesLuz {
  escena: Object3D
  sol: DirectionalLight
  tactil?: boolean
  /** Lamps that shine at a time. */
  n?: number
}

export class LuzModerna {
  private readonly sol: DirectionalLight
  private readonly cielo: HemisphereLight | null
  private readonly ambiente = new AmbientLight(0xffffff, 0)
  private readonly focos: Foco[]
  /** What the two lights of the scene were like before. */
  private readonly antes: { sol: DirectionalLight; cielo: HemisphereLight | null }
  private t = CADA
  private luz: LuzNivel | null = null
  private readonly candidatas: Candidata[] = []
  private readonly guardadas: Candidata[] = []
  private readonly dir = new Vector3()

  constructor({ escena, sol, tactil = false, n = tactil ? 2 : 4 }: OpcionesLuz) {
    this.sol = sol
    this.cielo = escena.children.find(o => o instanceof HemisphereLight) ?? null
    this.antes = { sol: sol.clone(), cielo: this.cielo?.clone() ?? null }
    this.focos = Array.from({ length: n }, () => {
      // Their number never changes: the shaders are written for it.
      const luz = new PointLight(0xffffff, 0, 1, 0)
      Object.assign(luz.userData, { propio: true, sinColision: true })
      return { luz, meta: false, lampara: null, fuerza: 0 }
    })
    escena.add(this.ambiente, ...this.focos.map(f => f.luz))
  }

  get activa(): boolean {
    return this.luz !== null
  }

  /** Adds the baked light back to a lit mesh of the stage. Characters have none. */
  malla(o: Object3D): void {
    if (!(o instanceof Mesh) || o instanceof SkinnedMesh || !o.geometry.hasAttribute('color')) return
    if (Array.isArray(o.material)) o.material.forEach(parchar)
    else parchar(o.material)
  }

  /** Null brings the scene's general light back. */
  activar(luz: LuzNivel | null): void {
    this.luz = luz
    if (!luz) {
      this.apagar()
      return
    }
    this.t = Number.POSITIVE_INFINITY
    const { ambiente, sol, cielo } = this
    const [r, g, b] = luz.amb ?? [40, 40, 40]
    ambiente.intensity = Math.PI * Math.min(0.75, 0.22 + 1.6 * repartir(ambiente, r, g, b))

    const d = this.dir.set(0, -1, 0)
    if (luz.main) d.fromArray(luz.main[0])
    if (d.lengthSq() < 1e-6) d.set(0, -1, 0)
    d.normalize()
    if (d.y > -0.25) {
      d.y = -0.25
      d.normalize()
    }
    const [sr, sg, sb] = luz.main?.[1] ?? [r, g, b]
    sol.intensity = Math.PI * Math.min(0.55, 0.15 + 1.3 * repartir(sol, sr, sg, sb))
    sol.position.copy(d).multiplyScalar(-10)
    sol.target.position.set(0, 0, 0)
    if (!cielo) return
    cielo.color.setRGB(sr / 255, sg / 255, sb / 255)
    cielo.groundColor.setRGB(r / 255, g / 255, b / 255).multiplyScalar(0.5)
    cielo.intensity = 0.35
  }

  private apagar(): void {
    const { antes, sol, cielo } = this
    sol.color.copy(antes.sol.color)
    sol.intensity = antes.sol.intensity
    sol.position.copy(antes.sol.position)
    if (cielo && antes.cielo) {
      cielo.color.copy(antes.cielo.color)
      cielo.groundColor.copy(antes.cielo.groundColor)
      cielo.intensity = antes.cielo.intensity
      cielo.position.copy(antes.cielo.position)
    }
    this.ambiente.intensity = 0
    for (const f of this.focos) {
      f.luz.intensity = 0
      f.meta = false
      f.lampara = null
    }
  }

  /** Every frame, with its real time: the player's place in metres, and the stage's light or null. */
  actualizar(dt: number, centro: Vector3, luz: LuzNivel | null): void {
    if (luz !== this.luz) this.activar(luz)
    if (!luz) return
    this.t += dt
    if (this.t >= CADA) {
      this.t = 0
      this.elegir(centro, luz.luces)
    }
    const k = Math.min(1, FUNDIDO * dt)
    for (const f of this.focos) f.luz.intensity += ((f.meta ? f.fuerza : 0) - f.luz.intensity) * k
  }

  private elegir(centro: Vector3, luces: readonly Luz[]): void {
    const { candidatas, guardadas, focos } = this
    candidatas.length = 0
    for (const lampara of luces) {
      const [x, y, z, radio, , r, g, b] = lampara
      const d = Math.hypot(centro.x / MM - x, centro.y / MM - y, centro.z / MM - z)
      if (d > 2 * radio + LEJOS) continue
      const c = (guardadas[candidatas.length] ??= { lampara, puntos: 0 })
      c.lampara = lampara
      c.puntos = ((Math.max(r, g, b) / 255) * radio) / (d + radio)
      candidatas.push(c)
    }
    candidatas.sort(porPuntos)
    candidatas.length = Math.min(candidatas.length, focos.length)

    for (const f of focos) f.meta = candidatas.some(c => c.lampara === f.lampara)
    for (const { lampara } of candidatas) {
      if (focos.some(f => f.lampara === lampara)) continue
      const libre = focos.find(f => !f.meta)
      if (!libre) break
      this.encender(libre, lampara)
    }
  }

  private encender(f: Foco, lampara: Luz): void {
    const [x, y, z, radio, , r, g, b] = lampara
    f.lampara = lampara
    f.meta = true
    f.luz.intensity = 0
    f.luz.position.set(x, y, z).multiplyScalar(MM)
    f.fuerza = Math.PI * Math.min(1.6, 2 * repartir(f.luz, r, g, b))
    f.luz.distance = Math.max(0.5, 2 * radio * MM)
  }
}
