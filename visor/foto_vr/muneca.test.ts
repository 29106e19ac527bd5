/*
 * Plays the doll of a photo session tick by tick, with tiny meshes, short pose records and a
 * stubbed fetch instead of real models and files. The first tests run poses, morphs and shines on
 * their own. The later ones go through hacer, which loads a whole Muneca, starts it and hands back
 * the doll, the list of sounds it played and a reader of its hip height. Starting already plays
 * frame 1, so a pose of four frames ends after three calls of cuadro and the fourth call begins
 * the next one; the expected numbers count from there.
 */
import {
  BufferGeometry,
  Float32BufferAttribute,
  Group,
  Mesh,
  MeshBasicMaterial,
  Object3D,
  Quaternion,
  ShaderMaterial,
  Vector3,
} from 'three'
import { beforeEach, expect, test, vi } from 'vitest'
import { servirArchivos } from '../comun/paquete_falso'
import { ANG } from '../comun/unidades'
import { leerBloque } from './bloque'
import { ponerBrillo } from './brillos'
import { Morph } from './morph'
import { Muneca } from './muneca'
import { leerPoses, Pose } from './pose'

// ---- one pose

/** A rotation about the vertical, as keys have them. */
const giro = (grados: number) => {
  // A quaternion holds half the angle: 90° gives a = 45° and so y = w = 2896. The rounding does no
  // harm, as reading a pose normalizes each rotation.
  const a = (grados / 360) * Math.PI
  return [0, Math.round(Math.sin(a) * 4096), 0, Math.round(Math.cos(a) * 4096)]
}
/** Goes there evenly: the control lies on the way. */
const clave = (cuadros: number, grados: number) => [cuadros, ...giro(grados), ...giro(grados)]
/**
 * Doubles the half angle again, which holds only for turns about the vertical, where x and z are
 * 0.
 */
const grados = (q: Quaternion) => Math.round((Math.atan2(q.y, q.w) / Math.PI) * 360)

/**
 * Writes each frame as number:degrees, with "!" from the frame on which the pose ends. The array
 * starts empty, because paso makes the quaternion of each bone on first use.
 */
function pasos(pose: object, n: number): string[] {
  const datos = leerPoses([pose])[0]
  if (!datos) throw new Error('not read')
  const p = new Pose(datos)
  const q: Quaternion[] = []
  return Array.from({ length: n }, () => {
    p.paso(q)
    return `${p.cuadro}:${grados(q[0])}${p.fin ? '!' : ''}`
  })
}

// A key's first number is the length of the way to it, so lengths 2 and 2 put the keys on frames
// 1, 3 and 5, with the halves 20 and 60 between them. A length of −4 is raised to 1. The last
// frame is numbered 0.
test.each([
  [
    'each key on the frame after its segment',
    { cuadros: 5, huesos: [[clave(0, 0), clave(2, 40), clave(2, 80)]] },
    ['1:0', '2:20', '3:40', '4:60', '0:80!'],
  ],
  ['a pose of one frame', { cuadros: 1, huesos: [[clave(0, 30)]] }, ['0:30!']],
  [
    'a segment of no length',
    { cuadros: 3, huesos: [[clave(0, 0), clave(-4, 50), clave(1, 60)]] },
    ['1:0', '2:50', '0:60!'],
  ],
  ['a bone without keys', { cuadros: 2, huesos: [[]] }, ['1:0', '0:0!']],
])('a pose shows %s', (_, pose, esperados) => {
  expect(pasos(pose, esperados.length)).toEqual(esperados)
})

test('poses that can’t be played are none, and those after them keep their number', () => {
  const bien = { cuadros: 2, huesos: [[clave(0, 0)]], raiz: [1, 2, 3] }
  // In order: no record, fewer than one frame, a key with two numbers instead of nine, and more
  // frames than the limit of 100,000.
  const leidas = leerPoses([
    null,
    { cuadros: 0, huesos: [] },
    { cuadros: 2, huesos: [[[1, 2]]] },
    { cuadros: 1e9, huesos: [] },
    bien,
  ])
  // A null keeps its place in the list, since the arrangement and the events refer to poses by
  // index.
  expect(leidas.map(p => p !== null)).toEqual([false, false, false, false, true])
  // A track for half of the frames leaves the root where it is.
  expect(leidas[4]?.raiz).toEqual([])
})

// ---- one piece in several shapes

function malla(...puntos: number[]): Mesh {
  const g = new BufferGeometry()
  g.setAttribute('position', new Float32BufferAttribute(puntos, 3))
  g.setAttribute('normal', new Float32BufferAttribute(puntos, 3))
  // The filter keeps two of every three coordinates, which is just the count of uv values needed:
  // a pair for each vertex, all in the middle of the picture.
  g.setAttribute(
    'uv',
    new Float32BufferAttribute(
      puntos.filter((_, i) => i % 3).map(() => 0.5),
      2,
    ),
  )
  return new Mesh(g, new MeshBasicMaterial())
}

/** The one mesh of a loaded piece. */
function primera(m: Muneca, hash: string): Mesh {
  const malla = m.piezas.get(hash)?.children[0]
  if (!(malla instanceof Mesh)) throw new Error(hash)
  return malla
}

/**
 * The x of the first vertex tells which shape a mesh shows, as the shapes here differ in it.
 */
const lugar = (m: Mesh) => m.geometry.getAttribute('position').getX(0)

// Ticks are counted in calls of cuadro. In mode 0 the first call still shows the old shape, so 4
// ticks need five calls and 0 ticks need one.
test.each([
  [0, 4, 5],
  [0, 0, 1],
  [1, 99, 13],
  [2, 99, 28],
  [3, 99, 53],
  [7, 0, 53],
])('a morph of mode %i over %i ticks arrives on tick %i', (modo, ticks, llega) => {
  const m = malla(0, 0, 0)
  const morph = new Morph(m, new Map([['00ab', [new Float32Array([1, 0, 0])]]]))
  // No shape has the key 0x99, so nothing starts. The next call finds '00ab' by its value, 0xab.
  morph.ir(0x99, modo, ticks)
  expect(morph.activo).toBe(false)
  morph.ir(0xab, modo, ticks)
  let n = 0
  // The bound of 100 makes a morph that never arrives fail the test instead of hanging it.
  while (morph.activo && n < 100) {
    expect(lugar(m)).toBeLessThan(1)
    morph.cuadro()
    n++
  }
  expect([n, lugar(m)]).toEqual([llega, 1])
})

test('a morph that begins during another one starts from the shape shown, and copies keep theirs', () => {
  const m = malla(0, 0, 0)
  // A clone shares its geometry with the original, so it stays at 0 only if the morph gives its
  // mesh positions of its own.
  const copia = m.clone()
  const morph = new Morph(
    m,
    new Map([
      ['0001', [new Float32Array([1, 0, 0])]],
      ['0002', [new Float32Array([0, 1, 0])]],
    ]),
  )
  morph.ir(1, 0, 4)
  for (let i = 0; i < 3; i++) morph.cuadro()
  // The first call shows the start, the next two a quarter each: 0.5.
  expect(lugar(m)).toBe(0.5)
  morph.ir(2, 0, 4)
  morph.cuadro()
  // The second shape has x = 0 and its first call shows where it starts from. Starting from the
  // file's shape would give 0 here instead of 0.5.
  expect(lugar(m)).toBe(0.5)
  expect(lugar(copia)).toBe(0)
})

test('a shine covers the faces of its objects, and changes shape with its piece', () => {
  const m = malla(...Array.from({ length: 8 * 3 }, (_, i) => i))
  const morph = new Morph(m, new Map([['0001', [new Float32Array(24)]]]))
  const material = new ShaderMaterial()
  // Vertices 0 to 3 get the entries 0 to 3, and vertices 4 to 7 get 260 to 263, which is 256 × 1 +
  // vertex. The shine on object 1 therefore takes the second four, as two triangles.
  const mapa = Array.from({ length: 8 }, (_, i) => (i < 4 ? 0 : 256) + i)
  const [brillo] = ponerBrillo(m, { mapa: [mapa], objetos: new Set([1]) }, material)
  expect([...(brillo.geometry.index?.array ?? [])]).toEqual([4, 5, 6, 4, 6, 7])
  morph.ir(1, 0, 0)
  morph.cuadro()
  // Vertex 5 began with x = 15. It reads 0 because the shine follows the positions that the morph
  // writes.
  expect(brillo.geometry.getAttribute('position').getX(5)).toBe(0)
  expect(ponerBrillo(m, { mapa: [[1]], objetos: new Set([1]) }, material)).toEqual([])
})

// ---- the doll

/** Hip, the head as bone 12 on top of it, and one mesh. */
function cuerpo(): Group {
  const cadera = new Object3D()
  cadera.name = 'hueso_0'
  const cabeza = new Object3D()
  cabeza.name = 'hueso_12'
  // The poses lift the hip to 1 m, which puts the head at 1.5 m; the test of the eyes counts on
  // that.
  cabeza.position.y = 0.5
  return new Group().add(cadera.add(cabeza), malla(0, 0, 0))
}

/** Poses of four frames that say who they are by their height. */
const pose = (n: number, gira = 0, [x, z] = [0, 0]) => ({
  cuadros: 4,
  huesos: [[clave(0, gira)]],
  raiz: Array.from({ length: 4 }, () => [x, 1000 + n, z]).flat(),
})

/**
 * Functions, so that each load gets fresh objects and no test sees what another one moved. The two
 * faces differ in x, 0 and 1.
 */
const MODELOS: Record<string, () => Object3D> = {
  'cuerpo.glb': cuerpo,
  'ojo.glb': () => new Group().add(malla(0, 0, 0)),
  'cara.glb': () => new Group().add(malla(0, 0, 0)),
  'risa.glb': () => new Group().add(malla(1, 0, 0)),
}

let poses: unknown = []
beforeEach(() => {
  // The record is built inside the call, so each fetch serves the poses that the running test has
  // set by then.
  vi.stubGlobal('fetch', (url: string) => servirArchivos({ 'assets/poses.json': poses })(url))
})

async function hacer(foto: Record<string, unknown> = {}, muneca: Record<string, unknown> = {}) {
  const sonidos: number[] = []
  const m = new Muneca({
    grupo: new Group(),
    cargarGlb: async url => {
      const hacer = MODELOS[url]
      // An unknown name throws, which is how a missing model makes loading reject.
      if (!hacer) throw new Error(url)
      return hacer()
    },
    foto: leerBloque({ muneca: { movs: 'poses.json', cuerpo: 'cuerpo.glb', ...muneca }, ...foto }),
    sonar: id => sonidos.push(id),
    jugador: new Object3D(),
  })
  // Loading has to come first: empezar takes pose 0 from the list that loading fills, and without
  // it nothing would play.
  await m.cargar()
  m.empezar()
  // Undoes the 1000 + n of the test poses, so the result is the number of the pose on show.
  const alto = () => Math.round((m.huesos[0]?.position.y ?? 0) * 1000) - 1000
  return { m, sonidos, alto }
}

// Pose 0 plays twice, because a value is read when a pose begins and plays after that one: 7 is
// read as the second pose begins, and leads to pose 1 as the third. Past the end the value is −1,
// which falls back on the list under '0', here pose 3.
test('the first value of the arrangement plays third, and after the last one comes one of the common ones', async () => {
  poses = [0, 1, 2, 3].map(n => pose(n))
  const { m, alto } = await hacer({ arreglo: [7, 8, 9], poses: { 7: 1, 8: [2], 0: [3] } })
  const vistas: number[] = []
  for (let i = 0; i < 32; i++) {
    if (i % 4 === 0) vistas.push(alto())
    m.cuadro()
  }
  // 9 leads nowhere: what was asked for has been played, and nothing else was.
  expect(vistas).toEqual([0, 0, 1, 2, 0, 3, 3, 3])
})

// 4096 units make a full turn, so 90° is 0x400. The 45° row is exactly 512, and a quarter is taken
// only above that.
test.each([
  [90, 0x400],
  [-90, -0x400],
  [45, 0],
  [180, 0x800],
  [(1500 / 4096) * 360, 0],
])('a pose that has turned by %d° at its end leaves %i of it to the doll', async (gira, toma) => {
  // The turn is complete from frame 2 on, so the pose surely ends in it.
  poses = [{ ...pose(0), huesos: [[clave(0, 0), clave(1, gira)]] }]
  const { m } = await hacer()
  const frente = () => {
    const v = new Vector3(0, 0, 1).applyQuaternion(
      (m.huesos[0] ?? m.raiz).getWorldQuaternion(new Quaternion()),
    )
    return Math.atan2(v.x, v.z) / ANG
  }
  for (let i = 0; i < 3; i++) m.cuadro()
  const antes = frente()
  m.cuadro()
  expect(m.ctrl.giro).toBe(toma)
  // She herself doesn't jump: what she hasn't taken over goes back a quarter of the way in this tick.
  const giro = (frente() - antes) * ANG
  // With the turn taken over, the doll turns by as much as the hip is turned back, and the two
  // cancel out. Otherwise 45° shrinks by 11.25° in the first of four ticks.
  const vuelve = toma ? 0 : (-gira / 4 / 180) * Math.PI
  // Sine and cosine are compared because the angles themselves may differ by a full turn.
  expect(Math.sin(giro)).toBeCloseTo(Math.sin(vuelve), 2)
  expect(Math.cos(giro)).toBeCloseTo(Math.cos(vuelve), 2)
})

test('one pose passes into the next within four ticks', async () => {
  poses = [pose(0, 0), pose(1, 40)]
  const { m } = await hacer({ arreglo: [1], poses: { 1: 1, 0: 1 } })
  const vistos = Array.from({ length: 12 }, () => {
    m.cuadro()
    return grados(m.huesos[0]?.quaternion ?? new Quaternion())
  })
  // Tick 8 begins pose 1, and each tick adds a quarter of 40°. Those 40° are about 455 units, too
  // few to be taken over as a turn.
  expect(vistos.slice(6, 12)).toEqual([0, 10, 20, 30, 40, 40])
})

test('the doll never leaves its circle, and says how far it was pushed', async () => {
  poses = [pose(0, 0, [0, 100])]
  // Facing 0x400 turns each step of 100 mm from z to x. The third step would reach 300, is held at
  // 250, and leaves −50 as the correction.
  const { m } = await hacer({}, { d: [0, 0x400, 0] })
  expect([m.ctrl.x, m.ctrl.z]).toEqual([100, 0])
  m.cuadro()
  expect(m.correccion).toEqual([0, 0, 0])
  m.cuadro()
  expect([m.ctrl.x, m.correccion[0]]).toEqual([250, -50])
})

test('events and sounds come at their frame; those of the last one never do', async () => {
  poses = [pose(0)]
  const { m, sonidos } = await hacer(
    {},
    {
      piezas: [
        { modelo: 'cara.glb', hueso: 12, hash: 'cara', mensaje: 0xba38, variantes: { '0005': 'risa.glb' } },
      ],
      eventos: { 0: [[2, 1, 0, 0, 5]] },
      sonidos: {
        0: [
          [1, 31],
          [3, 33],
          [4, 34],
        ],
      },
    },
  )
  const cara = primera(m, 'cara')
  expect([sonidos, lugar(cara)]).toEqual([[31], 0])
  m.cuadro()
  // Events are handled before the morphs advance, so a change without duration shows in the same
  // tick.
  expect(lugar(cara)).toBe(1)
  m.cuadro()
  m.cuadro()
  // Frame 4 is numbered 0 when sounds are compared, so the one set for 4 is not reached.
  expect(sonidos).toEqual([31, 33])
})

test('the eyes look where they are told, as far as they turn', async () => {
  poses = [pose(0)]
  const ojo = (nombre: string) => ({ modelo: 'ojo.glb', hueso: 12, hash: nombre, nombre })
  const { m } = await hacer({}, { piezas: [ojo('ojo_i'), ojo('ojo_d')] })
  const uv = (n: string) => [...primera(m, n).geometry.getAttribute('uv').array].map(v => (v - 0.5) * 256)
  // Keeps the array itself, to show below that turning the eyes writes into it and does not
  // replace it.
  const memoria = primera(m, 'ojo_i').geometry.getAttribute('uv').array
  // Straight ahead: bone 12 is 1.5 m high, and the eyes sit 9 cm above it.
  m.mirar(0, 0, new Vector3(0, 1.59, 9))
  m.cuadro()
  for (const v of uv('ojo_i')) expect(v).toBeCloseTo(0, 3)
  // With z at 0.1 the point lies exactly sideways of the eyes, at 1024 units, and is held at 512.
  // That moves the picture by 32 of 256, with opposite signs for the two eyes.
  m.mirar(0, 3, new Vector3(50, 1.59, 0.1))
  for (let i = 0; i < 3; i++) m.cuadro()
  expect([uv('ojo_i')[0], uv('ojo_d')[0]]).toEqual([-32, 32])
  expect(primera(m, 'ojo_i').geometry.getAttribute('uv').array).toBe(memoria)
})

test('without a pose she stands still, and a pose that is missing is the first one', async () => {
  poses = []
  const { m } = await hacer()
  m.cuadro()
  expect(m.huesos[0]?.position.y).toBe(0)
  poses = [pose(0)]
  // 5 leads nowhere, so pose 0 plays on; then '0' asks for pose 9, which isn't there, and pose 0
  // takes its place. Twenty ticks are enough to get past both.
  const otra = await hacer({ arreglo: [5], poses: { 0: 9 } })
  for (let i = 0; i < 20; i++) otra.m.cuadro()
  expect(otra.alto()).toBe(0)
})

test.each([
  ['no doll', {}],
  ['a way out of the pack', { muneca: { movs: '../../secreto', cuerpo: 'a.glb' } }],
  ['a body from elsewhere', { muneca: { movs: 'a.json', cuerpo: 'https://x/a.glb' } }],
  ['a piece without a model', { muneca: { movs: 'a.json', cuerpo: 'a.glb', piezas: [{}] } }],
])('a record with %s makes no session', (_, foto) => {
  expect(() => leerBloque(foto)).toThrow(/photo session/)
})

test('a missing file rejects', async () => {
  poses = [pose(0)]
  await expect(hacer({}, { cuerpo: 'nada.glb' })).rejects.toThrow('nada.glb')
  // The stub serves only assets/poses.json, so another name ends in a 404.
  await expect(hacer({}, { movs: 'nada.json' })).rejects.toThrow('404')
})
