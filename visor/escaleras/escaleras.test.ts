/*
 * Follows a motion's path from start to end on made-up clips and floors. `datos` joins a clip, a
 * floor lookup and a starting point into the input of `iniciarMotion`; the resulting path is then
 * sampled, moved or ended, and the feet are read from a point that is overwritten.
 */
import { describe, expect, test } from 'vitest'
import { caderaEn, cuadroMotion, type DatosMotion, finMotion, iniciarMotion, moverMotion, rotarPaso } from '.'

const N = 31
/** Climbs by so many metres in a second, then steps 0.6 m forward. */
const clip = (sube: number, desde = 940) => ({
  cuadros: N,
  altura: Array.from({ length: N }, (_, f) => desde + (sube * 1000 * f) / (N - 1)),
  paso: Array.from({ length: N }, (_, f) => [0, f === N - 1 ? 600 : 0]).flat(),
})
/** Floors at these heights, for x and z near the start or anywhere. */
const pisos =
  (...alturas: number[]): DatosMotion['piso'] =>
  (_x, y, _z, alcance) =>
    alturas.filter(h => h <= y && h >= y - alcance).sort((a, b) => b - a)[0] ?? null

const datos = (mas: Partial<DatosMotion> = {}): DatosMotion => ({
  clip: clip(3),
  dir: 2048,
  pos: { x: 1, y: 0, z: 2 },
  postura: 0,
  posturaFin: -1,
  flags: 0,
  piso: pisos(0, 3),
  ...mas,
})

test.each([
  [0, [0, 100]],
  [1024, [100, 0]],
  [2048, [0, -100]],
])('a step forward in direction %i', (dir, debe) => {
  // Rounding a tiny negative sum gives -0, which `toEqual` tells from 0; adding 0 clears the sign.
  expect(rotarPaso(0, 100, dir).map(v => Math.round(v) + 0)).toEqual(debe)
})

describe('a ladder', () => {
  test('the feet stay below while the hip climbs, and end on the upper floor', () => {
    const m = iniciarMotion(datos())
    expect([m.escalera, m.ref, m.posturaFin]).toEqual([true, 0, 0])
    const p = { x: 9, y: 9, z: 9 }
    cuadroMotion(m, 0.5, p)
    expect(p).toEqual({ x: 1, y: 0, z: 2 })
    expect(caderaEn(m, 0.5)).toBeCloseTo(2.44)
    // The last hip is at 3.94, so the search from 4.24 reaches down to 1.74 and meets the floor at
    // 3. Without a floor, the standing height of 1.1 is taken off the hip instead.
    finMotion(m, p, pisos(0, 3))
    expect([p.y, p.z]).toEqual([3, expect.closeTo(1.4, 5)])
    finMotion(m, p, pisos())
    expect(p.y).toBeCloseTo(3.94 - 1.1)
  })

  test('downwards from an edge: the height comes from his control point, not from the floor far below', () => {
    // The search goes from 4.15 down to 1.55 and misses the ground at 0, so the reference stays at
    // the feet's own 3.
    const m = iniciarMotion(datos({ clip: clip(-3), pos: { x: 0, y: 3, z: 0 }, ctlY: 4.1, piso: pisos(0) }))
    const p = { x: 0, y: 0, z: 0 }
    expect(m.ref).toBe(3)
    finMotion(m, p, pisos(0))
    expect(p.y).toBe(0)
  })

  test('moved on the way, it goes on from there at its own height', () => {
    const m = iniciarMotion(datos())
    const p = { x: 0, y: 0, z: 0 }
    moverMotion(m, 0.5, 5, 5)
    cuadroMotion(m, 1, p)
    expect([p.x, p.y]).toEqual([5, 0])
    expect(p.z).toBeCloseTo(4.4)
  })
})

// In the last two rows the hip starts at 0.3 and sinks by 1, which selects the search under the
// last pose, from 0 - 0.7 + 0.4 = -0.3.
test.each([
  ['a height given', { flags: 4, y6: 600, ctlY: 1.1 }, 0.5],
  ['its flag missing', { flags: 0, y6: 600, ctlY: 1.1 }, 0],
  // From a low place down onto a floor: the last pose stands on it, at 0.1 + 0.496 − (−0.7).
  ['out of a duct', { clip: clip(-1, 300), postura: 3, posturaFin: 1, piso: pisos(-1) }, -1 + 0.496 + 0.7],
  ['no floor there', { clip: clip(-1, 300), postura: 3, piso: pisos() }, 0],
])('the reference floor: %s', (_, mas, ref) => {
  expect(iniciarMotion(datos(mas)).ref).toBeCloseTo(ref)
})

test('a clip without steps or heights stays where it is', () => {
  const m = iniciarMotion(datos({ clip: { cuadros: 0, altura: [] } }))
  expect([m.n, m.escalera, m.cadera[0]]).toEqual([1, false, expect.closeTo(1.1)])
})
