/*
 * Runs the arcs in a plain three group, with no renderer, and reads the results from the scene
 * itself: its children, their corners and the `dispose` calls. Each test starts from an empty
 * `mundo`, so `children[0]` is the first object made in that test. The arcs draw random numbers,
 * so checks on trembling points allow a few millimetres.
 */
import { Group, type Mesh, Vector3 } from 'three'
import { beforeEach, expect, test, vi } from 'vitest'
import { ArcoPlasma, MODO_PLASMA, Plasma, PlasmaL } from './index'

vi.mock('../compartidos', () => ({ texturaCompartida: () => null }))

let mundo: Group
beforeEach(() => {
  mundo = new Group()
})

/** Ticks for which it shows. */
function vida(x: { cuadro(): boolean }): number {
  let n = 0
  while (x.cuadro()) n++
  return n
}
/**
 * The corners are in metres, so 1000 brings them to the millimetres in which arcs are given.
 */
const punta = (i: number) => {
  const { position } = (mundo.children[0] as Mesh).geometry.attributes
  return new Vector3().fromBufferAttribute(position, i).multiplyScalar(1000)
}

test('arcs show for their ticks and are gone with all that they made', () => {
  const a = new Plasma(mundo, [0, 0, 0], [0, 1000, 0])
  const b = new PlasmaL(mundo, [0, 0, 0], [0, 1000, 0])
  expect(mundo.children.some(o => o.visible)).toBe(false)
  const soltar = mundo.children.map(o => vi.spyOn((o as Mesh).geometry, 'dispose'))
  // With its default `cuadros` of 1, `Plasma` shows at `t` 0 and 1; `PlasmaL`, with 2, shows at 0,
  // 1 and 2.
  expect([vida(a), vida(b), mundo.children.length]).toEqual([2, 3, 0])
  a.quitar()
  for (const s of soltar) expect(s).toBeCalledTimes(1)
})

test('an arc runs from one end to the other, and follows its bones', () => {
  const p = new Plasma(mundo, [0, 0, 0], [1000, 0, 0], { cuadros: 99, modo: MODO_PLASMA.firme })
  for (const [a, b] of [
    [
      [0, 0, 0],
      [1000, 0, 0],
    ],
    [
      [0, 500, 0],
      [0, 500, -2000],
    ],
    [
      [5, 5, 5],
      [5, 5, 5],
    ],
  ] as const) {
    p.cuadro([...a], [...b])
    expect(punta(0).distanceTo(new Vector3(...a))).toBeLessThan(2)
    // The last segment ends in its second corner.
    expect(punta(15 * 6 + 1).distanceTo(new Vector3(...b))).toBeLessThan(4)
  }
})

test('a bolt whose tip is free wanders off by its reach a tick; its start stays', () => {
  const p = new Plasma(mundo, [0, 0, 0], [0, 0, 0], { modo: MODO_PLASMA.punta, largoPunta: 400, cuadros: 9 })
  let antes = new Vector3()
  for (let i = 0; i < 5; i++) {
    p.cuadro([9, 9, 9], [9, 9, 9])
    const ahora = new Vector3(...p.b)
    // Each component of a step is truncated, which loses under 1 mm an axis, so 400 falls short by
    // less than 3.
    expect(Math.abs(ahora.distanceTo(antes) - 400)).toBeLessThan(3)
    antes = ahora
  }
  expect(p.a).toEqual([0, 0, 0])
})

test('a glow over a body keeps to its two bones', () => {
  const x = new ArcoPlasma(mundo)
  const [a, b] = [new Vector3(1, 1, 1), new Vector3(2, 1, 1)]
  x.actualizar(a, b)
  const luces = mundo.children[0].children
  expect([luces[0].position.distanceTo(a), luces[6].position.distanceTo(b)]).toEqual([0, 0])
  for (const s of luces.slice(0, 7)) expect(Math.abs(s.position.y - 1)).toBeLessThan(0.051)
  x.quitar()
  x.quitar()
  expect(mundo.children).toEqual([])
})
