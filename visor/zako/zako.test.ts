// Squads on their own small stage: how they join the rules, what their commander hears, and what their bodies do.
import { Group, Mesh, Vector3 } from 'three'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { Actor, Nivel, Opciones } from '../comun/tipos_nivel'
import { efectosPorDefecto, H, manejadorMensajes } from '../guion_vivo'
import { type Juego, sfx } from '../juego'
import { cuadriculaZonas, guardiaPrueba, juegoPrueba, pared, suelo, zqc } from '../juego/maqueta'
import type { Cabo } from './cabo'
import type { Comandante } from './comandante'
import {
  type ContextoZako,
  crearZako,
  FAMILIAS,
  mensajeZako,
  Zako,
  Zakos,
  zakosAlEntrar,
  zakosDe,
} from './index'

const LADO = 5
/**
 * Eight by eight zones of 5 m cover the floor of 40 m exactly. Each of the four rounds has a
 * single point, given in mm, and option `r` picks one: `r` 1 puts a soldier at (10, 0, 2) in
 * metres.
 */
const hz = {
  ...zqc({ pisos: [suelo(0, 0, 40, 40)], zonas: cuadriculaZonas(8, 8, LADO) }),
  rutas: [
    [2, 2],
    [10, 2],
    [2, 10],
    [10, 10],
  ].map(([x, z]) => ({ puntos: [{ p: [x! * 1000, 0, z! * 1000] as [number, number, number], cmd: 0 }] })),
}

const actor = (tipo: string, nombre: number, opts: Opciones = {}): Actor => ({
  tipo,
  nombre,
  p: [0, 0, 0],
  d: [0, 0, 0],
  opts,
})
const nivelCon = (actores: Actor[]): Nivel => ({
  id: 'x',
  principal: 1,
  visibles: [],
  mapas: [{ id: 1, piezas: [], modelos: [], zqc_json: ['suelo.json'] }],
  actores,
  juego: { fondo: [0, 0, 0] },
  salidas: [],
  demos: [],
})

let J: Juego
let ctx: ContextoZako
let sonidos: (string | number)[]
/** A family that does nothing by itself. */
const mente = vi.fn<(z: Zako) => void>()

// Everything is built anew, with one ordinary guard at (35, 35) and the player at (30, 30), far
// from the soldiers' corner. `mente` loses whatever behaviour the last test gave it.
beforeEach(() => {
  sonidos = []
  sfx.hook = t => sonidos.push(t)
  mente.mockReset()
  J = juegoPrueba(hz, [guardiaPrueba([{ p: [35, 35] }])])
  J.ctx.rig.position.set(30, 0, 30)
  const malla = () => new Mesh()
  ctx = {
    nivel: nivelCon([]),
    mundo: J.ctx.mundo,
    cargar: async ruta => {
      // Rifles never load here, so every soldier of these tests also shows that he comes into
      // being without one.
      if (ruta.startsWith('armas/')) throw new Error('none')
      const { o } = guardiaPrueba([{ p: [0, 0] }])
      o.add(new Mesh())
      return o
    },
    zqc: async () => hz,
    pisos: [],
    paredes: [],
    recalcular: () => {},
    mallaDePisos: malla,
    mallaDeParedes: malla,
  }
  FAMILIAS.set('quieta', { iniciar: z => void z.registrar(), pensar: mente, informa: true })
})

/**
 * All of them bear the name 7, so one message to 7 concerns each of them. The wait for `cargando`
 * matters: before it settles he has no body and `g` is null.
 */
async function soldado(tipo: string, opts: Opciones = {}): Promise<Zako> {
  const z = crearZako(actor(tipo, 7, opts), J, ctx)
  if (!(z instanceof Zako)) throw new Error('no soldier')
  await z.cargando
  return z
}
/** One whose mind stands still, so that only the body is seen. */
async function quieto(opts: Opciones = {}): Promise<Zako> {
  const z = await soldado('RELEVO_A', opts)
  // `cuadro` calls `z.pensar()`, so a function on the instance takes the place of the family's
  // brain, while senses, movement and body stay the real ones.
  z.pensar = () => mente(z)
  return z
}
const pasos = (n: number) => {
  for (let i = 0; i < n; i++) J.cuadro()
}
const mgr = (): Zakos => zakosDe(J)!

describe('with the rules', () => {
  test('the rules think for the guards alone, but fists and weapons find soldiers, too', async () => {
    const z = await quieto()
    const vistos: Record<string, boolean> = {}
    const esta = () => J.activos().includes(z.g!)
    const { comandanteAntes, cuadroCombo } = J
    // Wrapped only once the soldier exists, when the squads have already joined the rules. Each
    // wrapper notes whether he is among the active guards at that moment, then calls what was
    // there before.
    J.comandanteAntes = () => {
      vistos.reglas = esta()
      comandanteAntes.call(J)
    }
    J.cuadroCombo = () => {
      vistos.puños = esta()
      cuadroCombo.call(J)
    }
    J.cuadro()
    expect({ ...vistos, fuera: esta() }).toEqual({ reglas: false, puños: true, fuera: true })
  })

  test('a stage without squads leaves the rules as they are', async () => {
    const { cuadro, activos } = J
    expect(await zakosAlEntrar(J, ctx)).toBeNull()
    // Compared by identity: even a wrapper that behaved the same would fail here.
    expect([J.cuadro, J.activos, J.__zakos]).toEqual([cuadro, activos, undefined])
  })

  test('the end of the rules takes soldiers, grenades and marks out of the stage', async () => {
    const antes = J.ctx.mundo.children.length
    const guardias = J.ctx.guardias.length
    await quieto()
    mgr().granada(new Vector3(5, 1, 5), new Vector3(), 100)
    // Two more children: the soldier's body and the grenade.
    expect(J.ctx.mundo.children.length).toBe(antes + 2)
    J.destruir()
    expect(J.ctx.guardias).toHaveLength(guardias)
    expect(J.ctx.mundo.children.some(o => o instanceof Group)).toBe(false)
    expect(mgr().soldados).toEqual([])
  })
})

test('a squad on a map that isn’t on show brings it along, once, and takes it away again', async () => {
  const escuadra = FAMILIAS.get('escuadra')!
  // A soldier looks up his family in his constructor, so the altered one is needed only until `new
  // Zako` has run and is put back straight after it. `FAMILIAS` is shared by all tests of this
  // file.
  FAMILIAS.set('escuadra', { ...escuadra, mapaPropio: true })
  const deBajo = new Group()
  // Map 1 is the main map and the list of visible ones is empty, so this group counts as on show
  // and must be hidden when map 2 comes.
  deBajo.userData.mapa = 1
  J.ctx.mundo.add(deBajo)
  const pieza = (id: number) => ({
    id,
    piezas: [`pieza${id}`],
    modelos: [id],
    zqc_json: [`suelo${id}.json`],
  })
  ctx.nivel = { ...nivelCon([]), mapas: [pieza(1), pieza(2)] }
  const pedidos: string[] = []
  const { zqc: leer } = ctx
  ctx.zqc = async a => {
    pedidos.push(a)
    return leer(a)
  }
  const recalcular = vi.spyOn(ctx, 'recalcular')
  const m = Zakos.de(J, ctx)
  // Two requests at the same time must end in the same map and a single read. The count is checked
  // before `iniciar`, which asks for the file again to find his round.
  const [a, b] = await Promise.all([m.mapa(2), m.mapa(2)])
  expect(a).toBe(b)
  expect(pedidos).toEqual(['suelo2.json'])
  const z = new Zako({ ...actor('RELEVO_A', 1), mapa: 2 }, m)
  FAMILIAS.set('escuadra', escuadra)
  // Entered by hand, because `iniciar` turns away whoever isn't on the manager's list.
  m.soldados.push(z)
  await z.iniciar()
  const puestas = () => J.ctx.mundo.children.filter(o => o.userData.mapaZako === 2).length
  expect([deBajo.visible, puestas(), ctx.pisos.length, ctx.paredes.length]).toEqual([false, 1, 1, 1])
  expect(z.nav()).toBe(a!.nav)
  J.destruir()
  expect([deBajo.visible, puestas(), ctx.pisos.length, ctx.paredes.length]).toEqual([true, 0, 0, 0])
  // Once when the map's floors and walls were put in, once when they were taken out.
  expect(recalcular).toHaveBeenCalledTimes(2)
})

describe('entry', () => {
  const CABO = actor('CABO_A', 100, { n: [{ proc: 1 }, { proc: 2 }] })

  test('the script makes them; where it makes none, the record does', async () => {
    // Without `correrProc` the script can make nobody, so the soldier comes from the record, where
    // he belongs to procedure 2. His life is given as a variable and must arrive as 500, not as
    // the 192 of his type.
    ctx.nivel = nivelCon([CABO, { ...actor('RELEVO_A', 8, { l: [{ var: 'v' }] }), ctx: 'proc_0002' }])
    ctx.variable = () => 500
    const r = await zakosAlEntrar(J, ctx)
    expect(r!.soldados.map(z => [z.nombre, z.vida])).toEqual([[8, 500]])
    J.destruir()
    // Forgets the old manager, so that the second entry starts from nothing. This time the two
    // procedures make the soldiers, who take their places 0 and 1 in that order.
    J.__zakos = undefined
    ctx.correrProc = n => void crearZako(actor('RELEVO_A', n), J, ctx)
    expect((await zakosAlEntrar(J, ctx))!.soldados.map(z => [z.nombre, z.indice])).toEqual([
      [1, 0],
      [2, 1],
    ])
  })

  test('one without a model is dropped, a procedure that throws is passed over', async () => {
    const aviso = vi.spyOn(console, 'warn').mockImplementation(() => {})
    const { cargar } = ctx
    // The second soldier's first try is the only one that succeeds.
    let n = 0
    ctx.cargar = async r => {
      // Both soldiers begin to load before either gets an answer, so request 1 is the first one's
      // and request 2 the second one's. The first then fails on every path and is dropped.
      if (!r.startsWith('armas/') && ++n !== 2) throw new Error('none')
      return cargar(r)
    }
    ctx.nivel = nivelCon([CABO])
    ctx.correrProc = p => {
      crearZako(actor('RELEVO_A', p), J, ctx)
      // Thrown after its soldier has been made: the procedure's failure must not keep procedure 2
      // from running. Of the two warnings one is for this error and one for the soldier without a
      // model.
      if (p === 1) throw new Error('broken')
    }
    const r = await zakosAlEntrar(J, ctx)
    expect(r!.soldados).toHaveLength(1)
    expect(aviso.mock.calls.flat().filter(t => /^\[zako\]/.test(String(t)))).toHaveLength(2)
    aviso.mockRestore()
  })

  test('messages reach the commander: KILL ends him', async () => {
    const c = crearZako(CABO, J, ctx) as Comandante
    // Nobody is called 5, so the message isn't taken. One to the commander is taken even if it
    // does nothing to him, as the 1 below shows.
    expect(mensajeZako(J, 5, [0x3223])).toBe(false)
    expect(mensajeZako(J, 100, [1])).toBe(true)
    expect(c.vivo).toBe(true)
    expect(mensajeZako(J, 100, [0x3223])).toBe(true)
    expect(c.vivo).toBe(false)
  })
})

describe('commander', () => {
  // The commander gets one procedure for each soldier wanted. The soldiers are of the kind without
  // a family, so `iniciar` itself registers them.
  async function escuadra(n: number): Promise<[Comandante, Zako[]]> {
    const c = crearZako(actor('CABO_PLANTON', 100, { n: Array(n).fill({ proc: 1 }) }), J, ctx) as Comandante
    const zs: Zako[] = []
    for (let i = 0; i < n; i++) zs.push(await soldado('PLANTON'))
    return [c, zs]
  }

  test('the nearest voice is heard, then none for a second', async () => {
    const [c, [a, b]] = await escuadra(2)
    a!.ovDis = 5000
    b!.ovDis = 3000
    a!.g!.pad.sound = 244
    b!.g!.pad.sound = 245
    // The second soldier is nearer, 3000 mm against 5000, so his 245 is heard, as 0x85. The
    // other's 244 is wiped during the 29 silent calls, not kept for later; set again, it sounds on
    // the thirtieth, as 0x86. Thirty steps are one second.
    c.sonidos()
    a!.g!.pad.sound = 244
    for (let i = 0; i < 29; i++) c.sonidos()
    expect(sonidos).toEqual([0x85])
    expect(a!.g!.pad.sound).toBe(0)
    a!.g!.pad.sound = 244
    c.sonidos()
    expect(sonidos).toEqual([0x85, 0x86])
  })

  test('an alert rises at once, falls slowly, and ends after one step of evasion', async () => {
    const [c] = await escuadra(1)
    c.alertas(255)
    expect([c.alerta, c.modo]).toEqual([255, 1])
    let n = 0
    while (c.modo === 1) {
      c.alertas(0)
      n++
    }
    // 64 calls fit a fall of 4 a call: 255 / 4, rounded up. The next call without alarm then leads
    // from mode 2 to 0.
    expect([n, c.modo]).toEqual([64, 2])
    c.alertas(0)
    expect(c.modo).toBe(0)
  })

  test('a fallen one returns in an alert while few have fallen', async () => {
    const [c] = await escuadra(2)
    const [v, w] = c.vigias
    v!.f4 = w!.f4 = 1
    c.modo = 1
    for (let i = 0; i < 4; i++) {
      c.reviviendo(v!, 2)
      // One call doesn't bring him back yet. Within four his place reads 2, the value that
      // `esperarRevivir` waits for; the other gets the same four calls and stays at 1.
      if (i === 0) expect(v!.f4).toBe(1)
    }
    for (let i = 0; i < 4; i++) c.reviviendo(w!, 2)
    expect([v!.f4, w!.f4, c.muertes]).toEqual([2, 1, 2])
  })
})

describe('soldier', () => {
  test('options: life 0 is none, faint 0 is 0', async () => {
    const z = await quieto({ l: [0], f: [0], z: [64] })
    // Life 0 falls back on the 192 of his type, because `positivo` takes 0 as missing. Faint goes
    // through `??`, which replaces only a missing value, so its 0 stands.
    expect([z.g!.vital, z.g!.faint, z.daño]).toEqual([192, 0, 64])
  })

  test('beyond the length of his sight he grows less sure, within it surer; walls hide', async () => {
    const z = await quieto()
    z.g!.turn = z.g!.rot = z.g!.facedir = 0
    // Far enough from 0 that the falling alert isn't cut off at the bottom and the five steps can
    // be counted.
    z.alerta = 50
    // He stands at (2, 2) and looks along z. At 5 m the player is beyond `vision.len` but within
    // the 6 m of sight, so each step costs 1. At 3 m each step gives 1, and five steps bring back
    // what five had taken.
    J.ctx.rig.position.set(2, 0, 7)
    pasos(2)
    expect(z.vista).toBe(1)
    const lejos = z.alerta
    pasos(5)
    expect(z.alerta).toBe(lejos - 5)
    J.ctx.rig.position.set(2, 0, 5)
    pasos(5)
    expect([z.vista, z.alerta]).toEqual([2, lejos])
    // A wall across z = 3, between him at z = 2 and the player at z = 5. `preparar` has to run
    // again for the rules to take in the changed collision data.
    J.ctx.hz = { ...hz, grupos: zqc({ pisos: [suelo(0, 0, 40, 40)], paredes: [pared(0, 3, 9, 3)] }).grupos }
    const { preparar } = J
    preparar.call(J)
    J.cuadro()
    expect(z.vista).toBe(0)
  })

  test('three shots sweep from side to side, and he ends where he began to look', async () => {
    const z = await quieto()
    J.ctx.rig.position.set(2, 0, 8)
    const rumbos: number[] = []
    const { bala } = z
    z.bala = () => {
      // Noted before the shot itself, so this is the direction in which the bullet leaves. In a
      // circle of 4096 parts 3840 is −256, so the three shots lie evenly about 0.
      rumbos.push(z.g!.rot)
      bala.call(z)
    }
    mente.mockImplementation(() => {
      // The sweep is asked for only until it has begun; asked for all the time, it could start
      // again within the 30 steps.
      z.g!.pad.press = 0x10000 | (z.tiros === 0 && !z.accion ? 0x80000 : 0)
      z.g!.pad.dir = 0
    })
    pasos(30)
    expect(rumbos).toEqual([3840, 0, 256])
    expect(z.g!.rot).toBe(0)
  })

  test('a grenade leaves the hand after 45 steps and goes off 79 later', async () => {
    const z = await quieto()
    z.objGranada = new Vector3(2, 0, 10)
    mente.mockImplementation(() => {
      z.g!.pad.press = 0x10000 | (z.granadaFin || z.accion ? 0 : 0x100000)
      z.g!.pad.dir = 0
    })
    while (!mgr().granadas.length) J.cuadro()
    const sale = mgr().frame
    // The manager has already counted one step of the fuse when the test first sees the grenade,
    // hence 78 here and 79 in the record, and 78 more steps until it is gone.
    expect(mgr().granadas[0]!.espoleta).toBe(78)
    expect(mgr().registro.find(s => s.t === 'granada')).toMatchObject({ espoleta: 79 })
    while (mgr().granadas.length) J.cuadro()
    expect(mgr().frame - sale).toBe(78)
    expect(sonidos.filter(s => s === 0x2b)).toHaveLength(2)
    expect(J.ruido.p).toBe(255)
  })

  test('a blast near the player hurts him', async () => {
    await quieto()
    const daño = vi.spyOn(J, 'dañoOrvek')
    // The player stands at (30, 30). The blast 2 m away hurts him; the one 3 m away doesn't, so
    // the count stays at 1. With a fuse of 1 each goes off in the very next step.
    for (const [x, veces] of [
      [32, 1],
      [33, 1],
    ]) {
      mgr().granada(new Vector3(x, 0.1, 30), new Vector3(), 1)
      J.cuadro()
      expect(daño).toHaveBeenCalledTimes(veces!)
    }
    expect(daño).toHaveBeenCalledWith(64, 2)
  })

  test('he dies once, waits where nobody is, and comes back whole at his commander’s word', async () => {
    const c = crearZako(actor('CABO_A', 100, { n: [{ proc: 1 }] }), J, ctx) as Cabo
    const z = await quieto()
    const mata = vi.spyOn(c, 'alMatar')
    J.dañar(z.g!, 500, 1)
    // Long enough for the fall to play out and for the rules to send the body away, which is when
    // `cuadro` calls `alMorir`.
    pasos(120)
    expect([z.muerto, z.oculto, c.vigias[0]!.f4, mata.mock.calls.length]).toEqual([true, true, 1, 1])
    const { mx } = z.g!.an
    // Parked, his animation must stand still: the mixer's clock may not advance.
    const parado = mx.time
    pasos(5)
    expect(mx.time).toBe(parado)
    // What the commander does to call him back, done by hand. One step later he has his full life
    // and stands.
    c.vigias[0]!.f4 = 2
    J.cuadro()
    expect([z.muerto, z.g!.vital, z.g!.accion]).toEqual([false, 192, 'quieto'])
    z.mostrar(new Vector3(4, 0, 4))
    expect([z.oculto, J.activos().includes(z.g!)]).toEqual([false, true])
  })

  test('a script sends him away and calls him back to where he was; the dead it calls in vain', async () => {
    const c = crearZako(actor('CABO_A', 100, { n: [{ proc: 1 }, { proc: 2 }] }), J, ctx) as Cabo
    // The second starts from round 1, so the two don't stand in the same spot.
    const [z, muerto] = [await quieto(), await quieto({ r: [1] })]
    const decir = manejadorMensajes({
      din: () => null,
      guardias: () => J.ctx.guardias,
      juego: () => null,
      mundo: () => null,
      colParedes: () => [],
      recalcular: () => {},
      rutaDe: async () => [],
      efectos: efectosPorDefecto(),
      vec: (x, y, z) => new Vector3(x, y, z),
    })
    J.dañar(muerto.g!, 500, 1)
    pasos(120)
    z.alerta = 200
    const estaba = z.g!.o.position.clone()
    const mensaje = (m: number) => decir(7, [m], { trampa: false, entrada: false })
    mensaje(H.DESAPARECE)
    pasos(60)
    // Sent away isn't dead: he loses his alert and his picture, but not his life. Neither he nor
    // the dead one counts as standing.
    expect([z.muerto, z.alerta, z.g!.o.visible, c.enPie]).toEqual([false, 0, false, []])
    mensaje(H.APARECE)
    pasos(2)
    expect(z.g!.o.position.distanceTo(estaba)).toBeLessThan(0.01)
    // The same message reached both, since both are called 7, but only the living one may show and
    // be active again.
    expect([z, muerto].map(x => x.g!.o.visible && J.activos().includes(x.g!))).toEqual([true, false])
  })

  test('the camouflage comes off for thermal goggles only', async () => {
    let termicas = false
    ctx.termicas = () => termicas
    const z = await soldado('SOMBRA')
    // The bare mesh that the stage's `cargar` adds. Its own material has an empty name, which
    // tells it from the camouflage.
    const malla = z.g!.o.children.find(o => o instanceof Mesh) as Mesh
    const nombre = () => (malla.material as { name: string }).name
    expect([nombre(), z.g!.o.userData.velmiraRaiz]).toEqual(['velmira', true])
    termicas = true
    J.cuadro()
    expect(nombre()).toBe('')
    termicas = false
    J.cuadro()
    expect(nombre()).toBe('velmira')
  })
})

describe('way', () => {
  test('he walks from zone to zone to where he is sent', async () => {
    const z = await quieto()
    const meta = new Vector3(32.5, 0, 22.5)
    mente.mockImplementation(() => {
      // Cleared each step, so that only what the walk asks for now moves him.
      z.g!.pad.dir = -1
      z.g!.pad.press = 0
      z.objetivoPunto(meta)
      // `directo` takes over the last stretch once `avanzar` reports true. It stops within 400 mm
      // on each axis, at most 566 mm across the diagonal, hence the 0.6 m below.
      if (z.avanzar()) z.directo(400)
    })
    pasos(1200)
    expect(z.g!.o.position.distanceTo(meta)).toBeLessThan(0.6)
  })

  test('within 500 mm on both axes he is there', async () => {
    const z = await quieto()
    z.target.pos.copy(z.g!.o.position).x += 0.5
    // The limit itself is still outside: 500 mm is not there, 499 mm is.
    expect(z.directo(500)).toBe(false)
    z.target.pos.x -= 0.001
    expect(z.directo(500)).toBe(true)
  })
})

describe('the hired soldiers', () => {
  /** Four of them about the room, each at his place. */
  async function cuatro(): Promise<[Cabo, Zako[]]> {
    const c = crearZako(actor('CABO_A', 100, { n: Array(4).fill({ proc: 1 }) }), J, ctx) as Cabo
    const zs: Zako[] = []
    for (let i = 0; i < 4; i++)
      zs.push(await soldado('RELEVO_A', { r: [i], ...(i === 0 ? { a: [80] } : {}) }))
    return [c, zs]
  }
  const mirando = (z: Zako) => {
    z.g!.rot = z.g!.turn = z.g!.facedir = 0
  }

  test('whoever is seen has time to act before the first shot', async () => {
    const [c, [z]] = await cuatro()
    mirando(z!)
    J.ctx.rig.position.set(2, 0, 5)
    let marca = 0
    let alerta = 0
    let tiro = 0
    for (let n = 1; n < 400 && !tiro; n++) {
      J.cuadro()
      // Each of the three keeps the first step at which it was seen, and the loop ends with the
      // first bullet. The checks ask for at least 20 steps from mark to alert and more than 30
      // from mark to shot.
      if (!marca && z!.g!.marca!.visible) marca = n
      if (!alerta && J.com.modo === 1) alerta = n
      if (J.balas.length) tiro = n
    }
    expect(marca).toBeGreaterThan(10)
    expect(alerta - marca).toBeGreaterThanOrEqual(20)
    expect(tiro - marca).toBeGreaterThan(30)
    expect(tiro).toBeLessThan(200)
    expect(c.flag).toBe(2)
  })

  test('silenced in time he calls nobody, and is missed later', async () => {
    const [c, [z, ...otros]] = await cuatro()
    mirando(z!)
    J.ctx.rig.position.set(2, 0, 5)
    // Struck down as soon as the mark shows, before he can raise the alert. The player then leaves
    // for the far corner, so that nobody else sees him.
    while (!z!.g!.marca!.visible) J.cuadro()
    const caido = z!.g!.o.position.clone()
    J.dañar(z!.g!, 500, 1)
    J.ctx.rig.position.set(38, 0, 38)
    pasos(100)
    expect(J.com.modo).toBe(0)
    let vino: Zako | null = null
    for (let n = 0; n < 900 && !vino; n++) {
      J.cuadro()
      // Whoever comes within 1.5 m of the spot where he fell must be the one that the commander
      // has sent, while another covers him with his rifle raised.
      vino = otros.find(x => x.g!.o.position.distanceTo(caido) < 1.5) ?? null
    }
    expect(vino).toBe(c.indaga)
    expect(c.cubre?.g?.accion).toBe('apunta')
  })

  test('a shot on the next storey sends everybody to his post, without an alarm', async () => {
    const [c, zs] = await cuatro()
    J.ctx.guardias[0]!.ba3 = 0
    pasos(5)
    // The noise is at a height of 6 m, above the floor on which all four stand. It raises the
    // commander's flag but not the mode of the alert, and after some 400 steps the flag is down
    // again.
    J.setRuido(200, 2, new Vector3(4, 6, 4))
    pasos(60)
    expect([c.flag, J.com.modo]).toEqual([1, 0])
    expect(zs.map(z => z.g!.accion)).toEqual(Array(4).fill('apunta'))
    pasos(400)
    expect(c.flag).toBe(0)
  })

  test.each([
    ['that a comrade shouts', (c: Cabo, z: Zako) => c.alarma(z)],
    ['that somebody else has raised', () => J.alertaExterna(255)],
  ])('of those silenced one comes back in an alert %s', async (_, alarma) => {
    const [c, zs] = await cuatro()
    J.ctx.rig.position.set(39, 0, 39)
    const enPie = () => zs.filter(z => !z.muerto).length
    const vuelta = () => {
      // Whoever comes back has to walk up from where nobody looks.
      for (let n = 0; n < 200; n++) {
        // Renewed every step, so that the alert can't run out while somebody walks back.
        alarma(c, zs[3]!)
        zs[3]!.alerta = 255
        J.cuadro()
      }
      return enPie()
    }
    for (const z of [zs[1]!, zs[2]!]) J.dañar(z.g!, 500, 1)
    pasos(150)
    expect([enPie(), J.com.modo]).toEqual([2, 0])
    // Two are silenced, yet this alert brings back only one, however long it is kept up. The
    // second returns in the next alert, which is why the first has to end in between.
    expect(vuelta()).toBe(3)
    while (J.com.modo > 0) J.cuadro()
    pasos(5)
    // Another night, another alert.
    expect(vuelta()).toBe(4)
  })

  test('knocked down in silence, he gets up and looks around', async () => {
    const [c, [z]] = await cuatro()
    J.dañar(z!.g!, 20, 4)
    pasos(60)
    // Watched only from here on, so a search called while he was going down doesn't count.
    const indaga = vi.spyOn(c, 'indagar')
    pasos(340)
    expect(indaga).toHaveBeenCalledWith(z!.g!.o.position)
    expect(J.com.modo).toBe(0)
  })

  test('one fires at a time, somebody goes round, the stairs stay held; then they search and go home', async () => {
    const [c, zs] = await cuatro()
    J.ctx.rig.position.set(6, 0, 6)
    J.vida = 1
    // The player can't be hurt, or his death would blind the soldiers and end the fight before the
    // 900 steps are over.
    J.dañoOrvek = () => false
    c.alarma(zs[0]!)
    zs[0]!.alerta = 255
    let juntos = 0
    let rodeo = false
    const disparan = new Set<Zako>()
    const quietos = new Map<Zako, number>()
    let ocioso = 0
    const antes = new Map<Zako, number>()
    for (let n = 0; n < 900; n++) {
      J.cuadro()
      // Whoever has more shots than a step ago has fired in this step. Their number may never
      // exceed 1, yet over the whole fight more than one must have had his turn.
      const ahora = zs.filter(z => z.tiros > (antes.get(z) ?? 0))
      for (const z of zs) antes.set(z, z.tiros)
      for (const z of ahora) disparan.add(z)
      juntos = Math.max(juntos, ahora.length)
      rodeo ||= c.flanco !== null
      for (const z of zs) {
        // Counts steps without a break in `quieto`; any other action starts again at 0. Nobody may
        // stand idle for 60 steps, which is two seconds.
        quietos.set(z, z.g!.accion === 'quieto' ? (quietos.get(z) ?? 0) + 1 : 0)
        ocioso = Math.max(ocioso, quietos.get(z)!)
      }
      expect(zs[0]!.g!.o.position.distanceTo(zs[0]!.g!.inicioPos)).toBeLessThan(1.2)
    }
    expect(juntos).toBe(1)
    expect(disparan.size).toBeGreaterThan(1)
    expect(rodeo).toBe(true)
    expect(ocioso).toBeLessThan(60)

    J.ctx.rig.position.set(39, 0, 39)
    while (J.com.modo === 1) J.cuadro()
    J.cuadro()
    expect(c.flag).toBe(3)
    const donde = zs.map(z => z.g!.o.position.clone())
    pasos(250)
    // Leaves out the first, who holds his place, so the index into `donde` is one ahead.
    expect(zs.slice(1).some((z, i) => z.g!.o.position.distanceTo(donde[i + 1]!) > 2)).toBe(true)
    pasos(1500)
    expect(c.flag).toBe(0)
    for (const z of zs) expect(z.g!.o.position.distanceTo(z.g!.inicioPos)).toBeLessThan(1.2)
  })
})
