/*
 * Drives guards through simulated steps on small made-up stages and checks what they do, hear, see
 * and say. Most cases make the guards first, hand them to a test game, place the player and
 * noises, and then run single steps or run until a condition holds. Guard options and actor data
 * must be in place before the game is made, because its setup reads them. Sounds are gathered in
 * one list shared by all cases and emptied before each. Many expected numbers are exact step
 * counts, so a change of timing or of the order within a step shows up here.
 */
import { Object3D, Vector3 } from 'three'
import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import { A, PENSAR, PERCIBE, PIDE } from './codigos'
import { correr, cuadriculaZonas, guardiaPrueba, juegoPrueba, pared, suelo, zqc } from './maqueta'
import { sfx } from './sonido'
import type { ContextoJuego, Guardia } from './tipos'

/**
 * The hook below closes over this variable, not over one array, so a fresh list for each case
 * still receives the sounds.
 */
let oido: (string | number)[] = []
beforeEach(() => {
  oido = []
  sfx.hook = tipo => oido.push(tipo)
})
afterEach(() => {
  sfx.hook = null
})

/** A hall of 24 × 12 m. A wall at x = 12 leaves a gap from z = 8 on. */
const sala = () =>
  zqc({
    zonas: cuadriculaZonas(6, 3, 4, (a, b) => !(b === a + 1 && a % 6 === 2 && a < 12)),
    pisos: [suelo(0, 0, 24, 12)],
    paredes: [
      pared(0, 0, 24, 0),
      pared(24, 0, 24, 12),
      pared(24, 12, 0, 12),
      pared(0, 12, 0, 0),
      pared(12, 0, 12, 8),
    ],
  })

/**
 * Well outside the hall of 24 × 12 m, so that the player himself sets nothing off.
 */
const AFUERA = new Vector3(100, 0, 100)
const llega = (g: Guardia, x: number, z: number) => Math.hypot(g.o.position.x - x, g.o.position.z - z) < 0.6

describe('a guard', () => {
  // The callback gathers the changes of mode in order, so a case can also prove that none took
  // place.
  const montar = (ruta = [{ p: [14, 10] }, { p: [22, 10] }] as { p: [number, number]; cmd?: number }[]) => {
    const g = guardiaPrueba(ruta)
    const modos: unknown[] = []
    const j = juegoPrueba(sala(), [g], { alModo: m => modos.push(m) })
    j.ctx.rig.position.copy(AFUERA)
    return { g, j, modos }
  }

  it('walks his round, comes to a knock, finds nothing and goes home', () => {
    const { g, j, modos } = montar()
    correr(j, 400, () => llega(g, 22, 10))
    expect(llega(g, 22, 10)).toBe(true)

    j.ruidoPared(new Vector3(18, 1, 4))
    j.cuadro()
    expect(g.estado).toBe('sospecha')
    // He stops to listen, then goes there at a walk.
    correr(j, 15)
    expect(llega(g, 22, 10)).toBe(true)
    const pasos = correr(j, 400, () => llega(g, 18, 4))
    // From (22, 10) to (18, 4) it is 7.2 m, or 144 steps at the default walk of 0.05 m. The lower
    // bound fails if he goes there at twice that speed.
    expect(pasos).toBeGreaterThan(100)
    expect(pasos).toBeLessThan(400)
    expect(g.marcaQ?.visible).toBe(false)
    correr(j, 60, () => g.marcaQ?.visible ?? false)
    expect(g.marcaQ?.visible).toBe(true)

    expect(correr(j, 600, () => llega(g, 14, 10))).toBeLessThan(600)
    expect(g.estado).toBe('patrulla')
    // A suspicion that comes to nothing stays his own affair: the mode of the whole stage hasn't
    // changed once.
    expect(modos).toEqual([])
    expect(oido).toEqual(expect.arrayContaining([0x88, 'v_ruido', 'v_nada']))
  })

  it('finds the player, raises the alarm, hunts him, loses him, searches and goes home', () => {
    const { g, j, modos } = montar([{ p: [14, 4] }])
    const orvek = j.ctx.rig.position
    // Three metres in front of him, with no wall between them.
    orvek.set(14, 0, 7)
    // Seen clearly, but he needs a moment to be sure.
    correr(j, 2)
    expect(g.estado).toBe('patrulla')
    correr(j, 3)
    expect([g.estado, g.marca?.visible, oido[0]]).toEqual(['sospecha', true, '!'])
    correr(j, 20)
    expect([g.estado, j.modo, oido.at(-1)]).toEqual(['alerta', 1, 'v_quien'])
    correr(j, 5)
    expect(g.accion).toBe('apunta')

    // Through the gap into the other half.
    orvek.set(14, 0, 10)
    correr(j, 30)
    orvek.set(8, 0, 10)
    correr(j, 10)
    // The wall at x = 12 reaches to z = 8, so it now cuts the line from the guard's side to the
    // player and he has to run after him.
    orvek.set(8, 0, 4)
    correr(j, 60, () => g.accion === 'camina')
    expect([g.accion, g.clipIdx]).toEqual(['camina', A.CORRER])
    orvek.copy(AFUERA)
    correr(j, 300, () => j.modo === 2)
    // The search lasts exactly 300 steps, counted from the step in which the alert ended.
    expect(correr(j, 400, () => j.modo === 0)).toBe(300)

    expect(correr(j, 600, () => llega(g, 14, 4) && g.accion === 'quieto')).toBeLessThan(600)
    expect(g.estado).toBe('patrulla')
    expect(modos).toEqual([1, 2, 'fin', 0])
    expect(oido).toContain('v_vuelvan')
  })

  it('stands or walks straight when the stage has no data at all', () => {
    // Without stage data, animations or children on his object, walking and noticing the player
    // must still work.
    const g = guardiaPrueba([{ p: [0, 0] }, { p: [3, 0] }])
    g.o.clear()
    const j = juegoPrueba(null, [g], { anims: null })
    j.ctx.rig.position.copy(AFUERA)
    expect(correr(j, 200, () => llega(g, 3, 0))).toBeLessThan(200)
    j.ctx.rig.position.set(3, 0, 1.5)
    correr(j, 200)
    expect(j.modo).toBe(1)
  })

  it('stays as he is when he lies dead and the stage is set up again', () => {
    const vivo = guardiaPrueba([{ p: [14, 4] }, { p: [20, 4] }])
    const muerto = guardiaPrueba([{ p: [14, 4] }])
    const j = juegoPrueba(sala(), [vivo, muerto])
    // Lets the living guard leave x = 14, so that finding him there afterwards proves that he was
    // put back.
    correr(j, 100)
    muerto.accion = 'muerto'
    muerto.o.position.set(17, 0, 4)
    j.preparar()
    expect([muerto.accion, muerto.o.position.x, vivo.o.position.x]).toEqual(['muerto', 17, 14])
  })
})

// A node's command packs its fields into bits: action from bit 0, wait from 5, facing from 8,
// condition from 10. Action 1 with wait 1 and facing 1 is 1 + 32 + 256 = 289.
describe('route nodes', () => {
  /** Action, wait, facing, condition. */
  const nodo = (accion: number, espera = 0, rumbo = 0, cond = 0) =>
    accion | (espera << 5) | (rumbo << 8) | (cond << 10)
  // The nodes lie 1 cm apart, as only their commands matter. The four times replace waits 1 to 4,
  // so wait 1 is 11 steps and wait 2 is 12. The game's clock value stands in for chance.
  const en = (cmds: number[], gvTime = 50) => {
    const g = guardiaPrueba(
      cmds.map((cmd, i) => ({ p: [2 + i * 0.01, 2], cmd })),
      { t: [11, 12, 13, 14] },
    )
    const j = juegoPrueba(sala(), [g])
    j.gvTime = gvTime
    return { g, j }
  }

  // Columns after the name: commands, clock value, whether he waits, the node he is left at, and
  // the gesture asked for, where it matters. Condition 3 is met at clock value 9 and missed at 10.
  it.each([
    ['nothing to do: goes on', [nodo(0), 0], 50, false, 1],
    ['waits in his own time, facing +x', [nodo(1, 1, 1), 0], 50, true, 0],
    ['chance of 10 missed: the next one waits', [nodo(1, 1, 0, 3), nodo(1, 2)], 10, true, 1],
    ['chance of 10 hit', [nodo(1, 1, 0, 3), 0], 9, true, 0],
    ['acts while walking on', [nodo(17, 1), 0], 50, false, 1, PIDE.mirarD],
    ['walks on without a gesture', [nodo(27, 1), 0], 50, false, 1, 0],
    ['a change of route without anybody to change it', [31, 0], 50, false, 1],
  ] as [string, number[], number, boolean, number, number?][])(
    '%s',
    (_, cmds, gvTime, espera, sigue, pide) => {
      const { g, j } = en(cmds, gvTime)
      expect([j.comandoNodo(g), g.think.nodo]).toEqual([espera, sigue])
      if (pide !== undefined) expect(g.pad.tmp).toBe(pide)
      // In the waiting rows, node 0 uses wait 1 and node 1 uses wait 2, hence 11 or 12.
      if (espera) expect(g.pad.time).toBe(sigue ? 12 : 11)
    },
  )

  it('ends a chain of failing nodes', () => {
    // At clock value 50 each of the 20 nodes misses its chance. The search has to give up within
    // one call, here at node 9, instead of going round for ever.
    const { g, j } = en(new Array(20).fill(nodo(1, 1, 0, 3)))
    expect([j.comandoNodo(g), g.think.nodo]).toEqual([false, 9])
  })

  it('waits for a message, and sleeps no more after an alert', () => {
    // Wait 6 is the one that only a message ends, so he still sleeps after 400 steps. While he
    // sleeps his sight has length 0.
    const { g, j } = en([nodo(7, 6)])
    correr(j, 400)
    expect([g.durmiendo, g.vision.len]).toEqual([true, 0])
    j.liberarNodo(g)
    j.com.huboAlerta = true
    correr(j, 5)
    expect([g.durmiendo, g.pad.press & PIDE.dormir]).toEqual([false, 0])
  })
})

describe('options', () => {
  it('makes a guard what his actor says', () => {
    const g = guardiaPrueba([{ p: [2, 2] }], {
      l: [64],
      f: [3],
      b: [90],
      g: [4],
      n: [9000, 0, 9000],
      c: [1],
      t: [1, 2],
      i: [5, 6, 7, 8],
    })
    g.o.userData.guardia = { alt_ctrl: 500, paso_caminar: 30 }
    juegoPrueba(sala(), [g])
    // Type 90 sets the returns to 0 in spite of the 4 in his options. The point (9, 0, 9) lies in
    // column 2, row 2 of a grid six wide: 2 + 2 × 6 = 14.
    expect([g.vital, g.faintMax, g.resets, g.zonaAsignada, g.ba3, g.altCtrl, g.pasoCaminar]).toEqual([
      64, 3, 0, 14, 0x17, 0.5, 0.03,
    ])
    // A list of waits shorter than four is ignored as a whole, so wait 1 keeps its 15.
    expect([g.esperas[1], g.dirs]).toEqual([15, [5, 6, 7, 8]])
  })
})

describe('perception', () => {
  const montar = (mas: Partial<ContextoJuego> = {}, n = 1) => {
    const gs = Array.from({ length: n }, (_, i) => guardiaPrueba([{ p: [4 + i, 2] }]))
    const j = juegoPrueba(zqc({ zonas: cuadriculaZonas(3, 5, 4) }), gs, mas)
    // Set after the game is made, because setup starts the record anew with a sight length of 0.
    for (const g of gs) g.vision.len = 4000
    return { g: gs[0], gs, j }
  }
  const ojo = (z: number, x = 4) => new Vector3(x, 1, 2 + z)

  // With a sight of 4 m he sees clearly up to 4 m and a mere shape up to 6 m. The last column is 2
  // for clear, 1 for a shape, 0 for nothing.
  it.each([
    ['clearly at 3.999 m', ojo(3.999), 2],
    ['a shape at 5.999 m', ojo(5.999), 1],
    ['nothing at 6.001 m', ojo(6.001), 0],
    ['nothing behind him', ojo(-2), 0],
    ['unless so near that he feels it', ojo(-0.49), 2],
    ['nothing 2.1 m above', ojo(1).setY(3.1), 0],
  ])('sees %s', (_, p, ve) => {
    const { g, j } = montar()
    j.vision(g, p, false)
    expect(g.vision.b92).toBe(ve)
    j.vision(g, p, true)
    expect(g.vision.b92).toBe(0)
  })

  it('lets one guard look in each step', () => {
    const { gs, j } = montar({}, 3)
    j.ctx.rig.position.set(5, 0, 4)
    // The guards take turns: after one step one of them has seen the player, after two steps two,
    // and what the earlier ones saw is kept.
    const vistos = [0, 1, 2].map(() => {
      j.cuadro()
      return gs.filter(g => g.vision.b92 > 0).length
    })
    expect(vistos).toEqual([1, 2, 3])
  })

  // The limits are exclusive: strength 200 carries just under 8 m and strength 5 just under 1.5 m.
  // At 255 distance doesn't matter, while 128 and 4 go unheard even at 0.1 m.
  it.each([
    [200, 7.999, true],
    [200, 8, false],
    [5, 1.499, true],
    [5, 1.5, false],
    [255, 500, true],
    [128, 0.1, false],
    [4, 0.1, false],
  ])('a noise of %i at %f m', (p, d, oye) => {
    const { g, j } = montar()
    j.ctx.rig.position.copy(AFUERA)
    j.setRuido(p, 2, new Vector3(4, 0, 2 + d))
    j.flagsPercepcion(g)
    expect((g.ba1 & PERCIBE.ruido) !== 0).toBe(oye)
  })

  it('calls the nearest guard only to a knock, and only once', () => {
    const { gs, j } = montar({}, 2)
    j.ctx.rig.position.copy(AFUERA)
    j.ruidoPared(new Vector3(10, 0, 2))
    j.cuadro()
    // The knock is at x = 10, so the guard at x = 5 takes it and the one at x = 4 stays on patrol.
    expect(gs.map(g => g.think.t2)).toEqual([PENSAR.patrulla, PENSAR.ruido])
    expect(j.ruido.p).toBe(0)
  })

  it('feels once what hit him after the last step', () => {
    const { g, j } = montar()
    j.ctx.rig.position.copy(AFUERA)
    j.cuadro()
    // Marked after the step has run, as a hit between two steps would be; the next step must still
    // notice it.
    g.dañoFrame = j.frame
    const siente = () => {
      j.cuadro()
      return (g.ba1 & PERCIBE.golpe) !== 0
    }
    // The entries are worked out from left to right, so his thought is read between the first step
    // and the second.
    expect([siente(), g.think.t2, siente()]).toEqual([true, PENSAR.golpeado, false])
  })

  it('replaces a noise by a stronger or a longer one', () => {
    const { j } = montar()
    const deja = (p: number, len: number) => {
      j.setRuido(p, len, new Vector3())
      return [j.ruido.p, j.ruido.len]
    }
    // A weaker noise loses even if it is longer, an equal one wins only if it is longer, and a
    // stronger one wins even if it is shorter.
    expect([deja(100, 4), deja(5, 30), deja(100, 3), deja(100, 5), deja(200, 2)]).toEqual([
      [100, 4],
      [100, 4],
      [100, 4],
      [100, 5],
      [200, 2],
    ])
  })
})

describe('commander', () => {
  it('ends an alert for all when another map takes its place', () => {
    const modos: unknown[] = []
    const j = juegoPrueba(null, [], { alModo: m => modos.push(m) })
    j.alertaExterna(255)
    j.cuadro()
    j.preparar()
    expect([modos, j.modo]).toEqual([[1, 0], 0])
  })

  it('turns an alarm from outside into an alert at once, and lets it fade', () => {
    const j = juegoPrueba(null, [])
    j.alertaExterna(255)
    j.cuadro()
    expect([j.modo, j.tiempo]).toEqual([1, 99.99])
    // The alert raised from outside takes 64 more steps to fade into a search, which then takes
    // the usual 300.
    expect(correr(j, 100, () => j.modo === 2)).toBe(64)
    expect(correr(j, 400, () => j.modo === 0)).toBe(300)
  })

  it('lets the nearest speak and drops the others', () => {
    const gs = [guardiaPrueba([{ p: [9, 0] }]), guardiaPrueba([{ p: [5, 0] }])]
    const j = juegoPrueba(null, gs)
    correr(j, 1)
    gs[0].pad.sound = 242
    gs[1].pad.sound = 243
    correr(j, 60)
    // Both asked to speak in the same step, yet only the line of the guard at x = 5 is heard; the
    // other isn't made up for later.
    expect(oido).toEqual(['v_huellas'])
  })

  it('shouts "!" once for two guards', () => {
    const gs = [guardiaPrueba([{ p: [9, 0] }]), guardiaPrueba([{ p: [5, 0] }])]
    const j = juegoPrueba(null, gs)
    for (const g of gs) j.ponerMarca(g, 0)
    expect(oido).toEqual(['!'])
    expect(gs.every(g => g.marca?.visible)).toBe(true)
    correr(j, 30)
    expect(gs.some(g => g.marca?.visible)).toBe(false)
  })
})

describe('body', () => {
  const solo = (mas: Partial<ContextoJuego> = {}) => {
    const g = guardiaPrueba([{ p: [0, 0] }])
    const j = juegoPrueba(null, [g], mas)
    return { g, j }
  }

  // A full circle is 4096, so -100 becomes 3996 and he must turn back through 0 instead of going
  // the long way round.
  it.each([
    [100, 13],
    [-100, 14],
    [3, 1],
  ])('turns by %i in %i steps', (d, pasos) => {
    const { g, j } = solo()
    g.turn = d & 4095
    let n = 0
    do {
      j.mover(g)
      n++
    } while (g.rot !== g.turn)
    expect(n).toBe(pasos)
  })

  // A footfall counts when its frame was passed since the last look, even if it was skipped, as
  // from 21 to 23, or if the clip began again, as from 29 to 8.
  it.each([
    [A.CAMINAR, 10, 11, 0xa0],
    [A.CAMINAR, 21, 23, 0xa1],
    [A.CORRER, 6, 17, 0xa1],
    [A.CORRER, 29, 8, 0xa0],
    [A.CORRER, 9, 12, undefined],
  ])('clip %i from frame %i to %i is heard as %s', (idx, antes, f, suena) => {
    const { g, j } = solo()
    j.ponerClip(g, idx)
    g.cuadroPaso = antes
    g.clipAct!.time = f / 30
    j.pasosGuardia(g)
    expect(oido[0]).toBe(suena)
  })

  // A drop of exactly 3 m is survived. Both guards must have reached the floor, so the survivor
  // isn't merely still falling.
  it.each([
    [3, false],
    [3.01, true],
  ])('a fall of %f m kills: %s', (alto, mata) => {
    const { g, j } = solo({ pisoExtra: () => 0 })
    j.reglasVR = { caida: true }
    g.o.position.y = alto
    for (let n = 0; n < 60; n++) j.mover(g)
    expect([g.o.position.y < 0.01, g.vital === 0]).toEqual([true, mata])
  })

  it('moves in a rhythm of his own', () => {
    const gs = [0, 1, 2, 3].map(x => guardiaPrueba([{ p: [x * 3, 0] }]))
    const j = juegoPrueba(null, gs)
    correr(j, 5)
    // Four different frames after the same five steps: guards who stand about don't move in
    // unison.
    const cuadros = gs.map(g => Math.round((g.clipAct?.time ?? 0) * 30))
    expect(new Set(cuadros).size).toBe(4)
  })

  it('fires one step after the brain asked', () => {
    const { g, j } = solo()
    const tiros: number[] = []
    let n = 0
    j.bala = () => tiros.push(n)
    // Replaces his thinking and writes the whole pad at each step, so nothing but these requests
    // can cause a shot. Asked at steps 5 and 6, the shots come at 6 and 7.
    j.pensar = () => {
      g.pad.press = PIDE.apuntar | (n === 5 || n === 6 ? PIDE.disparar : 0)
    }
    for (; n < 20; n++) j.cuadro()
    expect(tiros).toEqual([6, 7])
    expect(g.clipIdx).toBe(A.APUNTAR)
  })

  it('tilts head and arms towards a player above him, on top of the animation', () => {
    const { g, j } = solo()
    const cabeza = g.o.getObjectByName('hueso_6')!
    const frente = new Vector3()
    const mirada = () => cabeza.getWorldDirection(frente).y
    j.alturasOrvek = () => ({ cadera: 1, cabeza: 6 })
    j.ctx.rig.position.set(0, 4, 4)
    j.pensar = () => {
      g.pad.press = PIDE.apuntar
    }
    // Two steps let the aiming pose begin before the first measurement; the tilt itself needs time
    // to build up.
    correr(j, 2)
    const antes = mirada()
    correr(j, 60)
    expect(mirada()).toBeGreaterThan(antes + 0.3)
    // Nothing piles up while the pose stands still.
    const quieta = mirada()
    correr(j, 30)
    expect(mirada()).toBeCloseTo(quieta, 5)
  })

  it('ends the wait at a node with its gesture', () => {
    // Wait 0 stands for 450 steps, so walking on within 50 can only come from the finished
    // gesture.
    const g = guardiaPrueba([{ p: [2, 2], cmd: 8 | (0 << 5) }, { p: [6, 2] }])
    const j = juegoPrueba(null, [g])
    j.ctx.rig.position.copy(AFUERA)
    // The neck takes one second, the wait would take fifteen.
    expect(correr(j, 400, () => g.accion === 'camina')).toBeLessThan(50)
  })
})

describe('clock', () => {
  // Steps last 1/30 s and one update makes at most four. At 0.11 s three are made and 0.01 s is
  // carried over; at 0.14 s the fourth is the last and the remainder is dropped.
  it.each([
    [0.2, 4, 0],
    [0.14, 4, 0],
    [0.11, 3, 0.01],
    [0.1, 3, 0],
    [0, 0, 0],
  ])('%f s make %i steps', (dt, pasos, resto) => {
    const j = juegoPrueba(null, [])
    j.update(dt)
    expect(j.frame).toBe(pasos)
    expect(j.acum).toBeCloseTo(resto, 6)
  })
})

it('picks things up without an inventory, and ends the game when life does', () => {
  const item = (nombre: string) => ({ obj: new Object3D(), nombre })
  let guion = 0
  const items = [{ ...item('RATION'), alTomar: () => guion++ }, item('Ammo'), item('otro')]
  items[2].obj.position.x = 9
  let fin = 0
  const j = juegoPrueba(null, [], { items, gameOver: () => fin++ })
  // While the game is inactive a step must not pick anything up, even what lies within reach.
  j.activo = false
  j.cuadro()
  expect(items[0].obj.visible).toBe(true)
  j.activo = true
  j.cuadro()
  // The ration is taken although life is already full, and life stays at 1. The item moved to x =
  // 9 is out of reach and stays visible.
  expect([items.map(i => i.obj.visible), j.vida, j.arma.reserva]).toEqual([[false, false, true], 1, 48])
  expect(guion).toBe(1)
  j.vida = 0
  // Three steps without life, yet the end of the game must be reported only once.
  correr(j, 3)
  expect([fin, j.muerto]).toEqual([1, true])
})
