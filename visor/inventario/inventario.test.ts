/*
 * Plays the inventory through its public methods and checks what the player may hold, what time
 * does to his things, how doors and guards answer, and how foreign data is taken in. Each case
 * builds a fresh inventory with `inventarioPrueba`, sets fields directly, lets ticks pass where
 * time matters and compares the outcome, often together with the list of sounds. Two things are
 * shared beyond one inventory and are put back after use: the global `fetch`, and the tables of
 * names and maxima.
 */
import { Group, Vector3 } from 'three'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { IT, PAD, WP } from '../comun/equipo'
import { FPS } from '../comun/unidades'
import { leerEquipo, MAXIMOS, NOMBRE_ARMA, NOMBRE_ITEM } from './datos'
import { inventarioPrueba } from './maqueta'
import { SE } from './tablas'

/**
 * One call of the clock is one tick, so this many ticks make a second.
 */
const SEGUNDO = FPS

describe('what he may hold', () => {
  // Columns: name, what is in hand, state, refused items, refused weapons. The ids must stand in
  // ascending order, because the lists are compared with a filter that runs through the arrays
  // from 0.
  it.each<[string, Partial<Record<'arma' | 'item', number>>, object, number[], number[]]>([
    ['a scope at his eye', { arma: WP.OSTRID }, {}, [IT.SCOPE, IT.BOX1, IT.BOX2, IT.BOX3, IT.CAMERA], []],
    ['binoculars at his eye', { item: IT.SCOPE }, {}, [], [WP.HARPOOL, WP.OSTRID]],
    ['in a duct', {}, { ducto: true }, [IT.BOX1, IT.BOX2, IT.BOX3], []],
    ['lying low', {}, { agachado: true }, [IT.BOX1, IT.BOX2, IT.BOX3], [WP.HARPOOL]],
    ['chaff in the air', {}, { chaff: true }, [], [WP.WENDREL]],
    [
      'steering a missile',
      {},
      { misilEnVuelo: true },
      [IT.SCOPE, IT.BOX1, IT.BOX2, IT.BOX3, IT.CAMERA],
      [WP.HARPOOL, WP.OSTRID],
    ],
    [
      'as the script says',
      {},
      { deshabilitados: 1 << IT.ROPE, deshabilitadas: 1 << WP.STUN },
      [IT.ROPE],
      [WP.STUN],
    ],
    ['without weapons', {}, { sinArmas: true }, [], [0, 1, 2, 3, 4, 5, 6, 7, 8, 9]],
  ])('%s', (_, enMano, estado, items, armas) => {
    const { inv } = inventarioPrueba()
    // Written straight into the fields: going through the equip methods could refuse the very
    // state a row wants to examine.
    Object.assign(inv, enMano, estado)
    expect([...inv.items.keys()].filter(id => inv.itemDeshabilitado(id))).toEqual(items)
    expect([...inv.armas.keys()].filter(id => inv.armaDeshabilitada(id))).toEqual(armas)
  })

  it('is only what he has', () => {
    const { inv } = inventarioPrueba()
    inv.armas[WP.STUN] = 0
    inv.items[IT.ROPE] = 0
    // The stun weapon is held with 0 rounds and goes into the hand; the chaff is at −1 and the
    // rope at 0, and both are refused.
    expect([inv.equiparArma(WP.STUN), inv.equiparArma(WP.CHAFF), inv.equiparItem(IT.ROPE)]).toEqual([
      true,
      false,
      false,
    ])
    // Putting away cannot be refused, as a negative id skips the checks.
    expect([inv.equiparArma(-1), inv.arma]).toEqual([true, -1])
  })
})

describe('maxima and entry state', () => {
  it('change only the rations with the difficulty', () => {
    const { inv } = inventarioPrueba({ nivelHistoria: 4 })
    const antes = { armas: [...inv.armasMax], vida: inv.vidaMax, resto: inv.itemsMax.slice(1) }
    // The setting alone changes no maximum; they are worked out again by the next call. Difficulty
    // 4 reads ration column 3.
    inv.dificultad = 4
    inv.aplicarMaximos(inv.nivelHistoria)
    expect(inv.itemsMax[0]).toBe(MAXIMOS[4]?.racion[3])
    expect({ armas: inv.armasMax, vida: inv.vidaMax, resto: inv.itemsMax.slice(1) }).toEqual(antes)
  })

  it('keeps what the record lacks, and its story level where the maxima are empty', () => {
    const { inv } = inventarioPrueba()
    // A value beyond the three entries of the record, to show that a short list leaves the rest
    // alone.
    inv.armas[WP.CHAFF] = 2
    inv.item = IT.ROPE
    inv.aplicarEstado({
      nivel_historia: 3,
      armas: [24, null, undefined],
      armas_max: Array(10).fill(0),
      items: [1],
      items_max: [99, 1, 7],
      vida_max: 300,
    })
    // Only the 24 was a number: null and undefined leave −1 in places 1 and 2, and the 2 set
    // before stays at place 8.
    expect(inv.armas).toEqual([24, -1, -1, -1, -1, -1, -1, -1, 2, -1])
    // Ten zeros count as no maxima at all, so those of level 3 remain.
    expect(inv.armasMax).toEqual(MAXIMOS[3]?.armas)
    // The record's 99 for rations gives way to column 1, normal difficulty; 1 and 7 are taken as
    // they come.
    expect(inv.itemsMax).toEqual([MAXIMOS[3]?.racion[1], 1, 7])
    expect([inv.vidaMax, inv.arma, inv.item, inv.lados[1].ultimo]).toEqual([300, WP.TERVIK, -1, WP.TERVIK])
    // The error outweighs the weapons beside it: the 24 is not replaced by 0.
    inv.aplicarEstado({ error: 'no script', armas: [0] })
    expect(inv.armas[0]).toBe(24)
  })

  it('gives everything but the bomb', () => {
    const { inv } = inventarioPrueba()
    inv.darTodo()
    expect(inv.armas.every((n, id) => n === (inv.armasMax[id] || 99))).toBe(true)
    expect([inv.tarjeta, inv.items[IT.TIMERBOMB], inv.items[IT.ROPE]]).toEqual([7, -1, 1])
  })
})

describe('rations and medicine', () => {
  // Columns: difficulty, life after eating one ration from zero, life after being saved by one.
  it.each([
    [0, 768, 768],
    [1, 384, 384],
    [2, 256, 256],
    [4, 256, 256],
  ])('on difficulty %i a ration gives %i, and %i to who would have died', (dificultad, cura, rescate) => {
    const { inv } = inventarioPrueba({ dificultad, nivelHistoria: 9 })
    inv.items[IT.RATION] = 2
    inv.setVida(0)
    expect([inv.usar(IT.RATION), Math.round(inv.getVida())]).toEqual([true, cura])
    inv.setVida(0)
    // A ration in the pocket saves nobody; it has to be in his hand.
    expect(inv.racionAuto()).toBe(false)
    inv.item = IT.RATION
    // This is the second of the two rations, so the count reaches 0 and the hand is emptied.
    expect([inv.racionAuto(), Math.round(inv.getVida()), inv.item, inv.usoRaciones]).toEqual([
      true,
      rescate,
      -1,
      2,
    ])
  })

  it('are refused when he is well or they are frozen', () => {
    const { inv, sonidos } = inventarioPrueba()
    Object.assign(inv.items, { [IT.RATION]: 1, [IT.SORVAL]: 1, [IT.MEDICINE]: 1, [IT.CALVEDIN]: 2 })
    // Two different refusals: the ration because his life is full, the rope because it is not
    // something to be used up.
    expect([inv.usar(IT.RATION), inv.usar(IT.ROPE)]).toEqual([false, false])
    inv.setVida(50)
    inv.congeladas = true
    inv.item = IT.RATION
    expect(inv.usar(IT.SORVAL)).toBe(false)
    inv.setVida(0)
    expect(inv.racionAuto()).toBe(false)
    inv.congeladas = false
    inv.resfriado = true
    expect([
      inv.usar(IT.SORVAL),
      inv.usar(IT.MEDICINE),
      inv.usar(IT.CALVEDIN),
      inv.usar(IT.CALVEDIN),
    ]).toEqual(Array(4).fill(true))
    // The 2400 are ticks, or 80 seconds of calm hands, after two doses. Life is 64 because the one
    // cure came at zero life.
    expect([inv.resfriado, inv.calvedin, inv.items[IT.SORVAL], inv.getVida()]).toEqual([false, 2400, 0, 64])
    // Four refusals leave only the first two sounds; the four successful uses leave one each.
    expect(sonidos).toEqual([SE.ZUMBADOR, SE.CONGELADA, SE.RECUPERA, SE.MEDICINA, SE.MEDICINA, SE.MEDICINA])
  })
})

describe('the clock', () => {
  it('freezes rations in the cold, and the hand thaws them there', () => {
    const { inv, ticks, sonidos } = inventarioPrueba()
    inv.items[IT.RATION] = 1
    inv.ambiente = -1000
    // Seven seconds at −1000 are not enough; the eighth brings the temperature to its floor of
    // −7200, and the rations freeze.
    ticks(7 * SEGUNDO)
    expect(inv.congeladas).toBe(false)
    ticks(SEGUNDO)
    expect([inv.congeladas, inv.racionTemp]).toEqual([true, -7200])
    inv.item = IT.RATION
    // The place is still as cold as before, so only the hand can be warming them. It takes 20
    // seconds in all, and of both changes only the thawing is heard.
    ticks(19 * SEGUNDO)
    expect(inv.congeladas).toBe(true)
    ticks(SEGUNDO)
    expect([inv.congeladas, sonidos]).toEqual([false, [SE.DESCONGELA]])
  })

  it('bends the key in heat and cold, and lets it come back slowly', () => {
    const { inv, ticks } = inventarioPrueba()
    inv.items[IT.TESKKEY] = 1
    // One second for each temperature, and the form after it. Heat needs three seconds at 4500 to
    // bend the key; one second at −9000 straightens it again. Later two such seconds in a row bend
    // it the other way, and one at 9000 undoes that.
    const formas = [4500, 4500, 4500, -9000, 0, -9000, -9000, 9000].map(grados => {
      inv.ambiente = grados
      ticks(SEGUNDO)
      return inv.teskEstado
    })
    expect(formas).toEqual([0, 0, 1, 0, 0, 0, 2, 0])
    inv.teskEstado = 2
    inv.teskTemp = -15
    inv.ambiente = 0
    ticks(SEGUNDO)
    // In a neutral place the temperature returns by 10 a second, from −15 to −5, and the key keeps
    // its cold form until the next second ends the way back.
    expect([inv.teskTemp, inv.teskEstado]).toEqual([-5, 2])
    ticks(SEGUNDO)
    expect(inv.teskEstado).toBe(0)
  })

  it('counts the bomb down, aloud only in his hand, and stops while it is out of use', () => {
    const alExplotarBomba = vi.fn()
    const { inv, ticks, sonidos } = inventarioPrueba({ alExplotarBomba })
    inv.agregar({ modo: 0, id: IT.TIMERBOMB, num: 4, msg: '', h: 0, caja: 8 })
    // This second passes with the bomb in his pocket: 4 becomes 3 without a sound. The next one,
    // in his hand, makes it 2 and is heard.
    ticks(SEGUNDO)
    inv.item = IT.TIMERBOMB
    ticks(SEGUNDO)
    expect([inv.bomba, inv.items[IT.TIMERBOMB], sonidos]).toEqual([2, 2, [SE.BOMBA_TIC]])
    inv.item = -1
    inv.deshabilitados = 1 << IT.TIMERBOMB
    // Five seconds would be more than the 2 left, so an unchanged count shows that the countdown
    // really stands.
    ticks(5 * SEGUNDO)
    expect(inv.bomba).toBe(2)
    inv.deshabilitados = 0
    inv.item = IT.TIMERBOMB
    // The last two seconds end at 0; the hand is emptied and the callback runs a single time.
    ticks(2 * SEGUNDO)
    expect([inv.bomba, inv.item]).toEqual([0, -1])
    expect(alExplotarBomba).toHaveBeenCalledOnce()
  })

  it('stands still in a menu and in a pause', () => {
    const { inv } = inventarioPrueba()
    inv.calvedin = 100
    // A paused tick still reads the pad and the menus but leaves out the clock.
    inv.tick(true)
    // The recorded button opens a menu within the same tick, before the clock would have its turn;
    // it stays open in the second tick.
    inv.padExterno = PAD.L2
    inv.tick()
    inv.tick()
    expect(inv.calvedin).toBe(100)
  })
})

describe('the box', () => {
  it('hides him; a guard wonders when it stands elsewhere, or turned', () => {
    const { inv } = inventarioPrueba()
    const g = { o: new Group() }
    const yo = new Vector3(1, 0, 0)
    // One look of the guard: first a tick with the player's feet at `yo`, then the question. The
    // order counts, since the answer depends on whether he has just moved.
    const mira = (rumbo: number, modo = 0) => {
      inv.cuadroItems([], yo)
      const { ver, sospecha, cerca } = inv.cajaVista(g, 2, yo, rumbo, modo)
      return [ver, sospecha, cerca]
    }
    inv.item = IT.BOX2
    // The guard stands at the origin. The player has just come from there to x = 1, so the box is
    // seen moving and does not hide him.
    expect(mira(0)).toEqual([2, false, false])
    // Standing still, the box first arouses suspicion, and the second look finds it merely close.
    // A turn from 0 to 1 starts the same pair again.
    expect([mira(0), mira(0), mira(1), mira(1)]).toEqual([
      [0, true, false],
      [0, false, true],
      [0, true, false],
      [0, false, true],
    ])
    expect(mira(1, 1)).toEqual([2, false, false])
    yo.x = 2
    // The step to x = 2 gives him away for one look; the next finds the box in a new place.
    expect([mira(1), mira(1)]).toEqual([
      [2, false, false],
      [0, true, false],
    ])
    // A repeated look again, but at distance 2 rather than 1, so it is no longer close.
    expect(mira(1)).toEqual([0, false, false])
    // Another man in his place sees it for the first time.
    inv.olvidarCaja(g)
    expect(mira(1)).toEqual([0, true, false])
    inv.agachado = true
    // Crouching takes him out of the box although it is still the item in hand.
    expect(mira(1)).toEqual([2, false, false])
  })
})

describe('doors', () => {
  afterEach(() => vi.unstubAllGlobals())

  // Columns: name, door, card level, card in hand, player or guard, then whether it opens, buzzes
  // or calls the script. A high enough card left in the pocket does nothing, not even buzz; a
  // guard passes on the player's card without it being in hand.
  it.each([
    ['free', {}, 0, false, true, [true, false, false]],
    ['only by script', { nivel: null }, 7, true, true, [false, false, true]],
    ['the card in his pocket', { nivel: 3 }, 5, false, true, [false, false, false]],
    ['the card in his hand', { nivel: 3 }, 3, true, true, [true, false, false]],
    ['a card that is not enough', { nivel: 3 }, 2, true, true, [false, true, false]],
    ['a guard, by the player’s card', { nivel: 3 }, 3, false, false, [true, false, false]],
    ['never a guard', { nivel: 3, solo_orvek: true }, 7, true, false, [false, false, false]],
  ])('%s', (_, puerta, tarjeta, enMano, esOrvek, [abre, zumbador, evento]) => {
    const { inv } = inventarioPrueba()
    inv.items[IT.CARD] = tarjeta
    if (enMano) inv.item = IT.CARD
    inv.puertas.set(7, { nombre: 7, ...puerta })
    // The same door is asked for by name and as an object, and both ways must agree.
    expect(inv.puedeAbrir(7, esOrvek)).toEqual({ abre, zumbador, evento })
    expect(inv.puedeAbrir({ nombre: 7, ...puerta }, esOrvek)).toEqual({ abre, zumbador, evento })
  })

  /** Answers arrive when the test says so. */
  function red() {
    // Holds for each address the function that settles its request, so a case decides the order of
    // arrival. Called without data it gives a 404; called before the request was made it does
    // nothing.
    const llegan = new Map<string, (datos: unknown) => void>()
    vi.stubGlobal('fetch', (url: string) => {
      return new Promise(listo =>
        llegan.set(url, datos =>
          listo({
            ok: datos !== undefined,
            status: datos === undefined ? 404 : 200,
            json: async () => datos,
          }),
        ),
      )
    })
    return (id: string, datos?: unknown) => llegan.get(`assets/niveles/${id}/puertas.json`)?.(datos)
  }

  it('drops the answer of a stage that was left', async () => {
    const { inv } = inventarioPrueba()
    const llega = red()
    const vieja = inv.cargarPuertas('salina')
    const nueva = inv.cargarPuertas('bombas')
    // The newer request is settled first, and the older one arrives when its stage has been left.
    // That late answer must give null and touch neither doors nor ammunition.
    llega('bombas', { puertas: [{ nombre: 2, nivel: 1 }], estado_entrada: { armas: [30] } })
    await nueva
    llega('salina', { puertas: [{ nombre: 1, nivel: null }], estado_entrada: { armas: [1] } })
    expect(await vieja).toBeNull()
    expect([[...inv.puertas.keys()], inv.armas[0]]).toEqual([[2], 30])
  })

  it('opens everything where the file is missing or broken', async () => {
    const { inv } = inventarioPrueba()
    const llega = red()
    for (const datos of [undefined, 'text', { puertas: [{ nivel: 3 }, 5], estado_entrada: 7 }]) {
      // Set anew in each round, so the door can only open if the failed load has cleared the old
      // entry.
      inv.puertas.set(1, { nombre: 1, nivel: 3 })
      const carga = inv.cargarPuertas('salina')
      llega('salina', datos)
      await carga
      expect(inv.puedeAbrir(1).abre).toBe(true)
    }
    // Nobody answers for this id: the case would hang if the load waited for a file.
    expect(await inv.cargarPuertas('vr_01')).toBeNull()
  })
})

it('the mine detector shows armed mines up to the normal difficulty', () => {
  const { inv } = inventarioPrueba()
  const mina = (disparada: boolean) => ({ pos: new Vector3(), rot: 1, disparada })
  // One armed and one already set off; only the first may appear.
  const minas = [mina(false), mina(true)]
  expect(inv.minasRadar(minas)).toHaveLength(0)
  inv.item = IT.MINED
  expect(inv.minasRadar(minas)).toMatchObject([{ r: 1, dis: 2 }])
  // One step above normal, and the detector in his hand shows nothing.
  inv.dificultad = 3
  expect(inv.minasRadar(minas)).toHaveLength(0)
})

it('a pack brings its own names and maxima, and what is broken there changes nothing', () => {
  // Deep copies, because `leerEquipo` writes into these shared tables and the old state must
  // survive for comparing and restoring.
  const antes = structuredClone({ armas: NOMBRE_ARMA, items: NOMBRE_ITEM, maximos: MAXIMOS })
  leerEquipo({ armas: ['slingshot!'], items: 5, maximos: [null, { vida: 100, armas: [7, 'x', -3] }] })
  // The name is put in capitals and cut to eight letters. The next weapon has no entry and keeps
  // its own.
  expect([NOMBRE_ARMA[0], NOMBRE_ARMA[1]]).toEqual(['SLINGSHO', antes.armas[1]])
  // Of the three maxima only the 7 is valid; the letter and the negative number leave the old
  // values in places 1 and 2.
  expect(MAXIMOS[1]).toEqual({
    ...antes.maximos[1],
    vida: 100,
    armas: [7, ...(antes.maximos[1]?.armas.slice(1) ?? [])],
  })
  // Later cases would otherwise see the altered names; the check after it proves that nothing is
  // left of them.
  leerEquipo(antes)
  expect({ armas: NOMBRE_ARMA, items: NOMBRE_ITEM, maximos: MAXIMOS }).toEqual(antes)
})
