/*
 * Runs the whole menu tick by tick on a small made-up file. A stubbed fetch serves that file, the
 * menu loads and opens, and the tests then send keys or touches, let ticks pass and compare
 * states, cursor, digits and the calls that reached the mocks. Input takes effect only in a later
 * tick, so the order of keys and ticks is part of what is tested. The tick counts follow from the
 * five ticks of an opening or closing step and the eight of a label that turns into another.
 */
import { expect, test, vi } from 'vitest'
import { glifosRecord, ITEM, MENU, MenuVR } from '.'
import { lugarDe } from './items'

vi.mock('../comun/imagen', () => ({ cargarImg: async () => null }))
// Nobody changes the language here.
vi.stubGlobal('addEventListener', () => {})

type Crudo = Record<string, unknown>

/** A column of rows on the top page, the way to a page with times, and the place from which one leaves. */
function archivo(cambios: Record<number, Crudo> = {}) {
  // The cursor's place starts 10 to the left of the label and 3 above it: a row at y 40 gets [10,
  // 37, 80, 14].
  const fila = (y: number, vec: number[], mas: Crudo = {}) => ({
    ...{ x: 20, y, w: 60, h: 8, tex: `t${y}`, vec, barra: [10, y - 3, 80, 14], page: -1, morph: -1, rec: -1 },
    ...mas,
  })
  // A new object for each place, since Object.assign below writes into them.
  const items: Crudo[] = Array.from({ length: 120 }, () => ({
    vec: [-1, -1, -1, -1],
    page: -1,
    morph: -1,
    rec: -1,
  }))
  // Choices are numbered in list order by proc above 0: item 4 is 0, 5 is 1, 8 is 2, 51 is 3 and
  // 52 is 4. Item 3 leads to page 2 with morph 1, so it turns into 36 + 1 = 37.
  const propios: Record<number, Crudo> = {
    3: fila(40, [-1, -1, 4, -1], { page: 2, morph: 1 }),
    4: fila(60, [3, -1, 5, -1], { proc: 1, delay: 5 }),
    5: fila(80, [4, -1, 7, -1], { proc: 1, link: 6 }),
    7: fila(100, [5, -1, 8, -1], { proc: -1 }),
    8: fila(120, [7, -1, -1, -1], { proc: 1 }),
    37: fila(20, [-1, -1, -1, -1]),
    51: fila(40, [-1, -1, 52, -1], { proc: 1, rec: 0 }),
    52: fila(60, [51, -1, 63, -1], { proc: 1, rec: 0 }),
    63: fila(80, [52, -1, -1, -1], { page: 0, tex: '6555' }),
  }
  for (let n = 0; n < 24; n++) propios[95 + n] = { x: 200 + n * 8, y: 50, w: 8, h: 8, vec: [], morph: -1 }
  // The test's own changes come last and win over the rows above.
  for (const [i, v] of [...Object.entries(propios), ...Object.entries(cambios)])
    Object.assign(items[Number(i)]!, v)
  const paginas = [
    { primero: 0, n: 9, cursor: 3, padre: -1 },
    { primero: 9, n: 27, cursor: 9, padre: 0 },
    { primero: 36, n: 29, cursor: 51, padre: 0 },
  ]
  return { items, paginas, texturas: {} }
}

async function menu(cambios?: Record<number, Crudo>) {
  vi.stubGlobal('fetch', async () => Response.json(archivo(cambios)))
  const [sonar, elegir, guardar] = [vi.fn(), vi.fn(), vi.fn()]
  const m = await new MenuVR({ sonar, elegir, guardar }).listo
  const pasar = (n: number) => {
    for (let i = 0; i < n; i++) m.cuadro()
  }
  // Both key events fall between two ticks. The first tick moves curNext, the second brings cur
  // after it.
  const tocar = (codigo: string) => {
    m.tecla(codigo, true)
    m.tecla(codigo, false)
    pasar(2)
  }
  // Empties the record, so an answer holds just the sounds since the last call.
  const suenan = () => sonar.mock.calls.splice(0).flat()
  m.abrir({ progreso: 1, records: [900, -600, 0, 1800] })
  return { m, pasar, tocar, suenan, elegir, guardar }
}

// A fresh press moves at once, waits 11 ticks and then repeats every second tick; a key held
// through the opening has no first move and starts at tick 11.
test.each([
  ['pressed now', false, 30, [1, 12, 14, 16, 18, 20, 22, 24, 26, 28, 30]],
  ['held since before the menu opened', true, 15, [11, 13, 15]],
])('a direction that is %s repeats', async (_, antes, ticks, cuando) => {
  // Up and down lead in a circle.
  const { m, pasar } = await menu({ 3: { vec: [8, -1, 4, -1] }, 8: { vec: [7, -1, 3, -1] } })
  m.tecla('ArrowDown', true)
  if (antes) m.abrir()
  const mueve: number[] = []
  for (let t = 1; t <= ticks; t++) {
    const desde = m.curNext
    pasar(1)
    if (m.curNext !== desde) mueve.push(t)
  }
  expect(mueve).toEqual(cuando)
  m.tecla('ArrowDown', false)
  const quieta = m.curNext
  pasar(20)
  expect(m.curNext).toBe(quieta)
})

// Items 4 and 5 need progress 2 but the menu opens with 1, and 5 locks its partner 6, so down from
// 3 lands on 7. Place 6 counted from cursor 3 is item 8, the last one below.
test('a tap between two ticks moves once; locked items are passed over, and lead nowhere at the end', async () => {
  const { m, tocar, suenan } = await menu({ 4: { abre: 2 }, 5: { abre: 2 } })
  tocar('KeyS')
  expect([m.cur, m.it[6]?.bloq]).toEqual([7, true])
  m.bloquear(0, 6, 6)
  suenan()
  tocar('KeyS')
  expect([m.cur, suenan()]).toEqual([7, []])
})

// With delay 5, item 4 waits five ticks and begins to open in the sixth, with a sound; item 3 has
// no delay and opens silently in the first. Closing takes 5 + 5 ticks, so the choice arrives in
// the tenth.
test('labels come after their delay, and a choice hands over its number once they have gone', async () => {
  const { m, pasar, tocar, suenan, elegir } = await menu()
  pasar(5)
  expect([m.it[3]?.estado, m.it[4]?.estado, suenan()]).toEqual([ITEM.abreLinea, ITEM.espera, []])
  pasar(1)
  expect([m.it[4]?.estado, suenan()]).toEqual([ITEM.abreLinea, [191]])
  pasar(20)
  tocar('ArrowDown')
  tocar('ArrowDown')
  m.tecla('Enter', true)
  pasar(9)
  expect(elegir).not.toHaveBeenCalled()
  pasar(1)
  expect([elegir.mock.calls, m.estado, m.it[5]?.estado]).toEqual([[[1]], MENU.entregado, ITEM.visto])
})

test('whoever goes back from the top page leaves, and his cursor narrows away', async () => {
  const { m, pasar, tocar, elegir } = await menu()
  pasar(30)
  tocar('Escape')
  pasar(20)
  // Half of 80 is added to x 10 and the width drops to 0, hence 50 and 0. Opening again copies the
  // items afresh, so the narrowed place is gone.
  expect([elegir.mock.calls, m.cursor]).toEqual([[[2]], [50, 37, 0, 14]])
  m.abrir()
  expect(m.it[3]?.barra).toEqual([10, 37, 80, 14])
})

test('a row turns into the heading of its page within ten ticks, and the times of its first item grow', async () => {
  const { m, pasar } = await menu()
  pasar(30)
  m.tecla('Enter', true)
  pasar(1)
  expect([m.estado, m.it[3]?.estado, m.it[37]?.estado]).toEqual([MENU.pasaPagina, ITEM.cambia, ITEM.oculto])
  // Item 3 is done after 8 ticks and puts 37 in its place, but the other new labels start one tick
  // later and need 10, so the page is ready in the eleventh.
  pasar(9)
  expect([m.it[37]?.estado, m.estado]).toEqual([ITEM.visto, MENU.pasaPagina])
  pasar(1)
  expect([m.estado, m.pag, m.cur]).toEqual([MENU.quieto, 2, 51])
  const fila = (n: number) => m.cifras.slice(n * 8, n * 8 + 8)
  // 900 ticks at 30 a second are 30 seconds, 00:30.00, with picture 10 as the separator. The row
  // for the positive time is lighter than those for −600 and 0.
  expect(fila(0).map(c => c.glifo)).toEqual([0, 0, 10, 3, 0, 10, 0, 0])
  expect([0, 1, 2].map(n => fila(n)[0]?.col)).toEqual([128, 64, 64])
})

test('a heading shows in every tick of a change of page, in which no key counts', async () => {
  const { m, pasar, tocar, elegir } = await menu({ 37: { h: 10 } })
  pasar(30)
  m.tecla('Enter', true)
  m.tecla('Enter', false)
  const seVe = () =>
    [3, 37].some(n => {
      const it = m.it[n]
      return it !== undefined && lugarDe(it, m.it[it.dest], { x: 0, y: 0, w: 0, h: 0 })
    })
  const vista = Array.from({ length: 11 }, (_, t) => {
    pasar(1)
    // This tap falls in the middle of the change and must be forgotten, or it would choose item 51
    // on arrival.
    if (t === 5) for (const abajo of [true, false]) m.tecla('Enter', abajo)
    return seVe()
  })
  expect([vista.indexOf(false), m.estado]).toEqual([-1, MENU.quieto])
  pasar(20)
  expect([elegir.mock.calls, m.cur]).toEqual([[], 51])
  tocar('Enter')
  expect(m.estado).toBe(MENU.elegido)
})

test('the digits flip from room to room, and stay shut beside a row without times', async () => {
  const { m, pasar, tocar } = await menu()
  pasar(30)
  tocar('Enter')
  pasar(30)
  const visto = () => [m.cifras[3]?.glifo, m.cifras[0]?.estado]
  m.tecla('ArrowDown', true)
  m.tecla('ArrowDown', false)
  pasar(4)
  // The old 3 stays until the digits have closed; only then does the next room's time, 01:00.00,
  // take its place.
  expect(visto()).toEqual([3, ITEM.cierraAlto])
  pasar(10)
  expect([m.cifras[0]?.glifo, m.cifras[1]?.glifo, ...visto()]).toEqual([0, 1, 0, ITEM.visto])
  tocar('ArrowDown')
  pasar(20)
  expect([m.cur, m.cifras[0]?.estado, m.cifras[0]?.tDib]).toEqual([63, ITEM.cierraAlto, 3])
  tocar('ArrowUp')
  pasar(10)
  expect(visto()).toEqual([0, ITEM.visto])
})

test('a finger first chooses a row, then takes it', async () => {
  const { m, pasar, guardar, elegir } = await menu()
  pasar(30)
  m.clic(89, 100)
  // The right edge, 10 + 80, no longer belongs to the row. A hit here would count as the second
  // touch and save.
  m.clic(90, 100)
  pasar(2)
  expect([m.cur, guardar.mock.calls.length]).toEqual([7, 0])
  m.clic(10, 97)
  pasar(1)
  expect([guardar.mock.calls.length, elegir.mock.calls.length, m.estado]).toEqual([1, 0, MENU.quieto])
})

test('the picture counts as new only when something moves, once somebody else draws the backdrop', async () => {
  const { m, pasar, tocar } = await menu()
  // Long enough for labels, fade and cursor to come to rest, so that only the tick count can still
  // change the text.
  pasar(60)
  const sola = m.firma
  pasar(1)
  expect(m.firma).not.toBe(sola)
  m.fondoAparte = () => true
  const quieta = m.firma
  pasar(5)
  expect(m.firma).toBe(quieta)
  tocar('ArrowDown')
  expect(m.firma).not.toBe(quieta)
})

test('a menu without its file, or with pages that lie elsewhere, fails as a whole', async () => {
  vi.stubGlobal('fetch', async () => new Response('', { status: 404 }))
  await expect(new MenuVR().listo).rejects.toThrow('not in the pack')
  vi.stubGlobal('fetch', async () =>
    Response.json({ ...archivo(), paginas: [{ primero: 90, n: 40, cursor: 90 }] }),
  )
  await expect(new MenuVR().listo).rejects.toThrow('page 0')
})

test('whatever is chosen on the top page takes its heading along', async () => {
  const { m, pasar, tocar } = await menu()
  pasar(60)
  const eleccion = m.enPagina(0).find(i => i.proc > 0)
  if (!eleccion) throw new Error('nothing to choose')
  m.cur = m.curNext = eleccion.i
  tocar('Enter')
  pasar(30)
  expect(m.it[0]?.estado).toBe(ITEM.oculto)
})

test('times are written in pictures of digits', () =>
  expect(glifosRecord(1800)).toEqual([0, 1, 10, 0, 0, 10, 0, 0]))
