/*
 * Walks a player through small trap zones and checks which bindings fire, how often and in what
 * order. The walks enter a stage whose `main` makes the bindings, feed player records to
 * `actualizar`, and compare the digits that fired code has appended to one variable. Each step
 * builds on the zones and latches left by the one before, so the order of the records matters.
 * Conditions are tested on bare bindings, without an interpreter.
 */
import { expect, test } from 'vitest'
import { ESTADO, H, PAD } from './nombres'
import { bloque, cmd, entrar, id, jugador, nivel, nota, notas, opt, TIC, ZONAS } from './pruebas_guion'
import type { AtaduraViva, Jugador } from './tipos'
import { condicion, estadoOrvek } from './trampas'

/**
 * Argument 3 is the event: `disparar` passes zone, who and event first, and scripts count from 1.
 */
const ENTRA = { expr: [{ arg: 3 }, H.ENTRAR, { op: 9 }] }
/** 1 on entering, 2 on leaving. */
const anota = bloque(cmd('if', ENTRA, bloque(nota(1)), opt('e', bloque(nota(2)))))
/**
 * Option `b` is an index into `BOTON_B`, where 0 is this button and 1 is the square.
 */
const O = { botones: PAD.CIRCULO }

test.each<[que: string, atadura: unknown, pasos: Jugador[], espera: number]>([
  [
    'a trap for any event',
    cmd('trap', id(5), id(0), id(0), anota),
    [jugador(0), jugador(1.5), jugador(1.5), jugador(0)],
    12,
  ],
  [
    'a trap for entering',
    cmd('trap', id(5), id(0), id(H.ENTRAR), anota),
    [jugador(1.5), jugador(1.5), jugador(0), jugador(1.5)],
    11,
  ],
  ['a trap for all zones', cmd('trap', id(H.TODO), id(H.TODO), id(H.ENTRAR), anota), [jugador(1.5)], 11],
  [
    'a repeating trap',
    cmd('ntrap', id(5), id(0), opt('r'), opt('e', anota)),
    [jugador(1.5), jugador(1.5), jugador(0)],
    112,
  ],
  [
    'a button re-arms though nobody wants its leave event',
    cmd('ntrap', id(5), id(0), opt('m', id(H.ENTRAR)), opt('b', 0), opt('e', anota)),
    [jugador(1.5, O), jugador(1.5, O), jugador(1.5), jugador(1.5, O)],
    11,
  ],
  ['a button outside', cmd('ntrap', id(5), id(0), opt('b', 0), opt('e', anota)), [jugador(0, O)], 0],
  ['another button', cmd('ntrap', id(5), id(0), opt('b', 1), opt('e', anota)), [jugador(1.5, O)], 0],
])('%s', async (_, atadura, pasos, espera) => {
  const g = await entrar({ zonas: ZONAS, main: [atadura] })
  for (const j of pasos) g.actualizar(TIC, j)
  expect(notas(g)).toBe(espera)
})

test('a fast display fires a repeating trap no more often, and loses no button; a pause fires nothing', async () => {
  const g = await entrar({
    zonas: ZONAS,
    main: [
      cmd('ntrap', id(5), id(0), opt('r'), opt('e', bloque(nota(1)))),
      cmd('ntrap', id(5), id(0), opt('b', 0), opt('m', id(H.ENTRAR)), opt('e', bloque(nota(3)))),
    ],
  })
  // A step of no time must not bring a check, or extra digits would appear.
  g.actualizar(0, jugador(1.5, O))
  // Eight quarter steps make two ticks and so two checks, not eight. The press lasts a single
  // quarter frame and has to be kept until a check, where the bindings run in the order they were
  // made: 1, then 3. The other check adds only a 1.
  for (let i = 0; i < 8; i++) g.actualizar(TIC / 4, jugador(1.5, i === 1 ? O : {}))
  expect(notas(g)).toBe(131)
})

test('who arrives in an exit has not entered it', async () => {
  const doc = { zonas: ZONAS, main: [cmd('trap', id(5), id(0), id(H.ENTRAR), anota)], nivel: [] }
  const salida = { zona: 5, cajas: [], destino: 'x' }
  const g = await entrar(doc, {}, { nivel: nivel([], { salidas: [salida] }) })
  // The first check puts the exit zone into the player's set without an event, so he counts as
  // already inside.
  g.actualizar(TIC, jugador(1.5))
  expect(notas(g)).toBe(0)
  // Leaving takes the zone out of the set, and the next arrival is a real entry.
  g.actualizar(TIC, jugador(0))
  g.actualizar(TIC, jugador(1.5))
  expect(notas(g)).toBe(1)
})

test('who leaves several zones at once leaves them in their own order, however he came in', async () => {
  const sale = cmd('trap', id(H.TODO), id(H.ORVEK), id(H.SALIR), bloque(nota({ arg: 1 })))
  const g = await entrar({ zonas: ZONAS, main: [sale] })
  // At 2.5 he is in zone 6 alone and at 1.5 in both, so he enters 6 before 5. `recordar` keeps the
  // set rising, which makes the exit give 56 and not 65.
  for (const x of [2.5, 1.5, 0]) g.actualizar(TIC, jugador(x))
  expect(notas(g)).toBe(56)
})

test('the player is tested at two heights, a guard at one', async () => {
  const zonas = {
    '5': [
      [
        [0, 1000, 0],
        [1000, 2000, 1000],
      ],
    ],
  }
  // The box starts 1 m above the floor: the player's upper point at 1100 mm is in it, the guard's
  // only one at 750 mm is not.
  const g = await entrar({ zonas, main: [] })
  const pos = { x: 0.5, y: 0, z: 0.5 }
  g.actualizar(TIC, jugador(0, { pos }), [{ nombre: 77, pos }])
  expect([g.adentro.get(H.ORVEK)?.size, g.adentro.get(77)?.size]).toEqual([1, 0])
  // Crouching lowers the points to 250 and 550 mm, so he leaves the zone without taking a step.
  g.actualizar(TIC, jugador(0, { pos, estado: ESTADO.SQUAT }))
  expect(g.adentro.get(H.ORVEK)?.size).toBe(0)
})

test('zones that somebody adds to the table count from the next check', async () => {
  const g = await entrar({ main: [cmd('trap', id(H.TODO), id(0), id(H.ENTRAR), anota)] })
  g.actualizar(TIC, jugador(1.5))
  // The index is kept between checks, so this addition must mark it `caduco` or bring a new table
  // object; otherwise the next check would still find no zone.
  g.zonas['5'] = [
    [
      [1000, 0, -1000],
      [2000, 2000, 1000],
    ],
  ]
  g.actualizar(TIC, jugador(1.5))
  expect(notas(g)).toBe(1)
})

/**
 * With `flags` 0 a binding has no condition and `condicion` is true at once, so each row sets the
 * bits it tests.
 */
const atadura = (mas: Partial<AtaduraViva>): AtaduraViva =>
  Object.assign(
    {
      k: 'proc',
      o: 1,
      cmd: 'ntrap',
      zona: 5,
      chara: 0,
      ev: 0,
      flags: 0,
      d: [0, 512],
      s: 0,
      b: 0,
      t: 0,
      disparada: false,
      mapa: null,
    } as const,
    mas,
  )

// Headings wrap at 4096: 4095 is 1 away from 0, and a difference equal to the width of 512 still
// passes. Looking in first person counts as standing free except in a duct, where the stricter
// mask applies.
test.each<[que: string, a: Partial<AtaduraViva>, j: Partial<Jugador>, espera: boolean]>([
  ['heading at the edge', { flags: 1, d: [1024, 512] }, { dir: 1536 }, true],
  ['heading past it', { flags: 1, d: [1024, 512] }, { dir: 1537 }, false],
  ['heading across zero', { flags: 1 }, { dir: 4095 }, true],
  ['standing free while moving', { flags: 2 }, { estado: estadoOrvek({ moviendo: true }) }, true],
  ['standing free while crouching', { flags: 2 }, { estado: estadoOrvek({ agachado: true }) }, false],
  [
    'standing free in first person',
    { flags: 2 },
    { estado: estadoOrvek({ primeraPersona: true }), primeraPersona: true },
    true,
  ],
  ['standing free in a duct', { flags: 2 }, { estado: ESTADO.INTRUDE, primeraPersona: true }, false],
  ['prone', { flags: 2, s: 2 }, { estado: estadoOrvek({ reptando: true }) }, true],
  [
    'knocking, not only pressed to the wall',
    { flags: 2, s: 6 },
    { estado: estadoOrvek({ pared: true }) },
    false,
  ],
  ['a button while not playable', { flags: 4 }, { ...O, estado: ESTADO.NOT_PLAYABLE }, false],
])('condition: %s', (_, a, j, espera) => {
  expect(condicion(atadura(a), jugador(0, j))).toBe(espera)
})

test('a crouched player learns of a trap that would fire if he stood up', async () => {
  const g = await entrar({
    zonas: ZONAS,
    main: [cmd('ntrap', id(5), id(0), opt('s', 0), opt('b', 0), opt('e', anota))],
  })
  const agachado = jugador(1.5, { estado: ESTADO.SQUAT })
  // No button is held and no tick has run: `trampaDePie` fills the index itself and assumes all
  // four buttons, so posture alone decides.
  expect(g.trampaDePie(agachado)).toBe(true)
  expect(g.trampaDePie(jugador(0, { estado: ESTADO.SQUAT }))).toBe(false)
  expect(g.trampaDePie(jugador(1.5))).toBe(false)
  // In a duct the answer is false even with the crouch bit set.
  expect(g.trampaDePie(jugador(1.5, { estado: ESTADO.SQUAT | ESTADO.INTRUDE }))).toBe(false)
})
