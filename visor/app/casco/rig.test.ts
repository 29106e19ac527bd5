/*
 * Checks where the player's eyes end up when the real head, the character and the view each move
 * in their own way. The scene is a small real one, with the camera in a mount and the mount in the
 * rig, and the collisions are built from walls and a floor. Each test changes the camera as the
 * headset would, or the rig as the game would, runs some frames and compares the head's place in
 * the world. E, the rig and the mount are shared, so they are set back before each test.
 */
import { Group, Mesh, PerspectiveCamera, PlaneGeometry, Scene, Vector3 } from 'three'
import { beforeEach, describe, expect, test, vi } from 'vitest'

vi.mock('../escena_base', () => {
  const scene = new Scene()
  const mundo = new Group()
  const rig = new Group()
  const soporteVR = new Group()
  const cam = new PerspectiveCamera(70, 1, 0.03, 3000)
  scene.add(mundo, rig)
  rig.add(soporteVR)
  soporteVR.add(cam)
  const xr = { isPresenting: true, getSession: () => null, getController: () => new Group() }
  const medidas = { ALTURA_OJOS: 1.6, FOV_NORMAL: 70 }
  return { scene, mundo, rig, soporteVR, cam, R: { xr }, enVR: () => xr.isPresenting, ...medidas }
})
vi.mock('../avisos', () => ({ aviso: vi.fn() }))
vi.mock('./mandos', () => ({ mandoDe: () => null, manoArma: () => 'right', manoMov: () => 'left' }))
vi.mock('./mando_dibujo', () => ({ medirManos() {} }))

import type { ParedZqc, PisoZqc, Punto3 } from '../../comun/tipos_nivel'
import { cam, rig, soporteVR } from '../escena_base'
import { E, type Vista } from '../estado'
import { actualizarCamara } from '../jugador/vista'
import { construirColisiones, recalcular, soltarColisiones } from '../nivel/colisiones'
import { PASOS } from '../orden'
import { ponerVR } from './ajustes'
import { seguirCabezaVR } from './cabeza'
import { alternarCamaraVR, vrCamara } from './modo_camara'
import { conectarRig, girarRig, pararseVR } from './rig'
import { bajaVR, soltarSoporte } from './soporte'
import { seguirTerceraVR } from './tercera'

vi.stubGlobal('document', { getElementById: () => null })
// Fills E.casco and the PASOS steps once for all tests; the last two read them.
conectarRig()

const CUADRO = 1 / 72

/** A wall of 3 m across the way, `z` metres from the middle. */
const muro = (z: number): ParedZqc => ({
  a: [-9000, 0, z * 1000],
  b: [9000, 0, z * 1000],
  alto: 3000,
  flags: 0,
})

function escenario(...paredes: ParedZqc[]): void {
  const p = (x: number, z: number): Punto3 => [x, 0, z]
  // Level points are in thousandths of a metre, so the floor is 40 m square. It is there even when
  // no walls are given.
  const piso: PisoZqc = { puntos: [p(-2e4, -2e4), p(-2e4, 2e4), p(2e4, 2e4), p(2e4, -2e4)], atr: 0 }
  construirColisiones([{ grupos: [{ paredes, pisos: [piso], triggers: [] }], zonas: [], rutas: [] }])
  recalcular()
}

/** Frames of the page, as far as they place the eyes; `andar` is the player's own step. */
function cuadros(n: number, andar?: () => void): void {
  // The order matters: the mount and the head come first, then the player's step, and the camera
  // last. What `andar` does is thus seen by the camera in the same frame.
  for (let i = 0; i < n; i++) {
    seguirTerceraVR(CUADRO)
    seguirCabezaVR()
    andar?.()
    actualizarCamara(CUADRO)
  }
}

const cabeza = () => cam.getWorldPosition(new Vector3())
/**
 * Rounds to centimetres. Adding 0 turns -0 into 0, which toEqual would tell apart: -0.001 rounds
 * to -0.
 */
const redondo = (v: Vector3) => v.toArray().map(n => Math.round(n * 100) / 100 + 0)

beforeEach(() => {
  soltarColisiones()
  soltarSoporte()
  ponerVR('sentado', false)
  rig.position.set(0, 0, 0)
  rig.rotation.set(0, 0, 0)
  cam.position.set(0, 1.7, 0)
  const juego = { orvekBloqueado: () => false }
  Object.assign(E, { modo: 'escenarios', juego, vista: 'primera', yaw: 0, rumbo: 0 })
  Object.assign(E, { agachado: false, reptando: false, vuelo: false, demo: null })
  E.ojosOrvek.y = null
  escenario()
})

describe('turning', () => {
  test('through his eyes the world turns about the real head, wherever it is', () => {
    // Away from the rig's middle, as a turn about the rig alone would then carry the head along.
    cam.position.set(0.4, 1.7, -0.3)
    const antes = cabeza()
    girarRig(1.2)
    expect(cabeza().distanceTo(antes)).toBeLessThan(1e-9)
    expect([E.yaw, rig.rotation.y]).toEqual([1.2, 1.2])
  })

  test('before the big screen nothing turns', () => {
    E.vista = 'arriba'
    girarRig(1)
    expect([E.yaw, rig.rotation.y]).toEqual([0, 0])
  })

  test('from behind, the view is on the other side in the same frame, and before the wall there', () => {
    escenario(muro(-1.2))
    E.vista = 'hombro'
    cuadros(3)
    // The wall is in front, so it doesn't matter yet: the view is 2.3 m behind.
    expect(redondo(cabeza())).toEqual([0, 2.5, 2.3])
    // Turned by half, the view would stand near z = -2.3, beyond the wall at -1.2. It has to be
    // held more than 0.2 m before it, and in this very frame, though the mount was already placed
    // for it.
    cuadros(1, () => girarRig(Math.PI))
    const { z } = cabeza()
    expect(z).toBeLessThan(-0.2)
    expect(z).toBeGreaterThan(-1.2 + 0.2)
  })
})

describe('the real head in first person', () => {
  beforeEach(() => cuadros(2))

  test('who walks through his room takes the character along, and his view stays', () => {
    cam.position.x = 0.3
    const antes = cabeza()
    cuadros(1)
    // The rig takes over the 0.3 m and the mount gives them back: 0.3 - 0.3 + 0.3 leaves the head
    // at 0.3.
    expect(redondo(rig.position)).toEqual([0.3, 0, 0])
    expect(cabeza().distanceTo(antes)).toBeLessThan(1e-9)
    // Turned round, too.
    girarRig(2)
    cam.position.x = 0.5
    cuadros(1)
    expect(redondo(cabeza().setY(0))).toEqual(redondo(rig.position))
  })

  test('the character stays before a wall, and a head far behind it comes back to him', () => {
    escenario(muro(-0.6))
    cam.position.z = -0.9
    cuadros(20)
    // The character stops about 0.2 m before the wall, while a head 0.3 m behind it is still left
    // where it is. At -1.6 it is too far off and is put over him.
    expect(rig.position.z).toBeGreaterThan(-0.41)
    expect(cabeza().z).toBeCloseTo(-0.9)
    cam.position.z = -1.6
    cuadros(1)
    expect(cabeza().z).toBeCloseTo(rig.position.z)
  })

  test('after anything has moved the character, the view is over him again', () => {
    cam.position.x = 0.2
    E.orvekScript.frenado = true
    cuadros(1)
    rig.position.set(3, 0, 3)
    E.orvekScript.frenado = false
    cuadros(1)
    // Not 3.2: the 0.2 m that the head was off the middle is taken out by the mount.
    expect(redondo(cabeza())).toEqual([3, 1.7, 3])
  })
})

describe('from behind', () => {
  beforeEach(() => {
    E.vista = 'hombro'
    cuadros(2)
  })

  test('the view glides after a step, and jumps after a door', () => {
    cuadros(1, () => rig.position.setZ(-1))
    const cerca = cabeza().z
    // The step of 1 m came after the mount was placed, so the view hasn't moved yet. It then
    // glides towards 1.3 and covers less than 0.1 m in the next frame. The 8 m after that are no
    // step, and the view is there at once.
    expect(cerca).toBeCloseTo(2.3)
    cuadros(1)
    expect(cabeza().z).toBeLessThan(cerca)
    expect(cabeza().z).toBeGreaterThan(2.2)
    rig.position.z = -9
    cuadros(1)
    expect(cabeza().z).toBeCloseTo(-9 + 2.3)
  })

  test('a real head that leans through a wall comes before it at once, with all of the view', () => {
    escenario(muro(3))
    cuadros(1)
    expect(cabeza().z).toBeCloseTo(2.3)
    // 2.3 + 1.5 would put the eyes at 3.8, behind the wall at 3.
    cam.position.z = 1.5
    cuadros(1)
    expect(cabeza().z).toBeLessThan(3)
  })
})

test.each<[string, { postura?: number; sentado?: boolean; real?: number; ojos?: number }, number]>([
  ['upright, the real head counts', { ojos: 1.5 }, 0],
  ['crouched', { postura: 1, ojos: 0.95 }, 0.95 - 1.7],
  ['crouched with the real knees', { postura: 1, real: 0.9, ojos: 0.95 }, 0],
  ['prone', { postura: 2, ojos: 0.15 }, 0.47 - 1.6],
  ['prone with a real head near the floor', { postura: 2, real: 0.5, ojos: 0.15 }, 0.12 - 0.5],
  ['sitting upright', { sentado: true, real: 1.6, ojos: 1.55 }, -0.05],
  ['sitting, crouched', { sentado: true, real: 1.6, postura: 1, ojos: 0.95 }, 0.95 - 1.6],
])('how far the view goes down: %s', (_, { postura = 0, sentado = false, real = 1.7 }, baja) => {
  cam.position.y = real
  // Prone sets both flags, as the game has it: posture 2 is crouched as well.
  Object.assign(E, { agachado: postura > 0, reptando: postura > 1 })
  ponerVR('sentado', sentado)
  // About 2.8 s, time for the lowering to come to rest. It is negative downwards: 0.95 - 1.7 takes
  // the view down by 0.75 m.
  cuadros(200)
  expect(bajaVR.y).toBeCloseTo(baja, 2)
  expect(soporteVR.position.y).toBe(bajaVR.y)
  // Whoever looks from elsewhere isn't lowered.
  E.vista = 'arriba'
  cuadros(200)
  expect(bajaVR.y).toBe(0)
})

test('a ceiling keeps him down', () => {
  // A plane looks along +z; turned so, it faces down and a ray from below meets its front.
  const techo = new Mesh(new PlaneGeometry(2, 2).rotateX(Math.PI / 2))
  techo.position.y = 1.2
  // Nothing is drawn here, so the ray would otherwise find the plane at its old place.
  techo.updateMatrixWorld()
  E.colisiones.push(techo)
  Object.assign(E, { agachado: true, reptando: true })
  // From 0.5 m a prone player needs 1.2 m, up to 1.7, and the ceiling at 1.2 is in the way.
  // Refused, he keeps his posture.
  expect([pararseVR(), E.reptando]).toEqual([false, true])
  // Whoever only crouches knows how much room there is.
  E.reptando = false
  // Crouched, only 0.6 m are asked for: the ray ends at 1.1, just under the ceiling.
  expect([pararseVR(), E.agachado]).toEqual([true, false])
})

test('the flight through the halted game ends where it began', () => {
  Object.assign(E, { yaw: 1, vuelo: false })
  rig.position.set(1, 2, 3)
  // A demo isn't a game to halt, so the call returns without keeping a place.
  E.enDemo = true
  alternarCamaraVR()
  expect(vrCamara).toBeNull()
  E.enDemo = false
  alternarCamaraVR()
  expect([E.casco?.modoCamara, E.vuelo]).toEqual([true, true])
  // Moves and turns the rig itself; the way back works because the place was cloned at the start.
  rig.position.set(9, 9, 9)
  girarRig(2)
  cuadros(2)
  alternarCamaraVR()
  expect([redondo(rig.position), E.yaw, rig.rotation.y, E.vuelo]).toEqual([[1, 2, 3], 1, 1, false])
})

const vistas: Vista[] = ['primera', 'hombro', 'arriba']
test('the game camera is placed in the rig itself, whatever the other views have done to the mount', () => {
  for (const v of vistas) {
    E.vista = v
    cam.position.x = 0.3
    cuadros(2)
  }
  // The loop ends with the view from above and a head off the middle. This step alone must bring
  // the mount back to zero, and it takes the real time as its second argument.
  PASOS.siempre.terceraVR?.(0, CUADRO)
  expect(soporteVR.position.length()).toBe(0)
})
