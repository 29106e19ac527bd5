// One's own body and fists in the headset, frame by frame.
import { Bone, Group, Object3D, PerspectiveCamera, Scene, Vector3 } from 'three'
import { beforeEach, expect, test, vi } from 'vitest'

vi.mock('../escena_base', () => {
  const scene = new Scene()
  const rig = new Group()
  const soporteVR = new Group()
  const cam = new PerspectiveCamera()
  // `add` returns the object it is called on, so this nests scene, rig, soporteVR and cam, each
  // the parent of the next.
  scene.add(rig.add(soporteVR.add(cam)))
  return { scene, mundo: new Group(), rig, soporteVR, cam, R: {}, enVR: () => true }
})
vi.mock('../avisos', () => ({ aviso: vi.fn() }))
vi.mock('../enlaces/cuerpo', () => ({ velVR: { x: 0, z: 0, v: 0 } }))
vi.mock('../modos', () => ({ puede: () => true }))
vi.mock('./mandos', () => ({ mandos: [{ rayo: new Object3D() }, { rayo: new Object3D() }] }))
vi.mock('../nivel/rayos', () => ({ primerGolpe: vi.fn(() => null) }))
vi.mock('../jugador/posturas', () => ({ golpearPared: vi.fn() }))

import type { Armas } from '../../armas'
import type { Juego } from '../../juego'
import { velVR } from '../enlaces/cuerpo'
import { cam, rig, soporteVR } from '../escena_base'
import { E } from '../estado'
import { golpearPared } from '../jugador/posturas'
import { type Golpe, primerGolpe } from '../nivel/rayos'
import type { Casco, CuerpoOrvek } from '../piezas'
import { ponerVR } from './ajustes'
import { ajustarCuerpoVR, rumboHombros, torsoVR } from './cuerpo'
import { golpeManoVR } from './golpe'
import { mandos } from './mandos'

const CUADRO = 1 / 72
const mirada = new Vector3()
const casco = { mirada, modoCamara: false } as unknown as Casco

/** Hips 0.9 m over the feet and a little ahead of them. */
const obj = new Group()
const pelvis = new Bone()
const torso = new Bone()
pelvis.name = 'hueso_0'
torso.name = 'hueso_1'
pelvis.position.set(0, 0.9, 0.1)
obj.add(pelvis.add(torso))

const mirar = (rad: number) => mirada.set(-Math.sin(rad), 0, -Math.cos(rad))
const andar = (x: number, z: number) => Object.assign(velVR, { x, z, v: Math.hypot(x, z) })
/** Degrees to the left that the body faces. */
function pasar(s: number): number {
  // The small margin keeps rounding from adding a frame: `pasar(CUADRO)` runs exactly one, and
  // `pasar(0.2)` fifteen.
  for (let t = 0; t < s - 1e-9; t += CUADRO) {
    obj.position.y = 0
    ajustarCuerpoVR(CUADRO)
  }
  // The model faces +z and the head at rest −z, so a half turn counts as 0: a `rotation.y` of 1.5π
  // gives 270 − 180 = 90, which is left.
  return Math.round((obj.rotation.y * 180) / Math.PI - 180)
}

beforeEach(() => {
  vi.clearAllMocks()
  E.casco = casco
  E.cuerpo = { obj } as unknown as CuerpoOrvek
  E.juego = { muerto: false, ruidoPared: vi.fn() } as unknown as Juego
  // The guard stands 1.6 m ahead; from a fist at z −0.4 that is 1.2 m, inside the 1.3 m at which a
  // punch is meant for him.
  E.armas = { guardias: () => [{ o: { position: new Vector3(0, 0, -1.6) } }] } as unknown as Armas
  E.agachado = E.reptando = false
  cam.position.set(0, 1.6, 0)
  andar(0, 0)
  mirar(0)
  ponerVR('golpe', true)
  // It begins anew where the head looks.
  ponerVR('cuerpo', false)
  // `obj` is shared by the tests, so a frame with the body off has to pass before it is switched
  // on, or the turn of the last test could carry over.
  pasar(CUADRO)
  ponerVR('cuerpo', true)
  pasar(CUADRO)
})

test('a standing body lets the head turn, is dragged along, and settles below it', () => {
  mirar(Math.PI / 2)
  // 90° less the 50° that a neck turns, at 4 rad/s; then slowly on.
  expect(pasar(0.2)).toBeGreaterThan(38)
  // At 4 rad/s the first 40° take about 0.17 s. Had the body gone on at that speed, it would be
  // past 90° by now.
  expect(pasar(0.2)).toBeLessThan(47)
  expect(pasar(2)).toBeGreaterThan(75)
})

test('legs go where he walks, backwards with their face ahead; shoulders stay below the head', () => {
  andar(-1, 0)
  expect(pasar(0.5)).toBe(90)
  // 0.87 rad is 50°: the legs are at 90° and the head at 0°, so the shoulders turn only as far
  // from the head as the neck allows.
  expect(rumboHombros()).toBeCloseTo(0.87)
  andar(0, 1)
  expect(pasar(0.5)).toBe(0)
  expect(casco.cuerpoVRAtras).toBe(true)
  andar(0, 0)
  pasar(CUADRO)
  expect(casco.cuerpoVRAtras).toBe(false)
})

test('hips stay behind and below the eyes', () => {
  const p = new Vector3()
  const caderas = () =>
    pelvis
      .getWorldPosition(p)
      .toArray()
      .map(v => Math.round(v * 100))
  pasar(1)
  expect(caderas()).toEqual([0, 90, 30])
  cam.position.y = 1.1
  pasar(1)
  // Eyes at 1.1 m hold the hips 0.3 m lower, at 0.8; eyes at 1.6 m would allow 1.3, so there the
  // model's own 0.9 stood.
  expect(caderas()).toEqual([0, 80, 30])
  E.agachado = true
  cam.position.y = 0.93
  pasar(1)
  expect(caderas()).toEqual([0, 88, 30])
  E.reptando = true
  pasar(3)
  expect(caderas()[2]).toBe(50)
  torsoVR(obj, false)
  expect(torso.getWorldScale(p).x).toBeCloseTo(0.001)
  torsoVR(obj, true)
})

/** The right hand flies ahead for some frames, m/s. */
function pegar(vel: number, cuadros = 2): void {
  const { rayo } = mandos[0] ?? { rayo: new Object3D() }
  for (let i = 0; i < cuadros; i++) {
    // Measured before it moves: the first call notes where the hand rests, and each later one sees
    // the step before it.
    golpeManoVR(CUADRO)
    rayo.position.z -= vel * CUADRO
  }
  golpeManoVR(CUADRO)
}

test('a fast hand knocks on a wall or hits a guard; where there is neither, nothing happens', () => {
  const { rayo } = mandos[0] ?? { rayo: new Object3D() }
  soporteVR.add(rayo)
  rayo.position.set(0, 1.2, -0.4)
  pegar(2.2)
  expect(golpearPared).not.toHaveBeenCalled()
  pegar(2.6, 1)
  expect(golpearPared).toHaveBeenCalledTimes(1)

  const pared = { punto: new Vector3(0, 1.2, -0.6) } as Golpe
  vi.mocked(primerGolpe).mockReturnValue(pared)
  // Uses up the 0.16 s that the blow at the guard left, or the first knock on the wall would be
  // swallowed.
  golpeManoVR(0.2)
  // Two knocks within a third of a second are one.
  pegar(2.6, 5)
  expect(E.juego?.ruidoPared).toHaveBeenCalledTimes(1)
  expect(E.juego?.ruidoPared).toHaveBeenCalledWith(pared.punto)
  expect(golpearPared).toHaveBeenCalledTimes(1)

  vi.mocked(primerGolpe).mockReturnValue(null)
  E.armas = { guardias: () => [] } as unknown as Armas
  golpeManoVR(0.4)
  pegar(3)
  expect(golpearPared).toHaveBeenCalledTimes(1)
})

test('neither stick nor crouching nor a hand that was lost is a punch', () => {
  const { rayo } = mandos[0] ?? { rayo: new Object3D() }
  golpeManoVR(0.4)
  golpeManoVR(CUADRO)
  // One metre in a frame is 72 m/s in the world, but `rayo.position` is relative to its parent and
  // hasn't changed.
  rig.position.x += 1
  soporteVR.position.y -= 0.2
  golpeManoVR(CUADRO)
  rayo.visible = false
  golpeManoVR(CUADRO)
  rayo.visible = true
  // Half a metre in a frame would be 36 m/s; the hidden frame has cleared `vale`, so the next call
  // only notes the new place.
  rayo.position.z -= 0.5
  golpeManoVR(CUADRO)
  // Nor is the first frame after a pause.
  golpeManoVR(0)
  rayo.position.z += 0.5
  golpeManoVR(CUADRO)
  expect(golpearPared).not.toHaveBeenCalled()
})
