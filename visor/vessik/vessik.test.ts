/*
 * Drives the player's blows tick by tick against a mock game and checks who is hurt, which motion
 * shows and what the context is told. `montar` builds a `Vessik` whose context records its calls
 * in arrays, and `pasar` lets ticks go by. The last test needs no game: it reads a mission's
 * request for a body.
 */
import { Vector3 } from 'three'
import { expect, test } from 'vitest'
import { montar as montarArmas } from '../armas/maqueta'
import { guardiaPrueba } from '../juego/maqueta'
import { type Ataque, GESTO, leerCuerpoPedido, Vessik } from './index'

/** The player looks along +x; a guard stands so far ahead and to the side. */
function montar(guardia?: [number, number]) {
  const g = guardia && guardiaPrueba([{ p: guardia }])
  const m = montarArmas(g ? [g] : [], {})
  const { juego, rig } = m
  juego.activo = true
  const alcances: number[] = []
  const marcas: (Ataque | null)[] = []
  const pegados: boolean[] = []
  const v = new Vessik({
    juego: () => juego,
    mira: () => ({ o: rig.position.clone().setY(1), d: new Vector3(1, 0, 0) }),
    // `hasta` stays at full reach here, so a blow without a guard counts as a miss.
    alcanzar: (_o, _d, lejos) => void alcances.push(lejos),
    golpeando: que => void marcas.push(que),
    se() {},
    girar() {},
    alPegar: (_que, _hasta, dio) => void pegados.push(dio),
  })
  const pasar = (n: number) => {
    for (let i = 0; i < n; i++) v.cuadro()
  }
  return { v, g, juego, alcances, marcas, pegados, pasar }
}

test.each<[Ataque, [number, number], number, string]>([
  ['espada', [1.4, 0.5], 0, 'cae'],
  ['espada', [2.2, 0], 192, ''],
  ['rayo', [2.8, 0], 128, 'cae'],
  ['rayo', [3.3, 0], 192, ''],
  ['espada', [-1, 0], 192, ''],
])('%s at somebody who stands at %j leaves him %i', (que, p, vital, accion) => {
  const { v, g, pasar, pegados, alcances, marcas } = montar(p)
  v.atacar(que)
  // The ray lands on tick 5 and the blade on tick 6, so after 4 nobody is hurt yet; 34 outlast
  // either blow.
  pasar(4)
  expect(g?.vital).toBe(192)
  pasar(30)
  expect(g?.vital).toBe(vital)
  if (accion) expect(g?.accion).toBe(accion)
  // Who isn't reached leaves the way free for whatever else stands there.
  expect([pegados, alcances.length]).toEqual([[accion !== ''], accion ? 0 : 1])
  expect(marcas).toEqual([que, null])
})

test('a blow that is asked for during another follows it from the other side; who is hit drops both', () => {
  const { v, juego, pasar, pegados } = montar()
  v.atacar('espada')
  pasar(3)
  v.atacar('espada')
  expect(v.gesto).toBe(GESTO.espada)
  pasar(10)
  // The second cut waits for tick 12 of the first, the ninth of these ten. The tenth is its own
  // first tick, from which its motion shows.
  expect(v.gesto).toBe(GESTO.reves)
  v.atacar('rayo')
  juego.ov.reac = { tipo: 'sacudon', t: 0, dur: 13, k: 0, lado: 1, empuje: { x: 0, z: 0 } }
  pasar(40)
  // The one landing is the first cut's, on its tick 6; the second had only reached tick 1.
  expect([v.gesto, pegados.length]).toEqual([null, 1])
})

test('a body without a model, or with one outside the pack, is none', () => {
  expect(leerCuerpoPedido({ anims: 'x' })).toBeNull()
  expect(leerCuerpoPedido({ modelo: '../x.glb' })).toBeNull()
  expect(leerCuerpoPedido({ modelo: 'a/b.glb', anims: '../x' })).toEqual({
    ...{ modelo: 'a/b.glb', anims: null, animsOrvek: 'orvek', nombre: null },
  })
})
