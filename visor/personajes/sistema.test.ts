/*
 * Checks the shared system of scripted characters through a whole test game: fades, messages, the
 * player's units, voices and tear-down. A scenario builds a game and its system; a test then gives
 * orders, steps the game tick by tick and compares what it reads after each step. The order
 * matters, since most orders only show their effect once a tick has run. The newest system is held
 * in a static field, so games are destroyed after each test.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { Juego } from '../juego'
import { juegoPrueba } from '../juego/maqueta'
import { Sistema } from './sistema'
import { HASH, NOMBRE, PLAYER } from './tablas'
import type { ContextoPersonajes } from './tipos'

const suyos: Juego[] = []
// Emptying the list while destroying keeps a later test from ending the same game again.
afterEach(() => {
  for (const J of suyos.splice(0)) J.destruir()
  vi.restoreAllMocks()
})

function escenario(ctx: ContextoPersonajes = {}, mas: Parameters<typeof juegoPrueba>[2] = {}) {
  const J = juegoPrueba(null, [], mas)
  suyos.push(J)
  const sis = Sistema.de(J, { vocesSimuladas: true, ...ctx })
  // Each value is read after its tick, so index 0 is the state after one tick, not before it.
  const ticks = <T>(n: number, leer: () => T): T[] =>
    Array.from({ length: n }, () => {
      J.cuadro()
      return leer()
    })
  return { J, sis, ticks, negro: () => Math.round(sis.mgr.hud.negro * 255) }
}

const CLARO = 0x71f1

// ---------------------------------------------------------------- fades

test('from black: lighter in every tick, and gone before the last one', () => {
  const { sis, ticks, negro } = escenario()
  sis.fundido(1, 30)
  const v = ticks(30, negro)
  // The values fit a straight line: 255 × 29/30 = 246.5 rounds to 247, and 255/30 = 8.5 rounds to
  // 9.
  expect([v[0], v[28], v[29]]).toEqual([247, 9, 0])
  expect(sis.fundidos).toEqual([])
  // The screen is others' again.
  sis.mgr.hud.negro = 0.5
  ticks(1, negro)
  expect(sis.mgr.hud.negro).toBe(0.5)
})

test('to black: it stays until somebody lifts it, and the darkest one shows', () => {
  const { sis, ticks, negro } = escenario()
  sis.fundido(0, 0)
  // The fade of no length is black at once and must hide this one, which is still only partly
  // dark.
  sis.fundido(0, 30)
  expect(ticks(40, negro)).toEqual(Array(40).fill(255))
  sis.enviar(NOMBRE.fundidos, [CLARO])
  // Lifting by message shows one tick later than the direct fade above: 255 is still read first,
  // and 0 comes in the 31st tick.
  const v = ticks(31, negro)
  expect([v[0], v[1], v[29], v[30]]).toEqual([255, 247, 9, 0])
  sis.fundido(0, 1)
  ticks(1, negro)
  // The second message finds nothing left to lift, yet is taken: a message to this name is
  // answered with true whatever it holds.
  expect([sis.enviar(NOMBRE.fundidos, [HASH.KILL]), sis.enviar(NOMBRE.fundidos, [HASH.KILL])]).toEqual([
    true,
    true,
  ])
  expect(ticks(1, negro)).toEqual([0])
})

// ---------------------------------------------------------------- messages between actors

test('a message to the player reaches a receiver of his name first, then the page, then the system', () => {
  const mensaje = vi.fn((_d: number, v: readonly number[]) => v[0] === 1)
  const { J, sis, ticks } = escenario({ mensaje })
  const recibir = vi.fn(() => true)
  const doble = { nombre: NOMBRE.orvek, vivo: true, recibir }
  sis.receptores.push(doble)
  expect([sis.enviar(NOMBRE.orvek, [1]), mensaje.mock.calls.length]).toEqual([true, 0])
  expect(recibir).toHaveBeenCalledWith([1], { interno: true })
  // A dead receiver stays in the list but is passed over, so the page gets its turn and takes only
  // messages that begin with 1.
  doble.vivo = false
  expect([sis.enviar(NOMBRE.orvek, [1]), sis.enviar(NOMBRE.orvek, [2]), sis.enviar(99, [2])]).toEqual([
    ...[true, false, false],
  ])
  // Words of the script are unsigned.
  expect(sis.enviar(NOMBRE.orvek, [HASH.RUN_MOVE, 250, 0, 65036])).toBe(true)
  const { position: p } = J.ctx.rig
  expect(ticks(1, () => Number(p.length().toFixed(3)))).toEqual([0.1])
  // The goal is 250, −500 mm, as 65036 − 65536 = −500, about 559 mm away. At 100 mm a tick that is
  // five full ticks and a short sixth.
  ticks(6, () => 0)
  expect(p.toArray()).toEqual([0.25, 0, -0.5])
  expect(sis.correr).toBeNull()
})

test('whoever holds the player where he is lets the system run him', () => {
  const { J, sis, ticks } = escenario()
  sis.bloquear(sis, true)
  sis.correrOrvek(300, 0)
  ticks(5, () => 0)
  expect(J.ctx.rig.position.x).toBeCloseTo(0.3)
})

// ---------------------------------------------------------------- the player

test('the player in the units of characters', () => {
  const pose = { yaw: Math.PI, postura: 0 }
  const { J, sis } = escenario(
    {},
    { yawOrvek: () => pose.yaw, postura: () => pose.postura, pared: () => true },
  )
  J.ctx.rig.position.set(1, 2, -3)
  J.vida = 0.5
  expect([sis.vida(), sis.vidaMax(), sis.dirOrvekRot()]).toEqual([128, 256, 0])
  pose.yaw = 0
  pose.postura = 2
  expect(sis.dirOrvekRot()).toBe(2048)
  expect(sis.orvek().toArray()).toEqual([1000, 2136, -3000])
  expect(sis.estadoOrvek()).toBe(PLAYER.GROUND | PLAYER.CAUTION)
  expect(escenario().sis.dirOrvekRot()).toBe(0)

  sis.dañarOrvek(64)
  J.muerto = true
  // A hit on a dead player must change nothing: 64 of 256 units take 0.5 to 0.25 once, not to 0.
  sis.dañarOrvek(64)
  expect(J.vida).toBe(0.25)
})

test('turning him answers the direction that was asked for', () => {
  let yaw = 0
  // The angle handed to the page is fed back as the player's yaw, so both conversions must be
  // exact inverses, up to 4095, the last step before the turn wraps.
  const { sis } = escenario({ ubicar: (_x, _y, _z, a) => void (yaw = a) }, { yawOrvek: () => yaw })
  for (const dir of [0, 700, 2048, 4095]) {
    sis.girarOrvek(dir)
    expect(sis.dirOrvekRot()).toBe(dir)
  }
})

// ---------------------------------------------------------------- voice

test('a voice starts by itself or on its cue, and moves the mouths of those who speak in it', () => {
  const { sis, ticks } = escenario()
  sis.flujo.dur.set(7, {
    seg: 1,
    sub: [[0, 0.5, 'Hola']],
    lip: [
      [0, '00ab', 1],
      [0.3, '00cd', 3],
      [0.5, '00ab', 4],
      [0.8, '00ab', 0],
    ],
  })
  const boca = () => sis.boca(0xab)
  sis.voxStream(0)
  expect(sis.streamStatus()).toBe(-1)
  sis.voxStream(7, 0x40000000)
  // Loaded but without its cue, the voice leaves the mouth shut, although its track has an entry
  // at 0 s.
  expect(ticks(3, boca)).toEqual([0, 0, 0])
  sis.streamPlayStart()
  expect([sis.mgr.subtitulo(), boca()]).toEqual(['Hola', 1])
  const v = ticks(30, boca)
  // Index 17 lies past 0.5 s, where value 4 leaves the mouth at 1; index 26 lies past 0.8 s, where
  // it shuts. The entry of the other speaker never counts.
  expect([v[17], v[26], sis.streamStatus()]).toEqual([1, 0, -1])
  sis.voxStream(7)
  expect(ticks(1, () => sis.streamStatus())).toEqual([2])
})

test('who speaks on his round or on his cue lets a loose voice finish first', () => {
  let suena = true
  const { sis, ticks } = escenario({ vozSuelta: () => suena })
  sis.flujo.dur.set(7, { seg: 1 })
  for (const cuando of [0, 0x40000000]) {
    suena = true
    sis.voxStream(7, cuando)
    // A refused start turns on the automatic one, so a voice on cue also asks again in each tick
    // and needs no second cue.
    sis.streamPlayStart()
    expect(ticks(3, () => sis.streamStatus())).toEqual([1, 1, 1])
    suena = false
    expect(ticks(1, () => sis.streamStatus())).toEqual([2])
  }
  suena = true
  sis.voxStream(7)
  // The loose voice never ends here, so the wait runs out at the 300th request. The voice lasts
  // one second and may be over by tick 400, hence the search through all readings.
  expect(ticks(400, () => sis.streamStatus())).toContain(2)
})

// ---------------------------------------------------------------- life of the system

test('one system a stage, first in the list; later factories add to its context', () => {
  const { J, sis } = escenario()
  const cine = vi.fn()
  // Spreading copies only the system's own fields, not its class methods, so those the manager
  // calls are given by hand.
  sis.mgr.agregar({ ...sis, actor: { tipo: 'OTRO' }, cuadro() {}, dibujar() {}, destruir() {} })
  expect(Sistema.de(J, { cine })).toBe(sis)
  expect([sis.mgr.lista[0], sis.ctx === sis.mgr.ctx, Sistema.actual]).toEqual([sis, true, sis])
  sis.abrirCine()
  sis.abrirCine()
  sis.cerrarCine()
  expect(cine.mock.calls).toEqual([[true], [false]])
})

test('its end gives back what it took, and leaves the next one alone', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const control: boolean[] = []
  const { J, sis, ticks, negro } = escenario({ congelar: si => control.push(si) })
  sis.bloquear(sis, true)
  sis.fundido(0, 1)
  ticks(1, negro)
  const fin = vi.fn()
  // The first task throws to show that the one after it still runs.
  sis.alDestruir.push(() => {
    throw new Error('no')
  }, fin)
  // Made before the old game ends: the old system may clear the static field only while it is
  // itself the current one.
  const nuevo = escenario().sis
  J.destruir()
  expect([control, negro(), fin.mock.calls.length]).toEqual([[true, false], 0, 1])
  expect(Sistema.actual).toBe(nuevo)
})

test('the log keeps the last 600 entries', () => {
  const { sis } = escenario()
  for (let i = 0; i < 700; i++) sis.log('x', { i })
  expect([sis.registro.length, sis.registro[0].i, sis.registro.at(-1)?.i]).toEqual([600, 100, 699])
})
