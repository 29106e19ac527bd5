/*
 * Runs the arm solver and the two-handed grip on bare three.js objects, so that the expected
 * places can be worked out by hand. The arm tests set a hand, call the update and read back where
 * each part begins and ends. The grip tests feed one tracker a run of positions, and there the
 * order counts, since what it holds already decides which limits apply next.
 */
import { Object3D, Scene, Vector3 } from 'three'
import { expect, test, vi } from 'vitest'
import { BrazosVR, type JuegoBrazos } from './brazos'
import { DosManos } from './dos_manos'

const OJOS = new Vector3(0, 1.6, 0)

function armar(yaw = 0) {
  const escena = new Scene()
  const tramo = (largo: number) => ({ obj: new Object3D(), largo })
  const lado = () => [tramo(0.3), tramo(0.28)] as const
  const brazos: JuegoBrazos = { right: lado(), left: lado() }
  const manos = { right: new Object3D(), left: new Object3D() }
  // A hand without a parent counts as absent and hides its arm, so both must be in the scene.
  escena.add(manos.right, manos.left)
  const vr = new BrazosVR(escena)
  const poner = (mas: Partial<Parameters<BrazosVR['actualizar']>[0]> = {}) =>
    vr.actualizar({ brazos, ojos: OJOS, yaw, manos, visible: true, ...mas })
  return { brazos, manos, vr, poner }
}
/** Where a part ends. */
const fin = ({ obj, largo }: { obj: Object3D; largo: number }) => obj.localToWorld(new Vector3(0, largo, 0))

test('arms reach every hand without a gap, and their elbows hang', () => {
  const { brazos, manos, poner } = armar()
  const [alto, bajo] = brazos.right
  // Eyes at 1.6 less 0.23 give 1.37; with yaw 0, right is +x and back is +z.
  const hombro = new Vector3(0.17, 1.37, 0.05)
  // By itself the arm reaches 0.995 × 0.58 = 0.577, so the first three distances only bend it and
  // 1 must stretch it.
  for (const lejos of [0.1, 0.35, 0.57, 1]) {
    manos.right.position.copy(hombro).add(new Vector3(0, 0, -lejos))
    poner()
    expect(alto.obj.position.distanceTo(hombro)).toBeCloseTo(0)
    expect(fin(alto).distanceTo(bajo.obj.position)).toBeCloseTo(0)
    expect(fin(bajo).distanceTo(manos.right.position)).toBeCloseTo(0)
    expect(bajo.obj.position.y).toBeLessThan(hombro.y)
  }
  expect(bajo.obj.scale.toArray()).toEqual([1, expect.closeTo(1 / (0.995 * 0.58)), 1])
  // In the shoulder itself there is no way to reach it: it points there.
  manos.right.position.copy(hombro)
  poner()
  expect(fin(bajo).toArray().every(Number.isFinite)).toBe(true)
})

test('shoulders turn with the body; a lost hand takes its own arm along only', () => {
  // Turned to −π/2 the body faces +x and its right is +z: 0.05 back and 0.17 aside put the
  // shoulder at (−0.05, 1.37, 0.17).
  const { brazos, manos, vr, poner } = armar(-Math.PI / 2)
  manos.right.position.set(0.5, 1.2, 0.2)
  manos.left.visible = false
  poner()
  const [x, y, z] = brazos.right[0].obj.position.toArray()
  expect([x, y, z].map(v => Math.round(v * 1000))).toEqual([-50, 1370, 170])
  expect([brazos.right[1].obj.visible, brazos.left[1].obj.visible]).toEqual([true, false])
  // Hiding leaves the parts in the scene; the null set further down takes them out.
  poner({ visible: false })
  expect(brazos.right[0].obj.visible).toBe(false)
  expect(brazos.right[0].obj.parent).toBe(vr.escena)
  poner({ brazos: null })
  expect(brazos.right[0].obj.parent).toBeNull()
})

/** The other hand by its distance and its angle off the weapon's ray; what the grip does then. */
test.each<[string, [cm: number, grados: number, agarra: boolean][]]>([
  [
    'taken from 12 cm, kept from 8',
    [
      [10, 0, false],
      [13, 0, true],
      [10, 0, true],
      [7, 0, false],
      [10, 0, false],
    ],
  ],
  [
    'taken to 75 cm, kept to 85',
    [
      [80, 0, false],
      [74, 0, true],
      [84, 0, true],
      [86, 0, false],
    ],
  ],
  [
    'taken within 50°, kept within 70°',
    [
      [30, 60, false],
      [30, 49, true],
      [30, 69, true],
      [30, 71, false],
    ],
  ],
  ['never from behind', [[30, 180, false]]],
])('the second hand: %s', (_, pasos) => {
  const [principal, apoyo] = [new Object3D(), new Object3D()]
  const dos = new DosManos()
  const cambios = vi.fn()
  dos.alCambiar = cambios
  let antes = false
  for (const [cm, grados, agarra] of pasos) {
    const a = (grados * Math.PI) / 180
    // The weapon hand stays at the origin facing −z, and the other swings upwards from that line:
    // 30 cm at 60° has a cosine of 0.5, under the 0.64 that taking needs.
    apoyo.position.set(0, Math.sin(a), -Math.cos(a)).multiplyScalar(cm / 100)
    expect(dos.actualizar({ principal, apoyo, puede: true })).toBe(agarra)
    if (agarra !== antes) expect(cambios).toHaveBeenLastCalledWith(agarra)
    antes = agarra
  }
  // The first step is compared with false, the state a new tracker starts in.
  expect(cambios).toHaveBeenCalledTimes(
    pasos.filter(([, , si], i) => si !== (pasos[i - 1]?.[2] ?? false)).length,
  )
})

test('the weapon points to the other hand at once, then follows it; a lost hand lets go', () => {
  const [principal, apoyo] = [new Object3D(), new Object3D()]
  const dos = new DosManos()
  const e = { principal, apoyo, puede: true, dt: 1 / 72 }
  apoyo.position.set(0.1, 0, -0.3)
  dos.actualizar(e)
  expect(dos.dir.angleTo(apoyo.position)).toBeCloseTo(0)
  apoyo.position.set(-0.1, 0, -0.3)
  dos.actualizar(e)
  // One frame goes 1 − e^(−30/72), about 34 %, of the way: of 0.64 rad some 0.42 are left.
  const resto = dos.dir.angleTo(apoyo.position)
  expect(resto).toBeGreaterThan(0.1)
  for (let i = 0; i < 30; i++) dos.actualizar(e)
  expect(dos.dir.angleTo(apoyo.position)).toBeLessThan(0.001)
  apoyo.visible = false
  expect(dos.actualizar(e)).toBe(false)
})
