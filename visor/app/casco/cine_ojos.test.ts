/*
 * Checks whose eyes a scene is seen through, where they lie, and which heads are shrunk or given
 * back. persona builds models with a raised head bone, and a stubbed fetch serves the catalogue
 * that tells whose file the overalls are. The same demo is asked repeatedly, so each call must
 * also undo the head scales left by the one before.
 */
import { Object3D } from 'three'
import { beforeEach, expect, test, vi } from 'vitest'
import { Demo, type ModeloVivo } from '../../demo'
import { cuerpo } from '../../demo/maqueta'
import { crearModelo, vestir } from '../../demo/modelos'
import { ojosOrvekCine } from './cine_ojos'

beforeEach(() => {
  // His other clothes have a name of their own; the catalogue says whose they are.
  const modelos = [{ archivo: 'personajes/mono.glb', nombre: 'Orvek in overalls' }]
  vi.stubGlobal('fetch', async () => Response.json({ modelos }))
  // Vitest runs a returned function after the test.
  return () => vi.unstubAllGlobals()
})

function persona(nombre: string, glb: string, x: number): ModeloVivo {
  const m = crearModelo({ glb, nombre, tipo: 1, visible_cuadros: 9, offset: 0, huesos: 7, t0: [0, 0, 0] })
  vestir(m, cuerpo(7))
  m.raiz.visible = true
  m.raiz.position.x = x
  const cabeza = m.huesos[6]
  if (cabeza) cabeza.position.y = 1.5
  return m
}
const cabeza = (m: ModeloVivo) => m.huesos[6]?.scale.x

test('he sees with the first of him that is in the shot, whose head makes way', async () => {
  const demo = new Demo()
  const [otro, orvek, mono] = [
    persona('guardia', 'personajes/guardia.glb', 1),
    persona('orvek', 'personajes/orvek.glb', 2),
    persona('x', 'personajes/mono.glb', 3),
  ]
  demo.modelos = [otro, orvek, mono]
  // He looks along x, and down: his heading stays level.
  orvek.raiz.rotation.set(0.5, Math.PI / 2, 0, 'YXZ')
  const vista = ojosOrvekCine(demo, true)
  // A quarter turn makes his +z point along x; yaw counts from -z, which gives minus a quarter
  // turn.
  expect(vista?.yaw).toBeCloseTo(-Math.PI / 2, 5)
  const ojos = new Object3D()
  orvek.huesos[6]?.getWorldPosition(ojos.position)
  expect(vista?.p.clone().sub(ojos.position).toArray()).toEqual(
    [0.09, 0.03, 0].map(v => expect.closeTo(v, 5)),
  )
  expect([otro, orvek].map(cabeza)).toEqual([1, 0.001])

  orvek.raiz.visible = false
  // The catalogue arrives later, so this asks until the overalls are known as his. That model
  // faces z, which leaves x at 3.
  await vi.waitFor(() => expect(ojosOrvekCine(demo, true)?.p.x).toBeCloseTo(3, 5))
  expect([orvek, mono].map(cabeza)).toEqual([1, 0.001])
  expect(ojosOrvekCine(demo, false)).toBeNull()
  expect([orvek, mono].map(cabeza)).toEqual([1, 1])
})
