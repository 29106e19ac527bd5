/*
 * Plays short recordings on the shared state `E` and checks that view, heading and movement come
 * back afterwards. The real pad and view modules run against mocked scene, script, binoculars and
 * pause. Each simulated frame updates the bars' view first and the pad second, and tests change
 * the bars between frames.
 */
import { Group, PerspectiveCamera, Scene } from 'three'
import { beforeEach, expect, test, vi } from 'vitest'

let barras = false
let casco = false
// The real module makes a WebGL renderer on import, so plain objects stand in. `enVR` reads
// `casco` on each call, which lets a test switch it later.
vi.mock('../escena_base', () => ({
  scene: new Scene(),
  mundo: new Group(),
  rig: new Group(),
  cam: new PerspectiveCamera(),
  R: { xr: {} },
  enVR: () => casco,
}))
vi.mock('../enlaces/guion_vivo', () => ({
  guion: { eventoActor: vi.fn() },
  cine: { hayCine: () => barras, quitarCine: vi.fn() },
}))
vi.mock('../enlaces/miras', () => ({ binocularesListos: () => true }))
vi.mock('../pausa', () => ({ enPausa: () => false }))

import { BOTON } from '../../paddemo'
import { cine } from '../enlaces/guion_vivo'
import { E, type Vista } from '../estado'
import { actualizarPadDemo, cortarPadDemo, finPadDemo, padDemo } from './pad_grabado'
import { actualizarVistaCine } from './vista_cine'

const CUADRO = 1.001 / 30
const pasar = (n: number) => {
  for (let i = 0; i < n; i++) {
    actualizarVistaCine()
    actualizarPadDemo(CUADRO)
  }
}
/**
 * The numbers go in pairs, buttons and then frames: `ARRIBA, 3, 0, 2` holds up for three frames
 * and nothing for two. The stage `x` must match `E.nivel.id`, or the next update would cut the
 * recording.
 */
const grabar = (...s: number[]) =>
  padDemo.iniciarControl({ nombre: 1, opts: { s } }, { st: 'x', alTerminar: () => finPadDemo() })

beforeEach(() => {
  barras = casco = false
  // Comes before the new state is set, since cutting a leftover recording may itself change view
  // and heading.
  cortarPadDemo()
  const juego = { orvekBloqueado: () => false }
  Object.assign(E, { modo: 'escenarios', juego, nivel: { id: 'x' }, cineVista: null, cineSuelto: 0 })
})

test.each<[Vista, boolean]>([
  ['primera', false],
  ['hombro', false],
  ['arriba', false],
  // The bars had taken his view already.
  ['primera', true],
  ['hombro', true],
])('seen from "%s", bars %s: he gets his view back, and looks where he looked', (vista, conBarras) => {
  Object.assign(E, { vista, yaw: 1, rumbo: 1, pitch: 0 })
  barras = conBarras
  pasar(2)
  grabar(BOTON.ARRIBA, 3, 0, 2)
  pasar(3)
  expect([E.vista, E.pdMov.f]).toEqual(['arriba', 1])
  // On his way he turns.
  E.rumbo = 2
  barras = false
  // The two frames without buttons turn him towards heading 0, leaving three quarters each time:
  // 2, 1.5, 1.125. When the recording ends, a view that was changed comes back with `yaw` still 1,
  // and from the shoulder `rumbo` is set to it.
  pasar(4)
  expect([padDemo.activo, E.pdMov.f, E.vista]).toEqual([false, 0, vista])
  // From above he goes on turning to where the pad pointed.
  if (vista === 'arriba') expect(E.rumbo).toBeCloseTo(2 * 0.75 ** 2, 1)
  else expect([E.yaw, vista === 'hombro' ? E.rumbo : 1]).toEqual([1, 1])
})

test('sequences of the script follow each other, and he still gets his own view back; a restart gives it, too', () => {
  Object.assign(E, { vista: 'hombro' })
  const alTerminar = () => {
    finPadDemo()
    grabar(BOTON.DER, 2)
  }
  padDemo.iniciarControl({ nombre: 1, opts: { s: [BOTON.ARRIBA, 2] } }, { st: 'x', alTerminar })
  // The first sequence ends within these frames and its callback starts the second. That same
  // update takes his view anew, so he is already seen from above again.
  pasar(3)
  expect([padDemo.activo, E.vista]).toEqual([true, 'arriba'])
  pasar(3)
  expect([padDemo.activo, E.vista]).toEqual([false, 'hombro'])
  grabar(BOTON.ARRIBA, 9)
  pasar(2)
  // Cuts a recording of nine frames after two; `alTerminar` isn't needed for the view to return.
  cortarPadDemo()
  expect([E.vista, E.pdMov.f, E.pdVista]).toEqual(['hombro', 0, null])
})

test('in the headset bars turn him to where the head looks, and leave the body as it stood', () => {
  casco = true
  // Looking along negative x is a quarter turn, hence the heading of π/2 below, while `yaw` keeps
  // its 1.
  const mirada = { x: -1, y: 0, z: 0 }
  Object.assign(E, { vista: 'primera', yaw: 1, casco: { mirada, modoCamara: false, saltar() {} } })
  barras = E.padGuion.suelto = true
  pasar(1)
  expect([E.vista, E.rumbo]).toEqual(['arriba', Math.PI / 2])
  barras = E.padGuion.suelto = false
  pasar(1)
  expect([E.vista, E.yaw]).toEqual(['primera', 1])
  // `beforeEach` resets the flag `casco` but not this field, so it would carry over into later
  // tests.
  E.casco = null
})

test('a recording looks with his eyes where he was heading, and turns them', () => {
  Object.assign(E, { vista: 'hombro', yaw: 1, rumbo: 0.5, pitch: -0.4 })
  grabar(BOTON.TRI, 1, BOTON.TRI | BOTON.IZQ, 2, BOTON.TRI, 9)
  pasar(1)
  expect([E.vista, E.yaw, E.pitch]).toEqual(['primera', 0.5, 0])
  pasar(2)
  // Left is held for two frames of 32 units each: 64 of 4096 parts of a turn, about 0.098, on top
  // of 0.5.
  expect(E.yaw).toBeCloseTo(0.5 + (64 * Math.PI * 2) / 4096)
})

test('bars that nobody needs go after two seconds; a player who is held keeps them', () => {
  Object.assign(E, { vista: 'arriba' })
  barras = true
  E.padGuion.suelto = true
  pasar(200)
  expect(cine.quitarCine).not.toHaveBeenCalled()
  E.padGuion.suelto = false
  // The 200 frames before don't count towards the wait: 120 more leave the bars up, and the next
  // one removes them.
  pasar(120)
  expect(cine.quitarCine).not.toHaveBeenCalled()
  pasar(1)
  expect(cine.quitarCine).toHaveBeenCalledOnce()
})
