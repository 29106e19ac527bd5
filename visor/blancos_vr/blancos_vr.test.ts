/*
 * Shoots, blasts and messages `Blancos` in small rooms, and checks what breaks, what comes back
 * and what stands in the way. `montar` builds weapons, devices and targets afresh, loads the
 * targets and runs one tick, which hooks them into the weapons; from then on shots and blasts
 * reach them by themselves. The room's callbacks push into arrays that the tests compare. Bullets
 * all fly the same way: from 1.25 m up, along +x.
 */
import { BoxGeometry, Group, Mesh, type Object3D, Vector3 } from 'three'
import { expect, test } from 'vitest'
import { montar as montarArmas } from '../armas/maqueta'
import { WP } from '../comun/equipo'
import { PALABRA } from '../comun/palabras'
import { guardiaPrueba, pared, suelo, zqc } from '../juego/maqueta'
import { type ActorBlanco, Blancos, type SensoresBlancos } from './index'

const ESTE = new Vector3(1, 0, 0)
const OJO = new Vector3(0, 1.25, 0)

const actor = (tipo: string, p: number[][], opts: Record<string, unknown> = {}, mas = {}): ActorBlanco => ({
  tipo,
  nombre: 0x1_0007,
  puntos: p.map(q => ({ p: q })),
  opts,
  ...mas,
})
/** Hangs where a shot from the eye along +x meets it. */
const enMira = (x: number, opts = {}, mas = {}) => actor('VRBOX', [[x * 1000, 1250, 0]], opts, mas)

interface Montaje {
  actores?: ActorBlanco[]
  muro?: number
  guardia?: number
  puerta?: number
}

/** A player with a pistol and mines, and the room's targets, hooked in. */
async function montar({ actores = [], muro, guardia, puerta = 99 }: Montaje = {}) {
  const hz = zqc({
    pisos: [suelo(-50, -50, 50, 50)],
    paredes: muro === undefined ? [] : [pared(muro, -50, muro, 50)],
  })
  const gente = guardia === undefined ? [] : [guardiaPrueba([{ p: [guardia, 0] }])]
  const ctx = { tope: (_o: Vector3, _d: Vector3, lejos: number) => Math.min(lejos, puerta) }
  const m = montarArmas(gente, { [WP.TERVIK]: 90, [WP.FENNICK]: 9 }, { hz, ctx })
  const sensores: SensoresBlancos = { explosion() {} }
  const explosion = m.armas.explosion.bind(m.armas)
  // As the page does: devices hear of each blast of the weapons.
  m.armas.explosion = (p, daño, arma) => {
    // Looked up at the call, so this is the targets' own hook once they are in place.
    sensores.explosion(p)
    return explosion(p, daño, arma)
  }
  const paredes: Object3D[] = []
  const sonidos: number[] = []
  const procs: unknown[] = []
  const cuenta: number[][] = []
  const b = new Blancos({
    grupo: new Group(),
    cargarGlb: async ruta => {
      if (ruta === 'falta') throw new Error(ruta)
      const o = new Group()
      o.add(new Mesh(new BoxGeometry().translate(0, 0.5, 0)))
      return o
    },
    actores,
    armas: () => m.armas,
    sensores: () => sensores,
    sonar: id => sonidos.push(id),
    paredes: () => paredes,
    alRomperProc: proc => procs.push(proc),
    alRomper: (...n) => cuenta.push(n),
  })
  await b.cargar()
  // A full tick: targets on a route have already moved one step when a test begins.
  b.cuadro()
  return { ...m, b, sensores, paredes, sonidos, procs, cuenta, bala: () => m.armas.bala(OJO, ESTE, 1, 64) }
}
const tras = (b: Blancos, n: number) => {
  for (let i = 0; i < n; i++) b.cuadro()
}

// The one at -2 is behind the eye; of the others the nearer wins though listed later, since
// `primero` shortens its reach with each find.
test('a bullet breaks the first target on its way, and ends there', async () => {
  const m = await montar({ actores: [enMira(6), enMira(3, { e: [{ proc: 5 }] }), enMira(-2)] })
  expect(m.bala().impacto.x).toBeCloseTo(3)
  expect([m.b.vivos.length, m.b.rotos, m.b.total, m.cuenta, m.procs, m.sonidos]).toEqual([
    2,
    1,
    3,
    [[1, 3]],
    [5],
    [41],
  ])
})

test.each<[string, Montaje, number]>([
  ['a wall before it', { muro: 2 }, 0],
  ['a wall at its back', { muro: 3.2 }, 1],
  ['a door before it', { puerta: 2 }, 0],
  ['a guard before it', { guardia: 2 }, 0],
  ['a guard behind it', { guardia: 5 }, 0],
])('a bullet with %s', async (_, op, rotos) => {
  const m = await montar({ ...op, actores: [enMira(3)] })
  m.bala()
  expect(m.b.rotos).toBe(rotos)
})

// The bullet passes 0.7 m beside the centre: inside the radius of 1 for a panel with a model,
// outside the 0.45 for a target without one.
test.each([
  ['panel', 1],
  ['falta', 0],
])('a wall panel is as wide as its model: %s', async (modelo, rotos) => {
  const m = await montar({ actores: [actor('VRBOX2', [], { p: [3000, 250, 700], k: [1] }, { modelo })] })
  m.bala()
  expect(m.b.rotos).toBe(rotos)
})

/** Across the way, 3 m ahead. */
const VIDRIO = { opts: { p: [3000, 1000, 0], d: [0, 1024, 0], s: [1000, 800] } }

test('a pane holds three bullets, and then lets them through', async () => {
  const m = await montar({ actores: [enMira(6)] })
  const v = m.b.agregarVidrio(VIDRIO)
  const { opacity } = v!.malla.material
  expect(m.bala().impacto.x).toBeCloseTo(3)
  expect(v!.malla.material.opacity).toBeCloseTo(opacity + 0.18)
  m.bala()
  expect([v!.vivo, m.b.rotos]).toEqual([true, 0])
  m.bala()
  expect([v!.vivo, m.b.rotos, m.b.total, m.sonidos]).toEqual([false, 0, 1, [62, 62, 63]])
  m.bala()
  expect(m.b.rotos).toBe(1)
})

test('a pane behind a shut door, a wall or a guard stays whole; one blast near it breaks it', async () => {
  // The wall shortens the ray given to `vidrioEn`; the door leaves the pane noted at 3 but stops
  // the bullet at 2; a guard who is hit makes the hook return before it harms the pane.
  for (const op of [{ puerta: 2 }, { muro: 2 }, { guardia: 2 }]) {
    const m = await montar(op)
    const v = m.b.agregarVidrio(VIDRIO)
    for (let i = 0; i < 2; i++) m.bala()
    expect(v?.aguanta).toBe(3)
    m.armas.explosion(new Vector3(3, 1, 1.9))
    expect(v?.vivo).toBe(false)
  }
})

// Reach goes by axis, not by straight distance: (1.9, 1.9, 1.9) is 3.3 m off and still takes 128.
test.each([
  [[1, 1, 1], 256],
  [[1.5, 0, 0], 128],
  [[1.9, 1.9, 1.9], 128],
  [[2.01, 0, 0], 0],
])('a blast %s m off takes %s, once, though it passes weapons and devices', async (lejos, daño) => {
  const m = await montar({ actores: [actor('VRBOX4', [[0, 9000, 0]], { l: [1000], i: [] })] })
  const [b] = m.b.todos
  m.armas.explosion(b.centro.clone().add(new Vector3(...lejos)))
  expect(b.vida).toBe(1000 - daño)
  // Started by the devices, with `enExplosion` unset, so it counts on its own; in the blast above,
  // the flag kept the devices' hook silent.
  m.sensores.explosion(b.centro)
  expect(b.vida).toBe(1000 - daño - 256)
})

test('a target with a life falls when it is spent, and bursts below', async () => {
  const m = await montar({
    actores: [actor('VRBOX4', [[0, 4000, 0]], { l: [256], c: [{ proc: 'a1' }], t: [5] })],
  })
  const [b] = m.b.todos
  // Spending the life exactly leaves 0 and no fall: the next hit starts it.
  m.b.golpe(b, 256)
  expect([b.cae, b.vida]).toEqual([0, 0])
  m.b.golpe(b, 1)
  expect([b.cae, m.procs, m.b.rotos]).toEqual([1, [0xa1], 0])
  let n = 0
  while (b.vivo && n < 100) {
    m.b.cuadro()
    n++
  }
  expect(n).toBe(24)
  expect(b.centro.y).toBeLessThan(2.5)
  // `t` asks for 5 ticks, but `vuelve` gives at least 30.
  tras(m.b, 29)
  expect(b.vivo).toBe(false)
  tras(m.b, 1)
  expect([b.vivo, b.centro.y, m.b.rotos]).toEqual([true, 4, 1])
})

test('targets travel their round, wait for their word, and one whose points coincide stays', async () => {
  const ronda = [
    [0, 0, 0],
    [1000, 0, 0],
  ]
  const m = await montar({
    actores: [
      actor('VRBOX', ronda, { s: [300] }),
      actor('VRBOX4', ronda, { s: [300], h: [] }),
      actor('VRBOX', [ronda[0], ronda[0]], { s: [300] }),
      actor('VRBOX', ronda, { s: [1e9] }),
    ],
  })
  // The fourth covers a million metres a tick and has no check of its own: its ticks only have to
  // end.
  const [va, espera, quieto] = m.b.todos
  tras(m.b, 3)
  // Four ticks with the one in `montar`: 4 × 0.3 = 1.2 m on a leg of 1 m, so 0.2 is already spent
  // on the way back.
  expect(va.centro.toArray()).toEqual([expect.closeTo(0.8), 0.5, 0])
  expect(espera.centro.toArray()).toEqual([0, 1, 0])
  expect(quieto.centro.x).toBe(0)
  m.b.mensaje(0x0007, PALABRA.START)
  tras(m.b, 1)
  expect(espera.centro.x).toBeCloseTo(0.3)
})

test('fixed ones and panels stand in the way until they break; one that comes back does not', async () => {
  const m = await montar({
    actores: [
      actor('VRBOX2', [], { p: [3000, 1250, 0], u: [1] }, { modelo: 'caja' }),
      actor('VRBOX2', [], { p: [9000, 0, 0], k: [1], w: [0] }, { modelo: 'falta' }),
      actor('VRBOX2', [], { p: [9000, 0, 0], w: [0] }),
      enMira(20),
      actor('VRBOX', []),
    ],
  })
  const [caja, panel] = m.b.todos
  // The last actor has no point and is dropped. Walls go to the box, which has no `w`, and to the
  // panel, which blocks even with `w` at 0.
  expect([m.b.total, m.paredes.length, panel.centro.y, panel.panel]).toEqual([4, 2, 1, 'z'])
  expect(caja.obj?.position.toArray()).toEqual([3, 0.75, 0])
  m.bala()
  expect([m.paredes.length, caja.obj?.visible]).toEqual([1, false])
  tras(m.b, 30)
  expect([caja.vivo, caja.obj?.visible, m.paredes.length]).toEqual([true, true, 1])
  m.b.mensaje(7, PALABRA.KILL)
  // Longer than the 30 ticks that the box takes to return: a killed target stays away, and isn't
  // counted as broken.
  tras(m.b, 40)
  expect([m.b.vivos.length, m.b.rotos, m.paredes.length]).toEqual([0, 1, 0])
})

test('a mine before a target goes off and breaks it, whatever its life', async () => {
  const m = await montar({ actores: [actor('VRBOX4', [[5000, 500, 600]], { l: [9999], i: [] })] })
  m.armas.crearMina(new Vector3(5, 0, 0), 0, true)
  m.b.cuadro()
  expect([m.b.rotos, m.armas.minas[0].disparada]).toEqual([1, true])
})

test('weapons are wrapped once, and get back just what they had', async () => {
  const m = await montar({ actores: [enMira(3)] })
  const { explosion, pared, bala } = m.armas
  tras(m.b, 1000)
  expect([m.armas.explosion, m.armas.pared, m.armas.bala]).toEqual([explosion, pared, bala])
  const otro = m.armas.pared
  // Wrapped once more on top, `pared` can't be put back by `soltar`; the targets' layer stays
  // below and just passes the answer on.
  m.armas.pared = (...a) => otro(...a)
  m.b.agregarVidrio(VIDRIO)
  m.b.soltar()
  // `bala` was inherited before, so its hook is deleted rather than overwritten.
  expect(Object.hasOwn(m.armas, 'bala')).toBe(false)
  expect(m.bala().impacto.x).toBeGreaterThan(9)
  expect(m.b.rotos).toBe(0)
})
