/*
 * Checks how screens are connected to the panels, with a faked headset and a clock moved by hand.
 * Each test connects a faked title, lets frames pass through update, and reads what the title's
 * mocks were told.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { CascoFalso, lienzosFalsos } from '../maqueta'
import { VRPaneles } from '../vr_paneles'

let casco: CascoFalso
let vr: VRPaneles
let ahora = 0

beforeEach(() => {
  vi.stubGlobal('document', lienzosFalsos().document)
  vi.spyOn(performance, 'now').mockImplementation(() => ahora)
  casco = new CascoFalso()
  vr = new VRPaneles({ xr: casco })
  // Vitest runs the returned function after each test.
  return () => {
    vi.unstubAllGlobals()
    vi.restoreAllMocks()
  }
})

function titulo() {
  const t = {
    visible: true,
    lienzoVR: Object.assign(document.createElement('canvas'), { width: 320, height: 240 }),
    estado: 'menu',
    n: 0,
    f: 0,
    conReloj: true,
    _tPrev: 0,
    update: vi.fn(),
    botonVR: vi.fn(),
    apuntarVR: vi.fn(),
    tocarVR: vi.fn(),
  }
  return t
}

test('without any screen there is no panel, and none is registered twice', () => {
  expect(vr.conectar({}).paneles).toEqual([])
  const t = titulo()
  vr.conectar({ titulo: t }).conectar({ titulo: t, partida: null })
  expect(vr.paneles.map(p => p.id)).toEqual(['titulo'])
})

test('a title whose own clock stands is stepped, and never one whose clock runs', () => {
  const t = titulo()
  vr.conectar({ titulo: t })
  const pasar = (ms: number, corre: boolean) => {
    for (const fin = ahora + ms; ahora < fin; ahora += 10) {
      if (corre) t._tPrev = ahora
      vr.update(0.01)
    }
    // Taking the calls out empties the list, so each stretch counts its own.
    return t.update.mock.calls.splice(0).length
  }
  // The clock last ran at 290 ms. The 14 frames up to 430 ms bring no step, and the next ten, up
  // to 530 ms, bring nine.
  expect([pasar(300, true), pasar(140, false), pasar(100, false), pasar(300, true)]).toEqual([0, 0, 9, 0])
  t.visible = false
  expect(pasar(500, false)).toBe(0)
})

test('each screen hears its own names for the buttons, and none that it doesn’t know', () => {
  const t = titulo()
  vr.conectar({ titulo: t })
  // Two buttons go down and up, with a frame between so that both changes are seen; only one has a
  // name here.
  for (const i of [1, 4]) casco.boton('right', i, true)
  vr.update(0.01)
  for (const i of [1, 4]) casco.boton('right', i, false)
  vr.update(0.01)
  expect(t.botonVR.mock.calls).toEqual([
    ['o', true],
    ['o', false],
  ])
})
