/*
 * Drives the default message, sound and page-effect handlers with small fakes and reads the
 * outcome off the objects they change. The message tests take a fresh stage from `escenario`,
 * whose handler works on the same doors, lifts, guards and wall list that the test gets back. The
 * handler's answer says only that someone claimed the message, so most tests check the state as
 * well. Wall, sound and screen effects are tried without a stage, the last on fake timers.
 */
import * as THREE from 'three'
import { afterEach, expect, test, vi } from 'vitest'
import { efectosPorDefecto } from './efectos'
import {
  type AscensorVivo,
  type GuardiaGuion,
  manejadorMensajes,
  type PuertaGuion,
  paredDinamica,
  sonidoPorDefecto,
} from './manejadores'
import { H } from './nombres'
import { actor } from './pruebas_guion'

const cosa = (tipo: string, nombre: number) => {
  const o = new THREE.Object3D()
  o.userData.actor = actor(tipo, nombre)
  return o
}

/**
 * Neither from a trap nor from the entry phase, so no filter of the handler applies.
 */
const DIRECTO = { trampa: false, entrada: false }

function escenario() {
  const puerta: PuertaGuion = { o: cosa('DOOR', 1), contador: 0, forzada: null }
  const ascensor: AscensorVivo = { o: cosa('ELEVATOR', 2), f: 0, destino: null }
  const guardia: GuardiaGuion = {
    nombre: 3,
    o: cosa('WATCHER', 3),
    inactivo: false,
    pts: [],
    puntosCmd: [],
    think: {},
  }
  // The wall stands both in the world and in `paredes`: removal finds it by walking the world,
  // then cuts it out of the shared list.
  const muro = paredDinamica(actor('DYNWALL', 4, { opts: { p: [0, 0, 0, 1000, 0, 0] } }), THREE)!
  const mundo = new THREE.Group().add(puerta.o, ascensor.o, guardia.o, muro, cosa('GLASS', 5))
  const paredes: THREE.Object3D[] = [muro]
  const juego = { com: { modo: 0 }, zonaDe: () => 7, reanudarRuta: vi.fn() }
  const recalcular = vi.fn()
  const mensajes: [number, number][] = []
  const manejar = manejadorMensajes({
    din: () => ({ puertas: [puerta], elevadores: [ascensor] }),
    guardias: () => [guardia],
    juego: () => juego,
    camJuego: () => ({ mensajes }),
    mundo: () => mundo,
    colParedes: () => paredes,
    recalcular,
    // With no event doors, a door message from a trap is claimed but changes nothing.
    puertaDeEvento: () => false,
    // Route points are in millimetres, so 1000 arrives as x = 1 in the guard's nodes.
    rutaDe: async () => [{ p: [1000, 0, 0], cmd: 5 }],
    efectos: efectosPorDefecto(),
    vec: (x, y, z) => new THREE.Vector3(x, y, z),
  })
  return { puerta, ascensor, guardia, muro, mundo, paredes, juego, recalcular, mensajes, manejar }
}

test('doors count their requests; traps and short codes do not open them', () => {
  const { puerta, manejar } = escenario()
  // The counter runs 1, 2, 1, 0, 0: the door stays open until both requests are withdrawn, and the
  // surplus `SALIR` is held at zero instead of leaving a debt.
  const estados = [H.ENTRAR, H.ENTRAR, H.SALIR, H.SALIR, H.SALIR].map(m => {
    expect(manejar(1, [m], DIRECTO)).toBe(true)
    return puerta.forzada
  })
  expect(estados).toEqual(['abierta', 'abierta', 'abierta', null, null])
  expect(manejar(1, [H.ENTRAR], { trampa: false, entrada: true })).toBe(false)
  manejar(1, [H.ENTRAR], { trampa: true, entrada: false })
  // A second value from 1 to 63 makes the door ignore the request, though the message still counts
  // as taken.
  manejar(1, [H.ENTRAR, 5], DIRECTO)
  expect(puerta.contador).toBe(0)
})

test('a lift answers from the far end, but not during an alert', () => {
  const { ascensor, juego, manejar } = escenario()
  // Any mode but 0 stops lifts; the message is claimed all the same.
  juego.com.modo = 1
  expect(manejar(2, [H.SUBIR], DIRECTO)).toBe(true)
  expect(ascensor.destino).toBeNull()
  juego.com.modo = 0
  // The lift is already at the start, f = 0, so going down has no effect.
  manejar(2, [H.BAJAR], DIRECTO)
  expect(ascensor.destino).toBeNull()
  manejar(2, [H.SUBIR], DIRECTO)
  expect(ascensor.destino).toBe(1)
  // A `fiel` lift starts only from the very end: 0.2 is refused here, while an ordinary lift would
  // go up from anywhere below 0.5.
  Object.assign(ascensor, { f: 0.2, destino: null, fiel: true })
  manejar(2, [H.SUBIR_CON, 9], DIRECTO)
  expect(ascensor.destino).toBeNull()
  ascensor.f = 0
  manejar(2, [H.SUBIR_CON, 9], DIRECTO)
  expect([ascensor.destino, ascensor.lleva]).toEqual([1, 9])
})

test('guards vanish, come back and take another route once', async () => {
  const { guardia, juego, manejar } = escenario()
  manejar(3, [H.DESAPARECE], DIRECTO)
  expect([guardia.inactivo, guardia.o.visible]).toEqual([true, false])
  manejar(3, [H.APARECE], DIRECTO)
  expect([guardia.inactivo, guardia.o.visible]).toEqual([false, true])
  manejar(3, [H.RUTA, 1, 0, 0, 0], DIRECTO)
  // The same route and point as last time is dropped before the route is fetched, hence the single
  // `reanudarRuta` below.
  manejar(3, [H.RUTA, 1, 0, 0, 0], DIRECTO)
  // The route comes through a promise; a real timer lets its callbacks run before the checks.
  await new Promise(si => setTimeout(si))
  expect(juego.reanudarRuta).toHaveBeenCalledOnce()
  expect(guardia).toMatchObject({ zonaAsignada: 7, puntosCmd: [5], nodos: [{ p: { x: 1 }, cmd: 5 }] })
})

test('KILL removes things but spares doors, lifts and script walls; OFF2 removes only those walls', () => {
  const { muro, mundo, paredes, recalcular, manejar } = escenario()
  // Nobody claims these two: `KILL` passes over script walls, and `OFF2` looks for nothing else.
  expect([manejar(4, [H.KILL], DIRECTO), manejar(5, [H.OFF2], DIRECTO)]).toEqual([false, false])
  expect(manejar(5, [H.KILL], DIRECTO)).toBe(true)
  // The two refused messages must not have rebuilt the collision sets; only the hidden glass does.
  expect(recalcular).toHaveBeenCalledOnce()
  expect(manejar(4, [H.OFF2], DIRECTO)).toBe(true)
  expect([paredes.length, mundo.children.includes(muro)]).toEqual([0, false])
})

test('the game camera gets its messages, but not from traps', () => {
  const { mensajes, manejar } = escenario()
  // The camera needs two values, so a single one is refused. The trap's message below is claimed
  // without reaching the inbox.
  expect(manejar(H.CAMARA, [3], DIRECTO)).toBe(false)
  expect(manejar(H.CAMARA, [3, H.ENTRAR], { trampa: true, entrada: false })).toBe(true)
  expect(manejar(H.CAMARA, [3, H.ENTRAR], DIRECTO)).toBe(true)
  expect(mensajes).toEqual([[3, H.ENTRAR]])
})

test('a script wall is an upright quad; five numbers make none', () => {
  // The end at 2000 mm and the height of 1500 mm give a far corner at 2 and 1.5 metres.
  const muro = paredDinamica(actor('DYNWALL', 4, { opts: { p: [0, 0, 0, 2000, 0, 0], h: [1500] } }), THREE)!
  muro.geometry.computeBoundingBox()
  expect(muro.geometry.boundingBox?.max.toArray()).toEqual([2, 1.5, 0])
  expect(paredDinamica(actor('DYNWALL', 4, { opts: { p: [0, 0, 0, 2, 0] } }), THREE)).toBeNull()
})

test('songs start only when the pair is a new one; short codes are filled up', () => {
  const sonido = {
    canciones: [1, 2] as [number, number],
    modo: 1,
    cancion: vi.fn(),
    codigo: vi.fn(),
    se: vi.fn(),
  }
  const tocar = sonidoPorDefecto(sonido)
  // The pair equals the one already set, so nothing plays; the next call stores a new pair but
  // lacks `n`, so it is silent too.
  tocar({ inicio: [1, 2] })
  tocar({ b: [3, 4] })
  expect(sonido.cancion).not.toHaveBeenCalled()
  // Mode 1 picks the second song of each pair, 6 and then 8. `inicio` ends the handling of its
  // record, so song 9 is never asked for.
  tocar({ b: [5, 6], n: true })
  tocar({ inicio: [7, 8], s: 9 })
  expect(sonido.cancion.mock.calls.flat()).toEqual([6, 8])
  tocar({ c: 5, x: -2, e: { pan: 1, vol: 2, id: 3 } })
  // The short code 5 gets its upper bits from `CODIGO.orden`, while `x` is only made unsigned: -2
  // becomes 0xfffffffe.
  expect(sonido.codigo.mock.calls.flat()).toEqual([0x01ffff05, 0xfffffffe])
  expect(sonido.se).toHaveBeenCalledWith(3, 1, 2)
})

// ---- Screen layers, on a stand-in for the page

class Capa {
  /**
   * Just enough of an element for the effects: children can be counted and styles read back
   * without a browser.
   */
  style: Record<string, string> = {}
  hijos = new Set<Capa>()
  offsetWidth = 0
  padre: Capa | null = null
  ownerDocument = { createElement: () => new Capa() }
  append(e: Capa) {
    this.hijos.add(e)
    e.padre = this
  }
  remove() {
    this.padre?.hijos.delete(this)
  }
}

// Fake timers left on would hang the later tests that wait for a real one, even after a failed
// check.
afterEach(() => {
  vi.useRealTimers()
})

test('fades and bars come, stay, and leave nothing behind', () => {
  vi.useFakeTimers()
  const pagina = new Capa()
  const vibrar = vi.fn()
  const e = efectosPorDefecto({ contenedor: pagina as unknown as HTMLElement, vibrar })
  const opacidad = () => [...pagina.hijos].map(h => h.style.opacity)
  expect(e.efecto(actor('FADEIO', 1, { opts: { s: [30] } }))).toBe(true)
  vi.advanceTimersByTime(500)
  // Whoever looks through a headset doesn't see the page.
  expect(e.fundidos()).toEqual({ negro: 0.5, blanco: 0 })
  // A finished fade holds its layer at full strength until a message takes it away.
  vi.advanceTimersByTime(4500)
  expect(opacidad()).toEqual(['1'])
  expect(e.mensaje(1, [H.FUNDIDO_ENTRA])).toBe(true)
  // The layer is already transparent at 1029 ms but is removed only at 1030; after that `KILL`
  // finds no fade to claim.
  vi.advanceTimersByTime(1029)
  expect(opacidad()).toEqual(['0'])
  vi.advanceTimersByTime(1)
  expect([opacidad(), e.mensaje(1, [H.KILL])]).toEqual([[], false])

  e.efecto(actor('CINEMA', 2, { opts: { t: [60] } }))
  expect([opacidad(), e.hayCine()]).toEqual([['1', '1'], true])
  vi.advanceTimersByTime(250)
  expect(e.barrasCine()).toBeCloseTo(0.5, 5)
  // At 2000 ms the layers are told to vanish while `barrasCine` still answers 1; they are gone 530
  // ms later.
  vi.advanceTimersByTime(1750)
  expect(e.barrasCine()).toBe(1)
  expect(opacidad()).toEqual(['0', '0'])
  vi.advanceTimersByTime(530)
  expect([e.hayCine(), e.barrasCine()]).toEqual([false, 0])

  // Cleaning up in the middle of both effects must take away their layers and their pending
  // timers.
  e.efecto(actor('CINEMA', 2))
  e.efecto(actor('FADEIO', 1, { opts: { m: [1] } }))
  e.limpiar()
  expect([pagina.hijos.size, vi.getTimerCount()]).toEqual([0, 0])

  e.efecto(actor('PADVIBRATE', 3, { valores: [255, 90, 255, 60] }))
  e.efecto(actor('PADVIBRATE', 3, { valores: [255, 6] }))
  // One pulse per record: 90 gives 1500, and 6, which would be 100 at that rate, gives 200.
  expect(vibrar.mock.calls.flat()).toEqual([1500, 200])
  expect(e.efecto(actor('CAMERASHAKE', 4))).toBe(false)
})
