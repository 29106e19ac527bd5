/*
 * Checks the probe against a fake receiver that keeps each published batch parsed and can be told
 * to fail. The clock stands at zero, so only counts, limits and order matter. Most cases build
 * their probe through preparar, which queues one early event and waits for the receiver's answer.
 * Sending once more then empties the queue and resets the counts per type, so the limits that
 * follow start from nothing. The remaining cases try the address check, the cutting of extra
 * values and the button counter on their own.
 */
import { expect, test } from 'vitest'
import { Mandos } from './mandos'
import { esLocal, recortar, Sonda } from './sonda'

type Lote = { ev: Record<string, unknown>[] }

async function preparar(quiere = true, local = true) {
  const m = { falla: false, preguntas: 0 }
  const lotes: Lote[] = []
  const s = new Sonda(
    {
      local,
      ahora: () => 0,
      async preguntar() {
        m.preguntas++
        return quiere
      },
      baliza: () => false,
      async publicar(c) {
        if (m.falla) throw new Error('down')
        lotes.push(JSON.parse(c))
      },
    },
    'abcd1234',
  )
  // Comes before the receiver has answered: a local probe queues it meanwhile, one that is not
  // local drops it at once.
  s.evento('juego', 'temprano')
  // One timer turn lets the constructor's promise chain finish, so estado is settled when the test
  // goes on.
  await new Promise(r => setTimeout(r))
  return { s, m, lotes }
}

test.each([
  ['https:', '', 'play.example.org', false],
  ['https:', '8443', 'play.example.org', true],
  ['http:', '', '192.168.1.20', true],
  ['http:', '', '172.32.0.1', false],
  ['http:', '', '172.31.0.1', true],
  ['file:', '', '', false],
])('%s port "%s" host %s is local: %s', (protocol, port, hostname, si) => {
  expect(esLocal({ protocol, port, hostname })).toBe(si)
})

test('a page that is not local asks nothing; a receiver that says no empties the queue', async () => {
  const lejos = await preparar(true, false)
  expect([lejos.m.preguntas, lejos.s.cola.length, lejos.s.estado]).toEqual([0, 0, 'apagada'])
  const no = await preparar(false)
  expect([no.s.estado, no.s.cola.length]).toEqual(['apagada', 0])
})

test('frequent types are counted beyond their limit, repeated warnings become one record', async () => {
  const { s, lotes } = await preparar()
  await s.enviar()
  for (let i = 0; i < 70; i++) s.evento('juego', i)
  // Eight equal warnings: five are queued, and the other three end up in one repeated record with
  // n 3.
  for (let i = 0; i < 8; i++) s.evento('aviso', 'a|b')
  await s.enviar()
  const ev = lotes[1]?.ev ?? []
  expect(ev.filter(e => e.tipo === 'juego')).toHaveLength(60)
  expect(ev.filter(e => e.tipo === 'aviso' && !e.repetido)).toHaveLength(5)
  expect(ev.find(e => e.repetido)).toMatchObject({ msg: 'a|b', n: 3 })
  expect(ev.find(e => e.tipo === 'omitidos')).toMatchObject({ por: { juego: 10 } })
  // The count per text outlives a batch, so this ninth warning is only counted and the third batch
  // holds just its record.
  s.evento('aviso', 'a|b')
  await s.enviar()
  expect(lotes[2]?.ev).toMatchObject([{ msg: 'a|b', n: 1 }])
})

test('an unreachable receiver gives the newest 100 events back', async () => {
  const { s, m } = await preparar()
  await s.enviar()
  // Errors are exempt from the limit of 60 per type, so all 250 are queued. The failed sending
  // returns the last 100, numbers 150 to 249.
  for (let i = 0; i < 250; i++) s.poner({ tipo: 'error', i })
  m.falla = true
  await s.enviar()
  expect([s.cola.length, s.cola[0]?.i]).toEqual([100, 150])
})

test('extra values are cut to what a batch can carry', () => {
  const anillo: { yo?: unknown } = {}
  anillo.yo = anillo
  expect(recortar({ a: 1 })).toEqual({ a: 1 })
  expect(recortar('x'.repeat(2000))).toHaveLength(1500)
  // JSON can't write a ring, so the value falls back to its plain string form.
  expect(recortar(anillo)).toBe('[object Object]')
})

test('a held button counts once; the largest deflection stays', () => {
  const m = new Mandos()
  const pad = (pressed: boolean, eje: number) => m.leerPad('pad0', { buttons: [{ pressed }], axes: [eje] })
  pad(true, 0.15)
  pad(true, -0.8)
  pad(false, 0.5)
  pad(true, 0)
  expect(m.tomar(false)).toMatchObject({ botones: { 'pad0.0': 2 }, palancas: { 'pad0.0': 0.8 } })
  expect(m.tomar(false)).toBeNull()
})
