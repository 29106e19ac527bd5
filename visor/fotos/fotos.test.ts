/*
 * Checks the photo album against a false browser storage whose room each test can set through
 * `cabe`. Lists are written and read back through the same map, so a test can also put damaged
 * text there or look at what was left. The later tests follow how a list is shortened when it is
 * full or the storage refuses it, and the last one checks the edges of the picture.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { almacenFalso } from '../comun/almacen_falso'
import { agregarFoto, type Foto, guardarFotos, leerFotos, numeroLibre, puntoEnCuadro } from '.'

const CLAVE = 'qvr_fotos'
const guardado = new Map<string, string>()
/** How much the browser's storage takes. */
let cabe = Number.POSITIVE_INFINITY

beforeEach(() => {
  guardado.clear()
  cabe = Number.POSITIVE_INFINITY
  vi.stubGlobal(
    'localStorage',
    almacenFalso(guardado, t => t.length > cabe),
  )
})
afterEach(() => vi.unstubAllGlobals())

/**
 * `mas` is spread last, so it wins over the plain values.
 */
const foto = (n: number, mas: Partial<Foto> = {}): Foto => ({
  ...{ n, nombre: '', ajuste: [0, 0, 0], fantasma: 0, img: `foto ${n}` },
  ...mas,
})
const numeros = (f: readonly Foto[]) => f.map(x => x.n)

test('what was stored comes back; damaged entries and lists are no photos', () => {
  const f = foto(3, { nombre: 'PUMP', ajuste: [2, -4, 100], fantasma: 7 })
  expect(guardarFotos([f])).toBe(true)
  expect(leerFotos()).toEqual([f])
  for (const malo of ['{', '{"n":1}', '7']) {
    guardado.set(CLAVE, malo)
    expect(leerFotos()).toEqual([])
  }
  guardado.clear()
  expect(leerFotos()).toEqual([])
  // 1 is no record and the second entry has no `img`. The third has index 2, so its impossible
  // number 99 becomes 3; "x" counts as 0 and 900 is held at 100.
  guardado.set(CLAVE, '[1, {"n":2}, {"img":"a","n":99,"ajuste":["x",900],"nombre":5}]')
  expect(leerFotos()).toEqual([foto(3, { img: 'a', ajuste: [0, 100, 0] })])
})

test('numbers are used again', () => {
  const casos: [number[], number][] = [
    [[2, 3, 5], 1],
    [[1, 2, 3], 4],
    [Array.from({ length: 16 }, (_, i) => i + 1), 0],
  ]
  for (const [hay, libre] of casos) expect(numeroLibre(hay.map(n => foto(n)))).toBe(libre)
})

test('a full album gives up its oldest photo and its number', () => {
  const fotos = Array.from({ length: 16 }, (_, i) => foto(i + 1))
  // Photo 1 leaves first, which makes 1 the lowest free number for the new one.
  const nueva = agregarFoto(fotos, { img: 'nueva', fantasma: 2 })
  expect(nueva).toEqual(foto(1, { img: 'nueva', fantasma: 2 }))
  expect(numeros(fotos)).toEqual([...Array.from({ length: 15 }, (_, i) => i + 2), 1])
  expect(leerFotos()).toEqual(fotos)
})

test('a browser short of room costs the oldest photos, one that refuses costs none', () => {
  const fotos = [1, 2, 3, 4].map(n => foto(n))
  // Room for just the last two: the attempts with four and three photos fail, the third one fits.
  cabe = JSON.stringify(fotos.slice(2)).length
  expect(guardarFotos(fotos)).toBe(true)
  expect(numeros(fotos)).toEqual([3, 4])
  cabe = 0
  expect(guardarFotos(fotos)).toBe(false)
  expect(numeros(fotos)).toEqual([3, 4])
  expect(numeros(leerFotos())).toEqual([3, 4])
  // An empty list is not written: its key is removed and the answer is false.
  expect(guardarFotos([])).toBe(false)
  expect(guardado.has(CLAVE)).toBe(false)
})

test('a target counts a little beyond the edge, never behind the camera', () => {
  // The limits are 192 / 160 = 1.2 across and 152 / 112, about 1.357, up and down.
  expect(puntoEnCuadro({ x: 1.2, y: -1.35, z: 3 })).toBe(true)
  expect(puntoEnCuadro({ x: 1.21, y: 0, z: 3 })).toBe(false)
  expect(puntoEnCuadro({ x: 0, y: 1.36, z: 3 })).toBe(false)
  expect(puntoEnCuadro({ x: 0, y: 0, z: -1 })).toBe(false)
  expect(puntoEnCuadro(null)).toBe(false)
})
