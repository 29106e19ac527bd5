/*
 * These tests play small made-up scripts on a running stage and check what reaches the page's
 * callbacks and what the stage remembers. Most build a script from the helpers, enter the stage
 * with `entrar`, run procedures with `correrProc`, and then read the spies or the notes. `notas`
 * gives the notes as the decimal digits of one number in the order they ran, so 31 means that 3
 * came before 1. An expected number thus checks both which procedures ran and their order.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { Actor } from '../comun/tipos_nivel'
import { H } from './nombres'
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
import type { ActorGuion, InfoMensaje, OpcionesVivo } from './tipos'

// Some tests silence `console.warn` through a spy, which would otherwise stay in place for the
// tests after them.
afterEach(() => vi.restoreAllMocks())

/** Runs statements as a procedure of a stage that is being played. */
async function jugar(sentencias: unknown[], op: OpcionesVivo = {}, doc: object = {}, lv = nivel([])) {
  // Procedure 1 holds the statements under test. Procedure 2 notes a plain 2, and procedure 3
  // notes its first argument, so a digit shows who ran and with what.
  const g = await entrar(
    { nivel: [], ...doc, procs: { '0001': sentencias, '0002': [nota(2)], '0003': [nota({ arg: 1 })] } },
    op,
    { nivel: lv },
  )
  g.correrProc(1)
  return g
}

// Each row gives a statement and the part of the actor that must come out of it. The lift starts
// between 0 and 3000, at 1500, and between 0 and -101 at -50. The thirteen values 0 to 12 make two
// copies of six numbers, and the thirteenth is dropped.
test.each<[que: string, sentencia: unknown, espera: Partial<Actor>]>([
  [
    'a lift half way',
    chara(1, 'ELEVATOR', 5, opt('s', 0, 0, 0), opt('e', 0, 3000, -101), opt('i', -150), opt('w', id(9))),
    {
      p: [0, 1500, -50],
      espera: 9,
      elevador: { s: [0, 0, 0], e: [0, 3000, -101], c: 300, i: 150, x: 0, snd: [184, 185, 186], per: 8 },
    },
  ],
  [
    'copies in groups of six',
    chara(1, 'PUT_OBJECT', 5, opt('s', ...Array(13).keys())),
    {
      instancias: [
        { p: [0, 1, 2], d: [3, 4, 5] },
        { p: [6, 7, 8], d: [9, 10, 11] },
      ],
    },
  ],
  [
    'a script wall',
    chara(1, 'DYNWALL', 5, opt('p', 1, 2, 3, 4, 5, 6)),
    { p: [1, 2, 3], pared: { a: [1, 2, 3], b: [4, 5, 6], h: 2000 } },
  ],
  [
    'loose values and resolved options',
    chara(1, 'GLASS', 5, 7, v('w:L0010'), opt('d', 1, 2, 3), opt('e', proc(4), id(6), bloque())),
    {
      valores: [7, 0],
      d: [1, 2, 3],
      sinLugar: true,
      opts: { d: [1, 2, 3], e: [{ proc: 4 }, { id: 6, n: null }, null] },
    } as Partial<ActorGuion>,
  ],
  ['a type without a name', { cmd: 'chara', k: 1, args: [id(0x1a2), id(5)] }, { tipo: '#1a2', nombre: 5 }],
])('chara: %s', async (_, sentencia, espera) => {
  const crearActor = vi.fn((_a: ActorGuion) => true)
  await jugar([sentencia], { crearActor })
  // Only the fields named in the row are compared, so an actor may carry more than the row says.
  expect(crearActor.mock.calls[0][0]).toMatchObject(espera)
})

test('a script actor takes its level twin as a template, without the marks of its use', async () => {
  const crearActor = vi.fn((_a: ActorGuion) => true)
  const vidrio = actor('GLASS', 5, { modelo: 'a.glb', p: [1, 2, 3], evento: true, mapa: 4 })
  const g = await entrar(
    { main: [], procs: { '0001': [chara(1, 'GLASS', 5)] }, nivel: [1] },
    { crearActor },
    { nivel: nivel([vidrio]) },
  )
  // The mark is set after entry and before the procedure runs, so it is on the level's actor when
  // the script takes it as a template.
  vidrio._extra = {}
  g.correrProc(1)
  const [a] = crearActor.mock.calls[0]
  expect(a).toMatchObject({ modelo: 'a.glb', p: [1, 2, 3], mapa: 4, ctx: 'proc_1', guion: true })
  expect(a).not.toHaveProperty('_extra')
  expect(a).not.toHaveProperty('evento')
})

test('a guard waits for his route; after a restart he is no longer wanted', async () => {
  // Receives the resolver of the route file's promise, so that the test decides when the route
  // arrives.
  let soltar = (_: unknown) => {}
  const crearActor = vi.fn((_a: ActorGuion) => true)
  const lv = nivel([], {
    mapas: [{ id: 1, piezas: [], modelos: [], zqc_json: ['niveles/salina/suelo.json'] }],
  })
  const doc = { nivel: [], procs: { '0001': [chara(1, 'WATCHER', 5, opt('r', 1))] } }
  // The stage's own script resolves at once, while other files stay pending until `soltar` is
  // called.
  const cargarJSON = (url: string) =>
    url.includes('/st/') ? Promise.resolve(doc) : new Promise<unknown>(si => (soltar = si))
  const g = await entrar(doc, { crearActor, cargarJSON }, { nivel: lv })
  g.correrProc(1)
  // The restart falls between two requests for the same guard, both made while the route is still
  // pending. Only one actor may come of them.
  g.hacerReinicio()
  g.correrProc(1)
  // Option `r` is 1, so the second route is taken. Its null entry and the point whose `p` is no
  // list are dropped, and the guard stands on the first point left.
  soltar({ rutas: [{}, { puntos: [{ p: [7, 8, 9], cmd: 3 }, null, { p: 'x' }] }] })
  expect(await g.creados[0].listo).toBe(true)
  expect(crearActor).toHaveBeenCalledOnce()
  expect(crearActor.mock.calls[0][0]).toMatchObject({ p: [7, 8, 9], puntos: [{ p: [7, 8, 9], cmd: 3 }] })
})

test('what nobody can build or take is counted, and a failing callback does not stop the script', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => null)
  const falla = () => {
    throw new Error('no')
  }
  // The refused actor and the message whose callback throws are both counted. The `light` callback
  // throws too but adds no count, and the note 4 shows that the script reached its end.
  const g = await jugar(
    [chara(1, 'GLASS', 5), cmd('mesg', id(0x1ff), 1), cmd('light', opt('a', 1, 2, 3)), nota(4)],
    { crearActor: () => false, mensaje: falla, luz: falla },
  )
  // The counts are read only once the actor's creation has settled.
  await g.creados[0].listo
  expect(g.sinSoporte).toEqual({ 'chara GLASS': 1, 'mesg #1ff': 1 })
  expect(notas(g)).toBe(4)
})

test('KILL marks the script actors of the name dead; message values keep their 32 bits', async () => {
  const mensaje = vi.fn((_d: number, _v: readonly number[], _i: InfoMensaje) => false)
  const g = await jugar([chara(1, 'GLASS', 5), cmd('mesg', id(0x10005), id(H.KILL), -70000, 'x')], {
    mensaje,
    crearActor: () => true,
  })
  // The actor is dead although the page's callback answered false to the message.
  expect(g.creados[0].muerto).toBe(true)
  // The target 0x10005 is cut to its low 16 bits, 5. The value -70000 would not survive such a cut
  // and arrives whole, and the text counts as 0.
  expect(mensaje.mock.calls[0].slice(0, 2)).toEqual([5, [H.KILL, -70000, 0]])
})

test('a commander runs its procedures before anything else, and others when no guard is left', async () => {
  const crear = chara(1, 'COMMANDER', 5, opt('c', proc(3)), opt('n', proc(2)), opt('z', proc(2)))
  const g = await jugar([], {}, { main: [crear], nivel: [1] }, nivel([actor('COMMANDER', 5)]))
  expect(notas(g)).toBe(20)
  // The first call finds option `z` and notes another 2, turning 20 into 202. The second answers 0
  // and adds nothing, so the procedure runs once.
  expect([g.sinGuardias(), g.sinGuardias(), notas(g)]).toEqual([1, 0, 202])
})

test('scenes release their procedure: failed, without data, and played by the page before or after', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => null)
  const demo = vi.fn(() => Promise.reject(new Error('no')))
  const pide = (s: number, p: number) => cmd('demo', opt('s', s), opt('p', proc(p)))
  const g = await entrar(
    {
      main: [pide(7, 1), pide(7, 2), pide(8, 3)],
      procs: { '0001': [nota(1)], '0002': [nota(2)], '0003': [nota(3)], '0004': [pide(-1, 1), pide(8, 2)] },
    },
    { demo },
    { demosVisor: [{ demo: 7 }, { demo: 7, st: 'salina' }, { demo: 8, st: 'otra' }] },
  )
  // A timer turn lets the rejected promises settle before the notes are read.
  const paso = () => new Promise(si => setTimeout(si))
  await paso()
  // The page plays scene 7 itself, so both requests for it wait. Scene 8 is listed for another
  // stage, so the callback is asked, fails, and procedure 3 runs all the same.
  expect([demo.mock.calls.length, notas(g)]).toEqual([1, 3])
  g.demosTerminadas([{ demo: 7 }])
  expect(notas(g)).toBe(31)
  // Scene 7 is listed twice, and each end releases one request: procedure 1 before, procedure 2
  // now. The unknown 9 does no harm.
  g.demosTerminadas([7, 9])
  expect(notas(g)).toBe(312)
  g.correrProc(4)
  await paso()
  expect(notas(g)).toBe(31212)
})

test('a voice runs its procedure at its end, unless it was cut', async () => {
  const fines: (() => void)[] = []
  const g = await entrar({
    procs: { '0001': [cmd('sound', opt('v', { arg: 1 }), opt('f', proc(2)))], '0002': [nota(2)] },
  })
  g.vocast = {
    reproducirVoz: () => new Promise(si => fines.push(() => si(true))),
    pararVozJuego: () => null,
    estadoVoz: () => 2,
    resetLlamada: () => null,
    llamadaEntrante: () => null,
  }
  g.correrProc(1, [5])
  g.correrProc(1, [6])
  // Two lines are under way here, and `cmdSound` keeps only the latest as the current one. Both
  // promises then end, yet the result is 2 and not 22, so just one procedure ran.
  g.cancelarVoz()
  for (const fin of fines) fin()
  // The ends are handled in promise callbacks, which need a turn before the notes are read.
  await Promise.resolve().then(() => null)
  expect(notas(g)).toBe(2)
})

test('cut-ins end in time, by a message, or by a button when they allow it', async () => {
  const finCorte = vi.fn()
  const corte = (nombre: number, ...x: unknown[]) => chara(nombre, 'CAT_IN', nombre, opt('t', 30), ...x)
  const g = await jugar([corte(5, opt('e', proc(2))), corte(6, opt('m', 1)), corte(7)], {
    finCorte,
    efecto: () => true,
  })
  g.actualizar(TIC * 7, jugador())
  expect(g.catInYa(5)).toBe(true)
  expect(notas(g)).toBe(0)
  // The button comes after eight of the thirty ticks. It ends cut-ins 5 and 6, while 7, which has
  // neither `e` nor `m`, is left for its time to run out.
  g.actualizar(TIC, jugador(0, { botones: 0x20 }))
  expect(notas(g)).toBe(2)
  expect(finCorte.mock.calls.flat()).toEqual([
    { nombre: 5, m: false },
    { nombre: 6, m: true },
  ])
  for (let i = 0; i < 5; i++) g.update(0.25)
  expect([g.catInYa(5), g.catInYa(7)]).toEqual([false, false])
})

test('actors run the code that their statement names', async () => {
  const main = [
    chara(1, 'ITEM', 5, opt('e', proc(2))),
    chara(2, 'ELEVATOR', 6, opt('p', proc(3))),
    chara(3, 'ITEM', 7, opt('x', 0)),
  ]
  const actores = [actor('ITEM', 5), actor('ELEVATOR', 6), actor('ITEM', 7)]
  const g = await jugar([], {}, { main, nivel: [1, 2, 3] }, nivel(actores))
  expect(actores.map(a => g.alTomarItem(a))).toEqual([true, false, false])
  expect(g.alElevador(actores[1], 4)).toBe(true)
  // The item's procedure noted 2, and the lift's procedure noted the 4 it was given as argument.
  expect(notas(g)).toBe(24)
})

test('the alert procedure hears 2 for an alert and 1 for the search after it', async () => {
  const g = await jugar([cmd('system', opt('a', proc(3)))])
  // Four calls leave only the three digits 2, 1 and 0, so one of them runs nothing.
  for (const modo of [1, 2, 'fin', 0]) g.alerta(modo)
  expect([notas(g), g.alertaArg]).toEqual([210, 0])
})

test('func answers its questions in their order', async () => {
  const g = await entrar(
    {
      procs: {
        '0001': [cmd('func', opt('a', 99), opt('s'))],
        '0002': [cmd('func', opt('m', 1))],
        '0003': [cmd('func', opt('p', 5, 1, 2, 3, id(H.SALIR)))],
      },
      nivel: [],
    },
    {},
    { nivel: nivel([]) },
  )
  g.actualizar(TIC, jugador(1.2346, { dir: 1024 }))
  // The player faces 1024, yet the answer is 0: `a` is asked after `s` whatever their order in the
  // statement, and 99 is not in the history.
  expect(g.correrProc(1)).toBe(0)
  expect(g.vars.get('$w:L0010')).toBe(1235)
  expect(g.correrProc(2)).toBe(1)
  g.correrProc(3)
  // The last value is the leave code, which turns the photo's code 5 into 0 but keeps the
  // position.
  expect(g.fotoFantasma).toEqual({ codigo: 0, pos: [1, 2, 3] })
})

test('on entry sound and map send only what the page does not do itself; cameras of traps stay silent', async () => {
  const [sonido, mapa, camara, luz] = [vi.fn(), vi.fn(), vi.fn(), vi.fn()]
  const todo = [
    cmd('sound', opt('b', 5, 6), opt('e', 0, 63, 9)),
    cmd('map', opt('a', 3), opt('p', 4), opt('b', 1, 2, 3)),
    cmd('camera', opt('s', 1, 2), opt('z', 1)),
    cmd('light', opt('d', 1)),
  ]
  // The same four commands stand in the main code, run on entry, and in a trap that the player
  // sets off later.
  const g = await entrar(
    { zonas: ZONAS, main: [...todo, cmd('trap', id(5), id(0), id(0), bloque(...todo))] },
    { sonido, mapa, camara, luz },
  )
  expect([sonido, mapa].map(f => f.mock.calls)).toEqual([
    [[{ e: { pan: 0, vol: 63, id: 9 } }]],
    [[{ fondo: [1, 2, 3] }]],
  ])
  expect(luz).not.toHaveBeenCalled()
  g.actualizar(TIC, jugador(1.5))
  expect(sonido.mock.lastCall).toEqual([{ b: [5, 6], e: { pan: 0, vol: 63, id: 9 } }])
  expect(mapa.mock.lastCall).toEqual([{ agregar: [4], fondo: [1, 2, 3], actual: [3] }])
  expect(luz.mock.lastCall).toEqual([{ d: [1, 0, 0] }])
  expect(camara).not.toHaveBeenCalled()
})
