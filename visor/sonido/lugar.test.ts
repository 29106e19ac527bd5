/*
 * Drives `seEn` and `seReglas` with mocked players and a listener at the origin, and reads id, pan
 * and volume off the recorded calls. `oir` builds a fresh context for each case, so calls don't
 * add up between cases.
 */
import { expect, test, vi } from 'vitest'
import { type ContextoLugar, seEn, seReglas } from './index'

function oir({ camara = true, espacial = false, listo = true, activo = true } = {}) {
  const se = vi.fn()
  const seEspacial = vi.fn()
  const ctx: ContextoLugar = {
    sonido: { listo, espacial, se, seEspacial },
    activo: () => activo,
    vistaCamara: () => camara,
    oido: () => ({ x: 0, y: 0, z: 0 }),
    // Length and tilt must not matter: `pan` divides by the length on the ground, here 2.
    mirada: () => ({ x: 0, y: -0.5, z: -2 }),
  }
  return { ctx, se, seEspacial }
}

/** Ahead of the listener, in millimetres. */
const a = (mm: number) => ({ x: 0, y: 0, z: -mm / 1000 })

// Effect 55 at 1500 mm loses 1500 / 150 = 10 steps, 63 to 53; at 9500 it is out of range and no
// call is made. Effect 41 is a far one: at 5000 mm it loses (5000 - 2000) / 300 = 10, and past its
// range it stays at 39.
test.each([
  // camera views
  [true, 55, 0, 63],
  [true, 55, 1500, 53],
  [true, 55, 9400, 1],
  [true, 55, 9500, null],
  [true, 41, 1999, 63],
  [true, 41, 5000, 53],
  [true, 41, 50000, 39],
  [true, 160, 3000, 43],
  // views that follow the player
  [false, 55, 900, 63],
  [false, 55, 2000, 53],
  [false, 55, 7300, null],
  [false, 41, 3999, 59],
  [false, 41, 90000, 39],
  [false, 160, 500, null],
])('camera view %s: effect %i at %i mm sounds at %s', (camara, id, mm, volumen) => {
  const { ctx, se } = oir({ camara })
  seEn(ctx, id, a(mm))
  if (volumen === null) expect(se).not.toHaveBeenCalled()
  else expect(se).toHaveBeenCalledExactlyOnceWith(id, expect.closeTo(0), volumen)
})

test('a sound comes from its side, from near less so', () => {
  const pan = (x: number, z: number, camara = true) => {
    const { ctx, se } = oir({ camara })
    seEn(ctx, 55, { x, y: 0, z })
    return se.mock.calls[0]![1]
  }
  // In camera views the distance counts four times: 500 mm gives 2000 / 9500 of 31, rounded to 7.
  expect([pan(5, 0), pan(-5, 0), pan(0.5, 0)]).toEqual([31, -31, 7])
  expect(pan(3.65, 0, false)).toBe(16)
  // Only the sideways share counts, so ahead and behind sound alike.
  expect(pan(3, 3)).toBe(pan(3, -3))
})

test('caps, far modes, places in the room and silence', () => {
  const { ctx, se } = oir()
  seEn(ctx, 55, a(1000), 20)
  seEn(ctx, 55, a(50000), 63, 'bomba')
  // Without a point the cap of 10 is ignored and full volume goes out.
  seEn(ctx, 55, null, 10)
  expect(se.mock.calls.map(c => c[2])).toEqual([20, 39, 63])

  const lugar = oir({ espacial: true })
  seEn(lugar.ctx, 55, a(1500))
  expect(lugar.seEspacial).toHaveBeenCalledExactlyOnceWith(55, a(1500), 53)

  for (const mudo of [oir({ listo: false }), oir({ activo: false })]) {
    seEn(mudo.ctx, 55)
    expect([seReglas(mudo.ctx, '!'), mudo.se.mock.calls.length]).toEqual([false, 0])
  }
})

test('the rules ask by name or by id; unknown names are silent', () => {
  const { ctx, se } = oir()
  // True even for the unknown name, which plays nothing: false only means that the sound is off or
  // not ready.
  expect(['!', 'v_quien', 161, 'nada de esto'].map(t => seReglas(ctx, t))).toEqual([true, true, true, true])
  expect(se.mock.calls.map(c => c[0])).toEqual([83, 0x80, 161])
})
