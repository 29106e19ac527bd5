import { BoxGeometry, Mesh, MeshBasicMaterial, PerspectiveCamera, PlaneGeometry, Scene, Vector3 } from 'three'
import { afterEach, expect, test, vi } from 'vitest'

vi.mock('../hud', async original => ({
  ...(await original<typeof import('../hud')>()),
  cargarAtlasHud: async () => false,
}))

import { FPS } from '../comun/unidades'
import { ALTO_FRAME, colocar, puestos } from './marco'
import { HUD_DISP_DELAY, MiraScope } from './mira_scope'
import { histogramaProfundidad } from './profundidad'
import { cargarVistel, leerVistel } from './vistel'

const archivo = { cuadros: 4, prims: [{ tipo: 'linea', v: [[1, 1]], color: [9, 9, 9] }] }
const responder = vi.fn(async (ruta: string | URL | Request) =>
  String(ruta).includes('falta') ? new Response('', { status: 404 }) : Response.json(archivo),
)
vi.stubGlobal('fetch', responder)
afterEach(() => vi.restoreAllMocks())

const cam = new PerspectiveCamera(60, 1, 0.1, 500)
const mirar = (yaw: number, pitch = 0) => {
  cam.rotation.set(pitch, yaw, 0, 'YXZ')
  cam.updateMatrixWorld()
}

/** Binoculars that have just opened, and what they sounded. */
function abiertas() {
  const sonidos: number[] = []
  const m = new MiraScope({ lienzo: false, se: id => sonidos.push(id) })
  mirar(0)
  for (let n = 0; n < HUD_DISP_DELAY + 9; n++) m.paso({ activo: true, camara: cam })
  return { m, sonidos }
}

test('what is no sight is refused, and what a sight file has wrong is left out', () => {
  for (const v of [null, [], {}, { prims: 4 }]) expect(leerVistel(v)).toBeNull()
  const bueno = { tipo: 'poly', color: [1, 2, 3] }
  const punto = [0, 0]
  const leido = leerVistel({
    cuadros: Number.POSITIVE_INFINITY,
    prims: [
      null,
      { ...bueno, v: [punto, punto] },
      { ...bueno, v: [punto, punto, ['4', 1]] },
      { ...bueno, v: [punto, punto, [1e9, 0]] },
      { ...bueno, v: [punto, punto, punto], anim: [[0, 1, 2]], parpadeo: [0, 3] },
    ],
  })
  expect(leido?.cuadros).toBe(0)
  expect(leido?.prims).toHaveLength(1)
  expect(leido?.prims[0]).toMatchObject({ anim: [null, null, null], parpadeo: null, colores: [[1, 2, 3]] })
})

test('a file is asked for once; one that is missing gives none', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  responder.mockClear()
  expect(await cargarVistel('una')).toBe(await cargarVistel('una'))
  expect(await cargarVistel('falta')).toBeNull()
  expect(await cargarVistel('falta')).toBeNull()
  expect(responder).toHaveBeenCalledTimes(2)
})

test('corners wait, fly in, rest, and keep to the edges of a wide screen', () => {
  const p = leerVistel({
    prims: [
      {
        v: [
          [10, 20],
          [0, 5],
          [320, ALTO_FRAME],
        ],
        color: [0, 0, 0],
        anim: [[2, 6, -8, 4]],
      },
    ],
  })?.prims[0]
  if (!p) throw new Error('refused')
  const hoja = { ox: 50, oy: 7, Wu: 420, Hu: 254 }
  const en = (s: number, dx = 0) => {
    colocar(p, s, 6, hoja, dx)
    return [...puestos]
  }
  expect(en(0).slice(0, 2)).toEqual([68, 23])
  expect(en(2)).toEqual(en(0))
  expect(en(4).slice(0, 2)).toEqual([64, 25])
  expect(en(6)).toEqual([60, 27, 0, 12, 420, 254])
  // A layer that shifts takes along only what doesn't lie on the edge.
  expect(en(7, 8)).toEqual([68, 27, 0, 12, 420, 254])
})

test('the binoculars show after 16 frames, zoom from the 24th, and forget everything when put away', async () => {
  const sonidos: number[] = []
  const m = new MiraScope({ lienzo: false, se: id => sonidos.push(id) })
  await vi.waitFor(() => expect(m.dibujo).not.toBeNull())
  const e = { activo: true, camara: cam, escena: null }
  // A long frame counts as a quarter of a second, after the one at once.
  m.actualizar(2, e)
  expect(m.t).toBe(1)
  m.actualizar(2, e)
  expect(m.t).toBe(8)
  expect(m.acum).toBeCloseTo(0.5)
  while (m.t < HUD_DISP_DELAY) {
    expect(m.firma).toBe('')
    m.actualizar(1 / FPS, e)
  }
  expect(m.firma).not.toBe('')
  expect(m.aceptaPad).toBe(false)
  expect(sonidos).toEqual([21])
  m.actualizar(0.25, e)
  m.actualizar(0.1, e)
  expect(m.aceptaPad).toBe(true)
  m.actualizar(0.1, { activo: false })
  expect([m.t, m.firma]).toEqual([-1, ''])
})

test('while it zooms the stripes run round, with a sound every fourth frame', () => {
  const { m, sonidos } = abiertas()
  sonidos.length = 0
  for (let n = 1; n <= 15; n++) m.paso({ activo: true, camara: cam, zoom: 320 + n * 10 })
  expect(m.f62).toBe(0)
  expect(sonidos).toEqual([36, 36, 36, 36])
  m.paso({ activo: true, camara: cam, zoom: 400 })
  expect(m.f62).toBe(14)
})

test('the rectangle stays behind the view by 8 at most, and comes back by one a frame', () => {
  const { m } = abiertas()
  for (let n = 1; n <= 12; n++) {
    // Across the seam of the compass, too.
    mirar(Math.PI - 0.05 + n * 0.01, n * 0.01)
    m.paso({ activo: true, camara: cam })
  }
  expect(m.rect).toEqual({ x: -8, y: -8 })
  m.paso({ activo: true, camara: cam })
  expect(m.rect).toEqual({ x: -7, y: -7 })
})

test('depth bars: where things stand, and never more than 12,000 samples', () => {
  mirar(0)
  const escena = new Scene()
  const poner = (z: number, m: Mesh = new Mesh(new BoxGeometry())) => {
    m.position.z = z
    escena.add(m)
    return m
  }
  poner(-10)
  poner(-70)
  poner(10)
  poner(-14).visible = false
  poner(-14, new Mesh(new BoxGeometry(), new MeshBasicMaterial({ colorWrite: false })))
  escena.updateMatrixWorld(true)
  const barras = histogramaProfundidad(escena, cam)
  expect(barras.map((v, n) => (v ? n : -1)).filter(n => n >= 0)).toEqual([2])
  expect(barras[2]).toBe(6)

  for (let n = 0; n < 400; n++) poner(-30, new Mesh(new PlaneGeometry(8, 8, 10, 10)))
  escena.updateMatrixWorld(true)
  // The first time, each shape measures itself.
  histogramaProfundidad(escena, cam)
  const mirada = vi.spyOn(Vector3.prototype, 'fromBufferAttribute')
  const todas = histogramaProfundidad(escena, cam)
  expect(mirada.mock.calls.length).toBeLessThanOrEqual(12_000)
  expect(todas[7]).toBeCloseTo(400 * 100, 0)
})
