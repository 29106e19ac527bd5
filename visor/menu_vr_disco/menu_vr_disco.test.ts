/*
 * Drives a whole menu by keys, clicks and ticks, and checks what it opens, sounds, writes and
 * remembers. `menu()` stubs storage and network, loads a catalogue and hands back the menu with
 * its probes; `abrir()` must follow before keys and clicks have any effect. The sounds from
 * `tocar()` and the strings from `leer()` stand for what a player hears and sees. Cleared missions
 * live in the array `hechas`, which menu and test share.
 */
import { expect, test, vi } from 'vitest'
import { almacenFalso } from '../comun/almacen_falso'
import { Fuente } from '../pantallas_vr'
import { MenuDisco, type OpcionesMenuDisco } from '.'

const mision = (clave: string, grupo: string, mas = {}) => ({
  ...{ clave, grupo, jugable: true, titulo: [`Title ${clave}`, ''], texto: ['One two three four five'] },
  ...mas,
})

/**
 * `a1` is open from the start, `a2` and `a3` after it, `b1` and `b2` after `a2`. The rule for `p1`
 * doesn't hold it back, as photo missions can always be chosen. The group `none` has no missions
 * and so gets no row.
 */
const CATALOGO = {
  misiones: [
    mision('a1', 'a'),
    mision('a2', 'a', { sub: '"Quiet feet in salt"', limite: 1800 }),
    mision('a3', 'a', { jugable: false }),
    mision('b1', 'b'),
    mision('b2', 'b'),
    mision('p1', 'photo'),
  ],
  menu: { a2: ['a1'], a3: ['a1'], b1: ['a2'], b2: ['a2'], p1: ['b2'] },
  paginas: [
    { texto: 'First', grupos: [{ clave: 'a', texto: 'A' }] },
    {
      texto: 'Second',
      grupos: [
        { clave: 'b', texto: 'B' },
        { clave: 'photo', texto: 'P' },
        { clave: 'none', texto: 'N' },
      ],
    },
  ],
}

async function menu(op: Partial<OpcionesMenuDisco> = {}, catalogo: unknown = CATALOGO, guardado = new Map()) {
  vi.stubGlobal('localStorage', almacenFalso(guardado))
  vi.stubGlobal('fetch', async () => (catalogo ? Response.json(catalogo) : new Response('', { status: 404 })))
  const escrito: string[] = []
  const fuente = Object.assign(new Fuente(null), { texto: (_x: unknown, t: string) => void escrito.push(t) })
  const sonar = vi.fn()
  const elegir = vi.fn()
  const salir = vi.fn()
  const hechas: string[] = []
  const m = new MenuDisco({
    fuente,
    sonar,
    elegir,
    salir,
    record: () => null,
    superadas: () => hechas,
    ...op,
  })
  await m.cargar()
  const pasar = (n: number) => {
    for (let i = 0; i < n; i++) m.cuadro()
  }
  const tocar = (...codigos: string[]) => {
    for (const c of codigos) m.tecla(c, true)
    // Takes the calls out of the mock, so the next `tocar` starts afresh; sounds of clicks made in
    // between are still in its list.
    return sonar.mock.calls.splice(0).flat()
  }
  const x = new Proxy({} as CanvasRenderingContext2D, { get: () => () => {}, set: () => true })
  // Hands out the same array each time: a result holds only until the next call.
  const leer = () => {
    escrito.length = 0
    m.dibujar(x, 0)
    return escrito
  }
  return { m, pasar, tocar, leer, elegir, salir, hechas, guardado }
}

test('missions open with what was cleared, and a page with the first of them', async () => {
  const { m, pasar, tocar, leer, elegir, hechas } = await menu()
  m.abrir()
  expect(m.arbol?.hijos.map(h => [h.texto, h.abierta, h.jugables, h.n])).toEqual([
    ['First', true, 1, 3],
    ['Second', true, 1, 3],
    ['ALL OPEN  OFF', true, 0, 0],
    ['EXIT', true, 0, 0],
  ])
  expect(leer()).toEqual(expect.arrayContaining(['1/3', 'MISSIONS 3', 'PLAYABLE 1']))
  // The second page: its first group is shut. To the right one only goes into groups.
  expect(tocar('ArrowDown', 'ArrowRight', 'ArrowRight')).toEqual([31, 177, 33])
  expect([m.aviso?.texto, leer().includes('Second')]).toEqual(['LOCKED', true])
  // Six keys, five sounds: the second KeyD meets a mission, where a push to the right does
  // nothing.
  expect(tocar('KeyQ', 'KeyW', 'KeyD', 'KeyD', 'ArrowDown', 'Enter')).toEqual([179, 31, 177, 31, 33])
  hechas.push('a1')
  m.aplicarProgreso()
  expect(tocar('ArrowDown', 'Enter')).toEqual([31, 33])
  expect([m.aviso?.texto, m.aviso?.t]).toEqual(['NOT AVAILABLE', 75])
  expect(leer().filter(t => t === 'QUIET FEET IN' || t.startsWith('Quiet'))).toEqual(['Quiet feet '])
  // The last key is swallowed, since a mission has been chosen and the menu is fading out.
  // `elegir` comes with the tenth tick.
  tocar('ArrowUp', 'Enter', 'ArrowUp')
  pasar(9)
  expect(elegir).not.toHaveBeenCalled()
  pasar(1)
  expect([elegir.mock.calls[0]?.[0].clave, m.activo]).toEqual(['a2', false])
  // It opens again where it was left.
  m.abrir([
    { sel: 0, ini: 0 },
    { sel: 1, ini: 0 },
  ])
  expect(m.elegido?.mision?.clave).toBe('a2')
  tocar('Escape')
  expect(m.pila).toHaveLength(1)
})

test('the list goes round and scrolls; a finger chooses, then accepts', async () => {
  const misiones = Array.from({ length: 14 }, (_, i) => mision(`m${i}`, 'a'))
  const { m, pasar, tocar, leer, salir } = await menu({}, { misiones })
  m.abrir()
  tocar('Enter')
  expect(leer()).not.toContain('-')
  // Up from row 0 goes round to 13, the last of 14; eleven rows show, so the first is 13 − 11 + 1
  // = 3.
  tocar('ArrowUp')
  expect([m.tope?.sel, m.tope?.ini, leer().includes('-')]).toEqual([13, 3, true])
  tocar('ArrowDown')
  expect([m.tope?.sel, m.tope?.ini]).toEqual([0, 0])
  // The picture still comes.
  m.clic(50, 47 + 13 * 2)
  expect(m.tope?.sel).toBe(0)
  pasar(10)
  // After the first hit come three misses, left of the rows, above them and below the eleventh,
  // which leave row 2 chosen. The last is the bottom edge of the eleventh: (189 − 47) / 13 = 10.9,
  // so row 10.
  for (const [x, y, sel] of [
    [50, 47 + 13 * 2, 2],
    [13, 60, 2],
    [50, 46, 2],
    [50, 47 + 13 * 11, 2],
    [50, 47 + 13 * 11 - 1, 10],
  ] as const) {
    m.clic(x, y)
    expect([x, y, m.tope?.sel]).toEqual([x, y, sel])
  }
  m.clic(69, 33)
  expect(m.pila).toHaveLength(1)
  expect([tocar('KeyM').at(-1), salir.mock.calls.length]).toEqual([179, 1])
})

test('all can be opened at once, and that is remembered', async () => {
  const { m, tocar, guardado } = await menu()
  m.abrir()
  expect(tocar('KeyU')).toEqual([31])
  expect([m.aviso?.texto, m.arbol?.hijos[1]?.jugables]).toEqual(['ALL OPEN ON', 3])
  // A second menu on the same storage reads the wish while it is being built.
  const otra = await menu({}, CATALOGO, guardado)
  expect(otra.m.todoAbierto).toBe(true)
  otra.m.todoAbierto = false
  expect(otra.m.arbol?.hijos[1]?.jugables).toBe(1)
})

test('a pack without missions has no catalogue; one without rules has it open', async () => {
  expect((await menu({}, null)).m.hay).toBe(false)
  // Neither entry has a usable key, so both are dropped and the list is empty.
  expect((await menu({}, { misiones: [{ clave: '../x' }, {}] })).m.hay).toBe(false)
  const { m } = await menu({}, { misiones: [mision('m', 'a')] })
  expect([m.hay, m.todoAbierto]).toEqual([true, true])
})
