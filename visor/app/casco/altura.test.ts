/*
 * Plays a headset whose height, floor and failures are fields of one object, and checks where
 * ponerSentado and calibrarAltura put the floor. The module keeps the measured height and the
 * starting floor between calls.
 */
import { beforeEach, expect, test, vi } from 'vitest'

const casco = vi.hoisted(() => ({
  /** Height of the headset above the floor; null: it doesn't know. */
  alto: 1.1 as number | null,
  espacio: null as object | null,
  falla: false,
}))
const suelo = vi.hoisted(() => ({
  getOffsetReferenceSpace(t: { y: number }) {
    if (casco.falla) throw new Error('no space')
    // The module passes minus the lift as y, so sube is positive when the eyes are raised.
    return { sube: -t.y }
  },
}))
vi.mock('../escena_base', () => {
  const pose = () => (casco.alto === null ? null : { transform: { position: { y: casco.alto } } })
  const sesion = {
    // The callback runs at once, so the measuring is over when calibrarAltura returns.
    requestAnimationFrame: (f: (t: number, c: object) => void) => f(0, { getViewerPose: pose }),
  }
  const xr = {
    isPresenting: true,
    getSession: () => sesion,
    getReferenceSpace: () => casco.espacio,
    setReferenceSpace: (e: object) => {
      casco.espacio = e
    },
  }
  return { ALTURA_OJOS: 1.6, R: { xr }, enVR: () => true }
})
vi.mock('../avisos', () => ({ aviso: vi.fn() }))

import { ponerRegistrador } from '../../comun/registro'
import { aviso } from '../avisos'
import { alturaReal, calibrarAltura, ponerSentado, recordarPiso } from './altura'

const registro = vi.fn()
ponerRegistrador(registro)
vi.stubGlobal(
  'XRRigidTransform',
  class {
    readonly y: number
    constructor(p: { y: number }) {
      this.y = p.y
    }
  },
)

beforeEach(() => {
  Object.assign(casco, { alto: 1.1, espacio: suelo, falla: false })
  // Must follow the reset: it takes the space held now as the base.
  recordarPiso()
  vi.clearAllMocks()
})

test('sitting, the eyes come up to the character’s; standing again, the floor is the real one', () => {
  ponerSentado(true)
  expect(casco.espacio).toEqual({ sube: 0.5 })
  // Measured from the real floor, however often.
  casco.alto = 1.2
  // 1.6 - 1.2 gives 0.4; measured from the raised space, the lifts would add up.
  calibrarAltura()
  expect([casco.espacio, alturaReal()]).toEqual([{ sube: expect.closeTo(0.4) }, 1.2])
  // It lies on a table.
  casco.alto = 0.4
  // 0.4 is below the limit of 0.5, so 1.2 stays as the real height.
  ponerSentado(false)
  expect([casco.espacio, alturaReal()]).toEqual([suelo, 1.2])
  expect(aviso).toHaveBeenCalledTimes(3)
})

test.each([{ alto: null }, { falla: true }])(
  '%o: the old floor stays, and nobody says that it has moved',
  fallo => {
    Object.assign(casco, fallo)
    // Without a pose the module returns before moving the floor; a throw from
    // getOffsetReferenceSpace also comes before the move, and is caught.
    ponerSentado(true)
    expect(casco.espacio).toBe(suelo)
    expect(aviso).not.toHaveBeenCalled()
    expect(registro.mock.calls[0]?.[1]).toMatch(/^altura VR: /)
  },
)
