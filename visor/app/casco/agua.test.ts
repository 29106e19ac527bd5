/*
 * Moves the eyes from zone to zone with aguaEnVR and checks the sphere's tint and the mocked
 * scene's fog. The module's state outlives a test, so each begins by leaving the water.
 */
import { Fog, type Object3D, type Scene } from 'three'
import { beforeEach, expect, test, vi } from 'vitest'
import type { ZonaAgua } from '../../agua'
import { aguaCasco, aguaEnVR } from './agua'

/**
 * Hoisted, since the mock factories below run before ordinary constants exist.
 */
const base = vi.hoisted(() => ({ cam: null as Object3D | null, scene: { fog: null } as Scene }))
vi.mock('../enlaces/agua', () => ({ aguaVR: {} }))
vi.mock('../escena_base', () => ({
  cam: { add: (o: Object3D) => void (base.cam = o) },
  scene: base.scene,
}))

const caja = { min: { x: 0, y: 0, z: 0 }, max: { x: 1, y: 1, z: 1 } }
const zona = (color: ZonaAgua['color'], tipo = 'WT_AREA'): ZonaAgua => ({ caja, color, tipo })
const propia = new Fog(0)
/** What light is multiplied by, as the screen's water does it. */
const tinte = () => aguaCasco.malla?.visible && aguaCasco.malla.material.color.toArray()

beforeEach(() => {
  // Leaving puts the remembered fog back, so the test's own is set after it.
  aguaEnVR(null)
  base.scene.fog = propia
})

test('from one water into another the tint changes, and outside waits the fog of before the first', () => {
  aguaEnVR(zona([0.5, 0.9, 0.6]))
  expect([tinte(), base.scene.fog]).toEqual([[0.5, 0.9, 0.6], expect.objectContaining({ density: 0.09 })])
  // A component above 1 would brighten the view.
  aguaEnVR(zona([1.4, 0.9, 0.6]))
  expect(tinte()).toEqual([1, 0.9, 0.6])
  aguaEnVR(null)
  expect([tinte(), base.scene.fog]).toEqual([false, propia])
})

test('heat colours the view without clouding it, also for whoever comes out of water', () => {
  aguaEnVR(zona([0.5, 0.9, 0.6]))
  // The stage's fog was remembered at the first zone and isn't overwritten here, so heat can bring
  // it back.
  aguaEnVR(zona([0.5, 0.1, 0.1], 'FURNACE'))
  expect([tinte(), base.scene.fog]).toEqual([[0.5, 0.1, 0.1], propia])
})
