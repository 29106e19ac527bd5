/*
 * Runs `miras` against a stub package that collects the file names of offending flat polygons, and
 * expects none.
 */
import { expect, test } from 'vitest'
import { miras } from './miras'

interface Dibujo {
  prims: { tipo: string; v: [x: number, y: number][]; gouraud?: boolean }[]
}

test('what the headset stretches beyond the frame leaves no posts above and below the view', () => {
  const postes: string[] = []
  miras({
    json(archivo, datos) {
      for (const { tipo, v, gouraud } of (datos as Dibujo).prims) {
        if (tipo !== 'poly' || gouraud) continue
        const [xs, ys] = [v.map(([x]) => x), v.map(([, y]) => y)]
        // A shape reaching y 0 or 224 must span x 0 to 320: one from 64 to 256 is reported.
        const sale = Math.min(...ys) <= 0 || Math.max(...ys) >= 224
        if (sale && (Math.min(...xs) > 0 || Math.max(...xs) < 320)) postes.push(archivo)
      }
    },
  })
  expect(postes).toEqual([])
})
