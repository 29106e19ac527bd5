/*
 * Runs effects on a mock stage and checks how long they live, what their sprites look like and
 * which sounds they make. Each test gets a fresh stage with a stubbed fetch; it starts an effect
 * through `m.E`, advances ticks and reads the sprites from `m.din.mundo`. Short byte programs
 * built by `def` probe the animation interpreter, broken ones included. The last two tests need no
 * ticks and check helper functions.
 */
import { AdditiveBlending, Matrix4, type Sprite, Vector3 } from 'three'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { servirArchivos } from '../comun/paquete_falso'
import * as animes from './animes'
import { hashTextura, materialDeConsola, ponerColor, uvRect } from './consola'
import { Maqueta } from './maqueta'
import { randS, randU, rsin, vecs } from './opciones'
import type { DefAnime, Efecto } from './tipos'

let m: Maqueta
beforeEach(() => {
  vi.stubGlobal('fetch', servirArchivos())
  m = new Maqueta()
})
afterEach(() => {
  m.E.destruir()
  vi.unstubAllGlobals()
})

/**
 * Counts from the moment of the call, so tests that have already run some ticks add those to the
 * result.
 */
const vive = (e: Efecto) => m.hasta(() => !m.E.efectos.includes(e))

test('how long each effect lives; nothing of it stays', () => {
  const [a, b] = [new Vector3(), new Vector3(0, 2, 0)]
  expect(vive(m.E.chispas(a))).toBe(32)
  expect(vive(m.E.humo(a))).toBe(31)
  // Upright, without length, without time.
  expect([vive(m.E.plasma(a, b, 5)), vive(m.E.plasma(a, a, -3))]).toEqual([6, 2])
  expect(m.din.mundo.children).toEqual([])
})

test.each([
  { de: animes.ANIME_HUMO_NEGRO, largo: 58, donde: [5] },
  { de: animes.ANIME_PANEL, largo: 51, donde: [5] },
  { de: animes.ANIME_SMOKE_LN1, largo: 167, donde: [11, 49, 92, 135] },
  { de: animes.ANIME_VAPOR, largo: 144, donde: [11, 44, 81, 118] },
  { de: animes.ANIME_GRUA_A, largo: 21, donde: [5] },
  { de: animes.ANIME_GRUA_B, largo: 54, donde: [7, 28] },
])('an animation of $largo bytes', ({ de: { script }, largo, donde }) => {
  // Big-endian header: two bytes of code length, one byte with the number of programs, then a
  // two-byte start for each. Four programs make 3 + 4 * 2 = 11 bytes, which is where the first one
  // starts; the length leaves the header out.
  const v = new DataView(script.buffer)
  expect(v.getUint16(0)).toBe(largo)
  expect(Array.from({ length: script[2] }, (_, i) => v.getUint16(3 + 2 * i))).toEqual(donde)
  expect(script).toHaveLength(largo + donde[0])
})

const def = (...codigo: number[]): DefAnime => ({
  tex: 'smoke',
  dev: [8, 4],
  nAnime: 30,
  amb: 0,
  size: [100, 200],
  v: 64,
  script: Uint8Array.from([0, codigo.length, 1, 0, 5, ...codigo]),
})

test('a panel smokes for 83 ticks, and rises', () => {
  const e = m.E.anime(animes.ANIME_PANEL, { pos: [0, 1000, 0] })
  const [s] = m.din.mundo.children
  m.ticks(36)
  expect(s.position.y).toBeCloseTo(1 + 31 * 0.02)
  expect(36 + vive(e)).toBe(84)
})

test('programs: waits, speeds, loops, sizes, colours that wrap, and the frame that they run in', () => {
  // speed 10 0 0; three times: grow 50 0, tint -66, wait 2; sound 9; end
  const codigo = [5, 0, 10, 0, 0, 0, 0, 12, 0, 3, 10, 0, 50, 0, 0, 8, 190, 0, 0, 2, 0, 2, 13, 11, 9, 15]
  const marco = new Matrix4().makeTranslation(0, 5, 0)
  const e = m.E.anime(def(...codigo), [{ pos: [0, 0, 0], anim: 9 }, { pos: [0, 0, 100] }], marco)
  const [s] = m.din.mundo.children as Sprite[]
  m.ticks(1)
  m.E.update(1 / 60, {})
  expect([s.visible, s.position.toArray(), s.scale.x]).toEqual([true, [0.005, 5, 0], expect.closeTo(0.2)])
  // Picture 9 in a grid of 8 by 4 is column 1, row 1: 1/8 across and 1 - 2/4 = 0.5 up.
  expect(s.material.map?.offset.toArray()).toEqual([1 / 8, 0.5])
  // 64 - 66 in a byte.
  expect(s.material.color.r).toBeGreaterThan(4.8)
  // Three rounds that wait 2 ticks make 6, and the effect is gone in the seventh.
  expect(1 + vive(e)).toBe(7)
  expect(m.sonidos).toEqual([9])
})

// A loop count of 0 never runs out. In the last case a round is two steps, the move and the jump
// back, so 64 steps carry the sprite about 32 mm a tick.
test.each([
  ['no wait: it goes on in the next tick', [4, 0, 1, 0, 0, 0, 0, 14], 1],
  ['a loop without end', [12, 0, 0, 4, 0, 1, 0, 0, 0, 0, 2, 0, 1, 13], 1],
  ['64 steps a tick', [12, 0, 0, 4, 0, 1, 0, 0, 0, 0, 13], 31.5],
])('%s', (_, codigo, mm) => {
  const e = m.E.anime(def(...codigo), { pos: [0, 0, 0] })
  m.ticks(2)
  const [s] = m.din.mundo.children
  m.ticks(19)
  expect(m.E.efectos).toContain(e)
  expect(Math.abs(s.position.x * 1000 - 20 * mm)).toBeLessThanOrEqual(mm + 1)
})

test.each([
  ['an unknown instruction', [16]],
  ['a loop that was never opened', [13]],
  ['the end of the bytes', [3, 0, 1]],
  ['nothing at all', []],
])('%s ends the whole effect', (_, codigo) => {
  expect(vive(m.E.anime(def(...codigo), { pos: [0, 0, 0] }))).toBe(1)
})

test('console colours, blending, pictures and names', () => {
  const luz = (modo: number, c: number) => {
    const mat = materialDeConsola(null, modo, [c, c, c])
    const antes = mat.color.r
    // Whoever only changes the colour keeps its quarter.
    ponerColor(mat, [c, c, c])
    expect(mat.color.r).toBe(antes)
    return mat.color.r
  }
  // Values are divided by 128, or by 512 in mode 3, and then go from sRGB to linear: 64 gives 0.5
  // and so 0.214, 128 in mode 3 gives 0.25 and so 0.051.
  expect([luz(0, 128), luz(0, 64), luz(3, 128), luz(5, 255)].map(v => v.toFixed(3))).toEqual([
    '1.000',
    '0.214',
    '0.051',
    '4.909',
  ])
  expect([materialDeConsola(null, 5).opacity, materialDeConsola(null, 3).blending]).toEqual([
    0.5,
    AdditiveBlending,
  ])
  expect(uvRect(64, 64, 0, 0, 63, 31)).toEqual([0, 1, 1, 1, 0, 0.5, 1, 0.5])
  expect(['eea6.pcx', 'a/eea6.PCX', 'eea6.png'].map(hashTextura)).toEqual(['eea6', 'eea6', null])
  // Only lower-case hex counts as a ready id; capitals are hashed like any other name.
  expect(hashTextura('EEA6.pcx')).toMatch(/^(?!eea6)[0-9a-f]{4}$/)
})

test('dice, sines, options', () => {
  const dados = Array.from({ length: 200 }, () => [randS(1), randU(1), randS(2)])
  expect([0, 1, 2].map(i => new Set(dados.map(d => d[i] + 0)).size)).toEqual([2, 1, 4])
  // A full turn is 4096 and so is the value for 1: an eighth of a turn gives 4096 * 0.7071, cut to
  // 2896.
  expect([rsin(1024), rsin(512)]).toEqual([4096, 2896])
  const opts = { p: [1, 2, { var: '$w:1' }, 3, 4, 5, 6, 7, 8] }
  // The variable is left out before the numbers are grouped in threes, and the incomplete 7, 8 is
  // dropped.
  expect(vecs({ tipo: 'X', nombre: 0, p: [0, 0, 0], d: [0, 0, 0], opts }, 'p')).toEqual([
    [1, 2, 3],
    [4, 5, 6],
  ])
})
