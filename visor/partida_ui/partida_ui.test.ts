/*
 * Plays the session's menus without a page: a test starts an operation, sends actions through
 * `botonVR`, lets time pass through `cuadro` and then awaits the result. Awaiting before the keys
 * are sent would hang, since the promise waits for the player. Setup renews the UI, the stored
 * records and the list of sounds, which tests and helpers share. The last three tests check key
 * capture, mouse selection and text cleaning without `PartidaUI`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { almacenFalso } from '../comun/almacen_falso'
import { ponerPagina } from '../comun/pagina_falsa'
import { Partida } from '../partida'
import { Menu } from './menu'
import { PartidaUI } from './partida_ui'
import { limpiar } from './textos'

let guardadas: Map<string, string>
let llena = false
let ui: PartidaUI
let sonados: number[]

const dato = {
  formato: 'qvr1-partida',
  area: 'dique',
  segundos: 3720,
  dificultad: 2,
  punto: { st: 'a1', g: [], l: [] },
}

beforeEach(() => {
  guardadas = new Map()
  llena = false
  sonados = []
  vi.stubGlobal(
    'localStorage',
    almacenFalso(guardadas, () => llena),
  )
  ui = new PartidaUI({ sonido: { se: id => sonados.push(id) } })
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

/** Lets what waits go on; with seconds, messages end. */
async function pasar(segundos = 0): Promise<void> {
  // One call ends one message at most: the next is set only when the promises go on.
  if (segundos) ui.cuadro(segundos)
  await new Promise(si => setTimeout(si, 0))
}
async function teclas(...acciones: Parameters<PartidaUI['botonVR']>[0][]): Promise<void> {
  for (const a of acciones) {
    ui.botonVR(a)
    // A choice clears the menu at once and the next opens in a later microtask; without this wait
    // the following action would be lost.
    await pasar()
  }
}

test('PLAY: a new game asks its level; backing out comes back to it', async () => {
  const r = ui.inicio()
  // The levels start at EASY here, so 'abajo' goes from row 1 to row 2, and 2 + 1 gives difficulty
  // 3.
  await teclas('ok', 'atras', 'ok', 'abajo', 'ok')
  expect(await r).toEqual({ accion: 'nueva', dificultad: 3, respuestas: {} })
  expect([ui.abierta, sonados]).toEqual([false, [32, 33, 32, 31, 32]])
})

test('CONTINUE is there with a sound automatic record only', async () => {
  guardadas.set('qvr_partida_auto', '{"formato":')
  let r = ui.inicio({ cursor: 2 })
  // The broken record leaves two rows, so cursor 2 is held at 1, LOAD GAME; one 'atras' leaves the
  // slots, the other the start menu.
  await teclas('ok', 'atras', 'atras')
  expect(await r).toBeNull()
  guardadas.set('qvr_partida_auto', JSON.stringify(dato))
  r = ui.inicio({ cursor: 2 })
  await teclas('ok')
  await pasar(1)
  expect(await r).toEqual({ accion: 'cargar', ranura: 'auto', datos: dato })
})

test('an empty slot loads nothing; SAVE asks before it overwrites, and stays when storage refuses', async () => {
  const r = ui.cargar()
  await teclas('ok')
  expect(sonados.at(-1)).toBe(35)
  await pasar(1)
  await teclas('atras')
  expect(await r).toBeNull()

  const p = Partida.desdeDatos(dato)
  const clave = 'qvr_vocast_save_0'
  let g = ui.guardar(p)
  await teclas('ok')
  await pasar(1)
  await pasar(1)
  expect(await g).toBe(0)
  const antes = guardadas.get(clave)

  g = ui.guardar(p)
  // NO is selected: nothing happens. Then YES, into full storage.
  await teclas('ok', 'ok', 'ok', 'der', 'ok')
  // The write comes after SAVING... has ended, so storage that fills now still refuses it.
  llena = true
  await pasar(1)
  expect([guardadas.get(clave), ui.registro.at(-1)]).toEqual([antes, { guardar: 0, ok: false }])
  await pasar(1)
  expect(ui.abierta).toBe(true)
  ui.cerrar()
  expect(await g).toBeNull()
  expect(ui.abierta).toBe(false)
})

test('a new game doesn’t take the place of a campaign unasked', async () => {
  guardadas.set('qvr_partida_auto', JSON.stringify(dato))
  const r = ui.inicio()
  // NO is selected, and leads back to the menu.
  await teclas('ok', 'ok', 'ok', 'ok', 'ok', 'der', 'ok')
  expect(await r).toMatchObject({ accion: 'nueva', dificultad: 2 })
  const n = ui.nivel(3, { nueva: true })
  await teclas('ok', 'ok')
  expect(await n).toBeNull()
})

test('a slot that another window has filled meanwhile is asked about, too', async () => {
  const g = ui.guardar(Partida.desdeDatos(dato))
  await pasar()
  // The open list still shows this slot as empty; `_pisar` reads it again on 'ok', and the second
  // 'ok' answers NO.
  guardadas.set('qvr_vocast_save_0', JSON.stringify(dato))
  await teclas('ok', 'ok', 'atras')
  expect(await g).toBeNull()
  expect(ui.registro).toEqual([])
})

test('COMPLETE waits until the record is on the disk', async () => {
  let llega = () => {}
  const disco = vi.spyOn(Partida, 'ranuraEnDisco').mockReturnValue(new Promise(si => (llega = si)))
  const g = ui.guardar(Partida.desdeDatos(dato))
  await teclas('ok')
  sonados = []
  await pasar(1)
  // Time can't end this second SAVING..., which has infinite ticks, and keys are ignored while it
  // stands.
  await pasar(1)
  await teclas('abajo', 'ok')
  expect([sonados, disco.mock.calls]).toEqual([[], [[0]]])
  llega()
  await pasar()
  expect(sonados).toEqual([32])
  await pasar(1)
  expect(await g).toBe(0)
})

test('a newer screen ends the older one, which touches nothing any more', async () => {
  const viejo = ui.cargar()
  await pasar()
  const nuevo = ui.nivel(1)
  await pasar()
  // The old operation's turn has passed, so its `terminar` gives null without closing the new
  // screen.
  expect(await viejo).toBeNull()
  expect(ui.abierta).toBe(true)
  await teclas('ok')
  expect(await nuevo).toBe(1)
})

test('a key that went down before the menu came is released to its owner, though it repeats', async () => {
  const ventana = ponerPagina()
  vi.resetModules()
  const { tomarTeclado } = await import('./entrada')
  // True when the menus kept the event from later listeners.
  const quedo = (tipo: string, code: string, repeat = false) => {
    const e = Object.assign(new Event(tipo), { code, repeat })
    const parar = vi.spyOn(e, 'stopImmediatePropagation')
    ventana.dispatchEvent(e)
    return parar.mock.calls.length > 0
  }
  tomarTeclado(() => {})
  expect([quedo('keydown', 'KeyW', true), quedo('keyup', 'KeyW')]).toEqual([true, false])
  expect([quedo('keydown', 'KeyW'), quedo('keyup', 'KeyW')]).toEqual([true, true])
})

test('a mouse on its way to a button leaves the row on which it rested', () => {
  const filas = ['1', '2', '3'].map(texto => ({ texto }))
  const m = new Menu({ titulo: '', filas, botones: ['EXPORTAR'], ayuda: () => '' }, () => {})
  m.apuntar(1, 1000)
  m.apuntar(2, 2000)
  // Row 2 was held for 50 ms, under the 150 that count as rest, so the button acts on row 1, held
  // for 1000.
  m.apuntar(3, 2050)
  expect(m.eleccion()).toEqual({ fila: 1, i: 1, boton: 'EXPORTAR' })
})

test('the menus’ font has neither accents nor slashes', () => {
  // NFD splits Ñ into N and a combining tilde, which is then dropped like the accents.
  expect(limpiar('El Vivero/Ñandú')).toBe('EL VIVERO-NANDU')
})
