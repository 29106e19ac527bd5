/*
 * Plays the weapon system step by step without a page and checks what it does to the stock, the
 * guards, the player and the scene. A test builds its small world with `montar`, sets the
 * inventory or the context, presses and releases the button, and then advances the time with
 * `cuadro`. Results are read from the returned value, from the recorded sounds and from the state
 * that the weapons share with the rules and the inventory. Time is counted in steps, thirty to the
 * second, so the order of calls and the exact number of steps are part of what is checked.
 */
import { Mesh, Object3D, PerspectiveCamera, Vector3 } from 'three'
import { describe, expect, it, vi } from 'vitest'
import { IT, WP } from '../comun/equipo'
import type { Guardia } from '../juego'
import { guardiaPrueba, pared, suelo, zqc } from '../juego/maqueta'
import { SE_ARMA } from './constantes'
import { type Montaje, montar } from './maqueta'
import type { Resultado } from './tipos'

const ESTE = new Vector3(1, 0, 0)
/**
 * The height of the chest, 1.25 m above the feet. The position is cloned first, since `setY` would
 * otherwise lift the player himself.
 */
const pecho = ({ rig }: Montaje) => rig.position.clone().setY(rig.position.y + 1.25)

/** A guard who stands there, facing along +z. */
const en = (x: number, z = 0): Guardia => guardiaPrueba([{ p: [x, z] }])

/**
 * `cada` is called after the step, with numbers from 1, so whatever it collects is the state that
 * the step has left behind.
 */
const pasos = (m: Montaje, n: number, cada?: (i: number) => void) => {
  for (let i = 1; i <= n; i++) {
    m.armas.cuadro()
    cada?.(i)
  }
}
/**
 * Pressing and releasing are separate, because some weapons act on the press and others on the
 * release. Both aim along +x unless told otherwise.
 */
const apretar = (m: Montaje, d = ESTE) => m.armas.disparar(pecho(m), d)
const soltar = (m: Montaje, d = ESTE) => m.armas.soltar(pecho(m), d)

/**
 * An endless wall for these distances: it crosses the way at x and runs from z = -50 to 50, over a
 * floor of the same width.
 */
const MURO = (x: number) => zqc({ pisos: [suelo(-50, -50, 50, 50)], paredes: [pared(x, -50, x, 50)] })

describe('the weapon in hand', () => {
  it('drops the time that four steps of a frame leave over', () => {
    const m = montar([], {})
    // At thirty steps a second, 0.2 s would be six steps. Four are made, on top of the one that
    // had been counted before, and the rest is thrown away instead of being caught up in the next
    // frame.
    m.armas.update(0.2)
    expect([m.armas.frame, m.armas.acum]).toEqual([5, 0])
  })

  // The columns are the magazine before, the rounds owned, and the expected size and load. A
  // magazine that still holds 12 gives 12 + 1 = 13; with 5 rounds owned the load stops at 5 though
  // 12 would fit.
  it.each([
    ['a full magazine left from another weapon: one more in the chamber', 12, 40, 13, 13],
    ['an empty one', 0, 40, 12, 12],
    ['few rounds', 0, 5, 12, 5],
  ])('loads the pistol with %s', (_, antes, tiene, max, carga) => {
    const m = montar([], {})
    m.inv.cargador = antes
    m.inv.armas[WP.TERVIK] = tiene
    m.inv.arma = WP.TERVIK
    m.armas.cuadro()
    expect([m.inv.cargadorMax, m.inv.cargador]).toEqual([max, carga])
  })

  it('puts a suppressor on as soon as he has it, and leaves it there', () => {
    const m = montar([], { [WP.TERVIK]: 20 })
    expect(m.armas.arma).toMatchObject({ silenciador: false, modelo: 'armas/tervik.glb', icono: 'tervik' })
    m.inv.items[IT.SUPPR] = 1
    m.inv.item = IT.SUPPR
    m.armas.cuadro()
    expect([m.inv.items[IT.SUPPR], m.inv.item]).toEqual([0, -1])
    // The item is used up by now, so putting the pistol away and drawing it again shows that the
    // suppressor is remembered apart from the item.
    m.inv.arma = WP.NINGUNA
    m.armas.cuadro()
    m.inv.arma = WP.TERVIK
    m.armas.cuadro()
    expect(m.armas.arma).toMatchObject({
      silenciador: true,
      modelo: 'armas/tervik2.glb',
      icono: 'tervik_sil',
    })
  })

  it('grabs without a weapon, and takes photos with one', () => {
    const m = montar([en(0.7)], {})
    m.armas.disparar(pecho(m), ESTE)
    expect(m.juego.agarrado).not.toBeNull()
    m.armas.soltar()
    expect(m.juego.ov.cuadrado).toBe(false)

    // The camera in hand takes the button from the pistol: the press returns the photo, the
    // release does nothing and the 5 rounds stay.
    const foto = montar([], { [WP.TERVIK]: 5 }, { ctx: { foto: () => 'x' } })
    foto.inv.item = IT.CAMERA
    expect(apretar(foto)).toEqual({ foto: 'x' })
    expect(soltar(foto)).toBeNull()
    expect(foto.inv.armas[WP.TERVIK]).toBe(5)
  })

  // The recorded pad is 0 here, which is falsy: a plain truth test would take it for no pad at
  // all, and the button would work.
  it.each<[string, (m: Montaje) => void]>([
    ['a menu is open', m => Object.assign(m.inv, { abierto: true })],
    ['a recorded pad plays', m => Object.assign(m.inv, { padExterno: 0 })],
    ['he is in a duct', m => Object.assign(m.juego.ctx, { enDucto: () => true })],
  ])('does nothing while %s', (_, pasa) => {
    const m = montar([], { [WP.GRENADE]: 2 })
    pasa(m)
    expect(apretar(m)).toBeNull()
    expect([m.armas.granadaMano, m.sonidos]).toEqual([null, []])
  })

  it('leaves the rules and the scene as it found them', () => {
    const m = montar([en(5)], { [WP.FENNICK]: 3, [WP.CHAFF]: 1, [WP.GRENADE]: 1 })
    apretar(m)
    m.armas.tirarChaff(new Vector3())
    m.armas.explosion(new Vector3(9, 0, 9))
    m.inv.item = IT.BOX1
    m.armas.cuadro()
    // Someone else has taken over this hook in the meantime. Tidying up may remove the hooks that
    // are still the weapons' own, but must leave this one in place.
    const otro = () => {}
    m.juego.alExplosionVisual = otro
    m.armas.destruir()
    // The guard, and the rules' two walls.
    expect(m.mundo.children).toHaveLength(3)
    expect(m.juego).toMatchObject({ alExplosionVisual: otro })
    expect([m.juego.alDañoOrvek, m.juego.alCajaPateada, m.juego.modeloArma]).toEqual([
      undefined,
      undefined,
      undefined,
    ])
    expect([m.inv.chaff, m.inv.extras]).toEqual([false, []])
  })
})

describe('firearms', () => {
  it('the pistol fires when the button comes up, and is heard', () => {
    const [g] = [en(8)]
    const rafaga = vi.fn<(r: Resultado) => void>()
    const m = montar([g], { [WP.TERVIK]: 20 }, { ctx: { alRafaga: rafaga } })
    // Thirteen is a full magazine with one more in the chamber. After the shot both the load and
    // its maximum are 12, as the extra round isn't given back.
    m.inv.cargador = 13
    expect(apretar(m)).toBeNull()
    expect(m.sonidos).toEqual([SE_ARMA.LISTO])
    const antes = g.vital
    const r = soltar(m)
    expect(r).toMatchObject({ guardia: g, pared: false, retroceso: 9, silenciador: false })
    expect(r?.impacto?.x).toBeCloseTo(8)
    expect(rafaga).toHaveBeenCalledOnce()
    expect(antes - g.vital).toBe(64)
    expect([m.inv.cargador, m.inv.cargadorMax, m.inv.armas[WP.TERVIK], m.juego.ruido.p]).toEqual([
      12, 12, 19, 200,
    ])
    // Pressed again at once it is still raised.
    apretar(m)
    expect(m.sonidos.filter(s => s === SE_ARMA.LISTO)).toHaveLength(1)
  })

  // The guard stands at 6 m, behind each of the three ends. Half the range comes to 5 m, so the
  // full one is 10. A bullet that merely runs out at 5 has met nothing, and so `pared` is expected
  // to be false there and true for the other two.
  it.each([
    ['the wall before him', MURO(4), {}, 4],
    ['something that the page knows of', undefined, { tope: () => 3 }, 3],
    ['its range', undefined, { alcanceX: () => 0.5 }, 5],
  ])('a bullet ends at %s', (_, hz, ctx, x) => {
    const g = en(6)
    const m = montar([g], { [WP.TERVIK]: 20 }, { hz, ctx })
    apretar(m)
    const r = soltar(m)
    expect([r?.guardia, r?.impacto?.x, r?.pared]).toEqual([null, x, x !== 5])
  })

  it('a guard on the floor is hit low only', () => {
    const g = en(4)
    const m = montar([g], {})
    g.accion = 'piso'
    // The same guard 4 m away is missed by a level line at 1.2 m and hit by one at 0.4 m, so
    // aiming has to take his posture into account.
    expect(m.armas.guardiaEn(new Vector3(0, 1.2, 0), ESTE, 10)).toBeNull()
    expect(m.armas.guardiaEn(new Vector3(0, 0.4, 0), ESTE, 10)).toEqual({ g, dist: 4 })
  })

  it('thirty steps of the burst rifle fire fifteen rounds, the last three of a magazine as tracers', () => {
    const tiros: Resultado[] = []
    const m = montar(
      [],
      { [WP.BRANNOC]: 17 },
      { ctx: { alRafaga: r => tiros.push(r), cuadrado: () => true } },
    )
    // The first round comes back from the press and is added by hand; the others arrive through
    // `alRafaga`. That makes 1 + 14 = 15 in thirty steps, one every second step, and 17 rounds
    // fall to 2.
    tiros.push(apretar(m)!)
    pasos(m, 29)
    expect([tiros.length, m.inv.armas[WP.BRANNOC]]).toEqual([15, 2])
    // The fifteenth shot is the third from the end of the 17 rounds, and so the first tracer.
    expect(tiros.map(r => r.trazadora === true)).toEqual([...Array(14).fill(false), true])
    // A release that nobody heard of ends it.
    m.ctx.cuadrado = () => false
    pasos(m, 2)
    expect(m.armas.gatillo).toBe(false)
  })

  it('lowers the pistol without a shot when its button came up where nobody heard of it', () => {
    // `soltar` is never called here. The weapon has to notice by itself that the button is up, and
    // this must not count as a release, which would fire.
    const m = montar([], { [WP.TERVIK]: 5 }, { ctx: { cuadrado: () => false } })
    apretar(m)
    pasos(m, 2)
    expect([m.armas.gatillo, m.inv.armas[WP.TERVIK]]).toEqual([false, 5])
  })

  it('costs and betrays nothing on the lowest difficulty', () => {
    const m = montar([], { [WP.BRANNOC]: 30 })
    m.inv.nivelJuego = -1
    apretar(m)
    // The sound shows that the press was carried out. Without it, 30 rounds and no noise would
    // also fit a press that was ignored.
    expect([m.inv.armas[WP.BRANNOC], m.juego.ruido.p, m.sonidos.at(-1)]).toEqual([30, 0, SE_ARMA.VELK])
  })

  it('a tracer reaches a guard 5 m away on its seventh step', () => {
    const g = en(5)
    const malla = new Object3D()
    const m = montar([g], {}, { ctx: { balaVisual: () => malla } })
    // The mesh needs a parent before the flight; otherwise finding it without one at the end would
    // prove nothing.
    m.mundo.add(malla)
    m.armas.trazadora(new Vector3(0, 1.2, 0), ESTE)
    const antes = g.vital
    pasos(m, 6)
    expect(g.vital).toBe(antes)
    pasos(m, 1)
    expect([antes - g.vital, malla.parent === null, m.armas.trazadoras.length]).toEqual([64, true, 0])
  })

  it('the scoped rifle is heard where it hits a wall', () => {
    const m = montar([], { [WP.OSTRID]: 9 }, { hz: MURO(40) })
    apretar(m)
    expect(m.juego.ruido).toMatchObject({ p: 100, len: 2 })
    expect(m.armas.juego?.ruido.pos.x).toBe(0)
    // The noise kept by the rules shows the shooter's place at x = 0. To see the one at the wall
    // too, the calls themselves are watched during a second shot, for which the old noise and the
    // wait are cleared.
    m.juego.ruido.p = 0
    const ruido = vi.spyOn(m.armas, 'ruido')
    m.armas.recargando = 0
    apretar(m)
    expect(ruido.mock.calls.map(c => c[2].x)).toEqual([0, 40])
  })

  it.each([
    ['pistol', WP.TERVIK, 19, 12],
    ['scoped rifle', WP.OSTRID, 24, 5],
  ])('an empty %s loads itself and fires again', (_, arma, dura, carga) => {
    // Thirty rounds are owned but none is loaded. The press starts the reloading, which costs no
    // rounds by itself: after it and one shot, 29 are left.
    const m = montar([], { [arma]: 30 })
    m.inv.cargador = 0
    apretar(m)
    soltar(m)
    expect([m.sonidos.includes(SE_ARMA.VACIO), m.armas.recargando]).toEqual([true, dura])
    expect(m.juego.ruido.p).toBe(5)
    pasos(m, dura)
    expect([m.inv.cargador, m.armas.recargando]).toEqual([carga, 0])
    expect(m.sonidos.filter(s => s === SE_ARMA.RECARGA)).toHaveLength(1)
    apretar(m)
    soltar(m)
    expect(m.inv.armas[arma]).toBe(29)
  })
})

describe('grenades', () => {
  it('has one fuse from the pin to the burst, in the hand and in the air', () => {
    const m = montar([], { [WP.GRENADE]: 2 })
    const estalla = vi.spyOn(m.armas, 'estallar')
    expect(apretar(m)).toEqual({ granada: WP.GRENADE, espoleta: 120 })
    expect(m.armas.estadoAnim()).toMatchObject({ tipo: 'mantiene' })
    // The fuse of 120 steps runs from the press: 40 in the hand and 7 of the throwing motion leave
    // 73 for the flight. The grenade is taken from the stock when it leaves the hand, not at the
    // press.
    pasos(m, 40)
    expect(soltar(m)).toEqual({ granada: WP.GRENADE, lanzando: true })
    pasos(m, 7)
    expect([m.armas.granadas.length, m.inv.armas[WP.GRENADE], m.armas.manoVacia()]).toEqual([1, 1, true])
    // The first step of the flight has been made.
    const [g] = m.armas.granadas
    expect(g.p.x - g.salida.x).toBeCloseTo(0.15)
    expect(g.p.y - g.salida.y).toBeCloseTo(0.128)
    // Counts on from the 40 + 7 steps already made, so that the end can be compared with the whole
    // fuse.
    let n = 47
    while (!estalla.mock.calls.length) {
      m.armas.cuadro()
      n++
    }
    expect(n).toBe(120)
    expect(m.sonidos.filter(s => s === SE_ARMA.REBOTE)).toHaveLength(2)
    expect(m.armas.ultimaGranada?.p.y).toBeCloseTo(0.05)
  })

  it('held too long, a stun grenade hurts him', () => {
    // The button stays down for the whole fuse, so the grenade goes off in the hand. It is spent,
    // 2 to 1, and costs him a quarter of his life.
    const m = montar([], { [WP.STUN]: 2 }, { ctx: { cuadrado: () => true } })
    apretar(m)
    pasos(m, 120)
    expect([m.armas.granadaMano, m.inv.armas[WP.STUN], m.juego.vida]).toEqual([null, 1, 0.75])
  })

  it('bounces off a wall instead of passing it', () => {
    const m = montar([], { [WP.GRENADE]: 1 }, { hz: MURO(3) })
    apretar(m)
    soltar(m)
    let lejos = 0
    pasos(m, 60, () => {
      // While the grenade is still in the hand the list is empty, hence the 0. The two limits
      // below belong together: beyond 2.8 it has really come to the wall, and under 3 it hasn't
      // passed it.
      lejos = Math.max(lejos, m.armas.granadas[0]?.p.x ?? 0)
    })
    expect(lejos).toBeGreaterThan(2.8)
    expect(lejos).toBeLessThan(3)
  })

  it('drops at his feet when he is hit, and is put away unspent with the weapon', () => {
    const m = montar([], { [WP.GRENADE]: 3 })
    apretar(m)
    pasos(m, 30)
    m.juego.dañoOrvek(10, 1)
    // Thirty steps in the hand have left 90 of 120. The dropped grenade moves by 0.032 m a step,
    // against 0.15 for a thrown one.
    expect(m.armas.granadas[0]).toMatchObject({ espoleta: 90 })
    expect(m.armas.granadas[0].paso.x).toBeCloseTo(0.032)
    pasos(m, 60)
    apretar(m)
    m.inv.arma = WP.TERVIK
    m.armas.cuadro()
    // Three became 2 through the dropped grenade alone. The one that was put away with the weapon
    // went back uncounted.
    expect([m.armas.granadaMano, m.inv.armas[WP.GRENADE]]).toEqual([null, 2])
  })

  it('a stun grenade finds all who stand, wherever they are', () => {
    // One guard is about 60 m away and standing, the other 1 m away on the floor. The near one is
    // left out, so posture decides and not distance.
    const [lejos, piso] = [en(45, 40), en(1)]
    const m = montar([lejos, piso], {})
    piso.accion = 'piso'
    expect(m.armas.aturdir(new Vector3())).toEqual([lejos])
    expect(lejos.accion).toBe('cubrirse')
  })

  it('chaff jams for ten seconds; a second one begins them anew in the same cloud', () => {
    const m = montar([], {})
    m.armas.tirarChaff(new Vector3())
    const { nube } = m.armas
    pasos(m, 200)
    m.armas.tirarChaff(new Vector3())
    // This is step 499 since the first cloud, which would have ended at 300. The second has been
    // going for 299 of its own 300 steps.
    pasos(m, 299)
    expect([m.inv.chaff, m.armas.nube === nube]).toEqual([true, true])
    pasos(m, 1)
    expect([m.inv.chaff, nube?.parent === null]).toEqual([false, true])
  })
})

describe('blasts', () => {
  // Blows to life, and what is taken of a survivor's faint.
  it.each([
    ['at the centre', 0.5, 256],
    ['further off', 1.5, 128],
    ['out of reach', 2.4, 0],
  ])('a guard %s', (_, x, daño) => {
    const g = en(x)
    const m = montar([g], {}, {})
    // Moves the player out of the blast, so that just the guard is hurt.
    m.rig.position.x = -20
    // With 300 he outlives even the 256 at the centre, with 44 left. So the whole damage can be
    // read, and his fall comes from the blow and not from death.
    g.vital = 300
    const r = m.armas.explosion(new Vector3(0, 0.5, 0))
    expect(300 - g.vital).toBe(daño)
    expect(r.guardias.map(x => x.daño)).toEqual(daño ? [daño] : [])
    expect(g.accion === 'cae').toBe(daño > 0)
  })

  it('the player is flung away, knows why, and can duck', () => {
    const m = montar([], {})
    // The blast is 1.5 m to the west and 2.9 m up, just high enough for the posture to decide:
    // lowered he isn't reached, upright he takes 128, half of his life. The push of +25 points
    // east, away from it.
    const p = new Vector3(-1.5, 2.9, 0)
    m.ctx.postura = () => 1
    expect(m.armas.explosion(p).orvek).toBe(0)
    m.ctx.postura = () => 0
    expect(m.armas.explosion(p).orvek).toBe(128)
    expect(m.juego.vida).toBe(0.5)
    expect([m.juego.ov.causa, m.juego.ov.reac?.empuje.x]).toEqual(['explosion', 25])
    // He can't be hurt twice.
    expect(m.armas.explosion(p).orvek).toBe(0)
  })

  it('whoever wraps the blast sees each once, with the weapon', () => {
    const m = montar([], { [WP.PLAXET]: 3 })
    const vistos: number[] = []
    const { explosion } = m.armas
    // Wrapping works as long as the weapons call `explosion` through the object. `call` is needed
    // because the method taken out of it has lost its `this`. A blast without a weapon is noted as
    // -1.
    m.armas.explosion = (p, daño, arma = -1) => {
      vistos.push(arma)
      return explosion.call(m.armas, p, daño, arma)
    }
    apretar(m)
    apretar(m)
    m.armas.detonar()
    pasos(m, 3)
    m.armas.estallar(WP.GRENADE, new Vector3())
    expect(vistos).toEqual([WP.PLAXET, WP.PLAXET, -1])
  })
})

describe('charges and mines', () => {
  it('sixteen charges go off three steps after the button', () => {
    const m = montar([], { [WP.PLAXET]: 20 })
    // The seventeenth press is refused at no cost: 20 - 16 leaves 4.
    for (let i = 0; i < 17; i++) apretar(m)
    expect([m.armas.plaxet.length, m.inv.armas[WP.PLAXET]]).toEqual([16, 4])
    // The second call answers false because the charges are already on their way to going off;
    // they don't start the three steps anew.
    expect([m.armas.detonar(), m.armas.detonar()]).toEqual([true, false])
    pasos(m, 2)
    expect(m.armas.plaxet).toHaveLength(16)
    pasos(m, 1)
    expect(m.sonidos.filter(s => s === SE_ARMA.EXPLOSION)).toHaveLength(16)
  })

  it('sticks to the near side of a wall, whichever way the wall was drawn', () => {
    // The wall is drawn in the same direction both times, so he stands once on either side of it.
    // The charge sits 3 cm before it on his side, at 0.57 and -0.57.
    for (const x of [0.6, -0.6]) {
      const m = montar([], { [WP.PLAXET]: 1 }, { hz: MURO(x) })
      const r = apretar(m, ESTE.clone().multiplyScalar(Math.sign(x)))
      expect(r?.enPared).toBe(true)
      expect(r?.plaxet?.pos.x).toBeCloseTo(x - 0.03 * Math.sign(x))
    }
  })

  it('rides on a guard, and is lost with him', () => {
    const g = en(0.7)
    const m = montar([g], { [WP.PLAXET]: 1 })
    expect(apretar(m)).toMatchObject({ enGuardia: true })
    g.o.position.set(9, 0, 3)
    m.armas.cuadro()
    // The guard looks along +z, so the charge sits 1.1 m up and 0.2 m behind his middle, and has
    // followed him from x = 0.7 to 9.
    expect(m.armas.plaxet[0].pos.toArray()).toEqual([9, 1.1, 2.8])
    g.faseout = true
    m.armas.cuadro()
    expect([m.armas.plaxet.length, m.armas.detonar()]).toEqual([0, false])
  })

  it('a mine lies before the wall, fires at who steps before it, and fades from view', () => {
    // With a free way the mine lies 0.6 m ahead, as below. A wall at 0.4 m draws it back to 0.3,
    // so it doesn't end up behind the wall.
    const cerca = montar([], { [WP.FENNICK]: 1 }, { hz: MURO(0.4) })
    expect(apretar(cerca)?.mina?.pos.x).toBeCloseTo(0.3)

    const g = en(20)
    const m = montar([g], { [WP.FENNICK]: 2 })
    const mina = apretar(m)!.mina!
    expect([mina.pos.x, mina.rot]).toEqual([0.6, Math.PI / 2])
    pasos(m, 63)
    expect(mina.obj.visible).toBe(true)
    pasos(m, 1)
    expect(mina.obj.visible).toBe(false)
    m.inv.filtro = 'termica'
    m.armas.cuadro()
    expect(mina.obj.visible).toBe(true)
    // Brings the guard to 0.7 m before the mine, which looks along +x. One step is enough to set
    // it off.
    g.o.position.x = 1.3
    m.armas.cuadro()
    expect([mina.disparada, m.armas.ultimaMina, g.vital <= 0]).toEqual([true, [g], true])
    pasos(m, 7)
    expect([m.armas.minas.length, mina.obj.parent === null]).toEqual([0, true])
  })

  it('is picked up by crawling to it; with full pockets it waits until he stands up before it', () => {
    const avisos: string[] = []
    const m = montar([], { [WP.FENNICK]: 5 }, { ctx: { aviso: t => avisos.push(t), postura: () => 2 } })
    m.armas.crearMina(new Vector3(0.3, 0, 0), -Math.PI / 2, true)
    m.inv.armasMax[WP.FENNICK] = 5
    pasos(m, 5)
    // Five steps beside the mine give one message, not five. With room for a sixth mine it is
    // taken at once, and that brings the second message.
    expect(avisos).toEqual(['FULL'])
    m.inv.armasMax[WP.FENNICK] = 6
    m.armas.cuadro()
    expect([m.inv.armas[WP.FENNICK], m.armas.minas.length, avisos.length]).toEqual([6, 0, 2])
    // A mine that he has just laid is within his reach as he crawls, yet isn't taken up again at
    // once. He has to move away and come back first.
    const nueva = apretar(m)?.mina
    pasos(m, 5)
    expect([nueva?.disparada, m.inv.armas[WP.FENNICK]]).toEqual([false, 5])
    m.rig.position.x = -1
    m.armas.cuadro()
    m.rig.position.x = 0
    m.armas.cuadro()
    expect(m.inv.armas[WP.FENNICK]).toBe(6)

    // His pockets are full again at 6 of 6, so this mine, turned towards him, stays where it is.
    // As soon as he stands up it goes off against its owner.
    m.armas.crearMina(new Vector3(0.6, 0, 0), -Math.PI / 2, true)
    m.armas.cuadro()
    m.ctx.postura = () => 0
    m.armas.cuadro()
    expect(m.juego.vida).toBeLessThan(1)
  })
})

describe('missiles', () => {
  it('the guided one is slow while steered, and turns by quarters', () => {
    const m = montar([], { [WP.WENDREL]: 2 })
    expect(apretar(m)).toMatchObject({ retroceso: 6 })
    expect([m.inv.misilEnVuelo, m.armas.bloqueado()]).toEqual([true, true])
    const { misil } = m.armas
    pasos(m, 30)
    // The missile starts 0.5 m ahead and makes 0.05 m a step, so it is at 2.0 after 30 steps. The
    // next step alone covers 0.2 m.
    expect(misil?.p.x).toBeCloseTo(0.5 + 30 * 0.05)
    pasos(m, 1)
    expect(misil?.p.x).toBeCloseTo(2.2)
    // The touch stick and a key at once are one turn, not two.
    m.armas.mandoMisil = 2
    pasos(m, 1)
    m.armas.mandoMisil = 0
    // One step of steering moves the wanted heading by 64, and the real one follows by a quarter
    // of the gap, 16. Steering also brings the speed back to 0.05.
    expect([misil?.giro, misil?.rumbo, misil?.vel]).toEqual([1024 - 64, 1024 - 16, 0.05])
    // Putting the launcher away while the missile is under control makes it burst where it is.
    m.inv.arma = WP.NINGUNA
    pasos(m, 1)
    expect([m.armas.misil, m.armas.ultimaExplosion?.pos.x]).toEqual([null, misil?.p.x])
  })

  it.each<[string, (m: Montaje) => void]>([
    ['chaff', m => m.armas.tirarChaff(new Vector3())],
    ['a hit on the player', m => m.juego.dañoOrvek(1, 1)],
  ])('%s takes it out of his control', (_, pasa) => {
    const m = montar([], { [WP.WENDREL]: 1 })
    apretar(m)
    pasa(m)
    m.armas.cuadro()
    expect([m.armas.misil?.perdido, m.armas.bloqueado()]).toEqual([true, false])
  })

  it('flies on when chaff makes its launcher useless', () => {
    const m = montar([], { [WP.WENDREL]: 1 })
    apretar(m)
    m.armas.tirarChaff(new Vector3())
    m.armas.cuadro()
    // The same change of weapon would burst a steered missile. This one is already out of his
    // control, so it goes on and has counted 1 + 60 steps.
    m.inv.arma = WP.NINGUNA
    pasos(m, 60)
    expect(m.armas.misil?.t).toBe(61)
  })

  it('carries the eye along between two steps', () => {
    const m = montar([], { [WP.WENDREL]: 1 })
    apretar(m)
    m.armas.update(1 / 30)
    const x = m.armas.vistaMisil()?.pos.x ?? 0
    // Half a step more has to show half of the way, 0.05 / 2 = 0.025 m, although no new step has
    // been made.
    m.armas.update(1 / 60)
    expect(m.armas.vistaMisil()?.pos.x).toBeCloseTo(x + 0.025)
  })

  const camara = () => {
    const c = new PerspectiveCamera(50, 320 / 224)
    c.position.set(0, 1.25, 0)
    c.lookAt(10, 1, 0)
    // No renderer is there to bring the camera's matrices up to date, so it is done by hand before
    // anything is projected with them.
    c.updateMatrixWorld()
    return c
  }

  it('the homing one locks on the nearest guard in the middle, and finds him beside its way', () => {
    const [pegado, lado, g] = [en(2.2), en(12, 6), en(20)]
    const m = montar([pegado, lado, g], { [WP.HARPOOL]: 3 })
    const lista = m.armas.misilHarpool
    // Neither the guard at 2.2 m nor the one far to the side is chosen, but the one at 20 m.
    expect(m.armas.actualizarFijado(camara())).toBe(g)
    expect(m.sonidos).toEqual([SE_ARMA.FIJADO])
    pegado.o.position.z = 9
    // The shot goes off at an angle and the target then steps 3 m aside, so a missile that just
    // flew straight would not follow him. The second press is refused and costs nothing: 3 becomes
    // 2.
    expect(apretar(m, new Vector3(1, 0, 0.15).normalize())).toMatchObject({ fijado: g, retroceso: 12 })
    expect(apretar(m)).toBeNull()
    g.o.position.z = 3
    while (lista.length) m.armas.cuadro()
    expect(g.vital).toBeLessThanOrEqual(0)
    // Both names must still be the very array that was taken at the start, so missiles have to be
    // removed in place and not by assigning a new list.
    expect([m.armas.misilS === lista, m.armas.misilHarpool === lista, m.inv.armas[WP.HARPOOL]]).toEqual([
      true,
      true,
      2,
    ])
  })

  it('without a target it flies straight, and bursts after three seconds', () => {
    const m = montar([], { [WP.HARPOOL]: 1 })
    apretar(m)
    pasos(m, 90)
    expect(m.armas.misilHarpool).toHaveLength(1)
    pasos(m, 1)
    expect(m.armas.ultimaExplosion?.pos.z).toBeCloseTo(0)
  })
})

describe('sights and the box', () => {
  it('the scoped rifle zooms in after ten steps, but not at a wall', () => {
    const m = montar([], { [WP.OSTRID]: 5 })
    const zooms: number[] = []
    pasos(m, 17, () => zooms.push(m.armas.zoom))
    // Each value is the last one times 4/3, cut to a whole number: 320 gives 426, then 568, then
    // 757. After 2390 it would be 3186, which is held at 3000.
    expect(zooms.slice(7)).toEqual([320, 426, 568, 757, 1009, 1345, 1793, 2390, 3000, 3000])
    const cerca = montar([], { [WP.OSTRID]: 5 }, { hz: MURO(0.8) })
    pasos(cerca, 60)
    expect(cerca.armas.fovFactor()).toBe(1)
    // A wall at 2 m doesn't prevent the zoom, as the one at 0.8 does, but limits it to 2000.
    const medio = montar([], { [WP.OSTRID]: 5 }, { hz: MURO(2) })
    pasos(medio, 60)
    expect(medio.armas.zoom).toBeCloseTo(2000)
    Object.assign(m.juego.ctx, { enDucto: () => true })
    pasos(m, 20)
    expect(m.armas.fovFactor(), 'in a duct').toBe(1)
  })

  it.each([
    ['as he is', 0, 32, true],
    ['with a sedative', 999, 48, false],
  ])('the hands %s', (_, calvedin, cada, tiembla) => {
    const vibrar = vi.fn()
    const m = montar([], { [WP.OSTRID]: 5 }, { ctx: { vibrar } })
    m.inv.calvedin = calvedin
    // The first step has counted already.
    pasos(m, cada)
    expect(vibrar).toHaveBeenCalledOnce()
    expect(m.sonidos).toEqual([])
    pasos(m, 1)
    expect(m.sonidos).toEqual([SE_ARMA.LATIDO])
    // Together with the steps above this makes 101 in both cases, so the sway is compared at the
    // same moment though the beats come at different times.
    pasos(m, 100 - cada)
    expect(m.armas.balanceo().yaw !== 0).toBe(tiembla)
  })

  it('binoculars zoom step by step to what is asked for', () => {
    const m = montar([], {})
    m.inv.item = IT.SCOPE
    m.armas.zoomPedido = 3200
    pasos(m, 2)
    // A step enlarges by 1/32, so two steps lead from 320 to about 340. The asked 3200 is reached
    // after some 75 steps, and the factor is then 3200 / 320 = 10.
    expect(m.armas.zoomItem).toBeCloseTo(320 * (33 / 32) ** 2)
    pasos(m, 100)
    expect(m.armas.fovFactor()).toBe(10)
  })

  it('a kicked box flies off, blinks and is gone', () => {
    const g = en(-1)
    const m = montar([g], {}, { ctx: { primeraPersona: () => false } })
    m.inv.item = IT.BOX2
    m.armas.cuadro()
    expect(m.armas.caja?.visible).toBe(true)
    m.rig.position.z = 0.02
    // A hundredth of a second is less than a step, and still the box has to follow the player in
    // the drawn frame.
    m.armas.update(0.01)
    expect(m.armas.caja?.position.z).toBe(0.02)
    m.juego.alCajaPateada?.(g)
    m.inv.item = IT.NINGUNO
    const caja = m.armas.cajaVolando!.obj
    const vista: boolean[] = []
    // The box stays in view for 18 steps and blinks for the 21 after them. It flies towards +x,
    // away from the guard at -1, and is taken out of the scene on the fortieth step.
    pasos(m, 39, () => vista.push(caja.visible))
    expect(vista.slice(0, 18).every(Boolean)).toBe(true)
    expect(vista.slice(18).filter(v => !v).length).toBeGreaterThan(8)
    expect(caja.position.x).toBeGreaterThan(1)
    m.armas.cuadro()
    expect([caja.parent === null, m.armas.cajaVolando]).toEqual([true, null])
  })
})

describe('models', () => {
  it('loads a file once, however often it is used, and shows a plain shape when it fails', async () => {
    const cargar = vi.fn((ruta: string) =>
      ruta.includes('plaxet') ? Promise.reject(new Error('404')) : Promise.resolve(new Object3D()),
    )
    const m = montar([], { [WP.FENNICK]: 9, [WP.PLAXET]: 9 }, { ctx: { cargar } })
    const r = [apretar(m), apretar(m)]
    m.inv.arma = WP.PLAXET
    const carga = apretar(m)!.plaxet!
    // Loading ends after the press has returned, so the test waits until the failed file has been
    // replaced by a plain mesh.
    await vi.waitFor(() => expect(carga.obj.children[0]).toBeInstanceOf(Mesh))
    // Both mines show a model of their own, although their file was asked for once.
    expect(r.map(x => x?.mina?.obj.children.length)).toEqual([1, 1])
    expect(cargar.mock.calls.map(c => c[0])).toEqual(['armas/fennick.glb', 'armas/plaxet_bomb.glb'])
  })
})
