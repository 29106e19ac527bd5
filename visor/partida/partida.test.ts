/*
 * Plays small campaigns from start to save against a stubbed network and storage, with scripts
 * written as literal orders. `etapa` puts a stage's record into `archivos`, from where the stubbed
 * fetch hands it to the session, so it has to run before that stage is entered. `ensayar` goes
 * round the network and gives a record straight to the dry run. `archivos`, `guardadas` and
 * `llena` are shared by the tests and set anew before each one. The later groups connect a live
 * interpreter, a radio or a plain inventory object to the session and compare both sides.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { almacenFalso } from '../comun/almacen_falso'
import type { Actor } from '../comun/tipos_nivel'
import { GuionVivo } from '../guion_vivo'
import { idioma } from '../idioma'
import { VarsZSL } from '../vocast_zsl'
import { claveActor, Ensayo, LV, leerSesion, leerTablas, Partida, strcode } from '.'
import type { InventarioPartida } from './inventario'
import { palabra } from './punto'

const v = (n: string) => ({ var: `$${n}` })
/**
 * Operands come before their operator: the target, the value, then 20, which stores. With 4 in
 * between, two operands are added first, as in the counters below.
 */
const poner = (n: string, x: unknown) => ({ eval: [v(n), x, { op: 20 }] })
const item = (k: number) => ({ cmd: 'item', k })
const load = (st: string, mas = {}) => ({ cmd: 'load', st, ...mas })

/**
 * Pairs are byte index and value, low byte first. Bytes 23 and 25 are the high halves of two
 * words, so 1 there makes 256. Bytes 2 and 3 hold the level: 255 and 255 make -1 for the first
 * key, and the others get 0 to 3. The session's `dificultad` is that word plus one.
 */
const NUEVA = {
  st: 'a1',
  historial: [],
  niveles: Object.fromEntries(
    ['-1', '0', '1', '2', '3'].map((n, i) => [
      n,
      // The difficulty's word, and life 256 of 256.
      {
        g: [],
        l: [
          [2, i === 0 ? 255 : i - 1],
          [3, i === 0 ? 255 : 0],
          [23, 1],
          [25, 1],
        ],
      },
    ]),
  ),
}

/**
 * Keyed by file name without folder and ending.
 */
let archivos: Record<string, unknown>
let guardadas: Map<string, string>
/**
 * The storage reads this through a function, so a test can turn writing off and on again while it
 * runs.
 */
let llena: boolean

beforeEach(() => {
  archivos = { nueva: NUEVA }
  guardadas = new Map()
  llena = false
  vi.stubGlobal(
    'localStorage',
    almacenFalso(guardadas, () => llena),
  )
  // A path such as `assets/partida/nueva.json` is cut down to `nueva`. An unknown name gets a 404,
  // which is how a stage without data is played. Answers are serialised, so no session can change
  // the objects in `archivos`.
  vi.stubGlobal('fetch', async (url: string) => {
    const datos = archivos[url.replace(/^.*\/|\.json$/g, '')]
    return datos === undefined ? new Response('', { status: 404 }) : Response.json(datos)
  })
  // Faults in scripts and refused records are logged on purpose here; the spies keep them out of
  // the test output.
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.spyOn(console, 'error').mockImplementation(() => {})
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

/**
 * A second call with the same name replaces the stage, and `mas` may override even `st` and
 * `main`.
 */
const etapa = (st: string, main: unknown[], mas = {}) => {
  archivos[st] = { st, main, ...mas }
}
const ensayar = (main: unknown[], mas: object = {}, modo: 'entrada' | 'transito' = 'entrada') => {
  const s = leerSesion({ st: 'x', main, ...mas })
  // A record that can't be read gives null; throwing here tells a badly written case from a failed
  // expectation.
  if (!s) throw new Error('no session')
  return new Ensayo(s, new VarsZSL(), new Partida(), modo).correr()
}

describe('dry run', () => {
  // Columns: title, main block, further session fields, expected part of the result. Objects may
  // hold more than expected, but lists must have the same length, so one expected item means
  // exactly one. In the first case the counter goes from 1 to 6 with the passes and item 2 is made
  // at 6: it shows both that variables outlive a restart and that the last pass counts. In the
  // delay case one order is reached twice through procedure 1 and still makes a single item.
  test.each<[string, unknown[], object, object]>([
    [
      'a restart that never ends stops after six passes, with the last one’s items',
      [
        { eval: [v('b:G0100'), v('b:G0100'), 1, { op: 4 }, { op: 20 }] },
        { cmd: 'if', args: [{ expr: [v('b:G0100'), 6, { op: 9 }] }, { bloque: [item(2)] }] },
        { cmd: 'restart' },
      ],
      {},
      { pasadas: 6, items: [{ k: 2 }] },
    ],
    [
      'a forced call’s procedure may make items; a load of its own isn’t told of',
      [{ cmd: 'radiop', c: [100, 1, -1], p: { proc: 7 } }],
      { procs: { '0007': [item(1), load('b')] } },
      { items: [{ k: 1 }], carga: null, llamada: true },
    ],
    [
      'a delay that makes items runs at once, and once; others don’t',
      [
        { call: 1, args: [] },
        { call: 1, args: [] },
        { cmd: 'delay', bloque: [item(5)] },
      ],
      { procs: { '0001': [{ cmd: 'delay', items: true, bloque: [item(3)] }] } },
      { items: [{ k: 3 }] },
    ],
    [
      'the first placement counts, and nothing behind a load',
      [
        { cmd: 'orvek', p: [1, 2, 3], d: [0, 1024, 0] },
        { cmd: 'orvek', p: [9, 9, 9], d: [] },
        load('b', { m: [5], n: true }),
        item(1),
      ],
      {},
      { items: [], orvek: { p: [1, 2, 3], d: [0, 1024, 0] }, carga: { st: 'b', opts: { m: [5], n: true } } },
    ],
  ])('%s', (_, main, mas, sale) => {
    expect(ensayar(main, mas)).toMatchObject(sale)
  })

  // In transit the call's procedure runs within the pass, so its load is reported, whereas an
  // entry withholds it. The last line runs the same delayed load as an entry, where it is left
  // alone.
  test('a call and a delayed load belong to the transit, and a fault ends only its pass', () => {
    const llamada = [{ cmd: 'radiop', c: [100, 1, 0], p: { proc: 7 } }]
    expect(ensayar(llamada, { procs: { '0007': [load('b')] } }, 'transito').carga?.st).toBe('b')
    expect(ensayar([{ cmd: 'delay', carga: true, bloque: [load('c')] }], {}, 'transito').carga?.st).toBe('c')
    expect(ensayar([{ cmd: 'delay', carga: true, bloque: [load('c')] }]).carga).toBeNull()
  })
})

describe('items of a stage', () => {
  // `evento` is spread in only when true, so an ordinary actor lacks the key altogether.
  const actor = (nombre: number, evento = false): Actor => ({
    tipo: 'ITEM',
    nombre,
    p: [1500, 0, -2000],
    d: [0, 0, 0],
    opts: { b: [3], i: [12] },
    ...(evento ? { evento } : {}),
  })
  // Has the same `b`, `i` and place as `actor`, hence the same key. Name 9 shows which item was
  // built from this record.
  const deLaLista = { b: 3, i: 12, p: [1500, 0, -2000], m: 'CARD', nombre: 9 }

  // Three items are created with one key, but only two actors have it. The first takes the
  // unmarked actor although the marked one stands earlier in the list, the second takes the marked
  // one, and the third is built.
  test('each created item takes one actor of its key, the third is built; the rest stays for events', async () => {
    etapa('a1', [item(1), item(1), item(1)], { items: { 1: deLaLista } })
    const p = await Partida.nueva(2)
    await p.alEntrarEscenario('a1', {})
    // Moved to another place, it has another key, so no created item claims it.
    const otro = { ...actor(3), p: [0, 0, 0] } satisfies Actor
    const guardia = { ...actor(4), tipo: 'WATCHER' } satisfies Actor
    const [suelto, deEvento] = [actor(1), actor(2, true)]
    const quedan = p.filtrarActores([deEvento, suelto, otro, guardia])
    // Actors that aren't items come first, then the items in the order of their creation: 4, then
    // 1, 2 and 9.
    expect(quedan.map(a => a.nombre)).toEqual([4, 1, 2, 9])
    expect([suelto.evento, deEvento.evento, otro.evento]).toEqual([undefined, undefined, true])
    expect(quedan[3]).toMatchObject({ item: 'CARD', ctx: 'partida', opts: { b: [3], i: [12] } })
    expect(claveActor(suelto)).toBe('3:12:1500,0,-2000')
  })

  test('what is taken runs its code once, and doesn’t lie there after a save and a load', async () => {
    // The counter is raised rather than set, so running the code twice would give 2.
    const x = [poner('f:G0100.1', 1), { eval: [v('b:G0200'), v('b:G0200'), 1, { op: 4 }, { op: 20 }] }]
    etapa('a1', [{ cmd: 'if', args: [{ expr: [0, v('f:G0100.1'), { op: 2 }] }, { bloque: [item(1)] }] }], {
      items: { 1: { ...deLaLista, x, var: '$f:G0100.1' } },
    })
    // The same item code is known to the session and to the live script's own statement, and just
    // one of them may run it.
    const a = actor(1)
    const doc = {
      main: [
        { cmd: 'chara', k: 1, tipo: 'ITEM', args: [{ id: 1 }, { id: 1 }, { opt: 'x', v: [{ bloque: x }] }] },
      ],
      nivel: [1],
    }
    const nivel = { id: 'a1', principal: 1, visibles: [], mapas: [], actores: [a], salidas: [], demos: [] }
    const guion = new GuionVivo({ cargarJSON: async () => doc })
    const p = (await Partida.nueva(2)).conectar({ guion })
    await p.alEntrarEscenario('a1', {})
    // The filter has to come before the taking: it leaves on the actor the mark by which the
    // session and the script find its statement.
    expect(p.filtrarActores([a])).toHaveLength(1)
    await guion.cargarEscenario('a1', {
      nivel: { ...nivel, juego: { fondo: [0, 0, 0] } },
      entrada: 'partida',
      carga: {},
    })
    expect(p.alTomarItem(a)).toBe(true)
    expect(p.vars.get('$b:G0200')).toBe(1)
    expect(p.registro.at(-1)?.texto).toBe('levantó CARD ( $f:G0100.1 = 1)')

    // The second entry takes the raised flag into the save point. The trip through JSON then
    // stands for storage, and in the restored session the flag keeps `main` from making the item.
    await p.alEntrarEscenario('a1', {})
    const otra = Partida.desdeDatos(JSON.parse(JSON.stringify(p.datos())))
    await otra.alEntrarEscenario('a1')
    expect(otra.filtrarActores([actor(1)])).toEqual([])
  })
})

describe('from stage to stage', () => {
  beforeEach(() => {
    for (const st of ['a1', 'a2', 'a3']) etapa(st, [], { area: 4 })
  })
  // The first entry makes a save point at a1. A continue that leads there later means that the
  // second entry made none.
  const entrar = async () => {
    const p = await Partida.nueva(2)
    expect(await p.alEntrarEscenario('a1', {})).toMatchObject({ tipo: 'nueva', punto: true })
    return p
  }

  // Columns: title, what is asked for before leaving, the stage entered, its entry options, and
  // where a continue leads. An empty list under `n` is enough to withhold the point. In the last
  // case the load asked for names a1 but he arrives in a2, so the entry's own `n` decides.
  test.each<[string, (p: Partida) => void, string, object, string]>([
    ['a load', p => p.alPedirCarga('a2', { m: [7], p: [1, 2, 3] }), 'a2', {}, 'a2'],
    ['a load without a save point', p => p.alPedirCarga('a2', { n: [] }), 'a2', {}, 'a1'],
    ['a load with restart', p => p.alPedirCarga('a2', { reinicio: true }), 'a2', {}, 'a1'],
    ['the same area again', p => p.alPedirCarga('', {}), 'a1', {}, 'a1'],
    ['an exit', () => {}, 'a2', { p: [1, 2, 3], rot: 1024, m: 7 }, 'a2'],
    ['an exit that owes none', () => {}, 'a2', { n: true }, 'a1'],
    [
      'a load of where he is, which nobody made',
      p => p.alPedirCarga('a1', { n: false }),
      'a2',
      { n: true },
      'a1',
    ],
  ])('%s: where a continue leads', async (_, pedir, st, entrada, vuelve) => {
    const p = await entrar()
    pedir(p)
    p.alSalirEscenario()
    await p.alEntrarEscenario(st, entrada)
    // The session stands in the new stage in each case, even when its save point stays behind.
    expect(p.st).toBe(st)
    expect(p.continuar().st).toBe(vuelve)
  })

  test('an exit writes the arrival, unless its trap already did', async () => {
    const p = await entrar()
    await p.alEntrarEscenario('a2', { p: [1, 2, 3], rot: 1024, m: 7 })
    expect(p.entradaDeVars).toEqual({ p: [1, 2, 3], rot: 1024 })
    expect([p.getL(LV.SaveMap), p.vars.get('$b:G0000')]).toEqual([7, 129])
    expect(p.historial.slice(0, 2)).toEqual([strcode('a2'), 0])
    // This is what the trap's script would have written: the area word already names the stage he
    // is about to enter. The entry's own place, 9, 9, 9, is then ignored.
    p.setL(LV.SaveArea, strcode('a3'))
    await p.alEntrarEscenario('a3', { p: [9, 9, 9] })
    expect(p.entradaDeVars.p).toEqual([1, 2, 3])
    // The history counts back from the area before the present one: a2 is 1 step away, while a3,
    // where he stands, gives 8, the answer for an area that isn't found.
    expect([p.vars.get('$b:G0000'), p.historialArea(strcode('a2')), p.historialArea(strcode('a3'))]).toEqual([
      129, 1, 8,
    ])
  })

  test('a stage that only shows a scene is played through; one that leads elsewhere is told of', async () => {
    const p = await entrar()
    // The scene's stage writes a variable, keeps it with `varsave` and loads a2. The campaign must
    // take over all three, although that stage is never built.
    etapa('cine', [
      poner('b:G0300', 5),
      { cmd: 'varsave', vars: [v('b:G0300')] },
      load('a2', { p: [4, 5, 6] }),
    ])
    const r = await p.alEntrarEscenario('a2', { via: 'cine' })
    expect(r).toMatchObject({ punto: true, avisos: [] })
    expect([p.punto.g[0x300], p.punto.st, p.entradaDeVars.p]).toEqual([5, 'a2', [4, 5, 6]])
    // Now the script leads to a2 while the viewer enters a3. The way is followed into a2, whose
    // empty script loads nothing, so there are two notices.
    expect((await p.alEntrarEscenario('a3', { via: 'cine' })).avisos).toEqual([
      'a2 no carga otro escenario',
      'el script iba a a2 y el visor entró a a3',
    ])
    // Data that can't be found gives a notice and no exception.
    expect((await p.alEntrarEscenario('b9', {})).avisos).toEqual(['sin datos de partida para b9'])
  })

  test('a load that waits behind a fade is known before the stage goes', async () => {
    // The load sits in a procedure, behind a delay of 90, so it hasn't run when he leaves.
    const demora = {
      cmd: 'delay',
      args: [
        { opt: 't', v: [90] },
        { opt: 'e', v: [{ bloque: [{ call: 3, args: [] }] }] },
      ],
    }
    const doc = {
      main: [demora],
      procs: { '0003': [{ cmd: 'load', args: [{ str: 'a3' }, { opt: 'n', v: [] }] }] },
    }
    const cargar = vi.fn()
    const guion = new GuionVivo({ cargarJSON: async () => doc, cargar })
    const p = (await entrar()).conectar({ guion })
    await guion.cargarEscenario('a1', { entrada: 'partida', carga: {} })
    // Leaving has to bring the waiting load forward, or the next entry would be taken for a plain
    // exit and make a save point despite the load's `n`.
    p.alSalirEscenario()
    expect(cargar).toHaveBeenCalledOnce()
    expect(await p.alEntrarEscenario('a3', {})).toMatchObject({ tipo: 'carga', punto: false })
  })

  // The table gives the time in the save point and the time after a continue: 5 is raised to 10,
  // 12 stays, and 0 stays 0, so a bomb that isn't running isn't started.
  test('a continue takes back everything but the statistics, and leaves time on the bomb', async () => {
    const p = await entrar()
    p.tick(120)
    p.sumar(LV.EnemyKillCount, 2)
    p.setL(LV.Vitality, 3)
    for (const [quedan, tras] of [
      [5, 10],
      [0, 0],
      [12, 12],
    ] as const) {
      // The save point is a list of bytes, so the word's index is doubled. These values fit into
      // the low byte.
      p.punto.l[(LV.Items + 18) * 2] = quedan
      p.continuar()
      expect(p.getL(LV.Items + 18)).toBe(tras)
      expect(p.visor.bomba).toBe(tras)
    }
    expect([p.getL(LV.Vitality), p.getL(LV.EnemyKillCount), p.continues]).toEqual([256, 2, 3])
    expect(p.segundos).toBe(120)
    // The page may close now: only the automatic slot knows of these deaths.
    expect(Partida.listar().map(r => r.resumen?.continues)).toEqual([undefined, undefined, undefined, 3])
    // A save by hand holds 0 continues, although three have just been made.
    expect(p.guardar(0)?.continues).toBe(0)
  })
})

describe('records', () => {
  // The smallest record that is accepted, made anew at each call so that no case shares its lists
  // with another.
  const buena = () => ({ formato: 'qvr1-partida', punto: { st: 'a1', g: [[10, 7]], l: [[2, 1]] } })

  // A stage's name becomes part of a file's path, so separators, escapes, control characters and
  // dot names are refused. Each is tried as the save point's stage, as the record's own, and in
  // the older format.
  test.each<[string, unknown]>([
    ['a text', 'x'],
    ['a list', []],
    ['another kind', { formato: 'otra' }],
    ['no stage', { ...buena(), punto: { st: '', g: [], l: [] } }],
    ...['../a', 'a/b', 'a\\b', 'a?b', 'a#b', 'a%2e', 'a\u0007', '.', '..'].flatMap(
      (st): [string, unknown][] => [
        [`punto.st ${JSON.stringify(st)}`, { ...buena(), punto: { st, g: [], l: [] } }],
        [`st ${JSON.stringify(st)}`, { ...buena(), st }],
        [`old st ${JSON.stringify(st)}`, { version: 1, st, vars: {} }],
      ],
    ),
  ])('%s is refused', (_, x) => {
    expect(() => Partida.validar(x)).toThrow('no es una partida')
  })

  test('a damaged slot is an empty one', () => {
    // In turn a text cut short, valid JSON of another kind, and a good record. The fourth entry of
    // the list is the automatic slot, which nobody has written.
    guardadas.set('qvr_vocast_save_0', '{"formato":')
    guardadas.set('qvr_vocast_save_1', '{"formato":"otra"}')
    guardadas.set('qvr_vocast_save_2', JSON.stringify(buena()))
    expect(Partida.listar().map(r => r.datos !== null)).toEqual([false, false, true, false])
    expect(Partida.cargar(0)).toBeNull()
    expect(Partida.cargar(2)?.progreso).toBe(7)
  })

  // Pairs with a bad index or value are dropped one by one, without losing the record. Values are
  // cut to a byte: 260 becomes 4, and the difficulty is one more, 5. A short history is filled up
  // to eight places.
  test('wild values in a record harm nothing', () => {
    const p = Partida.desdeDatos({
      ...buena(),
      punto: {
        st: 'a1',
        g: [[1e9, 1], [-4, 1], ['x', 1], null, [3, Number.POSITIVE_INFINITY]],
        l: [
          [0xc0, 9],
          [2, 260],
        ],
      },
      frames: 'x',
      historial: [1, 'x', 1e99],
      memoria: { lista: [{ freq: 'x' }], actual: 7 },
      visor: [],
    })
    expect([p.frames, p.memoria.lista, p.dificultad, p.vars.l[0xc0]]).toEqual([0, [], 5, 0])
    expect(p.historial).toHaveLength(8)
  })

  // The older format keeps its variables outside a save point and its contacts as a bare list.
  // Level word 2 gives difficulty 3, byte 0xb0 becomes the number of saves, and byte 5000 isn't
  // taken over.
  test('the radio’s older record is converted', () => {
    const p = Partida.desdeDatos({
      version: 1,
      st: 'a1',
      area: 'dique',
      vars: {
        g: [
          [5000, 1],
          [10, 4],
        ],
        l: [
          [2, 2],
          [0xb0, 6],
        ],
      },
      memoria: [{ freq: 30005, nombre: 'Mirta' }],
    })
    expect(p.resumen()).toMatchObject({ tiempo: '00:00', dificultad: 3, siglas: 'HD', guardados: 6 })
    expect([p.memoria.lista.length, p.historial[0], p.vars.g[5000]]).toEqual([1, strcode('a1'), 0])
  })

  // Byte 34 is the low half of the first weapon's word. If no belongings are noted, both weapon
  // words come from the beginning, -1 each. If one is, the noted words stand, so the second weapon
  // stays 0 and only life is filled in.
  test.each([
    ['nothing of what he carries', [], [256, 256, -1, -1]],
    // As a stage notes it that was played without a campaign.
    ['only his things', [[34, 7]], [256, 256, 7, 0]],
  ])('a record that knows %s: the rest is as at the beginning, also after a continue', async (_, l, sabe) => {
    const fila = [23, 25].map(i => [i, 1])
    const sin = [34, 35, 36, 37].map(i => [i, 255])
    archivos.nueva = { ...NUEVA, niveles: { '0': { g: [], l: [...fila, ...sin] } } }
    const p = await Partida.desdeDatos({ ...buena(), punto: { st: 'a1', g: [], l } }).completar()
    const tiene = () => [LV.Vitality, LV.VitalityMax, LV.Weapons, LV.Weapons + 1].map(i => p.getL(i))
    expect(tiene()).toEqual(sabe)
    p.setL(LV.Vitality, 1)
    // Life was just lowered to 1, so 256 after the continue shows that the save point was
    // completed too, not just the current words.
    p.continuar()
    expect(tiene()).toEqual(sabe)
  })

  // Three tries by hand, the second of them refused, make the third record's count 3. The handler
  // is called once over the two refused writes, and the stored text must not change by a single
  // character.
  test('a refused write keeps the old record whole, and counts the try', async () => {
    etapa('a1', [])
    const alNoGuardar = vi.fn()
    const p = await Partida.nueva(2, { alNoGuardar })
    await p.alEntrarEscenario('a1', {})
    expect(p.guardar(1)).not.toBeNull()
    const antes = guardadas.get('qvr_vocast_save_1')
    llena = true
    expect(p.guardar(1)).toBeNull()
    expect([p.guardarAuto(), alNoGuardar.mock.calls.length]).toEqual([false, 1])
    expect(guardadas.get('qvr_vocast_save_1')).toBe(antes)
    llena = false
    expect(p.guardar(1)?.guardados).toBe(3)
    expect(p.registro.slice(-2).map(r => r.texto)).toEqual(['guardado en 1: FALLÓ', 'guardado en 1: ok'])
  })

  // Frames run at 60 a second, so this is 100 hours and 83 minutes, or 101:23. The hours stop at
  // 99 and the minutes are kept. Difficulty 7 stays in the record while its abbreviation is the
  // table's last.
  test('names of files and lists', () => {
    const d = {
      ...buena(),
      st: 'a1',
      dificultad: 7,
      frames: 60 * 60 * (83 + 60 * 100),
      fecha: '2026-12-25T12:00:00.000Z',
    }
    expect(Partida.resumenDe(Partida.validar(d))).toMatchObject({
      tiempo: '99:23',
      siglas: 'EX',
      dificultad: 7,
      area: 'NO PLACE',
    })
    expect(Partida.importarTexto(Partida.exportarTexto(d))).toEqual(d)
  })
})

// Without the file of beginnings there is nothing to start from, so the call rejects and names the
// path it wanted.
test('difficulties beyond the table take its ends; a pack without a beginning says so', async () => {
  expect((await Partida.nueva(7)).dificultad).toBe(4)
  expect((await Partida.nueva(-2)).dificultad).toBe(0)
  delete archivos.nueva
  await expect(Partida.nueva(2)).rejects.toThrow('assets/partida/nueva.json')
})

test('session and script share one memory; the hooks act for the session that plays', async () => {
  const cargar = vi.fn()
  const guion = new GuionVivo({ cargar })
  const a = (await Partida.nueva(2)).conectar({ guion })
  a.setL(LV.Vitality, 99)
  expect(guion.vars.get('$w:L0016')).toBe(99)
  // Connecting a second session to the same interpreter takes the hooks over: the load below
  // reaches `b`, and `a` still waits for its first entry.
  const b = (await Partida.nueva(3)).conectar({ guion })
  guion.ejecutar(() => guion.bloque([{ cmd: 'load', args: [{ str: 'a2' }] }], [], 'x'))
  expect(cargar).toHaveBeenCalledOnce()
  expect([a._pend?.tipo, b._pend?.st]).toEqual(['nueva', 'a2'])
  // The front entry, 3, is the present area and isn't counted. So 2 is one step back, 1 is two,
  // and both 3 and the unknown 77 give 8.
  b.historial = [3, 2, 1, 0, 0, 0, 0, 0]
  const hace = (area: number) => {
    guion.bloque([{ cmd: 'func', args: [{ opt: 'a', v: [area] }] }], [], 'x')
    return guion.vars.resultado
  }
  expect([2, 1, 3, 77].map(hace)).toEqual([1, 2, 8, 8])
  // As a 16-bit word -3 is 0xfffd, stored low byte first: 253, then 255. It goes into the save
  // point of `b` alone.
  guion.vars.set('$w:G0400', -3)
  guion.bloque([{ cmd: 'varsave', args: [{ var: '$w:G0400' }] }], [], 'x')
  expect([b.punto.g[0x400], b.punto.g[0x401], a.punto.g[0x400]]).toEqual([253, 255, 0])
  b.desconectar()
  // After disconnecting, the interpreter still runs the load, but the session no longer hears of
  // it.
  guion.ejecutar(() => guion.bloque([{ cmd: 'load', args: [{ str: 'a3' }] }], [], 'x'))
  expect(b._pend?.st).toBe('a2')
})

/**
 * An empty object will do: the session only looks at whether there are rules at all, and null
 * means between two stages.
 */
const reglas = (): InventarioPartida['juego'] => ({})
test('what the radio’s own page stores is the session’s record, with place and frequency', async () => {
  const p = await Partida.nueva(2)
  const vocast: { op: { alGuardar?(d: unknown): unknown } } = { op: {} }
  p.conectar({ vocast })
  // No stage is entered here, so the save point is made by hand.
  p._checkpoint('a1')
  const guardada = vocast.op.alGuardar?.({ area: 'Dique', areaIdx: 3, freq: 30041, vars: {} })
  expect(guardada).toMatchObject({
    formato: 'qvr1-partida',
    area: 'Dique',
    areaIdx: 3,
    freq: 30041,
    guardados: 1,
  })
  p.desconectar()
  // The hook stays callable after disconnecting but hands the radio's record back unchanged.
  expect(vocast.op.alGuardar?.({ area: 'Dique' })).toEqual({ area: 'Dique' })
})

const inventario = () => ({
  juego: reglas(),
  vidaMax: 256,
  vida: 256,
  getVida() {
    return this.vida
  },
  // Clamped to the maximum, so the session has to set `vidaMax` before the life.
  setVida(n: number) {
    this.vida = Math.min(this.vidaMax, n)
  },
  resfriado: false,
  arma: -1,
  item: -1,
  armas: Array(10).fill(-1),
  armasMax: Array(10).fill(0),
  items: Array(24).fill(-1),
  itemsMax: [0, 0, 0],
  ...{ ambiente: 0, teskEstado: 0, teskTemp: 0, teskMax: 0, teskMin: 0, congeladas: false, racionTemp: 0 },
  ...{ calvedin: 0, usoRaciones: 0, dificultad: 0, nivelHistoria: 1, bomba: 0 },
  postura: () => 2,
  lados: [{ ultimo: -1 }, { ultimo: -1 }],
})

test('words and inventory follow each other; the script wins, and life stays below its maximum', async () => {
  const p = await Partida.nueva(2)
  const inv = inventario()
  p.setL(LV.Vitality, 300)
  p.setL(LV.Weapons, 12)
  // Connecting copies the words into the inventory: life 300 is clamped to 256, and the two limits
  // whose words are 0 become 9000 and -9000.
  p.conectar({ inventario: inv })
  expect([inv.getVida(), inv.teskMax, inv.teskMin, inv.dificultad]).toEqual([256, 9000, -9000, 2])
  inv.armas[0] = 11
  inv.armas[1] = 70_000
  // Both sides have now changed the first weapon, to 11 in the inventory and 20 in the script; the
  // word has to win. The second changed only in the inventory, so its word follows, cut to 16
  // bits: 70000 - 65536 = 4464.
  p.setL(LV.Weapons, 20)
  // Syncing waits until enough time has added up: nothing happens at 0.3, and at 0.6 both sides
  // are equal.
  p.tick(0.3)
  expect(inv.armas[0]).toBe(11)
  p.tick(0.3)
  expect([inv.armas[0], p.getL(LV.Weapons + 1), p.getL(LV.Vitality)]).toEqual([20, 70_000 & 0xffff, 256])
  expect(p.getL(LV.PlayerStance)).toBe(2)
  // Between two stages he has no life of his own.
  inv.juego = null
  inv.setVida(40)
  p.sincronizar()
  expect(p.getL(LV.Vitality)).toBe(256)
})

describe('a saved campaign isn’t spoilt', () => {
  // Reads the stored text directly, without the session's own checks; an unwritten slot gives
  // null.
  const auto = () => JSON.parse(guardadas.get('qvr_partida_auto') ?? 'null')
  beforeEach(() => {
    for (const st of ['a1', 'a2']) etapa(st, [])
  })

  test('by a death on the way out, nor by the life that he had before he came back', async () => {
    const inv = inventario()
    const p = (await Partida.nueva(2)).conectar({ inventario: inv })
    await p.alEntrarEscenario('a1')
    p.aplicarInventario(inv)
    // He dies while leaving. The point made in a2 must still hold a life he can go on with.
    inv.setVida(0)
    p.alSalirEscenario()
    await p.alEntrarEscenario('a2')
    expect(palabra(p.punto.l, LV.Vitality)).toBe(256)
    p.continuar()
    // After a continue the inventory is still that of the abandoned try. Its life and posture must
    // not flow back into the restored words when he leaves.
    inv.setVida(7)
    inv.postura = () => 1
    p.alSalirEscenario()
    await p.alEntrarEscenario('a2')
    expect([p.getL(LV.Vitality), p.getL(LV.PlayerStance)]).toEqual([256, 2])
  })

  test('by the next one, which begins while a stage entry still runs', async () => {
    const guion = new GuionVivo({})
    const p = (await Partida.nueva(2)).conectar({ guion })
    // Deliberately not awaited: the entry is still loading when its session is disconnected and
    // the next one starts. The automatic save it makes must be its own, with difficulty 2.
    const entra = p.alEntrarEscenario('a1')
    p.desconectar()
    const otra = (await Partida.nueva(4)).conectar({ guion })
    await entra
    expect([auto().dificultad, otra.dificultad]).toEqual([2, 4])
    // Saved before its first stage stands, it is as it began.
    expect(Partida.desdeDatos(otra.datos())).toMatchObject({ st: 'a1', dificultad: 4 })
  })

  test('by closing the page in another one', async () => {
    const p = await Partida.nueva(2)
    await p.alEntrarEscenario('a1')
    // A second session from the same record, as if the page were open twice. Its 600 seconds must
    // not replace the automatic save of the first.
    const vieja = Partida.desdeDatos(p.datos())
    await vieja.alEntrarEscenario('a1')
    vieja.tick(600)
    vieja.alCerrarPagina()
    expect(auto().segundos).toBe(0)
    p.tick(60)
    p.alCerrarPagina()
    // Restored from the automatic slot itself, this session may go on writing there: 60 seconds
    // from before and 60 of its own.
    const sigue = Partida.desdeDatos(auto())
    sigue.tick(60)
    sigue.alCerrarPagina()
    expect(auto().segundos).toBe(120)
  })
})

// Difficulty 2 picks the second name of a group. With no alerts the first rule holds, giving index
// 1; one alert breaks it, and the group that starts at 4 gives index 5, B2.
test('ranks and briefing flags come from the pack, and flags are saved', async () => {
  leerTablas({
    rangos: ['A1', { en: 'A2', es: 'Dos' }, 'A3', 'A4', 'B1', 'B2', 'B3', 'B4'],
    reglas: [{ grupo: 0, max: { alertas: 0 } }, { grupo: 4 }],
    briefing: { l: '$f:G00b2.0', z: '$f:G00b2.1', f: ['$f:G00b0.0', '$f:G00b0.1'] },
  })
  const p = await Partida.nueva(2)
  expect(p.rango).toMatchObject({ nombre: 'A2', indice: 1 })
  // A name may be a plain text or one per language, and it is looked up at each reading, so a
  // change of language shows at once.
  const lee = vi.spyOn(idioma, 'texto', 'get').mockReturnValue('es')
  expect(p.rango.nombre).toBe('Dos')
  lee.mockRestore()
  p.sumar(LV.EnemyWatchCount)
  expect(p.rango.nombre).toBe('B2')
  // Flags are kept as single bits: true and a text become 1, and the missing `z` becomes 0.
  p.ponerBriefing({ l: true, f: [0, 'x'] })
  p.punto.st = 'a1'
  expect(Partida.desdeDatos(p.datos()).briefing).toEqual({ l: 1, z: 0, f: [0, 1] })
})
