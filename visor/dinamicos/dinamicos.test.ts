/*
 * Drives doors, shutters, lifts, lamps, shocks, shaking models, rings, sky, snow and the timetable
 * through `Dinamicos`, on a small model stage. The tests build a fresh `Maqueta`, place the player
 * and guards by hand, let time pass with `ticks` or `cuadro`, and then read the state of the parts
 * or the calls that reached a hook. Messages are written as raw numbers, not as `PALABRA` names,
 * so a changed value there shows up here. Many tick counts sit just past the end of a movement, so
 * a change of speed or of tick order can break them.
 */
import { Mesh, Texture, Vector3 } from 'three'
import { expect, test, vi } from 'vitest'
import { Iguales } from '../comun/iguales'
import { ponerRegistrador } from '../comun/registro'
import { Dinamicos } from './dinamicos'
import { actorPrueba, caja, Maqueta } from './maqueta'

test('a door opens before whoever may pass, quick at first and soft at the end, and shuts behind him', () => {
  const m = new Maqueta()
  m.puerta(1)
  const [p] = m.din.puertas
  m.ticks(30)
  expect([p.f, m.paredes.length]).toEqual([0, 1])

  m.orvek.set(0, 0, 1.2)
  // The steps are kept one by one because the end position alone wouldn't show the easing: the
  // first must be over four times the nineteenth.
  const pasos: number[] = []
  for (let i = 0; i < 20; i++) {
    const antes = p.f
    m.cuadro()
    pasos.push(p.f - antes)
  }
  expect(p.f).toBe(1)
  expect(pasos[0]).toBeGreaterThan(4 * pasos[18])
  expect(m.paredes).toEqual([])

  m.orvek.set(0, 0, -3)
  m.ticks(21)
  expect([p.f, m.paredes.length]).toEqual([0, 1])
  const norte = new Vector3(0, 0, -1)
  // The ray starts 2 m in front of the leaf, hence `t: 2`. The three misses below change one thing
  // each: reach 1.5 instead of 2 or more, x 0.7 instead of 0.3, y 2.2 instead of 1.
  expect(m.din.puertaEn(new Vector3(0.3, 1, 2), norte, 9)).toMatchObject({ t: 2, puerta: p })
  expect(m.din.puertaEn(new Vector3(0.3, 1, 2), norte, 1.5), 'too far').toBeNull()
  expect(m.din.puertaEn(new Vector3(0.7, 1, 2), norte, 9), 'beside it').toBeNull()
  expect(m.din.puertaEn(new Vector3(0.3, 2.2, 2), norte, 9), 'above it').toBeNull()
})

test('nobody is shut in: a leaf waits for who stands in the gap, also against the script', () => {
  const m = new Maqueta()
  m.poner(actorPrueba('SHUTTER', 7, [0, 0, 0], { m: [0, 2000, 0], t: [30] }), caja(2.8, 2.6, 0.08))
  const [p] = m.din.persianas
  expect(m.din.mensaje(7, [0x418b])).toBe(true)
  m.ticks(31)
  // The way is given as 2000 mm and read back as 2 m. `t: [30]` is the travel time, so 31 ticks
  // see it through.
  expect([p.f, p.o.position.y]).toEqual([1, 2])
  m.orvek.set(0.5, 0, 0.2)
  m.din.mensaje(7, [0x3a02])
  // Twice the travel time, so a leaf that ignored the player would have been shut long ago.
  m.ticks(60)
  expect([p.f, m.paredes.length]).toEqual([1, 0])
  // No second message is sent: the order to close outlasts the wait and takes effect once the gap
  // is free.
  m.orvek.z = 0.6
  m.ticks(31)
  expect([p.f, m.paredes.length]).toEqual([0, 1])
})

// `undefined` and `null` are different cases: without a level the door opens to player and guard,
// with `null` to neither. A check that lumps them together fails one of the two rows.
test.each([
  { que: 'any level without an inventory', nivel: 3, solo: false, orvek: true, guardia: true },
  { que: 'no level in the file', nivel: undefined, solo: false, orvek: true, guardia: true },
  { que: 'the script alone', nivel: null, solo: false, orvek: false, guardia: false },
  { que: 'the player alone', nivel: 0, solo: true, orvek: true, guardia: false },
])('who opens: $que', ({ nivel, solo, orvek, guardia }) => {
  // A new stage for each call, so that the player's try can't leave the door open for the guard's.
  const abre = (poner: (m: Maqueta) => void) => {
    const m = new Maqueta()
    m.puerta(1)
    m.din.ponerNiveles([{ nombre: 1, nivel, solo_orvek: solo }])
    poner(m)
    m.ticks(25)
    return m.din.puertas[0].f === 1
  }
  expect(abre(m => m.orvek.set(0, 0, 1))).toBe(orvek)
  expect(abre(m => m.guardia(5, 0, 0, 1))).toBe(guardia)
})

test('a card that is not enough buzzes once for each try; scripts open counted and for good', () => {
  const m = new Maqueta()
  const suena = vi.fn()
  m.din.sonido = id => suena(id)
  m.din.puedeAbrir = () => ({ abre: false, zumbador: true })
  m.puerta(1)
  const [p] = m.din.puertas
  m.orvek.set(0, 0, 1)
  m.ticks(30)
  m.orvek.set(0, 0, 9)
  // Two ticks away from the door are enough to make the next approach a new try; the 30 ticks
  // spent standing there give only one buzz.
  m.ticks(2)
  m.orvek.set(0, 0, 1)
  m.ticks(30)
  expect(suena.mock.calls).toEqual([[35], [35]])
  p.contador = 1
  p.forzada = 'abierta'
  // The player still stands there with a card that is refused, so it is the forced state that
  // opens the door.
  m.ticks(21)
  expect(p.f).toBe(1)
  // Removed by its script: nothing is left in the way.
  p.forzada = null
  m.orvek.set(0, 0, 9)
  m.ticks(25)
  expect(m.paredes.length).toBe(1)
  // The door is shut at this point and has its wall; hiding the model must take that away as well.
  p.o.visible = false
  m.ticks(1)
  expect(m.paredes.length).toBe(0)
})

test('a lift takes player, guard and crates along, holds the controls and reports to its script', () => {
  const m = new Maqueta()
  const dice: number[] = []
  m.din.alElevador = (_, estado) => dice.push(estado)
  const a = m.ascensor(2, [0, 0, 0])
  const bulto = caja(0.5, 0.5, 0.5)
  const arriba = caja(0.3, 0.3, 0.3)
  const afuera = caja(0.5, 0.5, 0.5)
  bulto.position.set(-0.6, 0, -0.6)
  // Rests on the crate, not on the platform: `cargar` finds it only because the top of each thing
  // taken becomes a support in its turn, here 0.5 m up.
  arriba.position.set(-0.5, 0.5, -0.6)
  afuera.position.set(1.4, 0, 0)
  for (const o of [bulto, arriba, afuera]) {
    o.userData.actor = actorPrueba('PUT_OBJECT', 0, [0, 0, 0])
    m.din.mundo.add(o)
  }
  const g = m.guardia(5, 0.5, 0, 0.5)
  m.orvek.set(0.2, 0, 0)
  const [lift] = m.din.elevadores
  // Keeps `solo` from counting the player's ticks, so `destino` alone moves the lift.
  lift.porGuion = true
  lift.destino = 1
  m.ticks(30)
  expect(m.din.bloqueaControl).toBe(true)
  expect(m.din.pisoExtra(0.9, 0.9, m.orvek.y)).toBeCloseTo(m.orvek.y)
  // A little longer than the ride. `llegar` only stores the arrival in `aviso`, and the next tick
  // delivers it; the controls are also held until the picture has caught up.
  m.ticks(32)
  const alturas = [
    lift.o.position.y,
    m.orvek.y,
    g.o.position.y,
    bulto.position.y,
    arriba.position.y,
    afuera.position.y,
  ]
  // Rounded because the crates are moved by adding up many small steps. The one at x 1.4 has its
  // middle outside the platform and stays at 0.
  expect(alturas.map(v => Number(v.toFixed(6)))).toEqual([3, 3, 3, 3, 3.5, 0])
  expect(m.din.bloqueaControl).toBe(false)
  expect(dice).toEqual([0x361e, 0xadbf])
  // The platform is over this point but 3 m up, which is no floor for feet at height 0.
  expect(m.din.pisoExtra(0, 0, 0)).toBeNull()
  m.din.quitar(a)
  expect(m.din.elevadores).toEqual([])
})

test('a lift does not come down on anybody: it waits, then goes back', () => {
  const m = new Maqueta()
  m.ascensor(2, [0, 0, 0], { i: 60 })
  const [lift] = m.din.elevadores
  expect(lift.o.position.y).toBe(3)
  lift.destino = 0
  m.orvek.set(0.5, 0, 0)
  // The lift stops while its underside would be less than 1.85 m above the player's feet. After 45
  // such ticks `destino` turns from 0 to 1, and the second run of 60 sees it back at the top.
  m.ticks(60)
  expect(lift.o.position.y).toBeGreaterThan(1.85)
  m.ticks(60)
  expect([lift.f, lift.destino]).toEqual([1, null])
})

test('without a script and without a panel a lift goes by itself, once for each time that one steps on it', () => {
  const m = new Maqueta()
  m.ascensor(2, [0, 0, 0])
  const [lift] = m.din.elevadores
  m.orvek.set(0, 0, 0)
  // Time enough to set off again after the 45 ticks of patience. It doesn't, because `espera`
  // stays at −1 until the player has stepped off.
  m.ticks(200)
  expect(lift.f).toBe(1)
  m.orvek.set(5, 3, 0)
  // One tick off the platform sets `espera` back to 0; without this the lift would stay up.
  m.ticks(2)
  m.orvek.set(0, 3, 0)
  m.ticks(200)
  expect(lift.f).toBe(0)
})

test('a lift brings its guard and lets him go at the other end', () => {
  const m = new Maqueta()
  const baja = vi.fn()
  m.din.alBajar = baja
  // Far from the lift on purpose: `traer` has to fetch him to the platform and choose the far end
  // by itself.
  const g = Object.assign(m.guardia(5, 9, 9, 9), { inactivo: true, esperaAscensor: true })
  m.ascensor(2, [0, 0, 0], {}, { espera: 5 })
  m.ticks(30)
  expect(g.o.position.y).toBeGreaterThan(1)
  expect(g.inactivo).toBe(true)
  m.ticks(40)
  expect(baja).toHaveBeenCalledExactlyOnceWith(g)
  // Clearing `esperaAscensor` matters for the single call above: with it still set, `traer` would
  // take the same guard again on the next tick.
  expect(g).toMatchObject({ inactivo: false, esperaAscensor: false })
  expect(g.o.position.y).toBeCloseTo(3)
})

test('a lift without travel data stays where it is and says so', () => {
  const lineas: string[] = []
  // Set before the lift is made, since the line is written on creation; taken out before the
  // expectations, so that a failure can't leave it in place.
  ponerRegistrador((_, texto) => lineas.push(texto))
  const m = new Maqueta()
  m.ascensor(2, [0, 0, 0], {}, { elevador: undefined })
  // Even a set destination does nothing: without `via` the tick ends before any movement.
  m.din.elevadores[0].destino = 1
  m.orvek.set(0, 0, 0)
  m.ticks(100)
  ponerRegistrador(null)
  expect(m.orvek.y).toBe(0)
  expect(lineas).toEqual([expect.stringContaining('no travel data')])
})

test('the floor menu: from the platform, by buttons and by pointing', () => {
  const m = new Maqueta()
  const proc = vi.fn()
  m.din.correrProc = proc
  m.ascensor(2, [0, 0, 0])
  m.poner(actorPrueba('ELEVPANEL', 3, [0, 0, 0], { n: [2] }), caja(0, 0, 0))
  const ui = m.din.ascensorUI
  const [lift] = m.din.elevadores
  expect(ui.llamar(new Vector3(5, 0, 0))).toBe(false)
  m.orvek.set(0.5, 0, 0)
  // More than double the patience of a lift without a panel.
  m.ticks(100)
  expect([ui.visible, lift.f], 'with a panel it waits for a choice').toEqual([false, 0])
  expect(ui.llamar(m.orvek)).toBe(true)
  ui.boton('circulo', true)
  expect(ui.visible, 'the press that opened it is no choice').toBe(true)
  m.ticks(10)
  expect(ui.caja()).toEqual({ x: 100, y: 82, w: 120, h: 74 })
  ui.boton('arriba', true)
  ui.boton('circulo', true)
  expect([ui.visible, lift.destino]).toEqual([false, 1])
  m.ticks(70)
  expect(m.orvek.y).toBeCloseTo(3)

  ui.llamar(m.orvek)
  m.ticks(10)
  // Outside the plate, which begins at x 100 and y 82. The later point, 160 and 135, lies inside
  // it.
  ui.tocar(20, 20)
  expect([ui.visible, lift.destino], 'beside the plate it is left').toEqual([false, null])
  // With a procedure on the panel, the choice is handed to that procedure.
  m.din.paneles[0].actor.opts.e = [{ proc: 9 }]
  ui.llamar(m.orvek)
  m.ticks(10)
  ui.tocar(160, 135)
  expect(proc).toHaveBeenCalledExactlyOnceWith(9, [1])
})

test('current takes life by the 256th and tells its script how it ended', () => {
  const m = new Maqueta()
  const proc = vi.fn()
  m.din.correrProc = proc
  let vida = 40
  // 384 is one and a half life points a tick. The half is carried over, so the ticks take 1, 2, 1,
  // 2 and so on: 15 in ten ticks, from 40 down to 25.
  const a = actorPrueba('ELECDAMAGE', 4, [0, 0, 0], { s: [384], c: [10], e: [{ proc: 2 }] })
  m.din.danoElectrico(a, { leer: () => vida, poner: v => (vida = v) })
  m.din.mensaje(4, [0xd182])
  m.ticks(30)
  expect(vida).toBe(25)
  m.din.mensaje(4, [0xd182])
  // This message is accepted but doesn't end the shock. Five ticks take 7, the new start takes a
  // full 15, and 25 − 7 − 15 leaves 3.
  m.din.mensaje(4, [0x006b])
  m.ticks(5)
  m.din.mensaje(4, [0xd182])
  m.ticks(30)
  expect(vida).toBe(3)
  m.din.mensaje(4, [0xd182])
  m.ticks(30)
  // Four starts but three reports: the restarted shock never ran down to its end. The last one
  // finds 3 points, stops at 0 and reports the other outcome.
  expect(proc.mock.calls).toEqual([
    [2, [0xf95a]],
    [2, [0xf95a]],
    [2, [0x1a75]],
  ])
})

test('warning lamps follow the lifts until a script decides', () => {
  const m = new Maqueta()
  const suena = vi.fn()
  m.din.sonido = id => suena(id)
  m.ascensor(2, [0, 0, 0])
  m.poner(actorPrueba('PATOLAMP', 6, [0, 0, 0], { s: [181] }), caja(0.1, 0.2, 0.1))
  const [b] = m.din.balizas
  m.ticks(2)
  expect(b.conos[0].visible).toBe(false)
  m.din.elevadores[0].destino = 1
  m.ticks(2)
  expect([b.conos[0].visible, b.giro.rotation.y !== 0]).toEqual([true, true])
  // The lift is still on its way, so the lamp goes dark by the script's word alone.
  m.din.mensaje(6, [0x3a02])
  m.ticks(1)
  expect(b.conos[0].visible).toBe(false)
  suena.mockClear()
  m.din.mensaje(6, [0x418b])
  m.ticks(96)
  // The horn sounds at ticks 0, 32 and 64 of the 96. The filter is needed because the lift's own
  // sounds come through the same hook.
  expect(suena.mock.calls.filter(([id]) => id === 181)).toHaveLength(3)
})

test('a shaking machine swells, freezes, and comes to rest in its own shape', () => {
  const m = new Maqueta()
  const modelo = caja(1, 1, 1)
  const [malla] = modelo.children
  if (!(malla instanceof Mesh)) throw new Error('no mesh')
  // Taken before the actor is placed, so that the corners can be compared in their undisturbed
  // positions.
  const original = malla.geometry
  m.poner(actorPrueba('SHAKEMODEL', 8, [0, 0, 0], { a: [1], s: [0] }), modelo)
  // Looks up `malla.geometry` anew at each call, so it also follows a geometry that was swapped
  // for another.
  const y = () => Array.from({ length: 24 }, (_, i) => malla.geometry.attributes.position.getY(i))
  const quieta = y()
  m.din.mensaje(8, [0xd368, 200, -10])
  m.ticks(10)
  expect(m.din.temblores[0].escala).toBeCloseTo(0.1)
  m.ticks(40)
  expect(m.din.temblores[0].escala).toBeCloseTo(0.2)
  const movida = y()
  expect(movida).not.toEqual(quieta)
  // Corners that three faces share stay together.
  const p = original.attributes.position
  // A box has 24 vertices for 8 corners, three at each. If they moved apart, the faces would tear
  // open at the edges.
  for (let i = 0; i < 24; i++)
    for (let k = 0; k < i; k++)
      if ([0, 1, 2].every(e => p.getComponent(i, e) === p.getComponent(k, e)))
        expect(movida[i]).toBe(movida[k])
  m.din.mensaje(8, [0x9873])
  m.ticks(5)
  expect(y()).toEqual(movida)
  m.din.mensaje(8, [0x3223])
  m.ticks(2)
  expect(y()).toEqual(quieta)
})

test('at most 24 rings spread and fade for 64 ticks, all in one drawing', () => {
  const m = new Maqueta()
  for (let i = 0; i < 30; i++) m.din.onda(i, 0, 0, 4096)
  m.ticks(1)
  const [o] = m.din.mundo.children
  if (!(o instanceof Iguales)) throw new Error('no rings')
  expect([m.din.mundo.children.length, o.visible, o.count]).toEqual([1, true, 24])
  /** Place, radius and strength of the oldest. */
  const primera = () => [12, 0, 15].map(i => o.instanceMatrix.array[i])
  // Thirty rings were asked for at x 0 to 29 and the newest 24 are kept, so the oldest left is the
  // one at 6.
  const [x, radio, fuerza] = primera()
  expect(x).toBe(6)
  m.ticks(62)
  const [, ancho, queda] = primera()
  expect([ancho > 5 * radio, queda < 0.1 * fuerza, o.visible]).toEqual([true, true, true])
  m.ticks(1)
  expect(o.visible).toBe(false)
})

test('a scene without hooks has its sky and snow, and leaves nothing behind', () => {
  const m = new Maqueta()
  const { scene, mundo, cam } = m.din
  const din = new Dinamicos({ scene, mundo, cam })
  const cielo = { img: 'x.png', alto: 60_000, y: 0, c: [], vel: 240, ancho: 200_000 }
  din.ponerCielo(cielo, new Texture())
  din.ponerNieve(actorPrueba('SNOW', 1, [0, 0, 0]))
  din.onda(0, 0, 0, 4096)
  cam.position.set(7, 0, 3)
  din.update(30, { jugador: cam.position, guardias: [], vivo: () => false })
  const [c] = scene.children
  // The empty `c` makes the sky follow the camera to 7 and 3. A drift of 240 a minute over 30 s
  // gives 120 of 4096 parts of a turn.
  expect([c.position.x, c.position.z, c.rotation.y]).toEqual([
    7,
    3,
    expect.closeTo((120 / 4096) * 2 * Math.PI),
  ])
  // The snow answers to this number although its actor is named 1. It is only hidden, and
  // `destruir` still has to remove it.
  expect(din.mensaje(0x18e3, [0xc927])).toBe(true)
  expect(din.nieve?.pts.visible).toBe(false)
  din.destruir()
  expect([scene.children.length, mundo.children.length]).toEqual([0, 0])
})

test('what is due runs once, in its order, also after one long frame', () => {
  const m = new Maqueta()
  const hecho: number[] = []
  // Entered out of order, so that the order of entry can't pass for the order of time.
  for (const t of [2, 0.5, 1]) m.din.agenda(t, () => hecho.push(t))
  m.cuadro(0.6)
  expect(hecho).toEqual([0.5])
  m.cuadro(5)
  // A second long frame, to show that nothing runs again.
  m.cuadro(5)
  expect(hecho).toEqual([0.5, 1, 2])
})
