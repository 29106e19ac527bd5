/*
 * Drives cameras, searchlights and guards' deaths through a mocked room, one tick at a time, and
 * compares headings, states and sounds with exact tick numbers. `con` builds the room with one
 * device and hands back the harness; a test then places the player, lets ticks pass and reads the
 * device's state from `c`. The expected values follow from the pauses, speeds and limits in
 * `vigilancia.ts`, so a change to those constants shifts them. The tests of guards call `alMorir`
 * directly instead.
 */
import { expect, test, vi } from 'vitest'
import type { Registro } from '../comun/leer'
import { guardiaPrueba } from '../juego/maqueta'
import { montar, sala } from './maqueta'

vi.spyOn(console, 'warn').mockImplementation(() => {})

/** A room with one device at the player's height, 4 m from the origin, that looks along −z. */
async function con(tipo: string, opts: Registro, vr: Registro = {}) {
  // `opts` is spread last, so a test can replace the position or heading given here.
  const actor = { tipo, opts: { p: [0, 1000, 4000], d: [0, 2048, 0], ...opts } }
  const m = montar({ archivos: { 'vr/a_0.json': sala(vr, [actor]) } })
  // Far off and behind the device, so that nothing is found until a test moves him.
  m.jugador.position.set(50, 0, 50)
  await m.jugar()
  return m
}

test('a camera sweeps with a rest at each end', async () => {
  const { c, pasar, sonidos } = await con('CAMERA', { x: [40] })
  const k = c.camarasV[0]
  const giros = Array.from({ length: 150 }, () => {
    pasar(1)
    return k?.rot.vy ?? 0
  })
  // Sixty ticks of rest, then 8 a tick: the fifth step reaches 2088, which is 40 from 2048 and
  // over the limit of 39, so the way back starts after another sixty.
  expect([giros[59], giros[60], giros[64], giros[124], giros[125], giros[134]]).toEqual([
    2048, 2056, 2088, 2088, 2080, 2008,
  ])
  expect(sonidos.every(s => s === 94)).toBe(true)
})

// What the options say, and whether it sees a player 3 m before it.
test.each<[string, Registro, number | null]>([
  ['reaches far enough', { l: [4000] }, 16],
  ['has no range', {}, null],
  ['looks elsewhere', { l: [4000], d: [0, 0, 0] }, null],
  ['has half an angle of nothing, which is a quarter turn', { l: [4000], w: [0], d: [0, 1600, 0] }, 16],
])('a camera that %s', async (_, opts, tick) => {
  const { c, hasta, jugador, sonidos } = await con('CAMERA', opts)
  jugador.position.set(0, 0, 1)
  // The first tick only notices him; the focus counter then runs from 0 to 15 in ticks 2 to 17,
  // and at 15 he counts as seen.
  expect(hasta('derrota', 100)).toBe(tick === null ? -1 : tick + 1)
  if (tick === null) return
  expect([c.causa, c.visto?.quien, sonidos]).toEqual(['visto', 'camara', [95, 83]])
  expect(c.camarasV[0]?.led.material.color.getHex()).toBe(0xff0000)
})

test('where being seen ends nothing, the alarm comes and goes', async () => {
  const { c, pasar, jugador } = await con('CAMERA', { l: [4000], x: [64] }, { visto_falla: false })
  jugador.position.set(0, 0, 1)
  // Noticed in tick 1, focus counter 0 in tick 2, so it gets to 35, the alarm, in tick 37.
  pasar(36)
  expect(c.J?.com.modo).toBe(0)
  pasar(1)
  expect([c.estado, c.J?.com.modo, c.J?.com.alerta, c.camarasV[0]?.st]).toEqual(['juego', 1, 255, 4])
  // Also that of one which hasn't found him itself.
  c.camarasV[0]?.led.material.color.setHex(0x00ff00)
  pasar(1)
  expect(c.camarasV[0]?.led.material.color.getHex()).toBe(0xff0000)
  // With the alarm over, a camera in state 4 spends one tick going back to 1 and green, even with
  // the player still in view.
  if (c.J) c.J.com.modo = 0
  pasar(1)
  expect([c.camarasV[0]?.st, c.camarasV[0]?.led.material.color.getHex()]).toEqual([1, 0x00ff00])
})

test('a searchlight turns to its end and back, and follows whom it has found', async () => {
  const { c, pasar, jugador, sonidos } = await con(
    'SEARCHLIGHT',
    { p: [0, 3000, 4000], d: [400, 2048, 0], t: [200, 600, 512, 4] },
    { visto_falla: false },
  )
  const r = c.reflectores[0]
  const giros = Array.from({ length: 260 }, () => {
    pasar(1)
    return r?.rot.vy ?? 0
  })
  // At 4 a tick, 128 steps lead to 2560, exactly the limit of 512 and still allowed. The next step
  // would pass it, is set back to 2560 and starts the rest.
  expect([giros[59], giros[60], giros[187], giros[188], giros[248], giros[249]]).toEqual([
    2048, 2052, 2560, 2560, 2560, 2556,
  ])
  // It lights the floor 4.3 m before it when it looks straight on.
  if (r) Object.assign(r.rot, { vx: 400, vy: 2048 })
  jugador.position.set(0.2, 0, -0.2)
  pasar(1)
  expect([r?.st, sonidos.at(-1)]).toEqual([1, 83])
  jugador.position.set(2, 0, 0)
  // The counter must exceed 14, hence 15 ticks. The heading to him is about 1746, some 300 away,
  // which at 32 a tick takes ten.
  pasar(15)
  expect([r?.st, c.J?.com.modo]).toEqual([4, 1])
  expect(r?.rot.vy).toBeGreaterThan(1700)
  expect(r?.rot.vy).toBeLessThan(1800)
})

test('the beam ends on the plane that it lights', async () => {
  const { c } = await con('SEARCHLIGHT', { p: [0, 3000, 0], d: [512, 1024, 0], a: [400], h: [1000] })
  const r = c.reflectores[0]
  c.animar3D(0)
  // Down by an eighth of a turn and along +x: 2 m above the plane.
  expect(r?.disco.position.x).toBeCloseTo(2)
  expect(r?.disco.position.y).toBeCloseTo(1.02)
  expect(r?.cono.scale.y).toBeCloseTo(Math.SQRT2 * 2)
  // A level beam would never meet the plane, so it gets the fixed length.
  if (r) r.rot.vx = 0
  c.animar3D(0)
  expect(r?.cono.scale.y).toBe(30)
})

// A guard's option, and the bullets that he leaves in survival.
test.each([
  [[3], [12]],
  [[3, 5], [5]],
  [[2, 5], []],
])('a guard with %j leaves %j', async (h, deja) => {
  const g = guardiaPrueba([{ p: [5, 5] }], { h })
  const m = montar({ archivos: { 'vr/a_4.json': sala({ items: { tervik: 'm.glb' } }) }, guardias: [g] })
  await m.jugar('a', 4)
  m.c.J?.ctx.alMorir?.(g)
  // The drop is only added once the model's promise has resolved.
  await m.respirar()
  expect(m.c.drops.map(d => [d.n, d.t])).toEqual(deja.map(n => [n, 450]))
})

test('a dead guard counts for a mission’s goal, or starts his own procedure', async () => {
  const [cuenta, propio] = [1, 2].map(n =>
    Object.assign(guardiaPrueba([{ p: [5, 5] }], { e: [{ proc: n }] }), { nombre: n }),
  )
  if (!cuenta || !propio) return
  const m = montar({
    archivos: {
      'vr/disco/x.json': sala({ sala: 'a', disco: {} }, [{ tipo: 'WATCHER', nombre: 1, cuenta: true }]),
    },
    guardias: [cuenta, propio],
  })
  await m.c.cargarMision('x')
  // Deaths count, or start procedures, only while the state is `juego`.
  m.hasta('juego')
  const correr = vi.fn()
  Object.assign(m.c, { guion: { correr } })
  for (const g of [cuenta, propio]) m.c.J?.ctx.alMorir?.(g)
  // Guard 1 is on the mission's list, so he raises the count and his procedure 1 stays unused;
  // guard 2 isn't, so 2 is run.
  expect([m.c.cuenta, correr.mock.calls]).toEqual([1, [[2]]])
})
