/*
 * Drives a mission through the callbacks that a script would use, with GuionDisco.cargar replaced,
 * and checks what changes in the room. `mision` loads a room, keeps the callbacks as `dice`, plays
 * on to the state juego and empties the recorded sounds and events, so that a test sees only what
 * it causes itself. From there the tests send messages or make actors, let ticks pass and look at
 * zones, goal, walls, bars, hung models, music and routes. Script positions are in millimetres,
 * those of the three.js objects in metres.
 */
import { Group, Object3D } from 'three'
import { expect, test, vi } from 'vitest'
import type { Registro } from '../comun/leer'
import type { ValorOpcion } from '../comun/tipos_nivel'
import { GuionDisco, type LlamadasSala } from '../guion_disco'
import { guardiaPrueba } from '../juego/maqueta'
import { montar, sala } from './maqueta'

vi.spyOn(console, 'warn').mockImplementation(() => {})

const [ORVEK, SALA] = [0x21ca, 0xed86]

/** A mission in play whose script does nothing by itself; `dice` is what a script may say. */
async function mision(vr: Registro = {}, mas: Parameters<typeof montar>[0] = {}, actores: Registro[] = []) {
  // Filled by the replaced loader while cargarMision runs, hence the definite assignment; reading
  // it sooner would give undefined.
  let dice!: LlamadasSala
  const cargar = vi.spyOn(GuionDisco, 'cargar').mockImplementation(async (_url, _vars, llamadas) => {
    dice = llamadas
    const guion = { correr: vi.fn(), cuadro() {}, atarTrampas() {}, trampa: vi.fn() }
    return guion as unknown as GuionDisco
  })
  const disco = { guion: 'g.json', ...(vr.disco as Registro | undefined) }
  const m = montar({
    archivos: { 'vr/disco/x.json': sala({ sala: 'a', ...vr, disco }, actores) },
    ...mas,
    ctx: { cuerpo: () => null, ...mas.ctx },
  })
  await m.c.cargarMision('x')
  cargar.mockRestore()
  m.hasta('juego')
  m.sonidos.length = m.sucesos.length = 0
  const guion = m.c.guion
  if (!guion) throw new Error('no script')
  const chara = (tipo: string, opts: Record<string, ValorOpcion[]> = {}, nombre = 9) =>
    dice.chara(tipo, nombre, opts)
  return { ...m, dice, chara, guion, trampa: vi.mocked(guion.trampa), correr: vi.mocked(guion.correr) }
}

test('who walks into a zone is told once, and a clear by it ends the tick’s test', async () => {
  const g = guardiaPrueba([{ p: [5, 5] }])
  // In millimetres: 0a spans -2 to 2 m and holds the player, 0b spans 4 to 6 m and holds the guard
  // at 5, 5.
  const zonas = {
    '0a': [
      [
        [2000, 1000, 2000],
        [-2000, 0, -2000],
      ],
    ],
    '0b': [
      [
        [4000, 0, 4000],
        [6000, 1000, 6000],
      ],
    ],
  }
  const { c, pasar, jugador, trampa } = await mision({ disco: { zonas, trampas: [{}] } }, { guardias: [g] })
  const oido = () => trampa.mock.calls.splice(0)
  pasar(3)
  expect(oido()).toEqual([
    [0x0a, 0x0dd2, ORVEK],
    [0x0b, 0x0dd2, 1],
  ])
  // 2.1 m is just past the edge at 2 m. The guard is switched off, so he is not tested and 0b
  // stays marked as holding him.
  jugador.position.x = 2.1
  g.inactivo = true
  pasar(3)
  expect(oido()).toEqual([[0x0a, 0xd5cc, ORVEK]])
  // Zones look half a metre above the feet.
  jugador.position.set(0, 0.6, 0)
  // Feet at 0.6 m put the probe at 1.1 m, over the box that ends at 1 m: still outside, so nothing
  // is told.
  pasar(1)
  expect(oido()).toEqual([])
  g.inactivo = false
  g.o.position.set(9, 0, 9)
  jugador.position.set(0, 0, 0)
  // The player is tested first and his entry wins the round inside the call, so the guard, now at
  // 9, 9, is not reported as having left 0b.
  trampa.mockImplementation(() => {
    c.ganar()
    return 1
  })
  pasar(1)
  expect([c.estado, oido()]).toEqual(['clear', [[0x0a, 0x0dd2, ORVEK]]])
})

test('messages of a script, one by one', async () => {
  const meta = { p: [0, 9000, 0], h: [5000, 0, 0], goal: { modelo: 'm', p: [0, 0, 0], oculta: true } }
  // Each case gets a mission of its own, because a clear or a loss would carry over into the next.
  const fresca = () => mision({ meta, tiro: { proc: '12' }, voz: 'v1' })
  type M = Awaited<ReturnType<typeof fresca>>
  const casos: [string, number, number, number[], (m: M) => unknown, unknown][] = [
    ['the goal opens', 0x4ae1, 0x8c8f, [], ({ c }) => [c.metaLista, c.meta?.visible], [true, true]],
    ['the goal moves', SALA, 0x11f8, [], ({ c }) => c.vr?.meta?.p, [5000, 0, 0]],
    ['one more', SALA, 0xbf4c, [], ({ c }) => c.cuenta, 1],
    ['the clock stops', SALA, 0x3041, [], ({ c }) => c.relojPausa, true],
    ['cleared', SALA, 0xa6f9, [], ({ c }) => c.estado, 'clear'],
    [
      'the goal by shooting',
      SALA,
      0x48c1,
      [],
      ({ c, correr }) => [correr.mock.calls, c.metaLista],
      [[[0x12]], true],
    ],
    ['lost', SALA, 0x586c, [], ({ c, sonidos }) => [c.causa, c.vozOver, sonidos], ['tiempo', null, [186]]],
    ['lost with a word', SALA, 0xeb2e, [], ({ c }) => [c.causa, c.vozOver], ['tiempo', 'v1']],
    ['nobody hears it', 0x7777, 0x7777, [1], ({ c }) => c.estado, 'juego'],
  ]
  for (const [que, a, mensaje, resto, mirar, esperado] of casos) {
    const m = await fresca()
    m.dice.mesg(a, mensaje, resto)
    expect([que, mirar(m)]).toEqual([que, esperado])
  }
})

test('a goal that a procedure opened shows its sign when the script says so later', async () => {
  const { c, dice } = await mision({
    tiro: { proc: '12' },
    meta: { p: [0, 0, 0], goal: { modelo: 'm', p: [0, 0, 0], oculta: true } },
  })
  dice.mesg(SALA, 0x48c1, [])
  expect([c.metaLista, c.meta?.visible]).toEqual([true, false])
  dice.mesg(0x4ae1, 0x8c8f, [])
  expect(c.meta?.visible).toBe(true)
})

test('the player is moved and looks where the scene looked', async () => {
  const mensajeOrvek = vi.fn()
  const { dice, sucesos } = await mision({}, { ctx: { mensajeOrvek } })
  mensajeOrvek.mockClear()
  dice.mesg(ORVEK, 0x89cb, [1000, 0, 1000])
  expect(sucesos).toEqual([])
  // From 1000, 1000 to 4000, 5000 is 3000 by 4000, length 5000: hence 0.6 and 0.8. Before this
  // call there was no point to look at, so the first message turned nobody.
  dice.camara([0, 0, 0], [4000, 500, 5000])
  dice.mesg(ORVEK, 0x89cb, [1000, 0, 1000])
  expect(sucesos).toEqual([['girar', { dx: 0.6, dz: 0.8 }]])
  expect(mensajeOrvek.mock.calls[1]).toEqual([0x89cb, [1000, 0, 1000]])
  dice.mesg(ORVEK, 0x1234, [])
  expect(mensajeOrvek).toHaveBeenCalledTimes(2)
})

test('walls of a script stand in the player’s way until it takes them off, or the room goes', async () => {
  const { c, chara, dice, paredes } = await mision()
  chara('DYNWALL', { p: [0, 0, 0, 1000, 0], h: [2000] })
  expect(paredes).toEqual([])
  chara('DYNWALL', { p: [0, 500, 0, 1000, 200, 0], h: [2000] }, 7)
  chara('DYNWALL', { p: [0, 0, 0, 1000, 0, 0], h: [2000] }, 8)
  expect([paredes.length, paredes.every(p => p.parent === c.grupo)]).toEqual([2, true])
  dice.mesg(7, 0x006b, [])
  expect(paredes).toHaveLength(1)
  c.limpiar3D()
  c.limpiar3D()
  expect([paredes, c.ctx.escena.children]).toEqual([[], []])
})

test('black bars come, stay as long as they are told, and go', async () => {
  const { c, chara, pasar, dice } = await mision()
  chara('CINEMA', { t: [45] })
  // Index i is read after i + 1 ticks. n reaches 15 at index 14; at index 44 n is 45, leaving
  // begins and counts its first tick at once, which gives 14/15; at index 58 the fifteenth such
  // tick removes the bars.
  const k = Array.from({ length: 60 }, () => {
    pasar(1)
    return c.barrasCine
  })
  expect([k[13]! < 1, k[14], k[43], k[44]! < 1, k[57]! > 0, k[58]]).toEqual([true, 1, 1, true, true, 0])
  expect(c.cinema).toBeNull()
  chara('CINEMA')
  pasar(400)
  expect(c.barrasCine).toBe(1)
  dice.mesg(9, 0xd420, [])
  pasar(15)
  expect(c.cinema).toBeNull()
})

test('models hang from whoever the script names, and go with the room', async () => {
  const cuerpo = new Group()
  const mano = new Object3D()
  mano.name = 'hueso_6'
  cuerpo.add(mano)
  const cargarGlb = vi.fn(async () => new Group())
  const { c, chara, respirar } = await mision(
    { modelos_guion: { '00ab': 'm.glb' } },
    { ctx: { cuerpo: () => cuerpo, cargarGlb } },
  )
  const { length } = c.grupo?.children ?? []
  chara('BELONG', { m: [0xab], c: [ORVEK] })
  // There is no hueso_30, so this one is loaded and dropped; 0xcd below has no file and loads
  // nothing. With the WALL that makes three loads and one model on the hand.
  chara('BELONG', { m: [0xab], c: [ORVEK], u: [30] })
  chara('BELONG', { m: [0xcd], c: [ORVEK] })
  chara('WALL', { m: [0xab], p: [1000, 0, 2000], d: [0, 1024, 0] })
  await respirar()
  expect([mano.children.length, cargarGlb.mock.calls.length]).toEqual([1, 3])
  const puesto = c.grupo?.children.at(-1)
  expect([c.grupo?.children.length, puesto?.position.toArray()]).toEqual([(length ?? 0) + 1, [1, 0, 2]])
  // Still loading when the room closes, so it must not be hung afterwards; the one already there
  // goes too.
  chara('BELONG', { m: [0xab], c: [ORVEK] })
  c.cerrar()
  await respirar()
  expect(mano.children).toEqual([])
})

test('the song changes at once only when the pair is another one', async () => {
  const { dice, canciones, codigos, sonido } = await mision()
  canciones.length = 0
  const musica = (op: Registro) => dice.musica(op)
  // The pair is the one already set, so nothing plays; the next call lacks `n` and is only stored.
  musica({ b: [1, 1], n: true })
  musica({ b: [3, 4] })
  expect([canciones, sonido.canciones]).toEqual([[], [3, 4]])
  musica({ b: [5, 6], n: true })
  sonido.modo = 2
  musica({ b: [7, 8], n: true })
  // Song 0 counts as a song, and -2 is sent as unsigned 32 bits, 0xfffffffe.
  musica({ s: 0, c: 0x0a, x: -2 })
  expect([canciones, codigos]).toEqual([
    [5, 8, 0],
    [0x01ffff0a, 0xfffffffe],
  ])
})

test('guards change their round, and actors have procedures of their own', async () => {
  const g = guardiaPrueba([{ p: [5, 5] }])
  const { c, dice, correr } = await mision(
    { rutas: { 2: [{ p: [1000, 0, 0], cmd: 8 }], 3: [] } },
    { guardias: [g] },
  )
  // Route 3 is empty and leaves his nodes as they were.
  dice.mesg(1, 0x430f, [3])
  expect(g.nodos[0]?.cmd).toBe(0)
  c.J?.rutaNodo?.(g, 2)
  expect([g.nodos.length, g.nodos[0]?.cmd, g.think.t3]).toEqual([1, 8, 1])
  expect(c.procActor({ opts: { e: [3, { proc: 0x21 }] } }, 'e')).toBe(true)
  expect(c.procActor({ opts: { e: [3] } }, 'e')).toBe(false)
  expect(correr.mock.calls).toEqual([[0x21]])
})
