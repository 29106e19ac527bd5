/*
 * Moves a shot's viewpoint, p and q, frame by frame and checks how seguirToma carries the player:
 * along with small moves, or set anew behind a black. The head, ojos, hangs on soporte and that on
 * rig, so its world pose shows the result of all three. cineVR outlives a test, which is why
 * beforeEach opens a new shot at (5, 2, 5) with heading 0.
 */
import { Object3D, Quaternion, Vector3 } from 'three'
import { beforeEach, expect, test } from 'vitest'
import { cineVR, seguirToma } from './cine_plano'

let rig: Object3D
let soporte: Object3D
let ojos: Object3D
const p = new Vector3()
const q = new Quaternion()
const ARRIBA = new Vector3(0, 1, 0)

/** Degrees, positive to the left. */
const girar = (o: { quaternion: Quaternion }, grados: number) =>
  o.quaternion.setFromAxisAngle(ARRIBA, (grados * Math.PI) / 180)

/** A frame of the scene; answers the seconds of black that begin with it. */
function cuadro(nueva = false): number {
  rig.updateMatrixWorld(true)
  // Nothing here counts the black down; cleared first, it shows only what this frame began.
  cineVR.corte = 0
  seguirToma(rig, soporte, ojos.matrixWorld, p, q, nueva)
  rig.updateMatrixWorld(true)
  return cineVR.corte
}
const cabeza = () => ojos.getWorldPosition(new Vector3()).toArray()
const cerca = (...v: number[]) => v.map(x => expect.closeTo(x, 5))
/** Where he looks. */
const rumbo = () => {
  const { x, z } = ojos.getWorldDirection(new Vector3())
  return (Math.atan2(x, z) * 180) / Math.PI
}

beforeEach(() => {
  rig = new Object3D()
  soporte = new Object3D()
  ojos = new Object3D()
  rig.add(soporte)
  soporte.add(ojos)
  ojos.position.set(0.3, 1.7, -0.2)
  p.set(5, 2, 5)
  girar({ quaternion: q }, 0)
  cuadro(true)
})

test.each<[string, mueve: number, gira: number, negro: number]>([
  ['is carried along', 0.7, 10, 0],
  ['a jump is a cut', 0.9, 0, 0.3],
  ['a turn is one, too', 0, 13, 0.3],
])('a frame later: %s', (_, mueve, gira, negro) => {
  p.x += mueve
  girar({ quaternion: q }, gira)
  expect(cuadro()).toBe(negro)
  expect(cabeza()).toEqual(cerca(5 + mueve, 2, 5))
  expect(rumbo()).toBeCloseTo(negro ? gira : 0, 4)
})

test('a slow pan by 50° takes him along once', () => {
  const negros: number[] = []
  for (let g = 2; g <= 50; g += 2) {
    girar({ quaternion: q }, g)
    negros.push(cuadro())
  }
  // No step of 2° is a cut. The shot passes its limit of 45° at 46° and is taken up anew there;
  // the 4° left move nothing.
  expect(negros.filter(n => n)).toEqual([0.22])
  expect(rumbo()).toBeCloseTo(46, 4)
})

test('a cut shows its picture where he looks just now; until the next one his head is his own', () => {
  girar(ojos, 90)
  girar({ quaternion: q }, -30)
  expect(cuadro()).toBe(0.3)
  expect(rumbo()).toBeCloseTo(-30, 4)
  expect(cabeza()).toEqual(cerca(5, 2, 5))
  girar(ojos, 60)
  ojos.position.y -= 0.4
  // The game lets him rise from his crouch meanwhile: nothing of that is seen.
  soporte.position.y += 0.5
  expect(cuadro()).toBe(0)
  // His head went from 90° to 60°, so he looks 30° further right than the shot's -30°.
  expect(rumbo()).toBeCloseTo(-60, 4)
  expect(cabeza()).toEqual(cerca(5, 1.6, 5))
})
