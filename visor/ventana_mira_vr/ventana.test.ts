/*
 * Tries the window with no graphics card, a fresh one in each test. First the camera and cross are
 * read after `poner`, then its panel is hooked up, and last a pass runs on a hand-made renderer
 * whose `render` throws. `poner` has to come before `dibujar`, which does nothing while there is
 * no source.
 */
import { type Color, Group, Object3D, Scene, Vector3, type WebGLRenderer } from 'three'
import { expect, test, vi } from 'vitest'
import { VRPaneles } from '../vr_paneles'
import { VentanaMiraVR } from './ventana'

vi.stubGlobal('document', { createElement: () => ({}) })

const fuente = (zoom: number, tipo: 'ostrid' | 'scope' = 'ostrid') => ({
  tipo,
  zoom,
  pos: new Vector3(1, 2, 3),
  dir: new Vector3(1, 0, 0),
})

test('zoom narrows the view and never widens it; only the rifle has the cross', () => {
  const v = new VentanaMiraVR()
  // 640 is twice the plain 320, so 60 / 2 = 30; 6400 would give 3 and stops at 4, 100 would give
  // 192 and stops at 60. Zero counts as 320.
  for (const [zoom, fov] of [
    [0, 60],
    [100, 60],
    [320, 60],
    [640, 30],
    [6400, 4],
  ]) {
    v.poner(fuente(zoom ?? 0))
    expect(v.cam.fov).toBeCloseTo(fov ?? 0)
  }
  expect(v.cam.getWorldDirection(new Vector3()).x).toBeCloseTo(1)
  expect(v.cruz.visible).toBe(true)
  v.poner(fuente(320, 'scope'))
  expect(v.cruz.visible).toBe(false)
})

test('its panel shows while there is something to see', () => {
  const paneles = new VRPaneles()
  const v = new VentanaMiraVR()
  const p = v.conectar(paneles)
  expect(p?.visible()).toBe(false)
  v.poner(fuente(320))
  expect(p?.visible()).toBe(true)
  expect(v.conectar(paneles)).toBeNull()
})

test('a pass costs nothing while it is off, and leaves no trace when it fails', () => {
  const [oculto, otro] = [new Group(), new Object3D()]
  otro.visible = false
  const destino = {}
  const R = {
    xr: { enabled: true },
    extensions: { has: () => true },
    autoClear: false,
    destino: destino as unknown,
    alfa: 0.5,
    getRenderTarget() {
      return this.destino
    },
    setRenderTarget(d: unknown) {
      this.destino = d
    },
    getClearAlpha() {
      return this.alfa
    },
    getClearColor: (c: Color) => c.set(0x123456),
    setClearColor(_: unknown, a: number) {
      this.alfa = a
    },
    render: vi.fn(() => {
      // If this check fails, its own error replaces 'lost', and the test fails at `toThrow`.
      expect([oculto.visible, R.xr.enabled, R.autoClear]).toEqual([false, false, true])
      throw new Error('lost')
    }),
  }
  const v = new VentanaMiraVR()
  // `oculto` stands here twice: the second time it is noted as hidden already, so only putting
  // back from the end leaves it visible.
  const dibujar = () => v.dibujar(R as unknown as WebGLRenderer, new Scene(), [oculto, null, otro, oculto])
  expect(dibujar()).toBe(false)
  expect(R.render).not.toHaveBeenCalled()
  v.poner(fuente(320))
  expect(dibujar).toThrow('lost')
  expect([oculto.visible, otro.visible, R.xr.enabled, R.autoClear, R.alfa]).toEqual([
    true,
    false,
    true,
    false,
    0.5,
  ])
  expect(R.destino).toBe(destino)
})
