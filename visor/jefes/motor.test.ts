/*
 * Pins down the whole-number helpers, the two-layer motion player and the posing of bones with
 * exact expected values. Motions and skeletons are synthetic, so nothing is loaded. Layer state
 * changes only through ticks, so each test asks for a motion, ticks, then reads angles or end
 * signals.
 */
import { Quaternion, Vector3 } from 'three'
import { expect, it } from 'vitest'
import { aplicarPose } from './cuerpo'
import { esqueleto, movimientos } from './maqueta'
import { Motor } from './motor'
import { difS, dir4096, type Giro, nearExp, nearExp4P, nearSpeed, nearTimeP, ratan2, rotY } from './numeros'

it('turns and approaches in whole numbers, the shorter way', () => {
  expect([difS(0, 2048), difS(2048, 0), difS(1, 4095)]).toEqual([2048, 2048, 2])
  expect([dir4096(1, 0), dir4096(0, -1), dir4096(-1, 0)]).toEqual([1024, 2048, 3072])
  expect(ratan2(-1, 0)).toBe(-1024)
  // Crosses zero: 4090 counts as -6, and a quarter of the 16 left gives -2, unwrapped.
  expect(nearExp4P(4090, 10)).toBe(-2)
  expect([nearExp(0, 7, 8), nearExp(0, 9, 8), nearExp(0, -17, 8)]).toEqual([7, 1, -2])
  expect([nearSpeed(0, 5, 9), nearSpeed(9, 5, 3)]).toEqual([5, 6])
  // Steps are capped at 15: 4000 becomes -96, and 200 * 256 / 4096 truncates to 12, giving -84.
  expect([nearTimeP(0, 1000, 0), nearTimeP(0, 1000, 1), nearTimeP(4000, 104, 99)]).toEqual([1000, 500, -84])
  expect(rotY(1024, { x: 0, y: 3, z: 1 }).toArray()).toEqual([1, 3, expect.closeTo(0)])
})

it('signals the end of a pass one frame ahead, and begins anew', () => {
  const m = new Motor(movimientos(2, 2), 2)
  m.accion(0, 0)
  const fines = [1, 2, 3, 4].map(() => {
    m.tick()
    return m.isEnd
  })
  expect(fines).toEqual([1, 0, 1, 0])
  expect(m.altura).toBe(900)
  expect(m.paso).toEqual({ x: 0, z: 50 })
})

it('blends into a pose and holds it', () => {
  const m = new Motor(movimientos(1, 1), 1)
  m.rots[0] = [4000, 2048, 0]
  m.accion(0, 3)
  const visto: number[] = []
  for (let i = 0; i < 6; i++) {
    m.tick()
    visto.push(m.rots[0][0])
  }
  // The weights are 1/4, 1/3, 1/2 and 1 of what is left, truncated: 96 gives 24, 72 gives 23, 49
  // gives 24, then the last 25 wrap to 0.
  expect(visto).toEqual([4024, 4047, 4071, 0, 0, 0])
  expect(m.info1.modo).toBe(0)
})

it('lets another motion take some of the bones, and gives them back', () => {
  const datos = movimientos(3, 1, 1, 4)
  // One-frame motions are all zeros otherwise, so 500 shows which layer wrote a bone.
  datos.clips['anim 1'].rot.fill(500)
  const m = new Motor(datos, 3)
  m.accion(0, 0)
  m.tick()
  m.override(1, 0, 0b110)
  m.tick()
  expect(m.rots.map(r => r[0])).toEqual([0, 500, 500])
  // The base stood still: it is woken up to take its bones back.
  m.override(1, 0, 0)
  m.tick()
  expect(m.rots.map(r => r[0])).toEqual([0, 0, 0])
  // One that doesn't exist plays nothing, step after step.
  m.accion(99, 0)
  m.tick()
  m.tick()
  expect(m.rots.map(r => r[0])).toEqual([0, 0, 0])
})

it('aims a bone within the model after its motion, and its children with it', () => {
  const o = esqueleto(3)
  const huesos = [0, 1, 2].map(i => o.getObjectByName(`hueso_${i}`) ?? null)
  const rots: Giro[] = [
    [0, 1024, 0],
    [300, 0, 0],
    [0, 0, 200],
  ]
  // Bone 1 is already pitched by 300, so turning it about its own tilted axis would miss the
  // expected direction.
  const ajuste: Giro[] = [
    [0, 0, 0],
    [0, 512, 0],
    [0, 0, 0],
  ]
  const frente = (i: number) => {
    o.updateMatrixWorld(true)
    return new Vector3(0, 0, 1).applyQuaternion(
      huesos[i]?.getWorldQuaternion(new Quaternion()) ?? new Quaternion(),
    )
  }
  aplicarPose(huesos, [-1, 0, 1], rots, null, 0.9)
  expect(huesos[0]?.position.y).toBe(0.9)
  // Taken before the second pose, which overwrites the bones.
  const sin = [frente(1), frente(2)]
  aplicarPose(huesos, [-1, 0, 1], rots, ajuste)
  sin.forEach((v, i) => {
    // An eighth of a turn about the model's own vertical.
    const debe = v.applyAxisAngle(new Vector3(0, 1, 0), Math.PI / 4)
    expect(frente(i + 1).distanceTo(debe)).toBeLessThan(1e-6)
  })
})
