/*
 * Drives `GuionVivo` through the life of a stage: entry, `main`, restarts, loads, game over and
 * saved state. The tests build a small script document from helpers, enter a stage with it, and
 * then push time forward or call procedures. Results are read from callbacks, script variables and
 * the trace. `notas` gives the notes that have run as decimal digits in their order, so 32 means
 * note 3 and then note 2. Since `main` runs during entry, whatever it queued or spent is already
 * in effect when the first assertion runs.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { strcode } from '../comun/hash'
import { GuionVivo } from './guion_vivo'
import {
  actor,
  bloque,
  chara,
  cmd,
  entrar,
  id,
  jugador,
  nivel,
  nota,
  notas,
  opt,
  proc,
  TIC,
  v,
  ZONAS,
} from './pruebas_guion'
import type { ActorGuion, InfoCarga, Origen, RegistroSonido } from './tipos'

// The spies on `console.warn` replace a global, so they have to be undone before the next test.
afterEach(() => vi.restoreAllMocks())

test('each actor of the level record stands for one run of its statement', async () => {
  const creados: number[] = []
  // `push` answers the new length, so the callback records the name and reports true in one
  // expression.
  const crearActor = (a: ActorGuion) => creados.push(a.nombre) > 0
  const caja = chara(1, 'GLASS', 7)
  const doc = { main: [caja, caja], procs: { '0001': [caja] }, nivel: [1, 1] }
  const plenar = actor('GLASS', 8, { plenar: true })
  const g = await entrar(
    doc,
    { crearActor },
    { nivel: nivel([actor('GLASS', 7), plenar, actor('GLASS', 7)]) },
  )
  // The level has three actors, but the `plenar` one is left out before the comparison. Two remain
  // for the two numbers in `nivel`, and both belong to statement 1. The two statements in `main`
  // use up that budget of 2, which is why nothing has been created yet.
  expect(g.presupuestoBase.get(1)).toBe(2)
  expect(creados).toEqual([])
  g.correrProc(1)
  expect(creados).toEqual([7])
  // The restart fills the budget from its base of 2 again and the new run of `main` spends it. The
  // procedure's statement then finds nothing left and creates a second actor.
  g.hacerReinicio()
  g.correrProc(1)
  expect(creados).toEqual([7, 7])
})

// The first two cases fail on the length of the list, 1 or undefined against 2 actors. The third
// has the right length, so the check goes on to the types and names index 1.
test.each<[que: string, numeros: unknown, tipo: string, motivo: RegExp]>([
  ['another number of actors', [1], 'GLASS', /no coincide con el guion/],
  ['no list', undefined, 'GLASS', /no coincide con el guion/],
  ['another type', [1, 2], 'DOOR', /actor 1 no coincide/],
])(
  'a level that differs from its script (%s) leaves all creation to the script',
  async (_, numeros, tipo, motivo) => {
    const doc = { main: [chara(1, 'GLASS', 7), chara(2, 'GLASS', 7)], nivel: numeros }
    const g = await entrar(doc, {}, { nivel: nivel([actor('GLASS', 7), actor(tipo, 7)]) })
    expect(g.nivel).toBeNull()
    // A partial match must not leave a partial budget, or some statements would be taken as served
    // by actors that belong to others.
    expect(g.presupuesto.size).toBe(0)
    expect(g.traza.find(t => t.que === 'aviso')?.motivo).toMatch(motivo)
  },
)

test('the entry pass makes only what a level record cannot hold, and names the rest', async () => {
  const crearActor = vi.fn((_a: ActorGuion) => true)
  const efecto = vi.fn(() => true)
  const ascensor = actor('ELEVATOR', 3, { t: 5, espera: 4 })
  const doc = {
    main: [
      chara(1, 'GLASS', 1),
      chara(2, 'FADEIO', 2),
      chara(3, 'CINEMA', 9),
      chara(4, 'ELEVATOR', 3),
      chara(5, 'WATCHER', 4),
    ],
    nivel: [4, 5],
  }
  // Only statements 4 and 5 have level actors. The watcher is covered by the budget, while the
  // elevator is served by the script itself and so reaches `crearActor` even during entry. The
  // glass has no level actor and is merely noted in the trace.
  const g = await entrar(doc, { crearActor, efecto }, { nivel: nivel([ascensor, actor('WATCHER', 4)]) })
  expect(crearActor.mock.calls.map(([a]) => a.tipo)).toEqual(['ELEVATOR'])
  expect(efecto).toHaveBeenCalledOnce()
  const trazo = g.traza.filter(t => t.que !== 'chara').map(({ que, tipo, k }) => [que, tipo, k])
  expect(trazo).toEqual([
    ['entrada-sin-crear', 'GLASS', 1],
    ['escenario', undefined, undefined],
  ])
})

// The three cases reach the same `catch` by different ways: a value that is no document, a parse
// error inside an async function, and a rejected promise.
test.each([
  ['null', async () => null],
  ['no JSON', async () => JSON.parse('<html>')],
  ['missing', () => Promise.reject(new Error('404 x'))],
])('a document that is %s: the stage plays on without a script', async (_, cargarJSON) => {
  const error = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const g = new GuionVivo({ cargarJSON })
  expect(await g.cargarEscenario('salina')).toBe(false)
  // A tick without a script must still be possible, because the page keeps calling `actualizar`
  // whether or not the entry succeeded.
  g.actualizar(TIC, jugador(1.5))
  expect(String(error.mock.calls)).toContain('[guion] salina: ')
})

const jimaku = cmd('jimaku', opt('e', proc(1)))
const demora = cmd('delay', opt('t', 1), opt('p', proc(1)))
// In the first three cases a run of procedure 1 starts itself twice, so the runs would grow as 1,
// 2, 4, 8. The last case starts itself once, but adds 500 trap bindings per run.
test.each([
  [
    'procedures that call each other',
    [
      { call: 1, args: [] },
      { call: 1, args: [] },
    ],
  ],
  ['captions that start themselves', [jimaku, jimaku]],
  ['delays that start themselves', [demora, demora]],
  ['bindings for ever', [demora, ...Array(500).fill(cmd('trap', id(5), id(0), id(0), bloque()))]],
])('%s end, the log names the procedure, and the script goes on', async (_, sentencias) => {
  const error = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const g = await entrar({ main: [], procs: { '0001': sentencias, '0002': [nota(7)] } })
  g.correrProc(1)
  for (let i = 0; i < 20; i++) {
    g.actualizar(TIC, jugador())
    // A timer lets pending promise callbacks finish before the next tick, so loops that go through
    // them get their turn too.
    await new Promise(f => setTimeout(f))
  }
  expect(String(error.mock.calls)).toContain('[guion] salina, proc_1: ')
  // The endless work must be reported a few times at most, not once per dropped run.
  expect(error.mock.calls.length).toBeLessThan(4)
  g.actualizar(TIC, jugador())
  g.correrProc(2)
  expect(notas(g)).toBe(7)
})

test('a newer entry wins over one that still waits for its document', async () => {
  const listos: (() => void)[] = []
  // The promises stay open until the test settles them, which gives it control over the order in
  // which the documents arrive.
  const cargarJSON = (url: string) =>
    new Promise<unknown>(si => listos.push(() => si({ main: [nota(url.includes('bombas') ? 2 : 1)] })))
  const g = new GuionVivo({ cargarJSON })
  const vieja = g.cargarEscenario('salina')
  const nueva = g.cargarEscenario('bombas')
  // The newer stage gets its document first. When the older one arrives, its turn number 1 no
  // longer equals 2, so it answers false and its `main` never adds a digit 1.
  listos.reverse().forEach(f => {
    f()
  })
  expect([await vieja, await nueva, notas(g)]).toEqual([false, true, 2])
})

test('the preload is used once, for its own stage only', async () => {
  const cargarJSON = vi.fn(async () => ({}))
  const g = new GuionVivo({ cargarJSON })
  void g.precargar('salina')
  await g.cargarEscenario('salina')
  expect(cargarJSON.mock.calls).toEqual([['assets/guion/st/salina.json']])
  // The second preload is for another stage. Entering `salina` discards it and fetches anew, which
  // makes three requests: `salina`, `bombas`, `salina`.
  void g.precargar('bombas')
  await g.cargarEscenario('salina')
  expect(cargarJSON).toHaveBeenCalledTimes(3)
})

test('arriving tells the script where from, and a load by the script itself is not counted twice', async () => {
  // Index 12 is 0x000c, so the script starts with the value 1 in `$s:L000c`. The first arrival
  // must move that 1 to `$s:L0094`.
  const g = await entrar({ vars: { l: [[12, 1]] } })
  const llegar = (st: string, n = false) =>
    g.cargarEscenario(st, { entrada: 'partida', carga: { m: 0x1234, p: [100, 0, -200], n } })
  await llegar('bombas')
  const de = () => [g.vars.get('$s:L0094'), g.vars.get('$s:L000c')]
  expect(de()).toEqual([1, strcode('bombas')])
  expect([g.vars.get('$s:L000e'), g.vars.get('$w:L0014')]).toEqual([0x1234, -200])
  expect(g.sv.get('$s:L000e')).toBe(0x1234)
  g.vars.set('$b:G0000', 3)
  // `$s:L000c` already holds this stage's hash, so the 1 in `$s:L0094` survives. With `n` set no
  // save point is written either, and the 3 put into `$b:G0000` stays out of `sv`.
  await llegar('bombas', true)
  expect(de()).toEqual([1, strcode('bombas')])
  expect(g.sv.get('$b:G0000')).toBe(0)
  expect(g.historial).toEqual([strcode('bombas'), strcode('salina')])
})

test('a load beats a restart of the same tick, whichever comes first', async () => {
  for (const orden of [0, 1]) {
    const cargar = vi.fn()
    const reinicio = vi.fn()
    const ordenes = [cmd('load', 'bombas'), cmd('restart')]
    if (orden) ordenes.reverse()
    const g = await entrar(
      { main: ordenes.map(o => cmd('delay', opt('t', 5), opt('e', bloque(o)))) },
      { cargar, reinicio },
    )
    // Both delays fall due in the same tick. The restart is held back until the tick is over, so
    // the load is known by then, even when it ran second.
    g.update(0.2)
    expect([cargar.mock.calls.length, reinicio.mock.calls.length]).toEqual([1, 0])
    expect(g.traza.at(-1)?.que).toBe('restart-descartado')
  }
})

test('a game over drops delays but not those queued to survive it, nor what a trap queued', async () => {
  let muerto = false
  const doc = {
    zonas: ZONAS,
    main: [
      cmd('delay', opt('t', 9), opt('e', bloque(nota(1)))),
      cmd('delay', opt('t', 9), opt('g'), opt('e', bloque(nota(2)))),
      // A time below zero says the same, and `g` turns it.
      cmd('delay', opt('t', -9), opt('e', bloque(nota(4)))),
      cmd('delay', opt('t', -9), opt('g'), opt('e', bloque(nota(5)))),
      cmd('ntrap', id(5), id(0), opt('t', 8), opt('e', bloque(nota(3)))),
    ],
  }
  const g = await entrar(doc, { gameOverEnCurso: () => muerto })
  // The first tick finds the player in the zone, so `ntrap` queues its note before the game over
  // begins.
  g.actualizar(TIC, jugador(1.5))
  muerto = true
  g.actualizar(0.25, jugador(1.5))
  g.actualizar(0.25, jugador(1.5))
  // Notes 1 and 5 were cut. Notes 2 and 4 were queued during entry and run before note 3, which
  // the trap queued later.
  expect(notas(g)).toBe(243)
})

test('a restart runs the procedure it names, destroys what the script made and starts the songs', async () => {
  const destruirActor = vi.fn()
  const sonido = vi.fn<(r: RegistroSonido) => void>()
  const doc = {
    main: [cmd('sound', opt('b', 5, 6)), cmd('system', opt('a', proc(3)))],
    procs: {
      '0001': [chara(9, 'GLASS', 7), cmd('restart', opt('p', proc(2)), opt('s'))],
      '0002': [cmd('sound', opt('b', 7, 8)), nota(2)],
      '0003': [nota(3)],
    },
  }
  const g = await entrar(doc, { destruirActor, sonido, crearActor: () => true })
  g.correrProc(1)
  // Procedure 3 ran after entry and wrote the 3. The restart ran procedure 2 in place of `main`,
  // so `system` did not name procedure 3 again and no further digit follows.
  expect(notas(g)).toBe(32)
  expect(destruirActor).toHaveBeenCalledOnce()
  expect(g.creados).toEqual([])
  expect(sonido.mock.lastCall).toEqual([{ inicio: [7, 8] }])
  // The point saved on entry predates all notes. A 3 here shows that the option `s` saved again,
  // after procedure 3 but before procedure 2 added its digit.
  expect(g.sv.get('$i:G0100')).toBe(3)
})

test('a main that always restarts ends with a notice', async () => {
  const g = await entrar({ main: [cmd('restart')] })
  expect(g.traza.filter(t => t.que === 'aviso').map(t => t.motivo)).toEqual(['restart en bucle'])
  g.update(1)
  expect(g.t).toBe(7)
})

test('code started by a trap knows it, until a restart, a scene or a system procedure cuts the chain', async () => {
  const trampas: boolean[] = []
  const mesg = cmd('mesg', id(9), 1)
  const doc = {
    zonas: ZONAS,
    main: [
      cmd('system', opt('w', proc(1))),
      cmd(
        'trap',
        id(5),
        id(0),
        id(0x0dd2),
        bloque(mesg, cmd('delay', opt('t', 1), opt('e', bloque(mesg))), cmd('demo', opt('p', proc(1)))),
      ),
    ],
    procs: { '0001': [mesg] },
  }
  const g = await entrar(doc, { mensaje: (_d, _v, info) => trampas.push(info.trampa) > 0 })
  g.actualizar(TIC, jugador(1.5))
  // The scene's procedure is put off to a microtask, so it has to be let through before its
  // message can be counted.
  await Promise.resolve()
  expect(trampas).toEqual([true, false])
  // The player has not left the zone, so this tick brings only the delayed message, which still
  // counts as started by the trap. The weapon change then goes through a system procedure and does
  // not.
  g.actualizar(TIC, jugador(1.5))
  g.cambioArma(4)
  expect(trampas).toEqual([true, false, true, false])
})

test('a loop of delays knows the trap that began it, and its history does not grow', async () => {
  const origenes: (Origen | null)[] = []
  const bucle = { '0001': [cmd('mesg', id(9), 1), cmd('delay', opt('t', 1), opt('p', proc(1)))] }
  const g = await entrar(
    {
      zonas: ZONAS,
      main: [cmd('trap', id(5), id(0), id(0x0dd2), bloque({ call: 1, args: [] }))],
      procs: bucle,
    },
    { mensaje: (_d, _v, info) => origenes.push(info.origen) > 0 },
  )
  for (let i = 0; i < 9; i++) g.actualizar(TIC, jugador(1.5))
  const ultimo = origenes.at(-1)
  // The nine messages are one from the trap and eight from delays. A delay started by a delay
  // takes over its predecessor's `desde`, so the trap stays one step away however long the loop
  // runs.
  expect([origenes.length, ultimo?.tipo, ultimo?.desde?.tipo]).toEqual([9, 'delay', 'trampa'])
})

test('the trace keeps its last 400 entries', async () => {
  const g = await entrar({ main: [], procs: { '0001': [cmd('print', { arg: 1 })] } })
  for (let i = 0; i < 500; i++) g.correrProc(1, [i])
  expect(g.traza).toHaveLength(400)
  expect(g.traza.at(-1)).toMatchObject({ que: 'print', v: [499] })
})

test('a load writes the arrival and reports it; from an exit zone it is only recorded', async () => {
  const cargar = vi.fn<(st: string, info: InfoCarga) => void>()
  const load = cmd('load', 'bombas', opt('m', id(77)), opt('p', 1, 2, -3), opt('n'))
  const doc = {
    zonas: ZONAS,
    main: [cmd('trap', id(5), id(0), id(0), bloque(load, nota(9)))],
    procs: { '0001': [load] },
    nivel: [],
  }
  const salida = { zona: 5, cajas: [], destino: 'bombas' }
  const g = await entrar(doc, { cargar }, { nivel: nivel([], { salidas: [salida] }) })
  // The player starts outside the zone and then steps in, so that the trap sees an entry.
  g.actualizar(TIC, jugador(0))
  g.actualizar(TIC, jugador(1.5))
  expect(cargar).not.toHaveBeenCalled()
  expect(g.ultimaCarga).toMatchObject({ dest: 'bombas', zona: 5, info: { m: 77, p: [1, 2, -3], n: true } })
  // A load ends the block that it stands in, so the note behind it does not run, even when the
  // load was merely recorded.
  expect(notas(g)).toBe(0)
  g.correrProc(1)
  expect(cargar).toHaveBeenCalledOnce()
  expect(g.vars.get('$s:L000c')).toBe(strcode('bombas'))
})

test('continue puts back the save point, but of the link words only the first 156 bytes', async () => {
  const g = await entrar({
    main: [cmd('system', opt('c', proc(1)))],
    procs: { '0001': [{ eval: [v('w:L00a0'), 5, { op: 20 }] }] },
  })
  // Offset 0x10 is 16 and lies within the 156 bytes; 0xa0 is 160 and lies beyond them. The save
  // point holds 0 for all three, so the 5 that procedure 1 writes shows which word was left alone.
  for (const n of ['$w:G0010', '$w:L0010', '$w:L00a0']) g.vars.set(n, 7)
  g.continuar()
  expect(['$w:G0010', '$w:L0010', '$w:L00a0'].map(n => g.vars.get(n))).toEqual([0, 0, 5])
})

test('a stored script state comes back, whatever was put into it', async () => {
  const g = await entrar({ main: [] })
  g.vars.set('$w:G0010', 7)
  g.memoria.poner(5, 'a')
  // Going through JSON proves that the export holds plain data and can be stored as text.
  const copia: unknown = JSON.parse(JSON.stringify(g.exportarPartida()))
  const h = new GuionVivo()
  expect(h.importarPartida(copia)).toBe(true)
  expect([h.vars.get('$w:G0010'), h.historial, h.memoria.lista]).toEqual([
    7,
    [strcode('salina')],
    [{ freq: 5, nombre: 'a' }],
  ])
  expect(h.importarPartida(null)).toBe(false)
  // Damaged parts are dropped one by one instead of refusing the record: an index out of range,
  // entries that are no pairs, and lists that are too long, cut to 8 and 16.
  const roto = {
    vars: { g: [[1e9, 5], 'x', [4]], l: 3 },
    historial: ['x', ...Array(20).keys()],
    memoria: Array(50).fill({ freq: 1, nombre: 'b' }),
  }
  expect(h.importarPartida(roto)).toBe(true)
  expect([h.vars.exportar().g.length, h.historial.length, h.memoria.lista.length]).toEqual([0, 8, 16])
})
