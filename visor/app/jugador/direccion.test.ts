/*
 * Drives `pedirRumbo` frame by frame with a fake headset session. Tests push the sticks by
 * rewriting the axes that the mocked session hands out, then read turns from the calls of
 * `girarRig` and the walk from `rumboPedido`. Both sources and the `casco` object are shared, so
 * each test relies on the reset before it.
 */
import { Group, PerspectiveCamera, Vector3 } from 'three'
import { beforeEach, expect, test, vi } from 'vitest'

/**
 * Hoisted because the mock factory below, which runs before ordinary constants exist, needs it.
 */
const fuentes = vi.hoisted(() => [
  { handedness: 'left', gamepad: { axes: [0, 0, 0, 0] } },
  { handedness: 'right', gamepad: { axes: [0, 0, 0, 0] } },
])
vi.mock('../escena_base', () => ({
  ALTURA_OJOS: 1.6,
  cam: new PerspectiveCamera(),
  rig: new Group(),
  enVR: () => true,
  R: { xr: { getSession: () => ({ inputSources: fuentes }) } },
}))
vi.mock('../avisos', () => ({ aviso: vi.fn() }))

import { ponerQuest } from '../../controles'
import { E } from '../estado'
import type { Casco } from '../piezas'
import { pedirRumbo, rumboPedido } from './direccion'

const casco = {
  modoCamara: false,
  ocupaMandos: vi.fn(() => false),
  girarRig: vi.fn(),
  tanque: (): boolean => false,
  manoMov: () => 'left',
  manoArma: () => 'right',
  mirada: new Vector3(0, 0, -1),
  frenteMando: (): Vector3 | null => null,
  pararse: () => true,
  saltar() {},
  asentar() {},
  compensarOjos() {},
} satisfies Casco

const [izq, der] = fuentes
/**
 * Overwrites axes 2 and 3 in place; the length stays 4, and shorter lists are skipped.
 */
const empujar = (f: typeof izq, x: number, y: number) => void f?.gamepad.axes.splice(2, 2, x, y)
/** Degrees, positive to the left. */
const girado = () =>
  Math.round((casco.girarRig.mock.calls.reduce((a: number, c) => a + Number(c[0]), 0) * 180) / Math.PI)
const cuadro = (dt = 1 / 60) => pedirRumbo(dt, false)

beforeEach(() => {
  E.casco = casco
  Object.assign(E, { modo: 'escenarios', vista: 'primera', vuelo: false, giroListo: true })
  casco.tanque = () => false
  casco.frenteMando = () => null
  for (const f of fuentes) empujar(f, 0, 0)
  vi.clearAllMocks()
})

test('a snap turns once, and again only after the stick has come back', () => {
  ponerQuest('giro', 'saltos')
  // 0.6 is below the 0.7 threshold, 0.9 turns, and 0.5 is not below 0.3, so 0.8 finds the snap
  // still spent.
  for (const x of [0.6, 0.9, 1, 0.5, 0.8]) {
    empujar(der, x, 0)
    cuadro()
  }
  expect(girado()).toBe(-30)
  empujar(der, 0.2, 0)
  cuadro()
  empujar(der, -0.8, 0)
  cuadro()
  expect(casco.girarRig).toHaveBeenCalledTimes(2)
  expect(girado()).toBe(0)
})

test('smooth turning follows the throw, and stops while a panel has the sticks', () => {
  ponerQuest('giro', 'suave')
  empujar(der, 1, 0)
  // Sixty frames make one second.
  for (let i = 0; i < 60; i++) cuadro()
  expect(girado()).toBe(-90)
  casco.ocupaMandos.mockReturnValueOnce(true)
  cuadro()
  expect(casco.girarRig).toHaveBeenCalledTimes(60)
})

test('he walks where the hand points, or where he looks when it hangs down; the throw is his speed', () => {
  empujar(izq, 0, -0.4)
  casco.frenteMando = () => new Vector3(-1, 0, 0)
  cuadro()
  expect(rumboPedido.yaw).toBeCloseTo(Math.PI / 2)
  expect(rumboPedido.f).toBeGreaterThan(0.3)
  expect(rumboPedido.f).toBeLessThan(0.7)
  // Its horizontal length, 0.1, is under 0.25, so the gaze decides.
  casco.frenteMando = () => new Vector3(-0.1, -1, 0)
  cuadro()
  expect(rumboPedido.yaw).toBeCloseTo(0)
})

test('a tank turns with the stick that walks, and never steps aside', () => {
  casco.tanque = () => true
  E.yaw = 1
  empujar(izq, 1, 0)
  for (let i = 0; i < 60; i++) cuadro()
  // `girarRig` is a spy and leaves `E.yaw` alone, hence the heading stays 1.
  expect([girado(), rumboPedido.s, rumboPedido.yaw]).toEqual([-84, 0, 1])
})
