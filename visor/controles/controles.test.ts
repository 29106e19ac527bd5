/*
 * Exercises the controls through their index module, checking what a page would see: stored
 * settings, keys, prompts, logical pads, headset mapping and vibration. `almacen` stands behind
 * `localStorage` and `crudos` behind `getGamepads`; both are emptied before each test. `cargar`
 * then evaluates the modules anew, so whatever a test wants read at load has to be stored or
 * stubbed before that call. Two loads within one test share the same storage, which is how
 * persistence is checked.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { almacenFalso } from '../comun/almacen_falso'
import type { Mando } from '.'

const almacen = new Map<string, string>()
/**
 * The stubbed `getGamepads` reads this variable at each call, so a test can plug in, press or
 * release by assigning a new list, without another load.
 */
let crudos: (Mando | null)[] = []

/** Loads the component anew, as a page would, over what storage holds. */
async function cargar(guardado: Record<string, unknown> = {}) {
  // Strings go in raw so that a test can store broken JSON; other values are serialized as the
  // page would do it.
  for (const [k, v] of Object.entries(guardado)) {
    almacen.set(k, typeof v === 'string' ? v : JSON.stringify(v))
  }
  // A new object for each load: whatever the component puts on `navigator` doesn't pile up on what
  // an earlier load left there.
  vi.stubGlobal('navigator', { getGamepads: () => crudos })
  // The settings are read from storage while the modules are evaluated. Without the reset the
  // import would answer the cached modules, with the live records of the load before.
  vi.resetModules()
  return import('.')
}

// These stubs must stand before `cargar`, since loading already reads storage and adds listeners.
// A test that wants to hear the listeners replaces `addEventListener` itself.
beforeEach(() => {
  almacen.clear()
  crudos = []
  vi.stubGlobal('localStorage', almacenFalso(almacen))
  vi.stubGlobal('window', globalThis)
  vi.stubGlobal('addEventListener', () => {})
  vi.stubGlobal('fetch', async () => new Response('{}'))
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/**
 * The first axis rests at exactly 0.5. `mirarAparato` asks for more than 0.5, so this stick alone
 * doesn't count as a push, yet a test can still see when it is forced to 0.
 */
const pad = (apretados: number[] = [], mas: Partial<Mando> = {}): Mando => ({
  id: 'Pad',
  index: 0,
  connected: true,
  mapping: 'standard',
  timestamp: 0,
  axes: [0.5, 0, 0, 0],
  buttons: Array.from({ length: 17 }, (_, i) => {
    const pressed = apretados.includes(i)
    return { pressed, touched: pressed, value: pressed ? 1 : 0 }
  }),
  ...mas,
})
/**
 * Indices of the pressed buttons. Without a pad it gives undefined, so an expected empty list also
 * proves that a pad is there.
 */
const bajos = (g: Mando | null | undefined) => g?.buttons.flatMap((b, i) => (b.pressed ? [i] : []))

describe('stored settings', () => {
  // Nothing stored, text that doesn't parse, valid JSON that is no record, and a record whose
  // members have the wrong types.
  test.each([null, 'not json', '3', '[]', '{"teclas":null,"mando":7}'])(
    'factory settings with %s',
    async v => {
      const c = await cargar(v === null ? {} : { hw_controles: v })
      expect(c.teclasDe('adelante')).toEqual(['KeyW', 'ArrowUp'])
      expect(c.botonDe('start')).toBe(9)
      expect(c.config.tipo).toBe('auto')
    },
  )

  test('wrong members are dropped one by one', async () => {
    const c = await cargar({
      hw_controles: {
        teclas: { cruz: [5, 'KeyQ', null, 'KeyP'], circulo: 'KeyG', nadie: ['KeyN'] },
        mando: { cruz: 10, circulo: '3', triangulo: 1.5 },
        tipo: 'nes',
      },
      hw_tactil: { tam: '2', zurdo: true, sensMirar: null, otro: 1 },
      hw_quest: {
        giro: 'saltos',
        angulo: 45,
        vibra: 'fuerte',
        mapa: { right: { 0: 'select', 4: 'volar' }, left: 3 },
      },
    })
    // The 5 is filtered out before the list is cut to two: 'KeyQ', null, 'KeyP' remain, then
    // 'KeyQ', null. The null is kept because it marks a place that was emptied.
    expect(c.config.teclas.cruz).toEqual(['KeyQ', null])
    expect(c.teclasDe('circulo')).toEqual(['KeyG'])
    expect(c.config.teclas).not.toHaveProperty('nadie')
    // 10 is an integer and is taken. The text '3' and the fraction 1.5 are refused, so those two
    // actions keep their factory buttons 1 and 3.
    expect([c.botonDe('cruz'), c.botonDe('circulo'), c.botonDe('triangulo')]).toEqual([10, 1, 3])
    expect(c.config.tipo).toBe('auto')
    expect(c.tactil).toMatchObject({ tam: 1, zurdo: true, sensMirar: 1 })
    expect(c.tactil).not.toHaveProperty('otro')
    // A turn mode that wasn't chosen by hand doesn't count.
    expect(c.quest).toMatchObject({ giro: 'suave', angulo: 45, vibra: 1 })
    expect(c.accionQuest('right', 0)).toBe('select')
    // An unknown action leaves the factory entry of that one button, while the valid entry beside
    // it is taken.
    expect(c.accionQuest('right', 4)).toBe('circulo')
  })

  test('a headset map without a way into its menu gets one', async () => {
    // The stored map gives the left stick's click, where START sits by default, to L1. START has
    // to win that place back.
    const c = await cargar({ hw_quest: { mapa: { left: { 3: 'L1' } } } })
    expect(c.botonQuestDe('start')).toBe('Clic palanca izq.')
  })

  test('what is set is there after the next load; refused storage changes nothing for this page', async () => {
    const c = await cargar()
    c.asignarTecla('cruz', 'KeyQ')
    c.ponerTactil('tam', 1.2)
    c.ponerQuest('giro', 'saltos')
    c.ponerVibra(false)
    // Nothing is passed, so this load sees just what the four setters wrote. Here the turn mode
    // holds, unlike one that was merely found in storage.
    const d = await cargar()
    expect([d.teclasDe('cruz'), d.tactil.tam, d.quest.giro, d.vibraActiva()]).toEqual([
      ['KeyQ'],
      1.2,
      'saltos',
      false,
    ])
    // Without storage the live record still changes, so the choice lasts as long as the page does.
    vi.stubGlobal('localStorage', undefined)
    const e = await cargar()
    e.asignarTecla('cruz', 'KeyQ')
    e.ponerVibra(false)
    expect([e.teclasDe('cruz'), e.vibraActiva()]).toEqual([['KeyQ'], false])
  })
})

describe('keys', () => {
  test('main keys are swapped, alternatives emptied, reserved keys refused', async () => {
    const c = await cargar()
    expect(c.asignarTecla('cruz', 'KeyW')).toBe(true)
    // KeyW was the main key of `adelante`, which therefore receives KeyC, the key that `cruz`
    // gives up.
    expect([c.config.teclas.cruz, c.config.teclas.adelante]).toEqual([['KeyW'], ['KeyC', 'ArrowUp']])
    c.restaurarTeclado()
    c.asignarTecla('cruz', 'ArrowUp')
    // ArrowUp was only the alternative of `adelante`: its place becomes null and nothing is handed
    // over, so KeyC ends up with no action.
    expect([c.config.teclas.cruz, c.config.teclas.adelante]).toEqual([['ArrowUp'], ['KeyW', null]])
    for (const codigo of ['Escape', 'F5', 'MetaLeft', 'OSLeft', 'ContextMenu', '']) {
      expect(c.asignarTecla('circulo', codigo)).toBe(false)
    }
    // A name that plain objects inherit: looked up directly in the record it would find something,
    // so the setter asks the map of actions instead.
    expect(c.asignarTecla('constructor', 'KeyQ')).toBe(false)
    expect(c.teclasDe('circulo')).toEqual(['KeyG'])
  })

  test('restoring keys or buttons leaves the other alone; a throwing listener stops nobody', async () => {
    const c = await cargar()
    let veces = 0
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    // Added before the counting listener, so it throws first at each change and the count shows
    // that the round goes on.
    c.alCambiar(() => {
      throw new Error('broken')
    })
    const quitar = c.alCambiar(() => veces++)
    c.asignarTecla('cruz', 'KeyQ')
    c.asignarBoton('cruz', 10)
    c.restaurarTeclado()
    expect([c.teclasDe('cruz'), c.botonDe('cruz')]).toEqual([['KeyC'], 10])
    c.asignarTecla('cruz', 'KeyQ')
    c.restaurarMando()
    expect([c.teclasDe('cruz'), c.botonDe('cruz')]).toEqual([['KeyQ'], 0])
    // Three assignments and two restorations, each of which notifies once.
    expect(veces).toBe(5)
    quitar()
    c.restaurar()
    expect(veces).toBe(5)
  })
})

test("prompts name the player's own keys and buttons, by what he pressed last", async () => {
  const oyentes: Record<string, ((e: object) => void)[]> = {}
  // Must be in place before the load, for the listeners are added during it. They are kept in
  // order, because `pasa` calls only the first of each type.
  vi.stubGlobal('addEventListener', (tipo: string, f: () => void) => void (oyentes[tipo] ??= []).push(f))
  const c = await cargar()
  // The first listener of all: menus keep what they hear to themselves.
  const pasa = (tipo: string, e: object = {}) => oyentes[tipo]?.[0]?.(e)
  const nombres = () => ['circulo', 'select', 'ok', 'volver'].map(c.nombreDe)
  let cambios = 0
  c.alCambiarNombres(() => cambios++)
  expect(nombres()).toEqual(['G', 'T', 'Enter', 'Esc'])
  c.asignarTecla('circulo', 'Enter')
  // Enter now arrives as KeyG, so no key arrives as Enter any more. The menu's `ok` falls back on
  // its second key, Space.
  expect(nombres()).toEqual(['Enter', 'T', 'Space', 'Esc'])
  // A pad that lies on the table, and one that is pressed.
  crudos = [pad([], { id: 'Xbox pad', axes: [0.1, 0, 0, 0] })]
  // A key press settles the device first; with nothing pressed yet, a connected pad alone would be
  // taken for the one in use.
  pasa('keydown')
  c.mirarAparato()
  expect(c.aparato()).toBe('teclado')
  crudos = [pad([0], { id: 'Xbox pad' })]
  c.mirarAparato()
  expect(nombres()).toEqual(['B', 'VIEW', 'B', 'A'])
  pasa('pointerdown', { pointerType: 'touch' })
  expect(nombres()).toEqual(['○', 'VOCAST', '○', '✕'])
  // The new key, the first key press, the pad's button and the touch. The glance at the idle pad
  // adds nothing, as the device stayed the same.
  expect(cambios).toBe(4)
  c.ponerCasco(() => true)
  // The headset outranks the device that was pressed last, here the touch screen.
  expect([...nombres(), c.nombreDe('r2')]).toEqual(['A', 'Y', 'A', 'B', 'Right grip'])
})

describe('logical pads', () => {
  test('every reader of the page sees the assigned buttons', async () => {
    const c = await cargar()
    expect(c.mando()).toBeNull()
    crudos = [null, pad([10])]
    c.asignarBoton('cruz', 10)
    // Logical 0 now reads physical 10. Logical 10 belongs to no action and still reads its own, so
    // one press shows as both.
    expect(bajos(navigator.getGamepads()[1])).toEqual([0, 10])
    // The pad is a raw one with only button 10 down, so the 0 is a logical number and the
    // assignment is applied here, too.
    expect(c.apretadoCrudo(crudos[1], 0)).toBe(true)
    crudos = [pad([0])]
    expect(bajos(c.mando())).toEqual([])
    c.restaurarMando()
    c.asignarBoton('cruz', 1)
    // `circulo` had button 1 and took over 0 from `cruz`, so the press of physical 0 arrives as
    // logical 1.
    expect(bajos(c.mando())).toEqual([1])
    // Button 12 is a direction and can't be assigned; `mirar` has no button to replace.
    expect([c.asignarBoton('cruz', 12), c.asignarBoton('mirar', 1)]).toEqual([false, false])
  })

  test('a stored button that the pad lacks reads released', async () => {
    // Both numbers are integers and so pass the loading check. Reading the pad has to cope with
    // places that don't exist.
    const c = await cargar({ hw_controles: { mando: { cruz: 99, circulo: -1 } } })
    crudos = [pad([0, 1, 2])]
    expect(bajos(c.mando())).toEqual([2])
  })

  test('after a block pads stay still until all buttons are up', async () => {
    const c = await cargar()
    crudos = [pad([0])]
    c.bloquearMando(true)
    expect([bajos(c.mando()), c.mando()?.axes[0]]).toEqual([[], 0])
    c.bloquearMando(false)
    // The button was held through the block; passing it on now would look like a new press.
    expect(bajos(c.mando())).toEqual([])
    crudos = [pad()]
    // The pad has to be read once with all buttons up, or the release would go unnoticed.
    c.mando()
    crudos = [pad([0])]
    expect(bajos(c.mando())).toEqual([0])
  })

  test('a demonstration takes the place of the pads only while it runs', async () => {
    const c = await cargar()
    crudos = [pad([3])]
    // Null means that the demonstration is registered but not running, so the real pad is still
    // read.
    let palabra: number | null = null
    c.mandoDemo(() => palabra)
    expect([bajos(c.mando()), c.hayMandoDemo()]).toEqual([[3], false])
    palabra = 0x1040
    // 0x1040 has bits 6 and 12 set, which come out as buttons 0 and 12: the word's bits aren't
    // button indices. The raw list keeps showing the real pad.
    expect([bajos(c.mando()), c.hayMandoDemo(), c.mandosCrudos()]).toEqual([[0, 12], true, crudos])
    c.mandoDemo(() => {
      throw new Error('broken')
    })
    // A source that throws counts as not running, and the real pad is back.
    expect(bajos(c.mando())).toEqual([3])
  })

  test('the preferred pad comes first while it is connected', async () => {
    const c = await cargar()
    crudos = [pad([], { index: 0 }), pad([], { index: 1 })]
    c.preferirMando(1)
    expect(c.mando()?.index).toBe(1)
    crudos[1] = pad([], { index: 1, connected: false })
    expect(c.mando()?.index).toBe(0)
  })

  // The vendor number decides where the name is vague, with or without its leading zero; a telling
  // name beats the vendor, as in the 045e case that isn't 'xbox'. The product number can change
  // the labels within a family: CREATE or SHARE.
  test.each([
    ['Wireless Controller (STANDARD GAMEPAD Vendor: 045e Product: 0b13)', 'xbox', ['VIEW', 'MENU']],
    ['54c-ce6-Wireless Controller', 'ps', ['CREATE', 'OPTIONS']],
    ['Wireless Controller (Vendor: 054c Product: 09cc)', 'ps', ['SHARE', 'OPTIONS']],
    ['PS3 pad', 'ps', ['SELECT', 'START']],
    ['57e-2009-Pro Controller', 'switch', ['−', '+']],
    ['8BitDo SN30 (Vendor: 045e)', '8bitdo', ['SELECT', 'START']],
    ['USB Gamepad', 'generico', ['SELECT', 'START']],
  ])('%s', async (id, tipo, centrales) => {
    const c = await cargar()
    crudos = [pad([], { id })]
    expect(c.tipoMando()).toBe(tipo)
    expect(c.nombresMando().slice(8, 10)).toEqual(centrales)
  })

  test('a pad that is plugged in during play is there at once', async () => {
    let enchufar = () => {}
    // Makes the global look like a browser that knows this event.
    vi.stubGlobal('ongamepadconnected', null)
    vi.stubGlobal('addEventListener', (tipo: string, fn: () => void) => {
      if (tipo === 'gamepadconnected') enchufar = fn
    })
    const c = await cargar()
    expect(c.mando()).toBeNull()
    crudos = [pad([0])]
    enchufar()
    expect(bajos(c.mando())).toEqual([0])
    // Whoever comes with one finds it, too.
    expect(bajos((await cargar()).mando())).toEqual([0])
  })

  test('sticks lose their round dead zone and never give a wrong number', async () => {
    const { palanca } = await cargar()
    expect(palanca(0.1, 0.1)).toEqual({ x: 0, y: 0, m: 0 })
    // What lies beyond the dead zone is stretched to the full range: with a zone of 0.2, (0.6 −
    // 0.2) / (1 − 0.2) = 0.5.
    expect(palanca(0.6, 0).x).toBeCloseTo(0.5)
    expect(palanca(2, 0)).toEqual({ x: 1, y: 0, m: 1 })
    expect(palanca(0, 0, -1)).toEqual({ x: 0, y: 0, m: 0 })
    // A zone of 1 leaves no range to stretch over; dividing by 1 − 1 must not get through as NaN
    // or infinity.
    expect(palanca(1, 0, 1)).toEqual({ x: 0, y: 0, m: 0 })
  })
})

describe('headset controllers', () => {
  test('a left-handed player finds all mirrored', async () => {
    const c = await cargar()
    expect(c.botonQuestDe('start')).toBe('Clic palanca izq.')
    c.ponerQuest('zurdo', true)
    expect(c.botonQuestDe('start')).toBe('Clic palanca der.')
    expect([c.accionQuest('left', 0), c.accionQuest('right', 0)]).toEqual(['cuadrado', null])
    expect(c.mapaQuest().right).toEqual({ 1: 'L2', 3: 'start', 4: 'triangulo', 5: 'select' })
    expect(c.ayudaQuest().slice(0, 3)).toEqual([
      'PALANCA DER: MOVERSE (A FONDO = CORRER)',
      'PALANCA IZQ: GIRAR SUAVE',
      'A: TRIANGULO (EN LOS MENUS)',
    ])
    const otro = c.ayudaQuest(true, { cuadrado: 'BLADE', R1: '' })
    // A given name replaces the action's own, and an empty one removes its line, hence one line
    // fewer.
    expect([otro.includes('LEFT TRIGGER: BLADE'), otro.length]).toEqual([true, c.ayudaQuest().length - 1])
  })

  test('START stays on some button', async () => {
    const c = await cargar()
    // This is START's only button, so stepping it either way is refused. Once a second button has
    // START, the same step goes through.
    expect([c.rotarQuest('left', 3, 1), c.rotarQuest('left', 3, -1)]).toEqual([false, false])
    expect(c.asignarQuest('left', 0, 'start')).toBe(true)
    expect(c.rotarQuest('left', 3, 1)).toBe(true)
    expect(c.accionQuest('left', 3)).toBe('select')
  })

  test('list steps', async () => {
    const { pasoLista } = await cargar()
    const lista = [0.7, 0.8, 1, 1.5]
    // A value within rounding error of 0.8 counts as 0.8 and moves on to 1; 0.9, between two
    // entries, goes to the next larger; the last entry stays.
    expect([pasoLista(lista, 0.8000000001, 1), pasoLista(lista, 0.9, 1), pasoLista(lista, 1.5, 1)]).toEqual([
      1, 1, 1.5,
    ])
    // With the fourth argument the end wraps round to the start. A value that isn't in the list
    // leads to the first entry.
    expect([pasoLista(['a', 'b'], 'b', 1, true), pasoLista(['a', 'b'], 'x', -1)]).toEqual(['a', 'a'])
  })
})

describe('vibration', () => {
  /** Runs n ticks and gives the strong and weak magnitudes that the pad was told. */
  async function sentir(n: number, empezar: (c: Awaited<ReturnType<typeof cargar>>) => void) {
    // Before the load and the first pattern, so that the component's clock runs on the fake time.
    vi.useFakeTimers()
    const c = await cargar()
    const fuerte: number[] = []
    const debil: number[] = []
    const motor = {
      playEffect: async (_: string, e: { strongMagnitude: number; weakMagnitude: number }) => {
        fuerte.push(Math.round(e.strongMagnitude * 255))
        debil.push(e.weakMagnitude)
        // Each effect is recorded and then fails: a rejected promise must neither end the pattern
        // nor surface as an error.
        throw new Error('no motor')
      },
      reset: async () => void fuerte.push(0),
    }
    crudos = [pad([], { vibrationActuator: motor as never })]
    empezar(c)
    // A tick is 1/30 s; the extra millisecond keeps the last one inside when the time is rounded.
    vi.advanceTimersByTime((n * 1000) / 30 + 1)
    return { fuerte, debil, c }
  }

  test('a pattern runs its ticks, stops the motors and then its clock', async () => {
    const { fuerte, debil } = await sentir(20, c => c.vibrar('leve'))
    // Four effects, then the 0 of `reset`, which only this list records; so `debil` has one entry
    // fewer. In the fourth effect the weak motor runs alone.
    expect(fuerte).toEqual([225, 255, 255, 0, 0])
    expect(debil).toEqual([0.8, 0.8, 0.8, 0.8])
    expect(vi.getTimerCount()).toBe(0)
  })

  test('patterns add up to a full motor at most; explosions fade with distance', async () => {
    const { fuerte } = await sentir(2, c => {
      c.vibrarCuadro(200)
      c.vibrarCuadro(100)
    })
    // 200 + 100 would be 300 and is held at 255.
    expect(fuerte).toEqual([255, 255])
    const lejos = await sentir(1, c => {
      // The same sound is felt at distance 10 but no longer at 23; a number without a pattern also
      // answers false.
      expect([c.vibrarSE(41, 0, 10), c.vibrarSE(41, 0, 23), c.vibrarSE(9999)]).toEqual([true, false, false])
    })
    expect(lejos.fuerte).toEqual([153])
  })

  test('one hand of the headset', async () => {
    const pulsos: Record<string, number[]> = { left: [], right: [] }
    const fuente = (handedness: 'left' | 'right') => ({
      handedness,
      gamepad: {
        index: 0,
        hapticActuators: [{ pulse: async (f: number) => void pulsos[handedness]!.push(f) }],
      },
    })
    const sesion = { inputSources: [fuente('left'), fuente('right')] }
    const { fuerte } = await sentir(2, c => {
      c.configurarVibracion({ sesion: () => sesion })
      c.ponerQuest('vibra', 0.5)
      c.vibrar({ m2: [255, 2] }, { mano: 'left' })
    })
    // The headset's strength setting halves the pulses of the chosen hand alone. The pad gets the
    // same pattern at full strength.
    expect([pulsos, fuerte]).toEqual([{ left: [0.5, 0.5], right: [] }, [255, 255]])
  })

  test('switched off: nothing runs, and the page call reports success', async () => {
    const { fuerte, c } = await sentir(1, x => x.vibrar('derribo'))
    // The title's options write the stored value themselves.
    almacen.set('hw_vibra', '0')
    // The stored switch is honoured without a reload. `navigator.vibrate` comes from the
    // component, since the stub has none, and answers true even when nothing will be felt.
    expect([c.vibrar('leve'), navigator.vibrate(100)]).toEqual([false, true])
    c.ponerVibra(false)
    vi.advanceTimersByTime(1000)
    // Switching off during a pattern resets the motor at once, and the second that follows brings
    // no further effect.
    expect(fuerte).toEqual([225, 0])
    expect(vi.getTimerCount()).toBe(0)
  })
})
