// Poses of a person: written as a few readable numbers, solved into bone rotations. Legs and, where asked,
// arms reach for points, so that a foot stands where it should and a hand lies where it should.
import { Euler, MathUtils, Matrix4, Quaternion, Vector3 } from 'three'
import { ALTO_CADERA, BRAZO, HUESOS, PIERNA, TOBILLO, type V3 } from './esqueleto'

/** An arm by its joints, in degrees. */
export interface BrazoLibre {
  /** How far it is lifted from hanging. */
  alza: number
  /** Towards where: 0 forwards, 90 outwards, 180 backwards, −90 across the body. */
  hacia?: number
  /** Turn about its own length: positive brings the forearm inwards. */
  giro?: number
  codo?: number
  /** Hand: bend forwards, sideways, turn. */
  muneca?: V3
}

/** An arm by where its wrist is, in metres. */
export interface BrazoA {
  /** In the frame of `en`. */
  mano: V3
  /** Direction in which the elbow sticks out. */
  codo?: V3
  /** Where the fingers (or a weapon's barrel) point, and where the thumb's side (or its top) looks. */
  dedos?: V3
  arriba?: V3
  /** `torso`: origin at the waist, turning with the chest; `suelo`: the character's own frame, origin on the
   * floor below the hip. */
  en?: 'torso' | 'suelo'
}

/** The left hand on what the right one holds: a point in the right hand's frame. */
export interface BrazoEnArma {
  arma: V3
  codo?: V3
}

export type Brazo = BrazoLibre | BrazoA | BrazoEnArma

export interface Pie {
  /** Outwards from the middle, and forwards from the hip, metres. */
  x?: number
  z?: number
  /** Height of the sole over the floor. */
  y?: number
  /** Degrees: toes down, toes outwards. */
  punta?: number
  giro?: number
  /** Direction of the knee in the hip's frame; left out, over the toes. */
  rodilla?: V3
}

export interface Pose {
  /** Height of the hip. */
  alto?: number
  /** Degrees about x (bend forwards), y (turn left), z (lean right); each relative to the bone below. */
  cadera?: V3
  torso?: V3
  cuello?: V3
  cabeza?: V3
  brazoD?: Brazo
  brazoI?: Brazo
  pieD?: Pie
  pieI?: Pie
}

/** A foot as numbers that can be blended: x, y, z, toes, turn, knee x, y, z. */
type PieFijo = [number, number, number, number, number, number, number, number]

/** A pose with its upper body solved; legs follow when the frame is written. */
export interface Postura {
  alto: number
  /** Rotations of bones 0 to 9, relative to their parents. */
  q: Quaternion[]
  /** Right, left. */
  pies: [PieFijo, PieFijo]
  /** The left hand holds on to the right one's weapon. */
  enArma: BrazoEnArma | null
}

const G = Math.PI / 180
const LADO = [-1, 1] as const
const HOMBRO = [2, 7] as const

export const giro = (x: number, y: number, z: number) =>
  new Quaternion().setFromEuler(new Euler(x * G, y * G, z * G, 'YXZ'))
const v = (p: readonly number[]) => new Vector3(p[0], p[1], p[2])

/** A rotation by where it takes −Y and, as nearly as that allows, +Z. */
export function marco(abajo: Vector3, frente: Vector3): Quaternion {
  const y = abajo.clone().negate().normalize()
  const x = new Vector3().crossVectors(y, frente)
  if (x.lengthSq() < 1e-8) x.set(1, 0, 0).cross(y).cross(y)
  x.normalize()
  return new Quaternion().setFromRotationMatrix(
    new Matrix4().makeBasis(x, y, new Vector3().crossVectors(x, y)),
  )
}

/**
 * Two bones from `o` to `meta`, with the joint towards `polo`. `pliega` is the side of the bones' own Z to
 * which the joint sticks out: 1 for knees, −1 for elbows. Answers both rotations in the common frame.
 */
function dosHuesos(
  o: Vector3,
  meta: Vector3,
  polo: Vector3,
  [a, b]: readonly [number, number],
  pliega: 1 | -1,
) {
  const d = meta.clone().sub(o)
  const c = MathUtils.clamp(d.length(), Math.abs(a - b) + 0.02, (a + b) * 0.9995)
  d.normalize()
  const w = polo.clone().addScaledVector(d, -polo.dot(d))
  if (w.lengthSq() < 1e-6) w.set(0, 0, pliega).addScaledVector(d, -d.z * pliega)
  w.normalize()
  const cos = MathUtils.clamp((a * a + c * c - b * b) / (2 * a * c), -1, 1)
  const junta = d
    .clone()
    .multiplyScalar(a * cos)
    .addScaledVector(w, a * Math.sqrt(1 - cos * cos))
  const bajo = d.multiplyScalar(c).sub(junta)
  const z = w.multiplyScalar(pliega)
  return [marco(junta, z), marco(bajo, z)] as const
}

/** World rotation and position of a bone among the upper ones. */
function mundo(p: { alto: number; q: Quaternion[] }, hueso: number): { q: Quaternion; p: Vector3 } {
  const h = HUESOS[hueso]
  if (h.padre < 0) return { q: p.q[0].clone(), p: new Vector3(0, p.alto, 0) }
  const m = mundo(p, h.padre)
  return { q: m.q.clone().multiply(p.q[hueso]), p: v(h.p).applyQuaternion(m.q).add(m.p) }
}

/** Half of a hand's turn about its length belongs to the forearm. */
function repartir(antebrazo: Quaternion, mano: Quaternion): void {
  const t = new Quaternion(0, mano.y, 0, mano.w)
  if (t.lengthSq() < 1e-8) return
  t.normalize()
  if (t.w < 0) t.set(-t.x, -t.y, -t.z, -t.w)
  const medio = new Quaternion().slerp(t, 0.5)
  antebrazo.multiply(medio)
  mano.premultiply(medio.invert())
}

/** Arm bones 2 to 4 or 7 to 9 that bring the wrist to `meta`, given in the character's frame. */
function alcanzar(p: Postura, i: 0 | 1, meta: Vector3, polo: Vector3, mano: Quaternion | null): void {
  const h = HOMBRO[i]
  const torso = mundo(p, 1)
  const o = v(HUESOS[h].p).applyQuaternion(torso.q).add(torso.p)
  const [q1, q2] = dosHuesos(o, meta, polo, BRAZO, -1)
  p.q[h] = torso.q.clone().invert().multiply(q1)
  p.q[h + 1] = q1.clone().invert().multiply(q2)
  p.q[h + 2] = mano ? q2.clone().invert().multiply(mano) : new Quaternion()
  if (mano) repartir(p.q[h + 1], p.q[h + 2])
}

function libre(b: BrazoLibre, i: 0 | 1): [Quaternion, Quaternion, Quaternion] {
  const s = LADO[i]
  const hacia = giro(0, (b.hacia ?? 0) * s, 0)
  const hombro = hacia
    .clone()
    .multiply(giro(-b.alza, 0, 0))
    .multiply(hacia.invert())
  const [mx, my, mz] = b.muneca ?? [0, 0, 0]
  return [
    hombro.multiply(giro(0, (b.giro ?? 0) * -s, 0)),
    giro(-(b.codo ?? 0), 0, 0),
    giro(-mx, mz * -s, my * s),
  ]
}

/** Where a rifle or a pistol held with both hands is grasped by the left one. */
function sujetar(p: Postura): void {
  if (!p.enArma) return
  const mano = mundo(p, 4)
  const meta = v(p.enArma.arma).applyQuaternion(mano.q).add(mano.p)
  const torso = mundo(p, 1).q
  const polo = v(p.enArma.codo ?? [0.5, -1, 0]).applyQuaternion(torso)
  const dedos = new Vector3(-0.75, -0.55, 0.35).applyQuaternion(mano.q)
  const arriba = new Vector3(0.1, -0.6, 0.75).applyQuaternion(mano.q)
  alcanzar(p, 1, meta, polo, marco(dedos, arriba))
}

const fijar = (p: Pie = {}, i: 0 | 1): PieFijo => {
  const g = p.giro ?? 8
  const r = p.rodilla ?? [Math.sin(g * G) * LADO[i], 0, Math.cos(g * G)]
  return [(p.x ?? 0.1) * LADO[i], p.y ?? 0, p.z ?? 0, p.punta ?? 0, g * LADO[i], ...r]
}

export const BRAZO_CAIDO: BrazoLibre = { alza: 6, hacia: 70, codo: 14 }

export function resolver(pose: Pose): Postura {
  const p: Postura = {
    alto: pose.alto ?? ALTO_CADERA - 0.012,
    q: HUESOS.slice(0, 10).map(() => new Quaternion()),
    pies: [fijar(pose.pieD, 0), fijar(pose.pieI, 1)],
    enArma: null,
  }
  p.q[0] = giro(...(pose.cadera ?? [0, 0, 0]))
  p.q[1] = giro(...(pose.torso ?? [0, 0, 0]))
  p.q[5] = giro(...(pose.cuello ?? [0, 0, 0]))
  p.q[6] = giro(...(pose.cabeza ?? [0, 0, 0]))
  for (const i of [0, 1] as const) {
    const b = (i ? pose.brazoI : pose.brazoD) ?? BRAZO_CAIDO
    if ('alza' in b) {
      const h = HOMBRO[i]
      ;[p.q[h], p.q[h + 1], p.q[h + 2]] = libre(b, i)
    } else if ('arma' in b) p.enArma = b
    else {
      const en = b.en === 'suelo' ? { q: new Quaternion(), p: new Vector3() } : mundo(p, 1)
      const dir = (d: V3) => v(d).applyQuaternion(en.q)
      const polo = dir(b.codo ?? [LADO[i] * 0.6, -1, -0.4])
      const mano = b.dedos ? marco(dir(b.dedos), dir(b.arriba ?? [0, 1, 0])) : null
      alcanzar(p, i, dir(b.mano).add(en.p), polo, mano)
    }
  }
  sujetar(p)
  return p
}

export function mezclar(a: Postura, b: Postura, t: number): Postura {
  const pie = (i: 0 | 1) => a.pies[i].map((n, k) => n + (b.pies[i][k] - n) * t) as PieFijo
  const p: Postura = {
    alto: a.alto + (b.alto - a.alto) * t,
    q: a.q.map((q, i) => q.clone().slerp(b.q[i], t)),
    pies: [pie(0), pie(1)],
    enArma: a.enArma && b.enArma ? (t < 0.5 ? a.enArma : b.enArma) : null,
  }
  sujetar(p)
  return p
}

/** Room that a knee needs over the floor. */
const RODILLA = 0.055

/** Where the knee sticks out so that it stays over the floor: it swings out sideways as far as it must. */
function sobreElSuelo(o: Vector3, meta: Vector3, polo: Vector3, suelo: number, lado: number): Vector3 {
  const [a, b] = PIERNA
  const d = meta.clone().sub(o)
  const c = MathUtils.clamp(d.length(), 0.05, (a + b) * 0.9995)
  d.normalize()
  const arriba = new Vector3(0, 1, 0).addScaledVector(d, -d.y)
  const alcance = arriba.length()
  if (alcance < 0.05) return polo
  arriba.divideScalar(alcance)
  const cos = MathUtils.clamp((a * a + c * c - b * b) / (2 * a * c), -1, 1)
  const sale = a * Math.sqrt(1 - cos * cos)
  const w = polo.clone().addScaledVector(d, -polo.dot(d)).normalize()
  const falta = (suelo + RODILLA - o.y - d.y * a * cos) / Math.max(1e-4, sale * alcance)
  if (w.dot(arriba) >= falta) return polo
  const k = Math.min(1, falta)
  const costado = new Vector3().crossVectors(d, arriba)
  const s = Math.abs(w.dot(costado)) > 0.05 ? Math.sign(w.dot(costado)) : Math.sign(costado.x * lado) || 1
  return arriba.multiplyScalar(k).addScaledVector(costado, s * Math.sqrt(1 - k * k))
}

/** The middle between both wrists, in the character's own frame. */
export const entreManos = (p: Postura): Vector3 => mundo(p, 4).p.lerp(mundo(p, 9).p, 0.5)

/** All sixteen rotations of a pose, legs included. */
export function esqueletoDe(p: Postura): Quaternion[] {
  const q = p.q.map(x => x.clone())
  const cadera = mundo(p, 0)
  for (const i of [0, 1] as const) {
    const h = 10 + i * 3
    const [x, y, z, punta, g, ...rodilla] = p.pies[i]
    const pie = giro(punta, g, 0)
    const o = v(HUESOS[h].p).applyQuaternion(cadera.q).add(cadera.p)
    const meta = new Vector3(x, y + TOBILLO, z)
    const polo = sobreElSuelo(o, meta, v(rodilla).applyQuaternion(cadera.q), Math.min(0, y), LADO[i])
    const [q1, q2] = dosHuesos(o, meta, polo, PIERNA, 1)
    q[h] = cadera.q.clone().invert().multiply(q1)
    q[h + 1] = q1.clone().invert().multiply(q2)
    q[h + 2] = q2.clone().invert().multiply(pie)
  }
  return q
}
