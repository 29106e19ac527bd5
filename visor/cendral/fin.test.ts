/*
 * Plays rooms to their end, won or lost, and checks what follows: the ranking, the saved progress,
 * the results or the failed screen, and what a retry brings back. Many tests set the clock and the
 * bullets by hand, call `ganar` or `perder`, and let an exact number of ticks pass, since screens
 * appear and begin to listen on fixed ticks. Saved values live in a Map given to `montar`, so a
 * test can begin with old records and read what was written. Mode 4 is survival and mode 2 the
 * relay, where a room begins with what the one before left.
 */
import { describe, expect, test, vi } from 'vitest'
import type { Registro } from '../comun/leer'
import { guardiaPrueba, juegoPrueba, suelo, zqc } from '../juego/maqueta'
import { ponerPuntos, ponerTiempo } from './clear'
import { montar, sala } from './maqueta'

vi.spyOn(console, 'warn').mockImplementation(() => {})

/**
 * Three rooms in three modes share one content, with a limit of 900 ticks unless `vr` sets
 * another.
 */
const con = (vr: Registro = {}, mas: Parameters<typeof montar>[0] = {}) =>
  montar({
    archivos: Object.fromEntries(
      ['a', 'b', 'c'].flatMap(s => [0, 2, 4].map(m => [`vr/${s}_${m}.json`, sala({ limite: 900, ...vr })])),
    ),
    ...mas,
  })

// The ranking before, the new result; its place and the ranking after. Factory entries are negative.
test.each([
  ['time', [-3000, 3600, -4200], 3600, 1, [-3000, 3600, 3600]],
  ['time', [-3000, 3600, -4200], 4200, 2, [-3000, 3600, 4200]],
  ['time', [-3000, 3600, -4200], 4201, 3, [-3000, 3600, -4200]],
  ['time', [-3000, 3600, -4200], 0, 0, [0, -3000, 3600]],
  ['time', [-3000, 3600, -4200], -20, 3, [-3000, 3600, -4200]],
  ['points', [50, 40, 30], 40, 2, [50, 40, 40]],
  ['points', [50, 40, 30], 45, 1, [50, 45, 40]],
  ['points', [50, 40, 30], 30, 3, [50, 40, 30]],
  ['points', [-50, 40, 30], 51, 0, [51, -50, 40]],
] as const)('%s %j with %i: place %i', (que, antes, final, puesto, luego) => {
  // Copied because both functions change the list in place, and the last check reads it
  // afterwards.
  const lista: [number, number, number] = [...antes]
  // Times compare without their sign, so -4200 counts as 4200. An equal time takes the place and
  // pushes the old one down, while equal points go below: 40 against 50, 40, 30 gets index 2. The
  // result 3 means no place and an unchanged list, which is also what a negative time gets.
  expect((que === 'time' ? ponerTiempo : ponerPuntos)(lista, final)).toBe(puesto)
  expect(lista).toEqual(luego)
})

// Progress, and whether the results offer the next room: the menu opens it at 3.
test.each([
  [2, false],
  [3, true],
])('at progress %i: what the menu keeps locked is not offered', async (progreso, ofrece) => {
  // The second item, which belongs to room b, opens at 1 + 2 = 3, so the two cases lie on either
  // side of its threshold.
  const items = Array.from({ length: 120 }, (_, i) => ({ proc: i < 2 ? 1 : 0, abre: i + 2 }))
  const opciones = [{ tipo: 'reintentar' }, { tipo: 'siguiente', st: 'b' }, { tipo: 'menu' }]
  const { c, pasar } = montar({
    archivos: {
      'vr/menu.json': { entradas: ['a', 'b'].map(st => ({ st, modo: 1 })), orden: ['a', 'b'] },
      'vr/menu_items.json': { items, paginas: [{ primero: 0, n: 9, cursor: 3, padre: -1 }], texturas: {} },
      'vr/a_1.json': sala({ clear: { opciones } }),
    },
    guardado: new Map([['qvr_vr_progreso', String(progreso)]]),
  })
  await c.cargarSala('a', 1)
  pasar(100)
  c.ganar()
  pasar(100)
  expect([c.estado, c.opsClear[1] !== null]).toEqual(['clear', ofrece])
})

test('nobody hears the alarm that guards raise after the end, and the next round begins in calm', async () => {
  const { c, jugar, sonido } = con()
  await jugar()
  const J = juegoPrueba(zqc({ pisos: [suelo(-9, -9, 9, 9)] }), [])
  const alModo = vi.fn()
  // Set before the game is hooked, so that its calls pass through the mode, which lets 1 by and
  // holds back 2 once the room is lost.
  J.ctx.alModo = alModo
  c.engancharJuego(J)
  J.ponerModo(1)
  c.perder('visto')
  J.ponerModo(2)
  expect(alModo.mock.calls).toEqual([[1]])
  sonido.modo = 1
  await jugar()
  expect(sonido.modo).toBe(0)
})

describe('a cleared room', () => {
  const ranking = {
    vars: ['x', 'y', 'z'],
    inicial: [100, 200, 300].map(t => ({ t, def: true })),
  }

  test('keeps the record with its day, moves those below, and opens one more step of the menu', async () => {
    const guardado = new Map([
      ['qvr_vr_records', '{"y":{"t":150,"def":false,"fecha":9}}'],
      ['qvr_vr_progreso', '1'],
    ])
    const progreso = [
      [1, 2],
      [2, 3],
    ]
    const { c, jugar, sucesos, canciones } = con({ ranking, clear: { progreso } }, { guardado })
    await jugar()
    c.tiempo = 150
    c.ganar()
    const leer = (k: string) => JSON.parse(guardado.get(k) ?? 'null')
    // The new 150 equals the saved one and takes its place at y; the old one moves to z with its
    // own date, 9, and the factory's 300 drops out.
    expect(leer('qvr_vr_records')).toMatchObject({
      x: { t: 100, def: true },
      y: { t: 150, def: false, fecha: expect.any(Number) },
      z: { t: 150, def: false, fecha: 9 },
    })
    expect(leer('qvr_vr_records').y.fecha).toBeGreaterThan(9)
    // The pairs lead from 1 to 2 and from 2 to 3, yet one win takes a single step: progress is 2,
    // not 3.
    expect([leer('qvr_vr_progreso'), c.J?.activo, canciones.at(-1)]).toEqual([2, false, 0])
    expect(sucesos.map(s => s[0])).toEqual(['record', 'clear'])
    expect(sucesos[1]?.[1]).toEqual({ st: 'a', modo: 0, cuadros: 150, tiempo: 150, puesto: 1 })
  })

  test('takes ticks off for bullets that are left', async () => {
    const { c, jugar } = con({ ranking, tiro: { espera: 10 }, municion: { balas: 12 } })
    await jugar()
    c.tiempo = 180
    c.ganar()
    // 12 bullets at 10 ticks each take 120 off 180, and the 60 that remain beat the factory's 100.
    expect(c.resultado).toMatchObject({ cuadros: 180, final: 60, balas: 12, bono: 10, puesto: 0 })
  })

  test('shows its results, lets one choose from the ninetieth tick, and goes where the choice says', async () => {
    const opciones = [{ tipo: 'reintentar' }, { tipo: 'siguiente', st: 'b' }, { tipo: 'salir' }]
    const { c, jugar, pasar, hasta, llegar } = con({ clear: { opciones } })
    await jugar()
    c.ganar()
    // Counted from the win, the screen appears at tick 15, has settled by 85, ignores Enter at 89
    // and takes it at 90.
    pasar(14)
    expect(c.clear).toBeNull()
    pasar(1)
    expect([c.clear === null, c.clear?.estado]).toEqual([false, 2])
    pasar(70)
    expect(c.clear?.estado).toBe(0)
    pasar(4)
    c.entrada('Enter')
    expect(c.clear?.estado).toBe(0)
    pasar(1)
    c.entrada('Enter')
    expect(c.clear?.estado).toBe(3)
    while (!c.fade) pasar(1)
    expect(c.fade).toMatchObject({ modo: 'sale', total: 10 })
    pasar(15)
    await llegar()
    expect([c.st, hasta('juego') > 0]).toEqual(['b', true])
  })

  test.each([
    ['two options: none to go on', ['reintentar', 'salir'], ['reintentar', undefined, 'salir'], 1],
    [
      'an empty slot stays empty',
      ['reintentar', 'siguiente', null],
      ['reintentar', 'siguiente', undefined],
      2,
    ],
  ])('%s, and what is empty leads to the menu', async (_, tipos, quedan, vacia) => {
    const { c, jugar, pasar, llegar } = con({ clear: { opciones: tipos.map(tipo => tipo && { tipo }) } })
    await jugar()
    c.ganar()
    pasar(20)
    // Two options are spread over three slots with the middle one empty, while a null in the third
    // slot stays where it is.
    expect(c.opsClear.map(o => o?.tipo)).toEqual(quedan)
    c.elegirClear(vacia)
    await llegar()
    expect(c.estado).toBe('menu')
  })

  test('hears no finger once the choice is made', async () => {
    const { c, jugar, pasar } = con()
    // A row whose picture isn't in `img` can't be touched, so small ones are put there for the
    // touches to find.
    for (const id of ['8d82', '6dc8']) c.img.set(id, { width: 9, height: 9 } as HTMLCanvasElement)
    await jugar()
    c.ganar()
    pasar(95)
    const { sx, sy, ox, oy } = c.marco()
    const toca = (y: number) => {
      c.clic(ox + 160 * sx, oy + y * sy)
      pasar(1)
      return c.clear?.sel
    }
    // A touch on another row selects it, and one on the selected row chooses it. The third touch
    // has therefore made the choice, and the fourth can no longer move back to 5.
    expect([toca(172), toca(195), toca(195), toca(172)]).toEqual([5, 7, 7, 7])
  })

  test('of a run hands on its time and bullets, and the last one ranks the whole run', async () => {
    const auto = { clear: { automatico: { st: 'b' } }, municion: { balas: 20 } }
    const { c, jugar, pasar, llegar, sucesos } = con(auto)
    await jugar('a', 4)
    c.tiempo = 321
    Object.assign(c.J?.arma ?? {}, { balas: 1, reserva: 2 })
    c.ganar()
    pasar(45)
    await llegar()
    // 1 in the weapon and 2 in reserve make the 3 that arrive, instead of the 20 in the room's own
    // file.
    expect([c.st, c.tiempo, c.balasTotales]).toEqual(['b', 321, 3])

    await jugar('a', 2)
    c.tiempo = 300
    c.ganar()
    expect(sucesos.at(-1)?.[1]).toMatchObject({ tiempo: 300, puesto: 3 })
    await jugar('c', 2, { continuar: true })
    // 900 less the 300 ticks that the room before used up.
    expect(c.limite).toBe(600)
    c.tiempo = 200
    // The run is ranked by its sum, 300 + 200 = 500, though this room alone took 200.
    c.ganar()
    // 6300 is the best that comes with the pack.
    expect(sucesos.at(-1)?.[1]).toMatchObject({ cuadros: 200, tiempo: 500, puesto: 0 })
    expect(c.records.get('carrera_1')?.t).toBe(500)
  })

  test('that played itself is nobody’s record', async () => {
    const guardado = new Map<string, string>()
    const vr = sala({ ranking, sala: 'a', disco: { clave: 'x' }, clear: { progreso: [[0, 5]] } })
    const { c, hasta } = montar({ archivos: { 'vr/disco/x.json': vr }, guardado })
    c.demosTitulo = [{ clave: 'x', st: 'a', pasos: [] }]
    c.empezarDemoTitulo()
    await c.cola
    hasta('juego')
    c.ganar()
    // The file would raise progress from 0 to 5, so the 0 here shows that the demo's win wasn't
    // counted. The same mission, loaded the ordinary way below, is.
    expect([c.estado, c.progreso, c.superadas, [...guardado.keys()]]).toEqual(['clear', 0, [], []])
    c.salirDemo()
    await c.cargarMision('x')
    hasta('juego')
    c.ganar()
    expect([c.superadas, guardado.get('qvr_vr_disco_superadas')]).toEqual([['x'], '["x"]'])
  })
})

describe('a lost room', () => {
  // Ticks until the failed screen, and whether one may go on from it.
  test.each([
    ['seen', 10, false],
    ['out of time', 4, false],
    ['out of time in survival', 4, true],
  ])('%s: the screen comes after %i ticks', async (que, ticks, soloSalir) => {
    const g = guardiaPrueba([{ p: [3, 4] }])
    const { c, jugar, pasar, sucesos } = con({}, { guardias: [g] })
    await jugar('a', que.endsWith('survival') ? 4 : 0)
    if (que === 'seen') {
      c.J?.ponerMarca(g, 1)
      expect(c.estado).toBe('juego')
      c.J?.ponerMarca(g, 0)
      // Who comes second isn't the one that he turns to.
      c.descubierto('camara', c.ctx.camara.position)
      g.o.position.set(0, 0, 0)
    } else c.perder('tiempo')
    pasar(5)
    expect(sucesos.map(s => s[0])).toEqual(['derrota'])
    pasar(1)
    if (que === 'seen') expect(sucesos[1]).toEqual(['girar', { dx: 3, dz: 4 }])
    // Six ticks have gone by, so when he was seen this stops at nine, one short of the screen. In
    // the cases of four ticks the screen is up already, and just its presence is checked, not its
    // exact tick.
    pasar(ticks - 7)
    expect(c.over === null).toBe(que === 'seen')
    pasar(1)
    expect([c.over?.d.sinContinue, c.over?.d.quien, c.congelado]).toEqual([
      soloSalir,
      que === 'seen' ? 'guardia' : null,
      false,
    ])
    for (let i = 0; i < 100; i++) c.actualizar(0.1)
    expect([c.over?.eligiendo, c.congelado]).toEqual([true, true])
  })

  test('a death is told by the page; without its screen, by the mode’s own', async () => {
    const gameOver = vi.fn()
    for (const ctx of [{ gameOver }, {}]) {
      const { c, jugar, pasar } = con({}, { ctx })
      await jugar()
      c.J?.ctx.gameOver?.()
      pasar(29)
      expect([c.estado, c.over]).toEqual(['derrota', null])
      pasar(1)
      expect([c.estado, c.over === null]).toEqual('gameOver' in ctx ? ['gameover', true] : ['derrota', false])
      // The state 'gameover' has no entry among the keys, so the press is left to the page, while
      // 'derrota' takes every key.
      expect(c.entrada('Enter')).toBe(c.estado === 'derrota')
    }
    expect(gameOver).toHaveBeenCalledOnce()
  })

  test('being seen ends nothing where the room says so', async () => {
    const g = guardiaPrueba([{ p: [3, 4] }])
    const { c, jugar } = con({ visto_falla: false }, { guardias: [g] })
    await jugar()
    c.J?.ponerMarca(g, 0)
    expect([c.estado, c.visto]).toEqual(['juego', null])
  })

  type C = ReturnType<typeof montar>['c']
  // From where one begins again, and the room, its time and the bullets that one finds then.
  test.each<[string, (c: C) => void, string, number, number]>([
    ['the failed screen', c => c.over?.d.alSeguir(), 'b', 500, 7],
    ['the page’s own screen', c => c.reintentar(), 'b', 100, 7],
    ['the results', c => c.reintentar({}), 'b', 100, 7],
    ['the pause', c => c.reintentarPausa(), 'a', 0, 25],
  ])('survival goes on from %s', async (_, hacer, st, tiempo, balas) => {
    // The room files give no bullets, so the 7 has to come from what the run had stored, and the
    // 25 from a run begun anew.
    const { c, jugar, pasar, llegar } = con({ municion: { balas: 0 } })
    await jugar('a', 4)
    Object.assign(c.carrera ?? {}, { acumulado: 100, municion: 7 })
    await jugar('b', 4, { continuar: true })
    c.tiempo = 500
    Object.assign(c.J?.arma ?? {}, { balas: 0, reserva: 0 })
    c.perder('visto')
    pasar(10)
    hacer(c)
    await llegar()
    // The failed screen carries the 500 ticks on, a retry returns to the 100 gathered before this
    // room, and the pause starts the whole run again in room a.
    expect([c.st, c.modo, c.tiempo, c.balasTotales]).toEqual([st, 4, tiempo, balas])
  })

  test('a relay room gets back the time that it had, a mission what its run had at its door', async () => {
    const { c, jugar, llegar } = con()
    await jugar('a', 2)
    Object.assign(c.carrera ?? {}, { restante: 700 })
    await jugar('b', 2, { continuar: true })
    c.tiempo = 300
    c.perder('visto')
    c.reintentar()
    await llegar()
    // The limit is again the 700 that the room began with; the 300 ticks of the lost attempt
    // aren't taken from it.
    expect([c.limite, c.tiempo]).toEqual([700, 0])

    const disco = { inventario: { armas: [9], items: [], arma: 0 } }
    const mision = montar({ archivos: { 'vr/disco/x.json': sala({ acumula: true, disco }) } })
    await mision.c.cargarMision('x')
    mision.hasta('juego')
    mision.c.tiempo = 60
    mision.inventario.armas[0] = 4
    mision.c.ganar()
    await mision.c.cargarMision('x', { continuar: true })
    expect([mision.c.tiempo, mision.inventario.armas[0]]).toEqual([60, 4])
    mision.hasta('juego')
    // Time and bullets are both spoilt after the second start, so the 60 and the 4 must come from
    // what was kept at the door, and not from the 9 in the mission's file.
    mision.c.tiempo = 999
    mision.inventario.armas[0] = 0
    mision.c.perder('visto')
    mision.c.reintentar()
    await mision.llegar()
    expect([mision.c.tiempo, mision.inventario.armas[0]]).toEqual([60, 4])
  })
})
