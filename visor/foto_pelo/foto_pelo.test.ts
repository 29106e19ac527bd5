/*
 * Drives both kinds of hair tick by tick on a doll of bare bones, with no renderer, and reads the
 * result back from the vertex buffer in whole millimetres. Builders make a model, its data and a
 * doll; a tick poses the head, brings the matrices up to date and only then lets the hair follow.
 * Hair keeps state between ticks, so most tests let it settle first, then disturb it, and their
 * tick counts matter. The sphere and angle helpers are also checked directly.
 */
import { BufferGeometry, Float32BufferAttribute, Group, Matrix3, Mesh, Object3D, Vector3 } from 'three'
import { expect, test } from 'vitest'
import { ANG, MM } from '../comun/unidades'
import { PeloBrisane, PeloOstrel } from '.'
import { acercarAngulo, angulosYXZ, rotYXZ } from './angulos'
import { afuera } from './esferas'
import type { DatosPelo } from './tipos'

function modelo(base: readonly number[]) {
  const g = new BufferGeometry()
  g.setAttribute(
    'position',
    new Float32BufferAttribute(
      base.map(v => v * MM),
      3,
    ),
  )
  const malla = new Mesh(g)
  return { o: new Group().add(malla), posicion: () => malla.geometry.getAttribute('position') }
}

/**
 * The default map takes every third index of `base`, so vertex i of the single mesh comes from
 * source vertex i of object 0. `mas` is spread last and can replace any of it with data that don't
 * fit.
 */
const datos = (base: number[], mas: Partial<DatosPelo>): DatosPelo => ({
  modelo: '',
  tipo: '',
  offset: [0, 0, 0],
  hueso: 12,
  mapa: [base.flatMap((_, i) => (i % 3 ? [] : [i / 3]))],
  base,
  juegos: [],
  l: [],
  h: [],
  ...mas,
})

/** A head on a stick, at 1.5 m. */
function persona() {
  const grupo = new Object3D()
  const cabeza = new Object3D()
  cabeza.rotation.order = 'YXZ'
  const torso = new Object3D()
  torso.position.y = 1
  cabeza.position.y = 1.5
  grupo.add(torso, cabeza)
  const huesos: Object3D[] = []
  // The list has holes: only bones 1 and 12 exist, so a sphere on another bone finds nothing to
  // follow.
  huesos[1] = torso
  huesos[12] = cabeza
  return {
    grupo,
    huesos,
    cabeza,
    ctrl: { giro: 0 },
    correccion: [0, 0, 0] as [number, number, number],
    poseN: 0,
  }
}

/** Turns the head (4096ths), moves it (mm), and lets a tick go by. */
const tick = (
  p: ReturnType<typeof persona>,
  pelo: { cuadro(): void },
  giro?: [number, number, number],
  mueve?: [number, number, number],
) => {
  // The turn is absolute but the movement adds up: forty ticks of 15 mm leave the head 600 mm
  // further on.
  if (giro) p.cabeza.rotation.set(giro[0] * ANG, giro[1] * ANG, giro[2] * ANG)
  if (mueve) p.cabeza.position.add(new Vector3(...mueve).multiplyScalar(MM))
  p.grupo.updateMatrixWorld(true)
  pelo.cuadro()
}

test('angles come back from their rotation, upright heads first', () => {
  const m = new Matrix3()
  // At a pitch of 0x400, a quarter turn, yaw and roll turn about the same line; the answer
  // expected there puts all of it in the yaw.
  for (const [x, y, z] of [
    [100, 3000, 4000],
    [3800, 0, 500],
    [0x400, 700, 0],
  ]) {
    expect(angulosYXZ(rotYXZ(x, y, z, m), { x: 0, y: 0, z: 0 })).toEqual({ x, y, z })
  }
  // Of the two ways to say it, the one without a roll.
  expect(angulosYXZ(rotYXZ(0x300, 0x800, 0x800, m), { x: 0, y: 0, z: 0 })).toEqual({ x: 0x500, y: 0, z: 0 })
  // The short way from 4000 to 100 leads over the wrap and is 196 long. One step of 96 gives 4096,
  // not 0, so callers have to wrap the result themselves.
  expect(acercarAngulo(4000, 100, 96)).toBe(4096)
})

// ---- mixed shapes

const BASE = [0, -100, 0]
const FORMAS = [
  [0, 0, -100],
  [0, 0, 100],
  [-100, 0, 0],
  [100, 0, 0],
]

function brisane(mas: Partial<DatosPelo> = {}) {
  const p = persona()
  const { o, posicion } = modelo(BASE)
  p.cabeza.add(o)
  const pelo = new PeloBrisane(o, datos(BASE, { juegos: FORMAS, ...mas }), p)
  return {
    p,
    pelo,
    donde: () => [...posicion().array].map(v => Math.round(v / MM)),
  }
}

test('mixed hair follows the head: back, forwards and to the sides, one side after the other', () => {
  const { p, pelo, donde } = brisane()
  for (let i = 0; i < 20; i++) tick(p, pelo)
  expect(donde()).toEqual(BASE)
  // 96 after sixteen ticks is six a tick on average, and the next tick fills the shape. It then
  // falls by four in a tick, so at these rates sixty ticks are enough to empty one shape and fill
  // another.
  for (let i = 0; i < 16; i++) tick(p, pelo, [-756, 0, 0])
  expect(pelo.pesos[1]).toBe(96)
  tick(p, pelo)
  expect(donde()).toEqual(FORMAS[0])
  // Bent forwards now: the first shape goes back to nothing before the second one comes.
  tick(p, pelo, [256, 0, 0])
  expect(pelo.pesos.slice(0, 3)).toEqual([4, 96, 0])
  for (let i = 0; i < 60; i++) tick(p, pelo)
  expect(donde()).toEqual(FORMAS[1])
  for (let i = 0; i < 60; i++) tick(p, pelo, [0, 0, 512])
  expect(donde()).toEqual(FORMAS[2])
})

test('a push back into the circle is no motion for the hair; a step is', () => {
  const { p, pelo } = brisane()
  tick(p, pelo)
  // The head moves 40 a tick and the correction says the same 40, so nothing is left over as
  // motion.
  p.correccion[2] = 40
  for (let i = 0; i < 10; i++) tick(p, pelo, undefined, [0, 0, 40])
  expect(pelo.pesos).toEqual([100, 0, 0, 0, 0, 100])
  p.correccion[2] = 0
  for (let i = 0; i < 10; i++) tick(p, pelo, undefined, [0, 0, 20])
  expect(pelo.pesos[1]).toBeGreaterThan(0)
})

test.each([
  ['a missing shape', { juegos: FORMAS.slice(1) }],
  ['a short shape', { juegos: [[0], ...FORMAS.slice(1)] }],
  ['a map for another model', { mapa: [[0, 1]] }],
  ['a vertex that is nowhere', { mapa: [[7]] }],
])('hair with %s stays as it is', (_, mas) => {
  const { p, pelo, donde } = brisane(mas)
  expect(pelo.ok).toBe(false)
  tick(p, pelo, [-756, 0, 0])
  expect(donde()).toEqual(BASE)
})

// ---- the braid

const ANILLOS = 8
/** Rings of three vertices, 60 mm apart, straight down behind the head. */
const TRENZA = Array.from({ length: ANILLOS }, (_, i) => [
  -9,
  -i * 60,
  -9,
  9,
  -i * 60,
  -9,
  0,
  -i * 60,
  18,
]).flat()
const LISTA = [ANILLOS, ...Array.from({ length: ANILLOS }, (_, i) => [3, i * 3, i * 3 + 1, i * 3 + 2]).flat()]

/**
 * The model goes into the group, not onto the head, because the braid writes the model's matrix
 * itself. Averaging a ring's three vertices gives the same place even when the first ring is
 * numbered anew.
 */
function ostrel(h: number[] = [], mas: Partial<DatosPelo> = {}) {
  const p = persona()
  const { o, posicion } = modelo(TRENZA)
  p.grupo.add(o)
  const pelo = new PeloOstrel(o, datos(TRENZA, { l: LISTA, h, offset: [0, 0, -100], ...mas }), p)
  const v = new Vector3()
  /** The middle of a ring in the group, whole mm. */
  const anillo = (i: number) => {
    const a = posicion()
    v.set(0, 0, 0)
    for (let k = 0; k < 3; k++) v.add(new Vector3().fromBufferAttribute(a, i * 3 + k))
    return v.divideScalar(3).applyMatrix4(o.matrix).divideScalar(MM).toArray().map(Math.round)
  }
  return { p, pelo, anillo, a: () => posicion().array }
}

test('a braid hangs straight down from its knot, and trails behind who walks', () => {
  const { p, pelo, anillo } = ostrel()
  for (let i = 0; i < 60; i++) tick(p, pelo)
  expect(anillo(0)).toEqual([0, 1500, -100])
  expect(anillo(ANILLOS - 1)).toEqual([0, 1500 - 60 * (ANILLOS - 1), -100])
  // At a steady 15, segment 1 has 11 beyond the dead zone and a strength of 22 − 4 = 18, so it
  // aims 198 past hanging, at 2246, which points behind her.
  for (let i = 0; i < 40; i++) tick(p, pelo, undefined, [0, 0, 15])
  const nudo = anillo(0)
  expect(anillo(ANILLOS - 1)[2]).toBeLessThan(nudo[2] - 100)
  // However fast: it never overtakes her.
  for (const paso of [30, 60, 200, 1000])
    for (let i = 0; i < 20; i++) {
      tick(p, pelo, undefined, [0, 0, paso])
      // Pitch is held within a quarter turn of hanging, so at the utmost the braid lies level
      // behind the knot; the 1 allows for rounding.
      expect(anillo(ANILLOS - 1)[2]).toBeLessThan(anillo(0)[2] + 1)
    }
})

test('after a sharp turn the braid whips to one side and the other, and comes to rest', () => {
  const { p, pelo, anillo } = ostrel()
  for (let i = 0; i < 60; i++) tick(p, pelo)
  const lados = new Set<number>()
  let y = 0
  for (let i = 0; i < 40; i++) {
    // A step of 200 counts as 184 after the dead zone and stays below the jump limit of 0x200. The
    // whip then counts down from 16 with a factor of count − 9, from 7 to −8, and that change of
    // sign throws the braid to the other side.
    tick(p, pelo, [0, (y = Math.min(800, y + 200)), 0])
    const [x, , z] = anillo(ANILLOS - 1)
    const a = Math.atan2(x, z) - (y * ANG + Math.PI)
    // How far the tip lies sideways from the line straight behind the head, in mm.
    const lado = Math.sin(a) * Math.hypot(x, z)
    if (Math.abs(lado) > 40) lados.add(Math.sign(lado))
  }
  expect(lados).toEqual(new Set([-1, 1]))
  for (let i = 0; i < 80; i++) tick(p, pelo)
  const [abajo, nudo] = [anillo(ANILLOS - 1), anillo(0)]
  expect(Math.hypot(abajo[0] - nudo[0], abajo[2] - nudo[2])).toBeLessThan(12)
})

test('a jump of the head, as at the end of a pose, starts no whip', () => {
  const { p, pelo, anillo } = ostrel()
  for (let i = 0; i < 60; i++) tick(p, pelo)
  // 0x400 in one tick is above the jump limit, so the turn counts as none. The heading changes
  // along with the head, so that both still agree.
  p.ctrl.giro = 0x400
  for (let i = 0; i < 10; i++) {
    tick(p, pelo, [0, 0x400, 0])
    // The way of the knot itself counts as motion, no more.
    const [x, , z] = anillo(ANILLOS - 1)
    expect(Math.abs(Math.atan2(x, z) / ANG + 0x400)).toBeLessThan(0x300)
  }
})

test('the braid lies on a shoulder in place of going through it', () => {
  // The torso stands at 1000, so the centre is at 1250 and 80 mm in front of the hanging braid,
  // well within the radius of 120. Rings are checked from the third on, since the first segment
  // isn't tested against spheres.
  const { p, pelo, anillo } = ostrel([1, 1, 0, 250, -20, 120])
  for (let i = 0; i < 80; i++) tick(p, pelo)
  for (let i = 2; i < ANILLOS; i++)
    expect(new Vector3(0, 1250, -20).distanceTo(new Vector3(...anillo(i)))).toBeGreaterThan(117)
})

test.each([
  ['back', 80, -80, 100, -1],
  ['forwards', 0, -130, 80, 1],
])('what pushes the braid straight %s doesn’t send it aside', (_, x, z, radio, hacia) => {
  // A ring that hasn't moved since the last tick has a way of no length, and `afuera` then goes
  // along z, away from the centre's side: −100 is behind −80, so back; it is in front of −130, so
  // forwards. Going straight away from the centre would push the first one aside as well.
  const { p, pelo, anillo } = ostrel([1, 1, x, 250, z, radio])
  for (let i = 0; i < 80; i++) tick(p, pelo)
  const punta = anillo(ANILLOS - 1)
  expect(Math.abs(punta[0])).toBeLessThan(2)
  expect((punta[2] + 100) * hacia).toBeGreaterThan(10)
})

test('nothing that happens to her leaves a vertex nowhere, and no buffer is made for it', () => {
  const { p, pelo, a } = ostrel([2, 1, 0, 250, -60, 120, 9, 0, 0, 0, 50])
  const memoria = a()
  let n = 1
  // A fixed seed gives the same run of numbers between −1 and 1 each time, so a failure can be
  // repeated.
  const azar = () => ((n = (n * 16807) % 2147483647) / 2147483647) * 2 - 1
  for (let i = 0; i < 3000; i++) {
    tick(p, pelo, [azar() * 2048, azar() * 2048, azar() * 2048], [azar() * 50, azar() * 50, azar() * 50])
    if (i % 50 === 0) p.poseN++
  }
  expect(a()).toBe(memoria)
  // NaN fails this comparison too. The head's wandering doesn't count, as it goes into the model's
  // matrix and not into the vertices.
  expect([...memoria].every(v => Math.abs(v) < 1)).toBe(true)
})

test.each([
  ['from outside', [0, 0, -50], [0, 0, -300], -100],
  ['from the middle to the nearer side', [0, 0, -20], [0, 0, -60], -100],
  ['out of the very middle', [0, 0, 0], [0, 0, 0], 100],
])('a point comes out of a sphere %s', (_, de, q, z) => {
  const p = new Vector3(...de)
  // In the first case the way starts at −300 and goes in steps of 8; 200 would touch the sphere at
  // −100, so it stops after 192, at −108. Hence the tolerance of 10, and a length strictly above
  // the radius.
  afuera(p, new Vector3(...q), new Vector3(), 100)
  expect(Math.abs(p.z - z)).toBeLessThanOrEqual(10)
  expect(p.length()).toBeGreaterThan(100)
})

test.each([
  ['one ring', { l: [1, 3, 0, 1, 2] }],
  ['a vertex in no ring', { l: [2, 3, 0, 1, 2, 3, 3, 4, 5] }],
  ['rings that go on after the list', { l: [ANILLOS, 3, 0, 1, 2] }],
  ['a vertex that the model lacks', { l: [2, 3, 0, 1, 2, 1, 99] }],
])('a braid with %s stays as it is', (_, mas) => {
  const { p, pelo } = ostrel([], mas)
  expect(pelo.ok).toBe(false)
  // With `ok` false the tick returns before it touches the rings, so it must pass without
  // throwing.
  tick(p, pelo)
})
