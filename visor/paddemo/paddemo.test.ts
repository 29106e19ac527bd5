/*
 * Drives the pad player and the scene actors by hand, with frames or seconds that the tests make
 * up, so playing needs no real clock. Voice, life and script are functions handed in, and the
 * checks read back the state and what the end callback heard. Only the loading of a recording runs
 * by promises, so those tests start through a helper that waits for it.
 */
import { Vector3 } from 'three'
import { afterEach, expect, test, vi } from 'vitest'
import { type ActorEscena, BOTON, DemoCancel, Despertar, EscenaPendiente, LifeUp, PadDemo } from '.'

const { DER, ARRIBA, FIN, TRI, CRU, CIR } = BOTON
const actor = (opts: ActorEscena['opts'], tipo = ''): ActorEscena => ({ nombre: 0x1234, tipo, opts })
const CUADRO = 1 / 30

afterEach(() => vi.unstubAllGlobals())

// ---------------------------------------------------------------- recorded pads

async function grabacion(pasos: unknown, opts: ActorEscena['opts'] = { d: [0xabcd] }, vozLista = () => true) {
  const urls: string[] = []
  const p = new PadDemo({
    cargarJSON: async url => {
      urls.push(url)
      return pasos
    },
  })
  const fines: number[] = []
  expect(p.iniciar(actor(opts), { st: 'salina', vozLista, alTerminar: a => fines.push(a) })).toBe(true)
  // The address is noted when loading begins, before the steps are in; until they are, `avanzar`
  // answers 0.
  await vi.waitFor(() => expect(urls).toEqual(['assets/guion/paddemo/salina_abcd.json']))
  await Promise.resolve()
  return { p, fines }
}

// `TRI` with 0 frames still shows for one, since a step is applied before its count is looked at
// again. The frame of `DER | FIN` ends the recording at once, which clears `bits`: the fourth
// reading is 0 and the 9 never counts.
test('a recording holds each word for its frames; the end mark ends it and presses nothing', async () => {
  const { p, fines } = await grabacion({
    pasos: [
      [ARRIBA, 2],
      [TRI, 0],
      [DER | FIN, 9],
    ],
  })
  const vistos: number[] = []
  for (let i = 0; i < 4; i++) {
    // A hair over one frame, so that rounding can't leave the sum just below 1.
    p.avanzar(CUADRO * 1.001)
    vistos.push(p.bits)
  }
  expect(vistos).toEqual([ARRIBA, ARRIBA, TRI, 0])
  expect([fines, p.activo]).toEqual([[0], false])
})

test.each([
  ['no file', null],
  ['nothing in it', { pasos: [] }],
  ['no steps', { pasos: [['x', 3], 7] }],
])('%s: the script goes on as after a whole recording', async (_, datos) => {
  const { p, fines } = await grabacion(datos)
  await vi.waitFor(() => expect(fines).toEqual([0]))
  expect(p.activo).toBe(false)
})

test('it waits for its voice, four seconds at most, and a stall plays no more than 15 frames', async () => {
  const { p } = await grabacion({ pasos: [[ARRIBA, 99]] }, undefined, () => false)
  // Eight halves make exactly 4 s, and the wait ends only beyond that. The next call goes past it
  // and plays at once; of its 2 s only 0.5 count, 15 frames at 30 a second.
  for (let i = 0; i < 8; i++) expect(p.avanzar(0.5)).toBe(0)
  expect(p.avanzar(2)).toBe(15)
})

test('only a recording that allows it is cut, and its script hears so', async () => {
  const fija = await grabacion({ pasos: [[ARRIBA, 9]] })
  expect([fija.p.cancelar(), fija.p.activo]).toEqual([false, true])
  const { p, fines } = await grabacion({ pasos: [[ARRIBA, 9]] }, { d: [0xabcd], c: [] })
  expect([p.cancelar(), fines]).toEqual([true, [1]])
})

test('pairs of the script play to their end; a lonely number is left out', () => {
  const p = new PadDemo()
  const fin = vi.fn()
  expect(p.iniciarControl(actor({ s: [DER] }), { st: 'salina' })).toBe(false)
  // Five numbers give two pairs. `FIN` is taken off the second word, so `ARRIBA` gets its frame;
  // the fourth `paso` finds no pair and ends.
  expect(
    p.iniciarControl(actor({ s: [DER, 2, ARRIBA | FIN, 1, 5] }), { st: 'salina', alTerminar: fin }),
  ).toBe(true)
  const vistos = Array.from({ length: 4 }, () => {
    p.paso()
    return p.bits
  })
  expect(vistos).toEqual([DER, DER, ARRIBA, 0])
  expect(fin).toHaveBeenCalledOnce()
})

// ---------------------------------------------------------------- scene actors

test('a scene is left by a button of its mask that goes down; black first, then the voice has to be silent', () => {
  const op = { cancelar: vi.fn(), fundido: vi.fn(), vozSonando: vi.fn(() => true), alTerminar: vi.fn() }
  const d = new DemoCancel()
  d.iniciar(actor({ m: [CRU], s: [16] }), op)
  // `CRU` is down from the first call on and doesn't count as pressed; `CIR` goes down but isn't
  // in the mask. The 0 lets the next `CRU` be a new press.
  for (const botones of [CRU, CRU | CIR, 0]) d.actualizar(CUADRO, botones)
  expect(op.cancelar).not.toHaveBeenCalled()
  d.actualizar(CUADRO, CRU)
  expect(op.fundido).toHaveBeenCalledWith(16)
  for (let i = 0; i < 30; i++) d.actualizar(CUADRO, 0)
  expect(op.alTerminar).not.toHaveBeenCalled()
  op.vozSonando.mockReturnValue(false)
  d.actualizar(CUADRO, 0)
  expect(op.alTerminar).toHaveBeenCalledOnce()
})

test.each([
  // life, maximum, options, frames, life and maximum at the end
  [100, 256, {}, 20, 256, 256],
  [200, 256, { m: [320], c: [8], l: [100] }, 16, 300, 320],
  [256, 256, { m: [320], c: [8], l: [100] }, 8, 320, 320],
  [200, 256, { m: [272], l: [0] }, 2, 200, 272],
  [100, 300, { m: [256], l: [0] }, 1, 100, 256],
])('life %i of %i with %o is up after %i frames', (vida, max, opts, cuadros, fin, tope) => {
  const l = new LifeUp()
  const alTerminar = vi.fn()
  l.iniciar(actor(opts), {
    vida: () => vida,
    setVida: v => (vida = v),
    max: () => max,
    setMax: v => (max = v),
    se: () => {},
    alTerminar,
  })
  let n = 0
  // The bound makes a rise that never ends fail on its count instead of hanging the run.
  for (; l.activo && n < 99; n++) l.cuadro()
  expect([n, vida, max]).toEqual([cuadros, fin, tope])
  expect(alTerminar).toHaveBeenCalledOnce()
})

test('scenes that the engine leaves out take their time, and one that ends them all ends them', () => {
  const p = new EscenaPendiente({ CORTA: 30 })
  const oido: string[] = []
  for (const tipo of ['CORTA', 'OTRA'])
    p.iniciar(actor({}, tipo), { alTerminar: a => oido.push(a.tipo ?? '') })
  // 0.9 s are 27 frames of the 30; 0.2 more make 33, enough for `CORTA` alone.
  p.actualizar(0.9)
  p.actualizar(0)
  expect(oido).toEqual([])
  p.actualizar(0.2)
  expect(oido).toEqual(['CORTA'])

  const q = new EscenaPendiente()
  // The first end cuts the rest from inside `actualizar`; the second scene must not be heard after
  // that.
  q.iniciar(actor({}), { alTerminar: () => q.cortar() })
  q.iniciar(actor({}), { alTerminar: a => oido.push(a.tipo ?? '') })
  q.actualizar(5)
  expect([oido, q.activo]).toEqual([['CORTA'], false])
})

test('the eye looks around within its box, by eighths, and a message turns its rest', () => {
  const oyentes: Record<string, (e: { code: string }) => void> = {}
  vi.stubGlobal('addEventListener', (tipo: string, f: (e: { code: string }) => void) => {
    oyentes[tipo] = f
  })
  vi.stubGlobal('removeEventListener', () => {})
  vi.stubGlobal('navigator', { getGamepads: () => [null] })
  // Kept under its own name, so that its count tells which messages the eye lets through to the
  // script.
  const mensaje = vi.fn((_destino: number, _valores: readonly number[]) => true)
  const guion = { op: { mensaje, reinicio: vi.fn() } }
  const d = new Despertar(() => guion)
  expect(d.iniciar(actor({ b: [1, 2, 3], p: [0, 0, 0], d: [0, 0, 0] }))).toBe(false)
  expect(d.iniciar(actor({ b: [2000, 0, 0, 0], p: [1000, 500, 0], d: [0, 1024, 0] }))).toBe(true)
  expect(d.camara?.pos).toEqual(new Vector3(1, 0.5, 0))
  expect(d.camara?.mira.x).toBeCloseTo(2)
  oyentes.keydown?.({ code: 'KeyW' })
  d.cuadro()
  expect([d.obj[0], d.rot[0]]).toEqual([-1000, -125])
  expect(guion.op.mensaje(0x1234, [0x7e11, 5, 6])).toBe(true)
  expect(mensaje).toHaveBeenCalledOnce()
  // Three values after the word become the new rest and go no further; the message with two was
  // passed on.
  guion.op.mensaje(0x1234, [0x7e11, 5, 6, 7])
  expect([mensaje.mock.calls.length, d.base]).toEqual([1, [5, 6, 7]])
  guion.op.reinicio()
  expect([d.activo, d.camara]).toEqual([false, null])
})
