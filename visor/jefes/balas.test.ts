/*
 * Fires bullets along the x axis at a player at the origin, runs the manager's bullet list step by
 * step, and compares positions, flags, sounds and life with worked-out values. The setup builds a
 * floor and the given walls in metres, while shots are in millimetres. A case that wants the
 * player out of the way moves him along z before firing.
 */
import { Vector3 } from 'three'
import { expect, test, vi } from 'vitest'
import type { ParedZqc } from '../comun/tipos_nivel'
import { pared, suelo, zqc } from '../juego/maqueta'
import { montarJefes } from './maqueta'

/** The player stands in the middle and looks on; sounds are noted. */
function campo(...paredes: ParedZqc[]) {
  const sonidos: number[] = []
  const m = montarJefes({
    hz: zqc({ paredes, pisos: [suelo(-50, -50, 50, 50)] }),
    ctx: { se: id => void sonidos.push(id) },
  })
  const rayo = vi.spyOn(m.mgr, 'pared')
  // The sign of `-x` turns the shot towards the middle, so `x` must not be 0.
  const tirar = (x: number, rebotes = 0) =>
    m.mgr.balas.nueva(new Vector3(x, 1000, 0), new Vector3(Math.sign(-x), 0, 0), rebotes, 64)
  const pasar = (n: number) => {
    for (let i = 0; i < n; i++) m.mgr.balas.cuadro()
  }
  return { ...m, sonidos, rayo, tirar, pasar }
}

test('a bullet without a wall ends beyond its range, and asks for its wall once', () => {
  const { mgr, rig, sonidos, rayo, tirar, pasar } = campo()
  rig.position.z = 20
  const b = tirar(-15000)
  // Fourteen steps of 750 make 10500, short of the 10740 range; the fifteenth makes 11250, hence
  // -15000 + 11250 = -3750.
  pasar(14)
  expect(b.hitflag).toBe(0)
  pasar(1)
  expect([b.hitflag, b.wallflag, b.pos.x]).toEqual([1, 0, -3750])
  // An ended bullet stays while its count is at most 3, so the fourth step drops it.
  pasar(3)
  expect(mgr.balas.lista).toEqual([b])
  pasar(1)
  expect(mgr.balas.lista).toEqual([])
  expect([sonidos, rayo.mock.calls.length]).toEqual([[], 1])
})

test('it bounces between walls as often as it may', () => {
  const { mgr, rig, sonidos, tirar, pasar } = campo(pared(-4, -2, -4, 2), pared(4, -2, 4, 2))
  rig.position.z = 20
  tirar(-2000, 2)
  // The wall is 6000 away, eight steps. The rebound starts 1 mm off it, at 3999, and first flies
  // in the ninth.
  pasar(9)
  expect(mgr.balas.lista.at(-1)).toMatchObject({ rebotes: 1, start: { x: 3999 }, dir: { x: -1 } })
  pasar(40)
  expect([sonidos, mgr.balas.lista]).toEqual([[176, 176, 40], []])
})

test('it hurts him once, and nobody through him, a wall or his protection', () => {
  const { mgr, juego, sonidos, tirar, pasar } = campo(pared(-0.5, -2, -0.5, 2), pared(6, -2, 6, 2))
  // The wall that ends it and the man behind lie within one step.
  tirar(-1100)
  pasar(3)
  expect([juego.vida, sonidos]).toEqual([1, [40]])
  const b = tirar(5000)
  // Six steps lead to 500; the seventh meets his box at 300, before the wall at -500.
  pasar(7)
  expect([juego.vida, b.wallflag, b.hitlen]).toEqual([0.75, 2, 0])
  expect(b.pos.x).toBeCloseTo(300)
  // Whoever has just been hit is safe for a while, and the next one flies past him.
  const otra = tirar(4000)
  pasar(7)
  expect([juego.vida, otra.wallflag]).toEqual([0.75, 1])
  // With his own protection cleared, only the timer can still spare him.
  juego.ov.inv = 0
  juego.ov.reac = null
  mgr.timerGO = -2
  tirar(3000)
  pasar(7)
  expect(juego.vida).toBe(0.75)
})
