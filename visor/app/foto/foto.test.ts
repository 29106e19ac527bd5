/*
 * Enters and leaves photo mode on a fake page and checks what a drag and an open menu are like
 * afterwards. The scene base and several neighbours are mocked, while the drag, mode and inventory
 * code is the real one. Both tests share `E`, `libre` and one set of listeners.
 */
import { PerspectiveCamera } from 'three'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'

// Hoisted above the imports, so the sizes exist before any imported module loads.
vi.hoisted(() => Object.assign(globalThis, { innerWidth: 1600, innerHeight: 900 }))
vi.mock('../escena_base', () => ({ cam: new PerspectiveCamera(), enVR: () => false, R: {}, TACTIL: false }))
vi.mock('../arma/laser', () => ({ actualizarLaser() {} }))
vi.mock('../enlaces/agua', () => ({}))
vi.mock('../enlaces/imagen', () => ({}))
vi.mock('../jugador/acciones', () => ({ mostrarPanel() {} }))
vi.mock('../jugador/lente', () => ({ todosEnteros() {} }))
vi.mock('../jugador/velo', () => ({ alfaCuerpo() {} }))
vi.mock('../pausa', () => ({ enPausa: () => false }))

import { ponerPagina } from '../../comun/pagina_falsa'
import { Inventario } from '../../inventario'
import { E } from '../estado'
import { conectarArrastre } from './arrastre'
import { alternarModoCamara, libre } from './modo'

let ventana: EventTarget
beforeAll(() => {
  // `arrastre.ts` tests its target with `instanceof Element`, which would throw without this
  // global.
  vi.stubGlobal('Element', class {})
  E.inventario = new Inventario()
  ventana = ponerPagina({ body: { classList: { add() {}, remove() {}, toggle() {} } } })
  E.modo = 'escenarios'
  const nivel = { id: 'x', principal: 0, visibles: [], mapas: [], actores: [], salidas: [], demos: [] }
  E.nivel = { ...nivel, juego: { fondo: [0, 0, 0] } }
  conectarArrastre()
})
// The first test ends inside photo mode; without this the next toggle would leave instead of
// enter.
afterEach(() => {
  if (libre.activa) alternarModoCamara()
})
afterAll(() => vi.unstubAllGlobals())

const dedo = (tipo: string, pointerId: number, clientX: number) =>
  ventana.dispatchEvent(
    Object.assign(new Event(tipo), { pointerId, clientX, clientY: 0, pointerType: 'touch' }),
  )

// 100 px by finger at 0.006 rad make 0.6, and a drag to the right lowers the yaw. The second entry
// starts at 0 again, and pointer 2 is accepted because no old drag is left.
test('a drag that is still held when he leaves has ended when he comes back', () => {
  alternarModoCamara()
  dedo('pointerdown', 1, 0)
  dedo('pointermove', 1, 100)
  expect(libre.yaw).toBeCloseTo(-0.6)
  alternarModoCamara()
  dedo('pointerup', 1, 100)
  alternarModoCamara()
  dedo('pointermove', 1, 200)
  expect(libre.yaw).toBeCloseTo(0)
  dedo('pointerdown', 2, 0)
  dedo('pointermove', 2, 100)
  expect(libre.yaw).toBeCloseTo(-0.6)
})

// `KeyX` was there before entering and stays; `Digit1` came meanwhile and is dropped on leaving.
test('an open menu leaves him the keys to fly with, and is there again afterwards', () => {
  const { inventario } = E
  if (!inventario) throw new Error('no inventory')
  inventario.menu = 1
  inventario.teclasPuestas.add('KeyX')
  alternarModoCamara()
  expect(inventario.abierto).toBe(false)
  inventario.teclasPuestas.add('Digit1')
  alternarModoCamara()
  expect([inventario.menu, ...inventario.teclasPuestas]).toEqual([1, 'KeyX'])
})
