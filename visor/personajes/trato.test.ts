// Bullets, grabs and the radar between characters and the rules.
import { Group, Vector3 } from 'three'
import { afterEach, expect, test } from 'vitest'
import type { Juego } from '../juego'
import { guardiaPrueba, juegoPrueba, pared, suelo, zqc } from '../juego/maqueta'
import { AGARRE, CAPTURA } from './agarre'
import { Personaje } from './personaje'
import { Sistema } from './sistema'

/**
 * Stands in for a real character. She loads nothing, and her overrides only note what the rules
 * hand her, so a test can read the calls back in order.
 */
class Vecina extends Personaje {
  /**
   * Read anew at each `capturable` call, so a test can make her ungrabbable halfway through.
   */
  presa = true
  capturas: number[] = []
  /**
   * Damage that came through `golpeEnemigo`. Blows from the system's own bullets are counted in
   * the inherited `golpes` instead.
   */
  golpes2: number[] = []
  async iniciar(): Promise<void> {}
  override capturable = () => this.presa
  override capturar = (modo: number) => void this.capturas.push(modo)
  override golpeEnemigo = ({ daño }: { daño: number }) => void this.golpes2.push(daño)
}

const suyos: Juego[] = []
// `splice(0)` empties the list while handing over its games, so none is destroyed again after the
// next test.
afterEach(() => {
  for (const J of suyos.splice(0)) J.destruir()
})

/**
 * Builds a floor of 40 × 40 m with the given walls, and one soldier for each pair in `guardias`.
 * The game enters `suyos` before the system is made, so it is destroyed even if a later step
 * throws.
 */
function plaza(paredes = [pared(-20, 20, 20, 20)], guardias: [x: number, z: number][] = []) {
  const gs = guardias.map(p => guardiaPrueba([{ p }]))
  const J = juegoPrueba(zqc({ pisos: [suelo(-20, -20, 20, 20)], paredes }), gs)
  for (const [i, g] of gs.entries()) g.o.position.set(guardias[i][0], 0, guardias[i][1])
  suyos.push(J)
  const sis = Sistema.de(J, { juego: J, mundo: J.ctx.mundo })
  /** Stands at (x, z), in metres. */
  const poner = (x: number, z: number) => {
    // `iniciar` isn't called here, so what the tests need is set by hand: body, place, size and
    // `listo`. The body's place is in metres but `mov` is in millimetres: z = 2 becomes 2000.
    const p = new Vecina({ tipo: 'VECINA', nombre: 1, p: [0, 0, 0], d: [0, 0, 0], opts: {} }, sis.mgr, sis)
    p.o = new Group()
    p.o.position.set(x, 0, z)
    p.mov.set(x * 1000, 900, z * 1000)
    p.listo = true
    p.tamBlanco = [300, 750, 300]
    sis.mgr.agregar(p)
    sis.personajes.push(p)
    return p
  }
  return { J, sis, gs, poner }
}

const adelante = new Vector3(0, 0, 1)
/**
 * Millimetres, unlike the places given to `plaza` and `poner`: 1.2 m above the floor.
 */
const pecho = new Vector3(0, 1200, 0)

test('a bullet flies to its length, and to a wall, where it sparks', () => {
  const { sis } = plaza()
  sis.nuevaBala(pecho, adelante)
  // The 13th step still finds the bullet and the 14th removes it. No spark appears, as it ran out
  // of length before the wall at 20 m.
  for (let i = 0; i < 13; i++) sis.balasCuadro()
  expect([sis.balas.length, sis.mgr.fx.length]).toEqual([1, 0])
  sis.balasCuadro()
  expect([sis.balas.length, sis.mgr.fx.length]).toEqual([0, 0])

  // The soldier stands 0.4 m behind the wall, so his untouched `vital` shows that the bullet went
  // no further.
  const cerca = plaza([pared(-20, 2, 20, 2)], [[0, 2.4]])
  cerca.sis.nuevaBala(pecho, adelante)
  for (let i = 0; i < 3; i++) cerca.sis.balasCuadro()
  expect([cerca.sis.balas.length, cerca.sis.mgr.fx.length]).toEqual([0, 1])
  expect(cerca.gs[0].vital).toBe(cerca.gs[0].vitalMax)
})

test.each([
  ['at his chest', 0, 1200, true],
  ['a hand beside him', 0.3, 1200, true],
  ['past his shoulder', 0.4, 1200, false],
  ['over his head', 0, 1900, false],
])('a bullet %s', (_, lado, alto, acierta) => {
  const { J, sis, gs } = plaza(undefined, [[lado, 3]])
  const dado: number[] = []
  // Replaces the rules' own damage and notes soldier and amount in one flat list. A second hit
  // would make it longer than `[0, 20]` and fail the test.
  J.dañar = (g, cuanto) => void dado.push(gs.indexOf(g), cuanto)
  sis.nuevaBala(new Vector3(0, alto, 0), adelante, { daño: 20 })
  for (let i = 0; i < 8; i++) sis.balasCuadro()
  expect(dado).toEqual(acierta ? [0, 20] : [])
})

test('nobody hits himself or his own side; the enemy side shoots through the rules', () => {
  const { J, sis, poner } = plaza()
  const yo = poner(0, 0)
  const amiga = poner(0, 2)
  const otra = poner(0, 4)
  // `yo` is on the side that this bullet does hit, as `otra` shows, so her side can't be what
  // spares her: being passed as `de` does. `amiga` keeps the default side and lets the bullet
  // through to `otra`, 2 m behind her.
  yo.lado = otra.lado = 'enemigo'
  for (const p of [yo, amiga, otra]) p.blanco = true
  sis.nuevaBala(pecho, adelante, { de: yo })
  for (let i = 0; i < 8; i++) sis.balasCuadro()
  expect([yo, amiga, otra].map(p => p.golpes.length)).toEqual([0, 0, 1])
  // Side 2 yields null because the bullet goes into the game's own list, `J.balas`, and not into
  // the system's.
  expect(sis.nuevaBala(pecho, adelante, { lado: 2 })).toBeNull()
  expect([J.balas.length, sis.balas.length]).toEqual([1, 0])
})

test("a soldier's bullet ends in the first character who stands in its way, if he can be hit", () => {
  const { J, sis, poner } = plaza()
  // All three share one spot, so distance can't decide. The first isn't `listo`, the second lacks
  // `blancoEnemigo`, and only the third has both.
  const [cargando, oculta, ella] = [poner(0, 1), poner(0, 1), poner(0, 1)]
  cargando.listo = false
  cargando.blancoEnemigo = ella.blancoEnemigo = true
  sis.nuevaBala(new Vector3(0, 900, 0), adelante, { lado: 2, daño: 33 })
  // Set by hand to a quarter of a metre before them, in metres here, so that a single check is
  // enough.
  J.balas[0].p.z = 0.75
  sis.balasEnemigas()
  expect([cargando, oculta, ella].map(p => p.golpes2)).toEqual([[], [], [33]])
  expect(J.balas.length).toBe(0)
})

test.each([
  ['the nearer soldier', 0.5, 0.4, 'soldier'],
  ['the character beside him', 0.5, 0.5, 'character'],
  ['nobody through a wall', -0.5, 5, 'nobody'],
])('the grab takes %s', (_, ella, el, quien) => {
  // The wall at z = −0.3 matters to the last case only, where it cuts off the character at −0.5.
  // At equal distance, 0.5 m each, the character wins over the soldier.
  const { J, poner } = plaza([pared(-20, -0.3, 20, -0.3)], [[0, el]])
  const p = poner(0, ella)
  J.agarrar()
  expect(J.agarrado === null ? 'nobody' : J.agarrado === p.proxy ? 'character' : 'soldier').toBe(quien)
})

test('held, squeezed, let go, and at the tenth squeeze out of his hands', () => {
  const { J, sis, poner } = plaza()
  const p = poner(0, 0.5)
  J.agarrar()
  expect([p.capturas, sis.accionAgarre(p)]).toEqual([[CAPTURA.cuello], AGARRE.apretado])
  // Clearing the action stands for the end of the squeezing motion; what remains is a plain hold.
  J.ov.accion = null
  expect(sis.accionAgarre(p)).toBe(AGARRE.tenido)
  J.ov.cuadrado = J.ov.mov = true
  expect(sis.accionAgarre(p)).toBe(AGARRE.arrastrado)
  J.soltar()
  expect([J.agarrado, sis.accionAgarre(p)]).toEqual([null, AGARRE.nada])

  p.faint = 20
  J.agarrar()
  for (let i = 0; i < 10; i++) J.apretar()
  // `cuello` is still reported though `agarrado` is already null, and lasts until the action is
  // cleared below. `Testigo` relies on this to tell a broken neck from a mere release. `faint`
  // falls by 11, from 20 to 9, while the squeezes count 10.
  expect([J.agarrado, p.golpesAgarre, p.faint, sis.accionAgarre(p)]).toEqual([null, 10, 9, AGARRE.cuello])
  J.ov.accion = null
  expect(sis.accionAgarre(p)).toBe(AGARRE.nada)
})

test('thrown by the side on which he stands; soldiers are thrown as ever', () => {
  const { J, gs, poner } = plaza(undefined, [[0, -0.9]])
  const p = poner(0.3, -0.5)
  p.blanco = true
  expect([J.tirarGuardia(), p.capturas, J.ov.accion?.clip]).toEqual([true, [CAPTURA.tirado], 37])
  // Now that she can't be seized, the same call must pass her over and take the soldier at z =
  // −0.9.
  p.presa = false
  p.blanco = false
  expect(J.tirarGuardia()).toBe(true)
  expect(gs[0].tirado).not.toBeNull()
})

test('the radar shows a cone for each character who has one, behind the soldiers', () => {
  const { J, poner } = plaza(undefined, [[3, 3]])
  J.cuadro()
  const antes = J.conosRadar()
  const p = poner(1, 1)
  poner(2, 2)
  // Any cone will do, since only the number is compared: the soldier's one and hers make 2, and
  // the other character adds none.
  p.conoRadar = () => antes[0]
  expect([antes.length, J.conosRadar().length]).toEqual([1, 2])
})
