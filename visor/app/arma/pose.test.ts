/*
 * Steps the spring, the slide and the gestures through objects of their own, so the shared `anim`
 * stays untouched and no scene is needed.
 */
import { expect, test } from 'vitest'
import { correr, GESTOS, nuevoDesvio, recargar, resorte } from './pose'

const quieta = () => ({ kick: 0, vk: 0, corr: 0, golpeCorr: 0 })

test('a shot kicks the same on slow screens, and the weapon comes to rest', () => {
  const rapida = { ...quieta(), vk: 9 }
  const lenta = { ...quieta(), vk: 9 }
  for (let n = 0; n < 25; n++) resorte(rapida, 0.004)
  // `resorte` cuts 0.1 s into 25 steps of 0.004, the same sums as the loop above.
  resorte(lenta, 0.1)
  expect(lenta.kick).toBeCloseTo(rapida.kick, 9)
  let alto = 0
  const a = { ...quieta(), vk: 9 }
  for (let n = 0; n < 60; n++) {
    resorte(a, 1 / 60)
    alto = Math.max(alto, a.kick)
  }
  expect(alto).toBeGreaterThan(0.1)
  expect(Math.abs(a.kick)).toBeLessThan(0.001)
  // A whole magazine at once doesn't throw it away.
  const mucho = { ...quieta(), vk: 1e5 }
  // The limits apply after the last inner step, so `kick` ends exactly at its upper bound, 1.2.
  resorte(mucho, 0.05)
  expect([mucho.kick, Math.abs(mucho.vk) <= 40]).toEqual([1.2, true])
})

test('the slide comes back after a shot, and stays open on an empty pistol', () => {
  const a = { ...quieta(), golpeCorr: 0.04 }
  correr(a, 1 / 60, false)
  expect(a.corr).toBe(1)
  // The 0.04 s hold lasts two more frames; the other 28 close the slide.
  for (let n = 0; n < 30; n++) correr(a, 1 / 60, false)
  expect(a.corr).toBeLessThan(0.01)
  for (let n = 0; n < 30; n++) correr(a, 1 / 60, true)
  expect(a.corr).toBeGreaterThan(0.99)
})

test('gestures begin and end where the weapon rests, and don’t jump on their way', () => {
  const largo = (f: (s: ReturnType<typeof nuevoDesvio>, t: number) => void, t: number) => {
    const s = nuevoDesvio()
    f(s, t)
    // `recargar` also changes `rz`, which isn't measured here.
    return Math.hypot(s.y, s.z, s.rx)
  }
  // A throw starts where the held grenade was.
  const { mantiene, tira, pone } = GESTOS
  if (!mantiene || !tira || !pone) throw new Error('no gesture')
  expect(largo(tira, 0)).toBeCloseTo(largo(mantiene, 1), 6)
  // Each end lies past the gesture's own: a throw is over at 0.23 + 0.45 = 0.68 s. For `recargar`,
  // `t` is a fraction.
  for (const [f, fin] of [
    [tira, 0.7],
    [pone, 0.6],
    [(s: ReturnType<typeof nuevoDesvio>, t: number) => recargar(s, t), 1],
  ] as const) {
    for (let t = 0; t < fin; t += 0.005)
      expect(Math.abs(largo(f, t + 0.005) - largo(f, t))).toBeLessThan(0.05)
    expect(largo(f, fin)).toBeCloseTo(0, 6)
  }
})
