/*
 * Checks floors, walls, trap boxes and teardown on small stages built in memory. Each stage goes
 * through a game object that has already set up its collision data, so the tests ask questions
 * straight away. Hand-placed walls pin down the rules, while seeded random ones compare the fast
 * wall queries with slow reference answers. Wall and floor coordinates are in metres, trap boxes
 * in millimetres.
 */
import { Mesh, Raycaster, Vector3 } from 'three'
import { describe, expect, it } from 'vitest'
import { guardiaPrueba, juegoPrueba, pared, suelo, zqc } from './maqueta'
import { Muros } from './muros'

const juego = (partes: Parameters<typeof zqc>[0]) => juegoPrueba(zqc(partes), [])

/** Always the same numbers, so that a failure can be seen again. */
function dado(semilla = 1) {
  // The seed must not be 0, which would stay 0 for ever; from 1 the next state is 16807, and
  // results lie strictly between 0 and 1.
  return () => (semilla = (semilla * 16807) % 2147483647) / 2147483647
}

const muchas = (n: number, azar: () => number) =>
  Array.from({ length: n }, (_, i) => {
    const x = azar() * 40
    const z = azar() * 40
    // Flags cycle through 0, 1, 2 and 4, so a query with one bit passes a quarter of the walls and
    // meets the rest.
    return pared(x, z, x + azar() * 8 - 4, z + azar() * 8 - 4, [0, 1, 2, 4][i % 4])
  })

describe('floors', () => {
  const j = juego({ pisos: [suelo(-3, -3, 3, 3), suelo(-1, -1, 1, 1, 0.6), suelo(0, 0, 1, 1, 4)] })
  it.each([
    ['a step of 0.6 m is taken', 0.5, 0, 0.6],
    ['one a hair higher is not', 0.5, -0.01, 0],
    ['the higher of two within reach', 0.5, 3.5, 4],
    ['beside the step', 2, 5, 0],
    ['no floor', 9, 0, null],
  ])('%s', (_, x, y, h) => expect(j.alturaPiso(x, x, y)).toBe(h))

  it('takes a moving platform as one more floor', () => {
    const k = juegoPrueba(null, [], { pisoExtra: () => 1 })
    // With a step of 0.6 m, feet at 0.3 reach only 0.9, below the platform at 1; feet at 0.5 reach
    // 1.1.
    expect([k.alturaPiso(0, 0, 0.3), k.alturaPiso(0, 0, 0.5)]).toEqual([null, 1])
  })
})

describe('walls', () => {
  it('says who passes which', () => {
    // A flag names who passes: 4 lets sight through the first wall, 2 lets bit 2 through the
    // second.
    const j = juego({ paredes: [pared(0, -5, 0, 5, 4), pared(3, -5, 3, 5, 2)] })
    const en = (x: number) => new Vector3(x, 1, 0)
    expect(j.libre(en(-1), en(1))).toBe(true)
    expect(j.libre(en(2), en(4))).toBe(false)
    const empujado = (x: number, bit: number) => {
      const p = new Vector3(x, 0, 0)
      j.chocar(p, 0.3, bit)
      return p.x
    }
    expect(empujado(0.1, 2)).toBeCloseTo(0.3)
    expect(empujado(3.1, 2)).toBe(3.1)
    expect(empujado(3.1, 1)).toBeCloseTo(3.3)
    // On the line there is no way that leads out.
    expect(empujado(0, 1)).toBe(0)
  })

  it('pushes out as if every wall were asked in turn', () => {
    const azar = dado()
    const { muros, segs } = juego({ paredes: muchas(400, azar) })
    // Each push moves the point that the next wall sees, so the list order matters and is kept
    // here.
    const unaPorUna = segs.map(s => new Muros([s]))
    for (let i = 0; i < 500; i++) {
      const p = new Vector3(azar() * 44 - 2, 0, azar() * 44 - 2)
      const q = p.clone()
      const r = i % 2 ? 0.45 : 0.25
      muros.empujar(p, r, 2)
      for (const m of unaPorUna) m.empujar(q, r, 2)
      expect(p.distanceTo(q)).toBeLessThan(1e-9)
    }
  })

  it('meets the same walls as a ray through all triangles', () => {
    const azar = dado(7)
    const j = juego({ paredes: muchas(300, azar) })
    // A plain mesh over the same geometry uses the library's own ray test as reference.
    const llana = new Mesh(j.vista.geometry, j.vista.material)
    const rayo = new Raycaster()
    let tocados = 0
    for (let i = 0; i < 300; i++) {
      const o = new Vector3(azar() * 50 - 5, 1 + azar() * 3, azar() * 50 - 5)
      rayo.set(o, new Vector3(azar() - 0.5, (azar() - 0.5) * 0.3, azar() - 0.5).normalize())
      rayo.far = azar() * 30
      const [a] = rayo.intersectObject(j.vista)
      const [b] = rayo.intersectObject(llana)
      // A miss counts as -1, so a hit on one side only fails.
      expect(a?.distance ?? -1).toBeCloseTo(b?.distance ?? -1, 4)
      if (!a) continue
      tocados++
      expect(Math.abs(a.face!.normal.dot(b.face!.normal))).toBeCloseTo(1, 4)
    }
    // Without enough hits the loop would merely compare misses.
    expect(tocados).toBeGreaterThan(50)
  })
})

it('finds points in trap boxes, edges included', () => {
  const j = juego({
    triggers: [
      {
        tipo: 'trap',
        nombre: 'asiato',
        caja: [
          [0, 0, 0],
          [1000, 2000, 1000],
        ],
      },
      {
        tipo: 'trap',
        nombre: 'otro',
        caja: [
          [0, 0, 0],
          [9000, 9000, 9000],
        ],
      },
    ],
  })
  expect(j.enTrampa('asiato', new Vector3(1000, 0, 1000))).toBe(true)
  expect(j.enTrampa('asiato', new Vector3(1001, 0, 0))).toBe(false)
  // The point lies inside this box, but its name is not among the known traps, so setup drops it.
  expect(j.enTrampa('otro', new Vector3())).toBe(false)
})

it('leaves nothing in the scene, however often it was set up', () => {
  const g = guardiaPrueba([{ p: [0, 0] }])
  const j = juegoPrueba(zqc({ paredes: [pared(0, 0, 1, 0)] }), [g])
  const mundo = j.ctx.mundo.children.length
  const cuerpo = g.o.children.length
  // Setting up again must first remove the old meshes, or the counts would grow.
  j.preparar()
  expect([j.ctx.mundo.children.length, g.o.children.length]).toEqual([mundo, cuerpo])
  j.destruir()
  expect([j.ctx.mundo.children.length, g.o.children.length]).toEqual([0, cuerpo - 2])
})
