/*
 * Drives a test inventory through the pickup rules: what a thing is, what adding it answers, who
 * can reach it, how a refusal runs its course, and what becomes of the things guards drop. Most
 * cases place a thing, let ticks pass through `pasos`, and then read counts, signs, sounds and the
 * thing's position. Counters inside the inventory carry over from one `pasos` to the next within a
 * case, so the step numbers add up and can't be changed singly.
 */
import { Group, Vector3 } from 'three'
import { describe, expect, it, vi } from 'vitest'
import { IT, WP } from '../comun/equipo'
import { cosa, inventarioPrueba } from './maqueta'
import { CLASE, EQUIPO, SE } from './tablas'
import type { EntradaItem, OpcionesInventario } from './tipos'

const PIES = new Vector3(0, 0, 0)
/**
 * Beyond the pickup box (0.5 m) and beyond the range of names (2 m) for a thing near the origin.
 */
const LEJOS = new Vector3(5, 0, 0)

function montar(o: OpcionesInventario = {}) {
  const m = inventarioPrueba(o)
  /** Steps of the rules and of the inventory together. */
  const pasos = (n: number, lista: EntradaItem[], pies = PIES) => {
    for (let i = 0; i < n; i++) {
      m.inv.tick()
      m.inv.cuadroItems(lista, pies)
    }
  }
  // Signs that have run out may still be in the map, so only those whose last tick has not passed
  // count as shown.
  const carteles = () => [...m.inv.fijos.values()].filter(c => c.hasta >= m.inv.cuadro).map(c => c.msg)
  return { ...m, pasos, carteles }
}

describe('what a thing is', () => {
  // Two rows share it and differ only in difficulty: 1 gives the ammunition, 0 gives null.
  const BALAS = { b: CLASE.municion, i: WP.BRANNOC, n: 25 }
  it.each([
    [
      'by its options',
      'BULLETS',
      { b: CLASE.municion, i: WP.TERVIK, n: 8, h: 200 },
      2,
      { modo: 2, id: WP.TERVIK, num: 8, h: 200, msg: 'BULLETS' },
    ],
    ['a weapon without a name', '', { i: WP.STUN, n: 3 }, 2, { modo: 1, id: WP.STUN, num: 3, msg: 'STUN' }],
    ['by its name alone', 'Tervik bullets', {}, 2, { modo: 2, id: WP.TERVIK, num: 12 }],
    ['a count in the name', ' CHAFF * 6', {}, 2, { modo: 1, id: WP.CHAFF, num: 6 }],
    ['the suppressor, not the pistol', 'TERVIK SILENCER', {}, 2, { modo: 0, id: IT.SUPPR, num: 1 }],
    ['nothing that anybody knows', 'A SHOE', {}, 2, null],
    ['a ration', 'RATION', { b: CLASE.racion, i: IT.RATION }, 3, { modo: 0, id: IT.RATION }],
    ['no ration on extreme', 'RATION', { b: CLASE.racion, i: IT.RATION }, 4, null],
    ['ammunition of the rifle', 'B', BALAS, 1, { modo: 2, id: WP.BRANNOC }],
    ['but not on very easy', 'B', BALAS, 0, null],
    ['an id beyond all items', 'X', { b: 1, i: 24 }, 2, null],
    ['a negative id', 'X', { b: 0, i: -1 }, 2, null],
  ])('%s', (_, nombre, opts, dificultad, esperado) => {
    const t = inventarioPrueba({ dificultad }).inv.tipoItem(cosa(nombre, opts))
    if (esperado) expect(t).toMatchObject(esperado)
    else expect(t).toBeNull()
  })
})

describe('adding', () => {
  it('fills up to the maximum, and keeps a weapon that can hold nothing yet', () => {
    const { inv } = montar()
    inv.armasMax[WP.TERVIK] = 20
    inv.armasMax[WP.OSTRID] = 0
    inv.itemsMax[0] = 2
    const dar = (nombre: string, opts: Record<string, number>) => {
      const t = inv.tipoItem(cosa(nombre, opts))
      return t && inv.agregar(t)
    }
    const balas = () => dar('B', { b: CLASE.municion, i: WP.TERVIK, n: 12 })
    // 2 is ammunition without its weapon, 1 is taken, 0 is no room. After the weapon brings 12,
    // the next 12 still count as taken though only 8 fit under 20; the last find it full.
    expect([balas(), dar('T', { i: WP.TERVIK, n: 12 }), balas(), balas()]).toEqual([2, 1, 1, 0])
    // The answer is 0, yet the count is 0 too and not −1: he holds the weapon, empty.
    expect([dar('O', { i: WP.OSTRID, n: 5 }), inv.armas[WP.OSTRID]]).toEqual([0, 0])
    const racion = () => dar('R', { b: CLASE.racion, i: IT.RATION, n: 3 })
    expect([racion(), racion(), inv.items[IT.RATION]]).toEqual([1, 0, 2])
    dar('C', { b: 1, i: IT.CARD, n: 5 })
    dar('C', { b: 1, i: IT.CARD, n: 2 })
    // The later card counts, even with a lower level than the one before.
    expect(inv.tarjeta).toBe(2)
    inv.equipoApagado = true
    expect([dar('E', { b: 1, i: EQUIPO }), inv.equipoApagado]).toEqual([1, false])
    dar('T', { b: 8, i: IT.TIMERBOMB, n: 40 })
    expect(inv.bomba).toBe(40)
  })
})

describe('where he stands', () => {
  it('takes a thing once, runs what the script ties to it, and says its name', () => {
    const { inv, sonidos, pasos } = montar()
    const alTomar = vi.fn()
    const r = { ...cosa('RATION', { b: CLASE.racion, i: IT.RATION }), alTomar }
    pasos(1, [r], LEJOS)
    expect(r.obj.visible).toBe(true)
    // The first of the three steps takes it; the others pass over it because it is no longer
    // visible, hence one sound and one call.
    pasos(3, [r])
    expect([r.obj.visible, inv.items[IT.RATION], sonidos]).toEqual([false, 1, [SE.TOMAR]])
    expect(alTomar).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ id: IT.RATION }))
    expect(inv.textos.map(t => t.msg)).toEqual(['RATION'])
    pasos(90, [r], LEJOS)
    expect(inv.textos).toEqual([])
  })

  // The sides are inclusive at 0.5 m. The upper limit lies near 1.65 m in posture 0 and between
  // 0.65 and 0.7 m in posture 2, as the box moves with his height.
  it.each([
    [0.5, 0.65, 0, true],
    [0.51, 0.65, 0, false],
    [0, 1.64, 0, true],
    [0, 1.66, 0, false],
    [0, 0.65, 2, true],
    [0, 0.7, 2, false],
  ])('reaches %s m aside and %s m up in posture %i: %s', (x, y, postura, si) => {
    const { inv, pasos } = montar({ postura: () => postura })
    pasos(1, [cosa('ROPE', { b: 1, i: IT.ROPE }, [x, y, 0])])
    expect(inv.items[IT.ROPE] > 0).toBe(si)
  })

  it('refuses what he can not carry: it shakes, says why, and is taken as soon as there is room', () => {
    const { inv, sonidos, pasos, carteles } = montar()
    inv.armas[WP.TERVIK] = inv.armasMax[WP.TERVIK] = 12
    const balas = cosa('BULLETS', { b: CLASE.municion, i: WP.TERVIK, n: 5 }, [0.2, 0, 0])
    // Two steps are needed: the first only notes the refusal and sounds, the second shakes the
    // thing by 0.08 m and shows its name.
    pasos(2, [balas])
    expect([sonidos, carteles()]).toEqual([[SE.LLENO], ['BULLETS']])
    expect(Math.abs(balas.obj.position.x - 0.2)).toBeCloseTo(0.08)
    // The last of these runs with the counter at 45, the first value at which the reason replaces
    // the name.
    pasos(45, [balas])
    expect(carteles()).toEqual(['FULL'])
    // Past 90 the counter goes back to 50, not 0, so neither the name nor the sound returns while
    // he stays.
    pasos(200, [balas])
    expect([sonidos, carteles()]).toEqual([[SE.LLENO], ['FULL']])
    inv.armas[WP.TERVIK]--
    pasos(1, [balas])
    // Five rounds fill the one free place and stop at 12; taking it also undoes the shake, so x is
    // exactly 0.2 again.
    expect([inv.armas[WP.TERVIK], balas.obj.visible, balas.obj.position.x]).toEqual([12, false, 0.2])
  })

  it('forgets a refusal when he has gone', () => {
    const { pasos, carteles } = montar()
    const balas = cosa('BULLETS', { b: CLASE.municion, i: WP.TERVIK }, [0.2, 0, 0])
    pasos(50, [balas])
    expect(carteles()).toEqual(['GET WEAPON FIRST'])
    // The counter stands at 49, so the refusal goes on for 42 steps after he left and is dropped
    // in the 43rd; by the 45th its last sign has run out too.
    pasos(45, [balas], LEJOS)
    expect([carteles(), balas.obj.position.x]).toEqual([[], 0.2])
  })

  it('hides what is nothing to pick up, and leaves alone what the script has not placed', () => {
    const { inv, pasos } = montar()
    const zapato = cosa('A SHOE')
    const soga = cosa('ROPE', { b: 1, i: IT.ROPE })
    soga.obj.visible = false
    pasos(2, [zapato, soga])
    expect([zapato.obj.visible, inv.items[IT.ROPE]]).toEqual([false, -1])
  })

  it('blinks the name of what lies near to who sees through his own eyes', () => {
    const { inv, pasos } = montar({ primeraPersona: () => true })
    const soga = cosa('ROPE', { b: 1, i: IT.ROPE }, [1.5, 0, 0])
    let vistos = 0
    for (let i = 0; i < 60; i++) {
      pasos(1, [soga])
      // A sign renewed in this very step ends two ticks ahead; one left from an earlier step ends
      // sooner and is not counted.
      if (inv.fijos.get(soga)?.hasta === inv.cuadro + 2) vistos++
    }
    // Of the counts 1 to 60, those from 21 to 59 show the name; 60 wraps to 0 and is hidden.
    expect(vistos).toBe(39)
  })
})

describe('what a guard drops', () => {
  // Without `h`, or with 0 first, the loot is drawn at random, so each row gives a number of its
  // own.
  const guardia = (h?: number[]) => ({ o: new Group(), opts: h ? { h } : {} })

  it.each([
    ['nothing in an alert', [2], 1, null],
    ['nothing', [1], 0, null],
    ['a ration', [2], 0, { id: IT.RATION, num: 1 }],
    ['pistol ammunition', [3, 7], 0, { id: WP.TERVIK, num: 7, msg: 'TERVIK/BULLET' }],
    ['a ration for who lacks the rifle', [4], 0, { id: IT.RATION, modo: 0 }],
  ])('%s', (_, h, modo, esperado) => {
    const { inv } = montar()
    // Zero means held but empty, which is enough for its ammunition to drop; below zero it would
    // turn into a ration.
    inv.armas[WP.TERVIK] = 0
    const s = inv.soltarDeGuardia(guardia(h), modo)
    if (esperado) expect(s?.tipo).toMatchObject(esperado)
    else expect(s).toBeNull()
  })

  it('falls, comes to rest, blinks and is gone', () => {
    const { inv, sonidos, pasos } = montar()
    const s = inv.soltarItem({ b: CLASE.racion, id: IT.RATION }, new Vector3(0, 0.5, 0))
    if (!s) throw new Error('nothing dropped')
    pasos(1, [], LEJOS)
    expect([sonidos, s.obj.position.y]).toEqual([[SE.APARECE], 0.66])
    pasos(40, [], LEJOS)
    expect([s.suelto.estado, s.obj.position.y]).toEqual([0, 0])
    // 1 + 40 + 408 steps leave 1 of the 450 ticks of life, so it is still listed; the next step
    // removes it.
    pasos(408, [], LEJOS)
    expect(inv.sueltos).toHaveLength(1)
    pasos(1, [], LEJOS)
    expect([inv.sueltos, s.obj.parent]).toEqual([[], null])
  })

  it('can be taken when it lies, and does not stay for the next stage', () => {
    const { inv, pasos } = montar()
    const racion = { b: CLASE.racion, id: IT.RATION }
    inv.soltarItem(racion, new Vector3(0, 0.5, 0))
    // He stands right under it, but nothing can be taken while it is still falling.
    pasos(5, [])
    expect(inv.items[IT.RATION]).toBe(-1)
    pasos(40, [])
    expect([inv.items[IT.RATION], inv.sueltos]).toEqual([1, []])
    const otra = inv.soltarItem(racion, LEJOS)
    inv.conectarJuego(null)
    expect([inv.sueltos, otra?.obj.parent]).toEqual([[], null])
  })
})
