import { expect, test } from 'vitest'
import { Gatillo } from './gatillo'
import { cajasHud, lugarGatillo } from './lugar'

const SEGURO = { t: 0, r: 0, b: 0, l: 0 }
const TAM = { w: 104, h: 48 }
/** A phone on its side, with the HUD in the corners. */
const HUD = cajasHud(
  {
    clave: '',
    kcss: 2,
    vida: [11, 10],
    radar: [342, 11],
    item: [14, 57],
    arma: [284, 10],
  },
  true,
)
const VENTANA = { w: 844, h: 390 }

test.each([
  // [left side, control below, notch, place]
  // The list of items opens down to the stick: beside it.
  [true, { x: 14, y: 240, w: 136, h: 136 }, SEGURO, { x: 160, y: 240 }],
  [false, { x: 660, y: 206, w: 170, h: 170 }, SEGURO, { x: 726, y: 134 }],
  // No room above it: beside the control, towards the middle.
  [true, { x: 14, y: 180, w: 196, h: 196 }, SEGURO, { x: 220, y: 180 }],
  // There the list of weapons would open over it: further in.
  [false, { x: 640, y: 150, w: 190, h: 226 }, SEGURO, { x: 458, y: 150 }],
  [false, { x: 616, y: 206, w: 170, h: 170 }, { ...SEGURO, r: 44 }, { x: 682, y: 134 }],
])('a menu trigger keeps clear of the HUD (%#)', (izquierda, debajo, seguro, lugar) => {
  expect(lugarGatillo(izquierda, TAM, debajo, HUD, VENTANA, seguro)).toEqual(lugar)
})

function inventario() {
  return {
    ...{ abierto: false, menu: -1, toque: 0, mascaraPad: 0 },
    botonVR(bit: number, abajo: boolean) {
      this.toque = abajo ? this.toque | bit : this.toque & ~bit
    },
  }
}

test('a tap leaves the menu open until the next tap; a long press ends with the finger', () => {
  const inv = inventario()
  const g = new Gatillo(0, 1)
  g.apretar(inv, 0)
  g.soltar(inv, 299)
  expect([inv.toque, g.fijo]).toEqual([1, true])
  g.apretar(inv, 1000)
  expect(inv.toque).toBe(1)
  g.soltar(inv, 1100)
  expect([inv.toque, g.fijo]).toEqual([0, false])
  g.apretar(inv, 2000)
  g.soltar(inv, 2300)
  expect([inv.toque, g.fijo]).toEqual([0, false])
  inv.mascaraPad = 1
  g.apretar(inv, 3000)
  g.soltar(inv, 3010)
  expect(inv.toque).toBe(0)
})

test('an open menu that was closed by other means, or never opened, is forgotten', () => {
  const inv = inventario()
  const g = new Gatillo(0, 1)
  const tocar = () => {
    g.apretar(inv, 0)
    g.soltar(inv, 10)
  }
  tocar()
  inv.abierto = true
  inv.menu = 0
  for (let i = 0; i < 100; i++) g.cuadro(inv)
  expect(g.fijo).toBe(true)
  inv.toque = 0
  g.cuadro(inv)
  expect(g.fijo).toBe(false)

  inv.abierto = false
  tocar()
  for (let i = 0; i < 15; i++) g.cuadro(inv)
  expect(inv.toque).toBe(1)
  g.cuadro(inv)
  expect([inv.toque, g.fijo]).toEqual([0, false])

  // The weapon menu has the screen: the items' trigger does nothing.
  Object.assign(inv, { abierto: true, menu: 1 })
  tocar()
  expect(inv.toque).toBe(0)
})
