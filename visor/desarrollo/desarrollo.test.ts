/*
 * Checks the developer room by its buttons, and the vibration editor by its functions. The pack's
 * files come from a stubbed fetch and the saved banks go to a map, both fresh before each test. A
 * test opens the room through `abrir`, presses buttons, and then reads the room's state or waits
 * for the result it leaves with. The editor's tests call its functions on a `Vib` directly, with
 * no room around it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { almacenFalso } from '../comun/almacen_falso'
import { type OpcionesDesarrollo, SalaDesarrollo } from '.'
import * as editor from './vib'

/**
 * The scene is in capitals here and in small letters in the index: both are lowered on reading, so
 * they meet. `gone.dmo` is in no index, and the last line's kind has no action.
 */
const DATOS = {
  raiz: [
    {
      tipo: 'menu',
      texto: 'stages',
      hijos: [
        { tipo: 'carga', texto: 'yard', st: 'yard', m: [7] },
        { tipo: 'volver', texto: 'back' },
      ],
    },
    { tipo: 'demo', texto: 'a scene', dmo: 'S1.DMO' },
    { tipo: 'demo', texto: 'none', dmo: 'gone.dmo' },
    { tipo: 'sonido', texto: 'voices' },
    { tipo: 'nobody knows', texto: '?' },
  ],
  sonido: [
    ['one', 11],
    ['two', 12],
  ],
}
const memoria = new Map<string, string>()
let archivos: Record<string, unknown> = {}

beforeEach(() => {
  memoria.clear()
  archivos = {
    'assets/extras/desarrollo.json': DATOS,
    'assets/demos/indice.json': { demos: [{ id: 1, dmo: ['s1.dmo'], stages: ['yard'] }] },
  }
  // The storage writes into `memoria`, so a test can read or spoil what was saved.
  vi.stubGlobal('localStorage', almacenFalso(memoria))
  vi.stubGlobal('fetch', async (url: string) =>
    Response.json(archivos[url] ?? null, { status: url in archivos ? 200 : 404 }),
  )
})
afterEach(() => vi.unstubAllGlobals())

async function abrir(op: OpcionesDesarrollo = {}) {
  const s = new SalaDesarrollo(op)
  await s.cargar()
  // `fin` goes inside an object: an async function that returned the promise itself would wait
  // here until the room is left.
  return { s, fin: s.abrir() }
}

test('a branch opens and closes, a stage is handed over, and what nobody can do says so', async () => {
  const { s, fin } = await abrir()
  s.apretar('o')
  s.apretar('ab')
  s.apretar('ab')
  // Two steps down in a branch of two lines: the second is held at the last, 1.
  expect(s.nivel.i).toBe(1)
  s.apretar('o')
  expect(s.nivel.nodos.length).toBe(5)
  for (const [i, dice] of [
    [4, 'NOT AVAILABLE'],
    [2, 'NOT AVAILABLE'],
  ] as const) {
    // Cleared, or the second round would pass on the first one's notice.
    s.aviso = null
    s.nivel.i = i
    s.apretar('o')
    expect(s.aviso).toMatchObject({ texto: dice })
  }
  s.nivel.i = 0
  s.apretar('o')
  s.apretar('o')
  expect((await fin)?.carga.crudo).toMatchObject({ st: 'yard', m: [7] })
  expect(s.activa).toBe(false)
})

test('a scene that fails gives the room back; one voice at a time, and leaving stops it', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  let callar = () => {}
  const voz = vi.fn(() => new Promise<boolean>(si => (callar = () => si(true))))
  const demo = vi.fn(async () => {
    throw new Error('torn')
  })
  // Wrapped, since `callar` is replaced when a voice starts; handed over bare it would stay the
  // empty one.
  const { s, fin } = await abrir({ demo, voz, pararVoz: () => callar() })
  s.nivel.i = 1
  s.apretar('o')
  // Nothing is pressed while it plays.
  s.apretar('x')
  await vi.waitFor(() => expect(s.jugando).toBeNull())
  expect(demo).toHaveBeenCalledWith({ id: '1', st: 'yard' })
  s.nivel.i = 3
  s.apretar('o')
  s.apretar('ab')
  s.apretar('o')
  s.apretar('o')
  // Down to the second voice, then two presses: the second finds it playing and starts nothing.
  expect(voz.mock.calls).toEqual([[12]])
  s.salir()
  expect(await fin).toBeNull()
  await vi.waitFor(() => expect(s.snd.sonando).toBe(false))
})

test('without its file the room is empty and can be left', async () => {
  archivos = {}
  const { s, fin } = await abrir()
  expect(s.hay).toBe(false)
  s.apretar('o')
  s.apretar('x')
  expect(await fin).toBeNull()
})

const conPares = (...pares: editor.Par[]): editor.Vib => {
  const v = editor.abrirVib()
  for (const [i, p] of pares.entries()) v.p2[i] = p
  return v
}

test('a pattern ends at its first empty pair, and so does its play', () => {
  const v = conPares([200, 30], [0, 0], [50, 5])
  v.p1[0] = [127, 10]
  const tocado: editor.PatronVib[] = []
  editor.tocarVib(v, p => void tocado.push(p))
  expect(tocado).toEqual([{ m1: [127, 10, 0, 0], m2: [200, 30, 0, 0] }])
  let n = 0
  for (; v.modo === editor.MODO.toca; n++) editor.cuadroVib(v, new Set())
  // The longer motor has 30 ticks, as [50, 5] lies behind the empty pair; play ends on the tick
  // that takes the count below 0, the 31st.
  expect(n).toBe(31)
})

test.each([
  ['INS PARAM', 0, 1, [1, 2, 2, 3], 1],
  ['DEL PARAM', 1, 1, [1, 3, 4, 5], 1],
  ['SWAP BACK', 2, 1, [1, 3, 2, 4], 2],
  ['SWAP FORWARD', 3, 1, [2, 1, 3, 4], 0],
])('%s', (_nombre, fila, sel, quedan, elegido) => {
  const v = conPares(...Array.from({ length: 16 }, (_, i): editor.Par => [i + 1, 1]))
  v.sel = sel
  editor.editar(v, fila)
  expect([v.p2.slice(0, 4).map(p => p[0]), v.sel, v.p2.length]).toEqual([quedan, elegido, 16])
})

test('banks outlive the editor; a broken one is empty, and the others stay', () => {
  const v = conPares([9, 9])
  editor.guardarVib(v)
  const guardados = JSON.parse(memoria.get('qvr_vib_edit') ?? '')
  // The list keeps its 32 places, so only this bank is refused.
  guardados[1] = 'torn'
  memoria.set('qvr_vib_edit', JSON.stringify(guardados))
  const otra = editor.abrirVib()
  expect(otra.p2[0]).toEqual([9, 9])
  editor.cargarBanco(otra, 1)
  expect(otra.p1).toHaveLength(16)
  expect(otra.p1[0]).toEqual([0, 0])
})
