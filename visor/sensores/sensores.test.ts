/*
 * Runs the device manager and its devices tick by tick against a small open stage and checks
 * states, counts of ticks, sounds and calls. Most tests call montar, put devices in with poner,
 * move the player by way of rig or orvek, and then let ticks run the rules before the devices.
 * Device records are in mm and in angles of 4096 to a turn, while the rig and points given in
 * metres stand a thousand times smaller, so both scales meet in one test. Expected counts depend
 * on that order of rules and devices, and on a device taking its first step in the tick after it
 * was put in.
 */
import { Color, Group, Mesh, MeshBasicMaterial, Object3D, Vector3 } from 'three'
import { afterEach, describe, expect, test, vi } from 'vitest'
import { H } from '../guion_vivo'
import { guardiaPrueba, pared, suelo, zqc } from '../juego/maqueta'
import { difS, girar, segmentoCaja } from './angulos'
import { Camara } from './camara'
import { MASCARA, MSJ } from './constantes'
import { Fennick } from './fennick'
import { GunCam } from './guncam'
import { Infrarrojo } from './infrarrojo'
import { actor, type Montaje, montar } from './maqueta'
import { Reflector } from './reflector'
import { Sensores } from './sensores'

// Spies replace methods such as dañable and dañoOrvek with fixed answers; they are put back after
// each test, so that no answer outlives the test that needed it.
afterEach(() => vi.restoreAllMocks())

/**
 * Checks the class when the test runs, where a cast would let a wrong device through and fail
 * later at some undefined field. Parameters of type never[] let it take a class whatever its
 * constructor asks for.
 */
const de = <T>(x: unknown, clase: new (...a: never[]) => T): T => {
  if (!(x instanceof clase)) throw new Error('another device')
  return x
}

/** Its head hangs at the origin, 2 m up, and looks along +z; it sees 10 m far. */
const camara = (mas = {}) => ({
  p: [0, 1975, -450],
  d: [0, 0, 0],
  l: [10000],
  w: [256],
  x: [512],
  h: [1],
  ...mas,
})

describe('turning', () => {
  // The difference goes from the first to the second by the shorter way round: 4090 - 0 is more
  // than half a turn, so 4096 comes off and -6 is left. Exactly half a turn gives +2048 in both
  // directions.
  test.each([
    [0, 4090, -6],
    [10, 4000, -106],
    [4000, 10, 106],
    [0, 2048, 2048],
    [2048, 0, 2048],
  ])('from %d to %d', (a, b, d) => expect(difS(a, b)).toBe(d))

  test('a quarter of the rest a tick, or in a given number of ever larger parts, by the shorter way', () => {
    // From 4000 to 304 it is 400 through zero, and a quarter of that, 100, ends at 4100, which
    // wraps to 4. The 300 still left then give a step of 75 with interp at 3. Forty more calls
    // have to land on 304 exactly, not merely near it.
    const g = { rot: new Vector3(0, 4000, 0), turn: new Vector3(0, 304, 0), interp: 0 }
    girar(g)
    expect(g.rot.y).toBe(4)
    g.interp = 3
    girar(g)
    expect([g.rot.y, g.interp]).toEqual([4 + Math.trunc((300 * 1024) / 4096), 2])
    for (let i = 0; i < 40; i++) girar(g)
    expect(g.rot.y).toBe(304)
  })

  test('a segment meets a box where it enters it, at once from within, never beside it', () => {
    // The size is half the box, so its near face lies at x = 700. The answer is a share of the
    // segment and not a length: 700 of 1400 gives 0.5. A segment that ends at 600 falls short and
    // gives -1, as does one that passes at y = 400, above the 300 of the box.
    const c = new Vector3(1000, 0, 0)
    const s = new Vector3(300, 300, 300)
    const en = (a: number[], b: number[]) =>
      segmentoCaja(
        new Vector3(...(a as [number, number, number])),
        new Vector3(...(b as [number, number, number])),
        c,
        s,
      )
    expect(en([0, 0, 0], [1400, 0, 0])).toBeCloseTo(0.5)
    expect(en([1100, 0, 0], [5000, 0, 0])).toBe(0)
    expect(en([0, 400, 0], [1400, 400, 0])).toBe(-1)
    expect(en([0, 0, 0], [600, 0, 0])).toBe(-1)
  })
})

describe('the manager', () => {
  test('a long frame runs four ticks and drops the rest; a short one keeps it', () => {
    const { S } = montar([0, 0, 0])
    // A tick is a thirtieth of a second, so 0.2 s would be six: four run and the rest is thrown
    // away, leaving acum at 0. Of 0.05 s one tick runs and the remaining 0.0167 s waits for the
    // next frame.
    S.update(0.2)
    expect([S.cuadros, S.acum]).toEqual([4, 0])
    S.update(0.05)
    expect(S.cuadros).toBe(5)
    expect(S.acum).toBeCloseTo(0.0167, 3)
  })

  test('builds the same devices that the script counts as made, and nothing of other types', async () => {
    const opts = camara()
    const actores = [
      actor('CAMERA', opts),
      actor('CAMERA', { ...opts }),
      actor('SEARCHLIGHT', {}, { evento: true, ctx: 'proc_0001' }),
      actor('WATCHER', {}),
    ]
    expect((await montar([0, 0, 0], { actores }).S.crear()).lista.map(s => s.tipo)).toEqual(['CAMERA'])
    const todos = await montar([0, 0, 0], { actores, ctx: { todos: true } }).S.crear()
    expect(todos.lista).toHaveLength(2)
    expect(todos.agregar(actor('DOOR', {}))).toBeNull()
    // Each plain object inherits something called constructor, so a builder looked up by type name
    // without care would find one here. The type has to be refused like any other that is unknown.
    expect(todos.agregar(actor('constructor', {}))).toBeNull()
  })

  test('what reaches him within one tick hurts him once, with the last way of hitting', () => {
    const { S, juego, ticks } = montar([0, 0, 0])
    const daño = vi.spyOn(juego, 'dañoOrvek')
    // One tick has to pass first: the player's info starts out as not visible, and dañarOrvek
    // refuses to add anything until it has been read.
    ticks(1)
    S.dañarOrvek(128, 2)
    S.dañarOrvek(256, 2, new Vector3(10, 5, 0))
    S.dañarOrvek(256, 1, new Vector3(5, 0, 7))
    ticks(1)
    // The amounts add up to 128 + 256 + 256 = 640 and the pushes to x 15 and z 7; their height is
    // dropped, and the mode is that of the last call. The spy lets the real method run, so
    // afterwards he can't be hurt and the next call gives false.
    expect(daño.mock.calls).toEqual([[640, 1, { x: 15, z: 7 }]])
    expect(S.dañarOrvek(1, 1)).toBe(false)
  })

  test('walls by who passes them; a shut door is one; other maps bring other walls', () => {
    const hz = zqc({
      paredes: [pared(-5, 2, 5, 2, 2), pared(-5, 4, 5, 4, 4)],
      pisos: [suelo(-9, -9, 9, 9, -1)],
    })
    let puerta: number | null = null
    const { S, juego } = montar([0, 0, 0], { hz, ctx: { puerta: () => puerta } })
    const p = (z: number, y = 1000) => new Vector3(0, y, z * 1000)
    const tapa = (m: number, a = 0, b = 6) => S.pared(p(a), p(b), m)
    // From 0 to 6 the segment crosses both walls, so with each of these three masks at least one
    // of them stops it. The shorter segments below cross a single wall, and show which mask passes
    // which.
    expect([0, 2, 4].map(m => tapa(m))).toEqual([true, true, true])
    expect([tapa(MASCARA.vista, 0, 3), tapa(MASCARA.esquirlas, 3, 6), tapa(0, 0, 3)]).toEqual([
      false,
      false,
      true,
    ])
    expect(S.pared(p(0), p(0, -2000), MASCARA.vista)).toBe(true)
    // The same mask must give back the very same mesh, not an equal one built again. Yet that
    // store must not outlive the map: once hz is another object, further down, the old walls may
    // stop nothing.
    expect(S.malla(0)).toBe(S.malla(0))
    puerta = 0.5
    // No wall stands between 0 and 1 m, so what stops this segment can only be the door.
    expect(tapa(MASCARA.vista, 0, 1)).toBe(true)
    puerta = null
    juego.ctx.hz = zqc({})
    expect(tapa(0)).toBe(false)
  })

  test('a shot is measured to the nearest whole device, and harms none', () => {
    const { S, poner } = montar([0, 0, 0])
    // The farther camera is put in first, so that the nearer one can't win merely by its place in
    // the list. Its head is 450 mm ahead of its origin, at 5 m; less the 0.3 m of half its box,
    // that makes 4.7. The mine at 2 m is nearer still, and is not counted.
    const lejos = poner(actor('CAMERA', camara({ p: [0, 1000, 7550] })))
    const cerca = poner(actor('CAMERA', camara({ p: [0, 1000, 4550] })))
    poner(actor('FENNICK', { p: [0, 1000, 2000] }))
    const o = new Vector3(0, 1.025, 0)
    const d = new Vector3(0, 0, 1)
    expect(S.golpeBala(o, d)).toMatchObject({ sensor: cerca, distancia: expect.closeTo(4.7) })
    cerca.dest = 1
    expect(S.golpeBala(o, d)?.sensor).toBe(lejos)
    expect(S.tope(o, d, 5)).toBeNull()
    expect(S.tope(new Vector3(0, 1, 8), d, 5)).toBe(0)
    expect(lejos.golpe).toBeNull()
  })

  test('scripts remove, switch off and give back', () => {
    const { S, poner, ticks, juego } = montar([0, 0, 0])
    const a = poner(actor('CAMERA', camara()))
    const b = poner(actor('CAMERA2', camara()))
    for (const s of [a, b]) S.mensaje(s.nombre, H.SALIR)
    expect([a.activo, b.activo]).toEqual([false, true])
    const zona = poner(actor('DANGERZONE', {}))
    ticks(2)
    expect(juego.com.modo).toBe(0)
    S.mensaje(zona.nombre, H.ENTRAR)
    ticks(2)
    expect(juego.com.modo).toBe(1)
    S.quitar(zona.a)
    expect(S.lista).toEqual([a, b])
    // Numbers of test devices start at 1, so 0 belongs to none of them; as a target it reaches
    // every device that is left. They leave the list in the next tick.
    S.mensaje(0, H.KILL)
    ticks(1)
    expect(S.lista).toEqual([])
  })

  test('chaff never gets shorter', () => {
    const { S } = montar([0, 0, 0])
    S.chaff(250)
    S.chaff(120)
    expect(S.chaffT).toBe(250)
  })

  test('without rules the alert stays among the devices', () => {
    const S = new Sensores({
      mundo: new Object3D(),
      juego: null,
      nivel: { actores: [], visibles: [], principal: 0 },
    })
    S.agregar(actor('CAMERA', camara()))
    // There is no juego here to hold the alert, so the manager has to keep it itself and modoTop
    // has to answer from that.
    S.paso(5)
    expect(S.modoTop()).toBe(0)
    S.alerta(true)
    expect(S.modoTop()).toBe(1)
  })
})

describe('cameras', () => {
  test('wait, sweep by 8 a tick, wait, sweep back', () => {
    const { poner, ticks } = montar([0, 0, -30])
    const c = de(poner(actor('CAMERA', camara())), Camara)
    // 512 at 8 a tick takes 64 ticks, after a wait of 61. Leaving the end takes 62, since the tick
    // that makes the first step back counts too. From 504 over zero to -512, written as 4096 -
    // 512, there are 1016 left, and so 127 ticks.
    expect(ticks(500, () => c.turn.y === 512)).toBe(61 + 64)
    expect(ticks(500, () => c.turn.y !== 512)).toBe(62)
    expect(ticks(500, () => c.turn.y === 4096 - 512)).toBe(127)
  })

  test.each<[string, (m: Montaje) => void, boolean, boolean]>([
    ['in view', () => {}, true, true],
    ['too far', m => m.rig.position.setZ(11), false, false],
    ['beside its view', m => m.rig.position.setX(4), false, false],
    ['behind it', m => m.rig.position.setZ(-4), false, false],
    ['in a still box', m => Object.assign(m.orvek, { caja: true }), false, true],
    ['in a stealth suit', m => Object.assign(m.orvek, { sigilo: true }), false, true],
    ['unseen for another reason', m => Object.assign(m.orvek, { visible: false }), false, false],
  ])('somebody %s', (_que, preparar, una, dos) => {
    const m = montar([0, 0, 6])
    preparar(m)
    // With x at 0 they don't sweep, so three ticks test the view straight ahead. The two kinds
    // show that they noticed him by different states, 5 for the first and 7 for the second. A box
    // or a suit fools the first kind alone.
    const [c, d] = ['CAMERA', 'CAMERA2'].map(t => de(m.poner(actor(t, camara({ x: [0] }))), Camara))
    m.ticks(3)
    expect([c.m2 === 5, d.m2 === 7]).toEqual([una, dos])
  })

  test('a box that is pushed or turned gives him away, and so does one in an alert', () => {
    // The last number is the state that the camera goes to. A moved or turned box, here by 60 mm
    // or about 65 of 4096, leads to 5 like any first sight, but in an alert it goes straight to 4.
    // The twenty ticks before show that a box at rest leaves it at 1.
    for (const [delata, paso] of [
      [(m: Montaje) => m.rig.position.setX(0.06), 5],
      [(m: Montaje) => Object.assign(m.orvek, { yaw: 0.1 }), 5],
      [(m: Montaje) => m.S.alerta(false), 4],
    ] as const) {
      const m = montar([0, 0, 6])
      m.orvek.caja = true
      const c = m.poner(actor('CAMERA', camara()))
      m.ticks(20)
      expect(c.m2).toBe(1)
      delata(m)
      m.ticks(3)
      expect(c.m2).toBe(paso)
    }
  })

  test('lens, 15 ticks, alarm and mark, 20 ticks, alert: though he hid meanwhile; then search, and home', () => {
    const { S, poner, ticks, sonidos, rig, juego } = montar([0, 0, 6])
    const c = de(poner(actor('CAMERA', camara())), Camara)
    const lente = ticks(50, () => sonidos.includes(95))
    rig.position.setZ(-20)
    expect(ticks(50, () => sonidos.includes('!'))).toBe(15)
    expect([c.marcaT, c.led]).toEqual([29, [255, 0, 0]])
    expect(ticks(50, () => juego.com.modo === 1)).toBe(21)
    expect(lente).toBe(2)
    // Nobody finds him: the alert fades, the camera searches, and at last sweeps again.
    expect(ticks(900, () => c.m1 === 2)).toBeLessThan(200)
    expect(c.led).toEqual([255, 255, 0])
    ticks(900, () => c.m1 === 0)
    expect([c.m2, S.modoTop()]).toEqual([7, 0])
    expect(ticks(900, () => c.m2 === 1)).toBeGreaterThanOrEqual(96)
    expect(c.led).toEqual([0, 255, 0])
  })

  test('ticks of one slow frame don’t let it forget the alert that it has just raised', () => {
    const { S, poner, juego, sonidos } = montar([0, 0, 6])
    const c = poner(actor('CAMERA', camara()))
    // A frame of 0.13 s holds several ticks, and the devices run all of theirs before the rules
    // are updated again. An alert raised in one of them is thus not yet known to the rules in the
    // next, and the camera must not take that for its end. Fifteen frames are 1.95 s, enough for
    // the whole way up to the alert.
    for (let i = 0; i < 15; i++) {
      juego.update(0.13)
      S.update(0.13)
    }
    expect([c.m1, c.m2]).toEqual([1, 4])
    expect(sonidos.filter(s => s === '!')).toHaveLength(1)
  })

  test('chaff blinds it; afterwards it goes on where the guards are', () => {
    const { S, poner, ticks, juego } = montar([0, 0, 6])
    const c = poner(actor('CAMERA', camara()))
    S.chaff(100)
    ticks(90)
    expect([c.m1, c.led, juego.com.modo]).toEqual([3, [255, 255, 0], 0])
    ticks(12)
    expect([c.m1, c.m2]).toEqual([0, 7])
  })

  test('the second kind breaks once it was alerted, and sleeps after its search', () => {
    const { S, poner, ticks, rig } = montar([0, 0, -30])
    const c = de(poner(actor('CAMERA2', camara())), Camara)
    // The blast is 1.9 m away from the head on all three axes, about 3.3 m in a straight line, and
    // still hits; the one further down, 2.4 m away on a single axis, misses. Reach is therefore
    // measured axis by axis, as between boxes. This first one does no harm merely because the
    // camera hasn't been alerted yet.
    const blast = () => S.explosion(new Vector3(1.9, 3.9, 1.9))
    blast()
    ticks(2)
    expect(c.dest).toBe(0)
    rig.position.setZ(6)
    ticks(60, () => c.m1 === 1)
    rig.position.setZ(-30)
    ticks(1500, () => !c.activo)
    expect([c.activo, c.m1, c.m2]).toEqual([false, 0, 1])
    S.explosion(new Vector3(2.4, 2, 0))
    ticks(1)
    expect(c.dest).toBe(0)
    blast()
    ticks(1)
    expect(c.dest).toBe(1)
    expect(ticks(60, () => !S.lista.includes(c))).toBe(39)
  })
})

describe('gun cameras', () => {
  const arma = (mas = {}) => ({ p: [0, 1500, 0], d: [0, 0, 0], l: [12000], w: [300], x: [300], ...mas })

  test('bursts and pauses; hides nobody but who leaves its view', () => {
    const { S, poner, ticks, rig, juego, sonidos } = montar([0, 0, 8])
    const daño = vi.spyOn(juego, 'dañoOrvek')
    const g = de(poner(actor('CAMERAGUN', arma({ g: [3, 10] }))), GunCam)
    ticks(5, () => g.m1 === 1)
    const tiros: number[] = []
    // The callback returns undefined so that all 59 ticks run: ticks stops as soon as it gets
    // something true. Shots come 4 ticks apart in threes, at 0, 4 and 8, and the next burst starts
    // 44 ticks after the last of them.
    ticks(59, i => {
      if (g.retro) tiros.push(i)
      return undefined
    })
    expect(tiros.map(t => t - tiros[0])).toEqual([0, 4, 8, 52])
    expect(daño.mock.calls[0]).toEqual([120, 1, null])
    expect(sonidos.filter(s => s === 83)).toHaveLength(1)
    expect(juego.com.modo).toBe(0)
    rig.position.setZ(-8)
    expect(ticks(200, () => g.m1 === 2)).toBe(92)
    expect(ticks(300, () => g.m1 === 0)).toBeGreaterThan(145)
    expect(S.modoTop()).toBe(0)
  })

  test('every wall stops its eye, and its bullet at that wall', () => {
    const hz = zqc({ paredes: [pared(-5, 5, 5, 5, 7)] })
    const { S, poner, ticks } = montar([0, 0, 8], { hz })
    const g = poner(actor('CAMERAGUN', arma()))
    ticks(8)
    expect(g.m1).toBe(0)
    S.bala(new Vector3(0, 1000, 0), new Vector3(0, 0, 1), 80, 65535, 2000)
    const [b] = S.balas
    const lugares: number[] = []
    // The void matters: push returns the new length, which would count as true and end the run
    // after one tick. The bullet flies 2000 mm a tick, and its third step is cut at the wall, to
    // 5000 instead of 6000. It is held in b because by then it has left the list.
    ticks(3, () => void lugares.push(Math.round(b.p.z)))
    expect(lugares).toEqual([2000, 4000, 5000])
    expect(S.balas).toHaveLength(0)
  })

  test('a bullet that can’t hurt him flies on to the guard behind', () => {
    const g = guardiaPrueba([{ p: [0, 5] }])
    const { S, juego, ticks } = montar([0, 0, 3], { guardias: [g] })
    g.o.position.set(0, 0, 5)
    vi.spyOn(juego, 'dañable').mockReturnValue(false)
    const daño = vi.spyOn(juego, 'dañar').mockImplementation(() => {})
    S.bala(new Vector3(0, 1000, 0), new Vector3(0, 0, 1), 80, 65535, 2000)
    ticks(4)
    expect(daño).toHaveBeenCalledExactlyOnceWith(g, 80, 1)
  })

  test('a blast breaks the first alone; odd ones burn, even ones go at once', () => {
    const { S, poner, ticks } = montar([0, 0, -30])
    const [a, b] = [0, 1].map(() => poner(actor('CAMERAGUN', arma())))
    S.explosion(new Vector3(0, 1.6, 0.4))
    ticks(1)
    expect([a.dest, b.dest]).toEqual([1, 0])
    expect(ticks(40, () => !S.lista.includes(a))).toBe(19)
    S.explosion(new Vector3(0, 1.6, 0.4))
    ticks(1)
    expect(ticks(40, () => !S.lista.includes(b))).toBe(1)
  })

  test('the script halts it in mid-fire and lets it go home', () => {
    const { S, poner, ticks, rig } = montar([0, 0, 8])
    const g = de(poner(actor('CAMERAGUN', arma())), GunCam)
    ticks(9)
    expect(g.m1).toBe(1)
    S.mensaje(g.nombre, MSJ.PARA)
    ticks(60)
    // While halted its t stands still at 1, though 60 ticks go by; let go, it counts those of the
    // next 60 and reaches 61.
    expect([g.m1, g.t, S.conosRadar()[0].dis]).toEqual([2, 1, 0])
    S.mensaje(g.nombre, MSJ.SIGUE)
    rig.position.setZ(-8)
    ticks(60)
    expect(g.t).toBe(61)
  })
})

describe('searchlights', () => {
  /** Eight metres up, it lights the ground eight metres ahead. */
  const luz = (mas = {}) => ({
    p: [0, 8000, 0],
    d: [512, 0, 0],
    h: [0],
    a: [200],
    l: [100],
    t: [400, 600, 512, 4],
    ...mas,
  })

  test('who stands in its light is called out, followed, and lost where it doesn’t reach', () => {
    const { S, poner, ticks, rig, juego, sonidos } = montar([0, 0, 8])
    const r = de(poner(actor('SEARCHLIGHT', luz())), Reflector)
    ticks(1)
    expect([r.adentro, r.enLuz]).toEqual([true, true])
    // The first tick has already seen him. Fifteen more bring t from 0 to 15, the sixteenth finds
    // it above 14 and raises the alert, and the rules, which run before the devices, take it over
    // in the seventeenth.
    expect(ticks(60, () => juego.com.modo === 1)).toBe(17)
    expect(sonidos.filter(s => s === '!')).toHaveLength(1)
    rig.position.set(3, 0, 8)
    ticks(30)
    // At x 3 and z 8 his heading is about 234 of 4096, and the lamp nears it by a quarter of the
    // rest each tick. Behind the lamp he is out of reach, for it turns at most 512 to either side
    // of its home.
    expect(r.rot.y).toBeGreaterThan(200)
    rig.position.set(0, 0, -8)
    ticks(600, () => r.m1 === 0)
    expect([r.m2, S.modoTop()]).toEqual([2, 0])
  })

  test.each<[string, Partial<Montaje['orvek']>, number, boolean, boolean]>([
    ['in its bright middle', {}, 8, true, true],
    ['at its rim', {}, 11.1, false, true],
    ['in the dark', {}, 16, false, false],
    ['in a stealth suit', { sigilo: true }, 8, false, false],
  ])('%s', (_que, orvek, z, adentro, enLuz) => {
    const m = montar([0, 0, z])
    Object.assign(m.orvek, orvek)
    const r = de(m.poner(actor('SEARCHLIGHT', luz())), Reflector)
    // The lamp looks down at 45°, 512 units. It sees within 100 of its middle, half of a, and
    // lights within 150, half of a + l. Feet at 11.1 m are about 105 off the middle, so he is lit
    // but not seen; at 16 m they are about 210 off, in the dark.
    m.ticks(1)
    expect([r.adentro, r.enLuz, r.luzTmp !== null]).toEqual([adentro, enLuz, enLuz])
  })

  test('a box sits it out', () => {
    const m = montar([0, 0, 8])
    m.orvek.caja = true
    const r = m.poner(actor('SEARCHLIGHT', luz()))
    // Forty ticks stay within the wait of 60 before it first turns, so m2 can leave 2 in this time
    // only if it sees him.
    m.ticks(40)
    expect(r.m2).toBe(2)
  })

  test('its patch lies where its rays meet the ground', () => {
    const { poner, ticks } = montar([0, 0, -30])
    const r = de(poner(actor('SEARCHLIGHT', luz())), Reflector)
    ticks(1)
    const pos = r.manchaObj?.geometry.attributes.position
    // Vertex 24 is row 3, column 3, the middle of the 7 × 7 fan. Vertex 45 is the middle of the
    // last row: three steps of 300 / 6 = 50 farther out, so its ray stands at 512 + 150 from the
    // vertical and lands about 12.9 m ahead.
    expect([pos?.getX(24), pos?.getZ(24)]).toEqual([0, expect.closeTo(8, 1)])
    expect(pos?.getZ(45)).toBeCloseTo(8 * Math.tan(((512 + 150) / 2048) * Math.PI), 1)
  })

  test('patch and beam are drawn as long as any of them may show', () => {
    const { poner, ticks } = montar([0, 0, -30])
    const r = de(poner(actor('SEARCHLIGHT', luz({ haz: [1] }))), Reflector)
    for (const x of [420, 560]) {
      ticks(1)
      r.rot.x = x
      ticks(1)
      for (const m of [r.manchaObj, r.conoObj]) {
        // The renderer leaves out a mesh whose sphere is off the screen, so a vertex outside it
        // could vanish while in view. No renderer runs here, hence the matrix is brought up to
        // date by hand. The outermost vertices lie right on the sphere, which is why a tiny excess
        // is let through.
        m?.updateWorldMatrix(true, false)
        const esfera = m?.geometry.boundingSphere?.clone().applyMatrix4(m.matrixWorld)
        const pos = m?.geometry.attributes.position
        for (let i = 0; m && pos && i < pos.count; i++) {
          const lejos = esfera?.distanceToPoint(m.localToWorld(new Vector3().fromBufferAttribute(pos, i)))
          expect(lejos).toBeLessThan(1e-4)
        }
      }
    }
  })
})

describe('mines', () => {
  const mina = (mas = {}) => ({ p: [0, 0, 0], d: [0, 0, 0], ...mas })

  test.each([
    [0, true],
    [1, false],
    [2, false],
  ])('stance %d before it: %s', (postura, estalla) => {
    const m = montar([0.25, 0, 1.2])
    m.orvek.postura = postura
    const daño = vi.spyOn(m.juego, 'dañoOrvek').mockReturnValue(true)
    const x = de(m.poner(actor('FENNICK', mina())), Fennick)
    m.ticks(1)
    expect(x.explota).toBe(estalla)
    expect(daño).toHaveBeenCalledTimes(estalla ? 1 : 0)
    if (!estalla) return
    expect(m.S.fennickExplotando).toBe(x)
    m.ticks(7)
    expect([m.S.lista.length, m.S.esq.length > 0, m.S.fennickExplotando]).toEqual([0, true, null])
    m.ticks(12)
    expect(m.S.esq).toHaveLength(0)
  })

  test('one explodes at a time; when the script takes that one away, others can again', () => {
    const alProc = vi.fn()
    const m = montar([0.25, 0, 1.2], { ctx: { alProc } })
    vi.spyOn(m.juego, 'dañoOrvek').mockReturnValue(true)
    const [a, b] = [1, 2].map(p => m.poner(actor('FENNICK', mina({ e: [{ proc: p }] }))))
    m.ticks(1)
    expect(m.S.lista).toEqual([a])
    expect(alProc.mock.calls).toEqual([[2, b, 1]])
    // Here the mine is taken away before its own end. Unless its hold on fennickExplotando is
    // given up then as well, no later mine could go off.
    m.S.mensaje(a.nombre, H.KILL)
    m.ticks(1)
    const c = de(m.poner(actor('FENNICK', mina())), Fennick)
    m.ticks(1)
    expect(c.explota).toBe(true)
  })

  test('who crawls up to it takes it, as long as he can carry more', () => {
    const alProc = vi.fn()
    // The -1 stands for a weapon that he doesn't have yet, and one mine makes it 1, not 0. As that
    // is also the most he can carry, the second mine stays where it lies.
    const inventario = { armas: [0, 0, 0, 0, 0, -1], armasMax: [0, 0, 0, 0, 0, 1] }
    const m = montar([0, 0, 0.5], { ctx: { inventario, alProc } })
    m.orvek.postura = 2
    const [a] = [1, 2].map(p => m.poner(actor('FENNICK', mina({ e: [{ proc: p }] }))))
    m.ticks(2)
    expect([inventario.armas[5], m.sonidos]).toEqual([1, [22, 11]])
    m.ticks(44)
    expect(alProc.mock.calls).toEqual([[1, a, 2]])
    const b = de(m.S.lista[0], Fennick)
    expect([b.estado, inventario.armas[5]]).toEqual([3, 1])
    m.rig.position.setZ(9)
    m.ticks(45)
    expect(b.estado).toBe(0)
  })

  test('only a detector shows it on the radar, only goggles to the eye', () => {
    const m = montar([0, 2, 9])
    const x = de(m.poner(actor('FENNICK', mina({ d: [0, 1024, 0] }))), Fennick)
    m.ticks(1)
    expect([m.S.conosRadar().length, x.visible]).toEqual([0, false])
    m.S.detectorMinas = m.S.termicos = true
    m.ticks(1)
    expect(m.S.conosRadar()).toMatchObject([{ dis: 2, r: Math.PI / 2, enAltura: false }])
    m.rig.position.setY(1.9)
    m.ticks(1)
    expect([m.S.conosRadar()[0].enAltura, x.visible]).toEqual([true, true])
  })
})

describe('beams', () => {
  const rayo = (mas = {}) => ({ p: [-2000, 1000, 5000, 2000, 1000, 5000], ...mas })

  test('a crossing raises the alert in every tick, one alarm and one procedure', () => {
    const alProc = vi.fn()
    const m = montar([0, 0, 5], { ctx: { alProc } })
    const alerta = vi.spyOn(m.S, 'alerta')
    const x = de(m.poner(actor('CENSOR', rayo({ e: [{ proc: 7 }] }))), Infrarrojo)
    m.ticks(20)
    expect([alerta.mock.calls.length, alProc.mock.calls.length]).toEqual([20, 1])
    expect(m.sonidos.filter(s => s === '!')).toHaveLength(1)
    // The beam starts at x = -2000 and is 4000 long. It ends at the near side of his box, at -300,
    // so 1700 / 4000 = 0.425 of it is left.
    expect(x.largo).toBeCloseTo(0.425)
    m.rig.position.setZ(0)
    m.ticks(1)
    m.rig.position.setZ(5)
    m.ticks(1)
    expect(alProc).toHaveBeenCalledTimes(2)
    m.orvek.sigilo = true
    m.ticks(1)
    expect(alerta).toHaveBeenCalledTimes(21)
  })

  test('blinks, sweeps, and shows to goggles, to smoke, and when the script says so', () => {
    const m = montar([0, 0, 0])
    Object.assign(m.orvek, { cabeza: new Vector3(0, 1, 3.976) })
    const late = de(m.poner(actor('CENSOR', rayo({ b: [3, 2] }))), Infrarrojo)
    const va = de(m.poner(actor('CENSOR', rayo({ m: [0, 0, 600], s: [60] }))), Infrarrojo)
    const fases: boolean[] = []
    m.ticks(10, () => void fases.push(late.prendido))
    expect(fases.map(Number).join('')).toBe('1110011100')
    // It moves 600 mm in 60 ticks, 10 a tick: 100 after ten. After seventy it has reached the far
    // end and come back by 100, which gives 5500.
    expect(va.a0.z).toBe(5100)
    m.ticks(60)
    expect(va.a0.z).toBe(5500)
    const fijo = de(m.poner(actor('CENSOR', rayo())), Infrarrojo)
    const brillo = (n = 1) => {
      m.ticks(n)
      return fijo.brillo
    }
    expect(brillo()).toBe(0)
    m.S.termicos = true
    expect(brillo()).toBe(128)
    m.S.cigarrillos = true
    expect(brillo()).toBeCloseTo(64)
    m.S.termicos = m.S.cigarrillos = false
    m.S.mensaje(fijo.nombre, MSJ.RAYO_APARECE)
    // Called up by the script it brightens by 2 a tick from dark, so 64 ticks bring it to 128.
    expect([brillo(63), brillo()]).toEqual([126, 128])
  })
})

test('reads the player from the rules', () => {
  const m = montar([1, 2, 3], {
    ctx: { orvek: undefined },
    juego: { postura: () => 1, yawOrvek: () => Math.PI / 2 },
  })
  m.ticks(1)
  // An undefined orvek makes the devices read the rules instead. A yaw of a quarter turn plus the
  // half turn that is added gives 3072. In this stance the middle of him is 496 mm up, but the
  // half height of his box is held at no less than 500.
  expect(m.S.sn).toMatchObject({ visible: true, estado: 0x20, dir: 3072, hzd: 2250 })
  expect(m.S.sn.mov.toArray()).toEqual([1000, 2496, 3000])
  expect(m.S.sn.tam.toArray()).toEqual([300, 500, 300])
  m.juego.muerto = true
  m.ticks(1)
  expect(m.S.sn.visible).toBe(false)
})

test('a light brightens people while it reaches them, and gives them their own colour back', () => {
  const cuerpo = new Group()
  const piel = new MeshBasicMaterial({ color: new Color(0.3, 0.3, 0.3) })
  // All that he wears has one colour, as the stage tints him whole.
  const abrigo = new MeshBasicMaterial()
  abrigo.color = piel.color
  cuerpo.add(new Mesh(undefined, piel), new Mesh(undefined, abrigo))
  // A body without a parent counts as not in the scene and gets no light, so it needs this group
  // around it.
  new Group().add(cuerpo)
  const m = montar([0, 0, 8], { ctx: { cuerpo: () => cuerpo } })
  cuerpo.position.copy(m.rig.position)
  m.poner(actor('SEARCHLIGHT', { p: [0, 8000, 0], d: [512, 0, 0], t: [400, 600, 512, 4] }))
  m.S.update(0.034)
  const claro = piel.color.r
  expect(claro).toBeCloseTo(0.72)
  m.S.update(0)
  expect(piel.color.r).toBe(claro)
  // The stage tints him anew in each frame.
  piel.color.setScalar(0.2)
  m.S.update(0)
  // The light adds the same 0.42 as before, now to a base of 0.2 instead of 0.3. Had it kept the
  // old base, or added to its own result, the sum would be another.
  expect(piel.color.r).toBeCloseTo(claro - 0.1)
  m.rig.position.setZ(-9)
  m.S.update(0.034)
  expect(piel.color.r).toBeCloseTo(0.2)
})

test('nothing stays behind in the scene', async () => {
  const actores = ['CAMERA', 'CAMERAGUN', 'SEARCHLIGHT', 'FENNICK', 'CENSOR'].map(t =>
    actor(t, { p: [0, 0, 0] }),
  )
  const prestados = new Set<Object3D>()
  const cargar = async () => {
    const o = new Object3D()
    prestados.add(o)
    return o
  }
  const m = montar([0, 0, -30], { actores, ctx: { cargar, soltar: o => void prestados.delete(o) } })
  const antes = m.juego.ctx.mundo.children.length
  await m.S.crear()
  m.S.esquirlas(new Vector3(), new Vector3(), 8)
  m.S.cartel(m.S.lista[0], 'FULL', '#fff')
  m.ticks(2)
  expect(prestados.size).toBe(5)
  // This one's models are still on their way.
  m.poner(actor('CAMERA', {}))
  // The last camera is still waiting for its models. What arrives after the manager is gone must
  // be handed back too, hence the wait until nothing is on loan.
  m.S.destruir()
  await vi.waitFor(() => expect(prestados.size).toBe(0))
  // The count was taken once the manager existed, so one child fewer means that destruir also
  // removes what was in the world before any device was built.
  expect(m.juego.ctx.mundo.children).toHaveLength(antes - 1)
})
