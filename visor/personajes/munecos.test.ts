/*
 * Drives walkers, witnesses and look triggers through a small game tick by tick, and checks where
 * they stand, which motion they play and which procedures they run. `escenario` builds the game
 * and collects the procedure numbers in `procs`; `muneco` and `mirador` put a character in it and
 * hand back the means to move time on. Walkers get their body and motions straight from memory,
 * while look triggers come from `crearMuneco`, as they have no body to wait for. Messages go to
 * name 7, which `record` gives to everybody. Characters reckon in mm, the camera and the player's
 * rig in metres.
 */
import { Group, Object3D, PerspectiveCamera, Vector3 } from 'three'
import { afterEach, expect, test, vi } from 'vitest'
import type { ConjuntoAnim } from '../anim'
import { servirArchivos } from '../comun/paquete_falso'
import type { Actor, NodoRuta, Opciones, Punto3 } from '../comun/tipos_nivel'
import type { Juego } from '../juego'
import { juegoPrueba, suelo, zqc } from '../juego/maqueta'
import { TrampaMirada } from './mirada'
import { H, Muneco } from './muneco'
import { crearMuneco, esMuneco, MOV_DOLL } from './munecos'
import { Sistema } from './sistema'
import { PLAYER, STATE } from './tablas'
import { Testigo } from './testigo'
import type { ContextoPersonajes } from './tipos'

const HUESOS = 7
const ALTO = 900
/**
 * Every rotation holds the motion's own number, so a pose tells which motion it came from. `paso`
 * holds x and z by turns, and `avance` goes to the odd places: `camina` moves 50 mm forward a
 * frame, or 2000 mm in 40 ticks.
 */
const movimiento = (n: number, cuadros: number, avance = 0) => ({
  n,
  cuadros,
  rot: new Array<number>(cuadros * HUESOS * 3).fill(n),
  altura: new Array<number>(cuadros).fill(ALTO),
  paso: Array.from({ length: cuadros * 2 }, (_, i) => (i % 2 ? avance : 0)),
  ciclo: true,
})
/** Stands, walks, and has two motions of his own. */
const ANIMS: ConjuntoAnim = {
  fps: 30,
  huesos: HUESOS,
  clips: {
    quieto: movimiento(0, 20),
    camina: movimiento(1, 20, 50),
    saluda: movimiento(2, 10),
    trabaja: movimiento(3, 12),
  },
}

function cuerpo(): Object3D {
  const o = new Group()
  let padre: Object3D = o
  for (let i = 0; i < HUESOS; i++) {
    const h = new Object3D()
    h.name = `hueso_${i}`
    padre.add(h)
    padre = h
  }
  return o
}

const ARCHIVO = 0x12
const record = (tipo: string, opts: Opciones, mas: Partial<Actor> = {}): Actor => ({
  ...{ tipo, nombre: 7, p: [0, 0, 0], d: [0, 0, 0], opts, ...mas },
})

const suyos: Juego[] = []
// `MOV_DOLL` belongs to the module and outlives a test. An id left in it would make `esMuneco`
// answer true where the factory test still expects false.
afterEach(() => {
  for (const J of suyos.splice(0)) J.destruir()
  MOV_DOLL.clear()
  vi.restoreAllMocks()
})

function escenario(mas: ContextoPersonajes = {}) {
  const cam = new PerspectiveCamera()
  const J = juegoPrueba(zqc({ pisos: [suelo(-50, -50, 50, 50)] }), [], { cam })
  suyos.push(J)
  const procs: number[] = []
  const ctx: ContextoPersonajes = {
    juego: J,
    mundo: J.ctx.mundo,
    vocesSimuladas: true,
    proc: pid => void procs.push(pid),
    cargar: async () => cuerpo(),
    ...mas,
  }
  return { J, cam, ctx, procs, sis: Sistema.de(J, ctx) }
}

const punto = (x: number, z: number, cmd = 0): NodoRuta => ({ p: [x, 0, z], cmd })
/** The word of a point: what, how long, where he looks, a number for it. */
const orden = (que: number, espera = 0, rumbo = 0, k = 0) => que | (espera << 5) | (rumbo << 8) | (k << 10)

/**
 * Does by hand what `crearMuneco` does, in the same order: into the manager, among the receivers,
 * then `iniciar`, and only then `listo`. `cargarCuerpo` is replaced before `iniciar` so that
 * nothing is fetched. The id added is `ARCHIVO` in four hex digits.
 */
async function muneco(puntos: NodoRuta[], opts: Opciones = {}, Clase = Muneco) {
  MOV_DOLL.add('0012')
  const e = escenario()
  const m = new Clase(
    record('DEMODOLL', { o: [{ id: ARCHIVO, n: null }], ...opts }, { puntos }),
    e.sis.mgr,
    e.sis,
  )
  m.cargarCuerpo = async () => m.montarCuerpo(cuerpo(), ANIMS)
  e.sis.mgr.agregar(m)
  e.sis.receptores.push(m)
  await m.iniciar()
  m.listo = true
  // Answers how many ticks ran until `cada` said yes, or `n` when it never did. A callback that
  // returns nothing therefore runs the full count.
  const correr = (n: number, cada?: () => unknown) => {
    for (let i = 0; i < n; i++) {
      e.J.cuadro()
      if (cada?.()) return i + 1
    }
    return n
  }
  return { ...e, m, correr }
}

test('he walks his round without a stop where nothing is to be done', async () => {
  const { m, correr } = await muneco([punto(0, 0), punto(2000, 0), punto(2000, 2000)])
  const vistos = new Set<number>()
  let parado = 0
  correr(60)
  // The round measures 2000 + 2000 + 2828 mm, about 137 ticks at 50 mm each, so 300 ticks lead him
  // past each point more than once. The 60 before them keep his start out of the count.
  correr(300, () => {
    vistos.add(m.punto)
    if (m.movActual !== 1) parado++
  })
  expect([...vistos].sort()).toEqual([0, 1, 2])
  expect(parado).toBe(0)
  expect(m.mov.y).toBe(ALTO)
})

test('at a point he does its motion to the end, runs its procedure, and looks where it says', async () => {
  // `orden(2, 0, 1)` is 2 | 1 << 8 = 258: command 2 plays motion 3, and direction 1 is a quarter
  // turn, 1024. `orden(30, 0, 0, 1)` runs entry 1 of option `a`, procedure 44; entry 0 names none.
  const { m, procs, correr } = await muneco(
    [punto(0, 0), punto(0, 3000, orden(2, 0, 1)), punto(0, 3000, orden(30, 0, 0, 1)), punto(0, 6000)],
    { a: [-1, { proc: 44 }] },
  )
  correr(400, () => m.movActual === 3)
  expect(m.movActual).toBe(3)
  expect(procs).toEqual([])
  // The next point lies in the same place, so what passes before procedure 44 is the length of
  // motion 3, 12 frames, with some play on either side.
  const cuanto = correr(100, () => procs.length > 0)
  expect(cuanto).toBeGreaterThan(8)
  expect(cuanto).toBeLessThan(16)
  expect(Math.abs(m.rot - 1024)).toBeLessThan(80)
  correr(3)
  expect([procs, m.movActual, m.punto]).toEqual([[44], 1, 3])
})

test('a point after an exact one keeps its command, also behind a procedure', async () => {
  const { m, procs, correr } = await muneco(
    [
      punto(0, 0),
      punto(0, 2000, orden(15)),
      punto(0, 4000, orden(30)),
      punto(0, 6000, orden(30, 0, 0, 1)),
      punto(0, 9000),
    ],
    { a: [{ proc: 1 }, { proc: 2 }] },
  )
  // He may stand exactly on the point for a single tick, so it is looked for after each one and
  // kept once seen.
  let exacto = false
  correr(300, () => {
    exacto ||= m.mov.z === 2000 && m.mov.x === 0
    return procs.length === 2
  })
  expect(exacto).toBe(true)
  expect(procs).toEqual([1, 2])
})

test('waits: for ticks, for a message, and for good at the point that ends him', async () => {
  const { m, sis, procs, correr } = await muneco(
    [punto(0, 0, orden(0, 1)), punto(0, 0, orden(0, 6, 0, 9)), punto(0, 0, orden(31))],
    { f: [40], e: [{ proc: 5 }] },
  )
  // Wait 1 takes its length from the first value of option `f`, 40 ticks.
  const ticks = correr(100, () => m.punto === 1)
  expect(ticks).toBeGreaterThan(39)
  expect(ticks).toBeLessThan(44)
  // Wait 6 holds him until the number in his word arrives, here 9. An 8 leaves him where he is
  // even after 30 ticks; the 9 takes him on to command 31, which runs procedure 5 and ends him.
  sis.mensaje(7, [8])
  correr(30)
  expect(m.punto).toBe(1)
  sis.mensaje(7, [9])
  correr(2)
  expect([m.vivo, procs]).toEqual([false, [5]])
})

test('he hears what his own procedure tells him', async () => {
  const { m, ctx, sis, correr } = await muneco([punto(0, 0, orden(30)), punto(0, 0, orden(0, 7))], {
    a: [{ proc: 3 }],
  })
  // The procedure is swapped only now because it needs `sis`, which exists once he does. Its
  // message reaches him while he is still busy with the command that called it, and must not get
  // lost.
  Object.assign(sis.ctx, { ...ctx, proc: () => sis.mensaje(7, [H.KILL]) })
  correr(2)
  expect(m.vivo).toBe(false)
})

test('many commands in one place take one tick, yet never hold the game', async () => {
  // All 70 points lie where he stands, so none costs him a walk. One tick carries out 64 of them
  // and leaves the rest, which keeps a round without any distance in it from looping forever.
  const { procs, correr } = await muneco(
    Array.from({ length: 70 }, () => punto(0, 0, orden(30))),
    { a: [{ proc: 3 }] },
  )
  correr(1)
  expect(procs.length).toBe(64)
})

test('whoever begins with a motion is seen in it at once; with an exact point he simply stands', async () => {
  const actua = await muneco([punto(0, 0, orden(1))])
  // Looked at before the first tick: command 1 stands for motion 2, whose rotations are all 2, so
  // he never shows another pose first.
  expect(actua.m.motor?.rots[3]).toEqual([2, 2, 2])
  actua.correr(1)
  expect(actua.m.movActual).toBe(2)
  const quieto = await muneco([punto(0, 0, orden(15)), punto(0, 0, orden(0, 7))])
  quieto.correr(40)
  expect([quieto.m.movActual, quieto.m.mov.x, quieto.m.mov.z, quieto.m.punto]).toEqual([0, 0, 0, 1])
})

test('the factory: one of a name, and the static model comes back when his motions are missing', async () => {
  const fallos = vi.spyOn(console, 'warn').mockImplementation(() => {})
  // The fake server has no files, so the load is bound to fail.
  vi.stubGlobal('fetch', servirArchivos())
  const { J, ctx, sis } = escenario()
  const a = record('DEMODOLL', { o: [ARCHIVO] }, { modelo: 'personajes/x.glb' })
  expect([esMuneco(a), crearMuneco(a, ctx)]).toEqual([false, null])
  MOV_DOLL.add('0012')
  // `empezar` finds the static model by the actor in its `userData`. It leaves the stage at once,
  // and comes back only when loading fails while he is alive.
  const quieto = new Group()
  quieto.userData.actor = a
  J.ctx.mundo.add(quieto)
  const uno = crearMuneco(a, ctx)
  expect(quieto.parent).toBeNull()
  expect(await uno?.cargando).toBeNull()
  expect([uno?.vivo, quieto.parent === J.ctx.mundo, sis.receptores.length]).toEqual([false, true, 0])
  const b = record('FINDTRAP', { p: [0, 0, 0] })
  const dos = crearMuneco(b, ctx)
  // A copy is another object with the same type and name, and that is enough for `mismo`: the
  // earlier trigger is destroyed before the new one enters the list.
  const tres = crearMuneco({ ...b }, ctx)
  expect([dos?.vivo, tres?.vivo, sis.receptores]).toEqual([false, true, [tres]])
  fallos.mockRestore()
  vi.unstubAllGlobals()
})

// ---------------------------------------------------------------- witnesses

/** He walks up and down along z; the player stands where the test puts him. */
async function testigo() {
  const opts: Opciones = { m: [2, 2, 3, 3], q: [{ proc: 7 }], g: [{ proc: 8 }], l: [5000, 400] }
  const e = await muneco([punto(0, 0), punto(0, 20_000)], opts, Testigo)
  const pies = e.J.ctx.rig.position
  // Four metres behind him, as he sets out from z = 0 towards larger z.
  pies.set(0, 0, -4)
  return { ...e, pies }
}

test('a witness goes his way before who follows him, and is startled once by who stands before him', async () => {
  const { m, procs, pies, correr } = await testigo()
  correr(60)
  expect([procs, m.movActual]).toEqual([[], 1])
  // Three metres ahead and half a metre aside; `mov` is divided by 1000 because the rig counts in
  // metres.
  pies.set(0.5, 0, m.mov.z / 1000 + 3)
  correr(8)
  expect([procs, m.movActual]).toEqual([[7], 2])
  correr(200)
  expect(procs).toEqual([7])
  expect(m.movActual).toBe(1)
})

test('held he stands before the player; let go he sits down for good, and gives up what he has', async () => {
  const { J, m, procs, pies, correr } = await testigo()
  correr(30)
  pies.set(0, 0, m.mov.z / 1000 - 0.5)
  expect(J.agarrar()).toBe(true)
  // The player moves while he holds him, so only somebody who is carried along can end up near
  // (5000, 5000) mm.
  pies.set(5, 0, 5)
  correr(2)
  expect(Math.hypot(m.mov.x - 5000, m.mov.z - 5000)).toBeLessThan(400)
  J.soltar()
  correr(40)
  expect([procs, m.movActual, m.blanco, J.agarrar()]).toEqual([[8], 3, false, false])
})

// ---------------------------------------------------------------- look triggers

/** A player who looks along −z with his own eyes, 1.6 m up. */
function mirador(opts: Opciones, p: Punto3 = [0, 1600, -3000]) {
  // `vista` is what the trigger turns, `cam` is what it measures the picture with. The two aren't
  // linked here, so turning the view doesn't shift the place on the screen.
  let estado: number = PLAYER.WATCH
  const vista = { rumbo: 0.5, pitch: 0 }
  const e = escenario({
    estadoOrvek: () => estado,
    mirada: () => vista,
    ponerMirada: (rumbo, pitch) => void Object.assign(vista, { rumbo, pitch }),
  })
  e.cam.position.y = 1.6
  const t = crearMuneco(record('FINDTRAP', { p, e: [{ proc: 12 }], ...opts }), e.ctx)
  if (!(t instanceof TrampaMirada)) throw new Error('no look trigger')
  const sinControl = () => (e.sis.estado & STATE.PADRELEASE) !== 0
  const decir = (...m: number[]) => {
    for (const h of m) e.sis.mensaje(7, [h])
  }
  return { ...e, t, vista, sinControl, decir, mirar: (si: boolean) => (estado = si ? PLAYER.WATCH : 0) }
}

test('who stands in the zone and looks there is shown it, once a visit, and gets his control back', () => {
  const { J, t, vista, procs, sinControl, decir } = mirador({ w: [40] })
  J.cuadro()
  expect(t.flag).toBe(0)
  decir(H.ENTER)
  J.cuadro()
  expect([t.flag, sinControl()]).toEqual([3, true])
  // With `w` at 40 the view rests at first: after 24 frames it is still 0.5, after 40 it has
  // reached 0, straight along −z. The procedure follows one frame later.
  for (let i = 0; i < 24; i++) J.cuadro()
  expect(vista.rumbo).toBe(0.5)
  for (let i = 0; i < 16; i++) J.cuadro()
  expect([vista.rumbo, procs]).toEqual([0, []])
  J.cuadro()
  expect([procs, t.flag]).toEqual([[12], 5])
  // The way back starts with this message and again takes 40 frames; control returns on the one
  // after.
  decir(H.FIND2)
  for (let i = 0; i < 40; i++) J.cuadro()
  expect(sinControl()).toBe(true)
  J.cuadro()
  expect(sinControl()).toBe(false)
  for (let i = 0; i < 5; i++) J.cuadro()
  // A second `ENTER` without a `LEAVE` between them is the same visit, so the procedure doesn't
  // run again.
  decir(H.ENTER)
  J.cuadro()
  expect([t.flag, procs]).toEqual([8, [12]])
  decir(H.LEAVE)
  J.cuadro()
  decir(H.ENTER)
  J.cuadro()
  expect(t.flag).toBe(3)
})

test('a restart in the middle of the turn leaves him his eyes with his control', () => {
  const { J, sis, t, vista, procs, sinControl, decir } = mirador({ w: [10] })
  decir(H.ENTER)
  for (let i = 0; i < 3; i++) J.cuadro()
  expect(sinControl()).toBe(true)
  sis.reiniciar()
  // Set after the restart: a turn that still went on would overwrite the 2 within the 15 frames.
  vista.rumbo = 2
  for (let i = 0; i < 15; i++) J.cuadro()
  expect([sinControl(), vista.rumbo, procs, t.flag]).toEqual([false, 2, [], 0])
})

test.each([
  ['he is thrown out of the zone', {}, [H.LEAVE]],
  ['there is nothing to run', { e: [] }, []],
] satisfies [string, Opciones, number[]][])('the control comes back by itself when %s', (_, opts, m) => {
  const { J, procs, sinControl, decir } = mirador({ w: [5], ...opts })
  decir(H.ENTER)
  J.cuadro()
  // In both cases no `FIND2` will come to end the scene, so the trigger has to free the player by
  // its own count: still held after 7 frames, free after 14.
  decir(...m)
  for (let i = 0; i < 6; i++) J.cuadro()
  expect(sinControl()).toBe(true)
  for (let i = 0; i < 7; i++) J.cuadro()
  expect([sinControl(), procs]).toEqual([false, []])
})

// A place right behind the camera also projects to the middle of the picture, so its position on
// the screen alone can't rule it out.
test.each([
  ['beside the box', { s: [20, 20] }, [1000, 1600, -3000]],
  ['behind him', {}, [0, 1600, 3000]],
] satisfies [string, Opciones, Punto3][])('nothing happens while the place is %s', (_, opts, p) => {
  const { J, t, decir } = mirador(opts, p)
  decir(H.ENTER)
  J.cuadro()
  expect(t.flag).toBe(1)
})

test('he has to stand still and look; what comes last in a tick counts; its end frees him', () => {
  const { J, sis, t, sinControl, decir, mirar } = mirador({ w: [5] })
  // Both arrive before the same tick, and the later one wins: he counts as outside.
  decir(H.ENTER, H.LEAVE)
  J.cuadro()
  expect(t.flag).toBe(0)
  mirar(false)
  decir(H.ENTER)
  J.cuadro()
  expect(t.flag).toBe(1)
  mirar(true)
  J.cuadro()
  expect(sinControl()).toBe(true)
  decir(H.KILL)
  J.cuadro()
  expect([sinControl(), t.vivo, sis.receptores.length]).toEqual([false, false, 0])
})

test('the place on the screen follows the picture', () => {
  const { t, cam } = mirador({ s: [30, 30] }, [0, 1600, -3000])
  expect(t.enCentro()).toBe(true)
  // Turns the camera 45 degrees to the right. No frame runs in between, so `enCentro` has to go by
  // the camera as it stands now.
  cam.lookAt(new Vector3(3, 1.6, -3))
  expect(t.enCentro()).toBe(false)
})
