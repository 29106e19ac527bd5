// Light gathers where the player is about to stand: glints and trails fall in from all sides, a ring goes out, and the
// screen turns white. Lengths in mm about the centre, times in ticks of 1/30 s, colours with 128 as 1.
import { type Camera, Group, type Texture, Vector3 } from 'three'
import { MM } from '../comun/unidades'
import { randS, randU } from './azar'
import { direccion, ENTERA, type MallaQuads, mallaQuads, quads } from './quads'

/** How far away the light comes from. */
const R = 5000
const CUANTOS = 32

const ESPERA = 0
const CAE = 1
const GASTADO = 2
type Estado = typeof ESPERA | typeof CAE | typeof GASTADO

interface Luz {
  estado: Estado
  /** Ticks until it falls. */
  espera: number
  /** Where it comes from, in 4096ths of a turn; a negative pitch is above. */
  rx: number
  ry: number
  /** Brightness: the effect's colour comes in so many 5000ths. */
  color: [number, number, number]
}
interface Brillo extends Luz {
  giro: number
  /** Distance. */
  d: number
}
interface Estela extends Luz {
  lado: Vector3
  /** Head and tail, and what the last tick drew between them; `q1` is −1 before the first. */
  d1: number
  d2: number
  q0: number
  q1: number
}

/** Trails that fall together. */
interface Tanda {
  radio: number
  /** Countdown of the effect at which they begin. */
  desde: number
  empezo: boolean
  malla: MallaQuads
  estelas: Estela[]
}

/** Half side of a glint. */
const LADO_BRILLO = 80
/** The ring: ticks, first half side and growth, brightness and its last full tick. */
const ARO = { dura: 11, lado: 800, crece: 500, luz: 128, lleno: 4, baja: 16 } as const
/** Side in pixels, and place in 64ths of the way from the one point to the other. */
const LENTES = [
  [8, 8],
  [34, 11],
  [6, 20],
  [25, 33],
  [12, 37],
  [70, 50],
  [11, -7],
  [50, -9],
] as const
/** From the centre, along the camera's axes: where the flares' second point begins, and where it ends. */
const LENTE_DE = [2400, 700] as const
const LENTE_A = [-1900, 1500] as const

const DESTELLO = 15
/** The wash would take so many times the effect's length to turn all white. */
const LENTO = 4

/** The white over the whole picture. */
interface Fundido {
  modo: 'sube' | 'destello'
  n: number
  total: number
  /** 0..255 */
  v: number
}

export interface Destello {
  /** Centre and side in pixels of the 320 × 224 frame. */
  x: number
  y: number
  lado: number
  /** Brightness; 128 is 1. */
  k: number
}
/** Where a point, in mm of the world, lies in that frame; null behind the camera. */
export type Proyectar = (p: Vector3) => { x: number; y: number } | null

export interface OpcionesMaterializacion {
  /** In the world, m. */
  centro: Vector3
  t?: number
  color?: readonly number[]
  /** The rooms' textures by name: `rcm_l` and `sonic` are used. */
  tex: Readonly<Record<string, Texture | null | undefined>>
  camara: Camera
}

const d = new Vector3()
const p = new Vector3()
const NINGUNO: readonly Destello[] = []

export class Materializacion {
  readonly grupo = new Group()
  /** All is over: its owner takes it away. */
  fin = false
  /** Only the flash goes on. */
  terminado = false
  fundido: Fundido | null
  private f = 0
  private t: number
  private readonly color: readonly number[]
  private readonly camara: Camera
  private readonly brillos: Brillo[]
  private readonly mallaBrillos: MallaQuads
  private readonly tandas: Tanda[]
  private readonly aro: MallaQuads
  /** Ticks of the ring. */
  private fAro = 0
  private vidaLente: number
  private readonly a: Vector3
  private readonly b: Vector3
  private readonly vel: Vector3
  private readonly destellos: Destello[] = LENTES.map(([lado]) => ({ x: 0, y: 0, lado, k: 0 }))

  constructor({ centro, t = 45, color = [128, 128, 128], tex, camara }: OpcionesMaterializacion) {
    const { grupo } = this
    grupo.name = 'materializacion'
    grupo.position.copy(centro)
    grupo.scale.setScalar(MM)
    this.camara = camara
    this.color = color
    this.t = this.vidaLente = t
    this.fundido = { modo: 'sube', n: 0, total: Math.max(1, LENTO * t), v: 0 }
    const malla = (n: number, textura: Texture | null | undefined, uv: readonly number[]) => {
      const m = mallaQuads(quads(n).textura(uv), textura ?? null)
      grupo.add(m)
      return m
    }
    this.mallaBrillos = malla(CUANTOS, tex.rcm_l, ENTERA)
    this.aro = malla(1, tex.sonic, ENTERA)
    this.aro.visible = false
    // It goes out over the floor and through it.
    this.aro.material.depthTest = false
    this.brillos = Array.from({ length: CUANTOS }, () => {
      const b: Brillo = { estado: ESPERA, espera: 0, rx: 0, ry: 0, color: [0, 0, 0], giro: 0, d: 0 }
      lejos(b)
      b.espera = randU(16)
      return b
    })
    // At `desde` ticks before the end; made now, so that none of them holds up a tick.
    this.tandas = [
      [1, 1],
      [2, 3],
      [1, 2],
    ].map(([n, de]) => {
      const m = malla(CUANTOS, tex.rcm_l, ENTERA)
      m.visible = false
      return {
        radio: Math.trunc((R * n) / de),
        desde: Math.trunc((t * n) / de),
        empezo: false,
        malla: m,
        estelas: Array.from({ length: CUANTOS }, nuevaEstela),
      }
    })
    this.a = centro.clone().divideScalar(MM)
    this.b = this.desdeCentro(LENTE_DE)
    this.vel = this.desdeCentro(LENTE_A).sub(this.b).divideScalar(Math.max(1, t))
  }

  private desdeCentro([x, y]: readonly [number, number]): Vector3 {
    const { matrixWorld } = this.camara
    return this.a
      .clone()
      .addScaledVector(d.setFromMatrixColumn(matrixWorld, 0).normalize(), x)
      .addScaledVector(d.setFromMatrixColumn(matrixWorld, 1).normalize(), y)
  }

  /** One tick of 1/30 s. */
  cuadro(): void {
    if (this.terminado) {
      this.blanquear()
      return
    }
    this.f++
    for (const b of this.brillos) this.caerBrillo(b)
    for (const tanda of this.tandas) {
      if (tanda.desde === this.t) empezar(tanda)
      if (tanda.empezo) for (const e of tanda.estelas) this.caerEstela(e, tanda.radio)
    }
    this.fAro++
    if (this.vidaLente > 0) {
      this.b.add(this.vel)
      this.vidaLente--
    }
    this.blanquear()
    if (this.t < 0) {
      this.terminado = true
      this.fundido = { modo: 'destello', n: 0, total: DESTELLO, v: 0 }
      this.grupo.visible = false
    }
    this.t--
  }

  private caerBrillo(b: Brillo): void {
    if (b.estado === GASTADO) lejos(b)
    else if (b.estado === CAE) {
      b.rx += b.giro
      b.ry += b.giro
      b.d = Math.trunc((b.d * 7) / 8) - 5
      if (b.d < 0) b.estado = GASTADO
      this.alumbrar(b, b.d, R)
    } else if (b.espera > 0) b.espera--
    else {
      this.alumbrar(b, 1, 1)
      b.giro = randS(0x40)
      b.estado = CAE
    }
  }

  private caerEstela(e: Estela, radio: number): void {
    if (e.estado === GASTADO) reponer(e, radio, 0)
    else if (e.estado === CAE) {
      e.q1 = e.d2
      e.d1 = Math.trunc((e.d1 * 7) / 8) - 10
      e.d2 = Math.max(0, Math.trunc((e.d2 * 3) / 4) - 10)
      e.q0 = e.d1
      if (e.d1 < 0) {
        e.d1 = 0
        e.estado = GASTADO
      }
      this.alumbrar(e, e.d1, radio)
    } else if (--e.espera < 0) {
      this.alumbrar(e, 1, 1)
      e.estado = CAE
    }
  }

  /** So much of the effect's colour, never below none. */
  private alumbrar({ color }: Luz, parte: number, de: number): void {
    for (let i = 0; i < 3; i++) color[i] = Math.max(0, Math.trunc((this.color[i] * parte) / de))
  }

  private blanquear(): void {
    const { fundido } = this
    if (!fundido) return
    fundido.n++
    const parte = Math.trunc((fundido.n * 255) / fundido.total)
    fundido.v = fundido.modo === 'sube' ? Math.min(255, parte) : 255 - parte
    if (fundido.modo === 'sube' || fundido.n < fundido.total) return
    this.fundido = null
    this.fin = true
  }

  /** The white that its owner adds to the whole picture, 0..255. */
  get blanco(): number {
    return this.fundido?.v ?? 0
  }

  /** Before each drawing: all faces the camera of now. */
  actualizarMallas(): void {
    if (this.terminado) return
    const forma = this.mallaBrillos.geometry
    for (let i = 0; i < CUANTOS; i++) {
      const b = this.brillos[i]
      if (b.estado === ESPERA && b.espera > 0) {
        forma.vaciar(i)
        continue
      }
      forma.hacia(i, direccion(b.rx, b.ry, p).multiplyScalar(Math.max(0, b.d)), LADO_BRILLO, this.camara)
      forma.color(i, b.color[0], b.color[1], b.color[2])
    }
    forma.subir()
    for (const tanda of this.tandas) if (tanda.empezo) dibujarTanda(tanda)
    this.dibujarAro()
  }

  private dibujarAro(): void {
    const { aro, fAro: f } = this
    aro.visible = f >= 1 && f <= ARO.dura
    if (!aro.visible) return
    const luz = ARO.luz - Math.max(0, f - ARO.lleno) * ARO.baja
    aro.geometry.hacia(0, p.set(0, 0, 0), (ARO.lado + ARO.crece * f) / 2, this.camara)
    aro.geometry.color(0, luz, luz, luz)
    aro.geometry.subir()
  }

  /** Flares of the lens, which its owner draws over the picture. The answer is reused: read it at once. */
  lente(proyectar: Proyectar): readonly Destello[] {
    if (this.terminado || this.vidaLente <= 0) return NINGUNO
    const a = proyectar(p.copy(this.a))
    if (!a) return NINGUNO
    // The owner may answer with one and the same record.
    const { x, y } = a
    const b = proyectar(p.copy(this.b))
    if (!b) return NINGUNO
    const k = this.f & 1 ? 30 : 25
    for (let i = 0; i < LENTES.length; i++) {
      const l = this.destellos[i]
      const parte = LENTES[i][1] / 64
      l.x = x - (x - b.x) * parte
      l.y = y - (y - b.y) * parte
      l.k = k
    }
    return this.destellos
  }

  dispose(): void {
    this.grupo.removeFromParent()
    for (const m of [this.mallaBrillos, this.aro, ...this.tandas.map(t => t.malla)]) {
      m.geometry.dispose()
      m.material.dispose()
    }
  }
}

function lejos(b: Brillo): void {
  b.d = R + 100
  b.espera = 0
  b.rx = -randU(0x400)
  b.ry = randU(0x1000)
  b.estado = ESPERA
}

const nuevaEstela = (): Estela => ({
  estado: ESPERA,
  espera: 0,
  rx: 0,
  ry: 0,
  color: [0, 0, 0],
  lado: new Vector3(),
  d1: 0,
  d2: 0,
  q0: 0,
  q1: -1,
})

function reponer(e: Estela, radio: number, espera: number): void {
  e.rx = -randU(0x200)
  e.ry = randU(0x1000)
  e.estado = ESPERA
  e.espera = espera
  // Level, and square to its heading.
  direccion(0, e.ry, d)
  e.lado.set(Math.trunc(50 * d.z), 0, Math.trunc(-50 * d.x))
  e.d1 = Math.trunc(radio / 2) + ((radio * randU(0x1000)) >> 13)
  e.d2 = Math.trunc((e.d1 * 7) / 8)
  e.q1 = -1
  e.color.fill(0)
}

function empezar(tanda: Tanda): void {
  tanda.empezo = tanda.malla.visible = true
  for (const e of tanda.estelas) reponer(e, tanda.radio, randU(32))
}

function dibujarTanda({ malla: { geometry: forma }, estelas }: Tanda): void {
  for (let i = 0; i < CUANTOS; i++) {
    const e = estelas[i]
    if (e.estado !== CAE || e.q1 < 0) {
      forma.vaciar(i)
      continue
    }
    direccion(e.rx, e.ry, d)
    for (let k = 0; k < 4; k++) {
      p.copy(d).multiplyScalar(k & 1 ? e.q1 : e.q0)
      if (k > 1) p.add(e.lado)
      forma.esquina(i, k, p.x, p.y, p.z)
    }
    forma.color(i, e.color[0], e.color[1], e.color[2])
  }
  forma.subir()
}
