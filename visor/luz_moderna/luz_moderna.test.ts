/*
 * Runs the stage lighting frame by frame on a small scene without drawing it, and reads the
 * results off the three.js lights themselves. Time passes only by the 0.1 s given to each call, so
 * a check depends on the frames run before it in its test. Lamps are placed in millimetres, the
 * player in metres.
 */
import { DirectionalLight, HemisphereLight, PointLight, Scene, Vector3 } from 'three'
import { expect, test } from 'vitest'
import type { Luz, LuzNivel } from '../comun/tipos_nivel'
import { LuzModerna } from '.'

function hacer(n: number) {
  const escena = new Scene()
  const sol = new DirectionalLight(0xffeedd, 1.4)
  const cielo = new HemisphereLight(0xffffff, 0x222222, 1.6)
  escena.add(sol, cielo)
  const luz = new LuzModerna({ escena, sol, n })
  const focos = escena.children.filter(o => o instanceof PointLight)
  return { luz, sol, cielo, focos }
}

const lampara = (x: number, r = 255): Luz => [x * 1000, 0, 0, 2000, 0, r, 0, 0]
const nivel = (luces: Luz[], main: LuzNivel['main'] = null): LuzNivel => ({ luces, amb: [40, 40, 40], main })
const sitio = (x: number) => new Vector3(x, 0, 0)

test('the nearest lamps shine, fade in, and hand over as the player walks', () => {
  const { luz, focos } = hacer(2)
  const stage = nivel([lampara(0), lampara(8), lampara(16), lampara(60)])
  // The first frame chooses lamps at once. Each reaches 2 × 2 m + 6 m = 10 m, so from 1 m those at
  // 0 and 8 count and the one at 16 doesn't.
  luz.actualizar(0.1, sitio(1), stage)
  const en = () => focos.map(f => [f.position.x, f.intensity > 0])
  expect(en()).toEqual([
    [0, true],
    [8, true],
  ])
  const [primera] = focos
  const antes = primera.intensity
  for (let i = 0; i < 60; i++) luz.actualizar(0.1, sitio(1), stage)
  expect(primera.intensity).toBeGreaterThan(antes * 2)
  expect(primera.intensity).toBeCloseTo(Math.PI * 1.6, 2)
  expect(primera.distance).toBe(4)
  // Lamp 0 is out of reach now: its light goes to the third one.
  for (let i = 0; i < 10; i++) luz.actualizar(0.1, sitio(15), stage)
  expect(en().map(([x]) => x)).toEqual([16, 8])
  // Nobody near: they fade out where they are, and come back without a jump.
  for (let i = 0; i < 5; i++) luz.actualizar(0.1, sitio(-40), stage)
  const tenue = focos[0].intensity
  expect(tenue).toBeGreaterThan(0)
  // Three frames, because lamps are chosen anew only after 0.25 s. A fading light still holds its
  // lamp, so it climbs from what is left instead of from zero.
  for (let i = 0; i < 3; i++) luz.actualizar(0.1, sitio(15), stage)
  expect(focos[0].position.x).toBe(16)
  expect(focos[0].intensity).toBeGreaterThan(tenue * 0.3)
})

test('the sun never shines from below, and the old light comes back', () => {
  const { luz, sol, cielo, focos } = hacer(2)
  const antes = [sol.intensity, sol.color.getHex(), ...sol.position, cielo.intensity]
  luz.actualizar(
    0.1,
    sitio(0),
    nivel(
      [],
      [
        [4096, 2000, 0],
        [60, 80, 255],
      ],
    ),
  )
  // The main light points upward, about (0.8985, 0.4388, 0) at unit length. Its y is held at
  // −0.25, and the sun stands on the opposite side.
  expect(sol.position.y / sol.position.length()).toBeCloseTo(0.25 / Math.hypot(0.25, 0.8985), 2)
  expect(sol.intensity).toBeCloseTo(Math.PI * 0.55)
  expect(focos.every(f => f.intensity === 0)).toBe(true)
  luz.actualizar(0.1, sitio(0), null)
  expect([sol.intensity, sol.color.getHex(), ...sol.position, cielo.intensity]).toEqual(antes)
})
