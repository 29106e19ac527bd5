/*
 * Puts props such as panes, chairs, screens, paper and drums into a small test stage and checks
 * what they show to the outside: sounds, script calls, walls, positions, effects and loaded
 * models. Before each test a new `Maqueta` is built on a fake `fetch`, with a recorder that
 * collects warnings; afterwards the stage is destroyed and the globals are restored. A test
 * creates actors from records, hits them by bullet, blast or message, lets ticks pass where time
 * matters, and reads the stage's logs. The logs add up within a test, so the order of hits and
 * ticks belongs to what is expected.
 */
import { Vector3 } from 'three'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { servirArchivos } from '../comun/paquete_falso'
import { ponerRegistrador } from '../comun/registro'
import { Astillas } from './astillas'
import type { Quads } from './consola'
import { actorPrueba, Maqueta } from './maqueta'
import { Papeles } from './papeles'

/**
 * One array for the whole run: the recorder pushes into it, and it is emptied in place before each
 * test.
 */
const avisos: string[] = []
let m: Maqueta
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
  vi.restoreAllMocks()
})

/** The dice always fall in this part of their range, 0..1. */
const dado = (v: number) => vi.spyOn(Math, 'random').mockReturnValue(v)
/**
 * `never[]` lets any class through, whatever its constructor takes, and the result still has the
 * type of its instances.
 */
const con = <T>(lista: readonly unknown[], clase: new (...a: never[]) => T): T[] =>
  lista.filter((x): x is T => x instanceof clase)

// ---------------------------------------------------------------- panes

const PANEL = { s: [1000, 800, 0], e: [{ proc: 5 }], f: [1500], b: [4000] }

test('a pane cracks twice, shatters with the third bullet, and then nothing is left in its gap', async () => {
  const x = await m.crear(actorPrueba('GLASS', PANEL, [0, 1500, 0]))
  const uv = (x.objs[0] as Quads).geometry.attributes.uv
  // Times 3 and rounded, the first corner's u names the column of the texture on show: about a
  // third gives 1, about two thirds gives 2.
  const columna = () => Math.round(uv.getX(0) * 3)
  const vistas = [columna()]
  for (let i = 0; i < 2; i++) {
    expect(m.bala(0.9, 2.2)).not.toBeNull()
    vistas.push(columna())
  }
  expect([vistas, m.sonidos, m.paredes.length]).toEqual([[0, 1, 2], [62, 62], 1])
  m.bala(0, 1.5)
  expect([m.bala(0, 1.5), m.paredes.length, m.E.actores.length]).toEqual([null, 0, 0])
  // The sounds of the first two hits are still in the log, so only the last one is compared.
  expect([m.sonidos.at(-1), m.procs, con(m.E.efectos, Astillas).length]).toEqual([63, [[5, []]], 1])
})

// The blast comes from the side opposite to `z`, so `lado` is the side to which the splinters fly.
// The pane is at 4 m; `f` 1500 and `b` 4000 put the floors 1.5 m and 4 m below that, at 2.5 m and
// at 0.
test.each([
  { que: 'along its front', z: 1, piso: 1.5, lado: 1 },
  { que: 'against it', z: -1, piso: 4, lado: -1 },
])('splinters fly on with a hit $que, and fall to the floor of that side', async ({ z, piso, lado }) => {
  await m.crear(actorPrueba('GLASS', PANEL, [0, 4000, 0]))
  m.E.explosion(new Vector3(0, 4, -z))
  const [a] = con(m.E.efectos, Astillas)
  const malla = m.din.mundo.children.at(-1) as Quads
  m.ticks(31)
  const v = new Vector3()
  let bajo = 9
  let lejos = 0
  // The corners are kept in the mesh's own space, so its matrix is applied before heights and
  // sides are compared. The sum of all z tells where the bulk of the splinters went.
  for (let i = 0; i < malla.pos.length; i += 3) {
    v.fromArray(malla.pos, i).applyMatrix4(malla.matrix)
    bajo = Math.min(bajo, v.y)
    lejos += v.z
  }
  expect(Math.sign(lejos)).toBe(lado)
  // The front's floor is near enough to be reached, the other one isn't.
  if (piso === 1.5) expect(bajo).toBeGreaterThan(4 - piso - 0.5)
  else expect(bajo).toBeLessThan(2)
  // The corners had to be read before this 32nd tick, after which the effect must be gone.
  m.ticks(1)
  expect(m.E.efectos).not.toContain(a)
})

test('the target of a thin pane is 0.3 m deep, whichever way it is turned', async () => {
  // 1024 is a quarter turn, so the half width of 1000 mm comes to lie along z and the half depth
  // of 150 mm along x. The half height of 800 stays as it is.
  const x = await m.crear(actorPrueba('GLASS', { s: [1000, 800] }, [0, 0, 0], { d: [0, 1024, 0] }))
  const medio = x.blancos?.[0].medio.toArray().map(v => Math.round(v * 1000))
  expect(medio).toEqual([150, 800, 1000])
})

// ---------------------------------------------------------------- furniture

test('a chair stands on its floor, jumps once for two hits, and lies on its side', async () => {
  dado(0.1)
  const x = await m.crear(actorPrueba('CHAIR', { e: [{ proc: 3 }] }, [0, 100, 0]))
  const [o] = x.objs
  expect(o.position.y).toBeCloseTo(0)
  m.bala()
  m.bala()
  // Both bullets came before the first tick, and the script is called for one jump only.
  expect(m.procs).toEqual([[3, [-205, 1024]]])
  const n = m.hasta(() => m.sonidos.length > 0)
  expect(n).toBeGreaterThan(15)
  m.ticks(60)
  // On its side: half a metre wide, and its origin at the edge of that.
  expect(o.position.y).toBeCloseTo(0.25, 2)
  // How often it bumps is left open; the set only asks that no sound other than 61 is heard.
  expect(new Set(m.sonidos)).toEqual(new Set([61]))
  // The dice now fall near the other end of their range, and still the second call has to get 1024
  // as its second argument.
  dado(0.9)
  m.bala()
  expect(m.procs[1][1][1], 'the same side again').toBe(1024)
})

test.each([
  { que: 'no floor', piso: null, y: 9.5 },
  { que: 'a floor too far below', piso: -2, y: 9.5 },
  { que: 'a floor near enough', piso: -1.4, y: 8.6 },
])('a chair over $que', async ({ piso, y }) => {
  // A null goes through as null, which stands for no floor. Otherwise the floor is at 10 + `piso`:
  // -1.4 gives 8.6 m, where the chair then stands, while -2 gives 8 m and leaves it at 9.5, as
  // without a floor.
  m.E.piso = () => piso && 10 + piso
  const x = await m.crear(actorPrueba('CHAIR', {}, [0, 10_000, 0]))
  expect(x.objs[0].position.y).toBeCloseTo(y)
})

test('a screen breaks once, hops and smokes; one that is broken has no more to lose', async () => {
  const x = await m.crear(actorPrueba('MONITOR1', { e: [{ proc: 4 }] }))
  m.bala()
  m.bala()
  m.ticks(2)
  expect(x.objs[0].position.y).toBeGreaterThan(0)
  m.ticks(30)
  expect(x.objs[0].position.y).toBeCloseTo(0)
  expect([m.sonidos, m.procs, m.E.efectos.length]).toEqual([[60, 59], [[4, []]], 1])
  expect(m.cargados).toEqual(['actores/pantalla.glb', 'actores/pantalla_rota.glb'])
  // The first screen goes before the second one comes, so that the next bullet is for the second.
  // That one starts with the broken model, and the count of sounds stays at the two of the first.
  m.E.matar(x)

  await m.crear(actorPrueba('MONITOR1', { b: [1] }))
  m.bala()
  expect([m.cargados.at(-1), m.sonidos.length]).toEqual(['actores/pantalla_rota.glb', 2])
})

test('papers fly once in 25 ticks, rise first and then only sink', async () => {
  dado(0.5)
  await m.crear(actorPrueba('PAPER'))
  // One bullet a tick, for `i` from 0 to 25. With 25 ticks between two flights, only the first and
  // the last of them count.
  for (let i = 0; i < 26; i++) {
    m.bala()
    m.ticks()
  }
  expect([m.sonidos, con(m.E.efectos, Papeles).length]).toEqual([[64, 64], 2])
  // The 70 ticks let the first two flights run out, so that the first mesh in the world is that of
  // the new one.
  m.ticks(70)
  m.bala()
  const [hojas] = m.din.mundo.children as Quads[]
  let antes = 0
  const sube: boolean[] = []
  m.hasta(() => {
    // Indices 1, 4, 7 and 10 are the y of the first sheet's four corners; their sum rises and
    // sinks with the sheet, however it turns.
    const y = [1, 4, 7, 10].reduce((suma, i) => suma + hojas.pos[i], 0)
    sube.push(y > antes + 1e-6)
    antes = y
    return m.E.efectos.length === 0
  })
  const cima = sube.lastIndexOf(true)
  // After the last rise there are only falls, so it is enough that no fall comes before it. The
  // first two entries are left out; the very first is compared with a made-up 0.
  expect([sube.slice(2, cima).includes(false), cima > 10, cima < 20]).toEqual([false, true, true])
})

test('a thing with a broken model takes it by message, or by a blast when it says so', async () => {
  m.E.ctx.st = () => 'patio'
  const bala = () => {
    m.bala(0, 0.5)
    m.E.explosion(new Vector3())
  }
  await m.crear(actorPrueba('BREAK_OBJECT', { m: [1, { id: 0x2b, n: null }] }))
  // Without option `a` there is no target, so neither the bullet nor the blast brings in the
  // second model.
  bala()
  expect(m.cargados).toEqual(['niveles/patio/0001.glb'])
  m.faltan.add('niveles/patio/002b.glb')
  m.E.mensaje(7, [0xc39b])
  // The message starts the change of model without waiting for it, so the warning turns up later.
  await vi.waitFor(() => expect(avisos).toHaveLength(1))
  expect(avisos[0]).toContain('BREAK_OBJECT roto')
  expect(m.din.mundo.children[0].children).toHaveLength(1)

  // The record's own model names the stage, which goes before the `patio` of the context: the
  // broken model is looked for under `otro`, too.
  const modelo = 'niveles/otro/0003.glb'
  await m.crear(actorPrueba('BREAK_OBJECT', { m: [3, 4], a: [1] }, [0, 0, 0], { modelo }))
  m.bala(0, 0.5)
  expect(m.cargados.at(-1)).toBe(modelo)
  m.E.explosion(new Vector3(1, 0, 0))
  expect(m.cargados.at(-1)).toBe('niveles/otro/0004.glb')
})

// ---------------------------------------------------------------- drums

test('a drum takes two bullets, burns after the third, and blows up seven ticks later', async () => {
  dado(0.5)
  const x = await m.crear(actorPrueba('DRUMCAN', { e: [{ proc: 6 }], f: [0, 60, 0] }))
  expect(m.paredes).toHaveLength(1)
  for (let i = 0; i < 2; i++) m.bala(0, 0.5)
  m.ticks(10)
  expect(m.bala(0, 0.5)).not.toBeNull()
  expect(m.bala(0, 0.5)).toBeNull()
  expect(m.hasta(() => m.explosiones.length > 0)).toBe(7)
  expect([m.procs, m.paredes.length]).toEqual([[[6, []]], 1])
  const [o] = x.objs
  const entero = o.children[0]
  // The burnt model is loaded in the background; the flight is followed only once it has replaced
  // the whole one.
  await vi.waitFor(() => expect(o.children[0]).not.toBe(entero))
  let alto = 0
  m.hasta(() => {
    // Compared with the highest point so far, before that is updated: the loop ends when the drum
    // is below its peak and back on the floor.
    const sube = o.position.y >= alto
    alto = Math.max(alto, o.position.y)
    return !sube && o.position.y < 1e-6
  })
  expect([o.position.x, o.position.z, alto > 0.05]).toEqual([0, 0, true])
  // It is taken away with all of its walls.
  m.E.matar(x)
  expect([m.paredes.length, m.din.mundo.children.length]).toEqual([0, 0])
})

test('thrown far it bounces, and lies on its side in the end', async () => {
  const x = await m.crear(actorPrueba('DRUMCAN', { f: [40, 200, 0] }))
  m.E.explosion(new Vector3(0, 0, 1))
  m.hasta(() => m.explosiones.length > 0)
  m.ticks(150)
  // The drum's own upright axis, turned as the drum is. When its y is near 0, the drum lies on its
  // side.
  const eje = new Vector3(0, 1, 0).applyQuaternion(x.objs[0].quaternion)
  expect(Math.abs(eje.y)).toBeLessThan(0.01)
  expect(x.objs[0].position.x).toBeGreaterThan(0.8)
  const [p] = x.objs[0].position.toArray()
  m.ticks(10)
  // Compared exactly: it must have come to rest, not just have become slow.
  expect(x.objs[0].position.x).toBe(p)
})

test('drums in a row set each other off, one after the other; each is out of reach of the next but one', async () => {
  for (const x of [0, 2000, 4700]) await m.crear(actorPrueba('DRUMCAN', { f: [0, 0, 0] }, [x, 0, 0]))
  m.bala(0, 0.5, 256)
  const cuando: number[] = []
  for (let i = 1; i <= 30; i++) {
    const antes = m.explosiones.length
    // One tick at a time, so that `i` is the tick of each new blast. The second drum follows six
    // ticks after the first: 7, then 13.
    m.ticks()
    if (m.explosiones.length > antes) cuando.push(i)
  }
  // The last one stands 2.7 m from the second: beyond 2 m and its own half.
  expect(cuando).toEqual([7, 13])
})

test('the other kind is gone at once, in two blasts, with its neighbour in the same moment', async () => {
  for (const x of [0, 1500]) await m.crear(actorPrueba('DRUMCAN2', {}, [x, 0, 0], { modelo: 'x.glb' }))
  m.bala(0, 0, 20)
  expect(m.explosiones).toHaveLength(0)
  m.bala(0, 0, 21)
  // Each one blasts 0.875 m to both sides of its place: 0 gives -0.875 and 0.875, 1.5 gives 0.625
  // and 2.375. No tick is run in between.
  expect(m.explosiones.map(p => p.x)).toEqual([-0.875, 0.875, 0.625, 2.375])
  expect([m.E.actores.length, m.din.mundo.children.length]).toEqual([0, 0])
})

test('without weapons in the stage a blast is still seen, heard and felt by other props', async () => {
  m.E.ctx.explotar = () => false
  await m.crear(actorPrueba('DRUMCAN'))
  await m.crear(actorPrueba('GLASS', PANEL, [1000, 500, 0]))
  m.E.explotar(new Vector3())
  // The pane shatters at once, with its sound 63; the drum is still listed, as no tick has passed.
  expect(m.E.actores.map(x => x.a.tipo)).toEqual(['DRUMCAN'])
  expect([m.sonidos, m.E.efectos.length]).toEqual([[63, 181, 59], 6])
})
