/*
 * Plays rounds in a mock room with two suspects, one of them guilty by the chosen variant, and
 * reads the outcome from the round's state, the guards' actions and the sounds played. The room
 * shares the guards in `guardias`, so tests change them in place. The last test checks the variant
 * merge on plain data alone.
 */
import { Vector3 } from 'three'
import { beforeEach, expect, test, vi } from 'vitest'
import { montar, sala } from '../cendral/maqueta'
import type { Registro } from '../comun/leer'
import { PALABRA } from '../comun/palabras'
import { type Guardia, MODO } from '../juego'
import { guardiaPrueba } from '../juego/maqueta'
import { contenidoCasos } from '.'
import { elegirVariante } from './variantes'

vi.spyOn(console, 'warn').mockImplementation(() => {})

const [ELLA, EL] = [11, 12]
const ESPERA_MENSAJE = 32001
const sospechoso = (nombre: number, a: number, opts: Registro = {}) => ({
  ...{ tipo: 'SUSPECT', nombre, p: [0, 0, 0], d: [0, 0, 0] },
  opts: { b: ['M'], k: [a ? 1 : 3], a: [a], ...opts },
})
/**
 * The key is the culprit's name as text, so entrar('12') makes EL guilty; `a` is 1 for him alone.
 */
const fue = (quien: number, opts: Registro = {}) => ({
  clave: String(quien),
  actores: [ELLA, EL].map(n => sospechoso(n, n === quien ? 1 : 0, opts)),
})
const pista = { tipo: 'CLUE', nombre: 7, p: [0, 0, 2000], d: [0, 0, 0], opts: { g: [91], o: [92, 30] } }

let guardias: Guardia[]
beforeEach(() => {
  guardias = [ELLA, EL].map((nombre, i) => Object.assign(guardiaPrueba([{ p: [4 + 3 * i, 0] }]), { nombre }))
})

async function entrar(variante: string, opts: Registro = {}) {
  const vr = { f: 3, disco: { clave: 'x' }, variantes: [fue(ELLA, opts), fue(EL, opts)] }
  const m = montar({ archivos: { 'vr/disco/x.json': sala(vr, [pista]) }, guardias })
  Object.assign(m.c.contenido, contenidoCasos())
  await m.c.cargarMision('x', { variante })
  m.hasta('juego')
  // Sounds from before play are dropped, so the tests count only what they cause.
  m.sonidos.length = 0
  const { J } = m.c
  if (!J) throw new Error('no rules')
  return { ...m, J }
}

// At the goal the culprit clears the room, the wrong suspect loses it, and empty hands leave the
// round running.
test.each([
  [EL, EL, 'clear'],
  [ELLA, ELLA, 'clear'],
  [EL, ELLA, 'derrota'],
  [EL, null, 'juego'],
])('%i has done it; with %s in his hands at the goal the round is in %s', async (culpable, trae, queda) => {
  const { c, J, jugador, pasar } = await entrar(String(culpable))
  J.agarrado = guardias.find(g => g.nombre === trae) ?? null
  jugador.position.set(9, 0, 0)
  pasar(1)
  expect(c.estado).toBe(queda)
})

test('whoever is held comes along, though his round asks him for a pose', async () => {
  const SACUDE = 15
  const [, el] = guardias
  if (!el) throw new Error('no suspect')
  // Filled in place before the room is built, because `guardias` already holds this object.
  Object.assign(
    el,
    guardiaPrueba([
      { p: [0.5, 0], cmd: SACUDE },
      { p: [0.6, 0], cmd: SACUDE },
    ]),
    { nombre: EL },
  )
  const { J, jugador } = await entrar('12')
  J.activo = true
  for (let i = 0; el.accion !== 'nodo15' && i < 90; i++) J.cuadro()
  J.botonAgarre(true)
  expect([J.agarrado, el.accion]).toEqual([el, 'agarrado'])
  // The player moves 60 × 0.05 = 3 m, so a guard who stayed in his pose would end far outside 0.6
  // m.
  for (let i = 0; i < 60; i++) {
    J.cuadro()
    jugador.position.z += 0.05
  }
  expect([J.agarrado, el.o.position.distanceTo(jugador.position) < 0.6]).toEqual([el, true])
})

test('the dead are no answer', async () => {
  const { c, J, pasar } = await entrar('12')
  // This one is the culprit, yet his death loses too: the case's next tick finds `vital` at 0 or
  // below and reports the loss.
  J.dañar(guardias[1] as Guardia, 999, MODO.bala)
  pasar(1)
  expect([c.estado, c.causa]).toEqual(['derrota', 'tiempo'])
})

test('a knock near by wakes who pretends to sleep, and the thing that was struck answers; so it does a listener', async () => {
  const { c, J, jugador, pasar, sonidos } = await entrar('12', { f: [1] })
  const acciones = () => guardias.map(g => g.accion)
  expect(acciones()).toEqual(['finge', 'finge'])
  // About 2.9 m from the first guard at x = 4, inside the 3 m that wake; the second stands at x =
  // 7. The clue is 2 m off, beyond its 1.3 m, and stays silent.
  J.ruidoPared(new Vector3(2, 1, 1.8))
  expect(acciones()).toEqual(['despierta', 'finge'])
  J.ruidoPared(new Vector3(0, 1, 2))
  expect(sonidos.filter(n => n === 91)).toHaveLength(1)
  const [, el] = guardias
  // He stands at a node until somebody tells him.
  if (el) el.pad.time = ESPERA_MENSAJE
  c.mesgGuion(EL, PALABRA.SOSPECHA)
  expect([acciones(), el?.pad.time]).toEqual([['despierta', 'despierta'], 1])

  jugador.position.set(0, 0, 1)
  // One metre from the clue, a listener hears it at tick 30 and then at intervals of 30, so 65
  // ticks give two sounds.
  pasar(65)
  expect(sonidos.filter(n => n === 92)).toHaveLength(2)
  // What is gone is silent.
  c.mesgGuion(7, PALABRA.SALIR)
  // Ticks 90 and 120 would have brought two more.
  pasar(65)
  expect(sonidos.filter(n => n === 92)).toHaveLength(2)
})

test('a variant changes, adds and takes away actors, and leaves the room as it came', () => {
  const datos = {
    actores: [
      { tipo: 'WATCHER', nombre: 1, opts: { a: [1], b: [2] } },
      { tipo: 'WALL', nombre: 2 },
    ],
    vr: {
      disco: { vars: { x: 1 }, trampas: ['t'] },
      variantes: [
        { clave: 'a' },
        {
          clave: 'b',
          actores: [
            { nombre: 1, opts: { b: [3] } },
            { nombre: 2, fuera: true },
            { tipo: 'CLUE', nombre: 3 },
          ],
          vars: { y: 2 },
          trampas: ['u'],
        },
      ],
    },
  }
  const antes = structuredClone(datos)
  const b = {
    actores: [
      { tipo: 'WATCHER', nombre: 1, opts: { a: [1], b: [3] } },
      { tipo: 'CLUE', nombre: 3 },
    ],
    vr: { disco: { vars: { x: 1, y: 2 }, trampas: ['t', 'u'] } },
  }
  expect(elegirVariante(datos, 'b')).toMatchObject(b)
  // Without a key the draw decides: 0.99 takes the second variant, 0 the first, which has no
  // changes and keeps both actors.
  expect(elegirVariante(datos, undefined, () => 0.99)).toMatchObject(b)
  expect(elegirVariante(datos, undefined, () => 0).actores).toHaveLength(2)
  expect(datos).toEqual(antes)
})
