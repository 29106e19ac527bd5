/*
 * Checks the free camera's flight, look and zoom, the size of pictures, and where the panorama's
 * metadata goes in a JPEG. Nothing is rendered: the camera is steered by plain calls and its
 * numbers are read back. Within a test the steps build on each other, so their order counts.
 */
import { Group, PerspectiveCamera, type Vector3 } from 'three'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { CamaraLibre, conXMP360, tamañoDe } from '.'

// The camera reads the window's size as soon as it is constructed, so the stubs must stand before
// the first one is made.
beforeAll(() => {
  vi.stubGlobal('innerWidth', 1600)
  vi.stubGlobal('innerHeight', 900)
})
afterAll(() => vi.unstubAllGlobals())

/**
 * Adding 0 turns −0 into 0, which `toEqual` would tell apart.
 */
const redondo = (v: Vector3) => v.toArray().map(n => Math.round(n * 100) / 100 + 0)
const quieta = { f: 0, s: 0, up: 0 }

test('it begins where the other camera is, and flies where it looks', () => {
  const cuerpo = new Group()
  cuerpo.position.set(10, 0, 0)
  cuerpo.rotation.y = Math.PI / 2
  const ojo = new PerspectiveCamera(130)
  ojo.position.y = 1.6
  ojo.rotation.x = -Math.PI / 6
  cuerpo.add(ojo)
  const c = new CamaraLibre()
  c.entrar(ojo)
  expect(redondo(c.camara.position)).toEqual([10, 1.6, 0])
  expect([c.yaw, c.pitch].map(a => Math.round((a * 180) / Math.PI))).toEqual([90, -30])
  // The other camera's 130 is cut to the widest angle allowed.
  expect(c.camara.fov).toBe(110)

  // 3 m/s, west and down.
  c.update(1, { ...quieta, f: 1 })
  // Pitch −30° splits the 3 m: 10 − 3·cos 30° ≈ 7.4 and 1.6 − 1.5 = 0.1.
  expect(redondo(c.camara.position)).toEqual([7.4, 0.1, 0])
  // To the right is north, and level.
  c.update(1, { ...quieta, s: 1, rapido: true, lento: true })
  // Both speed keys together cancel out: 3 · 4 · 0.25 = 3 m.
  expect(redondo(c.camara.position)).toEqual([7.4, 0.1, -3])
  c.update(0.5, { ...quieta, up: 1, rapido: true })
  expect(redondo(c.camara.position)).toEqual([7.4, 6.1, -3])
  expect(c.camara.aspect).toBeCloseTo(16 / 9)
})

test('look and zoom stop at their ends', () => {
  const c = new CamaraLibre()
  c.mirar(1, 9)
  expect([c.yaw, c.pitch]).toEqual([-1, -1.55])
  c.zoom(1)
  expect(c.camara.fov).toBeCloseTo(66)
  c.zoom(20)
  expect(c.camara.fov).toBe(110)
  // 110 / 1.1^50 is below 1, so the lower end holds.
  c.zoom(-50)
  expect(c.camara.fov).toBe(15)
})

test('pictures have the size that was asked for, as far as the graphics card goes', () => {
  expect(tamañoDe('360', 0, 16384)).toEqual({ w: 4096, h: 2048 })
  expect(tamañoDe('360', 8192, 4096)).toEqual({ w: 4096, h: 2048 })
  // An odd width loses a pixel, so that the height is exactly half.
  expect(tamañoDe('360', 1001, 4096)).toEqual({ w: 1000, h: 500 })
  expect(tamañoDe('plana', 7680, 16384)).toEqual({ w: 7680, h: 4320 })
  expect(tamañoDe('plana', 0, 16384)).toEqual({ w: 3840, h: 2160 })
})

test('a panorama says so right after the segment that must come first', () => {
  const cuerpo = [0xff, 0xdb, 9, 9]
  // Each case pairs the leading bytes with the offset where the new segment is due; the second
  // one's length, 5, counts its own two bytes.
  const casos: [number[], number][] = [
    [[0xff, 0xd8], 2],
    [[0xff, 0xd8, 0xff, 0xe0, 0, 5, 1, 2, 3], 9],
  ]
  for (const [cabeza, en] of casos) {
    const j = conXMP360(Uint8Array.from([...cabeza, ...cuerpo]), 4096, 2048)
    expect([...j.subarray(0, en)]).toEqual(cabeza)
    expect([...j.subarray(en, en + 2)]).toEqual([0xff, 0xe1])
    // Big-endian, and counted from the length field itself, hence `en + 2 + largo` for the end.
    const largo = (j[en + 2] << 8) | j[en + 3]
    expect([...j.subarray(en + 2 + largo)]).toEqual(cuerpo)
    const texto = new TextDecoder().decode(j.subarray(en + 4, en + 2 + largo))
    expect(texto.indexOf('\0')).toBe(28)
    expect(texto).toContain('GPano:FullPanoHeightPixels="2048"')
  }
})
