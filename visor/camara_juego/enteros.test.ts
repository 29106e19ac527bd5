/*
 * Pins the exact integer results of the camera arithmetic, since a rounding changed by one unit
 * alters where a value snaps. Single-number helpers are checked first through a table, then the
 * in-place vector steps, and last the conversions between camera, target and rotation.
 */
import { describe, expect, test } from 'vitest'
import {
  and12,
  clamp,
  dirVec3,
  makeCamera,
  makeRotate,
  makeTarget,
  nearExp2,
  nearExp4,
  nearPhase,
  nearRange,
  nearTime,
  ratan2,
  rcos,
  rsin,
  s16,
  sat,
  TIME_INV,
  vec,
  vecDir2,
  vecExp4P,
  vecTime,
} from './enteros'

// Quotients drop their fraction towards zero: halving −5 gives −2, not −3. `nearPhase` may leave
// 0..4095 on purpose: 100 seen from 4000 becomes 4196, only 196 away.
test.each([
  [and12(-1), 4095],
  [and12(4096 + 7), 7],
  [s16(32768), -32768],
  [s16(-32769), 32767],
  [sat(40000), 32767],
  [sat(-40000), -32768],
  [ratan2(0, -1), 2048],
  [ratan2(1, 1), 512],
  [vecDir2(-1, 0), 3072],
  [rsin(1024), 4096],
  [rcos(1024), 0],
  [rcos(2048 + 4096), -4096],
  [rsin(-100), -rsin(100)],
  [nearExp2(0, 1), 1],
  [nearExp2(0, -5), -2],
  [nearExp4(0, 3), 3],
  [nearExp4(0, 4), 1],
  [nearExp4(0, -7), -1],
  [nearPhase(4000, 100), -96],
  [nearPhase(100, 4000), 4196],
  [nearPhase(2048, 0), 2048],
  [nearTime(10, 50, 0), 50],
  [nearTime(0, -100, 2048), -50],
  [nearRange(0, 900, 500), 400],
  [nearRange(2000, 900, 500), 1400],
  [nearRange(700, 900, 500), 700],
  [clamp(5, 10, 0), 0],
])('case %#', (es, debe) => {
  // `toBe` tells −0 from 0, so a helper that returns −0 fails here.
  expect(es).toBe(debe)
})

test('the parts of the way by ticks that are left', () => {
  expect(TIME_INV).toEqual([0, 2048, 1365, 1024, 819, 682, 585, 512, 455, 409, 372, 341, 315, 292, 273, 256])
})

test('a timed approach moves evenly and lands on its last tick', () => {
  const v = vec(0, 0, 0)
  const meta = vec(16000, -16000, 0)
  const pasos: number[] = []
  // Counts above 15 use the last table entry, 256/4096, so the first step is a sixteenth of 16000.
  for (let n = 30; n >= 0; n--) {
    const antes = v.x
    vecTime(v, meta, n)
    pasos.push(v.x - antes)
  }
  expect(pasos[0]).toBe(1000)
  expect(pasos[15]).toBe(Math.trunc(((16000 - pasos.slice(0, 15).reduce((a, b) => a + b)) * 256) / 4096))
  expect(v).toEqual(meta)
  expect(pasos.at(-1)).toBeGreaterThan(0)
})

test('a rotation takes the short way', () => {
  const v = vec(0, 4000, 0)
  vecExp4P(v, vec(0, 100, 0))
  // 4000 is first rewritten as −96; a quarter of the 196 to go is 49, and the result isn't wrapped
  // back.
  expect(v.y).toBe(-47)
})

describe('camera and target', () => {
  test.each([
    [0, 0, 1000, [0, 0, 1000]],
    [0, 2048, 1000, [0, 0, -1000]],
    [0, 1024, 500, [500, 0, 0]],
    [1024, 0, 800, [0, -800, 0]],
    // The inner division rounds down, the outer one towards zero.
    [640, 2048, 10000, [0, -8315, -5556]],
    [640, 300, 10000, [2465, -8315, 4978]],
  ])('pitch %i, yaw %i, length %i', (x, y, largo, debe) => {
    const d = dirVec3(vec(x, y, 0), largo)
    expect([d.x, d.y, d.z]).toEqual(debe)
  })

  test('straight below', () => {
    const out = { rot: vec(), track: 0 }
    makeRotate(vec(0, 1000, 0), vec(0, 0, 0), out)
    expect(out).toEqual({ rot: vec(1024, 0, 0), track: 1000 })
  })

  test('there and back; positions stay within 16 bits', () => {
    const c = vec()
    const t = vec()
    makeCamera(c, vec(100, 1500, 200), vec(640, 2048, 0), 10000)
    makeTarget(c, t, vec(640, 2048, 0), 10000)
    expect(t).toEqual(vec(100, 1500, 200))
    // Yaw 2048 looks along −Z, so the camera belongs at 32000 + 5000 = 37000 and saturates instead
    // of wrapping to a negative number.
    makeCamera(c, vec(0, 0, 32000), vec(0, 2048, 0), 5000)
    expect(c.z).toBe(32767)
  })
})
