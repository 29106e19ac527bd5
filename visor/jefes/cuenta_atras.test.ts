/*
 * Runs countdown clocks and listens to what they report: the seconds left go to the procedure
 * once, and the starting time comes from the option, the script or a default.
 */
import { expect, test, vi } from 'vitest'
import { GuionVivo } from '../guion_vivo'
import { Countdown2, TIEMPO_TRAIDO } from './cuenta_atras'
import { actorPrueba, montarJefes } from './maqueta'

async function reloj(t?: number, guion?: GuionVivo) {
  const procGuion = vi.fn(() => true)
  const { mgr } = montarJefes({ ctx: { procGuion, guion } })
  const opts = { ...(t === undefined ? {} : { t: [t] }), p: [{ proc: 5 }] }
  const c = mgr.agregar(new Countdown2(actorPrueba('COUNTDOWN2', { opts }), mgr))
  await c.iniciar()
  c.listo = true
  return { c, mgr, procGuion }
}

test('it tells the script once: when the time is up …', async () => {
  const { c, mgr, procGuion } = await reloj(2)
  for (let i = 0; i < 59; i++) mgr.cuadro()
  expect(procGuion).not.toHaveBeenCalled()
  // The 60th step reports 0 and clears the procedure, so neither the 8 steps after it nor
  // `destruir` can report again.
  for (let i = 0; i < 9; i++) mgr.cuadro()
  c.destruir()
  expect(procGuion.mock.calls).toEqual([[5, [0]]])
})

test('… or when it is taken away before', async () => {
  const { mgr, procGuion, c } = await reloj(20)
  for (let i = 0; i < 225; i++) mgr.cuadro()
  mgr.destruir()
  c.destruir()
  // 600 steps less 225 are 375, or 12.5 seconds, cut to 12.
  expect(procGuion.mock.calls).toEqual([[5, [12]]])
})

test('without a time it goes on from the stage before', async () => {
  const guion = new GuionVivo()
  guion.st = 'dos'
  expect((await reloj(undefined, guion)).c.tiempo).toBe(10000)
  // A given 0 stays 0 while nothing is carried over; a missing time becomes 10000 steps.
  expect((await reloj(0, guion)).c.tiempo).toBe(0)
  TIEMPO_TRAIDO.set('dos', '$w:G0300')
  guion.vars.set('$w:G0300', 40)
  expect((await reloj(0, guion)).c.tiempo).toBe(1200)
  expect((await reloj(7, guion)).c.tiempo).toBe(210)
  // The map belongs to the module and would outlive the test.
  TIEMPO_TRAIDO.clear()
})
