/*
 * Drives the catalogue's title through keys and ticks alone and watches which host callbacks it
 * calls. Before each test the host's options and the table of files behind `fetch` are built
 * afresh; a test alters them first and then creates the title, which loads its data before it is
 * opened in a given state. Rows are compared by id, so the wording doesn't matter.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { TituloDisco } from './titulo_disco'

// Vitest hoists these mocks above the imports, so the title already gets them when it loads. The
// resources stay pending for good, so nothing tested here may depend on them.
vi.mock('../fotos', () => ({ leerFotos: () => [] }))
vi.mock('../titulo/recursos', () => ({ recursosTitulo: () => new Promise(() => {}) }))

const FOTOS = [{ clave: 'retrato', titulo: 'PORTRAIT' }]

/**
 * By default there are no sessions and no photos, but a film can be played. `reproducir` only
 * reports that it has started; the film ends when a test calls `alTerminar` itself.
 */
function opciones() {
  return {
    base: 'assets/',
    sonar: vi.fn(),
    cuenta: () => 0,
    todo: () => false,
    ponerTodo: vi.fn(),
    sonidoTitulo: vi.fn(),
    alSalir: vi.fn(),
    alEntrenamiento: vi.fn(),
    fotos: vi.fn((): typeof FOTOS => []),
    alFoto: vi.fn(),
    album: vi.fn((): never[] => []),
    reproducir: vi.fn((_: object, _op: { alTerminar(): void }) => true) as ReturnType<typeof vi.fn> | null,
    demo: vi.fn(() => true),
  }
}
let op: ReturnType<typeof opciones>
let archivos: Record<string, unknown>

beforeEach(() => {
  op = opciones()
  archivos = {
    'assets/vr/disco/titulo.json': { pelicula: 'ALTILLO' },
    'assets/extras/extras.json': { camera: {} },
  }
  // A URL missing from the table answers 404, so emptying `archivos` is enough to take the title's
  // file away.
  vi.stubGlobal('fetch', async (url: string) => ({
    ok: url in archivos,
    status: url in archivos ? 200 : 404,
    json: async () => archivos[url],
  }))
})

async function titulo(estado = 1): Promise<TituloDisco> {
  const t = new TituloDisco(op as never)
  await t.listo
  t.abrir(estado)
  return t
}
const ids = (t: TituloDisco) => t.filas.map(f => f.id)
const pulsar = (t: TituloDisco, ...teclas: string[]) => {
  for (const k of teclas) t.tecla(k, true)
}

test('without its file there is no title', async () => {
  archivos = {}
  const t = new TituloDisco(op as never)
  await t.listo
  expect(t.hay).toBe(false)
})

test.each<[string, () => void, string[]]>([
  ['a film', () => {}, ['entrenar', 'pelicula', 'todo', 'salir']],
  ['nothing that plays it', () => void (op.reproducir = null), ['entrenar', 'todo', 'salir']],
  [
    'photo sessions',
    () => void op.fotos.mockReturnValue(FOTOS),
    ['entrenar', 'fotos', 'pelicula', 'todo', 'salir'],
  ],
  [
    'photos',
    () => void op.album.mockReturnValue([{}] as never[]),
    ['entrenar', 'album', 'pelicula', 'todo', 'salir'],
  ],
])('it offers what there is: %s', async (_, preparar, filas) => {
  // Has to run before the title is made, as it changes the options that the constructor receives.
  preparar()
  expect(ids(await titulo())).toEqual(filas)
})

test.each([
  [1, 'entrenar'],
  [4, 'entrenar'],
  [5, 'fotos'],
])('state %i begins at its row', async (estado, fila) => {
  op.fotos.mockReturnValue(FOTOS)
  const t = await titulo(estado)
  expect(ids(t)[t.sel]).toBe(fila)
})

test('a photo session is chosen on a page of its own, which one can leave', async () => {
  op.fotos.mockReturnValue(FOTOS)
  const t = await titulo(5)
  pulsar(t, 'Enter')
  expect(ids(t)).toEqual(['retrato', 'volver'])
  pulsar(t, 'Escape')
  expect(ids(t)[t.sel]).toBe('fotos')
  // The first Enter opens the page from the `fotos` row, the second takes its first row,
  // `retrato`. Escape before that only went back a page, so `alSalir` must not have been called.
  pulsar(t, 'Enter', 'Enter')
  expect(op.alFoto).toHaveBeenCalledWith('retrato', 5)
  expect(op.alSalir).not.toHaveBeenCalled()
})

test('while the film runs no key chooses, and nobody starts a demonstration', async () => {
  const t = await titulo()
  // With no photo sessions or album, one step down from `entrenar` is `pelicula`.
  pulsar(t, 'ArrowDown', 'Enter')
  expect(op.reproducir).toHaveBeenCalledOnce()
  pulsar(t, 'ArrowUp', 'Enter')
  // 2000 ticks are more than twice the 900 after which a demonstration would otherwise start.
  for (let i = 0; i < 2000; i++) t.cuadro()
  expect([op.alEntrenamiento.mock.calls.length, op.demo.mock.calls.length]).toEqual([0, 0])
  op.reproducir?.mock.calls[0]?.[1].alTerminar()
  // One step up reaches `entrenar` only if the selection is still on `pelicula`, so this also
  // shows that the earlier ArrowUp was ignored.
  pulsar(t, 'ArrowUp', 'Enter')
  expect(op.alEntrenamiento).toHaveBeenCalledOnce()
})

test('a mission plays itself after half a minute in which nobody has touched anything', async () => {
  const t = await titulo()
  for (let i = 0; i < 899; i++) t.cuadro()
  // The key comes one tick before the limit and starts the count again: 899 more ticks do nothing,
  // the 900th starts the demonstration.
  pulsar(t, 'ArrowDown')
  for (let i = 0; i < 899; i++) t.cuadro()
  expect(op.demo).not.toHaveBeenCalled()
  t.cuadro()
  expect(op.demo).toHaveBeenCalledOnce()
})
