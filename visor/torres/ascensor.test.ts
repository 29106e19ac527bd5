/*
 * Runs the lift tick by tick in a stub game, with messages and held buttons as its only input. A
 * helper builds the lift and hands back the objects its context reads and writes, so each test can
 * alter the player's state between ticks and look at the result. The tests count ticks exactly, so
 * they depend on the waiting times, the trip length and the height given here.
 */
import { Group, Vector3 } from 'three'
import { expect, test } from 'vitest'
import { CamaraJuego } from '../camara_juego'
import { IT } from '../comun/equipo'
import type { Opciones } from '../comun/tipos_nivel'
import { guardiaPrueba, juegoPrueba } from '../juego/maqueta'
import { EL, PARADA, TorvaneEl } from './ascensor'
import { BOTON } from './mandos'
import { actor } from './maqueta'

const M = { sube: 0xacdc, baja: 0x085b, subeCon: 0x804b, panelAbajo: 0xe0cf, panelArriba: 0x5f2b }
const ABAJO = 1
const ARRIBA = 2

/**
 * With `h` 1200 the climb is 12000 mm, and `c` makes it last 300 ticks: 40 mm a tick. Without `i`
 * it starts as if arriving below.
 */
async function lift(opts: Opciones = {}) {
  const mano = { botones: 0, item: IT.NINGUNO as number, frenado: false }
  const oido: number[][] = []
  const cam = new CamaraJuego()
  const juego = juegoPrueba(null, [guardiaPrueba([{ p: [0, 0] }])])
  const mundo = new Group()
  const a = actor('TORVANE_EL', {
    p: [500, 0, 0],
    h: [1200],
    c: [300],
    u: [{ proc: ABAJO }],
    o: [ARRIBA],
    ...opts,
  })
  const el = new TorvaneEl(
    a,
    null,
    {
      mundo,
      juego,
      pisos: [],
      recalcular() {},
      correrProc: (p, args) => void oido.push([p, ...args]),
      camJuego: () => cam,
      inventario: () => ({ arma: 0, item: mano.item }),
      congelar: si => void (mano.frenado = si),
      botones: () => mano.botones,
    },
    null,
  )
  await el.armar()
  const correr = (n: number) => {
    for (let i = 0; i < n; i++) el.cuadro()
    return el
  }
  // One tick held and one released: arrows act on the press, ok and cancel only on the release.
  const pulsar = (b: number) => {
    mano.botones = b
    correr(1)
    mano.botones = 0
    correr(1)
  }
  return { el, juego, cam, mundo, mano, oido, correr, pulsar }
}

test('it settles below, goes up when it is told, and tells both stops', async () => {
  const { el, oido, correr } = await lift()
  // The first tick reports the arrival, and the wait then counts from 60 to 0, so the state
  // changes on the 61st.
  expect(correr(61).estado).toBe(EL.abajo)
  expect(oido.splice(0)).toEqual([[ABAJO, PARADA.llega]])
  expect(el.mensaje([0x1234])).toBe(false)

  el.mensaje([M.baja])
  expect(correr(1).estado, 'it is there already').toBe(EL.abajo)
  el.mensaje([M.sube])
  // One tick to take the message and 60 of delay; the platform first moves on the next.
  correr(61)
  expect(oido.splice(0)).toEqual([[ABAJO, PARADA.sale]])
  expect([el.cuadroViaje, correr(1).cuadroViaje, el.altura]).toEqual([0, 1, 40])
  // Under way a message is read and dropped, so this one neither turns the lift nor waits for the
  // stop.
  el.mensaje([M.baja])
  correr(299)
  expect([el.estado, el.altura, oido.length]).toEqual([EL.sube, 12000, 0])
  correr(1)
  expect(oido).toEqual([[ARRIBA, PARADA.llega]])
  expect([correr(59).estado, correr(1).estado]).toEqual([EL.sube, EL.arriba])
  expect(el.pisoEn(0.5, 0)).toBe(12)
  expect(el.pisoEn(9, 0)).toBeNull()
})

test('one that is under way goes on from there', async () => {
  // The sign of `i` gives the direction and its size the tick of the trip; no delay comes before
  // the first step.
  const { correr } = await lift({ i: [-150] })
  expect(correr(1)).toMatchObject({ estado: EL.baja, cuadroViaje: 149 })
  const otro = await lift({ i: [150] })
  expect(otro.correr(1)).toMatchObject({ estado: EL.sube, cuadroViaje: 151 })
})

test('it carries whom the message names', async () => {
  const { el, juego, correr } = await lift()
  correr(61)
  el.mensaje([M.subeCon, 1])
  correr(500)
  expect([juego.ctx.guardias[0].o.position.y, juego.ctx.rig.position.y]).toEqual([expect.closeTo(12), 0])
})

test('at the panel the player chooses the other floor, and rides', async () => {
  const { el, juego, cam, mano, correr, pulsar } = await lift()
  const { rig } = juego.ctx
  rig.position.set(0, 0, 0.4)
  correr(61)
  el.mensaje([M.panelArriba])
  expect(correr(1).estado, 'the panel of the other stop').toBe(EL.abajo)
  el.mensaje([M.panelAbajo])
  correr(1)
  expect([el.vista, mano.frenado, el.sel]).toEqual([true, true, 1])
  pulsar(BOTON.arriba)
  expect(el.sel, 'it listens a moment later').toBe(1)
  // Opening takes 20 ticks, during which presses are lost; the eye's slide of 15 ends within it.
  correr(30)
  // The eye has gone from his head to its place before the panel, and the stage's camera with it.
  for (let i = 0; i < 20; i++) cam.cuadro({ pos: rig.position })
  expect([el.ojo, cam.W.pos].map(p => [p.x, p.y, p.z].map(v => Math.round(v / 50)))).toEqual([
    [-2, 33, 11],
    [-2, 33, 11],
  ])
  // Button 1 is the lower floor, where he already stands, so the panel just closes. From below
  // only button 0 starts a ride.
  pulsar(BOTON.ok)
  correr(1)
  expect([el.estado, el.vista, mano.frenado], 'this floor').toEqual([EL.abajo, false, false])

  // Back above him.
  cam.cuadro({ pos: rig.position })
  el.mensaje([M.panelAbajo])
  correr(30)
  pulsar(BOTON.arriba)
  pulsar(BOTON.ok)
  correr(1)
  expect([el.estado, rig.position.x, rig.position.z]).toEqual([EL.sube, 0.5, 0])
  // 60 of delay, 300 of travel and 61 of arrival; the view stays open until the last.
  correr(421)
  expect([el.estado, el.vista, mano.frenado]).toEqual([EL.arriba, false, false])
  expect(rig.position.y).toBeCloseTo(12)
  const [pos, mira] = [new Vector3(), new Vector3()]
  el.mirada(1, pos, mira)
  expect(pos.distanceTo(mira)).toBeCloseTo(1)
})

test.each(['item', 'blocked', 'left'] as const)('no ride: %s', async que => {
  const { el, juego, mano, correr, pulsar } = await lift()
  correr(61)
  if (que === 'item') mano.item = IT.SCOPE
  el.mensaje([M.panelAbajo])
  correr(1)
  expect(el.vista).toBe(que !== 'item')
  correr(25)
  if (que === 'blocked') juego.orvekBloqueado = () => true
  if (que === 'left') pulsar(BOTON.cancela)
  // Closing takes a tick of its own after the one that ends the choice.
  correr(3)
  expect([el.estado, el.vista, mano.frenado]).toEqual([EL.abajo, false, false])
})

test('taken down in the middle of a ride it leaves nothing behind', async () => {
  const { el, cam, mundo, mano, correr } = await lift()
  // The method is shared by all cameras, so a fresh one shows what must be back in place.
  const { cuadro } = new CamaraJuego()
  correr(61)
  el.mensaje([M.panelAbajo])
  correr(5)
  expect(cam.cuadro).not.toBe(cuadro)
  el.destruir()
  expect([mundo.children.length, mano.frenado, cam.cuadro === cuadro]).toEqual([0, false, true])
})
