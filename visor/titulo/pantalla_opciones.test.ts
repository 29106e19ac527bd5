/*
 * Drives the options screen frame by frame against a faked host and browser, and checks the
 * options, what is stored and which events go out. abrir() imports the modules and builds a host
 * whose presses and taps come from one queue; hacer() fills that queue and runs one frame. The
 * storage map and the event list are shared by the tests, so beforeEach empties both before
 * abrir() reads the options.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { almacenFalso } from '../comun/almacen_falso'
import type { Anfitrion, Boton, Punto } from './tipos'

const guardado = new Map<string, string>()
const oido: unknown[] = []
/**
 * Both mocks set fullscreenElement before they return, since an async body runs at once up to its
 * first await; a test can overwrite it right after a tap. That requestFullscreen is a function
 * also makes the pantallaCompleta row available.
 */
const pagina = {
  fullscreenElement: null as object | null,
  documentElement: {
    requestFullscreen: vi.fn(async () => {
      pagina.fullscreenElement = {}
    }),
  },
  exitFullscreen: vi.fn(async () => {
    pagina.fullscreenElement = null
  }),
}

beforeEach(() => {
  guardado.clear()
  oido.length = 0
  pagina.fullscreenElement = null
  vi.stubGlobal('document', pagina)
  vi.stubGlobal('window', {})
  vi.stubGlobal('navigator', { vibrate: vi.fn() })
  vi.stubGlobal('localStorage', almacenFalso(guardado))
  vi.stubGlobal('dispatchEvent', (e: Event) => oido.push([e.type, e instanceof CustomEvent && e.detail]))
  // The modules hold state, such as the page object whose enVR one test replaces, so abrir() has
  // to import them anew.
  vi.resetModules()
})

async function abrir(vrPosible = false) {
  // The controls patch the page that they find; here there is none.
  vi.stubGlobal('window', undefined)
  const { leerOpciones, pagina: deLaPagina } = await import('./opciones')
  const { FILAS, PantallaOpciones } = await import('./pantalla_opciones')
  // The screen reads window.qvrOffline when it checks the offline row, which would throw on an
  // undefined window. On the empty object that row is simply not available.
  vi.stubGlobal('window', {})
  const pulsadas: (Boton | Punto)[] = []
  const se: number[] = []
  const estados: string[] = []
  const sonido = { se() {}, cancion() {}, setVolumen: vi.fn(), setMono: vi.fn() }
  // Takes the oldest entry that fits out of the queue, so presses come back in the order given,
  // not in that of the wanted buttons. Null, when nothing fits, ends the screen's loops.
  const sacar = <T>(es: (p: Boton | Punto) => boolean, como: (p: Boton | Punto) => T): T | null => {
    const i = pulsadas.findIndex(es)
    return i < 0 ? null : como(pulsadas.splice(i, 1)[0])
  }
  const t = {
    opc: leerOpciones(),
    n: 100,
    vrPosible,
    sonido,
    pulsado: (...b: Boton[]) =>
      sacar(
        p => b.some(x => x === p),
        p => p as Boton,
      ),
    tomarToque: () =>
      sacar(
        p => typeof p === 'object',
        p => p as Punto,
      ),
    _hover: () => null,
    se: (id: number) => se.push(id),
    ir: (e: string) => estados.push(e),
  } as unknown as Anfitrion
  const p = new PantallaOpciones(t)
  p.abrir()
  const hacer = (...que: (Boton | Punto)[]) => {
    pulsadas.push(...que)
    p.cuadro()
  }
  const en = () => FILAS[p.sel].clave
  const fila = (clave: string) => FILAS.findIndex(f => f.clave === clave)
  /** Taps a row on its label or on its value. */
  const tocar = (clave: string, x: number) => hacer({ x, y: 33 + 7 * fila(clave) })
  return { p, t, hacer, en, fila, tocar, se, estados, sonido, deLaPagina }
}
const ROTULO = 60
const VALOR = 228

test('a tap on a label selects, on a value it changes; what is changed is stored and told in its own type', async () => {
  const { t, en, tocar } = await abrir()
  // Row 5 is not yet selected and the tap lies left of 148, so brillo keeps its 2. The second tap
  // finds the row selected and steps to 3.
  tocar('brillo', ROTULO)
  expect([en(), t.opc.brillo, oido]).toEqual(['brillo', 2, []])
  tocar('brillo', ROTULO)
  tocar('pixel', VALOR)
  tocar('filtro', VALOR)
  expect(oido).toEqual([
    ['qvr:opcion', { clave: 'brillo', valor: 3 }],
    ['qvr:opcion', { clave: 'pixel', valor: false }],
    ['qvr:opcion', { clave: 'filtro', valor: 'consola' }],
  ])
  expect([guardado.get('hw_brillo'), guardado.get('hw_pixel'), guardado.get('hw_filtro')]).toEqual([
    '3',
    '0',
    'consola',
  ])
})

test('keys run over the rows and change them both ways, round the ends', async () => {
  const { p, t, hacer, en, se, estados } = await abrir()
  hacer('arriba')
  expect([en(), se]).toEqual(['vista', []])
  hacer('izq')
  expect(t.opc.vista).toBe('arriba')
  hacer('o', 'abajo', 'der')
  expect([t.opc.vista, en(), t.opc.dificultad]).toEqual(['primera', 'dificultad', 3])
  for (let i = 0; i < 30; i++) hacer('abajo')
  expect(en()).toBe('salir')
  // Left and right do nothing on the exit row. 'start' closes, and the 'arriba' behind it in the
  // same frame no longer moves the selection.
  hacer('der', 'izq')
  expect(estados).toEqual([])
  hacer('start', 'arriba')
  expect([estados, en()]).toEqual([['opc_cierra'], 'salir'])
  p.abrir()
  expect(en()).toBe('vista')
})

test('in the headset what means nothing there is passed over', async () => {
  const { p, t, hacer, en, fila, tocar, deLaPagina } = await abrir(true)
  deLaPagina.enVR = () => true
  expect(['filtro', 'vr', 'vrcine', 'pantallaCompleta', 'offline'].map(c => p.disponible(fila(c)))).toEqual([
    false,
    false,
    true,
    false,
    false,
  ])
  tocar('pixel', ROTULO)
  hacer('abajo')
  expect(en()).toBe('brillo')
  tocar('filtro', VALOR)
  expect([en(), t.opc.filtro]).toEqual(['brillo', 'ninguno'])
})

test('each owner hears of its option', async () => {
  const { t, tocar, sonido } = await abrir()
  const { caption } = await import('../caption')
  const { idioma } = await import('../idioma')
  // The list grows, so the language rows build their values anew. With voz false the new language
  // is no choice for the voices: that row stays on en while texto steps to es.
  idioma.lista.set('es', { nombre: 'CASTELLANO', texto: true, voz: false })
  for (const clave of ['sonido', 'caption', 'mono', 'texto', 'voz', 'vibra', 'desbloqueado', 'controles'])
    tocar(clave, VALOR)
  expect(sonido.setVolumen.mock.calls).toEqual([[0]])
  expect(sonido.setMono.mock.calls).toEqual([[true]])
  expect([caption.on, idioma.texto, idioma.voz, guardado.get('hw_vibra')]).toEqual([false, 'es', 'en', '0'])
  // Everything open brings all weapons along.
  expect([t.opc.desbloqueado, t.opc.todo, guardado.get('hw_todo')]).toEqual([true, true, '1'])
  expect(oido.at(-1)).toEqual(['qvr:controles', null])
})

test('the full screen follows what the page really shows', async () => {
  const { t, hacer, tocar } = await abrir()
  hacer()
  expect(t.opc.pantallaCompleta).toBe(false)
  tocar('pantallaCompleta', VALOR)
  // The page shows no full screen, but still at tick 100 the screen keeps the wished value. At 131
  // the distance is 31, more than the 30 ticks it waits, and it takes over what the page shows.
  pagina.fullscreenElement = null
  hacer()
  expect([pagina.documentElement.requestFullscreen.mock.calls.length, t.opc.pantallaCompleta]).toEqual([
    1,
    true,
  ])
  Object.assign(t, { n: 131 })
  hacer()
  expect(t.opc.pantallaCompleta).toBe(false)
})

test('fingers have rows of a thumb: dragged into view, touched where they stand, and a flick is stopped', async () => {
  const { p, t, hacer, en, fila, estados } = await abrir()
  const dedos = { alto: 25, fondo: 224 }
  let arrastre: number | null = null
  Object.assign(t, { dedos, tomarArrastre: () => arrastre })
  /** The middle of a row that stands so many thumbs below the header. */
  const a = (n: number, x = VALOR) => ({ x, y: 36 + 25 * n + 12 })
  hacer(a(2))
  expect([en(), t.opc.sombras]).toEqual(['sombras', false])
  // Five rows of 25 pixels: a drag of -125 brings brillo to the top. The frames with a drag of 0
  // let the list come to rest, so that the next tap counts as one.
  arrastre = -25 * fila('brillo')
  hacer()
  arrastre = 0
  for (let i = 0; i < 12; i++) hacer()
  arrastre = null
  hacer(a(0))
  expect([en(), t.opc.brillo]).toEqual(['brillo', 3])
  // It runs on by itself: the next touch only holds it.
  arrastre = -60
  hacer()
  arrastre = null
  hacer(a(1))
  expect(en()).toBe('brillo')
  // A key brings its row into view.
  hacer('arriba')
  hacer(a(0, ROTULO))
  expect(en()).toBe('filtro')
  hacer({ x: 160, y: 210 })
  expect(estados).toEqual(['opc_cierra'])
  p.abrir()
  expect(en()).toBe('vista')
})
