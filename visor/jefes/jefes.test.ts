/*
 * Exercises the encounters' side of the rules on mock-up stages, from the pure reduction of blows
 * to whole fights that are won, lost or torn down. `montarJefes` supplies the rules, the weapons
 * and the manager, and `poner` sets up an encounter in them. Blows enter through the weapons or
 * the rules, are gathered by the encounter and read back with `tomarDaño`, which empties the list,
 * so each expectation covers just the blows since the last reading. Time moves only when a test
 * steps the rules, the weapons or the manager, so the step counts below are exact.
 */
import { Vector3 } from 'three'
import { expect, it, vi } from 'vitest'
import { montar } from '../armas/maqueta'
import { WP } from '../comun/equipo'
import { PARED } from '../comun/tipos_nivel'
import { MODO } from '../juego'
import { guardiaPrueba, pared, suelo, zqc } from '../juego/maqueta'
import { reducir } from './golpes'
import { Jefes, jefesDe } from './jefes'
import { montarJefes } from './maqueta'

const p = new Vector3(3, 1, 0)

it('makes the blows of one step into one', () => {
  const golpe = (modo: number, cuanto: number, explosion: Vector3 | null = null) => ({
    modo,
    cuanto,
    explosion,
    frame: 0,
  })
  const { bala, patada, puño, derribo } = MODO
  // Only the bullet blow that carries a blast is summed, hence 10: the plain bullet's 20 is
  // dropped, and the kick's 5 never counts as damage.
  expect(reducir([golpe(bala, 20), golpe(bala, 10, p), golpe(patada, 5, p)])).toEqual({
    a_mode: 2,
    daño: 10,
    explosion: p,
  })
  // Bullets add up, 20 + 30, and the kick between them leaves no trace.
  expect(reducir([golpe(bala, 20), golpe(patada, 3), golpe(bala, 30)])).toEqual({ a_mode: 1, daño: 50 })
  expect(reducir([golpe(puño, 1), golpe(patada, 3)])).toEqual({ a_mode: 4, daño: 0 })
  expect(reducir([golpe(puño, 1)])).toEqual({ a_mode: 3, daño: 0 })
  // A mode that `reducir` has no case for comes to nothing, though the list wasn't empty.
  expect(reducir([golpe(derribo, 1)])).toBeNull()
})

it('hides encounters from the guards and from a grab, and shows them to weapons and fists', async () => {
  const g = guardiaPrueba([{ p: [8, 0] }])
  const { juego, poner } = montarJefes({ guardias: [g] })
  const j = await poner()
  const vistos: Record<string, number> = {}
  // Replaces the method on this one game and calls the old one through, so the step still runs
  // whole while the targets are counted at that moment.
  const espiar = (donde: 'comandanteAntes' | 'cuadroCombo') => {
    const antes = juego[donde]
    juego[donde] = () => {
      vistos[donde] = juego.activos().length
      antes.call(juego)
    }
  }
  espiar('comandanteAntes')
  espiar('cuadroCombo')
  juego.cuadro()
  // The guard alone is 1; with the encounter it is 2.
  expect(vistos).toEqual({ comandanteAntes: 1, cuadroCombo: 2 })
  expect(juego.activos()).toHaveLength(2)
  // Half a metre away. The rules see the body's group, which follows `mov` only when `dibujar`
  // runs.
  j.mov.set(500, 0, 0)
  j.dibujar()
  // He stands within reach of the hand.
  expect(juego.agarrar()).toBe(false)

  // A step that breaks off halfway must still put the encounters back among the targets, or they
  // would stay hidden from then on.
  juego.cuadroCombo = () => {
    throw new Error('oh')
  }
  expect(() => juego.cuadro()).toThrow('oh')
  expect(juego.activos()).toHaveLength(2)
  j.blanco = false
  expect(juego.activos()).toHaveLength(1)
})

it('answers for the encounter, whatever others write on the record that stands for it', async () => {
  const { poner } = montarJefes()
  const j = await poner()
  const b = j.proxy
  b.accion = 'quieto'
  b.vital = -5
  b.combo = 3
  // `accion`, `vital` and `o` are read from the encounter, so what was written to the first two is
  // lost; `combo` belongs to the record and stays.
  expect([b.accion, b.vital, b.combo, b.o]).toEqual(['jefe', 1, 3, j.o])
  j.rot = 77
  j.destruir()
  expect([b.accion, b.rot]).toEqual(['muerto', 77])
  // Others may hold on to the record, so it has to be the same object each time, even after death.
  expect(j.proxy).toBe(b)
})

it('is reached by bullets, blasts and the sword, but not by a flash', async () => {
  const { juego, armas, mgr, rig, poner } = montarJefes({ armas: { [WP.TERVIK]: 20 } })
  const j = await poner()
  j.mov.set(1000, 0, 0)
  j.dibujar()
  armas.bala(new Vector3(0, 1.2, 0), new Vector3(1, 0, 0), 1, 64)
  expect(j.tomarDaño()).toEqual({ a_mode: 1, daño: 64 })

  const muerto = await poner('MUERTO')
  muerto.destruir()
  const alExplotar = vi.fn()
  Object.assign(muerto, { alExplotar })
  const centro = new Vector3(1.5, 0.5, 0)
  rig.position.set(-20, 0, 0)
  armas.explosion(centro, 128)
  expect(j.tomarDaño()).toMatchObject({ a_mode: 2, explosion: centro })
  // A dead encounter takes no blows but is still told of the blast.
  expect(alExplotar).toHaveBeenCalledOnce()

  // One that bursts when it is hit: whom the first blast reaches after it still knows of that one.
  const barril = await poner('BARRIL')
  // Moves the barrel from the end of the list to the front, so that it bursts before the blast
  // gets to `j`.
  mgr.lista.unshift(...mgr.lista.splice(-1))
  Object.assign(barril, {
    recibirGolpe() {
      // Out of the targets first, so the inner blast can't set it off again. When that one ends,
      // the outer blast has to be the current one again.
      barril.blanco = false
      armas.explosion(new Vector3(30, 0, 0))
    },
  })
  armas.explosion(centro, 128)
  expect(j.tomarDaño()).toMatchObject({ a_mode: 2, explosion: centro })

  armas.aturdir(centro)
  expect(j.tomarDaño()).toBeNull()
  const flash = [1, 2].map(() => {
    mgr.cuadro()
    return mgr.stun
  })
  // The flash shows for exactly one step.
  expect(flash).toEqual([true, false])

  mgr.golpeVessik = 'espada'
  const modo = () => {
    juego.dañar(j.proxy, 50)
    return j.tomarDaño()?.a_mode
  }
  // The sword counts as a bullet unless the encounter asks for it as a punch.
  expect(modo()).toBe(1)
  Object.assign(j, { espadaComoGolpe: true })
  expect(modo()).toBe(3)
})

it('wraps the weapons once, hands on every argument, and forgets the blast when it fails', () => {
  const { armas, juego } = montar([], {})
  const explosion = vi.fn<typeof armas.explosion>(() => {
    throw new Error('oh')
  })
  // Has to be set before the manager wraps the weapons; later it would replace the wrapper itself.
  armas.explosion = explosion
  const mgr = Jefes.de(juego, { armas })
  mgr.engancharArmas(armas)
  expect(() => armas.explosion(p, 5, WP.HARPOOL)).toThrow('oh')
  expect(explosion.mock.calls).toEqual([[p, 5, WP.HARPOOL]])
  expect(mgr.explosionActual).toBeNull()
})

it('shows encounters the grenades in the air, and tells which one goes off', async () => {
  const { armas, mgr, poner } = montarJefes({ armas: { [WP.GRENADE]: 5 } })
  const j = await poner()
  const flags: number[] = []
  const antesGranadas = vi.fn()
  Object.assign(j, {
    alLanzarGranada(g: { m1?: number }) {
      g.m1 = 0x10
    },
    antesGranadas,
    recibirGolpe: () => flags.push(mgr.flagsBomba),
  })
  armas.granadaMano = { id: WP.GRENADE, espoleta: 2, sinBoton: 0, o: p, d: p }
  armas.tirarGranada(new Vector3(0, 1, 0), new Vector3(1, 0, 0))
  for (let i = 0; i < 3; i++) armas.cuadro()
  expect(antesGranadas).toHaveBeenCalledTimes(3)
  // One blast may deal several blows, so the set only asks that all carry the mark. `splice`
  // empties the list for the second blast.
  expect(new Set(flags.splice(0))).toEqual(new Set([0x10]))
  // Another blast at the same place is none of its business.
  armas.explosion(new Vector3(0, 1, 0))
  expect(new Set(flags)).toEqual(new Set([0]))
})

it('meets walls of the fight alone, and follows when the stage changes its walls', () => {
  const muro = (x: number, flags = 0) =>
    zqc({ paredes: [pared(x, -5, x, 5, flags)], pisos: [suelo(-9, -9, 9, 9)] }).grupos[0]
  const hz = { ...zqc({}), grupos: [muro(2), muro(4, PARED.guardias), muro(6)] }
  const { mgr, juego } = montarJefes({ hz })
  const o = new Vector3(0, 1000, 0)
  const este = new Vector3(1, 0, 0)
  const choque = mgr.pared(o, este, 9000)
  expect(choque?.dist).toBeCloseTo(2000)
  expect(choque?.punto.x).toBeCloseTo(2000)
  expect(Math.abs(choque?.normal.x ?? 0)).toBeCloseTo(1)
  // The wall is at 2000 mm, just beyond this reach.
  expect(mgr.pared(o, este, 1900)).toBeNull()
  mgr.grupoHzd = 1
  // Only group 1 is searched now: its wall at 4 m answers, not the nearer one of group 0. That
  // wall is flagged for guards, and bullets pass it.
  expect(mgr.pared(o, este, 9000)?.dist).toBeCloseTo(4000)
  expect(mgr.paredBala(o, este, 9000)).toBeNull()
  expect(mgr.pared(o, new Vector3(0, -1, 0), 9000)?.dist).toBeCloseTo(1000)
  expect(mgr.malla(1, 2)).toBe(mgr.malla(1, 2))
  juego.ctx.hz = { ...hz, grupos: [muro(3)] }
  // `grupoHzd` is still 1, but the new stage has group 0 alone; −1 finds its wall all the same.
  expect(mgr.pared(o, este, 9000, -1)?.dist).toBeCloseTo(3000)
  juego.ctx.hz = null
  expect(mgr.pared(o, este, 9000, -1)).toBeNull()
})

const info = { jefe: 'PRUEBA', proc: 5, demos: [] }
const pasar = (mgr: Jefes, n: number) => {
  for (let i = 0; i < n; i++) mgr.cuadro()
}

it('ends a won fight once: in black, then what the page has for it, or back to the game', async () => {
  const { mgr, rig, poner } = montarJefes()
  const j = await poner()
  mgr.victoria(j, info)
  // The second call must change nothing: `ganado` keeps procedure 5 at the end.
  mgr.victoria(j, { ...info, proc: 6 })
  pasar(mgr, 15)
  expect(mgr.hud.negro).toBe(0.5)
  pasar(mgr, 17)
  rig.position.x = 5
  pasar(mgr, 1)
  // Under the black, at step 33, the player is put back from 5 to 0. After 62 steps the picture is
  // clear and nothing is frozen.
  expect(rig.position.x).toBe(0)
  pasar(mgr, 29)
  expect([mgr.hud.negro, mgr.congelado, mgr.ganado?.proc]).toEqual([0, null, 5])

  const alVencer = vi.fn()
  const otra = montarJefes({ ctx: { alVencer } })
  otra.mgr.victoria(await otra.poner(), info)
  pasar(otra.mgr, 31)
  expect(alVencer).not.toHaveBeenCalled()
  // Whoever leaves the stage now isn't sent on from it.
  otra.juego.destruir()
  expect(alVencer).not.toHaveBeenCalled()
})

it('asks the script first how a fight ends', async () => {
  const procGuion = vi.fn(() => true)
  const { mgr, poner } = montarJefes({ ctx: { procGuion } })
  mgr.hud.blanco = 1
  mgr.victoriaProc(await poner(), { ...info, args: [1, 2] })
  expect(procGuion.mock.calls).toEqual([[5, [1, 2]]])
  pasar(mgr, 20)
  // The script took over, so no fade to black starts, and the white left by the fight is cleared.
  expect([mgr.hud.blanco, mgr.hud.negro, mgr.mostrarBarras]).toEqual([0, 0, false])
  // 0 stands for no procedure, so it is refused even though this script says yes to everything.
  expect(mgr.correrProc(0)).toBe(false)

  // It has no such procedure: the encounter's own ending.
  const alProc = vi.fn(() => true)
  const sin = montarJefes({ ctx: { alProc } })
  sin.mgr.victoriaProc(await sin.poner(), info)
  pasar(sin.mgr, 30)
  // Fully black after 30 steps, and the encounter's own ending hasn't been called yet.
  expect([sin.mgr.hud.negro, alProc.mock.calls.length]).toEqual([1, 0])
})

it('shows the game over once, and counts it as the fight does', () => {
  const gameOver = vi.fn()
  const { mgr, juego } = montarJefes({ ctx: { gameOver } })
  expect(mgr.gameOverTimer()).toBe(0)
  mgr.gameOver('El agua subió')
  mgr.gameOver()
  expect(gameOver.mock.calls).toEqual([['El agua subió']])
  expect(mgr.gameOverTimer()).toBe(-1)
  // A fight may set the count itself, and that value is then handed on.
  mgr.timerGO = -2
  expect([mgr.gameOverTimer(), juego.muerto]).toEqual([-2, true])
})

it('leaves nothing in the world when its stage goes', async () => {
  const { mgr, juego, mundo, poner } = montarJefes()
  const antes = mundo.children.length
  const j = await poner()
  j.marca()
  j.sangre(p)
  mgr.chispa(p)
  const destruir = vi.fn()
  mgr.extras.push({ destruir })
  // One body, four drops of blood and one spark make 6; the mark hangs on the body and isn't a
  // child of the world.
  expect(mundo.children.length).toBe(antes + 6)
  juego.destruir()
  expect(destruir).toHaveBeenCalledOnce()
  expect([mgr.fx.length, mgr.lista.length]).toEqual([0, 0])
  // The rules take their two meshes along.
  expect(mundo.children.length).toBe(antes - 2)
  expect(jefesDe(juego)).toBe(mgr)
  expect(jefesDe(null)).toBeNull()
})

it('turns and stands as its motion says', async () => {
  const { poner, rig } = montarJefes({ hz: zqc({ pisos: [suelo(-9, -9, 9, 9, 0.25)] }) })
  const j = await poner()
  j.cuadro()
  j.turn = 1000
  j.interpCtrl = 3
  const rumbos = [1, 2, 3, 4].map(() => {
    j.control({ x: 10, z: -5 })
    return j.rot
  })
  // Three spread steps cover about 250 each. Then `interpCtrl` is 0 and a quarter of the remaining
  // 251 follows, without its fraction: 749 + 62 = 811.
  expect(rumbos).toEqual([250, 499, 749, 811])
  // Four steps of 10 and −5; the height is the floor's 250 plus the motion's 900.
  expect(j.mov.toArray()).toEqual([40, 1150, -20])
  rig.position.set(1, 2, 3)
  j.J.ctx.postura = () => 2
  // Posture 2 adds 136 mm to the player's 2000.
  expect(j.orvek().toArray()).toEqual([1000, 2136, 3000])
  expect(j.dificultad()).toBe(1)
  // A bone that doesn't exist answers with the body's own place.
  expect(j.puntoHueso(99)).toEqual(j.o?.position)
})
