/*
 * Runs the log against a fake clock, probe and mail service. The fakes read m at each call, so a
 * test can change time, visibility or the receiver's answer midway; what was sent is parsed back
 * from its JSON text into lotes.
 */
import { expect, test, vi } from 'vitest'
import { Bitacora } from './bitacora'

function preparar(local = false) {
  const m = { ahora: 0, oculta: false, falla: false, status: 200 }
  const lotes: { eventos: { tipo: string; msg: string; x?: unknown }[]; fr: { peor: number } }[] = []
  const sonda = { local, evento: vi.fn(), cuadro: vi.fn() }
  const b = new Bitacora({
    sonda,
    clave: 'aa-bb',
    sid: 'sesion01',
    ahora: () => m.ahora,
    oculta: () => m.oculta,
    memoria: () => undefined,
    correo: {
      // push returns the new length, so this reports success each time.
      baliza: c => lotes.push(JSON.parse(c)) > 0,
      async publicar(c) {
        if (m.falla) throw new Error('down')
        lotes.push(JSON.parse(c))
        return { ok: m.status < 400, status: m.status }
      },
    },
  })
  return { b, m, lotes, sonda }
}

test('info stays here; an urgent record sends everything before it at once', async () => {
  const { b, lotes, sonda } = preparar()
  b.log('info', 'a')
  b.log('carga', 'b')
  expect(lotes).toHaveLength(0)
  b.log('error', 'c')
  await Promise.resolve()
  // Info goes to the list but not the queue; b waited there until c, queued before the send
  // starts, took it along.
  expect(lotes.map(l => l.eventos.map(e => e.msg))).toEqual([['b', 'c']])
  expect(b.lista.map(r => r.msg)).toEqual(['a', 'b', 'c'])
  expect(sonda.evento).toHaveBeenCalledTimes(3)
})

test('a record that can not be converted is sent as text and costs neither batch nor game', async () => {
  const { b, lotes } = preparar()
  const anillo: Record<string, unknown> = {}
  anillo.yo = anillo
  b.log('error', 'anillo', anillo)
  await Promise.resolve()
  // The object contains itself, so JSON.stringify throws and jsonDe falls back to String for the
  // extra value alone.
  expect(lotes[0]?.eventos[0]).toMatchObject({ msg: 'anillo', x: '[object Object]' })
})

test('the queue keeps 600 records; an unreachable receiver gives the newest 50 of the batch back', async () => {
  const { b, m } = preparar()
  for (let i = 0; i < 610; i++) b.log('juego', i)
  expect(b.cola).toHaveLength(600)
  b.agregar('manual', 'x')
  expect(b.cola).toHaveLength(601)
  m.falla = true
  await b.enviar()
  // Records 0 to 9 fell off the full queue. The batch took 10 to 209, and its last 50 came back in
  // front, so the first is now 160.
  expect(b.cola[0]?.msg).toBe(String(10 + 150))
  expect(b.cola).toHaveLength(601 - 200 + 50)
  expect(b.ultimoEnvio).toBe('no connection')
  m.falla = false
  m.status = 500
  await b.enviar()
  // An error status is still an answer, so nothing returns to the queue: 451 - 200 = 251.
  expect([b.ultimoEnvio, b.cola.length]).toEqual(['error 500', 251])
})

test('on a developer server the probe sends and this queue is dropped', async () => {
  const { b, lotes } = preparar(true)
  b.log('aviso', 'a')
  await b.enviar()
  expect([b.cola.length, lotes.length]).toEqual([0, 0])
})

// Ticks come every 250 ms, so 1.2 s would hold 4.8 of them. At least half, 2.4, means timers kept
// running and only drawing paused: 3 ticks pass, 2 count as a stall. Hidden, or visible for 1500
// ms or less, a long frame is just a hitch; exactly 100 ms is none.
test.each([
  ['browser paused the drawing', 1.2, 3, 5000, false, { tirones: 0, trabones: 0, tipo: 'info' }],
  ['the page itself stalled', 1.2, 2, 5000, false, { tirones: 0, trabones: 1, tipo: 'trabon' }],
  ['just back in view', 1.2, 0, 1000, false, { tirones: 1, trabones: 0, tipo: undefined }],
  ['hidden', 1.2, 0, 5000, true, { tirones: 1, trabones: 0, tipo: undefined }],
  ['hitch', 0.15, 0, 5000, false, { tirones: 1, trabones: 0, tipo: undefined }],
  ['no hitch yet', 0.1, 0, 5000, false, { tirones: 0, trabones: 0, tipo: undefined }],
])('a long frame: %s', (_, dt, tics, visible, oculta, sale) => {
  const { b, m } = preparar()
  m.oculta = oculta
  m.ahora = 10_000
  b.aparecer()
  m.ahora += visible
  for (let i = 0; i < tics; i++) b.tic()
  b.cuadro(dt)
  expect({ tirones: b.tirones, trabones: b.trabones, tipo: b.lista[0]?.tipo }).toEqual(sale)
})
