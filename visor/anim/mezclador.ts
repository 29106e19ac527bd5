// The mixer of people's motions. It keeps time and weight of each motion as the scene library does; but that one has
// objects of its own for every bone of every motion, and going through them took longer than all the sums. Here the
// turns of all bones lie side by side.
import { AnimationClip, AnimationMixer, type Object3D, type Quaternion, type Vector3 } from 'three'

declare module 'three/src/math/Quaternion.js' {
  interface Quaternion {
    /** Who follows its changes: an object keeps the same turn as three angles. */
    _onChange(fn: () => void): this
  }
}

/** Closer than this two turns are blended along the straight line between them. */
const RECTA = 0.9995

type Numeros = Float32Array | Float64Array

/** Writes the turn that lies at `q` (0..1) on the way from `a` to `b`. */
function mezclar(en: Numeros, o: number, a: Numeros, i: number, b: Numeros, j: number, q: number): void {
  let p = 1 - q
  const coseno = a[i] * b[j] + a[i + 1] * b[j + 1] + a[i + 2] * b[j + 2] + a[i + 3] * b[j + 3]
  const cerca = Math.abs(coseno)
  if (cerca < RECTA) {
    const angulo = Math.acos(cerca)
    const seno = Math.sin(angulo)
    p = Math.sin(p * angulo) / seno
    q = Math.sin(q * angulo) / seno
  }
  // The shorter way round.
  if (coseno < 0) q = -q
  const x = a[i] * p + b[j] * q
  const y = a[i + 1] * p + b[j + 1] * q
  const z = a[i + 2] * p + b[j + 2] * q
  const w = a[i + 3] * p + b[j + 3] * q
  const largo = 1 / Math.sqrt(x * x + y * y + z * z + w * w)
  en[o] = x * largo
  en[o + 1] = y * largo
  en[o + 2] = z * largo
  en[o + 3] = w * largo
}

/** A clip as it is played. It has no tracks: the library finds nothing to do for it but to count its time. */
export class Movimiento extends AnimationClip {
  /** The bones that it turns. */
  readonly huesos: number[] = []
  /** It moves the hip, too. */
  readonly cadera: boolean
  /** Numbers of a key: the turn of each bone, then the place of the hip. */
  readonly ancho: number
  readonly claves: Float32Array
  readonly ultima: number
  /** Keys a second: they lie at equal distances. */
  readonly ritmo: number

  /** `idaVuelta`: forwards, then backwards. */
  constructor({ name, duration, tracks }: AnimationClip, idaVuelta = false) {
    super(name, idaVuelta ? duration * 2 : duration, [])
    const giros = tracks.filter(p => p.name.endsWith('.quaternion'))
    const lugar = tracks.find(p => p.name.endsWith('.position'))
    for (const p of giros) this.huesos.push(Number(/\d+/.exec(p.name)))
    this.cadera = lugar !== undefined
    this.ancho = giros.length * 4 + (lugar ? 3 : 0)
    const times = tracks[0]?.times ?? [0]
    const fin = times.length - 1
    this.ritmo = fin ? fin / times[fin] : 0
    const vuelve = Math.round(duration * this.ritmo)
    this.ultima = idaVuelta ? vuelve * 2 : fin
    this.claves = new Float32Array((this.ultima + 1) * this.ancho)
    for (let n = 0; n <= this.ultima; n++) {
      const k = Math.min(fin, idaVuelta && n > vuelve ? vuelve * 2 - n : n)
      let o = n * this.ancho
      for (const p of lugar ? [...giros, lugar] : giros) {
        const cuantos = p.getValueSize()
        this.claves.set(p.values.subarray(k * cuantos, (k + 1) * cuantos), o)
        o += cuantos
      }
    }
  }
}

/** A clip is taken apart once for everybody who plays it. */
const hechos = new WeakMap<AnimationClip, Movimiento>()

function movimiento(c: AnimationClip): Movimiento {
  if (c instanceof Movimiento) return c
  let m = hechos.get(c)
  if (!m) hechos.set(c, (m = new Movimiento(c)))
  return m
}

/** Nobody reads the angles of a bone, and keeping them takes longer than turning it. */
const sinAngulos = () => {}

export class Mezclador extends AnimationMixer {
  /** The turns of the bones, and the hip's place. The bones themselves needn't be touched. */
  private readonly giros: Quaternion[] = []
  private readonly cadera: Vector3 | null
  /** As they were before any motion: what the weights leave free. */
  private readonly reposo: Float64Array
  private readonly pose: Float64Array
  /** As it was written last: a bone that keeps its turn is left to whoever turned it since. */
  private readonly puesta: Float64Array
  /** Sum of the weights for each bone, then for the hip's place. */
  private readonly pesos: Float64Array
  private readonly leida = new Float64Array(4)

  constructor(raiz: Object3D) {
    super(raiz)
    const { giros } = this
    const primero = raiz.getObjectByName('hueso_0')
    for (let h = primero; h; h = raiz.getObjectByName(`hueso_${giros.length}`))
      giros.push(h.quaternion._onChange(sinAngulos))
    const n = giros.length
    this.cadera = primero?.position ?? null
    this.reposo = new Float64Array(n * 4 + 3)
    giros.forEach(({ x, y, z, w }, i) => {
      this.reposo.set([x, y, z, w], i * 4)
    })
    if (this.cadera) this.reposo.set(this.cadera.toArray(), n * 4)
    this.pose = this.reposo.slice()
    this.puesta = this.reposo.slice()
    this.pesos = new Float64Array(n + 1)
  }

  override clipAction(c: AnimationClip) {
    return super.clipAction(movimiento(c))
  }

  override update(dt: number): this {
    super.update(dt)
    const { _actions: acciones, _nActiveActions: activas } = this
    if (!activas || !this.cadera) return this
    this.pesos.fill(0)
    for (let i = 0; i < activas; i++) {
      const a = acciones[i]
      const peso = a.getEffectiveWeight()
      const m = a.getClip()
      if (peso > 0 && m instanceof Movimiento) this.sumar(m, a.time, peso)
    }
    this.poner()
    return this
  }

  private sumar(m: Movimiento, t: number, peso: number): void {
    const { pose, pesos, leida } = this
    const cuantos = this.giros.length
    const { claves, ultima, ancho } = m
    const f = Math.min(Math.max(t * m.ritmo, 0), ultima)
    const k = Math.min(Math.floor(f), Math.max(0, ultima - 1))
    const q = f - k
    let a = k * ancho
    let b = ultima ? a + ancho : a
    for (let i = 0; i < m.huesos.length; i++, a += 4, b += 4) {
      const h = m.huesos[i]
      if (h >= cuantos) continue
      const suma = (pesos[h] += peso)
      if (suma === peso) mezclar(pose, h * 4, claves, a, claves, b, q)
      else {
        mezclar(leida, 0, claves, a, claves, b, q)
        mezclar(pose, h * 4, pose, h * 4, leida, 0, peso / suma)
      }
    }
    if (!m.cadera) return
    const suma = (pesos[cuantos] += peso)
    const o = cuantos * 4
    for (let i = 0; i < 3; i++) {
      const v = claves[a + i] * (1 - q) + claves[b + i] * q
      pose[o + i] = suma === peso ? v : pose[o + i] + (v - pose[o + i]) * (peso / suma)
    }
  }

  private poner(): void {
    const { pose, puesta, reposo, pesos, giros, cadera } = this
    for (let h = 0; h < giros.length; h++) {
      const o = h * 4
      if (pesos[h] < 1) mezclar(pose, o, pose, o, reposo, o, 1 - pesos[h])
      if (!cambian(pose, puesta, o, 4)) continue
      giros[h].set(pose[o], pose[o + 1], pose[o + 2], pose[o + 3])
    }
    const o = giros.length * 4
    const falta = 1 - pesos[giros.length]
    if (falta > 0) for (let i = o; i < o + 3; i++) pose[i] += (reposo[i] - pose[i]) * falta
    if (cambian(pose, puesta, o, 3)) cadera?.set(pose[o], pose[o + 1], pose[o + 2])
  }
}

/** Brings `b` up to date with `a`; false when it was. */
function cambian(a: Numeros, b: Numeros, o: number, cuantos: number): boolean {
  let si = false
  for (let i = o; i < o + cuantos; i++) {
    if (a[i] !== b[i]) si = true
    b[i] = a[i]
  }
  return si
}
