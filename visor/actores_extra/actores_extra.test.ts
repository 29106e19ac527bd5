/*
 * Exercises the stage's props as a whole: throwaway kinds made of a few operations, and some real
 * ones, are created in a mock stage, stepped, hit and sent messages, and what remains is compared.
 * Files come from the `archivos` table through a stubbed `fetch`, and log lines gather in
 * `avisos`, both emptied before each test. Stages register themselves when built, so the teardown
 * destroys those still alive, lest the next test find their props.
 */
import { type Mesh, Vector3 } from 'three'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ponerRegistrador } from '../comun/registro'
import type { Actor } from '../comun/tipos_nivel'
import type { ActoresExtra } from './actores_extra'
import { CLASES, sumarClases } from './clases'
import { MSG } from './constantes'
import { actorPrueba, Maqueta } from './maqueta'
import type { ActorExtra, ClaseExtra } from './tipos'
import { extrasVivos, golpeCajaExtras, homingExtras } from './vivos'

const avisos: string[] = []
const archivos: Record<string, unknown> = {}

beforeEach(() => {
  avisos.length = 0
  for (const k of Object.keys(archivos)) delete archivos[k]
  ponerRegistrador((_, t) => void avisos.push(t))
  // The key is the path without `assets/`; what a test hasn't put there answers 404. A new stage's
  // texture lists end that way, and it swallows their failure.
  vi.stubGlobal('fetch', async (url: string) => {
    const datos = archivos[url.replace('assets/', '')]
    return new Response(JSON.stringify(datos), { status: datos === undefined ? 404 : 200 })
  })
})
afterEach(() => {
  for (const E of extrasVivos()) E.destruir()
  ponerRegistrador(null)
  vi.unstubAllGlobals()
})

/** A kind made of the given operations. */
function tipo(nombre: string, que: (x: Prueba) => Partial<ActorExtra>, temprano = false): void {
  // The operations go onto the instance, so the manager's optional calls pass by those not given.
  // `temprano` is static because `crear` reads it from the class before `iniciar` runs.
  const Clase: ClaseExtra = class extends Prueba {
    static readonly temprano = temprano
    constructor(E: ActoresExtra, a: Actor) {
      super(E, a)
      Object.assign(this, que(this))
    }
  }
  sumarClases({ [nombre]: Clase })
}
class Prueba implements ActorExtra {
  readonly objs = []
  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {}
}

test('ticks: 7 a call at most, what is left over waits; a pause still draws', async () => {
  const m = new Maqueta()
  const { E } = m
  const [cuadro, dibujar] = [vi.fn(), vi.fn()]
  tipo('T', () => ({ cuadro, dibujar }))
  await m.crear(actorPrueba('T'))
  E.update(1, {})
  expect([E.cuadros, cuadro.mock.calls.length, dibujar.mock.calls.length]).toEqual([7, 7, 1])
  // At most a quarter second is let in: 0.25 × 30 = 7.5 ticks, of which seven run and half a one,
  // 1/60 s, waits.
  expect(E.acum).toBeCloseTo(1 / 60)
  E.pausa = true
  E.update(1, {})
  expect([E.cuadros, dibujar.mock.calls.length]).toEqual([7, 2])
})

test('one that throws ends alone: at its start, in a tick, in a picture; effects, too', async () => {
  const m = new Maqueta()
  const sigue = vi.fn()
  const falla = () => {
    throw new Error('no')
  }
  const morir = vi.fn()
  tipo('A', () => ({ cuadro: falla, morir }))
  tipo('B', () => ({ dibujar: falla, morir }))
  tipo('C', () => ({ iniciar: falla, morir }))
  tipo('D', () => ({ cuadro: sigue }))
  for (const t of ['A', 'B', 'C', 'D']) expect(await m.E.crear(actorPrueba(t))).toBe(true)
  const quitar = vi.fn()
  m.E.efecto({ cuadro: falla, quitar })
  m.ticks(2)
  expect(m.E.actores.map(x => x.a.tipo)).toEqual(['D'])
  expect([sigue, morir, quitar].map(f => f.mock.calls.length)).toEqual([2, 3, 1])
  // The order follows the phases: C fails while it is made, A in its tick, the effect after the
  // props, B only when the picture is drawn.
  expect(avisos).toEqual([
    'actores: no se pudo crear C: no',
    'actores: A: no',
    'actores: efecto: no',
    'actores: B: no',
  ])
  expect(await m.E.crear(actorPrueba('NADA'))).toBe(false)
})

test('messages reach all of a name, early ones while they start; who has no ear lets them pass', async () => {
  const { E } = new Maqueta()
  const oye = vi.fn()
  let soltar = () => {}
  const espera = new Promise<void>(si => {
    soltar = si
  })
  tipo('LENTO', () => ({ iniciar: () => espera, mensaje: h => oye('lento', h) }), true)
  tipo('OTRO', () => ({ mensaje: h => oye('otro', h) }))
  const lento = E.crear(actorPrueba('LENTO'))
  // LENTO is still starting, but as an early kind it was registered before its `iniciar`. Only the
  // low 16 bits name the message: 0x14d47 arrives as 0x4d47.
  expect(E.mensaje(7, [0x14d47])).toBe(true)
  soltar()
  await lento
  await E.crear(actorPrueba('OTRO'))
  await E.crear(actorPrueba('MOSAIC'))
  await E.crear(actorPrueba('MOSAIC', {}, [0, 0, 0], { nombre: 8 }))
  expect([E.mensaje(7, [1]), E.mensaje(8, [1]), E.mensaje(9, [1])]).toEqual([true, false, false])
  expect(oye.mock.calls).toEqual([
    ['lento', 0x4d47],
    ['lento', 1],
    ['otro', 1],
  ])
  // What was broken on an earlier visit goes, whatever it hears.
  expect([E.mensaje(8, [MSG.KILL]), E.mensaje(8, [MSG.RETIRA]), E.porNombre.has(8)]).toEqual([
    false,
    true,
    false,
  ])
})

test('a stage that has gone throws late starts away; a record takes all of its props along', async () => {
  const m = new Maqueta()
  const a = actorPrueba('GLASS', { s: [500, 500, 0] })
  await m.crear(a)
  await m.crear({ ...a, nombre: 3 })
  expect([m.din.mundo.children.length, m.paredes.length, m.E.muros.length]).toEqual([4, 2, 2])
  m.din.mundo.add(m.din.mundo.children[0])
  m.E.quitar(a)
  m.E.quitar(a)
  expect([m.E.actores.length, m.E.blancos.length, m.paredes.length]).toEqual([1, 1, 1])
  expect(m.E.porNombre.has(7)).toBe(false)

  // Not awaited: the stage is destroyed while the drum starts, so `crear` must kill it when the
  // load returns instead of adding it.
  const tarde = m.E.crear(actorPrueba('DRUMCAN'))
  m.E.destruir()
  await tarde
  expect([m.E.actores, m.E.blancos, m.paredes, m.din.mundo.children]).toEqual([[], [], [], []])
  expect([avisos, extrasVivos()]).toEqual([[], []])
})

test('a bullet hits the nearest box on its way, a little behind where it stopped, and the first of two', async () => {
  const m = new Maqueta()
  const golpes: unknown[] = []
  const blanco = (nombre: string, z: number) =>
    tipo(nombre, x => ({
      iniciar: () =>
        void m.E.blanco(x, new Vector3(0, 0, z), new Vector3(0.5, 0.5, 0.5), (modo, _d, p, daño) =>
          golpes.push([nombre, modo, p.z, daño]),
        ),
    }))
  blanco('LEJOS', 3)
  blanco('UNO', 1)
  blanco('DOS', 1)
  for (const t of ['LEJOS', 'UNO', 'DOS']) await m.crear(actorPrueba(t))
  const [o, d] = [new Vector3(0, 0, -5), new Vector3(0, 0, 1)]
  expect(m.bala()).toMatchObject({ dist: 5.5, punto: { z: 0.5 } })
  // Stopping 0.04 m short of the face at 0.5 still counts as a hit, 0.06 m short doesn't.
  expect(m.E.golpeBala(o, d, new Vector3(0, 0, 0.46))).not.toBeNull()
  expect(m.E.golpeBala(o, d, new Vector3(0, 0, 0.44))).toBeNull()
  m.E.ctx.arma = () => 9
  // From within a box: where it leaves it.
  expect(m.E.golpeBala(new Vector3(0, 0, 1.2), d)?.dist).toBeCloseTo(0.3)
  // LEJOS ends at 3.5, so its face is 60.1 m away, which is out of reach.
  expect(m.E.golpeBala(new Vector3(0, 0, 63.6), d.clone().negate())).toBeNull()
  expect(golpes).toEqual([
    ['UNO', 1, 0.5, 64],
    ['UNO', 1, 0.5, 64],
    ['UNO', 1, 1.5, 256],
  ])

  golpes.length = 0
  // The reach is 2 m along each axis: from x 2.5 it touches the faces at 0.5, from 2.51 it misses
  // them. LEJOS, 1.5 m off in z too, is 2.5 m away in a straight line and is hit all the same.
  m.E.explosion(new Vector3(2.5, 0, 1))
  m.E.explosion(new Vector3(2.51, 0, 1))
  expect(golpes).toEqual([
    ['LEJOS', 2, 3, undefined],
    ['UNO', 2, 1, undefined],
    ['DOS', 2, 1, undefined],
  ])
  expect(golpeCajaExtras(new Vector3(0, 0, 4), new Vector3(1, 1, 0.6))).toBe(true)
  expect(golpes.at(-1)).toEqual(['LEJOS', 2, 3, 256])
})

test('loose numbers: lamps of one name take their statements one after the other', async () => {
  const m = new Maqueta()
  m.E.ctx.st = () => 'patio'
  const chara = (n: number, I?: number) => ({
    cmd: 'chara',
    tipo: 'TEXTURE',
    args: [{ id: 1 }, { id: 7 }, n, n + 1, { opt: 'I', v: [{ id: I }] }, { var: '$w:1' }],
  })
  archivos['guion/st/patio.json'] = {
    procs: { '0a00': [{ cmd: 'if', args: [{ bloque: [chara(30, 5)] }] }] },
    main: [chara(10, 4), chara(20, 5)],
  }
  const de = async (opts = {}) => (await m.E.numerosDe(actorPrueba('TEXTURE', opts), 'TEXTURE'))?.[0]
  // Both 30 and 20 carry I 5; the one inside the procedure is found first. Requests without
  // options then go on from there, 10 and 20, and come round to 30.
  expect(await de({ I: [5] })).toBe(30)
  expect(await de()).toBe(10)
  expect(await de()).toBe(20)
  expect(await de()).toBe(30)
  expect(await de({ I: [{ id: 4 }] })).toBe(10)
  expect(await m.E.numerosDe(actorPrueba('TEXTURE', {}, [0, 0, 0], { nombre: 9 }), 'TEXTURE')).toBeNull()
  const propio = actorPrueba('TEXTURE', {}, [0, 0, 0], { valores: [1, 2] })
  expect(await m.E.numerosDe(propio, 'TEXTURE')).toEqual([1, 2])
})

test('smoke over molten metal: nine wide puffs, four narrow ones', () => {
  const m = new Maqueta()
  const { E } = m
  const soplos: number[] = []
  // Replaced so that no sprite is made and each puff just notes its tick: the wide ones come every
  // six up to 54, the narrow ones every four from 60 to 72.
  E.anime = vi.fn(() => {
    soplos.push(E.cuadros)
    return Object.create(null)
  })
  const e = E.meltDie([0, 0, 0])
  m.ticks(80)
  expect(soplos).toEqual([6, 12, 18, 24, 30, 36, 42, 48, 54, 60, 64, 68, 72])
  expect(E.efectos).not.toContain(e)
})

test('collision files stand and go with their prop; the floor is looked for beneath its own', async () => {
  const m = new Maqueta()
  archivos['actores/zqc/00ab.json'] = {
    paredes: [{ a: [0, 0, 0], b: [1000, 0, 0], alto: 2000 }],
    pisos: [
      {
        puntos: [
          [0, 0, 0],
          [1000, 0, 0],
          [1000, 0, 1000],
          [0, 0, 1000],
        ],
      },
    ],
  }
  const a = actorPrueba('PUTHZD', { h: [0xab], p: [1000, 500, 0] })
  await m.crear(a)
  const [muro] = m.paredes
  // Millimetres in, metres out: x is 0 + 1000, or 1 m, and the top of the wall 500 + 2000, or 2.5
  // m.
  expect([muro.geometry.attributes.position.getX(0), muro.geometry.attributes.position.getY(2)]).toEqual([
    1, 2.5,
  ])
  const [, suelo] = m.din.mundo.children
  expect(suelo.userData.actor).toEqual({ tipo: 'DYNFLOOR', nombre: 7 })
  // Taken into account by whoever gathers the floors, passed by whoever looks for the ground.
  const piso = suelo.children[0] as Mesh
  expect(piso.userData).toMatchObject({ sinColision: false, extra: true })
  m.E.ctx.pisos = () => [piso]
  // The floor lies at 0.5, right under this point, and is passed over only for its `extra` mark.
  expect(m.E.piso(new Vector3(1.5, 1, 0.5))).toBeNull()

  // Starts at -1, so that a callback that never runs can't pass for 0, which shows that the
  // objects were gone when `alCambiar` was called.
  let quedaba = -1
  m.E.ctx.alCambiar = () => {
    quedaba = m.din.mundo.children.length
  }
  expect(m.E.mensaje(7, [0x006b])).toBe(true)
  expect([quedaba, m.paredes.length]).toEqual([0, 0])
  // One `h` names a file that isn't there, the other is a variable instead of a number; both end
  // without a prop or a log line.
  await m.E.crear(actorPrueba('PUTHZD', { h: [1] }))
  await m.E.crear(actorPrueba('PUTHZD', { h: [{ var: '$w:1' }] }))
  expect([m.E.actores.length, avisos]).toEqual([0, []])
})

test('whom homing weapons may aim at', async () => {
  const m = new Maqueta()
  await m.crear(actorPrueba('DRUMCAN', {}, [1000, 0, 0]))
  expect(homingExtras()).toMatchObject([{ x: 1 }])
  // No tick is needed: the drum leaves the list within the blast itself.
  m.E.explosion(new Vector3(1, 1, 0))
  expect(homingExtras()).toEqual([])
  expect(CLASES.has('DRUMCAN')).toBe(true)
})
