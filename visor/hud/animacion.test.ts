/*
 * Drives an Animacion tick by tick with made-up readings and checks its public fields, without
 * canvas or clock. Each test has its own instance and first gives it a tick at full life, because
 * the first life seen becomes the trailing value.
 */
import { expect, test, vi } from 'vitest'
import { Animacion, BARRA, MODO_RADAR, type ModoRadar } from './animacion'

const tic = (
  vida: number,
  mas: { o2?: number; modo?: ModoRadar; fija?: boolean; sonar?: () => void } = {},
) => ({
  vida,
  max: 1024,
  o2: 1024,
  modo: MODO_RADAR.normal as ModoRadar,
  pedida: false,
  fija: false,
  ...mas,
})

test('the red part waits ten ticks, falls by 64 and jumps up with a cure', () => {
  const a = new Animacion()
  a.paso(tic(1024))
  const vista = Array.from({ length: 15 }, () => {
    a.paso(tic(800))
    return a.mostrada
  })
  // Ten ticks use up the delay, then 64 goes in each; 832 − 64 would be 768, so the fall stops at
  // the life, 800.
  expect(vista).toEqual([...Array(10).fill(1024), 960, 896, 832, 800, 800])
  a.paso(tic(700))
  a.paso(tic(900))
  expect(a.mostrada).toBe(900)
})

test('LIFE slides in on a change, stays five seconds and leaves; at half life it stays', () => {
  const a = new Animacion()
  a.paso(tic(1024))
  expect(a.barra.estado).toBe(BARRA.OCULTA)
  a.paso(tic(1000))
  for (let n = 0; n < 8; n++) a.paso(tic(1000))
  expect([a.barra.estado, a.barra.y]).toEqual([BARRA.QUIETA, 16])
  let quieta = 0
  // The red part still trails in the first two of these ticks and renews the wait, so the count
  // comes to 152.
  for (let n = 0; n < 400 && a.barra.estado === BARRA.QUIETA; n++, quieta++) a.paso(tic(1000))
  expect(quieta).toBeGreaterThanOrEqual(150)
  for (let n = 0; n < 20; n++) a.paso(tic(1000))
  expect([a.barra.estado, a.barra.y]).toEqual([BARRA.OCULTA, -48])
  for (let n = 0; n < 600; n++) a.paso(tic(512))
  expect(a.barra.estado).toBe(BARRA.QUIETA)
})

test('a hit reddens the label for eight ticks, but not while the bar comes in', () => {
  const a = new Animacion()
  const rojos = (fija: boolean) => {
    a.dañoPedido = true
    let n = 0
    for (let i = 0; i < 20; i++) {
      a.paso(tic(900, { fija }))
      if (a.dañoCuenta > 0) n++
    }
    return n
  }
  a.paso(tic(1024))
  // Life drops in the same tick, which starts the slide and zeroes the red count just set.
  expect(rojos(false)).toBe(0)
  expect(rojos(false)).toBe(8)
  expect(rojos(true)).toBe(8)
})

test('O2 shows while air is short and goes with LIFE', () => {
  const a = new Animacion()
  a.paso(tic(1024, { o2: 500 }))
  for (let n = 0; n < 10; n++) a.paso(tic(1024, { o2: 500 }))
  expect(a.barra.o2).not.toBe(0)
  // 150 ticks of waiting and 8 of sliding make 158; O2's mark is cleared only once the bar is
  // hidden.
  for (let n = 0; n < 170; n++) a.paso(tic(1024))
  expect([a.barra.estado, a.barra.o2]).toEqual([BARRA.OCULTA, 0])
})

test('jamming sounds at both ends; any panel leaves behind a sweep', () => {
  const a = new Animacion()
  const sonar = vi.fn()
  a.paso(tic(1024, { sonar }))
  a.paso(tic(1024, { sonar, modo: MODO_RADAR.jamming }))
  a.paso(tic(1024, { sonar }))
  expect(sonar.mock.calls).toEqual([[120], [14]])
  // The panel moves before the sweep is set, so this tick takes nothing off; 47 ticks of 2 then
  // lead to −1.
  expect(a.barrido).toBe(93)
  for (let n = 0; n < 47; n++) a.paso(tic(1024))
  expect(a.barrido).toBeLessThanOrEqual(0)
  a.paso(tic(1024, { sonar, modo: MODO_RADAR.evasion }))
  a.paso(tic(1024, { sonar }))
  expect(sonar).toHaveBeenCalledTimes(2)
})
