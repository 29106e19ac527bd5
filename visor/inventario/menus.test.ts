/*
 * Drives an inventory without a page tick by tick and compares what it holds afterwards: open
 * menu, zoom, cells, items in hand, sounds. Most cases write counts and flags straight into the
 * inventory, then let the harness hold a pad word for a number of ticks. The cases about the pad
 * word set `padExterno` to null first, so that presses given through `botonVR` count instead.
 * Ticks run only when asked for, so each expected number belongs to an exact tick.
 */
import { describe, expect, it } from 'vitest'
import { IT, PAD, WP } from '../comun/equipo'
import { inventarioPrueba } from './maqueta'
import { SE } from './tablas'

const { L1, L2, R1, R2, DER, IZQ, ARRIBA, ABAJO, CIR } = PAD

/** Items by id; all weapons that are named. */
function montar(items: Partial<Record<keyof typeof IT, number>> = {}, armas: number[] = []) {
  const m = inventarioPrueba()
  for (const [k, n] of Object.entries(items)) m.inv.items[IT[k as keyof typeof IT]] = n
  for (const id of armas) m.inv.armas[id] = 5
  return m
}
const ids = (lista: { id: number }[] | null) => lista?.map(c => c.id)

describe('a menu', () => {
  it('opens in four ticks, closes in four, and equips what stands in the corner', () => {
    const { inv, ticks, sonidos } = montar({ CIGS: 1, SCOPE: 1 })
    ticks(1, L2)
    // The first tick only opens: zoom is still 0. Each further one adds 64, so it is 192 after
    // four and 256 after five, when `estado` goes from 2 to 1. That is why other cases hold the
    // button for five ticks before they turn a cell.
    expect([inv.menu, inv.zoom, inv.lados[0].estado]).toEqual([0, 0, 2])
    ticks(3, L2)
    expect([inv.zoom, inv.lados[0].estado]).toEqual([192, 2])
    ticks(1, L2)
    expect([inv.zoom, inv.lados[0].estado]).toEqual([256, 1])
    // The ring holds: empty, cigarettes, binoculars. Left brings the next one.
    ticks(6, L2 | IZQ)
    expect(sonidos).toEqual([SE.ABRIR, SE.ELEGIR])
    // Letting go takes 64 off per tick, 256 to 64 in three. The item changes only on the fourth,
    // when the menu is gone.
    ticks(3)
    expect([inv.menu, inv.item, inv.zoom]).toEqual([0, -1, 64])
    ticks(1)
    expect([inv.menu, inv.item, inv.lados[0].parpadeo]).toEqual([-1, IT.CIGS, 10])
    expect(sonidos.at(-1)).toBe(SE.EQUIPAR)
  })

  it('closes from where it was when the button is let go early', () => {
    const { inv, ticks } = montar({ CIGS: 1 })
    inv.equiparItem(IT.CIGS)
    ticks(1)
    ticks(3, L2)
    // Three ticks reach 0, 64, 128; closing goes down from there, so two ticks are enough instead
    // of four.
    expect(inv.zoom).toBe(128)
    ticks(2)
    expect([inv.menu, inv.item]).toEqual([-1, IT.CIGS])
  })

  it('is the items menu when both buttons are held', () => {
    const { inv, ticks } = montar()
    ticks(1, L2 | R2)
    expect(inv.menu).toBe(0)
  })

  it('offers only the empty slot when his equipment was taken away', () => {
    const { inv, ticks } = montar({ CIGS: 1, RATION: 2 })
    inv.equiparItem(IT.CIGS)
    inv.equipoApagado = true
    ticks(1)
    ticks(1, L1)
    // The quick button changes nothing here; the item leaves his hand only when the menu closes on
    // the empty slot.
    expect(inv.item).toBe(IT.CIGS)
    ticks(1, L2)
    expect(ids(inv.lados[0].lista)).toEqual([-1])
    ticks(9)
    expect(inv.item).toBe(-1)
  })

  it('turns a cell in six ticks, again after fifteen, then every four', () => {
    const { inv, ticks } = montar({ CIGS: 1, SCOPE: 1, BOX1: 1, NVG: 1, GASMASK: 1, RATION: 1, CARD: 1 })
    ticks(5, L2)
    const pasos: number[] = []
    let antes = inv.lados[0].sel
    for (let t = 0; t < 24; t++) {
      ticks(1, L2 | ARRIBA)
      if (inv.lados[0].sel !== antes) pasos.push(t)
      antes = inv.lados[0].sel
    }
    // `sel` changes on the tick that starts a step, not when the cell arrives, so these are the
    // starts: at once, after 15, then 4 apart.
    expect(pasos).toEqual([0, 15, 19, 23])
  })

  it('goes on at once when a direction is pressed during a step and held', () => {
    const { inv, ticks } = montar({ CIGS: 1, SCOPE: 1, BOX1: 1, NVG: 1 })
    ticks(5, L2)
    const [lado] = inv.lados
    ticks(1, L2 | ABAJO)
    const primera = lado.sel
    ticks(2, L2)
    ticks(3, L2 | ABAJO)
    expect(lado.sel).toBe(primera)
    // This is the seventh tick since the first press, the one on which a step ends. The second
    // step starts here without the wait of fifteen ticks.
    ticks(1, L2 | ABAJO)
    expect(lado.sel).not.toBe(primera)
  })

  it('carries cells that leave one arm over to the other', () => {
    const { inv, ticks } = montar({ CIGS: 1, SCOPE: 1, BOX1: 1 })
    ticks(5, L2)
    const [lado] = inv.lados
    const lugares = () => lado.lista?.map(c => c.pos)
    // `max` and `min` lie half a cell beyond the outermost cells: 512 + 128 and −256 − 128.
    // Together they span 4 × 256, one place per cell.
    expect([lugares(), lado.max, lado.min]).toEqual([[0, 256, 512, -256], 640, -384])
    // A step is 42 of 256; the furthest cell comes round after four of them.
    ticks(4, L2 | DER)
    expect(lugares()).toEqual([126, 382, 638, -130])
    ticks(1, L2 | DER)
    // 638 + 42 = 680 is past `max` 640, so the whole ring of 1024 is taken off: −344. The first
    // tick of a step moves nothing, hence 168 = 4 × 42 after five.
    expect(lugares()).toEqual([168, 424, -344, -88])
    ticks(2, L2 | DER)
    expect(lugares()).toEqual([256, 512, -256, 0])
  })
})

describe('what a menu lists', () => {
  it.each([
    [
      'the empty slot before the last used item, the card beside it',
      { CIGS: 1, RATION: 2, CARD: 3, ROPE: 1 },
      -1,
      [-1, 17, 0, 13, 21],
    ],
    [
      'the card after the item in hand',
      { CIGS: 1, RATION: 2, CARD: 3, ROPE: 1 },
      IT.RATION,
      [0, -1, 13, 17, 21],
    ],
    ['the card also where nothing follows', { CIGS: 1, CARD: 3, ROPE: 0 }, IT.ROPE, [0, -1, 17]],
    ['no item that is used up', { CIGS: 1, RATION: 0 }, -1, [-1, 0]],
  ])('%s', (_, items, enMano, esperada) => {
    const { inv } = montar(items)
    // Has to be set before the list is built, for the empty slot goes just before the item in
    // hand: −1 before 13 with the ration. The rope with count 0 is left out, yet the slot still
    // stands in its place.
    inv.item = enMano
    expect(ids(inv.armarLista(0))).toEqual(esperada)
  })

  it('shows empty weapons', () => {
    const { inv } = montar({}, [WP.TERVIK, WP.STUN])
    inv.armas[WP.STUN] = 0
    inv.arma = WP.STUN
    expect(ids(inv.armarLista(1))).toEqual([0, -1, 7])
  })
})

it('a long list leaves LIFE free, a short one has its full step', () => {
  const alto = (n: number) => {
    const { inv, ticks } = montar()
    inv.items.fill(1, 0, n)
    ticks(5, L2)
    const L = inv.lados[0]
    // The smallest y is the topmost cell. Cells beyond the fourth place are filtered out because
    // `posPanel` answers for them too, although the menu doesn't show them.
    return Math.min(...(L.lista ?? []).filter(c => c.pos >= -4 * 256).map(c => inv.posPanel(L, c.pos).y))
  }
  // Seven cells: three above the box at 184. LIFE ends at 40.
  expect([alto(6), alto(9)]).toEqual([184 - 3 * 40, 40])
})

describe('the quick buttons', () => {
  it('put the thing away and take it up again', () => {
    const { inv, ticks, sonidos } = montar({ CIGS: 1 }, [WP.TERVIK])
    inv.equiparItem(IT.CIGS)
    inv.equiparArma(WP.TERVIK)
    ticks(1)
    // The zeros release the button, so that each L1 or R1 is a new press. Four presses give the
    // four sounds below; equipping by call gives none.
    const vistos = [L1, 0, L1, 0, R1, 0, R1].map(bits => {
      ticks(1, bits)
      return [inv.item, inv.arma]
    })
    expect(vistos).toEqual([
      [-1, 0],
      [-1, 0],
      [0, 0],
      [0, 0],
      [0, -1],
      [0, -1],
      [0, 0],
    ])
    expect(sonidos).toEqual([SE.EQUIPAR, SE.EQUIPAR, SE.EQUIPAR, SE.EQUIPAR])
  })

  it('say nothing when there is nothing to take, and are of no use until he has held something', () => {
    const { inv, ticks, sonidos } = montar({ RATION: 1 })
    expect(inv.puedeAlternar(0)).toBe(false)
    inv.equiparItem(IT.RATION)
    ticks(1)
    ticks(1, L1)
    expect(inv.puedeAlternar(0)).toBe(true)
    inv.items[IT.RATION] = 0
    expect(inv.puedeAlternar(0)).toBe(false)
    // Drops the sound of the first press, so that an empty list proves the second one silent.
    sonidos.length = 0
    ticks(1)
    ticks(1, L1)
    expect([inv.item, sonidos]).toEqual([-1, []])
  })

  it('bring a weapon back that could not be chosen, but no item', () => {
    const { inv, ticks } = montar({ SCOPE: 1 }, [WP.WENDREL])
    const elegir = (k: 0 | 1, id: number) => {
      inv.abrir(k)
      const L = inv.lados[k]
      L.sel = L.lista?.findIndex(c => c.id === id) ?? -1
      // With zoom at 0 there is no closing movement to wait for. The twenty ticks that follow
      // outlast the 19 of a blinking box.
      inv.zoom = 0
      inv.cerrarLado(L)
      ticks(20)
    }
    inv.chaff = true
    elegir(1, WP.WENDREL)
    expect(inv.arma).toBe(-1)
    inv.chaff = false
    ticks(1, R1)
    // The refused weapon was remembered as the one to take up next; the refused item below is not.
    expect(inv.arma).toBe(WP.WENDREL)
    inv.misilEnVuelo = true
    elegir(0, IT.SCOPE)
    inv.misilEnVuelo = false
    ticks(1, L1)
    expect(inv.item).toBe(-1)
  })
})

describe('a thing that became unusable', () => {
  it('is taken out of his hand: the box blinks for 19 ticks with five beeps', () => {
    const { inv, ticks, sonidos } = montar({ SCOPE: 1 })
    inv.equiparItem(IT.SCOPE)
    ticks(1)
    inv.misilEnVuelo = true
    ticks(1)
    // His hand is empty at once, but the box goes on showing the scope while it blinks. Only the
    // tick after the blinking clears it and keeps the scope as `previo`.
    expect([inv.item, inv.lados[0].parpadeo, inv.lados[0].actual.id]).toEqual([-1, 19, IT.SCOPE])
    ticks(19)
    expect([inv.lados[0].parpadeo, sonidos]).toEqual([0, Array(5).fill(SE.CURSOR)])
    ticks(1)
    expect([inv.lados[0].actual.id, inv.lados[0].previo]).toEqual([-1, IT.SCOPE])
  })
})

it('uses the chosen item while the menu is open, and the cell shows what is left', () => {
  const { inv, ticks } = montar({ RATION: 2 })
  inv.setVida(10)
  inv.equiparItem(IT.RATION)
  ticks(1)
  ticks(5, L2)
  ticks(1, L2 | CIR)
  const [lado] = inv.lados
  expect([inv.items[IT.RATION], lado.lista?.[lado.sel]?.num, inv.getVida()]).toEqual([1, 1, 256])
  // Releases the button, so that the next CIR is a new press. Life is already 256 by then, and no
  // second ration is used up.
  ticks(1, L2)
  ticks(1, L2 | CIR)
  expect(inv.items[IT.RATION]).toBe(1)
})

describe('the pad word', () => {
  it('holds a press that is shorter than a tick for one look', () => {
    const { inv } = montar({ CIGS: 1 })
    inv.padExterno = null
    inv.botonVR(PAD.L2, true)
    inv.botonVR(PAD.L2, false)
    inv.tick()
    // The press was over before any tick ran, and is still seen by the first one; that look uses
    // up `toque`, so the second tick sees nothing.
    expect([inv.menu, inv.pad.status, inv.toque]).toEqual([0, PAD.L2, 0])
    inv.tick()
    expect(inv.pad.status).toBe(0)
  })

  it('keeps it for whoever looks once a frame, however many ticks that has', () => {
    const { inv } = montar()
    inv.padExterno = null
    // The mask doesn't touch `padCuadro`: R2 is masked here and still expected there.
    inv.mascaraPad = PAD.R2
    inv.botonVR(PAD.R2, true)
    inv.botonVR(PAD.R2, false)
    const visto = [0.1, 0.001, 0.1].map(dt => {
      inv.update(dt)
      return inv.padCuadro
    })
    // The short second frame still shows the press; the next long one clears it.
    expect(visto).toEqual([PAD.R2, PAD.R2, 0])
  })

  it('is a recorded pad while one plays, and never shows masked buttons', () => {
    const { inv, ticks } = montar({ CIGS: 1 })
    inv.mascaraPad = PAD.L1 | PAD.R1
    inv.botonVR(PAD.R2, true)
    ticks(1, PAD.L1)
    // The recorded word replaces the finger on R2, so no menu opens. The mask takes L1 out of
    // `status`, while `padCrudo` keeps it.
    expect([inv.menu, inv.pad.status, inv.padCrudo]).toEqual([-1, 0, PAD.L1])
  })

  it('forgets a finger whose menu was closed by another screen', () => {
    const { inv } = montar({ CIGS: 1 })
    const pasar = (n: number) => {
      for (let i = 0; i < n; i++) inv.tick()
    }
    inv.padExterno = null
    inv.botonVR(PAD.L2, true)
    pasar(6)
    expect(inv.menu).toBe(0)
    // Masking all sixteen bits closes the menu. The finger is never lifted, yet taking the mask
    // away mustn't open it again.
    inv.mascaraPad = 0xffff
    pasar(6)
    inv.mascaraPad = 0
    pasar(6)
    expect(inv.menu).toBe(-1)
  })
})

it('never runs more than eight ticks in a frame', () => {
  const { inv } = inventarioPrueba()
  inv.update(1)
  // Ticks count from 0, so 7 means eight have run; the rest of the long second is dropped.
  expect(inv.cuadro).toBe(7)
  for (let i = 0; i < 60; i++) inv.update(1 / 60)
  // Sixty frames make one second and must bring at least 30 more ticks: 7 + 30 = 37.
  expect(inv.cuadro).toBeGreaterThanOrEqual(37)
})
