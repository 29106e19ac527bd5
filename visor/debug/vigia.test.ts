/*
 * Drives the watchdog with a made-up clock, one tick for each second, and collects what it would
 * post and what it would tell the page.
 */
import { expect, test } from 'vitest'
import { Vigia, type Volvio } from './vigia'

test('one report for each silence, none for a hidden page or an unknown session', () => {
  const vueltas: Volvio[] = []
  const informes: { sid: string; eventos: { msg: string; x: unknown }[] }[] = []
  const v = new Vigia(
    0,
    m => vueltas.push(m),
    (_, cuerpo) => informes.push(JSON.parse(cuerpo)),
  )
  const pasar = (desde: number, hasta: number) => {
    for (let t = desde; t <= hasta; t++) v.tic(t * 1000)
  }
  pasar(0, 9)
  expect(informes).toHaveLength(0)
  v.mensaje({ sid: 's', receptor: 'r', clave: 'k' }, 9000)
  v.mensaje({ tipo: 'ping', estado: { modo: 'escenarios' } }, 10_000)
  // The last heartbeat came at 10 s. At 15 s the silence is exactly 5, which isn't over the limit;
  // at 16 s it is 6.
  pasar(10, 18)
  expect(informes.map(i => i.eventos[0])).toEqual([
    { tipo: 'congelado', msg: 'la página no responde hace 6 s', x: { modo: 'escenarios' } },
  ])
  v.mensaje({ tipo: 'ping', estado: {} }, 18_500)
  expect(vueltas).toEqual([{ tipo: 'volvio', s: 8.5 }])
  v.mensaje({ tipo: 'visible', v: false }, 19_000)
  pasar(19, 80)
  v.mensaje({ tipo: 'visible', v: true }, 80_000)
  // Silence counts from 80 s again, so 85 s is still quiet.
  pasar(80, 85)
  expect(informes).toHaveLength(1)
  pasar(86, 90)
  expect(informes).toHaveLength(2)
})
