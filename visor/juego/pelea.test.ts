/*
 * Plays the fighting rules, footprints and hazards step by step on a small made-up yard and
 * compares the outcome with exact step counts, life points and states. A test sets its scene with
 * montar(), acts through the game's methods or by moving the player's position, and lets time pass
 * with cuadro() or correr(). Sounds are collected through a hook in a list that starts empty for
 * each test. Within a test the scenes build on each other: the state and the steps left by one are
 * the start of the next, so lines can't be reordered freely.
 */
import { Mesh, Object3D, Points, Vector3 } from 'three'
import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import type { TriggerZqc } from '../comun/tipos_nivel'
import { A, PENSAR, PERCIBE } from './codigos'
import { MODO } from './constantes'
import type { Juego } from './juego'
import { correr, cuadriculaZonas, guardiaPrueba, juegoPrueba, pared, suelo, zqc } from './maqueta'
import { sfx } from './sonido'
import type { ContextoJuego, Guardia, InventarioReglas } from './tipos'

/**
 * The hook reads this variable at each sound, not one fixed array, so a test may assign a new list
 * halfway and go on listening.
 */
let oido: (string | number)[] = []
beforeEach(() => {
  oido = []
  sfx.hook = tipo => oido.push(tipo)
})
// The hook belongs to the sound module and would outlive the test if it weren't taken out.
afterEach(() => {
  sfx.hook = null
})

/**
 * Corners are given in metres and stored in thousandths; the box reaches from 1 m below the floor
 * to 3 m above it.
 */
const trampa = (nombre: string, x0: number, z0: number, x1: number, z1: number): TriggerZqc => ({
  tipo: 'trap',
  nombre,
  caja: [
    [x0 * 1000, -1000, z0 * 1000],
    [x1 * 1000, 3000, z1 * 1000],
  ],
})

/** A yard of 40 × 40 m with one wall at x = 30. */
const patio = (triggers: TriggerZqc[] = []) =>
  zqc({
    pisos: [suelo(0, 0, 40, 40)],
    paredes: [pared(30, 0, 30, 40)],
    zonas: cuadriculaZonas(8, 8, 5),
    triggers,
  })

/** The player at 10, 10 looks north (−z); guards stand where told and don't see him. */
function montar(lugares: [number, number][], mas: Partial<ContextoJuego> = {}, triggers?: TriggerZqc[]) {
  const guardias = lugares.map(p => guardiaPrueba([{ p }]))
  const j = juegoPrueba(patio(triggers), guardias, { yawOrvek: () => 0, ...mas })
  // set() returns the vector itself, so orvek is the rig's live position: writing to it in a test
  // moves the player.
  const orvek = j.ctx.rig.position.set(10, 0, 10)
  j.com.vista = [1, 1, 1]
  // This first step records where the player stands, so that a later move by hand is measured from
  // here; one of more than 1 m gives him no speed.
  j.cuadro()
  return { j, orvek, guardias, g: guardias[0] }
}

const NORTE = new Vector3(0, 0, -1)

/**
 * An inventory that changes nothing: life stays at 256, bullets keep their full damage and
 * setVida() is ignored. The overrides are spread last, so a test names only what it needs.
 */
function inventario(mas: Partial<InventarioReglas> = {}): InventarioReglas {
  return {
    item: -1,
    arma: -1,
    items: [],
    vidaMax: 256,
    resfriado: false,
    congeladas: false,
    agachado: false,
    abierto: false,
    enCaja: false,
    getVida: () => 256,
    setVida: () => {},
    dañoBala: d => d,
    cajaVista: (_g, ver) => ({ ver, sospecha: false, cerca: false, caja: false }),
    olvidarCaja: () => {},
    cuadroItems: () => {},
    racionAuto: () => false,
    soltarDeGuardia: () => {},
    ...mas,
  }
}

describe('fists', () => {
  // Each press lands after that many steps; a blow takes 1 of the faint, the kick 3.
  it.each([
    ['one punch', [0], 1, 6],
    ['a second press in time', [0, 5], 2, 13],
    ['one too late', [0, 6], 1, 6],
    ['punch, punch, kick', [0, 3, 8], 5, 34],
    ['the third press too early', [0, 3, 5], 2, 13],
  ])('%s', (_, teclas, desmayo, fin) => {
    const { j, g, orvek } = montar([[10.4, 9]])
    let dura = 0
    for (let n = 0; n < 40; n++) {
      // Later presses count only while a combo is running; without that the late press at step 6
      // would begin a second punch and spoil the count.
      if (teclas.includes(n) && (n === 0 || j.ov.combo)) j.golpear(orvek, NORTE)
      j.cuadro()
      // n starts at 0 and the combo ends in the step after the one that last saw it, hence 2 more:
      // last seen at n = 4, it lasted 6 steps.
      if (j.ov.combo) dura = n + 2
    }
    // The guard starts with a faint of 10. Punch, punch, kick takes 1 + 1 + 3 = 5 and leaves him
    // falling; after fewer blows he is back at rest within the 40 steps.
    expect([10 - g.faint, dura]).toEqual([desmayo, fin])
    expect(g.accion).toBe(desmayo === 5 ? 'cae' : 'quieto')
    // He turned to the guard by himself.
    expect(j.giroGolpe).toBeCloseTo(-Math.atan2(0.4, 1))
  })

  it('leave a wall ahead to the caller, unless there is somebody to hit', () => {
    const { j, orvek } = montar([[20, 20]])
    // One metre from the wall at x = 30, with the only guard far out of reach: the answer depends
    // on the direction alone.
    orvek.set(29, 0, 10)
    expect(j.golpear(orvek, new Vector3(1, 0, 0))).toBe(false)
    expect(j.golpear(orvek, new Vector3(-1, 0, 0))).toBe(true)
  })
})

describe('the grab', () => {
  // The reach is measured along each axis, not as a circle: 0.8 and 0.8 is 1.13 m away and still
  // works, while 0.81 straight to the side doesn't.
  it.each([
    [0.8, 0.8, true],
    [0.81, 0, false],
    [0, -0.79, true],
  ])('reaches %s, %s: %s', (dx, dz, si) => {
    const { j, g } = montar([[10 + dx, 10 + dz]])
    j.botonAgarre(true)
    expect([j.agarrado === g, g.accion === 'agarrado']).toEqual([si, si])
  })

  it('ends by the button, by idleness, or by the tenth squeeze', () => {
    const { j, g, orvek } = montar([[10, 9.5]])
    j.velArrastre = 0.5
    j.botonAgarre(true)
    correr(j, 20)
    expect(j.velAgarre()).toBe(0.5)
    // The player is put 2 m aside in one step, and the held guard has to come along.
    orvek.x = 12
    j.cuadro()
    expect(g.o.position.distanceTo(orvek)).toBeLessThan(0.4)
    // These 70 steps come on top of the 21 already spent holding him.
    expect(correr(j, 200, () => !j.agarrado)).toBe(70)
    expect(g.accion).toBe('soltado')

    correr(j, 200, () => g.accion === 'quieto')
    // mov decides what the button does: standing he holds the guard, on the run he throws him.
    j.ov.mov = false
    j.botonAgarre(true)
    j.botonAgarre(false)
    expect(correr(j, 200, () => !j.agarrado)).toBe(9)

    correr(j, 200, () => g.accion === 'quieto')
    j.botonAgarre(true)
    // While somebody is held, golpear() squeezes instead of punching. No step passes between the
    // calls, so idleness can't end the grab first.
    for (let i = 0; i < 9; i++) j.golpear(orvek, NORTE)
    expect(j.agarrado).toBe(g)
    j.golpear(orvek, NORTE)
    // Breaking the neck lets go of the guard at once but keeps the player blocked until that
    // action has run its length.
    expect([j.agarrado, g.accion, j.orvekBloqueado()]).toEqual([null, 'cuelloRoto', true])
    correr(j, 100)
    expect([g.accion, g.faseout, j.orvekBloqueado()]).toEqual(['muerto', true, false])
    // His neck is broken: no cry.
    expect(oido).not.toContain('v_muere')
  })

  it('on the run throws, and who is thrown takes others down', () => {
    const { j, guardias } = montar([
      [10, 9.3],
      [10, 8.8],
      [10, 5],
    ])
    j.ov.mov = true
    j.botonAgarre(true)
    expect(guardias[0].accion).toBe('cae')
    // The thrown guard needs eight steps to reach the second one, 0.5 m behind him. The third
    // stands too far off and stays up.
    correr(j, 7)
    expect(guardias[1].accion).not.toBe('cae')
    j.cuadro()
    expect(guardias.map(g => g.accion === 'cae')).toEqual([true, true, false])
  })

  it('in rooms with that rule carries the thrown one over an edge to his death', () => {
    const { j, g, orvek } = montar([[10, 0.5]])
    const paso = j.ctx.anims?.clips['anim 31'].paso
    if (!paso) throw new Error('no throw')
    // The clip's numbers are overwritten in place, in the same array the game reads, so a copy is
    // kept to put back at the end.
    const antes = [...paso]
    // He is turned towards the player and flies backwards.
    antes.forEach((_, i) => {
      paso[i] = i % 2 ? -80 : 0
    })
    j.reglasVR = { tiro: true }
    // The floor ends at z = 0. The guard at 0.5 is within reach from 1.2 and is thrown away from
    // the player, over that edge.
    orvek.set(10, 0, 1.2)
    j.ov.mov = true
    j.botonAgarre(true)
    correr(j, 40)
    expect(g.o.position.z).toBeLessThan(0)
    expect(g.accion).toBe('muerto')
    paso.splice(0, paso.length, ...antes)
  })
})

describe('a hurt guard', () => {
  it('flinches, falls when he is fainted or dead, and comes back only after his body has vanished', () => {
    const muertos: Guardia[] = []
    const sinCaja: Guardia[] = []
    const { j, g, guardias } = montar([[20, 20]], {
      alMorir: m => muertos.push(m),
      inventario: inventario({ olvidarCaja: m => void sinCaja.push(m) }),
    })
    // The guard has 192 points. 64 leave 128 and only make him flinch, which takes 23 steps
    // together with the blood.
    j.dañar(g, 64)
    expect([g.accion, g.vital, j.sangres.length]).toEqual(['sacudon', 128, 1])
    correr(j, 23)
    expect([g.accion, j.sangres.length]).toEqual(['quieto', 0])

    // Ten points by fist use up his whole faint of 10, so he falls although he has life left.
    j.dañar(g, 10, MODO.puño)
    expect(g.clipIdx).toBe(A.CAE)
    correr(j, 67)
    expect([g.accion, g.estrellas?.visible]).toEqual(['piso', true])
    // Nobody falls who lies.
    j.dañar(g, 1, MODO.patada)
    expect(g.accion).toBe('piso')
    correr(j, 300, () => g.accion === 'levanta')
    expect([g.faint, g.estrellas?.visible]).toEqual([10, false])

    // All the time an alert with a place for reinforcements.
    j.com.puntosReset = [63]
    j.ctx.enPantalla = () => false
    j.dañar(g, 500)
    // The alert is renewed in every step, as the return needs one that lasts. The run ends when
    // the guard stands at rest again.
    correr(j, 200, () => {
      j.alertaExterna(255)
      return g.accion === 'quieto'
    })
    // Each hook has been told of him exactly once. The same guard object is used again, with his
    // full 192 points and well away from the player.
    expect([muertos, sinCaja]).toEqual([guardias, guardias])
    expect([g.inactivo, g.vital, g.o.visible]).toEqual([false, 192, true])
    expect(g.o.position.distanceTo(j.ctx.rig.position)).toBeGreaterThan(9)
  })

  it('is blinded by a flash and collapses; the dead feel nothing', () => {
    const { j, g } = montar([[20, 20]])
    expect(j.aturdir(g, true)).toBe(true)
    // A second flash on somebody already stunned is refused.
    expect(j.aturdir(g, true)).toBe(false)
    correr(j, 10)
    expect([g.accion, g.faint]).toEqual(['cae', 0])
    // He is already going down, so a deadly hit leads straight to muerto without another fall.
    j.dañar(g, 500)
    expect(g.accion).toBe('muerto')
    // A marker value: if it is still there after the next hit, dañar() has left the dead guard
    // alone.
    g.dañoFrame = -5
    j.dañar(g, 500)
    expect([g.dañoFrame, j.aturdir(g, true)]).toEqual([-5, false])
  })

  it('doesn’t come back when more have died than an alert allows', () => {
    const { j, guardias } = montar([20, 21, 22].map(x => [x, 20]))
    j.com.puntosReset = [0]
    // Three die at once with only one allowed, so none of them returns while this alert lasts.
    j.com.resetMax = 1
    for (const g of guardias) j.dañar(g, 500)
    // Returning false keeps correr() from stopping early; the function is there only to renew the
    // alert in each step.
    const paso = () => {
      j.alertaExterna(255)
      return false
    }
    correr(j, 200, paso)
    expect(guardias.every(g => g.faseout && g.reset?.estado === 2)).toBe(true)
    // The next alert counts anew. They come one by one, as all arrive in the same place.
    correr(j, 500)
    expect(j.modo).toBe(0)
    const faltan = () => guardias.filter(g => g.faseout).length
    // Five steps are enough for the first to arrive and leave two missing; the others follow while
    // the alert is kept up.
    correr(j, 5, paso)
    expect(faltan()).toBe(2)
    correr(j, 200, paso)
    expect(faltan()).toBe(0)
  })
})

describe('the pistol', () => {
  it('hits the nearest guard on its line, over those who lie', () => {
    const { j, guardias } = montar([
      [15, 10],
      [20, 10],
      [35, 10],
    ])
    const o = new Vector3(10, 1.2, 10)
    // The direction is 2 long, not 1; the point of impact must still come out right.
    const este = new Vector3(2, 0, 0)
    expect(j.disparar(o, este)?.guardia).toBe(guardias[0])
    guardias[0].accion = 'piso'
    expect(j.disparar(o, este)?.guardia).toBe(guardias[1])
    // With the first lying and the second inactive the shot flies on to the wall at x = 30, which
    // shields the third guard at 35.
    guardias[1].inactivo = true
    expect(j.disparar(o, este)?.impacto.x).toBeCloseTo(30)
    expect(j.ruido.p).toBe(200)
  })

  it('reloads by itself, and clicks when there is nothing left', () => {
    const avisos: string[] = []
    const { j } = montar([], { aviso: t => avisos.push(t) })
    j.arma.balas = 1
    j.arma.reserva = 5
    const tirar = () => j.disparar(new Vector3(0, 1, 0), NORTE) !== null
    // The first shot uses the only bullet, the second finds the gun empty and starts the reload,
    // the third falls into it and is refused without a further message.
    expect([tirar(), tirar(), tirar()]).toEqual([true, false, false])
    correr(j, 36)
    expect([j.arma.balas, j.arma.reserva]).toEqual([5, 0])
    j.arma.balas = 0
    expect([tirar(), tirar()]).toEqual([false, false])
    expect(avisos).toEqual(['RECARGANDO', 'SIN BALAS', 'SIN BALAS'])
  })
})

describe('the player', () => {
  it('flinches, can’t be hit for a while, and loses life by the vest', () => {
    // The vest halves 64 points to 32, a quarter of the maximum of 128, which leaves 0.75.
    const { j } = montar([], { inventario: inventario({ dañoBala: d => d / 2, vidaMax: 128 }) })
    expect(j.dañoOrvek(64)).toBe(true)
    expect([j.vida, j.reaccionOrvek()?.clip, j.orvekBloqueado()]).toEqual([0.75, 'anim 63', true])
    expect(j.dañoOrvek(64)).toBe(false)
    let n = 0
    while (!j.dañable()) {
      j.cuadro()
      n++
    }
    // 13 steps of flinching and then 32 protected ones: the second span starts only when the first
    // is over.
    expect(n).toBe(13 + 32)
    // Through his own eyes nothing interrupts him.
    j.ctx.primeraPersona = () => true
    j.dañoOrvek(64)
    expect([j.reaccionOrvek(), j.ov.inv]).toEqual([null, 32])
  })

  it('is dead when his last point is gone, in whatever shares', () => {
    const { j } = montar([], { inventario: inventario({ vidaMax: 320 }) })
    j.dañoOrvek(32)
    // 1 − 0.1 − 3 × 0.3 leaves a rest of about 1e-16 in floating point. The step has to take that
    // for nothing, or he would live on with no point left.
    for (let n = 0; n < 3; n++) j.vida -= 96 / 320
    j.cuadro()
    expect([j.vida, j.muerto]).toEqual([0, true])
  })

  it('is knocked down, slides, lies until a button or 5 s, and gets up', () => {
    const { j, orvek, g } = montar([[10, 9.5]])
    j.botonAgarre(true)
    correr(j, 3)
    // The hit also frees the guard he was holding. The push of 200 is halved to 100 mm a step: 1.6
    // m in 16 steps, then about 0.7 m while it fades.
    j.dañoOrvek(32, MODO.derribo, { x: 200, z: 0 })
    expect([g.accion, j.agarrado]).toEqual(['soltado', null])
    correr(j, 16)
    expect(orvek.x).toBeCloseTo(11.6)
    correr(j, 29)
    expect(orvek.x).toBeCloseTo(12.3, 1)
    expect(j.ov.reac?.tipo).toBe('piso')
    // The fall ended after 45 steps and gave him 32 protected ones. Now he can be hit again, yet
    // he stays down and his count isn't reset: he rises at step 151 of lying, 119 from here.
    correr(j, 32)
    expect(j.dañoOrvek(1, MODO.derribo)).toBe(true)
    expect(j.ov.reac?.tipo).toBe('piso')
    expect(correr(j, 200, () => j.ov.reac?.tipo === 'levanta')).toBe(151 - 32)
    correr(j, 25)
    expect([j.ov.reac, j.ov.inv]).toEqual([null, 24])

    // The 24 protected steps after getting up have to pass first, or the next knockdown would be
    // refused.
    correr(j, 24)
    j.dañoOrvek(32, MODO.derribo)
    // 45 steps of falling and one of lying. The first press is read at t = 2 and is lost, the
    // second at t = 3 and raises him.
    correr(j, 46)
    j.botonOrvek()
    j.cuadro()
    // The press came too early; the next one counts.
    expect(j.ov.reac?.tipo).toBe('piso')
    j.botonOrvek()
    j.cuadro()
    expect(j.ov.reac?.tipo).toBe('levanta')
  })

  it('catches a cold and sneezes as soon as he stands still', () => {
    const { j, orvek } = montar([], { inventario: inventario({ resfriado: true }) })
    // He sways back and forth by 0.05 m a step, so he stays near his place but keeps moving past
    // the 900 steps of the count.
    correr(j, 950, n => {
      orvek.x += n % 100 < 50 ? 0.05 : -0.05
      return false
    })
    expect(oido).not.toContain(19)
    correr(j, 2)
    expect(oido).toContain(19)
  })
})

describe('guards’ weapons', () => {
  it('bullets hit the player, pass him while he can’t be hurt, and stop at most walls', () => {
    const { j, g, orvek } = montar([[10, 5]])
    const disparo = (x: number) => {
      g.o.getObjectByName('hueso_4')?.removeFromParent()
      g.o.position.x = x
      // The guard was moved by hand and nothing is drawn here, so his world matrices have to be
      // brought up to date before he shoots.
      g.o.updateMatrixWorld(true)
      j.bala(g)
      return j.balas[j.balas.length - 1]
    }
    orvek.set(10, 0, 10)
    const b = disparo(10)
    expect(b.d.z).toBeGreaterThan(0.99)
    correr(j, 8)
    expect([j.balas.length, j.vida, j.ov.causa]).toEqual([0, 1 - 96 / 256, 'bala'])
    // The second bullet comes while the first hit still protects him: it isn't used up but flies
    // on and stays in the list.
    disparo(10)
    correr(j, 8)
    expect(j.balas.length).toBe(1)

    // Across the wall at x = 30: one in four passes.
    orvek.set(33, 0, 5)
    correr(j, 60)
    let pasan = 0
    for (let i = 0; i < 8; i++) {
      const b = disparo(28)
      correr(j, 5)
      // A bullet that got through has either hurt him or is still flying, as he may be protected
      // from the one before. List and life are reset so that each shot is judged alone.
      if (j.balas.includes(b) || j.vida < 1 - 96 / 256) pasan++
      j.balas.length = 0
      j.vida = 1 - 96 / 256
    }
    expect(pasan).toBe(2)
  })

  it('a grenade lies near where the player was when it goes off', () => {
    const { j, g, orvek } = montar([[10, 4]])
    g.rot = 0
    j.nuevaGranadaMano(g)
    correr(j, 0)
    for (let t = 0; t < 41; t++) j.cuadroGranadaMano(g, t === 40 ? 3 : 1)
    expect(j.granadasE[0]?.espoleta).toBe(79)
    j.soltarGranadaMano(g)
    // Kept aside because the list is empty after the explosion, while the place where it happened
    // is still wanted.
    const granada = j.granadasE[0]
    expect(correr(j, 200, () => j.granadasE.length === 0)).toBe(79)
    expect(granada.p.distanceTo(orvek)).toBeLessThan(3)
    expect(oido).toEqual(expect.arrayContaining([43, 41]))
    expect([g.accion, granada.obj.parent]).toEqual(['quieto', null])
  })

  it('one that goes off in the hand kills its owner and wounds who stands near', () => {
    const { j, guardias } = montar([
      [20, 20],
      [22, 20],
      [23, 20],
    ])
    j.explosionGranada(new Vector3(20, 1, 20), true)
    // Standing 0, 2 and 3 m to the side they lose 256, 128 and nothing of their 192 points.
    expect(guardias.map(g => g.vital)).toEqual([-64, 64, 192])
    expect(guardias.map(g => g.clipIdx)).toEqual([A.CAE, A.CAE_RAPIDO, A.PARADO])
  })
})

describe('footprints', () => {
  const camino = (j: Juego, n: number) =>
    correr(j, n, () => {
      j.ctx.rig.position.z += 0.1
      return false
    })

  it('lead a guard to the end of the trail; he looks back once on the way', () => {
    const { j, g, orvek } = montar([[10, 5.5]], {}, [trampa('asiato', 0, 0, 30, 40)])
    orvek.set(10, 0, 6)
    camino(j, 145)
    // 145 steps of 0.1 m lead from z = 6 to about 20.5 and leave 14 prints on the dusty ground.
    expect(j.huellas.activas).toBe(14)
    // The player is taken far away, so that it is the trail that leads the guard and not the man.
    orvek.set(25, 0, 35)
    g.ba3 |= 0x10
    g.rot = g.turn = g.facedir = 0
    j.com.vista = [4000, 4000, 4000]
    correr(j, 5, () => g.think.t2 === PENSAR.huellas)
    expect(g.think.t2).toBe(PENSAR.huellas)
    let vueltas = 0
    correr(j, 900, () => {
      if (g.think.t3 === 32 && g.think.l === 1) vueltas++
      return g.think.t3 === 11
    })
    expect([vueltas, Math.round(g.o.position.z)]).toEqual([1, 19])
    correr(j, 200, () => g.estado === 'patrulla')
    // Nobody follows them again, though they are still there.
    expect([g.estado, j.huellas.lista.some(h => h?.rastro)]).toEqual(['patrulla', false])
  })

  it('stay wet after a puddle, fade, and are one picture however many there are', () => {
    const { j, orvek } = montar([], {}, [trampa('pool', 9, 9, 11, 11)])
    const { mundo } = j.ctx
    const antes = mundo.children.length
    // He starts in the middle of the pool and is out of it after about 10 of the 100 steps, so the
    // later prints come from wet soles.
    orvek.set(10, 0, 10)
    camino(j, 100)
    expect(j.huellas.activas).toBeGreaterThan(2)
    // One object more in the stage, whatever the number of prints. When they have faded it is
    // hidden, not removed.
    expect(mundo.children.length).toBe(antes + 1)
    correr(j, 391)
    expect([j.huellas.activas, j.huellas.malla?.visible]).toEqual([0, false])
  })
})

describe('the player’s box', () => {
  it('is kicked by one guard at a time, and a kicker who is called away frees the place', () => {
    const inv = inventario({
      item: 2,
      cajaVista: () => ({ ver: 0, sospecha: false, cerca: true, caja: true }),
    })
    const { j, guardias } = montar(
      [
        [10, 8.9],
        [10, 11.1],
      ],
      { inventario: inv },
    )
    const [a, b] = guardias
    const pateadas: Guardia[] = []
    j.alCajaPateada = g => pateadas.push(g)
    for (const g of guardias) {
      g.think.t2 = PENSAR.caja
      j.paso(g, 12)
    }
    correr(j, 10)
    // The first guard takes the place and the second has to wait in step 13. The player is blocked
    // because the kicker's accion is patea.
    expect([j.com.danbowl, b.think.t3, j.orvekBloqueado()]).toEqual([a, 13, true])
    correr(j, 200, () => pateadas.length > 0)
    // Called away in the middle of it.
    a.think.t2 = PENSAR.volver
    a.accion = 'quieto'
    j.cuadro()
    // The box was kicked once, by the first guard. His being called away empties danbowl, and the
    // one who waited goes back to his round.
    expect([pateadas, j.com.danbowl, b.think.t2]).toEqual([[a], null, PENSAR.patrulla])
    expect(a.ba1 & PERCIBE.caja).toBeTruthy()
  })
})

describe('hazards', () => {
  const actor = (tipo: string, nombre: number, opts: Record<string, (number | { proc: number })[]>) => ({
    tipo,
    nombre,
    opts,
    p: [0, 0, 0] as [number, number, number],
    d: [0, 0, 0] as [number, number, number],
  })

  it('bad air: drain, mask, damage, death and its messages', () => {
    const inv = inventario()
    const { j } = montar([], { inventario: inv })
    const procs: unknown[] = []
    const gas = actor('FEWDAMAGE', 7, { o: [4096, 4096], m: [2], r: [8192], e: [{ proc: 9 }] })
    // The same actor is passed twice and must count once, or the air would run out at double
    // speed.
    j.actoresJuego([gas, gas], { proc: (...a) => procs.push(a) })
    expect(j.o2s.length).toBe(1)
    correr(j, 10)
    expect(j.o2Hud()).toBeNull()
    // Only the right name together with a known code is accepted; a strange code or a strange name
    // gets false.
    expect([j.mensaje(7, [0x6fe7]), j.mensaje(7, [1]), j.mensaje(8, [0x6fe7])]).toEqual([true, false, false])
    correr(j, 10)
    expect(j.o2).toBe(1014)
    inv.item = 7
    correr(j, 10)
    // With item 7 ten steps cost 5. After the next message the air comes back by 2 a step: 1009
    // becomes 1013.
    expect(j.o2).toBe(1009)
    j.mensaje(7, [0x92e5])
    correr(j, 2)
    expect(j.o2).toBe(1013)
    j.mensaje(7, [0x6fe7])
    inv.item = -1
    j.o2 = 0
    correr(j, 32)
    expect([j.vida, oido.filter(s => s === 106).length]).toEqual([1 - 32 / 256, 2])
    correr(j, 300)
    // The script is called a single time, although hundreds of steps run after the air is gone.
    expect([j.muerto, procs, j.ov.causa]).toEqual([true, [[9, [0xb9aa]]], 'aire'])
  })

  it('water: splash, noise, head below, and from one area into the next', () => {
    const { j, orvek } = montar([])
    const procs: unknown[] = []
    // The first two areas meet at x = 15. The third has too few numbers for a box and is left out.
    j.actoresJuego(
      [
        actor('WT_AREA', 1, { b: [15000, -2000, 0, 20000, 1500, 40000], e: [{ proc: 5 }] }),
        actor('WT_AREA', 2, { b: [10001, -2000, 0, 15000, 1500, 40000], s: [1] }),
        actor('WT_AREA', 3, { b: [0, 0, 0] }),
      ],
      {
        proc: (...a) => {
          procs.push(a)
          // The failing script must not stop the step: the water state has to be right all the
          // same.
          throw new Error('a script fails')
        },
      },
    )
    expect(j.aguas.length).toBe(2)
    orvek.x = 17
    j.cuadro()
    expect([oido.splice(0), j.ov.enAgua, j.ruido.p]).toEqual([[177], true, 0])
    orvek.y = -0.5
    // Crossing from one area into the other counts neither as leaving nor as entering, so the four
    // moves give only two script calls: the first way in and the last way out.
    orvek.x = 14
    j.cuadro()
    expect([j.ov.enAgua, j.ruido.p]).toEqual([true, 100])
    orvek.x = 17
    j.cuadro()
    expect(j.ov.enAgua).toBe(true)
    orvek.x = 5
    j.cuadro()
    expect([j.ov.enAgua, procs]).toEqual([
      false,
      [
        [5, [0x2a74]],
        [5, [0xf26e]],
      ],
    ])
    oido = []
    j.mensaje(1, [0x43d3])
    orvek.x = 17
    j.cuadro()
    expect(oido).toContain(176)
  })

  it('the truck leaves with who sits still in a box', () => {
    const inv = inventario()
    const { j, orvek } = montar([], { inventario: inv })
    const procs: unknown[] = []
    j.actoresJuego([actor('TRUCKTRAP', 4, { t: [90], e: [{ proc: 11 }, { proc: 12 }] })], {
      proc: (...a) => procs.push(a),
    })
    inv.item = 3
    // Sitting in the box isn't enough: before the message arrives nothing counts.
    correr(j, 100)
    expect(procs).toEqual([])
    j.mensaje(4, [0x0dd2])
    correr(j, 50)
    // Even a millimetre is movement and throws away the 50 steps he had waited.
    orvek.x += 0.001
    // The first step arms the count; moving began it anew.
    expect(correr(j, 300, () => procs.length > 0)).toBe(92)
    correr(j, 200)
    // Only the second script runs, and only once, though he sits on for 200 steps more.
    expect(procs).toEqual([[12, []]])
  })

  it('breath shows in the cold while he stands still', () => {
    const { j } = montar([])
    j.actoresJuego([actor('ORVBREATH', 6, { t: [64] })])
    correr(j, 640)
    expect(j.vahos.length).toBe(1)
    correr(j, 64, () => j.vahos[0].s.visible)
    expect(j.vahos[0].s.visible).toBe(true)
    j.mensaje(6, [0])
    correr(j, 25)
    expect(j.vahos[0].s.visible).toBe(false)
  })
})

it('leaves nothing behind in the stage', () => {
  const trazos: Object3D[] = []
  const { j, orvek, guardias } = montar(
    [
      [10, 5],
      [12, 5],
    ],
    {
      balaVisual: () => {
        // j is assigned only when montar() has returned, so this may not be called before the
        // first bullet, which is fired further down.
        const o = new Object3D()
        j.ctx.mundo.add(o)
        trazos.push(o)
        return o
      },
    },
    [trampa('asiato', 0, 0, 40, 40)],
  )
  j.ctx.mundo.add(...guardias.map(g => g.o))
  correr(j, 30, () => {
    orvek.z += 0.1
    return false
  })
  // From here on each kind of effect is brought into the stage, so that destruir() has prints,
  // blood, stars, a bullet and a grenade to clear away.
  j.sangre(orvek, MODO.bala)
  j.dañar(guardias[1], 10, MODO.puño)
  correr(j, 70)
  j.sangre(orvek, MODO.puño)
  j.bala(guardias[0])
  j.nuevaGranadaMano(guardias[0])
  j.cuadroGranadaMano(guardias[0], 5)
  let sueltas = 0
  const formas = new Set<unknown>()
  j.ctx.mundo.traverse(o => {
    // The grenade's little ball is shared by all stages.
    if (!(o instanceof Points || o instanceof Mesh) || o.geometry.type === 'SphereGeometry') return
    formas.add(o.geometry)
    // The listener has to be there before destruir(), since three.js tells of a freed geometry
    // only through this event.
    o.geometry.addEventListener('dispose', () => sueltas++)
  })
  j.destruir()
  expect(j.ctx.mundo.children).toEqual(guardias.map(g => g.o))
  expect(trazos.every(o => !o.parent)).toBe(true)
  expect(guardias.every(g => g.o.children.every(h => h.name.startsWith('hueso')))).toBe(true)
  // As many releases as geometries were found; asking for more than three keeps the test from
  // passing on an empty stage.
  expect([sueltas, formas.size > 3]).toEqual([formas.size, true])
})
