import { expect, test } from 'vitest'
import { Limitador, TOPE } from './limitador'
import { HZ } from './spu'

const N = 128
const BLOQUES = 400

/** What comes out for a wave of 440 Hz whose loudness changes with the time in seconds. */
function pasar(fuerza: (t: number) => number) {
  const l = new Limitador(N)
  const entra = new Float32Array(BLOQUES * N).map(
    (_, i) => fuerza(i / HZ) * Math.sin((i * 440 * 2 * Math.PI) / HZ),
  )
  const sale = new Float32Array(entra.length)
  for (let p = 0; p < entra.length; p += N) {
    const izq = sale.subarray(p, p + N)
    l.process([entra.subarray(p, p + N)], [izq, new Float32Array(N)])
  }
  return { entra: entra.subarray(0, -N), sale: sale.subarray(N) }
}

test('what has room goes through as it is', () => {
  const { entra, sale } = pasar(() => 0.8)
  expect(sale).toEqual(entra)
})

test('a blast is turned down as a whole, and the rest is soon as loud as before', () => {
  const { entra, sale } = pasar(t => (t > 0.3 && t < 0.4 ? 2.5 : 0.5))
  expect(Math.max(...sale.map(Math.abs))).toBeLessThanOrEqual(TOPE + 1e-6)
  // While it lasts it keeps its shape: one gain for crests and slopes.
  const desde = Math.round(0.32 * HZ)
  for (let i = desde; i < desde + 1000; i++) expect(sale[i]).toBeCloseTo((entra[i]! * TOPE) / 2.5, 2)
  expect(sale.subarray(0.8 * HZ)).toEqual(entra.subarray(0.8 * HZ))
})
