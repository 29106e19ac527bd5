/*
 * Steps the script's actors through a mock stage and checks what they do to floors, sounds, doors,
 * procedures and the player's view. A fresh Maqueta is made before each test; the test creates its
 * actor, sends messages or moves the player, and often counts ticks exactly, so a shift of one
 * tick shows. The last group needs no ticks: it calls the message handler directly, with a context
 * made by hand.
 */
import { Group, type Mesh, Object3D, PerspectiveCamera, Vector3 } from 'three'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ActorExtra } from '../actores_extra'
import { actorPrueba, Maqueta } from '../actores_extra/maqueta'
import { servirArchivos } from '../comun/paquete_falso'
import { ponerRegistrador } from '../comun/registro'
import type { ActorGuion } from '../guion_vivo'
import { H } from '../guion_vivo'
import { type ContextoMensajesExtra, manejadorMensajesExtra } from './index'

const ABRE = 0x418b
const CIERRA = 0x3a02
const { ON2, OFF2 } = H

let m: Maqueta
const avisos: string[] = []
beforeEach(() => {
  avisos.length = 0
  ponerRegistrador((_, t) => void avisos.push(t))
  vi.stubGlobal('fetch', servirArchivos())
  m = new Maqueta()
})
afterEach(() => {
  m.E.destruir()
  ponerRegistrador(null)
  vi.unstubAllGlobals()
})

const mensaje = (...v: number[]) => m.E.mensaje(7, v)
const N = (id: number) => ({ id, n: null })
/** Heights of the unseen floors that one can stand on now. */
function pisos(): number[] {
  const alturas: number[] = []
  // World matrices are otherwise renewed at rendering, so they are brought up to date before
  // heights are read. Hidden objects and their children are left out, and sinColision must be
  // exactly false. Only the first vertex is measured, which is enough for a level floor.
  m.din.mundo.updateMatrixWorld(true)
  m.din.mundo.traverseVisible(o => {
    if (!o.userData.extra || o.userData.sinColision !== false) return
    const { position } = (o as Mesh).geometry.attributes
    const { y } = new Vector3().fromBufferAttribute(position, 0).applyMatrix4(o.matrixWorld)
    alturas.push(Math.round(y * 1000) / 1000)
  })
  return alturas
}

test('a freight lift takes orders at an open door only, and tells of every way', async () => {
  const puertas: [number, number][] = []
  m.E.ctx.mensaje = (n, [que]) => puertas.push([n, que]) > 0
  await m.crear(actorPrueba('LIFT', { e: [{ proc: 9 }], o: [N(2)], u: [N(1)] }, [0, 1000, 0]))
  const dice = () => m.procs.splice(0).map(([, [que]]) => que)
  /** Ticks until it says something, and what. */
  const hasta = () => [m.hasta(() => m.procs.length > 0), ...dice()]

  expect([hasta(), hasta()]).toEqual([
    [30, 0xf624],
    [1, 0xedb8],
  ])
  // The door is shut, so this order only opens it: 75 ticks later the floor still stands at 1.101
  // and nothing has been said.
  mensaje(H.SUBIR)
  m.ticks(15)
  expect(puertas.splice(0)).toEqual([[1, ABRE]])
  m.ticks(60)
  expect([dice(), pisos()]).toEqual([[], [1.101]])

  mensaje(H.SUBIR)
  m.ticks()
  // One tick after the second order the ride has begun, and this one is dropped: the lift still
  // goes up 6 m, from 1.101 to 7.101.
  mensaje(H.BAJAR)
  expect(puertas.splice(0)).toEqual([[1, CIERRA]])
  expect([hasta(), hasta()]).toEqual([
    [30, 0x361e],
    [200, 0xadbf],
  ])
  expect(m.hasta(() => puertas.length > 0)).toBe(15)
  expect([puertas, pisos()]).toEqual([[[2, ABRE]], [7.101]])
})

test('a lift whose model fails still carries its floor', async () => {
  m.faltan.add('niveles/sala/0005.glb')
  await m.crear(actorPrueba('LIFT', { m: [5], i: [1] }, [0, 0, 0], { modelo: 'niveles/sala/0005.glb' }))
  expect([pisos(), avisos.length]).toEqual([[6.101], 1])
})

// ---------------------------------------------------------------- the pit

async function pozo(): Promise<{ x: ActorExtra; perdio: number[] }> {
  const perdio: number[] = []
  let fin = false
  Object.assign(m.E.ctx, {
    st: () => 'sala',
    enGameOver: () => fin,
    gameOver: (proc: number) => {
      perdio.push(proc)
      fin = true
      return true
    },
  })
  const x = await m.crear(actorPrueba('DMYFLOOR', { m: [1, 2], t: [30], e: [{ proc: 4 }] }))
  return { x, perdio }
}
/** The models are boxes of 1 m about their origin: the lids' joint lies at x = 1. */
const ENCIMA = new Vector3(1, 0, 0)
const AFUERA = new Vector3(5, 0, 0)

test('a pit gives way under whoever stays on it', async () => {
  const { x, perdio } = await pozo()
  expect(pisos().length).toBe(2)
  m.orvek = ENCIMA
  // t is 30: for that many ticks the lids sink by 0.1 m but still bear him. The 31st takes both
  // away and loses the game with procedure 4.
  m.ticks(30)
  expect([m.sonidos.splice(0), perdio, pisos().length]).toEqual([[187], [], 2])
  expect(x.objs[0].position.y).toBeCloseTo(-0.1)
  m.ticks()
  expect([m.sonidos, perdio, pisos().length]).toEqual([[186], [4], 0])
  m.ticks(60)
  expect(perdio).toEqual([4])
})

test('a pit opens although he has left it, and shuts when nobody is near', async () => {
  const { x, perdio } = await pozo()
  m.orvek = ENCIMA
  m.ticks(20)
  m.orvek = AFUERA
  // 20 + 11 makes 31 ticks since he stepped on it: the count runs on without him, and nobody is
  // lost because he stands outside.
  m.ticks(11)
  expect([pisos().length, m.sonidos.splice(0)]).toEqual([0, [187, 186]])
  // Back at its edge he holds it open, and falls.
  m.ticks(40)
  expect(pisos().length).toBe(0)
  // With him away the lids stay open for 40 ticks after giving way. The 41st makes them bear
  // again, and after four more they are back at height 0.
  m.ticks()
  expect(pisos().length).toBe(2)
  m.ticks(4)
  expect(x.objs[0].position.y).toBeCloseTo(0)
  m.hasta(() => m.sonidos.length > 0)
  expect([m.sonidos, perdio]).toEqual([[188], []])

  m.orvek = ENCIMA
  m.ticks(31)
  expect(perdio).toEqual([4])
})

test('who steps into the open pit loses, too', async () => {
  const { perdio } = await pozo()
  m.orvek = ENCIMA
  m.ticks(5)
  m.orvek = AFUERA
  // 5 + 40 is 45 ticks since the first step. The pit opened at the 31st and, going by the test
  // above, doesn't shut before the 72nd, so he comes back to an open hole.
  m.ticks(40)
  m.orvek = ENCIMA
  m.ticks(3)
  expect(perdio).toEqual([4])
})

// The two lids differ: without 0001 the other one holds for all 40 ticks, without 0002 the pit
// still gives way. Either way one floor is left and one warning is logged.
test.each([
  { falta: '0001', pisos: 1, pierde: 0 },
  { falta: '0002', pisos: 1, pierde: 1 },
])('a pit without its lid $falta', async ({ falta, pisos: n, pierde }) => {
  m.faltan.add(`niveles/sala/${falta}.glb`)
  const { perdio } = await pozo()
  expect([pisos().length, avisos.length]).toEqual([n, 1])
  m.orvek = ENCIMA
  m.ticks(40)
  expect(perdio.length).toBe(pierde)
})

// ---------------------------------------------------------------- panels, floors, gas

test('a panel breaks once, whatever hits it, and shows its broken model', async () => {
  m.E.ctx.st = () => 'sala'
  const panel = (mas: object) => actorPrueba('PANEL2', { m: [1, 2], e: [{ proc: 3 }], ...mas }, [0, 0, 0])
  await m.crear(panel({}))
  expect(m.cargados).toEqual(['niveles/sala/0001.glb'])
  m.bala(0, 0.5)
  m.E.explosion(new Vector3())
  expect(m.bala(0, 0.5)).toBeNull()
  // The broken model is fetched only when the panel breaks, and loading takes time, hence the
  // retries. The explosion after the first shot adds no second entry to procs.
  await vi.waitFor(() => expect(m.cargados.at(-1)).toBe('niveles/sala/0002.glb'))
  expect([m.procs, m.sonidos.includes(184)]).toEqual([[[3, []]], true])

  // With h at 0 the whole model is loaded but no shot strikes it; with b at 1 the broken one is
  // loaded from the start.
  for (const mas of [{ h: [0] }, { b: [1] }]) await m.crear(panel(mas))
  expect([m.bala(0, 0.5), m.cargados.slice(2)]).toEqual([
    null,
    ['niveles/sala/0001.glb', 'niveles/sala/0002.glb'],
  ])
})

test('an unseen floor is there until the script takes it away', async () => {
  await m.crear(actorPrueba('DYNFLOOR', { p: [0, 500, 0, 1000, 500, 0, 1000, 500, 1000, 0, 500, 1000] }))
  expect(pisos()).toEqual([0.5])
  const antes = m.recalculos
  mensaje(ON2)
  mensaje(OFF2)
  expect([pisos(), m.recalculos > antes]).toEqual([[], true])
  await m.E.crear(actorPrueba('DYNFLOOR', { p: [0, 500, 0] }))
  expect(m.E.actores).toEqual([])
})

test('gas fades in and out at the speed that is asked for; thermal goggles look through it', async () => {
  Object.assign(m.din, { cam: new PerspectiveCamera(70, 2) })
  let gafas = false
  m.E.ctx.termica = () => gafas
  // The outer edge is pure green and w is 0, so there is no pulse and the colour follows the scale
  // alone. Vertex 2, which verde reads, is the first on the outer edge.
  const x = await m.crear(actorPrueba('GASEFFECT', { c: [0, 0, 0, 0, 255, 0], w: [0] }))
  const gas = x.objs[0] as Mesh
  const verde = () => Math.round(gas.geometry.attributes.color.getY(2) * 1000)
  m.ticks()
  expect(gas.visible).toBe(false)
  mensaje(ON2, 512)
  // 512 a tick reaches 4096 in 8 ticks. After 7 the scale is 3584, which gives a green of 223 out
  // of 255.
  m.ticks(7)
  const casi = verde()
  m.ticks()
  expect([gas.visible, casi < 1000, verde()]).toEqual([true, true, 1000])
  // It fills the picture: 2 to 1, at 70 degrees.
  expect((gas.scale.x * 320) / (gas.scale.y * 224)).toBeCloseTo(2)
  gafas = true
  m.ticks()
  expect(gas.visible).toBe(false)
  gafas = false
  mensaje(OFF2, 256)
  // From 4096, 256 a tick needs 16 ticks. The goggles hid the gas without changing its scale, so
  // after 15 ticks some is still there.
  m.ticks(15)
  expect(gas.visible).toBe(true)
  m.ticks()
  expect(gas.visible).toBe(false)
  m.E.matar(x)
  expect(gas.parent).toBeNull()
})

// ---------------------------------------------------------------- what catches his eye

const VUELVE = 0x42dc

async function vista() {
  const cam = new PerspectiveCamera(70, 16 / 9)
  Object.assign(m.din, { cam })
  const o = { rumbo: 0, pitch: 0, pad: false, primera: true }
  Object.assign(m.E.ctx, {
    primeraPersona: () => o.primera,
    mirada: () => ({ rumbo: o.rumbo, pitch: o.pitch }),
    ponerMirada: (rumbo: number, pitch: number) => void Object.assign(o, { rumbo, pitch }),
    padDemo: (si: boolean) => void (o.pad = si),
  })
  // Ahead, to the left.
  const x = await m.crear(actorPrueba('FINDTRAP', { p: [-1000, 0, -3000], w: [30], e: [{ proc: 6 }] }))
  return { o, x }
}
const ALLI = Math.atan2(1, 3)

test('his head turns to what he has seen, and back when the script says so', async () => {
  const { o } = await vista()
  m.ticks(5)
  expect(o.pad).toBe(false)
  mensaje(H.ENTRAR)
  m.ticks()
  expect([o.pad, o.rumbo]).toEqual([true, 0])
  // The tick before set the count to 30. From 30 down to 16 it only waits, which takes 15 ticks;
  // then each turning tick takes 2 off, 15, 13 and so on to 1, which makes 8.
  m.ticks(15)
  expect(o.rumbo).toBe(0)
  expect(m.hasta(() => m.procs.length > 0)).toBe(8)
  expect([o.rumbo, o.pad]).toEqual([ALLI, true])
  // Only once for each time that he comes.
  m.ticks(60)
  mensaje(VUELVE)
  // The way back takes the same 15 + 8 = 23 ticks. The pad is given back on the last of them, and
  // the procedure doesn't run a second time.
  m.ticks(22)
  expect(o.pad).toBe(true)
  m.ticks()
  expect([o.rumbo, o.pad, m.procs]).toEqual([0, false, [[6, []]]])
})

test('his head is his own from above, and comes back to him whatever happens', async () => {
  const { o, x } = await vista()
  o.primera = false
  mensaje(H.ENTRAR)
  m.ticks(3)
  expect(o.pad).toBe(false)
  // The earlier ENTRAR is still waiting, so going to first person is enough to start the turn.
  o.primera = true
  m.ticks(3)
  expect(o.pad).toBe(true)
  // Carried out of the zone while he looks.
  mensaje(H.SALIR)
  // The turn still runs to its end, 21 ticks from here, and then lets him go because he is
  // outside; the procedure doesn't run.
  m.ticks(30)
  expect([o.pad, m.procs]).toEqual([false, []])
  mensaje(H.ENTRAR)
  o.rumbo = 0
  m.ticks(3)
  expect(o.pad).toBe(true)
  m.E.matar(x)
  expect(o.pad).toBe(false)
})

// ---------------------------------------------------------------- the last who is asked for a message

function correo(mas: Partial<ContextoMensajesExtra['guion']> = {}) {
  const mundo = new Group()
  const log: string[] = []
  const enviados: unknown[][] = []
  const com = { pasosOff: false }
  const recalcular = vi.fn()
  const chara = (tipo: string, id: number) => ({ cmd: 'chara', tipo, args: [{ id: 0 }, { id }] })
  const guion: ContextoMensajesExtra['guion'] = {
    st: 'sala',
    script: { main: [chara('COMMANDER', 1), chara('CAMERAGUN', 2)], procs: { '0001': [chara('MOSAIC', 3)] } },
    nivel: { actores: [actorPrueba('DOOR', {}, [0, 0, 0], { nombre: 4 })] },
    creados: [],
    op: { registro: t => void log.push(t), mensaje: (...a) => enviados.push(a) > 0 },
    ...mas,
  }
  const ctx: ContextoMensajesExtra = {
    din: () => ({ extras: null, puertas: [{ actor: { nombre: 4 } }] }),
    juego: () => ({ com, o2s: [], aguas: [], alientos: [] }),
    mundo: () => mundo,
    armas: () => null,
    sensores: () => null,
    guardias: () => [],
    guion,
    recalcular,
  }
  return { m: manejadorMensajesExtra(ctx), mundo, log, enviados, com, recalcular, guion }
}

test('walls are hidden and shown, and collide accordingly', () => {
  const c = correo()
  const muro = new Object3D()
  muro.userData.actor = { tipo: 'WALL', nombre: 9 }
  c.mundo.add(muro)
  expect([c.m(9, [H.SALIR]), muro.visible, c.recalcular.mock.calls.length]).toEqual([true, false, 1])
  expect([c.m(9, [H.ENTRAR]), muro.visible]).toEqual([true, true])
  // The stage isn't there yet: it comes again.
  const entrada = { entrada: true, trampa: false, origen: null }
  expect([c.m(9, [H.SALIR], entrada), muro.visible]).toEqual([false, true])
  expect(c.m(9, [H.SALIR], { ...entrada, reenviado: true })).toBe(true)
})

test('what nobody can receive is named once a stage; what somebody missed is not taken', () => {
  const c = correo()
  // Three rounds leave two lines, because the same text is logged once for each stage; the change
  // to 'otra' below therefore adds a third.
  for (let i = 0; i < 3; i++) expect([c.m(0x77, [1]), c.m(2, [1])]).toEqual([true, true])
  expect(c.log.length).toBe(2)
  expect(c.log[0]).toMatch(/#0077 .*sala/)
  expect(c.log[1]).toMatch(/#0002 .*CAMERAGUN/)
  // Door 4 is there and ORVEK is a fixed name, so both are left to others. The mosaic and 0x15a9
  // are taken without a line in the log.
  expect([c.m(4, [1]), c.m(H.ORVEK, [1]), c.m(3, [1]), c.m(0x15a9, [1])]).toEqual([false, false, true, true])
  c.guion.st = 'otra'
  c.m(0x77, [1])
  expect(c.log.length).toBe(3)
  expect([c.m(1, [0xed7f]), c.com.pasosOff, c.m(1, [5])]).toEqual([true, true, false])
})

test.each([
  { que: 'once he stands', si: true, veces: 1 },
  { que: 'not to somebody who failed', si: false, veces: 0 },
  { que: 'not to somebody who was killed meanwhile', si: true, muerto: true, veces: 0 },
  { que: 'not in another stage', si: true, st: 'otra', veces: 0 },
])('a message for somebody who is being built is delivered $que', async ({ si, muerto, st, veces }) => {
  let listo = (_: boolean) => {}
  const a: ActorGuion = {
    ...actorPrueba('GASEFFECT'),
    k: 1,
    guion: true,
    listo: new Promise<boolean>(r => {
      listo = r
    }),
  }
  const c = correo({ creados: [a] })
  expect(c.m(7, [ON2, 5], { trampa: true, origen: null })).toBe(true)
  if (muerto) a.muerto = true
  if (st) c.guion.st = st
  a.creado = si
  listo(si)
  // The handler attached its callback to this promise before the await did, so the delivery has
  // been made or dropped by the time the test goes on.
  await a.listo
  expect(c.enviados.length).toBe(veces)
  const [, v, info] = c.enviados[0] ?? []
  // With reenviado true and entrada false, a delivered message can't be kept for later a second
  // time.
  if (veces)
    expect([v, info]).toEqual([[ON2, 5], { trampa: true, origen: null, entrada: false, reenviado: true }])
})
