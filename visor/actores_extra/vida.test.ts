/*
 * Drives the stage's extra actors without a renderer, one tick at a time, through a fresh mock-up
 * `m` for each case. A case usually sets the player and the context first, then creates an actor
 * from its options, runs ticks, sends messages to the name it answers to, and compares what can be
 * seen from outside: objects, sounds, procedures, walls, targets. The order matters, because some
 * answers are taken while the actor is being made and others at a tick. Chance comes from
 * `Math.random`, which a case fixes where it needs exact numbers.
 */
import { Mesh, MeshBasicMaterial, Object3D, Texture, Vector3 } from 'three'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { strcode } from '../comun/hash'
import { ponerRegistrador } from '../comun/registro'
import type { Opciones, Punto3, Zqc } from '../comun/tipos_nivel'
import { Anime } from './anime'
import { MSG, SCROLL_PARA, SCROLL_SIGUE, SCROLL_TODOS } from './constantes'
import type { Cuervos } from './cuervos'
import { actorPrueba, Maqueta } from './maqueta'
import type { Plasma } from './plasma'

const NOMBRE = 7

/** Files of the pack, below `assets/`. */
let archivos: Record<string, unknown>
let m: Maqueta
beforeEach(() => {
  archivos = {}
  ponerRegistrador(() => {})
  // Looks into `archivos` at the moment of the call, so a case may fill it after this hook, as
  // long as it does so before it creates the actor. A path nobody has put there answers 404.
  vi.stubGlobal('fetch', async (url: string) => {
    const datos = archivos[url.replace('assets/', '')]
    return datos === undefined ? new Response(null, { status: 404 }) : Response.json(datos)
  })
  m = new Maqueta()
})
// The manager is taken down while the stubs still stand, so whatever it calls on its way out meets
// them. Restoring the mocks frees `Math.random`, or one case's dice would rule the next.
afterEach(() => {
  m.E.destruir()
  ponerRegistrador(null)
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

/** The dice always fall in this part of their range, 0..1. */
const dado = (v: number) => vi.spyOn(Math, 'random').mockReturnValue(v)
const cuantos = (clase: typeof Plasma | typeof Anime) => m.E.efectos.filter(e => e instanceof clase).length
const mensaje = (...v: number[]) => m.E.mensaje(NOMBRE, v)
/**
 * Empties the list as it reads it: a call answers the sounds since the last call. Several cases
 * call it just to drop what came before.
 */
const sonar = () => m.sonidos.splice(0)

// ---------------------------------------------------------------- current and steam

test('an electric floor glows until it is switched off, and costs no drawing once it is dark', async () => {
  const x = await m.crear(actorPrueba('ELECFLOOR', { a: [1] }))
  m.ticks()
  expect(x.objs[0].visible).toBe(true)
  mensaje(MSG.OFF2)
  // Blue falls from 48 by a quarter a tick.
  expect(m.hasta(() => !x.objs[0].visible)).toBe(11)
  mensaje(MSG.ON2)
  m.ticks()
  expect(x.objs[0].visible).toBe(true)
})

test.each([
  { cada: 30, primero: 32, luego: 16 },
  { cada: 0, primero: 2, luego: 2 },
])('arcs over a floor keep their time: every $cada ticks', async ({ cada, primero, luego }) => {
  dado(0.25)
  await m.crear(actorPrueba('FLR_SPA', { t: [cada], b: [0, 0, 0, 4000, 0, 4000] }))
  const plasma = vi.spyOn(m.E, 'plasma')
  // The spy is set after creation, and five ticks without a message must bring no arc: the floor
  // waits to be told.
  m.ticks(5)
  expect(plasma).not.toBeCalled()
  mensaje(MSG.EMPIEZA)
  // Counts the ticks until one more call is seen. When none comes, `hasta` throws, and the last
  // line of this case relies on that.
  const otro = () => {
    const antes = plasma.mock.calls.length
    return m.hasta(() => plasma.mock.calls.length > antes)
  }
  // The second wait is a tick longer than `luego` where `cada` is not zero: 16 + 1 = 17 for 30,
  // but 2 for 0.
  expect([otro(), otro()]).toEqual([primero, luego + (cada ? 1 : 0)])
  mensaje(MSG.PARA)
  expect(() => otro()).toThrow()
})

test('steam burns whoever stands in it, once a time', async () => {
  const dañar = vi.fn()
  m.E.ctx.dañarOrvek = dañar
  m.orvek = new Vector3(0, 0, 0)
  // A cycle begins at once, and is a hiss without a jet: 17 ticks.
  dado(0)
  const boca = (x: number) => actorPrueba('SMKTRGT', { m: [0], c: [x, 900, 0], t: [1] })
  await m.crear(boca(0))
  await m.crear(boca(2000))
  // Three cycles of 17 ticks. Two mouths run, one at his place and one 2 m away, so exactly three
  // burns mean one for each cycle, and none from the far mouth.
  m.ticks(3 * 17)
  expect(dañar.mock.calls).toEqual([[32], [32], [32]])
})

test('a jet burns as far as it goes', async () => {
  const dañar = vi.fn()
  m.E.ctx.dañarOrvek = dañar
  m.orvek = new Vector3(0, 0, 1.4)
  dado(0.6)
  // Along +z at 100 mm a tick.
  await m.crear(actorPrueba('SMKTRGT', { m: [0], c: [0, 900, 0], t: [1] }))
  // He stands 1.4 m from the mouth, which is 14 ticks of travel at 100 mm a tick. The rest of the
  // 60 ticks must not burn him again.
  m.ticks(60)
  expect(dañar).toBeCalledTimes(1)
})

test('the steam of a stage stands in its script, and is made once', async () => {
  m.E.ctx.st = () => 'sala'
  const chara = (...p: number[]) => ({ cmd: 'chara', tipo: 'SMOKE', args: [{ id: 1 }, { id: 2 }, ...p] })
  archivos['guion/st/sala.json'] = {
    main: [
      chara(0, 0, 0),
      { cmd: 'if', args: [1, { bloque: [chara(0, 0, 0), chara(1000, 0, 0, 9)] }] },
      chara(5),
    ],
  }
  // Two creations run at once over the same script. It holds four commands, two of them with equal
  // arguments and one of those inside the block of an `if`; three actors must come out, not four
  // and not twice as many.
  await Promise.all([1, 2].map(() => m.E.crear(actorPrueba('SMOKE'))))
  expect(m.E.actores.map(x => x.objs.length)).toEqual([1, 1, 2])
  m.ticks(400)
  // One kill by hand, after which neither an actor nor a child of the world may be left.
  m.E.matar(m.E.actores[2])
  expect([m.E.actores.length, m.din.mundo.children.length]).toEqual([0, 0])
})

test('black smoke from four places comes in four different ticks', async () => {
  await m.crear(actorPrueba('BLACKSMOKE', { p: Array(12).fill(0) }))
  // Twelve numbers are four places of three coordinates. The count is a running total, as no puff
  // ends within eight ticks: it grows at ticks 1, 3, 5 and 7.
  const n = Array.from({ length: 8 }, () => {
    m.ticks()
    return cuantos(Anime)
  })
  expect(n).toEqual([1, 1, 2, 2, 3, 3, 4, 4])
})

// ---------------------------------------------------------------- water

test('bubbles from his head while it is under water, and a ring where they come out', async () => {
  const onda = vi.spyOn(m.din, 'onda')
  m.orvek = new Vector3(1, -1, 1)
  dado(0)
  const x = await m.crear(actorPrueba('BUBBLE', { b: [0, -1000, 0, 2000, 1000, 2000], r: [1] }))
  m.ticks()
  expect(x.objs.filter(s => s.visible).length).toBe(1)
  // With the dice at 0 the bubble starts 16 mm beside him in x and z, and 1.565 m above his own
  // place. That is still below the top of the box, 1000 mm or 1 m.
  expect(x.objs[0].position.distanceTo(new Vector3(0.984, 0.565, 0.984))).toBeLessThan(1e-6)
  m.hasta(() => onda.mock.calls.length > 0)
  expect(onda.mock.calls[0][1]).toBeGreaterThan(1)
  mensaje(MSG.BURBUJA_REVIENTA)
  // Ending the actor isn't enough: its sprites must have left their parent too.
  expect([m.E.actores.length, x.objs.some(s => s.parent)]).toEqual([0, false])
})

test('a dive ends by itself, also without a player', async () => {
  const x = await m.crear(actorPrueba('BUB_D_SN'))
  expect(m.hasta(() => x.muerto === true)).toBe(48)
})

// ---------------------------------------------------------------- sounds

test.each<{ que: string; opts: Opciones; lejos?: number; ticks: number[] }>([
  { que: 'three times', opts: { c: [3], i: [30], s: [1] }, ticks: [1, 31, 61] },
  { que: 'without end', opts: { c: [-1], i: [40], s: [1] }, ticks: [1, 41, 81] },
  { que: 'not before it is told', opts: { c: [3], i: [30] }, ticks: [] },
  { que: 'unheard from afar', opts: { r: [5000], i: [30], s: [1] }, lejos: 6, ticks: [] },
  { que: 'heard near by', opts: { r: [5000], i: [50], s: [1] }, lejos: 4, ticks: [1, 51] },
])('a sound of the place plays $que', async ({ opts, lejos = 0, ticks }) => {
  // The sound stands at 1 mm in z, so this 0.001 m makes the distance exactly `lejos` metres.
  // Against a reach of 5000 mm, 6 is outside and 4 inside.
  m.orvek = new Vector3(lejos, 0, 0.001)
  await m.crear(actorPrueba('ENV_SOUND', { n: [50], ...opts }, [0, 0, 1]))
  const suena: number[] = []
  // 99 ticks are long enough to catch a repeat too many: with a pause of 30 a fourth sound would
  // come at tick 91.
  for (let t = 1; t <= 99; t++) {
    m.ticks()
    if (sonar().length) suena.push(t)
  }
  expect(suena).toEqual(ticks)
  mensaje(MSG.ENV_PARA)
  m.ticks(99)
  expect(sonar()).toEqual([])
  // Starts the sound again even where its count had run out or it had never begun. The reach still
  // holds, so the listener at 6 m hears nothing.
  mensaje(MSG.ENV_EMPIEZA)
  m.ticks()
  expect(sonar()).toEqual(lejos > 5 ? [] : [50])
})

test('sounds of a motion come at their frames, also when a slow frame skips them', async () => {
  await m.crear(actorPrueba('MOTIONSE', { m: [4], n: [3], s: [0, 70, 5, 71, 6, 72] }))
  const en = (accion: number, cuadro: number) => {
    m.E.ctx.accionOrvek = () => ({ accion, cuadro })
    m.ticks()
    return sonar()
  }
  // The list `s` holds pairs of frame and sound. From frame 3 to 7 both 5 and 6 are passed, yet
  // just 71 is heard; staying at 7 repeats nothing; and falling back to 1 counts as a new round,
  // which brings 70 of frame 0 again.
  expect([en(9, 0), en(4, 0), en(4, 3), en(4, 7), en(4, 7), en(4, 1)]).toEqual([[], [70], [], [71], [], [70]])
})

// ---------------------------------------------------------------- creatures

const ruta =
  (...z: number[]) =>
  async () =>
    z.map(z => ({ p: [0, 0, z] satisfies Punto3, cmd: 0 }))

test('a mouse stares at whoever comes near, runs, and is gone', async () => {
  // No longer than its shortest run: on a longer way it may stop and wait.
  m.E.ctx.ruta = ruta(0, 1500)
  m.orvek = new Vector3(0, 0, -1)
  const x = await m.crear(actorPrueba('DUCTMOUSE'))
  m.ticks()
  expect(sonar()).toEqual([183])
  const z = x.objs[0].position.z
  // For these 41 ticks it stares: its place stays the same to the last digit while sound 29 comes.
  // It sets off later.
  m.ticks(41)
  expect([x.objs[0].position.z, sonar()]).toEqual([z, [29]])
  m.hasta(() => x.muerto === true)
  expect(m.E.actores).toEqual([])
})

// Both ends of the range: a single point gives no way to run, and 32 are already too many.
test.each([[1], [32]])('a mouse has no use for a route of %i points', async n => {
  m.E.ctx.ruta = ruta(...Array(n).keys())
  await m.E.crear(actorPrueba('DUCTMOUSE'))
  expect(m.E.actores).toEqual([])
})

/**
 * Eighteen metres wide and 2.5 m high, so that for somebody walking along z at the origin just
 * `z0` and `z1`, in mm, decide whether he is inside.
 */
const trampa = (nombre: string, z0: number, z1: number) => ({
  tipo: 'trap',
  nombre,
  caja: [
    [-9000, -500, z0],
    [9000, 2000, z1],
  ] satisfies [Punto3, Punto3],
})

test('footprints: where the ground is soft, and after wading; not of somebody who crawls', async () => {
  const triggers = [trampa('asiato', 0, 5000), trampa('pool', 10_000, 12_000)]
  const zqc: Zqc = { grupos: [{ paredes: [], pisos: [], triggers }], zonas: [], rutas: [] }
  let agachado = false
  m.E.ctx.zqc = () => zqc
  m.E.ctx.orvek = () => ({ agachado, reptando: false, pared: false, rumbo: 0 })
  const x = await m.crear(actorPrueba('ASIATOKUN'))
  const [q] = x.objs
  if (!(q instanceof Mesh)) throw new Error('no mesh')
  const { position, color } = q.geometry.attributes
  // There is room for 48 prints of four corners each. A free one has its corners at height 0, and
  // one in use lies slightly off it, so the height of its first corner tells them apart.
  const huellas = () => Array.from({ length: 48 }, (_, i) => i).filter(i => position.getY(i * 4) !== 0)
  /** From `z0` to `z1` at 0.1 m a tick. */
  const andar = (z0: number, z1: number) => {
    for (let z = z0; z < z1; z += 0.1) {
      m.orvek = new Vector3(0, 0, z)
      m.ticks()
    }
    return huellas().length
  }
  expect(andar(-3, 0)).toBe(0)
  expect(andar(0, 4.9)).toBe(8)
  // They lie on the ground, face up, on both sides of his way.
  const [i, k] = huellas()
  expect([position.getX(i * 4), position.getX(k * 4)].map(Math.sign)).toEqual([1, -1])
  agachado = true
  // The result is the number of prints lying there, not of new ones. That it stays 8 means
  // crouching adds none, nor does the hard ground from 6 to 9 m, and that the old ones haven't
  // faded yet.
  expect(andar(1, 4.9)).toBe(8)
  agachado = false
  expect(andar(6, 9)).toBe(8)
  m.ticks(390)
  expect([huellas().length, q.visible]).toEqual([0, false])

  expect(andar(10, 13)).toBe(1)
  const [mojada] = huellas()
  expect(color.getX(mojada * 4)).toBeLessThan(0.06)
  // On soft ground 4.9 m brought 8 prints, so 17 m at that pace would bring about 27. Fewer than
  // 11 shows that wet feet soon leave no more.
  expect(andar(13, 30)).toBeLessThan(11)
})

/**
 * The numbers include all the motions that `vuelo.ts` plays: 4, 6, 9 and 10 by name, and 5, 6 and
 * 7 in free flight. One bone with three angles over 8 frames makes the 24 values of `rot`.
 */
const CLIPS = Object.fromEntries(
  [0, 4, 5, 6, 7, 9, 10].map(n => [
    `anim ${n}`,
    { n, cuadros: 8, rot: Array(24).fill(0), altura: Array(8).fill(0), ciclo: true },
  ]),
)
/**
 * File and loader must be in place before the flock is created. The loader builds a new model at
 * each call, so birds don't share a bone, and the bone's name fits the single one that the file
 * announces.
 */
const bandada = async (opts: Opciones) => {
  archivos['anim/crow.json'] = { huesos: 1, clips: CLIPS }
  m.E.ctx.cargar = async () => {
    const hueso = new Object3D()
    hueso.name = 'hueso_0'
    return new Object3D().add(hueso)
  }
  return (await m.crear(actorPrueba('ELEVCROW', opts))) as Cuervos
}
const CAJA = [-6000, 2000, -6000, 6000, 6000, 6000]

test('a flock keeps its size and its box', async () => {
  const x = await bandada({ n: [30], p: CAJA, q: [0, 3000, 0, 2000, 3000, 0] })
  // Thirty are asked for, but a flock is cut to 24.
  expect(x.pajaros.length).toBe(24)
  for (let i = 0; i < 40; i++) {
    m.ticks(30)
    // The box reaches 6000 mm to each side but is no wall: when a leg would leave it, `planear`
    // takes one of 1000 mm instead, which may still cross the edge. Hence twice the size as the
    // limit.
    for (const { p } of x.pajaros) expect(Math.max(Math.abs(p.x), Math.abs(p.z))).toBeLessThan(12_000)
  }
  // Some sit, some fly; all have moved on from where they began.
  expect(new Set(x.pajaros.map(p => p.estado)).size).toBeGreaterThan(1)
})

test('a shot bird cries, falls, calls its procedure once, and is gone', async () => {
  const x = await bandada({ n: [1], p: CAJA, q: [0, 3000, 0], i: [{ proc: 12 }] })
  const [p] = x.pajaros
  m.ticks()
  const { centro } = m.E.blancos[0]
  sonar()
  // Shoots from 3 m before the target along z. `centro` is cloned because `setZ` would otherwise
  // move the target's own vector.
  const tirar = () => m.E.golpeBala(centro.clone().setZ(centro.z - 3), new Vector3(0, 0, 1))
  expect(tirar()).not.toBeNull()
  m.ticks(2)
  expect(sonar()[0]).toBe(184)
  // A bird that is already falling can still be hit, but this must not start a second end: the
  // procedure is expected once below.
  expect(tirar()).not.toBeNull()
  // On the way there it passes `grita`, `cae`, `yace`, where the procedure runs, and `parpadea`,
  // some 60 ticks of blinking. `acaba` then hides it, marks it dead and removes its target, so all
  // three can be checked together.
  m.hasta(() => p.muerto, 900)
  expect([m.procs, p.visible, m.E.blancos.length]).toEqual([[[12, []]], false, 0])
  expect(p.p.y).toBeCloseTo(0)
  sonar()
  m.ticks(200)
  expect([m.procs.length, sonar()]).toEqual([1, []])
})

test('birds ride on their lift, and leave it when it stops', async () => {
  const o = new Object3D()
  const actor = actorPrueba('ELEVATOR', {}, [0, 0, 0], { nombre: 99 })
  // The caller's own condition runs against a list of one lift, so the flock still has to ask for
  // the right name, 99, to get it.
  vi.spyOn(m.din.elevadores, 'find').mockImplementation(
    f => [{ actor, o }].find(e => f(e as never, 0, [])) as never,
  )
  const x = await bandada({
    n: [8],
    o: [{ id: 99, n: null }],
    p: CAJA,
    q: [0, 3000, 0],
    r: [-4000, 0, -4000, 4000, 0, 4000],
  })
  const posados = () => x.pajaros.filter(p => p.estado === 'percha').length
  // The lift is raised inside the condition, so it keeps moving for as long as the wait lasts.
  // Birds settle just while it moves.
  m.hasta(() => {
    o.position.y += 0.01
    return posados() > 2
  }, 3000)
  const [p] = x.pajaros.filter(p => p.estado === 'percha')
  // There is one perch, so the random place between neighbours is that very point. `percha` sets
  // the bird to perch plus base at each tick, so the difference stays 3000 however high the lift
  // has come.
  expect(p.p.y - x.base.y).toBe(3000)
  // Nobody raises the lift any more. `percha` then hands over to `despega`, or by chance to
  // `posa`, which itself takes off on a lift at rest; either way no bird is left sitting.
  m.ticks(2)
  expect(posados()).toBe(0)
})

test('birds that are to leave go through the pass, and are seen and heard no more', async () => {
  const x = await bandada({
    n: [6],
    w: [2],
    p: CAJA,
    q: [0, 3000, 0],
    y: [0, 5000, 0, 100, 5100, 100],
    x: [20_000, 9000, 0, 20_100, 9100, 100],
  })
  // Mode 2 is `parte`: once its time in the air is over, a bird flies to the pass, then to the far
  // place, and `ido` hides it there.
  m.hasta(() => x.pajaros.every(p => !p.visible), 4000)
  // The far place begins at 20000 mm and counts as reached within 300, so 19000 leaves some room.
  for (const { p } of x.pajaros) expect(p.x).toBeGreaterThan(19_000)
  expect(sonar()).not.toEqual([])
  m.ticks(300)
  expect(sonar()).toEqual([])
})

// ---------------------------------------------------------------- pictures

test('alarm light goes back and forth until it is closed, and fades out', async () => {
  const x = await m.crear(actorPrueba('REDALERT', { t: [10] }))
  const [luz] = x.objs
  const ve = () => {
    m.ticks()
    return luz.visible
  }
  expect(Array.from({ length: 20 }, ve)).not.toContain(true)
  mensaje(MSG.ABRE)
  // One tick in 20 is black.
  expect(Array.from({ length: 60 }, ve).filter(v => v).length).toBe(57)
  mensaje(MSG.KILL)
  // One whole way there and back, 20 ticks, and one more. The light then stays dark, but the actor
  // remains in the list: this message fades it and doesn't remove it.
  m.ticks(21)
  expect([Array.from({ length: 30 }, ve).includes(true), m.E.actores.length]).toEqual([false, 1])
})

test('a scrolling texture runs, stops with all others, and is put back', async () => {
  const map = new Texture({ width: 32, height: 64 } as HTMLImageElement)
  map.name = 'cinta.pcx'
  m.din.mundo.add(new Mesh(undefined, new MeshBasicMaterial({ map })))
  const x = await m.crear(actorPrueba('TEXSCROLL', { t: [{ id: strcode('cinta'), n: null }], s: [2] }))
  m.ticks(3)
  // Two pixels a tick on a height of 64 are 1/32, so three ticks make 3/32.
  expect(map.offset.y).toBe(3 / 32)
  m.E.mensaje(SCROLL_TODOS, [SCROLL_PARA])
  m.ticks(3)
  expect(map.offset.y).toBe(3 / 32)
  m.E.mensaje(SCROLL_TODOS, [SCROLL_SIGUE])
  mensaje(0x1ff)
  // 3/32 is 6/64, so arriving at 0 after six ticks means one pixel a tick the other way.
  m.ticks(6)
  expect(map.offset.y).toBe(0)
  mensaje(0x100)
  m.ticks()
  // Written as a sum because the result is minus zero, and `toBe` tells that from 0: -256 / 64 is
  // -4, and -4 % 1 is -0.
  expect(map.offset.y).toBe((-256 / 64) % 1)
  m.E.matar(x)
  expect([map.offset.y, m.E.porNombre.size]).toEqual([0, 0])
})

test('a folding door blocks the way while it is shut', async () => {
  await m.crear(actorPrueba('DOOR2'))
  m.ticks()
  expect([sonar(), m.paredes.length]).toEqual([[182], 1])
  mensaje(MSG.ABRE)
  expect(m.hasta(() => m.paredes.length === 0)).toBeLessThan(15)
  expect(sonar()).toEqual([183, 184])
  mensaje(MSG.CIERRA)
  m.hasta(() => m.paredes.length === 1)
  expect(sonar()).toEqual([183, 182])
  // Taken down while shut, the door must give its wall back. The hook after each case calls
  // `destruir` once more, so a second call has to do no harm.
  m.E.destruir()
  expect(m.paredes).toEqual([])
})

test('a mirror shows whom it is told to, also a body that he himself does not see', async () => {
  const cuerpo = new Object3D()
  const parte = new Mesh(undefined, new MeshBasicMaterial({ colorWrite: false, depthWrite: false }))
  parte.userData = { cuerpo: true, ciclo: cuerpo }
  cuerpo.position.set(3, 0, 0.8)
  cuerpo.add(parte)
  m.din.scene.add(m.din.mundo)
  m.din.mundo.add(cuerpo)
  m.E.ctx.objetoDe = n => (n === 5 ? cuerpo : null)
  await m.crear(actorPrueba('MIRROR', { m: [2], p: [0, 0, 1000] }))
  mensaje(MSG.ON2, 5)
  // Nothing answers to 6, so this must neither fail nor leave a copy behind.
  mensaje(MSG.ON2, 6)
  m.ticks()
  const copia = m.din.mundo.children.at(-1)
  copia?.updateWorldMatrix(true, true)
  const reflejada = copia?.children[0]
  if (!(reflejada instanceof Mesh)) throw new Error('no reflection')
  // The mirror stands at z = 1 m and the body at 0.8, so its image lies at 2 - 0.8 = 1.2.
  expect(reflejada.getWorldPosition(new Vector3()).toArray()).toEqual([3, 0, 1.2])
  // The image needs a material of its own: switching colour on in a shared one would make the body
  // visible to himself.
  expect([reflejada.material.colorWrite, parte.material.colorWrite]).toEqual([true, false])
  // What he takes into his hand before it.
  const arma = new Mesh(undefined, new MeshBasicMaterial())
  parte.add(arma)
  m.ticks()
  expect(reflejada.children).toHaveLength(1)
  arma.visible = false
  m.ticks()
  expect(reflejada.children.map(o => o.visible)).toEqual([false])
  cuerpo.visible = false
  m.ticks()
  expect(copia?.visible).toBe(false)
  mensaje(MSG.OFF2, 5)
  expect(m.din.mundo.children).toEqual([cuerpo])
})

test('a model hangs on a bone; one whose id is a variable is none', async () => {
  const quien = new Object3D()
  const hueso = new Object3D()
  hueso.name = 'hueso_4'
  quien.add(hueso)
  Object.assign(m.E.ctx, { st: () => 'sala', objetoDe: (n: number) => (n === 5 ? quien : null) })
  await m.E.crear(actorPrueba('BELONG', { c: [5], m: [{ var: '$w:L0000' }], u: [4] }))
  await m.E.crear(actorPrueba('BELONG', { c: [5], m: [0xab], u: [3] }))
  // Neither a variable as the id nor the unknown bone 3 may lead to an actor, and nothing may have
  // been loaded for them either.
  expect([m.E.actores, m.cargados]).toEqual([[], []])
  await m.crear(actorPrueba('BELONG', { c: [5], m: [0xab], u: [4] }))
  expect([m.cargados, hueso.children.length]).toEqual([['niveles/sala/00ab.glb'], 1])
  mensaje(MSG.KILL)
  expect(hueso.children).toEqual([])
})

// ---------------------------------------------------------------- radar and items

test('the radar shows places that are on, and items as the detector tells', async () => {
  let detector = false
  m.E.ctx.detectorMinas = () => detector
  await m.crear(actorPrueba('RADARPOINT', {}, [1000, 0, 0]))
  await m.crear(actorPrueba('ITEM_DOT', { p: [2000, 0, 0], m: [1] }, [0, 0, 0], { nombre: 8 }))
  const ve = () => m.E.puntosRadar().map(({ p }) => p.x)
  expect(ve()).toEqual([1])
  mensaje(0xc927)
  m.E.mensaje(8, [0xc927])
  detector = true
  // The same message switched the plain place off, while the item, which got it too, shows up as
  // soon as the detector is there.
  expect(ve()).toEqual([2])
  mensaje(0x0e4e)
  expect(ve()).toEqual([1, 2])
})

test('items are dealt out: a procedure for each place, each place once', async () => {
  archivos['actores/alturas.json'] = { sala: [{ x0: 0, x1: 9000, z0: 0, z1: 0, alto: 1500 }] }
  m.E.ctx.st = () => 'sala'
  const c = Array.from({ length: 17 }, (_, i) => [i * 10, 0, 0]).flat()
  const letras = Object.fromEntries(['h', 'i', 'j', 'k', 'l'].map((l, i) => [l, [{ proc: i + 1 }]]))
  await m.E.crear(actorPrueba('KEY_ITEM', { ...letras, c: [...c, 1] }))
  // The first three procedures get one place each, and the rest go to the fourth or fifth. Which
  // of the two is left open, so `Math.min` counts both as 4.
  expect(m.procs.map(([id]) => Math.min(id, 4)).slice(0, 5)).toEqual([1, 2, 3, 4, 4])
  // Seventeen places are offered and 16 are used, none of them twice.
  expect(new Set(m.procs.map(([, [x]]) => x)).size).toBe(16)
  expect([m.procs[0][1][3], m.procs[1][1][3], m.E.actores.length]).toEqual([1500, 500, 0])
})

test('what a rat carries it drops when it has been scared often enough', async () => {
  m.E.ctx.ruta = ruta(0, 5000)
  await m.crear(
    actorPrueba('KEY_ITEM', { m: [1], c: [0, 0, 0, 9, 0, 0], f: [2], h: [{ proc: 3 }], i: [{ proc: 4 }] }),
  )
  expect(m.procs.map(([id]) => id)).toEqual([4])
  const [b] = m.E.blancos
  // Two hits at once and then a pause, twice over. After these four hits the procedure of the
  // dropped thing must have run a single time.
  for (let i = 0; i < 2; i++) {
    b.alGolpe(1, new Vector3(), new Vector3())
    b.alGolpe(1, new Vector3(), new Vector3())
    m.ticks(50)
  }
  expect(m.procs.map(([id]) => id)).toEqual([4, 3])
  m.hasta(() => m.E.actores.length === 0)
})
