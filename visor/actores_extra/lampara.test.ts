/*
 * Checks wall lamps and lift lights in a small stage, by what their meshes show after messages and
 * ticks. Each test gets a fresh stage, with a stubbed `fetch` that serves a table of two pictures
 * and a recorder that gathers the logged errors. Lamps are made through the stage, get messages
 * under the name 7 that actorPrueba gives them, and move on only when the test runs ticks.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ponerRegistrador } from '../comun/registro'
import type { Opciones, ValorOpcion } from '../comun/tipos_nivel'
import type { Quads } from './consola'
import { LAMP } from './constantes'
import { actorPrueba, Maqueta } from './maqueta'
import type { ActorExtra } from './tipos'

const avisos: string[] = []
let m: Maqueta
beforeEach(() => {
  avisos.length = 0
  ponerRegistrador((_, t) => void avisos.push(t))
  // Only pictures 1 and 2 are known; any other id, such as 9 below, leaves a lamp dark.
  const tabla = { '0001': { w: 64, h: 64, stp: 0.4, semi: 1 }, '0002': { w: 32, h: 90, semi: 1 } }
  vi.stubGlobal('fetch', async () => Response.json(tabla))
  m = new Maqueta()
})
afterEach(() => {
  m.E.destruir()
  ponerRegistrador(null)
  vi.unstubAllGlobals()
})

const { TEX, LOOP, SALTO, PROGRAMA, ON, OFF } = LAMP
const LUGAR = [0, 0, 0, 0, 0, 0, 300, 200]
const actor = (opts: Opciones, valores = LUGAR) => actorPrueba('TEXTURE', opts, [0, 0, 0], { valores })
const [A, B] = ['a', 'b'].map(l => l.charCodeAt(0))

/** What the lamp shows: the picture's id, or 0. */
function foto(x: ActorExtra): number {
  const malla = x.objs[0] as Quads
  const { map } = malla.material
  // findIndex gives −1 when neither texture matches, so that too comes out as 0.
  return malla.visible ? [1, 2].findIndex(i => m.E.tex(`tex/000${i}`) === map) + 1 : 0
}

const N = (id: number): ValorOpcion => ({ id, n: null })

// One digit a tick. A wait of 2 shows a picture for 3 ticks, the one that sets it and two more.
// LOOP goes on within the same tick, and `LOOP, 1` still goes back once, as the count is first
// looked at on the second pass. The last two rows end because a tick runs a bounded number of
// steps.
test.each<[string, ValorOpcion[], ValorOpcion[] | undefined, string]>([
  ['for ever', [TEX, 1, 2, TEX, 2, 2, LOOP], undefined, '111222111222'],
  ['names as values', [N(TEX), N(1), 1, N(TEX), N(2), 1, N(LOOP)], undefined, '112211221122'],
  ['three times', [TEX, 1, 0, TEX, 2, 0, LOOP, 3], undefined, '121212222222'],
  ['once means twice', [TEX, 1, 0, TEX, 2, 0, LOOP, 1], undefined, '121222222222'],
  ['to its end', [TEX, 2, 0], undefined, '222222222222'],
  ['on to another program', [TEX, 1, 3, SALTO, B], [TEX, 2, 3], '111122222222'],
  ['an unknown picture is none', [TEX, 1, 1, TEX, 9, 1, LOOP], undefined, '110011001100'],
  ['only a loop', [LOOP], undefined, '000000000000'],
  ['round and round without a picture', [SALTO, B], [SALTO, A], '000000000000'],
])('a program runs: %s', async (_, a, b, esperado) => {
  const x = await m.crear(actor({ a, b }))
  m.E.mensaje(7, [PROGRAMA, A])
  let visto = ''
  for (let i = 0; i < 12; i++) {
    m.ticks()
    visto += foto(x)
  }
  expect(visto).toBe(esperado)
})

test('messages that come while it loads are kept; on and off stop its program', async () => {
  const creada = m.E.crear(actor({ a: [TEX, 1, 3, TEX, 1, 3, LOOP] }))
  // The lamp isn't awaited yet, so these three queue up and are replayed in order: the last ON
  // wins and stops the program.
  m.E.mensaje(7, [ON, 1])
  m.E.mensaje(7, [PROGRAMA, A])
  m.E.mensaje(7, [ON, 2])
  await creada
  const [x] = m.E.actores
  m.ticks(9)
  expect(foto(x)).toBe(2)
  m.E.mensaje(7, [OFF])
  expect(foto(x)).toBe(0)
  // No program has this letter, so nothing runs and the lamp stays dark.
  m.E.mensaje(7, [PROGRAMA, B])
  m.ticks(3)
  expect(foto(x)).toBe(0)
})

test('one lamp a name and place; whichever ends, or fails to start, makes room for the next', async () => {
  await m.crear(actor({}))
  await m.E.crear(actor({}))
  // Another z makes another place, so this one stands; the next has too few numbers and is
  // dropped.
  await m.E.crear(actor({}, [0, 0, 1, ...LUGAR.slice(3)]))
  await m.E.crear(actor({}, [1, 2, 3]))
  expect(m.E.actores).toHaveLength(2)
  m.E.matar(m.E.actores[0])
  expect(m.E.porNombre.get(7)).toHaveLength(1)
  const { agregar } = m.E
  // Fails after the lamp has claimed its place, which must be free again for the last one.
  m.E.agregar = () => {
    throw new Error('no')
  }
  await m.E.crear(actor({}))
  m.E.agregar = agregar
  await m.crear(actor({}))
  expect([m.E.actores.length, avisos.length]).toEqual([2, 1])
})

test('a grid shares the picture out; it blends only where the picture may', async () => {
  const x = await m.crear(actor({ D: [2, 3], S: [], I: [1], R: [0x4080ff] }))
  const { pos, geometry, material } = x.objs[0] as Quads
  const mm = (i: number) => Array.from(pos.subarray(i * 3, i * 3 + 2), v => Math.round(v * 1000))
  // 300 by 200 mm in 2 columns and 3 rows gives pieces of 150 by 66, cut to whole mm, so the last
  // row ends at 100 − 3 · 66 = −98.
  expect([mm(0), mm(3), mm(4), mm(23)]).toEqual([
    [-150, 100],
    [0, 34],
    [0, 100],
    [150, -98],
  ])
  const { uv } = geometry.attributes
  expect([uv.getX(5), uv.getY(4 * 4)]).toEqual([1, 1 - 42 / 64])
  // Picture 1 has `stp` and keeps normal blending (1) despite `-S`; picture 2 has none and adds
  // (2). Red 0xff is 255/128, about 4.91 once linear.
  expect([material.opacity, material.blending, material.color.r]).toEqual([1, 1, expect.closeTo(4.91, 2)])
  m.E.mensaje(7, [ON, 2])
  expect(material.blending).toBe(2)
})

test('a lift has a strip of buttons, and a lamp that says whether it is called', async () => {
  const parte = [0, 0, 0, 0, 0, 0, 100, 300, 0, 25]
  const l = await m.E.lucesPanel(actorPrueba('ELEVPANEL', { p: [...parte, 2], b: [...parte, 1, 2] }))
  const [botones, lampara] = (l?.objs ?? []) as Quads[]
  l?.panel(true, 1)
  const luz = botones.geometry.attributes.color
  // Four corners a button: 0, 4 and 8 are the first of each, and only the second is lit.
  expect([0, 4, 8].map(i => luz.getX(i) > 2)).toEqual([false, true, false])
  expect([botones.visible, botones.pos[1], botones.pos[4 * 12 - 1 - 12 - 1]]).toEqual([
    true,
    expect.closeTo(0.15),
    expect.closeTo(-0.15),
  ])
  const oscura = lampara.material.color.r
  l?.luz(true, true)
  expect([lampara.material.map === m.E.tex('tex/0002'), lampara.material.color.r > oscura]).toEqual([
    true,
    true,
  ])
  if (l) m.E.matar(l)
  expect([m.din.mundo.children, m.E.actores]).toEqual([[], []])
  // Ten numbers lack the picture, and there is no `-b` either, so nothing gets built.
  expect(await m.E.lucesPanel(actorPrueba('ELEVPANEL', { p: parte }))).toBeNull()
})
