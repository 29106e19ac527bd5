/*
 * Checks hiding in ducts and the glide towards grate cameras, on a new `Ductos` for each test.
 * Boxes and cameras go in as millimetres, the player's position as metres. The instance remembers
 * whether he is inside, which cameras are on and how far a glide has come, so each expectation
 * depends on the calls before it.
 */
import { Vector3 } from 'three'
import { expect, test } from 'vitest'
import type { Actor, Punto3 } from '../comun/tipos_nivel'
import { Ductos } from '.'

const PRENDER = 0x0e4e
const APAGAR = 0xc927
const MATAR = 0x3223

const camara = (nombre: number, p: Punto3): Actor => ({
  tipo: 'INTRUDECAM',
  nombre,
  p,
  d: [0, 0, 0],
  opts: {},
})

function conDucto(): Ductos {
  const d = new Ductos()
  // Corners in any order; other traps don't count.
  const n = d.cargar([
    {
      nombre: 'hidden',
      caja: [
        [4000, 0, 0],
        [0, 500, 1000],
      ],
    },
    {
      nombre: 'salida',
      caja: [
        [0, 0, 0],
        [9000, 9000, 9000],
      ],
    },
    { nombre: 'hidden', caja: null },
  ])
  expect(n).toBe(1)
  return d
}

test('only who is low enough enters, and each edge is reported once', () => {
  const d = conDucto()
  // The box spans y 0 to 0.5 m: the test point is at 0.75 standing, outside, and at 0.25 crouched,
  // inside.
  const p = new Vector3(2, 0, 0.5)
  expect(d.actualizar(p, 0)).toBeNull()
  expect(d.actualizar(p, 1)).toBe('entra')
  expect(d.actualizar(p, 2)).toBeNull()
  expect(d.actualizar(p, 2, false)).toBe('sale')
  expect(d.actualizar(p, 2)).toBe('entra')
  // The upper border is outside.
  expect(d.actualizar(p.setX(4), 2)).toBe('sale')
  expect(d.entradas).toBe(2)
})

test('grate cameras: the first one that is on wins, and switching restarts the glide', () => {
  const d = conDucto()
  d.cargarCamaras([camara(1, [1000, 1000, 0]), camara(2, [5000, 0, 0])])
  expect(d.ojo()).toBeNull()
  d.actualizar(new Vector3(2, 0, 0.5), 2)
  expect(d.mensaje(2, [PRENDER])).toBe(true)
  expect(d.ojo()!.p.x).toBe(5)
  expect(d.mensaje(1, [PRENDER])).toBe(true)
  // The count drops from 8 to 7 first, giving 1/7; the seventh call reaches 1/1.
  const k = Array.from({ length: 9 }, () => d.ojo()!.k)
  expect(k[0]).toBeCloseTo(1 / 7)
  expect(k.slice(6)).toEqual([1, 1, 1])
  expect(d.mensaje(1, [MATAR])).toBe(true)
  // Killing took the camera out of the map, so nothing answers.
  expect(d.mensaje(1, [PRENDER])).toBe(false)
  expect(d.mensaje(2, [0x1234])).toBe(false)
  expect(d.mensaje(2, [APAGAR])).toBe(true)
  expect(d.ojo()).toBeNull()
})

test("the game camera's eye lands on the grate in the ninth tick", () => {
  const d = conDucto()
  d.cargarCamaras([camara(1, [9000, 0, -900])])
  d.mensaje(1, [PRENDER])
  const cab: Punto3 = [0, 0, 0]
  expect(d.ojoJuego(cab)).toBeNull()
  const x = Array.from({ length: 9 }, () => d.ojoJuego(cab, true)![0])
  // 9000 × 455 / 4096 is 999.75, cut to 999; the ninth call takes the target itself.
  expect(x[0]).toBe(999)
  expect(x[7]).toBeLessThan(9000)
  expect(x[8]).toBe(9000)
  expect(d.ojoJuego(cab, true)![2]).toBe(-900)
})
