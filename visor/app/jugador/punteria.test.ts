/*
 * Checks where a shot starts and which way it goes over the shoulder, under the game camera and in
 * the headset, and which weapon model ends up before the eye. A bare rig, camera and two
 * controllers stand in for the scene module, so the aiming code works on positions that the tests
 * set. The tests share the state `E`: the hook before each one resets only walls, view, heading
 * and positions, so guards and the headset flag are cleared by the tests that set them.
 */
import { Group, Mesh, type Object3D, PerspectiveCamera, PlaneGeometry, Scene, Vector3 } from 'three'
import { beforeEach, expect, test, vi } from 'vitest'

/**
 * Mock factories run before the file's own constants exist, so the flag is hoisted with them.
 * `enVR` reads it at each call, which lets a test switch the headset on midway.
 */
const casco = vi.hoisted(() => ({ puesto: false }))

vi.mock('../escena_base', () => {
  const scene = new Scene()
  const rig = new Group()
  const cam = new PerspectiveCamera()
  rig.add(cam)
  scene.add(rig)
  const mandos = [new Group(), new Group()]
  const R = { xr: { getSession: () => null, getCamera: () => cam, getController: (i: number) => mandos[i] } }
  const enVR = () => casco.puesto
  return { scene, mundo: new Group(), rig, cam, R, enVR, ALTURA_OJOS: 1.6, FOV_NORMAL: 70 }
})
vi.mock('../nivel/modelos', () => ({ cargar: vi.fn() }))
vi.mock('../arma/efectos', () => ({ efectoTiro: vi.fn() }))
vi.mock('../pausa', () => ({ enPausa: () => false }))

import { WP } from '../../comun/equipo'
import { cam, R, rig } from '../escena_base'
import { E } from '../estado'
import { ganchos } from '../ganchos'
import { cargar } from '../nivel/modelos'
import { conectarDisparo } from './disparo'
import { apuntarDesdeOrvek, cambiarModeloArma, miraOrvek } from './punteria'

/** A wall across the player's way, `z` metres before or behind him. */
function muro(z: number, x = 0, ancho = 10): Mesh {
  const m = new Mesh(new PlaneGeometry(ancho, 6))
  m.position.set(x, 0, z)
  // The mesh belongs to no scene and is never rendered, so nothing else here would bring its world
  // matrix up to date after the move.
  m.updateMatrixWorld()
  return m
}

beforeEach(() => {
  E.colParedes.length = 0
  E.vista = 'hombro'
  E.rumbo = 0
  rig.position.set(0, 0, 0)
  // Over the right shoulder, 3 m behind.
  cam.position.set(0.6, 1.5, 3)
  rig.updateMatrixWorld(true)
})

// The camera looks along −z from (0.6, 1.5, 3) and meets the first wall at (0.6, 1.5, −2), so from
// the chest the shot goes along (0.6, 0.25, −2). With nothing to hit, the target is 30 m from the
// camera, at z = −27. The post at z = 1 crosses the same line but stands behind him, so it must
// not count.
test.each<[string, Mesh[], number, number]>([
  ['a wall 2 m ahead', [muro(-2)], 0.6, -2],
  ['the sky', [], 0.6, -27],
  ['a wall ahead, past a post behind his back', [muro(1, 0.6, 0.2), muro(-2)], 0.6, -2],
])('over the shoulder, the shot leaves the chest towards %s', (_, paredes, x, z) => {
  E.colParedes.push(...paredes)
  const { o, d } = miraOrvek()
  expect(o.toArray()).toEqual([0, 1.25, 0])
  const esperado = new Vector3(x, 1.5, z).sub(o).normalize()
  expect(d.distanceTo(esperado)).toBeLessThan(1e-6)
})

test('aiming at his own chest, he shoots where he looks', () => {
  // This wall runs through the chest itself: the way from there to the point hit has no length,
  // and so gives no direction.
  E.colParedes.push(muro(0))
  const o = new Vector3(0, 1.25, 3)
  const d = new Vector3(0, 0, -1)
  apuntarDesdeOrvek(o, d)
  expect(d.toArray()).toEqual([-0, 0, -1])
})

test('under the game camera he shoots level, where his body looks', () => {
  E.vista = 'arriba'
  E.rumbo = Math.PI / 2
  const { o, d } = miraOrvek()
  expect(o.y).toBe(1.25)
  expect(d.distanceTo(new Vector3(-1, 0, 0))).toBeLessThan(1e-6)
})

// The guard at (1, −4) is 4.1 m away and wins over the one at 5 m. The one at (3, −2.8) is just as
// near, but about 47° off his heading.
test.each([
  [
    'the nearest in reach',
    [
      [0, -5],
      [1, -4],
    ],
    1,
  ],
  ['nobody further than 6 m', [[0, -6.2]], null],
  ['nobody beside him', [[3, -2.8]], null],
  [
    'not who already falls',
    [
      [0, -3, 0],
      [1, -4],
    ],
    1,
  ],
] as const)('under the game camera a pistol finds %s', (_, gente, cual) => {
  conectarDisparo()
  const disparar = vi.fn()
  const juego = { muerto: false, agarrado: null, orvekBloqueado: () => false }
  const guardias = gente.map(([x, z, vital = 192]) => ({
    accion: vital ? 'apunta' : 'cae',
    vital,
    o: { position: new Vector3(x, 0, z) },
  }))
  Object.assign(E, { vista: 'arriba', juego, guardias, armas: { disparar }, inventario: { arma: WP.TERVIK } })
  ganchos.disparar?.()
  const d: Vector3 = disparar.mock.lastCall![1]
  // Without a target the shot stays level and straight ahead; with one it goes to 1.1 m above the
  // guard's feet, slightly down from the chest.
  const blanco = cual === null ? new Vector3(0, 1.25, -1) : new Vector3(gente[cual]![0], 1.1, gente[cual]![1])
  expect(d.distanceTo(blanco.sub(new Vector3(0, 1.25, 0)).normalize())).toBeLessThan(1e-6)
  Object.assign(E, { juego: null, guardias: [], armas: null, inventario: null })
})

test('in the headset he shoots along the hand with the weapon, even when the other one sleeps', () => {
  casco.puesto = true
  E.vista = 'primera'
  const [izquierdo, derecho] = [R.xr.getController(0), R.xr.getController(1)]
  izquierdo.userData.lado = 'left'
  izquierdo.visible = false
  derecho.userData.lado = 'right'
  derecho.rotation.y = Math.PI / 2
  expect(miraOrvek().d.distanceTo(new Vector3(-1, 0, 0))).toBeLessThan(1e-6)
  casco.puesto = false
})

test('of two weapons taken quickly, the last one stays before the eye', async () => {
  const grupo = new Group()
  const pistola = new Group()
  E.armaVista = { grupo, modelo: null, pistola }
  await cambiarModeloArma({ id: WP.TERVIK })
  expect(grupo.children).toEqual([pistola])
  const modelos = new Map<string, (o: Object3D) => void>()
  // Each load stays pending until the test calls its resolver, so the second model can arrive
  // before the first.
  vi.mocked(cargar).mockImplementation(url => new Promise(si => modelos.set(url, si)))
  const lenta = cambiarModeloArma({ id: WP.WENDREL, modelo: 'a' })
  const ultima = cambiarModeloArma({ id: WP.HARPOOL, modelo: 'b' })
  const [a, b] = [new Group(), new Group()]
  modelos.get('b')?.(b)
  await ultima
  modelos.get('a')?.(a)
  await lenta
  expect(grupo.children).toEqual([b])
  expect(E.armaVista.modelo).toBe(b)
})
