/*
 * Plays hand-made sample blocks through a `Voz` and checks block flags, pitch, address wrap and
 * envelope. `voz` holds the level almost still, so that `oir` can read each block's nibble back.
 * Phase and level are set after `keyOn`, which resets both.
 */
import { expect, test } from 'vitest'
import { FASE, Voz } from './voz'

/** A block whose 28 samples are all `nibble` × 4096. */
const bloque = (banderas: number, nibble: number) => [0, banderas, ...new Array(14).fill(nibble * 0x11)]

/** A voice at full level, so that its samples can be read off. */
function voz(...bloques: number[][]) {
  const ram = new Uint8Array(0x80000)
  ram.set(bloques.flat(), 64)
  const v = new Voz(ram)
  // Sustain at rate 0x7f drops by 5 once in 2^20 samples, so the level stays put.
  Object.assign(v, { start: 64, sl: 15, sr: 0x7f })
  v.keyOn()
  v.fase = FASE.sosten
  v.nivel = 0x7fff
  return v
}

/** The nibble that sounds in the middle of each of the next `n` blocks. */
const oir = (v: Voz, n: number) =>
  Array.from({ length: n }, () => {
    const x = Array.from({ length: 28 }, () => v.render())
    return Math.round(x[14]! / 4096)
  })

test('a sound ends after its last block, and stays silent', () => {
  const v = voz(bloque(0, 3), bloque(1, 5), bloque(0, 7))
  expect(oir(v, 4)).toEqual([3, 5, 0, 0])
  expect(v.on).toBe(false)
  expect(v.render()).toBe(0)
})

test('a loop returns to its mark, or to the start without one', () => {
  expect(oir(voz(bloque(0, 1), bloque(4, 2), bloque(3, 3)), 6)).toEqual([1, 2, 3, 2, 3, 2])
  expect(oir(voz(bloque(0, 1), bloque(0, 2), bloque(3, 3)), 5)).toEqual([1, 2, 3, 1, 2])
})

test('a restart forgets the end flag of the old sound', () => {
  const v = voz(bloque(1, 3), bloque(1, 4))
  oir(v, 1)
  // `keyOn` leaves `fl` alone; `primero` keeps the stale flag from ending the voice at its first
  // fetch.
  v.keyOn()
  v.nivel = 0x7fff
  v.fase = FASE.sosten
  expect(oir(v, 1)).toEqual([3])
})

test.each([
  [0x1000, 28],
  [0x2000, 14],
  [0x800, 56],
  [0x7000, 8],
])('pitch 0x%s decides how fast a block is used up', (pitch, muestras) => {
  const v = voz(bloque(1, 3))
  v.pitch = pitch
  let n = 0
  while (v.render() !== 0 || v.on) n++
  // 0x7000 is capped at 0x3fff, which gives 7 samples; 0x800 gives 57, as its first fetch comes
  // one sample late.
  expect(Math.abs(n - muestras)).toBeLessThanOrEqual(1)
})

test('reading past the end of memory goes on at its start', () => {
  const v = voz()
  const ram = new Uint8Array(0x80000)
  ram.set(bloque(0, 2), 0x7fff0)
  ram.set(bloque(1, 6), 0)
  const w = new Voz(ram)
  // The copy brings `v`'s own `ram` along, so it must be overridden.
  Object.assign(w, v, { ram, start: 0x7fff0 })
  w.keyOn()
  w.nivel = 0x7fff
  w.fase = FASE.sosten
  expect(oir(w, 3)).toEqual([2, 6, 0])
})

test('the envelope: a fast attack, decay to its level, a release that ends', () => {
  const v = voz(bloque(4, 1), bloque(3, 1))
  // Attack adds 7 << 11 = 14336 a sample and tops out on the third; decay then sheds about 1/64 a
  // sample down to (7 + 1) × 0x800 = 0x4000.
  Object.assign(v, { ar: 0, dr: 5, sl: 7, rr: 5, rmode: 7 })
  v.keyOn()
  v.render()
  v.render()
  expect(v.fase).toBe(FASE.ataque)
  v.render()
  expect([v.fase, v.nivel]).toEqual([FASE.caida, 0x7fff])
  for (let i = 0; i < 3000; i++) v.render()
  expect(v.fase).toBe(FASE.sosten)
  expect(v.nivel).toBeLessThanOrEqual(0x4000)
  expect(v.nivel).toBeGreaterThan(0x3e00)
  v.keyOff()
  const nivel = v.nivel
  v.render()
  v.keyOff()
  for (let i = 0; i < 5000; i++) v.render()
  expect(v.nivel).toBeLessThan(nivel)
  expect(v.on).toBe(false)
})

test('a key-off after the level has sunk to nothing ends the voice at once', () => {
  const v = voz(bloque(7, 1))
  v.nivel = 0
  v.smode = 7
  v.rr = 31
  v.keyOff()
  // Rate 31 steps once in 2^20 samples, but the level is compared with 0 on every sample.
  v.render()
  expect(v.on).toBe(false)
})
