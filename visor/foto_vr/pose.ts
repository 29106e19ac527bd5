// Plays one pose of the doll: each bone goes from key to key along a smooth curve, and the root has a place for
// every frame.
import { Quaternion } from 'three'
import { esRegistro, lista, numeros } from '../comun/leer'

/** A rotation and the one that bends the way to it. */
interface Clave {
  cuadros: number
  q: Quaternion
  control: Quaternion
}

export interface DatosPose {
  /** By bone; never without a key. */
  huesos: readonly (readonly Clave[])[]
  cuadros: number
  /** For each frame: step x, height, step z, mm. Empty for none. */
  raiz: readonly number[]
}

const POR_CLAVE = 9
const MAX_CUADROS = 100_000
const MAX_HUESOS = 256

const quieta: Clave = { cuadros: 1, q: new Quaternion(), control: new Quaternion() }

function giro(n: readonly number[], i: number): Quaternion {
  const q = new Quaternion(n[i], n[i + 1], n[i + 2], n[i + 3])
  return q.lengthSq() > 0 ? q.normalize() : q.identity()
}

function clave(v: unknown): Clave | null {
  const n = numeros(v)
  if (n.length !== POR_CLAVE) return null
  return { cuadros: Math.min(MAX_CUADROS, Math.max(1, Math.trunc(n[0]))), q: giro(n, 1), control: giro(n, 5) }
}

function leerPose(v: unknown): DatosPose | null {
  if (!esRegistro(v) || !Array.isArray(v.huesos)) return null
  const { cuadros } = v
  if (typeof cuadros !== 'number' || !(cuadros >= 1 && cuadros <= MAX_CUADROS)) return null
  const huesos = v.huesos.slice(0, MAX_HUESOS).map(h => lista(h).map(clave))
  if (huesos.some(h => h.includes(null))) return null
  const raiz = numeros(v.raiz)
  const n = Math.trunc(cuadros)
  return {
    huesos: huesos.map(h => (h.length > 0 ? h.filter(k => k !== null) : [quieta])),
    cuadros: n,
    // A track that ends early would leave the root nowhere.
    raiz: raiz.length >= n * 3 ? raiz : [],
  }
}

/** What stands in a pose file, by number; null where a pose can't be read. */
export const leerPoses = (v: unknown): (DatosPose | null)[] => lista(v).map(leerPose)

class Pista {
  private readonly a = new Quaternion()
  private readonly b = new Quaternion()
  private fin: Clave
  private proxima = 1
  private quedan = 0
  private t = 0
  private paso = 0

  constructor(private readonly claves: readonly Clave[]) {
    this.fin = claves[0]
    this.leer()
  }

  private leer(): void {
    this.a.copy(this.fin.q)
    this.b.copy(this.fin.control)
    this.fin = this.claves[Math.min(this.proxima, this.claves.length - 1)]
    this.proxima++
    this.quedan = this.fin.cuadros
    this.t = 0
    this.paso = 0x8000 / this.quedan
  }

  cuadro(q: Quaternion, ultimo: boolean): void {
    const t = Math.min(4096, this.t / 8) / 4096
    q.copy(this.a).slerp(this.fin.q, t)
    control.copy(this.b).slerp(this.fin.control, t)
    q.slerp(control, 2 * t * (1 - t))
    this.quedan--
    this.t += this.paso
    if (this.quedan > 0) return
    if (ultimo) this.proxima = 1
    this.leer()
  }
}
const control = new Quaternion()

export class Pose {
  /** 1 to the one before the last; 0 on the last frame. */
  cuadro = 0
  fin = false
  /** Step x, height, step z of the frame, mm. */
  readonly raiz: [x: number, alto: number, z: number] = [0, 0, 0]
  private readonly pistas: readonly Pista[]

  /** False: the root stays where it is. */
  get conRaiz(): boolean {
    return this.datos.raiz.length > 0
  }

  constructor(private readonly datos: DatosPose) {
    this.pistas = datos.huesos.map(h => new Pista(h))
  }

  /** One frame: writes each bone's own rotation, by number. */
  paso(locales: Quaternion[]): void {
    const { cuadros, raiz } = this.datos
    this.cuadro++
    if (raiz.length > 0) {
      const i = ((this.cuadro - 1) % cuadros) * 3
      this.raiz[0] = raiz[i]
      this.raiz[1] = raiz[i + 1]
      this.raiz[2] = raiz[i + 2]
    }
    const ultimo = this.cuadro === cuadros
    if (ultimo) {
      this.cuadro = 0
      this.fin = true
    }
    for (let i = 0; i < this.pistas.length; i++)
      this.pistas[i].cuadro((locales[i] ??= new Quaternion()), ultimo)
  }
}
