/*
 * Checks the rectangle that Recuadro finds from a box's corners and cut edges against points
 * sampled throughout the same box. The first group wants all sampled pixels inside and the area
 * limited; the second wants `sumar` to answer false.
 */
import { Matrix4, PerspectiveCamera, Vector3, Vector4 } from 'three'
import { expect, it } from 'vitest'
import { Recuadro } from './recuadro'

const VISTA = new Vector4(10, 20, 800, 400)
/**
 * Never moved, so it looks from the origin along negative z.
 */
const camara = new PerspectiveCamera(60, 2, 0.1, 100)

/** A box round a point that leans like the light of a low lamp; its lower half holds a character. */
const caja = (x: number, y: number, z: number) =>
  new Matrix4()
    .makeRotationX(0.9)
    .setPosition(x, y, z)
    .scale(new Vector3(1, 1, 3))
    .invert()
/** On the floor on which the camera stands, from a metre behind it to five before it. */
const bajoLosPies = new Matrix4()
  .makeTranslation(0, -1.6, -2)
  .scale(new Vector3(1, 1, 3))
  .invert()
/**
 * Centre, then half sizes: y runs from -1 to 0, which is why `buscados` takes only 11 steps in y.
 */
const alcance = { n: 1, cajas: Float32Array.of(0, -0.5, 0, 1, 0.5, 1) }

/** Pixels in which the box shows between two heights, found point by point. */
function buscados(aCaja: Matrix4, bajo: number, alto: number): [number, number][] {
  const deCaja = aCaja.clone().invert()
  const p = new Vector3()
  const r: [number, number][] = []
  const paso = (i: number) => -1 + i / 10
  for (let i = 0; i <= 20; i++)
    for (let j = 0; j <= 10; j++)
      for (let k = 0; k <= 20; k++) {
        p.set(paso(i), paso(j), paso(k)).applyMatrix4(deCaja)
        if (p.y < bajo || p.y > alto) continue
        // Read before `project` overwrites p; dividing by w would mirror points behind the camera
        // into the picture.
        const antes = p.clone().applyMatrix4(camara.matrixWorldInverse).z < -0.1
        p.project(camara)
        if (antes && Math.max(Math.abs(p.x), Math.abs(p.y)) < 1)
          r.push([10 + (p.x + 1) * 400, 20 + (p.y + 1) * 200])
      }
  return r
}

// The last number is the largest share of the view allowed: 0.04 of 800 by 400 is 12,800 pixels.
// With 1 only coverage is tested, as `enPixeles` clamps to the view.
it.each([
  ['before the camera', caja(0, 0, -8), -9, 9, 0.15],
  ['on a thin floor', caja(0, 0, -8), -0.1, 0.1, 0.04],
  ['at the side of the picture', caja(-9, 0, -8), -9, 9, 0.15],
  ['round the camera', caja(0, 0, 0), -9, 9, 1],
  ['partly behind the camera', caja(0.5, -1, -1.5), -1.1, -0.9, 1],
  ['from under the camera on', bajoLosPies, -1.65, -1.55, 0.09],
] as const)('takes in all pixels that a shadow can reach, %s', (_, aCaja, bajo, alto, parte) => {
  const r = new Recuadro()
  r.vaciar(camara)
  expect(r.sumar(aCaja, alcance, bajo, alto)).toBe(true)
  const en = new Vector4()
  r.enPixeles(VISTA, en)
  const suyos = buscados(aCaja, bajo, alto)
  // Without enough points the loop below would prove nothing.
  expect(suyos.length).toBeGreaterThan(10)
  for (const [px, py] of suyos)
    expect(px >= en.x && px <= en.x + en.z && py >= en.y && py <= en.y + en.w, `${px}, ${py}`).toBe(true)
  expect((en.z * en.w) / (800 * 400)).toBeLessThanOrEqual(parte)
})

// The box at height 9 reaches down only to about 6, so neither height cuts it.
it.each([
  ['behind the camera', [0, 0, 8], -9, 9],
  ['beside the picture', [-30, 0, -8], -9, 9],
  ['above the floor', [0, 9, -8], -0.1, 0.1],
] as const)('is empty for a shadow that falls %s', (_, [x, y, z], bajo, alto) => {
  const r = new Recuadro()
  r.vaciar(camara)
  expect(r.sumar(caja(x, y, z), alcance, bajo, alto)).toBe(false)
})
