// Boxes that can hit, push and be hit. Everybody in a chase has some; the chase's state lists them all.
import { copiar, poner, trunc, type V, V3 } from './numeros'
import type { Sistema } from './sistema'

/** What a box takes part in. */
export const T = { AVAIL: 1, CAPTURE: 2, POWER: 4, PUSH: 8, SEEK: 16 } as const
/** Boxes meet when they share no side. */
export const LADO = { NINGUNO: 0, ORVEK: 1, ENEMIGO: 2, AMBOS: 3 } as const
/** What an exchange leaves of a box's power; and whether it throws others off from its middle. */
export const P = { ONCE: 0, DECREASE: 1, THRESHOLD: 2, CONST: 3, EXPLODE: 4 } as const

const QUEDA: readonly ((propia: number, ajena: number) => number)[] = [
  () => 0,
  (propia, ajena) => propia - ajena,
  (propia, ajena) => (propia > ajena ? propia : 0),
  propia => propia,
]

export interface Dueño {
  alGolpe?(victima: Blanco, atacante: Blanco): void
}

interface Caja {
  lado: number
  center: V
  size: V
}

export class Blanco implements Caja {
  clase = 0
  lado = 0
  /** Half its extents. */
  readonly size = V3()
  /** POWER or PUSH once that has happened: the owner reads and clears it, as he does with the next three. */
  damaged = 0
  readonly center = V3()
  readonly offset = V3()
  readonly force = V3()
  damage = 0
  /** Life of whoever is hit, strength of what hits. */
  vital = 0
  p_mode = 0
  a_mode = 0
  faint = 0

  constructor(
    readonly sis: Sistema,
    clase: number,
    lado: number,
    size: V,
    readonly dueño: Dueño | null = null,
  ) {
    this.set(clase, lado, size)
    sis.blancos.push(this)
  }

  set(clase: number, lado: number, size: V): this {
    this.clase = clase
    this.lado = lado
    poner(this.size, size)
    this.damaged = 0
    return this
  }
  power(p_mode: number, a_mode: number, vital: number, faint: number, force: V = CERO): this {
    this.p_mode = p_mode
    this.a_mode = a_mode
    this.vital = vital
    this.faint = faint
    this.damage = 0
    poner(this.force, force)
    return this
  }
  mover(p: V): void {
    poner(this.center, p)
  }
  liberar(): void {
    const i = this.sis.blancos.indexOf(this)
    if (i >= 0) this.sis.blancos.splice(i, 1)
  }
}

const CERO: Readonly<V> = V3()
const EJES = ['x', 'y', 'z'] as const
type Eje = (typeof EJES)[number]

/** Boxes that touch overlap. */
const seTocan = (a: Caja, b: Caja): boolean =>
  Math.abs(a.center.x - b.center.x) <= a.size.x + b.size.x &&
  Math.abs(a.center.z - b.center.z) <= a.size.z + b.size.z &&
  Math.abs(a.center.y - b.center.y) <= a.size.y + b.size.y

export const conflicto = (a: Caja, b: Caja): boolean => (a.lado & b.lado) === 0 && seTocan(a, b)

/** `t` hits all that it touches. Answers the power that this has cost it. */
export function powerTarget({ blancos }: Sistema, t: Blanco): number {
  let hp = t.vital
  for (let i = 0; i < blancos.length && hp >= 0; ) {
    const it = blancos[i]
    if (it !== t && it.clase & T.POWER && conflicto(it, t)) {
      hp = intercambiar(it, t, hp)
      it.dueño?.alGolpe?.(it, t)
    }
    // Its owner may have taken it out of the list.
    if (blancos[i] === it) i++
  }
  const gastado = t.vital - hp
  t.vital = hp
  if (gastado > 0) t.damaged |= T.POWER
  return gastado
}

/** The attacker has `hp` left. Answers what it has afterwards. */
function intercambiar(it: Blanco, t: Blanco, hp: number): number {
  const antes = it.vital
  it.damaged |= T.POWER
  it.vital = QUEDA[it.p_mode & 3](antes, hp)
  it.damage += antes - it.vital
  it.faint -= t.faint
  it.a_mode = t.a_mode
  if (t.p_mode & P.EXPLODE) {
    const a = Math.atan2(it.center.x - t.center.x, it.center.z - t.center.z)
    it.force.x += Math.round(Math.sin(a) * t.force.x)
    it.force.z += Math.round(Math.cos(a) * t.force.x)
  } else for (const e of EJES) it.force[e] += t.force[e]
  return QUEDA[t.p_mode & 3](hp, antes)
}

/** How deep `t` is in `it` along an axis; the sign tells which way out. */
function hondura(it: Blanco, t: Blanco, e: Eje): number {
  const s = it.size[e] + t.size[e]
  const d = t.center[e] - it.center[e]
  return d >= 0 ? Math.max(0, s - d) : -Math.max(0, d + s)
}

/** Tells `t` and what stands in its way how far they have to move apart. 1 when it has been pushed. */
export function pushTarget({ blancos }: Sistema, t: Blanco): 0 | 1 {
  if (!(t.clase & T.PUSH)) return 0
  poner(t.offset, CERO)
  for (const it of blancos) {
    if (it === t || !(it.clase & T.PUSH) || it.lado !== LADO.NINGUNO || !seTocan(it, t)) continue
    const x = hondura(it, t, 'x')
    const z = hondura(it, t, 'z')
    if (x === 0 || z === 0) continue
    const e = Math.abs(x) <= Math.abs(z) ? 'x' : 'z'
    const mitad = trunc((e === 'x' ? x : z) / 2)
    t.offset[e] += mitad
    it.offset[e] -= mitad
    t.damaged |= T.PUSH
    it.damaged |= T.PUSH
  }
  return t.damaged & T.PUSH ? 1 : 0
}

// ---------------------------------------------------------------- segments

const TRIOS: readonly (readonly [Eje, Eje, Eje])[] = [
  ['x', 'y', 'z'],
  ['y', 'z', 'x'],
  ['z', 'x', 'y'],
]

const entrada = V3()

/** Where the way from one point towards another enters a box, in `entrada`; false when it misses it. */
function enLinea(de: V, a: V, { center, size }: Caja): boolean {
  for (const [e, b, c] of TRIOS) {
    const largo = a[e] - de[e]
    if (largo === 0) continue
    const plano =
      center[e] < de[e] ? Math.min(center[e] + size[e], de[e]) : Math.max(center[e] - size[e], de[e])
    const cruza = (o: Eje) => de[o] + trunc(((a[o] - de[o]) * (plano - de[e])) / largo)
    const [pb, pc] = [cruza(b), cruza(c)]
    if (Math.abs(pb - center[b]) > size[b] || Math.abs(pc - center[c]) > size[c]) continue
    entrada[e] = plano
    entrada[b] = pb
    entrada[c] = pc
    return true
  }
  return false
}

/** What is left of the way, and the box about it. */
const tramo: Caja = { lado: LADO.NINGUNO, center: V3(), size: V3() }
const fin = V3()

function acortar(de: V, a: V): void {
  poner(fin, a)
  for (const e of EJES) {
    tramo.center[e] = trunc((de[e] + a[e]) / 2)
    tramo.size[e] = Math.abs(trunc((de[e] - a[e]) / 2))
  }
}

/** The first box on the way that isn't of exactly this side. */
export function enLineaBlancos(
  { blancos }: Sistema,
  de: V,
  a: V,
  lado: number,
): { p: V; blanco: Blanco } | null {
  let dado: Blanco | null = null
  acortar(de, a)
  for (const it of blancos) {
    if (it.lado === lado || !(it.clase & T.SEEK)) continue
    if (!conflicto(it, tramo) || !enLinea(de, fin, it)) continue
    dado = it
    acortar(de, entrada)
  }
  return dado && { p: copiar(fin), blanco: dado }
}
