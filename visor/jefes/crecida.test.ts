/*
 * Floods a mounted stage through the whole game loop, so that the surface, the wading and the
 * report of a head run together until staying dry ends the game.
 */
import { expect, test, vi } from 'vitest'
import { PALABRA } from '../comun/palabras'
import { apoyo } from './apoyo'
import { Crecida } from './crecida'
import { actorPrueba, montarJefes } from './maqueta'

test('it climbs in its time and shoots up at a word; heads that it reaches are told, and who stays dry has lost', () => {
  const [proc, gameOver, subir, soltar] = [vi.fn(), vi.fn(), vi.fn(), vi.fn()]
  const { juego, mgr } = montarJefes({ ctx: { gameOver, agua: () => ({ subir, soltar }) } })
  juego.proc = proc
  // Slow climb: 1800 mm in 90 steps is 20 a step. The roof is the higher corner, 6000.
  const opts = { b: [-5000, -300, -5000, 5000, 6000, 5000], h: [1800], t: [90], v: [100], e: [{ proc: 5 }] }
  const c = mgr.agregar(new Crecida(actorPrueba('CRECIDA', { p: [0, -300, 0], opts }), mgr))
  c.listo = true
  const decir = (que: number) => apoyo(mgr).mensaje(7, [que])
  const pasos = (n: number) => {
    for (let i = 0; i < n; i++) juego.cuadro()
  }
  juego.ctx.rig.position.set(0, 0, 0)
  pasos(30)
  expect(c.nivel).toBe(-300)
  decir(PALABRA.EMPIEZA)
  pasos(100)
  expect(c.nivel).toBeCloseTo(1500)
  expect([juego.ov.enAgua, proc.mock.calls]).toEqual([true, []])
  decir(PALABRA.ABRE)
  pasos(2)
  expect(proc.mock.calls).toEqual([[5, [PALABRA.CABEZA_ENTRA]]])
  expect(subir.mock.lastCall?.[0]).toBeCloseTo(1.7)
  juego.ctx.rig.position.set(20, 0, 0)
  // From 1700 the roof is 43 steps away at 100 each; the step that reaches it counts too, so 8 of
  // the 240 are gone after these 50.
  pasos(50)
  expect([c.nivel, gameOver.mock.calls.length]).toEqual([6000, 0])
  pasos(240)
  expect(gameOver).toHaveBeenCalledTimes(1)
  c.destruir()
  expect([juego.aguas, soltar.mock.calls.length]).toEqual([[], 1])
})
